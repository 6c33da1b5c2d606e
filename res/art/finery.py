"""What a room gains with its levels: one piece for each, the same for every kind of room and every wallpaper.

They hang on the walls and stand on their posts, where neither furniture nor people are. A piece for the wall is see-through where it
covers much, so that each room keeps its colour.
"""
from studio.easel import sheet, text
from studio.ink import (GOLD, GREEN, LEAF, OUTLINE, PINK, RED, SHADOW, calm, disc, mix, oval, path, plate, polygon, shade, star_points)
from walls import CAP, HEADROOM, HIGH, LOW, ROOM, TILES

LONG = TILES * 16
OAK, BRASS, CLAY, LINEN, VELVET = '#d09a66', '#f2c75c', '#e39a5f', '#fffaf0', '#d2687a'
WINDOWS = ((.7, 'l'), (7.4, 'l'), (2.4, 'b'))


def on_wall(side, at, z, drawing):
    """Flat on a far wall, `at` and `z` its upper left corner."""
    return ROOM.on_right(at, TILES, z, drawing) if side == 'l' else ROOM.on_left(TILES, at, z, drawing)


def both(draw):
    """All along the far walls; the right one lies in the shade."""
    return on_wall('l', 0, HIGH, draw(1)) + on_wall('b', TILES, HIGH, draw(.92))


def by_windows(z, draw):
    return ''.join(on_wall(side, at, z, draw(1 if side == 'l' else .94)) for at, side in WINDOWS)


# --- on the far walls ---

def frame(wide, high, colour, inside):
    return (plate(1.4, 2, wide, high, 1, SHADOW, 'none', 0, fill_opacity=.16) + plate(0, 0, wide, high, 1.2, colour, width=1.4)
        + plate(2.6, 2.6, wide - 5.2, high - 5.2, .5, '#fffdf6', shade(colour, .7), .8) + inside)


def diploma(colour):
    return on_wall('l', 3.6, 53, frame(29, 22, colour, path('M7,8 H22 M6,12 H17', stroke='#8f8aa6', width=1.5) + disc(21, 14.6, 3, RED, width=1)))


def painting():
    hills = (plate(3, 3, 34, 20, .4, '#bfe6f5', 'none', 0) + disc(29, 8.6, 3.2, GOLD, 'none', 0)
        + path('M3,16 Q11,6 20,14 T37,13 V23 H3Z', LEAF, 'none', 0) + path('M3,20 Q16,14 37,20 V23 H3Z', '#5fae6b', 'none', 0))
    return on_wall('b', 5.75, 54, frame(40, 26, BRASS, hills))


def rail(colour):
    """Where chairs would touch the wall, and at its foot."""
    return both(lambda light: ''.join(plate(0, y, LONG, high, 0, shade(colour, light), width=1.1)
        + path(f'M1,{y + 1.5} H{LONG - 1}', stroke='#ffffff', width=1, stroke_opacity=.5) for y, high in ((HIGH - 23, 5.4), (HIGH - 4.6, 4.6))))


def panels(colour):
    """Raised fields in the paint that is there."""
    return both(lambda light: ''.join(plate(x + 3, HIGH - 15.4, 26, 8.6, .8, '#ffffff', shade(colour, light), 1.3, fill_opacity=.36 * light)
        for x in range(0, LONG, 32)))


def lamps(globes):
    """Between windows and doors; they light the wall."""
    glow = ''.join(oval(0, -2, r, r * 1.1, '#ffe79a', fill_opacity=.16) for r in (17, 13, 9))
    shades = ''.join(path(f'M{x - 4.4},4 L{x - 2.8},-6 H{x + 2.8} L{x + 4.4},4Z', '#fff3c4', width=1.3) for x in ((0, ), (-4.6, 4.6))[globes - 1])
    arm = path('M0,13 V4 M-2.6,13 H2.6', width=3.6) + path('M0,13 V4 M-2.6,13 H2.6', stroke=BRASS, width=1.8)
    return ''.join(on_wall(side, at, 45, glow + arm + shades) for side, at in (('l', 2.72), ('l', 6.72), ('b', 2.7), ('b', 6.42)))


# --- over windows, floor and furniture's shadows ---

def curtains(cloth, rod, long=0):
    def draw(light):
        wing = (path(f'M-1,-2 H9.6 Q9,9 2.8,17 L{4 + long / 4},{27 + long} H{-2.8 - long / 6} L-1.8,16Z', shade(cloth, light), width=1.3)
            + path('M2.4,0 Q2.6,9 .4,15 M6,0 Q5.6,7 2,13', stroke=shade(cloth, light * .84), width=1.1) + path('M-1.9,16.8 H2.9', stroke=rod, width=2.2))
        return (''.join(f'<g transform="translate({x},0) scale({k},1)">{wing}</g>' for x, k in ((-1.8, 1), (27.8, -1)))
            + path('M-5,-3 H31', width=3.8) + path('M-5,-3 H31', stroke=rod, width=2))
    return by_windows(53, draw)


def blossoms():
    """A box of flowers under each window."""
    def draw(light):
        leaves = ''.join(disc(x, 1, 3.6, shade(GREEN, light), shade(GREEN, .6), .8) for x in (3, 8.4, 13, 18, 23))
        flowers = ''.join(disc(x, y, 2.6, colour, width=.9)
            for x, y, colour in ((2.4, -1, PINK), (7.8, .4, '#ffffff'), (13, -1.6, GOLD), (18.4, .4, PINK), (23.8, -1, '#ffffff')))
        return leaves + flowers + plate(-1, 2.8, 28, 5.6, 1, shade(CLAY, light), width=1.3)
    return by_windows(31, draw)


def border():
    """Woven into the rug."""
    s = ROOM
    def ring(inset, colour, width, **more):
        return s.ground(inset, inset, TILES - 2 * inset, TILES - 2 * inset, 'none', stroke=colour, width=width, **more)
    corners = ''.join(s.ground(x - .42, y - .42, .84, .84, BRASS, stroke=shade(BRASS, .7), width=1.2) + s.ground(x - .16, y - .16, .32, .32, '#ffffff', stroke='none', width=0)
        for x in (1.5, TILES - 1.5) for y in (1.5, TILES - 1.5))
    return ring(1.5, '#ffffff', 7, stroke_opacity=.6) + ring(1.28, BRASS, 1.8) + ring(1.72, BRASS, 1.8) + corners


def inlay():
    """Stars in the floor around the rug."""
    s = ROOM
    ring = [(a, b) for a in range(1, TILES, 2) for b in (.5, TILES - .5)]
    return ''.join(s.ground(x - .24, y - .24, .48, .48, BRASS, stroke=shade(BRASS, .72), width=1) for spot in ring for x, y in (spot, spot[::-1]))


def top(colour):
    return both(lambda light: plate(0, -CAP, LONG, CAP, 0, shade(colour, light), width=1.3)
        + path(f'M2,{1.6 - CAP} H{LONG - 2}', stroke='#ffffff', width=1.2, stroke_opacity=.6))


def moulding():
    """Under the top."""
    return both(lambda light: plate(0, 0, LONG, 4.4, 0, shade(BRASS, light), shade(BRASS, .62), 1)
        + path(f'M1,1.6 H{LONG - 1}', stroke='#ffffff', width=1.1, stroke_opacity=.55))


def balls():
    """On the posts of the far walls."""
    def ball(x, y):
        px, py = ROOM.at(x, y, HIGH + CAP)
        px += 6 * ((x == 0) - (y == 0))
        return (plate(px - 4.4, py - 1.4, 8.8, 3.6, 1, shade(BRASS, .85), width=1.2) + disc(px, py - 6, 5.6, BRASS, width=1.5)
            + disc(px - 1.7, py - 7.8, 1.6, '#ffffff', 'none', 0))
    return ''.join(ball(*post) for post in ((0, TILES), (TILES, TILES), (TILES, 0)))


def crest():
    """Over the far corner: nothing is missing here."""
    px, py = ROOM.at(TILES, TILES, HIGH)
    laurel = ''.join(f'<g transform="rotate({turn}) translate(0,-13)">{oval(0, 0, 2.6, 4.8, "#78bf62", OUTLINE, 1.1)}</g>'
        for turn in (50, 75, 100, 125, 150, -50, -75, -100, -125, -150))
    return (f'<g transform="translate({px},{py - 6})">{laurel}' + disc(0, 0, 11.4, GOLD, width=1.8) + disc(0, 0, 8, '#ffe694', shade(GOLD, .75), 1.1)
        + polygon(star_points(0, 0, 6.4), '#ffffff', shade(GOLD, .6), 1.2) + '</g>')


# --- on the near walls ---

def near_top(colour):
    s = ROOM
    return ''.join(polygon([s.at(0, 0, LOW), s.at(*end, LOW), s.at(*end, LOW + CAP), s.at(0, 0, LOW + CAP)], shade(colour, light), width=1.3)
        for end, light in (((0, TILES), .95), ((TILES, 0), 1.1)))


def trees(pot):
    """Clipped round, on the posts."""
    def tree(x, y):
        px, py = ROOM.at(x, y, LOW + CAP)
        px, py = px + 9 * ((y > 0) - (x > 0)), py + (4.5 if x != y else 0)
        return (f'<g transform="translate({px},{py})">' + disc(0, -14, 8, '#78bf62', width=1.5) + path('M-4,-17 q2,-3.4 5.4,-3', stroke='#c5e89a', width=2)
            + path('M-5,-7 H5 L3.6,1 H-3.6Z', pot, width=1.4) + plate(-6, -8.6, 12, 3.2, .8, shade(pot, 1.2), width=1.2) + '</g>')
    return ''.join(tree(*post) for post in ((0, TILES), (0, 0), (TILES, 0)))


# The levels from and to which a room shows a piece, in the order of drawing. `far` and `near` walls are cut where a door is.
FAR, INSIDE, NEAR = range(3)
PIECES = {
    'diploma': (FAR, 2, 10, lambda: diploma(OAK)),
    'gold_diploma': (FAR, 11, 20, lambda: diploma(BRASS)),
    'painting': (FAR, 8, 20, painting),
    'panels': (FAR, 5, 13, lambda: panels(OAK)),
    'gold_panels': (FAR, 14, 20, lambda: panels(BRASS)),
    'rail': (FAR, 3, 13, lambda: rail(OAK)),
    'gold_rail': (FAR, 14, 20, lambda: rail(BRASS)),
    'lamps': (FAR, 6, 18, lambda: lamps(1)),
    'double_lamps': (FAR, 19, 20, lambda: lamps(2)),
    'inlay': (INSIDE, 16, 20, inlay),
    'border': (INSIDE, 7, 20, border),
    'curtains': (INSIDE, 1, 11, lambda: curtains(LINEN, OAK)),
    'blossoms': (INSIDE, 4, 11, blossoms),
    'velvet': (INSIDE, 12, 20, lambda: curtains(VELVET, BRASS, 6)),
    'moulding': (INSIDE, 17, 20, moulding),
    'top': (INSIDE, 10, 14, lambda: top(OAK)),
    'gold_top': (INSIDE, 15, 20, lambda: top(BRASS)),
    'balls': (INSIDE, 13, 20, balls),
    'crest': (INSIDE, 20, 20, crest),
    'near_top': (NEAR, 10, 14, lambda: near_top(OAK)),
    'near_gold_top': (NEAR, 15, 20, lambda: near_top(BRASS)),
    'trees': (NEAR, 9, 17, lambda: trees(CLAY)),
    'gold_trees': (NEAR, 18, 20, lambda: trees(BRASS)),
}


def listing():
    return ''.join(f'finery finery_{name} {place} {first} {last}\n' for name, (place, first, last, _) in PIECES.items())


sheet('room/finery', lambda: [(f'finery_{name}', TILES * 32, TILES * 16 + HEADROOM, calm(draw())) for name, (*_, draw) in PIECES.items()])
