"""The buttons around the hospital. Those of the lower corners, which a player needs all the time, are coloured, and what they stand for
leans out of them. All others are small and light, so that they hide little and only their marks call."""
from people import look_of
from studio.easel import picture, sheet
from studio.figure import Pose, figure
from studio.ink import BLUE, GEM, GREEN, ORANGE, OUTLINE, RED, TEAL, VIOLET, disc, fall, glyph, group, oval, path, plate, polygon, shade
from studio.valuables import clock, star


def person(model, x, y, size, pose=Pose(mood='happy')):
    return group(figure(look_of(model), pose), transform=f'translate({x},{y}) scale({size})')


def house():
    """A small building with its roof on, and the hammer that made it."""
    walls = (polygon([(26, 48), (50, 60), (50, 80), (26, 68)], '#e4ddd2', width=2)
        + polygon([(74, 48), (50, 60), (50, 80), (74, 68)], '#fffdf8', width=2))
    roof = (polygon([(50, 24), (80, 42), (50, 57), (20, 42)], RED, width=2.2)
        + polygon([(20, 42), (50, 57), (50, 63), (20, 48)], shade(RED, .75), width=2)
        + polygon([(80, 42), (50, 57), (50, 63), (80, 48)], shade(RED, .88), width=2))
    return (walls + polygon([(57, 64), (66, 59.5), (66, 72), (57, 76.6)], '#9fd8ee', width=1.7) + roof
        + path('M45,35 h10 M50,32 v6', stroke='#ffffff', width=4.6) + glyph('🔨', 76, 28, 38))


def clipboard():
    rows = ''.join(path(f'M33,{y} l3.4,3.6 l6,-7', stroke=GREEN, width=3.4) + path(f'M48,{y} H66', stroke='#c9c4d6', width=4)
        for y in (42, 54, 66))
    return (
        group(plate(24, 22, 52, 60, 7, '#c98d55', width=2.4) + plate(29, 28, 42, 49, 3, '#fffdf8', width=1.6)
            + plate(38, 17, 24, 12, 5, '#c3cde0', width=2) + rows, transform='rotate(-6 50 50)')
        + group(star(), transform='translate(56,8) scale(.8)'))


def phone(turn=-8, waves=2):
    rings = ('M60,32 Q67,34 69,41', 'M63,22 Q75,26 78,38', 'M66,12 Q84,18 87,36')
    return (group(glyph('📞', 50, 50, 56), transform=f'rotate({turn} 50 50)')
        + ''.join(path(d, stroke='#ffffff', width=4) for d in rings[:waves]))


def speech():
    return (path('M22,34 Q22,24 32,24 H68 Q78,24 78,34 V54 Q78,64 68,64 H47 L34,77 V64 H32 Q22,64 22,54Z', GEM, width=3.4)
        + ''.join(disc(x, 44, 4.6, '#ffffff', 'none', 0) for x in (36, 50, 64)))


LARGE = (('window_button_manage', TEAL, lambda: person(4001, 29, 82, .98) + person(5001, 71, 82, .98) + person(3001, 50, 89, 1.22)),
    ('window_button_recruit', BLUE,
        lambda: person(3002, 42, 87, 1.34, Pose(hands=((10, 22), (0, 0)), mood='happy')) + disc(76, 28, 15, GREEN, width=2.4)
        + path('M76,20.4 V35.6 M68.4,28 H83.6', stroke='#ffffff', width=5)),
    ('window_button_build', ORANGE, house),
    ('window_button_iphone', GREEN, phone),
    ('mainquest_bigbutton', VIOLET, clipboard))
SMALL = (('hud/repair', lambda: group(glyph('🔧', 50, 50, 52), transform='rotate(-90 50 50)') + glyph('✨', 72, 30, 28)),
    ('img/patientresult_icon', lambda: glyph('📊', 48, 48, 50) + group(clock(), transform='translate(54,50) scale(.66)')),
    ('chat/chat_menu', speech),
    ('hud/offers', lambda: glyph('💎', 50, 52, 56)),
    ('hud/menu', lambda: path('M32,36 H68 M32,50 H68 M32,64 H68', stroke=OUTLINE, width=8)),
    ('hud/plate', lambda: ''))


def button(colour, drawing, pressed):
    low = 4 if pressed else 0
    face = (disc(50, 56, 42, shade(colour, .6), width=2.8) + disc(50, 50 + low, 42, '#fffdf8', width=2.8)
        + disc(50, 50 + low, 36.5, 'url(#face)', shade(colour, .72), 1.8) + oval(50, 27 + low, 24, 9, '#ffffff', fill_opacity=.38))
    return (fall('face', shade(colour, 1.42), colour) + face
        + f'<clipPath id="rim"><path d="M-10,-10 H110 V{50 + low} H86.5 A36.5,36.5 0 0 1 13.5,{50 + low} H-10Z"/></clipPath>'
        + f'<g clip-path="url(#rim)"><g transform="translate(0,{low})">{drawing}</g></g>')


def light_button(drawing, pressed):
    low = 3 if pressed else 0
    return (disc(50, 55, 45, '#cfc3b4', width=3.4) + disc(50, 49 + low, 45, '#fffdf8', width=3.4)
        + group(drawing, transform=f'translate(0,{low - 1})'))


def drawn(name, size, look):
    picture(name, size, size + 2, lambda: group(look(), transform=f'scale({size / 100})'))


for name, colour, draw in LARGE:
    for ending, pressed in (('n', False), ('c', True)):
        drawn(f'{name}_{ending}', 72, lambda colour=colour, draw=draw, pressed=pressed: button(colour, draw(), pressed))
for name, draw in SMALL:
    for ending, pressed in (('n', False), ('c', True)):
        drawn(f'{name}_{ending}', 46, lambda draw=draw, pressed=pressed: light_button(draw(), pressed))
# Behind these there may be nothing yet.
drawn('window_button_iphone_g', 72, lambda: button('#b9bdcb', group(phone(), opacity=.6), False))
drawn('chat/chat_menu_g', 46, lambda: light_button(group(speech(), opacity=.35), False))

# What numbers stand on.
picture('hud/pill', 40, 30, plate(1, 2.4, 38, 26.6, 13.3, '#cfc3b4', width=1.5) + plate(1, 1, 38, 26.6, 13.3, '#fffdf8', width=1.5), (18, 14, 18, 15))


def ringing():
    """The phone button itself, shaken."""
    for frame, (turn, waves) in enumerate(((-24, 1), (-8, 2), (12, 2), (-4, 1)), 1):
        yield f'therescall_{frame:04}', 72, 74, f'<g transform="rotate({turn / 4} 36 36) scale(.72)">{button(GREEN, phone(turn, waves), False)}</g>'


sheet('effect/therescall', ringing)
