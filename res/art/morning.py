"""The morning after: the sun rises behind the hospital, and everybody who got well at night has come to the lawn."""
from math import cos, radians, sin

from people import finer, look_of
from studio import green
from studio.easel import picture
from studio.figure import Pose, figure, shadow
from studio.ink import (GOLD, GREEN, LEAF, PINK, RED, SHADOW, disc, fall, group, oval, path, plate, polygon, shade, star_points,
    tag)

WIDE, HIGH = 760, 340
LAWN = 150                      # where the hospital stands


def sky():
    sun_x, sun_y = 146, 94
    rays = ''.join(path('M%d,%d L%.0f,%.0f L%.0f,%.0f Z' % (sun_x, sun_y, *(p for turn in (-5, 5) for p in (
        sun_x + 620 * cos(radians(angle + turn)), sun_y - 620 * sin(radians(angle + turn))))), '#fff3c4', 'none', 0, fill_opacity=.22)
        for angle in range(4, 180, 19))
    stars = ''.join(polygon(star_points(x, y, r, .36, 4), '#fff8dd', 'none', 0, fill_opacity=.9) for x, y, r in (
        (22, 34, 4), (62, 16, 3), (250, 40, 3.4), (302, 30, 2.6), (744, 22, 4), (278, 66, 2.2)))
    return (tag('defs', fall('dawn', '#7c76c8', '#c391cf', '#ffab9d', '#ffd79a', '#fff0c2') + fall('glow', '#fff6cf', '#fff6cf00'))
        + plate(0, 0, WIDE, LAWN + 30, 0, 'url(#dawn)', 'none', 0) + rays + disc(sun_x, sun_y, 118, '#fff3c4', 'none', 0, fill_opacity=.35)
        + disc(sun_x, sun_y, 92, '#fff6cf', 'none', 0, fill_opacity=.75) + stars)


def cloud(x, y, k, colour='#ffe9e2'):
    return path('M-34,8 Q-42,-4 -26,-8 Q-20,-24 -2,-18 Q12,-28 22,-12 Q40,-12 36,8Z', colour, 'none', 0, fill_opacity=.85,
        transform=f'translate({x},{y}) scale({k})')


def hospital(x, y, k):
    """Seen from the front, 150 wide and 104 high; all windows still lit."""
    wall, side, glass = '#fffaf2', '#f3e5dc', '#ffe08a'

    def pane(px, py):
        return (plate(px - 7.5, py, 15, 15, 3, '#ffffff', width=1.5) + plate(px - 5, py + 2.4, 10, 10.2, 1.4, glass, shade(glass, .78), .8)
            + path(f'M{px},{py + 3} v9', stroke='#ffffff', width=1.2) + plate(px - 8.5, py + 14, 17, 3.6, 1.6, LEAF, width=1.1)
            + ''.join(disc(px + d, py + 14, 1.5, c, 'none', 0) for d, c in ((-5, RED), (0, GOLD), (5, PINK))))
    wings = ''.join(plate(s * 51 - 24, -52, 48, 52, 3, side, width=1.8) + plate(s * 51 - 24, -8, 48, 8, 0, shade(side, .9), 'none', 0)
        + plate(s * 51 - 24, -52, 48, 52, 3, 'none', width=1.8) + plate(s * 51 - 27, -59, 54, 10, 4, PINK, width=1.8)
        + plate(s * 51 - 23, -57, 46, 2.6, 1.3, '#ffffff', 'none', 0, fill_opacity=.5) + ''.join(
            pane(s * 51 + d, py) for d in (-11, 11) for py in (-45, -24)) for s in (-1, 1))
    middle = (plate(-29, -80, 58, 80, 3, wall, width=1.8) + path('M-33,-80 L0,-104 L33,-80Z', RED, width=1.8)
        + path('M-24,-81.5 L0,-99 L6,-94.6', stroke='#ffffff', width=2.2, stroke_opacity=.55)
        + plate(-33, -83, 66, 7, 3, shade(RED, 1.15), width=1.6) + disc(0, -59, 14, '#ffffff', width=1.8)
        + path('M0,-67 v16 M-8,-59 h16', stroke=RED, width=5.2))
    door = (plate(-15, -30, 30, 30, 3, '#ffffff', width=1.6) + plate(-12, -27, 24, 27, 2, '#bfe6f5', width=1.2)
        + path('M0,-27 V0', width=1.3) + path('M-9,-15 l5,-6 M4,-12 l5,-6', stroke='#ffffff', width=1.8) + plate(-21, -36, 42, 7, 3, RED, width=1.5)
        + ''.join(path(f'M{d},-36 v7', stroke='#ffffff', width=3.4) for d in (-13, -4.5, 4.5, 13)) + plate(-21, -36, 42, 7, 3, 'none', width=1.5))
    flag = path('M0,-104 V-122', width=1.8) + path('M1,-121 q7,-4 13,0 t12,-1 v10 q-6,3 -12,0 t-13,1Z', GREEN, width=1.3)
    return group(oval(0, 1, 92, 7, SHADOW, fill_opacity=.18), wings, flag, middle, door, transform=f'translate({x},{y}) scale({k})')


def lawn():
    way = 'M122,150 Q124,198 214,226 T330,350 H520 Q500,268 396,226 T174,150Z'
    hills = (path(f'M0,{LAWN - 22} Q90,{LAWN - 50} 210,{LAWN - 26} T470,{LAWN - 34} T760,{LAWN - 26} V{LAWN + 40} H0Z', '#c7dd9a', '#8fae78', 1.6)
        + path(f'M0,{LAWN - 4} Q180,{LAWN - 18} 380,{LAWN - 6} T760,{LAWN - 10} V{HIGH} H0Z', '#b3dc84', '#84a873', 1.8))
    light = ''.join(oval(x, y, rx, ry, '#c9ea9c', fill_opacity=.6) for x, y, rx,
        ry in ((90, 236, 90, 17), (640, 206, 110, 15), (660, 306, 90, 16), (150, 320, 110, 15)))
    tufts = ''.join(path(f'M{x - 4},{y} l2,-6 l2,5 l2,-8 l2,8 l2,-5 l1,6', stroke='#7fb562', width=1.3) for x, y in (
        (36, 206), (130, 276), (60, 300), (250, 318), (598, 232), (706, 262), (620, 322), (742, 196), (336, 186), (520, 176)))
    stones = path(way, '#f6e8c9', '#d9c498', 2) + ''.join(oval(x, y, 9 + k, 3.6 + k * .4, '#eddbb2') for k, (x, y) in enumerate((
        (206, 166), (222, 184), (262, 196), (290, 212), (346, 224), (384, 244), (420, 262), (398, 286), (462, 292), (440, 318), (500, 322))))
    return hills + light + stones + tufts


def morning():
    plants = ((14, 160, green.broad_tree('#7cc96a'), .95), (44, 172, green.bush('#86cc6c', RED), .9), (376, 148, green.round_tree('#f2a6bd'), .9),
        (422, 152, green.fir('#66b37d'), .8), (566, 146, green.broad_tree('#86cc6c'), .7), (716, 152, green.round_tree('#f2a6bd'), .95),
        (742, 160, green.fir('#7cc08d'), .75),
        (334, 184, green.flowers((RED, GOLD, '#ffffff')), 1))
    nurse = group(shadow(13), finer(figure(look_of(4001, healed=False), Pose(mood='happy', hands=((10, 21), (0, 0)), nod=-2)), 1.5),
        transform='translate(284,180) scale(1.62)')
    scene = (sky() + cloud(34, 74, .7) + cloud(690, 70, 1.1) + lawn() + hospital(146, LAWN + 4, 1.14)
        + ''.join(green.at(x, y, thing, k) for x, y, thing, k in plants) + nurse)
    edge = tag('clipPath', plate(1, 1, WIDE - 2, HIGH - 2, 20, '#ffffff', 'none', 0), id='edge')
    return tag('defs', edge) + group(scene, clip_path='url(#edge)') + plate(1, 1, WIDE - 2, HIGH - 2, 20, 'none', width=2)


def coin(x, y, r=15):
    return (disc(x, y + 2.4, r, shade(GOLD, .66), width=1.8) + disc(x, y, r, GOLD, width=1.8) + disc(x, y, r * .68, '#ffe694', shade(GOLD, .78), 1.6)
        + path(f'M{x},{y - r * .36} v{r * .72} M{x - r * .36},{y} h{r * .72}', stroke='#ffffff', width=r * .26))


def treasure():
    """What was earned lies on gold."""
    wide, high, r = 760, 100, 20
    shine = ''.join(path(f'M{x},0 h{w} l-58,{high} h-{w}Z', '#ffffff', 'none', 0, fill_opacity=.2) for x,
        w in ((150, 46), (214, 14), (560, 70), (652, 18)))
    sparks = ''.join(polygon(star_points(x, y, size, .34, 4), '#ffffff', 'none', 0) for x, y,
        size in ((24, 22, 7), (128, 74, 6), (736, 34, 8), (650, 40, 5)))
    heap = ''.join(coin(x, y) for x, y in ((690, 58), (670, 66), (712, 66), (652, 76), (692, 74), (732, 76), (632, 88), (673, 87), (712, 88), (750,
        90)))
    return (tag('defs', fall('gold', '#ffe694', '#ffd257') + tag('clipPath', plate(1, 1, wide - 2, high - 7, r, '#ffffff', 'none', 0), id='tray'))
        + plate(1, 6, wide - 2, high - 7, r, shade(GOLD, .72)) + plate(1, 1, wide - 2, high - 7, r, 'url(#gold)')
        + group(shine, heap, sparks, clip_path='url(#tray)') + plate(5, 5, wide - 10, high - 15, r - 4, 'none', '#fff3c4', 2.4)
        + plate(1, 1, wide - 2, high - 7, r, 'none'))


picture('offline/morning', WIDE, HIGH, morning)
picture('offline/treasure', 760, 100, treasure)
picture('offline/shadow', 60, 26, oval(30, 13, 28, 12, SHADOW, fill_opacity=.22))
