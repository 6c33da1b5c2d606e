"""What stands in one kind of room only, in a colour opposite to its walls. All of it is low, and most of it somebody's joke."""
from studio.furniture import plant, table
from studio.ink import CREAM, DARK, GOLD, METAL, ORANGE, RED, WOOD, disc, glyph, oval, path, plate, shade

NAVY, TURQUOISE, LEMON, ROSE = '#4f7fd0', '#3fc1b4', '#ffd23f', '#f0709c'


def stripes(s, x, y, w, h, one, other, wide=.4):
    """A mat that says where to stand."""
    bands = ''.join(s.ground(x + i * wide, y, min(wide, w - i * wide), h, other, stroke='none', width=0) for i in range(1, round(w / wide), 2))
    return s.ground(x, y, w, h, one, stroke='none', width=0) + bands + s.ground(x, y, w, h, 'none')


def slippers(s, x, y, colour):
    return ''.join(oval(*s.at(x, y + a, 1), 7, 4, shade(colour, .8), '#43405e', 1) + oval(*s.at(x + .16, y + a, 3), 4.4, 3, colour, '#43405e', .9)
        for a in (.5, 0))


def carpet(s, x, y, wide, colour, edge):
    px, py = s.at(x, y)
    return oval(px, py, wide, wide / 2, colour, shade(colour, .7), 1.2) + oval(px, py, wide * .84, wide * .42, 'none', edge, 1.8)


def suitcase(s, x, y, colour, sticker='⭐'):
    return (s.shadow(x, y, 1.5, .6) + s.box(x, y, 1.5, .6, 1, 19, colour)
        + s.on_right(x, y, 19, path('M4,0 V18 M20,0 V18', stroke=shade(colour, .62), width=2.4) + glyph(sticker, 12, 9, 9))
        + path('M%.1f,%.1f v-5 l8,-4 v5' % s.at(x + .5, y + .3, 19), width=2.4))


def ball(s, x, y, r, colour):
    px, py = s.at(x, y)
    return (s.spot(x, y, r) + disc(px, py - r, r, colour, width=1.5) + oval(px + r * .35, py - r * 1.5, r * .3, r * .2, '#ffffff', fill_opacity=.8)
        + path(f'M{px - r + 1},{py - r * .8:.1f} Q{px},{py - r * .1:.1f} {px + r - 1},{py - r * .8:.1f}', stroke=shade(colour, .7), width=1.6))


def duck(s, x, y, z=0, size=1.0):
    """For the bath, and always there."""
    px, py = s.at(x, y, z)
    return (f'<g transform="translate({px:.1f},{py:.1f}) scale({size})">' + path('M-10,-7 Q-10,0 0,0 Q9,0 9,-7 L4,-8 Q0,-6 -4,-8 Z', LEMON, width=1.5)
        + disc(-3, -12, 5.4, LEMON, width=1.5) + path('M-8,-12 L-13,-10.6 L-8,-9Z', ORANGE, width=1.1) + disc(-4.6, -13.2, 1, DARK, 'none', 0) + '</g>')


def wet_floor(s, x, y):
    px, py = s.at(x, y)
    return (oval(px + 14, py + 3, 17, 7, '#ffffff', fill_opacity=.55) + oval(px, py, 13, 5, DARK, fill_opacity=.16)
        + path(f'M{px - 3},{py - 27} L{px + 9},{py - 29} L{px + 15},{py - 5} L{px + 9},{py - 2}Z', shade(LEMON, .74), width=1.4)
        + path(f'M{px - 6},{py - 26} H{px + 5} L{px + 10},{py} H{px - 11}Z', LEMON, width=1.6)
        + path(f'M{px - 4},{py - 7} l4,-6 l-3,-4 M{px},{py - 13} l5,4 M{px - 5},{py - 13} l-2,-3', width=2) + disc(px - 2, py - 20, 2.4, DARK, 'none', 0))


def till(s, x, y, z):
    return (s.box(x, y, 1, .8, z, z + 6, RED) + s.wedge(x, y, 1, .8, z + 6, 6 + z, z + 12, RED)
        + s.on_right(x, y, z + 5, plate(3, 0, 10, 3, .6, GOLD, width=.8)) + s.box(x + .6, y + .5, .3, .3, z + 10, z + 16, DARK, shine=False))


def ladder(s, x, y, high, colour):
    """It leans on a shelf."""
    (ax, ay), (bx, by) = s.at(x, y - .6), s.at(x, y, high)
    (cx, cy), (dx, dy) = s.at(x + .9, y - .6), s.at(x + .9, y, high)
    rungs = ''.join(f'M{ax + (bx - ax) * t:.1f},{ay + (by - ay) * t:.1f} L{cx + (dx - cx) * t:.1f},{cy + (dy - cy) * t:.1f} ' for t in (.14, .3, .46, .62, .78, .93))
    rails = f'M{ax:.1f},{ay:.1f} L{bx:.1f},{by:.1f} M{cx:.1f},{cy:.1f} L{dx:.1f},{dy:.1f}'
    return ''.join(path(d, width=4.2) + path(d, stroke=colour, width=2.2) for d in (rungs, rails))


def lollipops(s, x, y):
    px, py = s.at(x, y)
    sweets = ''.join(path(f'M{px + a * .5:.1f},{py - 12} L{px + a},{py - b}', stroke='#ffffff', width=1.8) + disc(px + a, py - b, 5, c, width=1.3)
        + path(f'M{px + a - 2},{py - b} q2,-3 4,0', stroke='#ffffff', width=1.3) for a, b, c in ((-9, 27, RED), (9, 28, LEMON), (-4, 35, ROSE), (4, 24, TURQUOISE), (12, 21, RED)))
    return s.spot(x, y, 13) + sweets + path(f'M{px - 12},{py - 14} H{px + 12} L{px + 8},{py + 1} Q{px},{py + 4} {px - 8},{py + 1}Z', RED, width=1.5) + path(
        f'M{px - 11},{py - 9} H{px + 11} M{px - 10},{py - 4} H{px + 10}', stroke=shade(RED, .7), width=1.3)


def couch(s, x, y, colour):
    """To lie down on, with a roll of paper at its head."""
    feet = ''.join(s.box(x + a, y + b, .2, .2, 0, 7, METAL, shine=False) for a, b in ((3.3, 1.1), (.1, 1.1), (3.3, .1), (.1, .1)))
    (ax, ay), (bx, by) = s.at(x + 3.4, y + 1.3, 15), s.at(x + 3.4, y + .1, 15)
    roll = f'M{ax:.1f},{ay:.1f} L{bx:.1f},{by:.1f}'
    return (s.shadow(x, y, 3.6, 1.4) + feet + s.box(x, y, 3.6, 1.4, 7, 13, colour) + s.ground(x + .1, y + .3, 3.3, .8, '#ffffff', 13, width=1)
        + path(roll, width=8.4) + path(roll, stroke='#ffffff', width=6) + path(f'M{ax:.1f},{ay:.1f} h.1', stroke=WOOD, width=3))


def trays(s, x, y):
    """A steel trolley with a colour for each way to be pricked."""
    legs = ''.join(s.tube(x + a, y + b, 1.2, 0, 22, METAL) for a, b in ((1, 1.7), (.2, 1.7), (1, .2), (.2, .2)))
    return s.shadow(x, y, 1.2, 1.9) + legs + ''.join(s.box(x, y, 1.2, 1.9, z, z + 2, c) for z, c in ((2, LEMON), (11, TURQUOISE), (20, NAVY))) + s.thing('💉', x + .7, y + 1, 22, 15)


def patched_teddy(s, x, y, z, size=26):
    px, py = s.at(x, y, z)
    return s.thing('🧸', x, y, z, size) + glyph('🩹', px + size * .16, py - size * .74, size * .42)


def wigs(s, x, y, z, *colours):
    """Heads that have nothing but hair."""
    out = ''
    for i, colour in enumerate(colours):
        px, py = s.at(x - i * .75, y, z)
        out += (path(f'M{px - 2},{py} v-5 h4 v5Z', METAL, width=1.1) + oval(px, py - 10, 5, 6.4, CREAM, '#43405e', 1.3)
            + path(f'M{px - 8},{py - 2} Q{px - 10},{py - 20} {px},{py - 20} Q{px + 10},{py - 20} {px + 8},{py - 2} Q{px + 5},{py - 4} {px + 5},{py - 11} Q{px},{py - 15} {px - 5},{py - 11} Q{px - 5},{py - 4} {px - 8},{py - 2}Z', colour, width=1.4))
    return out


def toaster(s, x, y):
    """What is left of the current."""
    px, py = s.at(x + .8, y + .6, 25)
    bread = ''.join(path(f'M{px + a - 5},{py + b} v-8 q5,-4 10,0 v8Z', '#e8b26a', width=1.3) for a, b in ((5, -2), (-2, 1)))
    return table(s, x, y, 1.6, 1.2, WOOD, 13) + bread + s.box(x + .2, y + .25, 1.2, .7, 13, 24, NAVY) + s.on_right(x + .2, y + .25, 21, path('M4,2 v5', width=2.4) + disc(13, 5, 1.8, RED, width=.8))


def toolbox(s, x, y):
    """The surgeon says that he needs it."""
    return (s.shadow(x, y, 1.5, .9) + s.thing('🔧', x + 1, y + .5, 11, 18) + s.thing('🪛', x + .4, y + .5, 11, 15) + s.box(x, y, 1.5, .9, 0, 12, RED)
        + s.on_right(x, y, 9, plate(8, 1, 7, 4, .8, GOLD, width=.9)))


def pram(s, x, y):
    px, py = s.at(x, y)
    wheels = ''.join(disc(px + a, py - 3, 4.4, DARK, width=1.2) + disc(px + a, py - 3, 1.6, METAL, 'none', 0) for a in (-8, 9))
    return (s.spot(x, y, 16) + path(f'M{px + 13},{py - 18} L{px + 20},{py - 27}', width=3) + path(f'M{px - 14},{py - 18} H{px + 14} Q{px + 12},{py - 5} {px},{py - 5} Q{px - 12},{py - 5} {px - 14},{py - 18}Z', LEMON, width=1.6)
        + path(f'M{px - 14},{py - 18} Q{px - 15},{py - 33} {px},{py - 33} L{px},{py - 18}Z', shade(LEMON, .86), width=1.6) + path(f'M{px},{py - 18} L{px - 10},{py - 29}', width=1.2)
        + disc(px + 6, py - 20, 4, '#ffdcb8', width=1.2) + wheels)


def beanbag(s, x, y, colour):
    px, py = s.at(x, y)
    return (s.spot(x, y, 18) + path(f'M{px - 17},{py - 3} Q{px - 17},{py - 14} {px - 6},{py - 19} Q{px + 1},{py - 29} {px + 8},{py - 18} Q{px + 19},{py - 12} {px + 17},{py - 2} Q{px},{py + 7} {px - 17},{py - 3}Z', colour, width=1.6)
        + path(f'M{px - 8},{py - 9} Q{px},{py - 4} {px + 9},{py - 9}', stroke=shade(colour, .72), width=1.8))


def potted(s, x, y, growth, size, pot=ORANGE):
    px, py = s.at(x, y)
    return (s.spot(x, y, 10) + glyph(growth, px, round(py - 8 - size * .42, 1), size, edge=1.4)
        + path(f'M{px - 8},{py - 11} H{px + 8} L{px + 6},{py + 1} Q{px},{py + 4} {px - 6},{py + 1}Z', pot, width=1.4))


def vase(s, x, y, plant_in_it='🌵'):
    """White and blue, with what pricks by itself."""
    px, py = s.at(x, y)
    return (s.spot(x, y, 11) + glyph(plant_in_it, px, py - 28, 24, edge=1.4)
        + path(f'M{px - 8},{py - 18} H{px + 8} Q{px + 13},{py - 8} {px + 7},{py} H{px - 7} Q{px - 13},{py - 8} {px - 8},{py - 18}Z', '#ffffff', width=1.5)
        + path(f'M{px - 10},{py - 9} q2.5,-5 5,0 t5,0 t5,0 t5,0', stroke=NAVY, width=2.4) + path(f'M{px - 8},{py - 15} H{px + 8}', stroke=NAVY, width=2))


def giraffe(s, x, y):
    """Tells how tall one is."""
    ruler = ''.join(path(f'M2,{5 + i * 4} h{(6, 3)[i % 2]}', width=1.1) for i in range(8))
    spots = ''.join(disc(x, y, 1.6, '#b5652f', 'none', 0) for x, y in ((12, 22), (15, 27), (12, 32)))
    board = plate(1, 1, 18, 36, 2, '#fff3c4', width=1) + path('M13.4,15 V36', stroke=LEMON, width=8, stroke_linecap='butt') + spots + ruler + glyph('🦒', 12, 11, 15)
    return s.shadow(x, y, .4, 1.25) + s.box(x, y, .3, 1.25, 0, 39, ORANGE, shine=False) + s.on_left(x, y + 1.25, 39, board)


def apron(s):
    """Of lead, on its hook."""
    cloth = 'M4,4 Q9,9 14,4 L18,8 L16,14 L18,31 H0 L2,14 L0,8Z'
    return s.on_right(7.7, 10, 35, path('M9,0 V4', width=2) + path(cloth, '#b8cf3f', width=1.4) + path('M5,18 L13,24 M13,18 L5,24', stroke='#ffffff', width=2.4))


def washing(s, x, y):
    """Before the basins: a rail with towels."""
    towels = ''.join(plate(a, 3, 11, high, 1, c, width=1.2) + path(f'M{a + 1},{high - 1} h9', stroke='#ffffff', width=1.8) for a, high, c in ((6, 13, RED), (21, 11, LEMON), (36, 13, RED)))
    return s.on_left(x, y, 15, path('M2,3.4 H51', width=3.4) + path('M2,3.4 H51', stroke='#ffffff', width=1.6) + towels)


def mirrors(s, x, places):
    pane = plate(0, 0, 19, 20, 3, LEMON, width=1.4) + plate(3, 3, 13, 14, 1.6, '#d9f4ff', width=1) + path('M6,12 L12,6', stroke='#ffffff', width=2.2)
    return ''.join(s.on_left(x, y, 37, pane) for y in places)


def dryer(s, y):
    return s.on_left(10, y, 27, plate(0, 0, 13, 11, 3, ORANGE, width=1.3) + plate(3.6, 9, 6, 4, 1, METAL, width=1.1) + disc(9.6, 3.4, 1.3, '#ffffff', 'none', 0))


def twins(s, x, y):
    """Whoever watered the one has watered the other."""
    return ''.join(s.spot(a, b, 9) + plant(s, a - .5, b - .5, .72, NAVY) for a, b in ((x + 1, y), (x, y)))
