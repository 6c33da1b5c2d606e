"""What the player sees while a room is placed, built and renovated."""
from math import cos, pi, sin

from studio.easel import picture, sheet
from studio.ink import AMBER, BLUE, GOLD, GREEN, METAL, ORANGE, OUTLINE, RED, SHADOW, TEAL, WOOD, disc, group, mix, oval, path, plate, polygon, shade, tag
from studio.iso import Space
from walls import HEADROOM

# --- placing: the ground turns green, amber or red, and the room hangs over its shadow ---

for tiles, name, beside in ((4, '4x4', 2), (10, '5x5', 0)):     # a small one stands on all of its ground, which shows around it
    s = Space((tiles + 2 * beside) * 16, (tiles + beside) * 16)
    for free, colour in (('f', GREEN), ('h', AMBER), ('n', RED)):
        squares = ''.join(s.ground(i + .12, j + .12, 1.76, 1.76, colour, stroke=mix(colour, '#ffffff', .75), width=1.2, fill_opacity=.72)
            for i in range(-beside, tiles + beside, 2) for j in range(-beside, tiles + beside, 2))
        picture(f'ui/ui_building/wall/tile_{name}_{free}', (tiles + 2 * beside) * 32, (tiles + 2 * beside) * 16, squares)
    under = Space(tiles * 16, tiles * 16)
    picture(f'room/shadow_{name}', tiles * 32, tiles * 16, under.ground(0, 0, tiles, tiles, SHADOW, stroke='none', fill_opacity=.34))


# --- building: walls that grow behind a scaffold ---

def brickwork(length, high, colour, light):
    """A wall up to where it has grown, in points along it and down from its top."""
    steps = [high * f for f in (.62, .8, .8, 1, .9, .9, .7, .55)]
    wide = length / len(steps)
    top = ('M0,62 ' + ' '.join(f'L{i * wide:.1f},{62 - h:.1f} L{(i + 1) * wide:.1f},{62 - h:.1f}' for i, h in enumerate(steps))
        + f' L{length},62Z')
    courses = ''.join(
        path(f'M{i * wide + 2:.0f},{62 - row * 8} h{wide - 4:.0f}', stroke=shade(colour, .82 * light), width=1)
        + path(f'M{i * wide + (row % 2) * wide / 2 + 4:.0f},{62 - row * 8} v-7', stroke=shade(colour, .82 * light), width=1)
        for i, h in enumerate(steps) for row in range(int(h / 8)))
    return path(top, shade(colour, light), width=1.4) + courses


def rising_wall(s, tiles, side, upgrade):
    (x, y), lean, light = ((0, tiles), -.5, 1) if side == 'l' else ((tiles, tiles), .5, .9)
    px, py = s.at(x, y, 62)
    length = tiles * 16
    if not upgrade:
        face = brickwork(length, 50, '#e0927a', light)
    else:       # half of the new coat of paint is on the wall
        fresh = ''.join(plate(i * 16 + 2, 8 + (i * 7) % 11, 15, 44 - (i * 7) % 11, 3, BLUE, 'none', 0, fill_opacity=.55)
            for i in range(int(length / 16 * .55)))
        face = (plate(0, 0, length, 62, 0, shade('#fbfaf6', light), 'none', 0) + fresh + plate(0, -5, length, 5, 0, '#ffffff', width=1.3)
            + plate(0, 0, length, 62, 0, 'none', width=1.4))
    return f'<g transform="matrix(1,{lean},0,1,{px},{py})">{face}</g>'


def scaffold(s, tiles, side):
    """Poles, planks to stand on and a cross of struts, a tile before the wall."""
    depth = tiles - 1.3
    at = (lambda a, z: s.at(a, depth, z)) if side == 'l' else (lambda a, z: s.at(depth, a, z))
    stops = [.7 + i * (depth - .9) / 3 for i in range(4)]
    line = lambda a, b, colour, width: path('M%.1f,%.1f L%.1f,%.1f' % (*a, *b), width=width + 2.2) + path(
        'M%.1f,%.1f L%.1f,%.1f' % (*a, *b), stroke=colour, width=width)
    struts = ''.join(line(at(stops[i], 30 * (i % 2)), at(stops[i + 1], 30 - 30 * (i % 2)), METAL, 1.4) for i in range(3))
    poles = ''.join(line(at(a, 0), at(a, 66), '#e9c58d', 2.4) for a in stops)
    deck = polygon([at(stops[0] - .3, 31), at(stops[-1] + .3, 31), at(stops[-1] + .3, 36), at(stops[0] - .3, 36)], '#d9a066', width=1.3)
    return struts + deck + poles + line(at(stops[0] - .2, 58), at(stops[-1] + .2, 58), '#e9c58d', 2)


def barrier(s, tiles, side, colours):
    """A striped fence along a near wall."""
    px, py = s.at(0, tiles, 17) if side == 'f' else s.at(0, 0, 17)
    length, lean = tiles * 16, .5 if side == 'f' else -.5
    stripes = ''.join(polygon([(x, 9), (x + 8, 9), (x + 12, 0), (x + 4, 0)], colours[0], 'none', 0) for x in range(0, length - 8, 16))
    feet = ''.join(plate(x, 8, 3.4, 9.5, .5, colours[1], width=1.2) for x in range(10, length, 36))
    return f'<g transform="matrix(1,{lean},0,1,{px},{py})">{feet}{plate(0, 0, length, 9, 0, "#fffaf0", "none", 0)}{stripes}{plate(0, 0, length, 9, 1, "none", width=1.4)}</g>'


def mixer(s, x, y):
    px, py = s.at(x, y)
    return (s.spot(x, y, 17) + path(f'M{px - 11},{py + 3} L{px - 3},{py - 16} M{px + 12},{py + 2} L{px + 3},{py - 16}', width=4.4)
        + path(f'M{px - 11},{py + 3} L{px - 3},{py - 16} M{px + 12},{py + 2} L{px + 3},{py - 16}', stroke=METAL, width=2)
        + f'<g transform="translate({px},{py - 20}) rotate(-32)">'
        + path('M-13,-9 L8,-12 L14,-6 V6 L8,12 L-13,9 Q-18,0 -13,-9Z', AMBER, width=1.6) + oval(13, 0, 4, 8.6, '#8f8a94', OUTLINE, 1.4)
        + path('M-6,-10.6 V10.6', stroke=shade(AMBER, .75), width=2) + '</g>')


def ladder(s, x, y, high=58):
    px, py = s.at(x, y)
    rails = f'M{px},{py} l9,{-high} M{px + 11},{py - 5} l9,{-high}'
    rungs = ''.join(f'M{px + 9 * t:.1f},{py - high * t:.1f} l11,-5 ' for t in (.12, .28, .44, .6, .76, .92))
    return (path(rungs, width=3.8) + path(rungs, stroke='#f4d9a8', width=1.8) + path(rails, width=4.4)
        + path(rails, stroke='#e9b872', width=2.2))


def site(tiles, upgrade):
    s = Space(tiles * 16, tiles * 16 + HEADROOM)
    ground = s.ground(0, 0, tiles, tiles, '#e8d6b4' if not upgrade else '#eef1f6', width=1.6)
    fence = ''.join(barrier(s, tiles, side, (BLUE if upgrade else ORANGE, METAL)) for side in 'fr')
    if tiles == 4:
        return ground + (s.box(1, 1, 2, 2, 0, 22, WOOD) + s.thing('🚧', 2, 1.4, 22, 20) if not upgrade
            else s.thing('🚧', 2, .6, 0, 18)) + fence
    sand = s.spot(6.6, 3, 30, .12) + path('M%.0f,%.0f q10,-26 26,-20 q14,3 18,20 q-22,14 -44,0Z' % s.at(6.2, 4.2), '#f0d28e', width=1.4)
    bricks = ''.join(s.box(3.6 + (k % 2) * .9, 5.8 - (k // 2) * .7, .8, .6, z, z + 5, '#e0927a', shine=False) for z in (0, 5)
        for k in range(4 if not z else 2))
    sheet_ = (s.ground(2.4, 2.2, 4.2, 4, '#ffffff', stroke=shade('#dfe7f2', .85), fill_opacity=.9)
        + s.ground(3.2, 3.4, .8, .5, BLUE, stroke='none', fill_opacity=.8) + s.ground(5, 4.6, .5, .8, TEAL, stroke='none', fill_opacity=.8))
    paint = ''.join(s.tube(x, y, 6, 0, 9, METAL, c) for x, y, c in ((5.8, 3.6, BLUE), (4.9, 2.8, TEAL), (4.2, 4.6, GOLD)))
    inside = sheet_ + paint if upgrade else sand + bricks + mixer(s, 3.4, 2.6)
    return (ground + ''.join(rising_wall(s, tiles, side, upgrade) for side in 'lb') + ''.join(scaffold(s, tiles, side) for side in 'lb')
        + ladder(s, 2.2, 7.6) + inside + fence)


def ruin(tiles):
    """What an earthquake leaves of a room: stumps of its walls, and a heap of what was above."""
    s, m = Space(tiles * 16, tiles * 16 + HEADROOM), tiles / 2
    cracks = 'M%.0f,%.0f' % s.at(.5, m) + ''.join(' L%.0f,%.0f' % s.at(x * tiles / 8, m + d)
        for x, d in ((1.6, .6), (2.6, -.5), (3.6, .7), (4.6, -.3), (5.8, .8), (7.4, .1)))
    out = s.ground(0, 0, tiles, tiles, '#d9cdb8', width=1.6) + path(cracks, width=5) + path(cracks, stroke='#8b5a3c', width=2.4)
    high = (26, 40, 18, 32, 12, 30, 44, 22, 34, 16)
    for i in reversed(range(tiles)):
        out += s.box(i, tiles - .3, 1, .3, 0, high[i], '#f3eee2')
    for i in reversed(range(tiles)):
        out += s.box(tiles - .3, i, .3, .96, 0, high[(i + 4) % 10], '#f3eee2')
    heap = ((.62, .6, .2, 14, '#e0927a'), (.4, .62, .16, 18, '#f3eee2'), (.62, .36, .18, 12, METAL), (.28, .42, .14, 9, '#e0927a'), (.46, .42, .2, 22, '#f3eee2'), (.42, .2, .13, 8, WOOD), (.2, .2, .1, 6, '#e0927a'))
    for x, y, size, top, colour in heap:
        out += s.box(x * tiles, y * tiles, size * tiles, size * tiles * .7, 0, top, colour, shine=False)
    return out + s.thing('🚧', m * .8, m * .3, 0, 30 if tiles > 4 else 20)


for tiles, width in ((4, 128), (10, 320)):
    for name, upgrade in (('construction', False), ('upgrade', True)):
        picture(f'ui/ui_building/article_service/{name}_{width}', tiles * 32, tiles * 16 + HEADROOM,
            lambda tiles=tiles, upgrade=upgrade: site(tiles, upgrade))
    picture(f'ui/ui_building/article_service/earthquake_{width}', tiles * 32, tiles * 16 + HEADROOM, lambda tiles=tiles: ruin(tiles))


# --- done: the dust hides how the room appears ---

def dust(t):
    """A soft cloud swells, covers everything by the third frame of eight, and fades as it drifts apart and up."""
    swell, thin = min(1, .45 + t * 1.95), max(0, t - .3) / .7
    puffs = []
    for ring, count, wide in ((2, 12, 124), (1, 7, 70), (0, 1, 0)):
        for i in range(count):
            a = (i + ring * .4) * 2 * pi / count
            reach = swell + .1 * thin
            puffs.append((180 + cos(a) * wide * reach, 122 + sin(a) * wide * .5 * reach - 14 * thin, (44 - ring * 4 + 7 * sin(i * 2.3)) * swell))

    def layer(name, size, up, colour, blur):
        """All puffs as one mass without an edge."""
        soft = tag('filter', tag('feGaussianBlur', stdDeviation=round((blur + 12 * thin) * swell, 1)), id=name)
        return tag('defs', soft) + group(*(disc(round(x, 1), round(y - r * up, 1), round(r * size, 1), colour, 'none', 0) for x, y, r in puffs), filter=f'url(#{name})')

    return group(layer('soft_shade', 1, 0, '#d9c7aa', 2), layer('soft_body', .86, .1, '#f4ead8', 3.5), layer('soft_light', .56, .3, '#ffffff', 5),
        opacity=round(1 - .95 * thin ** 1.5, 2))


sheet('ui/ui_building/article_service/build_smoke', lambda: [(f'build_smoke_{i + 1:04}', 360, 230, dust(i / 7)) for i in range(8)])
