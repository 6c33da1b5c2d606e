"""What a player sets up in the hospital: plants, seats, machines. The near corner of the ground is the middle of the picture's lower edge."""
from math import cos, pi, sin

from studio import green
from studio.easel import picture, sheet
from studio.furniture import cabinet, chair
from studio.ink import (BLUE, CREAM, DARK, GEM, GOLD, GREEN, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, WOOD, calm, disc, glyph, oval,
    path, plate, polygon, shade)
from studio.iso import Space

EARTH, DRY, POT = '#8b6a4f', '#b39a5f', '#e39a5f'
DEVICES = {}        # id -> tiles, height, drawing: shown again in the menus
SIDE = 8            # room beside the tiles for what leans out


def device(number, name, tiles, draw, worn=None, high=62):
    """`draw` gets the space. `worn` is the name of the picture for when it has wilted or broken; `draw` then gets True."""
    s = Space(tiles * 16, tiles * 16 + high)
    DEVICES[number] = (tiles, high, draw)
    aside = lambda drawing: f'<g transform="translate({SIDE},0)">{drawing}</g>'
    picture(name, tiles * 32 + 2 * SIDE, tiles * 16 + high, lambda: aside(calm(draw(s))))
    if worn:
        picture(worn, tiles * 32 + 2 * SIDE, tiles * 16 + high, lambda: aside(calm(draw(s, True))))


def foot(s, tiles):
    return s.at(tiles / 2, tiles / 2)


def gramophone(x, y):
    """A record that lies flat around (x, y), and the horn over it: a neck that opens into a bell of five petals."""
    around = lambda angle, r: (-5 + 17 * r * cos(angle), -32 + 15 * r * sin(angle))
    turns = [2 * pi * i / 5 - .3 for i in range(6)]
    rim = 'M%.1f,%.1f ' % around(turns[0], 1) + ' '.join('Q%.1f,%.1f %.1f,%.1f' % (*around((a + b) / 2, 1.5), *around(b, 1)) for a, b in zip(turns, turns[1:])) + 'Z'
    folds = ' '.join('M%.1f,%.1f L%.1f,%.1f' % (*around(a, .42), *around(a, .94)) for a in turns[:5])
    record = oval(-1, 0, 14, 7, DARK, OUTLINE, 1.3) + oval(-1, 0, 4.6, 2.3, RED, '#ffffff', .8)
    neck = path('M5,-46 C24,-34 24,-8 12,3 L7,0 C13,-8 12,-18 2,-22Z', shade(GOLD, .86), width=1.5) + path('M10,1 L1,-1', width=3.4) + path('M10,1 L1,-1', stroke=METAL, width=1.4)
    bell = path(rim, GOLD, width=1.7) + path(folds, stroke=shade(GOLD, .78), width=1.3) + oval(-4, -32, 6, 5.4, shade(GOLD, .6), OUTLINE, 1.1)
    return f'<g transform="translate({x:.1f},{y:.1f})">{record}{neck}{bell}</g>'


def potted(character, colour=POT, size=27, leaf='#63b56a'):
    """A flower in a pot; without water it hangs its head."""
    def draw(s, worn=False):
        px, py = foot(s, 1)
        stem = DRY if worn else leaf
        stalk = (
            path(f'M{px},{py - 12} Q{px + (9 if worn else 1)},{py - 30} {px + (12 if worn else 0)},{py - (24 if worn else 34)}',
                stroke=stem, width=3.4)
            + path(f'M{px},{py - 16} q-10,-2 -11,-10 q9,0 11,10Z M{px},{py - 14} q10,-1 12,-8 q-9,-1 -12,8Z', stem, width=1.2))
        bloom = glyph('🥀', px + 10, py - 24, 18) if worn else glyph(character, px, py - 40, size)
        return (s.spot(.5, .5, 11) + stalk
            + path(f'M{px - 8},{py - 13} H{px + 8} L{px + 6},{py + 1} Q{px},{py + 4} {px - 6},{py + 1}Z', colour, width=1.4)
            + path(f'M{px - 9},{py - 15} H{px + 9} V{py - 10.6} H{px - 9}Z', shade(colour, 1.2), width=1.3) + bloom)
    return draw


def daisies(s, worn=False, petal='#fff4dc', rim=shade(GOLD, .8)):
    """A low bush with small blossoms: most hospitals have dozens of them, and people stand behind."""
    px, py = foot(s, 1)
    blossoms = glyph('🥀', 5, -25, 19) if worn else ''.join(disc(x, y, 2.9, petal, rim, .8) + disc(x, y, 1.1, GOLD, 'none', 0)
        for x, y in ((-7, -19), (1, -25), (7.6, -18), (.6, -16.6)))
    pot = path('M-7.4,-9 H7.4 L5.6,1 Q0,4 -5.6,1Z', POT, width=1.4) + path('M-8.4,-11 H8.4 V-7 H-8.4Z', shade(POT, 1.2), width=1.3)
    leaves = green.leafy(((-6, -20, 6.6), (6, -20, 6.6), (0, -24, 7), (-5, -14, 6), (5, -14, 6)), DRY if worn else '#7cc274')
    return s.spot(.5, .5, 11) + green.at(px, py, leaves + blossoms + pot)


def standing(character, tiles=1, size=44, worn_by='💨', base=None):
    """An emblem, on a base that fits the floor."""
    def draw(s, worn=False):
        px, py = foot(s, tiles)
        ground = s.box(.12, .12, tiles - .24, tiles - .24, 0, 4, base) if base else s.spot(tiles / 2, tiles / 2, 12 * tiles)
        lift = 4 if base else 0
        return (ground + glyph(character, px, round(py - lift - size * .42, 1), size, edge=1.7)
            + (glyph(worn_by, px + size * .3, py - size, 18) if worn else ''))
    return draw


def bed_of(*flowers):
    def draw(s, worn=False):
        earth = s.shadow(.1, .1, 1.8, 1.8) + s.box(.1, .1, 1.8, 1.8, 0, 7, WOOD) + s.ground(.3, .3, 1.4, 1.4, EARTH, 7)
        spots = ((1.45, 1.45), (.65, 1.35), (1.35, .65), (.6, .6), (1, 1))
        return (earth
            + ''.join(s.thing('🥀' if worn else flowers[i % len(flowers)], x, y, 7, 19)
                for i, (x, y) in enumerate(sorted(spots, key=lambda p: -sum(p)))))
    return draw


def rose_arch(s, worn=False):
    """It stands across its bed, from the left corner to the right one."""
    px, py = s.at(1, 1, 7)
    bow = f'M{px - 16},{py} V{py - 30} A16,16 0 0 1 {px + 16},{py - 30} V{py}'
    roses = ((-16, 8), (16, 8), (-16, 23), (16, 23), (-12, 39), (12, 39), (0, 46))
    return (s.shadow(.1, .1, 1.8, 1.8) + s.box(.1, .1, 1.8, 1.8, 0, 7, '#ffffff') + s.ground(.3, .3, 1.4, 1.4, EARTH, 7)
        + path(bow, width=7) + path(bow, stroke=DRY if worn else '#63b56a', width=4.4)
        + ''.join(glyph('🥀' if worn else '🌹', px + x, py - y, 15) for x, y in roses))


def seat(colour, high=9, back=True, cloud=False):
    def draw(s):
        if not back:
            return s.spot(.5, .5, 10) + s.tube(.5, .5, 2.2, 0, high - 2, METAL) + s.tube(.5, .5, 10, high - 2, high + 2, colour)
        if cloud:
            px, py = foot(s, 1)
            return (s.spot(.5, .5, 14)
                + path(f'M{px - 15},{py - 4} Q{px - 20},{py - 14} {px - 12},{py - 17} Q{px - 16},{py - 32} {px - 2},{py - 31} Q{px + 8},{py - 38} {px + 13},{py - 27} Q{px + 20},{py - 22} {px + 14},{py - 14} Q{px + 18},{py - 4} {px + 10},{py - 1} H{px - 8}Z',
                    colour, width=1.6)
                + path(f'M{px - 10},{py - 13} Q{px},{py - 8} {px + 11},{py - 14}', stroke=shade(colour, .82), width=1.8))
        return chair(s, .05, .05, colour, 'y')
    return draw


def armchair(colour):
    """High and soft."""
    return lambda s: (s.box(.1, 1.08, 1.1, .2, 20, 33, colour, shine=False) + chair(s, .05, .05, colour, 'y')
        + s.box(1.02, .1, .2, 1, 11, 18, shade(colour, 1.15), shine=False) + s.box(.05, .1, .2, 1, 11, 18, shade(colour, 1.15), shine=False))


def rocker(colour):
    def runner(s, x):
        (ax, ay), (bx, by), (cx, cy) = s.at(x, -.35, 4), s.at(x, .5, -5), s.at(x, 1.5, 5)
        return path(f'M{ax:.1f},{ay:.1f} Q{bx:.1f},{by:.1f} {cx:.1f},{cy:.1f}', width=5) + path(
            f'M{ax:.1f},{ay:.1f} Q{bx:.1f},{by:.1f} {cx:.1f},{cy:.1f}', stroke=colour, width=2.4)
    return lambda s: (runner(s, 1) + ''.join(s.box(x, 1.08, .2, .12, 20, 36, colour, shine=False) for x in (.95, .55, .15))
        + s.box(.1, 1.05, 1.1, .18, 33, 37, colour, shine=False) + chair(s, .05, .05, colour, 'y') + runner(s, .15))


def shaded(colour, by):
    return lambda s: s.thing(by, .95, .95, 6, 40) + chair(s, .05, .05, colour, 'y')


def lounger(colour, massage=False):
    def draw(s):
        body = (s.shadow(.2, .3, 1.7, 1.3) + s.box(.3, .3, 1.3, 1.1, 0, 8, DARK) + s.box(.2, .3, 1.2, 1.1, 8, 13, colour)
            + s.wedge(1.2, .3, .6, 1.1, 8, 18, 34, colour) + s.box(.1, .2, 1.3, .2, 8, 18, shade(colour, .85)))
        return body + (s.on_right(.6, .2, 15, disc(4, 3, 2, GREEN, width=.9) + disc(10, 3, 2, GOLD, width=.9)) if massage else '')
    return draw


def machine(colour, front, high=42, deep=.74, top=''):
    """An upright cabinet; `front` is drawn on its right face, 12 points wide a tile."""
    def draw(s, worn=False):
        a = (1 - deep) / 2
        return (s.shadow(a, a, deep, deep) + s.box(a, a, deep, deep, 0, high, shade(colour, .8) if worn else colour)
            + s.on_right(a, a, high, front) + top + (s.thing('💨', .6, .8, high - 2, 22) if worn else ''))
    return draw


HEATERS = {'': '#fff3e6', '_b': '#a9dcd2', '_c': '#f6c3b4'}      # in a row, each looks different from the next


def heater(t=0, worn=False, colour=HEATERS['']):
    """A slender column that breathes out warm air, low enough for the faces behind it."""
    def draw(s):
        (px, py), (ax, ay) = foot(s, 1), s.at(.9, .1)
        vents = ''.join(path(f'M{px - 1},{py - y} q4.4,-.2 6.4,-2.4', stroke=ORANGE, width=1.4) for y in (18.6, 15.2, 11.8))
        air = ''.join(path(f'M{ax + 2 + 9 * phase:.1f},{ay - 22 + i * 6 + 4 * phase:.1f} q3,-3 6,0 t6,0', stroke='#ff9a5c', width=2, stroke_opacity=round(1 - phase, 2))
            for i in range(3) for phase in ((t + i / 3) % 1, ))
        return (s.spot(.5, .5, 12) + s.tube(.5, .5, 9.4, 0, 3, WOOD) + s.tube(.5, .5, 8, 3, 24, colour) + vents + disc(px + 2, py - 6, 1.6, RED if worn else GREEN, 'none', 0)
            + ('' if worn else air))
    return draw


def drinks(s):
    """Two bottles behind glass."""
    goods = ''.join(plate(x, 8, 3, 6.4, 1, colour, 'none', 0) + plate(x + .8, 6, 1.4, 2.4, 0, colour, 'none', 0) for x, colour in ((2.2, TEAL), (6.6, GOLD)))
    return (s.shadow(.13, .13, .74, .74) + s.box(.13, .13, .74, .74, 0, 31, '#ff9c8a', '#fff3ea')
        + s.on_right(.13, .13, 31, plate(1, 3.4, 9.8, 13, 1, '#fffaf0', 'none', 0) + goods + plate(2.4, 20, 7, 5, 1, '#9c5a58', 'none', 0)))


def stand(character, colour, *goods):
    """A small stall with an awning, two tiles deep."""
    def draw(s):
        roof = ''.join(
            polygon([s.at(.1 + i * .36, .1, 46), s.at(.1 + (i + 1) * .36, .1, 46), s.at(.1 + (i + 1) * .36, 1.7, 54),
                    s.at(.1 + i * .36, 1.7, 54)], (colour, '#ffffff')[i % 2], width=1.2) for i in range(5))
        return (s.shadow(.1, .1, 1.8, 1.8) + s.box(.2, .3, 1.6, 1.3, 0, 17, colour)
            + ''.join(s.thing(g, 1.5 - i * .45, .8, 17, 13) for i, g in enumerate(goods))
            + ''.join(s.box(x, y, .1, .1, 17, 47, WOOD, shine=False) for x, y in ((.2, 1.5), (1.7, .3), (.2, .3))) + roof
            + s.thing(character, 1, .8, 44, 20))
    return draw


def garden(water):
    def draw(s):
        lawn = s.ground(.05, .05, 3.9, 3.9, '#a5d67a', width=1.5)
        if not water:
            rows = ''.join(s.thing('🌷', x, y, 0, 20)
                for x, y in sorted(((.7 + i * .85, .7 + j * .85) for i in range(4) for j in range(4)), key=lambda p: -sum(p)))
            return lawn + rows
        px, py = s.at(2, 2)
        return (lawn + oval(px, py, 42, 20, '#8fd4ee', OUTLINE, 1.7) + glyph('🪷', px - 16, py - 4, 19) + glyph('🐟', px + 14, py + 1, 15)
            + green.at(*s.at(3.4, 3.4), green.bush('#6fbf62', PINK)) + green.at(*s.at(.7, .8), green.stone()) + s.thing('🎋', 3.4, 1, 0, 36))
    return draw


def tree_of(colour, fruit=''):
    return lambda s, worn=False: green.at(*foot(s, 2), green.broad_tree(DRY if worn else colour, '' if worn else fruit), 1)


def christmas(s, worn=False):
    px, py = foot(s, 2)
    lights = ('' if worn
        else ''.join(disc(px + x, py + y, 2.6, c, width=.9)
            for x, y, c in ((-11, -17, RED), (8, -20, GOLD), (-4, -32, BLUE), (7, -40, PINK), (-3, -52, GOLD))))
    return (green.at(px, py, green.fir(DRY if worn else '#5fae74', not worn)) + lights
        + ('' if worn else glyph('⭐', px, py - 72, 16) + s.thing('🎁', .9, .35, 0, 15)))


for number, name, draw in ((400, 'flower_1', daisies), (404, 'flower_10', potted('🌺', PINK)),
    (412, 'flower_12', potted('🌵', GOLD, 32)), (413, 'flower_13', potted('🪻', VIOLET, 30)), (415, 'flower_14', potted('🌳', BLUE, 34))):
    device(number, f'images/{name}', 1, draw, f'images/{name.replace("flower", "flower_wither")}')
# In a row, some of them bloom in another colour.
for name, petal in (('pink', '#ffb9cc'), ('blue', '#aebbff')):
    picture(f'images/flower_1_{name}', 32 + 2 * SIDE, 78, lambda petal=petal:
        f'<g transform="translate({SIDE},0)">{calm(daisies(Space(16, 78), petal=petal, rim=shade(petal, .72)))}</g>')
device(405, 'images/flower_11', 2, bed_of('🌼', '🌸', '🌻'), 'images/flower_wither_11')
device(417, 'images/flower_15', 2, rose_arch, 'images/flower_wither_15')
for number, name, draw in ((402, 'stool', seat(TEAL, back=False)), (406, 'stool_1', seat(WOOD)), (407, 'stool_2', armchair(RED)),
    (408, 'stool_3', shaded(GOLD, '🌴')), (409, 'stool_4', seat('#ffffff', cloud=True)), (416, 'stool_5', rocker('#b5764f')),
    (418, 'stool_6', standing('🪺', 1, 28)), (473, 'egg_chair', standing('🥚', 1, 32, base=PINK)), (482, 'deck_chair', shaded(ORANGE, '⛱️')),
    (403, 'drinkmachine', drinks), (474, 'birthday_balloons', standing('🎈', 1, 44)),
    (471, 'rabbit_lantern', standing('🐇', 1, 30, base=GOLD)), (478, 'coconut_cooler', standing('🥥', 1, 28, base=WOOD))):
    device(number, f'images/{name}', 1, draw)
for number, name, worn, draw in ((420, 'easter_basket', 'withered', standing('🧺', 1, 30, '🥀')),
    (428, 'radiator', 'broken', machine('#fff3e6', ''.join(path(f'M{2 + i * 2.6},3 V22', stroke=ORANGE, width=1.8) for i in range(4)), 26)),
    (443, 'lucky_bamboo', 'withered', potted('🎋', RED, 34)), (464, 'sunflower', 'withered', potted('🌻', BLUE, 34)),
    (475, 'ribbon_planter', 'withered', potted('🎀', PINK)), (480, 'little_palm', 'withered', potted('🌴', WOOD, 36)),
    (481, 'sun_lamp', 'broken', standing('🌞', 1, 28, base=WOOD))):
    device(number, f'images/{name}', 1, draw, f'images/{name}_{worn}')
for number, name, draw in ((411, 'pictorial', lambda s: cabinet(s, .2, .5, 1.6, .8, 34, WOOD)),
    (414, 'massage_stool', lounger(VIOLET, True)), (421, 'cuddly_rabbit', standing('🐰', 2, 52)),
    (444, 'comic_stand', lambda s: cabinet(s, .2, .5, 1.6, .8, 30, RED)),
    (445, 'story_corner', lambda s: s.ground(.1, .1, 1.8, 1.8, '#cfe4ff', stroke=BLUE) + s.thing('🧸', 1.4, 1.4, 0, 28)
        + s.thing('📚', .6, 1.1, 0, 21) + s.thing('🪑', 1.1, .5, 0, 21)), (446, 'lemonade_stand', stand('🍋', GOLD, '🍋', '🥤', '🍋')),
    (453, 'phonograph', lambda s: s.shadow(.4, .4, 1.2, 1.2) + s.box(.4, .4, 1.2, 1.2, 0, 20, WOOD) + gramophone(*s.at(1, 1, 20))), (463, 'massage_chair', lounger(BLUE, True)),
    (476, 'cake_cooler', standing('🎂', 2, 40, base='#ffffff')),
    (479, 'beach_reading', lambda s: s.ground(.1, .1, 1.8, 1.8, '#ffe6a8') + s.thing('🏖️', 1.1, 1.2, 0, 42) + s.thing('📖', .6, .5, 0, 15))):
    device(number, f'images/{name}', 2, draw)
device(470, 'images/osmanthus_tree', 2, tree_of('#7fbf62', GOLD), 'images/osmanthus_tree_withered')
device(410, 'images/christmas_tree', 2, christmas, 'images/christmas_tree_withered', 74)
fire = lambda s, worn=False: s.shadow(.2, .2, 1.6, 1.6) + s.box(.2, .3, 1.6, 1.3, 0, 40, '#c9776a') + s.box(.1, .2, 1.8, 1.5, 40, 45, CREAM) + s.on_right(
    .2, .3, 32, plate(4, 6, 18, 22, 3, DARK, width=1.3) + ('' if worn else glyph('🔥', 13, 19, 17))) + (s.thing('💨', 1, 1, 44, 20) if worn
    else '')
device(429, 'images/fireplace', 2, fire, 'images/fireplace_broken')
device(430, 'images/climate_tower', 2,
    lambda s, worn=False: s.shadow(.4, .4, 1.2, 1.2) + s.box(.4, .4, 1.2, 1.2, 0, 54, '#eaf4fa')
    + s.on_right(.4, .4, 50, ''.join(path(f'M3,{4 + i * 5} H16', stroke='#8fa8c0', width=1.7) for i in range(5)) + glyph('❄️', 10, 36, 12))
    + (s.thing('💨', 1, 1, 52, 22) if worn else ''), 'images/climate_tower_broken')
device(449, 'images/double_heater', 2,
    lambda s, worn=False: s.shadow(.2, .5, 1.6, .9) + s.box(.2, .6, 1.6, .7, 0, 30, '#fff3e6')
    + s.on_right(.2, .6, 28, ''.join(path(f'M{3 + i * 3.2},3 V22', stroke=METAL if worn else ORANGE, width=2) for i in range(7)))
    + (s.thing('💨', 1, 1, 28, 22) if worn else ''), 'images/double_heater_broken')
device(468, 'images/campfire', 2,
    lambda s, worn=False: s.spot(1, 1, 24)
    + ''.join(green.at(*s.at(x, y), green.stone(size=.5)) for x, y in ((1.7, 1.7), (.5, 1.6), (1.6, .5))) + s.thing('🪵', 1, 1, 0, 26)
    + ('' if worn else s.thing('🔥', 1, 1, 7, 32)) + green.at(*s.at(.4, .4), green.stone(size=.5)), 'images/campfire_broken')
device(433, 'images/tulip_field', 4, garden(False), high=30)
device(434, 'images/water_garden', 4, garden(True), high=44)
# Whoever sits in it is drawn over it: the roof is high, and no post stands in front.
device(472, 'images/moon_pavilion', 3,
    lambda s: s.shadow(.2, .2, 2.6, 2.6) + s.box(.2, .2, 2.6, 2.6, 0, 6, CREAM)
    + ''.join(s.tube(x, y, 3.4, 6, 80, RED) for x, y in ((2.5, 2.5), (.5, 2.5), (2.5, .5))) + s.thing('🥮', 1.5, 1.5, 6, 20)
    + polygon([s.at(-.1, -.1, 80), s.at(3.1, -.1, 80), s.at(1.5, 1.5, 100)], TEAL, width=1.6)
    + polygon([s.at(-.1, -.1, 80), s.at(-.1, 3.1, 80), s.at(1.5, 1.5, 100)], shade(TEAL, .8), width=1.6)
    + disc(*s.at(1.5, 1.5, 104), 4, GOLD, width=1.4), high=92)
def pedestal(s):
    return (s.shadow(.2, .2, 1.6, 1.6) + s.box(.2, .2, 1.6, 1.6, 0, 12, '#d9d5e4') + s.box(.4, .4, 1.2, 1.2, 12, 20, '#e6e3ee')
        + s.on_right(.2, .2, 10, plate(7, 2, 12, 6, 1, GOLD, width=1)))


device(436, 'statue/statue_scene/statue_default', 2, lambda s: pedestal(s) + s.thing('🗿', 1, 1, 20, 40))


# --- animated ones: a frame a name with two digits ---

sheet('ui/ui_building/facilities/airconditioner',
    lambda: [(f'airconditioner{look}_{i + 1:02}', 32, 78, calm(heater(i // 2 / 4, colour=colour)(Space(16, 78)))) for look, colour in HEATERS.items() for i in range(8)])
picture('ui/ui_building/facilities/airconditioner_00', 32, 78, lambda: calm(heater(worn=True)(Space(16, 78))))
DEVICES[401] = (1, 62, heater())
stove = lambda t, lit=True: lambda s: s.spot(.5, .5, 12) + s.tube(.5, .5, 10, 0, 7, DARK) + s.thing('🥚', .5, .5, 7, 30) + (
    ''.join(path(f'M{16 + a},{34 - 8 * ((t + i / 2) % 1):.1f} q3,-4 0,-7 t0,-7', stroke='#ffffff', width=2.2, stroke_opacity=.8)
        for i, a in enumerate((-7, 7))) if lit else '')
sheet('ui/ui_building/facilities/egg_stove', lambda: [(f'egg_stove_{i + 1:02}', 32, 78, calm(stove(i // 3 / 3)(Space(16, 78)))) for i in range(9)])
picture('ui/ui_building/facilities/egg_stove_00', 32, 78, lambda: calm(stove(0, False)(Space(16, 78))))
DEVICES[419] = (1, 62, stove(0))


# --- those that hold a stock: its level is a picture of its own ---

device(437, 'images/coffee_scene', 3,
    lambda s: s.shadow(.3, .4, 2.4, 2) + s.box(.4, .5, 2.2, 1.8, 0, 16, WOOD) + s.box(.9, 1, 1.5, 1.1, 16, 48, RED)
    + s.on_right(.9, 1, 46, plate(3, 3, 18, 9, 2, DARK, width=1.1) + glyph('☕', 12, 7.4, 8) + plate(5, 16, 14, 12, 1, DARK, width=1.1)))
picture('images/coffee_cup_scene', 16, 18, glyph('☕', 8, 9, 14))
well = Space(48, 110)
stones = lambda: ''.join(path(f'M{a},{b} h9', stroke=shade('#c9c6cf', .75), width=1.4)
    for a, b in ((22, 92), (40, 97), (60, 96), (30, 101), (54, 103)))
picture('images/midautumn_well_b', 96, 110, lambda: well.spot(1.5, 1.5, 40) + well.tube(1.5, 1.5, 34, 0, 22, '#c9c6cf', '#5a6fa8') + stones())
picture('images/midautumn_well_a', 96, 110,
    lambda: well.box(.5, 2.3, .25, .25, 18, 56, WOOD, shine=False) + well.box(2.3, .5, .25, .25, 18, 56, WOOD, shine=False)
    + polygon([well.at(.1, 2.2, 52), well.at(2.2, .1, 52), well.at(2.6, .5, 68), well.at(.5, 2.6, 68)], VIOLET, width=1.6)
    + well.thing('🌕', 1.5, 1.5, 60, 17))
DEVICES[450] = (3, 62, lambda s: s.tube(1.5, 1.5, 34, 0, 22, '#c9c6cf', GEM) + s.thing('🌕', 1.5, 1.5, 20, 22))
sheet('images/midautumn_well', lambda: [
        (f'midautumn_well_c_{i:04}', 96, 110, oval(48, 64 - i * 1.4 + 8, 24 + i * .6, 10 + i * .3, '#7fc8f0', OUTLINE, 1.2) if i else oval(48, 74, 20, 7, '#4f6094'))
        for i in range(7)])
device(458, 'images/midautumn_teapot_default', 3,
    lambda s: s.shadow(.3, .3, 2.4, 2.4) + s.box(.3, .3, 2.4, 2.4, 0, 8, WOOD) + s.thing('🫖', 1.5, 1.5, 8, 62))
sheet('images/midautumn_teapot',
    lambda: [
        (f'midautumn_teapot_{i + 1:04}', 96, 110,
            ''.join(plate(22 + k * 10.6, 94, 9, 7, 2, GOLD if k < i else '#ffffff', width=1.1) for k in range(5))) for i in range(6)])
sheet('images/phonograph_music',
    lambda: [
        (f'phonograph_music_{i + 1:02}', 64, 94,
            ''.join(glyph('🎵', 18 + k * 15 + (i // 2 + k) % 2 * 3, 38 - ((i // 2 * 5 + k * 9) % 27), 12) for k in range(3)))
        for i in range(10)])


# --- the same things in the build menu and the warehouse ---

LOW = {400: 36, 401: 37, 402: 18, 403: 44, 406: 32, 407: 36, 409: 40, 416: 40, 418: 34, 428: 30, 473: 40}    # how high they are: shown larger


def menu(number, wide, high, largest=None):
    tiles, tall, draw = DEVICES[number]
    low = LOW if largest is None else {}
    room, seen = tiles * 16 + tall, tiles * 16 + low.get(number, tall)
    zoom = min((wide - 10) / (tiles * 32), (high - 8) / seen, largest or (2.6 if number in low else 1.9))
    place = f'translate({wide / 2 - tiles * 16 * zoom:.1f},{(high - seen * zoom) / 2 - (room - seen) * zoom:.1f}) scale({zoom:.2f})'
    return f'<g transform="{place}">{draw(Space(tiles * 16, room))}</g>'


for number in DEVICES:
    picture(f'img/build_{number}', 150, 116, lambda number=number: menu(number, 150, 116))
    picture(f'store/store_{number}', 120, 110, lambda number=number: menu(number, 120, 96))
    picture(f'study/skill_{number}', 64, 64, lambda number=number: menu(number, 64, 64))

# In the shops of the year's events they stand alone on a card: the lower ones so much larger.
for number, larger in {470: 1, 471: 1.8, 472: 1, 473: 1.75, 474: 1.5, 475: 1.2, 476: 1.5, 478: 1.8, 479: 1.5, 480: 1.1, 481: 1.8, 482: 1.25}.items():
    picture(f'event/good_{number}', 200, 170, lambda number=number, larger=larger:
        f'<g transform="translate(100,164) scale({larger}) translate(-100,-164)">{menu(number, 200, 170, 4)}</g>')
