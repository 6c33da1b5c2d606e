"""Where people rest, study and recover, the reception desks, and the rescue machine."""
from interior import Room
from studio.furniture import bed, cabinet, cushion_row, desk, drip, plant
from studio.ink import BLUE, GEM, GOLD, GREEN, METAL, ORANGE, OUTLINE, PINK, RED, VIOLET, WOOD, disc, glyph, oval, path, plate, shade, words


def lounge():
    r = Room(300, 'orange', 'keshi_lounge')
    s = r.space
    places = ((2, 7, RED), (5.6, 7, BLUE), (2, 2.6, GREEN), (5.6, 2.6, VIOLET))
    for i, (x, y, colour) in enumerate(places):
        r.piece(f'sofa_{i + 1}', cushion_row(s, x, y, 2.6, colour), (int(x), int(y), 3, 2), 0, i + 1)
        r.moving(f'steam_{i + 1}', lambda t, x=x, y=y, c=colour: cushion_row(s, x, y, 2.6, c)
            + s.thing('☕', x + 2.3, y + .2, 16 + (int(t * 4) % 2), 12)
            + words(s.at(x + 1, y + 1)[0] + 4 * t, s.at(x + 1, y + 1, 52 + 8 * t)[1], '♪', 12, '#ffffff', shade(c, .6)),
            (int(x), int(y), 0, 0), i + 5, 16)
    r.piece('coffee',
        s.spot(5, 5.4, 15) + s.tube(5, 5.4, 3, 0, 9, WOOD) + s.tube(5, 5.4, 14, 9, 11.4, WOOD) + s.thing('🫖', 5, 5.4, 11, 16), (4, 5, 1, 1))
    r.behind(s.on_left(10, 8.9, 56, plate(0, 0, 24, 20, 2, GEM, width=1.5) + glyph('🐠', 8, 9, 9) + glyph('🐟', 17, 13, 7)))
    r.spots([((x, y), (int(x + 1), int(y))) for x, y in ((3, 6), (6, 6), (3, 1), (6, 1))], [])


def toilet():
    r = Room(302, 'aqua', 'keshi_toilet')
    s = r.space

    def cabin(x, closed, sign=BLUE):
        inside = (plate(2, 5, 24, 41, 1, '#dfeef5', width=1) + glyph('🚽', 14, 32, 20) if not closed
            else plate(2, 5, 24, 41, 1, sign, width=1.2) + disc(22, 27, 1.8, GOLD, width=.9) + plate(8, 12, 12, 7, 2, '#ffffff', width=1)
            + words(14, 18, 'WC', 6, OUTLINE))
        return s.shadow(x, 7, 1.8, 1.8) + s.box(x, 7, 1.8, 1.8, 0, 48, '#eaf4fa') + s.on_right(x, 7, 48, inside)

    order = ((7.4, 3, 6), (5.4, 4, 7), (3.4, 5, 8), (1.4, 1, 2))
    for i, (x, still, moving) in enumerate(order):
        r.piece(f'cabin_{i + 1}', cabin(x, False), (int(x), 7, 2, 2), 0, still)
        r.moving(f'used_{i + 1}', lambda t, x=x, c=(BLUE, PINK, GREEN, ORANGE)[i]: cabin(x, True, c)
            + words(s.at(x + .9, 7, 60)[0] + (2, -2)[int(t * 4) % 2], s.at(x + .9, 7, 62)[1], ('!', '~', '♪', '…')[int(t * 4) % 4], 15,
                '#ffffff', c), (int(x), 7, 0, 0), moving, 24)
    r.piece('sinks', s.shadow(7.6, 1.4, 1.4, 3.4) + s.box(7.8, 1.4, 1.2, 3.4, 0, 15, '#eaf4fa')
        + ''.join(
            oval(*s.at(8.3, y, 15), 8, 4, GEM, OUTLINE, 1.2) + path('M%.0f,%.0f v-6 h-5' % s.at(8.8, y, 15), stroke='#8f9ab8', width=2)
            for y in (3.9, 2.3)), (7, 1, 2, 4))
    r.piece('plant', plant(s, 1, 1), (1, 1, 1, 1))
    r.spots([], [((int(x), 5), (int(x), 6)) for x, _, _ in order])


def study():
    r = Room(304, 'amber', 'keshi_study')
    s = r.space
    for i, (x, y, colour) in enumerate(((6, 6.4, BLUE), (6, 3.6, GREEN), (2.4, 5, PINK))):
        place = lambda lit, t=0, x=x, y=y, c=colour: (desk(s, x, y, 1.4, 2, WOOD, 14)
            + s.thing('📖' if lit else '📘', x + .7, y + .8, 14, 15) + s.box(x + .9, y + 1.5, .3, .3, 14, 22, c)
            + (words(s.at(x + .7, y + 1)[0], s.at(x + .7, y + 1, 40 + 8 * t)[1], ('A', '+', '?', '!')[int(t * 4) % 4], 13, '#ffffff', c)
                if lit else ''))
        r.piece(f'desk_{i + 1}', place(False), (int(x), int(y), 2, 2), 0, 2 * i + 1)
        r.moving(f'reading_{i + 1}', lambda t, place=place: place(True, t), (int(x), int(y), 0, 0), 2 * i + 2, 36)
    r.behind(s.on_left(10, 8.4, 66,
            plate(0, 0, 46, 28, 2, '#4f8a70', '#8b5a3c', 2.4) + path('M5,9 h14 M5,15 h20 M5,21 h11', stroke='#ffffff', width=1.6)
            + disc(36, 13, 6, 'none', '#ffffff', 1.6) + path('M36,7 V19 M30,13 H42', stroke='#ffffff', width=1.4)))
    r.piece('books', cabinet(s, 2, 8, 3, .9, 44, WOOD), (2, 8, 3, 1))
    r.spots([((5, 7), (5, 7)), ((5, 4), (5, 4)), ((1, 5), (1, 5))], [])


def intensive_care():
    r = Room(305, 'coral', 'keshi_icu')
    s = r.space
    for i, (y, cover) in enumerate(((6.6, '#a9d8f0'), (4, '#b9e0a5'), (1.4, '#ffd0a8'))):
        r.piece(f'bed_{i + 1}', bed(s, 3.6, y, cover), (3, int(y), 5, 2))
        r.moving(f'pulse_{i + 1}', lambda t, y=y: s.box(8.2, y + .6, .5, .8, 0, 26, METAL)
            + s.on_left(8.2, y + 1.6, 42, plate(0, 0, 18, 13, 2, '#2f3b46', width=1.4)
                + path('M2,7 h3 l2,-4 l2,8 l2,-4 h5', stroke=GREEN, width=1.5, stroke_dasharray=f'{6 + 16 * t:.0f} 30')),
            (8, int(y), 0, 0), 2 * i + 2, 12)
    r.moving('alarm', lambda t: s.on_left(10, 8.6, 58,
            path('M4,12 Q4,2 12,2 Q20,2 20,12Z', (RED, '#ff9ca6')[int(t * 4) % 2], width=1.5) + plate(1, 12, 22, 5, 1.5, METAL, width=1.3)),
        (9, 9, 0, 0), 7, 12)
    r.piece('drips', drip(s, 2.6, 8, RED) + drip(s, 2.6, 5.4, GEM) + drip(s, 2.6, 2.8, GREEN), (2, 8, 1, 1))
    r.accents(7, 4, '💗')
    r.spots([((1, y), (2, y)) for y in (7, 4, 1)], [((2, y), (3, y)) for y in (7, 4, 1)])


def reception(kind, layout, colour, glyphs):
    r = Room(kind, colour, layout, tiles=4, decor=False)
    s, colour = r.space, r.colour
    r.piece('back', s.ground(0, 0, 4, 4, shade(colour, 1.5), stroke=shade(colour, 1.05)) + s.shadow(.3, 2.7, 3.4, 1)
        + s.box(.4, 2.8, 3.2, .9, 0, 17, colour) + s.box(.3, 2.7, 3.4, 1.1, 17, 19, '#fff7ea') + s.box(2.8, .4, .9, 2.4, 0, 17, colour)
        + s.box(2.7, .3, 1.1, 2.4, 17, 19, '#fff7ea'), (0, 3, 4, 1))
    r.piece('front', s.box(.4, .4, .9, 2.4, 0, 17, colour) + s.box(.3, .3, 1.1, 2.5, 17, 19, '#fff7ea')
        + s.box(1.3, .4, 1.5, .9, 0, 17, colour) + s.box(1.3, .3, 1.5, 1.1, 17, 19, '#fff7ea')
        + s.on_left(.4, 2.4, 15, path('M10,1 h5 v4 h4 v5 h-4 v4 h-5 v-4 h-4 v-5 h4Z', '#ffffff', width=1.2))
        + s.thing(glyphs[0], .8, 2, 19, 15) + s.thing(glyphs[1], 2.2, .7, 19, 13), (0, 0, 4, 1), hides=True)
    r.spots([((1, 1), (1, 1)), ((2, 2), (2, 2))], [])


def rescue_machine():
    """Brings somebody back from death. It has no walls and no places: nobody walks in."""
    r = Room(303, 'violet', '', 'savior_machine/savior_work', tiles=4, decor=False)
    s = r.space

    def machine(t, working):
        px, py = s.at(2, 2)
        glass = (
            path(f'M{px - 28},{py - 70} V{py - 12} A28,13 0 0,0 {px + 28},{py - 12} V{py - 70}Z', '#bff0d8' if working else '#dfe7f4',
                width=1.8, fill_opacity=.5) + path(f'M{px - 20},{py - 62} V{py - 24}', stroke='#ffffff', width=4, stroke_opacity=.7))
        beat = (
            ''.join(
                oval(px, round(py - 14 - 52 * ((t + i / 3) % 1), 1), 22, 9, 'none', GREEN, 2.6,
                    stroke_opacity=round(1 - (t + i / 3) % 1, 2)) for i in range(3)) if working else '')
        return (s.ground(.1, .1, 3.8, 3.8, '#dfe7f4', width=1.6) + s.tube(2, 2, 34, 0, 10, VIOLET) + beat + glass
            + s.tube(2, 2, 31, 70, 80, VIOLET) + glyph('💚' if working else '💤', px, py - 92, 22))

    r.piece('machine', machine(0, False), (0, 0, 4, 4), 0, 1)
    r.moving('savior_work', lambda t: machine(t, True), (0, 0, 0, 0), 2, 10, 10, prefix='savior_work_')
