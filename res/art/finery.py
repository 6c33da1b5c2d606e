"""What a room gains with its levels: something with each, and always in the place of something simpler.

So a grown room is richer than a young one, and as calm. It has one colour, that of its kind: what is `DYED` is drawn in white, and the
game gives it that colour. Nothing covers a sign or a door, and the glass stays free for the faces behind it. A desk without walls has its own pieces.
"""
from studio.easel import sheet, text
from studio.ink import METAL, OUTLINE, SHADOW, calm, disc, oval, path, plate, polygon, shade, star_points, tone
from studio.iso import Space
from walls import BAND, HEADROOM, HIGH, PAPERS, ROOM, SIGN, TILES, on_band

LONG = TILES * 16
OAK, BRASS, CLAY, WHITE = '#e8c9a4', '#f2c75c', '#e39a5f', '#ffffff'
LEAVES = '#78bf62'
# Where something stands on the band: the left end of what is 26 points wide.
LEDGES = ((.7, 'l'), (2.4, 'b'))


def on_wall(side, at, z, drawing):
    """Flat on a far wall, `at` and `z` its upper left corner."""
    return ROOM.on_right(at, TILES, z, drawing) if side == 'l' else ROOM.on_left(TILES, at, z, drawing)


def both(z, draw):
    """All along the far walls, down from `z`; the right one lies in the shade."""
    return on_wall('l', 0, z, draw(1)) + on_wall('b', TILES, z, draw(.92))


def ring(fill, outer, inner, **more):
    """On the floor, so many tiles from the walls."""
    corners = ' '.join('M' + ' L'.join('%.1f,%.1f' % ROOM.at(x, y) for x, y in ((a, a), (TILES - a, a), (TILES - a, TILES - a), (a, TILES - a))) + 'Z'
        for a in (outer, inner))
    return path(corners, fill, 'none', 0, fill_rule='evenodd', **more)


# --- the far walls' band, which people stand before: one quiet surface ---

def wainscot(strength):
    """Makes the band paler, or deeper where it is dyed."""
    return both(BAND, lambda light: plate(0, 1.8, LONG, BAND - 5, 0, shade(WHITE, light), 'none', 0, fill_opacity=strength))


def rail(colour):
    """Along the band's edge."""
    return both(BAND, lambda light: plate(0, -.4, LONG, 2.6, 0, shade(colour, light), 'none', 0))


def panels(edge, inside=WHITE, strength=0.0):
    """Under what stands on the band."""
    return on_ledges(lambda light: plate(-5, 5.4, 36, 9.6, 1.2, shade(inside, light), shade(edge, light), 1.4, fill_opacity=strength))


def diamonds():
    return on_ledges(lambda light: ''.join(polygon([(x - 4, 10.2), (x, 7.6), (x + 4, 10.2), (x, 12.8)], shade(WHITE, light), 'none', 0) for x in (3, 13, 23)))


# --- what stands on the band: low, as faces are seen over it ---

def on_ledges(draw):
    return ''.join(on_wall(side, at, BAND, draw(1 if side == 'l' else .94)) for at, side in LEDGES)


def pots():
    """A small plant at each place, which stands upright while all else leans with the wall."""
    plant = path('M-7,-6 Q-8.4,-12 -3.6,-11.4 Q0,-16.4 3.6,-11.4 Q8.4,-12 7,-6Z', LEAVES, width=1.2) + path('M-4.8,-6.6 H4.8 L3.4,.8 H-3.4Z', CLAY, width=1.2)
    spots = (ROOM.at(at + .8, TILES, BAND) if side == 'l' else ROOM.at(TILES, at - .8, BAND) for at, side in LEDGES)
    return ''.join(f'<g transform="translate({px:.1f},{py:.1f})">{plant}</g>' for px, py in spots)


def box(colour):
    """Full of leaves."""
    leaves = 'M-2,-4 Q-3,-9 3,-8.4 Q7,-12 13,-8.6 Q19,-12 23,-8.4 Q29,-9 28,-4Z'
    return on_ledges(lambda light: path(leaves, shade(LEAVES, light), width=1.2) + plate(-4, -4.8, 34, 5.4, 1, shade(colour, light), width=1.2))


def blossoms():
    return on_ledges(lambda light: ''.join(disc(x, y, 2.1, shade(WHITE, light), 'none', 0) for x, y in ((3.4, -6.6), (13, -7), (22.6, -6.6))))


# --- the room's sign ---

def sign_frame(colour):
    wide, high = SIGN
    edge = f'M-4.4,-4.4 H{wide + 4.4} V{high + 4.4} H-4.4Z M.6,.6 V{high - .6} H{wide - .6} V.6Z'
    return on_band(path(edge, colour, shade(colour, .62), 1.1, fill_rule='evenodd'))


# --- the rim of the glass, slim and half clear: it may run before somebody's hair ---

def under_rim(colour, high):
    """Its edge stays white, by which one knows the room from afar."""
    return both(HIGH, lambda light: plate(0, -high, LONG, high, 0, shade(colour, light), 'none', 0, fill_opacity=.8))


def crest():
    """Over the far corner: nothing is missing here."""
    px, py = ROOM.at(TILES, TILES, HIGH)
    return f'<g transform="translate({px},{py + 3})">' + disc(0, 0, 11.4, BRASS, width=1.6) + disc(0, 0, 8.6, '#fff3cf', shade(BRASS, .75), .9) + '</g>'


def crest_star():
    px, py = ROOM.at(TILES, TILES, HIGH)
    return polygon(star_points(px, py + 3, 7), WHITE, shade(WHITE, .7), 1)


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
    'wainscot': (FAR, DYED, 10, 20, lambda: wainscot(.5)),
    'pale_rail': (FAR, OWN, 5, 14, lambda: rail(WHITE)),
    'gold_rail': (FAR, OWN, 15, 20, lambda: rail(BRASS)),
    'marble': (INSIDE, OWN, 17, 20, lambda: ring('#fffaf0', 0, 1, fill_opacity=.5)),
    'rug_line': (INSIDE, OWN, 2, 5, lambda: ring(WHITE, 1.5, 2, fill_opacity=.6)),
    'rug_border': (INSIDE, DYED, 6, 20, lambda: ring(WHITE, 1, 2, fill_opacity=.62)),
    'rug_seam': (INSIDE, OWN, 11, 15, lambda: ring(WHITE, 1.4, 1.6, fill_opacity=.8)),
    'gold_seams': (INSIDE, OWN, 16, 20, lambda: ring(BRASS, .95, 1.12) + ring(BRASS, 1.88, 2.05)),
    'panels': (INSIDE, OWN, 8, 12, lambda: panels(WHITE)),
    'pale_panels': (INSIDE, OWN, 13, 17, lambda: panels(WHITE, '#fff7ea', .75)),
    'gold_panels': (INSIDE, OWN, 18, 20, lambda: panels(BRASS, '#fff7ea', .75)),
    'diamonds': (INSIDE, DYED, 13, 20, diamonds),
    'pots': (INSIDE, OWN, 1, 3, pots),
    'box': (INSIDE, OWN, 4, 18, lambda: box(WHITE)),
    'gold_box': (INSIDE, OWN, 19, 20, lambda: box(BRASS)),
    'blossoms': (INSIDE, DYED, 4, 20, blossoms),
    'sign_frame': (INSIDE, DYED, 7, 11, lambda: sign_frame(WHITE)),
    'gold_sign_frame': (INSIDE, OWN, 12, 20, lambda: sign_frame(BRASS)),
    'ribbon': (OVER_DOORS, DYED, 3, 8, lambda: under_rim(WHITE, 1)),
    'wide_ribbon': (OVER_DOORS, DYED, 9, 13, lambda: under_rim(WHITE, 1.8)),
    'gold_ribbon': (OVER_DOORS, OWN, 14, 20, lambda: under_rim(BRASS, 1.8)),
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
    """The colours of the papers, and what lies over a room of that colour while its lamps are off."""
    colours = [pair for word, paper in PAPERS.items() for pair in ((word, calm(f'"{paper.band}"')[1:-1]), (word + '_shade', shade(tone(paper.band, 192), .82)))]
    return (''.join(f'colour {word} {int(colour[1:3], 16)} {int(colour[3:5], 16)} {int(colour[5:], 16)}\n' for word, colour in colours)
        + ''.join(f'finery finery_{name} {place} {dyed} {first} {last}\n' for name, (place, dyed, first, last, _) in PIECES.items()))


sheet('room/finery', lambda: [(f'finery_{name}', tiles * 32, tiles * 16 + HEADROOM, calm(draw()))
    for name, (place, *_, draw) in PIECES.items() for tiles in (4 if place == ON_DESK else TILES, )])
