"""queue, section, locklist and emergency: who comes at a hospital level, and how many. Also the cure value in disease."""
from collections import Counter
from functools import cache

import levels  # noqa: F401  what it writes is read here
from common import between, read, rounded, worth, write

LEVELS = range(1, 201)

# What one step in a fitting room is worth at a hospital level: the staff, its equipment and the room together. A
# disease takes as many of these as it has steps, at the level that brings it. Higher numbers make patients harder.
CURE = [(1, 5), (5, 14), (10, 38), (15, 66), (20, 68), (30, 79), (39, 92), (41, 340), (50, 480), (60, 560), (100, 700),
        (200, 850)]

# Not by the curve: the illnesses of levels 6, 7 and 10 are hard for rooms that nobody improves, and the next one is easier,
# since staff are beginners still. `vod_index` in disease.tsv keeps the first three as they were in challenges. Of the last
# three, a challenge asks for a tenth, and can't ask for less.
BY_HAND = {200003: 88, 201001: 67, 201002: 94, 202003: 110, 206007: 1200, 207008: 2400, 208003: 2880}

# What a cure pays before any room is improved, all visits together: a young hospital lives by it. Later the levels of the
# rooms pay more and more; the diseases from the last of these on have their fees by hand (`money_index`).
FEES = [(1, 540), (5, 430), (10, 330), (20, 250), (50, 200)]

# Seconds between two arrivals, patients in the house at once and in a day, staff, litter. From level 10 on more come
# than a hospital can treat, so that the house is often full: who treats faster treats more.
FREQUENCY = [(1, 8), (2, 10), (3, 20), (5, 16), (8, 13), (10, 12), (15, 10), (19, 9), (20, 7), (25, 6), (35, 5), (45, 4), (150, 4),
             (200, 4)]
CROWD = [(1, 2), (2, 6), (3, 11), (5, 16), (10, 30), (20, 42), (30, 52), (40, 62), (55, 72), (100, 130), (200, 250)]
QUOTA = [(1, 250), (10, 1000), (30, 1110), (40, 1500), (55, 1600), (200, 2000)]
STAFF = [(1, 11), (3, 15), (30, 69), (200, 200)]
LITTER = [(1, 2), (2, 3), (3, 5), (10, 15), (80, 34), (200, 150)]

# What a patient of the union's super quests takes: a hospital that is looked after cures half of them at level 16, and two
# of three from 25 on. Those with traits take less.
SUPER = [(3, 84), (5, 106), (10, 214), (20, 236), (25, 286), (34, 360), (45, 588), (80, 882), (110, 1646), (140, 2822),
         (200, 4998)]
SUPER_WITH_TRAITS = 0.476

# Its hundreds come from this level on.
TOURNAMENT = 20

# Until then, one of the first quests waits for an emergency in which everybody is saved.
EXPERIENCED = 12

# From the first emergency on, the house holds so many times the usual number of patients (src/data/crowd.h).
EMERGENCIES, MOST = 6, 1.45

# Of the rooms where several are treated at a time, and the first clinic: there are two of it everywhere.
PLACES = {100: 2, 103: 4, 107: 3}

# Up to this level, the hardest one brings whom every hospital can treat by then.
BEGINNERS, BROKEN_HEART = 8, 300100

HICCUPS, HIS_COLD, HER_COLD, VERY_IMPORTANT, MOONCAKE = 300600, 300000, 300001, 300010, 300011
NOT_IN_EMERGENCIES = (HICCUPS, HIS_COLD, VERY_IMPORTANT, MOONCAKE)


def at(level, points):
    return round(between(level, points))


def open_kinds(level):
    """The patient kinds that a hospital of this level can draw, the newest first."""
    kinds = [kind for kind in patients.values() if kind["unlock_level"] <= level and kind["id"] != MOONCAKE]
    return sorted(kinds, key=lambda kind: (-kind["unlock_level"], kind["id"]))


def shares(count, fall):
    """A hundred percent in so many whole parts, each smaller than the one before by the factor."""
    weights = [fall ** place for place in range(count)]
    parts = [max(1, int(100 * weight / sum(weights))) for weight in weights]
    parts[0] += 100 - sum(parts)
    return parts


def rooms_of(kind):
    """Where somebody of this kind goes, and for how many seconds; in some rooms several are treated at a time."""
    disease = diseases[patients[kind]["disease"]]
    rooms = [disease[f"lv{step}"] for step in range(1, 8) if disease[f"lv{step}"]] + [disease["heal"]]
    return {room: room_levels[room * 100]["work_cd"] / PLACES.get(room, 1) for room in rooms}


def fill_up(parts, seconds_in, may_grow):
    """Gives what is missing of a hundred percent to those with the shortest lines, so that no room has much more to
    do than the others. `seconds_in` says how long each needs which rooms."""
    work = Counter()

    def send(one, percent):
        work.update({room: percent * seconds for room, seconds in seconds_in[one].items()})

    def longest_line(one):
        rooms = seconds_in[one]
        return max(work[room] + seconds for room, seconds in rooms.items()), sum(rooms.values())

    for one, percent in parts.items():
        send(one, percent)
    while sum(parts.values()) < 100:
        one = min(filter(may_grow, parts), key=longest_line)
        parts[one] += 1
        send(one, 1)
    return list(parts.values())


def spread(kinds):
    """A hundred percent over the kinds: a hundred may come at once. Few of them are trouble for everybody around."""
    peaceful = {kind for kind in kinds if not patients[kind]["excla_mark"]}
    parts = {kind: 3 if kind in peaceful else 1 for kind in kinds}
    return fill_up(parts, {kind: rooms_of(kind) for kind in kinds}, peaceful.__contains__)


def disease_row(disease):
    level = min(kind["unlock_level"] for kind in patients.values() if kind["disease"] == disease["id"])
    steps = 1 + sum(1 for step in range(1, 8) if disease[f"lv{step}"])
    cure = BY_HAND.get(disease["id"]) or rounded(steps * at(level, CURE), 2 if level < 100 else 3)
    tenths = disease["money_index"]
    if level < FEES[-1][0]:
        on_the_way = [99, disease["heal"], *(disease[f"lv{step}"] for step in range(1, 8))]
        tenths = at(level, [(at_level, 10 * pays) for at_level, pays in FEES]) // sum(
            room_types[room]["heal_money"] for room in on_the_way if room)
    return {**disease, "vod": cure, "money_index": tenths}


def queue_row(level):
    kinds = [kind["id"] for kind in open_kinds(level) if kind["id"] != VERY_IMPORTANT]
    if level < TOURNAMENT:
        kinds = kinds[:20]
    elif len(kinds) > 20:  # old and new: with the newest alone no house could treat a hundred in time
        kinds = [kinds[place * len(kinds) // 20] for place in range(20)]
    parts = spread(kinds) if level >= TOURNAMENT else shares(len(kinds), 0.93)
    if level in (2, 3):  # the two new faces, and few of the first hour's hiccups
        kinds, parts = [HIS_COLD, HER_COLD, HICCUPS], [45, 45, 10]
    super_cure = at(max(3, level), SUPER)
    most = at(level, CROWD) * (MOST if level >= EMERGENCIES else 1)
    row = {"id": 8000 + level, "frequency": at(level, FREQUENCY), "max": round(most), "cap": at(level, QUOTA),
           "cost1": rounded(worth(level) * 0.147), "cost2": rounded(worth(level) * 0.343),
           "max_affix": 8 + level // 20, "max_laji": at(level, LITTER), "maxstaff": at(level, STAFF),
           "jjc_curebar": 110, "supercure": super_cure, "superaffix": round(SUPER_WITH_TRAITS * super_cure)}
    for place in range(25):
        row[f"p{place + 1}"] = kinds[place] if place < len(kinds) else 0
        row[f"r{place + 1}"] = parts[place] if place < len(parts) else 0
    return row


def band_rates(bands):
    """A hundred percent over bands of kinds, the newest first: these come often. Of an empty band they come too."""
    newest, least, most = 20, 4 if len(bands) < 12 else 3, 22
    rates = {band: least if band else newest for band in range(len(bands))}
    seconds_in = {}
    for band in rates:
        kinds = bands[band] or bands[0]
        seconds_in[band] = Counter()
        for kind in kinds:
            seconds_in[band].update({room: seconds / len(kinds) for room, seconds in rooms_of(kind).items()})
    return fill_up(rates, seconds_in, lambda band: rates[band] < most)


def section_row(level):
    """New kinds come often, old ones less, but goals still ask for these. Late in the game they are far between, and
    the bands are wider."""
    width = 5 if level < 95 else 10
    if level < TOURNAMENT:
        rates = [85, 15] if level <= 3 else shares(min(18, 1 + level // width), 0.8)
    else:
        ages = [(max(0, level - kind["unlock_level"] - 1) // width, kind["id"]) for kind in open_kinds(level)
                if kind["id"] != VERY_IMPORTANT]
        rates = band_rates([[kind for age, kind in ages if age == band]
                            for band in range(min(18, 1 + level // width))])
    row = {"id": level}
    for band in range(18):
        row[f"p{band + 1}_max"] = (band + 1) * width
        row[f"p{band + 1}_rate"] = rates[band] if band < len(rates) else 0
    return row


def emergency_kinds(level):
    return sorted(kind["id"] for kind in open_kinds(level) if kind["id"] not in NOT_IN_EMERGENCIES)


# From this level on, hospitals have so many of the old rooms that those who need others are the hardest.
MANY_OLD_ROOMS = 45


@cache
def batches(level):
    """Three to choose from, the hardest first. The harder ones go where most others go as well, to the rooms that have been
    there for longest: whoever has prepared gets them through. The easy ones are soon treated, and everybody is saved. Those
    between need other rooms than both, so that it depends on the hospital which one goes best. What has opened lately isn't
    among them: its room or its research would be missing, or only one of its kind be there."""
    highest = {row["id"] // 100: row["id"] % 100 for row in room_levels.values() if row["unlock"] <= level}

    def crowded(kind):
        return sum(room_types[room]["heal_money"] * 1.6 ** highest[room] for room in rooms_of(kind))

    def treated_in(kind):
        return diseases[patients[kind]["disease"]]["heal"]

    known = [kind for kind in emergency_kinds(level) if patients[kind]["unlock_level"] <= level - 8]
    known.sort(key=lambda kind: (diseases[patients[kind]["disease"]]["vod"], kind))
    easy = min(known, key=lambda kind: sum(rooms_of(kind).values()))
    hard = max(known[len(known) // 2:], key=crowded)
    others = [kind for kind in known if treated_in(kind) not in (treated_in(easy), treated_in(hard))]
    between = (crowded(easy) + crowded(hard)) / 2
    medium = min(others, key=lambda kind: abs(crowded(kind) - between))
    return (hard, medium, easy) if level < MANY_OLD_ROOMS else (medium, hard, easy)


# So many times as much as an easy emergency do the hardest and the one between pay when everybody is saved. Half of them
# bring a quarter of it (EmergencyRow::experienceFor): with these, the hardest is best for whoever has prepared, and colds or
# those between are for all others.
HARDEST_PAYS = [(20, 1.6), (27, 1.55), (28, 2.6), (34, 2.6), (35, 2.4), (44, 2.4), (45, 2.7)]
MEDIUM_PAYS = 1.1

# What an easy emergency teaches in which everybody is saved, as a share of a level: as much as five minutes of play, beside
# its patients' treatment.
SAVED = [(15, 0.04), (20, 0.12)]

# How many seconds the hardest lasts, up to these levels. With as much time as the others leave, taps alone save nearly
# everybody there, and nobody would choose colds.
HARDEST_LASTS = {23: 480, 27: 440, 34: 640, 39: 520, 44: 480, 60: 500}


def emergency_row(level, variant):
    """The variants differ in who comes, and in what they teach. Beginners know colds best, and hardly
    a cure of these falls short: two of their batches bring them."""
    newest = [kind["id"] for kind in open_kinds(level) if kind["id"] not in NOT_IN_EMERGENCIES]
    if level >= TOURNAMENT:
        patient = batches(level)[variant - 1]
    elif variant == 3:
        patient = min(newest, key=lambda kind: (diseases[patients[kind]["disease"]]["vod"], kind))
    elif variant == 2 and level < EXPERIENCED:
        patient = HIS_COLD
    else:
        patient = BROKEN_HEART if level <= BEGINNERS else newest[variant - 1]
    number = 8 + round(2 * (max(0, level - BEGINNERS) / 3) ** 0.5)
    # Beginners have time, above all for colds: a quest waits until all of them are saved. Later the easy ones are saved by whoever keeps them awake, and the hard ones by whoever has rooms
    # enough for them as well.
    seconds = 300 + 25 * number if level >= TOURNAMENT else 300 + 60 * number + 30 * max(0, level - 11)
    if level < EXPERIENCED and patient == HIS_COLD:
        seconds += 300
    if level >= TOURNAMENT and variant == 1:
        seconds = next((lasts for last, lasts in HARDEST_LASTS.items() if level <= last), seconds)
    pays = 1 if level < TOURNAMENT else {1: between(level, HARDEST_PAYS), 2: MEDIUM_PAYS, 3: 1}[variant]
    each = max(150 + 6 * (min(level, 20) - 8), between(level, SAVED) * read("experience")[level]["exp"] / number)
    return {"id": 80000 + 10 * level + variant, "patient": patient, "num": number, "time": seconds,
            "frequency": 15 if level >= TOURNAMENT else 8 if level <= BEGINNERS and variant == 1 else 30,
            "item": 60005, "item_num": 10 * round(53 + (level - 8) * 11 / 3),
            "exp": rounded(each * pays, 3),
            "text1": 601203, "text2": 601200}


patients = read("patient")
room_types = read("build")
room_levels = read("buildup")
diseases = {disease["id"]: disease_row(disease) for disease in read("disease").values()}
write("disease", diseases.values())
write("queue", map(queue_row, LEVELS))
write("section", map(section_row, LEVELS))
write("locklist", ({"id": level, "un_lock_disease": ",".join(map(str, emergency_kinds(level)))}
                   for level in LEVELS[EMERGENCIES - 1:]))
write("emergency", (emergency_row(level, variant) for level in LEVELS[EMERGENCIES - 1:] for variant in (1, 2, 3)))
