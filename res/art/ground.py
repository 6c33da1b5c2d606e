"""The ground under the hospital: streets, lawns, floors of the lands and the country around, cut into twelve pictures.

Where everything lies comes from the map's plan. Each scene of the expansion store is another set of colours.
"""
import buildings
import dormitory
import greenery
import outdoors
import pavement
import winter_ground
from greenery import mown
from halls import LAND_TINTS, floor_tone, hall
from scenes import SCENES
from studio import sun
from studio.easel import picture
from studio.ink import OUTLINE, group, mix, oval, path, polygon, shade
from terrain import (BAYS, CAR_PARK, CAR_PARK_LAWN, CROSSINGS, GARDEN, HIGH, LAWNS, SQUARE, STREETS, VISITORS_CARS, WIDE, YARDS, Canvas, at, corners, plan)
from traffic import KINDS, MIDDLE

COLUMNS, ROWS = 4, 3


def street(c, scene):
    road = scene['road']
    for rect in STREETS:
        x, y, w, h = rect
        c.ground((x - .5, y - .5, w + 1, h + 1), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
        c.ground(rect, road, shade(road, .86), 1.6)
        if scene['snow']:
            winter_ground.ploughed(c, rect)
    for a, b in (((9, -19), (9, 117)), ((9, 108.5), (97, 108.5))):
        n = int(max(b[0] - a[0], b[1] - a[1]) // 4)
        for i in range(n):
            p, q = ((a[0] + (b[0] - a[0]) * (i + f) / n, a[1] + (b[1] - a[1]) * (i + f) / n) for f in (0, .5))
            c.ground((p[0] - .12, p[1], .24, q[1] - p[1]) if a[0] == b[0] else (p[0], p[1] - .12, q[0] - p[0], .24), '#ffffff', fill_opacity=.9)
    c.ground(CAR_PARK, shade(road, 1.3), mix(road, OUTLINE, .45), 1.4)
    for x, y in plan.SLOTS:
        c.ground((x - 1.5, y - 3, 4, 7), shade(road, 1.12), '#ffffff', 3)
    x, y, w, h = CAR_PARK_LAWN
    c.ground((x - .3, y - .3, w + .6, h + .6), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
    c.ground(CAR_PARK_LAWN, mix(scene['grass'], scene['tuft'], .3))


def visitors_cars(c, scene):
    """Along the kerb, with free places between them."""
    road, (x, y, w, h) = scene['road'], VISITORS_CARS
    c.ground((x - .3, y, w + .6, h + .3), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
    c.ground((x, y - .1, w, h + .1), shade(road, 1.12))
    places = 6
    for i in range(places + 1):
        c.ground((x + i * w / places - .08, y, .16, h), '#ffffff', fill_opacity=.9)
    for place, kind in ((5, 'blue'), (4, 'red'), (2, 'cream'), (0, 'parcels')):
        px, py = at(x + (place + .5) * w / places, y + h / 2)
        c.shade(px, py, sun.body(corners((x + (place + .5) * w / places - 2.1, y + .3, 4.2, 2)), 19))
        c.upright.append(((px - 60, py - 60, px + 60, py + 40), f'<g transform="translate({px},{py}) scale(-1,1) translate({-MIDDLE[0]},{-MIDDLE[1]})">{sun.alone(KINDS[kind](False))}</g>'))


def bays(c, scene):
    """A kerb runs around them, and a dashed line along the road."""
    road = scene['road']
    for x, y, w, h in BAYS:
        c.ground((x - .3, y - .3, w + .3, h + .6), shade(road, 1.45), mix(road, OUTLINE, .45), 1.4)
        c.ground((x, y, w + .1, h), shade(road, 1.12), 'none', 0)
        for i in range(6):
            c.ground((x + w - .08, y + h * (i + .2) / 6, .16, h / 10), '#ffffff', fill_opacity=.9)


def paved(c, rect, colour, step=2, darker=.955):
    """Slabs, every other one a little darker."""
    x, y, w, h = rect
    c.ground(rect, colour)
    for i in range(0, w, step):
        for j in range(0, h, step):
            if ((x + i) // step + (y + j) // step) % 2:
                c.ground((x + i, y + j, min(step, w - i), min(step, h - j)), shade(colour, darker))


def ways(c, rects, scene, colour, step=2):
    """First all edges, then all slabs: where two ways meet, no line crosses them. The lawn is deeper there, and a kerb holds it back."""
    rim = ''.join(polygon(corners(rect), None, None, 17.6) for rect in rects)
    c.add((0, 0, WIDE, HIGH), group(rim, fill=scene['tuft'], stroke=scene['tuft'], opacity=.3))
    for tone, edge in ((mix(scene['grass'], scene['tuft'], .3), .34), (mix(shade(colour, .8), scene['tuft'], .15), .17), (shade(colour, .93), .1)):
        for x, y, w, h in rects:
            c.ground((x - edge / 2, y - edge / 2, w + edge, h + edge), tone, tone, 16 * edge)
    for rect in rects:
        paved(c, rect, colour, step, .982)
        if scene['snow']:
            winter_ground.trodden(c, rect, mix(colour, scene['tuft'], .45))
    if scene['snow']:
        winter_ground.cleared(c, rects)


def paths(c, scene):
    colour = scene['paving']
    for rect in LAWNS:
        mown(c, rect, scene['grass'])
    ways(c, GARDEN, scene, shade(colour, 1.3), 1)
    greenery.plaza(c, scene)
    greenery.stepping_stones(c, scene)
    ways(c, (*SQUARE, *YARDS, *(rect for _, rect in plan.WALKWAYS.values())), scene, colour)
    pavement.draw(c, scene)
    greenery.flower_rounds(c, scene)
    bays(c, scene)
    for x, y, w, h in CROSSINGS:
        c.ground((x + .1, y - .4, w - .2, h + .8), scene['road'])
        for i in range(w):
            c.ground((x + i + .22, y + .2, .56, h - .4), '#ffffff', fill_opacity=.94)


def plinth(c, rect, tone):
    """The house stands a step above the ground, and its two near sides show it. One dark foot runs all around, so that it is one thing."""
    x, y, w, h = rect
    c.ground((x - .1, y - .1, w + .1 + FOOT, h + .1 + FOOT), STONE, OUTLINE, 1.6)
    left, near, right = (x, y + h), (x, y), (x + w, y)
    c.shade(*at(x, y + h / 2), sun.body([(px, py + STEP) for px, py in corners((x, y, .1, h))], STEP + 5), 16 * h)
    for a, b, light in ((left, near, .86), (near, right, 1)):
        points = [at(*a), at(*b), at(*b, -STEP), at(*a, -STEP)]
        (lowest, _), (highest, _) = min(points), max(points)
        box = (lowest - 4, min(py for _, py in points) - 4, highest + 4, max(py for _, py in points) + 16)
        c.add(box, polygon(points, shade(STONE, light), OUTLINE, 1.6))
    c.ground(rect, shade(tone, .8), OUTLINE, 1.8)


STEP, FOOT, STONE = 8, .4, '#77749a'        # its height in points, its width behind the house in tiles


def shade_around(c, rect):
    """The ground is deeper near the house, which so stands out from afar."""
    x, y, w, h = rect
    for i in range(14):
        edge = 1 + .2 * i
        c.ground((x - edge, y - edge, w + 2 * edge, h + 2 * edge), sun.COLOUR, sun.COLOUR, 12, opacity=.018)


def lands(c, scene):
    for _, rect in plan.LANDS.values():
        shade_around(c, rect)
    for land, (_, (x, y, w, h)) in plan.LANDS.items():
        plinth(c, (x - .3, y - .3, w + .6, h + .6), floor_tone(scene, land))
        hall(c, scene, land)
        if scene['snow']:
            winter_ground.at_house(c, (x, y, w, h))
    for rect in plan.CUT_OUTS.values():
        mown(c, rect, scene['grass'])
        c.ground(rect, 'none', OUTLINE, 1.6)
        x, y, w, _ = rect
        ways(c, [(x, y + 6, w, 2)], scene, scene['paving'])


def doorsteps(c):
    """A mat in the colour of the land where a way enters it; on the near sides it hangs down over the step."""
    for land, (x, y, w, h) in plan.gates():
        colour = mix(LAND_TINTS[land], '#ffffff', .25)
        left, near = plan.LANDS[land][1][:2]
        edge = ((x - .3, y + h), (x - .3, y), .78) if x == left else ((x, y - .3), (x + w, y - .3), .88) if y == near else None
        if edge:
            a, b, light = edge
            points = [at(*a), at(*b), at(*b, -STEP), at(*a, -STEP)]
            c.add((points[0][0] - 4, min(points[0][1], points[1][1]) - 4, points[1][0] + 4, max(points[2][1], points[3][1]) + 4),
                polygon(points, shade(colour, light), OUTLINE, 1.3))
            x, y, w, h = (x - .3, y, w + .3, h) if x == left else (x, y - .3, w, h + .3)
        else:
            # Over the foot, behind the house.
            c.ground((x + w, y, .3 + FOOT, h) if w == 1 else (x, y + h, w, .3 + FOOT), shade(colour, .86), OUTLINE, 1.3)
        c.ground((x, y, w, h), colour, OUTLINE, 1.3)


def standing_shadows(c, scene):
    """Of what the game sets up: they lie below everybody, and cost nothing."""
    for entry in plan.ENTRIES:
        if entry.group not in (*buildings.COMING, *buildings.OPEN):
            left, _, right, top = plan.picture_box(entry)
            c.shade((left + right) / 2, HIGH - top + entry.size[1] / 2, group(buildings.shadow(entry.group), transform=f'translate({left:.1f},{HIGH - top:.1f})'), 260)
    drawn = {name: (drawing, x) for name, drawing, x, _ in outdoors.upright(scene)}
    for kind, number, tile, mirrored in plan.decoration():
        px, py = plan.centre(tile)
        if kind == 'spring':
            c.shade(px + 64, HIGH - py - 38, ''.join(sun.lying(oval(0, -z, r, r / 2, '#ffffff'), px + 64, HIGH - py - 38) for z, r in ((4, 52), (13, 52), (40, 22))))
            continue
        name = {'flower': 'flowers', 'chair': 'chair'}.get(kind, kind) + '_' + ({'3': '1', '4': '2'}.get(number, number) if kind == 'chair' else number)
        drawing, x = drawn[name]
        c.shade(px + x, HIGH - py - outdoors.UP, sun.lying(drawing, px + x, HIGH - py - outdoors.UP, mirror=mirrored))
    for kind, (x, y, w, h) in plan.WALLS:
        # The near ones stand at the edge of the step on which the house is built.
        rect, low = {'1': ((x + w, y, .1, h), 0), '2': ((x, y + h, w, .1), 0), '3': ((x, y - .3, w, .1), STEP), '4': ((x - .3, y - .3, .1, h + .3), STEP)}[kind]
        c.shade(*at(x + w / 2, y + h / 2), sun.body([(px, py + low) for px, py in corners(rect)], outdoors.TALL + low), 16 * max(w, h) + 40)
    for x, y in plan.DORMITORIES:
        px, py = plan.centre((x, y))
        left, low = plan.DORMITORY_PICTURE[:2]
        c.shade(px, HIGH - py, group(dormitory.shadow(), transform=f'translate({px + left},{HIGH - py - low - dormitory.HIGH})'), 340)


def draw(scene):
    c = Canvas()
    c.add((0, 0, WIDE, HIGH), f'<rect x="-10" y="-10" width="{WIDE + 20}" height="{HIGH + 20}" fill="{greenery.meadow_green(scene)}"/>')
    greenery.meadows(c, scene)
    street(c, scene)
    visitors_cars(c, scene)
    paths(c, scene)
    lands(c, scene)
    doorsteps(c)
    greenery.plants(c, scene)
    standing_shadows(c, scene)
    return c


drawn = {}


def part(number, column, row):
    """One of the twelve; each is a little larger than its place and covers the seam."""
    if number not in drawn:
        drawn[number] = draw(SCENES[number])
    wide, high = WIDE // COLUMNS, HIGH // ROWS
    return drawn[number].cut(wide * column - 2, high * row - 3, wide + 4, high + 6)


for number in SCENES:
    for i in range(COLUMNS * ROWS):
        picture(f'map/map_{number}_{i + 1:02}', WIDE // COLUMNS + 4, HIGH // ROWS + 6, lambda number=number, i=i: part(number, i % COLUMNS, i // COLUMNS))
