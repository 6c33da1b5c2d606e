"""Where the staff hangs up its coats: somebody to be proud of, with a locker for each piece of gear."""
from math import cos, radians, sin

from studio.easel import picture
from studio.ink import (BLUE, GOLD, GREEN, LEAF, OUTLINE, PINK, RED, SHADOW, TEAL, VIOLET, WOOD, disc, glyph, group, oval, path, plate, polygon,
    shade, star_points, tag)

WIDE, HIGH = 543, 244
FLOOR = 196


def honour(x, y, r, reach=190):
    """Rays, and a laurel that is open at the top."""
    rays = ''.join(path('M%.1f,%.1f L%.1f,%.1f L%.1f,%.1fZ' % (x, y, *(p for turn in (-7.5, 7.5) for p in (x + reach * cos(radians(a + turn)), y
        + reach * sin(radians(a + turn))))),
        '#fff3c4', 'none', 0, fill_opacity=.75) for a in range(0, 360, 30))
    leaves = ''
    for side in (-1, 1):
        for i in range(9):
            a = radians(90 - side * (14 + i * 16.5))
            lx, ly = x + r * cos(a), y + r * sin(a)
            for turn in (-34, 34):
                leaves += path('M0,0 Q7,-8 17,0 Q7,8 0,0Z', LEAF if turn > 0 else shade(LEAF, .82), width=1.3,
                    transform=f'translate({lx:.1f},{ly:.1f}) rotate({90 - side * (14 + i * 16.5) - side * 90 + turn:.1f})')
    return rays + disc(x, y, r - 7, '#fff8e0', 'none', 0, fill_opacity=.9) + leaves


def bunting(x, y, wide, count):
    colours = (RED, GOLD, TEAL, PINK, BLUE, GREEN, VIOLET)
    step = wide / count
    sag = lambda t: 4 * 11 * t * (1 - t)
    out = path(f'M{x},{y} Q{x + wide / 2},{y + 22} {x + wide},{y}', width=2)
    for i in range(count):
        t = (i + .5) / count
        fx, fy = x + wide * t, y + sag(t)
        out += polygon([(fx - step * .4, fy), (fx + step * .4, fy), (fx, fy + 17)], colours[i % 7], width=1.6)
    return out


def lockers(x, y, count=4):
    out = plate(x + 3, y + 6, count * 82 + 10, 102, 10, SHADOW, 'none', 0, fill_opacity=.18) + plate(x, y, count * 82 + 10, 102, 10, WOOD,
        width=2.2) + plate(
        x + 4, y + 3, count * 82 + 2, 4, 2, '#ffffff', 'none', 0, fill_opacity=.45)
    for i in range(count):
        cx = x + 8 + i * 82
        out += plate(cx, y + 10, 77, 84, 8, shade(WOOD, .72), width=1.8) + plate(cx + 1.4, y + 82, 74, 11, 5, shade(WOOD, .86), 'none', 0)
    out += glyph('🪴', x + 8 + 3 * 82 + 38, y + 55, 52)
    return out


def staff_room():
    stripes = ''.join(plate(i * 36, 0, 18, HIGH, 0, '#ffe3b3', 'none', 0, fill_opacity=.55) for i in range(16))
    floor = plate(-5, FLOOR, WIDE + 10, 60, 0, '#e7b97f', width=2) + ''.join(path(f'M{x},{FLOOR} l-14,60', stroke='#cf9d62', width=1.5)
        for x in range(20, 600, 58)) + plate(
        -5, FLOOR - 8, WIDE + 10, 9, 0, '#ffffff', width=1.8)
    carpet = oval(98, 226, 92, 20, shade(RED, .8), OUTLINE, 2) + oval(98, 223, 92, 20, RED, OUTLINE, 2) + oval(98, 223, 80, 15.5, 'none', GOLD, 2.4)
    board = plate(202, 10, 333, 122, 14, '#e8c48d', width=2) + plate(207, 15, 323, 112, 10, '#fffdf8', '#d9b27a', 1.6)
    edge = tag('clipPath', plate(1, 1, WIDE - 2, HIGH - 2, 16, '#ffffff', 'none', 0), id='edge')
    inside = plate(0, 0, WIDE, HIGH, 0, '#ffedc9', 'none', 0) + stripes + group(honour(98, 112, 84)) + floor + carpet + bunting(-8, 6, 210,
        8) + board + lockers(200, 138)
    return tag('defs', edge) + group(inside, clip_path='url(#edge)') + plate(1, 1, WIDE - 2, HIGH - 2, 16, 'none')


picture('staff/room', WIDE, HIGH, staff_room)


def stage(wide=176, high=210, lift=0):
    """The same corner alone: for the sheet over the map, and larger for somebody who has just come. `lift` leaves room below the carpet."""
    low, middle = high - 20.4 - lift, wide / 2
    stripes = ''.join(plate(i * 36, 0, 18, high, 0, '#ffe3b3', 'none', 0, fill_opacity=.55) for i in range(wide // 36 + 1))
    floor = plate(-5, low - 21.6, wide + 10, 60 + lift, 0, '#e7b97f', width=2) + plate(-5, low - 28.6, wide + 10, 8, 0, '#ffffff', width=1.8)
    across = middle - 10
    carpet = (oval(middle, low + 2.4, across, across * .19, shade(RED, .8), OUTLINE, 2) + oval(middle, low, across, across * .19, RED, OUTLINE, 2)
        + oval(middle, low, across - 10, across * .146, 'none', GOLD, 2.2))
    edge = tag('clipPath', plate(1, 1, wide - 2, high - 2, 16, '#ffffff', 'none', 0), id='edge')
    return (tag('defs', edge) + group(plate(0, 0, wide, high, 0, '#ffedc9', 'none', 0), stripes, honour(middle, low - wide * .53, wide * .42, high), floor, carpet,
        bunting(-8, 4, wide + 16, round(wide / 25)), clip_path='url(#edge)')
        + plate(1, 1, wide - 2, high - 2, 16, 'none'))


picture('staff/stage', 176, 210, stage)
def shelf():
    """For what somebody wears, with a pot for their own piece; the narrow ones are for what they learn."""
    wide = 416
    gear = ''.join(plate(7 + i * 61, 8, 58, 54, 7, shade(WOOD, .72), width=1.7) for i in range(4))
    books = ''.join(plate(258 + i * 38.4, 8, 35.4, 54, 6, shade(WOOD, .86), width=1.6) + group(glyph('📖', 275.7 + i * 38.4, 35, 22), opacity=.28) for i in range(4))
    return plate(1, 1, wide - 2, 66, 10, WOOD, width=2.2) + path(f'M10,5 H{wide - 10}', stroke='#ffffff', width=2.6, stroke_opacity=.45) + gear + glyph('🪴', 219, 35, 38) + books


picture('staff/shelf', 416, 68, shelf)


def certificate(earned):
    """What somebody has learned hangs on the wall; the other frames wait."""
    if not earned:
        return plate(2, 2, 126, 72, 8, '#f3e3c8', '#dcc296', 2) + plate(8, 8, 114, 60, 4, '#f8edd8', '#e4cfa6', 1.6)
    seal = path('M109,54 l-5,15 l6,-3 l5,4 l3,-16Z', shade(RED, .85), width=1.4) + polygon(star_points(112, 52, 10, .8, 10), RED,
        width=1.5) + disc(112, 52, 4.4, shade(RED, 1.3), 'none', 0)
    return (plate(1, 3, 128, 72, 9, SHADOW, 'none', 0, fill_opacity=.2) + plate(2, 1, 126, 72, 8, GOLD)
        + plate(8, 7, 114, 60, 4, '#fffdf4', shade(GOLD, .75), 1.6) + path(
        'M8,2.6 H120', stroke='#ffffff', width=2, stroke_opacity=.7) + seal)


picture('staff/certificate', 130, 76, certificate(True))
picture('staff/certificate_empty', 130, 76, certificate(False))
picture('staff/arrival', 250, 292, lambda: stage(250, 292, 8))
picture('staff/offer', 300, 408, lambda: stage(300, 408, 62))
picture('staff/elite', 232, 360, lambda: stage(232, 360, 82))
