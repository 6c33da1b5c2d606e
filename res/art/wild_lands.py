"""What a land is until it is opened: a place of its own that covers its floor, and that one would like to have."""
import random
from functools import partial
from math import hypot

import snow
import winter_ground
from greenery import bench, flower_bed, ice, low_bush, meadow_green, wash, willow
from scenes import SCENES
from studio import green, sun
from studio.easel import picture
from studio.ink import BLUE, GOLD, OUTLINE, PINK, RED, SHADOW, TEAL, WOOD, disc, glyph, group, mix, oval, path, plate, polygon, shade, tag
from studio.iso import Space
from terrain import HIGH, WIDE, at, corners, inside, plan, pool

ABOVE, EDGE = 24, 4     # room for what stands at the far edge, and for the pegs all around


def outline(rect):
    return 'M' + ' L'.join(f'{px:.1f},{py:.1f}' for px, py in corners(rect)) + 'Z'


def peg(x, y):
    px, py = at(x, y)
    return oval(px - 1, py + .5, 5, 2.2, '#2b2b4a', fill_opacity=.2) + plate(px - 2, py - 13, 4, 13.5, 1.2, WOOD, width=1.2)


def rope(rect):
    """Along the two near sides: pegs every few tiles, with a rope that sags between them."""
    x, y, w, h = rect
    out = ''
    for a, b in (((x, y + h), (x, y)), ((x, y), (x + w, y))):
        n = round((abs(a[0] - b[0]) + abs(a[1] - b[1])) / 4)
        places = [(a[0] + (b[0] - a[0]) * i / n, a[1] + (b[1] - a[1]) * i / n) for i in range(n + 1)]
        line = ''
        for p, q in zip(places, places[1:]):
            (px, py), (qx, qy) = at(*p), at(*q)
            line += f'M{px:.1f},{py - 10:.1f} Q{(px + qx) / 2:.1f},{(py + qy) / 2 - 5:.1f} {qx:.1f},{qy - 10:.1f} '
        out += path(line, width=2.8) + path(line, stroke='#fff3da', width=1.3) + ''.join(peg(*place) for place in places)
    return out


class Land:
    """Where things stand on it, in tiles of the map. Its lock hangs over the middle, which stays free; a tree hides some five tiles
    behind it, and reaches over no far edge."""

    def __init__(self, number, scene):
        self.scene, self.dice, self.rect = scene, random.Random(number), plan.LANDS[number][1]
        self.inner = [rect for rect in plan.CUT_OUTS.values() if inside(self.rect, *rect[:2])]
        self.lock = plan.PLOT_LOCKS[number]
        self.grass = meadow_green(scene)
        self.space = (snow.Snowy if scene['snow'] else Space)(WIDE / 2, HIGH)
        self.low, self.shades, self.standing = '', '', []

    def lie(self, drawing):
        self.low += drawing

    def add(self, _, drawing):
        """As a canvas does."""
        self.lie(drawing)

    def stand(self, x, y, drawing, size=1.0, mirror=False):
        self.shades += sun.lying(drawing, *at(x, y), size, mirror)
        self.standing.append((x + y, green.at(*at(x, y), sun.alone(drawing), size, mirror)))

    def build(self, x, y, draw, *how):
        """Of what is drawn by the tiles of the map: its near corner."""
        sunlit = sun.Sunlit(WIDE / 2, HIGH)
        draw(sunlit, *how)
        self.shades += sunlit.fallen()
        self.standing.append((x + y, sun.alone(draw(self.space, *how))))

    def soft(self, x, y, wide, high, colour, edge=''):
        self.lie(path(pool(self.dice, *at(x, y), wide, high), colour, edge or 'none', 1.4 if edge else 0))

    def path(self, *places):
        """Trodden, through these."""
        points = [at(*place) for place in places]
        d = 'M%.0f,%.0f ' % points[0] + ' '.join(f'Q{a:.0f},{b:.0f} {(a + c) / 2:.0f},{(b + e) / 2:.0f}' for (a, b), (c, e) in zip(points[1:-1], points[2:])) + ' L%.0f,%.0f' % points[-1]
        sand = mix(self.scene['paving'], self.grass, .2)
        self.lie(path(d, stroke=mix(self.grass, self.scene['tuft'], .4), width=19) + path(d, stroke=shade(sand, .93), width=16) + path(d, stroke=sand, width=12))

    def tree(self, x, y, number=0, size=.9, fruit=''):
        kind, colour = self.scene['woods'][number]
        self.stand(x, y, kind(colour, fruit) if fruit and kind is green.broad_tree else kind(colour), size, (x + y) % 2 > 1)

    def grove(self, x, y, *numbers, size=.95):
        """A large tree, smaller ones around it, and what grows at its edge."""
        for number, (dx, dy, k) in zip(numbers, ((0, 0, 1), (2.3, -1.1, .8), (-1.5, 2.2, .76), (1.7, 2, .84), (-2.1, -.7, .7))):
            self.tree(x + dx, y + dy, number, size * k)
        self.stand(x - .2, y - 2, low_bush(self.scene, 0), .9)
        self.stand(x - 2.5, y + .9, low_bush(self.scene, 1, self.scene['beds'][0][0]), .75)

    def bed(self, x, y, number, size=.9):
        self.stand(x, y, flower_bed(self.scene, number), size)


# --- the first that one can buy: a playground

def swing(s, x, y):
    bar = [s.at(x, y + k, 42) for k in (0, 4)]
    legs = ''.join(f'M%.1f,%.1f L%.1f,%.1f L%.1f,%.1f ' % (*s.at(x - .8, y + k), *s.at(x, y + k, 42), *s.at(x + .8, y + k)) for k in (0, 4))
    beam = 'M%.1f,%.1f L%.1f,%.1f' % (*bar[0], *bar[1])
    out = s.ground(x - .9, y, 1.5, 4, SHADOW, stroke='none', width=0, fill_opacity=.1) + path(legs + beam, width=6) + path(legs + beam, stroke=RED, width=3.2)
    for k, away in ((1.1, -.5), (2.8, .5)):
        ropes = ''.join('M%.1f,%.1f L%.1f,%.1f ' % (*s.at(x, y + k + j, 42), *s.at(x + away, y + k + j, 13)) for j in (0, .7))
        out += path(ropes, width=1.4) + s.box(x + away - .2, y + k - .1, .45, .9, 11, 14, GOLD, shine=False)
    return out


def slide(s, x, y):
    """One climbs up behind, and comes down to the lower left."""
    tower = ''.join(s.box(x + 3 + dx, y + dy, .2, .2, 0, 44, WOOD, shine=False) for dx, dy in ((1.2, 1.2), (0, 1.2), (1.2, 0)))
    floor = s.box(x + 3, y, 1.4, 1.4, 24, 27, WOOD, shine=False)
    chute = polygon([s.at(x, y + .2, 3), s.at(x + 3, y + .2, 27), s.at(x + 3, y + 1.2, 27), s.at(x, y + 1.2, 3)], BLUE, width=1.6)
    shine = path('M%.1f,%.1f L%.1f,%.1f' % (*s.at(x + .3, y + .7, 6), *s.at(x + 2.7, y + .7, 25)), stroke='#ffffff', width=3, stroke_opacity=.5)
    rims = ''.join(path('M%.1f,%.1f L%.1f,%.1f' % (*s.at(x, y + k, 6), *s.at(x + 3, y + k, 30)), stroke=c, width=w) for k in (1.2, .2) for c, w in ((OUTLINE, 4.6), (shade(BLUE, .8), 2.4)))
    near = s.box(x + 3, y, .2, .2, 0, 44, WOOD, shine=False)
    a, b, c, top = s.at(x + 2.8, y - .2, 42), s.at(x + 4.7, y - .2, 42), s.at(x + 2.8, y + 1.7, 42), s.at(x + 3.75, y + .75, 62)
    roof = polygon([a, b, top], shade(RED, .95)) + polygon([a, c, top], shade(RED, .78))
    cap = snow.blanket((tuple((p + 3 * q) / 4 for p, q in zip(c, top)), top, tuple((p + 3 * q) / 4 for p, q in zip(b, top))), (tuple((p + q) / 2 for p, q in zip(b, top)), tuple((p + q) / 2 for p, q in zip(a, top)), tuple((p + q) / 2 for p, q in zip(c, top)))) if snow.is_snowy(s) else ''
    return s.shadow(x - .2, y, 4.8, 1.4, .12) + tower + floor + chute + shine + rims + near + roof + cap


def sandpit(s, x, y, snowy):
    sand = '#ffffff' if snowy else '#f9e3a8'
    things = glyph('⛄', *s.at(x + 2.1, y + 2.2, 12), 26) if snowy else glyph('🪣', *s.at(x + 1, y + 1.2, 9), 15) + path('M%.1f,%.1f q7,-14 15,0Z' % s.at(x + 1.6, y + 2.6, 3), shade(sand, .93), shade(sand, .7), 1.2)
    return s.shadow(x, y, 3.6, 3.6, .14) + Space.box(s, x, y, 3.6, 3.6, 0, 5, PINK, shine=False) + Space.ground(s, x + .35, y + .35, 2.9, 2.9, sand, 4, width=1.1) + things


def seesaw(s, x, y):
    a, b = s.at(x, y + 3.6, 20), s.at(x, y, 5)
    board = 'M%.1f,%.1f L%.1f,%.1f' % (*a, *b)
    return s.spot(x, y + 1.8, 22, .16) + s.box(x - .2, y + 1.6, .4, .4, 0, 11, RED, shine=False) + path(board, width=7) + path(board, stroke=TEAL, width=4.2) + ''.join(
        path(f'M{px - 3},{py - 1} v-8 h6', width=2.4) for px, py in ((a[0] + 7, a[1] + 3), (b[0] - 7, b[1] - 3)))


def playground(land):
    sand = mix(land.scene['paving'], '#ffffff', .1)
    land.path((16, 15.4), (21, 13.6), (28, 12), (35, 11.2), (41, 11.6))
    for x, y, wide, high in ((23.6, 13.6, 78, 34), (42.4, 12, 78, 32)):
        land.soft(x, y, wide, high, sand, shade(sand, .88))
    land.build(22, 12, swing, 23.4, 11.8)
    land.build(41, 11, slide, 40.6, 11.2)
    land.build(39, 6.5, sandpit, 37.4, 6, land.scene['snow'])
    land.build(25, 7, seesaw, 25.6, 6.8)
    land.stand(30.4, 14.6, bench(land.scene), .95, True)
    land.grove(18.8, 9.6, 0, 1, size=.74)
    land.tree(45.4, 13.4, 3, .8)
    for x, y, number in ((20.4, 6.6, 0), (31.6, 6.6, 2), (46.8, 7.4, 0), (48, 10.6, 1), (27.2, 16.4, 1), (36.6, 15.6, 2)):
        land.bed(x, y, number, .8)


# --- a pond where ducks live

def pond(land):
    scene = land.scene
    land.path((58, 41), (62, 41.6), (66, 41), (70, 39.6), (75, 41), (81, 40), (86, 34), (92, 33))
    px, py = at(67, 32.4)
    d = f'M{px - 142},{py + 2} Q{px - 150},{py - 42} {px - 74},{py - 48} Q{px - 10},{py - 66} {px + 58},{py - 44} Q{px + 146},{py - 36} {px + 134},{py + 8} Q{px + 128},{py + 50} {px + 30},{py + 46} Q{px - 20},{py + 66} {px - 78},{py + 46} Q{px - 136},{py + 44} {px - 142},{py + 2}Z'
    inner = f'translate({px * .08:.1f},{py * .08 + 1:.1f}) scale(.92)'
    shore = mix(scene['paving'], land.grass, .35)
    land.lie(path(d, shore, mix(land.grass, scene['tuft'], .5), 14) + path(d, shore, shore, 9) + path(d, shade(scene['water'], .88), mix(shade(scene['water'], .7), OUTLINE, .3), 1.6) + path(d, scene['water'], 'none', 0, transform=inner))
    if scene['snow']:
        land.lie(ice(px, py))
        land.stand(62.5, 37, glyph('⛄', 0, -17, 36))
    else:
        land.lie(''.join(path(f'M{px + a},{py + b} q9,-4 18,0 q9,4 18,0', stroke='#ffffff', width=2, stroke_opacity=.7) for a, b in ((-104, 2), (-20, -30), (40, 20), (70, -14), (-46, 28)))
            + ''.join(oval(px + a, py + b, r, r * .5, scene['bushes'][1], shade(scene['bushes'][1], .8), 1) for a, b, r in ((84, 8, 10), (104, -2, 8), (98, 16, 7), (-112, -14, 9))) + glyph('🪷', px + 88, py + 2, 22))
        if scene['water'] == '#8fd4ee':
            land.lie(''.join(green.at(px + a, py + b, duck(colour), size) for a, b, colour, size in ((-70, 2, '#ffffff', 1.15), (-40, 8, GOLD, .6), (-22, 15, GOLD, .56), (-2, 20, GOLD, .6), (52, -24, '#d9b48a', 1))))
    # A landing stage, and a boat for two.
    x, y = 64.6, 27.4
    land.build(x - 1, y, lambda s: ''.join(s.box(x + dx, y + dy, .2, .2, -4, 5, shade(WOOD, .8), shine=False) for dx, dy in ((3.3, 1.3), (3.3, .1), (1.2, .1)))
        + ''.join(s.box(x + .62 * i, y, .54, 1.6, 5, 8, WOOD, shine=False) for i in reversed(range(6))))
    reeds = green.tall_grass(scene['tuft'], '#b98a5e')
    for dx, dy, size in ((-138, -20, 1), (-124, -34, 1.1), (-146, 8, .8), (128, -24, 1.1), (140, -6, .85), (-96, 46, 1), (-80, 53, .8)):
        a, b = plan.place((px + dx, HIGH - py - dy))
        land.stand(a, b, reeds, size)
    for dx, dy, size in ((112, 36, .9), (94, 44, .7), (-118, 34, .8)):
        a, b = plan.place((px + dx, HIGH - py - dy))
        land.stand(a, b, green.stone(), size)
    land.stand(61, 35.4, willow(scene), .95)
    land.grove(84, 28, 0, 2, 0, 1, size=.95)
    land.grove(82.6, 40.4, 4, 4, 2, size=.85)
    land.stand(72.6, 41.8, bench(land.scene), 1, True)
    for x, y, number in ((79, 27, 1), (77.4, 29, 0), (89, 37, 2), (60.6, 43.6, 0), (70, 43.8, 1)):
        land.bed(x, y, number, .85)


def duck(colour):
    """It swims to the left."""
    line = mix(OUTLINE, colour, .12)
    return (oval(1, 1, 19, 4.6, '#ffffff', fill_opacity=.5) + path('M-14,-3 Q-15,-9 -6,-10 Q4,-10 14,-16 Q17,-6 11,-1 Q4,3 -5,2 Q-12,1 -14,-3Z', colour, line, 1.5) + path('M-3,-7 Q4,-9 10,-10 Q8,-3 1,-2.4 Q-4,-3 -3,-7Z', shade(colour, .88), line, 1)
        + path('M-16.4,-17 Q-23,-17 -23.6,-13.4 Q-19,-12 -15,-13.4Z', '#ff9e4a', line, 1.3) + disc(-11, -16.4, 6.8, colour, line, 1.5) + path('M-15.4,-8.6 Q-11,-7 -6.6,-10.6', stroke=colour, width=2.6) + disc(-13, -17.6, 1.3, OUTLINE, 'none', 0))


# --- an orchard

def hive(s, x, y, colour):
    return s.spot(x + .5, y + .5, 13) + s.box(x, y, 1, 1, 4, 20, colour, shine=False) + s.box(x - .1, y - .1, 1.2, 1.2, 20, 24, '#ffffff', shine=False) + s.on_right(x, y, 11, plate(4, 2, 8, 2.6, 1, OUTLINE, 'none', 0))


def orchard(land):
    scene, s = land.scene, land.space
    for x in (60, 65.4, 70.8, 76.2, 81.6):
        land.lie(Space.ground(s, x + 1.4, 49.6, 2.4, 19.6, shade(land.grass, 1.07), stroke='none', width=0, fill_opacity=.55))
    kind, colour = next((tree for tree in scene['woods'] if tree[0] is green.broad_tree), scene['woods'][1])
    for i, x in enumerate((60.8, 66.2, 71.6, 77, 82.4)):
        for j, y in enumerate((51, 55.6, 60.2, 64.8)):
            if hypot(x - land.lock[0] - 1, y - land.lock[1] + 1) > 5 and (i, j) not in ((0, 0), (4, 0), (2, 3)):
                land.stand(x, y, kind(colour, RED if (i + j) % 3 else GOLD) if kind is green.broad_tree else kind(colour), .8 + .06 * ((i * 3 + j) % 3), (i + j) % 2 == 1)
    for i, colour in enumerate((GOLD, TEAL, PINK)):
        land.build(84 + i * 1.8, 50.6, hive, 84 + i * 1.8, 50.6, colour)
    land.build(61, 50, lambda s: s.box(61, 50, 1.5, 1.2, 0, 9, WOOD, shine=False) + ('' if scene['snow'] else ''.join(disc(*(round(v, 1) for v in s.at(61 + a, 50 + b, 10)), 3.6, RED, width=1.1) for a, b in ((1.1, .9), (.6, .9), (1.2, .4), (.7, .4), (.3, .4)))))
    land.build(63.4, 51.6, ladder, 63.4, 55.2)
    for x, y, number in ((88.6, 54, 1), (89, 61.6, 0), (73, 50, 2), (59.6, 68, 1)):
        land.bed(x, y, number, .8)


def ladder(s, x, y):
    rails = ''.join('M%.1f,%.1f L%.1f,%.1f ' % (*s.at(x, y + k), *s.at(x + 1.5, y + k, 34)) for k in (0, .7))
    rungs = ''.join('M%.1f,%.1f L%.1f,%.1f ' % (*s.at(x + .25 * i, y, 5.6 * i), *s.at(x + .25 * i, y + .7, 5.6 * i)) for i in range(1, 6))
    return path(rails, width=4) + path(rungs, width=3.6) + path(rails + rungs, stroke='#d9a066', width=1.8)


# --- flowers for all the vases of the town, and the old greenhouse

def greenhouse(s, x, y, snowy):
    """Its panes are a little blind, and something green looks out of it."""
    w, h, low, high = 6, 4, 26, 44
    glass, frame = '#d3f0ee', '#ffffff'
    base = s.shadow(x, y, w, h, .18) + Space.box(s, x, y, w, h, 0, 6, '#d9a28a', shine=False)
    def wall(a, b, n, light):
        pa, pb, qa, qb = s.at(*a, 6), s.at(*b, 6), s.at(*a, low), s.at(*b, low)
        bars = ''.join('M%.1f,%.1f L%.1f,%.1f ' % tuple(u + (v - u) * i / n for u, v in ((pa[0], pb[0]), (pa[1], pb[1]), (qa[0], qb[0]), (qa[1], qb[1]))) for i in range(1, n))
        return polygon([pa, pb, qb, qa], shade(glass, light), width=1.6) + plants(pa, pb) + path(bars, stroke=frame, width=1.8)
    def plants(a, b):
        return ''.join(oval(round(a[0] + (b[0] - a[0]) * t, 1), round(a[1] + (b[1] - a[1]) * t - 6, 1), 7, 6, c, 'none', 0, fill_opacity=.6) for t, c in ((.2, '#86cc6c'), (.45, '#6fbf62'), (.72, '#f5a9c4'), (.86, '#86cc6c')))
    ridge = s.at(x, y + h / 2, high), s.at(x + w, y + h / 2, high)
    gable = polygon([s.at(x, y, low), ridge[0], s.at(x, y + h, low)], shade(glass, .84), width=1.6)
    roof = polygon([s.at(x, y, low), s.at(x + w, y, low), ridge[1], ridge[0]], mix(glass, '#ffffff', .5), width=1.6)
    bars = ''.join('M%.1f,%.1f L%.1f,%.1f ' % (*s.at(x + i, y, low), *s.at(x + i, y + h / 2, high)) for i in range(1, w))
    light = polygon([s.at(x + 1.2, y, low), s.at(x + 2.4, y, low), s.at(x + 3.4, y + h / 2, high), s.at(x + 2.2, y + h / 2, high)], '#ffffff', 'none', 0, fill_opacity=.6)
    cover = snow.blanket((ridge[0], ridge[1]), (s.at(x + w, y + .6, low + 5), s.at(x, y + .6, low + 5))) if snowy else ''
    door = s.on_left(x, y + 2.6, 24, plate(0, 0, 17, 23, 1, shade(glass, 1.05), width=1.5) + path('M8.5,0 V23', stroke=frame, width=1.8))
    return base + wall((x, y + h), (x, y), 4, .86) + wall((x, y), (x + w, y), 6, .96) + gable + roof + path(bars, stroke=frame, width=1.8) + light + cover + door


def flower_field(land):
    scene, s, dice = land.scene, land.space, land.dice
    colours = [beds[i] for i in (0, 1) for beds in scene['beds'] if len(beds) > i]
    for number, (left, long) in enumerate(((18, 10.4), (36.4, 11.4))):
        for row in range(9):
            y = 75 + 1.9 * row
            if number and row > 5:
                continue
            earth = mix(land.grass, scene['tuft'], .75) if not scene['snow'] else shade(land.grass, .95)
            land.lie(Space.ground(s, left, y, long, 1.2, shade(earth, .9), stroke='none', width=0) + Space.ground(s, left, y + .14, long, 1.06, earth, stroke='none', width=0))
            if scene['snow']:
                # Young firs, for the Christmases to come.
                for i in range(6 if row % 2 else 0):
                    land.stand(left + 1 + 1.8 * i, y + .5, green.snowy_fir(scene['woods'][2][1]), .4 + .04 * (i * row % 4))
                continue
            colour = colours[(row // 2 + number) % len(colours)]
            spots = sorted(((left + .2 + (long - .4) * (i + dice.random() * .6) / 54, y + (.24, .8)[i % 2] + dice.random() * .3) for i in range(54)), key=lambda spot: -sum(spot))
            land.lie(''.join(disc(round(px, 1), round(py - 3, 1), 3.3, shade(colour, .8), 'none', 0) + disc(round(px + .3, 1), round(py - 3.7, 1), 2.6, colour, 'none', 0) for px, py in (at(*spot) for spot in spots)))
    land.path((31, 73), (31.4, 77), (32, 81), (33, 86), (32, 91), (31, 95.6))
    land.build(38, 87, greenhouse, 38.4, 87.4, scene['snow'])
    land.stand(36.4, 86, glyph('🪴', 0, -9, 20))
    land.stand(29.6, 74.6, glyph('🪣', 0, -8, 17))
    for x, y, number in ((47.6, 88, 2), (46.4, 91, 0), (35.2, 91.6, 1)):
        land.bed(x, y, number, .85)


# --- a wood where one could sleep in a tent

def tent(s):
    a, b, c, top, back = (s.at(*place) for place in ((65, 76.4), (65, 79.2), (68, 76.4), (65, 77.8, 31), (68, 77.8, 31)))
    return (polygon([a, c, back, top], shade('#ffab5e', 1.1), width=1.7)
        + polygon([a, top, b], '#e0803f', width=1.7) + polygon([tuple((u + v) / 2 for u, v in zip(a, b)), top, tuple((u + 3 * v) / 4 for u, v in zip(a, b))], '#5a4a55', width=1.2))


def camp(land):
    scene = land.scene
    for x, y, *numbers in ((61.4, 88.6, 4, 0, 4, 2, 4), (64.6, 84, 0, 4, 1), (60.8, 81, 4, 4, 0), (83, 88.6, 0, 4, 4), (88, 76, 4, 4, 0, 2), (82.6, 76, 2, 0)):
        land.grove(x, y, *numbers, size=.95)
    land.soft(64.4, 76.4, 84, 36, mix(scene['paving'], land.grass, .45))
    land.build(65, 76.4, tent)
    land.stand(62, 76, oval(0, 1, 15, 6, shade(scene['road'], .8), OUTLINE, 1.2) + path('M-9,1 L7,-5 M9,1 L-7,-5', width=6) + path('M-9,1 L7,-5 M9,1 L-7,-5', stroke=WOOD, width=3.4) + glyph('🔥', 0, -12, 22))
    for x, y in ((59.8, 77.2), (62.6, 73.8)):
        land.build(x, y, Space.box, x, y, .7, 1.9, 0, 6, WOOD, None, False)
    for x, y, number in ((68.2, 74, 1), (84.6, 80, 0), (89.6, 83, 2)):
        land.bed(x, y, number, .8)


PLACES = {91: playground, 92: orchard, 93: flower_field, 94: camp, 95: pond}


def meadow(number, scene):
    land = Land(number, scene)
    x, y, w, h = rect = land.rect
    dice, grass = land.dice, land.grass
    left, top = at(x, y + h)[0] - EDGE, at(x + w, y + h)[1] - ABOVE
    field = ''.join(outline(r) for r in (rect, *land.inner))
    light = ''
    for _ in range(w * h // 90):
        light += wash(dice, *at(x + dice.random() * w, y + dice.random() * h), dice.randint(90, 190), dice.randint(34, 70), shade(grass, 1.14) if dice.random() < .5 else mix(grass, scene['tuft'], .5), .14)
    if scene['snow']:
        winter_ground.cover(land, dice, lambda x, y: inside(rect, x, y, -1.5))
    PLACES[number](land)
    return (f'<g transform="translate({-left},{-top})">' + tag('clipPath', path(field, clip_rule='evenodd'), id='field') + path(field, grass, 'none', 0, fill_rule='evenodd') + group(light, land.low, sun.shade(land.shades), clip_path='url(#field)')
        + path(field, stroke=mix(grass, shade(scene['tuft'], .8), .7), width=1.6) + ''.join(drawing for _, drawing in sorted(land.standing, key=lambda one: -one[0])) + rope(rect) + '</g>')


for number, scene in SCENES.items():
    for land, (_, (x, y, w, h)) in plan.LANDS.items():
        if land != 90:
            picture(f'map/wild_{number}_{land}', (w + h) * 16 + 2 * EDGE, (w + h) * 8 + ABOVE + EDGE, partial(meadow, land, scene))
