"""The large round buttons in the corners of the hospital: what they stand for leans out of them."""
from people import look_of
from studio.easel import picture, sheet
from studio.figure import Pose, figure
from studio.ink import BLUE, GEM, GOLD, GREEN, ORANGE, PINK, RED, TEAL, VIOLET, disc, fall, glyph, group, oval, path, plate, polygon, shade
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


BUTTONS = (('window_button_manage', 92, TEAL, lambda: person(4001, 29, 82, .98) + person(5001, 71, 82, .98) + person(3001, 50, 89, 1.22)),
    ('window_button_recruit', 92, BLUE,
        lambda: person(3002, 42, 87, 1.34, Pose(hands=((10, 22), (0, 0)), mood='happy')) + disc(76, 28, 15, GREEN, width=2.4)
        + path('M76,20.4 V35.6 M68.4,28 H83.6', stroke='#ffffff', width=5)), ('window_button_build', 92, ORANGE, house),
    ('window_button_iphone', 92, GREEN, phone),
    ('mainquest_bigbutton', 92, VIOLET, clipboard),
    ('hud/repair', 84, GOLD, lambda: group(glyph('🔧', 50, 50, 58), transform='rotate(-90 50 50)') + glyph('✨', 76, 26, 30)),
    ('img/patientresult_icon', 72, PINK, lambda: glyph('📊', 48, 48, 50) + group(clock(), transform='translate(56,50) scale(.66)')),
    ('chat/chat_menu', 72, GEM,
        lambda: path('M24,32 Q24,24 32,24 H68 Q76,24 76,32 V55 Q76,63 68,63 H47 L34,76 V63 H32 Q24,63 24,55Z', '#ffffff', width=2.6)
        + ''.join(disc(x, 43.5, 4.4, colour, width=1.6) for x, colour in ((37, RED), (50, GOLD), (63, GREEN)))),)


def button(colour, drawing, pressed):
    low = 4 if pressed else 0
    face = (disc(50, 56, 42, shade(colour, .6), width=2.8) + disc(50, 50 + low, 42, '#fffdf8', width=2.8)
        + disc(50, 50 + low, 36.5, 'url(#face)', shade(colour, .72), 1.8) + oval(50, 27 + low, 24, 9, '#ffffff', fill_opacity=.38))
    return (fall('face', shade(colour, 1.42), colour) + face
        + f'<clipPath id="rim"><path d="M-10,-10 H110 V{50 + low} H86.5 A36.5,36.5 0 0 1 13.5,{50 + low} H-10Z"/></clipPath>'
        + f'<g clip-path="url(#rim)"><g transform="translate(0,{low})">{drawing}</g></g>')


# Behind these there may be nothing yet.
IDLE = ('window_button_iphone', 'chat/chat_menu')


def glass(d):
    """What buttons and numbers around the hospital stand on: nothing on the map is as dark, so the two never mix."""
    return path(d, '#2f2b45', '#ffffff', 1.8, fill_opacity=.8)


def pill(x, y, wide, high, r=38):
    r = min(r, wide / 2, high / 2)
    return (f'M{x + r},{y} H{x + wide - r} a{r},{r} 0 0 1 {r},{r} V{y + high - r} a{r},{r} 0 0 1 -{r},{r}'
        f' H{x + r} a{r},{r} 0 0 1 -{r},-{r} V{y + r} a{r},{r} 0 0 1 {r},-{r}Z')


def corner(name, size, look):
    """The chat stands alone, and brings its ground along."""
    drawing = lambda: f'<g transform="scale({size / 100})">{look()}</g>'
    if name.startswith('chat/'):
        picture(name, size + 12, size + 14, lambda: glass(pill(3, 3, size + 6, size + 6, 40)) + group(drawing(), transform='translate(6,5)'))
    else:
        picture(name, size, size + 2, drawing)


for name, size, colour, draw in BUTTONS:
    for ending, pressed in (('n', False), ('c', True)):
        corner(f'{name}_{ending}', size, lambda colour=colour, draw=draw, pressed=pressed: button(colour, draw(), pressed))
    if name in IDLE:
        corner(f'{name}_g', size, lambda draw=draw: button('#b9bdcb', group(draw(), opacity=.6), False))


# What comes and goes is a small button like the others.
picture('hud/plate', 60, 62, lambda: glass(pill(2, 1, 56, 56)) + f'<g transform="scale(.6)">{button(GEM, "", False)}</g>')
picture('hud/ground', 78, 78, lambda: glass(pill(1, 1, 76, 76)), 38)


def ringing():
    """The phone button itself, shaken."""
    for frame, (turn, waves) in enumerate(((-24, 1), (-8, 2), (12, 2), (-4, 1)), 1):
        yield f'therescall_{frame:04}', 92, 94, f'<g transform="rotate({turn / 4} 46 46) scale(.92)">{button(GREEN, phone(turn, waves), False)}</g>'


sheet('effect/therescall', ringing)
