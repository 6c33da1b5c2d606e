"""The eight wallpapers: what is on the walls and the floor of a room.

The far walls stand high, the near ones low, so that one looks in. A wall is drawn whole and cut into strips of one tile.
"""
from studio.ink import TEAL, disc, path, plate, polygon, shade
from studio.iso import Space

HIGH, LOW, CAP = 62, 12, 5
# word in the names, wall, skirting and band, floor tiles light and dark
PAPERS = {'': ('#fdfcf8', TEAL, '#f6eedf', '#efe3cc'), 'yellow': ('#fff3c9', '#f0b440', '#fbf0d2', '#f5e3b0'), 'purple': ('#f1e9fb', '#a684d8', '#efe8f8', '#e2d6f2'), 'red': ('#ffe6ea', '#e87a8e', '#fbe9ec', '#f5d6dc'),
          'green': ('#e9f7e2', '#78bf62', '#ebf5e4', '#d9ebcf'), 'touming': ('#d5f0fa', '#64b5d8', '#eef6f9', '#dcecf3'), 'forest': ('#d9a973', '#7fae5a', '#e6cda4', '#dbbd8e'), 'blue': ('#e3eefc', '#6f9be0', '#e8eff9', '#d5e2f4')}


def pattern(word, length, tone):
    """What is printed on a high wall, repeated every tile, in points along the wall and down from its top."""
    wall, band, _, _ = PAPERS[word]
    out = ''
    for i in range(length // 16 + 1):
        x = i * 16
        out += {'': '', 'yellow': path(f'M{x + 8},0 V40', stroke='#ffe79a', width=6, stroke_linecap='butt'), 'purple': disc(x + 4, 10, 1.8, '#d9c8f5', 'none', 0) + disc(x + 12, 20, 1.8, '#d9c8f5', 'none', 0) + disc(x + 4, 30, 1.8, '#d9c8f5', 'none', 0),
                'red': path(f'M{x + 8},17 c-5,-4 -5,-9 -2,-9 q2,0 2,2.4 q0,-2.4 2,-2.4 c3,0 3,5 -2,9Z', '#ffc4ce', 'none', 0), 'green': path(f'M{x + 8},24 q-7,-4 0,-13 q7,9 0,13Z', '#c9e8b8', 'none', 0),
                'touming': path(f'M{x},0 V62', stroke='#ffffff', width=1.6) + path(f'M{x + 3},26 L{x + 12},10 M{x + 5},34 L{x + 13},20', stroke='#ffffff', width=2, stroke_opacity=.8),
                'forest': path(f'M{x},0 V62', stroke='#b5834f', width=1.2) + path(f'M{x + 5},12 v7 M{x + 10},28 v6', stroke='#c4935f', width=1.2), 'blue': path(f'M{x + 2},20 q3,-5 6,-2 q4,-3 6,2Z', '#ffffff', 'none', 0)}[word]
    return plate(0, 0, length, HIGH, 0, wall if tone == 1 else shade(wall, .93), 'none', 0, fill_opacity=.62 if word == 'touming' else 1) + f'<g opacity="{tone}">{out}</g>' + (
        plate(0, HIGH - 18, length, 18, 0, shade(band, 1.5), 'none', 0, fill_opacity=.75 if word == 'touming' else 1) + plate(0, HIGH - 22, length, 5, 0, shade(band, tone * .98), 'none', 0) + path(f'M0,{HIGH - 3} H{length}', stroke=shade(band, 1.15), width=3, stroke_linecap='butt')
        + path(f'M0,{HIGH - 17} H{length}', stroke='#ffffff', width=1, stroke_opacity=.6))


def strip(word, side, place):
    """One tile of a wall: 16 points wide, its foot running up ("l", "r") or down ("b", "f") by 8. `place`: first, last or middle."""
    wall, band, _, _ = PAPERS[word]
    up = side in 'lr'
    high = HIGH if side in 'lb' else LOW
    full = high + 8 + CAP + 2
    left, right = (full - 1, full - 9) if up else (full - 9, full - 1)       # the foot at both edges
    lean = f'matrix(1,{-.5 if up else .5},0,1,0,{left - high})'
    if side in 'lb':
        face = f'<g transform="{lean}">{pattern(word, 16, 1 if side == "l" else .9)}</g>'
    else:
        tone = shade(band, 1.18 if side == 'r' else 1.02)
        face = polygon([(0, left), (16, right), (16, right - high), (0, left - high)], tone, 'none', 0, fill_opacity=.7 if word == 'touming' else 1) + path(f'M0,{left - 2} L16,{right - 2}', stroke=shade(band, .82), width=2.4, stroke_linecap='butt')
    cap = polygon([(0, left - high), (16, right - high), (16, right - high - CAP), (0, left - high - CAP)], '#ffffff', 'none', 0)
    lines = f'M0,{left} L16,{right} M0,{left - high} L16,{right - high} M0,{left - high - CAP} L16,{right - high - CAP}'
    edge = {'first': f'M.7,{left} V{left - high - CAP}', 'last': f'M15.3,{right} V{right - high - CAP}'}.get(place, '')
    return full, face + cap + path(lines, width=1.3, stroke_linecap='butt') + (path(edge, width=1.4) if edge else '')


def floor(word, tiles):
    _, band, light, dark = PAPERS[word]
    s = Space(tiles * 16, tiles * 16)
    out = s.ground(0, 0, tiles, tiles, light, width=0, stroke='none')
    for i in range(0, tiles, 2):
        for j in range(0, tiles, 2):
            if (i + j) // 2 % 2:
                out += s.ground(i, j, 2, 2, dark, stroke='none', width=0)
            if word == 'forest':
                out += path('M%.0f,%.0f L%.0f,%.0f' % (*s.at(i, j + 1), *s.at(i + 2, j + 1)), stroke='#c9a672', width=1)
    return out + s.ground(0, 0, tiles, tiles, 'none', width=1.6)


def corner(word, s, tiles):
    """Both far walls of a room in one piece."""
    out = ''
    for side, start in (('l', (0, tiles)), ('b', (tiles, tiles))):
        px, py = s.at(*start, HIGH)
        out += f'<g transform="matrix(1,{-.5 if side == "l" else .5},0,1,{px},{py})">{pattern(word, tiles * 16, 1 if side == "l" else .9)}{plate(0, -CAP, tiles * 16, CAP, 0, "#ffffff", width=1.3)}{plate(0, 0, tiles * 16, HIGH, 0, "none", width=1.4)}</g>'
    return out


def front(word, s, tiles):
    """Both near walls, with a gap for the door in the left one."""
    band = PAPERS[word][1]
    out = ''
    for a, b, tone in (((0, tiles), (0, 6), 1.02), ((0, 3), (0, 0), 1.02), ((0, 0), (tiles, 0), 1.18)):
        out += polygon([s.at(*a), s.at(*b), s.at(*b, LOW), s.at(*a, LOW)], shade(band, tone), width=1.4) + polygon([s.at(*a, LOW), s.at(*b, LOW), s.at(*b, LOW + CAP), s.at(*a, LOW + CAP)], '#ffffff', width=1.3)
    return out
