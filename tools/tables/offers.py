"""package: the coins and the experience of the value packs, by hospital level."""
from common import read, rounded, worth, write

# Each pack is worth so many hours of play; coins never less than a fifth above what the shop asks for as many gems.
HOURS = (.2, .6, 1.6)
GEMS = (30, 80, 200)
COINS_FOR_A_GEM = 430
# And so much of the way to the next level.
LEVELS = (.06, .17, .45)


def package(level, experience):
    money = [rounded(max(worth(level) * hours, 1.2 * COINS_FOR_A_GEM * gems)) for hours, gems in zip(HOURS, GEMS)]
    return {"id": 8000 + level, **{f"exp{k}": rounded(experience * part) for k, part in enumerate(LEVELS, 1)},
            **{f"money{k}": amount for k, amount in enumerate(money, 1)}}


write("package", [package(level, row["exp"]) for level, row in read("experience").items() if level <= 200])
