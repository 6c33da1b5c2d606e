"""The floor of the hospital's halls: slabs with a border, an inlay where a way comes in, and the light of windows that nobody sees.

Rooms lie over it, so whatever is left between forty of them is calm as well.
"""
from math import cos, pi, sin

from studio.ink import RED, disc, mix, oval, path, polygon, shade, tone
from terrain import at, plan

LAND_TINTS = {90: '#58b7b0', 91: '#f2b35e', 92: '#b79be0', 93: '#ef8fa6', 94: '#6f86c9', 95: '#86cc6c'}
# Who comes in for the first time sees a warm floor, and the hospital's colour around it.
FLOOR_TINTS = LAND_TINTS | {90: '#f4bf74'}
SLAB, BORDER = 3, 1.9
# Where the light of a window begins, in tiles from a land's near corner, and how far it leans aside for each tile.
WINDOWS = {90: ((30, 8), (30, 19), (30, 30), (15, 3), (15, 14), (15, 35)), 91: ((30, 5), (18, 5)), 92: ((28, 10), (16, 10)),
    93: ((28, 10), (16, 10)), 94: ((11, 13), (33, 13)), 95: ((28, 10), (16, 10))}
LEAN = .3


def flat(c, points, fill, **more):
    """Any shape on the floor, by its tiles."""
    spots = [at(*point) for point in points]
    xs, ys = zip(*spots)
    c.add((min(xs), min(ys), max(xs), max(ys)), polygon(spots, fill, 'none', 0, **more))


def ring(c, rect, edge, wide, colour):
    """Along all four sides of a land, `edge` tiles from them."""
    x, y, w, h = rect
    for band in ((x + edge, y + edge, w - 2 * edge, wide), (x + edge, y + h - edge - wide, w - 2 * edge, wide), (x + edge, y + edge, wide, h - 2 * edge),
            (x + w - edge - wide, y + edge, wide, h - 2 * edge)):
        c.ground(band, colour)


def slabs(c, rect, base, tint):
    """Each a little lighter or darker than the next, with a thin joint, and a small stone where four of them meet."""
    x, y, w, h = (rect[0] + BORDER, rect[1] + BORDER, rect[2] - 2 * BORDER, rect[3] - 2 * BORDER)
    lines = [[start + (long % SLAB) / 2 + i * SLAB for i in range(int(long // SLAB) + 1)] for start, long in ((x, w), (y, h))]
    for i, a in enumerate(lines[0][:-1]):
        for j, b in enumerate(lines[1][:-1]):
            light = (i * 7 + j * 5 + i * j * 3) % 5
            if light:
                c.ground((a, b, SLAB, SLAB), (shade(base, 1.14), shade(base, .99), shade(base, 1.24), shade(base, .98))[light - 1])
    joint, stone = mix(base, tint, .15), mix(base, tint, .26)
    for a in lines[0]:
        c.ground((a - .04, y, .08, h), joint)
    for b in lines[1]:
        c.ground((x, b - .04, w, .08), joint)
    for a in lines[0]:
        for b in lines[1]:
            flat(c, ((a - .3, b), (a, b - .3), (a + .3, b), (a, b + .3)), stone)


def window_light(c, x, y):
    """Its four panes, as the sun draws them on the floor from the upper right; (x, y) is the corner of its sill."""
    for along in (0, 3.4):
        for away in (0, 4.6):
            corners = ((along, away), (along, away + 4.2), (along + 3, away + 4.2), (along + 3, away))
            flat(c, [(x - far, y + a - LEAN * far) for a, far in corners], '#fff6d0', fill_opacity=.45)


def lamplight(c, x, y):
    """What falls there when it is dark early: round, soft and warm."""
    px, py = at(x - 4, y + 3)
    fade = ''.join(f'<stop offset="{part}" stop-color="{colour}" stop-opacity="{alpha}"/>' for part, colour, alpha in ((0, '#fff6de', .85), (.4, '#ffefcd', .62), (.75, '#ffe6b8', .22), (1, '#ffe2ae', 0)))
    c.add((px - 130, py - 65, px + 130, py + 65), f'<radialGradient id="lamplight">{fade}</radialGradient>' + oval(round(px, 1), round(py, 1), 130, 65, 'url(#lamplight)'))


def threshold(c, land, gate, base, tint):
    """A fan of stone before a way that comes in."""
    x, y, w, h = gate
    left, near = plan.LANDS[land][1][:2]
    if w == 1:
        middle, turn = ((x, y + h / 2), 0) if x == left else ((x + 1, y + h / 2), pi)
    else:
        middle, turn = ((x + w / 2, y), pi / 2) if y == near else ((x + w / 2, y + 1), -pi / 2)

    def fan(r, colour, begins=0.0, ends=pi):
        turns = [turn - pi / 2 + begins + (ends - begins) * i / 18 for i in range(19)]
        flat(c, [middle, *((middle[0] + r * cos(a), middle[1] + r * sin(a)) for a in turns)], colour)
    for r, strength in ((4.2, .4), (4, .08), (3.75, .24)):
        fan(r, mix(base, tint, strength))
    for i in range(0, 7, 2):
        fan(3.75, mix(base, tint, .12), pi * i / 7, pi * (i + 1) / 7)
    fan(1.9, mix(base, tint, .42))
    fan(1.7, mix(base, '#ffffff', .6))


def runner(c, tint):
    """From the gate to where people stand before the desks, with fringes at its end and the hospital's cross."""
    x, y, long, wide = 17.1, 44.4, 9.8, 3.2
    for i in range(11):
        c.ground((x + long, y + .08 + i * (wide - .3) / 10, .42, .14), '#fff8ea')
    for edge, colour in ((-.1, shade(tint, .86)), (0, mix(tint, '#ffffff', .34)), (.26, '#fff8ea'), (.4, mix(tint, '#ffffff', .46))):
        c.ground((x + max(edge, 0) * (edge < .2), y + edge, long - edge, wide - 2 * edge), colour)
    c.ground((x + long - .75, y + .4, .16, wide - .8), '#fff8ea')
    px, py = at(x + long - 2.6, y + wide / 2)
    r = 15
    a, b = .3 * r, .85 * r
    cross = path(f'M{-a},{-b} H{a} V{-a} H{b} V{a} H{a} V{b} H{-a} V{a} H{-b} V{-a} H{-a}Z', mix(RED, '#ffffff', .2), 'none', 0)
    c.add((px - 40, py - 20, px + 40, py + 20), f'<g transform="translate({px},{py}) scale(1,.5)">{disc(0, 0, 22, "#fff8ea", "none", 0)}{cross}</g>')


def hall(c, scene, land):
    x, y, w, h = rect = plan.LANDS[land][1]
    tint, night = LAND_TINTS[land], scene['night']
    base = floor_tone(scene, land)
    c.ground(rect, base)
    slabs(c, rect, base, tint)
    ring(c, rect, .3, 1.05, mix(base, tint, .5))
    ring(c, rect, .72, .2, mix(base, '#ffffff', .7))
    ring(c, rect, BORDER - .28, .2, mix(base, tint, .42))
    for gate_of, gate in plan.gates():
        if gate_of == land:
            threshold(c, land, gate, base, tint)
    if land == 90:
        runner(c, tint)
    for a, b in WINDOWS[land]:
        (lamplight if night or scene['snow'] else window_light)(c, x + a, y + b)


def floor_tone(scene, land):
    """All are equally bright, darker than the light that falls on them."""
    return mix(tone(FLOOR_TINTS[land], 226), scene['floor'], .5 if scene['night'] else .3)
