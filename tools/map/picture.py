#!/usr/bin/python3
"""Draws the plan, to look at: `tools/map/picture.py map.png`."""
import sys

import cairo
import gi

gi.require_version('Rsvg', '2.0')
from gi.repository import Rsvg

import plan
from plan import CUT_OUTS, DORMITORIES, ENTRIES, LANDS, PARKED, PLOT_LOCKS, SLOTS, WALKWAYS, point

INK, SHADE = '#43405e', '#2b2b4a'
GRASS, LAWN, PAVING, STREET, ROAD = '#aed982', '#9fd077', '#f3ead8', '#efe3cc', '#c9c6cf'
TINT = {90: '#58b7b0', 91: '#f2b35e', 92: '#b79be0', 93: '#ef8fa6', 94: '#6f86c9', 95: '#86cc6c'}
LEVEL = {90: 'open from the start', 91: 'level 10', 93: 'level 20', 92: 'level 30', 94: 'level 50', 95: 'level 80'}
ROOFS = ['#ff9e64', '#64b5f0', '#ef8fa6', '#ffd257', '#58b7b0', '#b79be0', '#6fcf7a', '#f2b35e']
WIDE, HIGH = plan.TW * plan.SIZE, plan.TH * plan.SIZE
# Names that stand above their building, and names that move aside (points to the right, points down).
ABOVE = {'Patient quota', 'Goals', 'Daily quests', 'Hospital name', 'Calendar', 'Exchange', 'Mailbox'}
MOVED = {'Patient quota': (-24, 0), 'Goals': (20, -14), 'Daily quests': (14, -16), 'Hospital name': (60, 44), 'Closed board': (-6, 14), 'Union quests': (-40, 0),
         'Daily login': (0, 0), 'Research': (60, 0), 'Donation box': (-20, 6), 'Mailbox': (-4, 0), 'Environment': (20, 0), 'Calendar': (20, -12)}
out, labels = [], []


def shade(colour, f):
    rgb = [int(colour[i:i + 2], 16) for i in (1, 3, 5)]
    return '#%02x%02x%02x' % tuple(int(v * f) if f < 1 else int(v + (255 - v) * (f - 1)) for v in rgb)


def at(x, y, z=0):
    px, py = point(x, y)
    return px, HIGH - py - z


def shape(corners, fill, line=INK, width=2, alpha=1):
    out.append('<polygon points="%s" fill="%s" fill-opacity="%s" stroke="%s" stroke-width="%s" stroke-linejoin="round"/>' % (
        ' '.join('%.0f,%.0f' % c for c in corners), fill, alpha, line, width))


def ground(rect, fill, line='none', width=2, alpha=1, z=0):
    x, y, w, h = rect
    shape([at(x, y, z), at(x + w, y, z), at(x + w, y + h, z), at(x, y + h, z)], fill, line, width, alpha)


def box(rect, high, colour, low=0):
    x, y, w, h = rect
    shape([at(x, y, low), at(x + w, y, low), at(x + w, y, high), at(x, y, high)], shade(colour, .86))
    shape([at(x, y, low), at(x, y + h, low), at(x, y + h, high), at(x, y, high)], shade(colour, .74))
    ground((x, y, w, h), shade(colour, 1.2), INK, z=high)


def stripes(rect, along_y, gap=2):
    """A zebra crossing: bars across the way that people walk."""
    x, y, w, h = rect
    for i in range(0, w if along_y else h, gap):
        ground((x + i, y, 1, h) if along_y else (x, y + i, w, 1), '#ffffff', alpha=.85)


def dashes(a, b, step=4):
    (ax, ay), (bx, by) = a, b
    n = max(abs(bx - ax), abs(by - ay)) // step
    for i in range(n):
        p, q = ((ax + (bx - ax) * (i + f) / n, ay + (by - ay) * (i + f) / n) for f in (0, .5))
        out.append('<path d="M%.0f,%.0f L%.0f,%.0f" stroke="#fff" stroke-width="5"/>' % (*at(*p), *at(*q)))


def tree(x, y, colour='#6fbf6a', s=1.0):
    px, py = at(x, y)
    out.append(f'<g transform="translate({px:.0f},{py:.0f}) scale({s})" stroke="{INK}" stroke-width="2">'
               f'<ellipse rx="24" ry="10" fill="{SHADE}" fill-opacity=".2" stroke="none"/><path d="M-4,0 L-3,-24 L3,-24 L4,0Z" fill="#a9744f"/>'
               f'<path d="M-22,-26 Q-30,-44 -14,-50 Q-14,-68 2,-68 Q20,-70 20,-52 Q32,-44 22,-28 Q12,-18 0,-22 Q-14,-16 -22,-26Z" fill="{colour}"/></g>')


def fountain(x, y):
    px, py = at(x, y)
    for rx, lift, colour in ((52, 0, '#d9d5e4'), (42, 6, '#7fd0ee'), (18, 26, '#d9d5e4'), (13, 30, '#bfe6f5')):
        out.append(f'<ellipse cx="{px:.0f}" cy="{py - lift:.0f}" rx="{rx}" ry="{rx / 2}" fill="{colour}" stroke="{INK}" stroke-width="2"/>')


def label(px, py, words, size=27, fill='#fffdf8', ink=INK, wide=None):
    w = wide or len(words) * size * .56 + 20
    labels.append(f'<rect x="{px - w / 2:.0f}" y="{py - size * .82:.0f}" width="{w:.0f}" height="{size * 1.3:.0f}" rx="{size * .4:.0f}" fill="{fill}" '
                  f'fill-opacity=".93" stroke="{INK}" stroke-width="2"/><text x="{px:.0f}" y="{py + size * .2:.0f}" font-size="{size}" fill="{ink}">{words}</text>')


def title(px, py, words, size, colour):
    labels.append(f'<text x="{px:.0f}" y="{py:.0f}" font-size="{size}" fill="#fff" stroke="{shade(colour, .5)}" stroke-width="{size / 6:.0f}" '
                  f'paint-order="stroke" stroke-linejoin="round">{words}</text>')


def pin(tile, letter):
    px, py = at(*tile)
    labels.append(f'<path d="M{px:.0f},{py:.0f} l-17,-27 a21,21 0 1,1 34,0Z" fill="#ef5b6c" stroke="{INK}" stroke-width="3"/>'
                  f'<text x="{px:.0f}" y="{py - 30:.0f}" font-size="28" fill="#fff">{letter}</text>')


def draw_ground():
    out.append(f'<rect width="{WIDE}" height="{HIGH}" fill="{GRASS}"/>')
    ground((6, -10, 6, 118), ROAD, INK)                                       # the road in front
    dashes((9, -9), (9, 105))
    ground((8, 106, 80, 5), ROAD, INK)                                        # the road behind the car park
    dashes((12, 108), (84, 108))
    ground((17, 97, 46, 9), shade(ROAD, 1.35), INK)                           # car park
    for x, y in SLOTS:
        ground((x - 1.5, y - 3, 4, 7), shade(ROAD, 1.1), '#ffffff', 4)
    for rect in ((-4, 38, 4, 37), (-12, 39, 8, 3), (-22, 39, 18, 4), (-9, 70, 6, 3), (-4, 44, 6, 4), (-3, 12, 3, 27)):
        ground(rect, PAVING)                                                  # the square across the road
    for rect in ((54, 5, 38, 19), (54, 24, 4, 72), (16, 65, 34, 4), (12, 5, 4, 64)):
        ground(rect, LAWN)                                                    # garden, avenue, tree belt, front strip
    for rect in ((59, 5, 2, 12), (59, 14, 15, 2), (69, 5, 2, 19), (79, 5, 2, 19), (69, 17, 12, 2)):
        ground(rect, PAVING)                                                  # garden paths
    for n in (13, 1, 2, 4, 16, 17, 18, 19, 8, 3, 5, 6, 7, 9, 10, 11, 12, 14, 15):
        ground(WALKWAYS[n][1], STREET)
    for rect in ((6, 44, 6, 4), (6, 69, 6, 4), (6, 1, 6, 4)):
        ground(rect, STREET, alpha=.35)
        stripes(rect, False)


def draw_land(land, rooms):
    rect, colour = LANDS[land][1], TINT[land]
    ground(rect, shade(colour, 1.62), INK, 3)
    for x in range(rect[0], rect[0] + rect[2], 2):
        for y in range(rect[1] + (x // 2 % 2) * 2, rect[1] + rect[3] - 1, 4):
            ground((x, y, 2, 2), shade(colour, 1.5))
    for name, cut in CUT_OUTS.items():
        if plan.tiles(cut) <= plan.tiles(rect):
            ground(cut, LAWN, INK)
            ground((cut[0], cut[1] + 6, cut[2], 2), PAVING)


def draw_room(rect, colour):
    x, y, w, h = rect
    if (17, 46) in plan.tiles(rect):                                           # behind the main entrance: a reception
        ground(rect, shade(colour, 1.75), INK, 1.5)
        box((x + 4, y + 2, 1.6, 6), 18, '#ffb45e')
        return
    ground(rect, shade(colour, 1.42), INK, 1.5)
    for a, b in (((x, y + h), (x + w, y + h)), ((x + w, y), (x + w, y + h))):
        shape([at(*a), at(*b), at(*b, 34), at(*a, 34)], '#fdfdfd' if a[1] == b[1] else '#e9e7f0', width=1.5)
        shape([at(*a), at(*b), at(*b, 9), at(*a, 9)], shade(colour, 1.1), 'none')
    for a, b in (((x, y), (x, y + h)), ((x, y), (x + 3, y)), ((x + 5, y), (x + w, y))):
        shape([at(*a), at(*b), at(*b, 7), at(*a, 7)], shade(colour, 1.2), width=1.5)


def draw_building(entry, colour):
    x, y, w, h = entry.ground
    left, low, right, high = plan.picture_box(entry)
    if entry.title in plan.SLANTED:                                            # a board on posts
        x = x + w / 2
        for j in (y + .4, y + h - .4):
            shape([at(x, j), at(x, j, 60), at(x + .2, j, 60), at(x + .2, j)], '#a9744f')
        shape([at(x, y, 22), at(x, y + h, 22), at(x, y + h, 74), at(x, y, 74)], shade(colour, 1.15), width=3)
        return
    if entry.group == 'helicopter':
        ground((x, y, w, h), '#8d8aa3', INK, 3)
        px, py = at(x + w / 2, y + h / 2)
        out.append(f'<ellipse cx="{px:.0f}" cy="{py:.0f}" rx="66" ry="33" fill="none" stroke="#fff" stroke-width="6"/><g stroke="{INK}" stroke-width="3">'
                   f'<path d="M{px - 20:.0f},{py - 30:.0f} l-70,-22 v-12 l76,10Z" fill="#ef5b6c"/><ellipse cx="{px + 10:.0f}" cy="{py - 28:.0f}" rx="44" ry="25" fill="#ff8d8d"/>'
                   f'<ellipse cx="{px + 30:.0f}" cy="{py - 32:.0f}" rx="18" ry="13" fill="#bfe6f5"/><path d="M{px - 70:.0f},{py - 66:.0f} L{px + 90:.0f},{py - 50:.0f}" stroke-width="6"/></g>')
        return
    tall = max(26, high - low - 8 * (w + h) - 8)
    px, py = at(x + w / 2, y + h / 2)
    out.append(f'<ellipse cx="{px:.0f}" cy="{py + 6:.0f}" rx="{(w + h) * 9}" ry="{(w + h) * 4.6}" fill="{SHADE}" fill-opacity=".2"/>')
    box((x + .4, y + .4, w - .8, h - .8), tall * .7, '#fff3e0')
    box((x, y, w, h), tall, colour, tall * .7)
    if w > 3:
        box((x + w * .3, y + h * .3, w * .4, h * .4), tall + 14, shade(colour, .9), tall)
    m = x + w / 2
    shape([at(m - .7, y + .4), at(m + .7, y + .4), at(m + .7, y + .4, tall * .5), at(m - .7, y + .4, tall * .5)], '#7fc7d9')


def draw_dormitory(tile):
    x, y = tile[0] - 7, tile[1] + 1
    box((x, y, 19, 10), 12, '#efe3cc')
    for k in (4, 3, 2, 1, 0):
        box((x + .7 + k * 3.6, y + 1.5, 3.2, 7), 46, '#fff3e0', 12)
        box((x + .5 + k * 3.6, y + 1.3, 3.5, 7.4), 58, ROOFS[k + 1], 46)


def draw_vehicle(x, y, long, wide, colour):
    box((x - wide / 2, y - long / 2, wide, long), 26, colour, 6)
    box((x - wide / 2 + .3, y - long / 2 + 1, wide - .6, long - 2.4), 44, '#bfe6f5', 26)


def main(path):
    rooms = plan.prove()
    draw_ground()
    for land in LANDS:
        draw_land(land, rooms[land])
    for _, end in plan.gates():
        ground(end, '#ff9e64', INK)

    standing = []                                                              # everything with a height, far things first
    for land, lots in rooms.items():
        standing += [(r[0] + r[1] + 9, draw_room, (r, TINT[land])) for r in lots]
    standing += [(e.ground[0] + e.ground[1] + max(e.ground[2:]) / 2, draw_building, (e, ROOFS[i % len(ROOFS)])) for i, e in enumerate(ENTRIES)]
    standing += [(sum(t) + 8, draw_dormitory, (t,)) for t in DORMITORIES]
    standing += [(x + y, draw_vehicle, (x + .5, y + .5, 5, 2.4, ROOFS[i % 8])) for i, (x, y) in enumerate(SLOTS)]
    standing += [(1, draw_vehicle, (*place, 6, 3, colour)) for place, colour in (((9.3, 66.3), '#fdfdfd'), ((9.4, 30.4), '#ffd257'), ((8.2, 18.1), '#64b5f0'))]
    greens = ('#6fbf6a', '#84cc72', '#f4a6b8', '#5fb27a')
    for kind, t, (x, y), _ in plan.decoration():
        if kind in ('tree', 'grass', 'flower'):
            colour, size = {'tree': (greens[int(t) - 1], 1), 'grass': (greens[0], .4), 'flower': ('#f48fb1', .32)}[kind]
            standing.append((x + y, tree, (x + 1.5, y - .5, colour, size)))
        elif kind == 'spring':
            standing.append((x + y, fountain, (x + 4.5, y + .5)))
        elif kind == 'chair':
            standing.append((x + y, box, ((x + .5, y - .5, 1, 2), 10, '#a9744f')))
    for kind, (x, y, w, h) in plan.WALLS:
        for t in plan.tiles((x, y, w, h)) if kind in '34' else ():
            a, b = (t, (t[0], t[1] + 1)) if kind == '4' else (t, (t[0] + 1, t[1]))
            standing.append((sum(t) - 1, shape, ([at(*a), at(*b), at(*b, 16), at(*a, 16)], '#fff7ea', INK, 1)))
    for i, (x, y) in enumerate([(-26, 60), (-20, 58), (-30, 72), (-24, 82), (-14, 84), (-6, 88), (-2, 92), (-28, 50), (-17, 62), (-12, 56), (-8, 60), (-2, 8), (-9, 21),
                                (1, 30), (1, 38), (1, 58), (1, 64), (1, 80), (1, 88), (20, -4), (20, -12), (32, -16), (34, -5), (46, -6), (47, -16), (48, -26), (60, -8),
                                (62, -18), (64, -28), (66, -5), (78, -5), (80, -12), (84, -4), (88, -7), (60, -32), (40, -24), (26, 118), (34, 114), (42, 122), (50, 116),
                                (58, 124), (66, 114), (48, 134), (38, 128), (74, 100), (80, 98), (86, 99), (92, 97), (98, 90), (98, 82), (102, 76), (106, 72), (100, 72),
                                (122, 30), (126, 36), (128, 44), (124, 50), (132, 48), (98, 14), (101, 16), (114, 60), (110, 12), (120, 56), (76, 106)]):
        standing.append((x + y, tree, (x, y, greens[i % 4], 1)))
    for _, draw, values in sorted(standing, key=lambda s: -s[0]):
        draw(*values)

    for land, (_, (x, y, w, h)) in LANDS.items():
        px, py = at(x + w / 2, y + h / 2)
        if land == 94:
            px, py = at(64, 84)
        title(px, py, f'{land}', 76, TINT[land])
        title(px, py + 38, f'{LEVEL[land]}, {len(rooms[land])} rooms', 28, TINT[land])
    for entry in ENTRIES:
        left, low, right, high = plan.picture_box(entry)
        dx, dy = MOVED.get(entry.title, (0, 0))
        label((left + right) / 2 + dx, HIGH - (high + 4 if entry.title in ABOVE else low - 4) + dy, entry.title)
    for n, tile in enumerate(DORMITORIES, 1):
        label(*at(tile[0] + 3, tile[1] - 1), f'Dormitory {n}')
    label(*at(40, 96), 'Car park')
    for name, (p, (_, h)) in PARKED.items():
        label(p[0] - 30 * (name == 'Gift mascot'), HIGH - p[1] + h / 2 + 10, name, 23, '#ffe7b8')
    (px, py), (w, h) = plan.START_VIEW, (960, 640)
    labels.append(f'<rect x="{px - w / 2}" y="{HIGH - py - h / 2}" width="{w}" height="{h}" rx="14" fill="none" stroke="#fff" stroke-width="5" stroke-dasharray="18 14"/>')
    title(px + w / 2 - 80, HIGH - py - h / 2 + 36, 'first view', 28, INK)
    for words, tile in (('garden', (87, 12)), ('promenade', (86, 2.5)), ('avenue', (56, 50))):
        title(*at(*tile), words, 26, INK)
    for i, words in enumerate(('a to f: where people arrive', 'orange: gates of the lands')):
        label(230, 50 + i * 44, words, wide=410)
    for key, tile in {'a': (4, 95), 'b': (4, 2), 'c': (95, 3), 'd': (13, 71), 'e': (14, 95), 'f': (13, 46)}.items():
        pin(tile, key)
    size = 1600, 1600 * HIGH // WIDE
    svg = (f'<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 {WIDE} {HIGH}" width="{size[0]}" height="{size[1]}">'
           f'<g>{"".join(out)}</g><g font-family="Noto Sans CJK SC, Noto Sans" font-weight="700" text-anchor="middle">{"".join(labels)}</g></svg>')
    area = Rsvg.Rectangle()
    area.width, area.height = size
    surface = cairo.ImageSurface(cairo.FORMAT_RGB24, *size)
    Rsvg.Handle.new_from_data(svg.encode()).render_document(cairo.Context(surface), area)
    surface.write_to_png(path)


if __name__ == '__main__':
    main(sys.argv[1])
