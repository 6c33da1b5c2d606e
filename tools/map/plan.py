#!/usr/bin/python3
"""The hospital map as data. `tools/map/plan.py` writes res/map/main.tmx, reads it back and proves it; with --check
it writes nothing.

Tiles are 32 by 16 points, tile (0, 0) is the bottom corner, x runs to the upper right, y to the
upper left. A rectangle is (x, y, tiles along x, tiles along y). Tiles below 0 or above 95 lie on
the ground around the grid: seen, but never built on. `picture.py` draws the same data.
"""
import os
import sys
import xml.etree.ElementTree as ET
from collections import namedtuple

SIZE, TW, TH = 96, 32, 16
FILE = os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../res/map/main.tmx')

# --- the plan: lands and walkways ---------------------------------------------------------------

LANDS = {90: ('a', (16, 20, 34, 45)), 91: ('b2', (16, 5, 34, 14)), 92: ('c1', (58, 48, 34, 23)),
         93: ('d1', (16, 73, 34, 23)), 94: ('e1', (58, 72, 34, 24)), 95: ('f1', (58, 24, 34, 23))}
CUT_OUTS = {'stage plaza': (70, 75, 10, 21)}                       # helipad and leaderboard, inside land 94
PLOT_LOCKS = {91: (33, 12), 92: (75, 59), 93: (33, 84), 94: (86, 84), 95: (75, 35)}

ALONG_Y, ALONG_X = '1', '2'
WALKWAYS = {                                                       # four lanes each; 17 to 19 have one
    1: (ALONG_Y, (0, 1, 4, 95)),      # pavement across the road, left corner to bottom corner
    2: (ALONG_Y, (12, 69, 4, 27)),    # coach stop down to street 4
    3: (ALONG_Y, (31, 64, 4, 10)),    # land 90 to land 93
    4: (ALONG_X, (12, 69, 42, 4)),    # street between 90 and 93; begins across the road from the ambulance
    5: (ALONG_X, (12, 44, 5, 4)),     # main entrance of land 90
    6: (ALONG_X, (49, 80, 5, 4)),     # 93 to street 8
    7: (ALONG_X, (50, 80, 9, 4)),     # street 8 to 94
    8: (ALONG_Y, (50, 1, 4, 95)),     # the long street between the two columns of lands
    9: (ALONG_X, (49, 54, 10, 4)),    # 90 to 92
    10: (ALONG_Y, (31, 18, 4, 3)),    # 91 to 90
    11: (ALONG_X, (49, 10, 5, 4)),    # 91 to street 8
    12: (ALONG_X, (50, 33, 9, 4)),    # street 8 to 95
    13: (ALONG_X, (0, 1, 96, 4)),     # promenade, bottom corner to right corner
    14: (ALONG_Y, (62, 70, 4, 3)),    # 92 to 94
    15: (ALONG_Y, (73, 46, 4, 3)),    # 95 to 92
    16: (ALONG_Y, (92, 1, 4, 54)),    # from the promenade up to the dormitories
    17: (ALONG_X, (92, 22, 12, 1)), 18: (ALONG_X, (92, 38, 12, 1)), 19: (ALONG_X, (92, 54, 12, 1))}
MAIN_ENTRANCE, CROSSINGS = 5, (14, 15)                             # crossings lead from one land straight into another
DORMITORIES = [(104, 22), (104, 38), (104, 54)]                    # number 1 first; the tile before the door
DORMITORY_GROUND, DORMITORY_PICTURE = (-7, 1, 19, 13), (-255, -60, 195, 260)   # from that tile; from its centre, in points

# --- the plan: car park -------------------------------------------------------------------------

SLOTS = [(x, 102) for x in (20, 24, 28, 32, 36, 40, 44, 48, 56, 60)]   # number 1 first
TO_VEHICLES = {s: (ALONG_Y, (x, 97, 1, 3)) for s, (x, _) in enumerate(SLOTS, 1)}
TO_VEHICLES.update({
    11: (ALONG_X, (20, 97, 32, 1)), 19: (ALONG_X, (51, 97, 10, 1)), 12: (ALONG_Y, (51, 8, 1, 90)),
    13: (ALONG_X, (49, 13, 3, 1)), 18: (ALONG_X, (49, 57, 3, 1)), 17: (ALONG_X, (49, 83, 3, 1)),
    14: (ALONG_X, (51, 36, 8, 1)), 15: (ALONG_X, (51, 57, 8, 1)), 16: (ALONG_X, (51, 83, 8, 1))})
VEHICLES_RUN = {13 - s: (ALONG_Y, (x, 102, 1, 7)) for s, (x, _) in enumerate(SLOTS, 1)}
VEHICLES_RUN.update({1: (ALONG_X, (12, 108, 5, 1)), 2: (ALONG_X, (16, 108, 68, 1))})

# --- the plan: buildings that open a feature ----------------------------------------------------
# tile: what the map file stores; anchor and size (points): how the picture hangs on that tile;
# ground: the tiles that the building stands on.

Entry = namedtuple('Entry', 'group title tile anchor size ground')
ENTRIES = [Entry(*row) for row in (
    ('patient_quantity', 'Patient quota', (12, 62), (.5, 0), (96, 130), (12, 62, 3, 4)),
    ('mainquest', 'Goals', (15, 56), (1, 0), (88, 110), (14, 56, 2, 6)),
    ('quest_board', 'Daily quests', (16, 51), (.5, .5), (72, 88), (14, 48, 2, 5)),
    ('closeboard', 'Closed board', (14, 43), (.75, .5), (68, 72), (12, 41, 3, 3)),
    ('namestone', 'Hospital name', (16, 44), (0, 1), (300, 190), (13, 24, 2, 17)),
    ('mailbox', 'Mailbox', (15, 21), (0, .5), (70, 80), (14, 18, 2, 2)),
    ('statusboard', 'Environment', (15, 10), (1, 0), (80, 110), (14, 10, 2, 5)),
    ('DonatedCase', 'Donation box', (57, 18), (.5, .5), (128, 112), (54, 15, 4, 4)),
    ('time', 'Calendar', (56, 60), (1, 0), (130, 110), (55, 60, 2, 8)),
    ('gb_house', 'Lucky slots', (57, 77), (.5, .5), (128, 112), (54, 74, 4, 4)),
    ('research', 'Research', (68, 23), (.5, .5), (200, 208), (62, 17, 6, 6)),
    ('ExpCabinet', 'Archive', (77, 13), (.5, .5), (128, 112), (74, 10, 4, 4)),
    ('expchange', 'Exchange', (84, 22), (.5, .5), (128, 112), (81, 19, 4, 4)),
    ('ranking', 'Leaderboard', (78, 79), (.5, .5), (128, 112), (75, 76, 4, 4)),
    ('helicopter', 'Helicopter', (72, 84), (.5, 0), (176, 88), (72, 84, 6, 6)),
    ('eliteshop', 'Officers', (74, -3), (.5, .5), (160, 144), (70, -7, 5, 5)),
    ('expansionshop', 'Expansions', (55, -11), (.5, .3), (192, 170), (52, -14, 6, 6)),
    ('christmas', 'Season event', (40, -9), (.5, .4), (192, 180), (36, -13, 6, 6)),
    ('building', 'Layout editor', (28, -6), (.5, .5), (160, 144), (24, -10, 5, 5)),
    ('monthcard', 'Cards', (14, -6), (.5, 0), (96, 90), (14, -6, 3, 3)),
    ('superpass', 'Season pass', (-3, 18), (.5, .5), (128, 112), (-6, 15, 4, 4)),
    ('dailylogin', 'Daily login', (55, 44), (.5, .2), (128, 120), (54, 43, 4, 4)),
    ('task_building', 'Union quests', (-7, 33), (.5, .5), (160, 144), (-11, 29, 5, 5)),
    ('union_building', 'Union', (-14, 50), (.5, .5), (256, 240), (-21, 43, 8, 8)),
    ('jjc_spawn', 'Tournament', (-9, 74), (.5, .5), (224, 208), (-15, 68, 7, 7)),
    ('parkinglot', 'Garage', (71, 104), (.5, .5), (160, 144), (67, 100, 5, 5)),
)]

# Points that the game names itself: bubbles point at a building's top, the camera centres on it.
BUBBLES = {'mainquest': (855, 690), 'quest_board': (963, 626), 'DonatedCase': (2126, 667), 'ExpCabinet': (2560, 808),
           'research': (2262, 866), 'helicopter': (1328, 1344), 'gb_house': (1232, 1161), 'union_building': (512, 407),
           'task_building': (890, 285), 'expchange': (2543, 920), 'eliteshop': (2770, 648), 'time': (1407, 1046), 'superpass': (1200, 184),
           'jjc_spawn': (208, 632)}
CAMERA = {'research': (2272, 744), 'ranking': (1584, 1200), 'gb_house': (1248, 1048), 'helicopter': (1361, 1290)}
START_VIEW = (1346, 658)
PARKED = {'Ambulance': ((606, 567), (112, 100)), 'Ad car': ((1112, 314), (112, 100)), 'Staff car': ((1308, 216), (112, 100)),
          'Gift mascot': ((910, 540), (48, 64))}
SCRIPTED_WALKS = {'union patients': [(670, 230), (828, 315), (740, 360), (990, 480)],
                  'tournament patients': [(205, 490), (372, 546), (748, 358), (975, 480)]}

# Pictures that run down to the right, with the width of their near end; and the part of a picture that takes taps.
SLANTED = {'Hospital name': 5, 'Goals': 30, 'Daily quests': 30, 'Environment': 30, 'Calendar': 30,
           'Ambulance': 48, 'Ad car': 48, 'Staff car': 48}
TAPPED = {'Research': (0, 40, 200, 160), 'Union': (51, 48, 205, 192), 'Tournament': (45, 42, 179, 166)}

# --- the plan: walls and decoration -------------------------------------------------------------
# Walls stand on an edge of their tiles: 4 low x, 3 low y (both in front), 1 high x, 2 high y (behind).
# Where a board or a building stands close in front of a wall, the wall has a gap: it would be drawn over it.

WALLS = [('4', (16, 5, 1, 12)), ('4', (16, 52, 1, 13)), ('4', (16, 73, 1, 23)),
         ('3', (16, 5, 34, 1)), ('3', (58, 24, 3, 1)), ('3', (68, 24, 24, 1)),
         ('2', (16, 95, 34, 1)), ('2', (58, 95, 12, 1)), ('2', (80, 95, 12, 1)),
         ('1', (91, 24, 1, 23)), ('1', (91, 48, 1, 23)), ('1', (91, 72, 1, 24))]
WALL_LINKS = [('4', (16, 5)), ('3', (91, 24)), ('2', (16, 95)), ('1', (91, 95))]      # close a corner, over the wall's end
WALL_PILLARS = [('3', (16, 43)), ('33', (16, 48)), ('3', (16, 64)), ('33', (16, 73)), ('33', (16, 5)), ('33', (58, 24)),
                ('2', (49, 5)), ('2', (91, 24)), ('1', (16, 16))]

# Kind, type, tiles, and those on which it is drawn mirrored. A picture stands to the right of its tile, so the tile is one up left of
# the trunk. Trees stand together in twos and threes, where they hide few of those who walk behind them. What is low, and has
# nobody behind it, is painted on the ground: res/art/greenery.py.
STANDING = [
    ('tree', '2', ((17, 67), (25, 67), (41, 67)), ((21, 67), (45, 67))), ('tree', '4', ((29, 67),), ((37, 67),)),       # avenue behind land 90
    ('tree', '1', ((54, 24), (54, 90)), ((54, 71),)), ('tree', '2', ((54, 41),), ((54, 27),)),                 # along the long street
    ('tree', '5', ((-8, 46),), ()),                                                                                     # across the road from the gate
    ('tree', '3', ((54, 49),), ()), ('tree', '4', ((54, 51),), ()),
    ('tree', '1', ((87, 10),), ((73, 7),)), ('tree', '2', ((88, 20),), ((86, 17),)), ('tree', '3', ((62, 10), (82, 11)), ((64, 8),)),
    ('tree', '4', ((75, 21),), ((84, 8),)),                                                                             # garden
    ('tree', '2', ((51, 104),), ()), ('tree', '3', (), ((51, 101),)),                                                       # car park
    ('tree', '3', ((72, 94),), ((76, 93),)), ('flower', '1', ((71, 77),), ((71, 80),)),                                 # stage plaza
    ('grass', '1', ((19, 67), (39, 67)), ((27, 67), (47, 67))), ('stone', '1', ((89, 17),), ()), ('stone', '2', ((60, 21),), ()), ('stone', '3', (), ((56, 92),)),
    ('chair', '2', ((56, 30),), ()), ('chair', '3', ((70, 17), (75, 17)), ()), ('chair', '4', (), ((80, 16),)),
    ('pillar', '1', ((67, 7), (71, 7)), ()), ('pillar', '2', ((55, 40), (54, 69), (54, 86), (61, 12), (72, 19), (70, -12), (53, -20), (-12, 61), (-11, 20)), ()), ('spring', '1', ((66, 13),), ())]

# --- geometry -----------------------------------------------------------------------------------


def point(x, y):
    """Map point of a place in tiles; a tile's centre is (x + .5, y + .5)."""
    return TW * (SIZE + x - y) / 2, TH * (x + y) / 2


def centre(tile):
    return point(tile[0] + .5, tile[1] + .5)


def place(p):
    """The place in tiles under a map point."""
    return p[0] / TW + p[1] / TH - SIZE / 2, p[1] / TH - p[0] / TW + SIZE / 2


def tiles(rect):
    return {(x, y) for x in range(rect[0], rect[0] + rect[2]) for y in range(rect[1], rect[1] + rect[3])}


def gates():
    """Where walkways enter a land: the land, and a row of tiles."""
    for along, (x, y, w, h) in WALKWAYS.values():
        for end in ((x, y, w, 1), (x, y + h - 1, w, 1)) if along == ALONG_Y else ((x, y, 1, h), (x + w - 1, y, 1, h)):
            for land, (_, rect) in LANDS.items():
                if tiles(end) <= tiles(rect):
                    yield land, end


def decoration():
    """Every piece of decoration: kind, type, tile, mirrored."""
    return [(kind, t, tile, tiles is mirrored) for kind, t, usual, mirrored in STANDING for tiles in (usual, mirrored) for tile in tiles]


def picture_box(entry):
    """Left, bottom, right, top of a building's picture in map points."""
    (px, py), (w, h), (ax, ay) = centre(entry.tile), entry.size, entry.anchor
    return px - ax * w, py - ay * h, px + (1 - ax) * w, py + (1 - ay) * h


# --- writing ------------------------------------------------------------------------------------


def groups():
    """Every object group with its objects: name, type, rectangle, mirrored."""
    def one(tile):
        return (*tile, 1, 1)
    out = {
        'land': [(name, '', rect, False) for name, rect in LANDS.values()],
        'block': [(name, '', rect, False) for name, rect in CUT_OUTS.items()],
        'plotunlock': [(f'plotunlock_{land}', '', one(tile), False) for land, tile in PLOT_LOCKS.items()],
        'path': [(f'path_{n}', kind, rect, False) for n, (kind, rect) in WALKWAYS.items()],
        'path_tovehicles': [(f'path_tovehicles_{n}', *TO_VEHICLES[n], False) for n in sorted(TO_VEHICLES)],
        'path_vehiclesrun': [(f'path_vehiclesrun_{n}', *VEHICLES_RUN[n], False) for n in sorted(VEHICLES_RUN)],
        # numbered from the last object to the first
        'vehicle': [(f'slot {n}', '', one(SLOTS[n - 1]), False) for n in range(len(SLOTS), 0, -1)],
        'sushe_point': [(f'dormitory {n}', '', one(DORMITORIES[n - 1]), False) for n in (3, 2, 1)],
        'wall': [('', kind, rect, False) for kind, rect in WALLS],
        'wall_link': [('', kind, one(tile), False) for kind, tile in WALL_LINKS],
        'wall_pillar': [('', kind, one(tile), False) for kind, tile in WALL_PILLARS]}
    for kind in ('spring', 'pillar', 'flower', 'stone', 'chair', 'grass', 'tree'):
        out[kind] = [('', t, one(tile), mirrored) for k, t, tile, mirrored in decoration() if k == kind]
    for entry in ENTRIES:
        out[entry.group] = [(entry.title, '', one(entry.tile), False)]
    return out


def text():
    root = ET.Element('map', version='1.10', orientation='isometric', renderorder='right-down', width=str(SIZE),
                      height=str(SIZE), tilewidth=str(TW), tileheight=str(TH), infinite='0')
    number = 0
    for layer, (group, objects) in enumerate(groups().items(), 1):
        node = ET.SubElement(root, 'objectgroup', id=str(layer), name=group)
        for name, kind, (x, y, w, h), mirrored in objects:
            number += 1
            attributes = {'id': str(number), 'name': name, 'type': kind, 'x': str(TH * (SIZE - y - h)),
                          'y': str(TH * (SIZE - x - w)), 'width': str(TH * h), 'height': str(TH * w)}
            item = ET.SubElement(node, 'object', {k: v for k, v in attributes.items() if v})
            if mirrored:
                ET.SubElement(ET.SubElement(item, 'properties'), 'property', name='flipx', value='1')
    root.set('nextlayerid', str(layer + 1))
    root.set('nextobjectid', str(number + 1))
    ET.indent(root, ' ')
    return ET.tostring(root, encoding='UTF-8', xml_declaration=True)


def write():
    with open(FILE, 'wb') as file:
        file.write(text())


# --- reading back, as the game does -------------------------------------------------------------

Item = namedtuple('Item', 'name type x y w h')


def read():
    """The map reader turns y over (it counts from the map's low edge); then the game's rectangle rule applies."""
    root, out = ET.parse(FILE).getroot(), {}
    width, height, tw, th = (int(root.get(k)) for k in ('width', 'height', 'tilewidth', 'tileheight'))
    for group in root.iter('objectgroup'):
        out[group.get('name')] = found = []
        for item in group:
            x, y, w, h = (float(item.get(k)) for k in ('x', 'y', 'width', 'height'))
            y = height * th - y - h
            found.append(Item(item.get('name', ''), item.get('type', ''), y // th, width - 2 * x // tw - 2 * w / tw,
                              h // th, 2 * w // tw))
    return out


# --- proofs -------------------------------------------------------------------------------------

failures = 0


def check(what, faults):
    """Prints one line; `faults` is a list of what is wrong."""
    global failures
    failures += bool(faults)
    print(f'{"FAIL" if faults else "ok  "} {what}' + ''.join(f'\n       {fault}' for fault in faults[:8]))


def rooms_in(land, floor, side=10):
    """The best packing found in rows: rooms of side by side tiles with one free tile around each."""
    name, (x0, y0, w, h) = LANDS[land]
    best = []
    for shift in range(side + 1):
        rooms = []
        for y in range(y0 + 1 + shift, y0 + h - side, side + 1):
            x = x0 + 1
            while x + side < x0 + w:
                if tiles((x - 1, y - 1, side + 2, side + 2)) <= floor:
                    rooms.append((x, y, side, side))
                    x += side + 1
                else:
                    x += 1
        best = max(best, rooms, key=len)
    return best


def strips(name, box):
    """What a finger can hit: the picture, its tapped part, or ten upright strips of a slanted one."""
    left, low, right, high = box
    if name in TAPPED:
        a, b, c, d = TAPPED[name]
        return [(left + a, low + b, left + c, low + d)]
    if name not in SLANTED:
        return [box]
    wide, near = (right - left) / 10, SLANTED[name]
    return [(left + i * wide, low + max(0, right - left - near - (i + .5) * wide) / 2,
             left + (i + 1) * wide, high - max(0, (i + .5) * wide - near) / 2) for i in range(10)]


def overlap(some, others, least=3):
    return any(min(a[2], b[2]) - max(a[0], b[0]) > least and min(a[3], b[3]) - max(a[1], b[1]) > least
               for a in some for b in others)


def hidden_by_rooms(entry, corners, wall=62):
    """Share of a building that rooms in front of it can hide, whatever the player builds."""
    spots = [(a + (i + .5) * (c - a) / 8, b + (j + .5) * (d - b) / 8)
             for a, b, c, d in strips(entry.title, picture_box(entry)) for i in range(8) for j in range(8)]
    hidden = set()
    for x, y in corners:
        px, bottom = point(x, y)
        if x + y + 9 < sum(entry.tile):                           # the room is drawn in front of the building
            hidden.update(s for s in spots if abs(s[0] - px) < 160 and
                          bottom < s[1] - abs(s[0] - px) / 2 and s[1] + abs(s[0] - px) / 2 < bottom + 160 + wall)
    return len(hidden) / len(spots)


def prove():
    with open(FILE, 'rb') as file:
        check('main.tmx is what the plan writes', [] if file.read() == text() else ['run tools/map/plan.py'])
    objects = read()
    want = groups()
    check('every object comes back from the file as the whole tiles of the plan', [
        f'{group} {o.name}: {tuple(o[2:])}, not {rect}' for group, found in want.items()
        for (_, _, rect, _), o in zip(found, objects[group]) if tuple(o[2:]) != rect])

    land_of = {}
    clash = []
    for land, (name, rect) in LANDS.items():
        for t in tiles(rect):
            if t in land_of or not (0 <= t[0] < SIZE and 0 <= t[1] < SIZE):
                clash.append(f'land {land} at {t}')
            land_of[t] = land
    check('lands lie in the grid and apart from each other', clash)
    cut = set().union(*(tiles(rect) for rect in CUT_OUTS.values()))
    check('cut-outs lie inside one land', [f'{n}' for n, r in CUT_OUTS.items() if len({land_of.get(t) for t in tiles(r)}) != 1])
    floors = {land: tiles(rect) - cut for land, (_, rect) in LANDS.items()}

    # Who walks where over them, the tests of the ground tell.
    streets = {t for _, rect in [*WALKWAYS.values(), *TO_VEHICLES.values(), *VEHICLES_RUN.values()] for t in tiles(rect)}
    kept_free = {t for _, end in gates() for t in tiles(end)}.union(*(tiles(WALKWAYS[n][1]) for n in CROSSINGS))
    check('walkways cross no ground that can be built on (where they enter a land is kept free)', [
        str(t) for t in sorted(streets) if t in land_of and t not in kept_free and t not in cut])
    rooms = {land: rooms_in(land, floors[land]) for land in LANDS}

    used, faults = dict.fromkeys(streets, 'a walkway'), []
    used.update({t: f'land {land}' for t, land in land_of.items() if t not in cut})
    used.update(dict.fromkeys(tiles((6, -9, 6, 113)), 'the road'))
    for name, walk in SCRIPTED_WALKS.items():
        for (ax, ay), (bx, by) in zip(walk, walk[1:]):
            for i in range(15 if (ax, ay) == walk[0] else 0, 101):          # they begin in a doorway
                x, y = place((ax + (bx - ax) * i / 100, ay + (by - ay) * i / 100))
                used.setdefault((int(x // 1), int(y // 1)), name)
    for entry in ENTRIES:
        faults += sorted({f'{entry.title} on {used[t]}' for t in tiles(entry.ground) if t in used and used[t] not in (
            'tournament patients' if entry.group == 'jjc_spawn' else '')})
        used.update(dict.fromkeys(tiles(entry.ground), entry.title))
    for x, y in DORMITORIES:
        floor = tiles((x + DORMITORY_GROUND[0], y + DORMITORY_GROUND[1], *DORMITORY_GROUND[2:]))
        faults += sorted({f'dormitory at {(x, y)} on {used[t]}' for t in floor if t in used})
        used.update(dict.fromkeys(floor, 'a dormitory'))
    faults += [f'{kind} at {(x, y)} on {used[t]}' for kind, _, (x, y), _ in decoration() for t in ((x, y), (x + 1, y - 1)) if t in used]
    check('each building and each decoration stands on ground that nothing else uses', faults)

    boxes = {e.title: picture_box(e) for e in ENTRIES}
    boxes.update({n: (x - w / 2, y - h / 2, x + w / 2, y + h / 2) for n, ((x, y), (w, h)) in PARKED.items()})
    boxes.update({f'lock {land}': (centre(t)[0] - 48, centre(t)[1] - 44, centre(t)[0] + 48, centre(t)[1] + 44) for land, t in PLOT_LOCKS.items()})
    names, shapes = sorted(boxes), {n: strips(n, b) for n, b in boxes.items()}
    faults = [f'{a} and {b}' for i, a in enumerate(names) for b in names[i + 1:] if overlap(shapes[a], shapes[b])]
    boxes.update({f'dormitory at {t}': tuple(centre(t)[i % 2] + DORMITORY_PICTURE[i] for i in range(4)) for t in DORMITORIES})
    faults += [f'{n} leaves the map' for n, b in boxes.items() if b[0] < 0 or b[1] < 0 or b[2] > TW * SIZE or b[3] > TH * SIZE]
    for kind, rect in WALLS:
        spots = [(t, point(*t)) for t in tiles(rect)]
        faults += sorted({f'a wall is drawn over {e.title}' for t, (x, y) in spots for e in ENTRIES
                          if sum(t) < sum(e.tile) and overlap([(x - 16, y, x + 16, y + 40)], shapes[e.title])})
    check('each building can be tapped: no two pictures overlap, none leaves the map, no wall is in front', faults)
    corners = [t for floor in floors.values() for t in floor if tiles((*t, 10, 10)) <= floor - kept_free]
    shares = {e.title: hidden_by_rooms(e, corners) for e in ENTRIES}
    worst = max(shares, key=shares.get)
    check(f'rooms built in front hide at most a third of a building (most: {worst}, {shares[worst]:.0%})',
          [f'{n}: {s:.0%}' for n, s in shares.items() if s > 1 / 3])

    by_group = {e.group: picture_box(e) for e in ENTRIES}
    entrance = tiles((*WALKWAYS[MAIN_ENTRANCE][1][:2], 1, 4))
    faults = [f'{g} bubble' for g, (x, y) in BUBBLES.items()
              if abs(x - (by_group[g][0] + by_group[g][2]) / 2) > 50 or abs(y - by_group[g][3]) > 40]
    faults += [f'{g} camera' for g, (x, y) in CAMERA.items()
               if abs(x - (by_group[g][0] + by_group[g][2]) / 2) > 120 or abs(y - (by_group[g][1] + by_group[g][3]) / 2) > 80]
    check('bubbles and camera targets meet their buildings', faults)
    check('the first view centres on land 90, scripted walks end where their lanes begin',
          ['view'] * (land_of.get(tuple(int(c) for c in place(START_VIEW))) != 90) +
          [n for n, w in SCRIPTED_WALKS.items() if tuple(int(c) for c in place(w[-1])) not in entrance])

    counts = {land: len(r) for land, r in rooms.items()}
    check('rooms of 10 by 10 with a free tile around each: ' + ', '.join(f'{land}: {n}' for land, n in counts.items())
          + f', together {sum(counts.values())}', ['land 90 holds fewer than twelve'] * (counts[90] < 12))
    return rooms


if __name__ == '__main__':
    if '--check' not in sys.argv:
        write()
    prove()
    sys.exit(failures > 0)
