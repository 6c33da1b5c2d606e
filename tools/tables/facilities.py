"""produce: the levels of the donation box and of the experience cabinet."""
from common import write

TOP = 42


def cabinet_speed(level):
    """Experience in an hour: each level adds 100 at first, then 200, then 300."""
    return 50 + 100 * min(level, 17) + 150 * (level > 17) + 200 * max(0, min(level, 30) - 18) + 300 * max(0, level - 30)


def cabinet_cards(level):
    """Land cards of each colour for the way to this level."""
    steps = [0, 0, 2, 3, 4] + [1] * 9 + [2] * 14 + [3] * 9 + [4] * 6
    return steps[level] if level < 5 else sum(steps[4:level + 1])


def row(level):
    box = 200 * level + 400
    cabinet = cabinet_speed(level)
    unlock = (0, 1, 1)[level - 1] if level < 4 else min(130, 10 + (level - 4) * 10 // 3)
    cards = [level * 5 // 7] * 3 + [cabinet_cards(level)] * 3
    return {"id": level, "unlock_level": unlock, "max_money": 6 * box, "money_speed": box, "max_exp": 8 * cabinet,
            "exp_speed": cabinet, **{f"item{n + 1}": 60001 + n % 3 for n in range(6)},
            **{f"num{n + 1}": count for n, count in enumerate(cards)}}


write("produce", map(row, range(1, TOP + 1)))
