"""The village of a union: its clubhouse, and a little hospital for each member. Whoever is away sleeps."""
from math import cos, radians, sin

from people import finer, look_of
from staff_room import bunting
from studio import green
from studio.easel import picture
from studio.figure import Pose, figure, shadow
from studio.ink import (AMBER, BLUE, GOLD, GREEN, LEAF, OUTLINE, PINK, RED, SHADOW, TEAL, VIOLET, WOOD, disc, fall, glyph, group, mix, oval,
    path, plate, polygon,
    shade, star_points, tag, words)

WIDE, HIGH = 158, 86


def framed(wide, high, r, inside):
    edge = tag('clipPath', plate(1, 1, wide - 2, high - 2, r, '#ffffff', 'none', 0), id='edge')
    return tag('defs', edge) + group(inside, clip_path='url(#edge)') + plate(1, 1, wide - 2, high - 2, r, 'none', width=1.8)


def pane(x, y, lit, colour='#bfe6f5'):
    glass = '#ffe08a' if lit else colour
    return plate(x - 6, y, 12, 12, 2, '#ffffff', width=1.2) + plate(x - 4, y + 2, 8, 8, 1, glass, shade(glass, .78), .8) + path(f'M{x},{y + 2} v8',
        stroke='#ffffff', width=1)


ROOFS = RED, TEAL, VIOLET, AMBER, BLUE, PINK, LEAF
HOSTS = 3002, 3005, 4001, 3009, 4003, 3001, 5001, 4002, 3004, 5003, 3007, 4004       # one for each house


def cottage(number, asleep):
    """Three shapes of roof, and a cross on each."""
    roof = ROOFS[number % len(ROOFS)]
    wall = '#fffaf2'
    if asleep:
        roof, wall = mix(roof, '#4a4a8a', .45), '#cfcbe6'
    top = {0: 'M-37,-34 L0,-62 L37,-34Z', 1: 'M-37,-34 L-26,-56 H26 L37,-34Z', 2: 'M-36,-34 Q-34,-60 0,-61 Q34,-60 36,-34Z'}[number % 3]
    body = (plate(-31, -36, 62, 36, 2, wall, width=1.7) + path(top, roof, width=1.8)
        + path('M-27,-37.6 H20', stroke='#ffffff', width=2, stroke_opacity=.5)
        + disc(0, -45, 7.4, '#ffffff' if not asleep else '#dedaf0', width=1.5) + path('M0,-49 v8 M-4,-45 h8',
        stroke=RED if not asleep else '#b0668c', width=2.8)
        + pane(-19, -27, asleep and number % 2, '#bfe6f5' if not asleep else '#77779f') + pane(19, -27, not asleep or not number % 2, '#77779f')
        + plate(-7, -21, 14, 21, 2, WOOD if not asleep else '#8a6f86', width=1.5) + disc(4, -10, 1.4, GOLD, 'none', 0))
    return oval(0, 0, 40, 5, SHADOW, fill_opacity=.2) + body


def house(number, asleep):
    ground = 70
    if asleep:
        sky = (tag('defs', fall('sky', '#343a70', '#7a6cb4')) + plate(0, 0, WIDE, HIGH, 0, 'url(#sky)', 'none', 0) + path(
            'M62,4 a9,9 0 1,0 9,13 a8,8 0 0,1 -9,-13Z', '#ffe9a0', width=1.4) + ''.join(
            polygon(star_points(x, y, r, .36, 4), '#fff6cf', 'none', 0) for x, y, r in ((84, 22, 3), (112, 58, 2.6), (140, 62, 3), (18, 46, 2.6))))
        lawn = path(f'M0,{ground - 8} Q70,{ground - 18} {WIDE},{ground - 8} V{HIGH} H0Z', '#4d6a8c', width=1.5)
        extra = ''.join(words(92 + k * 9, 46 - k * 10, 'Z', 11 + k * 3, '#ffffff', OUTLINE) for k in range(3))
        tree = green.at(24, 72, green.round_tree('#5d7f8a', '#5b4b66'), .62)
        return framed(WIDE, HIGH, 12, sky + lawn + tree + group(cottage(number, True), transform=f'translate(60,{ground + 2}) scale(.88)') + extra)
    sky = tag('defs', fall('sky', '#a4dbf8', '#e6f6fc')) + plate(0, 0, WIDE, HIGH, 0, 'url(#sky)', 'none', 0) + disc(94, 12, 9, '#fff0a8', 'none', 0)
    lawn = path(f'M0,{ground - 10} Q70,{ground - 20} {WIDE},{ground - 10} V{HIGH} H0Z', '#aed982', '#86b06b',
        1.5) + path('M52,72 Q54,80 44,90 H78 Q70,80 68,72Z', '#f6e8c9', '#d9c498', 1.2)
    tree = green.at(20, 72, (green.round_tree('#f2a6bd'), green.broad_tree('#7cc96a'), green.fir('#66b37d'))[number % 3], .6)
    host = group(shadow(12), finer(figure(look_of(HOSTS[number - 1]), Pose(mood='happy', hands=((9, 21), (0, 0)))), 1),
        transform='translate(104,80) scale(.84)')
    return framed(WIDE, HIGH, 12, sky + lawn + tree + group(cottage(number, False), transform=f'translate(60,{ground + 2}) scale(.88)') + host)


for number in range(1, len(HOSTS) + 1):
    picture(f'union/house_{number}', WIDE, HIGH, lambda number=number: house(number, False))
    picture(f'union/house_{number}_asleep', WIDE, HIGH, lambda number=number: house(number, True))


# --- the clubhouse, with everybody before it ---

FRIENDS = ((3001, 27, 142, 'wave'), (300300, 62, 152, 'both'), (4001, 98, 144, 'both'), (5001, 206, 144, 'both'), (300010, 242, 152, 'both'),
    (3005, 277, 142, 'wave'))


def clubhouse_scene(wide, high, top=0):
    """With `top` points more of sky above it."""
    clouds = ''.join(path('M-34,8 Q-42,-4 -26,-8 Q-20,-24 -2,-18 Q12,-28 22,-12 Q40,-12 36,8Z', '#ffffff', 'none', 0, fill_opacity=.9,
        transform=f'translate({x},{y}) scale(.6)')
        for x, y in ((38, 30), (268, 26)))
    lawn = path(f'M-20,102 Q150,80 {wide + 20},102 V{high} H-20Z', '#aed982', '#86b06b', 1.6)
    wall = plate(-58, -54, 116, 54, 3, '#fff3dc', width=2) + ''.join(path(f'M-57,{y} H57', stroke='#ecd3a4', width=1.4) for y in (-44, -33, -22, -11))
    roof = path('M-70,-50 L0,-92 L70,-50Z', GREEN, width=2.2) + path('M-56,-53 L0,-86.5 L8,-82', stroke='#ffffff', width=2.4, stroke_opacity=.55)
    door = path('M-14,0 V-24 Q-14,-36 0,-36 Q14,-36 14,-24 V0Z', WOOD, width=1.8) + path('M0,-36 V0', width=1.3) + disc(-4, -15, 1.6, GOLD,
        width=.8) + disc(4, -15, 1.6, GOLD, width=.8)
    house = oval(0, 1, 74, 7, SHADOW, fill_opacity=.2) + wall + roof + pane(-36, -32, True) + pane(36, -32, True) + door
    people = ''
    for model, x, y, mood in FRIENDS:
        look = look_of(model)
        pose = Pose(mood='happy', hands=((7, 21), (-7, 21)) if mood == 'both' else ((9, 21), (0, 0)), rise=3 if mood == 'both' else 0)
        turned = ' scale(-1,1)' if x > 152 else ''
        people += group(shadow(12), figure(look, pose), transform=f'translate({x},{y}) scale(1.05){turned}')
    sky = tag('defs', fall('sky', '#a4dbf8', '#e8f6fb')) + plate(-20, -top, wide + 40, 120 + top, 0, 'url(#sky)', 'none', 0)
    return sky + clouds + lawn, group(house, transform='translate(152,134) scale(1.2)'), people


def clubhouse():
    wide, high = 304, 164
    country, house, people = clubhouse_scene(wide, high)
    return framed(wide, high, 16, country + house + bunting(-6, 4, 316, 12) + people)


picture('union/clubhouse', 304, 164, clubhouse)


def invitation():
    """The same, from the garden gate: whoever belongs to no union yet stands before it."""
    wide, high, size = 380, 572, 1.22
    country, house, people = clubhouse_scene(304, 480, 80)
    way = path(f'M176,262 Q178,330 96,400 Q40,460 60,{high + 4} H322 Q344,460 286,400 Q206,330 208,262Z', '#f6e8c9', '#d9c498', 1.8)
    scene = group(country, transform=f'translate(4,92) scale({size})') + way + group(house, people, transform=f'translate(4,92) scale({size})')
    plants = ((20, 330, green.broad_tree('#7cc96a'), 1.1), (362, 326, green.round_tree('#f2a6bd'), 1.1), (28, 548, green.bush('#86cc6c', RED), 1.3), (352, 548, green.flowers((RED, GOLD, '#ffffff')), 1.3))
    return framed(wide, high, 18, scene + bunting(-6, 6, wide + 12, 13) + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants))


picture('union/invitation', 380, 572, invitation)


def outskirts():
    """Behind the union's name: so there is more sky than town."""
    wide, high = 424, 88
    sky = tag('defs', fall('sky', '#b9e4fa', '#f1fafd')) + plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0)
    hills = path(f'M0,76 Q110,58 220,72 T{wide},64 V{high} H0Z', '#c9e6a6', '#9cc383', 1.4) + path(f'M0,84 Q190,70 {wide},82 V{high} H0Z', '#aed982', '#8bb971', 1.6)
    trees = ''.join(green.at(x, y, tree, size) for x, y, tree, size in ((238, 83, green.round_tree('#f2a6bd'), .36), (262, 80, green.broad_tree('#7cc96a'), .42),
        (280, 82, green.fir('#66b37d'), .36), (412, 82, green.broad_tree('#86cc6c'), .42)))
    return framed(wide, high, 14, sky + hills + trees)


picture('union/outskirts', 424, 88, outskirts)


def picnic(x, y):
    """Somebody has brought a cake."""
    cloth = [(x - 58, y), (x, y - 27), (x + 58, y), (x, y + 27)]
    stripes = ''.join(path(f'M{x - 58 + i * 14.5:.1f},{y - i * 6.75:.1f} l58,27', stroke=RED, width=4, stroke_opacity=.75) for i in (1, 2, 3))
    return polygon([(px, py + 3) for px, py in cloth], shade(RED, .7), width=1.6) + polygon(cloth, '#fff6ee', width=1.6) + stripes + polygon(cloth,
        'none', width=1.6) + glyph(
        '🎂', x - 4, y - 13, 38) + glyph('🧺', x + 34, y - 12, 30) + glyph('🫖', x - 36, y - 5, 20)


def meadow():
    """What the little hospitals stand on."""
    wide, high = 546, 478
    way = f'M-10,352 Q180,316 290,346 T{wide + 10},338'
    road = path(way, stroke='#97c472', width=38) + path(way, stroke='#e3cfa4', width=34) + path(way, stroke='#f6e8c9', width=27) + path(way, stroke='#fffdf6', width=6,
        stroke_dasharray='.1 20')
    light = ''.join(oval(x, y, rx, ry, '#c3e69a', fill_opacity=.7) for x, y, rx,
        ry in ((120, 250, 110, 22), (400, 120, 120, 20), (420, 430, 110, 20), (90, 420, 80, 16)))
    tufts = ''.join(path(f'M{x - 4},{y} l2,-6 l2,5 l2,-8 l2,8 l2,-5 l1,6', stroke='#86b96a', width=1.3) for x,
        y in ((60, 220), (230, 290), (470, 390), (330, 60), (150, 450), (510, 210)))
    plants = ((60, 412, green.round_tree('#f2a6bd'), 1.05), (112, 456, green.bush('#86cc6c', RED), 1), (300, 430, green.broad_tree('#7cc96a'), 1.15),
        (348, 456, green.flowers((RED, GOLD, '#ffffff')), 1.1),
        (452, 424, green.fir('#66b37d'), 1.1), (492, 444, green.fir('#7cc08d'), .85))
    return framed(wide, high, 16, plate(0, 0, wide, high, 0, '#b3dc88', 'none', 0) + light + tufts + road + picnic(196, 428)
        + ''.join(green.at(x, y, thing, k) for x, y, thing, k in plants))


picture('union/meadow', 546, 478, meadow)


def plot():
    """Where the hospital of another member could stand: staked out, and drawn in chalk."""
    stakes = ''.join(plate(x - 3.5, y - 15, 7, 19, 2, WOOD, width=1.6) for x, y in ((15, 26), (157, 26), (15, 136), (157, 136)))
    return (plate(4, 4, 164, 142, 14, '#ffffff', 'none', 0, fill_opacity=.3) + plate(15, 18, 142, 112, 6, 'none', '#ffffff', 3, stroke_dasharray='9 7')
        + path('M50,112 V70 L86,42 L122,70 V112Z M76,112 V88 H96 V112 M58,84 h10 v10 h-10Z M104,84 h10 v10 h-10Z', stroke='#ffffff', width=4) + stakes)


picture('union/plot', 172, 150, plot)


# --- what the player got contribution for: everybody claps, and at the right there is room for the sum

def praise():
    wide, high = 620, 112
    rays = ''.join(path('M250,112 L%.0f,%.0f L%.0f,%.0fZ' % tuple(v for turn in (-4, 4) for v in (250 + 460 * cos(radians(a + turn)), 112 - 460 * sin(radians(a + turn)))),
        '#fff6cf', 'none', 0, fill_opacity=.55) for a in range(6, 180, 18))
    sky = tag('defs', fall('sky', '#8fd0f5', '#e9f7fb')) + plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0) + rays
    lawn = path(f'M0,86 Q240,66 {wide},88 V{high} H0Z', '#aed982', '#86b06b', 1.6)
    people = ''
    for k, (model, x) in enumerate(((3001, 34), (300300, 76), (4001, 118), (3005, 232), (5001, 276), (300010, 320))):
        pose = Pose(mood='happy', hands=((7, 21), (-7, 21)), rise=3 * (k % 2))
        people += group(shadow(12), finer(figure(look_of(model, True), pose), 1), transform=f'translate({x},{106 - 3 * (k % 2)})' + (' scale(-1,1)' if x > 200 else ''))
    return framed(wide, high, 14, sky + lawn + group(cottage(3, False), transform='translate(174,100) scale(1.25)') + bunting(-6, 2, 632, 21) + people)


picture('union/praise', 620, 112, praise)


# --- the lawn around the donation box, and the way of those who have been at it

def fete():
    wide, high = 716, 410
    sky = tag('defs', fall('sky', '#a4dbf8', '#eaf7fb')) + plate(0, 0, wide, 120, 0, 'url(#sky)', 'none', 0)
    hills = path(f'M0,92 Q150,62 360,88 T{wide},76 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,118 Q300,98 {wide},116 V{high} H0Z', '#b3dc88', '#8bb971', 1.8)
    way = f'M96,330 Q330,420 {wide + 20},300'
    road = path(way, stroke='#97c472', width=36) + path(way, stroke='#e3cfa4', width=32) + path(way, stroke='#f6e8c9', width=25) + path(way, stroke='#fffdf6', width=6,
        stroke_dasharray='.1 20')
    plants = ((30, 124, green.broad_tree('#7cc96a'), .85), (150, 118, green.round_tree('#f2a6bd'), .8), (30, 392, green.flowers((RED, GOLD, '#ffffff')), 1.1),
        (240, 286, green.round_tree('#f2a6bd'), 1), (600, 282, green.broad_tree('#7cc96a'), 1.15), (674, 286, green.fir('#66b37d'), .9),
        (560, 392, green.bush('#86cc6c', RED), 1.1), (664, 388, green.flowers((RED, GOLD, '#ffffff')), 1.1))
    return framed(wide, high, 14, sky + hills + oval(96, 316, 88, 46, '#c5e89a', fill_opacity=.8) + road + oval(96, 326, 86, 40, '#f6e8c9', OUTLINE, 1.6) + bunting(-6, 2, 728, 23)
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants) + picnic(420, 268))


picture('scenery/fete', 716, 410, fete)


def podium():
    """The same lawn, and nobody there yet."""
    wide, high = 300, 388
    hills = path(f'M0,126 Q90,92 180,116 T{wide},104 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,156 Q150,136 {wide},154 V{high} H0Z', '#b3dc88', '#8bb971', 1.8)
    plants = ((34, 166, green.broad_tree('#7cc96a'), 1), (268, 162, green.round_tree('#f2a6bd'), 1), (34, 362, green.flowers((RED, GOLD, '#ffffff')), 1.1),
        (262, 366, green.bush('#86cc6c', RED), 1.1))
    return framed(wide, high, 14, tag('defs', fall('sky', '#a4dbf8', '#eaf7fb')) + plate(0, 0, wide, 170, 0, 'url(#sky)', 'none', 0) + hills + bunting(-6, 4, 312, 10)
        + oval(150, 232, 142, 70, '#c5e89a', fill_opacity=.8) + oval(150, 240, 134, 60, '#f6e8c9', OUTLINE, 1.6) + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants))


picture('scenery/podium', 300, 388, podium)
