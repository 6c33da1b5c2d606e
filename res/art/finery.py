"""What a room gains with its levels: something with each, and always in the place of something simpler.

What one tells from afar lies on the floor: a line along its walls with the second level, a carpet with the third, a lamp's light with the sixth; the ninth brings better
equipment (`noble` in interior.py), and the twelfth a golden skirting. The rest is on the room's corners and the walls' ends, where nobody's face is behind. So a
grown room is richer than a young one, and as calm. It has one colour, that of its kind: what is `DYED` is drawn in white, and the game gives it that colour.
Nothing covers a sign or a door, and the glass stays free for the faces behind it. Pots, lanterns and curtains come in three kinds, so that no two
neighbours have the same. A desk without walls has its own pieces.
"""
from studio.easel import sheet
from studio.ink import GOLD, METAL, ORANGE, OUTLINE, PINK, SHADOW, TEAL, calm, disc, oval, path, plate, polygon, shade, star_points
from studio.iso import Space
from walls import BAND, CAP, HEADROOM, HIGH, INLAY, LOW, PAPERS, ROOM, SIGN, TILES, on_band, pool, ring

LONG = TILES * 16
BRASS, CLAY, WHITE = '#f2c75c', '#e39a5f', '#ffffff'
LEAVES = '#78bf62'
# Where something stands on the band: the left end of what is 26 points wide.
LEDGES = ((.7, 'l'), (2.4, 'b'))


def on_wall(side, at, z, drawing):
    """Flat on a far wall, `at` and `z` its upper left corner."""
    return ROOM.on_right(at, TILES, z, drawing) if side == 'l' else ROOM.on_left(TILES, at, z, drawing)


def both(z, draw):
    """All along the far walls, down from `z`; the right one lies in the shade."""
    return on_wall('l', 0, z, draw(1)) + on_wall('b', TILES, z, draw(.92))


def carpet():
    """One quiet field within the line around the floor."""
    near, long = INLAY[1], TILES - 2 * INLAY[1]
    return ROOM.ground(near, near, long, long, WHITE, stroke='none', width=0, fill_opacity=.16)


def corners():
    """Within the same line."""
    near, long = INLAY[1], 1.1
    far = TILES - near
    return ''.join(polygon([ROOM.at(x, y), ROOM.at(x + a, y), ROOM.at(x, y + b)], BRASS, 'none', 0, fill_opacity=.7)
        for x, a in ((near, long), (far, -long)) for y, b in ((near, long), (far, -long)))


def lamplight():
    """From a lamp that hangs over the room's middle."""
    return pool('#fffdf0', .4)


def skirting(far):
    """Around the walls' foot, inside the far ones and outside the near ones."""
    def line(a, b, light):
        return polygon([ROOM.at(*a), ROOM.at(*b), ROOM.at(*b, 4), ROOM.at(*a, 4)], shade(BRASS, light), 'none', 0, fill_opacity=.6)
    corner, ends = ((TILES, TILES) if far else (0, 0)), ((0, TILES), (TILES, 0))
    return line(corner, ends[0], 1 if far else .92) + line(corner, ends[1], .92 if far else 1.1)


# --- the far walls' band, which people stand before: one quiet surface ---

def wainscot(strength):
    """Makes the band paler, or deeper where it is dyed."""
    return both(BAND, lambda light: plate(0, 1.8, LONG, BAND - 5, 0, shade(WHITE, light), 'none', 0, fill_opacity=strength))


def rail(colour, strength=1.0):
    """Along the band's edge."""
    return both(BAND, lambda light: plate(0, -.4, LONG, 2.6, 0, shade(colour, light), 'none', 0, fill_opacity=strength))


def panels(edge, inside=WHITE, strength=0.0):
    """Under what stands on the band."""
    return on_ledges(lambda light: plate(-5, 5.4, 36, 9.6, 1.2, shade(inside, light), shade(edge, light), 1.4, fill_opacity=strength))


def diamonds():
    return on_ledges(lambda light: ''.join(polygon([(x - 4, 10.2), (x, 7.6), (x + 4, 10.2), (x, 12.8)], shade(WHITE, light), 'none', 0) for x in (3, 13, 23)))


# --- what stands on the band: low, as faces are seen over it ---

def on_ledges(draw):
    return ''.join(on_wall(side, at, BAND, draw(1 if side == 'l' else .94)) for at, side in LEDGES)


def box(colour):
    """Full of leaves."""
    leaves = 'M-2,-4 Q-3,-9 3,-8.4 Q7,-12 13,-8.6 Q19,-12 23,-8.4 Q29,-9 28,-4Z'
    return on_ledges(lambda light: path(leaves, shade(LEAVES, light), width=1.2) + plate(-4, -4.8, 34, 5.4, 1, shade(colour, light), width=1.2))


def blossoms():
    return on_ledges(lambda light: ''.join(disc(x, y, 2.6, shade(WHITE, light), 'none', 0) for x, y in ((2.4, -6.4), (9, -7.6), (16.6, -7.6), (23.6, -6.4))))


# --- on the corners of the near walls: so low that nobody's face is behind ---

def on_corner(x, y, drawing, size):
    px, py = ROOM.at(x, y, LOW + CAP)
    return f'<g transform="translate({px:.1f},{py:.1f}) scale({size})">{drawing}</g>'


def flower_pot():
    """At the left corner: one is enough."""
    flowers = ((-8.4, -13, PINK), (-3.4, -18.6, WHITE), (3, -14, PINK), (8.2, -16.4, WHITE), (-.6, -10.4, GOLD), (9, -10.6, PINK), (-9.6, -8.6, GOLD))
    pot = (path('M-12,-7 Q-15,-15 -8,-17.4 Q-5,-23.4 1,-21.4 Q8,-23 10,-16.6 Q15,-13 12,-7 Q8,-4 0,-5 Q-8,-4 -12,-7Z', LEAVES, width=1.5)
        + path('M-8.6,-7 H8.6 L6.4,1 H-6.4Z', CLAY, width=1.4) + ''.join(disc(x, y, 2.8, colour, shade(colour, .74), .8) for x, y, colour in flowers))
    return on_corner(0, TILES - 1, pot, 1.15)


def tulips():
    stalks = ''.join(path(f'M{x * .5:.1f},-7 L{x},{y + 3}', stroke=LEAVES, width=2.2) + path(f'M{x - 3.4},{y - 3} l1.8,2 l1.6,-3 l1.6,3 l1.8,-2 v4 q-3.4,4 -6.8,0Z', colour, width=1.1)
        for x, y, colour in ((-8, -17, GOLD), (8, -17, GOLD), (-3, -22, PINK), (4, -21, WHITE)))
    return on_corner(0, TILES - 1, stalks + plate(-9, -8, 18, 9, 2, TEAL, width=1.4) + path('M-9,-4 H9', stroke=WHITE, width=1.6), 1.15)


def little_tree():
    crown = disc(0, -18, 8.4, LEAVES, width=1.5) + ''.join(disc(x, y, 2, ORANGE, 'none', 0) for x, y in ((-4, -19), (3, -22), (4, -15), (-1, -14)))
    return on_corner(0, TILES - 1, path('M0,-4 V-12', width=3.6) + crown + path('M-7.6,-7 H7.6 L6,1 H-6Z', WHITE, width=1.4), 1.15)


def lantern():
    """At the right corner, and always lit."""
    lamp = (disc(0, -8, 13, '#ffe9a0', 'none', 0, fill_opacity=.28) + plate(-7, -2.4, 14, 3.6, 1, BRASS, width=1.3)
        + path('M-5,-2.4 L-6.4,-12.4 H6.4 L5,-2.4Z', '#fff1b4', width=1.4) + path('M0,-4 Q-3.4,-6.4 0,-10.6 Q3.4,-6.4 0,-4Z', '#f6a04c', 'none', 0)
        + path('M-8.4,-12 L0,-18.4 L8.4,-12Z', BRASS, width=1.4))
    return on_corner(TILES - 1, 0, lamp, 1.15)


def globe():
    return on_corner(TILES - 1, 0, disc(0, -11, 13, '#ffe9a0', 'none', 0, fill_opacity=.28) + path('M0,0 V-5', width=3) + plate(-5, -1.6, 10, 2.8, 1, BRASS, width=1.2)
        + disc(0, -11, 6.6, '#fff1b4', width=1.4) + path('M-5.6,-13.6 H5.6 M-6.4,-10 H6.4 M-4.8,-6.6 H4.8', stroke='#f0c97a', width=1), 1.15)


def table_lamp():
    return on_corner(TILES - 1, 0, disc(0, -9, 13, '#ffe9a0', 'none', 0, fill_opacity=.28) + path('M0,0 V-7', width=3.4) + plate(-4.6, -1.6, 9.2, 2.8, 1, BRASS, width=1.2)
        + path('M-8.6,-6.6 L-4.6,-16 H4.6 L8.6,-6.6Z', '#fff1b4', width=1.4) + path('M-7.4,-9 H7.4', stroke=PINK, width=1.8), 1.15)


# --- at the outer ends of the far walls, where nobody lines up ---

def at_ends(one):
    """Of the far walls; one still looks out between them."""
    return on_wall('l', .2, HIGH - 1, one(1)) + on_wall('b', .2, HIGH - 1, f'<g transform="scale(-1,1)">{one(.94)}</g>')


def curtains():
    """Held by a band."""
    def one(light):
        cloth = (path('M1,0 H21 Q18.6,8 9,11.6 Q7,12.8 8,19 H1Z', shade(WHITE, light), shade(WHITE, .6), 1.2)
            + path('M6,1 Q6,7 4.4,11 M11.4,1 Q10.6,7 5.8,11 M16.4,1 Q14.8,7 7.4,10.8 M4.4,13.4 V18', stroke=shade(WHITE, .78 * light), width=1.3))
        return cloth + plate(1, 10.6, 7.4, 3, 1.2, shade(WHITE, .7 * light), 'none', 0) + plate(0, -1.6, 23, 2.8, 1, shade(WHITE, .84 * light), 'none', 0)
    return at_ends(one)


def blinds():
    """Half up, with a scalloped edge."""
    return at_ends(lambda light: path('M1,0 H25 V8 q-3,4 -6,0 q-3,4 -6,0 q-3,4 -6,0 q-3,4 -6,0Z', shade(WHITE, light), shade(WHITE, .6), 1.2)
        + path('M7,0 V8 M13,0 V8 M19,0 V8', stroke=shade(WHITE, .78 * light), width=1.4))


def pennants():
    return at_ends(lambda light: path('M1,.6 Q14,4 27,.6', stroke=shade(WHITE, .7), width=1.3)
        + ''.join(polygon([(x, y), (x + 6, y), (x + 3, y + 8)], shade(WHITE, light * tone), shade(WHITE, .6), 1) for x, y, tone in ((2, 1, 1), (10.5, 2.2, .8), (19, 1, 1))))


# --- the room's sign ---

def sign_frame(colour):
    wide, high = SIGN
    edge = f'M-4.4,-4.4 H{wide + 4.4} V{high + 4.4} H-4.4Z M.6,.6 V{high - .6} H{wide - .6} V.6Z'
    return on_band(path(edge, colour, shade(colour, .62), 1.1, fill_rule='evenodd'))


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


def sweets():
    """For whoever is brave."""
    colours = ((-2.6, -2.8, PINK), (2.4, -2.6, GOLD), (0, -5.4, TEAL), (-2.8, -7.6, GOLD), (2.8, -7.4, PINK))
    return (path('M-5.4,0 Q-6.8,-9 -4,-10.6 H4 Q6.8,-9 5.4,0Z', '#eef8fc', width=1.3) + ''.join(disc(x, y, 2.1, colour, 'none', 0) for x, y, colour in colours)
        + plate(-4.6, -13, 9.2, 3, 1, PINK, width=1.2))


def bunting():
    """Under the counter, but for the cross."""
    def flags(light):
        places = [x for x in (2, 9.6, 17.2, 24.8, 32.4, 40, 47.6) if light == 1 or not 20 < x < 38]
        return ''.join(polygon([(x - 1.4, 0), (x + 5.4, 0), (x + 2, 7.4)], shade((PINK, GOLD, TEAL)[i % 3], light), width=.9) for i, x in enumerate(places))
    return desk_faces(flags)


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


# --- what is new: the window that sells a level puts these beside it ---

def marked(space, spots):
    """Stars at each of these places, and a ring around what is small: x, y, z and the ring's radius."""
    def star(x, y, r):
        return polygon(star_points(x, y, r, .36, 4), '#ffffff', '#e0912a', 1.6)
    out = ''
    for x, y, z, r in spots:
        px, py = space.at(x, y, z)
        if r:
            out += disc(px, py, r, 'none', '#ffffff', 4.6, stroke_opacity=.9) + disc(px, py, r, 'none', '#f5a623', 2.4)
        out += star(px + r * .74, py - r * .74, 7 if r else 9) + star(px - r * .9 - (0 if r else 10), py + r * .5 + (0 if r else 4), 4.4 if r else 5.4)
    return out


POTS, LAMPS = ((0, TILES - 1, 29, 19), ), ((TILES - 1, 0, 27, 16), )
CURTAINS, CORNER = ((.85, TILES, 31, 14), (TILES, .85, 31, 14)), ((TILES, TILES, HIGH + 7, 13), )
FLOOR_CORNERS = (1.3, 8.7, 0, 0), (8.7, 1.3, 0, 0)
FLOOR, SHELF, BAND_EDGE, UNDER, SIGNS = (((9.2, 2.6, 0, 0), (9.2, 6, 0, 0), (2.6, 9.2, 0, 0), (6, 9.2, 0, 0)), ((1.5, TILES, BAND + 5, 16), (TILES, 1.6, BAND + 5, 16)),
    ((6, TILES, BAND, 0), (TILES, 4, BAND, 0)), ((1.5, TILES, 10, 0), (TILES, 1.6, 10, 0)), ((TILES, 7.2, 36, 0), ))
MIDDLE, BIG_THING, FOOT = ((3.4, 3.4, 0, 0), (6, 3, 0, 0), (3, 6, 0, 0)), ((5, 5, 34, 0), (5.6, 5.6, 14, 0)), ((7, 0, 3, 0), (0, 7, 3, 0), (2, 0, 3, 0))
LEFT_END, RIGHT_END, NEAR_END = ((.85, 3.2, 30, 13), ), ((3.3, .85, 29, 12), ), ((.7, .7, 25, 10), )
FACES, CLOTH, TOP_EDGE = ((.4, 2.8, 12, 0), (2.8, .4, 12, 0)), ((.2, 2, 0, 0), (2, .2, 0, 0)), ((.3, .3, 18, 0), )

# Where each piece is and whose colour it has, the levels from and to which a room shows it, and where one has to look for it, in the order of
# drawing. A door cuts what is `FAR`, so no level brings that alone.
FAR, OVER_DOORS, INSIDE, NEAR, CORNERS, ON_DESK, NEWS, DESK_NEWS = range(8)
OWN, DYED = range(2)
PIECES = {
    'wainscot': (FAR, DYED, 10, 20, BAND_EDGE, lambda: wainscot(.5)),
    'pale_rail': (FAR, OWN, 6, 14, BAND_EDGE, lambda: rail(WHITE)),
    'gold_rail': (FAR, OWN, 15, 20, BAND_EDGE, lambda: rail(BRASS, .6)),
    'marble': (INSIDE, OWN, 17, 20, FLOOR, lambda: ring('#fffaf0', 0, INLAY[0], fill_opacity=.25)),
    'inlay': (INSIDE, OWN, 2, 20, FLOOR, lambda: ring(WHITE, *INLAY, fill_opacity=.45)),
    'carpet': (INSIDE, OWN, 3, 20, FLOOR, carpet),
    'corners': (INSIDE, OWN, 16, 20, FLOOR_CORNERS, corners),
    'lamplight': (INSIDE, OWN, 6, 20, MIDDLE, lamplight),
    'skirting': (FAR, OWN, 12, 20, (), lambda: skirting(True)),
    'near_skirting': (NEAR, OWN, 12, 20, FOOT, lambda: skirting(False)),
    'panels': (INSIDE, OWN, 8, 10, UNDER, lambda: panels(WHITE)),
    'pale_panels': (INSIDE, OWN, 11, 17, UNDER, lambda: panels(WHITE, '#fff7ea', .75)),
    'gold_panels': (INSIDE, OWN, 18, 20, UNDER, lambda: panels(BRASS, '#fff7ea', .75)),
    'diamonds': (INSIDE, DYED, 14, 20, UNDER, diamonds),
    'curtains': (OVER_DOORS, DYED, 7, 20, CURTAINS, (curtains, blinds, pennants)),
    'box': (INSIDE, OWN, 5, 18, SHELF, lambda: box(WHITE)),
    'gold_box': (INSIDE, OWN, 19, 20, SHELF, lambda: box(BRASS)),
    'blossoms': (INSIDE, DYED, 5, 20, SHELF, blossoms),
    'sign_frame': (INSIDE, DYED, 9, 12, SIGNS + BIG_THING, lambda: sign_frame(WHITE)),
    'gold_sign_frame': (INSIDE, OWN, 13, 20, SIGNS, lambda: sign_frame(BRASS)),
    'flower_pots': (CORNERS, OWN, 1, 20, POTS, (flower_pot, tulips, little_tree)),
    'lanterns': (CORNERS, OWN, 4, 20, LAMPS, (lantern, globe, table_lamp)),
    'crest': (INSIDE, OWN, 20, 20, CORNER, crest),
    'crest_star': (INSIDE, DYED, 20, 20, (), crest_star),
    'desk_line': (ON_DESK, OWN, 5, 6, CLOTH, lambda: desk_carpet(WHITE, .2)),
    'desk_gold_line': (ON_DESK, OWN, 7, 20, CLOTH, lambda: desk_carpet(BRASS, .16)),
    'desk_second_line': (ON_DESK, OWN, 18, 20, CLOTH, lambda: desk_carpet(WHITE, .3, 1.6)),
    'desk_panels': (ON_DESK, OWN, 6, 12, FACES, lambda: desk_panels(WHITE, .3)),
    'desk_cream_panels': (ON_DESK, OWN, 13, 20, FACES, lambda: desk_panels('#fff7ea', .7)),
    'desk_foot': (ON_DESK, OWN, 5, 9, (), lambda: desk_foot('#fff7ea')),
    'desk_gold_foot': (ON_DESK, OWN, 10, 20, FACES, lambda: desk_foot(BRASS)),
    'desk_posts': (ON_DESK, OWN, 12, 16, FACES, lambda: desk_posts('#fff7ea')),
    'desk_gold_posts': (ON_DESK, OWN, 17, 20, FACES, lambda: desk_posts(BRASS)),
    'desk_bunting': (ON_DESK, OWN, 4, 10, FACES, bunting),
    'desk_badge': (ON_DESK, OWN, 11, 20, FACES, badge),
    'desk_star': (ON_DESK, OWN, 20, 20, FACES, lambda: DESK.on_right(EDGE, EDGE, 17, polygon(star_points(26.4, 7.4, 6), BRASS, shade(BRASS, .7), .9))),
    'desk_rim': (ON_DESK, OWN, 5, 14, TOP_EDGE, lambda: desk_rim('#8f6349')),
    'desk_gold_rim': (ON_DESK, OWN, 15, 20, TOP_EDGE, lambda: desk_rim(BRASS)),
    'desk_bush': (ON_DESK, OWN, 1, 7, LEFT_END, lambda: on_desk(.85, 3.2, bush(CLAY, PINK), 1.3)),
    'desk_blossoms': (ON_DESK, OWN, 8, 15, LEFT_END, lambda: on_desk(.85, 3.2, bush(CLAY, '#fff4dc'), 1.3)),
    'desk_gold_bush': (ON_DESK, OWN, 16, 20, LEFT_END, lambda: on_desk(.85, 3.2, bush(BRASS, '#fff4dc'), 1.4)),
    'desk_lamp': (ON_DESK, OWN, 2, 8, RIGHT_END, lambda: on_desk(3.3, .85, desk_lamp(METAL, GOLD), 1.25)),
    'desk_green_lamp': (ON_DESK, OWN, 9, 13, RIGHT_END, lambda: on_desk(3.3, .85, desk_lamp(METAL, '#78bf92'), 1.25)),
    'desk_gold_lamp': (ON_DESK, OWN, 14, 18, RIGHT_END, lambda: on_desk(3.3, .85, desk_lamp(BRASS, '#78bf92'), 1.3)),
    'desk_red_lamp': (ON_DESK, OWN, 19, 20, RIGHT_END, lambda: on_desk(3.3, .85, desk_lamp(BRASS, '#d2687a'), 1.3)),
    'desk_sweets': (ON_DESK, OWN, 3, 20, NEAR_END, lambda: on_desk(.7, .7, sweets())),
}
for level in range(1, 21):
    for news, space, are_theirs in ((NEWS, ROOM, lambda place: place != ON_DESK), (DESK_NEWS, DESK, lambda place: place == ON_DESK)):
        spots = {spot for place, _, first, _, eye, _ in PIECES.values() if first == level and place < NEWS and are_theirs(place) for spot in eye}
        PIECES[f'{"desk_" if news == DESK_NEWS else ""}news_{level}'] = (news, OWN, level, level, (),
            lambda space=space, spots=tuple(sorted(spots)): marked(space, spots))


def kinds(name, draw):
    """Three of them, or one for all rooms."""
    return [(f'{name}_{i + 1}', i + 1, one) for i, one in enumerate(draw)] if isinstance(draw, tuple) else [(name, 0, draw)]


def listing():
    """The colours of the papers, and what each level brings."""
    colours = [(word, calm(f'"{paper.band}"')[1:-1]) for word, paper in PAPERS.items()]
    return (''.join(f'colour {word} {int(colour[1:3], 16)} {int(colour[3:5], 16)} {int(colour[5:], 16)}\n' for word, colour in colours)
        + ''.join(f'finery finery_{name} {place} {dyed} {first} {last} {kind}\n'
            for piece, (place, dyed, first, last, _, draw) in PIECES.items() for name, kind, _ in kinds(piece, draw)))


sheet('room/finery', lambda: [(f'finery_{name}', tiles * 32, tiles * 16 + HEADROOM, draw() if place >= NEWS else calm(draw()))
    for piece, (place, *_, draws) in PIECES.items() for name, _, draw in kinds(piece, draws) for tiles in (4 if place in (ON_DESK, DESK_NEWS) else TILES, )])
