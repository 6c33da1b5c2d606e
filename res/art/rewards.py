"""What goes with good news: fireworks, a turning glow, sparks around the goods, the plate of a reward, and the marker that points at something new."""
import math

from studio.easel import picture, sheet
from studio.ink import (BLUE, GEM, GOLD, GREEN, ORANGE, OUTLINE, PINK, RED, VIOLET, disc, fall, group, path, plate, polygon, shade,
    star_points, tag)


def glow():
    """Rays from the middle that fade outwards: tinted and turned by the game."""
    light = ('<radialGradient id="light"><stop offset="0" stop-color="#ffffff" stop-opacity=".95"/><stop offset=".45" stop-color="#ffffff" stop-opacity=".55"/>' '<stop offset="1" stop-color="#ffffff" stop-opacity="0"/></radialGradient>')
    rays = ''.join(
        polygon([(200, 200)] + [(200 + 196 * math.sin(a), 200 - 196 * math.cos(a)) for a in (turn - .13, turn + .13)], 'url(#light)',
            'none', 0) for turn in (2 * math.pi * k / 12 for k in range(12)))
    return light + rays + disc(200, 200, 120, 'url(#light)', 'none', 0)


picture('effect/reward_glow', 400, 400, glow())


def spark(x, y, r, colour):
    return polygon(star_points(x, y, r, .28, 4), colour, OUTLINE, min(1.6, r / 6)) if r > 1 else ''


def sparks(step):
    """Stars that light up one after the other around the goods, each for half a round."""
    parts = []
    for k in range(8):
        age = (step / 12 + k * 5 / 8) % 1
        size = math.sin(math.pi * min(age * 2, 1))
        angle, far = 2 * math.pi * k / 8 + .3, 54 + 12 * (k % 3)
        parts.append(spark(80 + far * math.sin(angle), 80 - far * math.cos(angle), (9 + 3 * (k % 2)) * size,
                ('#fff6cf', GOLD, '#ffffff')[k % 3]))
    return ''.join(parts)


sheet('gamble/gamble_listen', lambda: [(f'gamble_listen_{i:04d}', 160, 160, sparks(i)) for i in range(1, 13)])


def burst(x, y, r, age, colours):
    """One rocket: its lights fly out with a tail behind them, sink a little and go out."""
    if not 0 < age <= 1:
        return ''
    far, tail, light = r * (1 - (1 - age) ** 2.6), .5 - .34 * age, 1 - max(0, age - .6) / .4 * .85
    parts = []
    for k in range(20):
        a = 2 * math.pi * k / 20 + r
        colour, way = colours[k % len(colours)], far * (1, .7, .86, .5)[k % 4]
        head, foot = (way, 20 * age * age), (way * (1 - tail), 14 * age * age)
        (hx, hy), (fx, fy) = ((x + d * math.sin(a), y - d * math.cos(a) + sink) for d, sink in (head, foot))
        side = (3.4 - 1.6 * age) * math.cos(a), (3.4 - 1.6 * age) * math.sin(a)
        parts.append(polygon([(fx, fy), (hx - side[0], hy - side[1]), (hx + side[0], hy + side[1])], colour, 'none', 0, fill_opacity=.8)
                     + disc(hx, hy, 4.4 - 1.8 * age, '#ffffff', colour, 2.4))
    return group(*parts, opacity=f'{light:.2f}')


def fireworks(step):
    age = step / 8
    return (burst(230, 170, 160, age, (GOLD, '#fff3bf', ORANGE)) + burst(100, 112, 92, age * 1.25 - .2, (PINK, '#ffd9e3', RED))
        + burst(356, 120, 96, age * 1.3 - .28, (GEM, '#d6f1ff', BLUE)) + burst(310, 250, 70, age * 1.35 - .33, (GREEN, '#e9ffd9', VIOLET)))


sheet('level_up/fireworks', lambda: [(f'fireworks_{i:04d}', 460, 350, fireworks(i)) for i in range(1, 9)])

# A wreath of paper around the middle, where the icon of the goods stands.
picture('ads/receive_tips', 112, 112,
    polygon(star_points(56, 58, 53, .86, 14), shade(ORANGE, .72), OUTLINE, 2.4) + fall('rim', '#ffe9a8', GOLD)
    + polygon(star_points(56, 55, 52, .86, 14), 'url(#rim)', OUTLINE, 2.4) + disc(56, 55, 37, '#fffdf8', shade(GOLD, .78), 2.4)
    + path('M30,40 Q36,25 52,22.6', stroke='#ffffff', width=4))


def pointer(step):
    """An arrow that hops, and the ring on the ground below it."""
    turn = 2 * math.pi * step / 10
    up = 9 * abs(math.sin(turn / 2))
    ring = 17 + 7 * abs(math.sin(turn / 2))
    arrow = 'M-13,-46 H13 V-26 H25 L0,0 L-25,-26 H-13Z'
    return (tag('ellipse', cx=45, cy=92, rx=ring, ry=ring * .42, fill='none', stroke='#ffffff', stroke_width=3.4, stroke_opacity=.85)
        + f'<g transform="translate(45,{84 - up:.1f})">' + path(arrow, shade(ORANGE, .72), width=2.6, transform='translate(0,3)')
        + fall('arrow', '#ffc08d', ORANGE) + path(arrow, 'url(#arrow)', width=2.6)
        + plate(-9, -42, 5, 18, 2.5, '#ffffff', 'none', 0, fill_opacity=.55) + '</g>')


sheet('officer/new_tips', lambda: [(f'new_tips_{i:04d}', 90, 104, pointer(i)) for i in range(1, 11)])
