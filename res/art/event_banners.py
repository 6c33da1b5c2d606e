"""What stands over the shop of each event of the year: its season at a glance, 840 by 160 points."""
from math import cos, sin

from daily import floating
from people import look_of
from studio.animals import rabbit
from studio.easel import picture
from studio.figure import Look, Pose, figure
from studio.green import broad_tree, fir, flowers, round_tree
from studio.ink import (AMBER, GEM, GOLD, GREEN, ORANGE, PINK, RED, TEAL, VIOLET, disc, fall, glyph, group, oval, path, plate,
    polygon, shade, star_points)

# The scenes are drawn from below their sky, of which there is so much more.
WIDE, HIGH, ABOVE = 840, 132, 28


def sky(*colours):
    return fall('sky', *colours) + plate(0, -ABOVE, WIDE, HIGH + ABOVE, 0, 'url(#sky)', 'none', 0)


def hill(colour, high, wave, shift, edge=None):
    """A line of hills; `high` is how far below the top it stands."""
    tops = ' '.join(f'L{x},{high + wave * sin(x / 95 + shift):.1f}' for x in range(0, WIDE + 21, 20))
    return path(f'M0,{HIGH + 4} {tops} L{WIDE},{HIGH + 4}Z', colour, edge or shade(colour, .8), 1.8)


def put(drawing, x, y, size=1.0, turn=0):
    return group(drawing, transform=f'translate({x},{y}) scale({size})' + (f' rotate({turn})' if turn else ''))


def person(model, x, y, size=1.0, mood='happy'):
    return put(figure(look_of(model), Pose(mood=mood)), x, y, size)


def string(colours, drop=26, every=30, hang=lambda colour, i: disc(0, 8, 5, colour, width=1.5)):
    """Something on a line that hangs in bows from edge to edge."""
    bow, parts = 210, []
    for start in range(0, WIDE, bow):
        parts.append(path(f'M{start},0 Q{start + bow / 2},{drop * 2} {start + bow},0', stroke='#43405e', width=1.8))
    for i, x in enumerate(range(16, WIDE, every)):
        t = (x % bow) / bow
        parts.append(put(hang(colours[i % len(colours)], i), x, drop * 4 * t * (1 - t) - 2))
    return put(''.join(parts), 0, -ABOVE)


def specks(count, colour, size, low=HIGH):
    return ''.join(disc((i * 137 + i * i * 11) % WIDE, (i * 53 + i * i * 7) % (low + ABOVE) - ABOVE, size * (.6 + (i % 3) * .35), colour, 'none', 0)
        for i in range(count))


def bulb(colour, _):
    return oval(0, 8, 9, 11, colour, fill_opacity=.28) + oval(0, 8, 4.4, 6.4, colour, shade(colour, .6), 1.4) + plate(-2.4, -1, 4.8, 4, 1, '#6b6784', 'none', 0)


def pennant(colour, _):
    return polygon([(-11, -2), (11, -2), (0, 18)], colour, width=1.5)


FATHER_CHRISTMAS = Look(coat=RED, legs=RED, skin='#ffe4c8', hair='#ffffff', wears=('beard', 'gnome'), build='broad')


def christmas():
    tree = fir('#3f9a68', snow=True)
    presents = ''.join(glyph('🎁', x, y, size) for x, y, size in ((378, 112, 26), (462, 114, 24), (402, 118, 19)))
    tree_lights = ''.join(disc(420 + dx, y, 3.4, colour, shade(colour, .6), 1.1)
        for dx, y, colour in ((-9, 58, GOLD), (8, 66, RED), (-16, 80, GEM), (2, 84, GOLD), (18, 90, RED), (-22, 100, RED), (-4, 104, GEM), (14, 108, GOLD)))
    return (sky('#3d4a8f', '#7f7ec4', '#f4c9c4') + specks(60, '#ffffff', 1.5, 90) + glyph('🌙', 636, 30, 34)
        + hill('#cfdcf4', 78, 10, 1) + ''.join(put(tree, x, y, size) for x, y, size in
            ((60, 104, .62), (120, 96, .5), (236, 98, .56), (560, 98, .5), (620, 104, .64), (760, 98, .56)))
        + hill('#f3f7ff', 98, 6, 3, '#b9c8e6') + put(tree, 420, 124, 1.28) + tree_lights + polygon(star_points(420, 31, 12), GOLD, width=1.8)
        + presents + glyph('⛄', 512, 98, 44) + person(3001, 330, 124, .92) + person(4001, 292, 126, .86)
        + put(figure(FATHER_CHRISTMAS, Pose(mood='happy')), 566, 126, .98) + string((RED, GOLD, GREEN, GEM), 12, 26, bulb) + specks(46, '#ffffff', 2.1))


def easter():
    """The rabbits stand at the left: at the right the window shows four kinds of eggs."""
    eggs = ''.join(oval(x, y, 8, 10.4, colour, shade(colour, .6), 1.6) + path(f'M{x - 6.6},{y} q3.3,-4 6.6,0 t6.6,0', stroke='#ffffff', width=2)
        for x, y, colour in ((192, 112, RED), (260, 118, GEM), (276, 116, GOLD)))
    blooms = ''.join(put(flowers(colours), x, y, .9) for x, y, colours in
        ((168, 122, (PINK, GOLD)), (216, 116, ('#ffffff', GOLD)), (560, 72, (VIOLET, PINK)), (700, 70, (GOLD, RED)), (480, 78, ('#ffffff', PINK))))
    return (sky('#8fd4f4', '#d9f2f5', '#fdf6d8') + glyph('☁️', 120, 20, 44) + glyph('☁️', 560, 16, 52) + glyph('🌤️', 700, 14, 44)
        + hill('#b9e08c', 62, 7, 0) + put(broad_tree('#8fcf7a', PINK), 60, 84, .7) + put(broad_tree('#f6b8cf'), 770, 80, .8)
        + put(round_tree('#f6b8cf'), 640, 72, .7) + put(round_tree('#8fcf7a'), 520, 72, .6) + hill('#9bd477', 88, 5, 2) + blooms + eggs
        + put(rabbit(glad=True), 318, 122, 1.7) + put(group(rabbit(), transform='scale(-1,1)'), 232, 118, 1.1) + put(rabbit(), 590, 84, .72)
        + glyph('🧺', 362, 106, 38) + glyph('🦋', 268, 42, 22) + glyph('🦋', 400, 36, 18, 20) + string((PINK, GOLD, GEM, GREEN), 10, 30, pennant))


def lantern(colour, _):
    return (path('M0,-2 V4', width=1.6) + oval(0, 14, 18, 16, GOLD, fill_opacity=.25) + oval(0, 14, 10.5, 9.5, colour, width=1.6)
        + path('M-4,5.5 Q-7,14 -4,22.5 M4,5.5 Q7,14 4,22.5', stroke=shade(colour, .7), width=1.2) + plate(-5, 3, 10, 3.4, 1, GOLD, width=1.1)
        + plate(-5, 22, 10, 3.4, 1, GOLD, width=1.1) + path('M0,25 V33', stroke=GOLD, width=2.2))


def mid_autumn():
    moon = disc(420, 62, 66, '#ffe9a3', 'none', 0, fill_opacity=.25) + disc(420, 62, 49, '#ffedb8', '#e2b45e', 2) + ''.join(
        disc(x, y, r, '#f5d78c', 'none', 0) for x, y, r in ((398, 46, 9), (442, 40, 6), (446, 74, 10), (404, 82, 5)))
    clouds = ''.join(path(f'M{x},{y} h{w} a9,9 0 0 0 -8,-14 a14,14 0 0 0 -26,-6 a12,12 0 0 0 -20,8 a8,8 0 0 0 -8,12Z', '#7f86c9', 'none', 0)
        for x, y, w in ((150, 62, 54), (560, 48, 58), (676, 70, 50), (250, 40, 52)))
    return (sky('#2f3a78', '#5a5fae', '#c98fb4') + specks(70, '#fff6cf', 1.1, 96) + moon + clouds + hill('#4d5596', 96, 8, 2)
        + put(broad_tree('#5b8f6b', GOLD), 232, 116, .86) + put(broad_tree('#5b8f6b', GOLD), 628, 118, .9) + hill('#6c74b4', 112, 4, 0)
        + put(rabbit(glad=True), 392, 122, 1.4) + put(group(rabbit(glad=True), transform='scale(-1,1)'), 452, 122, 1.4)
        + glyph('🥮', 422, 116, 26) + person(3002, 318, 126, .9) + person(4002, 528, 126, .9) + glyph('🍵', 492, 118, 18) + glyph('🥮', 356, 120, 20)
        + string((RED, ORANGE, RED, AMBER), 6, 70, lantern))


def party():
    balloons = ''.join(path(f'M{x},{y + 14} q{6 if i % 2 else -6},16 0,34', width=1.4) + oval(x, y, 12, 15, colour, width=1.8)
        + path(f'M{x - 5},{y - 7} q-3,4 -2,8', stroke='#ffffff', width=2.4)
        for i, (x, y, colour) in enumerate(((212, 58, RED), (238, 44, GOLD), (262, 62, GEM), (586, 60, PINK), (612, 44, GREEN), (638, 62, VIOLET))))
    bits = ''.join(plate((i * 97) % WIDE, (i * 61 + i * i * 7) % 100, 6, 3.4, 1, (GOLD, PINK, GEM, GREEN, RED, VIOLET)[i % 6], 'none', 0,
        transform=f'rotate({i * 47} {(i * 97) % WIDE} {(i * 61 + i * i * 7) % 100})') for i in range(70))
    table = plate(366, 100, 112, 40, 4, '#fffaf0', width=2) + path('M366,108 q14,12 28,0 t28,0 t28,0 t28,0', PINK, width=1.8)
    return (sky('#b79be0', '#f2b6cf', '#ffe3b8') + bits + hill('#f7d0a4', 110, 3, 0) + balloons
        + person(5001, 300, 126, .96) + person(3001, 340, 126, 1) + person(4001, 506, 126, .98) + person(3003, 544, 126, .96)
        + table + glyph('🎂', 422, 76, 58) + glyph('🎁', 176, 114, 30) + glyph('🎁', 676, 112, 32) + glyph('🎉', 118, 52, 34) + glyph('🎈', 742, 60, 34)
        + string((RED, GOLD, GEM, GREEN, VIOLET), 12, 30, pennant))


def summer():
    sea = path(f'M0,72 H{WIDE} V{HIGH} H0Z', '#5fc3e4', '#3f9fc6', 1.6) + ''.join(
        path(f'M{x},{y} q9,-5 18,0 t18,0', stroke='#e6fbff', width=2.4) for x, y in ((40, 84), (170, 90), (300, 82), (520, 86), (640, 80), (760, 90)))
    return (sky('#6cc7f2', '#bdeaf7', '#fff2c9') + disc(690, 36, 38, '#fff3b0', 'none', 0, fill_opacity=.5) + disc(690, 36, 23, GOLD, width=2)
        + glyph('☁️', 130, 32, 46) + glyph('☁️', 520, 28, 40) + sea + glyph('⛵', 566, 64, 30) + glyph('🐬', 244, 78, 30) + hill('#fbe2a6', 102, 5, 1)
        + glyph('🌴', 334, 68, 88) + glyph('⛱️', 480, 84, 66) + person(3001, 410, 126, 1) + person(4001, 440, 126, .96) + glyph('🥥', 370, 118, 20)
        + glyph('🐚', 524, 120, 18) + glyph('🦀', 300, 120, 22) + string((ORANGE, GOLD, TEAL, PINK), 9, 30, pennant))


def red_packets():
    bursts = ''.join(''.join(path(f'M{x},{y} m{9 * cos(a):.1f},{9 * sin(a):.1f} l{r * cos(a):.1f},{r * sin(a):.1f}', stroke=colour, width=2.6)
        for a in (i * .5236 for i in range(12))) + disc(x, y, 3, '#fff6cf', 'none', 0)
        for x, y, r, colour in ((150, 40, 17, GOLD), (250, 66, 12, PINK), (600, 58, 13, GEM), (700, 38, 18, GOLD)))
    packets = ''.join(glyph('🧧', x, y, size, turn) for x, y, size, turn in
        ((420, 66, 66, 0), (368, 88, 34, -16), (472, 88, 34, 16), (226, 114, 26, -10), (616, 114, 26, 10)))
    return (sky('#5a2a5e', '#b8434f', '#f2a765') + specks(60, '#ffe9a3', 1.2, 90) + bursts + hill('#8f3145', 92, 8, 2)
        + hill('#b04a4e', 110, 4, 0) + person(3002, 306, 126, .94) + person(4001, 272, 126, .9) + person(3001, 534, 126, .94)
        + person(5001, 568, 126, .92) + packets + glyph('🍊', 392, 118, 20) + glyph('🍊', 450, 118, 20) + string((RED, ORANGE, RED, AMBER), 6, 70, lantern))


for name, draw in (('christmas', christmas), ('easter', easter), ('mid_autumn', mid_autumn), ('party', party), ('summer', summer),
    ('red_packets', red_packets)):
    picture(f'event/{name}_banner', WIDE, HIGH + ABOVE, lambda draw=draw: put(draw(), 0, ABOVE))

# Over the place of another event, while what this one brought can still be spent.
SIGNS = {'christmas': '🧦', 'easter': '🥚', 'mid_autumn': '🥮', 'party': '🎂', 'summer': '⛱️', 'red_packets': '🧧'}
for name, sign in SIGNS.items():
    # What a red packet brings is the player's at once.
    if name != 'red_packets':
        picture(f'event/{name}_waits', 64, 70, floating(glyph(sign, 32, 29, 32)))
    # On the button that leads there.
    picture(f'event/{name}_icon', 44, 44, glyph(sign, 22, 22, 38))

# One of each colour, and the ticket that a party point is.
picture('event/eggs', 52, 44, ''.join(group(oval(0, 0, 8.6, 11.4, colour, width=1.7) + path('M-7,1 q3.5,-4 7,0 t7,0', stroke='#ffffff', width=2),
    transform=f'translate({x},{y}) rotate({turn})') for x, y, colour, turn in
    ((13, 20, GREEN, -14), (39, 20, GEM, 14), (20, 28, RED, -5), (33, 28, GOLD, 6))))
picture('event/party_ticket', 52, 52, group(path('M4,15 H48 V23 a4,4 0 0 0 0,8 V39 H4 V31 a4,4 0 0 0 0,-8Z', PINK, width=2)
    + path('M15,17 V37', stroke='#ffffff', width=2, stroke_dasharray='2 4') + polygon(star_points(31, 27.6, 9.4), GOLD, width=1.6),
    transform='rotate(-10 26 26)'))
picture('easter/bunny_caught', 90, 90, put(rabbit(glad=True), 46, 84, 1.34))
