"""Where patients are examined: for each room type one colour, one big thing that says what it is for, and a board on the wall."""
from math import pi, sin

import props
from interior import Room
from studio.furniture import bed, bubbles, cabinet, chair, desk, drip, plant, screen, sleeper, stool, table, tank
from studio.ink import (BLUE, DARK, GEM, GOLD, GREEN, INDIGO, LEAF, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, WOOD, disc, glyph,
    oval, path, plate, shade, words)

NIGHT = '#2f3b66'


def glow(s, x, y, z, size, colour, strength=.5):
    px, py = s.at(x, y, z)
    return (oval(round(px, 1), round(py, 1), size, size * .8, colour, fill_opacity=strength * .5)
        + oval(round(px, 1), round(py, 1), size * .6, size * .5, '#ffffff', fill_opacity=strength))


def blink(s, x, y, z, turn, colours=(GREEN, GOLD, RED)):
    """Three lamps on a face to the lower right, lit in turn."""
    return s.on_right(x, y, z,
        ''.join(disc(i * 5, 0, 1.9, c if int(turn * 4) % 3 == i else shade(c, .55), width=.8) for i, c in enumerate(colours)))


def general_practice():
    """Two chairs at a desk, a couch to lie down, and the chart that everybody has to read."""
    r = Room(100, 'sky', 'keshi_diagnosis', 'consulting_article/consulting_article')
    s = r.space
    r.board(''.join(words(23, y, t, size, OUTLINE) for t, y, size in (('E', 13, 14), ('F P', 23, 10), ('T O Z', 31, 7.4))), high=36)
    r.prop('cabinet', cabinet(s, 5.7, 8, 2, 1, 46, METAL), (5, 8, 3, 1))
    r.piece('couch', s.shadow(1.6, 7, 3.6, 1.5) + s.box(1.8, 7.2, .3, .3, 0, 8, METAL, shine=False)
        + s.box(4.6, 7.2, .3, .3, 0, 8, METAL, shine=False)
        + s.box(1.6, 7, 3.6, 1.5, 8, 13, BLUE) + s.wedge(4.1, 7, 1.1, 1.5, 13, 13, 22, BLUE)
        + s.box(2, 7.04, 1.3, 1.42, 13, 13.6, '#ffffff', shine=False),
        (1, 7, 4, 1))
    r.prop('patient_chair', chair(s, 6, 4, PINK), (6, 4, 1, 1), 1820, 3)
    r.piece('desk', desk(s, 3, 4, 2.8, 1.5) + s.box(5, 4.8, .6, .5, 15, 18, RED) + s.thing('📋', 4.7, 4.4, 15, 13), (3, 4, 3, 2))
    r.piece('screen', screen(s, 3.2, 4.4, 15, '#7f8fb8', 17, 13), (3, 4, 0, 0))
    r.moving('computer', lambda t: screen(s, 3.2, 4.4, 15, (BLUE, TEAL)[int(t * 4) % 2], 17, 13), (3, 4, 0, 0), 1, 16, 4, 1841,
        prefix='computer_')
    r.piece('doctor_chair', chair(s, 4, 6, INDIGO, 'y'), (4, 6, 1, 1), 1821, 2)
    r.prop('giraffe', props.giraffe(s, 8.3, 1), (8, 1, 1, 1))
    r.spots([((3, 6), (4, 6))], [((7, 2), (6, 4))])


def advanced_clinic():
    """A gate that looks through whoever sits in it."""
    r = Room(101, 'indigo', 'keshi_gaojizhenduan', 'consulting_high_article/consulting_high_article')
    s = r.space

    def arch(lit, t=0):
        ring = (path('M1,82 V32 Q1,1 31,1 Q61,1 61,32 V82 H47 V33 Q47,16 31,16 Q15,16 15,33 V82Z', '#eef1f8', width=1.7)
            + path('M8,80 V33 Q8,9 31,9 Q54,9 54,33 V80', stroke=lit, width=4)
            + disc(31, 8.6, 3.6, RED if lit == GEM else METAL, width=1.3))
        beam = s.on_left(7.8, 4.5, 56 - 44 * t, plate(0, 0, 34, 3.4, 1.7, GEM, 'none', 0, fill_opacity=.85)) if lit == GEM else ''
        return s.shadow(7.3, 1, 1.6, 4.6) + s.box(7.4, 1.1, 1.3, 4.2, 0, 4, METAL) + s.on_left(8, 5.1, 85, ring) + beam

    def console(colour, t=0):
        return (desk(s, 3.6, 3.2, 2.8, 1.4, METAL, 14) + screen(s, 5.1, 3.8, 14, colour, 19, 14) + screen(s, 3.8, 3.8, 14, colour, 19, 14)
            + blink(s, 4.2, 3.2, 9, t))

    body = disc(11, 7, 4, GEM, 'none', 0) + path('M11,12 V22 M4,14 H18 M11,22 L7,32 M11,22 L15,32', stroke=GEM, width=4)
    r.board(body + path('M24,10 h4 l2,-5 l3,10 l2,-5 h8 M24,21 h18 M24,27 h13', stroke=GREEN, width=1.8), high=36, colour=NIGHT)
    r.piece('arch', arch('#aab4d0'), (7, 1, 2, 4), 1983, 1)
    r.moving('scan', lambda t: arch(GEM, t), (7, 1, 0, 0), 2, 14, 5, 1899, prefix='gjzds_1_')
    r.piece('console', console('#7f8fb8'), (3, 3, 4, 2), 1940, 4)
    r.moving('console_on', lambda t: console((GREEN, GEM)[int(t * 4) % 2], t), (3, 3, 0, 0), 3, 14, 4, 1880, prefix='gjzds_2_')
    r.prop('suitcase', props.suitcase(s, 1.3, 8.2, ORANGE, '🌍') + props.suitcase(s, 1, 7.5, props.LEMON), (1, 8, 2, 1))
    r.spots([((5, 5), (5, 5))], [((6, 1), (7, 2))])


BONES = (disc(13, 8, 5, '#eaf6ff', 'none', 0)
    + path('M13,13 V31 M6,17 Q13,14 20,17 M7,21 Q13,18 19,21 M8,25 Q13,22 18,25 M9,32 Q13,30 17,32 M10,33 V41 M16,33 V41 M6,17 L4,27 M20,17 L22,27',
        stroke='#eaf6ff', width=1.9) + disc(11.2, 7.6, 1.3, NIGHT, 'none', 0) + disc(15, 7.6, 1.3, NIGHT, 'none', 0))
HAND = path('M9,31 V21 M9,21 L3,13 M9,20 L6,7 M9,20 V5 M9,20 L13,7 M10,23 L16,15', stroke='#eaf6ff', width=2.5)


def x_ray():
    """A screen in front of the patient shows the bones; the films of others hang on the wall."""
    r = Room(102, 'violet', 'keshi_xray')
    s = r.space

    def panel(inside):
        frame = plate(0, 0, 42, 47, 4, METAL, width=1.7) + plate(3.4, 3.4, 35.2, 40, 2, NIGHT, width=1.2) + inside
        return s.shadow(5, 3.2, .6, 3) + s.box(5.1, 3.3, .5, 2.8, 0, 5, METAL, shine=False) + s.on_left(5.1, 6, 51, frame)

    ribs = f'<g transform="translate(7.4,1.4) scale(1.04,1)">{BONES}</g>'
    r.board(plate(4, 4, 18, 30, 1, NIGHT, width=1) + f'<g transform="translate(3,2)">{HAND}</g>' + plate(25, 4, 18, 30, 1, NIGHT, width=1)
        + f'<g transform="translate(25,3) scale(.7)">{BONES}</g>', high=38, colour='#dff4ff')
    r.piece('tube', s.spot(8.4, 4.6, 13) + s.tube(8.4, 4.6, 8, 0, 4, METAL) + s.box(8.2, 4.4, .4, .4, 4, 50, METAL, shine=False)
        + s.box(7.2, 4, 1.4, 1.2, 38, 52, VIOLET) + s.on_left(7.2, 5, 49, disc(8, 4.6, 4.4, DARK, width=1.4)
        + disc(8, 4.6, 2, GEM, 'none', 0)), (8, 4, 1, 1))
    r.piece('panel', panel(path('M3.4,23 H38.6 M21,3.4 V43.4', stroke='#55639a', width=1)), (5, 3, 1, 3))
    r.moving('bones', lambda t: panel(f'<g opacity="{.75 + .25 * (int(t * 4) % 2)}">{ribs}</g>'
        + path(f'M4,{5 + 36 * t:.0f} H38', stroke=GREEN, width=2.2)),
        (5, 3, 0, 0), 1)
    r.piece('desk', desk(s, 1.8, 5, 2.6, 1.3, '#b9a5e0', 14) + screen(s, 2.2, 5.4, 14, '#7f8fb8', 19, 14), (2, 5, 2, 1))
    r.moving('screen', lambda t: screen(s, 2.2, 5.4, 14, (VIOLET, GEM)[int(t * 4) % 2], 19, 14), (2, 5, 0, 0), 2)
    r.moving('warning', lambda t: s.on_left(10, 6.6, 37, plate(0, 0, 20, 12, 3, (RED, '#ffb0b8')[int(t * 4) % 2], width=1.4)
        + words(10, 9, 'X', 9)),
        (9, 9, 0, 0), 3)
    r.piece('plant', plant(s, 8, 1), (8, 1, 1, 1))
    r.mat(props.stripes(s, 5.9, 2, 2, 3.4, props.LEMON, DARK) + props.apron(s))
    r.spots([((3, 6), (3, 6))], [((5, 2), (6, 4))])


def ward():
    """Four beds, and whoever sleeps in them."""
    r = Room(103, 'rose', 'keshi_ward')
    s = r.space
    r.board(path('M23,27 C9,17 7,12 7,9 C7,4 12,2 16,3 Q20,4 23,8 Q26,4 30,3 C34,2 39,4 39,9 C39,12 37,17 23,27Z', PINK, width=1.6)
        + path('M11,13 h7 l3,-6 l4,11 l3,-5 h7', stroke='#ffffff', width=2))
    wide = 1.46         # so that one walks between them
    rows = [(7.2, '#b9e0a5', '#5a3f2e'), (5.15, '#ffe08a', '#e2c044'), (3.1, '#a9d8f0', '#b0552f'), (1.05, '#f7b6c6', '#2f2b45')]
    for i, (y, cover, hair) in enumerate(rows):
        r.piece(f'bed_{i + 1}', bed(s, 4.2, y, cover, wide=wide), (4, int(y), 5, 2), 0, i + 1)
        r.moving(f'sleeper_{i + 1}', lambda t, y=y, cover=cover, hair=hair: bed(s, 4.2, y, cover, sleeper(s, 4.2, y, hair, wide=wide), wide)
            + words(s.at(8.2, y + 1)[0] + 8 + 5 * t, s.at(8.2, y + 1)[1] - 24 - 8 * t, 'z', 10 + 3 * t, '#ffffff', INDIGO),
            (4, int(y), 0, 0), i + 5, 12, 3)
    r.piece('drip', drip(s, 8.2, .1), (8, 0, 1, 1))
    r.prop('turtle', s.spot(1.5, 8.5, 13) + s.thing('🐢', 1.5, 8.5, 0, 27), (1, 8, 1, 1))
    r.mat(''.join(props.slippers(s, 3.6, y + .5, colour) for (y, *_), colour in zip(rows, (props.TURQUOISE, LEAF, props.TURQUOISE, props.LEMON))))
    r.spots([((1, 7), (3, 8)), ((1, 5), (3, 6)), ((1, 3), (3, 4)), ((1, 1), (3, 2))], [((2, y), (3, y)) for y in (7, 5, 3, 1)])


def psychology():
    """The couch, the armchair beside it, and an ink blot that looks like something."""
    r = Room(104, 'leaf', 'keshi_jingshen', 'jingshen_room/jingshen_room')
    s = r.space
    books = ''.join(
        plate(3 + (i % 6) * 5.2, 4 + (i // 6) * 13, 4, 11, .6, (RED, BLUE, GOLD, GREEN, VIOLET, ORANGE)[(i * 5) % 6], OUTLINE, .7)
        for i in range(18))
    blot = 'M21,7 Q16,2 11,6 Q3,5 6,13 Q1,19 9,20 Q10,28 17,24 L21,29Z'
    r.board(path(blot, DARK, 'none', 0) + f'<g transform="translate(42,0) scale(-1,1)">{path(blot, DARK, "none", 0)}</g>', 42, 34)
    r.piece('books', s.shadow(1.8, 7.8, 2.4, 1) + s.box(2, 8, 2.2, .9, 0, 50, WOOD)
        + s.on_right(2, 8, 48, plate(1.4, 1.4, 32, 42, 1, shade(WOOD, .7), 'none', 0) + books), (2, 8, 2, 1))
    r.mat(props.carpet(s, 5.2, 4.3, 58, props.ROSE, '#ffd6e4'))
    couch = '#d98a6f'
    r.piece('couch', s.shadow(4.8, 3.4, 4, 2.1) + s.box(8.3, 3.4, .5, 2, 0, 24, couch) + s.box(4.8, 3.4, 3.6, 2, 2, 10, couch)
        + s.wedge(7, 3.4, 1.5, 2, 10, 12, 22, couch) + s.box(4.9, 3.5, 2.1, 1.8, 10, 12.6, shade(couch, 1.3))
        + s.box(7.6, 3.8, .7, 1.2, 20, 23, '#fff3da', shine=False), (5, 3, 4, 2))
    r.piece('armchair', s.shadow(2.5, 5.9, 2, 2) + s.box(2.5, 5.9, 1.9, 1.9, 0, 9, LEAF) + s.box(2.5, 7.4, 1.9, .45, 0, 27, LEAF)
        + s.box(4, 5.9, .4, 1.6, 0, 15, LEAF) + s.box(2.5, 5.9, .4, 1.6, 0, 15, LEAF)
        + s.box(2.95, 6, 1, 1.35, 9, 12, shade(LEAF, 1.4), shine=False),
        (2, 6, 2, 2))
    r.piece('side_table', s.spot(6, 2, 9) + s.tube(6, 2, 2.4, 0, 10, WOOD) + s.tube(6, 2, 9, 10, 12, WOOD) + s.thing('🧻', 6, 2, 12, 12),
        (5, 1, 1, 1))
    r.prop('palm', props.potted(s, 6.5, 8.5, '🌴', 40), (6, 8, 1, 1))
    dreams = ('🐑', '🎠', '🧸', '🌈')
    r.moving('thought', lambda t: s.thing('💭', 8.4, 4.4, 58 + 2 * (int(t * 4) % 2), 38)
        + s.thing(dreams[int(t * 4) % 4], 8.45, 4.3, 69, 17),
        (5, 3, 0, 0), 6, 48)
    swing = (-7, 0, 7, 0)
    r.moving('pendulum', lambda t: s.on_left(10, 6.9, 40, path(f'M8,0 L{8 + swing[int(t * 4)]},18', width=1.4)
        + disc(8 + swing[int(t * 4)], 20, 3.6, GOLD, width=1.3)),
        (9, 9, 0, 0), 7, 16)
    r.accents(5, 5, '💬')
    r.spots([((3, 5), (3, 6))], [((4, 2), (6, 4))])


def laboratory():
    """Glasses in all colours, and a microscope as large as the fridge."""
    r = Room(105, 'teal', 'keshi_lab')
    s = r.space
    rack = lambda x, y, t=0: s.box(x - .3, y - .35, 2.5, .7, 15, 18, WOOD, shine=False) + ''.join(
        s.tube(x + i * .52, y, 3.3, 18, 31, (RED, GOLD, GREEN, VIOLET)[(i + int(t * 4)) % 4]) for i in (3, 2, 1, 0))
    drop = lambda x, c: path(f'M{x},6 Q{x + 9},18 {x + 7},23 A7.4,7.4 0 1,1 {x - 7},23 Q{x - 9},18 {x},6Z', c,
        width=1.6) + path(f'M{x - 3.6},22 q.6,4 3.4,4.6', stroke='#ffffff', width=1.8)
    r.board(drop(12, RED) + drop(33, GOLD), 46, 36)
    r.piece('bench', desk(s, 1.8, 6.8, 5.6, 1.4, METAL, 15) + s.thing('⚗️', 6.9, 7.4, 15, 26) + s.thing('🔬', 2.8, 7.4, 15, 36),
        (2, 6, 6, 2))
    r.piece('tubes', rack(4.1, 7.5), (2, 6, 0, 0), 0, 1)
    r.moving('tubes_on', lambda t: rack(4.1, 7.5, t) + bubbles(*s.at(5, 7.5, 33), 10, 20, 5, t), (2, 6, 0, 0), 2)
    r.piece('fridge', s.shadow(8.2, 4.4, .9, 1.4) + s.box(8.2, 4.4, .9, 1.4, 0, 44, '#dcecf2')
        + s.on_left(8.2, 5.8, 42, path('M2,16 H20', width=1.4) + path('M5,6 V12 M5,20 V28', width=2) + glyph('❄️', 14, 29, 11)),
        (8, 4, 1, 2))
    r.prop('patient_chair', chair(s, 6, 4, PINK), (6, 4, 1, 1), 0, 3)
    r.prop('trolley', table(s, 4, 3, 1, 1, METAL, 14) + s.thing('🌋', 4.5, 3.5, 13, 26), (4, 3, 1, 1))
    r.piece('plant', plant(s, 8, 1), (8, 1, 1, 1))
    r.spots([((4, 5), (4, 5))], [((7, 2), (6, 4))])


def heart_station():
    """The heart writes down what it thinks."""
    r = Room(106, 'amber', 'keshi_heart')
    s = r.space
    cart = lambda c, t=0: (s.shadow(1.4, 5.4, 1.8, 1.8) + s.box(1.4, 5.4, 1.8, 1.8, 2, 22, '#eef1f8')
        + s.wedge(1.4, 5.4, 1.8, 1.8, 22, 24, 28, METAL) + screen(s, 1.5, 6.4, 27, c, 37, 29)
        + s.on_right(1.5, 6.6, 57, glyph('❤️', 18.5, 13, (15, 19)[int(t * 4) % 2])) + blink(s, 1.8, 5.4, 16, t))
    r.board(path('M2,13 H48 M2,24 H48 M14,2 V34 M25,2 V34 M36,2 V34', stroke='#f7c3c8', width=1)
        + path('M3,21 h8 l3,-5 l3,5 l3,4 l5,-20 l5,27 l4,-11 h13', stroke=RED, width=2.6), 50, 36)
    r.piece('cart', cart('#6a6f92'), (1, 5, 2, 2), 0, 1)
    r.moving('cart_on', lambda t: cart('#3a4a6c', t), (1, 5, 0, 0), 2, 12)
    r.piece('bed', bed(s, 4.6, 7, '#ffe0ae'), (4, 7, 5, 2))
    r.piece('plate', s.ground(5.5, 3.3, 2.2, 2.2, METAL, 0) + s.box(5.6, 3.4, 2, 2, 0, 4, '#eef1f8'), (5, 3, 2, 2))
    r.moving('beats', lambda t: ''.join(
            oval(*map(lambda v: round(v, 1), s.at(6.6, 4.4, 6 + 40 * ((t + i / 3) % 1))), 20, 10, 'none', RED, 2.6,
                stroke_opacity=.9 - .7 * ((t + i / 3) % 1)) for i in range(3)), (5, 3, 0, 0), 5)
    r.prop('ball', props.ball(s, 1.7, 8.4, 13, props.NAVY), (1, 8, 1, 1))
    r.mat(s.ground(5.1, 2.9, 3, 3, props.NAVY) + s.ground(5.35, 3.15, 2.5, 2.5, 'none', stroke='#ffffff'))
    r.accents(5, 4.5, '❤️')
    r.spots([((4, 5), (4, 5))], [((2, 3), (6, 4))])


def ultrasound():
    """Somebody small waves from a dark screen, which all three patients can see."""
    r = Room(107, 'night', 'keshi_ultrasound')
    s = r.space
    px, py = s.at(5, 5, 12)
    fan = path('M27,4 L49,34 Q27,45 5,34Z', '#6d78a8', 'none', 0) + path('M27,4 L43,35 Q27,41 11,35Z', '#98a4d0', 'none', 0)
    monitor = (path(f'M{px},{py - 2} V{py - 20}', width=11) + path(f'M{px},{py - 2} V{py - 20}', stroke=METAL, width=7)
        + f'<g transform="translate({px - 31:.1f},{py - 67:.1f})">' + plate(0, 0, 62, 52, 5, '#eef1f8', width=2)
        + plate(4, 4, 54, 44, 3, NIGHT, width=1.4) + f'<g transform="translate(4,2)">{fan}</g>' + glyph('👶', 31, 29, 22) + '</g>')
    r.piece('core', s.spot(5, 5, 46) + s.tube(5, 5, 34, 0, 9, METAL) + s.tube(5, 5, 28, 9, 12, INDIGO) + monitor, (4, 4, 2, 2))
    r.board(path('M26,12 q5,6 0,12 M32,8 q9,10 0,20 M38,4 q13,14 0,28', stroke=BLUE, width=2.4) + glyph('🐬', 14, 18, 19), 50, 36,
        '#eef1fb')
    for i, (x, y, colour) in enumerate(((2, 6, BLUE), (6, 2, GREEN), (2, 1, PINK))):
        r.piece(f'seat_{i + 1}', stool(s, x, y, colour), (x, y, 1, 1))
        r.moving(f'ring_{i + 1}', lambda t, x=x, y=y, c=colour: ''.join(
                oval(*map(lambda v: round(v, 1), s.at(x + .5, y + .5, 12 + 52 * ((t + k / 2) % 1))), 20, 10, 'none', c, 3,
                    stroke_opacity=.85) for k in range(2)), (x, y, 0, 0), i + 1)
    r.prop('pram', props.pram(s, 3.6, 8.5), (3, 8, 1, 1))
    r.spots([((1, 8), (1, 8)), ((8, 1), (8, 1)), ((1, 3), (1, 3))], [((2, 5), (2, 6)), ((5, 2), (6, 2)), ((3, 1), (2, 1))])


def disinfection():
    """A bath with more foam than water."""
    r = Room(108, 'indigo', 'keshi_disinfection')
    s = r.space

    def bath(patient, t=0):
        px, py = s.at(6.4, 5)
        tub = (s.shadow(4, 3.8, 5, 2.4) + s.box(4, 3.8, 4.8, 2.4, 0, 6, INDIGO) + s.box(4.1, 3.9, 4.6, 2.2, 6, 19, '#f6f8fc')
            + s.ground(4.4, 4.15, 4, 1.7, GEM, 19))
        foam = ''.join(disc(*map(lambda v: round(v, 1), s.at(x, y, 20)), r, '#ffffff', '#8fc6d8', 1.2) for x, y, r in (
            (7.1, 5.6, 6), (7, 4.4, 7), (6.5, 5.1, 8), (5.9, 5.6, 6.5), (5.8, 4.4, 7.5), (5.3, 5.1, 6), (4.8, 5.6, 7), (4.7, 4.5, 6)))
        return tub + patient + foam + (bubbles(px, py - 26, 38, 62, 14, t) if patient else '')

    r.board(glyph('🦠', 25, 18, 22) + disc(25, 18, 15, 'none', RED, 3.4) + path('M14.4,7.4 L35.6,28.6', stroke=RED, width=3.4), 50, 36)
    r.piece('bath', bath(''), (4, 3, 5, 3), 0, 1)
    r.moving('foam', lambda t: bath(sleeper(s, 4.2, 4, '#b0552f'), t), (4, 3, 0, 0), 2, 12)
    r.piece('console', desk(s, 2.6, 7.4, 2.8, 1.2, DARK, 14) + screen(s, 3, 7.6, 14, VIOLET, 20, 14), (2, 7, 3, 1))
    r.prop('ducks', ''.join(props.duck(s, x, 3.85, 19, size) for x, size in ((8.3, .8), (7.3, .55), (6.7, .55), (6.1, .55))), (4, 3, 0, 0))
    r.mat(s.ground(4.4, 1.6, 3, 1.7, props.LEMON) + s.ground(4.6, 1.8, 2.6, 1.3, 'none', stroke='#ffffff'))
    r.piece('soap', s.spot(1.5, 8.3, 11) + s.tube(1.5, 8.3, 9, 0, 16, METAL) + s.thing('🧴', 1.5, 8.3, 15, 28), (1, 8, 1, 1))
    r.spots([((5, 6), (5, 6))], [((5, 2), (4, 3))])


def counselling():
    """Two chairs, a pot of tea, and fish that never interrupt."""
    r = Room(109, 'mint', 'keshi_counselling')
    s = r.space

    def fish(t):
        px, py = s.at(3, 8)
        swims = 5 * sin(t * 2 * pi)
        return tank(s, 3, 8, 25, 52, '#8fd8f0', glyph('🐠', round(px - 6 + swims, 1), round(py - 30, 1), 15)
            + glyph('🐟', round(px + 6 - swims, 1), round(py - 16, 1), 14) + bubbles(px + 13, py - 12, 2, 26, 4, t), WOOD)

    r.board(glyph('💬', 16, 16, 24) + glyph('💬', 37, 21, 18, mirror=True), 50, 36, '#fff3da')
    r.piece('fish', fish(0), (2, 7, 2, 2), 0, 1)
    r.moving('fish_on', fish, (2, 7, 0, 0), 2, 16, 8)
    r.prop('chair_patient', chair(s, 6, 4, PINK), (6, 4, 1, 1))
    r.prop('chair_doctor', chair(s, 4, 6, PINK, 'y'), (4, 6, 1, 1))
    r.mat(props.carpet(s, 5, 5, 62, props.ROSE, '#ffd6e4'))
    r.piece('table', table(s, 3.9, 3.9, 1.5, 1.5, WOOD, 14) + s.thing('🫖', 4.8, 4.8, 14, 20) + s.thing('📋', 4.3, 4.2, 14, 14),
        (4, 4, 1, 1))
    r.prop('sunflower', props.potted(s, 8.5, 1.5, '🌻', 32), (8, 1, 1, 1))
    r.spots([((3, 6), (4, 6))], [((7, 2), (6, 4))])
