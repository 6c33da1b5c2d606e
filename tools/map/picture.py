#!/usr/bin/python3
"""Draws the plan, to look at: `tools/map/picture.py map.png`. Ground and buildings are those of the game; on them lie
the lands with the rooms that fit in, and the names by which the plan and the code speak of all that."""
import os
import sys

import plan
from plan import DORMITORIES, DORMITORY_PICTURE, ENTRIES, LANDS, PARKED, centre

sys.dont_write_bytecode = True
sys.path += [os.path.join(os.path.dirname(__file__), '..'), os.path.join(os.path.dirname(__file__), '../../res/art')]
import buildings
import dormitory  # noqa: F401  it draws them
import ground
import outdoors
import paint
import scenes
from studio.easel import works
from studio.ink import GOLD, ORANGE, OUTLINE, RED, group, path, plate, polygon, shade, words

LEVEL = {90: 'open from the start', 91: 'level 10', 93: 'level 20', 92: 'level 30', 94: 'level 50', 95: 'level 80'}
ARRIVALS = {'a': (2, 95), 'b': (2, 2), 'c': (95, 3), 'd': (13, 71), 'e': (14, 95), 'f': (13, 46)}
WIDE, HIGH = ground.WIDE, ground.HIGH
ZOOM = .26          # of what paint makes of a point
# Names that stand above their building, and names that move aside (points to the right, points down).
ABOVE = {'Patient quota', 'Goals', 'Daily quests', 'Hospital name', 'Calendar', 'Exchange', 'Mailbox'}
MOVED = {'Patient quota': (-24, 0), 'Goals': (20, -14), 'Daily quests': (14, -16), 'Hospital name': (60, 44), 'Closed board': (-6, 14),
         'Union quests': (-40, 0), 'Research': (60, 0), 'Donation box': (-20, 6), 'Mailbox': (-4, 0), 'Environment': (20, 0), 'Calendar': (20, -12)}


def tiles(rect, fill, alpha, z=0, stroke=OUTLINE):
    x, y, w, h = rect
    return polygon([ground.at(*corner, z) for corner in ((x, y), (x + w, y), (x + w, y + h), (x, y + h))], fill, stroke, 2, fill_opacity=alpha)


def label(px, py, text, size=27, fill='#fffdf8'):
    wide = len(text) * size * .56 + 20
    return plate(px - wide / 2, py - size * .82, wide, size * 1.3, size * .4, fill, fill_opacity=.93) + words(px, py + size * .2, text, size, OUTLINE)


def standing(left, bottom, width, high, drawing, mirrored=False):
    """A picture of the game, its lower left corner at this point of the map."""
    place = f'translate({left + width * mirrored:.0f},{HIGH - bottom - high:.0f})'
    return group(drawing, transform=place + ' scale(-1,1)' * mirrored)


def houses():
    """Each with its place in the order of drawing."""
    places = [(sum(entry.tile), buildings.USUAL[entry.group], *plan.picture_box(entry)[:2]) for entry in ENTRIES]
    places += [(sum(tile), 'rest_space/restspace_lock', centre(tile)[0] + DORMITORY_PICTURE[0], centre(tile)[1] + DORMITORY_PICTURE[1])
               for tile in DORMITORIES]
    for order, name, left, bottom in places:
        yield order, standing(left, bottom, *works[name].size, works[name].content())


def decoration():
    pieces = {name: drawing for name, *drawing in outdoors.decorations(scenes.SUMMER)}
    pieces |= {'spring_1': outdoors.fountain(0), 'chair_3': pieces['chair_1']}
    for kind, number, tile, mirrored in plan.decoration():
        if drawing := pieces.get(f'{"flowers" if kind == "flower" else kind}_{number}'):
            yield sum(tile), standing(*centre(tile), *drawing, mirrored)


def pin(tile, letter):
    px, py = ground.at(*tile)
    return path(f'M{px},{py} l-17,-27 a21,21 0 1,1 34,0Z', RED, width=3) + words(px, py - 30, letter, 28)


def land(number, rooms):
    (_, (x, y, w, h)), colour = LANDS[number], ground.LAND_TINTS[number]
    px, py = ground.at(*((64, 84) if number == 94 else (x + w / 2, y + h / 2)))
    return (''.join(tiles(room, colour, .4) for room in rooms) + words(px, py, number, 76, rim=shade(colour, .5))
        + words(px, py + 38, f'{LEVEL[number]}, {len(rooms)} rooms', 28, rim=shade(colour, .5)))


def name_of(entry):
    left, low, right, high = plan.picture_box(entry)
    dx, dy = MOVED.get(entry.title, (0, 0))
    return label((left + right) / 2 + dx, HIGH - (high + 4 if entry.title in ABOVE else low - 4) + dy, entry.title)


def first_view():
    (px, py), (w, h) = plan.START_VIEW, (960, 640)
    return (plate(px - w / 2, HIGH - py - h / 2, w, h, 14, 'none', '#ffffff', 5, stroke_dasharray='18 14')
        + words(px + w / 2 - 80, HIGH - py - h / 2 + 36, 'first view', 28, rim=OUTLINE))


def picture():
    rooms = plan.prove()
    return (ground.draw(scenes.SUMMER).cut(0, 0, WIDE, HIGH) + ''.join(land(number, rooms[number]) for number in LANDS)
        + ''.join(tiles(end, ORANGE, 1) for _, end in plan.gates())
        + ''.join(drawing for _, drawing in sorted((*houses(), *decoration()), reverse=True))       # far things first
        + ''.join(name_of(entry) for entry in ENTRIES)
        + ''.join(label(*ground.at(x + 3, y - 1), f'Dormitory {n}') for n, (x, y) in enumerate(DORMITORIES, 1))
        + ''.join(label(px - 30 * (name == 'Gift mascot'), HIGH - py + h / 2 + 10, name, 23, shade(GOLD, 1.5)) for name, ((px, py), (_, h)) in PARKED.items())
        + label(*ground.at(40, 96), 'Car park') + first_view() + ''.join(pin(tile, letter) for letter, tile in ARRIVALS.items())
        + label(230, 50, 'a to f: where people arrive') + label(230, 94, 'orange: gates of the lands'))


def main(file):
    paint.start()
    paint.paint(WIDE * ZOOM, HIGH * ZOOM, group(picture(), transform=f'scale({ZOOM})')).write_to_png(file)


if __name__ == '__main__':
    main(sys.argv[1])
