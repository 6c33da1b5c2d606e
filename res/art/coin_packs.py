"""Coins for gems: the larger the pack, the more stacks of them."""
from studio.easel import picture
from studio.ink import GOLD, OUTLINE


def coin(x, y):
    return (f'<path d="M{x - 17},{y} v5 a17,7 0 0 0 34,0 v-5" fill="#d98a1f" stroke="{OUTLINE}" stroke-width="2"/>'
        f'<ellipse cx="{x}" cy="{y}" rx="17" ry="7" fill="{GOLD}" stroke="{OUTLINE}" stroke-width="2"/>'
        f'<ellipse cx="{x}" cy="{y}" rx="10" ry="3.6" fill="#fff0b0"/>')


def stack(x, foot, high):
    return ''.join(coin(x, foot - 6 * i) for i in range(high))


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
