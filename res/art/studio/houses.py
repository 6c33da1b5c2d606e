"""Walls, roofs and what makes a building out of them, in a Space whose tiles are those of the map."""
from studio.ink import CREAM, disc, glyph, path, plate, polygon, shade, words

GLASS = '#bfe6f5'


def foundation(s, rect, colour='#e6dcc8'):
    x, y, w, h = rect
    return s.shadow(x - .3, y - .3, w + .4, h + .4, .22) + s.box(x, y, w, h, 0, 4, colour, shine=False)


def walls(s, rect, high, colour, low=4, windows=True, door=None, door_colour='#7fc7d9'):
    """Cream walls with windows on both seen sides; `door`: how far along the right side it stands, in tiles."""
    x, y, w, h = rect
    out = s.box(x, y, w, h, low, high, colour, shine=False)
    tall = high - low
    if windows:
        n = max(1, int(w * 16 // 26))
        for i in range(n):
            u = (w * 16 / n) * (i + .5) - 7
            if door is None or abs(u + 7 - door * 16) > 17:
                out += s.on_right(x, y, high, window(u, tall * .24, min(18, tall * .42)))
        n = max(1, int(h * 16 // 26))
        for i in range(n):
            out += s.on_left(x, y + h, high, window((h * 16 / n) * (i + .5) - 7, tall * .24, min(18, tall * .42)))
    if door is not None:
        d = min(32, tall - 6)
        out += s.on_right(x, y, low + d,
            plate(door * 16 - 10, 0, 20, d, 3, '#ffffff', width=1.4) + plate(door * 16 - 7.5, 2.6, 15, d - 2.6, 2, door_colour, width=1.2)
            + path(f'M{door * 16},3 V{d}', width=1.2) + path(f'M{door * 16 - 5},{d * .5:.0f} l4,-5', stroke='#fff', width=1.8))
    return out


def window(u, v, high, wide=14):
    return (plate(u, v, wide, high, 2, '#ffffff', width=1.3) + plate(u + 2, v + 2, wide - 4, high - 4, 1, GLASS, shade(GLASS, .75), .9)
        + path(f'M{u + wide / 2},{v + 2} v{high - 4}', stroke='#ffffff', width=1.4)
        + path(f'M{u + 3.6},{v + 6.4} l2.6,-2.6', stroke='#ffffff', width=1.3))


def flat_roof(s, rect, high, colour, edge=.3):
    x, y, w, h = rect
    return (s.box(x - edge, y - edge, w + 2 * edge, h + 2 * edge, high, high + 9, colour)
        + s.ground(x + .3, y + .3, w - .6, h - .6, shade(colour, 1.05), high + 9, shade(colour, .8), 1.2))


def tent_roof(s, rect, low, high, colour, edge=.4):
    """Four slopes that meet in a point."""
    x, y, w, h = rect
    x, y, w, h = x - edge, y - edge, w + 2 * edge, h + 2 * edge
    top = s.at(x + w / 2, y + h / 2, high)
    a, b, c, d = s.at(x, y, low), s.at(x + w, y, low), s.at(x + w, y + h, low), s.at(x, y + h, low)
    lines = ''.join(
        path('M%.1f,%.1f L%.1f,%.1f' % (*(p[k] + (q[k] - p[k]) * t for k in (0, 1)), *(p[k] + (r[k] - p[k]) * t for k in (0, 1))),
            stroke=shade(colour, .8), width=1.1) for p, q, r in ((top, a, b), (top, a, d)) for t in (.35, .6, .82))
    return (polygon([d, top, c], shade(colour, 1.1)) + polygon([b, top, c], shade(colour, 1.15)) + polygon([a, b, top], colour)
        + polygon([a, d, top], shade(colour, .82)) + lines
        + path('M%.1f,%.1f L%.1f,%.1f' % (*a, *top), stroke='#ffffff', width=1.6, stroke_opacity=.5))


def gable_roof(s, rect, low, high, colour, edge=.4):
    """Two slopes; the ridge runs along x."""
    x, y, w, h = rect
    x, y, w, h = x - edge, y - edge, w + 2 * edge, h + 2 * edge
    a, b, d = s.at(x, y, low), s.at(x + w, y, low), s.at(x, y + h, low)
    near, far = s.at(x, y + h / 2, high), s.at(x + w, y + h / 2, high)
    back = s.at(x + w, y + h, low)
    rows = ''.join(
        path('M%.1f,%.1f L%.1f,%.1f'
            % (a[0] + (near[0] - a[0]) * t, a[1] + (near[1] - a[1]) * t, b[0] + (far[0] - b[0]) * t, b[1] + (far[1] - b[1]) * t),
            stroke=shade(colour, .82), width=1.2) for t in (.2, .4, .6, .8))
    return (polygon([near, far, back, d], shade(colour, 1.2)) + polygon([a, d, near], CREAM, width=1.4)
        + polygon([a, b, far, near], colour) + rows
        + path('M%.1f,%.1f L%.1f,%.1f' % (*near, *far), stroke='#ffffff', width=2, stroke_opacity=.6))


def awning(s, x, y, along, z, colour, deep=.9, drop=7):
    """Stripes over a shop window on the lower right side."""
    out = ''
    n = int(along * 2)
    for i in range(n):
        a, b = x + along * i / n, x + along * (i + 1) / n
        out += polygon([s.at(a, y, z), s.at(b, y, z), s.at(b, y - deep, z - drop), s.at(a, y - deep, z - drop)],
            colour if i % 2 == 0 else '#ffffff', width=1.2)
        (px, py), (qx, qy) = s.at(a, y - deep, z - drop), s.at(b, y - deep, z - drop)
        out += path(f'M{px:.1f},{py:.1f} Q{(px + qx) / 2:.1f},{(py + qy) / 2 + 8:.1f} {qx:.1f},{qy:.1f}Z',
            colour if i % 2 == 0 else '#ffffff', width=1.1)
    return out


def medallion(s, x, y, z, character, colour, r=17):
    """A round sign that shows what the house is for."""
    px, py = s.at(x, y, z)
    return (disc(round(px, 1), round(py + 1.6, 1), r, shade(colour, .7), width=1.8)
        + disc(round(px, 1), round(py, 1), r, colour, width=1.8)
        + disc(round(px, 1), round(py, 1), r * .77, '#fffdf8', shade(colour, .8), 1.2)
        + glyph(character, round(px, 1), round(py, 1), r * 1.08))


def flag(s, x, y, z, colour, high=26):
    px, py = s.at(x, y, z)
    return (path(f'M{px},{py} V{py - high}', width=3.6) + path(f'M{px},{py} V{py - high}', stroke='#ffffff', width=1.4)
        + path(f'M{px},{py - high} q8,-4 14,0 t9,-1 v11 q-5,3 -10,0 t-13,1Z', colour, width=1.4))


def board(s, x, y, long, low, high, colour, drawing, posts='#a9744f', deep=.25):
    """A notice board along y on two posts; the drawing starts at its upper left corner."""
    out = s.spot(x, y + .3, 10) + s.spot(x, y + long - .3, 10)
    for j in (y + long - .45, y + .15):
        out += s.box(x, j, .3, .3, 0, high + 5, posts, shine=False)
    wide = long * 16
    face = (plate(0, 0, wide, high - low, 3, colour, width=1.8)
        + plate(3, 3, wide - 6, high - low - 6, 2, '#fffaf0', shade(colour, .75), 1.1) + drawing)
    return out + s.box(x - deep, y, deep, long, low, high, colour, shine=False) + s.on_left(x - deep, y + long, high, face)


def column(s, x, y, low, high, colour='#fffaf0', r=5):
    return (s.tube(x, y, r + 1.6, low, low + 3, colour) + s.tube(x, y, r, low + 3, high - 3, colour)
        + s.tube(x, y, r + 1.6, high - 3, high, colour))


def lettering(text, x, y, size, colour):
    return words(x, y, text, size, '#ffffff', shade(colour, .55))


