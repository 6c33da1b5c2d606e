"""What the map itself sets up outside: trees, benches, the fountain and the fence, in the colours of each scene."""
import snow
from greenery import bench, flower_bed, lamp, low_bush, on_the_square
from scenes import SCENES
from studio import green, sun
from studio.easel import picture, sheet
from studio.ink import GEM, GOLD, OUTLINE, RED, WOOD, calm, disc, mix, oval, path, plate, polygon, shade
from studio.iso import Space

STONE = '#d9d5e4'
# The colour of the fence in each scene.
FENCE = {1001: '#ffffff', 1002: '#ffc2d4', 1003: '#ffffff', 1008: '#8a6fae', 1011: '#e0705f', 1012: '#e8596a', 1013: '#e8c07a'}


UP = 9


def on_tile(drawing, x=32, high=92):
    """Decorations hang on the centre of their tile by the lower left corner, and stand so far to its right, and `UP` above it. The ground has their shadows: some are mirrored."""
    return x * 2, high, f'<g transform="translate({x},{high - UP})">{sun.alone(drawing)}</g>'


def pillar(scene, top):
    s = (snow.Snowy if scene['snow'] else Space)(0, 0)
    return s.box(-.45, -.45, .9, .9, 0, 8, STONE) + s.tube(0, 0, 5.6, 8, 40, '#fffaf0') + s.box(-.4, -.4, .8, .8, 40, 45, STONE) + top


def urn(scene):
    """It blooms until the snow fills it."""
    return path('M-7,-52 H7 L5,-44 H-5Z', '#e39a5f', width=1.3) + (
        snow.lump(0, -53, 8.6, .75) if scene['snow'] else f'<g transform="translate(0,-50) scale(.62)">{green.bush("#6fbf62", RED)}</g>')


def basin(x, y, rx, tall, rim, water):
    return (path(f'M{x - rx},{y - tall} V{y} A{rx},{rx / 2} 0 0,0 {x + rx},{y} V{y - tall}Z', STONE, width=1.7)
        + oval(x, y - tall, rx, rx / 2, rim, OUTLINE, 1.7) + oval(x, y - tall + .6, rx - 5, rx / 2 - 3, water, OUTLINE, 1.1))


def fountain(t):
    """Water that falls in three steps; the basin's middle stands 64 points to the right and 32 above the corner."""
    px, py = 64, 74
    bowls = ''
    for rx, lift, tall in ((54, 0, 13), (24, 20, 7)):
        bowls += basin(px, py - lift, rx, tall, shade(STONE, 1.5), '#8fd8f0')
        if lift == 0:
            bowls += ''.join(
                oval(px, py - tall, round(26 + 20 * ((t + i / 2) % 1), 1), round(12 + 9 * ((t + i / 2) % 1), 1), 'none', '#ffffff', 1.6,
                    stroke_opacity=.8) for i in range(2)) + plate(px - 7, py - 32, 14, 22, 3, STONE, width=1.5)
    jets = ''.join(
        path(f'M{px},{py - 34} Q{px + a * .6},{py - 64 - 5 * ((t * 2 + k / 2) % 1)} {px + a},{py - 24}', stroke='#bfeafa', width=3.4)
        + path(f'M{px},{py - 34} Q{px + a * .6},{py - 64 - 5 * ((t * 2 + k / 2) % 1)} {px + a},{py - 24}', stroke='#ffffff', width=1.3)
        for k, a in enumerate((-34, -18, 18, 34)))
    return 128, 112, bowls + jets + disc(px, py - 52 - 3 * ((t * 2) % 1), 4,
        '#ffffff', '#8fd8f0', 1.2)


def frozen_fountain():
    """The water was let out: what was left is ice, and snow lies on the stone."""
    px, py = 64, 74
    bowls = ''
    for rx, lift, tall in ((54, 0, 13), (24, 20, 7)):
        top = py - lift - tall
        bowls += basin(px, py - lift, rx, tall, snow.WHITE, '#d3ecf8')
        if lift == 0:
            bowls += path(f'M{px - 38},{top + 4} q14,8 30,5 M{px + 12},{top + 13} q14,-2 22,-9 M{px - 30},{top - 7} l9,-3', stroke='#ffffff', width=1.8) + plate(px - 7, py - 32, 14, 22, 3, STONE, width=1.5)
    icicles = ''.join(path(f'M{px + x - 2.4},{py - 20 + y} h4.8 l-2.4,{long}Z', '#e6f6fd', snow.LINE, .9) for x, y, long in ((-17, 7, 8), (-10, 10, 11), (-3, 11.4, 7), (5, 11.4, 12), (12, 9.4, 8), (18, 6.6, 10)))
    return 128, 112, bowls + icicles + snow.lump(px, py - 31, 15, .62)


def upright(scene):
    """What stands on a foot: its drawing, where it stands to the right of its tile, and how high its picture is."""
    for i, (kind, colour) in enumerate(scene['woods'][:4]):
        yield f'tree_{i + 1}', f'<g transform="scale(.94)">{kind(colour)}</g>', 32, 92
    yield 'tree_5', on_the_square(scene), 48, 132
    yield 'grass_1', low_bush(scene, 0), 24, 36
    for i in range(2):
        yield f'flowers_{i + 1}', flower_bed(scene, i), 24, 36
    for i, size in enumerate((1, 1.3, .8)):
        yield f'stone_{i + 1}', green.stone(size=size), 24, 36
    yield 'chair_1', bench(scene), 32, 50
    yield 'chair_2', f'<g transform="scale(-1,1)">{bench(scene)}</g>', 32, 50
    columns = [pillar(scene, top) for top in (urn(scene), *(disc(0, -52, 7, ball, width=1.6) + (snow.lump(0, -56, 5.6) if scene['snow'] else '') for ball in (GOLD, GEM)))]
    for i, column in enumerate((columns[0], lamp(scene), *columns[1:])):
        yield f'pillar_{i + 1}', column, 20, 82


def decorations(scene):
    for name, drawing, x, high in upright(scene):
        yield name, *on_tile(drawing, x, high)
    moves = [frozen_fountain()] if scene['snow'] else [fountain(i / 6) for i in range(6)]
    yield 'spring', *moves[0]
    for i, move in enumerate(moves):
        yield f'spring_{i + 1:04}', *move


# --- the fence around the lands, a tile at a time ---

TALL = 14       # people are seen over it


def fence(kind, colour, snowy, link=False):
    """Kinds 1 and 4 fall to the right, 2 and 3 rise to the right; 3 and 4 stand before the hospital."""
    falls = kind in '14'
    high = TALL + 18
    left, right = (high - 12, high - 4) if falls else (high - 3, high - 11)
    tone = shade(colour, .94 if falls else 1)
    rails = ''.join(path(f'M0,{left - z} L16,{right - z}', stroke=c, width=w, stroke_linecap='butt') for z in (8, )
        for c, w in ((OUTLINE, 4.6), (tone, 2.6)))
    pales = ''
    for u in (3.6, 11.6):
        foot = left + (right - left) * u / 16
        pales += path(f'M{u - 2.6},{foot} V{foot - TALL + 2} L{u},{foot - TALL - 2} L{u + 2.6},{foot - TALL + 2} V{foot}Z', tone, width=1.2)
        if snowy:
            pales += snow.lump(u, foot - TALL + .6, 3.2)
    if snowy:
        # A string of lights runs along it, from pale to pale.
        hang = [(u, left + (right - left) * u / 16 - TALL - 2) for u in (-4.4, 3.6, 11.6, 19.6)]
        string = 'M%.1f,%.1f ' % hang[0] + ' '.join(f'Q{(a + c) / 2:.1f},{(b + d) / 2 + 7:.1f} {c:.1f},{d:.1f}' for (a, b), (c, d) in zip(hang, hang[1:]))
        pales += path(string, stroke='#4f8f6c', width=1.5) + snow.bulb(7.6, (left + right) / 2 - TALL + 2.6, GOLD, 2.3)
    post = plate(14 if falls else -1, (right if falls else left) - TALL - 4, 3.4, TALL + 4, 1, tone, width=1.2) if link else ''
    if snowy and link:
        post += snow.lump(15.7 if falls else .7, (right if falls else left) - TALL - 2, 3)
    return 16, high, rails + pales + post


def post(number, colour, snowy):
    lamp = {1: disc(13, 12, 6, '#fff3b8', width=1.5), 2: polygon([(13, 3), (20, 13), (6, 13)], colour, width=1.5),
        3: path('M6.4,14.6 Q7,9 13,8 Q19,9 19.6,14.6Z', colour, width=1.4)}[number]
    return 26, 52, plate(7.6, 18, 10.8, 29, 2, mix(colour, '#ffffff', .3), width=1.5) + plate(
        5.4, 14.6, 15.2, 5, 1.6, colour, width=1.4) + plate(5.8, 43, 14.4, 5, 1.6, colour, width=1.4) + lamp + (snow.lump(13, 8.4, 5.4) + snow.wreath(13, 28) if snowy else '')


def fences(colour, snowy):
    for kind in '1234':
        yield f'wall_{kind}', *fence(kind, colour, snowy)
        yield f'wall_{kind}_link', *fence(kind, colour, snowy, True)
    for number in (1, 2, 3):
        yield f'wall_pillar_{number}', *post(number, colour, snowy)


for number, scene in SCENES.items():
    sheet(f'images/devices_{number}', lambda scene=scene: [(*frame, calm(drawing)) for *frame, drawing in decorations(scene)])
    sheet(f'images/wall_{number}', lambda number=number, scene=scene: [(*frame, calm(drawing)) for *frame, drawing in fences(FENCE[number], scene['snow'])])


for number, size in enumerate((2.3, 3.2, 4.2), 1):
    picture(f'map/snowflake_{number}', 12, 12, disc(6, 6, size + 1.2, '#ffffff', 'none', 0, fill_opacity=.45) + disc(6, 6, size, '#ffffff', '#b4c6dc', .7))
