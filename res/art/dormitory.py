"""The dormitory: a house with five bays of two bunks each, and the pieces that open one bay after the other.

Coordinates as the game has them: points from the lower left corner of the house's picture, which measures 450 by 320.
"""
from snow import blanket
from studio import sun
from studio.easel import picture
from studio.houses import GLASS
from studio.ink import AMBER, BLUE, CREAM, GOLD, OUTLINE, PINK, SHADOW, TEAL, VIOLET, WOOD, disc, glyph, oval, path, plate, polygon, shade, star_points

WIDE, HIGH = 450, 320
BAY, SLOPE, TALL = 50, .52, 128             # a bay along the front, how the front rises, the height of the walls
LEFT, RIGHT, DEEP = 105, 375, 32            # where the front begins and ends, how far back the side goes
ROOMS = (7, 41), (62, 126)                  # where the upper and the lower room of a bay begin and end, from the top of the wall
FIRST = 315, 220                            # where the game puts the pieces of the first bay; the next stand 50 left and 26 down
COLOURS = (BLUE, PINK, GOLD, TEAL, VIOLET)
# One for each of the three houses.
ROOFS = '#a9a2dc', '#e58f7a', '#6fbfb4'


def ground(x):
    return 36 + (x - 120) * SLOPE


def corner(x, up, deep=0):
    return x - deep, HIGH - ground(x) - up - deep * .5


def shadow():
    """The map's ground has it."""
    return sun.body([corner(LEFT, 0), corner(RIGHT, 0), corner(RIGHT, 0, DEEP), corner(LEFT, 0, DEEP)], TALL)


def on_front(x, drawing, flip=HIGH):
    """Drawn flat, from the top of the wall above x."""
    return f'<g transform="matrix(1,{-SLOPE},0,1,{x},{flip - ground(x) - TALL:.1f})">{drawing}</g>'


def pane(x, y, wide, high):
    """A window in a white frame."""
    return (plate(x, y, wide, high, 2.4, '#fffdf8', width=1.8) + plate(x + 3, y + 3, wide - 6, high - 6, 1, GLASS, shade(GLASS, .72), 1.2)
        + path(f'M{x + wide / 2},{y + 3} v{high - 6}', stroke='#fffdf8', width=2.4) + path(f'M{x + 5.6},{y + high * .5:.1f} l5,-6', stroke='#ffffff', width=2.2))


def awning(y, colour):
    """It hangs over a window, in stripes, and throws a little shade on it."""
    x, wide, drop, n = 5, 40, 11, 5
    stripes = ''.join(path(f'M{x + wide * (i + .06) / n:.1f},{y} H{x + wide * (i + .94) / n:.1f} L{x - 2 + (wide + 4) * (i + 1) / n:.1f},{y + drop} q{-(wide + 4) / n / 2:.1f},6 {-(wide + 4) / n:.1f},0Z',
        (colour, '#fffdf8')[i % 2], width=1.4) for i in range(n))
    return plate(x + 3, y + drop, wide - 6, 7, 1, SHADOW, 'none', 0, fill_opacity=.14) + stripes


def closed_bay(colour, door=False):
    """Two windows, or one above the door."""
    way_in = (plate(10, 78, 30, 50, 3, '#fffdf8', width=1.8) + ''.join(plate(x, 82, 11, 46, 1, GLASS, shade(GLASS, .6), 1.3) for x in (13.4, 25.6))
        + path('M22.4,102 v7 M27.6,102 v7', width=2) + path('M15.6,96 l5,-6 M28,96 l5,-6', stroke='#ffffff', width=2.2))
    return pane(10, 14, 30, 30) + awning(7, colour) + (way_in if door else pane(9, 78, 32, 34)) + awning(69, colour)


def bunks():
    """Two small rooms, one above the other, with the lamp on."""
    return ''.join(
        plate(3, top, 44, bottom - top, 4, '#5a5486', width=1.8) + plate(6, top + 3, 38, bottom - top - 16, 3, '#7d76ad', 'none', 0)
        + disc(lamp, top + 9, 5, '#fff3b0', 'none', 0, fill_opacity=.8) + plate(5, bottom - 17, 40, 15, 3, '#c98d55', width=1.5)
        + plate(pillow, bottom - 23, 20, 9, 4, '#ffffff', width=1.3) for (top, bottom), lamp, pillow in zip(ROOMS, (36, 14), (6, 24)))


def blankets(colour):
    """They cover all of a sleeper but the head, which lies left above and right below."""
    return ''.join(
        path(f'M{x},{bottom - 24} Q{x + 12},{bottom - 30} {x + 24},{bottom - 24} V{bottom - 3} H{x}Z', shade(colour, 1.15), width=1.6)
        + path(f'M{x + 2},{bottom - 18} h20', stroke='#ffffff', width=3) + plate(3, top, 44, bottom - top, 4, 'none', '#ffffff', 3.4)
        + plate(1.4, top - 1.6, 47.2, bottom - top + 3.2, 5, 'none', width=1.6) for (top, bottom), x in zip(ROOMS, (22, 4)))


def flat_roof(colour, snowy):
    """Its rim stands out a little on all sides."""
    deep, low, high, a, b = DEEP, TALL - 3, TALL + 5, LEFT - 6, RIGHT + 3
    roof = (polygon([corner(a, low, -5), corner(a, high, -5), corner(a, high, deep), corner(a, low, deep)], shade(colour, .76), width=2)
        + polygon([corner(a, low, -5), corner(b, low, -5), corner(b, high, -5), corner(a, high, -5)], shade(colour, .92), width=2)
        + polygon([corner(a, high, -5), corner(b, high, -5), corner(b, high, deep), corner(a, high, deep)], shade(colour, 1.25), width=2)
        + polygon([corner(a + 10, high, 0), corner(b - 8, high, 0), corner(b - 8, high, deep - 6), corner(a + 10, high, deep - 6)], shade(colour, 1.06), shade(colour, .8), 1.4))
    return roof + (blanket((corner(a, high, deep), corner(b, high, deep)), (corner(b, high, -5), corner(a, high, -5)), 3.6) if snowy else '')


def tiled_roof(colour, snowy):
    """Four slopes, and a window in the roof over every other bay."""
    deep, low, a, b = DEEP, TALL - 3, LEFT - 8, RIGHT + 4
    near, far = corner(a + 30, low + 31, 13), corner(b - 44, low + 31, 13)
    front, left = [corner(a, low, -6), corner(b, low, -6), far, near], [corner(a, low, -6), near, corner(a, low, deep + 2)]
    between = lambda p, q, t: (p[0] + (q[0] - p[0]) * t, p[1] + (q[1] - p[1]) * t)
    rows = ''.join(path('M%.1f,%.1f L%.1f,%.1f' % (*between(front[0], near, t), *between(front[1], far, t)), stroke=shade(colour, .84), width=1.5) for t in (.25, .5, .75))
    roof = (polygon([corner(a, low, deep + 2), near, far, corner(b, low, deep + 2)], shade(colour, 1.25), width=2) + polygon([corner(b, low, -6), far, corner(b, low, deep + 2)], shade(colour, 1.3), width=2)
        + polygon(left, shade(colour, .78), width=2) + polygon(front, colour, width=2) + rows + path('M%.1f,%.1f L%.1f,%.1f' % (*between(near, front[0], .07), *between(far, front[1], .07)), stroke='#ffffff', width=2, stroke_opacity=.6))
    if snowy:
        roof += blanket((near, far), (between(far, front[1], .6), between(near, front[0], .6)), 3.6)
    gable = path('M1,-3 V-17 L13,-28 L25,-17 V-3Z', CREAM, width=1.8) + path('M-3,-14 L13,-29 L29,-14', stroke=OUTLINE, width=6.4) + path('M-3,-14 L13,-29 L29,-14', stroke=shade(colour, 1.1), width=3) + pane(6, -18, 14, 14)
    return roof + ''.join(on_front(FIRST[0] - i * BAY + 12, gable) for i in (1, 3))


def roof_with_clock(colour, snowy):
    """Over the door rises a gable: its clock says when it is time to sleep."""
    x = FIRST[0] - 2 * BAY
    clock = disc(25, -17, 11, '#fffdf8', width=2) + path('M25,-24 V-17 L30,-14', width=2.2)
    gable = path('M-8,0 V-20 L25,-50 L58,-20 V0Z', CREAM, width=2) + path('M-13,-16 L25,-51 L63,-16', stroke=OUTLINE, width=9) + path('M-13,-16 L25,-51 L63,-16', stroke='#ffffff' if snowy else colour, width=5) + clock
    return flat_roof(colour, snowy) + on_front(x, gable)


def house(open_, snowy=False, number=0):
    left, right, deep = LEFT, RIGHT, DEEP
    def apron(wider=0):                     # along both directions of the ground
        (ax, ay), (bx, by), back = corner(left, 0), corner(right, 0), deep + 34 + 2 * wider
        a, b = (ax + 8, ay + 15 + wider), (bx + 32 + wider * 2, by + 2)
        return [a, b, (b[0] - back, b[1] - back / 2), (a[0] - back, a[1] - back / 2)]
    lawn = polygon(apron(), '#efe3cc', width=2)
    side = polygon([corner(left, 0), corner(left, TALL), corner(left, TALL, deep), corner(left, 0, deep)], shade(CREAM, .78), width=2)
    front = polygon([corner(left, 0), corner(right, 0), corner(right, TALL), corner(left, TALL)], CREAM, width=2)
    roof = (flat_roof, tiled_roof, roof_with_clock)[number](ROOFS[number], snowy)
    # The first has awnings in all colours, the others in that of their roof.
    bays = ''.join(on_front(FIRST[0] - i * BAY, bunks() + blankets(colour) if open_ and i == 0 else closed_bay(ROOFS[number] if number else colour, door=i == 2))
        for i, colour in enumerate(COLOURS))
    windows = f'<g transform="matrix(1,.5,0,1,{left - deep},{HIGH - ground(left) - TALL - deep / 2:.1f})">{pane(4, 14, 23, 30)}{pane(4, 78, 23, 34)}</g>'
    sign = (path('M52,262 V214', width=6.4) + path('M52,262 V214', stroke='#fffdf8', width=3.4) + disc(52, 200, 22, '#fffdf8', width=2.4)
        + glyph('🌙' if open_ else '🔒', 52, 200, 27))
    return lawn + side + windows + front + roof + bays + sign


for name, open_ in (('rest_space/restspace_lock', False), ('rest_space/restspace_unlock', True)):
    for number, which in enumerate(('', '_2', '_3')):
        picture(name + which, WIDE, HIGH, lambda open_=open_, number=number: house(open_, False, number))
        picture(f'snow/{name}{which}', WIDE, HIGH, lambda open_=open_, number=number: house(open_, True, number))


def piece(drawing):
    """130 by 200 points around the place of the first bay."""
    return f'<g transform="translate({65 - FIRST[0]},{100 - (HIGH - FIRST[1])})">{on_front(FIRST[0], drawing)}</g>'


picture('rest_space/restspace_room_base', 130, 200, lambda: piece(plate(0, 4, 50, TALL - 4, 0, CREAM, 'none', 0) + bunks()))
picture('rest_space/restspace_room_cover', 130, 200, lambda: piece(blankets(AMBER)))


def made_bed():
    """For the window: nobody sleeps here yet."""
    night = (plate(74, 4, 84, 62, 8, '#5a5486', width=2) + disc(136, 22, 9, '#fff3b0', 'none', 0) + disc(131, 19, 8, '#5a5486', 'none', 0)
        + ''.join(polygon(star_points(x, y, 4), '#fff3b0', 'none', 0) for x, y in ((92, 20), (110, 36), (146, 46)))
        + path('M116,4 V66', width=2))
    frame = (oval(116, 137, 104, 7, SHADOW, fill_opacity=.15) + plate(20, 62, 14, 74, 5, WOOD, width=2) + plate(200, 84, 12, 52, 5, WOOD, width=2)
        + plate(28, 106, 178, 20, 4, shade(WOOD, .86), width=2))
    bedding = (plate(32, 88, 170, 22, 8, '#ffffff', width=2) + plate(38, 74, 50, 20, 10, '#ffffff', width=2)
        + path('M84,110 V92 Q86,82 98,82 H190 Q203,83 203,96 V116 H84Z', '#8fc9f2', width=2)
        + path('M84,110 V92 Q86,82 98,82 H112 Q102,86 102,96 V116 H84Z', '#d8eefc', width=2) + path('M122,92 H186', stroke='#b9e0f8', width=4))
    return night + frame + bedding


picture('rest_space/made_bed', 232, 146, made_bed)
