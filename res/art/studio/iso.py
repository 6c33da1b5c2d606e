"""The one projection: tiles of 32 by 16 points, x to the upper right, y to the upper left, z up in points.

Light comes from the upper right: tops are light, faces to the lower right middle, faces to the lower left dark. A Space
says where its tile (0, 0) lies in the picture; everything in it is drawn by tiles.
"""
from studio.ink import OUTLINE, SHADOW, glyph, oval, path, polygon, shade

TOP, RIGHT, LEFT = 1.22, .9, .76


class Space:
    def __init__(self, left, bottom, fall=.35):
        """The point of the picture on which the near corner of tile (0, 0) stands; how many tiles long shadows are."""
        self.left, self.bottom, self.fall = left, bottom, fall

    def at(self, x, y, z=0):
        return self.left + (x - y) * 16, self.bottom - (x + y) * 8 - z

    # --- flat things ---

    def ground(self, x, y, w, h, fill, z=0, stroke=OUTLINE, width=1.3, **more):
        return polygon([self.at(x, y, z), self.at(x + w, y, z), self.at(x + w, y + h, z), self.at(x, y + h, z)], fill, stroke, width, **more)

    def shadow(self, x, y, w, h, alpha=.16):
        """Falls to the lower left of what stands on these tiles."""
        return self.ground(x - self.fall, y - .1, w + self.fall - .1, h + .2, SHADOW, stroke='none', width=0, fill_opacity=alpha)

    def spot(self, x, y, rx, alpha=.2):
        px, py = self.at(x, y)
        return oval(round(px, 1), round(py, 1), rx, rx / 2, SHADOW, fill_opacity=alpha)

    # --- drawings on a face: what is drawn flat, in points from the face's upper left corner, leans with the face ---

    def on_right(self, x, y, z, drawing):
        """On a face that looks to the lower right; x runs along it, and (x, y, z) is its upper left corner."""
        px, py = self.at(x, y, z)
        return f'<g transform="matrix(1,-.5,0,1,{px:.1f},{py:.1f})">{drawing}</g>'

    def on_left(self, x, y, z, drawing):
        """On a face that looks to the lower left; y runs along it, from its far end at the left."""
        px, py = self.at(x, y, z)
        return f'<g transform="matrix(1,.5,0,1,{px:.1f},{py:.1f})">{drawing}</g>'

    def on_top(self, x, y, z, drawing):
        """On the ground or a top: points along x to the upper right, points along -y to the lower right."""
        px, py = self.at(x, y, z)
        return f'<g transform="matrix(1,-.5,1,.5,{px:.1f},{py:.1f})">{drawing}</g>'

    # --- bodies ---

    def box(self, x, y, w, h, low, high, colour, top=None, shine=True):
        """Furniture: three faces and a bright edge where the light meets the top."""
        at = self.at
        out = (polygon([at(x, y, low), at(x + w, y, low), at(x + w, y, high), at(x, y, high)], shade(colour, RIGHT))
               + polygon([at(x, y, low), at(x, y + h, low), at(x, y + h, high), at(x, y, high)], shade(colour, LEFT))
               + polygon([at(x, y, high), at(x + w, y, high), at(x + w, y + h, high), at(x, y + h, high)], top or shade(colour, TOP)))
        if shine and w > .5 and h > .5:
            inset = .16
            (ax, ay), (bx, by), (cx, cy) = at(x + inset, y + h - inset, high), at(x + inset, y + inset, high), at(x + w - inset, y + inset,
                high)
            out += path(f'M{ax:.1f},{ay:.1f} L{bx:.1f},{by:.1f} L{cx:.1f},{cy:.1f}', stroke='#ffffff', width=1.2, stroke_opacity=.5)
        return out

    def wedge(self, x, y, w, h, low, near, far, colour):
        """A box whose top rises with x."""
        at = self.at
        return (polygon([at(x, y, low), at(x + w, y, low), at(x + w, y, far), at(x, y, near)], shade(colour, RIGHT))
                + polygon([at(x, y, low), at(x, y + h, low), at(x, y + h, near), at(x, y, near)], shade(colour, LEFT))
                + polygon([at(x, y, near), at(x + w, y, far), at(x + w, y + h, far), at(x, y + h, near)], shade(colour, TOP)))

    def tube(self, x, y, r, low, high, colour, top=None, **more):
        """An upright cylinder around (x, y); r in points."""
        (px, py), up = self.at(x, y, low), high - low
        side = f'M{px - r:.1f},{py - up:.1f} V{py:.1f} A{r},{r / 2} 0 0,0 {px + r:.1f},{py:.1f} V{py - up:.1f}Z'
        dark = f'M{px - r:.1f},{py - up:.1f} V{py:.1f} A{r},{r / 2} 0 0,0 {px - r * .3:.1f},{py + r * .47:.1f} V{py - up:.1f}Z'
        return (path(side, shade(colour, .95), **more) + path(dark, shade(colour, .76), 'none', 0, fill_opacity=.8) + path(side, 'none')
                + oval(round(px, 1), round(py - up, 1), r, r / 2, top or shade(colour, TOP), OUTLINE, 1.4))

    def thing(self, character, x, y, z, size, turn=0):
        """A glyph that stands on (x, y, z)."""
        px, py = self.at(x, y, z)
        return glyph(character, round(px, 1), round(py - size * .42, 1), size, turn, edge=1.4)


