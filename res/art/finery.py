"""What a room gains with its levels: something with each, the same for every kind of room and every wallpaper.

It hangs on the walls and stands on their posts, where neither furniture nor people are. What covers much of a wall is see-through, so
that each room keeps its colour. A desk without walls has its own.
"""
from studio.easel import sheet, text
from studio.ink import (GOLD, GREEN, OUTLINE, PINK, RED, SHADOW, calm, disc, mix, oval, path, plate, polygon, shade, star_points)
from studio.iso import Space
from walls import CAP, HEADROOM, HIGH, LOW, ROOM, TILES

LONG = TILES * 16
OAK, BRASS, CLAY, LINEN, VELVET, ROYAL = '#d09a66', '#f2c75c', '#e39a5f', '#fffaf0', '#d2687a', '#8470c4'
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


def mirror():
    glass = path('M3,3 H32 V21 H3Z', '#d3ecf4', shade(BRASS, .7), .9) + path('M8,17 L18,6 M14,18 L24,7', stroke='#ffffff', width=2.6, stroke_opacity=.85)
    return on_wall('b', 5.6, 53, frame(35, 24, BRASS, glass))


def rail(colour):
    """Where chairs would touch the wall, and at its foot."""
    return both(lambda light: ''.join(plate(0, y, LONG, high, 0, shade(colour, light), shade(colour, .58), 1.1)
        + path(f'M1,{y + 1.5} H{LONG - 1}', stroke='#ffffff', width=1, stroke_opacity=.5) for y, high in ((HIGH - 23, 5.4), (HIGH - 4.6, 4.6))))


def panels(colour):
    """Raised fields in the paint that is there."""
    return both(lambda light: ''.join(plate(x + 3, HIGH - 15.4, 26, 8.6, .8, '#ffffff', mix(shade(colour, light), '#fff8ea', .35), 1.2, fill_opacity=.36 * light)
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
    return both(lambda light: plate(0, 0, LONG, 3.8, 0, shade(BRASS, light), shade(BRASS, .72), .9)
        + path(f'M1,1.6 H{LONG - 1}', stroke='#ffffff', width=1.1, stroke_opacity=.55))


def balls(colour, star=False):
    """On the posts of the far walls."""
    def ball(x, y):
        px, py = ROOM.at(x, y, HIGH + CAP)
        px += 6 * ((x == 0) - (y == 0))
        foot = plate(px - 4.4, py - 1.4, 8.8, 3.6, 1, shade(colour, .85), width=1.2)
        if star:
            return foot + polygon(star_points(px, py - 7.4, 9), colour, width=1.5)
        return foot + disc(px, py - 6, 5.6, colour, width=1.5) + disc(px - 1.7, py - 7.8, 1.6, '#ffffff', 'none', 0)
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


# --- on a desk that people queue at, in a room of four tiles ---

DESK = Space(64, 64 + HEADROOM)
EDGE, FACE, COUNTER = .4, 3.3 * 16, 19


def desk_faces(draw):
    """Both faces that one sees, in points from their upper left corner under the counter."""
    return DESK.on_left(EDGE, 3.7, 17, draw(.92)) + DESK.on_right(EDGE, EDGE, 17, draw(1))


def desk_foot(colour):
    return desk_faces(lambda light: plate(0, 14, FACE, 3, 0, shade(colour, light), width=1.1))


def desk_panels(colour):
    """On both sides of the cross, and between the joints."""
    return desk_faces(lambda light: ''.join(plate(x, 2.8, wide, 8.4, .8, '#ffffff', shade(colour, light), 1.4, fill_opacity=.2)
        for x, wide in (((2.4, 9.6), (16.8, 19.2), (40.8, 9.6)) if light == 1 else ((2.4, 9.6), (16.4, 8), (42.4, 8)))))


def desk_rim(colour):
    s = DESK
    return ''.join(polygon([s.at(*a, 16.6), s.at(*b, 16.6), s.at(*b, COUNTER + .4), s.at(*a, COUNTER + .4)], shade(colour, light), width=1.2)
        for a, b, light in (((.3, 3.8), (.3, .3), .92), ((.3, .3), (3.8, .3), 1.1)))


def on_desk(x, y, drawing, size=1.0):
    px, py = DESK.at(x, y, COUNTER)
    return f'<g transform="translate({px:.1f},{py:.1f}) scale({size})">{oval(0, 0, 7, 3, SHADOW, fill_opacity=.18)}{drawing}</g>'


def bush(pot):
    return (disc(0, -13, 7.4, '#78bf62', width=1.4) + path('M-4,-15.6 q2,-3.2 5,-2.8', stroke='#c5e89a', width=1.8) + path('M-4.6,-7 H4.6 L3.4,0 H-3.4Z', pot, width=1.3)
        + plate(-5.6, -8.4, 11.2, 3, .8, shade(pot, 1.2), width=1.1))


def desk_lamp(colour):
    return (oval(0, -9, 11, 9, '#ffe79a', fill_opacity=.3) + path('M0,0 V-13', width=3.4) + path('M0,0 V-13', stroke=BRASS, width=1.6) + oval(0, 0, 4, 1.8, BRASS, OUTLINE, 1.1)
        + path('M-7,-11 Q-6,-18 0,-18 Q6,-18 7,-11Z', colour, width=1.3))


def papers():
    return ''.join(polygon([(-8 + i, -1.4 * i), (0 + i, -4 - 1.4 * i), (8 + i, -1.4 * i), (0 + i, 4 - 1.4 * i)], colour, width=1) for i, colour in enumerate(('#bfe6f5', '#ffffff', '#ffffff')))


def cup():
    return (path('M-4.6,-14 H4.6 Q4.6,-6.4 0,-5.6 Q-4.6,-6.4 -4.6,-14Z', GOLD, width=1.3) + path('M-4.6,-12.6 q-4,0 -2,4 M4.6,-12.6 q4,0 2,4', width=1.3)
        + path('M0,-5.6 V-2', width=2) + plate(-4, -2.6, 8, 3, .6, shade(GOLD, .8), width=1.2))


def desk_carpet(colour, inset):
    """Along the edge of what lies under it."""
    ends = ((inset, 4 - inset), (inset, inset), (4 - inset, inset))
    return path('M' + ' L'.join('%.1f,%.1f' % DESK.at(*spot) for spot in ends), stroke=colour, width=2.4)


def jewels(colour):
    """On the corners of the counter."""
    return ''.join(f'<g transform="translate({px:.1f},{py:.1f})">{disc(0, 0, 3.4, colour, width=1.2)}{disc(-1, -1.1, 1, "#ffffff", "none", 0)}</g>'
        for px, py in (DESK.at(*spot, COUNTER - 1) for spot in ((.3, 3.7), (.3, .3), (3.7, .3))))


def badge():
    """Behind the cross on the desk."""
    return DESK.on_left(EDGE, 2.4, 15, disc(12.5, 7.5, 7.8, BRASS, width=1.2) + path('M10.7,2.3 h3.6 v3.4 h3.4 v3.6 h-3.4 v3.4 h-3.6 v-3.4 h-3.4 v-3.6 h3.4Z', '#ffffff', width=1))


# The levels from and to which a room shows a piece, in the order of drawing. `far` and `near` walls are cut where a door is, so what
# hangs in the middle of them never comes alone.
FAR, INSIDE, NEAR, ON_DESK = range(4)
PIECES = {
    'diploma': (FAR, 2, 10, lambda: diploma(OAK)),
    'gold_diploma': (FAR, 11, 20, lambda: diploma(BRASS)),
    'mirror': (FAR, 8, 20, mirror),
    'panels': (FAR, 5, 13, lambda: panels(OAK)),
    'gold_panels': (FAR, 14, 20, lambda: panels(BRASS)),
    'rail': (FAR, 3, 10, lambda: rail(OAK)),
    'gold_rail': (FAR, 11, 20, lambda: rail(BRASS)),
    'lamps': (FAR, 6, 16, lambda: lamps(1)),
    'double_lamps': (FAR, 17, 20, lambda: lamps(2)),
    'inlay': (INSIDE, 16, 20, inlay),
    'border': (INSIDE, 7, 20, border),
    'curtains': (INSIDE, 1, 9, lambda: curtains(LINEN, OAK)),
    'blossoms': (INSIDE, 2, 9, blossoms),
    'velvet': (INSIDE, 10, 17, lambda: curtains(VELVET, BRASS, 6)),
    'royal': (INSIDE, 18, 20, lambda: curtains(ROYAL, BRASS, 6)),
    'moulding': (INSIDE, 13, 20, moulding),
    'top': (INSIDE, 8, 14, lambda: top(OAK)),
    'gold_top': (INSIDE, 15, 20, lambda: top(BRASS)),
    'balls': (INSIDE, 9, 11, lambda: balls(OAK)),
    'gold_balls': (INSIDE, 12, 18, lambda: balls(BRASS)),
    'stars': (INSIDE, 19, 20, lambda: balls(BRASS, True)),
    'crest': (INSIDE, 20, 20, crest),
    'near_top': (NEAR, 8, 14, lambda: near_top(OAK)),
    'near_gold_top': (NEAR, 15, 20, lambda: near_top(BRASS)),
    'trees': (NEAR, 4, 15, lambda: trees(CLAY)),
    'gold_trees': (NEAR, 16, 20, lambda: trees(BRASS)),
    'desk_carpet': (ON_DESK, 7, 20, lambda: desk_carpet(BRASS, .16)),
    'desk_red_carpet': (ON_DESK, 19, 20, lambda: desk_carpet(VELVET, .28)),
    'desk_panels': (ON_DESK, 5, 13, lambda: desk_panels(OAK)),
    'desk_gold_panels': (ON_DESK, 14, 20, lambda: desk_panels(BRASS)),
    'desk_star': (ON_DESK, 20, 20, lambda: DESK.on_right(EDGE, EDGE, 17, polygon(star_points(26, 8, 9), GOLD, width=1.4))),
    'desk_foot': (ON_DESK, 3, 10, lambda: desk_foot(OAK)),
    'desk_gold_foot': (ON_DESK, 11, 20, lambda: desk_foot(BRASS)),
    'desk_badge': (ON_DESK, 10, 20, badge),
    'desk_rim': (ON_DESK, 8, 14, lambda: desk_rim(OAK)),
    'desk_gold_rim': (ON_DESK, 15, 20, lambda: desk_rim(BRASS)),
    'desk_jewels': (ON_DESK, 13, 17, lambda: jewels(BRASS)),
    'desk_rubies': (ON_DESK, 18, 20, lambda: jewels(RED)),
    'desk_bush': (ON_DESK, 1, 11, lambda: on_desk(.85, 3.2, bush(CLAY))),
    'desk_gold_bush': (ON_DESK, 12, 20, lambda: on_desk(.85, 3.2, bush(BRASS), 1.2)),
    'desk_papers': (ON_DESK, 2, 20, lambda: on_desk(3.2, 1.9, papers(), 1.1)),
    'desk_lamp': (ON_DESK, 6, 15, lambda: on_desk(3.3, .85, desk_lamp('#78bf92'))),
    'desk_red_lamp': (ON_DESK, 16, 20, lambda: on_desk(3.3, .85, desk_lamp(VELVET), 1.2)),
    'desk_fruit': (ON_DESK, 4, 8, lambda: on_desk(.9, .9, path('M-6,-5 H6 Q5,1 0,1 Q-5,1 -6,-5Z', '#bfe6f5', width=1.2)
        + disc(-2.6, -6.4, 2.8, RED, width=1) + disc(2.8, -6.4, 2.8, GOLD, width=1) + disc(0, -8.6, 2.8, GREEN, width=1))),
    'desk_cup': (ON_DESK, 9, 16, lambda: on_desk(.9, .9, cup())),
    'desk_large_cup': (ON_DESK, 17, 20, lambda: on_desk(.9, .9, cup(), 1.4)),
}


def listing():
    return ''.join(f'finery finery_{name} {place} {first} {last}\n' for name, (place, first, last, _) in PIECES.items())


# Twice as calm as furniture: there is much of it behind people.
sheet('room/finery', lambda: [(f'finery_{name}', tiles * 32, tiles * 16 + HEADROOM, calm(calm(draw())))
    for name, (place, *_, draw) in PIECES.items() for tiles in (4 if place == ON_DESK else TILES, )])
