"""The laboratory: each line of research is a glass on its shelves, and somebody is always at work."""
from math import cos, radians, sin

from people import finer, look_of
from studio.easel import picture
from studio.figure import Pose, figure
from studio.ink import (AMBER, BLUE, GOLD, GREEN, LEAF, METAL, OUTLINE, PINK, RED, SHADOW, VIOLET, WOOD, disc, fall, glyph, group, oval, path, plate,
    polygon, shade, star_points, tag)

WIDE, HIGH = 860, 514
SHELVES, LEFT, BOARD = (158, 386), 178, 28      # their upper edges, where they begin, and how thick they are


# --- the glasses, 116 by 130; the sign of the line is their label, its middle at (58, 80) ---

ROUND = 'M44,10 V30 A50,50 0 1,0 72,30 V10Z'
BELL = 'M44,10 V27 Q18,40 11,98 Q6,128 28,128 H88 Q110,128 105,98 Q98,40 72,27 V10Z'
JAR = 'M22,26 Q9,30 9,46 V112 Q9,128 25,128 H91 Q107,128 107,112 V46 Q107,30 94,26Z'


def glass(shape, colour):
    """What has been found out fills it; an empty one waits under its cobweb."""
    inside = tag('clipPath', path(shape, '#ffffff', 'none', 0), id='inside')
    if colour:
        filled = (path('M0,50 Q29,42 58,50 T116,50 V130 H0Z', 'url(#liquid)', 'none', 0)
            + path('M0,50 Q29,42 58,50 T116,50', stroke='#ffffff', width=3, stroke_opacity=.7)
            + ''.join(disc(x, y, r, '#ffffff', 'none', 0, fill_opacity=.55) for x, y, r in (
                (20, 96, 4), (28, 112, 2.6), (97, 88, 3.4), (92, 108, 4.4), (40, 58, 2.6), (80, 60, 3.4), (58, 123, 2.6))))
        liquid = fall('liquid', shade(colour, 1.35), colour, shade(colour, .86))
    else:
        web = ''.join(path(d, stroke='#b4bace', width=1.2) for d in ('M12,60 Q30,56 44,30', 'M16,74 Q40,66 58,34', 'M8,52 L62,40',
            'M20,92 Q34,70 50,28'))
        filled, liquid = path('M0,112 Q58,104 116,112 V130 H0Z', '#cfd4e2', 'none', 0) + web, ''
    lid = (plate(20, 16, 76, 13, 5, WOOD if colour else '#c2c6d6', width=2) + disc(58, 11, 7, WOOD if colour else '#c2c6d6', width=2) if shape == JAR
        else plate(39, 5, 38, 9, 4.5, '#ffffff' if colour else '#e2e5ee', width=2))
    return (tag('defs', inside + liquid) + oval(58, 127, 50, 3, SHADOW, fill_opacity=.25)
        + path(shape, '#f3f9ff' if colour else '#e6e9f1', 'none', 0, fill_opacity=.92)
        + group(filled, clip_path='url(#inside)') + path(shape, width=2.2)
        + path('M19,62 Q23,50 33,43', stroke='#ffffff', width=5, stroke_opacity=.9) + lid)


for name, shape, colour in (('green', ROUND, GREEN), ('pink', BELL, PINK), ('violet', JAR, VIOLET), ('amber', ROUND, AMBER), ('blue', BELL, BLUE),
('grey', ROUND, '')):
    picture(f'research/glass_{name}', 116, 130, lambda shape=shape, colour=colour: glass(shape, colour))


def glow():
    """Behind a glass in which something happens."""
    light = ('<radialGradient id="light"><stop offset=".3" stop-color="#ffe38a" stop-opacity=".95"/><stop offset="1" stop-color="#ffe38a" stop-opacity="0"/></radialGradient>')
    return tag('defs', light) + disc(90, 90, 78, 'url(#light)', 'none', 0) + ''.join(
        polygon(star_points(x, y, r, .34, 4), '#ffffff', 'none', 0) for x, y, r in ((14, 62, 8), (166, 70, 9), (20, 118, 6), (162, 124, 6)))


picture('research/glow', 180, 180, glow)


def things():
    """What stands where no line does: on the last page, the fourth place above and all of the shelf below."""
    upper = glyph('🪴', 590, 95, 74) + glyph('📗', 640, 111, 44)
    lower = (glyph('📚', 70, 324, 74) + glyph('🔭', 176, 319, 86) + glyph('🐈', 300, 324, 78) + glyph('🌍', 416, 321, 82) + glyph('🧲', 510, 334, 52)
        + glyph('💀', 596, 324, 74))
    return upper + lower


picture('research/things', 680, 454, things)


# --- the room ---

def wall():
    tiles = ''.join(path(f'M{x},0 V{HIGH}', stroke='#cfe0ea', width=1.6) for x in range(43, WIDE, 43)) + ''.join(
        path(f'M0,{y} H{WIDE}', stroke='#cfe0ea', width=1.6) for y in range(33, HIGH, 43))
    light = ''.join(path(f'M{x},0 h{w} l-190,{HIGH} h-{w}Z', '#ffffff', 'none', 0, fill_opacity=.28) for x, w in ((330, 90), (460, 26), (790, 70)))
    return plate(0, 0, WIDE, HIGH, 0, '#dfedf3', 'none', 0) + tiles + light


def shelf(y):
    x, wide = LEFT, WIDE - LEFT + 8
    grain = ''.join(path(f'M{x + a},{y + b} h{c}', stroke=shade(WOOD, .86), width=1.4) for a, b, c in (
        (6, 9, 12), (164, 10, 20), (170, 19, 12), (332, 18, 22), (340, 9, 10), (504, 10, 20), (512, 19, 10)))
    return (plate(x + 4, y + BOARD - 2, wide, 13, 4, SHADOW, 'none', 0, fill_opacity=.16) + plate(x, y, wide, BOARD, 6, shade(WOOD, 1.35))
        + plate(x + 3, y + BOARD - 7, wide, 6, 3, WOOD, 'none', 0) + grain + plate(x + 4, y + 2.6, wide, 3.4, 1.7, '#ffffff', 'none', 0,
        fill_opacity=.55) + plate(x, y, wide, BOARD, 6, 'none'))


def blackboard():
    """How it works: a pill and a heart make a smile."""
    chalk = '#f4f7ee'
    pill = group(plate(-15, -7, 30, 14, 7, 'none', chalk, 2.6), path('M0,-7 V7', stroke=chalk, width=2.6), transform='translate(44,92) rotate(-32)')
    heart = path('M90,101 Q75,90 81,83 Q87,79 90,86 Q93,79 99,83 Q105,90 90,101Z', stroke=chalk, width=2.6)
    smile = disc(130, 92, 13, 'none', chalk, 2.6) + path('M123,95 q7,8 14,0 M126,87 v2 M134,87 v2', stroke=chalk, width=2.6)
    signs = path('M63,92 h10 M68,87 v10 M106,89 h8 M106,95 h8', stroke=chalk, width=2.4)
    curve = path('M30,140 V118 M30,140 H86 M34,136 Q48,134 54,126 T80,116', stroke=chalk, width=2.2) + path('M98,122 h40 M98,130 h28 M98,138 h34',
        stroke='#a9d3bd', width=2.2)
    return (plate(14, 62, 146, 96, 8, WOOD, width=2.2) + plate(21, 69, 132, 82, 4, '#4f8a78', width=1.8) + pill + heart + smile + signs + curve
        + plate(52, 155, 60, 7, 3, shade(WOOD, .85), width=1.6) + plate(60, 151, 14, 4.6, 2, '#ffffff', width=1.2))


def microscope(x, y):
    return group(plate(-22, -8, 44, 8, 4, '#5f6f9f', width=2), path('M10,-8 Q30,-30 8,-52', stroke=OUTLINE, width=12)
        + path('M10,-8 Q30,-30 8,-52', stroke='#8fa2d6', width=7.6),
        plate(-18, -24, 30, 6, 2, METAL, width=1.8), group(plate(-7, -40, 14, 44, 4, '#ffffff', width=2), plate(-5, -52, 10, 14, 3, '#5f6f9f',
        width=1.8),
            plate(-4, 3, 8, 9, 2, GOLD, width=1.6), transform='translate(2,-40) rotate(-22)'), transform=f'translate({x},{y})')


def tubes(x, y):
    out = ''.join(plate(x + i * 13, y - 34, 9, 32, 4.5, '#ffffff', width=1.7) + plate(x + i * 13 + 1.6, y - 34 + f, 5.8, 30.4 - f, 2.9, c, 'none', 0)
        for i, (c, f) in enumerate(((RED, 16), (GOLD, 8), (GREEN, 20), (BLUE, 12))))
    return out + plate(x - 5, y - 20, 58, 6, 2, WOOD, width=1.7) + plate(x - 5, y - 6, 58, 6, 2, WOOD, width=1.7)


def bench():
    y = 412
    doors = ''.join(plate(x, y + 30, 72, 60, 6, '#f7fafd', width=1.8) + plate(x + 30, y + 38, 12, 5, 2.5, GOLD, width=1.4) for x in (10, 90))
    return (plate(-10, y, 184, 110, 0, '#dbe6ef') + doors + plate(-10, y - 2, 190, 20, 6, '#7fc7bf')
        + plate(-4, y + 1, 176, 4, 2, '#ffffff', 'none', 0, fill_opacity=.5))


def scientist():
    look = look_of(3005)
    pose = Pose(mood='happy', holds='', hands=((11, 19), (-1, 6)), nod=-3)
    return group(finer(figure(look, pose), 2.2), transform='translate(80,444) scale(2.75)')


def idea(x, y):
    rays = ''.join(path('M%.1f,%.1f L%.1f,%.1f' % tuple(p + r * f(radians(a)) for r in (25, 34) for p, f in ((x, cos), (y, sin))), stroke='#ffc94d',
        width=4)
        for a in range(-180, 1, 36))
    return disc(x, y, 40, '#fff0b0', 'none', 0, fill_opacity=.7) + rays + glyph('💡', x, y + 2, 38)


def laboratory():
    hand = group(plate(-6, -26, 12, 36, 6, '#ffffff', width=2), plate(-3.8, -8, 7.6, 15.6, 3.8, LEAF, 'none', 0), path('M-8,-26 H8', width=4),
        transform='translate(147,351) rotate(12)')
    inside = wall() + blackboard() + ''.join(shelf(y) for y in SHELVES) + hand + scientist() + idea(82, 226) + bench() + microscope(32,
        411) + tubes(76, 411)
    edge = tag('clipPath', plate(1, 1, WIDE - 2, HIGH - 2, 18, '#ffffff', 'none', 0), id='edge')
    return tag('defs', edge) + group(inside, clip_path='url(#edge)') + plate(1, 1, WIDE - 2, HIGH - 2, 18, 'none')


picture('research/laboratory', WIDE, HIGH, laboratory)


def shelf_alone(high):
    """What one research brings stands on a shelf of its own."""
    wide = 694
    edge = tag('clipPath', plate(1, 1, wide - 2, high - 2, 16, '#ffffff', 'none', 0), id='edge')
    board = plate(-6, high - 32, wide + 12, 40, 0, shade(WOOD, 1.35), width=1.8) + plate(-6, high - 29, wide + 12, 3.4, 1.7, '#ffffff', 'none', 0, fill_opacity=.55)
    return tag('defs', edge) + group(wall(), board, clip_path='url(#edge)') + plate(1, 1, wide - 2, high - 2, 16, 'none', width=1.8)


for name, high in (('shelf', 246), ('shelf_low', 164)):
    picture(f'research/{name}', 694, high, lambda high=high: shelf_alone(high))
