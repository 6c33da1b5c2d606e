"""Coins and crystals for gems: the larger the pack, the more of them."""
from studio.easel import picture
from studio.ink import GOLD, OUTLINE, oval, path
from studio.valuables import crystal, star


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
HEAPS = {204: (((70, 70, 2), (104, 72, 3)), ((134, 70, .62),)),
    205: (((66, 60, 5), (102, 58, 7), (48, 70, 2), (84, 72, 3)), ((138, 62, .8), (122, 74, .6))),
    206: (((30, 58, 5), (62, 55, 7), (96, 54, 8), (128, 56, 6), (16, 69, 2), (46, 71, 4), (80, 72, 5), (112, 71, 3)),
        ((156, 52, .9), (144, 72, .76), (170, 74, .62)))}


def heap(stacks, stars):
    return (oval(92, 74, (54, 0, 68, 0, 0, 0, 90)[len(stacks) - 2], 8, '#d9a53a', fill_opacity=.35) + ''.join(stack(*one) for one in stacks)
        + ''.join(f'<g transform="translate({x - 24 * size},{y - 38 * size}) scale({size}) rotate({12 * (-1) ** i} 24 24)">{star()}</g>' for i, (x, y, size) in enumerate(stars)))


for offer, things in HEAPS.items():
    picture(f'offers/heap_{offer}', 232, 104, f'<g transform="translate(9,7) scale(1.16)">{heap(*things)}</g>')

# Crystals: the middle of the foot of each cluster, and its size.
CLUSTERS = {601: ((92, 78, 1.15),),
    602: ((92, 72, 1.25), (64, 79, .9), (120, 79, .9)),
    603: ((62, 62, 1.05), (122, 62, 1.05), (92, 58, 1.25), (30, 76, .95), (154, 76, .95), (72, 79, 1.05), (112, 79, 1.05))}


def cluster(x, foot, size, colour):
    return f'<g transform="translate({x - 24 * size:.1f},{foot - 45 * size:.1f}) scale({size})">{crystal(colour)}</g>'


for offer, clusters in CLUSTERS.items():
    ground = oval(92, 76, 22 + 9 * len(clusters), 8, '#d9a53a', fill_opacity=.35)
    picture(f'offers/heap_{offer}', 232, 104, '<g transform="translate(9,7) scale(1.16)">%s</g>' % (ground
        + ''.join(cluster(*one, ('#f58ac0', '#f79fcb')[i % 2]) for i, one in enumerate(clusters))))
