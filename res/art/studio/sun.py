"""The one sun outdoors, at the upper right: whatever stands there throws its shadow to the lower left.

What is drawn upright on its foot lies down as the sun sees it (`lying`). Of what is built in a Space, all corners fall to the
ground (`Sunlit`), and of a plain body those of its ground and its top (`body`). These are bare shapes: `shade` makes one shadow of
many, so that nothing is darker where two meet.
"""
import re

from studio.ink import SHADOW, group, polygon
from studio.iso import Space

COLOUR, STRENGTH = '#2f3a86', .32
# Where the shadow of a point falls that is one point above the ground, and that of one beside the foot: a body is as deep as it is wide.
AWAY, BESIDE = (-.86, .34), (.8, .31)

LIGHT = re.compile(r'<(?:[a-z]+ [^>]*(?:fill|stroke)-opacity="[^>]*|image [^>]*)/>')
OWN_SHADOW = re.compile(fr'<(?:ellipse|polygon) [^>]*fill="{SHADOW}"[^>]*fill-opacity="[^>]*/>|<g fill="{COLOUR}".*?</g>')
# Lying down, a trunk gets so thin that its crown's shadow would float.
TRUNK = re.compile(r'<path [^>]*class="trunk"[^>]*/>')
PAINT = re.compile(r' (?:fill|stroke)="(?!none)[^"]*"')


def shade(*shapes):
    return group(*shapes, fill=COLOUR, stroke=COLOUR, opacity=STRENGTH) if any(shapes) else ''


def lying(drawing, x=0, y=0, size=1.0, mirror=False):
    """Of what stands with its foot at (0, 0), and now at (x, y). What only shines throws none."""
    (ax, ay), (bx, by) = ((k * size for k in way) for way in (BESIDE, AWAY))
    turned = -1 if mirror else 1
    drawing = TRUNK.sub(lambda found: re.sub('stroke-width="[^"]*"', 'stroke-width="8"', found[0]), drawing)
    return f'<g transform="matrix({ax * turned:.3f},{ay * turned:.3f},{-bx:.3f},{-by:.3f},{x:.1f},{y:.1f})">{PAINT.sub("", LIGHT.sub("", drawing))}</g>'


def alone(drawing):
    """Without the small shadow that a drawing brings along for where there is no map."""
    return OWN_SHADOW.sub('', drawing)


def body(ground, high):
    """Of what rises over these points as high as this."""
    return polygon(around([*ground, *((px + AWAY[0] * high, py + AWAY[1] * high) for px, py in ground)]), None, 'none', 0)


class Sunlit(Space):
    """Remembers where the shadow of each corner falls that is built in it."""

    def __init__(self, left, bottom):
        super().__init__(left, bottom)
        self.corners = set()

    def at(self, x, y, z=0):
        px, py = super().at(x, y)
        self.corners.add((round(px + AWAY[0] * max(0, z), 1), round(py + AWAY[1] * max(0, z), 1)))
        return px, py - z

    def shadow(self, *_, **__):
        return ''

    spot = shadow

    def fallen(self):
        """The ground that it shades."""
        return polygon(around(self.corners), None, 'none', 0)


def around(points):
    """The smallest fence around them all."""
    def half(points):
        out = []
        for p in points:
            while len(out) > 1 and (out[-1][0] - out[-2][0]) * (p[1] - out[-2][1]) <= (out[-1][1] - out[-2][1]) * (p[0] - out[-2][0]):
                out.pop()
            out.append(p)
        return out[:-1]
    points = sorted(points)
    return half(points) + half(points[::-1])
