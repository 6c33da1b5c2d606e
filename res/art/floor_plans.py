"""The plan of a room to come, painted and chalked on the floor of a hall: `plan` has the room's own sign and colour."""
from studio.ink import calm, glyph, oval, path, polygon
from studio.iso import Space

TILES, OVER = 10, 40
WIDE, HIGH = TILES * 32, TILES * 16 + OVER
CHALK = '#ffffff'
s = Space(TILES * 16, HIGH)


def line(points, width=2.4, alpha=.9, colour=CHALK, **more):
    """Chalk: a soft broad stroke, and a thin one that breaks off here and there."""
    d = 'M' + ' L'.join('%.1f,%.1f' % s.at(*point) for point in points)
    return (path(d, stroke=colour, width=width, stroke_opacity=round(alpha * .45, 2), **more)
        + path(d, stroke=colour, width=width * .55, stroke_opacity=alpha, stroke_dasharray='23 1.6 11 1.2 31 2 7 1.4', **more))


def square(a, b):
    return [s.at(x, y) for x, y in ((a, a), (b, a), (b, b), (a, b))]


def walls(colour):
    """The floor in the room's colour, as a first thin coat, and lines drawn a little beyond the corners, as one does with a ruler."""
    a, b, over = .35, TILES - .35, .3
    coat = polygon(square(a, b), colour, 'none', 0, fill_opacity=.34) + polygon(square(a + 1.1, b - 1.1), colour, 'none', 0, fill_opacity=.2)
    ends = (((a - over, a), (b + over, a)), ((a - over, b), (b + over, b)), ((a, a - over), (a, b + over)), ((b, a - over), (b, b + over)))
    return coat + ''.join(line(one, 3) for one in ends)


def door(side):
    """As in a builder's plan: the leaf stands open, and an arc shows how it turns."""
    def place(along, inwards):
        return {'f': (inwards, along), 'r': (along, inwards), 'l': (along, TILES - inwards), 'b': (TILES - inwards, along)}[side]
    arc = [place(3.4 + 3 * k, .6 + 3 * (1 - k * k) ** .5) for k in [i / 12 for i in range(13)]]
    return line((place(3.4, .35), place(6.4, .35)), 6, .42) + line((place(3.4, .5), place(3.4, 3.6)), 2.6) + line(arc, 1.6, .6)


def sign(figure, colour):
    """Painted in the middle of the room, as large as a carpet."""
    px, py = s.at(5, 5)
    round_carpet = oval(px, py, 58, 29, '#ffffff', 'none', 0, fill_opacity=.5) + oval(px, py, 51, 25.5, 'none', colour, 1.6, stroke_opacity=.6, stroke_dasharray='7 4')
    return round_carpet + f'<g transform="translate({px},{py}) scale(1,.6)" opacity=".85">{calm(glyph(figure, 0, 0, 58, edge=2))}</g>'


def plan(figure, colour):
    return walls(colour) + sign(figure, colour)
