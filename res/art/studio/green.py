"""Trees, bushes, flowers and stones, standing with their foot at (0, 0). The sun is at the upper right."""
import math

from studio.ink import GOLD, SHADOW, disc, oval, path, shade


def at(px, py, drawing, size=1.0, mirror=False):
    return f'<g transform="translate({px:.1f},{py:.1f}) scale({-size if mirror else size},{size})">{drawing}</g>'


def broad_tree(colour, fruit='', trunk='#a9744f'):
    crown = 'M-21,-27 Q-31,-31 -28,-42 Q-31,-55 -18,-57 Q-13,-71 1,-70 Q15,-72 19,-59 Q32,-56 28,-43 Q33,-31 21,-27 Q12,-19 1,-23 Q-11,-18 -21,-27Z'
    dark = 'M-21,-27 Q-31,-31 -28,-42 Q-26,-32 -14,-31 Q0,-27 12,-31 Q24,-32 28,-43 Q33,-31 21,-27 Q12,-19 1,-23 Q-11,-18 -21,-27Z'
    dots = ''.join(disc(x, y, 3, fruit, width=1) for x, y in ((-14, -40), (6, -34), (14, -48), (-4, -56))) if fruit else ''
    return (oval(-5, -.4, 25, 8.6, SHADOW, fill_opacity=.2) + path('M-4.6,0 Q-3,-12 -4,-24 H4 Q3,-12 4.8,0 Q0,2.4 -4.6,0Z', trunk, width=1.5)
        + path(crown, colour, width=1.7) + path(dark, shade(colour, .84), 'none', 0) + path(crown, width=1.7)
        + path('M18,-50 Q14,-63 0,-64 M21,-44 q0,-2 -.6,-3', stroke='#ffffff', width=3, stroke_opacity=.5) + dots)


def round_tree(colour, trunk='#a9744f'):
    return (oval(-4, 0, 19, 7.6, SHADOW, fill_opacity=.2) + path('M-3.4,0 L-2.6,-26 H2.6 L3.6,0 Q0,1.8 -3.4,0Z', trunk, width=1.5)
        + disc(0, -43, 20, colour, width=1.7)
        + path('M-19,-38 Q-14,-26 0,-25 Q14,-26 19,-38 Q12,-31 0,-31 Q-12,-31 -19,-38Z', shade(colour, .84), 'none', 0)
        + path('M13,-48 Q9,-57 -1,-58', stroke='#ffffff', width=3, stroke_opacity=.5))


def fir(colour, snow=False):
    out = oval(-4, 0, 19, 7.6, SHADOW, fill_opacity=.2) + path('M-3.4,0 V-14 H3.4 V0 Q0,2 -3.4,0Z', '#a9744f', width=1.5)
    for i, (w, y) in enumerate(((21, -12), (17, -28), (12, -44))):
        out += path(f'M0,{y - 27} Q{w * .4},{y - 12} {w},{y} Q0,{y + 6} {-w},{y} Q{-w * .4},{y - 12} 0,{y - 27}Z',
            shade(colour, 1 + .1 * i), width=1.6)
        if snow:
            out += path(
                f'M0,{y - 27} Q{w * .25},{y - 17} {w * .45},{y - 12} Q0,{y - 8} {-w * .45},{y - 12} Q{-w * .25},{y - 17} 0,{y - 27}Z',
                '#ffffff', width=1.1)
    return out


def bush(colour, bloom=''):
    d = 'M-15,0 Q-21,-7 -14,-11 Q-12,-19 -3,-17 Q4,-22 10,-15 Q19,-13 15,-3 Q14,1 0,1.6 Q-12,2 -15,0Z'
    dots = ''.join(disc(x, y, 2.2, bloom, width=.9) for x, y in ((-8, -8), (1, -12), (8, -7), (0, -4))) if bloom else ''
    return (oval(-2, 0, 18, 6, SHADOW, fill_opacity=.18) + path(d, colour, width=1.5)
        + path('M13,-9 Q13,-13.6 8,-13.6', stroke='#ffffff', width=2.2, stroke_opacity=.5) + dots)


def flowers(colours, leaf='#6fb85f'):
    out = ''
    for i, (x, y) in enumerate(((-13, -7), (-2, -7), (12, -6), (-8, -1), (6, 0), (0, 4))):
        c = colours[i % len(colours)]
        petals = [(round(x + 2.5 * math.sin(turn), 1), round(y - 11 - 2.5 * math.cos(turn), 1)) for turn in (0, 1.26, 2.51, 3.77, 5.03)]
        out += path(f'M{x},{y} V{y - 9} M{x},{y - 2} q3,0 4,-3', stroke=leaf, width=1.8) + ''.join(disc(*p, 2.2, c, width=1.5)
            for p in petals) + ''.join(disc(*p, 2.2, c, 'none', 0) for p in petals) + disc(x, y - 11, 1.5,
            '#ffb13d' if c != GOLD else '#fffdf8', 'none', 0)
    return out


def tuft(colour):
    return path('M0,0 q1,-6 -1,-9 M3,0 q0,-6 3.4,-8 M-3,0 q-.6,-4 -3.4,-5.6', stroke=colour, width=1.6)


def stone(colour='#c9c6cf', size=1.0):
    return (oval(0, 0, 13 * size, 5 * size, SHADOW, fill_opacity=.18)
        + path(f'M{-12 * size},0 Q{-13 * size},{-9 * size} {-4 * size},{-11 * size} Q{6 * size},{-14 * size} {11 * size},{-6 * size} Q{14 * size},{size} {5 * size},{1.6 * size} Q{-6 * size},{2.6 * size} {-12 * size},0Z',
            colour, width=1.5)
        + path(f'M{-7 * size},{-6 * size} Q{-4 * size},{-9 * size} {2 * size},{-9.4 * size}', stroke='#ffffff', width=2, stroke_opacity=.6))


