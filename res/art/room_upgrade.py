"""Where a room gets its next level: at the left as it is, at the right as it will be, and a builder who can't wait."""
from math import cos, radians, sin

from helpers import BUILDER
from people import finer
from staff_room import bunting
from studio import green
from studio.easel import picture
from studio.figure import Pose, figure, shadow
from studio.ink import GOLD, OUTLINE, ORANGE, RED, SHADOW, WOOD, fall, group, oval, path, plate, polygon, shade, star_points, tag

WIDE, HIGH = 812, 256
GROUND = 96


def rays(x, y):
    return ''.join(path('M%d,%d L%.0f,%.0f L%.0f,%.0fZ' % (x, y, *(p for turn in (-5, 5) for p in (x + 520 * cos(radians(a + turn)),
        y - 520 * sin(radians(a + turn))))),
        '#fff6cf', 'none', 0, fill_opacity=.5) for a in range(0, 181, 18))


def tools(x, y):
    """Planks, a bucket of paint and a cone."""
    planks = ''.join(path(f'M{x - 40 + i * 3},{y - i * 6} l58,-9 l4,5 l-58,9Z', shade(WOOD, 1.2 - i * .08), width=1.5) for i in range(3))
    bucket = path(f'M{x + 34},{y - 14} l4,20 h16 l4,-20Z', '#c3cde0', width=1.7) + oval(x + 46, y - 14, 12, 4, '#64b5f0', OUTLINE,
        1.7) + path(f'M{x + 37},{y - 13} q-1,8 2,9 q3,0 2,-7', '#64b5f0', width=1.3)
    return oval(x + 6, y + 6, 58, 7, SHADOW, fill_opacity=.18) + planks + bucket


def arrow(x, y):
    shape = 'M-46,-15 H8 V-34 L50,0 L8,34 V15 H-46Z'
    return group(path(shape, shade(ORANGE, .7), width=2.6, transform='translate(0,6)'), path(shape, ORANGE, width=2.6),
        path('M-40,-9.5 H13 V-22', stroke='#ffffff', width=3, stroke_opacity=.6),
        transform=f'translate({x},{y})')


def podium(x, y, rx, ry):
    return (oval(x, y + 14, rx + 8, ry + 4, SHADOW, fill_opacity=.2) + path(f'M{x - rx},{y} v12 a{rx},{ry} 0 0,0 {2 * rx},0 v-12Z', shade(GOLD, .74),
        width=2.2)
        + oval(x, y, rx, ry, GOLD, OUTLINE, 2.2) + oval(x, y, rx - 14, ry - 7, '#ffe694', shade(GOLD, .8), 1.8))


def site():
    sky = tag('defs', fall('sky', '#a9dcf8', '#e4f5fb')) + plate(0, 0, WIDE, GROUND + 20, 0, 'url(#sky)', 'none', 0) + rays(598, 120)
    hills = (path(f'M0,{GROUND - 12} Q120,{GROUND - 44} 270,{GROUND - 16} T560,{GROUND - 20} T{WIDE},{GROUND - 18} V{HIGH} H0Z', '#c9e6a6',
        '#9cc383', 1.6)
        + path(f'M0,{GROUND + 8} Q200,{GROUND - 10} 420,{GROUND + 2} T{WIDE},{GROUND - 2} V{HIGH} H0Z', '#aed982', '#8bb971', 1.8))
    light = ''.join(oval(x, y, rx, ry, '#c5e89a', fill_opacity=.65) for x, y, rx, ry in ((120, 226, 120, 16), (400, 216, 90, 14)))
    clouds = ''.join(path('M-34,8 Q-42,-4 -26,-8 Q-20,-24 -2,-18 Q12,-28 22,-12 Q40,-12 36,8Z', '#ffffff', 'none', 0, fill_opacity=.9,
        transform=f'translate({x},{y}) scale({k})')
        for x, y, k in ((60, 40, .8), (330, 34, .9)))
    plants = ((20, 112, green.round_tree('#f2a6bd'), .7), (286, 102, green.fir('#66b37d'), .6), (310, 108, green.fir('#7cc08d'), .44),
        (790, 112, green.broad_tree('#7cc96a'), .8),
        (34, 240, green.bush('#86cc6c', RED), .8), (470, 244, green.flowers((RED, GOLD, '#ffffff')), .9))
    worker = group(shadow(13), finer(figure(BUILDER, Pose(mood='happy', hands=((10, 20), (0, 0)), tool=24, nod=-2)), 1.6),
        transform='translate(368,236) scale(1.62)')
    stars = ''.join(polygon(star_points(x, y, r, .36, 4), '#ffffff', shade(GOLD, .9), 1) for x, y,
        r in ((424, 74, 9), (782, 60, 10), (770, 158, 8), (436, 156, 7)))
    edge = tag('clipPath', plate(1, 1, WIDE - 2, HIGH - 2, 18, '#ffffff', 'none', 0), id='edge')
    inside = (sky + clouds + hills + light + ''.join(green.at(x, y, thing, k) for x, y, thing, k in plants) + tools(262, 236)
        + podium(608, 176, 196, 62) + bunting(424, 8, 380, 13)
        + arrow(352, 72) + worker + stars)
    return tag('defs', edge) + group(inside, clip_path='url(#edge)') + plate(1, 1, WIDE - 2, HIGH - 2, 18, 'none')


picture('rooms/upgrade', WIDE, HIGH, site)
