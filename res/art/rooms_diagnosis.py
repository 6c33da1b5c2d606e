"""Where patients are examined: for each room type one colour and one big thing that says what it is for."""
from interior import Room
from studio.furniture import bed, bubbles, cabinet, chair, desk, drip, plant, poster, screen, sleeper, sparkles, stool, table
from studio.ink import (BLUE, DARK, GEM, GOLD, GREEN, INDIGO, LEAF, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, WOOD, disc, glyph,
    oval, path, plate, polygon, shade, star_points, words)


def glow(s, x, y, z, size, colour, strength=.5):
    px, py = s.at(x, y, z)
    return (oval(round(px, 1), round(py, 1), size, size * .8, colour, fill_opacity=strength * .5)
        + oval(round(px, 1), round(py, 1), size * .6, size * .5, '#ffffff', fill_opacity=strength))


def blink(s, x, y, z, turn, colours=(GREEN, GOLD, RED)):
    """Three lamps on a face to the lower right, lit in turn."""
    return s.on_right(x, y, z,
        ''.join(disc(i * 5, 0, 1.9, c if int(turn * 4) % 3 == i else shade(c, .55), width=.8) for i, c in enumerate(colours)))


def general_practice():
    r = Room(100, 'sky', 'keshi_diagnosis', 'consulting_article/consulting_article')
    s = r.space
    r.behind(poster(s, 9.99, 8.6, 'b', ''.join(words(10, 6 + i * 6, t, 7 - i * 1.2, OUTLINE) for i, t in enumerate(('E', 'F P', 'T O Z')))))
    r.piece('cabinet', cabinet(s, 7, 7.6, 2, 1.2), (7, 7, 2, 2))
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.piece('patient_chair', chair(s, 6.7, 4.2, PINK), (6, 4, 1, 1), 1820, 3)
    r.piece('desk', desk(s, 4, 3, 1.8, 3.6) + s.box(4.3, 5.6, .7, .6, 15, 19, RED) + s.thing('📋', 4.8, 3.8, 15, 12), (4, 3, 2, 4))
    r.piece('screen', screen(s, 4.6, 4.6, 15, '#7f8fb8', face='left'), (4, 3, 0, 0))
    r.moving('computer',
        lambda t: screen(s, 4.6, 4.6, 15, (BLUE, TEAL)[int(t * 4) % 2], face='left') + sparkles(*s.at(4.6, 5, 36), 9, 2, t), (4, 3, 0, 0),
        1, 16, 4, 1841, prefix='computer_')
    r.piece('doctor_chair', chair(s, 2.8, 4.2, INDIGO, '-x'), (3, 4, 1, 1), 1821, 2)
    r.spots([((2, 2), (3, 4))], [((7, 2), (6, 4))])


def advanced_clinic():
    r = Room(101, 'indigo', 'keshi_gaojizhenduan', 'consulting_high_article/consulting_high_article')
    s = r.space

    def arch(lit, t=0):
        ring = (path('M2,62 V26 Q2,2 26,2 Q50,2 50,26 V62 H39 V27 Q39,14 26,14 Q13,14 13,27 V62Z', '#eef1f8', width=1.6)
            + path('M7,60 V27 Q7,8 26,8 Q45,8 45,27 V60', stroke=lit, width=3))
        beam = s.on_left(6.9, 6.8, 44 - 34 * t, plate(0, 0, 28, 3, 1.5, GEM, 'none', 0, fill_opacity=.8)) if lit == GEM else ''
        return s.shadow(6.4, 3.4, 1.4, 4) + s.box(6.6, 3.6, 1, 3.4, 0, 4, METAL) + s.on_left(7, 6.9, 66, ring) + beam

    def console(colour, t=0):
        return desk(s, 3.2, 6.4, 2.6, 1.4, METAL, 14) + screen(s, 3.6, 6.8, 14, colour, 18, 13) + blink(s, 3.6, 6.4, 9, t)

    r.piece('arch', arch('#aab4d0'), (6, 3, 2, 4), 1983, 1)
    r.moving('scan', lambda t: arch(GEM, t), (6, 3, 0, 0), 2, 14, 5, 1899, prefix='gjzds_1_')
    r.piece('console', console('#7f8fb8'), (3, 6, 3, 2), 1940, 4)
    r.moving('console_on', lambda t: console((GREEN, GEM)[int(t * 4) % 2], t), (3, 6, 0, 0), 3, 14, 4, 1880, prefix='gjzds_2_')
    r.piece('plant', plant(s, 8, 8), (8, 8, 1, 1))
    r.spots([((3, 5), (3, 5))], [((5, 2), (6, 4))])


BONES = (disc(13, 8, 5, '#eaf6ff', 'none', 0)
    + path('M13,13 V31 M6,17 Q13,14 20,17 M7,21 Q13,18 19,21 M8,25 Q13,22 18,25 M9,32 Q13,30 17,32 M10,33 V41 M16,33 V41 M6,17 L4,27 M20,17 L22,27',
        stroke='#eaf6ff', width=1.9) + disc(11.2, 7.6, 1.3, '#2f3b66', 'none', 0) + disc(15, 7.6, 1.3, '#2f3b66', 'none', 0))


def x_ray():
    r = Room(102, 'violet', 'keshi_xray')
    s = r.space

    def stand(inside):
        frame = plate(0, 0, 32, 54, 4, METAL, width=1.6) + plate(3, 4, 26, 45, 2, '#2f3b66', width=1.2) + inside
        return s.shadow(6.8, 4, 1, 2.6) + s.box(7, 4, .7, 2.2, 0, 8, METAL) + s.on_left(7, 6.2, 64, frame)

    r.piece('stand', stand(path('M3,26 H29 M16,4 V49', stroke='#55639a', width=1)), (7, 4, 1, 2))
    r.moving('bones', lambda t: stand(f'<g transform="translate(3,5)" opacity="{.65 + .35 * (int(t * 4) % 2)}">{BONES}</g>'
            + path(f'M3,{6 + 40 * t:.0f} H29', stroke=GREEN, width=2)), (7, 4, 0, 0), 1)
    r.piece('desk', desk(s, 2.6, 6.8, 2.8, 1.4, '#b9a5e0', 14) + screen(s, 3, 7.2, 14, '#7f8fb8', 17, 12), (2, 6, 3, 2))
    r.moving('screen', lambda t: screen(s, 3, 7.2, 14, (VIOLET, GEM)[int(t * 4) % 2], 17, 12), (2, 6, 0, 0), 2)
    r.piece('lead_wall', s.shadow(2, 4.8, .4, 2) + s.box(2.2, 5, .3, 1.8, 0, 34, VIOLET)
        + s.on_left(2.2, 6.4, 30, plate(0, 0, 18, 14, 2, '#cfe9f5', width=1.1)), (2, 5, 1, 2))
    r.moving('warning',
        lambda t: s.on_left(10, 7.8, 60, plate(0, 0, 22, 12, 3, (RED, '#ffb0b8')[int(t * 4) % 2], width=1.4) + words(11, 9, 'X', 9)),
        (9, 9, 0, 0), 3)
    r.piece('plant', plant(s, 8, 1), (8, 1, 1, 1))
    r.spots([((4, 5), (4, 5))], [((5, 2), (6, 4))])


def ward():
    r = Room(103, 'rose', 'keshi_ward')
    s = r.space
    rows = [(6.9, '#b9e0a5', '#5a3f2e'), (4.9, '#ffe08a', '#e2c044'), (2.9, '#a9d8f0', '#b0552f'), (.9, '#f7b6c6', '#2f2b45')]
    for i, (y, cover, hair) in enumerate(rows):
        r.piece(f'bed_{i + 1}', bed(s, 4.2, y, cover), (4, int(y + .2), 5, 2), 0, i + 1)
        r.moving(f'sleeper_{i + 1}', lambda t, y=y, cover=cover, hair=hair: bed(s, 4.2, y, cover, sleeper(s, 4.2, y, hair))
            + words(s.at(8.2, y + 1)[0] + 8 + 5 * t, s.at(8.2, y + 1)[1] - 24 - 8 * t, 'z', 10 + 3 * t, '#ffffff', INDIGO),
            (4, int(y + .2), 0, 0), i + 5, 12, 3)
    r.piece('drip', drip(s, 3.2, 7.9), (3, 7, 1, 1))
    r.piece('plant', plant(s, .6, 8), (1, 8, 1, 1))
    r.spots([((1, 7), (3, 8)), ((1, 5), (3, 6)), ((1, 3), (3, 4)), ((1, 1), (3, 2))], [((2, y), (3, y)) for y in (7, 5, 3, 1)])


def psychology():
    r = Room(104, 'leaf', 'keshi_jingshen', 'jingshen_room/jingshen_room')
    s = r.space
    books = ''.join(
        plate(3 + (i % 6) * 5.2, 4 + (i // 6) * 11, 4, 9, .6, (RED, BLUE, GOLD, GREEN, VIOLET, ORANGE)[(i * 5) % 6], OUTLINE, .7)
        for i in range(18))
    r.piece('books', s.shadow(6.8, 7.8, 2.4, 1) + s.box(7, 8, 2.2, .9, 0, 44, WOOD)
        + s.on_right(7, 8, 42, plate(1.4, 1.4, 32, 36, 1, shade(WOOD, .7), 'none', 0) + books), (7, 8, 2, 1))
    r.piece('couch', s.shadow(5, 3.6, 3.6, 1.8) + s.box(5, 3.6, 3.6, 1.8, 3, 10, '#d98a6f')
        + s.wedge(7.2, 3.6, 1.4, 1.8, 10, 11, 20, '#d98a6f') + s.box(5, 3.6, 2.2, 1.8, 10, 12, shade('#d98a6f', 1.2)), (5, 3, 4, 2))
    r.piece('armchair', s.shadow(2.4, 6, 1.8, 1.8) + s.box(2.4, 6, 1.7, 1.7, 0, 9, LEAF) + s.box(2.4, 7.4, 1.7, .4, 0, 24, LEAF)
        + s.box(3.8, 6, .35, 1.7, 0, 14, LEAF) + s.box(2.3, 6, .35, 1.7, 0, 14, LEAF), (2, 6, 2, 2))
    r.behind(s.on_left(10, 8.8, 56, disc(10, 10, 9, '#ffffff', width=1.6) + path('M10,4 V10 L14,12', width=1.6)))
    r.piece('side_table', s.spot(6, 2, 9) + s.tube(6, 2, 2.4, 0, 10, WOOD) + s.tube(6, 2, 9, 10, 12, WOOD) + s.thing('🧻', 6, 2, 12, 11),
        (5, 1, 1, 1))
    r.piece('plant', plant(s, 1, 1), (1, 1, 1, 1))
    brain = lambda t: s.thing('💭', 8.4, 4.4, 58 + 2 * (int(t * 4) % 2), 34) + s.thing(('🐑', '🎠', '🧸', '🌈')[int(t * 4) % 4], 8.45, 4.3, 68, 15)
    r.moving('thought', brain, (5, 3, 0, 0), 6, 48)
    r.moving('pendulum', lambda t: s.on_left(10, 7.4, 56,
            path(f'M8,0 L{8 + (-7, 0, 7, 0)[int(t * 4)]},18', width=1.4) + disc(8 + (-7, 0, 7, 0)[int(t * 4)], 20, 3.4, GOLD, width=1.3)),
        (9, 9, 0, 0), 7, 16)
    r.accents(6, 4, '💬')
    r.spots([((3, 5), (4, 5))], [((4, 2), (6, 4))])


def laboratory():
    r = Room(105, 'teal', 'keshi_lab')
    s = r.space
    rack = lambda x, y, t=0: ''.join(s.tube(x + i * .45, y, 2.6, 15, 24, (RED, GOLD, GREEN, VIOLET)[(i + int(t * 4)) % 4])
        for i in (3, 2, 1, 0))
    r.piece('bench', desk(s, 2.4, 6.8, 5, 1.4, '#e6eef2', 15) + s.thing('🔬', 3.2, 7.4, 15, 26) + s.thing('⚗️', 6.8, 7.4, 15, 20),
        (2, 6, 6, 2))
    r.piece('tubes', rack(4.3, 7.5), (2, 6, 0, 0), 0, 1)
    r.moving('tubes_on', lambda t: rack(4.3, 7.5, t) + bubbles(*s.at(5, 7.5, 26), 8, 18, 4, t), (2, 6, 0, 0), 2)
    r.piece('fridge', s.shadow(8, 6.6, 1, 1.4) + s.box(8, 6.6, 1, 1.4, 0, 46, '#dcecf2')
        + s.on_left(8, 8, 44, path('M2,16 H20', width=1.4) + path('M5,6 V12 M5,20 V28', width=2) + glyph('❄️', 14, 28, 9)), (8, 6, 1, 2))
    r.piece('patient_chair', chair(s, 6, 3.6, RED), (6, 3, 1, 1), 0, 3)
    r.piece('trolley', table(s, 3.6, 3.4, 1.3, 1.3, METAL, 14) + s.thing('💉', 4.2, 4, 14, 14), (3, 3, 1, 1))
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.spots([((5, 5), (6, 2))], [((7, 2), (6, 3))])


def ultrasound():
    r = Room(106, 'amber', 'keshi_ultrasound')
    s = r.space
    cart = lambda c, t=0: (s.shadow(3, 5.4, 1.6, 1.6) + s.box(3, 5.4, 1.6, 1.6, 2, 22, '#eef1f8')
        + s.wedge(3, 5.4, 1.6, 1.6, 22, 24, 28, METAL) + screen(s, 3.2, 6, 26, c, 20, 16) + blink(s, 3.3, 5.4, 16, t))
    baby = ('🐣', '👶', '🐟', '🧸')
    r.piece('cart', cart('#6a6f92'), (3, 5, 2, 2), 0, 1)
    r.moving('cart_on', lambda t: cart('#3a4a6c', t) + s.on_right(3.2, 6.2, 39, glyph(baby[int(t * 4) % 4], 10, 8, 11)), (3, 5, 0, 0), 2, 48)
    r.piece('bed', bed(s, 4.6, 7, '#ffe0ae'), (4, 7, 5, 2))
    r.piece('plate', s.ground(5.6, 3.4, 2, 2, METAL, 0) + s.box(5.7, 3.5, 1.8, 1.8, 0, 4, '#eef1f8'), (5, 3, 2, 2))
    r.moving('waves', lambda t: ''.join(
            oval(*map(lambda v: round(v, 1), s.at(6.6, 4.4, 6 + 40 * ((t + i / 3) % 1))), 18, 9, 'none', GOLD, 2,
                stroke_opacity=.9 - .7 * ((t + i / 3) % 1)) for i in range(3)), (5, 3, 0, 0), 5)
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.accents(6, 4)
    r.spots([((4, 3), (6, 2))], [((2, 3), (6, 4))])


def mri():
    r = Room(107, 'indigo', 'keshi_mri')
    s = r.space
    r.piece('core', s.spot(5, 5, 46) + s.tube(5, 5, 30, 0, 10, METAL) + s.tube(5, 5, 22, 10, 46, '#eef1f8')
        + s.tube(5, 5, 25, 46, 54, INDIGO) + glow(s, 5, 5, 54, 12, GEM, .6), (4, 4, 2, 2))
    for i, (x, y, colour) in enumerate(((4.4, 1.9, BLUE), (4.4, 7, GREEN), (1.9, 4.4, PINK))):
        r.piece(f'seat_{i + 1}', stool(s, x, y, colour), (int(x), int(y), 1, 1))
        r.moving(f'ring_{i + 1}', lambda t, x=x, y=y, c=colour: ''.join(
                oval(*map(lambda v: round(v, 1), s.at(x + .5, y + .5, 12 + 52 * ((t + k / 2) % 1))), 20, 10, 'none', c, 3,
                    stroke_opacity=.85) for k in range(2)), (int(x), int(y), 0, 0), i + 1)
    r.piece('plant', plant(s, 8, 8), (8, 8, 1, 1))
    r.spots([((2, 2), (3, 3)), ((2, 7), (3, 6)), ((2, 6), (3, 5))], [((3, 2), (4, 2)), ((3, 7), (4, 7)), ((1, 5), (2, 4))])


def sleep_lab():
    r = Room(108, 'night', 'keshi_sleep')
    s = r.space

    def pod(patient, lid):
        px, py = s.at(6.4, 5)
        glass = (
            path(f'M{px - 44},{py - 12} Q{px - 40},{py - 46} {px + 4},{py - 56} Q{px + 44},{py - 60} {px + 46},{py - 34} L{px + 30},{py - 12} L{px - 22},{py + 8}Z',
                '#bfe6f5', width=1.5, fill_opacity=.42)
            + path(f'M{px - 30},{py - 26} Q{px - 20},{py - 42} {px + 4},{py - 48}', stroke='#ffffff', width=3, stroke_opacity=.8))
        return (s.shadow(4, 3.8, 5, 2.4) + s.box(4, 3.8, 4.8, 2.4, 0, 10, INDIGO)
            + bed(s, 4.2, 4, '#8f9ae0', patient).replace(s.shadow(4.2, 4, 4.4, 2), '') + (glass if lid else ''))

    r.piece('pod', pod('', False), (4, 3, 5, 3), 0, 1)
    r.moving('dream', lambda t: pod(sleeper(s, 4.2, 4, '#b0552f'), True) + s.thing('💭', 8.8, 5, 62 + 2 * (int(t * 4) % 2), 32)
        + s.thing(('🐑', '🐑', '🌙', '⭐')[int(t * 4) % 4], 8.85, 4.9, 71, 14), (4, 3, 0, 0), 2, 36)
    r.piece('console', desk(s, 2.6, 7.4, 2.6, 1.2, DARK, 14) + screen(s, 3, 7.6, 14, VIOLET, 18, 12), (2, 7, 3, 1))
    r.behind(s.on_left(10, 8.8, 56, ''.join(polygon(star_points(x, y, 4, .5), GOLD, OUTLINE, .9) for x, y in ((4, 8), (14, 16), (24, 6)))))
    r.piece('plant', plant(s, 8, 8, 1, '#8f9ae0'), (8, 8, 1, 1))
    r.spots([((3, 5), (3, 5))], [((5, 2), (4, 3))])


def gene_lab():
    r = Room(109, 'mint', 'keshi_gene')
    s = r.space

    def helix(t):
        from math import pi, sin
        px, py = s.at(8, 8)
        rungs = ''
        for i in range(11):
            a = sin(i * .62 + t * 2 * pi)
            y = py - 14 - i * 5.4
            rungs += path(f'M{px - 13 * a:.1f},{y:.1f} L{px + 13 * a:.1f},{y:.1f}', stroke=(PINK, GEM, GOLD)[i % 3], width=2.4) + disc(
                round(px - 13 * a, 1), round(y, 1), 3, RED, width=1.1) + disc(round(px + 13 * a, 1), round(y, 1), 3, BLUE, width=1.1)
        return s.spot(8, 8, 20) + s.tube(8, 8, 17, 0, 9, METAL) + rungs

    r.piece('helix', helix(0), (7, 7, 2, 2), 0, 1)
    r.moving('helix_on', helix, (7, 7, 0, 0), 2, 16, 8)
    r.piece('chair_patient', chair(s, 6.4, 3.4, GREEN), (6, 3, 1, 1))
    r.piece('table', table(s, 4, 3, 1.6, 2.2, WOOD, 14) + s.thing('🧬', 4.7, 4.4, 14, 18) + s.thing('📋', 4.7, 3.4, 14, 12), (4, 3, 2, 2))
    r.behind(poster(s, 9.99, 8.8, 'b',
            path('M12,6 V12 M6,18 V12 H18 V18', width=1.2) + disc(12, 5, 3, PINK, width=1) + disc(6, 18, 3, BLUE, width=1)
            + disc(18, 18, 3, GOLD, width=1), wide=24))
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.accents(6, 3, '💬')
    r.spots([((2, 4), (2, 3))], [((7, 2), (6, 3))])
