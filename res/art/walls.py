"""What a room is made of before anything stands in it: floor, walls and doors, in its own colour or in a wallpaper.

The near walls are low, so that one looks in. The far ones are a solid band with glass above it, and end below the chin of whoever waits
behind them. Each frame is as large as the room's picture, and so at the same place: `back` is the floor and the far walls, `front` the
near ones. A door is drawn in the middle of the far left wall (`door_far`) and of the near right one (`door_near`); the game moves it along
its wall, and mirrors it for the walls on the other side.
"""
from collections import namedtuple

from studio.easel import picture, sheet
from studio.furniture import plant
from studio.ink import (AMBER, BLUE, GEM, GREEN, INDIGO, LEAF, ORANGE, OUTLINE, PINK, RED, SHADOW, TEAL, VIOLET, calm, disc, fall, mix, oval, path, plate,
    polygon, shade, tone, vivid)
from studio.iso import Space

HEADROOM = 84                   # points of a room's picture above the far corner of its floor
TILES = 10                      # every room that has walls
HIGH, LOW, CAP = 40, 12, 5
BAND = 21                       # of the far walls: what is solid
GLASS = .1                      # how much of what is behind it the colour hides
SIGN, SIGN_SIZE, SIGN_LOW = (50, 36), .76, 5
INLAY = .7, .91                 # the line around a floor, in tiles from the walls

# What every new room wears: the colour by which its kind is known, soft enough for white coats to stand out before it.
COLOURS = {name: vivid(colour, 1.27) for name, colour in {
    'sky': BLUE, 'indigo': INDIGO, 'violet': VIOLET, 'rose': PINK, 'leaf': LEAF, 'teal': TEAL, 'amber': AMBER, 'night': '#5f6fb8', 'mint': GREEN,
    'coral': RED, 'gold': '#f0c23e', 'clay': '#cd7b50', 'bamboo': '#d6a05c', 'slime': '#7ccf5f', 'aqua': GEM, 'orange': ORANGE}.items()}
Paper = namedtuple('Paper', 'wall band light dark')     # `light` and `dark`: the tiles of the floor
# A room's own floor is plain, and of one tone with what the room lays on it.
PAPERS = {name: Paper(tone(colour, 226), colour, *2 * (mix(tone(colour, 198), colour, .25), ))
    for name, colour in COLOURS.items()} | {
    'yellow': Paper('#fff3c9', '#f0b440', '#fbf0d2', '#f5e3b0'), 'purple': Paper('#f1e9fb', '#a684d8', '#efe8f8', '#e2d6f2'),
    'red': Paper('#ffe6ea', '#e87a8e', '#fbe9ec', '#f5d6dc'), 'green': Paper('#e9f7e2', '#78bf62', '#ebf5e4', '#d9ebcf'),
    'touming': Paper('#d5f0fa', '#64b5d8', '#eef6f9', '#dcecf3'), 'forest': Paper('#d9a973', '#7fae5a', '#e6cda4', '#dbbd8e'),
    'blue': Paper('#cfe2fa', '#6f9be0', '#e8eff9', '#d5e2f4')}


def scattered(motif, colour):
    """In rows, each between those of the next: `motif` is a path around its middle."""
    return lambda x: ''.join(path(motif, colour, 'none', 0, transform=f'translate({x + along},{down})') for along, down in ((4, 6), (12, 14)))


HEART, DROP = 'M0,4.2 C-6,0 -5,-4.2 -2.4,-4.2 Q0,-4.2 0,-1.8 Q0,-4.2 2.4,-4.2 C5,-4.2 6,0 0,4.2Z', 'M0,5 Q-5.4,1 0,-5 Q5.4,1 0,5Z'
DOT, CLOUD = 'M-2.6,0 a2.6,2.6 0 1,0 5.2,0 a2.6,2.6 0 1,0 -5.2,0Z', 'M-5.4,2.4 Q-6,-1 -2.8,-1.2 Q-1,-4.4 1.8,-1.8 Q5.6,-2 5.2,2.4Z'
# On the band, in points down from its edge.
PRINTS = {'yellow': lambda x: path(f'M{x + 8},0 V{BAND}', stroke='#ffdc7d', width=7, stroke_linecap='butt')
    + path(f'M{x},0 V{BAND}', stroke='#ffffff', width=1.2, stroke_linecap='butt'),
    'purple': scattered(DOT, '#cbb2f0'), 'red': scattered(HEART, '#ffafbd'), 'green': scattered(DROP, '#b4dda0'),
    'touming': lambda x: path(f'M{x},0 V{BAND} M{x + 4},15 L{x + 12},5', stroke='#ffffff', width=1.6),
    'forest': lambda x: path(f'M{x},0 V{BAND}', stroke='#b5834f', width=1.2) + path(f'M{x + 5},4 v6 M{x + 10},10 v5', stroke='#c4935f', width=1.2),
    'blue': scattered(CLOUD, '#ffffff')}

ROOM = Space(TILES * 16, TILES * 16 + HEADROOM)


# --- walls ---

def papered(word, length, light):
    """The solid band of a high wall, in points along it and down from its edge; `light` is 1 where the sun falls."""
    paper = PAPERS[word]
    wall = mix(paper.wall, paper.band, 0 if word in PRINTS else .5)
    prints = ''.join(PRINTS[word](x * 16) for x in range(length // 16)) if word in PRINTS else ''
    return (plate(0, 0, length, BAND, 0, shade(wall, light), 'none', 0) + f'<g opacity="{light * .8:.2f}">{prints}</g>'
        + path(f'M0,{BAND - 1.6} H{length}', stroke=shade(paper.band, light * .86), width=3.2, stroke_linecap='butt')
        + path(f'M0,.9 H{length}', stroke=mix(wall, '#ffffff', .4), width=1.8, stroke_linecap='butt'))


def pane(word, length, light):
    """The glass above it, nearly clear: there may be several of them before somebody."""
    high = HIGH - BAND
    gleams = ''.join(path(f'M{x},{high} L{x + high * .7:.0f},0 h{wide} L{x + wide},{high}Z', '#ffffff', 'none', 0, fill_opacity=.09 * light)
        for x, wide in ((14, 12), (31, 4), (length * .62, 14)) if x + high * .7 + wide < length)
    return plate(0, 0, length, high, 0, shade(mix('#ffffff', PAPERS[word].band, .55), light), 'none', 0, fill_opacity=GLASS) + gleams


def far_wall(word, side, s=ROOM, tiles=TILES):
    start, lean, light = ((0, tiles), -.5, 1) if side == 'l' else ((tiles, tiles), .5, .92)
    px, py = s.at(*start, HIGH)
    length = tiles * 16
    band = f'<g transform="translate(0,{HIGH - BAND})">{papered(word, length, light)}</g>'
    return f'<g transform="matrix(1,{lean},0,1,{px},{py})">{pane(word, length, light)}{band}</g>'


def dusk(colour, s=ROOM):
    """The light comes from above: the floor gets darker towards the far walls."""
    long, deep = TILES * 16, 16
    fades = fall('back', colour + '66', colour + '00') + fall('aside', colour + '00', colour + '66', across=True)
    return (fades + s.on_top(0, TILES, 0, plate(0, 0, long, deep, 0, 'url(#back)', 'none', 0))
        + s.on_top(TILES - deep / 16, TILES, 0, plate(0, 0, deep, long, 0, 'url(#aside)', 'none', 0)))


def ring(fill, outer, inner, **more):
    """On the floor, so many tiles from the walls."""
    corners = ' '.join('M' + ' L'.join('%.1f,%.1f' % ROOM.at(x, y) for x, y in ((a, a), (TILES - a, a), (TILES - a, TILES - a), (a, TILES - a))) + 'Z'
        for a in (outer, inner))
    return path(corners, fill, 'none', 0, fill_rule='evenodd', **more)


def pool(colour, middle, s=ROOM):
    """On the floor, where the light from the upper right falls; `middle` is how thick it lies there."""
    px, py = s.at(5.4, 4.6)
    fade = ''.join(f'<stop offset="{at}" stop-color="{colour}" stop-opacity="{part * middle:.2f}"/>' for at, part in ((0, 1), (.55, .7), (1, 0)))
    return f'<radialGradient id="pool">{fade}</radialGradient>' + oval(px, py, 144, 72, 'url(#pool)')


def lights(s=ROOM):
    """What comes on while somebody is treated: the line around the floor, and the lamp over each door."""
    size = TILES * 32, TILES * 16 + HEADROOM
    yield 'lit_floor', *size, pool('#fffaea', .58) + ring('#ffffff', *INLAY)
    for name, y in (('far', TILES), ('near', 0)):
        yield f'lit_door_{name}', *size, calm(lamp(y, '#ffe68a', .6))


sheet('room/lights', lights)


def on_band(drawing, s=ROOM):
    """A room's sign, drawn as large as `SIGN`: it ends below the chin of whoever stands behind the wall."""
    return s.on_left(TILES, 9.5, SIGN_LOW + SIGN[1] * SIGN_SIZE, f'<g transform="scale({SIGN_SIZE})">{drawing}</g>')


def near_wall(word, side, s=ROOM, tiles=TILES):
    end, tone = ((tiles, 0), 1.14) if side == 'r' else ((0, tiles), .94)
    a, b, band = (0, 0), end, shade(PAPERS[word].band, tone)
    face = polygon([s.at(*a), s.at(*b), s.at(*b, LOW), s.at(*a, LOW)], band, width=1.4, fill_opacity=.72 if word == 'touming' else 1)
    foot = path('M%.0f,%.0f L%.0f,%.0f' % (*s.at(*a, 2.2), *s.at(*b, 2.2)), stroke=shade(band, .82), width=2.6, stroke_linecap='butt')
    return face + foot + polygon([s.at(*a, LOW), s.at(*b, LOW), s.at(*b, LOW + CAP), s.at(*a, LOW + CAP)], '#ffffff', width=1.3)


def floor(word, s=ROOM, tiles=TILES):
    paper = PAPERS[word]
    out = s.ground(0, 0, tiles, tiles, paper.light, width=0, stroke='none')
    for i in range(0, tiles, 2):
        for j in range(0, tiles, 2):
            if (i + j) // 2 % 2:
                out += s.ground(i, j, 2, 2, paper.dark, stroke='none', width=0)
            if word == 'forest':
                out += path('M%.0f,%.0f L%.0f,%.0f' % (*s.at(i, j + 1), *s.at(i + 2, j + 1)), stroke='#c9a672', width=1)
    shadow = ''.join(s.ground(tiles - deep, 0, deep, tiles - .35, SHADOW, stroke='none', width=0, fill_opacity=.08) for deep in (1.6, .8))
    shadow += s.ground(0, tiles - .35, tiles, .35, SHADOW, stroke='none', width=0, fill_opacity=.13)
    return out + shadow + s.ground(0, 0, tiles, tiles, 'none', width=1.6)


# --- doors: two leaves of glass that slide into their frame; frame 1 is open, frame 9 closed ---

DOOR = 48                       # three tiles of a wall


def lamp(y, colour, glow=0.0, s=ROOM):
    """On the door's left post."""
    place = s.at(3.14, y, 36.5)
    return disc(*place, 10, '#ffe08a', 'none', 0, fill_opacity=glow) + disc(*place, 4, colour, width=1.2)


def glass(x, width, top, high, strength):
    shine = (path(f'M{x + width * .28:.1f},{top + high * .5:.1f} L{x + width * .66:.1f},{top + high * .26:.1f}', stroke='#ffffff', width=2)
        if width > 9 else '')
    return plate(x, top, width, high, 1, '#cfeefa', width=1.2, fill_opacity=strength) + shine


def leaves(open_, inner, top, high, strength):
    width = (DOOR / 2 - inner) * (1 - .8 * open_)
    handles = (
        ''.join(path(f'M{x:.1f},{top + high * .5 - 3:.1f} v6', stroke=OUTLINE, width=1.8)
            for x in (inner + width - 3, DOOR - inner - width + 3)) if width > 8 else '')
    return glass(inner, width, top, high, strength) + glass(DOOR - inner - width, width, top, high, strength) + handles


def mat(s, x, y, colour):
    return (s.ground(x, y, 2.2, 1, shade(colour, .96), width=1.2)
        + s.ground(x + .2, y + .2, 1.8, .6, 'none', stroke='#ffffff', width=1.1, stroke_opacity=.8))


def door(word, open_, far, s=ROOM):
    """In the wall to the upper left or in that to the lower right: one looks over both, and knows both by their white caps and the mat."""
    frame, high = shade(PAPERS[word].band, 1.14), 30
    y = TILES if far else 0
    # Where the far wall's band would be, one sees the corridor's floor.
    corridor = plate(3, high - BAND, DOOR - 6, BAND, 0, '#e6ece0', 'none', 0) if far else ''
    posts = ''.join(plate(x, 0, 4.4, high, 1, frame, width=1.3) + plate(x - .8, -2.4, 6, 4, 1.4, '#ffffff', width=1.2)
        for x in (0, DOOR - 4.4))
    return mat(s, 3.4, y - 1.05, PAPERS[word].band) + s.on_right(3, y, high, corridor + leaves(open_, 4, 5, high - 6, .55) + posts) + lamp(y, '#a9adc2')


def ends(high, s=ROOM, tiles=TILES):
    """Where walls end at the edge of the picture, half of their outline would be lost."""
    return ''.join(path(f'M{x},{y} V{y - high}') for x, y in ((.7, s.at(0, tiles)[1]), (tiles * 32 - .7, s.at(tiles, 0)[1])))


def frames(word):
    wide, high = TILES * 32, TILES * 16 + HEADROOM
    yield f'{word}_back', wide, high, floor(word) + far_wall(word, 'l') + far_wall(word, 'b') + ends(BAND)
    yield f'{word}_front', wide, high, near_wall(word, 'f') + near_wall(word, 'r') + ends(LOW + CAP)
    for name, far in (('far', True), ('near', False)):
        for i in range(9):
            yield f'{word}_door_{name}_{i + 1:04}', wide, high, door(word, 1 - round(i / 2) / 4, far)


for word in PAPERS:
    sheet(f'ui/ui_building/wall/wall_keshi_{word}', lambda word=word: [(*frame, calm(drawing)) for *frame, drawing in frames(word)])


def pin(colour, sign):
    """It points at a place on the map."""
    drop = 'M28,64 C24,54 6,46 6,27 A22,22 0 1,1 50,27 C50,46 32,54 28,64Z'
    return (path(drop, shade(colour, .72), width=2.4) + path(drop.replace('M28,64', 'M28,61'), colour, width=2.2)
        + path('M12,20 Q17,9 29,9', stroke='#ffffff', width=3, stroke_opacity=.65) + sign)


def choose_door():
    """Over each place where a door can be."""
    door = (plate(18, 14, 20, 25, 1.6, '#ffffff', width=1.8) + plate(21, 17, 6.4, 22, .8, '#cfeefa', width=1.2)
        + plate(28.6, 17, 6.4, 22, .8, '#cfeefa', width=1.2))
    return pin(GREEN, door)


def put_back():
    """Where something was lifted, and can return to."""
    arrow = 'M18,23 H32 A7.5,7.5 0 0,1 32,38 H23 M25,15.5 L17.5,23 L25,30.5'
    return pin('#ffffff', path(arrow, width=4.6))


picture('room/choose_door', 56, 68, choose_door())
picture('room/put_back', 56, 68, put_back())


def sample(word):
    """A corner of a room, for the picker of wallpapers."""
    s = Space(65, 134)
    return floor(word, s, 4) + far_wall(word, 'l', s, 4) + far_wall(word, 'b', s, 4) + plant(s, 2.6, .4, .8)


for i, word in enumerate(('teal', 'yellow', 'purple', 'red', 'green', 'touming', 'forest', 'blue')):
    picture(f'img/wallpaper_{i + 1}', 104, 110, lambda word=word: f'<g transform="scale(.8)">{sample(word)}</g>')


def cast_shadow():
    """What a whole room throws on the ground to its lower left; its far wall is high, and reaches farther."""
    s = Space(204, 82)
    def fall(low, high):
        return polygon([s.at(*tile) for tile in ((0, 0), (-low, 0), (-low, 8.7), (-high, 9.3), (-high, TILES), (0, TILES))], SHADOW, 'none', 0,
            fill_opacity=.13)
    return fall(1, 2.6) + fall(.6, 2)


picture('room/cast_shadow', 206, 92, cast_shadow)
