"""Where patients are cured."""
import props
from interior import Room
from rooms_diagnosis import BONES, blink, glow
from studio.furniture import bubbles, cabinet, desk, drip, lamp, screen, sleeper, sparkles, stool, table, tank
from studio.ink import (CREAM, DARK, GEM, GOLD, GREEN, LEAF, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, WOOD, disc, glyph, group,
    oval, path, plate, polygon, shade)


def pharmacy():
    r = Room(200, 'mint', 'keshi_pharmacy', 'pharmacy/pharmacy')
    s = r.space
    r.piece('shelf', cabinet(s, 4.6, 8, 3, 1, 52, LEAF) + cabinet(s, 1.2, 8, 3, 1, 52, LEAF), (1, 8, 7, 1))
    r.board(path('M17,3 h12 v9 h9 v12 h-9 v9 h-12 v-9 h-9 v-12 h9Z', GREEN, width=1.8)
        + path('M20,7 h6 M12,16 h5', stroke='#ffffff', width=2), 46, 36)
    r.piece('counter', s.shadow(2, 5, 4, 1) + s.box(2, 5, 4, 1, 0, 3, METAL) + s.box(2, 5, 4, 1, 3, 16, '#f4efe6') + s.box(1.9, 4.9, 4.2, 1.2, 16, 18, METAL)
        + s.on_right(2, 5, 15, path('M26,2 h5 v4 h4 v5 h-4 v4 h-5 v-4 h-4 v-5 h4Z', GREEN, width=1.2)), (2, 5, 4, 1))
    r.piece('jars', ''.join(s.tube(x, 5.5, 6, 18, 28, c) + s.tube(x, 5.5, 6.4, 28, 31, CREAM) for x, c in ((3.2, PINK), (2.4, GEM))), (2, 5, 0, 0))
    r.moving('brew', lambda t: s.tube(5.4, 5.4, 7, 18, 31, VIOLET) + bubbles(*s.at(5.4, 5.4, 33), 7, 24, 5, t), (2, 5, 0, 0), 3)
    r.prop('till', props.till(s, 3.7, 5.1, 18), (2, 5, 0, 0))
    r.prop('ladder', props.ladder(s, 3.9, 7.9, 49, RED), (1, 8, 0, 0))
    r.prop('lollipops', props.lollipops(s, 1.6, 1.6), (1, 1, 1, 1))
    r.accents(5.4, 5.4, '💊')
    r.spots([((4, 6), (4, 6))], [((7, 2), (6, 4))])


def injection():
    r = Room(201, 'coral', 'keshi_zhushe')
    s = r.space

    def giant(push):
        px, py = s.at(5.8, 7.6, 30)
        body = (plate(-9, -34, 18, 44, 4, '#eaf6ff', width=1.7, fill_opacity=.85)
            + plate(-7, -20 + push * 14, 14, 28 - push * 14, 2, PINK, 'none', 0) + plate(-7, -24 + push * 14, 14, 4, 1, DARK, width=1)
            + path(f'M0,{-24 + push * 14} V{-48 + push * 14} M-8,{-48 + push * 14} H8', width=4) + path('M-13,-34 H13', width=4)
            + path('M0,10 V28', width=2.6) + path('M-5,-14 h4 M-5,-6 h4 M-5,2 h4', width=1) + path('M5,-30 V4', stroke='#ffffff', width=2))
        return (s.spot(5.8, 7.6, 26) + s.tube(5.8, 7.6, 17, 0, 7, METAL)
            + path(f'M{px + 14:.0f},{py + 24:.0f} V{py - 26:.0f} L{px + 6:.0f},{py - 30:.0f}', width=4.6)
            + path(f'M{px + 14:.0f},{py + 24:.0f} V{py - 26:.0f} L{px + 6:.0f},{py - 30:.0f}', stroke=METAL, width=2.2)
            + f'<g transform="translate({px:.1f},{py - 12:.1f}) rotate(18) scale(1.12)">{body}</g>')

    r.board(glyph('🩹', 23, 18, 33), 46, 36, '#fff3e6')
    r.piece('syringe', giant(0), (5, 7, 2, 2), 0, 1)
    r.moving('push', lambda t: giant((0, .5, 1, .5)[int(t * 4)]), (5, 7, 0, 0), 2, 16)
    r.piece('stool', stool(s, 7, 3, PINK), (7, 3, 1, 1))
    r.prop('trolley', props.trays(s, 2.2, 5.4), (2, 5, 1, 2))
    r.prop('couch', props.couch(s, 1.2, 1.4, props.TURQUOISE) + props.patched_teddy(s, 2.2, 2.1, 13), (1, 1, 4, 2))
    r.piece('screen', s.shadow(1, 8, 3, .4)
        + ''.join(s.on_right(1 + i * .95, 8.2, 40, plate(0, 0, 15, 34, 1.5, ('#cfeaf5', '#e8f6fb')[i % 2], width=1.3)) for i in range(3)),
        (1, 8, 3, 1))
    r.prop('cactus', props.potted(s, 8.5, 1.5, '🌵', 30, props.TURQUOISE), (8, 1, 1, 1))
    r.accents(6.5, 4, '💥')
    r.spots([((5, 4), (5, 4))], [((7, 2), (7, 3))])


def makeover():
    r = Room(202, 'rose', 'keshi_zhengrong', 'face_lifting/face_lifting')
    s = r.space
    bulbs = lambda t: ''.join(disc(x, y, 2, ('#fff3b8', '#ffd257')[(i + int(t * 4)) % 2], width=.9)
        for i, (x, y) in enumerate(((1, 4), (1, 14), (1, 24), (1, 34), (27, 4), (27, 14), (27, 24), (27, 34), (8, 0), (14, 0), (20, 0))))
    mirror = lambda t: s.on_left(8.4, 4.6, 60,
        plate(-1, 0, 30, 40, 5, METAL, width=1.6) + plate(4, 4, 20, 31, 3, '#cfeaf8', width=1.1)
        + path('M8,14 L16,6 M9,22 L20,10', stroke='#ffffff', width=2.2) + bulbs(t))
    r.piece('table', s.shadow(8, 2.4, 1, 2.6) + s.box(8.2, 2.4, .9, 2.6, 0, 16, '#f7b6c6') + mirror(0), (8, 2, 1, 3))
    r.moving('lights', mirror, (8, 2, 0, 0), 2, 12)
    r.piece('chair', s.spot(6, 5, 12) + s.tube(6, 5, 7, 0, 3, METAL) + s.tube(6, 5, 3, 3, 8, METAL)
        + s.box(6.5, 4.4, .3, 1.2, 9, 28, VIOLET) + s.box(5.4, 4.4, 1.2, 1.2, 8, 12, VIOLET), (5, 4, 2, 1))
    r.piece('pots', s.thing('💄', 8.5, 4.4, 16, 12) + s.thing('🧴', 8.5, 2.9, 16, 13), (8, 2, 0, 0))
    r.piece('trolley', table(s, 3.6, 7, 1.8, 1.2, VIOLET, 14), (3, 7, 2, 1))
    r.prop('wigs', props.wigs(s, 4.9, 7.6, 14, props.TURQUOISE, LEAF), (3, 7, 0, 0))
    r.board(glyph('🤡', 12, 17, 19) + path('M21,17 h5 l-2,-3 M26,17 l-2,3', width=1.8) + glyph('👸', 36, 17, 19), 48, 34)
    r.moving('shine', lambda t: sparkles(*s.at(6, 5, 44), 26, 5, t, '#fff3b8'), (5, 4, 0, 0), 7)
    r.prop('bush', props.potted(s, 1.5, 8.5, '🌳', 32, props.TURQUOISE), (1, 8, 1, 1))
    r.accents(4.6, 5.1, '💅')
    r.spots([((3, 5), (3, 5))], [((7, 2), (5, 4))])


def electrotherapy():
    r = Room(203, 'gold', 'keshi_dianji')
    s = r.space

    def coil(x, y, lit):
        return (s.spot(x, y, 13) + s.tube(x, y, 10, 0, 6, DARK)
            + ''.join(s.tube(x, y, 5.5, 6 + i * 6, 11 + i * 6, '#d98a4f') for i in range(6))
            + s.tube(x, y, 10, 42, 48, GOLD if lit else METAL))

    def bolt(a, b, t):
        (ax, ay), (bx, by) = a, b
        points = [
            (ax + (bx - ax) * i / 6 + (0, 5, -6, 6, -5, 4, 0)[i] * (1 if int(t * 4) % 2 else -1),
                ay + (by - ay) * i / 6 + (0, -7, 6, -6, 7, -5, 0)[i]) for i in range(7)]
        d = 'M' + ' L'.join(f'{x:.0f},{y:.0f}' for x, y in points)
        return path(d, stroke='#64c7f0', width=5.4, stroke_opacity=.7) + path(d, stroke='#ffffff', width=2.2)

    def booth(inside):
        px, py = s.at(5, 4)
        glass = (path(f'M{px - 21},{py - 66} V{py - 8} A21,10 0 0,0 {px + 21},{py - 8} V{py - 66}Z', '#dff2fa', width=1.5, fill_opacity=.5)
            + path(f'M{px - 15},{py - 58} V{py - 18}', stroke='#ffffff', width=3.4, stroke_opacity=.75))
        return s.spot(5, 4, 34) + s.tube(5, 4, 26, 0, 8, DARK) + inside + glass + s.tube(5, 4, 24, 64, 71, GOLD)

    px, py = s.at(5, 4)
    skeleton = f'<g transform="translate({px - 14:.0f},{py - 56:.0f}) scale(1.08)">{plate(2, 0, 22, 44, 10, "#2f2b45", "none", 0)}{BONES}</g>'
    r.board(path('M26,3 L12,20 H21 L17,34 L34,15 H25 L31,3Z', DARK, 'none', 0), 46, 37, GOLD)
    r.piece('coils', coil(3.4, 7.6, False) + coil(8.2, 2.4, False), (3, 7, 1, 1), 0, 1)
    r.piece('booth', booth(''), (4, 3, 2, 2), 0, 2)
    r.moving('shock', lambda t: coil(3.4, 7.6, True)
        + booth(skeleton if int(t * 4) % 2
            else f'<g opacity=".85">{path(f"M{px},{py - 40} m-9,0 a9,10 0 1,0 18,0 a9,10 0 1,0 -18,0 M{px - 8},{py - 26} h16 l2,20 h-20Z", "#fff3b8")}</g>')
        + coil(8.2, 2.4, True) + bolt(s.at(3.4, 7.6, 48), s.at(5, 4, 70), t) + bolt(s.at(8.2, 2.4, 48), s.at(5, 4, 70), t + .25),
        (4, 3, 0, 0), 3)
    r.prop('toaster', props.toaster(s, 6, 7.8), (6, 7, 2, 2))
    r.piece('lever', s.shadow(2, 2, 1, 1) + s.box(2, 2, 1, 1, 0, 24, METAL)
        + s.on_right(2, 2, 20, plate(4, 2, 6, 12, 2, DARK, width=1) + path('M7,10 L12,2', width=3.2)
        + disc(12, 2, 2.6, RED, width=1.1)),
        (2, 2, 1, 1))
    r.spots([((2, 4), (2, 4))], [((5, 1), (4, 2))])


def operating():
    r = Room(204, 'teal', 'keshi_shoushu', 'operating/operating')
    s = r.space

    def op_table(patient=''):
        return (s.shadow(4, 4, 4.4, 2) + s.box(5.4, 4.6, 1.4, .8, 0, 9, METAL) + s.box(4, 4, 4.4, 2, 8, 10.6, METAL) + s.box(4, 4, 4.4, 2, 10.6, 13, '#9fd8cc')
            + (patient or s.box(4.2, 4.3, .9, 1.4, 13, 16, '#ffffff')))

    def covered(t):
        z = 1.5 * (int(t * 4) % 2)
        px, py = s.at(4.7, 5, 20)
        head = f'<g transform="translate({px - s.at(7.95, 5, 15)[0]:.1f},{py - s.at(7.95, 5, 15)[1]:.1f})">{sleeper(s, 4.2, 4, "#d08a3e")}</g>'
        tools = ('🔧', '🪛', '🧦', '🐟')
        return (
            op_table(s.box(5.3, 4.1, 3, 1.8, 13, 20 + z, '#6fc4b4') + s.ground(5.7, 4.5, 1.1, 1, '#ffdcb8', 20 + z)
                + s.box(4.2, 4.3, .9, 1.4, 13, 16, '#ffffff') + head) + s.thing(tools[int(t * 4)], 6.2, 5, 30 + 6 * (int(t * 4) % 2), 16))

    r.board(path('M3,20 h10 l3,-10 l5,18 l4,-14 l3,6 h15', stroke=GREEN, width=2.2) + path('M3,31 h22', stroke=GEM, width=2), 46, 36,
        '#2f3b46')
    r.piece('table', op_table(), (4, 4, 5, 2), 0, 1)
    r.moving('operation', covered, (4, 4, 0, 0), 2, 24)
    r.piece('lamp', lamp(s, 7, 8, 70), (7, 8, 1, 1))
    r.piece('trolley', table(s, 2, 6.6, 1.2, 2, METAL, 15) + s.thing('✂️', 2.6, 8, 15, 17) + s.thing('🪚', 2.6, 7, 15, 18), (2, 6, 1, 2))
    r.piece('monitor', s.shadow(5, 8, 1.2, 1) + s.box(5, 8, 1.2, .9, 0, 26, METAL) + screen(s, 5, 8.2, 26, GREEN, 19, 14), (5, 8, 1, 1))
    r.piece('drip', drip(s, 8.2, 2.4, RED), (8, 2, 1, 1))
    r.prop('toolbox', props.toolbox(s, 1.2, 1.4), (1, 1, 2, 1))
    r.spots([((6, 6), (6, 6))], [((3, 2), (5, 4))])


def witch_doctor():
    r = Room(205, 'clay', 'keshi_wushu', 'witchcraft/witchcraft')
    s = r.space

    mask = (path('M0,2 L-5,-6 L5,0 M18,2 L23,-6 L13,0', GOLD, width=1.2) + path('M0,0 H18 L16,18 L9,25 L2,18Z', ORANGE, width=1.4)
        + path('M3,6 L7,8.4 M15,6 L11,8.4', width=2.2) + path('M4,15 L7,13 L9,15 L11,13 L14,15 L9,20Z', '#ffffff', width=1))

    def cauldron(t, lit):
        px, py = s.at(6.4, 5.4)
        fire = (
            path(f'M{px - 14},{py + 5} Q{px - 12},{py - 12 - 4 * t} {px - 6},{py - 3} Q{px},{py - 16 + 4 * t} {px + 5},{py - 3} Q{px + 12},{py - 11} {px + 14},{py + 4}Z',
                ORANGE, width=1.3) if lit else '')
        pot = (
            path(f'M{px - 20},{py - 30} Q{px - 27},{py - 4} {px - 12},{py - 2} H{px + 12} Q{px + 27},{py - 4} {px + 20},{py - 30}Z', DARK,
                width=1.6) + path(f'M{px - 17},{py - 22} Q{px - 18},{py - 10} {px - 11},{py - 8}', stroke='#8f8fc0', width=2.6))
        brew = oval(round(px, 1), py - 30, 22, 9.4, METAL, OUTLINE, 1.6) + oval(round(px, 1), py - 30, 18, 7, '#9fe06a' if lit else '#7a9c5a', OUTLINE, 1.2)
        return s.spot(6.4, 5.4, 32) + group(fire, pot, brew, bubbles(px, py - 32, 14, 26, 7, t, '#c9f59a') if lit else '',
            transform=f'translate({px},{py}) scale(1.24) translate({-px},{-py})')

    def cabin(used):
        """A folding screen; what hangs over it belongs to whoever is behind it."""
        corners = ((1, 5.75), (1.7, 5.45), (2.4, 5.75), (3.1, 5.45))
        panels = ''
        for i, (a, b) in enumerate(zip(corners, corners[1:])):
            light, (fx, fy), (gx, gy) = (1.06, .9)[i % 2], *((a[0] + (b[0] - a[0]) * k, a[1] + (b[1] - a[1]) * k) for k in (.2, .8))
            panels += (polygon([s.at(*a), s.at(*b), s.at(*b, 36), s.at(*a, 36)], shade('#d99f5c', light), width=1.3)
                + polygon([s.at(fx, fy, 13), s.at(gx, gy, 13), s.at(gx, gy, 32), s.at(fx, fy, 32)], shade('#ffe9c4', light), 'none', 0))
        robe = s.on_right(1.4, 5.5, 38, path('M0,0 H15 L17,20 L8,17 L-2,20Z', RED, width=1.3) + path('M5,0 L8,7 L11,0', '#ffffff', width=1)) if used else ''
        return s.shadow(1, 5.3, 2.1, .6) + panels + robe

    r.board(mask, 18, 22, '#8a6450')
    r.piece('cabin', cabin(False), (1, 5, 2, 2), 149)
    r.piece('cabin_used', cabin(True), (1, 5, 0, 0), 250, 0, 0)
    r.piece('cauldron', cauldron(0, False), (5, 4, 2, 2), 0, 2)
    r.moving('brew', lambda t: cauldron(t, True), (5, 4, 0, 0), 3)
    r.piece('totem', s.spot(3.4, 8.5, 13)
        + ''.join(
            s.tube(3.4, 8.5, 9, i * 17, i * 17 + 16, c)
            + f'<g transform="translate({s.at(3.4, 8.5, 0)[0]:.0f},{s.at(3.4, 8.5, i * 17 + 7)[1] + 2:.0f})">'
            + path('M-5,-3 h3 M2,-3 h3 M-4,3 Q0,6 4,3', width=1.7) + '</g>' for i, c in enumerate((RED, GOLD, TEAL))), (3, 8, 1, 1))
    r.prop('drum', s.spot(7.8, 2.2, 12) + s.tube(7.8, 2.2, 9, 0, 15, props.TURQUOISE, '#fff3da') + s.thing('🐸', 7.8, 2.2, 14, 18), (7, 1, 1, 1))
    r.mat(s.ground(6.2, 2.4, 2.4, 2.4, props.TURQUOISE) + s.ground(6.5, 2.7, 1.8, 1.8, 'none', stroke=GOLD, width=1.6))
    r.moving('spirits',
        lambda t: s.thing('👻', 3.4, 8.5 + .4 * (int(t * 4) % 2), 58 + 14 * t, 17) + sparkles(*s.at(6.4, 5.4, 56), 20, 4, t, '#c9f59a'),
        (5, 4, 0, 0), 8)
    r.accents(6.4, 5.4, '🔮')
    r.spots([((1, 8), (6, 7))], [((6, 2), (7, 3))])      # the cabin is three tiles in front of where the doctor waits


def acupuncture():
    r = Room(206, 'bamboo', 'keshi_acupuncture', 'acupuncture/acupuncture_room')
    s = r.space

    def pot(patient, t=0):
        px, py = s.at(6, 5.4)
        inside = ''
        if patient:
            needles = ''.join(
                path(f'M{px + a},{py - 62 + b} l{a * .5:.0f},-9', stroke='#8f9ab8', width=1.6)
                + disc(px + a * 1.5, py - 71 + b, 1.7, RED, width=.8) for a, b in ((-12, 5), (-7, 0), (0, -2), (7, 0), (12, 5)))
            inside = (
                f'<g transform="translate({px - s.at(7.95, 6.4, 15)[0]:.0f},{py - 50 - s.at(7.95, 6.4, 15)[1] + (int(t * 4) % 2)}) ">{sleeper(s, 4.2, 5.4, "#3a2d2d")}</g>'
                + needles)
        back = oval(px, py - 38, 28, 11, '#8a5a3a', OUTLINE, 1.6) + oval(px, py - 37, 23, 8, '#a8c070', OUTLINE, 1.1)
        body = path(f'M{px - 28},{py - 38} Q{px - 36},{py - 6} {px - 16},{py} Q{px},{py + 5} {px + 16},{py} Q{px + 36},{py - 6} {px + 28},{py - 38} A28,11 0 0,1 {px - 28},{py - 38}Z',
            '#c97f58', width=1.7)
        mark = (path(f'M{px - 9},{py - 20} a9,9 0 1,0 18,0 a9,9 0 1,0 -18,0', '#f4efe6', width=1.3)
            + path(f'M{px},{py - 29} a4.5,4.5 0 0,1 0,9 a4.5,4.5 0 0,0 0,9 a9,9 0 0,1 0,-18Z', DARK, 'none', 0))
        steam = (
            ''.join(
                path(f'M{px + a},{py - 50 - 10 * ((t + a / 40) % 1):.0f} q4,-6 0,-12 t0,-10', stroke='#ffffff', width=3,
                    stroke_opacity=.75) for a in (-20, 20)) if patient else '')
        return s.spot(6, 5.4, 36) + back + inside + body + mark + steam

    r.piece('pot', pot(False), (5, 4, 2, 3), 10039, 1)
    r.moving('boiling', lambda t: pot(True, t), (5, 4, 0, 0), 2, 12, tag=10045)
    r.piece('drawers', s.shadow(2.2, 8, 3.4, 1) + s.box(2.2, 8, 3.4, .9, 0, 42, '#a9714a')
        + s.on_right(2.2, 8, 40, ''.join(
                plate(3 + i * 8, 3 + j * 9, 6.6, 7.4, .8, '#d9a066', width=.9) + disc(6.3 + i * 8, 6.7 + j * 9, .9, GOLD, width=.6)
                for i in range(6) for j in range(4))), (2, 8, 4, 1), 10044)
    r.moving('smoke', lambda t: bubbles(*s.at(8.2, 2.4, 20), 4, 30, 4, t), (7, 1, 0, 0), 4, tag=10048)
    r.piece('burner',
        s.spot(8.2, 2.4, 10) + s.tube(8.2, 2.4, 7, 0, 13, GOLD) + path('M%.0f,%.0f v-10' % s.at(8.2, 2.4, 14), stroke=RED, width=2),
        (7, 1, 1, 1), 10049)
    r.board(disc(17, 8, 5, '#ffdcb8', width=1.2) + path('M17,13 V26 M7,17 H27 M17,26 L11,36 M17,26 L23,36', stroke='#e0a878', width=5)
        + ''.join(disc(x, y, 1.5, RED, 'none', 0) for x, y in ((17, 16), (9, 17), (25, 17), (17, 22), (14, 30), (20, 30), (17, 7))), 34, 40,
        '#fff6e3')
    r.prop('vase', props.vase(s, 1.6, 1.6), (1, 1, 1, 1))
    r.mat(props.carpet(s, 6, 5.4, 56, props.NAVY, '#ffffff'))
    r.accents(6, 5, '🌿')
    r.spots([((4, 7), (4, 7))], [((3, 2), (5, 7))])


def biochem():
    r = Room(207, 'slime', 'keshi_shenghua', 'biochemistry/biochemistry')
    s = r.space
    r.board(glyph('☣️', 23, 16, 27), colour='#f4ffe6')
    r.piece('tank_back', s.spot(8, 3, 38) + s.tube(8, 3, 28, 0, 9, DARK) + s.tube(8, 3, 26, 9, 13, '#7ccf5f'), (7, 2, 2, 2))

    def front(t, lit):
        px, py = s.at(8, 3)
        glass = (
            path(f'M{px - 25},{py - 84} V{py - 10} A25,12 0 0,0 {px + 25},{py - 10} V{py - 84}Z', '#9be36a' if lit else '#d5f0e0',
                width=1.5, fill_opacity=.38) + path(f'M{px - 18},{py - 74} V{py - 22}', stroke='#ffffff', width=4, stroke_opacity=.7))
        return glass + (bubbles(px, py - 12, 17, 60, 9, t, '#e4ffc9') if lit else glyph('☣️', px + 2, py - 40, 27)) + s.tube(8, 3, 27, 82,
            90, METAL)

    r.piece('tank', front(0, False), (7, 2, 0, 0), 0, 2, hides=True)
    r.moving('tank_on', lambda t: front(t, True), (7, 2, 0, 0), 3, hides=True)
    r.moving('console', lambda t: screen(s, 4.3, 2.9, 14, (GREEN, GOLD)[int(t * 4) % 2], 18, 12) + blink(s, 4.4, 2.5, 9, t), (4, 2, 0, 0), 4)
    r.piece('desk', desk(s, 3.8, 2.5, 2.4, 1.3, '#dcecd2', 14) + screen(s, 4.3, 2.9, 14, '#7f8fb8', 18, 12), (4, 2, 2, 2))
    r.piece('barrels', ''.join(s.tube(x, y, 9.4, 0, 24, c) + s.thing(g, x, y - .5, 6, 12)
            for x, y, c, g in ((6.4, 8.6, GOLD, '☢️'), (5.2, 8.6, LEAF, '☣️'))), (5, 8, 2, 1))
    r.prop('pet', s.spot(2.5, 7.5, 14) + s.thing('🐙', 2.5, 7.5, 0, 32), (2, 7, 1, 1))
    r.accents(8, 3, '🧪')
    r.spots([((5, 4), (5, 4))], [((6, 1), (7, 2))])


def teleporter():
    r = Room(208, 'aqua', 'keshi_chuansong', 'teleport/teleport')
    s = r.space

    def pad(x, y, lit, t=0):
        rings = (
            ''.join(
                oval(*map(lambda v: round(v, 1), s.at(x, y, 8 + 56 * ((t + i / 3) % 1))), 24, 11, 'none', '#ffffff', 2.6,
                    stroke_opacity=.9 - .6 * ((t + i / 3) % 1)) for i in range(3)) if lit else '')
        px, py = s.at(x, y, 7)
        beam = (
            path(f'M{px - 24},{py} L{px - 24},{py - 66} H{px + 24} L{px + 24},{py} A24,11 0 0,1 {px - 24},{py}Z', GEM, 'none', 0,
                fill_opacity=.3 if lit else .14))
        return s.spot(x, y, 38) + s.tube(x, y, 31, 0, 5, METAL) + s.tube(x, y, 25, 5, 7, GEM if lit else '#9fc3d8') + beam + rings

    planets = ''.join(oval(23, 18, a, b, 'none', '#8fb4e8', 1) for a, b in ((11, 6), (19, 11))) + disc(23, 18, 4.4, GOLD, 'none', 0)
    r.board(planets + disc(12.4, 17, 2.6, GEM, 'none', 0) + disc(38, 25, 3.2, PINK, 'none', 0) + disc(36, 7, 1, '#ffffff', 'none', 0), 46,
        36, '#2f3b66')
    r.piece('pads', pad(6.6, 6.2, False), (5, 5, 3, 3), 0, 1)
    r.moving('beam', lambda t: pad(6.6, 6.2, True, t) + sparkles(*s.at(6.6, 6.2, 40), 28, 5, t), (5, 5, 0, 0), 2)
    r.piece('arms',
        ''.join(s.box(x, y, .6, .6, 0, 58, METAL) + s.tube(x + .3, y + .3, 9, 58, 66, GEM) + glow(s, x + .3, y + .3, 70, 9, GEM, .6) for x,
        y in ((6.6, 8.6), (3.4, 8.6))),
        (6, 8, 1, 1))
    r.piece('console', s.shadow(1.4, 4, 1.4, 2) + s.box(1.4, 4, 1.3, 2, 0, 11, METAL) + s.wedge(1.4, 4, 1.3, 2, 11, 12, 18, '#dfe7f4')
        + s.thing('🛰️', 2.1, 4.5, 16, 17), (1, 4, 2, 2))
    r.prop('luggage', props.suitcase(s, 2.2, 1.6, ORANGE, '🌍') + props.suitcase(s, 1.3, 1, RED, '🪐'), (1, 1, 2, 1))
    r.spots([((3, 6), (3, 6))], [((7, 2), (6, 6))])


def wishing_well():
    r = Room(209, 'violet', 'keshi_wishing', 'wishingroom/wishingroom')
    s = r.space

    def cloud(lit):
        px, py = s.at(7.4, 7, 2)
        return path(f'M{px - 34},{py + 4} Q{px - 44},{py - 10} {px - 28},{py - 14} Q{px - 24},{py - 28} {px - 6},{py - 22} Q{px + 8},{py - 32} {px + 18},{py - 18} Q{px + 40},{py - 20} {px + 36},{py - 2} Q{px + 34},{py + 10} {px + 16},{py + 8} Q{px},{py + 16} {px - 14},{py + 8} Q{px - 28},{py + 12} {px - 34},{py + 4}Z',
            '#fff7e0' if lit else '#ffffff', width=1.6)

    def well():
        return s.spot(4.4, 4.4, 30) + s.tube(4.4, 4.4, 22, 0, 18, METAL, '#5a6fa8') + oval(*s.at(4.4, 4.4, 17), 16, 7, GEM, OUTLINE,
            1.2)

    lantern = lambda x, y, lit: s.spot(x, y, 8) + s.tube(x, y, 2, 0, 22, WOOD) + s.tube(x, y, 7, 22, 34, GOLD if lit else '#f0d9a0') + (
        glow(s, x, y, 30, 15, '#ffe08a', .5) if lit else '')
    places = ((2, 7.6), (7.8, 2), (1.8, 2), (8.6, 5), (5, 8.6))
    for i, (x, y) in enumerate(places):
        r.piece(f'lantern_{i + 1}', lantern(x, y, False), (int(x), int(y), 1, 1), 0, 2 * i + 1)
        r.piece(f'lantern_lit_{i + 1}', lantern(x, y, True), (int(x), int(y), 0, 0), 0, 2 * i + 2, 0)
    r.board(glyph('🌠', 23, 18, 32), 46, 36, '#4a3f7a')
    r.mat(s.ground(5.4, 5.4, 3.4, 3.2, props.LEMON) + s.ground(5.7, 5.7, 2.8, 2.6, 'none', stroke=RED, width=2))
    r.piece('altar', cloud(False), (6, 6, 3, 2), 0, 11)
    for i, figure in enumerate(('🧞', '🧚', '🧜')):
        r.moving(f'god_{i + 1}',
            lambda t, g=figure: s.thing(g, 7.4, 7, 14 + 3 * (int(t * 4) % 2), 50) + sparkles(*s.at(7.4, 7, 36), 34, 5, t, '#fff3b8'),
            (6, 6, 0, 0), 12 + i, 8, 4, 10072, prefix=f'god_{i + 1}_')
    r.moving('pedestals', lambda t: cloud(True) + glow(s, 7.4, 7, 8, 26, '#ffe08a', .3 + .2 * (int(t * 4) % 2)), (6, 6, 0, 0), 15, 8, 4,
        10054, prefix='pedestals_')
    r.piece('well', well() + s.thing('🪙', 4.4, 4.3, 20, 10), (3, 3, 2, 2))
    r.spots([((3, 6), (3, 6))], [((6, 3), (6, 3))])


def cloning():
    r = Room(210, 'orange', 'keshi_clone')
    s = r.space
    r.board(glyph('🐑', 12, 16, 21) + glyph('🐑', 34, 16, 21), colour='#fff3e6')

    def machine(t, lit, tanks=(0, 1)):
        body = ''
        for k, (x, y) in ((k, ((2.5, 7.5), (7, 3))[k]) for k in tanks):
            px, py = s.at(x, y)
            ghost = (
                path(f'M{px},{py - 54} m-11,0 a11,12 0 1,0 22,0 a11,12 0 1,0 -22,0 M{px - 9},{py - 40} h18 l3,24 h-24Z', '#fff3da', 'none',
                    0, fill_opacity=(t if k else 1 - t * .3)) if lit else '' if k else glyph('🐑', px, py - 32, 27))
            body += tank(s, x, y, 19, 70, ORANGE if lit else '#dfe7f4', ghost + (bubbles(px, py - 16, 12, 44, 6, t) if lit else ''))
        return body

    # It lies on the floor: over their heads it would hide the sign.
    hose = 'M%.0f,%.0f L%.0f,%.0f' % (*s.at(2.5, 7.5), *s.at(7, 3))
    r.behind(path(hose, width=11) + path(hose, stroke=METAL, width=8) + path(hose, stroke=GOLD, width=3, stroke_dasharray='7 9'))
    r.piece('original', machine(0, False, (0,)), (2, 7, 2, 2))
    r.piece('copy', machine(0, False, (1,)), (6, 2, 2, 2))
    r.moving('copying', lambda t: machine(t, True), (6, 2, 0, 0), 1, 16)
    r.piece('console', s.shadow(3.2, 3, 1.6, 1) + s.box(3.2, 3, 1.6, 1, 0, 12, DARK) + s.thing('🧬', 4, 3.5, 12, 16), (3, 3, 2, 1))
    r.prop('twins', props.twins(s, 1.4, 1.5), (1, 1, 2, 1))
    r.spots([((3, 5), (3, 5))], [((5, 2), (5, 4))])
