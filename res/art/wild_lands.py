"""What grows on a land until it is opened: a staked-out meadow that covers its floor."""
import random
from math import cos, hypot, sin

import ground
from greenery import drift, wash
from studio import green
from studio.easel import picture
from studio.ink import WOOD, group, mix, oval, path, plate, shade, tag
from terrain import at, inside, plan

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


def meadow(land, scene):
    """High grass in waves, flowers that have spread, and a young wood here and there, with room between them."""
    dice = random.Random(land)
    inner = [rect for rect in plan.CUT_OUTS.values() if inside(plan.LANDS[land][1], *rect[:2])]
    x, y, w, h = rect = plan.LANDS[land][1]
    left, top = at(x, y + h)[0] - EDGE, at(x + w, y + h)[1] - ABOVE
    grass = mix(scene['grass'], scene['tuft'], .2)

    def free(a, b, edge, high=0):
        """Also for something as high as that many tiles, which must not reach over the far edges."""
        return inside((x + edge, y + edge, w - 2 * edge - high, h - 2 * edge - high), a, b) and not any(inside(r, a + up, b + up, edge) for r in inner for up in (0, high / 2, high))

    field = ''.join(outline(r) for r in (rect, *inner))
    light = ''
    for _ in range(w * h // 70):
        light += wash(dice, *at(x + dice.random() * w, y + dice.random() * h), dice.randint(90, 190), dice.randint(34, 70), shade(grass, 1.2) if dice.random() < .6 else mix(grass, scene['tuft'], .35), .24)
    out = (tag('clipPath', path(field, clip_rule='evenodd'), id='field') + path(field, grass, 'none', 0, fill_rule='evenodd') + group(light, clip_path='url(#field)')
        + path(field, stroke=mix(grass, shade(scene['tuft'], .8), .7), width=1.6))
    standing, places = [], []
    for _ in range(w * h):
        a, b = x + dice.random() * w, y + dice.random() * h
        if not free(a, b, 2.6) or any(hypot(a - c, b - d) < 6.4 for c, d in places):
            continue
        places.append((a, b))
        kind, colour = dice.choice(scene['woods'])
        around = [(a + far * cos(turn), b + far * sin(turn)) for far, turn in ((1.5 + dice.random(), dice.random() * 6.3) for _ in range(5))]
        around = [place for place in around if free(*place, 1.2)]
        roll = dice.randrange(4)
        if len(places) % 2 and free(a, b, 2.6, 4.4):
            standing.append((a, b, kind(colour), .82))
            standing += [(*place, kind(shade(colour, 1.1)), .56) for place in around[:1] if free(*place, 1.2, 3.4)]
            standing += [(*place, green.bush(dice.choice(scene['bushes'])), .8) for place in around[1:3]]
        elif roll < 2:
            colours = dice.choice(scene['beds'])
            standing += [(*place, drift(dice, colours, scene), 1) for place in ((a, b), *around[:2]) if free(*place, 2.6)]
        elif roll == 2:
            standing += [(*place, green.tall_grass(scene['tuft']), .7 + dice.random() * .3) for place in ((a, b), *around[:3])]
        else:
            standing += [(a, b, green.bush(dice.choice(scene['bushes']), dice.choice(scene['beds'])[0]), 1)]
            standing += [(*place, green.stone(size=.7) if dice.random() < .5 else green.tuft(shade(scene['tuft'], .92)), 1) for place in around[:3]]
    out += ''.join(green.at(*at(a, b), drawing, size) for a, b, drawing, size in sorted(standing, key=lambda s: -(s[0] + s[1])))
    out += rope(rect)
    return f'<g transform="translate({-left},{-top})">{out}</g>'


for number, scene in ground.SCENES.items():
    for land, (_, (x, y, w, h)) in plan.LANDS.items():
        if land != 90:
            picture(f'map/wild_{number}_{land}', (w + h) * 16 + 2 * EDGE, (w + h) * 8 + ABOVE + EDGE, lambda land=land, scene=scene: meadow(land, scene))
