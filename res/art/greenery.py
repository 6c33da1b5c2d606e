"""What grows around the hospital. It is set as a gardener would: a few of a kind together, smaller ones beside a large one, and air between."""
import random
from functools import cache
from math import cos, hypot, pi, sin

import snow
import winter_ground
import winter_plants
from studio import green, sun
from studio.ink import OUTLINE, SHADOW, WOOD, disc, glyph, mix, oval, path, shade
from studio.iso import Space
from terrain import HIGH, SITES, WIDE, at, corners, free, inside, plan, pool, tree_fits

# What stands in the clearings: how large it is in points, where not 54.
SMALL = {'🌻': 34, '🌷': 28, '🍄': 24, '🐑': 30, '🐧': 30, '🛷': 34, '🦇': 30, '👻': 34, '🎁': 30, '🎍': 40}
# Of these there are three together, so many times as far apart as sheep.
HERDS = {'🐑': 1, '🐧': 1, '🌻': .5, '🌷': .42, '🍄': .4}
IRON = '#6b7196'
POND = (46, -26)
# Footpaths through the meadows, from place to place, and stones to step on.
TRAILS = (((55, -15), (54, -18), (50, -19), (47, -21)), ((74, -8), (72, -13), (64, -15), (57, -20), (52, -23)))
STONES = (((61.4, 9.6), (64.4, 9), (66.4, 11.4)), ((81.6, 14.4), (85, 15.4), (87.4, 12.6)), ((-4.4, 64), (-8, 62.4), (-12, 63.4), (-16, 61)), ((-.6, 22.4), (-3.4, 22), (-7.6, 21), (-11.6, 22.6), (-15, 20)))


# --- the lay of the land: the same in every scene

def near_pond(x, y):
    (px, py), (qx, qy) = at(x, y), at(*POND)
    return abs(px - qx) < 210 and -70 < py - qy < 140


def on_trail(x, y, edge=1.4):
    """Between its corners, a trail is close enough to straight."""
    for trail in TRAILS + STONES:
        for (a, b), (c, d) in zip(trail, trail[1:]):
            t = max(0, min(1, ((x - a) * (c - a) + (y - b) * (d - b)) / ((c - a) ** 2 + (d - b) ** 2)))
            if hypot(a + t * (c - a) - x, b + t * (d - b) - y) < edge:
                return True
    return False


def grows(x, y):
    """A tree may stand there, and its crown hides no way."""
    return not inside((0, 0, 96, 96), x, y) and not near_pond(x, y) and tree_fits(x, y) and not any(on_trail(x + up, y + up) for up in (0, 1.6, 3.2))


@cache
def groves():
    """Lists of trees: x, y, size, mirrored, and whether it is another kind than its neighbours."""
    dice, found = random.Random(5), []
    for _ in range(2600):
        x, y = plan.place((dice.random() * WIDE, dice.random() * HIGH))
        if any((x - trees[0][0]) ** 2 + (y - trees[0][1]) ** 2 < 58 for trees in found) or not grows(x, y):
            continue
        trees = [(x, y, 1.06 + dice.random() * .2, dice.random() < .5, False)]
        for _ in range(dice.choice((0, 1, 3, 4, 6, 7))):
            turn, far = dice.random() * 2 * pi, 1.9 + dice.random() * 2.2
            a, b = x + far * cos(turn), y + far * sin(turn)
            if grows(a, b) and all(hypot(a - c, b - d) > 1.75 for c, d, *_ in trees):
                trees.append((a, b, .68 + dice.random() * .34, dice.random() < .5, dice.random() < .34))
        found.append(trees)
    return found


def wash(dice, px, py, wide, high, colour, strength=.2):
    """Light or shade on the grass, fading out in steps."""
    return ''.join(path(pool(dice, px, py, wide * k, high * k), colour, 'none', 0, fill_opacity=strength) for k in (1, .9, .79, .67, .54))


def mown(c, rect, grass, wide=2):
    """Up and down, as the mower went."""
    x, y, w, h = rect
    c.ground(rect, shade(grass, .985))
    for i in range(0, max(w, h), 2 * wide):
        c.ground((x + i, y, min(wide, w - i), h) if w > h else (x, y + i, w, min(wide, h - i)), shade(grass, 1.03))


def meadow_green(scene):
    """Deeper than that of the lawns, so that the hospital is the brightest place far and wide."""
    return mix(scene['grass'], scene['tuft'], scene['deep'])


def meadows(c, scene):
    """What lies below the streets: light on the clearings, shade below the trees, and the footpaths."""
    dice, grass = random.Random(12), meadow_green(scene)
    for _ in range(44):
        px, py, r = dice.random() * WIDE, dice.random() * HIGH, 130 + dice.random() * 190
        # The further from the hospital, the more of it is in the shade.
        sunny = dice.random() * 1000 > hypot(px - WIDE / 2, 2 * (py - HIGH / 2)) - 500
        c.add((px - 1.3 * r, py - .6 * r, px + 1.3 * r, py + .6 * r), wash(dice, px, py, r, r * .42, mix(shade(grass, 1.16), '#f4e27a', 0 if scene['snow'] else .2) if sunny else mix(grass, scene['tuft'], .6)))
    for trees in groves():
        if len(trees) > 2:
            px, py = at(sum(t[0] for t in trees) / len(trees), sum(t[1] for t in trees) / len(trees))
            wide = 64 + 9 * len(trees)
            c.add((px - 1.4 * wide, py - .8 * wide, px + 1.4 * wide, py + .8 * wide), wash(dice, px - 8, py + 4, wide, wide * .5, mix(grass, scene['tuft'], .7), .16))
    tufts(c, dice, mix(grass, scene['tuft'], .75))
    if scene['snow']:
        winter_ground.cover(c, dice, lambda x, y: free(x, y, .8) and not near_pond(x, y) and 0 < at(x, y)[1] < HIGH)
    sand = mix(scene['paving'], grass, .12)
    for trail in TRAILS:
        points = [at(*p) for p in trail]
        d = f'M{points[0][0]:.0f},{points[0][1]:.0f} ' + ' '.join(f'Q{a:.0f},{b:.0f} {(a + e) / 2:.0f},{(b + f) / 2:.0f}' for (a, b), (e, f) in zip(points[1:-1], points[2:])) + f' L{points[-1][0]:.0f},{points[-1][1]:.0f}'
        box = (min(p[0] for p in points) - 20, min(p[1] for p in points) - 20, max(p[0] for p in points) + 20, max(p[1] for p in points) + 20)
        c.add(box, path(d, stroke=mix(grass, scene['tuft'], .4), width=25) + path(d, stroke=shade(sand, .9), width=21) + path(d, stroke=sand, width=17))


def tufts(c, dice, colour):
    """Where the mower hasn't been: a few blades together."""
    for _ in range(420):
        x, y = plan.place((dice.random() * WIDE, dice.random() * HIGH))
        if free(x, y, .8) and not near_pond(x, y) and not on_trail(x, y):
            px, py = at(x, y)
            d = ''.join(f'M{px + a:.0f},{py + b:.0f} l-2,-5 M{px + a + 2:.0f},{py + b:.0f} l.6,-6.4 M{px + a + 4:.0f},{py + b:.0f} l3,-4.4 ' for a, b in ((0, 0), (13, 5), (-10, 7))[:dice.randint(1, 3)])
            c.add((px - 16, py - 10, px + 24, py + 10), path(d, stroke=colour, width=1.7))


def flower_rounds(c, scene):
    """In the middle of each yard, until its building stands there."""
    for number, (x, y, w, h) in enumerate(SITES):
        px, py = at(x + w / 2, y + h / 2)
        r, flowers = 8 * min(w, h), flower_bed(scene, number % 3)
        stone = shade(scene['paving'], .86)
        c.add((px - r - 4, py - r, px + r + 4, py + r), oval(px, py + 3, r, r / 2, shade(stone, .85)) + oval(px, py, r, r / 2, stone, shade(stone, .8), 1.2) + oval(px, py, r - 5, r / 2 - 3, mix(scene['grass'], scene['tuft'], .5))
            + ''.join(green.at(px + dx * r, py + dy * r, flowers, r / 58) for dx, dy in ((0, -.16), (-.42, .04), (.42, .06), (0, .28))))


def stepping_stones(c, scene):
    stone = mix(scene['road'], scene['paving'], .5)
    for trail in STONES:
        for (x, y), (u, v) in zip(trail, trail[1:]):
            n = round(hypot(u - x, v - y) / 1.15)
            for i in range(n):
                px, py = at(x + (u - x) * i / n, y + (v - y) * i / n)
                c.add((px - 12, py - 8, px + 12, py + 9), oval(round(px), round(py + 1.6), 9.4, 5, mix(scene['grass'], scene['tuft'], .8)) + oval(round(px), round(py), 8.6, 4.4, shade(stone, 1.25), shade(stone, .86), 1.2))


def plaza(c, scene):
    """Around the fountain."""
    px, py = at(70.9, 13.9)
    stone = shade(scene['paving'], 1.3)
    rings = ((98, mix(scene['grass'], scene['tuft'], .3)), (95, shade(stone, .8)), (92, stone), (82, shade(stone, .95)), (76, stone))
    c.add((px - 100, py - 50, px + 100, py + 50), ''.join(oval(px, py, r, r / 2, colour) for r, colour in rings))


# --- to sit down, and to find home

def lamp(scene):
    return (oval(-3, 0, 9, 3.6, '#2b2b4a', fill_opacity=.18) + path('M-4,0.6 L-2,-6 V-48 H2 V-6 L4,.6Z', IRON, width=1.3) + path('M-5,-48 H5', width=3.4) + path('M-4,-49 L-6,-61 H6 L4,-49Z', '#fff3b8', width=1.4)
        + path('M-8,-61 L0,-68 L8,-61Z', IRON, width=1.4) + (snow.blanket(((-8.6, -61.6), (0, -70), (8.6, -61.6)), ((8.6, -61.6), (-8.6, -61.6)), 1.5) if scene['snow'] else ''))


def bench(scene):
    s = (snow.Snowy if scene['snow'] else Space)(0, -3)
    return (s.spot(0, 0, 20) + ''.join(s.box(x, -.3, .2, .7, 0, 8, '#6b6f92', shine=False) for x in (.8, -1))
        + s.box(-1.2, -.4, 2.4, .8, 8, 11, WOOD) + s.box(-1.2, .35, 2.4, .16, 12, 22, WOOD))


# --- the plants

def willow(scene):
    """By the water."""
    return winter_plants.willow('#94705f') if scene['snow'] else green.willow(scene['bushes'][1])


def low_bush(scene, number, bloom=''):
    colour = scene['bushes'][number]
    return winter_plants.bush(colour) if scene['snow'] else green.bush(colour, bloom)


def flower_bed(scene, number):
    """Flowers, or what looks out of the snow in winter."""
    colours = scene['beds'][number]
    return snow.bed(colours[0]) if scene['snow'] else green.flowers(colours, scene['bushes'][0])


def drift(dice, colours, scene):
    """Flowers that have spread by themselves, close in the middle. Only their stalks are left in winter."""
    tuft = scene['tuft']
    spots = sorted((dice.gauss(0, 6), dice.gauss(0, 17)) for _ in range(dice.randint(14, 26)))
    leaves = ''.join(f'M{x - 2:.1f},{y + 1:.1f} l2,3 l2,-3 M{x:.1f},{y + 4:.1f} v-4 ' for y, x in spots)
    return path(leaves, stroke=tuft, width=1.3) + ''.join(disc(round(x, 1), round(y, 1), 2.1, dice.choice(colours), shade(tuft, .9), .6) for y, x in spots if not scene['snow'])


# Where the map sets up its tree.
SQUARE_TREE = (-5.44, 45.56)


def bed_on_the_square(c, scene):
    """Its tree throws a shadow over it."""
    stone = '#c9d6e6' if scene['snow'] else shade(scene['paving'], .84)
    ground = '#ffffff' if scene['snow'] else mix(scene['grass'], scene['tuft'], .5)
    ring = oval(-8, 4, 40, 18, SHADOW, fill_opacity=.14) + oval(0, 3, 36, 17, shade(stone, .85), mix(stone, OUTLINE, .4), 1.4) + oval(0, 0, 36, 17, shade(stone, 1.2), mix(stone, OUTLINE, .4), 1.4) + oval(0, 0, 29, 13, ground)
    px, py = at(*SQUARE_TREE)
    c.add((px - 50, py - 24, px + 40, py + 26), green.at(px, py, ring))


def on_the_square(scene):
    """Across the road from the gate: a tree which all the town looks at when it is Christmas, and what lies in its bed."""
    if scene['snow']:
        return green.at(0, 0, snow.christmas_tree(lit=True), 1.5) + ''.join(glyph('🎁', x, y, size) for x, y, size in ((-20, -5, 17), (19, -3, 20), (-8, 3, 14)))
    kind, colour = scene['woods'][3]
    flowers = ''.join(green.at(x, y, flower_bed(scene, number), .52) for x, y, number in ((-16, 3, 0), (15, 4, 1), (0, 8, 2)))
    return green.at(0, 0, kind(colour), 1.12) + flowers


def planted(scene):
    """What the gardener has set up: where, what, how large, and whether mirrored. People walk only before it."""
    first, second, third = (flower_bed(scene, number) for number in range(3))
    bush, other, grass = low_bush(scene, 1), low_bush(scene, 2, scene['beds'][0][0]), green.tall_grass(scene['tuft'])
    # Beside the ways that cross the strip along the long street, and those into the garden.
    for y, bed in ((32.2, first), (38, first), (53.1, third), (59, third), (79.2, second), (84.9, second)):
        yield from ((55.1, y, bed, .9), (56.8, y, bed, .8))
    for x, bed in ((58, second), (62, second), (78, third), (82, third)):
        yield x, 6.6, bed, .9
    yield from ((30, 67.8, first, .85), (36, 67.8, first, .85))
    # Between the hedges along the road, and before the dormitories.
    for y, bed in ((74.6, second), (67.6, first), (58.6, first), (49.4, third), (42.6, third), (36, second), (27.2, second), (23.8, third), (14.8, third), (6.2, first)):
        yield 4.9, y, bed, .7
    for y, bed in ((68.5, first), (61, second), (24.8, first), (22.6, first), (8.6, second), (6.6, second)):
        yield 13.2, y, bed, 1
    for _, y in plan.DORMITORIES:
        yield from ((96.2, y - 1.2, third, .85), (104, y - 1.4, other, .85))
    seat = bench(scene)
    yield from ((48.6, -18.4, seat, 1, True), (56.4, -23.6, seat, 1), (-16.6, 60, seat, 1, True), (-16, 19, seat, 1), (88.4, 12.2, seat, 1, True))
    # Under the trees, and where a lawn has a corner.
    yield from ((63.6, 7.4, grass, .9), (66.2, 8.6, grass, .7), (75, 7, bush, .9), (76.2, 6.4, other, .8), (89.6, 8.4, other, 1), (90.2, 10, bush, .9), (86.4, 7, grass, .9),
        (89.4, 21.6, bush, 1), (56.9, 25.2, grass, .8), (56.7, 27.2, other, .8), (56.7, 47.8, grass, .8), (56.6, 69.8, bush, .9), (56.4, 88.6, grass, .9), (56.7, 94.4, other, 1),
        (55.4, 9, other, 1), (56.6, 10.2, bush, .9), (55.2, 11.4, grass, .9), (56.4, 21.4, bush, .9))
    for number, (x, y, w, h) in enumerate(SITES):
        way, bed = x + w // 2, (third, first, second)[number % 3]
        yield from ((way - 1.9, -.4, bed, .85), (way + 1.9, -.4, bed, .75))
        yield from (((x - 1.9, y + h + .4, bush, .95), (x - 1.8, y + h - 1.2, grass, .75)), ((x + w + 1.8, y + 1, other, 1), (x + w + 2, y + 2.6, bush, .8), (x + w + 1.8, y - .4, grass, .8)),
            ((x - 1.8, y + 1, other, .9), (x + 1, y - 1.9, bush, .9)))[number % 3]


HEDGES = (((63, 5.9), (67.4, 5.9)), ((72.6, 5.9), (77, 5.9)), ((83, 5.9), (91, 5.9)), ((91.2, 23), (91.2, 7)), ((17, 65.6), (30.4, 65.6)), ((35.6, 65.6), (49, 65.6)),
    ((4.8, 95), (4.8, 76)), ((4.8, 57.2), (4.8, 50.8)), ((4.8, 41.2), (4.8, 37.4)), ((4.8, 13.4), (4.8, 7.6)), *(((97, y - 1.3), (103, y - 1.3)) for _, y in plan.DORMITORIES))


def woods(scene, dice):
    for number, trees in enumerate(groves()):
        usual, rare = (scene['woods'][i % len(scene['woods'])] for i in (number * 5, (number + 1) * 3))
        for x, y, size, mirrored, other in trees:
            kind, colour = rare if other else usual
            yield x, y, kind(colour if size > .85 else shade(colour, 1.1)), size, mirrored
        # At the edge, before the nearest tree.
        x, y, *_ = min(trees, key=lambda tree: tree[0] + tree[1])
        roll = dice.random()
        for a, b in ((x - 1.5, y + .4), (x - .2, y - 1.7), (x - 2.3, y - .7))[:dice.randint(1, 3)]:
            if free(a, b, 1) and not on_trail(a, b):
                low = (low_bush(scene, dice.randrange(3), dice.choice(('', '', scene['beds'][number % 3][0]))) if roll < .55
                    else green.tall_grass(scene['tuft']) if roll < .85 else green.stone(size=.7 + dice.random() * .4))
                yield a, b, low, .85 + dice.random() * .3, dice.random() < .5
        x, y = x - 3.2 + dice.random(), y - 1.5 - dice.random()
        if number % 2 and free(x, y, 1.6) and not near_pond(x, y):
            yield x, y, drift(dice, scene['beds'][number // 2 % 3], scene)


def in_clearings(scene, dice):
    """What tells one scene from another."""
    found = []
    for _ in range(900):
        x, y = plan.place((dice.random() * WIDE, dice.random() * HIGH))
        if grows(x, y) and all(hypot(x - a, y - b) > 17 for a, b in found) and all(hypot(x - a, y - b) > 4 for trees in groves() for a, b, *_ in trees):
            character = scene['far'][len(found) % len(scene['far'])]
            size, apart = SMALL.get(character, 54), HERDS.get(character, 0)
            found.append((x, y))
            drawing = oval(0, -2, size * .42, size * .13, SHADOW, fill_opacity=.2) + glyph(character, 0, -size * .43, size)
            for dx, dy in ((0, 0), (2.4, -1.6), (-.9, -2.2))[:3 if apart else 1]:
                yield x + dx * apart, y + dy * apart, drawing, 1, dy < 0


def plants(c, scene):
    dice = random.Random(31)
    for a, b in HEDGES:
        if scene['snow']:
            winter_ground.at_hedge(c, a, b)
        (px, py), (qx, qy) = at(*a), at(*b)
        hedge = green.hedge((px, py), (qx, qy), *((snow.HEDGE, 9, .5, snow.WHITE) if scene['snow'] else (scene['bushes'][0], 9)))
        c.shade((px + qx) / 2, (py + qy) / 2, sun.body(corners((min(a[0], b[0]), min(a[1], b[1]), abs(a[0] - b[0]) or .5, abs(a[1] - b[1]) or .5)), 12), qx - px)
        c.upright.append(((px - 20, min(py, qy) - 30, qx + 20, max(py, qy) + 12), sun.alone(hedge)))
    pond(c, scene)
    bed_on_the_square(c, scene)
    for place in sorted((*woods(scene, dice), *in_clearings(scene, dice), *planted(scene)), key=lambda place: -(place[0] + place[1])):
        c.stand(*place)


def ice(px, py):
    """Somebody has skated on it."""
    tracks = path(f'M{px - 92},{py + 8} q38,-44 84,-12 t74,-10 M{px - 60},{py + 26} q30,-24 58,-2 q16,14 -8,18 q-30,2 -12,-24 q20,-24 72,-10 M{px - 96},{py - 20} q30,-12 52,2', stroke='#ffffff', width=2, stroke_opacity=.85)
    light = ''.join(path(f'M{px + a},{py + b} l{w},{-w / 2}', stroke='#ffffff', width=5, stroke_opacity=.5) for a, b, w in ((60, 16, 26), (74, 20, 18), (-84, -6, 20), (10, -24, 24)))
    drifts = ''.join(oval(px + a, py + b, r, r * .36, '#ffffff', fill_opacity=.75) for a, b, r in ((96, -14, 24), (-96, 24, 22), (20, 38, 20)))
    return light + drifts + tracks


def pond(c, scene):
    px, py = at(*POND)
    d = f'M{px - 150},{py} Q{px - 150},{py - 50} {px - 60},{py - 52} Q{px + 20},{py - 74} {px + 90},{py - 44} Q{px + 170},{py - 30} {px + 140},{py + 16} Q{px + 120},{py + 60} {px + 10},{py + 52} Q{px - 130},{py + 62} {px - 150},{py}Z'
    inner = f'translate({px * .09:.1f},{py * .09 + 1:.1f}) scale(.91)'
    ripples = ice(px, py) if scene['snow'] else ''.join(path(f'M{px + a},{py + b} q10,-4 20,0 q10,4 20,0', stroke='#ffffff', width=2, stroke_opacity=.7) for a, b in ((-100, -10), (-20, 24), (50, -20), (60, 26), (-40, -30)))
    leaves = ''.join(oval(px + a, py + b, r, r * .5, scene['bushes'][1], shade(scene['bushes'][1], .8), 1) for a, b, r in ((66, 6, 10), (92, 10, 8), (84, -6, 7), (-96, 22, 9), (-78, 28, 6)))
    if scene['snow']:
        leaves = ''
    # Ducks want clear water.
    life = ''.join(glyph(g, px + a, py + b, s) for g, a, b, s in (('🦆', -60, -4, 26), ('🦆', -26, 12, 20), ('🪷', 80, 2, 26))) if scene['water'] == '#8fd4ee' else ''
    shore = mix(scene['paving'], scene['grass'], .3)
    c.add((px - 180, py - 90, px + 190, py + 80), path(d, shore, mix(scene['grass'], scene['tuft'], .5), 13) + path(d, shore, shore, 9) + path(d, shade(scene['water'], .9), mix(shade(scene['water'], .7), OUTLINE, .3), 1.6)
        + path(d, scene['water'], 'none', 0, transform=inner) + ripples + leaves + life)
    reeds, stone = green.tall_grass(scene['tuft'], '#b98a5e'), green.stone()
    for dx, dy, drawing, size in ((-142, -24, reeds, 1), (-128, -34, reeds, 1.15), (-152, -6, reeds, .8), (-112, -42, stone, .8), (134, -26, reeds, 1.1), (148, -10, reeds, .9), (120, 38, stone, 1), (102, 47, stone, .7), (-110, 42, reeds, 1)):
        c.stand_at(px + dx, py + dy, drawing, size)
    c.stand_at(px - 176, py - 12, willow(scene), 1.25)
