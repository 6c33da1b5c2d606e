"""The rooms: for each type one colour and one big thing that says what it is for.

A room is a list of pieces. Each piece is a frame as large as the room's picture, so all of them stand at the same place
and none needs coordinates; room/rooms.txt says in which order they are drawn and what moves while somebody is treated,
and a tile map for each room which tiles they block. Doors open in the middle of a wall (tiles 3 to 5), so the outer ring stays free there.
Tiles are x, y, width and height. Width and height 0 stand for what hangs on a wall or lies on the floor (9, 9), or on the
piece that begins on that tile.
"""
from studio.easel import picture, sheet, text
from studio.furniture import (bed, bubbles, cabinet, chair, cushion_row, desk, drip, lamp, plant, poster, rug, screen, sleeper, sparkles, stool, table, tank,
                              window)
from studio.ink import (AMBER, BLUE, CREAM, DARK, GEM, GOLD, GREEN, INDIGO, LEAF, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, WOOD, disc, fall, glyph, oval, path, plate, polygon, shade, star_points, words)
from studio.iso import Space
from studio.wallpaper import corner, floor, front

HEADROOM = 84       # points above the far corner of the floor
ROOMS = []
# How many pieces take part in a treatment.
TAKING_PART = {100: 3, 101: 4, 102: 3, 103: 8, 104: 7, 105: 3, 106: 5, 107: 3, 108: 2, 109: 3, 200: 3, 201: 4, 202: 7, 203: 3, 204: 2, 205: 8, 206: 4, 207: 4, 208: 2, 209: 15, 210: 1, 300: 8, 302: 8,
               304: 6, 305: 7}


class Room:
    def __init__(self, kind, colour, layout, cure_sheet=None, tiles=10, decor=True):
        self.kind, self.colour, self.layout, self.tiles = kind, colour, layout, tiles
        self.width, self.height = tiles * 32, tiles * 16 + HEADROOM
        self.space = Space(tiles * 16, self.height)
        self.cure_sheet = cure_sheet or f'room/{kind}'
        self.pieces, self.staff, self.patients = [], [], []
        ROOMS.append(self)
        if decor:
            s = self.space
            self.piece('rug', rug(s, 1, 1, 8, 8, colour), (9, 9, 0, 0))
            self.piece('windows', window(s, .7, 10, 'l') + window(s, 7.4, 10, 'l') + window(s, 10, 2.4, 'b'), (9, 9, 0, 0))

    def piece(self, name, drawing, tiles, tag=0, cure=0, rest=1, over=None):
        """`cure`: its number among what takes part in a treatment. `over`: a tile whose visitor it hides."""
        self.pieces.append((f'room_{self.kind}_{name}', [drawing], 0, tiles, self.order(tiles, over), tag, cure, rest))

    def moving(self, name, move, tiles, cure, frames=8, drawings=4, tag=0, rest=0, prefix=None, over=None):
        """`move` draws a moment between 0 and 1 of the round."""
        self.pieces.append((prefix or f'room_{self.kind}_{name}_', [move(i / drawings) for i in range(drawings)], frames, tiles, self.order(tiles, over), tag, cure, rest))

    def order(self, tiles, over):
        """The drawing order among people, who take that of their tile: 1 in the far corner, tiles x tiles in the near one."""
        farther = lambda depth: sum(x + y > depth for x in range(self.tiles) for y in range(self.tiles))
        if over:
            return farther(sum(over) - 1) + 1
        x, y, w, h = tiles
        if not w:
            return next((order for _, _, _, (a, b, c, _), order, *_ in self.pieces if (a, b) == (x, y) and c), 0)
        return farther(x + y + max(w, h) - 2)

    def accents(self, x, y, figure='✨'):
        """Small signs of a treatment for the numbers that no piece has taken."""
        taken = {piece[-2] for piece in self.pieces}
        for i, cure in enumerate(n for n in range(1, TAKING_PART[self.kind] + 1) if n not in taken):
            place = (x + (0, -1.4, 1.2, -.6, 1.8, -2)[i % 6], y + (0, 1, -1.2, -1.6, .8, .4)[i % 6], (54, 44, 38, 62, 50, 34)[i % 6])
            self.moving(f'accent_{cure}', lambda t: self.space.thing(figure, *place[:2], place[2] + 8 * t, 12), (0, 0, 0, 0), cure, 12, over=(max(0, int(x) - 2), max(0, int(y) - 2)))

    def spots(self, staff, patients):
        """Tiles where people wait and where they work or are treated: ((idle), (cure))."""
        blocked = {(x + i, y + j) for _, _, _, (x, y, w, h), *_ in self.pieces for i in range(w) for j in range(h)}
        if wrong := [idle for idle, _ in staff + patients if idle in blocked and self.tiles > 4]:
            raise ValueError(f'room {self.kind}: furniture stands where people wait: {wrong}')
        self.staff, self.patients = staff, patients

    def frames(self):
        for name, drawings, frames, *_ in self.pieces:
            for i in range(max(frames, 1)):
                yield (f'{name}{i + 1:04}' if frames else name, self.width, self.height, drawings[i * len(drawings) // max(frames, 1)])


def glow(s, x, y, z, size, colour, strength=.5):
    px, py = s.at(x, y, z)
    return oval(round(px, 1), round(py, 1), size, size * .8, colour, fill_opacity=strength * .5) + oval(round(px, 1), round(py, 1), size * .6, size * .5, '#ffffff', fill_opacity=strength)


def blink(s, x, y, z, turn, colours=(GREEN, GOLD, RED)):
    """Three lamps on a face to the lower right, lit in turn."""
    return s.on_right(x, y, z, ''.join(disc(i * 5, 0, 1.9, c if int(turn * 4) % 3 == i else shade(c, .55), width=.8) for i, c in enumerate(colours)))


# --- diagnosis ---

def general_practice():
    r = Room(100, BLUE, 'keshi_diagnosis', 'consulting_article/consulting_article')
    s = r.space
    r.piece('chart', poster(s, 9.99, 8.6, 'b', ''.join(words(10, 6 + i * 6, t, 7 - i * 1.2, OUTLINE) for i, t in enumerate(('E', 'F P', 'T O Z')))), (9, 8, 0, 0))
    r.piece('cabinet', cabinet(s, 7, 7.6, 2, 1.2), (7, 7, 2, 2))
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.piece('patient_chair', chair(s, 6.7, 4.2, PINK), (6, 4, 1, 1), 1820, 3)
    r.piece('desk', desk(s, 4, 3, 1.8, 3.6) + s.box(4.3, 5.6, .7, .6, 15, 19, RED) + s.thing('📋', 4.8, 3.8, 15, 12), (4, 3, 2, 4))
    r.piece('screen', screen(s, 4.6, 4.6, 15, '#7f8fb8', face='left'), (4, 3, 0, 0))
    r.moving('computer', lambda t: screen(s, 4.6, 4.6, 15, (BLUE, TEAL)[int(t * 4) % 2], face='left') + sparkles(*s.at(4.6, 5, 36), 9, 2, t), (4, 3, 0, 0), 1, 16, 4, 1841, prefix='computer_')
    r.piece('doctor_chair', chair(s, 2.8, 4.2, INDIGO, '-x'), (3, 4, 1, 1), 1821, 2)
    r.spots([((2, 2), (3, 4))], [((7, 2), (6, 4))])


def advanced_clinic():
    r = Room(101, INDIGO, 'keshi_gaojizhenduan', 'consulting_high_article/consulting_high_article')
    s = r.space

    def arch(lit, t=0):
        ring = path('M2,62 V26 Q2,2 26,2 Q50,2 50,26 V62 H39 V27 Q39,14 26,14 Q13,14 13,27 V62Z', '#eef1f8', width=1.6) + path('M7,60 V27 Q7,8 26,8 Q45,8 45,27 V60', stroke=lit, width=3)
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


BONES = (disc(13, 8, 5, '#eaf6ff', 'none', 0) + path('M13,13 V31 M6,17 Q13,14 20,17 M7,21 Q13,18 19,21 M8,25 Q13,22 18,25 M9,32 Q13,30 17,32 M10,33 V41 M16,33 V41 M6,17 L4,27 M20,17 L22,27', stroke='#eaf6ff', width=1.9)
         + disc(11.2, 7.6, 1.3, '#2f3b66', 'none', 0) + disc(15, 7.6, 1.3, '#2f3b66', 'none', 0))


def x_ray():
    r = Room(102, VIOLET, 'keshi_xray')
    s = r.space

    def stand(inside):
        frame = plate(0, 0, 32, 54, 4, METAL, width=1.6) + plate(3, 4, 26, 45, 2, '#2f3b66', width=1.2) + inside
        return s.shadow(6.8, 4, 1, 2.6) + s.box(7, 4, .7, 2.2, 0, 8, METAL) + s.on_left(7, 6.2, 64, frame)

    r.piece('stand', stand(path('M3,26 H29 M16,4 V49', stroke='#55639a', width=1)), (7, 4, 1, 2))
    r.moving('bones', lambda t: stand(f'<g transform="translate(3,5)" opacity="{.65 + .35 * (int(t * 4) % 2)}">{BONES}</g>' + path(f'M3,{6 + 40 * t:.0f} H29', stroke=GREEN, width=2)), (7, 4, 0, 0), 1)
    r.piece('desk', desk(s, 2.6, 6.8, 2.8, 1.4, '#b9a5e0', 14) + screen(s, 3, 7.2, 14, '#7f8fb8', 17, 12), (2, 6, 3, 2))
    r.moving('screen', lambda t: screen(s, 3, 7.2, 14, (VIOLET, GEM)[int(t * 4) % 2], 17, 12), (2, 6, 0, 0), 2)
    r.piece('lead_wall', s.shadow(2, 4.8, .4, 2) + s.box(2.2, 5, .3, 1.8, 0, 34, VIOLET) + s.on_left(2.2, 6.4, 30, plate(0, 0, 18, 14, 2, '#cfe9f5', width=1.1)), (2, 5, 1, 2))
    r.moving('warning', lambda t: s.on_left(10, 7.8, 60, plate(0, 0, 22, 12, 3, (RED, '#ffb0b8')[int(t * 4) % 2], width=1.4) + words(11, 9, 'X', 9)), (9, 9, 0, 0), 3)
    r.piece('plant', plant(s, 8, 1), (8, 1, 1, 1))
    r.spots([((4, 5), (4, 5))], [((5, 2), (6, 4))])


def ward():
    r = Room(103, PINK, 'keshi_ward')
    s = r.space
    rows = [(6.9, '#b9e0a5', '#5a3f2e'), (4.9, '#ffe08a', '#e2c044'), (2.9, '#a9d8f0', '#b0552f'), (.9, '#f7b6c6', '#2f2b45')]
    for i, (y, cover, hair) in enumerate(rows):
        r.piece(f'bed_{i + 1}', bed(s, 4.2, y, cover), (4, int(y + .2), 5, 2), 0, i + 1)
        r.moving(f'sleeper_{i + 1}', lambda t, y=y, cover=cover, hair=hair: bed(s, 4.2, y, cover, sleeper(s, 4.2, y, hair)) + words(s.at(8.2, y + 1)[0] + 8 + 5 * t, s.at(8.2, y + 1)[1] - 24 - 8 * t, 'z', 10 + 3 * t, '#ffffff', INDIGO), (4, int(y + .2), 0, 0), i + 5, 12, 3)
    r.piece('drip', drip(s, 3.2, 7.9), (3, 7, 1, 1))
    r.piece('plant', plant(s, .6, 8), (1, 8, 1, 1))
    r.spots([((1, 7), (3, 8)), ((1, 5), (3, 6)), ((1, 3), (3, 4)), ((1, 1), (3, 2))], [((2, y), (3, y)) for y in (7, 5, 3, 1)])


def psychology():
    r = Room(104, LEAF, 'keshi_jingshen', 'jingshen_room/jingshen_room')
    s = r.space
    books = ''.join(plate(3 + (i % 6) * 5.2, 4 + (i // 6) * 11, 4, 9, .6, (RED, BLUE, GOLD, GREEN, VIOLET, ORANGE)[(i * 5) % 6], OUTLINE, .7) for i in range(18))
    r.piece('books', s.shadow(6.8, 7.8, 2.4, 1) + s.box(7, 8, 2.2, .9, 0, 44, WOOD) + s.on_right(7, 8, 42, plate(1.4, 1.4, 32, 36, 1, shade(WOOD, .7), 'none', 0) + books), (7, 8, 2, 1))
    r.piece('couch', s.shadow(5, 3.6, 3.6, 1.8) + s.box(5, 3.6, 3.6, 1.8, 3, 10, '#d98a6f') + s.wedge(7.2, 3.6, 1.4, 1.8, 10, 11, 20, '#d98a6f') + s.box(5, 3.6, 2.2, 1.8, 10, 12, shade('#d98a6f', 1.2)), (5, 3, 4, 2))
    r.piece('armchair', s.shadow(2.4, 6, 1.8, 1.8) + s.box(2.4, 6, 1.7, 1.7, 0, 9, LEAF) + s.box(2.4, 7.4, 1.7, .4, 0, 24, LEAF) + s.box(3.8, 6, .35, 1.7, 0, 14, LEAF) + s.box(2.3, 6, .35, 1.7, 0, 14, LEAF), (2, 6, 2, 2))
    r.piece('clock', s.on_left(10, 8.8, 56, disc(10, 10, 9, '#ffffff', width=1.6) + path('M10,4 V10 L14,12', width=1.6)), (9, 9, 0, 0))
    r.piece('side_table', s.spot(6, 2, 9) + s.tube(6, 2, 2.4, 0, 10, WOOD) + s.tube(6, 2, 9, 10, 12, WOOD) + s.thing('🧻', 6, 2, 12, 11), (5, 1, 1, 1))
    r.piece('plant', plant(s, 1, 1), (1, 1, 1, 1))
    brain = lambda t: s.thing('💭', 8.4, 4.4, 58 + 2 * (int(t * 4) % 2), 34) + s.thing(('🐑', '🎠', '🧸', '🌈')[int(t * 4) % 4], 8.45, 4.3, 68, 15)
    r.moving('thought', brain, (5, 3, 0, 0), 6, 48)
    r.moving('pendulum', lambda t: s.on_left(10, 7.4, 56, path(f'M8,0 L{8 + (-7, 0, 7, 0)[int(t * 4)]},18', width=1.4) + disc(8 + (-7, 0, 7, 0)[int(t * 4)], 20, 3.4, GOLD, width=1.3)), (9, 9, 0, 0), 7, 16)
    r.accents(6, 4, '💬')
    r.spots([((3, 5), (4, 5))], [((4, 2), (6, 4))])


def laboratory():
    r = Room(105, TEAL, 'keshi_lab')
    s = r.space
    rack = lambda x, y, t=0: ''.join(s.tube(x + i * .45, y, 2.6, 15, 24, (RED, GOLD, GREEN, VIOLET)[(i + int(t * 4)) % 4]) for i in (3, 2, 1, 0))
    r.piece('bench', desk(s, 2.4, 6.8, 5, 1.4, '#e6eef2', 15) + s.thing('🔬', 3.2, 7.4, 15, 26) + s.thing('⚗️', 6.8, 7.4, 15, 20), (2, 6, 6, 2))
    r.piece('tubes', rack(4.3, 7.5), (2, 6, 0, 0), 0, 1)
    r.moving('tubes_on', lambda t: rack(4.3, 7.5, t) + bubbles(*s.at(5, 7.5, 26), 8, 18, 4, t), (2, 6, 0, 0), 2)
    r.piece('fridge', s.shadow(8, 6.6, 1, 1.4) + s.box(8, 6.6, 1, 1.4, 0, 46, '#dcecf2') + s.on_left(8, 8, 44, path('M2,16 H20', width=1.4) + path('M5,6 V12 M5,20 V28', width=2) + glyph('❄️', 14, 28, 9)), (8, 6, 1, 2))
    r.piece('patient_chair', chair(s, 6, 3.6, RED), (6, 3, 1, 1), 0, 3)
    r.piece('trolley', table(s, 3.6, 3.4, 1.3, 1.3, METAL, 14) + s.thing('💉', 4.2, 4, 14, 14), (3, 3, 1, 1))
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.spots([((5, 5), (6, 2))], [((7, 2), (6, 3))])


def ultrasound():
    r = Room(106, AMBER, 'keshi_ultrasound')
    s = r.space
    cart = lambda c, t=0: (s.shadow(3, 5.4, 1.6, 1.6) + s.box(3, 5.4, 1.6, 1.6, 2, 22, '#eef1f8') + s.wedge(3, 5.4, 1.6, 1.6, 22, 24, 28, METAL) + screen(s, 3.2, 6, 26, c, 20, 16) + blink(s, 3.3, 5.4, 16, t))
    baby = ('🐣', '👶', '🐟', '🧸')
    r.piece('cart', cart('#6a6f92'), (3, 5, 2, 2), 0, 1)
    r.moving('cart_on', lambda t: cart('#3a4a6c', t) + s.on_right(3.2, 6.2, 39, glyph(baby[int(t * 4) % 4], 10, 8, 11)), (3, 5, 0, 0), 2, 48)
    r.piece('bed', bed(s, 4.6, 7, '#ffe0ae'), (4, 7, 5, 2))
    r.piece('plate', s.ground(5.6, 3.4, 2, 2, METAL, 0) + s.box(5.7, 3.5, 1.8, 1.8, 0, 4, '#eef1f8'), (5, 3, 2, 2))
    r.moving('waves', lambda t: ''.join(oval(*map(lambda v: round(v, 1), s.at(6.6, 4.4, 6 + 40 * ((t + i / 3) % 1))), 18, 9, 'none', GOLD, 2, stroke_opacity=.9 - .7 * ((t + i / 3) % 1)) for i in range(3)), (5, 3, 0, 0), 5)
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.accents(6, 4)
    r.spots([((4, 3), (6, 2))], [((2, 3), (6, 4))])


def mri():
    r = Room(107, INDIGO, 'keshi_mri')
    s = r.space
    r.piece('core', s.spot(5, 5, 46) + s.tube(5, 5, 30, 0, 10, METAL) + s.tube(5, 5, 22, 10, 46, '#eef1f8') + s.tube(5, 5, 25, 46, 54, INDIGO) + glow(s, 5, 5, 54, 12, GEM, .6), (4, 4, 2, 2))
    for i, (x, y, colour) in enumerate(((4.4, 1.9, BLUE), (4.4, 7, GREEN), (1.9, 4.4, PINK))):
        r.piece(f'seat_{i + 1}', stool(s, x, y, colour), (int(x), int(y), 1, 1))
        r.moving(f'ring_{i + 1}', lambda t, x=x, y=y, c=colour: ''.join(oval(*map(lambda v: round(v, 1), s.at(x + .5, y + .5, 12 + 52 * ((t + k / 2) % 1))), 20, 10, 'none', c, 3, stroke_opacity=.85) for k in range(2)), (int(x), int(y), 0, 0), i + 1)
    r.piece('plant', plant(s, 8, 8), (8, 8, 1, 1))
    r.spots([((2, 2), (3, 3)), ((2, 7), (3, 6)), ((2, 6), (3, 5))], [((3, 2), (4, 2)), ((3, 7), (4, 7)), ((1, 5), (2, 4))])


def sleep_lab():
    r = Room(108, '#5f6fb8', 'keshi_sleep')
    s = r.space

    def pod(patient, lid):
        px, py = s.at(6.4, 5)
        glass = path(f'M{px - 44},{py - 12} Q{px - 40},{py - 46} {px + 4},{py - 56} Q{px + 44},{py - 60} {px + 46},{py - 34} L{px + 30},{py - 12} L{px - 22},{py + 8}Z', '#bfe6f5', width=1.5, fill_opacity=.42) + path(f'M{px - 30},{py - 26} Q{px - 20},{py - 42} {px + 4},{py - 48}', stroke='#ffffff', width=3, stroke_opacity=.8)
        return s.shadow(4, 3.8, 5, 2.4) + s.box(4, 3.8, 4.8, 2.4, 0, 10, INDIGO) + bed(s, 4.2, 4, '#8f9ae0', patient).replace(s.shadow(4.2, 4, 4.4, 2), '') + (glass if lid else '')

    r.piece('pod', pod('', False), (4, 3, 5, 3), 0, 1)
    r.moving('dream', lambda t: pod(sleeper(s, 4.2, 4, '#b0552f'), True) + s.thing('💭', 8.8, 5, 62 + 2 * (int(t * 4) % 2), 32) + s.thing(('🐑', '🐑', '🌙', '⭐')[int(t * 4) % 4], 8.85, 4.9, 71, 14), (4, 3, 0, 0), 2, 36)
    r.piece('console', desk(s, 2.6, 7.4, 2.6, 1.2, DARK, 14) + screen(s, 3, 7.6, 14, VIOLET, 18, 12), (2, 7, 3, 1))
    r.piece('stars', s.on_left(10, 8.8, 56, ''.join(polygon(star_points(x, y, 4, .5), GOLD, OUTLINE, .9) for x, y in ((4, 8), (14, 16), (24, 6)))), (9, 9, 0, 0))
    r.piece('plant', plant(s, 8, 8, 1, '#8f9ae0'), (8, 8, 1, 1))
    r.spots([((3, 5), (3, 5))], [((5, 2), (4, 3))])


def gene_lab():
    r = Room(109, GREEN, 'keshi_gene')
    s = r.space

    def helix(t):
        from math import pi, sin
        px, py = s.at(8, 8)
        rungs = ''
        for i in range(11):
            a = sin(i * .62 + t * 2 * pi)
            y = py - 14 - i * 5.4
            rungs += path(f'M{px - 13 * a:.1f},{y:.1f} L{px + 13 * a:.1f},{y:.1f}', stroke=(PINK, GEM, GOLD)[i % 3], width=2.4) + disc(round(px - 13 * a, 1), round(y, 1), 3, RED, width=1.1) + disc(round(px + 13 * a, 1), round(y, 1), 3, BLUE, width=1.1)
        return s.spot(8, 8, 20) + s.tube(8, 8, 17, 0, 9, METAL) + rungs

    r.piece('helix', helix(0), (7, 7, 2, 2), 0, 1)
    r.moving('helix_on', helix, (7, 7, 0, 0), 2, 16, 8)
    r.piece('chair_patient', chair(s, 6.4, 3.4, GREEN), (6, 3, 1, 1))
    r.piece('table', table(s, 4, 3, 1.6, 2.2, WOOD, 14) + s.thing('🧬', 4.7, 4.4, 14, 18) + s.thing('📋', 4.7, 3.4, 14, 12), (4, 3, 2, 2))
    r.piece('family', poster(s, 9.99, 8.8, 'b', path('M12,6 V12 M6,18 V12 H18 V18', width=1.2) + disc(12, 5, 3, PINK, width=1) + disc(6, 18, 3, BLUE, width=1) + disc(18, 18, 3, GOLD, width=1), wide=24), (9, 9, 0, 0))
    r.piece('plant', plant(s, 1, 8), (1, 8, 1, 1))
    r.accents(6, 3, '💬')
    r.spots([((2, 4), (2, 3))], [((7, 2), (6, 3))])


# --- treatment ---

def pharmacy():
    r = Room(200, GREEN, 'keshi_pharmacy', 'pharmacy/pharmacy')
    s = r.space
    r.piece('shelf', cabinet(s, 2, 8, 3, 1, 52, LEAF) + cabinet(s, 6, 8, 3, 1, 52, LEAF), (2, 8, 7, 1))
    r.piece('counter', s.shadow(3, 5, 5, 1.4) + s.box(3, 5, 5, 1.3, 0, 16, '#f4efe6') + s.box(2.9, 4.9, 5.2, 1.5, 16, 18, GREEN) + s.on_right(3, 5, 15, path('M34,2 h5 v4 h4 v5 h-4 v4 h-5 v-4 h-4 v-5 h4Z', GREEN, width=1.2)), (3, 5, 5, 1))
    r.piece('jars', ''.join(s.tube(x, 5.8, 5, 18, 30, c) + s.tube(x, 5.8, 5.4, 30, 33, CREAM) for x, c in ((7.4, PINK), (6.5, GEM))) + s.thing('💊', 3.7, 5.6, 18, 15), (3, 5, 0, 0))
    r.moving('brew', lambda t: s.tube(5, 5.8, 7, 18, 31, VIOLET) + bubbles(*s.at(5, 5.8, 33), 7, 24, 5, t), (3, 5, 0, 0), 3)
    r.piece('plant', plant(s, 1, 1), (1, 1, 1, 1))
    r.accents(5, 4, '💊')
    r.spots([((5, 7), (5, 6))], [((7, 2), (5, 4))])


def injection():
    r = Room(201, RED, 'keshi_zhushe')
    s = r.space

    def giant(push):
        px, py = s.at(7, 7, 30)
        body = (plate(-9, -34, 18, 44, 4, '#eaf6ff', width=1.7, fill_opacity=.85) + plate(-7, -20 + push * 14, 14, 28 - push * 14, 2, PINK, 'none', 0) + plate(-7, -24 + push * 14, 14, 4, 1, DARK, width=1)
                + path(f'M0,{-24 + push * 14} V{-48 + push * 14} M-8,{-48 + push * 14} H8', width=4) + path('M-13,-34 H13', width=4) + path('M0,10 V28', width=2.6) + path('M-5,-14 h4 M-5,-6 h4 M-5,2 h4', width=1) + path('M5,-30 V4', stroke='#ffffff', width=2))
        return s.spot(7, 7, 24) + s.tube(7, 7, 15, 0, 7, METAL) + path(f'M{px + 14:.0f},{py + 24:.0f} V{py - 26:.0f} L{px + 6:.0f},{py - 30:.0f}', width=4.6) + path(f'M{px + 14:.0f},{py + 24:.0f} V{py - 26:.0f} L{px + 6:.0f},{py - 30:.0f}', stroke=METAL, width=2.2) + f'<g transform="translate({px:.1f},{py - 12:.1f}) rotate(18)">{body}</g>'

    r.piece('syringe', giant(0), (6, 6, 2, 2), 0, 1)
    r.moving('push', lambda t: giant((0, .5, 1, .5)[int(t * 4)]), (6, 6, 0, 0), 2, 16)
    r.piece('stool', stool(s, 6, 4, PINK), (6, 4, 1, 1))
    r.piece('trolley', table(s, 2.2, 5.4, 1.2, 1.8, METAL, 15) + s.thing('💉', 2.8, 6.5, 15, 14) + s.thing('🩹', 2.8, 5.7, 15, 10), (2, 5, 1, 2))
    r.piece('screen', s.shadow(1.8, 8, 3, .4) + ''.join(s.on_right(1.8 + i * .95, 8.2, 40, plate(0, 0, 15, 34, 1.5, ('#cfeaf5', '#e8f6fb')[i % 2], width=1.3)) for i in range(3)), (1, 8, 4, 1))
    r.piece('plant', plant(s, 8, 1), (8, 1, 1, 1))
    r.accents(6, 4, '💥')
    r.spots([((3, 4), (3, 4))], [((7, 2), (6, 4))])


def makeover():
    r = Room(202, PINK, 'keshi_zhengrong', 'face_lifting/face_lifting')
    s = r.space
    bulbs = lambda t: ''.join(disc(x, y, 2, ('#fff3b8', '#ffd257')[(i + int(t * 4)) % 2], width=.9) for i, (x, y) in enumerate(((1, 4), (1, 14), (1, 24), (1, 34), (27, 4), (27, 14), (27, 24), (27, 34), (8, 0), (14, 0), (20, 0))))
    mirror = lambda t: s.on_left(8.4, 6.6, 60, plate(-1, 0, 30, 40, 5, '#ffe3ec', width=1.6) + plate(4, 4, 20, 31, 3, '#cfeaf8', width=1.1) + path('M8,14 L16,6 M9,22 L20,10', stroke='#ffffff', width=2.2) + bulbs(t))
    r.piece('table', s.shadow(8, 4.4, 1, 2.6) + s.box(8.2, 4.4, .9, 2.6, 0, 16, '#f7b6c6') + mirror(0), (8, 4, 1, 3))
    r.moving('lights', mirror, (8, 4, 0, 0), 2, 12)
    r.piece('chair', s.spot(6, 5, 12) + s.tube(6, 5, 7, 0, 3, METAL) + s.tube(6, 5, 3, 3, 8, METAL) + s.box(6.5, 4.4, .3, 1.2, 9, 28, VIOLET) + s.box(5.4, 4.4, 1.2, 1.2, 8, 12, VIOLET), (5, 4, 2, 1))
    r.piece('pots', s.thing('💄', 8.5, 6.4, 16, 12) + s.thing('🧴', 8.5, 4.9, 16, 13), (8, 4, 0, 0))
    r.piece('trolley', table(s, 3.6, 7, 1.6, 1.2, VIOLET, 14) + s.thing('✂️', 4.2, 7.5, 14, 13), (3, 7, 2, 1))
    r.piece('heads', s.on_left(10, 9, 56, plate(0, 0, 26, 22, 2, '#ffffff', width=1.3) + glyph('🤡', 7.4, 11, 10) + glyph('👸', 18.6, 11, 10)), (9, 9, 0, 0))
    r.moving('shine', lambda t: sparkles(*s.at(6, 5, 44), 26, 5, t, '#fff3b8'), (5, 4, 0, 0), 7)
    r.piece('plant', plant(s, 1, 8, 1, PINK), (1, 8, 1, 1))
    r.accents(5, 4, '💅')
    r.spots([((3, 4), (3, 5))], [((7, 2), (5, 4))])


def electrotherapy():
    r = Room(203, GOLD, 'keshi_dianji')
    s = r.space

    def coil(x, y, lit):
        return s.spot(x, y, 13) + s.tube(x, y, 10, 0, 6, DARK) + ''.join(s.tube(x, y, 5.5, 6 + i * 6, 11 + i * 6, '#d98a4f') for i in range(6)) + s.tube(x, y, 10, 42, 48, GOLD if lit else METAL)

    def bolt(a, b, t):
        (ax, ay), (bx, by) = a, b
        points = [(ax + (bx - ax) * i / 6 + (0, 5, -6, 6, -5, 4, 0)[i] * (1 if int(t * 4) % 2 else -1), ay + (by - ay) * i / 6 + (0, -7, 6, -6, 7, -5, 0)[i]) for i in range(7)]
        d = 'M' + ' L'.join(f'{x:.0f},{y:.0f}' for x, y in points)
        return path(d, stroke='#64c7f0', width=5.4, stroke_opacity=.7) + path(d, stroke='#ffffff', width=2.2)

    def booth(inside):
        px, py = s.at(6, 5)
        glass = path(f'M{px - 21},{py - 66} V{py - 8} A21,10 0 0,0 {px + 21},{py - 8} V{py - 66}Z', '#dff2fa', width=1.5, fill_opacity=.5) + path(f'M{px - 15},{py - 58} V{py - 18}', stroke='#ffffff', width=3.4, stroke_opacity=.75)
        return s.spot(6, 5, 34) + s.tube(6, 5, 26, 0, 8, DARK) + inside + glass + s.tube(6, 5, 24, 64, 71, GOLD)

    px, py = s.at(6, 5)
    skeleton = f'<g transform="translate({px - 14:.0f},{py - 56:.0f}) scale(1.08)">{plate(2, 0, 22, 44, 10, "#2f2b45", "none", 0)}{BONES}</g>'
    r.piece('coils', coil(3.4, 7.6, False) + coil(8.2, 2.4, False), (3, 7, 1, 1), 0, 1)
    r.piece('booth', booth(''), (5, 4, 2, 2), 0, 2)
    r.moving('shock', lambda t: coil(3.4, 7.6, True) + booth(skeleton if int(t * 4) % 2 else f'<g opacity=".85">{path(f"M{px},{py - 40} m-9,0 a9,10 0 1,0 18,0 a9,10 0 1,0 -18,0 M{px - 8},{py - 26} h16 l2,20 h-20Z", "#fff3b8")}</g>')
             + coil(8.2, 2.4, True) + bolt(s.at(3.4, 7.6, 48), s.at(6, 5, 70), t) + bolt(s.at(8.2, 2.4, 48), s.at(6, 5, 70), t + .25), (5, 4, 0, 0), 3)
    r.piece('lever', s.shadow(2.2, 3.6, 1, 1) + s.box(2.2, 3.6, 1, 1, 0, 24, METAL) + s.on_right(2.2, 3.6, 20, plate(4, 2, 6, 12, 2, DARK, width=1) + path('M7,10 L12,2', width=3.2) + disc(12, 2, 2.6, RED, width=1.1)), (2, 3, 1, 1))
    r.spots([((3, 5), (3, 5))], [((5, 2), (5, 3))])


def operating():
    r = Room(204, TEAL, 'keshi_shoushu', 'operating/operating')
    s = r.space

    def op_table(patient=''):
        return s.shadow(4, 4, 4.4, 2) + s.box(5.4, 4.6, 1.4, .8, 0, 9, METAL) + s.box(4, 4, 4.4, 2, 9, 13, '#9fd8cc') + (patient or s.box(7.2, 4.3, .9, 1.4, 13, 16, '#ffffff'))

    def covered(t):
        z = 1.5 * (int(t * 4) % 2)
        px, py = s.at(7.6, 5, 20)
        head = f'<g transform="translate({px - s.at(7.95, 5, 15)[0]:.1f},{py - s.at(7.95, 5, 15)[1]:.1f})">{sleeper(s, 4.2, 4, "#d08a3e")}</g>'
        tools = ('🔧', '🪛', '🧦', '🐟')
        return op_table(s.box(7.2, 4.3, .9, 1.4, 13, 16, '#ffffff') + head + s.box(4.1, 4.1, 3, 1.8, 13, 20 + z, '#6fc4b4') + s.ground(5, 4.5, 1.1, 1, '#ffdcb8', 20 + z)) + s.thing(tools[int(t * 4)], 5.5, 5, 30 + 6 * (int(t * 4) % 2), 16)

    r.piece('table', op_table(), (4, 4, 5, 2), 0, 1)
    r.moving('operation', covered, (4, 4, 0, 0), 2, 24)
    r.piece('lamp', lamp(s, 8, 7, 74), (8, 7, 1, 1))
    r.piece('trolley', table(s, 2, 6.6, 1.2, 2, METAL, 15) + s.thing('✂️', 2.6, 8, 15, 13) + s.thing('🪚', 2.6, 7, 15, 14), (2, 6, 1, 2))
    r.piece('monitor', s.shadow(5, 8, 1.2, 1) + s.box(5, 8, 1.2, .9, 0, 26, METAL) + screen(s, 5, 8.2, 26, GREEN, 19, 14), (5, 8, 1, 1))
    r.piece('drip', drip(s, 8.2, 2.4, RED), (8, 2, 1, 1))
    r.spots([((5, 2), (6, 3))], [((3, 2), (3, 4))])


def witch_doctor():
    r = Room(205, '#b5764f', 'keshi_wushu', 'witchcraft/witchcraft')
    s = r.space

    def mask(x, y, colour, horn=True):
        face = path('M0,0 H18 L16,20 L9,27 L2,20Z', colour, width=1.4) + path('M3,7 L7,9 M15,7 L11,9', width=2) + path('M4,16 L7,14 L9,16 L11,14 L14,16 L9,21Z', '#ffffff', width=1)
        return s.on_left(10, y, x, face + (path('M0,2 L-4,-7 L5,0 M18,2 L22,-7 L13,0', GOLD, width=1.2) if horn else ''))

    def cauldron(t, lit):
        px, py = s.at(6.4, 5.4)
        fire = path(f'M{px - 14},{py + 5} Q{px - 12},{py - 12 - 4 * t} {px - 6},{py - 3} Q{px},{py - 16 + 4 * t} {px + 5},{py - 3} Q{px + 12},{py - 11} {px + 14},{py + 4}Z', ORANGE, width=1.3) if lit else ''
        pot = path(f'M{px - 20},{py - 30} Q{px - 27},{py - 4} {px - 12},{py - 2} H{px + 12} Q{px + 27},{py - 4} {px + 20},{py - 30}Z', DARK, width=1.6) + path(f'M{px - 17},{py - 22} Q{px - 18},{py - 10} {px - 11},{py - 8}', stroke='#8f8fc0', width=2.6)
        brew = oval(round(px, 1), py - 30, 20, 8, '#9fe06a' if lit else '#7a9c5a', OUTLINE, 1.6)
        return s.spot(6.4, 5.4, 26) + fire + pot + brew + (bubbles(px, py - 32, 14, 32, 7, t, '#c9f59a') if lit else '')

    def cabin(closed):
        front = plate(2, 8, 25, 44, 1, '#5a4034', width=1) if not closed else ''.join(path(f'M{2 + i * 5},8 Q{1 + i * 5},30 {2 + i * 5},52 H{7 + i * 5} Q{8 + i * 5},30 {7 + i * 5},8Z', (RED, '#d94a5a')[i % 2], width=1) for i in range(5))
        return s.shadow(1, 5, 1.8, 1.8) + s.box(1, 5, 1.8, 1.8, 0, 56, '#c98d55') + s.on_right(1, 5, 56, front) + s.ground(.8, 4.8, 2.2, 2.2, GOLD, 56) + path('M%.0f,%.0f l0,-9 l9,3 l-9,3' % s.at(1.9, 5.9, 58), RED, width=1.4)

    r.piece('masks', mask(62, 8.8, ORANGE) + mask(60, 7, TEAL, False), (9, 9, 0, 0))
    r.piece('cabin', cabin(False), (1, 5, 2, 2), 149)
    r.piece('cabin_used', cabin(True), (1, 5, 0, 0), 250, 0, 0)
    r.piece('cauldron', cauldron(0, False), (5, 4, 2, 2), 0, 2)
    r.moving('brew', lambda t: cauldron(t, True), (5, 4, 0, 0), 3)
    r.piece('totem', s.spot(8.4, 8.4, 13) + ''.join(s.tube(8.4, 8.4, 9, i * 17, i * 17 + 16, c) + f'<g transform="translate({s.at(8.4, 8.4, 0)[0]:.0f},{s.at(8.4, 8.4, i * 17 + 7)[1] + 2:.0f})">' + path('M-5,-3 h3 M2,-3 h3 M-4,3 Q0,6 4,3', width=1.7) + '</g>' for i, c in enumerate((RED, GOLD, TEAL))), (8, 8, 1, 1))
    r.piece('drum', s.spot(7.8, 2.2, 12) + s.tube(7.8, 2.2, 9, 0, 15, ORANGE, '#fff3da'), (7, 1, 1, 1))
    r.piece('skull', s.thing('💀', 3, 2.4, 0, 17), (2, 2, 1, 1))
    r.piece('mat', s.ground(3.6, 3.4, 1.8, 1.8, '#e0a060', stroke='#b5764f') + s.ground(3.9, 3.7, 1.2, 1.2, 'none', stroke=GOLD, width=1.6), (9, 9, 0, 0))
    r.moving('spirits', lambda t: s.thing('👻', 8, 5.8 + .4 * (int(t * 4) % 2), 44 + 14 * t, 15) + sparkles(*s.at(6.4, 5.4, 56), 20, 4, t, '#c9f59a'), (5, 4, 0, 0), 8)
    r.accents(5, 5, '🔮')
    r.spots([((1, 8), (7, 5))], [((6, 2), (4, 3))])      # the cabin is three tiles in front of where the doctor waits


def acupuncture():
    r = Room(206, '#c98a5a', 'keshi_acupuncture', 'acupuncture/acupuncture_room')
    s = r.space

    def pot(patient, t=0):
        px, py = s.at(6, 5.4)
        inside = ''
        if patient:
            needles = ''.join(path(f'M{px + a},{py - 62 + b} l{a * .5:.0f},-9', stroke='#8f9ab8', width=1.6) + disc(px + a * 1.5, py - 71 + b, 1.7, RED, width=.8) for a, b in ((-12, 5), (-7, 0), (0, -2), (7, 0), (12, 5)))
            inside = f'<g transform="translate({px - s.at(7.95, 6.4, 15)[0]:.0f},{py - 50 - s.at(7.95, 6.4, 15)[1] + (int(t * 4) % 2)}) ">{sleeper(s, 4.2, 5.4, "#3a2d2d")}</g>' + needles
        back = oval(px, py - 38, 28, 11, '#8a5a3a', OUTLINE, 1.6) + oval(px, py - 37, 23, 8, '#a8c070', OUTLINE, 1.1)
        body = path(f'M{px - 28},{py - 38} Q{px - 36},{py - 6} {px - 16},{py} Q{px},{py + 5} {px + 16},{py} Q{px + 36},{py - 6} {px + 28},{py - 38} A28,11 0 0,1 {px - 28},{py - 38}Z', '#c9774f', width=1.7)
        mark = path(f'M{px - 9},{py - 20} a9,9 0 1,0 18,0 a9,9 0 1,0 -18,0', '#f4efe6', width=1.3) + path(f'M{px},{py - 29} a4.5,4.5 0 0,1 0,9 a4.5,4.5 0 0,0 0,9 a9,9 0 0,1 0,-18Z', DARK, 'none', 0)
        steam = ''.join(path(f'M{px + a},{py - 50 - 10 * ((t + a / 40) % 1):.0f} q4,-6 0,-12 t0,-10', stroke='#ffffff', width=3, stroke_opacity=.75) for a in (-20, 20)) if patient else ''
        return s.spot(6, 5.4, 36) + back + inside + body + mark + steam

    r.piece('pot', pot(False), (5, 4, 2, 3), 10039, 1)
    r.moving('boiling', lambda t: pot(True, t), (5, 4, 0, 0), 2, 12, tag=10045)
    r.piece('drawers', s.shadow(2.2, 8, 3.4, 1) + s.box(2.2, 8, 3.4, .9, 0, 42, '#a9714a') + s.on_right(2.2, 8, 40, ''.join(plate(3 + i * 8, 3 + j * 9, 6.6, 7.4, .8, '#d9a066', width=.9) + disc(6.3 + i * 8, 6.7 + j * 9, .9, GOLD, width=.6) for i in range(6) for j in range(4))), (2, 8, 4, 1), 10044)
    r.moving('smoke', lambda t: bubbles(*s.at(8.2, 2.4, 20), 4, 30, 4, t), (7, 1, 0, 0), 4, tag=10048)
    r.piece('burner', s.spot(8.2, 2.4, 10) + s.tube(8.2, 2.4, 7, 0, 13, GOLD) + path('M%.0f,%.0f v-10' % s.at(8.2, 2.4, 14), stroke=RED, width=2), (7, 1, 1, 1), 10049)
    r.piece('figure', poster(s, 9.99, 8.8, 'b', disc(10, 6, 3.4, '#ffdcb8', width=1) + path('M10,9.4 V19 M4,13 H16 M10,19 L6,26 M10,19 L14,26', stroke='#c98d55', width=2.6) + ''.join(disc(x, y, 1, RED, 'none', 0) for x, y in ((10, 12), (6, 13), (14, 13), (10, 17), (8, 22), (12, 22))), high=28), (9, 9, 0, 0))
    r.accents(6, 5, '🌿')
    r.spots([((4, 3), (6, 3))], [((3, 2), (5, 7))])


def biochem():
    r = Room(207, '#7ccf5f', 'keshi_shenghua', 'biochemistry/biochemistry')
    s = r.space
    r.piece('tank_back', s.spot(6, 5, 40) + s.tube(6, 5, 30, 0, 9, DARK) + s.tube(6, 5, 27, 9, 13, '#7ccf5f'), (5, 4, 2, 2))

    def front(t, lit):
        px, py = s.at(6, 5)
        glass = path(f'M{px - 25},{py - 84} V{py - 10} A25,12 0 0,0 {px + 25},{py - 10} V{py - 84}Z', '#9be36a' if lit else '#d5f0e0', width=1.5, fill_opacity=.38) + path(f'M{px - 18},{py - 74} V{py - 22}', stroke='#ffffff', width=4, stroke_opacity=.7)
        return glass + (bubbles(px, py - 12, 17, 60, 9, t, '#e4ffc9') if lit else '') + s.tube(6, 5, 28, 82, 90, METAL)

    r.piece('tank', front(0, False), (5, 4, 0, 0), 0, 2, over=(5, 4))
    r.moving('tank_on', lambda t: front(t, True), (5, 4, 0, 0), 3, over=(5, 4))
    r.moving('console', lambda t: screen(s, 2.9, 6.8, 14, (GREEN, GOLD)[int(t * 4) % 2], 18, 12) + blink(s, 3, 6.4, 9, t), (2, 6, 0, 0), 4)
    r.piece('desk', desk(s, 2.4, 6.4, 2.6, 1.4, '#dcecd2', 14) + screen(s, 2.9, 6.8, 14, '#7f8fb8', 18, 12), (2, 6, 3, 2))
    r.piece('barrels', ''.join(s.tube(x, y, 8, 0, 20, c) + s.thing(g, x, y - .5, 5, 9) for x, y, c, g in ((8.4, 8.4, GOLD, '☢️'), (7.4, 8.6, LEAF, '☣️'))), (7, 8, 2, 1))
    r.accents(6, 5, '🧪')
    r.spots([((4, 4), (4, 5))], [((5, 2), (5, 4))])


def teleporter():
    r = Room(208, GEM, 'keshi_chuansong', 'teleport/teleport')
    s = r.space

    def pad(x, y, lit, t=0):
        rings = ''.join(oval(*map(lambda v: round(v, 1), s.at(x, y, 8 + 56 * ((t + i / 3) % 1))), 24, 11, 'none', '#ffffff', 2.6, stroke_opacity=.9 - .6 * ((t + i / 3) % 1)) for i in range(3)) if lit else ''
        px, py = s.at(x, y, 7)
        beam = path(f'M{px - 24},{py} L{px - 24},{py - 66} H{px + 24} L{px + 24},{py} A24,11 0 0,1 {px - 24},{py}Z', GEM, 'none', 0, fill_opacity=.3) if lit else ''
        return s.spot(x, y, 38) + s.tube(x, y, 31, 0, 5, DARK) + s.tube(x, y, 25, 5, 7, GEM if lit else '#9fc3d8') + beam + rings

    r.piece('pads', pad(6.6, 6.2, False), (5, 5, 3, 3), 0, 1)
    r.moving('beam', lambda t: pad(6.6, 6.2, True, t) + sparkles(*s.at(6.6, 6.2, 40), 28, 5, t), (5, 5, 0, 0), 2)
    r.piece('arms', ''.join(s.box(x, y, .5, .5, 0, 50, METAL) + s.tube(x + .25, y + .25, 6, 50, 58, GEM) for x, y in ((8.6, 8.2), (4.4, 8.6))), (8, 8, 1, 1))
    r.piece('console', s.shadow(2.2, 4, 1.4, 2) + s.box(2.2, 4, 1.3, 2, 0, 13, METAL) + s.wedge(2.2, 4, 1.3, 2, 13, 14, 22, '#dfe7f4') + s.thing('🛰️', 2.9, 5, 20, 15), (2, 4, 1, 2))
    r.spots([((4, 3), (4, 4))], [((7, 2), (6, 6))])


def wishing_well():
    r = Room(209, VIOLET, 'keshi_wishing', 'wishingroom/wishingroom')
    s = r.space

    def cloud(lit):
        px, py = s.at(7.4, 7, 2)
        return path(f'M{px - 34},{py + 4} Q{px - 44},{py - 10} {px - 28},{py - 14} Q{px - 24},{py - 28} {px - 6},{py - 22} Q{px + 8},{py - 32} {px + 18},{py - 18} Q{px + 40},{py - 20} {px + 36},{py - 2} Q{px + 34},{py + 10} {px + 16},{py + 8} Q{px},{py + 16} {px - 14},{py + 8} Q{px - 28},{py + 12} {px - 34},{py + 4}Z', '#fff7e0' if lit else '#ffffff', width=1.6)

    def well():
        return s.spot(4.4, 4.4, 30) + s.tube(4.4, 4.4, 22, 0, 18, '#c9c6cf', '#5a6fa8') + oval(*s.at(4.4, 4.4, 17), 16, 7, GEM, OUTLINE, 1.2)

    lantern = lambda x, y, lit: s.spot(x, y, 8) + s.tube(x, y, 2, 0, 22, WOOD) + s.tube(x, y, 7, 22, 34, GOLD if lit else '#d5c9b0') + (glow(s, x, y, 30, 15, '#ffe08a', .5) if lit else '')
    places = ((2, 7.6), (7.8, 2), (1.8, 2), (8.6, 5), (5, 8.6))
    for i, (x, y) in enumerate(places):
        r.piece(f'lantern_{i + 1}', lantern(x, y, False), (int(x), int(y), 1, 1), 0, 2 * i + 1)
        r.piece(f'lantern_lit_{i + 1}', lantern(x, y, True), (int(x), int(y), 0, 0), 0, 2 * i + 2, 0)
    r.piece('altar', cloud(False), (6, 6, 3, 2), 0, 11)
    for i, figure in enumerate(('🧞', '🧚', '🧜')):
        r.moving(f'god_{i + 1}', lambda t, g=figure: s.thing(g, 7.4, 7, 14 + 3 * (int(t * 4) % 2), 50) + sparkles(*s.at(7.4, 7, 36), 34, 5, t, '#fff3b8'), (6, 6, 0, 0), 12 + i, 8, 4, 10072, prefix=f'god_{i + 1}_')
    r.moving('pedestals', lambda t: cloud(True) + glow(s, 7.4, 7, 8, 26, '#ffe08a', .3 + .2 * (int(t * 4) % 2)), (6, 6, 0, 0), 15, 8, 4, 10054, prefix='pedestals_')
    r.piece('well', well() + s.thing('🪙', 4.4, 4.3, 20, 10), (3, 3, 2, 2))
    r.spots([((2, 5), (2, 4))], [((6, 3), (5, 6))])


def cloning():
    r = Room(210, ORANGE, 'keshi_clone')
    s = r.space

    def machine(t, lit, tanks=(0, 1)):
        body = ''
        for k, (x, y) in ((k, ((4.2, 7.2), (7.4, 4))[k]) for k in tanks):
            px, py = s.at(x, y)
            ghost = path(f'M{px},{py - 54} m-11,0 a11,12 0 1,0 22,0 a11,12 0 1,0 -22,0 M{px - 9},{py - 40} h18 l3,24 h-24Z', '#fff3da', 'none', 0, fill_opacity=(t if k else 1 - t * .3)) if lit else ''
            body += tank(s, x, y, 19, 70, ORANGE if lit else '#dfe7f4', ghost + (bubbles(px, py - 16, 12, 44, 6, t) if lit else ''))
        (ax, ay), (bx, by) = s.at(4.2, 7.2, 80), s.at(7.4, 4, 80)
        d = f'M{ax:.0f},{ay:.0f} Q{(ax + bx) / 2:.0f},{min(ay, by) - 26:.0f} {bx:.0f},{by:.0f}'
        return (path(d, width=9) + path(d, stroke=(GOLD if lit else METAL), width=5.6) if 0 in tanks else '') + body

    r.piece('original', machine(0, False, (0,)), (3, 6, 2, 2))
    r.piece('copy', machine(0, False, (1,)), (6, 3, 2, 2))
    r.moving('copying', lambda t: machine(t, True), (6, 3, 0, 0), 1, 16)
    r.piece('console', s.shadow(4.6, 4.6, 1.6, 1.2) + s.box(4.6, 4.6, 1.6, 1.2, 0, 12, DARK) + s.thing('🧬', 5.4, 5.2, 12, 16), (4, 4, 2, 1))
    r.piece('plant', plant(s, 8, 8), (8, 8, 1, 1))
    r.spots([((3, 4), (4, 3))], [((6, 2), (7, 2))])


# --- for the staff, and for everybody ---

def lounge():
    r = Room(300, ORANGE, 'keshi_lounge')
    s = r.space
    places = ((2, 7, RED), (5.6, 7, BLUE), (2, 2.6, GREEN), (5.6, 2.6, VIOLET))
    for i, (x, y, colour) in enumerate(places):
        r.piece(f'sofa_{i + 1}', cushion_row(s, x, y, 2.6, colour), (int(x), int(y), 3, 2), 0, i + 1)
        r.moving(f'steam_{i + 1}', lambda t, x=x, y=y, c=colour: cushion_row(s, x, y, 2.6, c) + s.thing('☕', x + 2.3, y + .2, 16 + (int(t * 4) % 2), 12) + words(s.at(x + 1, y + 1)[0] + 4 * t, s.at(x + 1, y + 1, 52 + 8 * t)[1], '♪', 12, '#ffffff', shade(c, .6)), (int(x), int(y), 0, 0), i + 5, 16)
    r.piece('coffee', s.spot(5, 5.4, 15) + s.tube(5, 5.4, 3, 0, 9, WOOD) + s.tube(5, 5.4, 14, 9, 11.4, WOOD) + s.thing('🫖', 5, 5.4, 11, 16), (4, 5, 1, 1))
    r.piece('fish', s.on_left(10, 8.9, 56, plate(0, 0, 24, 20, 2, GEM, width=1.5) + glyph('🐠', 8, 9, 9) + glyph('🐟', 17, 13, 7)), (9, 9, 0, 0))
    r.spots([((x, y), (int(x + 1), int(y))) for x, y in ((3, 6), (6, 6), (3, 1), (6, 1))], [])


def toilet():
    r = Room(302, GEM, 'keshi_toilet')
    s = r.space

    def cabin(x, closed, sign=BLUE):
        inside = plate(2, 5, 24, 41, 1, '#dfeef5', width=1) + glyph('🚽', 14, 32, 20) if not closed else plate(2, 5, 24, 41, 1, sign, width=1.2) + disc(22, 27, 1.8, GOLD, width=.9) + plate(8, 12, 12, 7, 2, '#ffffff', width=1) + words(14, 18, 'WC', 6, OUTLINE)
        return s.shadow(x, 7, 1.8, 1.8) + s.box(x, 7, 1.8, 1.8, 0, 48, '#eaf4fa') + s.on_right(x, 7, 48, inside)

    order = ((7.4, 3, 6), (5.4, 4, 7), (3.4, 5, 8), (1.4, 1, 2))
    for i, (x, still, moving) in enumerate(order):
        r.piece(f'cabin_{i + 1}', cabin(x, False), (int(x), 7, 2, 2), 0, still)
        r.moving(f'used_{i + 1}', lambda t, x=x, c=(BLUE, PINK, GREEN, ORANGE)[i]: cabin(x, True, c) + words(s.at(x + .9, 7, 60)[0] + (2, -2)[int(t * 4) % 2], s.at(x + .9, 7, 62)[1], ('!', '~', '♪', '…')[int(t * 4) % 4], 15, '#ffffff', c), (int(x), 7, 0, 0), moving, 24)
    r.piece('sinks', s.shadow(7.6, 1.4, 1.4, 3.4) + s.box(7.8, 1.4, 1.2, 3.4, 0, 15, '#eaf4fa') + ''.join(oval(*s.at(8.3, y, 15), 8, 4, GEM, OUTLINE, 1.2) + path('M%.0f,%.0f v-6 h-5' % s.at(8.8, y, 15), stroke='#8f9ab8', width=2) for y in (3.9, 2.3)), (7, 1, 2, 4))
    r.piece('plant', plant(s, 1, 1), (1, 1, 1, 1))
    r.spots([], [((int(x), 5), (int(x), 6)) for x, _, _ in order])


def study():
    r = Room(304, AMBER, 'keshi_study')
    s = r.space
    for i, (x, y, colour) in enumerate(((6, 6.4, BLUE), (6, 3.6, GREEN), (2.4, 5, PINK))):
        place = lambda lit, t=0, x=x, y=y, c=colour: (desk(s, x, y, 1.4, 2, WOOD, 14) + s.thing('📖' if lit else '📘', x + .7, y + .8, 14, 15) + s.box(x + .9, y + 1.5, .3, .3, 14, 22, c)
                                                      + (words(s.at(x + .7, y + 1)[0], s.at(x + .7, y + 1, 40 + 8 * t)[1], ('A', '+', '?', '!')[int(t * 4) % 4], 13, '#ffffff', c) if lit else ''))
        r.piece(f'desk_{i + 1}', place(False), (int(x), int(y), 2, 2), 0, 2 * i + 1)
        r.moving(f'reading_{i + 1}', lambda t, place=place: place(True, t), (int(x), int(y), 0, 0), 2 * i + 2, 36)
    r.piece('board', s.on_left(10, 8.4, 66, plate(0, 0, 46, 28, 2, '#4f8a70', '#8b5a3c', 2.4) + path('M5,9 h14 M5,15 h20 M5,21 h11', stroke='#ffffff', width=1.6) + disc(36, 13, 6, 'none', '#ffffff', 1.6) + path('M36,7 V19 M30,13 H42', stroke='#ffffff', width=1.4)), (9, 9, 0, 0))
    r.piece('books', cabinet(s, 2, 8, 3, .9, 44, WOOD), (2, 8, 3, 1))
    r.spots([((5, 7), (5, 7)), ((5, 4), (5, 4)), ((1, 5), (1, 5))], [])


def intensive_care():
    r = Room(305, RED, 'keshi_icu')
    s = r.space
    for i, (y, cover) in enumerate(((6.6, '#a9d8f0'), (4, '#b9e0a5'), (1.4, '#ffd0a8'))):
        r.piece(f'bed_{i + 1}', bed(s, 3.6, y, cover), (3, int(y), 5, 2))
        r.moving(f'pulse_{i + 1}', lambda t, y=y: s.box(8.2, y + .6, .5, .8, 0, 26, METAL) + s.on_left(8.2, y + 1.6, 42, plate(0, 0, 18, 13, 2, '#2f3b46', width=1.4) + path('M2,7 h3 l2,-4 l2,8 l2,-4 h5', stroke=GREEN, width=1.5, stroke_dasharray=f'{6 + 16 * t:.0f} 30')), (8, int(y), 0, 0), 2 * i + 2, 12)
    r.moving('alarm', lambda t: s.on_left(10, 8.6, 58, path('M4,12 Q4,2 12,2 Q20,2 20,12Z', (RED, '#ff9ca6')[int(t * 4) % 2], width=1.5) + plate(1, 12, 22, 5, 1.5, METAL, width=1.3)), (9, 9, 0, 0), 7, 12)
    r.piece('drips', drip(s, 2.6, 8, RED) + drip(s, 2.6, 5.4, GEM) + drip(s, 2.6, 2.8, GREEN), (2, 8, 1, 1))
    r.accents(7, 4, '💗')
    r.spots([((1, y), (2, y)) for y in (7, 4, 1)], [((2, y), (3, y)) for y in (7, 4, 1)])


def reception(kind, layout, colour, glyphs):
    r = Room(kind, colour, layout, tiles=4, decor=False)
    s = r.space
    r.piece('back', s.ground(0, 0, 4, 4, shade(colour, 1.5), stroke=shade(colour, 1.05)) + s.shadow(.3, 2.7, 3.4, 1) + s.box(.4, 2.8, 3.2, .9, 0, 17, colour) + s.box(.3, 2.7, 3.4, 1.1, 17, 19, '#fff7ea')
            + s.box(2.8, .4, .9, 2.4, 0, 17, colour) + s.box(2.7, .3, 1.1, 2.4, 17, 19, '#fff7ea'), (0, 3, 4, 1))
    r.piece('front', s.box(.4, .4, .9, 2.4, 0, 17, colour) + s.box(.3, .3, 1.1, 2.5, 17, 19, '#fff7ea') + s.box(1.3, .4, 1.5, .9, 0, 17, colour) + s.box(1.3, .3, 1.5, 1.1, 17, 19, '#fff7ea')
            + s.on_left(.4, 2.4, 15, path('M10,1 h5 v4 h4 v5 h-4 v4 h-5 v-4 h-4 v-5 h4Z', '#ffffff', width=1.2)) + s.thing(glyphs[0], .8, 2, 19, 15) + s.thing(glyphs[1], 2.2, .7, 19, 13), (0, 0, 4, 1), over=(0, 0))
    r.spots([((1, 1), (1, 1)), ((2, 2), (2, 2))], [])


for build in (general_practice, advanced_clinic, x_ray, ward, psychology, laboratory, ultrasound, mri, sleep_lab, gene_lab, pharmacy, injection, makeover, electrotherapy, operating, witch_doctor, acupuncture, biochem,
              teleporter, wishing_well, cloning, lounge, toilet, study, intensive_care):
    build()
for number, (suffix, colour, glyphs) in enumerate((('_8th', RED, '🎈🔔'), ('_7th', VIOLET, '💐🔔'), ('_6th', GREEN, '🪴🔔'), ('_5th', PINK, '🧸🔔'), ('_4th', GEM, '🐠🔔'), ('', ORANGE, '🌷🔔'))):
    reception(94 + number, 'keshi_reception' + suffix, colour, glyphs)


# --- the same rooms as pictures of the build menu, of the warehouse, and as signs ---

SIGNS = {100: '🩺', 101: '🔎', 102: '🦴', 103: '🛏️', 104: '🛋️', 105: '🧪', 106: '👶', 107: '🧲', 108: '🌙', 109: '🧬', 200: '💊', 201: '💉', 202: '💄', 203: '⚡', 204: '✂️', 205: '🔮', 206: '🪡',
         207: '☣️', 208: '🌀', 209: '🧞', 210: '🐑', 300: '☕', 302: '🚽', 303: '🚑', 304: '📚', 305: '💓'}


def whole(room):
    """The room as it looks while nobody is treated."""
    s = room.space
    pieces = ''.join(drawings[0] for _, drawings, _, _, _, _, _, rest in sorted(room.pieces, key=lambda piece: piece[4]) if rest)
    if room.tiles == 4:
        return pieces
    ground = f'<g transform="translate(0,{HEADROOM})">{floor("", room.tiles)}</g>'
    return ground + corner('', s, room.tiles) + pieces + front('', s, room.tiles)


def menu_picture(room, width, height):
    zoom = min((width - 4) / room.width, (height - 4) / (room.height - 14))
    return f'<g transform="translate({(width - room.width * zoom) / 2:.1f},{(height - (room.height + 14) * zoom) / 2:.1f}) scale({zoom:.3f})">{whole(room)}</g>'


def sign(room_type, colour):
    return fall('face', shade(colour, 1.35), colour) + disc(32, 33.6, 28, shade(colour, .7), width=2.4) + disc(32, 31, 28, 'url(#face)', width=2.4) + disc(32, 31, 21.5, '#fffdf8', shade(colour, .8), 1.4) + glyph(SIGNS[room_type], 32, 31, 29)


for room in ROOMS:
    picture(f'img/build_{room.kind}', 150, 116, lambda room=room: menu_picture(room, 150, 116))
    picture(f'store/store_{room.kind}', 120, 110, lambda room=room: menu_picture(room, 120, 96))
    if room.kind in SIGNS:
        picture(f'cdbar/cdicon_{room.kind}', 64, 64, lambda room=room: sign(room.kind, room.colour))


# --- what the game is told of them ---

def listing():
    """A line a room, then its pieces in the order of drawing."""
    lines = []
    for room in ROOMS:
        lines.append(f'room {room.kind} {room.tiles} {room.layout} {room.cure_sheet}')
        for name, _, frames, _, order, tag, cure, rest in room.pieces:
            lines.append(f'piece {name} {order} {frames} {tag} {cure} {rest}')
    return '\n'.join(lines) + '\n'


def template(room):
    """The room as a tile map: what furniture blocks, and where people stand. Written as the map of the hospital is."""
    objects = [(name.removeprefix(f'room_{room.kind}_'), 'block', tiles) for name, _, _, tiles, *_ in room.pieces if tiles[2]]
    for who, spots in (('doctor', room.staff), ('patient', room.patients)):
        for number, (idle, cure) in enumerate(spots, 1):
            objects.append((f'{who}_position_{number}', '', (*idle, 1, 1)))
            if cure != idle:
                objects.append((f'{who}_cure_{number}', '', (*cure, 1, 1)))
    lines = [f'<map version="1.10" orientation="isometric" width="{room.tiles}" height="{room.tiles}" tilewidth="32" tileheight="16">', ' <objectgroup name="object">']
    for name, kind, (x, y, w, h) in objects:
        kind = f' type="{kind}"' if kind else ''
        lines.append(f'  <object name="{name}"{kind} x="{16 * (room.tiles - y - h)}" y="{16 * (room.tiles - x - w)}" width="{16 * h}" height="{16 * w}"/>')
    return '\n'.join([*lines, ' </objectgroup>', '</map>', ''])


for room in ROOMS:
    sheet(room.cure_sheet, lambda room=room: list(room.frames()))
    text(f'ui/ui_building/{room.layout}.tmx', lambda room=room: template(room))
text('room/rooms.txt', listing)
