"""What stands in the rooms. Each function gives the SVG text of one piece on the tiles from (x, y) on, in a given Space."""
from math import cos, pi, sin

from studio.ink import (BLUE, CREAM, DARK, GEM, GOLD, GREEN, METAL, OUTLINE, RED, TEAL, VIOLET, WOOD, disc, oval, path, plate,
    polygon, shade, star_points)


def table(s, x, y, w, h, colour=WOOD, high=15):
    legs = ''.join(s.box(a, b, .22, .22, 0, high - 3, shade(colour, .8), shine=False)
        for a, b in ((x + w - .3, y + h - .3), (x + .08, y + h - .3), (x + w - .3, y + .08), (x + .08, y + .08)))
    return s.shadow(x, y, w, h) + legs + s.box(x, y, w, h, high - 3, high, colour)


def desk(s, x, y, w, h, colour=WOOD, high=15):
    """Closed to the front, with drawers."""
    drawers = ''.join(
        plate(3, 3.4 + i * 5, 11, 3.6, .8, shade(colour, 1.1), shade(colour, .6), .9)
        + path(f'M7,{5.2 + i * 5} h3', stroke=shade(colour, .5), width=1.1) for i in range(2))
    return s.shadow(x, y, w, h) + s.box(x, y, w, h, 0, high, colour) + s.on_right(x, y, high, drawers)


def screen(s, x, y, z, colour=BLUE, wide=14, high=11, face='right'):
    """A flat monitor on a foot; it looks to the lower right or the lower left."""
    lines = path(f'M3,{high * .62:.1f} l2.4,0 l1.4,-3.4 l2,5 l1.4,-3.4 h{wide - 11}', stroke='#ffffff', width=1.1)
    body = plate(0, 0, wide, high, 1.6, DARK, width=1.2) + plate(1.5, 1.5, wide - 3, high - 3, .8, colour, 'none', 0) + lines
    foot = s.box(x + .2, y + .05, .5, .3, z, z + 1.4, METAL, shine=False)
    px, py = s.at(x + .45, y + .2, z)
    stand = path(f'M{px:.1f},{py:.1f} v-4', width=3)
    return foot + stand + (s.on_right(x, y + .2, z + high + 3, body) if face == 'right' else s.on_left(x + .3, y + .8, z + high + 3, body))


def chair(s, x, y, colour=BLUE, back='x'):
    """An upholstered stool with a back; `back` is the side on which one leans: x, y, -x or -y."""
    legs = ''.join(s.box(x + a, y + b, .17, .17, 0, 8, shade(colour, .7), shine=False) for a, b in ((.93, .1), (.1, .93), (.1, .1)))
    seat = s.spot(x + .6, y + .6, 11) + legs + s.box(x + .05, y + .05, 1.1, 1.1, 8, 11.5, colour)
    rests = {'x': (x + 1, y + .05, .2, 1.1), 'y': (x + .05, y + 1, 1.1, .2), '-x': (x, y + .05, .2, 1.1), '-y': (x + .05, y, 1.1, .2)}
    rest = s.box(*rests[back], 10, 23, colour, shine=False)
    return rest + seat if back in 'xy' else seat + rest


def stool(s, x, y, colour=TEAL):
    return s.spot(x + .5, y + .5, 8) + s.tube(x + .5, y + .5, 2, 0, 7, METAL) + s.tube(x + .5, y + .5, 8, 7, 10, colour)


def bed(s, x, y, cover='#8fd3e8', patient='', wide=2):
    """A hospital bed, its pillow at the far x; `patient` is the head of whoever lies under the cover."""
    frame = (s.shadow(x, y, 4.4, wide) + ''.join(s.tube(x + a, y + b, 1.6, 0, 3, METAL) for a, b in ((4.1, .3), (.3, wide - .3), (.3, .3)))
        + s.box(x, y, 4.4, wide, 3, 8, '#f6f8fc'))
    head, foot = s.box(x + 4.28, y, .2, wide, 3, 21, '#cfd8ea', shine=False), s.box(x - .1, y, .16, wide, 3, 13, '#cfd8ea', shine=False)
    pillow = s.box(x + 3.3, y + .16 * wide, .86, .68 * wide, 8, 11.6, '#ffffff', shine=False)
    blanket, fold = s.box(x + .1, y + .08, 2.7, wide - .16, 8, 12.4, cover), s.box(x + 2.5, y + .06, .42, wide - .12, 8, 12.9, shade(cover, 1.55), shine=False)
    return head + frame + pillow + patient + blanket + (body_under(s, x, y + wide / 2, cover) if patient else '') + fold + foot


def body_under(s, x, y, cover):
    """The blanket rises over whoever lies there, most over the feet."""
    def along(z, **more):
        (ax, ay), (bx, by), (cx, cy) = s.at(x + 2.4, y, z), s.at(x + 1.4, y, z - .6), s.at(x + .8, y, z + 1)
        return path(f'M{ax:.1f},{ay:.1f} Q{bx:.1f},{by:.1f} {cx:.1f},{cy:.1f}', **more)
    return along(14, stroke=shade(cover, .74), width=15) + along(15.4, stroke=shade(cover, 1.16), width=12.6) + along(18.6, stroke='#ffffff', width=2.4, stroke_opacity=.5)


def sleeper(s, x, y, hair='#5a3f2e', skin='#ffdcb8', wide=2):
    """The head of somebody in bed(x, y). It is a little smaller than of those who stand."""
    px, py = s.at(x + 3.75, y + wide / 2, 17)
    return (f'<g transform="translate({px:.1f},{py:.1f}) scale(1.3)">' + oval(0, 0, 9.6, 8.6, skin, OUTLINE, 1.4)
        + path('M-8.6,-3.4 Q-5,-11 3,-10 Q11.6,-8 9.4,1.4 Q6,-4 0,-3.6 Q-5,-5 -8.6,-3.4Z', hair, width=1.3)
        + path('M-5.6,1.4 q1.6,1.6 3.2,0 M.8,2.6 q1.6,1.6 3.2,0', width=1.2) + path('M-3,5.4 q1.6,.8 3,.4', width=1.1) + '</g>')


def cabinet(s, x, y, w=2, h=1.2, high=42, colour=CREAM):
    """Shelves behind glass, seen from the lower right."""
    wide = w * 16 - 4
    shelves = plate(2, 3, wide, high - 8, 1.5, '#cfe9f5', shade(colour, .6), 1.1)
    for i in range(3):
        level = 3 + (high - 8) * (i + 1) / 3
        shelves += ''.join(
            plate(4.5 + k * 5.4, level - 7, 3.6, 6, 1, (RED, GREEN, BLUE, GOLD, VIOLET, TEAL)[(i * 2 + k) % 6], OUTLINE, .8)
            for k in range(int((wide - 3) / 5.4)))
        shelves += path(f'M2,{level:.1f} h{wide}', stroke=shade(colour, .66), width=1.4)
    return s.shadow(x, y, w, h) + s.box(x, y, w, h, 0, high, colour) + s.on_right(x, y, high, shelves)


def plant(s, x, y, size=1.0, pot='#e39a5f'):
    px, py = s.at(x + .5, y + .5)
    leaves = ''.join(path(f'M0,-11 Q{a * .5 - 5:.0f},{b * .6:.0f} {a},{b} Q{a * .5 + 6:.0f},{b * .55:.0f} 0,-11Z', c, width=1.3)
        for a, b, c in ((-15, -24, '#58a862'), (15, -22, '#58a862'), (-9, -36, '#6cc276'), (9, -35, '#6cc276'), (0, -42, '#83d38a')))
    return (s.spot(x + .5, y + .5, 10 * size)
        + (f'<g transform="translate({px:.1f},{py:.1f}) scale({size})">' + leaves
            + path('M-7.6,-12 H7.6 L5.8,1 Q0,4 -5.8,1Z', pot, width=1.4)
            + path('M-8.4,-13.6 H8.4 V-9.6 H-8.4Z', shade(pot, 1.2), width=1.3) + '</g>'))


def window(s, x, y, side, colour='#bfe6f5'):
    """On a back wall: side "l" runs along x at the far y, side "b" along y at the far x."""
    pane = (plate(0, 0, 26, 23, 2, '#ffffff', width=1.3) + plate(2.4, 2.4, 21.2, 18.2, 1, colour, shade(colour, .72), 1)
        + path('M13,2.4 V20.6 M2.4,11 H23.6', stroke='#ffffff', width=1.8) + path('M5.4,8 L9.4,4.4', stroke='#ffffff', width=1.6))
    return s.on_right(x, y, 53, pane) if side == 'l' else s.on_left(x, y, 53, pane)


def cushion_row(s, x, y, w, colour):
    """A sofa that looks to the lower right."""
    return (s.shadow(x, y, w, 1.8) + s.box(x, y + 1.4, w, .5, 0, 21, colour) + s.box(x, y, w, 1.5, 0, 9, colour)
            + ''.join(s.box(x + .25 + i * (w - .5) / 2, y + .05, (w - .5) / 2 - .08, 1.3, 9, 12, shade(colour, 1.2)) for i in range(2))
            + s.box(x - .25, y, .35, 1.9, 0, 14, colour) + s.box(x + w - .1, y, .35, 1.9, 0, 14, colour))


def tank(s, x, y, r=17, high=56, colour='#9be38a', inside='', base=METAL):
    """A glass cylinder on a base, filled."""
    px, py = s.at(x, y)
    glass = (
        path(f'M{px - r},{py - high} V{py - 10} A{r},{r / 2} 0 0,0 {px + r},{py - 10} V{py - high}Z', colour, width=1.5, fill_opacity=.45)
        + inside + path(f'M{px - r + 4},{py - high + 7} V{py - 18}', stroke='#ffffff', width=3, stroke_opacity=.7)
        + path(f'M{px + r - 4},{py - high + 10} V{py - 30}', stroke='#ffffff', width=1.6, stroke_opacity=.5))
    return s.spot(x, y, r + 6) + s.tube(x, y, r + 4, 0, 9, base) + glass + s.tube(x, y, r + 2, high, high + 7, base)


def lamp(s, x, y, high=58, colour='#ffffff'):
    """An operating lamp on a stand, its light towards the lower left."""
    px, py = s.at(x + .5, y + .5)
    return (s.spot(x + .5, y + .5, 9) + s.tube(x + .5, y + .5, 6, 0, 2.4, METAL)
        + path(f'M{px},{py - 2} V{py - high} Q{px - 10},{py - high - 8} {px - 18},{py - high + 2}', width=4.6)
        + path(f'M{px},{py - 2} V{py - high} Q{px - 10},{py - high - 8} {px - 18},{py - high + 2}', stroke=METAL, width=2.2)
        + f'<g transform="translate({px - 21:.1f},{py - high + 8:.1f}) rotate(-24)">'
        + path('M-14,2 Q-12,-9 0,-9 Q12,-9 14,2Z', colour, width=1.5) + oval(0, 2.4, 14, 4.6, '#fff3b8', OUTLINE, 1.3) + '</g>')


def drip(s, x, y, colour=GEM):
    px, py = s.at(x + .5, y + .5)
    return (s.spot(x + .5, y + .5, 6)
        + path(f'M{px},{py} V{py - 46} M{px - 5},{py + 1.5} L{px + 5},{py - 1.5} M{px - 6},{py - 46} H{px + 6}', width=2.2)
        + plate(px - 9, py - 45, 7.4, 12, 2.4, '#f2fbff', width=1.2) + plate(px - 8, py - 39, 5.4, 5.2, 1.2, colour, 'none', 0)
        + path(f'M{px - 5.4},{py - 33} Q{px - 6},{py - 22} {px - 12},{py - 18}', stroke=shade(colour, .8), width=1.2))


def sparkles(px, py, spread, count, turn, colour='#ffffff'):
    """Small stars around a point; `turn` from 0 to 1 moves them through one round."""
    out = ''
    for i in range(count):
        a, t = 2 * pi * (i / count + turn * .25), (turn + i / count) % 1
        x, y, r = px + spread * cos(a), py + spread * .6 * sin(a), 1.2 + 3.4 * sin(pi * t)
        out += polygon(star_points(x, y, r, .38, 4), colour, OUTLINE, .7)
    return out


def bubbles(px, py, wide, high, count, turn, colour='#ffffff'):
    out = ''
    for i in range(count):
        t = (turn + i / count) % 1
        out += disc(round(px + wide * sin(i * 2.4 + t * 3), 1), round(py - high * t, 1), round(1.4 + (i % 3) * .8, 1), colour,
            shade(colour, .7) if colour != '#ffffff' else '#8fc6d8', .9, fill_opacity=.8)
    return out
