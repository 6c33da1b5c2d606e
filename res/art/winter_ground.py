"""What winter lays on the ground: heaps beside what was cleared, drifts where the wind turns, and the tracks of whoever went there.

The sun is on top of the snow, and its shade is blue.
"""
import random
from math import cos, hypot, pi, sin

import snow
from studio.ink import oval, path
from terrain import BAYS, CROSSINGS, HIGH, STREETS, WIDE, at, corners, free, inside, plan, pool

SUNNY, SHADE = '#fffcf6', '#a9bdea'
# In tiles, from the middle of a heap to what it lies at: a way, a hedge, the foot of the house.
ASIDE, AT_HEDGE, AT_HOUSE = .45, .5, 1.2


def lobes(heaps, colour, dx=0.0, dy=0.0, size=1.0):
    """All of them as one shape."""
    return path(''.join(f'M{x + dx - r * size:.1f},{y + dy:.1f} a{r * size:.1f},{r * size * .5:.1f} 0 1,0 {2 * r * size:.1f},0 a{r * size:.1f},{r * size * .5:.1f} 0 1,0 {-2 * r * size:.1f},0Z'
        for x, y, r in heaps), colour, 'none', 0)


def bank(c, a, b, lies, size=13.0):
    """Heap after heap along a line of the ground, wherever it `lies`."""
    dice, n, heaps = random.Random(a[0] * 97 + a[1] + b[0]), max(1, round(hypot(b[0] - a[0], b[1] - a[1]) / .8)), []
    for i in range(n + 1):
        x, y = a[0] + (b[0] - a[0]) * i / n, a[1] + (b[1] - a[1]) * i / n
        if lies(x, y):
            px, py = at(x, y)
            heaps.append((px + dice.random() * 4 - 2, py + dice.random() * 2 - 1, size * (.7 + .6 * dice.random())))
    for i in range(0, len(heaps), 12):
        some = heaps[i:i + 13]
        xs, ys = [x for x, *_ in some], [y for _, y, _ in some]
        c.add((min(xs) - 30, min(ys) - 20, max(xs) + 30, max(ys) + 20), lobes(some, SHADE, -2.5, 3) + lobes(some, snow.SHADE) + lobes(some, SUNNY, 1.5, -1.5, .8))


def around(rect, out):
    x, y, w, h = rect
    near, right, far, left = (x - out, y - out), (x + w + out, y - out), (x + w + out, y + h + out), (x - out, y + h + out)
    return (left, far), (far, right), (left, near), (near, right)


def cleared(c, rects):
    """What was shovelled off a way lies beside it."""
    for rect in rects:
        for a, b in around(rect, ASIDE):
            bank(c, a, b, lambda x, y: free(x, y, .4))


def ploughed(c, rect):
    """A bank at both kerbs, and a little snow between the wheels of each lane."""
    x, y, w, h = rect
    for across in (.22, .72):
        a = across * (min(w, h) - .5)
        c.ground((x + a, y, .5, h) if h > w else (x, y + a, w, .5), snow.WHITE, fill_opacity=.16)
    kept = [(a - 1, b - 1, w + 2, h + 2) for a, b, w, h in (*CROSSINGS, *BAYS, *(street for street in STREETS if street != rect))]
    for a, b in around(rect, -.2):
        bank(c, a, b, lambda x, y: not any(inside(one, x, y) for one in kept), 10)


def at_house(c, rect):
    """The wind leaves it before the two near walls, and the doors are kept free."""
    gates = [gate for _, gate in plan.gates()]
    for a, b in around(rect, AT_HOUSE)[2:]:
        bank(c, a, b, lambda x, y: not any(inside(gate, x, y, 2.4) for gate in gates), 12)


def at_hedge(c, a, b):
    along_x = a[1] == b[1]
    for side in (AT_HEDGE, -AT_HEDGE):
        bank(c, *((x, y + side) if along_x else (x + side, y) for x, y in (a, b)), lambda x, y: free(x, y, .5), 10)


def trodden(c, rect, colour):
    """The steps of those who went along a way, this way and that."""
    x, y, w, h = rect
    dice, long, wide = random.Random(x * 97 + y), max(w, h), min(w, h)
    for _ in range(round(long * wide / 34)):
        along, across, steps, drift = dice.random() * (long - 6), .4 + dice.random() * (wide - .8), dice.randint(7, 15), dice.random() * .08 - .04
        d = ''
        for i in range(steps):
            a, b = along + .62 * i, across + drift * i + (.13, -.13)[i % 2]
            if a < long - .3 and .2 < b < wide - .2:
                d += 'M%.1f,%.1f l%s ' % (*at(*((x + a, y + b) if w > h else (x + b, y + a))), '2.6,-1.3' if w > h else '-2.6,-1.3')
        if d:
            px, py = at(*((x + along, y + across) if w > h else (x + across, y + along)))
            c.add((px - 160, py - 90, px + 160, py + 20), path(d, stroke=colour, width=3))


def cover(c, dice, lies):
    """What nobody cleared: `lies` says where."""
    dunes(c, dice, lies)
    tracks(c, dice, lies)


def tracks(c, dice, lies):
    """Over the fresh snow: of people, of hares, and now and then of a sledge."""
    for number in range(230):
        x, y = plan.place((dice.random() * WIDE, dice.random() * HIGH))
        turn, bend, places = dice.random() * 2 * pi, dice.random() * .06 - .03, []
        while lies(x, y) and len(places) < 46:
            places.append((x, y, turn))
            x, y, turn = x + .62 * cos(turn), y + .62 * sin(turn), turn + bend
        if len(places) < 9:
            continue
        spots = [at(a, b) for a, b, _ in places]
        xs, ys = zip(*spots)
        if number % 4 == 3:
            d = ''.join('M' + ' L'.join('%.1f,%.1f' % at(a - side * sin(way), b + side * cos(way)) for a, b, way in places) for side in (.3, -.3))
            drawing = path(d, stroke=SHADE, width=2.6, stroke_opacity=.7)
        else:
            side, size = ((.17, 1), (.1, .62))[number % 2]
            feet = [at(a - side * (-1) ** i * sin(way), b + side * (-1) ** i * cos(way)) for i, (a, b, way) in enumerate(places)]
            drawing = ''.join(oval(round(px, 1), round(py, 1), 3.4 * size, 2.1 * size, SHADE) for px, py in feet)
        c.add((min(xs) - 12, min(ys) - 12, max(xs) + 12, max(ys) + 12), drawing)


def dunes(c, dice, lies):
    """Long and low, as the wind has left them."""
    for _ in range(120):
        x, y = plan.place((dice.random() * WIDE, dice.random() * HIGH))
        if lies(x, y):
            px, py = at(x, y)
            r = 40 + dice.random() * 50
            c.add((px - 1.4 * r, py - r, px + 1.4 * r, py + r), ''.join(path(pool(dice, px - r * .1, py + r * .08, r * k, r * .26 * k), SHADE, 'none', 0, fill_opacity=.13) for k in (1, .86, .7))
                + path(pool(dice, px + r * .06, py - r * .03, r * .8, r * .17), SUNNY, 'none', 0, fill_opacity=.85))
