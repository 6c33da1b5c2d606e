"""What a list stands in, so that one with few things in it is a place and no white paper. The right end keeps its shape; what is left of it gets longer."""
from dataclasses import replace
from math import cos, radians, sin

from devices import menu
from first_day import boxes
from morning import cloud, hospital
from people import finer, look_of
from staff_room import bunting
from studio import green
from studio.easel import picture
from studio.figure import Pose, figure, shadow
from studio.ink import (BLUE, GOLD, OUTLINE, PINK, RED, TEAL, WOOD, disc, fall, glyph, group, oval, path, plate, shade, tag)
from studio.things import ambulance
from village import cottage, framed

WALL, FLOOR = '#ffefd0', '#e9c48f'


def somebody(model, x, y, size=1.0, mirrored=False, healed=False, **pose):
    look = look_of(model, healed)
    if 'holds' in pose:
        look = replace(look, holds=pose['holds'])
    return group(shadow(12), finer(figure(look, Pose(**{'mood': 'happy', **pose})), size),
        transform=f'translate({x},{y}) scale({-size if mirrored else size},{size})')


def indoors(wide, high, floor, wall=WALL, low='#ffe4b8'):
    """A wall with a wainscot, and boards: all that gets longer is plain."""
    return (plate(0, 0, wide, high, 0, wall, 'none', 0) + plate(0, floor - 46, wide, 46, 0, low, 'none', 0)
        + plate(-5, floor - 49, wide + 10, 5, 0, '#ffffff', '#dcb987', 1.4) + plate(-5, floor, wide + 10, high, 0, FLOOR, '#b98d57', 1.8)
        + plate(-5, floor + 1, wide + 10, 6, 0, '#ffffff', '#b98d57', 1.4) + path(f'M0,{floor + 24} H{wide} M0,{floor + 46} H{wide}', stroke='#d5a96e', width=1.6))


def day(wide, high):
    return tag('defs', fall('sky', '#a4dbf8', '#eaf7fb')) + plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0)


def window(x, y, wide=96, high=70):
    """Outside the sun is shining."""
    return (plate(x - 5, y - 5, wide + 10, high + 10, 8, '#ffffff', width=2) + plate(x, y, wide, high, 4, '#bfe6f8', width=1.6)
        + disc(x + wide * .74, y + high * .3, high * .13, '#fff3a8', 'none', 0)
        + path(f'M{x + 1},{y + high * .72} Q{x + wide * .3},{y + high * .5} {x + wide * .6},{y + high * .7} T{x + wide - 1},{y + high * .66} V{y + high - 1} H{x + 1}Z', '#aed982', 'none', 0)
        + path(f'M{x + wide / 2},{y} v{high} M{x},{y + high * .45} h{wide}', stroke='#ffffff', width=4)
        + plate(x, y, wide, high, 4, 'none', width=1.6) + plate(x - 10, y + high + 3, wide + 20, 8, 3, '#ffffff', width=1.8))


def thing(number, x, y, size=1.0):
    """A piece of furniture with the middle of its foot there."""
    return group(finer(menu(number, 120, 110), 1.8 * size), transform=f'translate({x - 60 * size},{y - 110 * size}) scale({size})')


# --- the build menu: the shop where all of it comes from

def wares():
    rug = oval(276, 178, 124, 24, shade(TEAL, .8), OUTLINE, 1.8) + oval(276, 175, 124, 24, TEAL, OUTLINE, 1.8) + oval(276, 175, 110, 19, 'none', '#ffffff', 2.2)
    return (window(36, 18) + window(400, 18) + bunting(170, 6, 190, 7) + thing(403, 92, 172, 1.05) + rug + thing(407, 236, 192) + thing(415, 324, 182, 1.05)
        + somebody(5001, 450, 196, 1.6, hands=((10, 21), (0, 0)), holds='') + group(finer(boxes(), 1.4), transform='translate(544,192) scale(1.4)'))


# --- who has been here: the way to the neighbours

def lane():
    wide, high = 64, 214
    return framed(wide, high, 14, day(wide, high) + plate(-5, 92, wide + 10, high, 0, '#aed982', '#86b06b', 1.6) + plate(-5, 150, wide + 10, 40, 0, '#f6e8c9', '#d9c498', 2))


def neighbours():
    homes = ''.join(group(cottage(number, False), transform=f'translate({x},126) scale({k})')
        for number, x, k in ((3, 82, 1.05), (1, 240, 1.2), (5, 404, 1.1), (4, 562, 1.25)))
    plants = ((34, 130, green.broad_tree('#7cc96a'), .95), (158, 128, green.round_tree('#f2a6bd'), .9), (326, 130, green.fir('#66b37d'), .95),
        (484, 130, green.broad_tree('#86cc6c'), 1), (624, 132, green.round_tree('#f2a6bd'), 1), (120, 198, green.flowers((RED, GOLD, '#ffffff')), 1),
        (380, 200, green.bush('#86cc6c', RED), 1), (620, 198, green.flowers((PINK, '#ffffff', GOLD)), 1))
    people = (somebody(3002, 200, 172, 1.1, hands=((9, 21), (0, 0))) + somebody(4001, 298, 176, 1.1, True, hands=((9, 21), (0, 0)))
        + somebody(3005, 460, 174, 1.1, hands=((10, 21), (0, 0))) + somebody(5001, 536, 176, 1.1, True, hands=((9, 21), (0, 0)), holds=''))
    return (cloud(150, 26, .7, '#ffffff') + cloud(340, 18, .9, '#ffffff') + cloud(520, 28, .75, '#ffffff') + homes
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants) + people)


def street():
    """The same, and on to the left as far as the widest screen has room."""
    homes = ''.join(group(cottage(number, False), transform=f'translate({x},126) scale({k})') for number, x, k in ((4, 108, 1.15), (2, 268, 1.1)))
    plants = ((36, 132, green.round_tree('#f2a6bd'), 1), (188, 130, green.fir('#66b37d'), .95), (340, 130, green.round_tree('#f2a6bd'), .8),
        (60, 198, green.flowers((RED, GOLD, '#ffffff')), 1), (300, 200, green.bush('#7cc96a', PINK), 1))
    people = somebody(4002, 168, 174, 1.1, hands=((9, 21), (0, 0))) + somebody(3004, 232, 176, 1.1, True, hands=((9, 21), (0, 0)))
    return (cloud(90, 24, .8, '#ffffff') + cloud(300, 30, .7, '#ffffff') + homes + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants) + people
        + group(neighbours(), transform='translate(360,0)'))


# --- the menu of a hospital where most is still to come

def garden():
    wide, high = 284, 190
    lawn = path(f'M0,120 Q140,104 {wide},120 V{high} H0Z', '#aed982', '#86b06b', 1.6) + path('M124,134 Q126,156 96,192 H196 Q162,156 162,134Z', '#f6e8c9', '#d9c498', 1.6)
    plants = ((30, 140, green.broad_tree('#7cc96a'), 1), (254, 140, green.round_tree('#f2a6bd'), 1.05), (62, 178, green.flowers((RED, GOLD, '#ffffff')), 1),
        (222, 180, green.bush('#86cc6c', RED), 1))
    return framed(wide, high, 14, day(wide, high) + cloud(50, 36, .7, '#ffffff') + cloud(238, 30, .8, '#ffffff') + lawn + hospital(142, 136, .98)
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants) + somebody(4001, 108, 176, .95, hands=((9, 21), (0, 0)))
        + somebody(3002, 178, 176, .95, True, hands=((9, 21), (0, 0))))


# --- a new patient comes in by the door

def arrival():
    wide, high, floor = 320, 206, 160
    door = (plate(28, 14, 172, floor - 14, 6, '#ffffff', width=2) + plate(36, 22, 156, floor - 22, 3, '#bfe6f8', width=1.6)
        + path(f'M37,{floor - 34} Q80,{floor - 52} 120,{floor - 38} T191,{floor - 40} V{floor} H37Z', '#aed982', 'none', 0)
        + plate(36, 22, 22, floor - 22, 2, '#e4f6fd', width=1.6) + plate(170, 22, 22, floor - 22, 2, '#e4f6fd', width=1.6)
        + path(f'M42,60 l10,-12 M176,60 l10,-12', stroke='#ffffff', width=3) + plate(18, 4, 192, 16, 5, RED, width=2)
        + ''.join(path(f'M{x},5.6 v12.8', stroke='#ffffff', width=9, stroke_linecap='butt') for x in range(38, 204, 26)) + plate(18, 4, 192, 16, 5, 'none', width=2))
    light = path(f'M36,{floor + 7} H192 L226,{high} H2Z', '#fff6cf', 'none', 0, fill_opacity=.75)
    return framed(wide, high, 16, indoors(wide, high, floor) + door + light)


# --- a page on which nothing stands yet

def curtains(x, y, wide, high, colour):
    out = ''
    for side in (-1, 1):
        edge = x + (wide if side > 0 else 0)
        out += path(f'M{edge + side * 16},{y - 10} H{edge - side * 22} Q{edge - side * 20},{y + high * .5} {edge + side * 2},{y + high * .72} L{edge - side * 4},{y + high + 14} H{edge + side * 16}Z', colour, width=1.8)
        out += path(f'M{edge + side * 6},{y - 4} V{y + high + 6} M{edge - side * 6},{y - 4} Q{edge - side * 6},{y + high * .4} {edge + side * 2},{y + high * .6}', stroke=shade(colour, .8), width=1.6)
    return out + plate(x - 22, y - 16, wide + 44, 8, 4, WOOD, width=1.8)


def framed_picture(x, y, sign, colour, wide=62, high=56):
    return (plate(x + 2, y + 4, wide, high, 5, '#2b2b4a', 'none', 0, fill_opacity=.14) + plate(x, y, wide, high, 5, WOOD, width=1.8)
        + plate(x + 6, y + 6, wide - 12, high - 12, 2, colour, width=1.3) + glyph(sign, x + wide / 2, y + high / 2, 30))


def framed_pictures(*signs):
    return bunting(12, 12, 226, 8) + framed_picture(44, 62, signs[0], '#fff6ee') + framed_picture(126, 66, signs[1], '#e4f4fb', 56, 50)


def shelves(*rows):
    """Boards on the wall, and what stands on them."""
    return ''.join(''.join(glyph(sign, 58 + 48 * i, y - 19, 36) for i, sign in enumerate(row)) + plate(28, y, 204, 9, 3, WOOD, width=1.8)
        + path(f'M46,{y + 10} v8 M214,{y + 10} v8', width=4) for y, row in zip((68, 134), rows))


def pigeonholes():
    """One for each letter, and most are empty."""
    letters = ''.join(glyph('✉️', 61 + 46 * column, 49 + 38 * row, 26) for column, row in ((0, 0), (2, 1), (3, 2)))
    return (plate(32, 24, 196, 126, 5, WOOD, width=1.8) + ''.join(plate(40 + 46 * column, 32 + 38 * row, 41, 33, 2, shade(WOOD, .72), width=1.3)
        for column in range(4) for row in range(3)) + letters)


def tool_board():
    return plate(32, 26, 196, 118, 7, '#f3e3c3', width=1.8) + ''.join(path(f'M{x},{y - 20} v5', width=3) + glyph(sign, x, y + 4, 38)
        for sign, x, y in (('🔧', 66, 60), ('🔨', 130, 60), ('✂️', 194, 60), ('🔑', 66, 114), ('🔦', 130, 114), ('🧤', 194, 114)))


def quiet_room(wall, low, colour, hangs, *furniture):
    """Its corners are furnished, so that it can be as large as it likes."""
    wide, high, floor = 560, 330, 250
    return framed(wide, high, 14, indoors(wide, high, floor, wall, low) + hangs + window(380, 44, 130, 92) + curtains(380, 44, 130, 92, colour) + ''.join(furniture))


def host(model, **pose):
    """From head to foot: the bubble beside them points at their mouth (`nobody_here` in kit.layout)."""
    return somebody(model, 128, 272, 3.4, **pose)


# --- below the first of the staff: hooks for the coats of who comes next

def cloakroom(members):
    """The fewer there are, the higher is the wall."""
    wide, high = 290, 466 - 86 * members
    low = high - 176
    coats = (('#ffffff', 44), (PINK, 96))

    def coat(colour, x):
        return (path(f'M{x},52 L{x - 20},62 L{x - 25},100 L{x - 17},102 L{x - 15},118 H{x + 15} L{x + 17},102 L{x + 25},100 L{x + 20},62Z', colour, width=1.8)
            + path(f'M{x},54 V117 M{x - 15},72 V100 M{x + 15},72 V100', stroke=shade(colour, .78), width=1.5) + path(f'M{x - 7},54 L{x},66 L{x + 7},54', width=1.5))
    rail = plate(20, 40, wide - 40, 13, 6, WOOD, width=1.8) + ''.join(path(f'M{x},50 v8 q0,5 6,4', stroke=OUTLINE, width=4.4) + path(f'M{x},50 v8 q0,5 6,4', stroke=GOLD, width=2)
        for x in (148, 196, 244))
    bench = (plate(30, 146, 10, 24, 2, shade(WOOD, .8), width=1.6) + plate(250, 146, 10, 24, 2, shade(WOOD, .8), width=1.6)
        + plate(20, 136, wide - 40, 12, 5, WOOD, width=1.8) + path('M28,139.6 H260', stroke='#ffffff', width=2, stroke_opacity=.5))
    above = ''
    if members < 3:
        above += window(162, 44, 96, 66) + framed_picture(42, 46, '❤️', '#fff6ee', 74, 66)
    if members < 2:
        above += framed_picture(32, 134, '🌻', '#e4f4fb') + framed_picture(114, 140, '🏆', '#fff6ee') + framed_picture(196, 134, '🐶', '#e8f6dc')
    if members < 4:
        above += group(''.join(coat(*one) for one in coats), rail, transform=f'translate(0,{low})')
    return framed(wide, high, 14, indoors(wide, high, high - 28) + bunting(8, 8, 274, 10) + above + group(bench,
        glyph('🧢', 60, 125, 26), glyph('👟', 206, 164, 24), glyph('🪴', 228, 116, 40), transform=f'translate(0,{low})'))


# --- the end of a short queue

def waiting_corner():
    return window(28, 18, 92, 62) + thing(406, 70, 176, 1.1) + thing(415, 156, 168, 1.15)


# --- what takes long is hurried: off it goes

def express():
    wide, high = 616, 104
    road = plate(-5, 70, wide + 10, 50, 0, '#b9b6c6', width=1.8) + path(f'M10,90 H{wide}', stroke='#ffffff', width=4, stroke_dasharray='26 20')
    trees = ''.join(green.at(x, 70, green.broad_tree(c), k) for x, c, k in ((26, '#7cc96a', .7), (588, '#86cc6c', .8)))
    return framed(wide, high, 16, day(wide, high) + cloud(330, 22, .6, '#ffffff') + cloud(470, 16, .7, '#ffffff') + plate(-5, 58, wide + 10, 20, 0, '#aed982', 'none', 0) + trees + road
        + path('M12,44 h22 M4,58 h26 M14,72 h18', stroke='#ffffff', width=4) + group(finer(ambulance(), 1.9), transform='translate(42,4) scale(1.9)'))


# --- a challenge is won

def applause():
    wide, high = 500, 138
    sky = tag('defs', fall('sky', '#8fd0f5', '#e9f7fb')) + plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0)
    rays = ''.join(path('M250,120 L%.0f,%.0f L%.0f,%.0fZ' % tuple(v for turn in (-5, 5) for v in (250 + 420 * cos(radians(angle + turn)), 120 - 420 * sin(radians(angle + turn)))),
        '#fff6cf', 'none', 0, fill_opacity=.6) for angle in range(6, 180, 21))
    people = ''.join(somebody(model, x, 128, 1.05, x > 250, healed=True, rise=rise, hands=((7, 21), (-7, 21)))
        for model, x, rise in ((3002, 34, 3), (300300, 78, 0), (300010, 422, 0), (4001, 466, 4)))
    return framed(wide, high, 16, sky + rays + path(f'M0,106 Q250,88 {wide},106 V{high} H0Z', '#aed982', '#86b06b', 1.6) + bunting(-6, 2, 512, 17) + people)


# --- what somebody has chosen to do stands on a pedestal

def pedestal():
    wide, high = 254, 160
    rays = ''.join(path('M127,96 L%.0f,%.0f L%.0f,%.0fZ' % tuple(v for turn in (-7, 7) for v in (127 + 300 * cos(radians(angle + turn)), 96 - 300 * sin(radians(angle + turn)))),
        '#fff6cf', 'none', 0, fill_opacity=.6) for angle in range(0, 181, 30))
    sky = tag('defs', fall('sky', '#8fd0f5', '#e9f7fb')) + plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0)
    foot = oval(127, 146, 76, 11, '#2b2b4a', 'none', 0, fill_opacity=.14) + plate(58, 128, 138, 18, 6, WOOD, width=1.8) + plate(66, 118, 122, 14, 5, shade(WOOD, 1.2), width=1.8)
    return framed(wide, high, 14, sky + rays + path(f'M0,124 Q127,106 {wide},124 V{high} H0Z', '#aed982', '#86b06b', 1.6) + green.at(24, 142, green.round_tree('#f2a6bd'), .8)
        + green.at(230, 142, green.broad_tree('#7cc96a'), .8) + bunting(-6, 2, wide + 12, 9) + foot)


picture('scenery/pedestal', 254, 160, pedestal)


# --- a free bed in the dormitory stands in a room with the lamp on

def bedroom():
    wide, high, floor = 259, 216, 150
    lamp = (disc(226, 92, 46, '#fff3b0', 'none', 0, fill_opacity=.5) + plate(212, 116, 30, 38, 4, WOOD, width=1.8) + path('M216,134 H238', width=1.4) + path('M227,116 v-12', width=4)
        + path('M214,104 L219,86 H235 L240,104Z', GOLD, width=1.8))
    rug = oval(126, 171, 96, 13, shade(BLUE, .85), OUTLINE, 1.6) + oval(126, 169, 96, 13, shade(BLUE, 1.3), OUTLINE, 1.6) + oval(126, 169, 84, 9, 'none', '#ffffff', 1.8)
    return framed(wide, high, 14, indoors(wide, high, floor, '#e6e2f7', '#d6d0ef') + bunting(-6, 3, wide + 12, 10) + rug + lamp)


picture('scenery/bedroom', 259, 216, bedroom)


# --- a card that brings a gift each day hangs over it

def gift_day():
    wide, high = 390, 378
    rays = ''.join(path('M195,170 L%.0f,%.0f L%.0f,%.0fZ' % tuple(v for turn in (-6, 6) for v in (195 + 460 * cos(radians(angle + turn)), 170 - 460 * sin(radians(angle + turn)))),
        '#fff6cf', 'none', 0, fill_opacity=.6) for angle in range(0, 360, 24))
    foot = oval(195, 350, 104, 13, '#2b2b4a', 'none', 0, fill_opacity=.14) + plate(100, 326, 190, 24, 7, WOOD, width=2) + plate(112, 310, 166, 20, 6, shade(WOOD, 1.2), width=2)
    people = somebody(4001, 52, 356, 1.9, healed=True, rise=4, hands=((7, 21), (-7, 21))) + somebody(3005, 340, 356, 1.9, True, rise=0, hands=((7, 21), (-7, 21)))
    return framed(wide, high, 14, day(wide, high) + rays + path(f'M0,296 Q195,268 {wide},296 V{high} H0Z', '#aed982', '#86b06b', 1.8) + green.at(20, 306, green.broad_tree('#7cc96a'), 1.2)
        + green.at(372, 306, green.round_tree('#f2a6bd'), 1.2) + bunting(-6, 2, wide + 12, 13) + foot + glyph('🎁', 150, 292, 50) + glyph('🎁', 240, 292, 50) + people)


picture('scenery/gift_day', 390, 378, gift_day)


# --- a room alone on the lawn

def lawn():
    wide, high = 370, 330
    hills = path(f'M0,96 Q90,70 200,92 T{wide},84 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,122 Q190,104 {wide},120 V{high} H0Z', '#aed982', '#8bb971', 1.8)
    plants = ((34, 128, green.broad_tree('#7cc96a'), .85), (334, 126, green.round_tree('#f2a6bd'), .85), (300, 122, green.fir('#66b37d'), .6),
        (40, 306, green.flowers((RED, GOLD, '#ffffff')), 1.1), (330, 308, green.bush('#86cc6c', RED), 1.1))
    return framed(wide, high, 16, day(wide, high) + cloud(120, 44, .8, '#ffffff') + cloud(260, 30, .7, '#ffffff') + hills + oval(185, 226, 168, 76, '#c5e89a', fill_opacity=.7)
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants))


# --- a single letter in the mailbox

def post(wide=392):
    high = 136
    hills = path(f'M0,82 Q110,54 220,76 T{wide},66 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,100 Q190,84 {wide},98 V{high} H0Z', '#aed982', '#8bb971', 1.8)
    return framed(wide, high, 14, day(wide, high) + cloud(90, 30, .7, '#ffffff') + cloud(wide - 62, 26, .6, '#ffffff') + hills
        + green.at(40, 110, green.broad_tree('#7cc96a'), .9) + green.at(wide - 36, 108, green.round_tree('#f2a6bd'), .9) + green.at(wide - 92, 126, green.flowers((RED, GOLD, '#ffffff')), 1)
        + somebody(4001, wide - 156, 126, 1.2, hands=((9, 21), (0, 0))))


def sending():
    """And the letter flies to a neighbour."""
    flight = path('M176,92 Q262,26 342,74', stroke='#ffffff', width=4, stroke_dasharray='.1 11')
    return post(520) + group(cottage(3, False), transform='translate(116,112) scale(1.1)') + flight + glyph('✉️', 250, 52, 40)


picture('scenery/post', 392, 136, post)
picture('scenery/sending', 520, 136, sending)


# --- news are read out before the hospital

def news():
    wide, high = 600, 160
    hills = path(f'M0,92 Q150,60 320,84 T{wide},72 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,112 Q300,94 {wide},110 V{high} H0Z', '#aed982', '#8bb971', 1.8)
    plants = ((30, 122, green.broad_tree('#7cc96a'), .95), (570, 120, green.round_tree('#f2a6bd'), 1), (216, 118, green.fir('#66b37d'), .7), (404, 150, green.flowers((RED, GOLD, '#ffffff')), .9))
    stage = plate(96, 134, 96, 22, 5, WOOD, width=1.8) + path('M102,139 H186', stroke='#ffffff', width=2, stroke_opacity=.5)
    sound = path('M196,66 q9,9 0,20 M206,58 q16,18 0,36 M216,50 q23,26 0,52', stroke='#ffffff', width=4)
    crowd = ''.join(somebody(model, x, y, 1.05, True, healed=True, hands=hands) for model, x, y, hands in (
        (300300, 268, 146, ((7, 21), (-7, 21))), (302400, 318, 152, ((0, 0), (0, 0))), (5001, 452, 150, ((7, 21), (0, 0))), (300010, 502, 146, ((7, 21), (-7, 21))), (307300, 366, 148, ((7, 21), (0, 0)))))
    return framed(wide, high, 14, day(wide, high) + cloud(300, 34, .7, '#ffffff') + cloud(520, 28, .7, '#ffffff') + hills + hospital(410, 116, .8)
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants) + bunting(-6, 2, wide + 12, 19) + stage
        + somebody(4001, 140, 136, 1.35, hands=((9, 21), (0, 0))) + glyph('📣', 176, 78, 34) + sound + crowd)


picture('scenery/news', 600, 160, news)


# --- who is still to come today

def comers():
    wide, high = 260, 282
    hills = path(f'M0,170 Q80,142 160,162 T{wide},150 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,194 Q130,176 {wide},192 V{high} H0Z', '#aed982', '#8bb971', 1.8)
    way = path(f'M-6,262 Q120,232 {wide + 6},248 V270 Q120,256 -6,290Z', '#f6e8c9', '#d9c498', 1.6)
    people = ''.join(somebody(model, x, y, 1.25, **pose) for model, x, y, pose in ((300300, 50, 262, {}), (302400, 130, 266, {'hands': ((9, 21), (0, 0))}), (307300, 212, 262, {})))
    return framed(wide, high, 14, day(wide, high) + hills + green.at(18, 196, green.broad_tree('#7cc96a'), .8) + green.at(240, 192, green.round_tree('#f2a6bd'), .8) + way + people)


picture('scenery/comers', 260, 282, comers)
picture('scenery/hall', 64, 226, lambda: framed(64, 226, 14, indoors(64, 226, 138)), (20, 60, 20, 100))
picture('scenery/nook', 64, 112, lambda: framed(64, 112, 14, indoors(64, 112, 84)), (20, 30, 20, 78))
picture('scenery/wares', 620, 210, wares)
picture('scenery/lane', 64, 214, lane, (20, 60, 20, 130))
picture('scenery/neighbours', 660, 206, neighbours)
picture('scenery/street', 1020, 206, street)
picture('scenery/garden', 284, 190, garden)
picture('scenery/arrival', 320, 206, arrival, (260, 30, 30, 100))
plant, cartons = thing(415, 372, 312, 1.25), group(finer(boxes(), 1.6), transform='translate(470,306) scale(1.6)')
for name, wall, low, colour, hangs, *furniture in (
    ('room', WALL, '#ffe4b8', PINK, framed_pictures('❤', '🌻'), plant, thing(407, 486, 318, 1.3)),
    ('office', '#e2f1ee', '#cde7e2', TEAL, framed_pictures('📊', '🏅'), plant, thing(411, 482, 318, 1.9)),
    ('workshop', '#e6ecf8', '#d0dcf4', BLUE, tool_board(), thing(403, 360, 306, 1.1), cartons),
    ('storeroom', '#f7ecd9', '#ecd9b8', GOLD, shelves(('🎁', '🧸', '📦', '💊'), ('📦', '🧪', '🎈')), thing(411, 366, 312, 1.6), cartons),
    ('mailroom', '#fde9ec', '#f8d3da', RED, pigeonholes(), plant, glyph('📮', 480, 264, 104)),
    ('study', '#e9e4f6', '#d8d0ee', TEAL, shelves(('📚', '🔬', '📚', '🌡️'), ('🩺', '📚', '🧪')), thing(411, 372, 312, 1.6), thing(407, 486, 318, 1.3)),
    ('trophies', '#fff0c4', '#fbdf9a', RED, shelves(('🪴',), ()), plant, thing(407, 486, 318, 1.3))):
    picture(f'scenery/{name}', 560, 330, lambda wall=wall, low=low, colour=colour, hangs=hangs, furniture=furniture: quiet_room(wall, low, colour, hangs, *furniture),
        (250, 156, 250, 166))
WAVES, SHOWS, BOTH = ((0, 0), (-7, 21)), ((4, 3), (0, 0)), ((4, 3), (-7, 21))
for name, model, pose in (('waves', 4001, {'hands': WAVES, 'holds': ''}), ('with_gift', 4001, {'hands': SHOWS, 'holds': '🎁'}), ('with_letter', 4002, {'hands': SHOWS, 'holds': '✉️'}),
    ('with_notes', 3002, {'hands': SHOWS, 'holds': 'clipboard'}), ('with_cup', 3008, {'hands': BOTH, 'holds': 'cup'}), ('with_wrench', 5001, {'hands': SHOWS, 'holds': '🔧'}),
    ('with_map', 5002, {'hands': BOTH, 'holds': '🗺️'}), ('with_trophy', 3005, {'hands': BOTH, 'holds': '🏆'})):
    picture(f'scenery/{name}', 290, 290, lambda model=model, pose=pose: host(model, **pose))
for members in (1, 2, 3, 4):
    picture(f'scenery/cloakroom_{members}', 290, 466 - 86 * members, lambda members=members: cloakroom(members))
picture('scenery/waiting', 200, 186, waiting_corner)
picture('scenery/express', 616, 104, express)
picture('scenery/applause', 500, 138, applause)
picture('scenery/lawn', 370, 330, lawn)
