"""The pages that explain the race of the unions: its quests, the track, the ranking and the rewards."""
from people import look_of
from series import shield
from studio.easel import picture
from studio.figure import Pose, figure
from studio.ink import BLUE, GOLD, GREEN, METAL, ORANGE, PINK, RED, VIOLET, WOOD, disc, glyph, path, plate, shade

WIDE, HIGH = 480, 190


def scene(colour, content):
    return (plate(2, 2, WIDE - 4, HIGH - 4, 20, shade(colour, 1.55), width=2.6)
        + '<clipPath id="c"><rect x="4" y="4" width="472" height="182" rx="18"/></clipPath><g clip-path="url(#c)">'
        + plate(0, 146, WIDE, 60, 0, shade(colour, 1.2), 'none', 0) + content + '</g>')


def person(model, x, pose=Pose(mood='happy'), zoom=1.7):
    return f'<g transform="translate({x},170) scale({zoom})">{figure(look_of(model), pose)}</g>'


def note(x, y, character, colour, turn=0):
    return (f'<g transform="translate({x},{y}) rotate({turn})">' + plate(-27, -26, 54, 52, 5, colour, width=2) + glyph(character, 0, 3, 28)
        + disc(0, -23, 4.5, RED, width=1.6) + '</g>')


def board():
    notes = (('🩺', '#fffdf8', -4), ('🚑', '#fff0b8', 3), ('💰', '#fffdf8', 2), ('🧹', '#d8f3d8', -3), ('⭐', '#ffdfe6', 4), ('🔒', '#d9d9e4', -2))
    return (plate(196, 14, 254, 146, 12, shade(WOOD, .8), width=2.6) + plate(206, 24, 234, 126, 7, '#e8c08a', width=1.8)
        + ''.join(note(246 + i % 3 * 77, 56 + i // 3 * 62, *what) for i, what in enumerate(notes))
        + person(4001, 112, Pose(hands=((12, 22), (0, 0)), mood='happy')))


def work():
    patient = person(300000, 256, Pose(mood='happy'))
    bar = (plate(330, 112, 122, 22, 11, '#ffffff', width=2.2) + plate(333, 115, 84, 16, 8, GREEN, 'none', 0)
        + path('M342,120 h64', stroke='#ffffff', width=3, stroke_opacity=.6))
    return person(3001, 92, Pose(hands=((12, 14), (2, 4)), mood='happy')) + glyph('💊', 176, 96, 34) + patient + glyph('⏱', 390, 62, 62) + bar


def racer(colour):
    """A car from the side, on its way to the right."""
    return (path('M20,66 Q20,34 32,32 H94 Q104,34 108,60 V78 H20Z', colour, width=2.4)
        + ''.join(plate(x, 39, wide, 14, 4, '#bfe6f5', width=2) for x, wide in ((28, 22), (54, 15), (74, 25)))
        + path('M23,64 H105', stroke='#ffffff', width=4, stroke_opacity=.85)
        + ''.join(disc(x, 80, 10.6, '#4a4768', width=2.2) + disc(x, 80, 4.6, METAL, width=1.4) for x in (37, 90)))


def race():
    lanes = ''.join(
        plate(0, 34 + i * 50, WIDE, 60, 0, shade(METAL, .8 if i % 2 else .86), 'none', 0)
        + path(f'M0,{34 + i * 50} H480', stroke='#ffffff', width=3, stroke_dasharray=i and '16 12') for i in range(3))
    finish = ''.join(plate(424 + i % 2 * 12, 32 + i // 2 * 12, 12, 12, 0, '#ffffff' if (i + i // 2) % 2 else '#43405e', 'none', 0)
        for i in range(26))
    cars = ''.join(f'<g transform="translate({x},{y}) scale(.74)">{racer(colour)}</g>'
        for colour, x, y in ((GREEN, 262, -10), (ORANGE, 66, 38), (BLUE, 170, 88)))
    return lanes + finish + cars + glyph('🏁', 452, 18, 30)


def ranking():
    steps = ''
    for x, high, colour, metal, shape, animal in ((92, 62, BLUE, METAL, 13, '🐼'), (198, 92, ORANGE, GOLD, 4, '🦁'),
        (304, 44, PINK, '#dd9a62', 9, '🐸')):
        steps += plate(x, 172 - high, 102, high + 30, 6, metal, width=2.4) + plate(x + 6, 178 - high, 90, 7, 3, '#ffffff', 'none', 0,
            fill_opacity=.55) + f'<g transform="translate({x + 51},{136 - high}) scale(.66)">{shield(shape, colour)}{glyph(animal, 0, 0, 50)}</g>'
    return (steps + ''.join(glyph(character, x, y, 30) for character, x, y in (('🥈', 143, 146), ('🥇', 249, 130), ('🥉', 355, 156)))
        + glyph('🎉', 50, 58, 38) + glyph('🎊', 432, 58, 38))


def rewards():
    marks = ''.join(
        disc(x, 132, 14, GOLD if x < 300 else '#ffffff', width=2.4) + (path(f'M{x - 6},132 l4,5 l8,-9', width=3.2) if x < 300 else '')
        for x in (84, 188, 292, 396))
    track = plate(40, 124, 400, 16, 8, '#ffffff', width=2.4) + plate(43, 127, 262, 10, 5, GREEN, 'none', 0)
    choice = (plate(214, 12, 180, 92, 14, '#fffdf8', width=2.4) + path('M281,103 L292,115 L303,103', '#fffdf8', width=2.4)
        + plate(282, 97, 20, 7, 0, '#fffdf8', 'none', 0))
    return (track + marks + choice + glyph('🎁', 258, 58, 54) + glyph('💎', 348, 58, 54) + glyph('🎁', 84, 90, 30) + glyph('💰', 188, 90, 30)
        + glyph('👆', 362, 92, 34))


for page, (colour, draw) in enumerate(((VIOLET, board), (GREEN, work), (BLUE, race), (GOLD, ranking), (PINK, rewards)), 2):
    picture(f'task/tournament_help_{page:02}', WIDE, HIGH, lambda colour=colour, draw=draw: scene(colour, draw()))
