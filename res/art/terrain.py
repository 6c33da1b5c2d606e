"""Where things lie on the ground, by the map's plan, and the canvas that they are drawn on."""
import sys
from math import cos, pi, sin

from studio import green, sun
from studio.easel import ROOT
from studio.ink import calm, polygon

sys.path.insert(0, f'{ROOT}/tools/map')
import plan  # noqa: E402

WIDE, HIGH = plan.TW * plan.SIZE, plan.TH * plan.SIZE


def at(x, y, z=0):
    px, py = plan.point(x, y)
    return px, HIGH - py - z


def corners(rect):
    x, y, w, h = rect
    return [at(x, y), at(x + w, y), at(x + w, y + h), at(x, y + h)]


def pool(dice, px, py, wide, high):
    """A soft round shape."""
    n = 9
    ring = [(px + wide * k * cos(2 * pi * i / n), py + high * k * sin(2 * pi * i / n)) for i in range(n) for k in (.78 + dice.random() * .4,)]
    middle = [((a + c) / 2, (b + d) / 2) for (a, b), (c, d) in zip(ring, ring[1:] + ring[:1])]
    return f'M{middle[-1][0]:.0f},{middle[-1][1]:.0f} ' + ' '.join(f'Q{a:.0f},{b:.0f} {c:.0f},{d:.0f}' for (a, b), (c, d) in zip(ring, middle)) + 'Z'


class Canvas:
    """Shapes with the box that they fill, so that a picture draws only its own: what lies, the shadows over it, and what stands."""

    def __init__(self):
        self.flat, self.shades, self.upright = [], [], []

    def add(self, box, drawing):
        self.flat.append((box, drawing))

    def shade(self, px, py, shape, reach=110):
        self.shades.append(((px - reach, py - reach, px + reach, py + reach), shape))

    def ground(self, rect, fill, stroke='none', width=0, **more):
        x, y, w, h = rect
        points = [at(x, y), at(x + w, y), at(x + w, y + h), at(x, y + h)]
        self.add((points[3][0] - 4, points[2][1] - 4, points[1][0] + 4, points[0][1] + 4), polygon(points, fill, stroke, width, **more))

    def slant(self, rect, begins, wide, lean, fill, **more):
        """A band across all of the ground, from its near edge to its far one."""
        x, y, w, h = rect
        ends = ((begins, 0), (begins + wide, 0), (begins + wide - lean, h), (begins - lean, h))
        points = [at(x + min(max(a, 0), w), y + b) for a, b in ends]
        self.add((points[3][0], points[2][1], points[1][0], points[0][1]), polygon(points, fill, 'none', 0, **more))

    def stand(self, x, y, drawing, size=1.0, mirror=False):
        self.stand_at(*at(x, y), drawing, size, mirror)

    def stand_at(self, px, py, drawing, size=1.0, mirror=False, wide=62, high=86):
        self.shade(px, py, sun.lying(drawing, px, py, size, mirror))
        self.upright.append(((px - wide * size, py - high * size, px + wide * size, py + 12), green.at(px, py, sun.alone(drawing), size, mirror)))

    def cut(self, left, top, width, height):
        right, bottom = left + width, top + height
        flat, shades, upright = (''.join(drawing for (a, b, c, d), drawing in shapes if c > left and a < right and d > top and b < bottom)
            for shapes in (self.flat, self.shades, self.upright))
        return f'<g transform="translate({-left},{-top})">{flat}{sun.shade(shades)}{calm(upright)}</g>'


STREETS = ((6, -20, 6, 138), (8, 106, 90, 5))
# With the ways from there to what stands across the road, and from the pavement to the crossings.
SQUARE = ((-4, 38, 4, 37), (-12, 39, 8, 3), (-22, 39, 18, 4), (-9, 70, 6, 3), (-2, 16, 2, 2), (-6, 31, 6, 2), (4, 44, 2, 4), (4, 69, 2, 4),
    (12, 40, 4, 4), (12, 48, 4, 11))                  # where patients wait outside
GARDEN = ((59, 5, 2, 12), (59, 14, 15, 2), (69, 5, 2, 19), (79, 5, 2, 19), (69, 17, 12, 2))
# Below the promenade, around each building, and the way there.
SITES = [entry.ground for entry in plan.ENTRIES if entry.ground[1] < 0 < entry.ground[0]]
YARDS = [rect for x, y, w, h in SITES for rect in ((x + w // 2 - 1, y + h, 2, 1 - y - h), (x - 1, y - 1, w + 2, h + 2))]
CROSSINGS = ((6, 44, 6, 4), (6, 69, 6, 4), (6, 1, 6, 4))
# Cut into the lawn between the road and the pavement, for the vans.
BAYS = [(3.8, plan.place(plan.PARKED[car][0])[1] - 4.6, 2.2, 6.6) for car in ('Ambulance', 'Ad car', 'Staff car')]
LAWNS = ((54, 5, 38, 19), (54, 24, 4, 72), (16, 65, 34, 4), (12, 5, 4, 64), (4, 5, 2, 39), (4, 48, 2, 21), (4, 73, 2, 23))
CAR_PARK = (17, 97, 46, 9)
# In the middle of it, where no car has its place; and across its road, for those who visit somebody.
CAR_PARK_LAWN, VISITORS_CARS = (51.2, 99.2, 2.8, 6), (22, 111, 36, 2.8)


def inside(rect, x, y, edge=0):
    a, b, w, h = rect
    return a - edge <= x < a + w + edge and b - edge <= y < b + h + edge


PAVED = [*STREETS, *SQUARE, *YARDS, *GARDEN, CAR_PARK, VISITORS_CARS, *(rect for _, rect in plan.WALKWAYS.values()), *(rect for _, rect in plan.LANDS.values())]
BUILT = [entry.ground for entry in plan.ENTRIES] + [(x - 7, y + 1, 19, 13) for x, y in plan.DORMITORIES]


def free(x, y, edge=.4):
    """Grass on which nothing stands."""
    return not any(inside(rect, x, y, edge) for rect in PAVED + BUILT)


def tree_fits(x, y):
    """Nobody walks, and no building stands, where the tree's crown would be seen."""
    return all(free(x + k + d, y + k - d, 1) for k in (0, 1.5, 3, 4.5) for d in (-1, 0, 1))
