"""Coins and crystals for gems: the larger the pack, the more of them."""
from math import cos, radians, sin

from studio.easel import picture
from studio.ink import GOLD, GREEN, OUTLINE, PINK, RED, WOOD, disc, group, oval, path, plate, polygon, shade, star_points, tag
from studio.valuables import coin, crystal, star


def stack(x, foot, high):
    """Bright on the side of the light; thin lines tell the coins apart."""
    top = foot - 5.4 * high
    side = f'M{x - 17},{top} V{foot} a17,7 0 0 0 34,0 V{top}Z'
    rims = ''.join(path(f'M{x - 16},{foot - 5.4 * i:.1f} a16,6.6 0 0 0 32,0', stroke='#e09a28', width=1.5) for i in range(1, high))
    return (path(side, '#ffc145', width=2) + path(f'M{x + 4},{foot + 6.4} a13,6 0 0 0 12,-6.4 V{top} h-12Z', '#ffdf86', 'none', 0) + rims
        + path(side, width=2) + oval(x, top, 17, 7, GOLD, OUTLINE, 2) + oval(x, top, 11.5, 4.2, '#ffeaa0', '#e7ab3a', 1.2)
        + path(f'M{x - 4.5},{top} h9 M{x},{top - 2.2} v4.4', stroke='#ffffff', width=2.2))


# Where each stack stands and how high it is: those behind come first.
PACKS = (
    ((62, 50, 2), (98, 54, 3)),
    ((80, 45, 5), (58, 54, 3), (102, 54, 2)),
    ((60, 45, 6), (100, 45, 4), (80, 55, 3)),
    ((44, 46, 5), (80, 43, 6), (116, 46, 4), (62, 55, 3), (98, 55, 2)),
    ((30, 46, 4), (62, 43, 6), (98, 43, 6), (130, 46, 5), (46, 55, 2), (80, 55, 4), (114, 55, 3)),
    ((20, 46, 5), (50, 43, 6), (82, 42, 6), (112, 43, 6), (140, 46, 5), (34, 55, 3), (66, 55, 5), (98, 55, 4), (126, 55, 3)),
)

for number, stacks in enumerate(PACKS, 1):
    picture(f'img/pay_money_{number:02d}', 240, 96, f'<g transform="scale(1.5)">{"".join(stack(*one) for one in stacks)}</g>')

# --- what lies on the counter of the shop: of two offers one sees which is the larger

WIDE, HIGH = 232, 132


def coins(*places):
    return ''.join(f'<g transform="translate({x},{y}) rotate({turn})">{coin(0, 0, 15)}</g>' for x, y, turn in places)


def crystals(*places):
    return ''.join(f'<g transform="translate({x},{y}) rotate({turn}) scale({size}) translate(-24,-45)">{crystal(("#f58ac0", "#f79fcb")[i % 2])}</g>' for i, (x, y, turn, size) in enumerate(places))


def purse(inside):
    rim = 'M-50,-46 Q0,-32 50,-46'
    return (oval(0, -46, 50, 11, '#a8436a', OUTLINE, 2.2) + inside + path('M-50,-46 Q-62,0 -36,0 H36 Q62,0 50,-46 Q0,-32 -50,-46Z', PINK, width=2.4)
        + path('M-42,-30 Q-47,-8 -34,-7', stroke='#ffffff', width=4, stroke_opacity=.5) + path(rim, width=10) + path(rim, stroke=GOLD, width=5.6)
        + disc(-5, -42, 6, GOLD, width=2) + disc(6, -40, 6, GOLD, width=2))


def sack(inside):
    return (oval(0, -70, 42, 11, '#a5773f', OUTLINE, 2.2) + inside + path('M-42,-70 Q-78,-22 -58,-3 Q0,5 58,-3 Q78,-22 42,-70 Q0,-56 -42,-70Z', '#e6b877', width=2.4)
        + path('M-42,-54 Q-60,-26 -52,-12', stroke='#ffffff', width=4, stroke_opacity=.5) + path('M-46,-63 Q0,-48 46,-63', width=8) + path('M-46,-63 Q0,-48 46,-63', stroke=RED, width=4)
        + disc(4, -26, 16, '#f4d6a6', width=1.8) + path('M1,-35 h6 v6 h6 v6 h-6 v6 h-6 v-6 h-6 v-6 h6Z', GREEN, width=1.6))


def chest(inside):
    band = lambda x, y, high: plate(x - 6, y, 12, high, 2, GOLD, width=2)
    lid = path('M-82,-56 V-84 Q-82,-112 -58,-112 H58 Q82,-112 82,-84 V-56Z', shade(WOOD, .62), width=2.4) + path('M-74,-60 V-82 Q-74,-104 -56,-104 H56 Q74,-104 74,-82 V-60Z', shade(WOOD, .46), 'none', 0)
    return (lid + inside + plate(-84, -58, 168, 58, 7, WOOD, width=2.4) + path('M-80,-38 H80 M-80,-19 H80', stroke=shade(WOOD, .8), width=1.8) + band(-56, -58, 58) + band(56, -58, 58)
        + path('M-78,-53 H-66 M-46,-53 H46', stroke='#ffffff', width=3, stroke_opacity=.5) + plate(-13, -62, 26, 28, 6, GOLD, width=2.2) + disc(0, -51, 3.6, OUTLINE, 'none', 0) + path('M0,-50 v8', width=3.4))


def won(*places):
    """Experience, beside the money."""
    return ''.join(f'<g transform="translate({x},{y}) rotate({turn}) scale({size}) translate(-24,-42)">{star()}</g>' for x, y, turn, size in places)


OFFERED = {
    204: purse(coins((-22, -52, -12), (20, -54, 10), (-1, -60, 0))) + coins((68, -14, 14)) + won((-70, -2, -10, .8)),
    205: sack(coins((-24, -76, -14), (24, -77, 12), (-12, -88, 0), (12, -88, 6), (0, -76, 0))) + coins((86, -14, 12), (70, -12, -8)) + won((-84, -2, -10, .9), (-66, 0, 8, .66)),
    206: chest(coins((-52, -66, -14), (52, -66, 12), (-28, -70, 0), (28, -71, 6), (-40, -82, 0), (40, -82, 9), (-14, -84, 0), (14, -85, 0), (0, -70, 0), (-26, -94, 5), (27, -95, 0), (0, -98, 0)))
        + coins((98, -14, 12)) + won((-96, 0, -10, .94), (80, 2, 10, .7)),
    601: purse(crystals((-20, -38, -14, .8), (20, -38, 14, .8), (0, -36, 0, 1))),
    602: sack(crystals((-24, -60, -20, .9), (24, -60, 20, .9), (0, -58, 0, 1.1))) + crystals((82, 2, 8, .8)),
    603: chest(crystals((-54, -48, -18, .95), (54, -48, 18, .95), (-28, -50, -8, 1.15), (28, -50, 8, 1.15), (0, -50, 0, 1.35))) + crystals((-98, 3, -8, .85), (99, 3, 8, .85))}
SIZES = (1.2, 1.04, .92)        # so that each fills its card
for i, (offer, drawing) in enumerate(OFFERED.items()):
    picture(f'offers/heap_{offer}', WIDE, HIGH, oval(WIDE / 2, HIGH - 8, (64, 74, 86)[i % 3], 6, '#7a4a24', fill_opacity=.3)
        + f'<g transform="translate({WIDE / 2},{HIGH - 10}) scale({SIZES[i % 3]})">{drawing}</g>')


def counter():
    """What is for sale stands on it, in the light."""
    wide, high, top = 248, 172, 120
    beam = lambda a: ' L'.join(f'{124 + 260 * cos(radians(b)):.0f},{top - 260 * sin(radians(b)):.0f}' for b in (a - 5.5, a + 5.5))
    rays = ''.join(path(f'M124,{top} L{beam(a)}Z', '#fff0b8', 'none', 0, fill_opacity=.8) for a in range(2, 190, 22))
    board = (plate(-4, top, wide + 8, 80, 0, '#d99a5b', width=2) + plate(-4, top + 1, wide + 8, 9, 0, '#efbd84', 'none', 0) + path(f'M-4,{top + 10} H{wide + 4}', stroke='#b57640', width=1.8)
        + path(f'M-4,{top + 31} H{wide + 4}', stroke='#c6874a', width=1.8))
    edge = plate(1, 1, wide - 2, high - 2, 13, '#ffffff', 'none', 0)
    return (tag('clipPath', edge, id='edge') + group(f'<rect width="{wide}" height="{high}" fill="#ffdf8c"/>' + rays + board, clip_path='url(#edge)')
        + plate(1, 1, wide - 2, high - 2, 13, 'none', '#c98f4a', 1.8))


picture('offers/counter', 248, 172, counter, (20, 20, 20, 56))
# Over the corner of the best offer.
picture('offers/best', 62, 62, polygon([(3, 2), (32, 2), (60, 30), (60, 59)], RED, width=2.2) + path('M12,5.6 L56.6,50', stroke='#ffffff', width=1.6, stroke_opacity=.6)
    + polygon(star_points(38.5, 23.5, 9.5, .53), GOLD, width=1.6))
