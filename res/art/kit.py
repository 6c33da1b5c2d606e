"""The parts of every window and of the head-up display: plates that stretch, buttons, bars and fields."""
from studio.easel import picture
from studio.ink import (AMBER, BLUE, CARD, GEM, GOLD, GREEN, LEAF, ORANGE, OUTLINE, PAPER, PINK, RED, SHADOW, TEAL, VIOLET, disc,
    fall, mix, path, plate, shade, tag)


def frame(colour, wide, high, foot=20):
    """Thick, with a shadow that lifts it from the hospital."""
    return (fall('edge', shade(colour, 1.35), colour) + plate(4, 12, wide - 8, high - 16, 30, SHADOW, 'none', 0, fill_opacity=.28)
            + plate(4, 4, wide - 8, high - foot + 6, 30, shade(colour, .74)) + plate(4, 4, wide - 8, high - foot, 30, 'url(#edge)', width=2.6)
            + plate(7.5, 7.5, wide - 15, high - foot - 7, 27, 'none', '#ffffff', 2, stroke_opacity=.6))


def window(colour='#f6cf98'):
    """Warm paper."""
    return frame(colour, 128, 128) + plate(13, 13, 102, 90, 21, PAPER, shade(colour, .82), 2)


def ribbon(colour):
    """The band of a title: its ends fold behind and hang a little lower."""
    dark, deep = shade(colour, .82), shade(colour, .62)
    tail = path('M30,18 H6 L15,37 L6,58 H38 V18Z', dark, width=2.4) + path('M22,52 L38,52 V60Z', deep, width=2.4)
    return (fall('band', shade(colour, 1.25), colour) + tail + f'<g transform="translate(200,0) scale(-1,1)">{tail}</g>'
            + path('M22,6 H178 V52 H22Z', 'url(#band)', width=2.6) + path('M26,11 H174', stroke='#ffffff', width=2.6, stroke_opacity=.55)
            + path('M27,46.5 H173', stroke=dark, width=1.8, stroke_opacity=.8))


def button(colour, state=''):
    """It stands on an edge, into which it sinks when pressed."""
    down = 4 if state == 'pressed' else 0
    ink = OUTLINE if state != 'disabled' else '#85839b'
    face = fall('face', shade(colour, 1.28), colour, shade(colour, .95))
    shine = plate(8, 6 + down, 48, 12, 6, '#ffffff', 'none', 0, fill_opacity=.12 if state == 'disabled' else .38)
    return (face + plate(2, 8, 60, 46, 18, shade(colour, .7), ink, 2.4) + plate(2, 2 + down, 60, 46, 18, 'url(#face)', ink, 2.4)
            + plate(4.4, 4.4 + down, 55.2, 41.2, 15.6, 'none', shade(colour, 1.5), 1.6, stroke_opacity=.7) + shine)


def round_button(colour, mark, pressed):
    down = 2.5 if pressed else 0
    return (fall('face', shade(colour, 1.25), colour) + disc(26, 28, 22, shade(colour, .68), width=2.6)
        + disc(26, 24 + down, 22, 'url(#face)', width=2.6) + tag('ellipse', cx=26, cy=14 + down, rx=13, ry=6, fill='#fff', fill_opacity=.3)
        + path(mark, stroke=shade(colour, .6), width=8, transform=f'translate(0,{1.5 + down})')
        + path(mark, stroke='#fff', width=5, transform=f'translate(0,{down})'))


def tab(on):
    """One that is on has no lower edge: it belongs to the page below it."""
    colour = BLUE if on else '#ecd7b2'
    return (fall('face', shade(colour, 1.25), colour) + path('M2.4,50 V18 Q2.4,2.4 18,2.4 H46 Q61.6,2.4 61.6,18 V50', 'url(#face)', width=2.4)
            + path('M8,16 Q9,7 18,7 H46 Q55,7 56,16', stroke='#fff', width=2.4, stroke_opacity=.6)
            + ('' if on else path('M4,47.5 H60', stroke=shade(colour, .8), width=5, stroke_linecap='butt')))


def bar(colour):
    return (fall('fill', shade(colour, 1.3), colour, shade(colour, .88)) + plate(0, 0, 20, 14, 7, 'url(#fill)', 'none', 0)
            + plate(4, 2.4, 12, 3.4, 1.7, '#ffffff', 'none', 0, fill_opacity=.55))


def cell(colour, plain=False):
    """A place for one thing; its colour tells the quality."""
    light = '#fbf3e3' if plain else shade(colour, 1.68)
    return (
        f'<radialGradient id="glow" cy=".42" r=".75"><stop offset="0" stop-color="#ffffff"/><stop offset="1" stop-color="{light}"/></radialGradient>'
        + plate(2, 2, 60, 60, 14, shade(colour, .8)) + plate(2, 2, 60, 57, 14, colour)
        + plate(6.5, 6.5, 51, 48, 10, 'url(#glow)', shade(colour, .75), 1.4))


BUTTONS = {'green': GREEN, 'blue': GEM, 'orange': ORANGE, 'red': RED, 'grey': '#b7bccd', 'white': '#f1ede6'}
for name, colour in BUTTONS.items():
    picture(f'kit/button_{name}', 64, 56, button(colour), (24, 22, 24, 24))
    picture(f'kit/button_{name}_pressed', 64, 56, button(shade(colour, .94), 'pressed'), (24, 24, 24, 22))
    picture(f'kit/button_{name}_disabled', 64, 56, button(colour if name == 'white' else mix(colour, '#9a9db3', .7), 'disabled'), (24, 22, 24, 24))

CROSS, BACK = 'M18,16 L34,32 M34,16 L18,32', 'M29,14 L19,24 L29,34'
PLUS, MINUS, ASK = 'M26,14 V34 M16,24 H36', 'M16,24 H36', 'M20.5,19 Q20.5,13.5 26,13.5 Q31.5,13.5 31.5,18.5 Q31.5,22 26,24.5 V27 M26,33.4 V33.5'
for name, colour, mark in (('close', RED, CROSS), ('back', ORANGE, BACK), ('plus', GREEN, PLUS), ('minus', ORANGE, MINUS),
    ('help', BLUE, ASK)):
    picture(f'kit/{name}', 52, 54, round_button(colour, mark, False))
    picture(f'kit/{name}_pressed', 52, 54, round_button(shade(colour, .94), mark, True))

picture('kit/window', 128, 128, window(), (40, 40, 40, 46))
# Warmer than the cards that lie on it.
picture('kit/page', 64, 64, plate(1.6, 1.6, 60.8, 60.8, 18, '#fdefd6', OUTLINE, 2.4) + plate(4.6, 4.6, 54.8, 54.8, 15, 'none', '#fff9ec', 1.8), 24)
# The sign at the hospital's gate, on its two posts.
POSTS = ''.join(plate(x, 38, 8, 22, 2, '#a9744f', width=2) for x in (22, 70))
picture('kit/sign', 100, 61,
    POSTS + plate(1.4, 4.4, 97.2, 43, 9, shade(TEAL, .7), width=2.2) + plate(1.4, 1.4, 97.2, 43, 9, TEAL, width=2.2)
    + plate(6.4, 6.4, 87.2, 33, 5, CARD, shade(TEAL, .75), 1.5), (34, 16, 34, 30))
picture('kit/tab_on', 64, 50, tab(True), (22, 24, 22, 8))
picture('kit/tab_off', 64, 50, tab(False), (22, 24, 22, 8))
for name, colour in (('orange', ORANGE), ('blue', BLUE), ('green', GREEN), ('red', RED), ('violet', VIOLET)):
    picture(f'kit/ribbon_{name}', 200, 64, ribbon(colour), (46, 20, 46, 24))

picture('kit/card', 56, 56, plate(1.4, 3, 53.2, 51.6, 15, '#cfdbe8', OUTLINE, 2) + plate(1.4, 1.4, 53.2, 50, 15, '#ffffff', OUTLINE, 2), 20)
for name, colour in (('blue', BLUE), ('green', LEAF), ('pink', PINK), ('amber', GOLD), ('violet', VIOLET), ('grey', '#c4c8d6')):
    light = shade(colour, 1.72)
    picture(f'kit/card_{name}', 56, 56,
        plate(1.4, 3, 53.2, 51.6, 15, shade(colour, 1.2), OUTLINE, 2) + plate(1.4, 1.4, 53.2, 50, 15, light, OUTLINE, 2)
        + plate(3.8, 3.8, 48.4, 45.2, 12.6, 'none', '#ffffff', 1.8, stroke_opacity=.8), 20)
    picture(f'kit/tint_{name}', 32, 32, plate(0, 0, 32, 32, 10, shade(colour, 1.55), 'none', 0), 12)
picture('kit/well', 40, 40, plate(1, 1, 38, 38, 12, '#f3e3c8', '#dcc296', 1.8)
    + path('M6,9 Q8,4.4 13,4.4 H27 Q32,4.4 34,9', stroke='#d9bd8d', width=2.4, stroke_opacity=.5), 16)

# What something brings lies on it: flat, as it is no button.
picture('kit/gold', 48, 48,
    fall('gold', '#fff0b8', '#ffd866') + plate(1, 1, 46, 46, 13, 'url(#gold)', '#e3b545', 1.8)
    + plate(3.6, 3.6, 40.8, 40.8, 10.6, 'none', '#fff8dc', 2), 18)

CELLS = {'': '#e3c594', '_green': GREEN, '_blue': BLUE, '_purple': VIOLET, '_orange': ORANGE, '_red': RED, '_black': '#5c5878', '_gold': GOLD}
for name, colour in CELLS.items():
    picture(f'kit/cell{name}', 64, 64, cell(colour, not name), 20)
picture('kit/cell_empty', 64, 64,
    plate(2, 2, 60, 57, 14, '#efe0c4', '#d3ba8f', 2)
    + path('M10,14 Q11,8 17,7 H47 Q53,8 54,14', stroke='#d9c298', width=2.6, stroke_opacity=.6), 20)
picture('kit/cell_chosen', 72, 72, plate(4, 4, 64, 62, 17, 'none', OUTLINE, 7.5) + plate(4, 4, 64, 62, 17, 'none', GOLD, 4), 24)
# Lies over a picture in a window: its corners are round, as all others are there.
picture('kit/mount', 64, 64,
    path('M-1,-1 H65 V65 H-1Z M20,2 Q2,2 2,20 V44 Q2,62 20,62 H44 Q62,62 62,44 V20 Q62,2 44,2Z', PAPER, 'none', 0, fill_rule='evenodd')
    + plate(2, 2, 60, 60, 18, 'none', OUTLINE, 2.2), 22)

# Around what the tutorial asks for: it has to be seen on any ground.
picture('kit/guide_frame', 72, 72, plate(6, 6, 60, 60, 15, 'none', '#ffffff', 9.4) + plate(6, 6, 60, 60, 15, 'none', ORANGE, 6), 24)

picture('kit/bar_track', 24, 18, plate(1, 1, 22, 16, 8, '#a9afc9', '#7d7e9c', 1.6) + path('M7,4 H17', stroke='#9096b5', width=2),
    (10, 8, 10, 8))
picture('kit/bar_track_dark', 24, 18, plate(1, 1, 22, 16, 8, '#3a3653', '#ffffff', 1.4, fill_opacity=.85), (10, 8, 10, 8))
for name, colour in (('green', GREEN), ('blue', BLUE), ('orange', ORANGE), ('red', RED), ('gold', GOLD)):
    picture(f'kit/bar_{name}', 20, 14, bar(colour), (8, 6, 8, 6))

picture('kit/field', 48, 44, plate(1.4, 1.4, 45.2, 41.2, 13, '#ffffff', '#b89f78', 2.2) + path('M9,8 H39', stroke='#efe5d3', width=4), 18)
picture('kit/field_active', 48, 44, plate(1.4, 1.4, 45.2, 41.2, 13, '#ffffff', BLUE, 2.8) + path('M9,8 H39', stroke='#e4f1fb', width=4), 18)
BOX = plate(2, 2, 32, 32, 10, '#ffffff', OUTLINE, 2.4) + path('M9,8 H27', stroke='#e6e3ee', width=3.4)
picture('kit/check_off', 36, 36, BOX)
picture('kit/check_on', 36, 36,
    plate(2, 2, 32, 32, 10, GREEN, OUTLINE, 2.4)
    + path('M10,18.5 L16,25 L27,11.5', stroke=shade(GREEN, .6), width=7.4, transform='translate(0,1)')
    + path('M10,18.5 L16,25 L27,11.5', stroke='#fff', width=4.8))
SWITCH = {'off': ('#c7cad8', 16), 'on': (GREEN, 44)}
for state, (colour, x) in SWITCH.items():
    picture(f'kit/switch_{state}', 60, 34,
        plate(2, 3, 56, 26, 13, colour, OUTLINE, 2.4) + plate(9, 6.4, 42, 5, 2.5, '#ffffff', 'none', 0, fill_opacity=.4)
        + disc(x, 16, 14, '#ffffff', width=2.4) + path(f'M{x - 7},11 Q{x},6 {x + 7},11', stroke='#dfe3ee', width=2))
picture('kit/scroll_thumb', 12, 24,
    plate(1, 1, 10, 22, 5, '#ffb877', '#a5713f', 1.6) + path('M4.4,6 V17', stroke='#ffffff', width=1.8, stroke_opacity=.7), (5, 9, 5, 9))
picture('kit/dot_on', 16, 16, disc(8, 8, 6.4, ORANGE, width=1.8))
picture('kit/dot_off', 16, 16, disc(8, 8, 5, '#dccaa8', '#a8926a', 1.6))

picture('kit/toast', 60, 44,
    plate(0, 0, 60, 44, 22, '#2f2b45', 'none', 0, fill_opacity=.88) + plate(2, 2, 56, 40, 20, 'none', '#ffffff', 1.2, stroke_opacity=.25),
    (24, 20, 24, 20))
picture('kit/counter', 48, 34, plate(1, 1, 46, 32, 16, '#2f2b45', '#ffffff', 1.8, fill_opacity=.78)
    + path('M14,6 H34', stroke='#ffffff', width=2, stroke_opacity=.18), (20, 16, 20, 16))
picture('kit/hud', 56, 56, plate(2, 4, 52, 50, 17, shade('#f4f8fb', .78)) + plate(2, 2, 52, 48, 17, '#f7fafc')
    + plate(4.6, 4.6, 46.8, 42.8, 14.5, 'none', '#ffffff', 2), 22)
picture('kit/line', 16, 4, path('M1,2 H15', stroke='#e3cfa9', width=2.4), (4, 1, 4, 1))

# A speech bubble stretches to both sides of its tail, which stands at the left, in the middle or at the right.
for name, x, edge in (('left', 26, (44, 20, 18, 30)), ('', 40, None), ('right', 54, (18, 20, 44, 30))):
    tail = f'M{x - 8},46 L{x},60 L{x + 9},46'
    picture(f'kit/bubble{"_" + name if name else ""}', 80, 62,
        path(tail, '#ffffff', width=2.4) + plate(2, 2, 76, 46, 17, '#ffffff', width=2.4) + path(tail, '#ffffff', 'none', 0)
        + path(f'M{x - 6.4},47 H{x + 7.2}', stroke='#ffffff', width=3.4, stroke_linecap='butt'), edge or (18, 20, 18, 30))
# And one whose tail points to somebody beside it.
beside = 'M47,27 L62,38 L47,45'
picture('kit/bubble_beside', 66, 60,
    path(beside, '#ffffff', width=2.4) + plate(2, 2, 46, 56, 17, '#ffffff', width=2.4) + path(beside, '#ffffff', 'none', 0)
    + path('M47,28.6 V43.6', stroke='#ffffff', width=3.4, stroke_linecap='butt'), (18, 18, 36, 36))
# The same to the left, where the mouth is of whoever speaks: near its lower end, or below its upper one where it is high.
for name, high, mouth, edge in (('mouth', 60, 40, (36, 18, 18, 36)), ('mouth_high', 78, 43, (36, 56, 18, 18))):
    beside = f'M19,{mouth - 11} L4,{mouth} L19,{mouth + 7}'
    picture(f'kit/bubble_{name}', 66, high,
        path(beside, '#ffffff', width=2.4) + plate(18, 2, 46, high - 4, 17, '#ffffff', width=2.4) + path(beside, '#ffffff', 'none', 0)
        + path(f'M19,{mouth - 9.4} V{mouth + 5.6}', stroke='#ffffff', width=3.4, stroke_linecap='butt'), edge)
# Over its head stands who says it: the tail points up to them.
up = 'M38,17 L46,2 L55,17'
picture('kit/bubble_up', 80, 62,
    path(up, '#ffffff', width=2.4) + plate(2, 14, 76, 46, 17, '#ffffff', width=2.4) + path(up, '#ffffff', 'none', 0)
    + path('M39.6,15 H53.2', stroke='#ffffff', width=3.4, stroke_linecap='butt'), (58, 32, 18, 20))
picture('kit/tip', 48, 48, plate(1.6, 1.6, 44.8, 44.8, 13, '#45416a', '#ffffff', 1.8, fill_opacity=.95), 18)

picture('kit/badge', 30, 30,
    disc(15, 15, 12.5, RED, '#ffffff', 2.6) + tag('ellipse', cx=15, cy=9.6, rx=7, ry=3.4, fill='#fff', fill_opacity=.35), 14)
# What a place on the map is called.
picture('kit/label_light', 32, 28, plate(1, 3, 30, 24, 9, '#e3c594', OUTLINE, 1.6) + plate(1, 1, 30, 23, 9, '#fff3da', OUTLINE, 1.6), 11)
picture('kit/label_dark', 32, 26, plate(0, 0, 32, 26, 9, '#2f2b45', 'none', 0, fill_opacity=.8), 11)
for name, colour in (('teal', TEAL), ('amber', AMBER)):
    picture(f'kit/label_{name}', 32, 28,
        plate(1.4, 1.4, 29.2, 25.2, 9, colour, OUTLINE, 2) + path('M9,5.5 H23', stroke='#fff', width=2, stroke_opacity=.5), 12)
