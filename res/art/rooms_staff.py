"""Where people rest, study and recover, the reception desks, and the rescue machine."""
import props
from interior import Room
from studio.furniture import bed, cabinet, cushion_row, desk, drip, sleeper
from studio.ink import (BLUE, GEM, GOLD, GREEN, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, WOOD, calm, disc, glyph, oval, path, plate,
    shade, words)


def lounge():
    """Coffee, two arcade machines, and a pod to sleep in. Whoever is in the pod is drawn with it."""
    r = Room(300, 'orange', 'keshi_lounge')
    s = r.space
    notes = lambda x, y, z, t, sign, colour: words(s.at(x, y)[0] + 5 * t, s.at(x, y, z + 9 * t)[1], sign, 14, '#ffffff', colour)

    def bar(t=None):
        steam = '' if t is None else ''.join(
            path('M%.0f,%.0f q4,-6 0,-11 t0,-9' % s.at(x, 8.4, 42 + 8 * ((t + x) % 1)), stroke='#ffffff', width=3, stroke_opacity=.8)
            for x in (2.3, 3.1))
        return (desk(s, 1.2, 8, 3.4, 1, WOOD, 15) + s.box(2, 8.2, 1.3, .7, 15, 36, RED)
            + s.on_right(2, 8.2, 33, plate(4, 3, 13, 7, 1.4, '#ffe9c9', width=1)
                + path('M7,12 v3 M14,12 v3', width=2)) + s.thing('☕', 3.9, 8.4, 15, 14) + s.thing('🥐', 1.6, 8.4, 15, 13) + steam)

    def arcade(y, colour, t=None):
        picture = (plate(0, 0, 17, 15, 1, '#2f2b45', 'none', 0) if t is None
            else plate(0, 0, 17, 15, 1, (BLUE, VIOLET, GREEN, ORANGE)[int(t * 4)], 'none', 0)
            + glyph(('👾', '🚀', '👾', '💥')[int(t * 4)], 8.5, 7.5, 11))
        return (s.shadow(8, y, 1, 1.4) + s.box(8, y, 1, 1.5, 0, 50, colour) + s.on_left(8, y + 1.5, 50,
                plate(2, 2, 20, 7, 1.5, GOLD if t is None or int(t * 4) % 2 else '#ffffff', width=1)
                + f'<g transform="translate(3.5,12)">{picture}</g>')
            + s.box(7.5, y, .5, 1.5, 0, 20, shade(colour, .9)) + s.thing('🕹️', 7.75, y + .75, 20, 11))

    def pod(t=None):
        inside = '' if t is None else sleeper(s, 1.6, 1.6, '#5a3f2e')
        px, py = s.at(3.9, 2.7, 8)
        lid = path(f'M{px - 33},{py + 14} Q{px - 33},{py - 17} {px - 2},{py - 30} Q{px + 30},{py - 40} {px + 34},{py - 12} L{px + 17},{py + 3} L{px - 17},{py + 20}Z', '#cfeefa', width=1.5, fill_opacity=.45)
        return (s.shadow(1.4, 1.4, 4.8, 2.4) + s.box(1.4, 1.4, 4.8, 2.4, 0, 8, VIOLET)
            + bed(s, 1.6, 1.6, '#d9c8f5', inside).replace(s.shadow(1.6, 1.6, 4.4, 2), '')
            + (lid + notes(5.6, 2.6, 40, t, 'z', VIOLET) if t is not None else ''))

    pieces = ((bar, (1, 8, 4, 1)), (lambda t=None: arcade(3.2, TEAL, t), (8, 3, 1, 2)), (lambda t=None: arcade(1.2, PINK, t), (8, 1, 1, 2)),
        (pod, (1, 1, 5, 3)))
    for i, (draw, tiles) in enumerate(pieces):
        r.piece(f'still_{i + 1}', draw(), tiles, 0, i + 1)
        r.moving(f'used_{i + 1}', draw, (*tiles[:2], 0, 0), i + 5, 16)
    r.prop('sofa', cushion_row(s, 3.4, 5, 2.6, props.NAVY), (3, 5, 3, 2))
    r.board(plate(2, 2, 46, 9, 1, '#ffffff', 'none', 0, fill_opacity=.35) + glyph('🐠', 14, 15, 17) + glyph('🐟', 36, 22, 14)
        + disc(25, 9, 1.6, '#ffffff', 'none', 0), 50, 34, GEM)
    r.spots([((2, 6), (2, 7)), ((6, 5), (7, 4)), ((7, 2), (7, 2)), ((6, 2), (4, 3))], [])


def toilet():
    r = Room(302, 'aqua', 'keshi_toilet')
    s = r.space

    def cabin(x, colour, taken=False):
        """One sees under its door. The lock is red while somebody is in there."""
        front = (plate(2.5, 4, 23.8, 43, 1, '#6f93a8', 'none', 0) + plate(2.5, 4, 23.8, 35, 1.4, colour, width=1.3)
            + plate(6.2, 8, 16.4, 27, 1, shade(colour, 1.25), 'none', 0) + plate(8, 11, 13, 13, 3, '#ffffff', width=.9) + glyph('🚽', 14.5, 17.5, 11)
            + disc(22.6, 29, 2.3, RED if taken else GREEN, width=1))
        return s.shadow(x, 7, 1.74, 1.8) + s.box(x, 7, 1.74, 1.8, 0, 42, '#fbf4e6') + s.box(x, 7, 1.74, 1.8, 42, 44.4, METAL) + s.on_right(x, 7, 42, f'<g transform="scale(.96,.875)">{front}</g>')

    r.lay(''.join(s.ground(x, y, 1, 1, '#ffffff' if (x + y) % 2 else '#8edcf2', stroke='none', width=0) for x in range(1, 9) for y in range(1, 9)), calm)
    r.mat(props.dryer(s, 6.9))
    order = ((7, 3, 6, BLUE), (5, 4, 7, PINK), (3, 5, 8, GREEN), (1, 1, 2, props.LEMON))
    for i, (x, still, moving, colour) in enumerate(order):
        r.piece(f'cabin_{i + 1}', cabin(x, colour), (int(x), 7, 2, 2), 0, still, hides=True)
        r.moving(f'used_{i + 1}', lambda t, x=x, c=colour: cabin(x, c, True)
            + words(s.at(x + .9, 7, 60)[0] + (2, -2)[int(t * 4) % 2], s.at(x + .9, 7, 62)[1], ('!', '~', '♪', '…')[int(t * 4) % 4], 15,
                '#ffffff', c), (int(x), 7, 0, 0), moving, 24, hides=True)
    r.board(disc(13, 8, 4, BLUE, 'none', 0) + plate(8, 13, 10, 18, 3, BLUE, 'none', 0) + path('M23,4 V32', stroke='#aab4d0', width=2)
        + disc(33, 8, 4, PINK, 'none', 0) + path('M33,13 L41,30 H25Z', PINK, PINK, 2), 46, 36)
    r.piece('sinks', s.shadow(7.6, 1.4, 1.4, 3.4) + s.box(7.8, 1.4, 1.2, 3.4, 0, 15, '#eaf4fa')
        + ''.join(
            oval(*s.at(8.3, y, 15), 8, 4, GEM, OUTLINE, 1.2) + path('M%.0f,%.0f v-6 h-5' % s.at(8.8, y, 15), stroke='#8f9ab8', width=2)
            for y in (3.9, 2.3)), (7, 1, 2, 4))
    r.prop('towels', props.mirrors(s, 8.95, (4.7, 3.1)) + props.washing(s, 7.8, 4.8) + props.duck(s, 8.1, 3.1, 15, .7), (7, 1, 0, 0))
    r.prop('wet_floor', props.wet_floor(s, 2.5, 2.5), (2, 2, 1, 1))
    r.spots([], [((int(x), 5), (int(x), 7)) for x, *_ in order])


def study():
    """Three desks, and whoever learns sits behind them."""
    r = Room(304, 'amber', 'keshi_study')
    s = r.space

    def place(x, y, w, h, colour, t=None):
        mx, my = x + w / 2, y + h / 2
        signs = '' if t is None else words(s.at(mx, my)[0], s.at(mx, my, 46 + 8 * t)[1], ('A', '+', '?', '!')[int(t * 4) % 4], 15,
            '#ffffff', colour)
        lamp_x, lamp_y = s.at(x + w - .35, y + h - .35, 14)
        light = path(f'M{lamp_x},{lamp_y} v-12 l-8,-5', width=2.4) + path(f'M{lamp_x - 14},{lamp_y - 12} l4,-8 l7,5 l-3,5Z', colour,
            width=1.3)
        return desk(s, x, y, w, h, WOOD, 14) + light + s.thing('📘' if t is None else '📖', mx - .2, my, 14, 19) + signs

    for i, (x, y, w, h, colour) in enumerate(((2, 4.4, 2.2, 1.4, BLUE), (5, 4.4, 2.2, 1.4, GREEN), (6, 1.4, 1.4, 2.2, PINK))):
        tiles = (int(x), 4, 2, 2) if i < 2 else (6, 1, 2, 2)
        r.piece(f'desk_{i + 1}', place(x, y, w, h, colour), tiles, 0, 2 * i + 1)
        r.moving(f'reading_{i + 1}', lambda t, all=(x, y, w, h, colour): place(*all, t), (*tiles[:2], 0, 0), 2 * i + 2, 36)
    r.board(words(15, 16, 'A+B', 12) + path('M5,22 h18 M5,28 h12', stroke='#ffffff', width=1.8) + disc(39, 20, 8, 'none', '#ffffff', 1.8)
        + path('M39,12 V28 M31,20 H47', stroke='#ffffff', width=1.5), 52, 36, '#4f8a70', '#8b5a3c')
    r.piece('books', cabinet(s, 4.4, 8.1, 2.6, .9, 44, WOOD), (4, 8, 3, 1))
    r.prop('beanbag', props.beanbag(s, 2.3, 2.2, props.NAVY) + s.thing('🎧', 2.3, 2.2, 14, 15), (2, 2, 1, 1))
    r.piece('globe', s.spot(1.5, 8.5, 9) + s.tube(1.5, 8.5, 5, 0, 8, WOOD) + s.thing('🌍', 1.5, 8.5, 8, 28), (1, 8, 1, 1))
    r.spots([((3, 6), (3, 6)), ((6, 6), (6, 6)), ((8, 2), (8, 2))], [])


def intensive_care():
    r = Room(305, 'coral', 'keshi_icu')
    s = r.space
    r.board(path('M3,20 h10 l3,-12 l5,21 l4,-16 l3,7 h15', stroke=RED, width=2.6), 46, 36)
    for i, (y, cover) in enumerate(((6.6, '#a9d8f0'), (4, '#b9e0a5'), (1.4, '#ffd0a8'))):
        r.piece(f'bed_{i + 1}', bed(s, 3.6, y, cover), (3, int(y), 5, 2))
        r.moving(f'pulse_{i + 1}', lambda t, y=y: s.box(8.2, y + .6, .5, .8, 0, 26, METAL)
            + s.on_left(8.2, y + 1.6, 42, plate(0, 0, 18, 13, 2, '#2f3b46', width=1.4)
                + path('M2,7 h3 l2,-4 l2,8 l2,-4 h5', stroke=GREEN, width=1.5, stroke_dasharray=f'{6 + 16 * t:.0f} 30')),
            (8, int(y), 0, 0), 2 * i + 2, 12)
    r.moving('alarm', lambda t: s.on_left(10, 6.6, 38,
            path('M4,12 Q4,2 12,2 Q20,2 20,12Z', (RED, '#ff9ca6')[int(t * 4) % 2], width=1.5) + plate(1, 12, 22, 5, 1.5, METAL, width=1.3)),
        (9, 9, 0, 0), 7, 12)
    r.mat(''.join(s.ground(1.1, y, 2, 1.5, props.TURQUOISE) + s.ground(1.3, y + .2, 1.6, 1.1, 'none', stroke='#ffffff') for y in (6.7, 3.9, 1.1)))
    r.piece('drips', drip(s, 2.6, 8, RED) + drip(s, 2.6, 5.4, GEM) + drip(s, 2.6, 2.8, GREEN), (2, 8, 1, 1))
    r.accents(7, 4, '💗')
    r.spots([((1, y), (2, y)) for y in (7, 4, 1)], [((2, y), (3, y)) for y in (7, 4, 1)])


def reception(kind, layout, colour, glyphs):
    r = Room(kind, colour, layout, tiles=4, decor=False)
    s, colour = r.space, r.colour
    r.piece('back', s.ground(0, 0, 4, 4, shade(colour, 1.5), stroke=shade(colour, 1.05)) + s.shadow(.3, 2.7, 3.4, 1)
        + s.box(.4, 2.8, 3.2, .9, 0, 17, colour) + s.box(.3, 2.7, 3.4, 1.1, 17, 19, '#fff7ea') + s.box(2.8, .4, .9, 2.4, 0, 17, colour)
        + s.box(2.7, .3, 1.1, 2.4, 17, 19, '#fff7ea'), (0, 3, 4, 1))
    r.piece('front', s.box(1.3, .4, 1.5, .9, 0, 17, colour) + s.box(1.3, .3, 1.5, 1.1, 17, 19, '#fff7ea')
        + s.box(.4, .4, .9, 2.4, 0, 17, colour) + s.box(.3, .3, 1.1, 2.5, 17, 19, '#fff7ea')
        + s.on_left(.4, 2.4, 15, path('M10,1 h5 v4 h4 v5 h-4 v4 h-5 v-4 h-4 v-5 h4Z', '#ffffff', width=1.2))
        + s.thing(glyphs[0], .8, 2, 19, 15 if kind == 99 else 25) + s.thing(glyphs[1], 2.2, .7, 19, 13), (0, 0, 4, 1), hides=True)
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
