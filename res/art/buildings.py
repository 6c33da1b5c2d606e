"""The buildings that open a feature, each on the tiles and in the size that the map's plan gives it."""
import sys
from math import cos, radians, sin

from snow import HEDGE, WHITE, Snowy, blanket, board, bulb, gable_roof, is_snowy, tent_roof
from studio import green, sun
from studio.easel import ROOT, picture, sheet
from studio.houses import GLASS, awning, column, flag, flat_roof, foundation, lettering, medallion, walls, window
from studio.ink import (AMBER, BLUE, CREAM, DARK, GEM, GOLD, GREEN, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, WOOD, calm, disc,
    fall, glyph, oval, path, plate, polygon, shade, star_points)
from studio.iso import Space

sys.path.insert(0, f'{ROOT}/tools/map')
import plan  # noqa: E402

ENTRIES = {entry.group: entry for entry in plan.ENTRIES}
USUAL = {}          # group -> the name of the picture that mostly stands there
DRAWN = {}          # group -> how that is drawn
# Their picture has the ground on which things stand, and their shadows.
OPEN = 'helicopter', 'christmas'
# They come on some level, or stay for some days: `shadow/<group>` lies below them, so much wider than their picture on all sides.
COMING, WIDER = ('quest_board', 'closeboard', 'monthcard', 'eliteshop', 'superpass'), 60


def site(group, space=Space):
    """The space of a building's picture, and the tiles that it stands on, a little inside their edge."""
    entry = ENTRIES[group]
    left, _, _, top = plan.picture_box(entry)
    px, py = plan.point(0, 0)
    x, y, w, h = entry.ground
    return space(px - left, top - py), (x + .3, y + .3, w - .6, h - .6), entry.size


def building(group, name, draw, *more, zoom=1.0, up=0):
    """`draw` gets the space and the ground; `more` are further looks: name and what `draw` gets besides. `zoom` and `up` fit what is tall or long into its picture.

    Each is there a second time, for when snow lies on it."""
    USUAL[group], DRAWN[group] = name, (draw, zoom, up)
    for other, *values in ((name,), *more):
        for folder, space in (('', Space), ('snow/', Snowy)):
            picture(folder + other, *site(group)[2], lambda values=values, space=space: drawn(group, draw, zoom, up, *values, space=space))


def drawn(group, draw, zoom, up, *values, space=Space):
    s, rect, _ = site(group, space)
    drawing = draw(s, rect, *values)
    return fitted(s, rect, zoom, up, drawing if group in OPEN else sun.alone(drawing))


def fitted(s, rect, zoom, up, drawing):
    px, py = s.at(*middle(rect))
    return f'<g transform="translate({px:.1f},{py - up:.1f}) scale({zoom}) translate({-px:.1f},{-py:.1f})">{drawing}</g>'


def shadow(group):
    """Where it falls in the building's picture. Most lie on the ground's: only who comes later brings it along."""
    s, rect, _ = site(group, sun.Sunlit)
    draw, zoom, up = DRAWN[group]
    draw(s, rect)
    return fitted(s, rect, zoom, up, s.fallen())


def middle(rect):
    return rect[0] + rect[2] / 2, rect[1] + rect[3] / 2


def house(s, rect, tall, colour, roof, sign, door=None, top='flat', wall=CREAM, rise=26):
    """The plain pattern: a house with a roof and a sign over it."""
    x, y, w, h = rect
    body = foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), tall, wall, door=w / 2 if door is None else door)
    cx, cy = middle(rect)
    if top == 'tent':
        return (body + tent_roof(s, rect, tall, tall + rise, roof)
            + medallion(s, cx - w * .26, cy - h * .26, tall + rise * .55 + 4, sign, colour, 15))
    if top == 'gable':
        return body + gable_roof(s, rect, tall, tall + rise, roof) + medallion(s, cx, cy - h * .3, tall + rise * .6 + 6, sign, colour, 15)
    return body + flat_roof(s, rect, tall, roof) + medallion(s, cx, cy, tall + 28, sign, colour, 19)


# --- the garden ---

def research(s, rect):
    """Room is left on the roof for the antenna, the windmill, the wheel and the bulb, which turn."""
    x, y, w, h = rect
    cx, cy = middle(rect)
    px, py = s.at(cx, cy, 104)
    dome = (
        path(f'M{px - 34},{py} Q{px - 32},{py - 36} {px},{py - 38} Q{px + 32},{py - 36} {px + 34},{py}A34,14 0 0,1 {px - 34},{py}Z', GLASS,
            width=1.8)
        + path(f'M{px},{py - 38} V{py + 13} M{px - 20},{py - 30} Q{px - 22},{py - 10} {px - 17},{py + 11} M{px + 20},{py - 30} Q{px + 22},{py - 10} {px + 17},{py + 11}',
            stroke='#ffffff', width=1.8)
        + path(f'M{px - 24},{py - 8} Q{px - 22},{py - 24} {px - 8},{py - 30}', stroke='#ffffff', width=3.6, stroke_opacity=.8))
    return (foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 62, CREAM, door=w / 2) + flat_roof(s, rect, 62, PINK)
        + walls(s, (x + 1, y + 1, w - 2, h - 2), 95, '#fff3f6', 71) + flat_roof(s, (x + 1, y + 1, w - 2, h - 2), 95, PINK, .15) + dome
        + medallion(s, cx, y, 58, '🔬', PINK, 13))


def archive(s, rect):
    x, y, w, h = rect
    books = ''.join(s.box(x + .5 + i * .62, y + .6, .55, h - 1.4, 46, 62 + (i * 7) % 9, c, shine=False)
        for i, c in reversed(list(enumerate((RED, BLUE, GOLD, GREEN, VIOLET)))))
    return foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 37, '#fff3da', door=w / 2) + flat_roof(s, rect, 37, AMBER) + books


def exchange(s, rect):
    """A roof above the roof, as a tea house has."""
    x, y, w, h = rect
    cx, cy = middle(rect)
    inner = x + w * .28, y + h * .28, w * .44, h * .44
    return (foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 32, CREAM, door=w / 2) + tent_roof(s, rect, 32, 58, TEAL)
        + walls(s, inner, 60, '#fff3da', 46, windows=False) + tent_roof(s, inner, 58, 78, TEAL, .5) + medallion(s, cx - w * .3, cy - h * .3, 44, '🔄', TEAL, 12))


def donation(s, rect, full=1):
    """A money box of glass: `full` says how high the coins lie in it, from 1 to 6."""
    x, y, w, h = rect
    cx, cy = middle(rect)
    m, low, tall = .62, 13, 56
    bx, by, bw, bh = (x + m, y + m, w - 2 * m, h - 2 * m)
    heap = low + (tall - low) * (0, .2, .4, .6, .8, .94)[full - 1]
    inside = s.ground(bx + .1, by + .1, bw - .2, bh - .2, '#cfe6ee', low, width=1)
    if full > 1:
        inside += Space.box(s, bx + .12, by + .12, bw - .24, bh - .24, low, heap, '#f6c445', shine=False)
        rows = int((heap - low) // 8)
        for row in range(rows):
            coins = ''.join(oval(u, 0, 5, 3.6, ('#ffe07a', '#ffd257')[(row + i) % 2], '#b98a2c', 1)
                for i, u in enumerate(range(6 + 4 * (row % 2), int(bw * 16) - 6, 9)))
            inside += s.on_right(bx + .12, by + .12, low + 4.6 + row * 8, coins) + s.on_left(bx + .12, by + bh - .12, low + 4.6 + row * 8, coins)
        inside += ''.join(s.thing('🪙', cx + a, cy + b, heap - 3, 13)
            for a, b in ((.55, .5), (-.5, .6), (.6, -.45), (0, 0), (-.5, -.5)))
    glass = ''.join(polygon([s.at(*one, low), s.at(*two, low), s.at(*two, tall), s.at(*one, tall)], '#dff4fb', fill_opacity=alpha, width=1.6)
        for one, two, alpha in (((bx, by), (bx + bw, by), .2), ((bx, by), (bx, by + bh), .34)))
    shine = s.on_right(bx, by, tall, path(f'M{bw * 16 - 6},6 V{tall - low - 8}', stroke='#ffffff', width=2.6, stroke_opacity=.8))
    heart = glyph('❤️', *s.at(bx, by, tall + 5), 19)
    lid = s.box(bx - .18, by - .18, bw + .36, bh + .36, tall, tall + 9, PINK)
    slot = s.ground(cx - .8, cy - .16, 1.6, .32, DARK, tall + 9)
    more = ''.join(s.thing('🪙', cx + a, cy + b, tall + 9, 15) for a, b in ((.1, .1), (-.75, .7), (.8, -.6))) if full == 6 else ''
    return (foundation(s, rect, '#efe3cc') + s.box(bx - .18, by - .18, bw + .36, bh + .36, 4, low, PINK) + inside + glass + shine + lid
        + slot + more + heart)


# --- avenue and plaza ---

def lucky_wheel(s, rect):
    """A wheel as high as a house, on a stage of its own."""
    x, y, w, h = rect
    px, py = hub(s, rect)
    stand = path(f'M{px - 10},{py} L{px - 26},{py + 54} H{px + 26} L{px + 10},{py}Z', shade(RED, .8), width=2)
    return (foundation(s, rect) + s.box(x + .5, y + .5, w - 1, h - 1, 4, 14, GOLD) + stand + disc(px, py + 3, 43, shade(RED, .6), width=2)
        + disc(px, py, 43, RED, width=2) + turning(s, rect, 0))


def hub(s, rect):
    return s.at(*middle(rect), 68)


def turning(s, rect, step):
    """What turns and blinks: eight steps bring each sector to the place of the next one of its colour."""
    px, py = hub(s, rect)
    sectors = 8
    edge = lambda turn, r: (px + r * cos(radians(turn)), py + r * sin(radians(turn)))  # noqa: E731
    out = ''
    for k in range(sectors):
        first = k * 45 + step * 90 / 8
        (ax, ay), (bx, by) = edge(first, 34), edge(first + 45, 34)
        out += path(f'M{px:.1f},{py:.1f} L{ax:.1f},{ay:.1f} A34,34 0 0,1 {bx:.1f},{by:.1f}Z', (GOLD, '#fff6e0')[k % 2], width=1.3)
    lamps = ''.join(disc(*edge(k * 30, 38.6), 2.3, ('#fff7cf', '#f7a8b0')[(k + step) % 2], width=.8) for k in range(12))
    pointer = path(f'M{px - 7},{py - 48} H{px + 7} L{px},{py - 31}Z', BLUE, width=1.8)
    return out + lamps + disc(px, py, 8, PINK, width=1.8) + polygon(star_points(px, py, 5.4, .45), '#ffffff', 'none', 0) + pointer


def leaderboard(s, rect):
    x, y, w, h = rect
    steps = ((x + .6, y + 2, 16, METAL, '2'), (x + 1.3, y + 1.3, 30, GOLD, '1'), (x + 2, y + .5, 11, '#dd9a62', '3'))
    out = foundation(s, rect, '#e9dcf7')
    for a, b, tall, colour, number in steps:
        out += s.box(a, b, 1.25, 1.25, 4, tall + 4, colour) + s.on_right(a, b, tall + 4, lettering(number, 10, min(tall - 1, 15), 12, colour))
    return (out + s.thing('🏆', x + 1.9, y + 1.9, 34, 38) + flag(s, x + w - .4, y + h - .4, 4, VIOLET, 60)
        + flag(s, x + .4, y + h - .4, 4, PINK, 46))


def helicopter(s, rect, open_=False, seen='all'):
    x, y, w, h = rect
    cx, cy = middle(rect)
    px, py = s.at(cx, cy, 12)
    pad = (s.ground(x, y, w, h, '#8f8ca8', width=1.6) + oval(*s.at(cx, cy), 58, 29, 'none', '#ffffff', 4)
        + s.on_top(cx - .9, cy + .9, 0, path('M6,4 V26 M24,4 V26 M6,15 H24', stroke='#ffffff', width=4.6)))
    tail = path(f'M{px - 16},{py - 22} L{px - 60},{py - 40} L{px - 64},{py - 52} L{px - 54},{py - 47} L{px - 10},{py - 36}Z',
        shade(RED, .88), width=1.6)
    body = path(f'M{px - 26},{py - 22} Q{px - 24},{py - 42} {px + 4},{py - 43} Q{px + 36},{py - 42} {px + 40},{py - 20} Q{px + 40},{py - 3} {px + 14},{py - 2} Q{px - 20},{py - 2} {px - 26},{py - 22}Z',
        RED, width=1.8)
    glass = (path(f'M{px + 10},{py - 40} Q{px + 34},{py - 38} {px + 37},{py - 20} L{px + 12},{py - 18}Z', GLASS, width=1.5)
        + path(f'M{px + 17},{py - 34} L{px + 26},{py - 24}', stroke='#ffffff', width=2.4))
    cross = path(f'M{px - 10},{py - 32} h5 v5 h5 v5 h-5 v5 h-5 v-5 h-5 v-5 h5Z', '#ffffff', width=1.2)
    skids = path(f'M{px - 18},{py + 5} H{px + 30} M{px - 8},{py - 3} V{py + 4} M{px + 18},{py - 3} V{py + 4}', width=3.4)
    rotor = (path(f'M{px + 4},{py - 43} V{py - 50}', width=4)
        + (oval(px + 4, py - 51, 62, 9, '#ffffff', OUTLINE, 1, fill_opacity=.55) if open_
            else path(f'M{px - 56},{py - 56} L{px + 64},{py - 46}', width=4.4)
            + path(f'M{px - 54},{py - 56} L{px + 62},{py - 46}', stroke=METAL, width=1.6)))
    machine = tail + disc(px - 62, py - 50, 7, '#ffffff', width=1.3, fill_opacity=.6) + skids + body + glass + cross + rotor
    shadow = sun.shade(oval(px - 18, py + 12, 44, 13, None))
    return {'all': pad + shadow + machine, 'pad': pad, 'flying': machine}[seen]


# --- below the promenade ---

def officers(s, rect):
    x, y, w, h = rect
    cx, cy = middle(rect)
    body = (foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 50, CREAM, door=w / 2, door_colour=RED)
        + flat_roof(s, rect, 50, AMBER))
    carpet = s.ground(cx - .5, y - .3, 1, .5, RED)
    px, py = s.at(cx, cy, 72)
    star = (polygon(star_points(px, py + 2, 26, .55), shade(GOLD, .75), width=2) + polygon(star_points(px, py, 26, .55), GOLD, width=2)
        + glyph('👑', px, py + 1, 17))
    return body + awning(s, x + w / 2 - .9, y + .2, 1.8, 44, RED, .6, 5) + carpet + star


def expansions(s, rect):
    x, y, w, h = rect
    cx, cy = middle(rect)
    body = foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 52, '#fff3da', door=w * .75, windows=False)
    shop = (s.on_right(x + .2, y + .2, 48, plate(7, 10, 42, 24, 3, GLASS, width=1.4) + glyph('🎪', 18, 22, 16) + glyph('🐕', 38, 23, 14))
        + s.on_left(x + .2, y + h - .2, 48, ''.join(window(8 + i * 26, 8, 20, 18) for i in range(3))))
    return (body + shop + awning(s, x + .2, y + .2, w - .4, 54, ORANGE, .9, 8) + gable_roof(s, rect, 54, 84, ORANGE, .2)
        + medallion(s, cx, cy - h * .28, 82, '🌍', ORANGE, 19))


def plate_shadow(s, rect):
    """Of a place that lies a step above the lawn."""
    x, y, w, h = rect
    return sun.shade(sun.body([s.at(x, y), s.at(x + w, y), s.at(x + w, y + h), s.at(x, y + h)], 5))


def summer(s, rect):
    x, y, w, h = rect
    sand = (plate_shadow(s, rect) + s.ground(x, y, w, h, '#ffe6a8', width=1.6)
        + s.ground(x, y + h - 1.6, w, 1.6, GEM, width=1.2)
        + path('M%.0f,%.0f q14,-10 24,-8' % s.at(x + 1, y + h - .8), stroke='#ffffff', width=2.4))
    hut = (s.box(x + 2, y + 2.2, 3, 2.4, 0, 32, WOOD, shine=False)
        + s.on_right(x + 2, y + 2.2, 28,
            plate(5, 3, 38, 14, 2, DARK, width=1.3) + glyph('🍹', 14, 9, 10) + glyph('🍉', 27, 10, 9) + glyph('🥥', 38, 10, 9))
        + tent_roof(s, (x + 1.8, y + 2, 3.4, 2.8), 32, 66, '#e8c06a', .5))
    px, py = s.at(x + 1.2, y + 1.4)
    umbrella = (path(f'M{px},{py} L{px + 5},{py - 48}', width=3.6)
        + path(f'M{px - 26},{py - 34} Q{px - 14},{py - 62} {px + 6},{py - 60} Q{px + 30},{py - 58} {px + 34},{py - 32} Q{px + 4},{py - 44} {px - 26},{py - 34}Z',
            RED, width=1.6)
        + path(f'M{px - 8},{py - 38} Q{px - 4},{py - 56} {px + 6},{py - 60} Q{px + 15},{py - 56} {px + 16},{py - 38} Q{px + 4},{py - 42} {px - 8},{py - 38}Z',
            '#ffffff', width=1.3))
    sand += sun.shade(sun.body([s.at(x + a, y + b) for a, b in ((2, 2.2), (5, 2.2), (5, 4.6), (2, 4.6))], 46))
    return (sand + s.thing('🌴', x + w - .7, y + h - 2.2, 0, 84) + hut + umbrella + s.thing('🐚', x + 3.4, y + .8, 0, 13)
        + s.thing('🦀', x + 4.9, y + .9, 0, 15))


def editor(s, rect):
    x, y, w, h = rect
    cx, cy = middle(rect)
    # Where plans are drawn, light comes in through three roofs.
    saws = ''.join(gable_roof(s, (x + .1, y + h * i / 3 + .1, w - .2, h / 3 - .2), 48, 68, PINK, .1) for i in (2, 1, 0))
    return (foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 48, '#ffe9ee', door=w / 2) + saws
        + s.thing('📐', cx, cy, 60, 34) + s.thing('🚧', x + .2, y - .1, 0, 16))


def cards(s, rect):
    x, y, w, h = rect
    cx, cy = middle(rect)
    return (foundation(s, rect) + s.box(x + .3, y + .3, w - .6, h - .6, 4, 30, RED)
        + s.on_right(x + .3, y + .3, 30, plate(14, 0, 7, 26, 0, GOLD, width=1))
        + s.on_left(x + .3, y + h - .3, 30, plate(14, 0, 7, 26, 0, GOLD, width=1)) + s.box(x + .15, y + .15, w - .3, h - .3, 30, 37, RED)
        + s.ground(cx - .22, y + .15, .44, h - .3, GOLD, 37) + s.ground(x + .15, cy - .22, w - .3, .44, GOLD, 37)
        + s.thing('🎀', cx, cy, 33, 27))


# --- across the road ---

def union(s, rect):
    x, y, w, h = rect
    cx, cy = middle(rect)
    steps = foundation(s, rect) + s.box(x + .3, y + .3, w - .6, h - .6, 4, 8, CREAM, shine=False)
    core = walls(s, (x + 1.3, y + 1.3, w - 2.3, h - 2.3), 72, '#fff3da', 8, door=(w - 2.3) / 2, door_colour=AMBER)
    pillars = (''.join(column(s, x + .9, y + .9 + i * (h - 1.8) / 4, 8, 72) for i in range(4, 0, -1))
        + ''.join(column(s, x + .9 + i * (w - 1.8) / 4, y + .9, 8, 72) for i in range(4, -1, -1)))
    roof = s.box(x + .2, y + .2, w - .4, h - .4, 72, 82, AMBER) + tent_roof(s, (x + .6, y + .6, w - 1.2, h - 1.2), 82, 118, AMBER, 0)
    return steps + core + pillars + roof + flag(s, cx, cy, 116, RED, 34) + medallion(s, cx - w * .22, cy - h * .22, 106, '🤝', GOLD, 24)


def union_quests(s, rect):
    """A little town hall: whoever rings its bell has news."""
    x, y, w, h = rect
    cx, cy = middle(rect)
    tower = cx - .75, cy - .75, 1.5, 1.5
    return (foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 42, CREAM, door=w / 2) + gable_roof(s, rect, 42, 68, GREEN)
        + walls(s, tower, 84, '#fff3da', 58, windows=False) + s.on_right(tower[0], tower[1], 82, plate(6, 3, 12, 15, 6, DARK, width=1.3) + glyph('🔔', 12, 10, 11))
        + tent_roof(s, tower, 84, 104, GREEN, .3) + medallion(s, cx, y, 40, '📜', GREEN, 11))


def tournament(s, rect, closed=False):
    """A round arena; the wings of its gate are a picture of their own. While nobody competes, its seats are empty."""
    cx, cy = middle(rect)
    px, py = s.at(cx, cy)
    tall, rx, ry = 64, 98, 46
    # Around the wall: 0 is its right end, 90 the gate. All that is on it bends with it.
    on_wall = lambda a, z: f'{px + rx * cos(radians(a)):.1f},{py - 8 + ry * sin(radians(a)) - z:.1f}'
    band = lambda a, b, low, high: 'M' + ' L'.join([on_wall(a + (b - a) * i / 12, low) for i in range(13)] + [on_wall(b + (a - b) * i / 12, high) for i in range(13)]) + 'Z'
    arch = lambda a, half, low, high: 'M' + ' L'.join(on_wall(a + half * x, low + (high - low) * z) for x, z in (
        (-1, 0), (-1, .68), (-.86, .83), (-.5, .95), (0, 1), (.5, .95), (.86, .83), (1, .68), (1, 0))) + 'Z'
    wall = (fall('round', '#ffe9cf', '#ffe0c0', '#f0bf9d', across=True).replace('x2="1"', 'x1="1" x2="0"').replace('x1="0" ', '', 1)
        + path(f'M{px - rx},{py - tall} V{py - 8} A{rx},{ry} 0 0,0 {px + rx},{py - 8} V{py - tall}Z', 'url(#round)', width=2) + path(band(0, 180, 0, 6), '#d9b08f', width=1.3))
    arches = ''.join(path(arch(a, 6.6, 6, 37), '#fff6e4', width=1.3) + path(arch(a, 4.8, 6, 34), '#8f7fb0' if closed else '#5f6fa8', 'none', 0) for a in (16, 33, 50, 130, 147, 164))
    gate = path(arch(90, 19, 0, 47), '#fff6e4', width=1.8) + path(arch(90, 15, 0, 42), '#5a4a6a', width=1.4)
    pennants = ''.join(path(f'M{on_wall(a, 55)} L{on_wall(a + 4.4, 55)} L{on_wall(a + 2.2, 46)}Z', c, width=.9) for a, c in ((a, (RED, GOLD, BLUE, GREEN)[i % 4]) for i, a in enumerate(range(3, 175, 5))))
    rings = ((0, 0, WHITE if is_snowy(s) else ORANGE), (9, 1, '#fff3da'), (22, 5, shade(ORANGE, 1.25)), (35, 10, '#fff3da'), (48, 15, '#f2d79b'))
    bowl = ''.join(oval(px, py - tall + down, rx - inside, ry - inside * .52 - down * .5, colour, OUTLINE, 2 if not inside else 1.2) for inside, down, colour in rings)
    field = (oval(px, py - tall + 15, 40, 11, 'none', '#ffffff', 1.8) + path(f'M{px},{py - tall + 3.6} V{py - tall + 26}', stroke='#ffffff', width=1.8)
        + s.tube(cx, cy, 13, tall - 16, tall - 8, '#ffffff') + s.thing('🏆', cx, cy, tall - 10, 31))
    skins, hair, coats = ('#ffdcc0', '#c98f66', '#f2c29a', '#8d5a3c'), ('#5b4636', '#e2a24a', '#3d3a4f', '#b9653f', '#cfd0da'), (RED, BLUE, GOLD, GREEN, PINK, VIOLET)
    def guest(i, a, inside, down):
        x, y = px + (rx - inside) * cos(radians(a)), py - tall + down + (ry - inside * .52 - down * .5) * sin(radians(a))
        return (oval(round(x, 1), round(y + 1, 1), 4.3, 3.6, coats[i * 5 % 6], OUTLINE, .9) + disc(round(x, 1), round(y - 5, 1), 3.7, hair[i * 3 % 5], width=.9)
            + disc(round(x, 1), round(y - 4.2, 1), 2.5, skins[i * 7 % 4], 'none', 0))
    crowd = '' if closed else ''.join(guest(i + row, a, inside, down) for row, (inside, down, first, step) in enumerate(((17, 3, 196, 11), (30, 7.5, 201, 12.6))) for i, a in enumerate(
        first + step * k for k in range(int((540 - 2 * first) / step) + 1)))
    def on_rim(a, colour):
        x, y = (rx - 4) * cos(radians(a)) / 16, (ry - 2) * sin(radians(a)) / 8
        return flag(s, cx + (x - y) / 2, cy - (x + y) / 2, tall, colour, 30)
    flags = ''.join(on_rim(a, colour) for a, colour in ((270, BLUE), (228, GOLD), (312, PINK), (199, RED), (341, GREEN)))
    return (oval(px - 4, py + 2, rx + 8, ry + 5, '#2b2b4a', fill_opacity=.2) + wall + arches + gate + pennants + bowl + flags + crowd + field)


def daily_login(s, rect):
    x, y, w, h = rect
    sheet_ = (plate(0, 0, 50, 44, 4, '#ffffff', width=1.7) + plate(0, 0, 50, 12, 4, RED, width=1.5)
        + ''.join(plate(5 + i % 4 * 10.6, 16 + i // 4 * 9, 8, 7, 1.6, GOLD if i < 5 else '#e6e9f2', width=.8) for i in range(12))
        + path('M12,-4 V5 M38,-4 V5', width=3.4))
    return (foundation(s, rect, '#e9dcf7') + s.box(x + .4, y + 1.6, w - .8, h - 2.2, 4, 22, VIOLET)
        + s.box(x + .5, y + 2, w - 1, .4, 22, 66, WOOD, shine=False) + s.on_right(x + .55, y + 2, 68, sheet_)
        + s.thing('🎁', x + w - .9, y + .9, 4, 24))


def season_pass(s, rect):
    x, y, w, h = rect
    ticket = s.on_right(x + .4, y + .3, 52,
        path('M2,2 H46 V9 a4,4 0 0,0 0,8 V24 H2 V17 a4,4 0 0,0 0,-8Z', GOLD, width=1.6)
        + polygon(star_points(18, 13, 8, .5), '#ffffff', width=1.1) + path('M32,5 V21', width=1.2, stroke_dasharray='3 3'))
    return (foundation(s, rect) + walls(s, (x + .4, y + .3, w - .8, h - .7), 56, '#dff2ee', windows=False)
        + s.on_right(x + .4, y + .3, 26, plate(12, 0, 28, 14, 2, GLASS, width=1.3) + plate(9, 13, 34, 4, 1, WOOD, width=1.2)) + ticket
        + tent_roof(s, (x + .3, y + .2, w - .6, h - .5), 56, 80, TEAL, .3) + flag(s, *middle(rect), 78, GOLD, 20))


def garage(s, rect):
    x, y, w, h = rect
    gate = s.on_right(x + .2, y + .2, 42,
        plate(10, 4, 48, 33, 2, DARK, width=1.5) + ''.join(path(f'M10,{9 + i * 5} H58', stroke='#6b6f92', width=1.4) for i in range(3))
        + glyph('🚗', 34, 27, 24))
    return (foundation(s, rect) + walls(s, (x + .2, y + .2, w - .4, h - .4), 48, CREAM, windows=False) + gate
        + s.on_left(x + .2, y + h - .2, 44, ''.join(window(8 + i * 24, 6, 18) for i in range(3))) + flat_roof(s, rect, 48, BLUE)
        # What it is for stands on its roof.
        + s.box(x + w / 2 - 1, y + h / 2 - 1, 2, 2, 57, 61, GOLD) + s.thing('🚗', *middle(rect), 60, 40))


# --- boards and boxes in front of the hospital ---

LINES = lambda x, y, n, w, c='#b9bccb': ''.join(path(f'M{x},{y + i * 7} h{w - (i % 2) * 8}', stroke=c, width=2.2) for i in range(n))


def quota(s, rect, empty=False):
    x, y, w, h = rect
    face = plate(0, 0, 52, 40, 4, RED if empty else GREEN, width=1.7) + plate(4, 4, 44, 32, 3, '#2f2b45', width=1.2)
    return (foundation(s, rect) + s.box(x + .3, y + .3, w - .6, h - .6, 4, 44, CREAM, shine=False)
        + s.on_right(x + .3, y + .3, 34, plate(6, 0, 24, 14, 2, GLASS, width=1.3) + plate(3, 13, 30, 4, 1, WOOD, width=1.2))
        + awning(s, x + .3, y + .3, w - .6, 46, RED if empty else ORANGE, .6, 6)
        + flat_roof(s, (x + .3, y + .3, w - .6, h - .6), 44, ORANGE, .15) + s.on_left(x + .4, y + h - .4, 98, face)
        + s.box(x + .6, y + h - 1.5, .2, .2, 53, 58, WOOD, shine=False))


def goals(s, rect, ready=False):
    """The sun has faded it until there is something to reach."""
    x, y, w, h = rect
    drawing = board(s, x + 1, y + 1.2, 4, 26, 62, BLUE,
        glyph('🎯', 17, 18, 21) + LINES(33, 10, 3, 24) + (disc(56, 6, 8, RED, '#ffffff', 2) if ready else ''))
    return drawing if ready else calm(drawing, '#f3e6cc')


def quests(s, rect):
    """The papers that hang there are pictures of their own: daily.py has them."""
    x, y, w, h = rect
    return board(s, x + .9, y + .3, 3.9, 22, 54, PINK, '')


def closed_board(s, rect):
    x, y, w, h = rect
    return (s.spot(x + 1.2, y + 1.2, 18)
        + s.on_left(x + 1, y + 2.8, 44,
            path('M6,30 L2,44 M36,30 L40,44', width=4.4) + plate(0, 0, 42, 32, 4, RED, width=1.8)
            + plate(4, 4, 34, 24, 3, '#fffaf0', width=1.1) + glyph('🌙', 21, 16, 18)))


def on_name_plate(s, rect, drawing):
    """It is 250 points long and 42 high."""
    return s.on_left(rect[0] + .6, rect[1] + 16, 66, drawing)


def name_plate(s, rect, hedge_only=False):
    """The game writes the hospital's name on the bright field."""
    x, y, w, h = rect
    face = (plate(0, 0, 250, 42, 7, TEAL, width=2.2) + plate(6, 6, 238, 30, 5, '#fffaf0', shade(TEAL, .8), 1.4)
        + path('M18,11 h8 v6 h6 v8 h-6 v6 h-8 v-6 h-6 v-8 h6Z', RED, width=1.5))
    hedge = green.hedge(s.at(x + .2, y + 16.3), s.at(x + .2, y + .2), *((HEDGE, 14, .9, WHITE) if is_snowy(s) else ('#7cc463', 14, .9)))
    if hedge_only:
        return hedge
    snow = s.cap(x + .4, y, .3, 16, 66, 2.6) if is_snowy(s) else ''
    if snow:
        face += ''.join(bulb(8 + 13 * i, y, (GOLD, RED, GEM, GREEN)[i % 4], 2.2) for i in range(19) for y in ((3.4, 39) if i not in (0, 18) else (3.4, 15, 27, 39)))
    return (''.join(s.box(x + .7, j, .4, .4, 0, 63, '#ffffff', shine=False) for j in (y + 15.6, y + 8, y + .4))
        + on_name_plate(s, rect, face) + snow + hedge)


def mailbox(s, rect, state='empty'):
    """A barrel on a post, its door to the lower right; the flag is up while a letter waits."""
    cx, cy = middle(rect)
    colour = '#c9bfe0' if state == 'read' else VIOLET
    r, y, low, side = .78, cy - 1, 25, 36
    arch = [(-r, low), *((-r * cos(radians(15 * a)), side + 13 * sin(radians(15 * a))) for a in range(13)), (r, low)]
    near, far = ([s.at(cx + x, end, z) for x, z in arch] for end in (y, y + 1.9))
    seen = 10       # from there on it falls away behind
    strips = ''
    for k in range(seen):
        tone = shade(colour, .8 + .055 * k)
        strips += polygon([near[k], near[k + 1], far[k + 1], far[k]], tone, tone, .6)
    rim = polygon([*far[:seen + 1], *near[seen::-1]], 'none', width=1.8)
    door = [s.at(cx + x * .76, y, side + (z - side) * .76) for x, z in arch]
    if is_snowy(s):
        rim += blanket(far[4:seen + 1], near[seen:3:-1], .9)
    front = polygon(near, shade(colour, 1.12), width=1.8) + polygon(door, shade(colour, 1.42), width=1.2)
    slot = s.on_right(cx - .42, y, 38, plate(0, 0, 13.4, 3, 1.4, OUTLINE, 'none', 0))
    letter = s.on_right(cx - .36, y, 38.5, plate(0, 0, 11.6, 9, 1, '#ffffff', width=1.2) + path('M.6,.8 l5.2,4 l5.2,-4', width=1.1)) if state == 'new' else ''
    knob = s.on_right(cx, y, 30, disc(0, 0, 1.5, GOLD, width=1))
    flag = s.on_left(cx - r, y + 1.4, 36, path('M0,0 V-17 H-10 V-10 H0', RED, width=1.4) if state == 'new' else path('M0,0 H14 V6 H6 V0', RED, width=1.4)) + disc(
        *(round(v, 1) for v in s.at(cx - r, y + 1.4, 36)), 1.6, METAL, width=1)
    return (s.spot(cx, cy, 17) + s.box(cx - .16, cy - .16, .32, .32, 0, low + 2, WOOD, shine=False) + strips + rim + front + slot + letter + (knob if state != 'new' else '') + flag)


def environment(s, rect):
    """The game writes the number of patients on it, and hangs a lamp beside the plant and the stove."""
    x, y, w, h = rect
    return board(s, x + 1, y + .4, 3.9, 16, 67, GREEN,
        plate(6, 6, 50, 18, 3, '#e4f3e2', 'none', 0) + glyph('🤒', 15, 15, 15) + glyph('🪴', 13, 36, 16) + glyph('🔥', 39, 36, 15))


# The lamps: how good it is, from 1 to 4, at a glance and by the face.
for grade, (colour, mouth) in enumerate(((RED, 'M6,13 Q9,8 12,13'), (ORANGE, 'M6,12.4 Q9,10 12,12.4'), (GOLD, 'M6,11 Q9,13.4 12,11'), (GREEN, 'M5.4,10 Q9,16 12.6,10')), 1):
    picture(f'status_board/scene_status_{grade}', 18, 28,
        f'<g transform="matrix(1,.5,0,1,0,0)">{disc(9, 9.4, 7.4, colour, width=1.5)}{disc(6.4, 7.2, 1, OUTLINE, "none", 0)}{disc(11.6, 7.2, 1, OUTLINE, "none", 0)}{path(mouth, width=1.5)}</g>')


def calendar(s, rect):
    x, y, w, h = rect
    return board(s, x + 1, y + .6, 6.6, 20, 62, ORANGE, plate(6, 7, 94, 10, 2, shade(ORANGE, 1.4), 'none', 0))


building('research', 'images/research_building', research)
building('ExpCabinet', 'donateandexp/archives_main', archive, zoom=.93)
# Larger, for their window.
for name, draw, *full in (('archives', archive), *((f'donationbox_large_{full}', donation, full) for full in range(1, 7))):
    picture(f'donateandexp/{name}' + ('_large' if not full else ''), 256, 224,
        lambda draw=draw, full=full: f'<g transform="scale(1.9) translate(4,6)">{draw(*site("DonatedCase")[:2], *full)}</g>')
# The column of light beside the books shows how much the cabinet holds: the glass, what rises in it, and the book below.
picture('donateandexp/exp_collect_bg', 34, 84, plate(8, 3, 18, 66, 9, '#e4e9f6', width=2) + path('M13,12 V52', stroke='#ffffff', width=3) + disc(17, 68, 14, '#fff7ea', width=2))
picture('donateandexp/exp_collect_progress', 12, 54, plate(.5, .5, 11, 53, 5.5, GEM, 'none', 0) + plate(2, 3, 3, 48, 1.5, '#ffffff', 'none', 0, fill_opacity=.55))
picture('donateandexp/exp_collect_cover', 34, 84, glyph('📘', 17, 68, 17))
building('expchange', 'expchange/expchange_scene', exchange, zoom=.95)
building('DonatedCase', 'donateandexp/donationbox_model_1', donation,
    *((f'donateandexp/donationbox_model_{full}', full) for full in range(2, 7)), zoom=.88, up=-2)
building('gb_house', 'img/lucky_slots', lucky_wheel, zoom=.72, up=-4)
sheet('quest/lucky_slots',
    lambda: [(f'lucky_slots_{i + 1:04d}', *site('gb_house')[2], drawn('gb_house', turning, .72, -4, i)) for i in range(8)])
building('ranking', 'img/ranking', leaderboard, zoom=.86, up=-3)
building('helicopter', 'images/plane/helicopter_normal', helicopter, ('images/plane/helicopter_open', True),
    ('images/plane/helicopter_pad', True, 'pad'), ('images/plane/helicopter_flying', True, 'flying'), zoom=.66)
building('eliteshop', 'img/eliteshop_scene', officers, zoom=.97)
building('expansionshop', 'expansion_store/expansionshop', expansions, zoom=.93, up=3)
building('christmas', 'summer/2022_summer_entry', summer)
building('building', 'bulding/building_room', editor, zoom=.97)
building('monthcard', 'card/gift_box_finish', cards, zoom=.94, up=3)
building('union_building', 'task/union_building', union)
building('task_building', 'task/task_building', union_quests, zoom=.95)
building('jjc_spawn', 'jjc/jjcrukou_start', tournament, ('jjc/jjcrukou_End', True), zoom=.97)
building('dailylogin', 'dailylogin/dailylogin_entrance', daily_login, zoom=.88, up=-4)
building('superpass', 'superpass/super_entry', season_pass, zoom=.78, up=-3)
building('parkinglot', 'vehicles/parkinglot_entry', garage, zoom=.97)
building('patient_quantity', 'limit/patients_quantity_normal', quota, ('limit/patients_quantity_empty', True), zoom=.82, up=5)
building('mainquest', 'img/goals_inactivated', goals, ('img/goals_activated', True), zoom=.98, up=-2)
building('quest_board', 'images/quest_board', quests, zoom=.78, up=-2)
building('closeboard', 'img/closed_board', closed_board, zoom=.92)
building('namestone', 'img/hospital_card', name_plate, ('img/hospital_card_hedge', True), zoom=.95, up=-7)
building('mailbox', 'mailbox/mailbox_empty', mailbox, ('mailbox/mailbox_new', 'new'), ('mailbox/mailbox_read', 'read'))
building('statusboard', 'status_board/scene_statusboard', environment, zoom=.92, up=0)
building('time', 'time/calendar_board', calendar, zoom=.88, up=-1)

for group in COMING:
    wide, high = ENTRIES[group].size
    picture(f'shadow/{group}', wide + 2 * WIDER, high + 2 * WIDER, lambda group=group: sun.shade(f'<g transform="translate({WIDER},{WIDER})">{shadow(group)}</g>'))

# The game hangs it 30 points below the arena's middle: the door itself is lower still.
picture('jjc/jjcrukou_start_door', 64, 102, '<g transform="translate(6,52) scale(.82)">'
        + path('M4,58 V24 Q32,-10 60,24 V58 Q32,64 4,58Z', '#8b5a3c', width=2.2)
        + path('M32,8 V61 M12,20 V59 M52,20 V59', stroke='#5a3a28', width=1.8)
        + disc(26, 38, 2.6, GOLD, width=1) + disc(38, 38, 2.6, GOLD, width=1) + '</g>')
