"""The summer event: the beach from which its patients come, and the star that counts what they bring."""
from math import pi, sin

from studio.easel import picture, sheet
from studio.figure import Look, Pose, figure, shadow
from studio.green import at
from studio.ink import BLUE, GOLD, ORANGE, PINK, RED, disc, fall, glyph, path, plate, polygon, shade, star_points

WIDE, HIGH = 840, 252
SAND = '#ffe6a8'


def parasol(colour):
    """Around the foot of its pole."""
    cloth = path('M-46,-74 Q-40,-112 0,-114 Q40,-112 46,-74 Q36,-80 28,-74 Q18,-81 9,-75 Q0,-81 -9,-75 Q-18,-81 -28,-74 Q-36,-80 -46,-74Z', colour, width=2.4)
    stripes = ''.join(path(d, '#ffffff', 'none', 0) for d in ('M-28,-76 Q-26,-104 -2,-112 Q-12,-98 -10,-77 Q-18,-82 -28,-76Z', 'M28,-76 Q26,-104 2,-112 Q12,-98 10,-77 Q18,-82 28,-76Z'))
    return path('M0,0 V-110', width=6) + path('M0,-1 V-108', stroke='#fff6ea', width=2.6) + cloth + stripes + disc(0, -115, 3.6, GOLD, width=1.8)


def towel(colour):
    return path('M-44,-9 L30,-9 L44,7 L-30,7Z', colour, width=1.8) + path('M-30,-9 L-16,7 M16,-9 L30,7', stroke='#ffffff', width=4)


# Ten guests, each with what the holidays have done to them.
GUESTS = (
    (Look('bare', '#ef5b6c', '#5b8fd8', skin='#ff9c8f', cut='short', wears=('hat:👒',), mood='sad'), Pose()),
    (Look('frock', '#ffd257', '#ffd257', skin='#ffe4c8', hair='#b0552f', cut='pigtails', wears=('over:🐝', 'spots')), Pose(mood='scared', hands=((8, 22), (8, 22)))),
    (Look('casual', '#8fe0d0', '#6b7fa8', skin='#a9dc94', hair='#3a2d2d', cut='curls', holds='🍦', mood='ill'), Pose(hands=((8, 14), (0, 0)))),
    (Look('bare', '#58b7b0', '#58b7b0', skin='#c98f66', hair='#2f2b45', cut='spikes', wears=('hat:🤿', 'bandage')), Pose()),
    (Look('frock', '#ef8fa6', '#ef8fa6', skin='#a06a48', hair='#3a2d2d', cut='bun', wears=('glasses', 'thermometer'), mood='ill'), Pose()),
    (Look('casual', '#ff9e64', '#ffffff', skin='#ffe4c8', hair='#e2c044', cut='part', wears=('chest:🦀',)), Pose(mood='scared', hands=((14, 20), (14, 20)))),
    (Look('bare', '#86cc6c', '#86cc6c', skin='#ff9c8f', cut='bald', wears=('moustache', 'over:🔥')), Pose()),
    (Look('frock', '#b79be0', '#b79be0', skin='#f7cfa4', hair='#7a4a3a', cut='long', wears=('hat:🪼',)), Pose(mood='sad')),
    (Look('casual', '#64b5f0', '#f5e0b0', skin='#e8b488', hair='#5a3f2e', cut='curls', wears=('plaster', 'spots'), holds='🏐', mood='sad'), Pose(hands=((8, 10), (0, 0)))),
    (Look('hoodie', '#ffd257', '#5d7f9e', skin='#ffdcb8', hair='#b0552f', cut='bob', head='🥥', mood='calm'), Pose()),
)


def beach():
    sky = f'<defs>{fall("sky", "#8fd8f5", "#e6f7fb")}{fall("sea", "#5fc3e8", "#9fe3ee")}</defs>' + plate(0, 0, WIDE, HIGH, 14, 'url(#sky)', 'none', 0)
    sun = ''.join(disc(120, 44, r, '#fff3b0', 'none', 0, fill_opacity=o) for r, o in ((44, .35), (34, .5))) + disc(120, 44, 24, GOLD, width=2)
    clouds = ''.join(disc(x + dx * r, y - up * r, r * size, '#ffffff', 'none', 0, fill_opacity=.85) for x, y, r in ((300, 42, 16), (560, 30, 12), (720, 52, 18))
        for dx, up, size in ((-1, 0, .7), (0, .35, 1), (1.1, 0, .8)))
    sea = (plate(0, 84, WIDE, 60, 0, 'url(#sea)', 'none', 0) + path(f'M0,84 H{WIDE}', stroke='#3f9fcf', width=1.6)
        + ''.join(path(f'M{x},{y} q8,-5 16,0 t16,0', stroke='#ffffff', width=2.2, stroke_opacity=.8) for x, y in ((60, 100), (210, 112), (330, 98), (470, 110), (640, 100), (760, 114)))
        + at(250, 92, glyph('⛵', 0, -10, 34)) + at(590, 96, glyph('🦈', 0, -2, 24)))
    sand = (path(f'M0,140 Q110,126 230,138 T460,134 T690,140 T{WIDE},132 V{HIGH - 14} Q{WIDE},{HIGH} {WIDE - 14},{HIGH} H14 Q0,{HIGH} 0,{HIGH - 14}Z', SAND, '#ffffff', 5)
        + ''.join(disc(x, y, 1.5, shade(SAND, .86), 'none', 0) for x, y in ((40, 180), (130, 236), (222, 160), (318, 240), (402, 168), (520, 242), (610, 160), (705, 238), (790, 176))))
    things = (at(52, 226, glyph('🌴', 0, -56, 130)) + at(794, 222, glyph('🌴', 0, -50, 118, mirror=True)) + at(196, 184, parasol(RED), .95) + at(642, 184, parasol(BLUE), .95)
        + at(420, 172, parasol(ORANGE), .8))
    people = []
    for i, (look, pose) in enumerate(GUESTS):
        x, y = 126 + i * 65, 206 if i % 2 else 236
        people.append((y, at(x, y, towel((PINK, BLUE, '#8fe0d0', ORANGE, '#b79be0')[i % 5]), .62) + at(x, y, shadow(12) + figure(look, pose), 1.28)))
    shells = at(96, 240, glyph('🐚', 0, 0, 17)) + at(744, 242, glyph('🦀', 0, -2, 22)) + at(700, 160, glyph('🐚', 0, 0, 13))
    return sky + sun + clouds + sea + sand + things + ''.join(drawing for _, drawing in sorted(people)) + shells


picture('summer/beach', WIDE, HIGH, beach)
# The same ten, for what becomes of each.
for i, (look, pose) in enumerate(GUESTS):
    picture(f'summer/guest_{i + 1}', 60, 60, lambda look=look, pose=pose: at(30, 75, figure(look, pose), 1.02))


# --- What a cure brings: a star on holiday
def star(face):
    return (polygon(star_points(0, 1, 24, .56), shade(GOLD, .78), width=3.4) + polygon(star_points(0, -1, 23, .56), GOLD, shade(GOLD, .78), 1)
        + path('M-1.5,-17 L-4.6,-9.6', stroke='#ffffff', width=2.8, stroke_opacity=.8) + face)


def sunglasses():
    return path('M-13,-4 H13', width=2.6) + ''.join(path(f'M{x - 5.6},-5.4 H{x + 5.6} Q{x + 5.6},3.4 {x},3.4 Q{x - 5.6},3.4 {x - 5.6},-5.4Z', '#43405e', width=1.4)
        + path(f'M{x - 3},-3 l2.6,3.4', stroke='#9fd3f0', width=1.5) for x in (-6.4, 6.4))


picture('summer/summer_star', 52, 52, lambda: at(26, 27, star(sunglasses() + path('M-4,8 Q0,11.4 4.4,7.4', width=1.9))))
# It dances beside the guests.
sheet('summer/summer_star', lambda: [(f'summer_star_{i + 1:04}', 52, 52, f'<g transform="translate(26,{28 - 2 * abs(sin(i / 4 * pi)):.1f}) '
    f'rotate({11 * sin(i / 4 * pi):.1f}) scale(.92)">{star(sunglasses() + path("M-4,8 Q0,11.4 4.4,7.4", width=1.9))}</g>') for i in range(8)])
# With room for its number.
picture('summer/level', 128, 128, lambda: at(64, 67, star(at(0, -3.4, sunglasses(), .8)), 2.46))


# --- Whatever a guest may have caught
picture('summer/trait', 46, 46, lambda: at(23, 23, glyph('🦠', 0, 0, 36)))


# --- The board over the hospital while a run goes on: sky, sea and sand
def board():
    clip = '<clipPath id="c"><rect x="4" y="4" width="412" height="74" rx="15"/></clipPath>'
    waves = path('M0,62 Q52,54 105,62 T210,62 T315,62 T420,62 V84 H0Z', '#bfe9f5', 'none', 0) + path('M0,70 Q60,63 120,70 T240,70 T360,70 T480,70 V84 H0Z', SAND, '#ffffff', 2.4)
    return plate(2, 2, 416, 80, 17, shade('#ffffff', .8), width=2.6) + plate(2, 2, 416, 76, 17, '#f2fbff', width=2.6) + clip + f'<g clip-path="url(#c)">{waves}</g>' + plate(2, 2, 416, 76, 17, 'none', width=2.6)


picture('summer/s_bg', 420, 84, board)
