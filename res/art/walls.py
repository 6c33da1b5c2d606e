"""Floors, walls and doors in the eight wallpapers, and what the player sees while placing and building a room."""
from studio.easel import picture, sheet
from studio.ink import BLUE, GOLD, GREEN, ORANGE, OUTLINE, RED, disc, path, plate, shade
from studio.iso import Space
from studio.wallpaper import PAPERS, corner, floor, strip

# The frame names of a wallpaper: key, side, and whether the piece begins, ends or continues its wall.
STRIPS = (('a1', 'f', 'first'), ('a5', 'f', 'last'), ('front', 'f', ''), ('b1', 'l', 'first'), ('b5', 'l', ''), ('left', 'l', ''), ('b6', 'b', ''), ('b2', 'b', 'last'), ('back', 'b', ''),
          ('a6', 'r', ''), ('a2', 'r', 'last'), ('right', 'r', ''))


def wall_frames(word):
    for key, side, place in STRIPS:
        high, drawing = strip(word, side, place)
        yield f'wall_{key}' + (f'_{word}' if word else ''), 16, high, drawing


# --- doors: two leaves of glass that fold away; frame 1 is open, frame 9 closed ---

DOOR_WIDE, DOOR_HIGH = 68, 90


def door(word, half, open_):
    """On a wall that rises to the right, 10 points before its three tiles and 3 below them."""
    _, band, _, _ = PAPERS[word]
    frame = shade(band, 1.12)
    x0, y0, high = 10, DOOR_HIGH - 3, 50
    lean = f'matrix(1,-.5,0,1,{x0},{y0 - high})'
    leaf = 21 * (1 - .78 * open_)
    post = plate(0, 0, 4, high, 1, frame, width=1.3)
    glass = lambda x, w: plate(x, 5, w, high - 5, 1, '#d5f0fa', width=1.2, fill_opacity=.72) + (path(f'M{x + w * .3:.1f},20 L{x + w * .65:.1f},12', stroke='#ffffff', width=2) if w > 9 else '')
    if half == 'left':
        drawing = glass(4, leaf) + post + plate(0, -1, 24.5, 7, 1.5, frame, width=1.3) + disc(max(5.4, leaf + .6), 30, 1.5, GOLD, width=.8)
    else:
        drawing = glass(45 - leaf, leaf) + f'<g transform="translate(45,0)">{post}</g>' + plate(23.5, -1, 25.5, 7, 1.5, frame, width=1.3) + disc(min(43.4, 48 - leaf), 30, 1.5, GOLD, width=.8) + path('M20.6,-6.6 h3 v-3 h3.4 v3 h3 v3.4 h-3 v3 h-3.4 v-3 h-3Z', '#ffffff', width=1.1)
    return f'<g transform="{lean}">{drawing}</g>'


for word in PAPERS:
    sheet('ui/ui_building/wall/wall_keshi' + (f'_{word}' if word else ''), lambda word=word: list(wall_frames(word)))
    for half in ('left', 'right'):
        name = f'{word or "door"}_{half}'
        sheet(f'ui/ui_building/door/{name}', lambda word=word, half=half, name=name: [(f'{name}_{i + 1:04}', DOOR_WIDE, DOOR_HIGH, door(word, half, 1 - i / 8)) for i in range(9)])
    for tiles, plain in ((8, '256'), (10, '640'), (12, '768')):
        picture('ui/ui_building/wall/' + (f'{word}_{tiles}' if word else plain), tiles * 32, tiles * 16, lambda word=word, tiles=tiles: floor(word, tiles))


def sample(word):
    """A corner of a room, for the picker of wallpapers."""
    s = Space(52, 92)
    checks = ''.join(s.ground(*tile, 1, 1, PAPERS[word][3], stroke='none') for tile in ((1, 1), (0, 2), (2, 0), (0, 0), (2, 2)))
    return s.ground(0, 0, 3, 3, PAPERS[word][2], width=1.5) + checks + corner(word, s, 3)


for i, word in enumerate(PAPERS):
    picture(f'img/wallpaper_{i + 1}', 104, 96, lambda word=word: f'<g transform="translate(0,14) scale(1,.86)">{sample(word)}</g>')


# --- placing: the ground turns green or red ---

for size in (4, 5, 6):
    for free, colour in (('f', GREEN), ('n', RED)):
        s = Space(size * 32, size * 32)
        tiles = ''.join(s.ground(i + .15, j + .15, 1.7, 1.7, colour, stroke='#ffffff', width=1, fill_opacity=.62) for i in range(0, size * 2, 2) for j in range(0, size * 2, 2))
        picture(f'ui/ui_building/wall/tile_{size}x{size}_{free}', size * 64, size * 32, tiles)


# --- building: a site with a fence, and the dust when it is done ---

def site(tiles, upgrade):
    s = Space(tiles * 16, tiles * 16 + 74)
    colour = BLUE if upgrade else ORANGE
    ground = s.ground(0, 0, tiles, tiles, '#e3cda6' if not upgrade else '#dfe7f2', width=1.6)

    def planks(a, b, left):
        rails = ''
        n = tiles
        for i in range(n):
            x, y = (a[0] + (b[0] - a[0]) * i / n, a[1] + (b[1] - a[1]) * i / n)
            board = plate(1, 0, 14, 26, 1.5, (colour, '#fff7ea')[i % 2], width=1.2)
            px, py = s.at(x, y, 26)
            rails += f'<g transform="matrix(1,{.5 if left else -.5},0,1,{px},{py})">{board}</g>'
        return rails

    poles = lambda x, y: s.box(x, y, .3, .3, 0, 64, '#d9a066', shine=False)
    back = poles(tiles - .4, tiles - .4) + poles(.1, tiles - .4) + poles(tiles - .4, .1)
    beams = ''.join(path('M%.0f,%.0f L%.0f,%.0f' % (*s.at(*a, z), *s.at(*b, z)), width=5) + path('M%.0f,%.0f L%.0f,%.0f' % (*s.at(*a, z), *s.at(*b, z)), stroke='#e3b27a', width=2.6)
                    for z in (34, 60) for a, b in (((.2, tiles - .2), (tiles - .2, tiles - .2)), ((tiles - .2, tiles - .2), (tiles - .2, .2))))
    m = tiles / 2
    heap = s.box(m - .2, m, tiles * .2, tiles * .14, 0, 12, '#d98a6f') + s.box(m + .2, m + .1, tiles * .12, tiles * .1, 12, 20, '#e39a7f') + s.spot(m + 1.4, m - 1.2, 14) + s.thing('🪣' if not upgrade else '🎨', m + 1.4, m - 1.2, 0, 20) + s.thing('🚧', m - 1.6, m - 1.4, 0, 26)
    return ground + back + beams + (heap if tiles > 4 else s.thing('🚧', m, m, 0, 24)) + planks((0, tiles), (0, 0), True) + planks((0, 0), (tiles, 0), False) + poles(0, 0)


SITES = {4: 128, 8: 256, 10: 320, 12: 384}
for tiles, width in SITES.items():
    picture(f'ui/ui_building/article_service/construction_{width}', tiles * 32, tiles * 16 + 74, lambda tiles=tiles: site(tiles, False))
    picture(f'ui/ui_building/article_service/upgrade_{width}', tiles * 32, tiles * 16 + 74, lambda tiles=tiles: site(tiles, True))
    cracks = Space(tiles * 16, tiles * 16)
    m = tiles / 2
    lines = 'M%.0f,%.0f' % cracks.at(.6, m) + ''.join(' L%.0f,%.0f' % cracks.at(x * tiles / 8, m + d) for x, d in ((1.6, .6), (2.6, -.5), (3.6, .7), (4.6, -.3), (5.8, .8), (7.2, .1)))
    picture(f'ui/ui_building/article_service/earthquake_{width}', tiles * 32, tiles * 16, cracks.ground(0, 0, tiles, tiles, RED, stroke=RED, fill_opacity=.18) + path(lines, width=7) + path(lines, stroke='#8b5a3c', width=3.4))


def dust(t):
    from math import cos, pi, sin
    out = ''
    for i in range(9):
        a, grow = i * 2 * pi / 9, 14 + 26 * min(1, t * 1.6)
        fade = max(0, 1 - max(0, t - .5) * 2)
        out += disc(round(110 + cos(a) * 62 * (.5 + t * .6), 1), round(76 + sin(a) * 34 * (.5 + t * .6), 1), round(grow, 1), '#fff7ea', OUTLINE, 1.6, opacity=round(fade, 2))
    return out + (disc(110, 76, 44, '#ffffff', 'none', 0, opacity=round(max(0, 1 - t * 1.2), 2)))


sheet('ui/ui_building/article_service/build_smoke', lambda: [(f'build_smoke_{i + 1:04}', 220, 152, dust(i / 7)) for i in range(8)])
