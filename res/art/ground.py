"""The ground under the hospital: streets, lawns, floors of the lands and the country around, cut into twelve pictures.

Where everything lies comes from the map's plan. Each scene of the expansion store is another set of colours.
"""
import greenery
from greenery import mown
from halls import LAND_TINTS, floor_tone, hall
from studio import green
from studio.easel import picture
from studio.ink import OUTLINE, SHADOW, mix, polygon, shade
from terrain import (BAYS, CAR_PARK, CAR_PARK_LAWN, CROSSINGS, GARDEN, HIGH, LAWNS, SQUARE, STREETS, VISITORS_CARS, WIDE, YARDS, Canvas, at, plan)
from traffic import KINDS, MIDDLE

COLUMNS, ROWS = 4, 3

# `deep`: how much of the tufts' colour the meadows have. Of the woods, the first four kinds stand along the streets too. `beds` are flowers that go together, or berries in the snow.
SUMMER = {'grass': '#aed982', 'road': '#c9c6cf', 'paving': '#f3e6cc', 'floor': '#fdf6e9', 'water': '#8fd4ee', 'tuft': '#86bf5d', 'deep': .6,
          'woods': ((green.broad_tree, '#6fbf62'), (green.linden, '#86cc6c'), (green.birch, '#a5d46a'), (green.round_tree, '#f7b3c4'),
              (green.fir, '#5aa877'), (green.poplar, '#62b57c'), (green.broad_tree, '#8bcb5c')),
          'bushes': ('#6fbf62', '#86cc6c', '#5fb27a'), 'beds': (('#f58ac0', '#ffffff', '#ffb9d6'), ('#b79be0', '#8fa6ee', '#ffffff'), ('#ffd257', '#ffffff', '#ffab5e')),
          'far': ('🌻', '🐑', '🍄', '🌷', '🐑', '🍄'), 'night': False, 'snow': False}
# Snow is nearly white, with blue shadows; the ways are swept.
WINTER = {'snow': True, 'deep': .14, 'road': '#b9c3d4', 'paving': '#f3e8d6', 'beds': (('#d9566a', ), ('#7f93cf', ), ('#d9566a', ))}
SCENES = {1001: SUMMER,
          1002: SUMMER | {'grass': '#ffd0de', 'deep': .3, 'road': '#e0b594', 'paving': '#fff0f5', 'tuft': '#f59ab5', 'water': '#fff3da',
              'woods': ((green.lolly, '#8fe0d0'), (green.round_tree, '#ffb0c8'), (green.linden, '#c9b0f5'), (green.lolly, '#ffb0c8'), (green.broad_tree, '#a5e6d8'), (green.lolly, '#ffe27a')),
              'bushes': ('#8fe0d0', '#ffb0c8', '#c9b0f5'), 'far': ('🍭', '🧁', '🍩', '🍬', '🍦', '🍪')},
          1003: SUMMER | WINTER | {'grass': '#fafcff', 'tuft': '#b3cbea', 'water': '#bfe6f5',
              'woods': ((green.snowy_fir, '#6fae9a'), (green.birch, '#dcebf7'), (green.snowy_fir, '#7fbfa8'), (green.broad_tree, '#d3e5f4'), (green.snowy_fir, '#5f9e94'), (green.snowy_fir, '#74b3a4')),
              'bushes': ('#d3e5f4', '#9cc9bd', '#dcebf7'), 'far': ('⛄', '🐧', '🛷', '⛄', '🐧', '🛷')},
          1008: SUMMER | {'grass': '#a48fc0', 'road': '#7f7a98', 'paving': '#d9c6b0', 'tuft': '#7f6aa0', 'water': '#7fc96a',
              'woods': ((green.broad_tree, '#e08a4a'), (green.bare, '#f0a04a'), (green.linden, '#d9a04a'), (green.round_tree, '#b9645f'), (green.bare, '#d9674a'), (green.pine, '#7d62a6')),
              'bushes': ('#7a5a9a', '#d98a4a', '#8f6fb0'), 'night': True, 'beds': (('#ffb04a', '#ffe08a'), ('#c9a8f0', '#ffffff'), ('#ff8a5e', '#ffd257')), 'far': ('🎃', '👻', '🍄', '🦇', '🎃', '👻')},
          1011: SUMMER | {'grass': '#bfd98a', 'road': '#c4b8a8', 'paving': '#f2dcb8',
              'woods': ((green.pine, '#6fa85f'), (green.round_tree, '#f7b3c4'), (green.linden, '#8fbf5f'), (green.round_tree, '#fbd3dc'), (green.pine, '#5f9a68'), (green.willow, '#a3cb6c')),
              'far': ('🏮', '🎋', '🎍', '🏮', '🎋', '🎍')},
          1012: SUMMER | WINTER | {'grass': '#f7fcfb', 'road': '#b9bccd', 'paving': '#f3e0d0', 'tuft': '#b0cfd9', 'water': '#cfeaf8',
              'woods': ((green.snowy_fir, '#4f9e6a'), (green.broad_tree, '#d6ece2'), (green.snowy_fir, '#5fae74'), (green.birch, '#e2f1ea'), (green.snowy_fir, '#57a67a'), (green.snowy_fir, '#6fb87f')),
              'bushes': ('#5fae74', '#d6ece2', '#6fb87f'), 'far': ('🎄', '🎁', '⛄', '🎄', '🎁', '⛄')},
          1013: SUMMER | {'grass': '#5d8296', 'road': '#5f5f88', 'paving': '#b9a9b4', 'floor': '#d8d0dc', 'tuft': '#4a6c82', 'water': '#3f62b8',
              'woods': ((green.broad_tree, '#b0804e'), (green.round_tree, '#b0685e'), (green.pine, '#5b9a86'), (green.linden, '#4f8f8f'), (green.linden, '#c08f56'), (green.willow, '#5f8f86')),
              'bushes': ('#4f8f8f', '#5b9a86', '#9a6f62'), 'night': True, 'beds': (('#ffe08a', '#fff6d6'), ('#b7a6ea', '#e6dcff'), ('#f0a88a', '#ffe0c4')), 'far': ('🏮', '🎋', '🏮', '🍄', '🏮', '🎋')}}


def street(c, scene):
    road = scene['road']
    for rect in STREETS:
        x, y, w, h = rect
        c.ground((x - .5, y - .5, w + 1, h + 1), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
        c.ground(rect, road, shade(road, .86), 1.6)
    for a, b in (((9, -19), (9, 117)), ((9, 108.5), (97, 108.5))):
        n = int(max(b[0] - a[0], b[1] - a[1]) // 4)
        for i in range(n):
            p, q = ((a[0] + (b[0] - a[0]) * (i + f) / n, a[1] + (b[1] - a[1]) * (i + f) / n) for f in (0, .5))
            c.ground((p[0] - .12, p[1], .24, q[1] - p[1]) if a[0] == b[0] else (p[0], p[1] - .12, q[0] - p[0], .24), '#ffffff', fill_opacity=.9)
    c.ground(CAR_PARK, shade(road, 1.3), mix(road, OUTLINE, .45), 1.4)
    for x, y in plan.SLOTS:
        c.ground((x - 1.5, y - 3, 4, 7), shade(road, 1.12), '#ffffff', 3)
    x, y, w, h = CAR_PARK_LAWN
    c.ground((x - .3, y - .3, w + .6, h + .6), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
    c.ground(CAR_PARK_LAWN, mix(scene['grass'], scene['tuft'], .3))


def visitors_cars(c, scene):
    """Along the kerb, with free places between them."""
    road, (x, y, w, h) = scene['road'], VISITORS_CARS
    c.ground((x - .3, y, w + .6, h + .3), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
    c.ground((x, y - .1, w, h + .1), shade(road, 1.12))
    places = 6
    for i in range(places + 1):
        c.ground((x + i * w / places - .08, y, .16, h), '#ffffff', fill_opacity=.9)
    for place, kind in ((5, 'blue'), (4, 'red'), (2, 'cream'), (0, 'parcels')):
        px, py = at(x + (place + .5) * w / places, y + h / 2)
        c.add((px - 60, py - 60, px + 60, py + 40), f'<g transform="translate({px},{py}) scale(-1,1) translate({-MIDDLE[0]},{-MIDDLE[1]})">{KINDS[kind](False)}</g>')


def bays(c, scene):
    """A kerb runs around them, and a dashed line along the road."""
    road = scene['road']
    for x, y, w, h in BAYS:
        c.ground((x - .3, y - .3, w + .3, h + .6), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
        c.ground((x, y, w + .1, h), shade(road, 1.12), 'none', 0)
        for i in range(6):
            c.ground((x + w - .08, y + h * (i + .2) / 6, .16, h / 10), '#ffffff', fill_opacity=.9)


def paved(c, rect, colour, step=2, darker=.955):
    """Slabs, every other one a little darker."""
    x, y, w, h = rect
    c.ground(rect, colour)
    for i in range(0, w, step):
        for j in range(0, h, step):
            if ((x + i) // step + (y + j) // step) % 2:
                c.ground((x + i, y + j, min(step, w - i), min(step, h - j)), shade(colour, darker))


def ways(c, rects, scene, colour, step=2):
    """First all edges, then all slabs: where two ways meet, no line crosses them. The lawn is worn there, and a kerb holds it back."""
    for tone, edge in ((mix(scene['grass'], scene['tuft'], .3), .34), (mix(shade(colour, .8), scene['tuft'], .15), .17), (shade(colour, .93), .1)):
        for x, y, w, h in rects:
            c.ground((x - edge / 2, y - edge / 2, w + edge, h + edge), tone, tone, 16 * edge)
    for rect in rects:
        paved(c, rect, colour, step, .974)


def paths(c, scene):
    colour = scene['paving']
    for rect in LAWNS:
        mown(c, rect, scene['grass'])
    ways(c, GARDEN, scene, shade(colour, 1.3), 1)
    greenery.plaza(c, scene)
    greenery.stepping_stones(c, scene)
    ways(c, (*SQUARE, *YARDS, *(rect for _, rect in plan.WALKWAYS.values())), scene, colour)
    greenery.flower_rounds(c, scene)
    bays(c, scene)
    for x, y, w, h in CROSSINGS:
        c.ground((x + .1, y - .4, w - .2, h + .8), scene['road'])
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


def lands(c, scene):
    for land, (_, (x, y, w, h)) in plan.LANDS.items():
        plinth(c, (x - .3, y - .3, w + .6, h + .6), floor_tone(scene, land))
        hall(c, scene, land)
    for rect in plan.CUT_OUTS.values():
        mown(c, rect, scene['grass'])
        c.ground(rect, 'none', OUTLINE, 1.6)
        x, y, w, _ = rect
        ways(c, [(x, y + 6, w, 2)], scene, scene['paving'])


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


def draw(scene):
    c = Canvas()
    c.add((0, 0, WIDE, HIGH), f'<rect x="-10" y="-10" width="{WIDE + 20}" height="{HIGH + 20}" fill="{greenery.meadow_green(scene)}"/>')
    greenery.meadows(c, scene)
    street(c, scene)
    visitors_cars(c, scene)
    paths(c, scene)
    lands(c, scene)
    doorsteps(c)
    greenery.plants(c, scene)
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
