"""Trees, bushes, flowers and stones, standing with their foot at (0, 0). The sun is at the upper right."""
from studio.ink import GOLD, OUTLINE, SHADOW, disc, mix, oval, path, polygon, shade


def at(px, py, drawing, size=1.0, mirror=False):
    return f'<g transform="translate({px:.1f},{py:.1f}) scale({-size if mirror else size},{size})">{drawing}</g>'


# --- trees: one function for each kind, so that a wood is made of many ---

BARK = '#a9744f'


def deep(colour, f):
    """The same leaves in the shade: darker, and no greyer."""
    parts = [int(colour[i:i + 2], 16) / 255 for i in (1, 3, 5)]
    return '#%02x%02x%02x' % tuple(round(255 * part * (part / max(parts)) ** (1.6 * (1 - f)) * (1 - .55 * (1 - f))) for part in parts)


def leafy(lobes, colour, spread=.16):
    """Leaves in round clumps (x, y, radius), the far ones first: those above are in the sun, and each is darker at its lower left."""
    top, low = min(y for _, y, _ in lobes), max(y for _, y, _ in lobes)
    line = mix(OUTLINE, shade(colour, .6), .42)
    out = ''.join(disc(x, y, r + 1.3, line, 'none', 0) for x, y, r in lobes)
    for x, y, r in lobes:
        light = 1 + spread - 2.2 * spread * (y - top) / (low - top or 1)
        tone = shade(colour, light) if light > 1 else deep(colour, light)
        out += disc(x, y, r, deep(tone, .84), 'none', 0) + disc(round(x + r * .1, 1), round(y - r * .12, 1), round(r * .85, 1), tone, 'none', 0)
    x, y, r = max(lobes, key=lambda lobe: lobe[0] - 1.2 * lobe[1])
    return out + path(f'M{x + r * .62:.1f},{y - r * .1:.1f} Q{x + r * .5:.1f},{y - r * .62:.1f} {x - r * .12:.1f},{y - r * .66:.1f}', stroke='#ffffff', width=2.4, stroke_opacity=.42)


def trunk(d, colour=BARK):
    """The sun knows it by its name (`lying`)."""
    return path(d, colour, mix(OUTLINE, colour, .2), 1.3, **{'class': 'trunk'})


def shadow(wide):
    return oval(-wide * .2, 0, wide, wide * .36, SHADOW, fill_opacity=.17)


def broad_tree(colour, fruit=''):
    """An oak, or an apple tree."""
    apples = ''.join(disc(x, y, 3, fruit, width=1) for x, y in ((-16, -42), (6, -36), (16, -49), (-4, -57))) if fruit else ''
    return (shadow(27) + trunk('M-5.6,1 Q-3.4,-8 -4.2,-17 L-13,-28 L-10,-30 L-2,-22 L1,-30 H5 L4,-20 L12,-29 L14.6,-26.6 L5,-15 Q4,-7 6.4,1 Q0,3 -5.6,1Z')
        + leafy(((-8, -60, 11), (9, -62, 11.5), (0, -52, 13), (-19, -47, 11), (20, -48, 11), (-11, -38, 10.5), (12, -38, 11), (1, -40, 10)), colour) + apples)


def linden(colour):
    """An egg on a short trunk."""
    return (shadow(19) + trunk('M-3.8,1 Q-2.4,-10 -2.8,-24 H3 Q2.4,-10 4,1 Q0,2.6 -3.8,1Z')
        + leafy(((1, -69, 8), (-6, -59, 10.5), (8, -57, 10.5), (-10, -45, 11), (10, -43, 11.5), (0, -48, 11), (-5, -33, 10), (6, -32, 9.5)), colour))


def birch(colour):
    """Slender and white; one sees through its leaves."""
    marks = ''.join(path(f'M{x},{y} h{w}', stroke='#5d5a70', width=1.5) for x, y, w in ((-2, -7, 2.4), (.4, -14, 2), (-1.6, -22, 2), (.6, -30, 1.6), (-1, -42, 1.6)))
    return (shadow(15) + trunk('M-3,1 Q-1,-26 .6,-60 H2.4 Q2.4,-26 3,1 Q0,2.2 -3,1Z', '#f7f3ea') + path('M0,-24 L-9,-37 M1,-33 L9,-45', stroke='#c9c2c6', width=2) + marks
        + leafy(((3, -74, 7), (-4, -66, 8), (9, -62, 7.5)), colour, .1) + leafy(((10, -47, 7), (14, -42, 6)), colour, .1) + leafy(((-7, -50, 8), (-12, -43, 7.5), (-4, -42, 6.5)), colour, .1))


def poplar(colour):
    """A tall flame."""
    return (shadow(12) + trunk('M-2.8,1 V-14 H2.8 V1 Q0,2.4 -2.8,1Z')
        + leafy(((1, -76, 4.6), (0, -69, 7), (2, -60, 8.6), (-3, -51, 9.4), (3, -42, 10.2), (-3, -32, 10), (3, -23, 9.4), (-3, -18, 7.4)), colour, .12))


def round_tree(colour, bark='#8d6457'):
    """A cherry in spring: an umbrella over a forked trunk, and petals in the grass."""
    fallen = ''.join(disc(x, y, 1.3, colour, 'none', 0) for x, y in ((-24, 3), (-15, 6), (-6, 4), (9, 6), (18, 2), (25, 5), (-31, -1), (2, 8)))
    white = ''.join(disc(x, y, 1.5, '#ffffff', 'none', 0, fill_opacity=.85) for x, y in ((-21, -45), (-11, -55), (-4, -45), (4, -58), (12, -48), (23, -43), (-14, -39), (17, -57)))
    return (shadow(25) + fallen + trunk('M-4.6,1 Q-1,-8 -4.4,-17 Q-6,-24 -15,-33 L-12,-35 Q-4,-29 -1,-22 Q4,-28 10,-36 L13.4,-34 Q6,-24 3,-15 Q1.6,-8 4.6,1 Q0,3 -4.6,1Z', bark)
        + leafy(((-9, -55, 10.5), (6, -58, 11.5), (18, -52, 9.5), (-20, -46, 9.5), (0, -47, 11), (24, -42, 7.6), (-12, -41, 8.4), (12, -42, 9)), colour, .13) + white)


def willow(colour):
    """Its twigs hang down all around."""
    line = mix(OUTLINE, shade(colour, .6), .42)
    curtain = 'M-29,-46 Q-33,-24 -30,-12 Q-27,-7 -25,-13 Q-23,-3 -19,-5 Q-16,-8 -15,-16 Q-12,-9 -9,-14 L-7,-30 H7 L9,-14 Q12,-9 15,-16 Q16,-8 19,-5 Q23,-3 25,-13 Q27,-7 30,-12 Q33,-24 29,-46Z'
    twigs = path('M-25,-13 Q-26,-26 -22,-38 M-15,-16 Q-16,-28 -12,-38 M25,-13 Q26,-26 22,-38 M15,-16 Q16,-28 12,-38 M-20,-10 Q-21,-20 -18,-28 M20,-10 Q21,-20 18,-28', stroke=deep(colour, .8), width=1.5)
    return (shadow(27) + path('M-22,-40 L-17,-16 L-8,-20 L0,-17 L8,-20 L17,-16 L22,-40Z', deep(colour, .72), 'none', 0) + trunk('M-5,1 Q-2,-12 -5,-32 H5 Q2,-12 5,1 Q0,3 -5,1Z') + path(curtain, deep(colour, .94), line, 1.4) + twigs
        + leafy(((-8, -61, 11), (8, -62, 12), (-19, -50, 10.5), (19, -51, 10.5), (0, -50, 13)), colour))


def fir(colour, snow=False):
    line = mix(OUTLINE, shade(colour, .6), .3)
    out = shadow(19) + trunk('M-3.4,1 V-14 H3.4 V1 Q0,2.4 -3.4,1Z')
    for i, (w, y) in enumerate(((21, -11), (17.4, -27), (12.6, -43))):
        d = f'M0,{y - 28} Q{w * .34:.1f},{y - 12} {w},{y - 1} Q{w * .7:.1f},{y + 3} {w * .5:.1f},{y + .4} Q{w * .25:.1f},{y + 5} 0,{y + 2} Q{-w * .25:.1f},{y + 5} {-w * .5:.1f},{y + .4} Q{-w * .7:.1f},{y + 3} {-w},{y - 1} Q{-w * .34:.1f},{y - 12} 0,{y - 28}Z'
        tone = shade(colour, .96 + .1 * i)
        out += path(d, tone, line, 1.6) + path(f'M-1,{y - 24} Q{-w * .34:.1f},{y - 10} {-w + 2},{y - 1.4} Q{-w * .7:.1f},{y + 2} {-w * .5:.1f},{y - .4} Q{-w * .25:.1f},{y + 3} -1,{y + 1}Z', shade(tone, .88), 'none', 0)
        if snow:
            out += path(f'M0,{y - 28} Q{w * .3:.1f},{y - 14} {w * .72:.1f},{y - 6} Q{w * .4:.1f},{y - 8} {w * .26:.1f},{y - 4.6} Q0,{y - 10} {-w * .3:.1f},{y - 5} Q{-w * .44:.1f},{y - 9} {-w * .66:.1f},{y - 7} Q{-w * .3:.1f},{y - 14} 0,{y - 28}Z', '#ffffff', line, 1)
    return out


def snowy_fir(colour):
    return fir(colour, True)


def pine(colour):
    """Old and bent by the wind, with its needles in clouds."""
    return (shadow(22) + trunk('M-4.4,1 Q3,-12 -3,-24 Q-8,-36 2,-54 L5,-52 Q-1,-38 3,-26 L15,-35 L16.6,-32.6 L4.4,-21 Q8,-10 4.8,1 Q0,3 -4.4,1Z', '#9a6a52')
        + ''.join(leafy(lobes, colour, .14) for lobes in (((-5, -61, 7.4), (5, -65, 8.6), (14, -60, 7)), ((-21, -43, 6.4), (-12, -47, 8), (-4, -43, 6)), ((10, -40, 6.4), (19, -43, 8), (27, -38, 5.4)))))


def bare(colour):
    """In a place where it is always autumn, and late."""
    leaves = ''.join(disc(x, y, 2.4, colour, shade(colour, .6), .9) for x, y in ((-21, -43), (-13, -55), (12, -61), (23, -48), (20, -34), (-4, -66), (-26, -33), (4, -50)))
    return (shadow(20) + trunk('M-6,1 Q-2,-10 -5,-20 Q-9,-28 -20,-32 Q-25,-35 -26,-42 Q-20,-36 -14,-35 Q-15,-44 -11,-54 Q-10,-42 -5,-34 Q-1,-44 -4,-64 Q4,-52 3,-38 Q10,-44 11,-58 Q15,-46 10,-38 Q18,-40 23,-49 Q22,-34 8,-28 Q4,-22 4.6,-14 Q5,-6 7.4,1 Q0,3.4 -6,1Z', '#6d5a76') + leaves)


def lolly(colour):
    """Sweet."""
    swirl = path('M1,-47 q5,-4 6,3 q-1,9 -11,7 q-10,-5 -5,-16 q8,-11 20,-3', stroke='#ffffff', width=3.2, stroke_opacity=.75)
    return (shadow(18) + path('M-2.4,1 V-30 H2.4 V1Z', '#fffdf8', mix(OUTLINE, colour, .3), 1.3) + path('M-2,-6 l4,-4 M-2,-15 l4,-4 M-2,-24 l4,-4', stroke=shade(colour, .9), width=2)
        + disc(0, -46, 19, shade(colour, .9), mix(OUTLINE, colour, .3), 1.6) + disc(1.6, -48, 15.6, colour, 'none', 0) + swirl)


# --- what grows lower ---

def bush(colour, bloom=''):
    dots = ''.join(disc(x, y, 2.1, bloom, deep(bloom, .7), .8) for x, y in ((-11, -6), (-4, -13), (4, -8), (12, -7), (8, -14), (-2, -4))) if bloom else ''
    return oval(-3, 0, 19, 6, SHADOW, fill_opacity=.16) + leafy(((-3, -12, 7), (6, -12.6, 7.4), (-11, -6, 6.6), (13, -6, 6.4), (1, -6, 7.4)), colour, .13) + dots


def hedge(a, b, colour, high=10, deep_by=.5, snow=None):
    """Trimmed, from a point of the ground to another that lies to the right of it along one of the map's axes. `snow`: the colour of what lies on it."""
    (ax, ay), (bx, by) = a, b
    falls = by > ay
    dx, dy = 16 * deep_by * (1 if falls else -1), -8 * deep_by
    nx, ny = b if falls else a
    front = [a, b, (bx, by - high), (ax, ay - high)]
    end = [(nx, ny), (nx + dx, ny + dy), (nx + dx, ny + dy - high), (nx, ny - high)]
    top = [(ax, ay - high), (bx, by - high), (bx + dx, by + dy - high), (ax + dx, ay + dy - high)]
    line, n = mix(OUTLINE, shade(colour, .6), .42), max(1, round((bx - ax) / 9))
    leaves = ''.join(f'M{ax + (bx - ax) * (i + .3) / n:.1f},{ay + (by - ay) * (i + .3) / n - high * (.3 + .3 * (i % 2)):.1f} q1.6,-2.6 3.4,{"-.6" if not falls else "1"} ' for i in range(n))
    return (polygon([(x - 4, y + 3) for x, y in (a, b, (bx + dx, by + dy), (ax + dx, ay + dy))], SHADOW, 'none', 0, fill_opacity=.14)
        + ''.join(polygon(side, line, line, 5.4) for side in (front, end, top))
        + ''.join(polygon(side, tone, tone, 2.8) for side, tone in ((front, deep(colour, .84 if falls else .94)), (end, deep(colour, .94 if falls else .84)), (top, snow or shade(colour, 1.14))))
        + (path(f'M{ax:.1f},{ay - high + 1.5:.1f} L{bx:.1f},{by - high + 1.5:.1f}', stroke=snow, width=high * .42) if snow else '')
        + path(leaves, stroke=shade(colour, 1.1), width=1.4))


def tall_grass(colour, ears='#f6e7bd'):
    """A clump that bows to all sides, with its ears in the wind."""
    blades = [(x, y, x * .16, y * .82) for x, y in ((-15, -7), (15, -6), (-12, -13), (12, -12), (-8, -18), (9, -17), (-3, -21), (4, -21), (-6, -11), (6, -11), (0, -16))]
    backs = ''.join(f'M{foot:.1f},0 Q{foot:.1f},{bend:.1f} {x},{y} ' for x, y, foot, bend in blades)
    out = oval(-2, 0, 13, 4.4, SHADOW, fill_opacity=.15) + path(backs, stroke=mix(OUTLINE, shade(colour, .7), .62), width=3.4) + path(backs, stroke=colour, width=1.9)
    out += path('M-1,0 Q-1.4,-9 -6,-11 M1,0 Q1.4,-9 6,-11 M0,0 V-16', stroke=shade(colour, 1.3), width=1.7)
    return out + ''.join(oval(0, 0, 2, 4.6, ears, mix(shade(ears, .7), OUTLINE, .2), .8, transform=f'translate({x * 1.04:.1f},{y - 3}) rotate({x * 3.4:.0f})') for x, y, *_ in blades[4:8])


def flowers(colours, leaf='#6fb85f'):
    """Flowers of a few colours that go together, close to each other over their leaves."""
    line = mix(OUTLINE, shade(leaf, .6), .5)
    mound = 'M-20,1 Q-23,-7 -14,-9 Q-6,-13 2,-11 Q14,-13 19,-6 Q23,0 14,3 Q0,6 -20,1Z'
    out = oval(-2, 2, 22, 6, SHADOW, fill_opacity=.14) + path(mound, deep(leaf, .92), line, 1.2)
    out += path('M-16,-1 l2,-5 l2,5 M-4,1 l2,-6 l2,6 M8,0 l2,-6 l2,6', stroke=shade(leaf, 1.25), width=1.5)
    for i, (x, y) in enumerate(((-11, -12), (-2, -15), (8, -14), (-16, -6), (-6, -8), (3, -9), (13, -8), (-10, -1), (0, -3), (9, -2), (17, -2))):
        colour = colours[i * 7 % len(colours)]
        out += disc(x, y, 3.7, deep(colour, .7), 'none', 0) + disc(x, y, 2.9, colour, 'none', 0) + disc(x + .3, y - .3, 1.1, '#ffe08a' if colour != GOLD else '#fffdf8', 'none', 0)
    return out


def tuft(colour):
    return path('M0,0 q1,-6 -1,-9 M3,0 q0,-6 3.4,-8 M-3,0 q-.6,-4 -3.4,-5.6', stroke=colour, width=1.6)


def stone(colour='#c9c6cf', size=1.0):
    return (oval(0, 0, 13 * size, 5 * size, SHADOW, fill_opacity=.18)
        + path(f'M{-12 * size},0 Q{-13 * size},{-9 * size} {-4 * size},{-11 * size} Q{6 * size},{-14 * size} {11 * size},{-6 * size} Q{14 * size},{size} {5 * size},{1.6 * size} Q{-6 * size},{2.6 * size} {-12 * size},0Z',
            colour, width=1.5)
        + path(f'M{-7 * size},{-6 * size} Q{-4 * size},{-9 * size} {2 * size},{-9.4 * size}', stroke='#ffffff', width=2, stroke_opacity=.6))


