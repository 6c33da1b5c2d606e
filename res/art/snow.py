"""Snow that lies on what stands outside. Whoever draws in a `Snowy` space gets it on all that looks up."""
from math import hypot

from studio import green, houses
from studio.ink import GEM, GOLD, OUTLINE, RED, SHADOW, disc, mix, oval, path, polygon, star_points
from studio.iso import Space

WHITE, SHADE = '#fbfdff', '#dfeaf6'
LINE = mix(OUTLINE, '#9fb6d0', .45)
HEDGE, HOLLY = '#86b98f', '#5f9e7c'


def hanging(points, deep):
    """Along these points, from the right to the left, in soft lobes."""
    out = ''
    for (ax, ay), (bx, by) in zip(points, points[1:]):
        lobes = max(1, round(hypot(bx - ax, by - ay) / 10))
        for i in range(lobes):
            (px, py), (qx, qy) = ((ax + (bx - ax) * t / lobes, ay + (by - ay) * t / lobes) for t in (i, i + 1))
            down = deep * (1.7, 2.6, 1.3)[i % 3]
            out += f'C{px:.1f},{py + down:.1f} {qx:.1f},{qy + down:.1f} {qx:.1f},{qy + deep * .3 * (i < lobes - 1):.1f} '
    return out


def blanket(behind, before, deep=3.0):
    """Around `behind`, from the left to the right, and back along what is `before`, where it hangs down."""
    return path('M' + ' L'.join(f'{x:.1f},{y:.1f}' for x, y in behind) + ' ' + hanging(before, deep) + 'Z', WHITE, LINE, 1.2)


def lump(x, y, half, high=1.0):
    """On the tip of a post; lower where it lies broad."""
    up = half * high
    return path(f'M{x - half},{y + up * .5:.1f} Q{x - half * 1.1:.1f},{y - up * .9:.1f} {x},{y - up:.1f} Q{x + half * 1.1:.1f},{y - up * .9:.1f} {x + half},{y + up * .5:.1f} Q{x},{y + up * .1:.1f} {x - half},{y + up * .5:.1f}Z', WHITE, LINE, 1)


def bed(berries):
    """Of flowers: only the holly in it is green."""
    mound = 'M-20,1 Q-23,-7 -14,-9 Q-6,-15 3,-12 Q14,-13 19,-6 Q23,0 14,3 Q0,6 -20,1Z'
    out = oval(-2, 2, 22, 6, SHADOW, fill_opacity=.12) + path(mound, WHITE, LINE, 1.2) + path('M-20,1 Q-22,-5 -15,-7 Q-14,0 -2,1 Q8,1 16,-1 Q17,2 14,3 Q0,6 -20,1Z', SHADE, 'none', 0)
    for x, y, size in ((-8, -8, 1), (8, -6, .8)):
        leaves = ''.join(path('M0,0 Q2,-6 9,-5 Q8,1 0,0Z', HOLLY, mix(OUTLINE, HOLLY, .4), .9, transform=f'rotate({turn})') for turn in (-150, -20))
        fruit = ''.join(disc(a, b, 2.3, berries, mix(OUTLINE, berries, .4), .8) for a, b in ((-2, -1), (2, -.4), (.2, -3.6)))
        out += f'<g transform="translate({x},{y}) scale({size})">{leaves}{fruit}</g>'
    return out


# --- the weeks around Christmas ---

def bulb(x, y, colour, size=2.1):
    """It shines a little."""
    return disc(round(x, 1), round(y, 1), size * 2.3, colour, 'none', 0, fill_opacity=.26) + disc(round(x, 1), round(y, 1), size, mix(colour, '#ffffff', .18), mix(OUTLINE, colour, .45), .8)


def christmas_tree(lit=False):
    hung = ((-5, -52, RED), (4, -46, GOLD), (-9, -34, GEM), (3, -32, RED), (11, -28, GOLD), (-13, -18, GOLD), (-2, -16, GEM), (9, -14, RED))
    star = disc(0, -74, 15, GOLD, 'none', 0, fill_opacity=.28) if lit else ''
    return green.fir('#3f9a68', snow=True) + star + polygon(star_points(0, -74, 8), GOLD, width=1.5) + ''.join(
        bulb(x, y, colour, 2.4) if lit else disc(x, y, 2.6, colour, width=.9) for x, y, colour in hung)


def wreath(x, y, r=6.4):
    """With a red bow."""
    return (disc(x, y, r, 'none', mix(OUTLINE, HOLLY, .35), 5.4) + disc(x, y, r, 'none', '#4f9e6a', 3.4) + ''.join(disc(x + a * r, y + b * r, 1.2, RED, 'none', 0) for a, b in ((-.95, -.3), (.9, -.4), (0, -1), (-.6, .75)))
        + path(f'M{x},{y + r} q-5.4,-4.6 -6,.6 q.6,4 6,-.6 q5.4,-4.6 6,.6 q-.6,4 -6,-.6 M{x},{y + r} l-2.6,6 M{x},{y + r} l2.6,6', RED, width=1.1))


def between(a, b, t):
    return a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t


class Snowy(Space):
    def cap(self, x, y, w, h, z, deep=3.0):
        """On a flat top."""
        near, right, far, left = (self.at(*place, z) for place in ((x, y), (x + w, y), (x + w, y + h), (x, y + h)))
        return blanket((left, far, right), (right, near, left), deep)

    def box(self, x, y, w, h, low, high, colour, top=None, shine=True):
        """What is lower than a step was swept."""
        out = super().box(x, y, w, h, low, high, colour, top, shine)
        return out + self.cap(x, y, w, h, high, min(3, (high - low) * .3, 6 * min(w, h))) if high > 8 else out

    def ground(self, x, y, w, h, fill, z=0, *more, **others):
        """The middle of a roof lies under it."""
        return '' if z > 30 and min(w, h) > 1 else super().ground(x, y, w, h, fill, z, *more, **others)


def is_snowy(s):
    return isinstance(s, Snowy)


# --- roofs and boards, with snow where it lies ---

def tent_roof(s, rect, low, high, colour, edge=.4):
    out = houses.tent_roof(s, rect, low, high, colour, edge)
    if not is_snowy(s):
        return out
    x, y, w, h = rect
    top = s.at(x + w / 2, y + h / 2, high)
    near, right, far, left = (between(top, s.at(*place, low), .8)
        for place in ((x - edge, y - edge), (x + w + edge, y - edge), (x + w + edge, y + h + edge), (x - edge, y + h + edge)))
    behind = (left, top, right) if top[1] < far[1] else (left, far, right)
    return out + blanket(behind, (right, near, left)) + polygon([top, near, left], SHADE, 'none', 0)


def gable_roof(s, rect, low, high, colour, edge=.4):
    out = houses.gable_roof(s, rect, low, high, colour, edge)
    if not is_snowy(s):
        return out
    x, y, w, h = rect
    x, y, w, h = x - edge, y - edge, w + 2 * edge, h + 2 * edge
    near, far = s.at(x, y + h / 2, high), s.at(x + w, y + h / 2, high)
    return (out + polygon([near, far, s.at(x + w, y + h, low), s.at(x, y + h, low)], SHADE, LINE, 1.2)
        + blanket((near, far), (between(far, s.at(x + w, y, low), .76), between(near, s.at(x, y, low), .76))))


def board(s, x, y, long, low, high, colour, drawing, posts='#a9744f', deep=.25):
    out = houses.board(s, x, y, long, low, high, colour, drawing, posts, deep)
    return out + s.cap(x - deep, y, deep, long, high, 2.4) if is_snowy(s) else out
