"""What a room gains with its levels: something with each, and always in the place of something simpler.

So a grown room is richer than a young one, and as calm. It has one colour, that of its kind: what is `DYED` is drawn in white, and the
game gives it that colour. Nothing covers a sign, a window or a door. A desk without walls has its own pieces.
"""
from studio.easel import sheet, text
from studio.ink import METAL, OUTLINE, SHADOW, calm, disc, oval, path, plate, polygon, shade, star_points, tone
from studio.iso import Space
from walls import CAP, HEADROOM, HIGH, PAPERS, ROOM, SIGN, TILES

LONG = TILES * 16
OAK, BRASS, CLAY, WHITE = '#e8c9a4', '#f2c75c', '#e39a5f', '#ffffff'
LEAVES = '#78bf62'
WINDOWS = ((.7, 'l'), (7.4, 'l'), (2.4, 'b'))


def on_wall(side, at, z, drawing):
    """Flat on a far wall, `at` and `z` its upper left corner."""
    return ROOM.on_right(at, TILES, z, drawing) if side == 'l' else ROOM.on_left(TILES, at, z, drawing)


def both(draw):
    """All along the far walls; the right one lies in the shade."""
    return on_wall('l', 0, HIGH, draw(1)) + on_wall('b', TILES, HIGH, draw(.92))


def ring(fill, outer, inner, **more):
    """On the floor, so many tiles from the walls."""
    corners = ' '.join('M' + ' L'.join('%.1f,%.1f' % ROOM.at(x, y) for x, y in ((a, a), (TILES - a, a), (TILES - a, TILES - a), (a, TILES - a))) + 'Z'
        for a in (outer, inner))
    return path(corners, fill, 'none', 0, fill_rule='evenodd', **more)


# --- the far walls' lower half, which people stand before: one quiet surface ---

def wainscot():
    return both(lambda light: plate(0, HIGH - 28, LONG, 28, 0, shade(WHITE, light), 'none', 0, fill_opacity=.72) + plate(0, HIGH - 4, LONG, 4, 0, shade(WHITE, light * .86), 'none', 0))


def veil(strength, rail):
    """Makes the wainscot paler, and ends it with a rail."""
    return both(lambda light: plate(0, HIGH - 28, LONG, 28, 0, shade(WHITE, light), 'none', 0, fill_opacity=strength)
        + plate(0, HIGH - 29.6, LONG, 2.2, 0, shade(rail, light), 'none', 0, fill_opacity=.8))


# --- windows: drawn from the corner of the plain one that they replace, which is 26 points wide and 23 high ---

def by_windows(draw):
    return ''.join(on_wall(side, at, 53, draw(1 if side == 'l' else .94)) for at, side in WINDOWS)


def blinds():
    return by_windows(lambda light: plate(2.2, 2.2, 21.6, 7.4, .4, shade(WHITE, light), 'none', 0, fill_opacity=.55))


def box(colour, top):
    """Full of leaves."""
    leaves = f'M-2,{top + 4} Q-3,{top - 2} 3,{top - 1.4} Q7,{top - 5.4} 13,{top - 1.6} Q19,{top - 5.4} 23,{top - 1.4} Q29,{top - 2} 28,{top + 4}Z'
    return by_windows(lambda light: path(leaves, shade(LEAVES, light), width=1.2) + plate(-4, top + 2.6, 34, 5.4, 1, shade(colour, light), width=1.2))


def blossoms(top):
    return by_windows(lambda light: ''.join(disc(x, top + y, 2.3, shade(WHITE, light), 'none', 0) for x, y in ((3.4, .8), (13, .4), (22.6, .8))))


def glass(outline, light):
    return path(outline, shade('#bfe6f5', light), 'none', 0) + path('M2,17 L13,4 M9,19 L22,4', stroke=WHITE, width=3, stroke_opacity=.55)


def wide_windows():
    return by_windows(lambda light: plate(-5, -4, 36, 29, 1.6, shade(OAK, light), width=1.3) + glass('M-2,-1 H28 V22 H-2Z', light)
        + path('M13,-1 V22', stroke=shade(OAK, light), width=2) + plate(-7, 24, 40, 3.6, .8, shade(OAK, light * 1.1), width=1.1))


def arched_windows(frame):
    def draw(light):
        wood = shade(frame, light)
        return (path('M-5,25 V5 A18,12 0 0 1 31,5 V25Z', wood, width=1.3) + glass('M-2,22 V5 A15,9 0 0 1 28,5 V22Z', light)
            + path('M13,5 V22 M-2,5 H28', stroke=wood, width=2) + plate(-7, 24, 40, 3.6, .8, shade(wood, 1.1), width=1.1))
    return by_windows(draw)


def coloured_arches():
    """The glass over the arched windows."""
    return by_windows(lambda light: path('M-2,4 A15,8 0 0 1 28,4Z', shade(WHITE, light), shade(WHITE, .7), .8)
        + path('M13,4 V-4 M13,4 L3,-1.6 M13,4 L23,-1.6', stroke=shade(WHITE, .7), width=.9))


# --- the room's sign ---

def sign_frame(colour):
    wide, high = SIGN
    edge = f'M-3,-3 H{wide + 3} V{high + 3} H-3Z M.6,.6 V{high - .6} H{wide - .6} V.6Z'
    return on_wall('b', 9.7, 58, path(edge, colour, shade(colour, .62), 1.1, fill_rule='evenodd'))


# --- the far walls' top ---

def top():
    return both(lambda light: plate(0, -CAP, LONG, CAP, 0, shade(WHITE, light), shade(WHITE, .62), 1.3))


def moulding(colour):
    """Under the top."""
    return both(lambda light: plate(0, .4, LONG, 2.8, 0, shade(colour, light), 'none', 0))


def crest():
    """Over the far corner: nothing is missing here."""
    px, py = ROOM.at(TILES, TILES, HIGH)
    return f'<g transform="translate({px},{py - 5})">' + disc(0, 0, 11.4, BRASS, width=1.6) + disc(0, 0, 8.6, '#fff3cf', shade(BRASS, .75), .9) + '</g>'


def crest_star():
    px, py = ROOM.at(TILES, TILES, HIGH)
    return polygon(star_points(px, py - 5, 7), WHITE, shade(WHITE, .7), 1)


# --- on a desk that people queue at, in a room of four tiles: whatever its colour, white and gold go with it ---

DESK = Space(64, 64 + HEADROOM)
EDGE, FACE, COUNTER = .4, 3.3 * 16, 19


def desk_faces(draw):
    """Both faces that one sees, in points from their upper left corner under the counter."""
    return DESK.on_left(EDGE, 3.7, 17, draw(.92)) + DESK.on_right(EDGE, EDGE, 17, draw(1))


def desk_foot(colour):
    return desk_faces(lambda light: plate(0, 14.2, FACE, 2.8, 0, shade(colour, light), width=.9))


def desk_posts(colour):
    """On the corners."""
    return desk_faces(lambda light: ''.join(plate(x, 0, 3.6, 17, 0, shade(colour, light), width=1) for x in (0, FACE - 3.6)))


def desk_panels(colour, strength):
    """On both sides of the cross, and between the joints."""
    return desk_faces(lambda light: ''.join(plate(x, 3, wide, 8, .8, colour, 'none', 0, fill_opacity=strength * light)
        for x, wide in (((5, 7), (17, 18.8), (41, 7)) if light == 1 else ((5, 7), (16.4, 8), (42.4, 5.6)))))


def desk_rim(colour):
    s = DESK
    return ''.join(polygon([s.at(*a, 16.6), s.at(*b, 16.6), s.at(*b, COUNTER), s.at(*a, COUNTER)], shade(colour, light), 'none', 0)
        for a, b, light in (((.3, 3.8), (.3, .3), .92), ((.3, .3), (3.8, .3), 1.1)))


def on_desk(x, y, drawing, size=1.0):
    px, py = DESK.at(x, y, COUNTER)
    return f'<g transform="translate({px:.1f},{py:.1f}) scale({size})">{oval(0, 0, 7, 3, SHADOW, fill_opacity=.18)}{drawing}</g>'


def bush(pot, blossoms=''):
    return (disc(0, -13, 7.4, LEAVES, width=1.4) + ''.join(disc(x, y, 2, blossoms, 'none', 0) for x, y in ((-3.4, -15), (2.6, -16.4), (2, -11)) if blossoms)
        + path('M-4.6,-7 H4.6 L3.4,0 H-3.4Z', pot, width=1.3) + plate(-5.6, -8.4, 11.2, 3, .8, shade(pot, 1.2), width=1.1))


def desk_lamp(foot, colour):
    return (path('M0,0 V-13', width=3.4) + path('M0,0 V-13', stroke=foot, width=1.6) + oval(0, 0, 4, 1.8, foot, OUTLINE, 1.1)
        + path('M-7,-11 Q-6,-18 0,-18 Q6,-18 7,-11Z', colour, width=1.3))


def desk_carpet(colour, inset, width=2.4):
    """Along the edge of what lies under it."""
    ends = ((inset, 4 - inset), (inset, inset), (4 - inset, inset))
    return path('M' + ' L'.join('%.1f,%.1f' % DESK.at(*spot) for spot in ends), stroke=colour, width=width)


def badge():
    """Behind the cross on the desk."""
    return DESK.on_left(EDGE, 2.4, 15, disc(12.5, 7.5, 7.8, BRASS, width=1.2) + path('M10.7,2.3 h3.6 v3.4 h3.4 v3.6 h-3.4 v3.4 h-3.6 v-3.4 h-3.4 v-3.6 h3.4Z', WHITE, width=1))


# Where each piece is and whose colour it has, the levels from and to which a room shows it, in the order of drawing. A door cuts what is
# `FAR`, so no level brings that alone.
FAR, OVER_DOORS, INSIDE, ON_DESK = range(4)
OWN, DYED = range(2)
PIECES = {
    'wainscot': (FAR, DYED, 5, 20, wainscot),
    'pale_wainscot': (FAR, OWN, 5, 9, lambda: veil(.42, WHITE)),
    'deep_wainscot': (FAR, OWN, 10, 14, lambda: veil(.12, WHITE)),
    'gold_wainscot': (FAR, OWN, 15, 20, lambda: veil(.12, BRASS)),
    'marble': (INSIDE, OWN, 17, 20, lambda: ring('#fffaf0', 0, 1, fill_opacity=.5)),
    'rug_line': (INSIDE, OWN, 2, 5, lambda: ring(WHITE, 1.5, 2, fill_opacity=.6)),
    'rug_border': (INSIDE, DYED, 6, 20, lambda: ring(WHITE, 1, 2, fill_opacity=.62)),
    'rug_seam': (INSIDE, OWN, 11, 15, lambda: ring(WHITE, 1.4, 1.6, fill_opacity=.8)),
    'gold_seams': (INSIDE, OWN, 16, 20, lambda: ring(BRASS, .95, 1.12) + ring(BRASS, 1.88, 2.05)),
    'blinds': (INSIDE, DYED, 1, 7, blinds),
    'box': (INSIDE, OWN, 4, 7, lambda: box(CLAY, 23)),
    'blossoms': (INSIDE, DYED, 4, 7, lambda: blossoms(23)),
    'wide_windows': (INSIDE, OWN, 8, 12, wide_windows),
    'arched_windows': (INSIDE, OWN, 13, 17, lambda: arched_windows(WHITE)),
    'gold_windows': (INSIDE, OWN, 18, 20, lambda: arched_windows(BRASS)),
    'coloured_arches': (INSIDE, DYED, 13, 20, coloured_arches),
    'gold_box': (INSIDE, OWN, 19, 20, lambda: box(BRASS, 24)),
    'gold_blossoms': (INSIDE, DYED, 19, 20, lambda: blossoms(24)),
    'sign_frame': (INSIDE, DYED, 7, 11, lambda: sign_frame(WHITE)),
    'gold_sign_frame': (INSIDE, OWN, 12, 20, lambda: sign_frame(BRASS)),
    'ribbon': (OVER_DOORS, DYED, 3, 13, lambda: moulding(WHITE)),
    'gold_moulding': (OVER_DOORS, OWN, 14, 20, lambda: moulding(BRASS)),
    'top': (OVER_DOORS, DYED, 9, 20, top),
    'crest': (INSIDE, OWN, 20, 20, crest),
    'crest_star': (INSIDE, DYED, 20, 20, crest_star),
    'desk_line': (ON_DESK, OWN, 3, 6, lambda: desk_carpet(WHITE, .2)),
    'desk_gold_line': (ON_DESK, OWN, 7, 20, lambda: desk_carpet(BRASS, .16)),
    'desk_second_line': (ON_DESK, OWN, 18, 20, lambda: desk_carpet(WHITE, .3, 1.6)),
    'desk_panels': (ON_DESK, OWN, 5, 12, lambda: desk_panels(WHITE, .3)),
    'desk_cream_panels': (ON_DESK, OWN, 13, 20, lambda: desk_panels('#fff7ea', .7)),
    'desk_foot': (ON_DESK, OWN, 2, 9, lambda: desk_foot('#fff7ea')),
    'desk_gold_foot': (ON_DESK, OWN, 10, 20, lambda: desk_foot(BRASS)),
    'desk_posts': (ON_DESK, OWN, 12, 16, lambda: desk_posts('#fff7ea')),
    'desk_gold_posts': (ON_DESK, OWN, 17, 20, lambda: desk_posts(BRASS)),
    'desk_badge': (ON_DESK, OWN, 11, 20, badge),
    'desk_star': (ON_DESK, OWN, 20, 20, lambda: DESK.on_right(EDGE, EDGE, 17, polygon(star_points(26.4, 7.4, 6), BRASS, shade(BRASS, .7), .9))),
    'desk_rim': (ON_DESK, OWN, 4, 14, lambda: desk_rim('#8f6349')),
    'desk_gold_rim': (ON_DESK, OWN, 15, 20, lambda: desk_rim(BRASS)),
    'desk_bush': (ON_DESK, OWN, 1, 7, lambda: on_desk(.85, 3.2, bush(CLAY))),
    'desk_blossoms': (ON_DESK, OWN, 8, 15, lambda: on_desk(.85, 3.2, bush(CLAY, '#fff4dc'))),
    'desk_gold_bush': (ON_DESK, OWN, 16, 20, lambda: on_desk(.85, 3.2, bush(BRASS, '#fff4dc'), 1.25)),
    'desk_lamp': (ON_DESK, OWN, 6, 8, lambda: on_desk(3.3, .85, desk_lamp(METAL, '#fff4dc'))),
    'desk_green_lamp': (ON_DESK, OWN, 9, 13, lambda: on_desk(3.3, .85, desk_lamp(METAL, '#78bf92'))),
    'desk_gold_lamp': (ON_DESK, OWN, 14, 18, lambda: on_desk(3.3, .85, desk_lamp(BRASS, '#78bf92'), 1.2)),
    'desk_red_lamp': (ON_DESK, OWN, 19, 20, lambda: on_desk(3.3, .85, desk_lamp(BRASS, '#d2687a'), 1.2)),
}


def listing():
    """The colours of the papers, and what lies over a room of that colour while its lamps are off: as light as its floor, without the pool of light."""
    colours = [pair for word, paper in PAPERS.items() for pair in ((word, calm(f'"{paper.band}"')[1:-1]), (word + '_shade', tone(paper.band, 204)))]
    return (''.join(f'colour {word} {int(colour[1:3], 16)} {int(colour[3:5], 16)} {int(colour[5:], 16)}\n' for word, colour in colours)
        + ''.join(f'finery finery_{name} {place} {dyed} {first} {last}\n' for name, (place, dyed, first, last, _) in PIECES.items()))


sheet('room/finery', lambda: [(f'finery_{name}', tiles * 32, tiles * 16 + HEADROOM, calm(draw()))
    for name, (place, *_, draw) in PIECES.items() for tiles in (4 if place == ON_DESK else TILES, )])
