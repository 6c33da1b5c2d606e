"""buildup: what a room gives at each of its levels, and what the way there takes. Also who is shown in a room."""
from common import between, growing, purse, read, rounded, write

TOP = 20

# Seconds of one visit in a new room; every level takes off a fiftieth. Other rooms have no visits that end by a clock.
VISIT = {99: 15,
         100: 30, 101: 40, 102: 50, 103: 50, 104: 55, 105: 55, 106: 60, 107: 60, 108: 60, 109: 65,
         200: 30, 201: 40, 202: 50, 203: 50, 204: 60, 205: 60, 206: 60, 207: 65, 208: 70, 209: 70, 210: 75,
         303: 60}
TOILET, TOILET_VISIT = 302, 25

# What only one room type gives: its value when new, and what each level adds.
SPECIAL = {300: {"energy_staff": (5, 1), "mood_staff": (5, 1)},
           304: {"exp1": (40, 4)},
           305: {"patient_mood": (10, 2), "patient_warm": (10, 2), "patient_water": (10, 2), "patient_die": (20, 4)}}


# The rooms of the first evening: one after the other can be improved, so that no level comes with empty hands, and from
# level 3 on more of the dear ones than anybody can pay.
FIRST_LEVELS = {99: (2, 3, 5, 8, 12), 100: (2, 3, 4, 5, 8), 200: (2, 3, 3, 4, 7), 101: (5, 6, 7, 9, 12),
                102: (8, 9, 10, 12, 14), 201: (5, 6, 8, 10, 11), 300: (3, 7, 10, 14), 302: (4, 9, 12, 16)}
# So many times as much as a new room each of these teaches on top: the dear ones are felt at once. What comes after them
# follows the curve.
FIRST_LESSONS = (0.3, 0.6, 1.6, 3, 4.2, 5.4)
# And so much they add to a cure: the illnesses of these levels ask for it.
FIRST_CURES = (1, 3, 8, 14, 20)

# These open sooner than the others of their level: else there would be little to want at level 20.
SOONER = {(102, 5): 20, (201, 5): 20}

# Most patients pass these four. From the eighth step on they take turns, so that each hospital level from 20 to 52 opens
# something great, and every second or fourth after that: the step of the first one opens at this level.
GREAT_ROOMS = (99, 100, 101, 200)
GREAT_STEPS = {7: 20, 8: 20, 9: 24, 10: 28, 11: 32, 12: 36, 13: 40, 14: 44, 15: 48, 16: 52, 17: 56, 18: 61, 19: 76}

# How much of the way from the level that opens a room to the last one of the game is done when each of its levels
# opens, in percent. That is sooner than there is money for all of them: so the player decides which comes first.
OPENS = (0.5, 1.6, 3.3, 5.5, 8, 9.2, 10.6, 12, 13.5, 15, 16.6, 18.4, 20.4, 22.6, 26.8, 31.3, 40.7, 56.1, 81.3, 98.9)
# This one opens a little later, with its first patients: its upgrades come when other rooms have none.
SPREAD_FROM = {101: 2}
# Where these lie far apart, each room has its own time between two of them: so every level of the hospital opens something.
# In the rooms that come before level 20 that begins sooner: else money waits there for the next ones.
APART_FROM, EARLY_ONES_FROM = 14, 6

# The first upgrade of a room costs a tenth of what the room does, and at least so much; each further one costs nearly half
# as much again as the one before.
FIRST_UPGRADE, DEARER = 4200, 1.4
# In the rooms of the first evening the first ones are soon earned, and the next ones are what one saves for: above all in
# the two that nearly everybody needs.
FIRST_PRICES = (2000, 4000, 8000, 16000, 32000, 32000)
MAIN_ROOMS, MAIN_PRICES = (100, 200), (3000, 6000, 22000, 42000, 60000, 60000)
# What these add to the fees there: the dear ones are earned back within an evening or two. The next ones add less, so that a
# grown hospital earns no more by it.
MAIN_FEES = (0.6, 0.6, 1.5, 1.5, 1.5, 0.8, 0.6, 0.6, 0.6)

# So much more a visit teaches with each level, and a little less in rooms of the first evenings up to their fourth: who
# stops caring for a good hospital feels it soon.
TEACHES, TEACHES_FROM = 1.6, 15

# From this hospital level on, an upgrade takes a room as far as `OPENS` has got by then (roomUpgrade in data/prices.cpp):
# the longer a room has waited, the more it gains. So there are few upgrades to want, and each is felt.
GROWN = 24
# Each of the others has its turn every eight levels then, at those that leave this when divided by eight. So every level
# opens one of them in which one learns, and nearly every one of those that earn. While each opened something every third
# level, most brought 2 %. After the last turn, steps are far between.
LAST_TURN, TURN, TURNS = 62, 8, {102: 0, 203: 1, 104: 2, 105: 3, 201: 4, 106: 5, 205: 6, 107: 7, 206: 7, 103: 7, 204: 6, 202: 3, 207: 0}
# What a cure teaches then in rooms that are as good as they can be. Up to level 60 that is a fifth more with each level:
# upgrades are felt by what opens meanwhile.
LESSONS = [(20, 760), (35, 9300), (50, 125000), (55, 300000), (60, 720000), (80, 950000), (100, 1450000), (150, 7800000),
           (200, 92000000)]
# Which part of it each room has, whoever goes there: the great ones half of it together, and those that earn little. And how
# many of a hundred who are cured are treated there, at levels 25 to 60 (`bench/run wants` tells it): so many share it.
GREAT_PART, PART, EARNING_PART = 0.17, 0.07, 0.02
VISITORS = {99: 100, 100: 85, 101: 20, 102: 22, 103: 32, 104: 18, 105: 13, 106: 13, 200: 37, 201: 20, 202: 12, 203: 11, 204: 12}
FEW_VISITORS = 9
# What an upgrade costs, as a share of what one has to spend in an hour: some minutes' coins, and a great one twice as
# much. Later there are fewer of them, and other things to buy.
SHARE = [(20, 0.1), (30, 0.08), (60, 0.08), (75, 0.15)]
GREAT_SHARE = [(20, 0.23), (24, 0.17), (30, 0.15), (60, 0.15), (75, 0.35)]

# While a room is improved, nobody is treated in it: at first it is the only one.
FIRST_SECONDS = (30, 60, 120)

# Rooms differ in character. These earn: from their fifth level on (the later ones from the first), each adds so many times as
# much to the fees, and from the ninth on a fifth more with each, as prices rise. They are paid back within a few evenings.
# From the others one learns: with each level from the sixth on they add less, down to the least. On the whole a hospital
# earns what it would if all were alike, or a little more from level 45 on.
EARNING, EARNS_LEAST = {103: 2.6, 202: 3.5, 204: 3.5, 207: 3, 209: 3}, 0.3

# From this hospital level on, an upgrade doesn't take away what it brings.
QUICKER_FROM = 20


def kind(room):
    """A desk from the shop of an event is a desk like any other."""
    return 99 if 94 <= room["id"] <= 99 else room["id"]


def is_great(room, level):
    """Whether it takes most of the purse, and is worth it."""
    return kind(room) in GREAT_ROOMS and level in GREAT_STEPS and level + 1 in GREAT_STEPS


def unlock(room, level):
    """The hospital level that opens a room level."""
    if level <= len(FIRST_LEVELS.get(kind(room), ())):
        return FIRST_LEVELS[kind(room)][level - 1]
    if (kind(room), level) in SOONER:
        return SOONER[kind(room), level]
    if is_great(room, level):
        opens, next_ones = GREAT_STEPS[level], GREAT_STEPS[level + 1]
        return opens + GREAT_ROOMS.index(kind(room)) * (next_ones - opens) // len(GREAT_ROOMS)
    first = SPREAD_FROM.get(room["id"], max(1, room["unlock_lv"]))
    opens = OPENS[level - 1]
    if level >= (EARLY_ONES_FROM if first <= QUICKER_FROM else APART_FROM):
        opens -= (opens - OPENS[level - 2]) * 0.7 * (kind(room) % 15) / 15
    opens = first + round((200 - first) * opens / 100)
    return next_turn(room, opens) if GROWN <= opens < LAST_TURN and kind(room) in TURNS else opens


def next_turn(room, level):
    """The hospital level nearest to this one at which a room has its turn."""
    nearest = level - TURN // 2
    return nearest + (TURNS[kind(room)] - nearest) % TURN


def fee_added(room, level):
    """What this level adds to a visit's fee, as a part of it. Well-run rooms are what pays: each of the first levels adds
    more than half of the fee, and those from the eighth on more than twice as much."""
    if room["id"] in MAIN_ROOMS and level <= len(MAIN_FEES):
        return MAIN_FEES[level - 1]
    usual = 0.6 if level <= 5 else 1.4 if level <= 7 else 2.6
    if room["id"] in EARNING and level > gentle_levels(room):
        return usual * EARNING[room["id"]] * 1.2 ** max(0, level - 8)
    return usual * max(EARNS_LEAST, 0.82 ** max(0, level - 5))


def gentle_levels(room):
    """So many of its levels belong to the first evenings."""
    return 4 if room["unlock_lv"] < TEACHES_FROM else 0


def taught(room, hospital_level):
    """What a visit teaches in a room that is as good as can be at a hospital level."""
    part = GREAT_PART if kind(room) in GREAT_ROOMS else EARNING_PART if room["id"] in EARNING else PART
    return round(growing(hospital_level, LESSONS) * part * 100 / VISITORS.get(kind(room), FEW_VISITORS))


def lesson(room, level):
    """What a visit teaches. The steps that open between the first evenings and `GROWN` each bring the same share more, up to
    what grown rooms teach: so a new room, and who is treated there, soon count."""
    opens = unlock(room, level) if level else room["unlock_lv"]
    if level == 0:
        return room["exp"]
    if opens >= GROWN:
        return taught(room, opens)
    if opens < QUICKER_FROM:
        gentle = min(level, gentle_levels(room))
        more = (1 + 0.28 * gentle) * TEACHES ** (level - gentle) - 1
        if kind(room) in FIRST_LEVELS and level <= len(FIRST_LESSONS):
            more = FIRST_LESSONS[level - 1]
        return room["exp"] + int(room["exp"] * more)
    before = max(one for one in range(level) if one == 0 or unlock(room, one) < QUICKER_FROM)
    grown = min(one for one in range(level, TOP + 1) if unlock(room, one) >= GROWN)
    return round(growing(level, [(before, lesson(room, before)), (grown, lesson(room, grown))]))


def room_level(room, level):
    row = {"id": room["id"] * 100 + level, "work_cd": 0, "money": 0, "exp": 0, "ability": 0, "energy_staff": 0,
           "mood_staff": 0, "exp1": 0, "patient_mood": 0, "patient_warm": 0, "patient_water": 0, "patient_die": 0,
           "cost": 0, "cd": 0, "unlock": 0}
    row["work_cd"] = VISIT.get(kind(room), 0) * (50 - level) // 50
    if room["id"] == TOILET:  # it gives nothing else
        row["work_cd"] = TOILET_VISIT - level
    if room["heal_money"]:
        row["money"] = int(room["heal_money"] * sum(fee_added(room, one) for one in range(1, level + 1)) + 0.001)
        row["exp"] = lesson(room, level) - room["exp"]
    if 100 <= room["id"] <= 210:
        # The staff do most of the cure at first, and rooms late in the game.
        row["ability"] = round(1.5 * level ** 2 * (0.35 + 0.65 * (level / TOP) ** 2))
        if kind(room) in FIRST_LEVELS and 1 <= level <= len(FIRST_CURES):
            row["ability"] = FIRST_CURES[level - 1]
    for column, (new, step) in SPECIAL.get(room["id"], {}).items():
        row[column] = new + step * level
    if level:
        row["unlock"] = unlock(room, level)
        row["cost"] = rounded(max(FIRST_UPGRADE, room["need_money"] / 10) * DEARER ** (level - 1))
        # Where nobody is treated, the last steps bring too little for that.
        if kind(room) in FIRST_LEVELS and level <= (len(FIRST_PRICES) if room["heal_money"] else 4):
            row["cost"] = (MAIN_PRICES if room["id"] in MAIN_ROOMS else FIRST_PRICES)[level - 1]
        if room["heal_money"] and (is_great(room, level) or row["unlock"] >= GROWN):
            share = between(row["unlock"], GREAT_SHARE if kind(room) in GREAT_ROOMS else SHARE)
            row["cost"] = rounded(purse(row["unlock"]) * share)
        row["cd"] = 60 + 15 * level if row["unlock"] < QUICKER_FROM else 20 + 5 * level
        if level <= len(FIRST_SECONDS):
            row["cd"] = FIRST_SECONDS[level - 1]
    return row


def portraits():
    """The pictures of the patients who are treated in each room, by room."""
    faces = {}
    diseases = read("disease")
    for patient in read("patient").values():
        faces.setdefault(diseases[patient["disease"]]["heal"], set()).add(patient["image_id1"])
    return faces


rooms = read("build")
faces = portraits()
for room in rooms.values():
    if room["unlock_lv"] >= QUICKER_FROM and room["heal_money"]:
        # Later ones teach half of it: an upgrade leads further there, and the first is worth it.
        room["exp"] = taught(room, room["unlock_lv"]) // (2 if room["unlock_lv"] >= GROWN else 1)
    room["image"] = ",".join(map(str, sorted(faces.get(room["id"], [0]))))
write("build", rooms.values())
write("buildup", (room_level(room, level) for room in rooms.values() for level in range(TOP + 1)))
