"""Where the best three of the town stand."""
from staff_room import bunting
from studio.easel import picture
from studio.ink import GOLD, OUTLINE, RED, SHADOW, fall, group, oval, path, plate, polygon, shade, star_points, tag, words
from village import framed

WIDE, HIGH = 836, 252
STEPS = ((1, 418, 112, GOLD), (2, 160, 132, '#cfd6e4'), (3, 676, 146, '#dd9a62'))      # place, middle, upper edge, colour
STEP = 236


def step(place, x, top, colour):
    left = x - STEP / 2
    return (fall(f'front{place}', shade(colour, 1.25), colour) + plate(left, top + 6, STEP, HIGH, 6, f'url(#front{place})', width=2)
        + plate(left - 6, top - 4, STEP + 12, 15, 6, shade(colour, 1.45), width=2) + path(f'M{left + 6},{top} H{left + STEP - 14}', stroke='#ffffff', width=2.4, stroke_opacity=.8)
        + words(left + 30, HIGH - 22, str(place), 46, '#ffffff', shade(colour, .66)))


def podium():
    sky = tag('defs', fall('sky', '#8f86d8', '#d9c3ee')) + plate(0, 0, WIDE, HIGH, 0, 'url(#sky)', 'none', 0)
    rays = ''.join(polygon([(418, 150), (418 + dx - 40, -10), (418 + dx + 40, -10)], '#ffffff', 'none', 0, fill_opacity=.14) for dx in (-620, -400, -200, 0, 200, 400, 620))
    lights = ''.join(polygon(star_points(x, y, r, .4, 4), '#fff3c4', 'none', 0) for x, y, r in ((40, 66, 6), (286, 84, 7), (300, 46, 4), (548, 60, 6), (562, 100, 5), (800, 80, 7), (262, 120, 4)))
    floor = plate(-4, HIGH - 16, WIDE + 8, 30, 0, '#b98d57', width=1.8) + oval(418, HIGH - 8, 420, 6, SHADOW, fill_opacity=.16)
    return framed(WIDE, HIGH, 15, sky + rays + bunting(-6, 2, WIDE + 12, 24) + lights + floor + group(*(step(*one) for one in STEPS[::-1])))


picture('img/podium', WIDE, HIGH, podium)
