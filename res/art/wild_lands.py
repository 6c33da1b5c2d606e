"""What grows on a land until it is opened: a staked-out meadow that covers its floor."""
import random
from math import cos, sin

import ground
from ground import at, plan
from studio import green
from studio.easel import picture
from studio.ink import OUTLINE, WOOD, disc, mix, oval, path, plate, shade

ABOVE, EDGE = 24, 4     # room for what stands at the far edge, and for the pegs all around


def corners(rect):
    x, y, w, h = rect
    return [at(x, y), at(x + w, y), at(x + w, y + h), at(x, y + h)]


def outline(rect):
    return 'M' + ' L'.join(f'{px:.1f},{py:.1f}' for px, py in corners(rect)) + 'Z'


def peg(x, y):
    px, py = at(x, y)
    return oval(px - 1, py + .5, 5, 2.2, '#2b2b4a', fill_opacity=.2) + plate(px - 2, py - 13, 4, 13.5, 1.2, WOOD, width=1.2)


def rope(rect):
    """Along the two near sides: pegs every few tiles, with a rope that sags between them."""
    x, y, w, h = rect
    out = ''
    for a, b in (((x, y + h), (x, y)), ((x, y), (x + w, y))):
        n = round((abs(a[0] - b[0]) + abs(a[1] - b[1])) / 4)
        places = [(a[0] + (b[0] - a[0]) * i / n, a[1] + (b[1] - a[1]) * i / n) for i in range(n + 1)]
        line = ''
        for p, q in zip(places, places[1:]):
            (px, py), (qx, qy) = at(*p), at(*q)
            line += f'M{px:.1f},{py - 10:.1f} Q{(px + qx) / 2:.1f},{(py + qy) / 2 - 5:.1f} {qx:.1f},{qy - 10:.1f} '
        out += path(line, width=2.8) + path(line, stroke='#fff3da', width=1.3) + ''.join(peg(*place) for place in places)
    return out


def molehill(colour):
    return path('M-11,0 Q-8,-9 0,-9 Q8,-9 11,0 Q0,3 -11,0Z', colour, width=1.3) + disc(-3, -4, 1.2, shade(colour, .8), 'none', 0) + disc(3, -3, 1.2, shade(colour, .8), 'none', 0)


def meadow(land, scene):
    dice = random.Random(land)
    inner = [rect for rect in plan.CUT_OUTS.values() if ground.inside(plan.LANDS[land][1], *rect[:2])]
    x, y, w, h = rect = plan.LANDS[land][1]
    left, top = at(x, y + h)[0] - EDGE, at(x + w, y + h)[1] - ABOVE
    grass = mix(scene['grass'], scene['tuft'], .22)
    field = ''.join(outline(r) for r in (rect, *inner))

    def free(a, b, edge):
        return ground.inside((x + edge, y + edge, w - 2 * edge, h - 2 * edge), a, b) and not any(ground.inside(r, a, b, edge) for r in inner)

    out = path(field, grass, OUTLINE, 1.6, fill_rule='evenodd')
    for _ in range(w * h // 22):
        a, b = x + dice.random() * w, y + dice.random() * h
        if free(a, b, 3.4):
            px, py = at(a, b)
            out += oval(round(px), round(py), dice.randint(26, 60), dice.randint(9, 22), shade(grass, dice.choice((1.14, .95))), fill_opacity=.6)
    standing, taken = [], []
    for _ in range(w * h):
        a, b = x + dice.random() * w, y + dice.random() * h
        roll = dice.random()
        if not free(a, b, 1.2) or any(abs(a - c) + abs(b - d) < 1.5 for c, d in taken):
            continue
        if roll < .72:
            # It grows high here and there, not everywhere.
            if sin(a * .42 + land) * cos(b * .37 - land) < .05:
                continue
            drawing = green.tuft(shade(scene['tuft'], .92))
        elif roll < .86:
            drawing = ''.join(disc(dx, dy, 2, colour, shade(grass, .7), .7) for dx, dy, colour in zip((0, 6, -5), (0, -3, -4), dice.choices(scene['blooms'], k=3)))
        elif not free(a, b, 2.4):
            continue
        elif roll < .90:
            drawing = green.flowers(dice.choices(('#ffffff', '#ffd257', *scene['blooms']), k=6), shade(scene['tuft'], .85))
        elif roll < .96:
            drawing = green.bush(dice.choice(scene['trees'][:3]), dice.choice(('', *scene['blooms'])))
        elif roll < .985:
            drawing = green.stone(size=.7 + dice.random() * .4)
        else:
            drawing = molehill('#c99a6f')
        taken.append((a, b))
        standing.append((a, b, drawing))
    out += ''.join(green.at(*at(a, b), drawing) for a, b, drawing in sorted(standing, key=lambda s: -(s[0] + s[1])))
    out += rope(rect)
    return f'<g transform="translate({-left},{-top})">{out}</g>'


for number, scene in ground.SCENES.items():
    for land, (_, (x, y, w, h)) in plan.LANDS.items():
        if land != 90:
            picture(f'map/wild_{number}_{land}', (w + h) * 16 + 2 * EDGE, (w + h) * 8 + ABOVE + EDGE, lambda land=land, scene=scene: meadow(land, scene))
