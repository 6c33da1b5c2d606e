"""What a room gains with its levels: something with each, and always in the place of something simpler.

So a grown room is richer than a young one, and as calm. It has one colour, that of its kind: what is `DYED` is drawn in white, and the
game gives it that colour. Nothing covers a sign, a window or a door. A desk without walls has its own pieces.
"""
from studio.easel import sheet, text
from studio.ink import GOLD, GREEN, OUTLINE, RED, SHADOW, calm, disc, mix, oval, path, plate, polygon, shade, star_points
from studio.iso import Space
from walls import CAP, HEADROOM, HIGH, LOW, PAPERS, ROOM, SIGN, TILES

LONG = TILES * 16
OAK, BRASS, CLAY, WHITE, VELVET = '#d09a66', '#f2c75c', '#e39a5f', '#ffffff', '#d2687a'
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
    return both(lambda light: plate(0, HIGH - 28, LONG, 28, 0, shade(WHITE, light), 'none', 0) + plate(0, HIGH - 4.6, LONG, 4.6, 0, shade(WHITE, light * .86), 'none', 0))


def veil(strength, rail):
    """Makes the wainscot paler, and ends it with a rail."""
    return both(lambda light: plate(0, HIGH - 28, LONG, 28, 0, shade('#fff8ea', light), 'none', 0, fill_opacity=strength)
        + plate(0, HIGH - 30, LONG, 3, 0, shade(rail, light), shade(rail, .74), .7))


# --- windows: drawn from the corner of the plain one that they replace, which is 26 points wide and 23 high ---

def by_windows(draw):
    return ''.join(on_wall(side, at, 53, draw(1 if side == 'l' else .94)) for at, side in WINDOWS)


def blinds():
    return by_windows(lambda light: plate(2.2, 2.2, 21.6, 7.4, .4, shade(WHITE, light), shade(WHITE, .76), .9))


def box(colour, top):
    """Full of leaves."""
    return by_windows(lambda light: path(f'M-1,{top + 4} Q-1,{top - 1.6} 4,{top - .6} Q8,{top - 4} 13,{top - 1.2} Q18,{top - 4} 22,{top - .6} Q27,{top - 1.6} 27,{top + 4}Z',
        shade(LEAVES, light), width=1.2) + plate(-2, top + 2.6, 30, 5.4, 1, shade(colour, light), width=1.2))


def blossoms(top):
    return by_windows(lambda light: ''.join(disc(x, top + y, 2.2, shade(WHITE, light), shade(WHITE, .7), .7) for x, y in ((4, 1), (13, -.2), (22, 1))))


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


# --- the tops of all walls ---

def top(colour, strength=1.0):
    return both(lambda light: plate(0, -CAP, LONG, CAP, 0, shade(colour, light), 'none', 0, fill_opacity=strength))


def near_top(colour, strength=1.0):
    s = ROOM
    return ''.join(polygon([s.at(0, 0, LOW), s.at(*end, LOW), s.at(*end, LOW + CAP), s.at(0, 0, LOW + CAP)], shade(colour, light), 'none', 0, fill_opacity=strength)
        for end, light in (((0, TILES), .92), ((TILES, 0), 1)))


def moulding():
    """Under the top."""
    return both(lambda light: plate(0, .4, LONG, 2.6, 0, shade(BRASS, light), 'none', 0))


def crest():
    """Over the far corner: nothing is missing here."""
    px, py = ROOM.at(TILES, TILES, HIGH)
    return f'<g transform="translate({px},{py - 5})">' + disc(0, 0, 11.4, BRASS, width=1.6) + disc(0, 0, 8.6, '#fff3cf', shade(BRASS, .75), .9) + '</g>'


def crest_star():
    px, py = ROOM.at(TILES, TILES, HIGH)
    return polygon(star_points(px, py - 5, 7), WHITE, shade(WHITE, .7), 1)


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


# Where each piece is and whose colour it has, the levels from and to which a room shows it, in the order of drawing. `far` and `near` walls
# are cut where a door is.
FAR, INSIDE, NEAR, ON_DESK = range(4)
OWN, DYED = range(2)
PIECES = {
    'wainscot': (FAR, DYED, 5, 20, wainscot),
    'pale_wainscot': (FAR, OWN, 5, 9, lambda: veil(.5, WHITE)),
    'deep_wainscot': (FAR, OWN, 10, 14, lambda: veil(.25, WHITE)),
    'gold_wainscot': (FAR, OWN, 15, 20, lambda: veil(.25, BRASS)),
    'marble': (INSIDE, OWN, 17, 20, lambda: ring('#fffaf0', 0, 1, fill_opacity=.7)),
    'rug_line': (INSIDE, OWN, 2, 5, lambda: ring(WHITE, 1.5, 2, fill_opacity=.8)),
    'rug_border': (INSIDE, DYED, 6, 20, lambda: ring(WHITE, 1, 2, fill_opacity=.75)),
    'rug_seam': (INSIDE, OWN, 11, 15, lambda: ring(WHITE, 1.4, 1.6)),
    'gold_seams': (INSIDE, OWN, 16, 20, lambda: ring(BRASS, .95, 1.12) + ring(BRASS, 1.88, 2.05)),
    'blinds': (INSIDE, DYED, 1, 7, blinds),
    'box': (INSIDE, OWN, 4, 7, lambda: box(CLAY, 23)),
    'blossoms': (INSIDE, DYED, 4, 7, lambda: blossoms(23)),
    'wide_windows': (INSIDE, OWN, 8, 12, wide_windows),
    'arched_windows': (INSIDE, OWN, 13, 17, lambda: arched_windows(WHITE)),
    'gold_windows': (INSIDE, OWN, 18, 20, lambda: arched_windows(BRASS)),
    'coloured_arches': (INSIDE, DYED, 13, 20, coloured_arches),
    'gold_box': (INSIDE, OWN, 19, 20, lambda: box(BRASS, 27)),
    'gold_blossoms': (INSIDE, DYED, 19, 20, lambda: blossoms(27)),
    'sign_frame': (INSIDE, DYED, 7, 11, lambda: sign_frame(WHITE)),
    'gold_sign_frame': (INSIDE, OWN, 12, 20, lambda: sign_frame(BRASS)),
    'moulding': (INSIDE, OWN, 14, 20, moulding),
    'pale_top': (INSIDE, DYED, 3, 8, lambda: top(WHITE, .45)),
    'top': (INSIDE, DYED, 9, 20, lambda: top(WHITE)),
    'crest': (INSIDE, OWN, 20, 20, crest),
    'crest_star': (INSIDE, DYED, 20, 20, crest_star),
    'near_pale_top': (NEAR, DYED, 3, 8, lambda: near_top(WHITE, .45)),
    'near_top': (NEAR, DYED, 9, 20, lambda: near_top(WHITE)),
    'desk_carpet': (ON_DESK, OWN, 7, 20, lambda: desk_carpet(BRASS, .16)),
    'desk_red_carpet': (ON_DESK, OWN, 19, 20, lambda: desk_carpet(VELVET, .28)),
    'desk_panels': (ON_DESK, OWN, 5, 13, lambda: desk_panels(OAK)),
    'desk_gold_panels': (ON_DESK, OWN, 14, 20, lambda: desk_panels(BRASS)),
    'desk_star': (ON_DESK, OWN, 20, 20, lambda: DESK.on_right(EDGE, EDGE, 17, polygon(star_points(26, 8, 9), GOLD, width=1.4))),
    'desk_foot': (ON_DESK, OWN, 3, 10, lambda: desk_foot(OAK)),
    'desk_gold_foot': (ON_DESK, OWN, 11, 20, lambda: desk_foot(BRASS)),
    'desk_badge': (ON_DESK, OWN, 10, 20, badge),
    'desk_rim': (ON_DESK, OWN, 8, 14, lambda: desk_rim(OAK)),
    'desk_gold_rim': (ON_DESK, OWN, 15, 20, lambda: desk_rim(BRASS)),
    'desk_jewels': (ON_DESK, OWN, 13, 17, lambda: jewels(BRASS)),
    'desk_rubies': (ON_DESK, OWN, 18, 20, lambda: jewels(RED)),
    'desk_bush': (ON_DESK, OWN, 1, 11, lambda: on_desk(.85, 3.2, bush(CLAY))),
    'desk_gold_bush': (ON_DESK, OWN, 12, 20, lambda: on_desk(.85, 3.2, bush(BRASS), 1.2)),
    'desk_papers': (ON_DESK, OWN, 2, 20, lambda: on_desk(3.2, 1.9, papers(), 1.1)),
    'desk_lamp': (ON_DESK, OWN, 6, 15, lambda: on_desk(3.3, .85, desk_lamp('#78bf92'))),
    'desk_red_lamp': (ON_DESK, OWN, 16, 20, lambda: on_desk(3.3, .85, desk_lamp(VELVET), 1.2)),
    'desk_fruit': (ON_DESK, OWN, 4, 8, lambda: on_desk(.9, .9, path('M-6,-5 H6 Q5,1 0,1 Q-5,1 -6,-5Z', '#bfe6f5', width=1.2)
        + disc(-2.6, -6.4, 2.8, RED, width=1) + disc(2.8, -6.4, 2.8, GOLD, width=1) + disc(0, -8.6, 2.8, GREEN, width=1))),
    'desk_cup': (ON_DESK, OWN, 9, 16, lambda: on_desk(.9, .9, cup())),
    'desk_large_cup': (ON_DESK, OWN, 17, 20, lambda: on_desk(.9, .9, cup(), 1.4)),
}


def listing():
    colours = [(word, calm(f'"{paper.band}"')[2:-1]) for word, paper in PAPERS.items()]
    return (''.join(f'colour {word} {int(band[:2], 16)} {int(band[2:4], 16)} {int(band[4:], 16)}\n' for word, band in colours)
        + ''.join(f'finery finery_{name} {place} {dyed} {first} {last}\n' for name, (place, dyed, first, last, _) in PIECES.items()))


sheet('room/finery', lambda: [(f'finery_{name}', tiles * 32, tiles * 16 + HEADROOM, calm(draw()))
    for name, (place, *_, draw) in PIECES.items() for tiles in (4 if place == ON_DESK else TILES, )])
