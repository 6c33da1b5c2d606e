"""What drives by before the hospital. Each is drawn twice: as it comes down the road to the lower right, and as it goes away up it."""
from math import cos, pi, sin

from studio.easel import picture, sheet
from studio.figure import Look, Pose, figure
from studio.ink import AMBER, BLUE, GOLD, INDIGO, METAL, ORANGE, OUTLINE, RED, TEAL, calm, disc, glyph, group, mix, path, plate, shade
from studio.iso import Space
from vehicles import GLASS, LAMP, TYRE, WHITE, ground, line, on_side, shell, smooth, wheels

# What is as large as a car has its middle here, and stands there with it: src/app/vehicles/traffic.cpp.
WIDE, HIGH, ACROSS = 200, 160, 2.2
MIDDLE = 100, 110


class Road(Space):
    """The place of something this long. `away`: one looks at its back, and all that is given from its front is turned round."""

    def __init__(self, long, away, across=ACROSS):
        super().__init__(MIDDLE[0] + (long - across) * 8, MIDDLE[1] + (long + across) * 4)
        self.long, self.away, self.across = long, away, across

    def along(self, y):
        return self.long - y if self.away else y

    def profile(self, *corners):
        """From the front bumper over the roof to the back."""
        return smooth(*([(self.long - y, z, r) for y, z, r in reversed(corners)] if self.away else corners))


def side(s, points, fill, x=0, **more):
    return on_side(s, [(s.along(y), z) for y, z in points], fill, x, **more)


def panes(s, *spans, low, high, x=0, front=0, back=0):
    """Windows in the side; the first leans back with the windscreen, the last with the rear one."""
    out = ''
    for i, (a, b) in enumerate(spans):
        out += side(s, [(a, low), (a + front * (i == 0), high), (b - back * (i == len(spans) - 1), high), (b, low)], GLASS, x)
        shine = sorted((s.along(b - .28), s.along(b - .5)))
        out += line([s.at(x, shine[0], low + 2), s.at(x, shine[1], high - 2)] if s.away else [s.at(x, shine[1], low + 2), s.at(x, shine[0], high - 2)], 1.2, '#ffffff')
    return out


def screen(s, y, low, high, lean, x=.2):
    """The window that one sees of its two ends, `y` from that end."""
    w = s.across - 2 * x
    def pane(a, b, fill, **more):
        corners = ((a, y, low), (b, y, low), (b, y + lean, high), (a, y + lean, high))
        return path('M' + ' L'.join('%.1f,%.1f' % s.at(x + k * w, v, z) for k, v, z in corners) + 'Z', fill, **more)
    return pane(0, 1, GLASS, width=1.2) + ''.join(pane(a, b, '#ffffff', stroke='none', width=0, fill_opacity=.55) for a, b in ((.2, .4), (.48, .55)))


def end(s, z=13):
    """Its lamps, and what is between them."""
    wide = s.across * 16
    lamp = '#ff8a7a' if s.away else LAMP
    between = (plate(wide / 2 - 7, -2.6, 14, 5.6, 1.4, WHITE, width=1) if s.away else plate(wide / 2 - 7, -2, 14, 5, 2, '#6b6f92', width=1.1))
    return (s.on_right(0, 0, z, disc(4.8, 0, 2.9, lamp, width=1.2) + disc(wide - 4.8, 0, 2.9, lamp, width=1.2) + between)
        + s.on_right(0, 0, z - 6, plate(1.6, 0, wide - 3.2, 3.2, 1.5, METAL, width=1.1)))


def shadow(s):
    return ground(s, s.across, s.long)


def small_car(away, colour, roof='', on_top=''):
    """Round, friendly, and no longer than it must be."""
    s = Road(4, away, 2)
    body = shell(s, 0, s.across, s.profile((0, 4, 0), (0, 15, 5), (.9, 19, 4), (3.9, 19, 3), (4, 12, 3), (4, 4, 0)), colour)
    cabin = shell(s, .14, s.across - .28, s.profile((.85, 18, 0), (1.5, 34, 7), (3.35, 34, 8), (3.85, 18, 0)), roof or colour)
    glass = screen(s, .24, 20, 30.5, .3, .3) if away else screen(s, .98, 20, 31, .42, .3)
    doors = side(s, [(1.25, 7), (1.25, 18), (2.55, 18), (2.55, 7)], 'none', stroke=shade(colour, .6), width=1)
    px, py = s.at(1, s.along(2.4), 34)
    return (shadow(s) + body + doors + cabin + glass + panes(s, (1.2, 2.35), (2.5, 3.55), low=20, high=30.5, x=.14, front=.42, back=.26)
        + wheels(s, *(s.along(y) for y in (.85, 3.15)), r=7.6) + end(s, 12.5) + (group(on_top, transform=f'translate({px:.1f},{py:.1f})') if on_top else ''))


def taxi(away):
    s = Road(4, away, 2)
    sign = Space(0, 0).box(-.45, -.22, .9, .4, -1, 8, WHITE, shine=False) + Space(0, 0).on_right(-.45, -.22, 8, plate(2.4, 2.6, 9.6, 3.4, 1, ORANGE, 'none', 0))
    squares = ''.join(side(s, [(y, z), (y, z + 2.4), (y + .22, z + 2.4), (y + .22, z)], OUTLINE, stroke='none', width=0)
        for i, y in enumerate(1.3 + .22 * k for k in range(10)) for z in ((12.4, 14.8)[i % 2],))
    return small_car(away, GOLD, on_top=sign) + squares


def parcels(away):
    """A van that brings things."""
    s = Road(4.8, away)
    colour = TEAL
    body = shell(s, 0, s.across, s.profile((0, 5, 0), (0, 18, 4), (.6, 21, 3), (1.15, 42, 8), (4.8, 42, 5), (4.8, 5, 0)), colour)
    stripe = side(s, [(2.25, 9), (2.25, 14), (4.78, 14), (4.78, 9)], WHITE, stroke='none', width=0)
    box = s.on_left(0, s.along(2.9) + (0 if away else 1), 37, glyph('📦', 9, 10, 19))
    front = screen(s, .74, 24, 37, .34) if not away else (
        s.on_right(0, 0, 38, path('M17.6,2 V31', stroke=shade(colour, .55), width=1.3) + plate(4.4, 4, 10, 10, 2, GLASS, width=1.1) + plate(20.8, 4, 10, 10, 2, GLASS, width=1.1)))
    return (shadow(s) + body + stripe + panes(s, (1.2, 2), low=23, high=35, front=.3) + box + front + wheels(s, *(s.along(y) for y in (.95, 3.8)), r=8.4) + end(s))


def bus(away):
    """Of the town. One gets on at its other side."""
    s = Road(8, away, 2.4)
    body = shell(s, 0, s.across, s.profile((0, 5, 0), (0, 22, 2), (.16, 52, 6), (7.9, 52, 6), (8, 5, 0)), RED)
    low = side(s, [(.06, 19), (.06, 22.4), (7.95, 22.4), (7.95, 19)], WHITE, stroke='none', width=0)
    roof = s.ground(.45, s.along(4) - 2.6, 1.5, 5.2, shade(RED, 1.5), 52, mix(RED, OUTLINE, .3), 1)
    seen = panes(s, (.35, 1.3), *((1.5 + 1.25 * i, 2.6 + 1.25 * i) for i in range(5)), low=27, high=44, front=.05)
    heads = ''.join(s.on_left(0, s.along(y), 27, disc(0, -4.6, 4.6, c, 'none', 0) + path('M-5.6,0 Q-5,-3.4 0,-3.4 Q5,-3.4 5.6,0Z', d, 'none', 0)) for y, c, d in ((2.1, '#8d6457', BLUE), (4.6, '#e8b98a', AMBER), (5.8, '#5a3f2e', TEAL)))
    sign = s.on_right(0, .1, 50, plate(5, 0, 28, 7, 2, '#4a4768', width=1.1) + path('M9,3.6 h12 M24,3.6 h5', stroke=GOLD, width=2))
    return (shadow(s) + body + low + roof + seen + heads + screen(s, .06, 25, 41, .06, .16) + sign + wheels(s, *(s.along(y) for y in (1.45, 6.4)), r=8.8) + end(s, 14))


RIDER = Look(coat='#ffb45e', legs='#5f7fb8', hair='#9a5a3a', cut='tail')


def cyclist(away, turn):
    """A turn of the pedals goes from 0 to 1."""
    s = Road(2.5, away, .3)
    tyre = lambda y: s.on_left(.15, s.along(y), 0, disc(0, -9, 8.4, 'none', OUTLINE, 3.4) + disc(0, -9, 8.4, 'none', '#8b88ab', 1) + disc(0, -9, 1.8, METAL, width=1))
    at = lambda y, z: s.at(.15, s.along(y), z)
    tube = lambda *points: line([at(*p) for p in points], 4.4) + line([at(*p) for p in points], 2, TEAL)
    frame = tube((2.05, 9), (1.4, 8), (.75, 21), (1.5, 21), (1.4, 8)) + tube((2.05, 9), (1.5, 21)) + tube((.45, 9), (.75, 24))
    bars = line([s.at(-.35, s.along(.8), 26), s.at(.65, s.along(.8), 26)], 3.4) + line([s.at(-.35, s.along(.8), 26), s.at(.65, s.along(.8), 26)], 1.6, METAL)
    feet = tuple((3 * sin(2 * pi * (turn + half)), 3.4 + 3.4 * cos(2 * pi * (turn + half))) for half in (0, .5))
    pose = Pose(rise=13, lean=5, feet=feet, hands=((5, 5), (4, 6)), mood='calm', holds='')
    px, py = at(1.45, 0)
    rider = group(figure(RIDER, pose, away), helmet(), transform=f'translate({px:.1f},{py - 2:.1f}) scale({-.86 if away else .86},.86)')
    basket = s.box(-.2, s.along(.45) - .3, .7, .6, 21, 29, '#d9a066', shine=False) + s.thing('🌷', .15, s.along(.45), 27, 13)
    wheel = tyre(2.05) + tyre(.45)
    return s.spot(.15, 1.25, 21) + (basket + bars + wheel + frame + rider if away else wheel + frame + rider + bars + basket)


def helmet():
    """It lies on the hair, which a rider that leans forward carries with the head."""
    return group(path('M-17,-48 Q-17,-65 0,-65.4 Q17,-65 17,-48 Q0,-53 -17,-48Z', RED, width=1.5) + path('M-8,-52 Q-8,-60 -3,-64 M8,-52 Q8,-60 3,-64', stroke='#ffffff', width=2.2),
        transform='translate(0,-13) rotate(5 0 -12)')


KINDS = {'red': lambda away: small_car(away, RED, WHITE), 'blue': lambda away: small_car(away, BLUE), 'cream': lambda away: small_car(away, '#f6dfae', '#e9c58a', glyph('🧳', 0, -4, 17)),
    'taxi': taxi, 'parcels': parcels, 'bus': bus}
for name, draw in KINDS.items():
    picture(f'traffic/{name}', WIDE, HIGH, lambda draw=draw: calm(draw(False)))
    picture(f'traffic/{name}_away', WIDE, HIGH, lambda draw=draw: calm(draw(True)))
sheet('traffic/cyclist', lambda: [(f'cyclist_{way}{i + 1:04}', WIDE, HIGH, cyclist(way == 'away_', i / 6)) for way in ('', 'away_') for i in range(6)])
