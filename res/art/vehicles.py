"""The cars that take patients home. They look down their lane, to the lower right; on the road the game mirrors them. vans.py has those before the hospital."""
from math import atan2, pi, sin

from studio import green, sun
from studio.easel import picture, table
from studio.ink import (AMBER, BLUE, GEM, GOLD, GREEN, INDIGO, METAL, ORANGE, OUTLINE, PINK, RED, SHADOW, TEAL, VIOLET, WOOD, disc, glyph, group, mix, oval, path,
    plate, polygon, shade, star_points, words)
from studio.iso import Space
from village import framed

WIDE, HIGH = 144, 120
# How long and how wide they are, in tiles.
LONG, ACROSS = 4.6, 2.2
GLASS, TYRE, LAMP, WHITE = '#bfe6f5', '#4a4768', '#fff3b0', '#fffdf8'


def space():
    """Their middle stands 21 points below that of the picture: src/app/vehicles/car_item.cpp puts it on the ground."""
    return Space(91, 108)


def line(points, width=1.4, stroke=OUTLINE, **more):
    return path('M' + ' L'.join(f'{x:.1f},{y:.1f}' for x, y in points), 'none', stroke, width, **more)


def smooth(*corners, steps=5):
    """A profile from the front bumper over the roof to the back, given as (y, z, radius) in tiles and points."""
    points = []
    for i, (y, z, radius) in enumerate(corners):
        if not radius or i in (0, len(corners) - 1):
            points.append((y, z))
            continue
        ends = []
        for oy, oz, _ in (corners[i - 1], corners[i + 1]):
            far = max(.01, ((oy - y) ** 2 * 256 + (oz - z) ** 2) ** .5)
            part = min(.5, radius / far)
            ends.append((y + (oy - y) * part, z + (oz - z) * part))
        (ay, az), (by, bz) = ends
        for k in range(steps + 1):
            t = k / steps
            points.append(((1 - t) ** 2 * ay + 2 * t * (1 - t) * y + t * t * by, (1 - t) ** 2 * az + 2 * t * (1 - t) * z + t * t * bz))
    return points


def shell(s, x, w, profile, colour, side=None):
    """A body with this profile: light from above, the front in the middle tone, the side dark."""
    near, far = ([s.at(a, y, z) for y, z in profile] for a in (x, x + w))
    out, hidden = '', len(profile) - 1
    strips = []
    for i in range(len(profile) - 1):
        dy, dz = (profile[i + 1][0] - profile[i][0]) * 16, profile[i + 1][1] - profile[i][1]
        if dy + dz <= 0:
            hidden = min(hidden, i)
            continue
        up = atan2(dy, abs(dz) or .01) / (pi / 2)
        tone = shade(colour, .86 + .34 * up if dz >= 0 else 1.2 - .2 * (1 - up))
        strips.append(polygon([near[i], far[i], far[i + 1], near[i + 1]], tone, tone, .7))
    out += ''.join(reversed(strips)) + polygon(near, side or mix(shade(colour, .86), INDIGO, .12), 'none', 0)
    shine = [s.at(x + .12, y, z) for y, z in profile[1:hidden]]
    return (out + line(far[:hidden + 1]) + line([near[0], far[0]]) + line([near[hidden], far[hidden]])
        + line(near + near[:1]) + (line(shine, 1.3, '#ffffff', stroke_opacity=.45) if len(shine) > 1 else ''))


def wheels(s, *places, r=8.4, x=0):
    """On the side that one sees; `places` counts from the front."""
    shine = path(f'M{-r * .74},{-r * .3} Q{-r * .5},{-r * .74} 0,{-r * .76}', stroke='#8b88ab', width=1.3)
    return ''.join(s.on_left(x, y, 0, group(disc(0, 0, r, TYRE, width=1.6), shine, disc(0, 0, r * .52, METAL, width=1.2), disc(0, 0, r * .2, TYRE, 'none', 0),
        transform=f'translate(0,{2 - r})')) for y in places)


def on_side(s, points, fill, x=0, **more):
    return polygon([s.at(x, y, z) for y, z in points], fill, **{'width': 1.2, **more})


def windows(s, *spans, low, high, x=0, lean=0):
    """In the side, each from a place to another, counted from the front. `lean`: how far the first one leans back."""
    out = ''
    for i, (a, b) in enumerate(spans):
        slope = lean if i == 0 else 0
        out += on_side(s, [(a, low), (a + slope, high), (b, high), (b, low)], GLASS, x)
        out += line([s.at(x, b - .15, low + 2), s.at(x, b - .42, high - 2)], 1.2, '#ffffff')
    return out


def across(s, y, low, high, fill, x=.2, w=1.8, back=0, **more):
    """In the front; `back`: how far its upper edge lies behind the lower one."""
    def pane(a, b, fill, **more):
        return polygon([s.at(x + a * w, y, low), s.at(x + b * w, y, low), s.at(x + b * w, y + back, high), s.at(x + a * w, y + back, high)], fill, **more)
    shine = ''.join(pane(a, b, '#ffffff', stroke='none', width=0, fill_opacity=.6) for a, b in ((.2, .42), (.5, .58))) if fill == GLASS else ''
    return pane(0, 1, fill, stroke='none', width=0) + shine + pane(0, 1, 'none', **{'width': 1.2, **more})


def face(s, y=0, z=13, grille='#6b6f92'):
    """Lamps, and a friendly grille between them."""
    return (s.on_right(0, y, z, disc(5, 0, 3, LAMP, width=1.2) + disc(30, 0, 3, LAMP, width=1.2) + plate(11, -2, 13, 5, 2, grille, width=1.1))
        + s.on_right(0, y, z - 6, plate(2, 0, 31, 3.4, 1.5, METAL, width=1.1)))


def mirrors(s):
    return ''.join(s.on_right(x, .8, z, plate(0, 0, 4.8, 7.4, 2, '#6b6f92', width=1.1)) for x, z in ((-.26, 32), (ACROSS - .04, 30)))


def ground(s, across=ACROSS, long=LONG, high=19):
    """Its shadow, so short that it fits into the picture of a bus: on the road the game mirrors some."""
    return sun.shade(sun.body([s.at(*place) for place in ((0, 0), (across, 0), (across, long), (0, long))], high))


def van(s, colour, roof=40, top=None, round_=9, glass=True):
    """A box on wheels, with a short nose."""
    profile = smooth((0, 5, 0), (0, 18, 4), (.55, 21, 2), (1.1, roof, round_), (LONG, roof, round_), (LONG, 5, 0))
    out = ground(s) + shell(s, 0, ACROSS, profile, colour)
    if top:
        out += on_side(s, [(0.02, 5), (0.02, 13), (LONG - .02, 13), (LONG - .02, 5)], shade(top, .8))
    if glass:
        out += across(s, .66, 24, roof - 5, GLASS, back=.32)
    door = on_side(s, [(1.5, 7), (1.06, 16), (1.06, 24), (1.42, roof - 4), (2.05, roof - 4), (2.05, 7)], 'none', stroke=shade(colour, .58), width=1)
    return out + door + wheels(s, .95, 3.65) + face(s) + mirrors(s)


# --- One for each model

def old_ambulance(s, colour, lights=(RED, BLUE)):
    return (van(s, WHITE, 40, RED) + windows(s, (1.15, 1.95), low=22, high=34, lean=.25)
        + s.on_left(0, 3.9, 34, path('M11,2 v17 M2,10.5 h18', stroke=RED, width=6, stroke_linecap='butt'))
        + ''.join(s.box(x, 1.5, .55, .5, 40, 46, light, shine=False) for x, light in zip((1.1, .55), lights)))


def bubble_van(s, colour):
    bubbles = ''.join(
        disc(round(x, 1), round(y, 1), r, '#dff6ff', width=1.3, fill_opacity=.85) + disc(round(x - r * .3, 1), round(y - r * .35, 1), r * .25, '#ffffff', 'none', 0)
        for (x, y), r in ((s.at(.9, 3.6, 47), 8), (s.at(1.5, 2.7, 52), 6), (s.at(.7, 2.1, 48), 5), (s.at(1.2, 4.2, 60), 4)))
    holes = ''.join(s.on_left(0, y, 29, disc(0, 0, r, GLASS, width=1.4) + path(f'M{-r * .5},{-r * .2} q2,-3 5,-3', stroke='#fff', width=1.3))
        for y, r in ((3.9, 5.5), (2.95, 5.5), (1.75, 6)))
    return van(s, colour, 40, WHITE, 14) + holes + bubbles


def shop(s, colour, goods=''):
    """A van that sells through its side."""
    inside = on_side(s, [(2.2, 18), (2.2, 34), (4.3, 34), (4.3, 18)], '#5a5478')
    awning = ''.join(polygon([s.at(0, y, 37), s.at(0, y + .35, 37), s.at(-.4, y + .35, 33), s.at(-.4, y, 33)], c, width=1)
        for y, c in ((2.18 + .35 * i, (WHITE, colour)[i % 2]) for i in range(6)))
    board = s.box(-.26, 2.15, .26, 2.2, 16.4, 19, shade(WOOD, 1.15), shine=False)
    return (van(s, mix(colour, '#ffffff', .45), 38, colour) + windows(s, (1.15, 1.85), low=21, high=33, lean=.25) + inside + goods + board + awning)


def ice_cream_van(s, colour):
    return shop(s, colour) + s.thing('🍦', 1.1, 2.6, 33, 42)


def camper(s, colour):
    over_cab = shell(s, 0, ACROSS, smooth((.35, 31, 0), (.45, 42, 5), (1.2, 45, 4), (LONG, 45, 6), (LONG, 31, 0)), WHITE)
    return (van(s, WHITE, 36, colour, 4, glass=False) + across(s, .66, 23, 31, GLASS, back=.2) + over_cab
        + on_side(s, [(.5, 34), (.52, 37), (LONG - .05, 37), (LONG - .05, 34)], colour, width=0, stroke='none')
        + windows(s, (1.1, 1.7), (2.0, 2.7), low=20, high=30, lean=.2) + on_side(s, [(3.2, 8), (3.2, 30), (4, 30), (4, 8)], shade(colour, 1.25))
        + on_side(s, [(3.35, 20), (3.35, 27), (3.85, 27), (3.85, 20)], GLASS, width=1)
        + s.box(.5, 2.4, 1.2, 1.5, 45, 50, WOOD) + s.thing('⛺', 1.1, 1.6, 43, 20))


def limousine(s, colour):
    colour = '#5b567e'
    body = shell(s, 0, ACROSS, smooth((0, 4, 0), (0, 16, 4), (1.1, 19, 3), (LONG - .3, 19, 4), (LONG, 14, 3), (LONG, 4, 0)), colour)
    cabin = shell(s, .2, ACROSS - .4, smooth((.95, 18, 0), (1.5, 31, 5), (LONG - .7, 31, 6), (LONG - .25, 18, 0)), colour)
    return (ground(s) + body + cabin + across(s, 1.02, 20, 29, GLASS, .35, 1.5, .4)
        + windows(s, (1.25, 1.95), (2.1, 2.8), (2.95, 3.75), low=20, high=28, x=.2, lean=.3)
        + on_side(s, [(.1, 11), (.1, 12.6), (LONG - .1, 12.6), (LONG - .1, 11)], GOLD, width=0, stroke='none')
        + wheels(s, .9, 3.75, r=7.6) + face(s, z=12, grille=GOLD) + s.thing('👑', 1.1, 2.6, 28, 20))


def roadster(s, colour):
    body = shell(s, 0, ACROSS, smooth((0, 4, 0), (0, 13, 5), (1.5, 20, 6), (3.3, 19, 3), (LONG, 21, 6), (LONG, 4, 0)), colour)
    seats = s.ground(.3, 1.75, 1.6, 1.5, '#5a4a55', 19.5) + ''.join(s.box(x, 2.7, .65, .4, 18, 29, '#fff3e0', shine=False) for x in (1.2, .4))
    shield = polygon([s.at(.25, 1.6, 20), s.at(1.95, 1.6, 20), s.at(1.85, 1.9, 30), s.at(.35, 1.9, 30)], GLASS, width=1.4, fill_opacity=.8)
    stripe = polygon([s.at(.9, .1, 14), s.at(1.3, .1, 14), s.at(1.3, 1.45, 20), s.at(.9, 1.45, 20)], '#ffffff', 'none', 0, fill_opacity=.85)
    return (ground(s) + body + seats + stripe + shield + wheels(s, .95, 3.7, r=8) + face(s, z=11)
        + s.on_left(0, 2.55, 17, disc(0, 4, 5.6, '#ffffff', width=1.1) + path('M0,1 v6', stroke=colour, width=2)))


def steam_coach(s, colour):
    cabin = s.box(.1, 2.6, 2, 1.9, 8, 40, '#8c3d4c') + s.box(-.1, 2.4, 2.4, 2.3, 40, 44, '#4a4768', shine=False)
    boiler = shell(s, .35, 1.5, smooth((.1, 9, 0), (.1, 27, 2), (2.6, 27, 0), (2.6, 9, 0)), '#4f6f8f')
    bands = ''.join(on_side(s, [(y, 9), (y, 27), (y + .12, 27), (y + .12, 9)], GOLD, .35, width=.9) for y in (.7, 1.5, 2.2))
    smoke = ''.join(disc(round(x, 1), round(y, 1), r, '#ffffff', width=1.3) for (x, y), r in ((s.at(1.1, 1.3, 58), 7), (s.at(1.2, 2, 67), 5)))
    return (ground(s) + s.box(0, 0, ACROSS, LONG, 5, 9, '#4a4768', shine=False) + cabin
        + s.on_left(.1, 4.3, 35, plate(3, 0, 10, 13, 4, GLASS, width=1.3) + plate(16, 0, 10, 13, 4, GLASS, width=1.3)) + boiler + bands
        + s.on_right(.35, .1, 20, disc(12, 2, 8, '#5f5a80', width=1.4) + disc(12, 2, 3.6, LAMP, width=1.1)) + s.tube(1.1, .75, 5, 27, 44, '#4a4768')
        + smoke + wheels(s, .75, r=7) + wheels(s, 1.85, r=7) + wheels(s, 3.6, r=10.5))


def fire_engine(s, colour):
    cabin = shell(s, 0, ACROSS, smooth((0, 5, 0), (0, 18, 2), (.15, 38, 5), (1.55, 38, 4), (1.55, 5, 0)), RED)
    back = s.box(0, 1.65, ACROSS, LONG - 1.65, 5, 30, RED)
    ladder = ''.join(line([s.at(x, .5, 48), s.at(x, LONG + .1, 40)], 4.6) + line([s.at(x, .5, 48), s.at(x, LONG + .1, 40)], 2.2, METAL) for x in (1.45, .75))
    rungs = ''.join(line([s.at(.75, y, 48 - (y - .5) * 1.9), s.at(1.45, y, 48 - (y - .5) * 1.9)], 2, METAL) for y in (.8, 1.5, 2.2, 2.9, 3.6, 4.3))
    return (ground(s) + back + s.on_left(0, 4.5, 25, ''.join(plate(2 + i * 14, 0, 12, 12, 1, METAL, width=1.2) + path(f'M{4 + i * 14},4 h8 M{4 + i * 14},8 h8', width=1) for i in range(3)))
        + cabin + windows(s, (.25, 1.3), low=21, high=33, lean=.05) + across(s, .05, 20, 34, GLASS, back=.08)
        + s.box(.6, 3.6, 1, .6, 30, 41, METAL, shine=False) + ladder + rungs + s.box(.3, .5, .5, .5, 38, 43, BLUE, shine=False)
        + on_side(s, [(.02, 12), (.02, 15), (LONG, 15), (LONG, 12)], WHITE, width=0, stroke='none') + wheels(s, .85, 3.6) + face(s, z=14))


def moonmobile(s, colour):
    px, py = s.at(1.1, 2.3, 34)
    moon = (f'<g transform="translate({px:.0f},{py:.0f}) rotate(24)">'
        + path('M-30,-18 A36,36 0 1,0 34,2 A27,27 0 1,1 -30,-18Z', GOLD, width=2) + path('M-28,-2 A30,30 0 0,0 8,26', stroke='#ffffff', width=2.4, stroke_opacity=.6)
        + disc(-16, 16, 4, shade(GOLD, .86), width=1) + disc(6, 27, 2.6, shade(GOLD, .86), width=1) + '</g>')
    stars = ''.join(polygon(star_points(round(x, 1), round(y, 1), r, .5), '#fff3b0', width=1.1) for (x, y), r in ((s.at(.4, 4.3, 54), 6), (s.at(1.9, 1.3, 50), 5)))
    base = shell(s, 0, ACROSS, smooth((0, 5, 0), (0, 13, 5), (1, 17, 4), (LONG - .5, 17, 6), (LONG, 12, 3), (LONG, 5, 0)), '#7d6fc4')
    return ground(s) + base + moon + stars + wheels(s, .95, 3.65) + face(s, z=10)


def hovercraft(s, colour):
    skirt = shell(s, -.1, ACROSS + .2, smooth((-.1, 1, 0), (-.2, 9, 5), (.2, 13, 3), (LONG, 13, 4), (LONG + .1, 1, 0)), '#5f5a80')
    cabin = shell(s, .3, 1.6, smooth((.9, 14, 0), (1.5, 32, 6), (3.1, 32, 6), (3.3, 14, 0)), TEAL)
    fan = ''.join(f'<g transform="translate({x:.0f},{y:.0f}) scale(.86,1)">' + disc(0, 0, 15, '#e9f6fb', width=2.6)
        + ''.join(path('M0,0 q7,-5 3,-13 q-6,4 -3,13Z', ORANGE, width=1.1, transform=f'rotate({a})') for a in (0, 120, 240)) + disc(0, 0, 3, METAL, width=1.2) + '</g>'
        for x, y in (s.at(1.1, 4.1, 32),))
    return (ground(s) + ''.join(oval(round(x, 1), round(y, 1), 10, 4, '#dff2fd', OUTLINE, 1, fill_opacity=.7) for x, y in (s.at(-.2, 4.5), s.at(2.4, .1))) + skirt
        + s.ground(.05, .15, ACROSS - .1, LONG - .3, '#f2f5fa', 13) + fan + cabin + across(s, .98, 16, 29, GLASS, .42, 1.36, .42)
        + windows(s, (1.3, 2.1), (2.25, 3), low=18, high=28, x=.3, lean=.3))


def rocket_car(s, colour):
    tail = s.at(1.1, LONG + .5, 20)
    fire = ''.join(oval(round(tail[0], 1), round(tail[1], 1), a, b, c, OUTLINE, w) for a, b, c, w in ((13, 9, ORANGE, 1.5), (8, 5.4, GOLD, 0)))
    tube = shell(s, .3, 1.6, smooth((-.1, 15, 0), (.5, 28, 12), (1.7, 33, 8), (3.9, 33, 8), (LONG, 25, 4), (LONG, 9, 4), (1, 8, 8), (-.1, 15, 0)), WHITE)
    nose = shell(s, .3, 1.6, smooth((-.1, 15, 0), (.4, 26, 8), (1.05, 30.5, 0), (1.05, 8, 0)), RED)
    fin = lambda x: polygon([s.at(x, 3.3, 32), s.at(x, 4.3, 50), s.at(x, 4.9, 50), s.at(x, 4.6, 26)], RED, width=1.5)
    return (ground(s) + fire + fin(1.9) + tube + nose + fin(1.1) + fin(.3)
        + s.on_left(.3, 3, 25, disc(0, 0, 5.4, GLASS, width=1.7)) + s.on_left(.3, 2.1, 25, disc(0, 0, 5.4, GLASS, width=1.7))
        + s.on_left(.3, 4.1, 15, path('M0,0 h44', stroke=BLUE, width=3)) + wheels(s, .95, 3.75, r=7, x=.1))


def flying_carpet(s, colour):
    wave = [(LONG * i / 14, 19 + 3.4 * sin(i / 14 * 3 * pi)) for i in range(15)]
    near, far = ([s.at(x, y, z) for y, z in wave] for x in (0, ACROSS))
    rug = polygon(near + far[::-1], '#c8477a', width=1.8)
    inner = [[s.at(x, y, z) for y, z in wave[1:-1]] for x in (.3, ACROSS - .3)]
    border = polygon(inner[0] + inner[1][::-1], '#7f4fb0', GOLD, 2.2)
    tassels = ''.join(line([s.at(x, y, z), s.at(x, y + d, z - 6)], 1.8, GOLD) for x in (.1, .5, .9, 1.3, 1.7, 2.1) for y, z, d in ((0, 19, -.12),))
    hem = line([(x, y + 2) for x, y in near], 3, GOLD)
    return (s.ground(.2, .2, ACROSS - .4, LONG - .4, SHADOW, stroke='none', width=0, fill_opacity=.2) + rug + hem + border + tassels
        + s.box(.55, 2.9, 1.1, .9, 20, 27, TEAL) + s.thing('🧞', 1.1, 1.7, 18, 44)
        + ''.join(polygon(star_points(round(x, 1), round(y, 1), 4, .4, 4), '#fff3b0', width=1) for x, y in (s.at(-.3, 3.6, 30), s.at(2.3, 3.6, 34))))


MODELS = {101: old_ambulance, 102: bubble_van, 103: ice_cream_van, 104: camper, 105: limousine, 106: roadster, 107: steam_coach, 108: fire_engine,
    109: moonmobile, 110: hovercraft, 111: rocket_car, 112: flying_carpet}
COLOURS = {102: (GEM, PINK, GREEN, AMBER), 103: (PINK, BLUE, GREEN, AMBER), 104: (ORANGE, TEAL, VIOLET, RED), 106: (RED, BLUE, GOLD, GREEN, VIOLET)}

for row in table('res/data/vehicle.tsv'):
    model, colour = divmod(int(row['id']), 10)
    picture(f'vehicles/vehicle_{row["id"]}', WIDE, HIGH,
        lambda model=model, colour=colour: MODELS[model](space(), COLOURS.get(model, (RED,))[colour - 1]))


# --- The place of a car: free, or kept for one that is away

def cone():
    return (oval(24, 43, 20, 6, SHADOW, fill_opacity=.22) + polygon([(6, 38), (24, 30), (42, 38), (24, 46)], shade(ORANGE, .9), width=1.8)
        + path('M14,37 L21,7 Q24,4 27,7 L34,37 Q24,43 14,37Z', ORANGE, width=1.8) + path('M17,25 Q24,29 31,25 L29,17 Q24,20 19,17Z', WHITE, width=1.2))


def free_place(guest=''):
    """As large as the card of a car, whose outline is on the ground: asphalt before a hedge."""
    wide, high, asphalt, kerb = 158, 210, '#c9c7d6', 74
    worn = ''.join(oval(x, y, r, r * .6, shade(asphalt, .95)) for x, y, r in ((44, 160, 15), (112, 100, 11), (104, 176, 9)))
    hedge = (plate(-5, 0, wide + 10, kerb, 0, '#bfe8f8', 'none', 0) + plate(-5, 44, wide + 10, kerb - 44, 0, '#aed982', 'none', 0)
        + green.at(26, 66, green.broad_tree('#7cc96a'), .8) + green.at(134, 66, green.round_tree('#f2a6bd'), .8) + green.at(60, 68, green.bush('#86cc6c', RED), .8)
        + green.at(102, 68, green.bush('#7cc96a', GOLD), .8) + plate(-5, kerb - 6, wide + 10, 8, 0, '#ffffff', width=1.6))
    sign = plate(wide / 2 - 2.5, 40, 5, 30, 0, METAL, width=1.6) + plate(wide / 2 - 17, 10, 34, 34, 8, BLUE, width=2) + words(wide / 2, 37, 'P', 28, WHITE)
    return (plate(1.4, 3, wide - 2.8, high - 4.6, 15, shade(asphalt, .76), width=2)
        + framed(wide, high - 4, 15, plate(0, 0, wide, high, 0, asphalt, 'none', 0) + worn + hedge + sign + path(f'M14,{high - 14} V90 M{wide - 14},{high - 14} V90', stroke=WHITE, width=5))
        + path('M34,142 V128 Q34,118 46,117 L56,98 Q59,92 66,92 H94 Q101,92 105,98 L115,117 Q125,119 125,128 V142Z M57,116 L64,101 H76 V116Z M84,116 V101 H95 L104,116Z', stroke=WHITE, width=3.4,
            stroke_dasharray='7 6') + ''.join(disc(x, 144, 10, asphalt, WHITE, 3.4) for x in (55, 105)) + guest)


def sleeping_cat():
    """It has found the warmest place: curled up, its tail around it."""
    body = path('M46,132 Q40,98 78,96 Q118,96 116,128 Q114,142 82,142 Q50,142 46,132Z', '#f6a860', width=2.4)
    stripes = path('M84,97 q3,8 0,14 M96,100 q3,7 0,12 M107,107 q1,6 -3,10', stroke='#d9823c', width=3.4)
    tail = path('M112,130 Q104,146 74,141', width=13) + path('M112,130 Q104,146 74,141', stroke='#f6a860', width=8.6) + path('M80,141.6 L74,141', stroke=WHITE, width=8.6)
    head = (path('M38,112 L40,94 L52,102 H62 L75,95 L75,113 Q76,132 56,132 Q37,131 38,112Z', '#f9b877', width=2.4) + oval(56, 124, 9, 5.6, WHITE)
        + path('M43,116 q4,4 8,0 M61,116 q4,4 8,0', width=2) + path('M54,121 h4 l-2,2.4Z', '#ef8fa6', width=1.2))
    return oval(80, 141, 40, 7, SHADOW, fill_opacity=.2) + body + stripes + tail + head + glyph('💤', 112, 80, 26)


picture('vehicles/vehicles_cone', 48, 50, cone())
picture('vehicles/vehicles_space_empty', 158, 210, free_place())
picture('vehicles/vehicles_space_cat', 158, 210, free_place(sleeping_cat()))
