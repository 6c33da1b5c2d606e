"""The unions' race: five lanes through the town, and the patient who runs for a union. At each milestone there is
medicine, and what the patient rides on gets faster with it."""
from math import cos, pi, sin

from studio.easel import picture, sheet
from studio.figure import Look, Pose, figure
from studio.ink import BLUE, CARD, GOLD, GREEN, ORANGE, OUTLINE, PINK, RED, disc, fall, glyph, oval, path, plate, polygon, shade
from studio.moves import run

# --- the lanes: what stands still behind them, and what passes by; pieces fit to themselves

LONG, HIGH = 464, 82


def cloud(x, y, r, colour):
    return ''.join(disc(x + dx * r, y - up * r, r * size, colour, 'none', 0) for dx, up, size in ((-1, 0, .7), (0, .35, 1), (1.1, 0, .8)))


def sky(top, low, light):
    return (f'<defs>{fall("sky", top, low)}</defs>' + plate(0, 0, 852, HIGH, 12, 'url(#sky)', 'none', 0)
        + ''.join(cloud(x, y, r, light) for x, y, r in ((210, 26, 9), (390, 18, 7), (560, 30, 10), (720, 16, 8), (820, 32, 7))))


picture('task/track_cloud_mind', 852, HIGH, lambda: sky('#ffe9a8', '#fff8df', '#fffdf4'))
picture('task/track_cloud_other', 852, HIGH, lambda: sky('#bfe3f7', '#e9f6fd', '#fbfeff'))

HOUSES = [(4, 40, 24, 0), (46, 30, 34, 1), (80, 44, 20, 0), (128, 26, 30, 2), (158, 36, 22, 1), (198, 46, 36, 3), (250, 28, 24, 0), (282, 38, 30, 2),
    (324, 30, 20, 1), (358, 44, 32, 0), (406, 26, 26, 2), (434, 26, 18, 1)]


def house(x, wide, high, roof, colour):
    """Flat and pale: nobody looks at it, but one sees that the runners get on."""
    wall, top = colour, shade(colour, .9)
    y = 44 - high
    tops = {0: polygon([(x - 3, y), (x + wide / 2, y - 11), (x + wide + 3, y)], top, 'none', 0), 1: plate(x - 2, y - 4, wide + 4, 6, 2, top, 'none', 0),
        2: path(f'M{x},{y + 1} Q{x + wide / 2},{y - 18} {x + wide},{y + 1}Z', top, 'none', 0),
        3: plate(x - 2, y - 4, wide + 4, 6, 2, top, 'none', 0) + path(f'M{x + wide / 2},{y + 5} v12 m-6,-6 h12', stroke='#ffffff', width=4.4)}
    panes = ''.join(plate(x + 5 + i * 9, y + 21 if roof == 3 else y + 7, 5, 6, 1, shade(colour, 1.5), 'none', 0) for i in range(int((wide - 6) // 9)))
    return plate(x, y, wide, high + 4, 1, wall, 'none', 0) + tops[roof] + panes


def town(colour, tree):
    return (''.join(house(x, wide, high, roof, shade(colour, 1 + .12 * (i % 3))) for i, (x, wide, high, roof) in enumerate(HOUSES))
        + ''.join(disc(x, 38, r, tree, 'none', 0) for x, r in ((40, 8), (122, 9), (190, 7), (244, 9), (318, 8), (400, 9))))


picture('task/track_city_mine', LONG, 48, lambda: town('#f0c27a', '#cfd98a'))
picture('task/track_city_other', LONG, 48, lambda: town('#a3c6dc', '#a9d3b8'))


def road():
    stripes = ''.join(plate(x, 15, 30, 3.4, 1.7, '#fff6ea', 'none', 0) for x in range(14, LONG, 58))
    return (plate(0, 0, LONG, 30, 0, '#e58a68', 'none', 0) + plate(0, 0, LONG, 3, 0, '#fff6ea', 'none', 0) + stripes
        + plate(0, 27, LONG, 3, 0, '#c96f52', 'none', 0))


picture('task/track_road', LONG, 30, road)


def board(colour):
    """Behind the place and the badge of a union."""
    return (f'<defs>{fall("edge", colour, colour + "00", across=True)}</defs>' + plate(0, 0, 150, HIGH, 12, 'url(#edge)', 'none', 0)
        + path(f'M12,0 H44 L34,{HIGH} H12 Q0,{HIGH} 0,{HIGH - 12} V12 Q0,0 12,0Z', shade(colour, .8), 'none', 0))


picture('task/rankboard_mine', 150, HIGH, lambda: board(ORANGE))
picture('task/rankboard_other', 150, HIGH, lambda: board('#6f9cc0'))


# --- the milestones

def flag(passed):
    cloth = (path('M9,5 Q18,1 26,6 T42,6 V26 Q34,30 26,26 T9,26Z', GREEN if passed else RED, width=1.8)
        + (path('M17,15 L23,21 L34,10', stroke='#ffffff', width=4) if passed else disc(25, 16, 5, '#ffffff', 'none', 0)))
    return oval(9, 57, 8, 3, '#2b2b4a', fill_opacity=.2) + plate(6.6, 3, 4, 54, 2, '#f4efe6', width=1.6) + cloth


picture('task/race_flag_normal', 46, 62, lambda: flag(False))
picture('task/race_flag_finish', 46, 62, lambda: flag(True))
picture('task/race_pill', 24, 34, lambda: oval(12, 31, 9, 2.6, '#2b2b4a', fill_opacity=.2) + plate(4, 9, 16, 22, 5, '#8fd3f0', width=1.8)
    + plate(4, 16, 16, 9, 0, CARD, width=1.2) + path('M12,17.6 v5.8 m-2.9,-2.9 h5.8', stroke=RED, width=2.4) + plate(6, 3, 12, 7, 2, ORANGE, width=1.8))


FOOT = 160


def parcel(number):
    """What waits at a milestone, still wrapped: the farther, the larger."""
    wide, high, colour = 54 + number * 4, 52 + number * 9, (BLUE, GREEN, '#58b7b0', PINK, '#b79be0', ORANGE, GOLD)[number - 1]
    ribbon = GOLD if colour != GOLD else RED
    x, top = 50, FOOT - high
    bow = ''.join(path(f'M{x},{top - 12} Q{x + side * 8},{top - 34} {x + side * 25},{top - 29} Q{x + side * 32},{top - 16} {x},{top - 12}Z', ribbon, width=2)
        + path(f'M{x + side * 10},{top - 20} Q{x + side * 14},{top - 25} {x + side * 20},{top - 24}', stroke='#ffffff', width=2, stroke_opacity=.6) for side in (-1, 1))
    return (oval(x, FOOT, wide * .58, 7, '#2b2b4a', fill_opacity=.2) + plate(x - wide / 2, top, wide, high, 5, colour, width=2.2)
        + plate(x - wide / 2 + 1.2, FOOT - high * .24, wide - 2.4, high * .24 - 1.2, 4, shade(colour, .86), 'none', 0) + plate(x - 6, top, 12, high, 0, ribbon, width=1.8)
        + plate(x - wide / 2 - 4, top - 11, wide + 8, 14, 4, shade(colour, 1.2), width=2.2) + plate(x - 7, top - 11, 14, 14, 0, shade(ribbon, 1.15), width=1.8)
        + path(f'M{x - wide / 2 + 2},{top - 7} H{x - 12}', stroke='#ffffff', width=2.4, stroke_opacity=.6) + bow + disc(x, top - 13, 5, ribbon, width=1.8))


def finish():
    """The meadow behind the town, where the flags of the milestones stand."""
    wide, high = 852, 328
    edge = f'<clipPath id="edge">{plate(1, 1, wide - 2, high - 2, 16, "#ffffff", "none", 0)}</clipPath>'
    houses = ''.join(f'<g transform="translate({x},16)">{town("#f0c27a", "#cfd98a")}</g>' for x in (0, LONG))
    inside = (plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0) + houses + plate(-5, 62, wide + 10, high, 0, '#b3dc88', '#86b06b', 1.6)
        + ''.join(oval(x, y, 90, 14, '#c3e69a', fill_opacity=.7) for x, y in ((150, 150), (430, 240), (690, 130), (760, 300))))
    return (f'<defs>{fall("sky", "#ffe9a8", "#fff8df")}{edge}</defs><g clip-path="url(#edge)">{inside}</g>' + plate(1, 1, wide - 2, high - 2, 16, 'none', width=1.8))


picture('task/finish', 852, 328, finish)
for number in range(1, 8):
    picture(f'task/parcel_{number}', 100, FOOT + 10, lambda number=number: parcel(number))


# --- who runs

# In the four colours of the unions' badges.
RUNNERS = (Look('stripes', '#f28a96', '#f28a96', hair='#5a3f2e', cut='curls', skin='#c98f66', shoes='#f4efe6'),
    Look('stripes', '#8fc9ea', '#8fc9ea', hair='#d08a3e', cut='part', shoes='#f4efe6'),
    Look('stripes', '#8fd49a', '#8fd49a', hair='#2f2b45', cut='bun', skin='#f7cfa4', shoes='#f4efe6'),
    Look('stripes', '#f7cf66', '#f7cf66', hair='#3a2a2a', skin='#8a5a3c', shoes='#f4efe6'))
WIDE, TALL = 104, 92


def rider(look, pose, scale=.78, x=0, y=0):
    return f'<g transform="translate({x:.1f},{y:.1f}) scale({scale})">{figure(look, pose)}</g>'


def rides(look, sign, size, up, pose, x=0, high=0, scale=.78):
    """Somebody on one of the emblems."""
    return rider(look, pose, scale, x, -high) + glyph(sign, 0, -up, size)


def sparks(i, colour):
    return ''.join(path(f'M{-38 - 5 * ((i + k) % 3)},{-10 - k * 11} h-{8 + 3 * ((i + k) % 2)}', stroke=colour, width=2.6) for k in range(3))


def form(look, number, i, n):
    """Its feet or wheels at (0, 0)."""
    a = 2 * pi * i / n
    bounce = abs(sin(a)) * 2.4
    still = n == 1
    if number == 1:     # on crutches
        step = 0 if still else sin(a)
        crutch = ''.join(path(f'M{x},-26 L{x + 5 * step:.1f},0 M{x - 4},-26 h8', stroke=OUTLINE, width=4.6)
            + path(f'M{x},-26 L{x + 5 * step:.1f},0 M{x - 4},-26 h8', stroke='#d9a066', width=2.2) for x in (-15, 17))
        return rider(look, Pose(feet=((3 * step, max(0, step) * 2), (-2, 6)), lean=4 * step, mood='ill'), .9) + crutch
    if number == 2:     # in a wheelchair
        wheel = ''.join(path('M0,0 L%.1f,%.1f' % (15 * cos(a + k * pi / 4), 15 * sin(a + k * pi / 4)), stroke='#ffffff', width=1.4) for k in range(8))
        return (path('M-22,-42 V-14 H14 V-3', stroke=OUTLINE, width=6) + path('M-22,-42 V-14 H14 V-3', stroke=BLUE, width=3.2)
            + rider(look, Pose(seat=6, hands=((-4 + 4 * cos(a), 2 + 3 * sin(a)), (2, 4))), x=-5, y=-7) + disc(15, -4, 4, '#4a4768', width=1.6)
            + f'<g transform="translate(-8,-16)">{disc(0, 0, 16, "#6b7fa855", width=3)}{wheel}{disc(0, 0, 3, GOLD, width=1.2)}</g>')
    if number == 3:
        return rider(look, run(i, n) if not still else Pose(mood='happy'), .92, y=-bounce) + ('' if still else sparks(i, '#ffffff'))
    if number == 4:
        return rides(look, '🛴', 50, 22 + bounce * .4, Pose(hands=((10, 13), (14, 13)), mood='happy'), x=-6, high=9 + bounce * .4)
    if number == 5:
        return rides(look, '🚲', 52, 17 + bounce * .3, Pose(seat=6, feet=((3 * cos(a), 3 * sin(a)), (-3, 0)), hands=((11, 9), (14, 9)), mood='happy'), x=-7, high=19 + bounce * .3)
    if number == 6:     # the bed has got wheels, and a sail
        sail = path(f'M-14,-30 V-76 M-12,-74 Q{18 + 4 * sin(a):.1f},-62 14,-40 L-12,-40Z', PINK, width=2)
        bed = (plate(-36, -26, 72, 10, 4, '#ffffff', width=2) + plate(-10, -29, 46, 12, 5, BLUE, width=2) + path('M-36,-38 V-10 M36,-28 V-10', width=5)
            + path('M-36,-38 V-10 M36,-28 V-10', stroke='#c3cde0', width=2.4) + disc(-30, -5, 5, '#4a4768') + disc(30, -5, 5, '#4a4768'))
        return sail + rider(look, Pose(seat=6, hands=((2, 12), (2, 14)), mood='happy'), .7, x=8, y=-26 - bounce * .4) + bed
    if number == 7:
        return rides(look, '🚑', 58, 19 + bounce * .5, Pose(hands=((6, 24), (6, 24 + bounce)), mood='happy'), high=33 + bounce * .5, x=-6, scale=.68) + ('' if still else sparks(i, GOLD))
    flame = 0 if still else 6 + 4 * sin(a * 2)
    rocket = (polygon([(-40 - flame, -20), (-26, -28), (-26, -12)], GOLD, width=1.8) + polygon([(-34 - flame / 2, -20), (-26, -25), (-26, -15)], ORANGE, 'none', 0)
        + polygon([(-26, -20), (-36, -38), (-12, -30)], RED, width=1.8) + polygon([(-26, -20), (-36, -2), (-12, -10)], RED, width=1.8)
        + path('M-28,-32 H14 Q34,-30 42,-20 Q34,-10 14,-8 H-28Z', '#eef3fb', width=2) + path('M22,-29.6 Q34,-27 42,-20 Q34,-13 22,-10.4Z', RED, width=2)
        + disc(8, -20, 5.4, '#bfe6f5', width=1.8))
    return rider(look, Pose(seat=6, hands=((8, 20), (12, 6)), mood='happy'), .74, x=-8, y=-28 - bounce) + f'<g transform="translate(0,{-bounce:.1f})">{rocket}</g>'


def frame(look, number, i, n):
    return f'<g transform="translate({WIDE / 2},{TALL - 6})">{oval(0, 0, 30, 5, "#2b2b4a", fill_opacity=.2)}{form(look, number, i, n)}</g>'


def frames(look):
    for number in range(1, 9):
        yield f'race_{number}_idle_0001', WIDE, TALL, frame(look, number, 0, 1)
        n = 12 if number in (3, 7, 8) else 6
        yield from ((f'race_{number}_run_{i + 1:04}', WIDE, TALL, frame(look, number, i, n)) for i in range(n))


for colour, look in enumerate(RUNNERS, 1):
    sheet(f'task/race_model_{colour}', lambda look=look: list(frames(look)), apart=True)
