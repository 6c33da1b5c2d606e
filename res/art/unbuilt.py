"""What lies where a hall is still empty, beside the plans of the rooms to come: their doors, flags, and what has been left there.

All of it is flat or low, as people walk over it, and goes as soon as something stands there (app/rooms/floor_plans.h). Every frame is as
large as the ground of a room, so all lie at the same place.
"""
from floor_plans import HIGH, TILES, WIDE, door, s
from studio.easel import sheet
from studio.ink import BLUE, GOLD, METAL, OUTLINE, PINK, RED, SHADOW, TEAL, WOOD, calm, glyph, mix, oval, path, polygon, shade


def flags():
    """Along the far sides, between three poles: somebody looks forward to it."""
    colours, far, high = (RED, '#fff4dc', GOLD, TEAL, PINK, BLUE), TILES - .3, 27
    out = ''
    for turned in (False, True):
        def at(along, z):
            return s.at(far, along, z) if turned else s.at(along, far, z)
        hangs = [at(.6 + (far - .6) * i / 20, high - 22 * (i / 20) * (1 - i / 20)) for i in range(21)]
        out += path('M' + ' L'.join('%.1f,%.1f' % one for one in hangs), stroke=OUTLINE, width=1.2)
        for i in range(1, 19, 2):
            (ax, ay), (bx, by) = hangs[i], hangs[i + 1]
            out += polygon([(ax, ay), (bx, by), ((ax + bx) / 2, (ay + by) / 2 + 10)], colours[(i // 2 + 3 * turned) % 6], width=1)
    for x, y in ((far, far), (far, .6), (.6, far)):
        (px, py), (_, top) = s.at(x, y), s.at(x, y, high + 2)
        out += s.spot(x, y, 5) + path(f'M{px},{py} V{top}', width=4) + path(f'M{px},{py} V{top}', stroke='#fff4dc', width=2) + oval(px, top, 3, 3, GOLD, OUTLINE, 1.2)
    return out


def pot(x, y, colour, r=7):
    px, py = s.at(x, y, 10)
    return s.spot(x, y, r + 3) + s.tube(x, y, r, 0, 10, METAL) + oval(px, py, r - 1.6, (r - 1.6) / 2, colour, 'none', 0) + path(f'M{px - r},{py + 1} q{r},11 {2 * r},0', stroke=shade(METAL, .7), width=1.1)


def paint():
    px, py = s.at(7.4, 2.2)
    splash = path(f'M{px - 17},{py + 2} q-2,-7 7,-6 q9,-5 16,0 q11,0 8,6 q-3,6 -13,4 q-14,4 -18,-4Z', TEAL, 'none', 0, fill_opacity=.35)
    brush = path(f'M{px + 12},{py + 8} l17,-6', width=4.4) + path(f'M{px + 12},{py + 8} l17,-6', stroke=WOOD, width=2.4) + path(f'M{px + 4},{py + 13.5} l8,-2 l-1.6,-5.4 l-8,2.6Z', TEAL, width=1.2)
    return splash + pot(8.3, 2.5, GOLD) + pot(7.5, 1.8, TEAL, 8) + brush


def carpet():
    """Two of them, rolled up."""
    def roll(x, y, colour, long=3.4, r=5.4):
        (ax, ay), (bx, by) = s.at(x, y + long, r), s.at(x, y, r)
        body = polygon([(ax + r * .6, ay - r * .8), (bx + r * .6, by - r * .8), (bx - r * .6, by + r * .8), (ax - r * .6, ay + r * .8)], colour)
        bands = ''.join(path(f'M{ax + (bx - ax) * t + r * .6:.1f},{ay + (by - ay) * t - r * .8:.1f} l{-r * 1.2:.1f},{r * 1.6:.1f}', stroke='#fff8ea', width=2) for t in (.2, .78))
        return (s.ground(x - .5, y, .9, long + .1, SHADOW, stroke='none', width=0, fill_opacity=.14) + body + bands
            + oval(bx, by, r * .86, r, shade(colour, 1.25), OUTLINE, 1.3, transform=f'rotate(20 {bx:.1f} {by:.1f})')
            + path(f'M{bx - 2:.1f},{by - 1:.1f} q1,-3.4 3.4,-1 q1,4 -2.4,3.4', stroke=shade(colour, .7), width=1.1))
    return roll(8.7, 1.5, mix(BLUE, '#ffffff', .1)) + roll(7.9, 1.2, mix(RED, '#ffffff', .25))


def ladder():
    """It lies on the floor."""
    near, far = 7.6, 8.7
    def strokes(a, b, width, colour):
        return ''.join(path('M%.1f,%.1f L%.1f,%.1f' % (*a, *b), stroke=tone, width=wide) for tone, wide in ((OUTLINE, width + 2.2), (colour, width)))
    rungs = ''.join(strokes(s.at(near, y, 2), s.at(far, y, 2), 2.2, WOOD) for y in (1.9, 2.8, 3.7, 4.6, 5.5))
    return (s.ground(near - .3, 1.3, far - near, 4.9, SHADOW, stroke='none', width=0, fill_opacity=.1) + rungs
        + ''.join(strokes(s.at(x, 1.3, 2), s.at(x, 6.2, 2), 3, shade(WOOD, 1.12)) for x in (far, near)))


def tools():
    x, y = 7, 1.5
    handle = path('M%.1f,%.1f v-5 L%.1f,%.1f v5' % (*s.at(x + .4, y + .55, 10), *s.at(x + 1.7, y + .55, 15)), width=2.6)
    tape = s.ground(8, 3.6, .28, 2.3, GOLD, width=1) + s.tube(8.1, 3.6, 4, 0, 4, GOLD)
    return s.shadow(x, y, 2.1, 1.1) + tape + s.box(x, y, 2.1, 1.1, 0, 10, RED) + handle


def planks():
    """On two beams, each a little askew."""
    beams = ''.join(s.box(7.5, y, 1.7, .3, 0, 4, shade(WOOD, .8), shine=False) for y in (5.2, 1.8))
    boards = ''.join(s.box(7.6 + a, 1.2 + b, .42, 4.6, 4 + z, 6.4 + z, colour, shine=False)
        for a, b, z, colour in ((1.02, .2, 0, '#e8c08a'), (.5, 0, 0, '#d9a066'), (0, .3, 0, '#e8c08a'), (.6, .5, 2.4, '#f0cf9c'), (.14, .1, 2.4, '#dfab72')))
    return s.shadow(7.5, 1.3, 1.7, 4.6) + beams + boards


def slabs():
    """For the floor, with a bucket."""
    piles = ''.join(s.box(x, y, 1.2, 1.2, i * 2.6, i * 2.6 + 2.6, (TEAL, '#fff4dc')[i % 2], shine=False) for x, y, high in ((8, 3.2, 3), (7.6, 1.6, 5)) for i in range(high))
    return s.shadow(7.6, 1.6, 1.6, 2.8) + piles + pot(6.6, 1.4, '#d8d4cc', 8)


def flowers():
    """Still in their tubs, for the hall."""
    def tub(x, y, colour, *heads):
        return (s.spot(x, y, 13) + s.tube(x, y, 9, 0, 11, colour, top='#8a6a55')
            + ''.join(s.thing(head, x + a, y - a, 9 + up, size) for head, a, up, size in heads))
    return (tub(8.6, 3.1, TEAL, ('🌿', 0, 0, 22), ('🌷', -.2, 7, 19), ('🌷', .25, 4, 17)) + tub(7.5, 3.4, '#e8895a', ('🌿', 0, 0, 22), ('🌼', -.2, 6, 17), ('🌼', .25, 9, 17))
        + tub(7.7, 2, '#f4efe6', ('🌿', 0, 0, 22), ('🌺', -.2, 8, 17), ('🌺', .25, 5, 17)))


def parcels():
    """Somebody has arrived before the furniture."""
    card = '#e3b27c'
    def box(x, y, w, h, z, high, mark):
        return s.box(x, y, w, h, z, z + high, card) + s.ground(x + w * .42, y, w * .16, h, '#fff4dc', z + high, width=.8) + s.on_right(x + w * .25, y, z + high * .9, glyph(mark, 8, 8, 11, edge=1))
    return (s.shadow(7.3, 1.3, 1.9, 2.9) + box(7.4, 2.9, 1.6, 1.3, 0, 16, '💗') + box(7.3, 1.3, 1.9, 1.3, 0, 13, '🩹') + s.thing('🧸', 8.2, 1.9, 13, 27))


def frames():
    for side in 'frlb':
        yield f'plan_door_{side}', door(side)
    yield 'plan_flags', calm(flags())
    for i, draw in enumerate((paint, flowers, planks, parcels, tools, carpet, flowers, ladder, slabs)):
        yield f'plan_left_{i + 1}', calm(draw())


sheet('map/unbuilt', lambda: [(name, WIDE, HIGH, drawing) for name, drawing in frames()])
