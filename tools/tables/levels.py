"""experience and reward: what a hospital level takes, opens and pays."""
import research  # noqa: F401  what it and rooms write is read here
import rooms  # noqa: F401
from common import between, growing, read, rounded, taught, worth, write

TOP = 200

# Until level 20, a gift pays for this part of a new room: the rest is earned with patients.
EARNED = 0.6

# The first levels are set by hand: experience, room types, research, two gifts. From the thirteenth on they bring
# the land cards that cures bring least of: else the rooms of level 20 come long before there is a place for them.
FIRST = [
    (55, 0, 0, 0, 0, 0, 0, 0, 0),
    (250, 0, 0, 300, 0, 60005, 10000, 60000, 30),
    (500, 0, 0, 302, 0, 60005, 12000, 0, 0),
    (800, 0, 0, 101, 7002, 60005, 30000, 60001, 3),
    (6000, 0, 0, 201, 7101, 60005, 30000, 60002, 3),
    (6300, 0, 0, 0, 0, 60005, 5000, 0, 0),
    (8200, 0, 0, 102, 0, 60005, 15000, 0, 0),
    (10000, 0, 0, 0, 7003, 0, 0, 0, 0),
    (13000, 0, 0, 304, 0, 60005, 20000, 0, 0),
    (19000, 0, 0, 103, 7102, 60005, 20000, 60000, 30),
    (25000, 0, 0, 0, 0, 60005, 5000, 0, 0),
    (29000, 0, 0, 202, 7201, 60005, 34000, 0, 0),
    (34000, 0, 0, 0, 0, 60005, 12000, 60003, 12),
    (39000, 0, 0, 0, 0, 60005, 5000, 60003, 12),
    (43000, 0, 0, 203, 7202, 60005, 34000, 60002, 12),
]


# What a level takes, after the first ones: between two of these each takes so many percent more. The largest value pack
# (offers.py) holds 45 % of it, and no more than an `int`.
EXPERIENCE = [(15, 43000), (20, 95000), (25, 800000), (30, 5200000), (35, 27000000), (40, 120000000), (45, 385000000),
              (50, 860000000), (55, 2450000000), (60, 4450000000), (80, 4550000000), (200, 4600000000)]


def experience(level):
    return rounded(growing(level, EXPERIENCE), 3)


def opened(level):
    """The rooms and the research that the level-up box announces."""
    rooms = sorted(room["id"] for room in read("build").values() if room["unlock_lv"] == level)
    research = [tech["id"] for tech in read("tech").values() if tech["unlock_lv"] == level and tech["level"]]
    return ([0, 0, 0] + rooms)[-3:] + [max(research, key=lambda tech: (tech % 100 > 1, tech), default=0)]


def gifts(level):
    """Money for the new rooms, and gems or land cards."""
    rooms = sum(room["need_money"] for room in read("build").values() if room["unlock_lv"] == level)
    money = rounded(max(worth(level) * (0.4 if level % 5 == 0 else 0.1), rooms * (1 if level >= 20 else EARNED)))
    if level % 10 == 0:
        return 60005, money, 60000, 30
    return 60005, money, 60001 + level % 3, 10 if level > 20 else (level + 8) // 2


def level_row(level):
    first = FIRST[level - 1] if level <= len(FIRST) else (experience(level), *opened(level), *gifts(level))
    columns = ("exp", "unlock1", "unlock2", "unlock3", "unlock4", "unlock5", "num5", "unlock6", "num6")
    return {"id": level, **dict(zip(columns, first))}


# What praise pays: the coins of single steps of five levels.
COINS_BY_HAND = {14: 8030, 15: 8550, 16: 9100}


# What a minute brings in a hospital that is left to itself, beside what a challenge's patients bring: experience as a share
# of a level, and coins as a share of what an hour is worth. A won challenge pays it for its time.
MINUTE = [(10, 0.04), (15, 0.026), (20, 0.022), (30, 0.025), (40, 0.0205), (55, 0.018)], \
    [(10, 4.4 / 60), (15, 3.2 / 60), (20, 1.05 / 60), (30, 1.45 / 60), (40, 1.9 / 60), (55, 2.4 / 60)]
FIRST_CHALLENGE = 9


# A daily quest brings about a hundred of the parts of a level, and some three hundred of those of a minute's coins.
QUEST_TEACHES, QUEST_EARNS = 1200, 60


def reward_row(level):
    """Money rises every five levels. Boxes pay so much experience for each `exp_level`."""
    fives = -(-level // 5)
    learned, earned = (between(level, points) if level >= FIRST_CHALLENGE else 0 for points in MINUTE)
    exp_level = taught(level, lambda early: early)
    return {"id": level, "thank_exp": taught(level, lambda early: rounded((900 * (early // 10) + 600) * 0.465)),
            "thank_money": COINS_BY_HAND.get(fives) or int(round((340 + 350 * fives) * 1.53, -1)),
            "exp_level": exp_level,
            "quest_exp": max(exp_level, read("experience")[level]["exp"] // QUEST_TEACHES),
            "quest_money": rounded(earned * worth(level) / QUEST_EARNS) if level >= 20 else level,
            "minute_exp": rounded(learned * read("experience")[level]["exp"], 3),
            "minute_money": rounded(earned * worth(level), 3)}


write("experience", map(level_row, range(1, TOP + 1)))
write("reward", map(reward_row, range(1, TOP + 1)))
