"""Coins for gems: the larger the pack, the more stacks of them."""
from studio.easel import picture
from studio.ink import GOLD, OUTLINE, oval, path
from studio.valuables import star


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

# What the packs of the shop bring, coins and experience: of two heaps one sees which is the larger.
HEAPS = {204: (((76, 62, 2), (108, 66, 3)), ((140, 62, .62),)),
    205: (((60, 58, 5), (96, 55, 6), (44, 67, 3), (78, 68, 3)), ((132, 56, .8), (116, 70, .6))),
    206: (((28, 57, 6), (60, 52, 10), (94, 50, 12), (124, 53, 8), (14, 67, 3), (44, 68, 5), (78, 68, 6), (108, 68, 4)),
        ((152, 48, .9), (140, 68, .76), (168, 70, .62)))}


def heap(stacks, stars):
    return (oval(92, 70, 84 if len(stacks) > 4 else 66, 9, '#d9a53a', fill_opacity=.35) + ''.join(stack(*one) for one in stacks)
        + ''.join(f'<g transform="translate({x - 24 * size},{y - 38 * size}) scale({size}) rotate({12 * (-1) ** i} 24 24)">{star()}</g>' for i, (x, y, size) in enumerate(stars)))


for offer, things in HEAPS.items():
    picture(f'offers/heap_{offer}', 232, 104, f'<g transform="scale(1.24)">{heap(*things)}</g>')
