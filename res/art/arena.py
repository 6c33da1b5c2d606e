"""The tournament: its tiers, its doors, its boxes, the break between two matches, and the pages that explain it."""
import re
from dataclasses import replace
from math import sin

from people import look_of
from morning import cloud
from scenery import day
from series import shield
from staff_room import bunting
from studio import green, moves
from studio.easel import picture, sheet
from studio.figure import Pose, figure, shadow
from studio.ink import (BLUE, DARK, GEM, GOLD, GREEN, ORANGE, OUTLINE, PINK, RED, VIOLET, WOOD, disc, glyph, mix, oval, path, plate, polygon,
    shade, star_points, words)
from union_help import HIGH, WIDE, person, scene
from village import framed

# --- Tiers: a shield with a star more for each
TIERS = (('qingtong', '#dd9a62'), ('silvericon', '#c3cde0'), ('gold', GOLD), ('platinum', '#8fdcd0'), ('diamond', '#8ec8ff'))


def medal(tier, colour):
    stars = ''.join(polygon(star_points(x, y, 11 if tier < 3 else 9, .5), '#ffffff', shade(colour, .6), 2)
        for x, y in (((0, 2),), ((-12, 2), (12, 2)), ((0, -13), (-13, 8), (13, 8)), ((-12, -13), (12, -13), (-12, 11), (12, 11)),
            ((0, -20), (-18, -4), (18, -4), (-11, 17), (11, 17)))[tier])
    ribbon = ''.join(path(f'M{side * 8},28 L{side * 34},62 L{side * 20},60 L{side * 14},72 L{side * -4},40Z', RED, width=2.6) for side in (-1, 1))
    return (ribbon + f'<g transform="translate(0,4)">{shield(9, shade(colour, .68))}</g>' + shield(9, colour)
        + f'<g transform="translate(0,-1) scale(.8)">{shield(9, shade(colour, 1.35)).replace(OUTLINE, shade(colour, .75))}</g>' + stars)


for tier, (name, colour) in enumerate(TIERS):
    for size, wide, high in (('small', 48, 56), ('big', 120, 140)):
        picture(f'jjc/jjc_2_{name}_{size}', wide, high, lambda tier=tier, colour=colour, wide=wide, high=high:
            f'<g transform="translate({wide / 2},{high * .4}) scale({wide / 102:.3f})">{medal(tier, colour)}</g>')


# --- Boxes: closed, or with light that comes out
def chest(colour, sign, open_=False):
    """Around (0, 0), some 96 wide."""
    dark = shade(colour, .72)
    rays = ''.join(polygon([(0, -8), (x - 9, -50), (x + 9, -50)], '#fff3b0', 'none', 0, fill_opacity=.8) for x in (-42, -14, 14, 42)) if open_ else ''
    lid = f'<g transform="translate(0,{-12 if open_ else 0})">' + path('M-44,-6 V-16 Q-44,-36 -24,-36 H24 Q44,-36 44,-16 V-6Z', colour, width=2.8) + path(
        'M-34,-18 Q-33,-28 -22,-28 H4', stroke='#ffffff', width=3.4, stroke_opacity=.7) + '</g>'
    body = (plate(-44, -8, 88, 42, 7, colour, width=2.8) + plate(-44, 18, 88, 16, 7, dark, 'none', 0, fill_opacity=.45)
        + ''.join(plate(x, -8, 10, 42, 0, dark, width=2) for x in (-32, 22)) + disc(0, 8, 14, '#fffdf8', width=2.4) + glyph(sign, 0, 8, 17))
    return oval(0, 35, 50, 7, '#2b2b4a', fill_opacity=.2) + rays + lid + body


for k, (colour, sign) in enumerate((('#dd9a62', '⭐'), ('#c3cde0', '💎'), (GOLD, '🏆')), 1):
    picture(f'jjc/jjc_point_reward_{k}', 104, 92, lambda colour=colour, sign=sign: f'<g transform="translate(52,48)">{chest(colour, sign)}</g>')

for name, colour in (('silver', TIERS[1][1]), *TIERS[2:]):
    for state in 'nc':
        picture(f'jjc/jjc_1_{name}_{state}', 104, 110, lambda colour=colour, state=state:
            f'<g transform="translate(52,66)">{chest(colour, "🎁", state == "c")}</g>')

# --- The doors of the hub, each grander than the one before
DOORS = (GREEN, BLUE, VIOLET)


def gate(number, colour):
    """Around the middle of its foot."""
    dark = shade(colour, .7)
    spikes = ''.join(polygon(star_points(x, -134 + abs(x) * .32, 9, .5), GOLD, width=2) for x in ((0,), (-26, 26), (-38, 0, 38))[number - 1])
    leaf = ''.join(path(f'M{side * 2},-6 V-104 Q{side * 30},-102 {side * 36},-74 V-6Z', shade(colour, 1.25 if side > 0 else 1.1), width=2.4)
        + path(f'M{side * 10},-18 V-58 H{side * 28} V-18Z', 'none', dark, 2.4) + disc(side * 8, -44, 3.4, GOLD, width=1.6) for side in (-1, 1))
    return (oval(0, 0, 66, 10, '#2b2b4a', fill_opacity=.2) + path('M-58,0 V-78 Q-56,-126 0,-128 Q56,-126 58,-78 V0Z', dark, width=3)
        + path('M-50,0 V-76 Q-48,-118 0,-120 Q48,-118 50,-76 V0Z', colour, width=2) + path('M-40,0 V-74 Q-38,-108 0,-110 Q38,-108 40,-74 V0Z', DARK, width=2)
        + leaf + plate(-64, -8, 128, 12, 5, '#e6dcc8', width=2.6) + disc(0, -92, 21, '#fffdf8', width=3) + words(0, -82, str(number), 28, dark) + spikes)


for number, colour in enumerate(DOORS, 1):
    picture(f'jjc/door_{number}', 140, 152, lambda number=number, colour=colour: f'<g transform="translate(70,144)">{gate(number, colour)}</g>')


# --- Where they stand: before the arena's wall, under its pennants
WALL = '#ffeed6'


def forecourt():
    wide, high = 256, 196
    arch = lambda x: path(f'M{x - 17},164 V104 Q{x - 17},78 {x},78 Q{x + 17},78 {x + 17},104 V164Z', '#f8dcbb', '#e9c39c', 1.6)
    pennants = ''.join(polygon([(x, 10), (x + 12, 10), (x + 6, 20)], (RED, GOLD, BLUE, GREEN, PINK)[i % 5], width=1.2) for i, x in enumerate(range(2, wide, 15)))
    return framed(wide, high, 12, plate(0, 0, wide, high, 0, WALL, 'none', 0) + plate(-4, -4, wide + 8, 14, 0, ORANGE, width=1.6) + arch(206) + arch(250)
        + plate(-4, 160, wide + 8, 50, 0, '#f2d79b', '#c9a56b', 1.6) + path(f'M0,180 H{wide}', stroke='#e6c684', width=1.8) + pennants)


picture('jjc/forecourt', 256, 196, forecourt)


# --- The seats behind the field; they fill up when a match begins
def stands(wide, top, rows, guests):
    coats, hair, skins = (RED, BLUE, GOLD, GREEN, PINK, VIOLET), ('#5b4636', '#e2a24a', '#3d3a4f', '#b9653f', '#cfd0da'), ('#ffdcc0', '#c98f66', '#f2c29a', '#8d5a3c')
    out = ''
    for row in range(rows):
        y = top + row * 34
        out += plate(-4, y, wide + 8, 40, 0, ('#fff3da', '#ffd9b0')[row % 2], '#dcb08a', 1.5)
        for i in range(wide // 30 if guests else 0):
            x, k = 18 + i * 30 + 12 * (row % 2), i * 5 + row * 3
            out += (path(f'M{x - 10},{y + 1} Q{x - 9},{y - 12} {x},{y - 12} Q{x + 9},{y - 12} {x + 10},{y + 1}Z', coats[k % 6], width=1.3) + disc(x, y - 18, 9, hair[k % 5], width=1.3)
                + disc(x, y - 15.6, 6.6, skins[k % 4], 'none', 0))
    return out


def rivals():
    """The group before the match: nobody knows yet who will stand where."""
    wide, high = 564, 466
    field = plate(-4, 184, wide + 8, high, 0, '#f2d79b', '#c9a56b', 1.8) + oval(wide / 2, 330, 330, 92, 'none', '#ffffff', 4)
    steps = ''
    for x, up, place, colour, model in ((162, 66, 2, '#cfd6e4', 300300), (402, 52, 3, '#dd9a62', 302400), (282, 92, 1, GOLD, 3001)):
        veiled = re.sub('"#[0-9a-f]{6}"', lambda found: '"' + mix(found[0][1:-1], '#cfc8ea', .86) + '"', figure(look_of(model), Pose(mood='happy')))
        steps += (plate(x - 62, 296 - up, 124, up, 5, colour, width=2) + plate(x - 67, 290 - up, 134, 13, 5, shade(colour, 1.4), width=2)
            + words(x, 296 - up / 2 + 20, str(place), 34, '#ffffff', shade(colour, .62))
            + f'<g transform="translate({x},{295 - up}) scale(1.5)">{shadow(12)}{veiled}</g>' + words(x, 256 - up, '?', 34, '#ffffff', '#7d6fb4'))
    return framed(wide, high, 14, plate(0, 0, wide, high, 0, '#bfe6f8', 'none', 0) + stands(wide, 50, 4, True) + field + oval(282, 298, 220, 12, '#2b2b4a', fill_opacity=.16) + steps + bunting(-6, 2, wide + 12, 18))


def resting():
    """The arena alone in the country, between two matches."""
    wide, high = 840, 466
    plants = ((64, 246, green.broad_tree('#7cc96a'), 1.3), (138, 226, green.round_tree('#f2a6bd'), 1.1), (700, 228, green.fir('#66b37d'), 1.2), (748, 236, green.fir('#7cc08d'), 1.4), (804, 250, green.broad_tree('#86cc6c'), 1.3),
        (70, 404, green.flowers((RED, GOLD, '#ffffff')), 1.3), (772, 410, green.flowers((PINK, '#ffffff', GOLD)), 1.3), (130, 336, green.bush('#86cc6c', RED), 1.1))
    hills = path(f'M0,196 Q170,120 340,180 T640,160 T{wide},176 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,236 Q420,196 {wide},236 V{high} H0Z', '#aed982', '#8bb971', 1.8)
    way = path('M300,330 Q290,400 190,470 H500 Q440,400 404,330Z', '#f6e8c9', '#d9c498', 1.8)
    return framed(wide, high, 14, day(wide, high) + cloud(120, 66, 1, '#ffffff') + cloud(640, 50, 1.1, '#ffffff') + cloud(420, 30, .7, '#ffffff') + hills + way + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants))


picture('jjc/rivals', 564, 466, rivals)
picture('jjc/resting', 840, 466, resting)


# --- Between two matches somebody sweeps the arena
def sweeper(i, n=10):
    body = figure(look_of(5001), replace(moves.sweep(i, n), holds='broom'))
    dust = ''.join(disc(126 + 7 * k + 6 * sin(i / n * 6.28 + k), 132 - 3 * k, 3 + k, '#ffffff', shade(WOOD, 1.3), 1.4, fill_opacity=.8) for k in range(3))
    return f'<g transform="translate(70,136) scale(2)">{shadow(12)}{body}</g>' + dust


sheet('jjc/maintain', lambda: [(f'maintain_{i + 1:02}', 160, 160, sweeper(i)) for i in range(10)])


# --- The help pages
def small(drawing, x, y, size):
    return f'<g transform="translate({x},{y}) scale({size})">{drawing}</g>'


def contest():
    return (small(gate(3, VIOLET), 240, 168, 1.05) + person(3001, 110, Pose(hands=((10, 26), (0, 0)), mood='happy'))
        + person(4001, 370, Pose(hands=((10, 26), (0, 0)), mood='happy')) + glyph('🏆', 50, 56, 44) + glyph('🏆', 430, 56, 44))


def doors():
    return ''.join(small(gate(i + 1, colour), 92 + i * 148, 168, .94) for i, colour in enumerate(DOORS))


def rest():
    return (person(3001, 100, Pose(holds='cup', hands=((6, 14), (0, 0)), mood='happy')) + person(4001, 220, Pose(hands=((8, 22), (8, 22)), mood='happy'))
        + glyph('☕', 308, 112, 46) + glyph('💤', 282, 48, 34) + small(gate(1, GREEN), 404, 168, .9))


def boxes():
    return ''.join(small(chest(colour, sign, i == 2), 90 + i * 150, 126 - i * 6, .9 + i * .16) for i, (colour, sign) in enumerate(
        (('#dd9a62', '⭐'), ('#c3cde0', '💎'), (GOLD, '🏆'))))


def climb():
    return ''.join(small(medal(i, TIERS[i][1]), 110 + i * 130, 118 - i * 20, .8) for i in range(3)) + ''.join(
        path(f'M{x},{y} q22,-22 48,-16 M{x + 36},{y - 27} l13,11 l-13,11', stroke=GREEN, width=7) for x, y in ((150, 72), (280, 52))) + glyph('🎉', 440, 128, 40)


def top():
    return (''.join(small(medal(i, TIERS[i][1]), 150 + (i - 3) * 180, 96, 1.05) for i in (3, 4)) + glyph('💎', 240, 60, 44) + glyph('🎁', 240, 128, 48)
        + glyph('✨', 60, 60, 36) + glyph('✨', 424, 60, 36))


for page, (colour, draw) in enumerate(((ORANGE, contest), (BLUE, doors), (GREEN, rest), (PINK, boxes), (GOLD, climb), (GEM, top)), 1):
    picture(f'jjc/jjc_help_{page:02}', WIDE, HIGH, lambda colour=colour, draw=draw: scene(colour, draw()))
