"""Coins for gems: the larger the pack, the more stacks of them."""
from studio.easel import picture
from studio.ink import GOLD, OUTLINE, oval, path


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
    ((58, 74, 2), (92, 78, 3)),
    ((75, 66, 5), (54, 78, 3), (96, 78, 2)),
    ((56, 66, 6), (94, 66, 4), (75, 78, 3)),
    ((40, 68, 5), (76, 64, 8), (112, 68, 4), (58, 80, 3), (94, 80, 2)),
    ((38, 68, 8), (75, 64, 10), (112, 68, 7), (56, 80, 4), (94, 80, 5)),
    ((22, 70, 6), (50, 64, 9), (82, 62, 10), (114, 66, 9), (130, 76, 5), (36, 76, 4), (68, 78, 6), (100, 78, 4)),
)

for number, stacks in enumerate(PACKS, 1):
    picture(f'img/pay_money_{number:02d}', 150, 92, ''.join(stack(*one) for one in stacks))
