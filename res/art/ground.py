"""The ground under the hospital: streets, lawns, floors of the lands and the country around, cut into twelve pictures.

Where everything lies comes from the map's plan. Each scene of the expansion store is another set of colours.
"""
import random
import sys

from studio import green
from studio.easel import ROOT, picture
from studio.ink import OUTLINE, RED, SHADOW, disc, glyph, mix, oval, path, polygon, shade

sys.path.insert(0, f'{ROOT}/tools/map')
import plan  # noqa: E402

WIDE, HIGH = plan.TW * plan.SIZE, plan.TH * plan.SIZE
COLUMNS, ROWS = 4, 3
LAND_TINTS = {90: '#58b7b0', 91: '#f2b35e', 92: '#b79be0', 93: '#ef8fa6', 94: '#6f86c9', 95: '#86cc6c'}

SUMMER = {'grass': '#aed982', 'road': '#c9c6cf', 'paving': '#f3e6cc', 'floor': '#fdf6e9', 'water': '#8fd4ee', 'tuft': '#86bf5d', 'trees': ('#6fbf62', '#86cc6c', '#5fb27a', '#f4a9b8'), 'blooms': ('#ffffff', '#ffd257', '#f58ac0'),
          'far': ('🌻', '🐑', '🍄', '🌷', '🐇', '🐑'), 'fir': False}
SMALL = {'🌻': 34, '🌷': 28, '🍄': 24, '🐑': 30, '🐧': 30, '🛷': 34, '🐇': 26, '🦇': 30, '👻': 34, '🎁': 30, '🔔': 30, '🐼': 40, '🦌': 46, '🎍': 40, '🎅': 42}
SCENES = {1001: SUMMER,
          1002: SUMMER | {'grass': '#ffd0de', 'road': '#e0b594', 'paving': '#fff0f5', 'tuft': '#f59ab5', 'water': '#fff3da', 'trees': ('#8fe0d0', '#ffb0c8', '#c9b0f5', '#fff0a0'), 'far': ('🍭', '🧁', '🍩', '🍬', '🍦', '🍪')},
          1003: SUMMER | {'grass': '#eef5fb', 'road': '#b9c3d4', 'paving': '#dfe8f2', 'tuft': '#c3d5e6', 'water': '#bfe6f5', 'trees': ('#6fae9a', '#7fbfa8', '#5f9e94', '#6fae9a'), 'blooms': ('#ffffff',), 'far': ('⛄', '🐧', '🛷', '🐧', '⛄', '🦌'), 'fir': True},
          1008: SUMMER | {'grass': '#a48fc0', 'road': '#7f7a98', 'paving': '#d9c6b0', 'tuft': '#7f6aa0', 'water': '#7fc96a', 'trees': ('#e08a4a', '#b05f5a', '#d9a04a', '#7a5a9a'), 'blooms': ('#ffb04a',), 'far': ('🎃', '👻', '🍄', '🦇', '🎃', '🕸️')},
          1011: SUMMER | {'grass': '#bfd98a', 'road': '#c4b8a8', 'paving': '#f2dcb8', 'trees': ('#6fa85f', '#f4a9b8', '#8fbf5f', '#f4a9b8'), 'far': ('🏮', '🐼', '🎋', '🏮', '🎍', '🐼')},
          1012: SUMMER | {'grass': '#e4f1ea', 'road': '#b9bccd', 'paving': '#f5e0dc', 'tuft': '#b5d5c3', 'water': '#cfeaf8', 'trees': ('#4f9e6a', '#5fae74', '#4f9e6a', '#6fb87f'), 'blooms': ('#ef5b6c',), 'far': ('🎄', '🎁', '🦌', '⛄', '🎅', '🔔'), 'fir': True},
          1013: SUMMER | {'grass': '#5d8296', 'road': '#5f5f88', 'paving': '#b9a9b4', 'floor': '#d8d0dc', 'tuft': '#4a6c82', 'water': '#3f62b8', 'trees': ('#b0804e', '#a86a5c', '#5b9a86', '#4f7f8f'), 'blooms': ('#ffe08a',), 'far': ('🏮', '🐇', '🥮', '🌕', '🏮', '🐇')}}


def at(x, y, z=0):
    px, py = plan.point(x, y)
    return px, HIGH - py - z


class Canvas:
    """Shapes with the box that they fill, so that a picture draws only its own."""

    def __init__(self):
        self.shapes = []

    def add(self, box, drawing):
        self.shapes.append((box, drawing))

    def ground(self, rect, fill, stroke='none', width=0, **more):
        x, y, w, h = rect
        points = [at(x, y), at(x + w, y), at(x + w, y + h), at(x, y + h)]
        self.add((points[3][0] - 4, points[2][1] - 4, points[1][0] + 4, points[0][1] + 4), polygon(points, fill, stroke, width, **more))

    def slant(self, rect, begins, wide, lean, fill, **more):
        """A band across all of the ground, from its near edge to its far one."""
        x, y, w, h = rect
        ends = ((begins, 0), (begins + wide, 0), (begins + wide - lean, h), (begins - lean, h))
        points = [at(x + min(max(a, 0), w), y + b) for a, b in ends]
        self.add((points[3][0], points[2][1], points[1][0], points[0][1]), polygon(points, fill, 'none', 0, **more))

    def stand(self, x, y, drawing, size=1.0, mirror=False, wide=34, high=86):
        px, py = at(x, y)
        self.add((px - wide * size, py - high * size, px + wide * size, py + 12), green.at(px, py, drawing, size, mirror))

    def cut(self, left, top, width, height):
        right, bottom = left + width, top + height
        inside = ''.join(drawing for (a, b, c, d), drawing in self.shapes if c > left and a < right and d > top and b < bottom)
        return f'<g transform="translate({-left},{-top})">{inside}</g>'


STREETS = ((6, -20, 6, 138), (8, 106, 90, 5))
SQUARE = ((-4, 38, 4, 37), (-12, 39, 8, 3), (-22, 39, 18, 4), (-9, 70, 6, 3), (-4, 44, 6, 4), (-3, 12, 3, 27))
GARDEN = ((59, 5, 2, 12), (59, 14, 15, 2), (69, 5, 2, 19), (79, 5, 2, 19), (69, 17, 12, 2))
# Below the promenade, around each building, and the way there.
YARDS = [rect for x, y, w, h in (entry.ground for entry in plan.ENTRIES) if y < 0 < x
         for rect in ((x + w // 2 - 1, y + h, 2, 1 - y - h), (x - 1, y - 1, w + 2, h + 2))]
CROSSINGS = ((6, 44, 6, 4), (6, 69, 6, 4), (6, 1, 6, 4))
LAWNS = ((54, 5, 38, 19), (54, 24, 4, 72), (16, 65, 34, 4), (12, 5, 4, 64))
CAR_PARK = (17, 97, 46, 9)


def inside(rect, x, y, edge=0):
    a, b, w, h = rect
    return a - edge <= x < a + w + edge and b - edge <= y < b + h + edge


PAVED = [*STREETS, *SQUARE, *YARDS, *GARDEN, CAR_PARK, *(rect for _, rect in plan.WALKWAYS.values()), *(rect for _, rect in plan.LANDS.values())]
BUILT = [entry.ground for entry in plan.ENTRIES] + [(x - 7, y + 1, 19, 13) for x, y in plan.DORMITORIES]


def free(x, y, edge=.4):
    """Grass on which nothing stands."""
    return not any(inside(rect, x, y, edge) for rect in PAVED + BUILT)


def tree_fits(x, y):
    """Nobody walks, and no building stands, where the tree's crown would be seen."""
    return all(free(x + k + d, y + k - d, 1) for k in (0, 1.5, 3, 4.5) for d in (-1, 0, 1))


def street(c, scene):
    road = scene['road']
    for rect in STREETS:
        x, y, w, h = rect
        c.ground((x - .5, y - .5, w + 1, h + 1), shade(road, 1.45), OUTLINE, 1.4)
        c.ground(rect, road, shade(road, .86), 1.6)
    for a, b in (((9, -19), (9, 117)), ((9, 108.5), (97, 108.5))):
        n = int(max(b[0] - a[0], b[1] - a[1]) // 4)
        for i in range(n):
            p, q = ((a[0] + (b[0] - a[0]) * (i + f) / n, a[1] + (b[1] - a[1]) * (i + f) / n) for f in (0, .5))
            c.ground((p[0] - .12, p[1], .24, q[1] - p[1]) if a[0] == b[0] else (p[0], p[1] - .12, q[0] - p[0], .24), '#ffffff', fill_opacity=.9)
    c.ground(CAR_PARK, shade(road, 1.3), OUTLINE, 1.6)
    for x, y in plan.SLOTS:
        c.ground((x - 1.5, y - 3, 4, 7), shade(road, 1.12), '#ffffff', 3)


def paved(c, rect, colour, step=2, darker=.955):
    """Slabs, every other one a little darker."""
    x, y, w, h = rect
    c.ground(rect, colour)
    for i in range(0, w, step):
        for j in range(0, h, step):
            if ((x + i) // step + (y + j) // step) % 2:
                c.ground((x + i, y + j, min(step, w - i), min(step, h - j)), shade(colour, darker))


def ways(c, rects, colour, step=2):
    """First all edges, then all slabs: where two ways meet, no line crosses them."""
    for x, y, w, h in rects:
        c.ground((x - .12, y - .12, w + .24, h + .24), shade(colour, .8), OUTLINE, 1.4)
    for rect in rects:
        paved(c, rect, colour, step, .974)


def mown(c, rect, grass, wide=3):
    """Up and down, as the mower went."""
    x, y, w, h = rect
    c.ground(rect, shade(grass, .92))
    for i in range(0, max(w, h), 2 * wide):
        stripe = (x + i, y, min(wide, w - i), h) if w > h else (x, y + i, w, min(wide, h - i))
        c.ground(stripe, shade(grass, .965))


def paths(c, scene):
    colour = scene['paving']
    ways(c, (*SQUARE, *YARDS), colour)
    for rect in LAWNS:
        mown(c, rect, scene['grass'])
    ways(c, GARDEN, shade(colour, 1.3), 1)
    ways(c, [rect for _, rect in plan.WALKWAYS.values()], colour)
    for x, y, w, h in CROSSINGS:
        c.ground((x + .1, y, w - .2, h), scene['road'])
        for i in range(w):
            c.ground((x + i + .22, y + .2, .56, h - .4), '#ffffff', fill_opacity=.94)


def plinth(c, rect, tone):
    """The house stands a step above the ground, and its two near sides show it."""
    x, y, w, h = rect
    left, near, right = (x, y + h), (x, y), (x + w, y)
    for a, b, light in ((left, near, .74), (near, right, .86)):
        points = [at(*a), at(*b), at(*b, -STEP), at(*a, -STEP)]
        (lowest, _), (highest, _) = min(points), max(points)
        box = (lowest - 4, min(py for _, py in points) - 4, highest + 4, max(py for _, py in points) + 16)
        c.add(box, polygon([(px, py + 9) for px, py in points], SHADOW, 'none', 0, fill_opacity=.14) + polygon(points, shade(tone, light), OUTLINE, 1.6))
    c.ground(rect, shade(tone, .8), OUTLINE, 1.8)


STEP = 8


def inlaid(c, x, y, size, tone, tint):
    """A flower of stone in the floor of a hall, `size` in tiles from its middle. Rooms lie over it."""
    def stone(strength):
        return mix(tone, tint, strength)
    px, py = at(x, y)
    r = size * 16 * 2 ** .5         # seen from above; the ground is half as high as it is wide
    petals = ''.join(path(f'M0,{-.2 * r:.1f} Q{wide * r:.1f},{-.5 * r:.1f} 0,{-long * r:.1f} Q{-wide * r:.1f},{-.5 * r:.1f} 0,{-.2 * r:.1f}Z', stone(strength),
        'none', 0, transform=f'rotate({turn + k * 90})')
        for turn, wide, long, strength in ((22.5, .13, .7, .16), (67.5, .13, .7, .16), (0, .2, .8, .3), (45, .2, .8, .22)) for k in range(4))
    rings = ''.join(disc(0, 0, round(part * r, 1), stone(strength), 'none', 0)
        for part, strength in ((1, .34), (.95, .04), (.92, .2), (.86, .05)))
    c.add((px - r, py - r / 2, px + r, py + r / 2), f'<g transform="translate({px},{py}) scale(1,.5)">{rings}{petals}</g>')


def cross_in_floor(c, x, y, size, tone, tint):
    """The middle of that flower."""
    px, py = at(x, y)
    r = size * 16 * 2 ** .5
    a, b = .05 * r, .155 * r
    cross = path(f'M{-a},{-b} H{a} V{-a} H{b} V{a} H{a} V{b} H{-a} V{a} H{-b} V{-a} H{-a}Z', mix(tone, RED, .62), 'none', 0)
    plates = disc(0, 0, round(.25 * r, 1), mix(tone, tint, .34), 'none', 0) + disc(0, 0, round(.215 * r, 1), mix(tone, '#ffffff', .7), 'none', 0)
    c.add((px - r, py - r / 2, px + r, py + r / 2), f'<g transform="translate({px},{py}) scale(1,.5)">{plates}{cross}</g>')


def lands(c, scene):
    for land, (_, rect) in plan.LANDS.items():
        x, y, w, h = rect
        tint = LAND_TINTS[land]
        tone = mix(scene['floor'], shade(tint, 1.6), .08)
        plinth(c, (x - .3, y - .3, w + .6, h + .6), tone)
        paved(c, rect, tone, darker=.964)
        # Four slabs meet at a small stone in the colour of the land.
        for i in range(x + 4, x + w - 2, 4):
            for j in range(y + 4, y + h - 2, 4):
                c.ground((i - .34, j - .34, .68, .68), mix(tone, tint, .27))
        middle = x + w / 2, y + h / 2, min(w, h) * .27
        inlaid(c, *middle, tone, tint)
        # The floor is polished.
        for a in range(6, w - 2, 13):
            for begins, wide in ((a, 2.6), (a + 3.3, .8)):
                c.slant(rect, begins, wide, 5, '#ffffff', fill_opacity=.42)
        cross_in_floor(c, *middle, tone, tint)
        for edge, wide, strength in ((.4, .95, .36), (1.7, .22, .24)):
            colour = mix(tone, tint, strength)
            for band in ((x + edge, y + edge, w - 2 * edge, wide), (x + edge, y + h - edge - wide, w - 2 * edge, wide),
                    (x + edge, y + edge, wide, h - 2 * edge), (x + w - edge - wide, y + edge, wide, h - 2 * edge)):
                c.ground(band, colour)
    for rect in plan.CUT_OUTS.values():
        mown(c, rect, scene['grass'])
        c.ground(rect, 'none', OUTLINE, 1.6)
        x, y, w, _ = rect
        ways(c, [(x, y + 6, w, 2)], scene['paving'])


def doorsteps(c):
    """A mat in the colour of the land where a way enters it; on the near sides it hangs down over the step."""
    for land, (x, y, w, h) in plan.gates():
        colour = mix(LAND_TINTS[land], '#ffffff', .25)
        left, near = plan.LANDS[land][1][:2]
        edge = ((x - .3, y + h), (x - .3, y), .78) if x == left else ((x, y - .3), (x + w, y - .3), .88) if y == near else None
        if edge:
            a, b, light = edge
            points = [at(*a), at(*b), at(*b, -STEP), at(*a, -STEP)]
            c.add((points[0][0] - 4, min(points[0][1], points[1][1]) - 4, points[1][0] + 4, max(points[2][1], points[3][1]) + 4),
                polygon(points, shade(colour, light), OUTLINE, 1.3))
            x, y, w, h = (x - .3, y, w + .3, h) if x == left else (x, y - .3, w, h + .3)
        c.ground((x, y, w, h), colour, OUTLINE, 1.3)


def clumps(dice, count):
    """Where grass grows high: a few tufts together, or some flowers, and nothing for a while."""
    for _ in range(count):
        px, py, blooms = dice.random() * WIDE, dice.random() * HIGH, dice.random() < .3
        for _ in range(dice.randint(2, 5)):
            yield px + dice.gauss(0, 17), py + dice.gauss(0, 8), blooms


def country(c, scene):
    """Everything green, and what one sees at the edges of the world."""
    dice = random.Random(12)
    grass = scene['grass']
    for _ in range(90):
        px, py, r = dice.random() * WIDE, dice.random() * HIGH, 60 + dice.random() * 120
        c.add((px - r, py - r, px + r, py + r), oval(round(px), round(py), round(r), round(r * .46), shade(grass, 1.16 if dice.random() < .6 else .96), fill_opacity=.55))
    yield                           # what follows lies above the streets
    for px, py, blooms in clumps(dice, 760):
        x, y = plan.place((px, HIGH - py))
        if free(x, y):
            drawing = green.tuft(scene['tuft']) if not blooms else ''.join(disc(dx, dy, 1.9, dice.choice(scene['blooms']), shade(grass, .7), .7) for dx, dy in ((0, 0), (6, -3), (-4, -5)))
            c.add((px - 8, py - 12, px + 8, py + 4), green.at(px, py, drawing))
    pond(c, scene)
    standing, taken = [], []
    for _ in range(5200):
        x, y = plan.place((dice.random() * WIDE, dice.random() * HIGH))
        outside = not inside((0, 0, 96, 96), x, y)
        if all((x - a) ** 2 + (y - b) ** 2 > 15 for a, b in taken) and tree_fits(x, y) and outside and not near_pond(x, y):
            taken.append((x, y))
            roll = dice.random()
            if roll < .05 and taken:
                character = scene['far'][len(standing) % len(scene['far'])]
                size = SMALL.get(character, 54)
                standing.append((x, y, oval(0, -2, size * .42, size * .13, SHADOW, fill_opacity=.2) + glyph(character, 0, -size * .43, size), 1))
            elif roll < .25:
                standing.append((x, y, green.bush(dice.choice(scene['trees'][:3]), dice.choice(('', *scene['blooms']))), 1.1))
            else:
                colour = dice.choice(scene['trees'])
                kind = green.fir(colour, True) if scene['fir'] else (green.broad_tree if roll < .7 else green.round_tree)(colour)
                standing.append((x, y, kind, .85 + dice.random() * .35))
    for x, y, drawing, size in sorted(standing, key=lambda s: -(s[0] + s[1])):
        c.stand(x, y, drawing, size)


POND = (46, -26)


def near_pond(x, y):
    (px, py), (qx, qy) = at(x, y), at(*POND)
    return abs(px - qx) < 210 and -70 < py - qy < 140


def pond(c, scene):
    px, py = at(*POND)
    d = f'M{px - 150},{py} Q{px - 150},{py - 50} {px - 60},{py - 52} Q{px + 20},{py - 74} {px + 90},{py - 44} Q{px + 170},{py - 30} {px + 140},{py + 16} Q{px + 120},{py + 60} {px + 10},{py + 52} Q{px - 130},{py + 62} {px - 150},{py}Z'
    ripples = ''.join(path(f'M{px + a},{py + b} q10,-5 20,0 q10,5 20,0', stroke='#ffffff', width=2.4, stroke_opacity=.8) for a, b in ((-100, -10), (-20, 24), (50, -20), (60, 26), (-40, -30)))
    life = ''.join(glyph(g, px + a, py + b, s) for g, a, b, s in (('🦆', -60, -4, 26), ('🦆', -26, 12, 20), ('🪷', 80, 2, 26))) if scene is SUMMER else ''
    c.add((px - 180, py - 90, px + 190, py + 80), path(d, '#e8d5a8', width=1.8, transform='translate(0,7)') + path(d, scene['water'], width=1.8) + ripples + life)


def draw(scene):
    c = Canvas()
    c.add((0, 0, WIDE, HIGH), f'<rect x="-10" y="-10" width="{WIDE + 20}" height="{HIGH + 20}" fill="{scene["grass"]}"/>')
    greenery = country(c, scene)
    next(greenery)
    street(c, scene)
    paths(c, scene)
    lands(c, scene)
    doorsteps(c)
    next(greenery, None)
    return c


drawn = {}


def part(number, column, row):
    """One of the twelve; each is a little larger than its place and covers the seam."""
    if number not in drawn:
        drawn[number] = draw(SCENES[number])
    wide, high = WIDE // COLUMNS, HIGH // ROWS
    return drawn[number].cut(wide * column - 2, high * row - 3, wide + 4, high + 6)


for number in SCENES:
    for i in range(COLUMNS * ROWS):
        picture(f'map/map_{number}_{i + 1:02}', WIDE // COLUMNS + 4, HIGH // ROWS + 6, lambda number=number, i=i: part(number, i % COLUMNS, i // COLUMNS))
