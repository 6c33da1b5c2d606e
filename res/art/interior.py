"""What a room is to its recipe: a list of pieces on tiles, the places of people, and what the game is told of them.

Each piece is a frame as large as the room's picture, so all of them stand at the same place and none needs coordinates.
Doors open in the middle of a wall (tiles 3 to 5), so the outer ring stays free there.
"""
import colorsys
import re
from functools import cache

from studio.ink import BLUE, OUTLINE, SHADOW, brightness, calm, lively, mix, oval, plate, shade, tone
from studio.iso import Space
from walls import COLOURS, HEADROOM, SIGN, dusk, on_band, pool

ROOMS = []
# How many pieces take part in a treatment.
TAKING_PART = {100: 3, 101: 4, 102: 3, 103: 8, 104: 7, 105: 3, 106: 5, 107: 3, 108: 2, 109: 3, 200: 3, 201: 4, 202: 7, 203: 3, 204: 2,
    205: 8, 206: 4, 207: 4, 208: 2, 209: 15, 210: 1, 300: 8, 302: 8, 303: 2, 304: 6, 305: 7}
# The one big thing that says what a room is for: the pieces whose names begin so.
BIG = {100: 'desk screen', 101: 'arch', 102: 'panel', 103: 'bed', 104: 'couch', 105: 'bench tubes', 106: 'cart', 107: 'core', 108: 'bath', 109: 'fish',
    200: 'counter jars', 201: 'syringe', 202: 'table', 203: 'coils booth', 204: 'table lamp', 205: 'cauldron', 206: 'pot', 207: 'tank', 208: 'pads',
    209: 'well', 210: 'original copy', 300: 'sofa still_1', 302: 'cabin', 304: 'desk', 305: 'bed'}
NOBLE_FROM = 9          # the level that brings a better one of it


class Floor(Space):
    """Close around its foot, whatever stands there takes the light away."""

    def shadow(self, x, y, w, h, alpha=.2):
        return super().shadow(x, y, w, h, alpha) + ''.join(
            self.ground(x - edge, y - edge, w + 1.3 * edge, h + 1.3 * edge, SHADOW, stroke='none', width=0, fill_opacity=.15) for edge in (.44, .22))

    def spot(self, x, y, rx, alpha=.2):
        px, py = self.at(x, y)
        return super().spot(x, y, rx + 1, alpha) + oval(round(px, 1), round(py, 1), round(rx * .76, 1), round(rx * .38, 1), SHADOW, fill_opacity=.2)


def noble(drawing):
    """The same, bought again when the room has grown: what was steel or wood is white and gold, and screens are blue."""
    def richer(found):
        colour = found[0][1:-1]
        if colour in (OUTLINE, '#ffffff'):
            return found[0]
        if colour in ('#7f8fb8', '#6a6f92'):        # a screen at rest
            return f'"{BLUE}"'
        bright = brightness(colour)
        hue, part, _ = colorsys.rgb_to_hsv(*(int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)))
        if .57 < hue < .67 and .06 < part < .24 and 95 < bright < 232:      # steel
            return f'"{shade("#f5c451", .62 + (bright - 95) / 190)}"'
        if .04 < hue < .12 and .3 < part < .6:      # wood and clay
            return f'"{mix("#a8873f", "#fffaf0", min(1, (bright - 70) / 125))}"'
        return found[0]
    return re.sub('"#[0-9a-f]{6}"', richer, drawing)


class Piece:
    own = False         # keeps its colours, whatever the room's

    def __init__(self, name, drawings, frames, tiles, tag, cure, rest, hides, on_top):
        self.name, self.drawings, self.frames, self.tiles = name, drawings, frames, tiles
        self.tag, self.cure, self.rest, self.hides, self.on_top = tag, cure, rest, hides, on_top


class Room:
    def __init__(self, kind, colour, layout, cure_sheet=None, tiles=10, decor=True):
        self.kind, self.word, self.colour, self.layout, self.tiles = kind, colour, COLOURS[colour], layout, tiles
        self.width, self.height = tiles * 32, tiles * 16 + HEADROOM
        self.space = Floor(tiles * 16, self.height, .75)
        self.cure_sheet = cure_sheet or f'room/{kind}'
        self.flat = self.quiet_flat = ''        # in full colours, and as the game shows it
        self.mats = ''
        self.pieces, self.staff, self.patients = [], [], []
        ROOMS.append(self)
        if decor:
            s = self.space
            self.behind(s.ground(1, 1, 8, 8, tone(self.colour, 198), stroke='none', width=0))
            self.lay(pool(tone(self.colour, 224), .7), str)
            self.behind(dusk(mix(shade(self.colour, .6), SHADOW, .2)))

    # --- What stands in it. Tiles are x, y, width and height; without a size a piece belongs to the one that begins there.

    def behind(self, drawing):
        """Lies on the floor or hangs on a far wall: nobody is ever behind it."""
        self.lay(drawing, lambda drawing: calm(drawing, self.colour))

    def mat(self, drawing):
        """The same in a colour of its own, over the carpet that every room gets."""
        self.mats += drawing

    def lay(self, drawing, quiet):
        self.flat += drawing
        self.quiet_flat += quiet(drawing)

    def board(self, drawing, wide=46, high=32, colour='#ffffff', edge=OUTLINE):
        """On the band of the wall to the upper right, as large in every room: it says what the room is for. The drawing is `wide` and `high`."""
        middle = f'<g transform="translate({(SIGN[0] - wide) / 2},{(SIGN[1] - high) / 2})">{drawing}</g>'
        self.lay(on_band(plate(0, 0, *SIGN, 2.4, mix(colour, self.colour, .1), edge, 2) + middle, self.space), calm)

    def piece(self, name, drawing, tiles, tag=0, cure=0, rest=1, hides=False):
        """`cure`: its number among what takes part in a treatment. `hides`: whoever stands on its tiles is behind it."""
        self.pieces.append(Piece(f'room_{self.kind}_{name}', [drawing], 0, tiles, tag, cure, rest, hides, False))

    def prop(self, name, drawing, tiles, *more):
        """A piece that keeps its colours, as what only this kind has (props.py)."""
        self.piece(name, drawing, tiles, *more)
        self.pieces[-1].own = True

    def moving(self, name, move, tiles, cure, frames=8, drawings=4, tag=0, rest=0, prefix=None, hides=False, on_top=False):
        """`move` draws a moment between 0 and 1 of the round. `on_top`: over everybody and everything."""
        self.pieces.append(Piece(prefix or f'room_{self.kind}_{name}_', [move(i / drawings) for i in range(drawings)], frames, tiles, tag,
                cure, rest, hides, on_top))

    def accents(self, x, y, figure='✨', low=36):
        """Small signs rise from what cures, between two faces: as many as there are numbers that no piece has taken, but three at most."""
        taken = {piece.cure for piece in self.pieces}
        free = [n for n in range(1, TAKING_PART[self.kind] + 1) if n not in taken][:3]
        for i, cure in enumerate(free):
            def rising(t, i=i):
                part = (t + i / len(free)) % 1
                return self.space.thing(figure, x, y, low + 44 * part, 7 + 5 * part)
            self.moving(f'accent_{cure}', rising, (0, 0, 0, 0), cure, 18, 6, on_top=True)

    def spots(self, staff, patients):
        """Tiles where people wait and where they work or are treated: ((idle), (cure)). Each looks at the other, so both belong behind what cures."""
        if wrong := [idle for idle, _ in staff + patients if idle in self.blocked() and self.tiles > 4]:
            raise ValueError(f'room {self.kind}: furniture stands where people wait: {wrong}')
        self.staff, self.patients = staff, patients

    def blocked(self):
        return {(x + i, y + j) for x, y, w, h in (piece.tiles for piece in self.pieces) for i in range(w) for j in range(h)}

    def is_big(self, piece):
        return self.tiles > 4 and piece.name.removeprefix(f'room_{self.kind}_').startswith(tuple(BIG[self.kind].split()))

    def grows(self, piece):
        """The one big thing, what takes its place during a treatment, and steel cabinets."""
        places = {big.tiles[:2] for big in self.pieces if self.is_big(big) or big.name.endswith('_cabinet')}
        return not piece.on_top and piece.tiles[:2] in places

    def toned(self, piece, finish=str):
        """Its drawings: whoever looks from afar sees people first, then what moves and the one big thing, then the rest."""
        if self.tiles == 4:
            return [lively(drawing) for drawing in piece.drawings]
        quiet = lively if piece.frames or self.is_big(piece) else calm
        return [quiet(finish(drawing), None if piece.own else self.colour) for drawing in piece.drawings]

    def frames(self):
        if self.flat:
            yield f'room_{self.kind}', self.width, self.height, self.quiet_flat
        if self.mats:
            yield f'room_{self.kind}_mats', self.width, self.height, calm(self.mats)
        for piece in self.pieces:
            for prefix, finish in (('', str), ('noble_', noble))[:1 + self.grows(piece)]:
                drawings = self.toned(piece, finish)
                for i in range(max(piece.frames, 1)):
                    yield (prefix + (f'{piece.name}{i + 1:04}' if piece.frames else piece.name), self.width, self.height,
                        drawings[i * len(drawings) // max(piece.frames, 1)])

    # --- In which order all that is drawn. People take the number of their tile, 1 in the far corner; a piece takes one
    # --- that puts it before those behind it and behind those before it, as far as one number can.

    @cache
    def orders(self):
        numbers = {tile: i + 1
            for i, tile in enumerate(sorted(((x, y) for x in range(self.tiles) for y in range(self.tiles)),
                    key=lambda tile: (-sum(tile), tile[0])))}
        blocked, spots = self.blocked(), {tile for spot in self.staff + self.patients for tile in spot if tile in numbers}
        # Those who stay somewhere count more than those who pass.
        people = [((x, y, 1, 1), numbers[x, y], 9 if (x, y) in spots else 1) for x, y in sorted(set(numbers) - blocked | spots)]
        sizes = {piece.tiles[:2]: piece.tiles for piece in self.pieces if piece.tiles[2]}
        places = [sizes.get(piece.tiles[:2], piece.tiles) for piece in self.pieces]
        found = [numbers.get(place[:2], 0) for place in places]

        # For each piece, who and what comes in its way: how wide, on which side, and the number.
        walkers = [[(wide * weight, before(place, mine) or (-1 if piece.hides else 1), number) for place, number, weight in people
                if (wide := overlap(place, mine))] for mine, piece in zip(places, self.pieces)]
        things = [[(100 * wide, before(place, mine), j) for j, place in enumerate(places)
                if (wide := overlap(place, mine)) and before(place, mine) and not self.pieces[j].on_top] for mine in places]

        def faults(i, order):
            return (sum(wide for wide, side, number in walkers[i] if (number <= order if side > 0 else number >= order))
                + sum(wide for wide, side, j in things[i] if ((found[j], j) < (order, i) if side > 0 else (found[j], j) > (order, i))))

        first = {piece.tiles[:2]: i for i, piece in reversed(list(enumerate(self.pieces))) if not piece.hides}
        for _ in range(6):
            for i, piece in enumerate(self.pieces):
                if piece.on_top:
                    found[i] = len(numbers)
                elif not places[i][2]:
                    found[i] = 0
                elif not piece.tiles[2] and not piece.hides:
                    found[i] = found[first[piece.tiles[:2]]]
                else:
                    found[i] = min(range(1, len(numbers) + 1), key=lambda order: (faults(i, order), abs(order - numbers[places[i][:2]])))
        return found


def before(a, b):
    """1 when tiles a are nearer to us than tiles b, -1 when they are farther, 0 when neither hides the other."""
    nearer, farther = a[0] + a[2] <= b[0] or a[1] + a[3] <= b[1], a[0] >= b[0] + b[2] or a[1] >= b[1] + b[3]
    return int(nearer) - int(farther)


def overlap(a, b):
    """How many tiles wide both are seen in one another's way."""
    return max(0, min(a[0] + a[2] - a[1], b[0] + b[2] - b[1]) - max(a[0] - a[1] - a[3], b[0] - b[1] - b[3]))


def listing():
    """A line a room, then its pieces in the order of drawing."""
    lines = []
    for room in ROOMS:
        lines.append(f'room {room.kind} {room.tiles} {room.word} {room.cure_sheet}')
        if room.flat:
            lines.append(f'piece room_{room.kind} 0 0 0 0 1 0')
        if room.mats:
            lines.append(f'piece room_{room.kind}_mats 1 0 0 0 1 0')
        for piece, order in zip(room.pieces, room.orders()):
            lines.append(f'piece {piece.name} {order} {piece.frames} {piece.tag} {piece.cure} {piece.rest} {NOBLE_FROM * room.grows(piece)}')
    return '\n'.join(lines) + '\n'


def template(room):
    """The room as a tile map: what furniture blocks, and where people stand. Written as the map of the hospital is."""
    objects = [(piece.name.removeprefix(f'room_{room.kind}_'), 'block', piece.tiles) for piece in room.pieces if piece.tiles[2]]
    for who, spots in (('doctor', room.staff), ('patient', room.patients)):
        for number, (idle, cure) in enumerate(spots, 1):
            objects.append((f'{who}_position_{number}', '', (*idle, 1, 1)))
            if cure != idle:
                objects.append((f'{who}_cure_{number}', '', (*cure, 1, 1)))
    lines = [f'<map version="1.10" orientation="isometric" width="{room.tiles}" height="{room.tiles}" tilewidth="32" tileheight="16">',
        ' <objectgroup name="object">']
    for name, kind, (x, y, w, h) in objects:
        kind = f' type="{kind}"' if kind else ''
        lines.append(f'  <object name="{name}"{kind} x="{16 * (room.tiles - y - h)}" y="{16 * (room.tiles - x - w)}" width="{16 * h}" height="{16 * w}"/>')
    return '\n'.join([*lines, ' </objectgroup>', '</map>', ''])
