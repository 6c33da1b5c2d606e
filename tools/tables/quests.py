"""questsystem: the main line of quests. The first ones and those with a story of their own stand here; between them,
and on the long way after them, each level asks for what it opens and for some hours of good work."""
import patients  # noqa: F401  what it and others write is read here
import research  # noqa: F401
import rooms  # noqa: F401
from common import read, rounded, taught, worth, write

COINS, XP, GEMS, BLUE, YELLOW, PURPLE = 60005, 60006, 60000, 60001, 60002, 60003
BOOK, THICK_BOOK, THICKER_BOOK, GOLDEN_BOOK = 60011, 60012, 60014, 60015

# What a quest asks for: QuestGoal in data/quests.h.
(CURE, LEVEL, EARN, ROOM, RATE, CURE_ILLNESS, RESEARCH, LANDS, RESCUE, STAGE, STARS, DAILY, DRESS, POLISH, UPGRADE, READ,
 BUY, STUDY, SPIN, EMPLOY, RUNE, LOOK, VISIT, BOX) = (1, 2, 3, 4, 6, 8, 9, 10, 11, 12, 13, 15, 19, 20, 21, 22, 23, 24, 25, 26,
                                                      27, 14, 16, 17)
# The same in a few words, which name the target. Of staff they say whom: anybody, doctors, nurses or cleaners.
TASKS = {CURE: 603239, LEVEL: 699605, EARN: 699600, ROOM: 699606, RATE: 699611, CURE_ILLNESS: 699611, RESEARCH: 699610,
         LANDS: 600269, RESCUE: 699616, STAGE: 699617, STARS: 692461, DAILY: 699612, DRESS: 699613, POLISH: 699618,
         UPGRADE: 699615, READ: 699614, BUY: 699607, STUDY: 692460, SPIN: 699609, RUNE: 699608, LOOK: 699621, VISIT: 699622,
         BOX: 699623}
HIRE = (699604, 699601, 699602, 699603)

# Where "Go" leads.
TREATMENT, RECRUITING, THINGS, DIAGNOSIS, BOOSTERS, STAFF, SERVICES, LAB = range(1, 9)
RANKINGS, WHEEL, AMBULANCE, BOARD, ROOMS, LESSONS, PATIENTS, DONATIONS = range(9, 17)
WAY_OF_TAB = {1: DIAGNOSIS, 2: TREATMENT, 3: SERVICES}

# Some two hours' patients: a quest that takes an evening and more holds up all that follow. The stories tell the
# number, too.
MOST_CURES = 200

# The story where one room of a kind isn't enough.
ANOTHER_ROOM = 660910

# Its story, what it asks for, how many, of what; reward, how much, gear, booster; the way.
# Experience stands here as level 20 pays it: with later levels it grows by itself.
FIRST = [
    (660003, LOOK, 1, 0, COINS, 1000, 0, 0, PATIENTS),
    (660005, EMPLOY, 1, 3, COINS, 1000, 0, 0, RECRUITING),
    (660007, LEVEL, 2, 0, GEMS, 10, 0, 0, 0),
    (660011, ROOM, 1, 300, COINS, 2000, 0, 0, SERVICES),
    (660013, EMPLOY, 2, 1, COINS, 1500, 0, 0, RECRUITING),
    (660015, BUY, 2, 0, XP, 60, 0, 0, THINGS),
    (660065, UPGRADE, 1, 0, COINS, 2500, 0, 0, ROOMS),
    (660019, LEVEL, 3, 0, GEMS, 10, 0, 0, 0),
    (660021, ROOM, 1, 302, COINS, 2500, 0, 0, SERVICES),
    (ANOTHER_ROOM, ROOM, 2, 100, COINS, 2000, 0, 0, DIAGNOSIS),
    (660025, EMPLOY, 8, 0, XP, 200, 0, 450, RECRUITING),
    (660027, RUNE, 1, 0, COINS, 2000, 0, 0, BOOSTERS),
    (660029, LEVEL, 4, 0, GEMS, 30, 0, 0, 0),
    (660031, SPIN, 1, 0, BLUE, 2, 0, 0, WHEEL),
    (660009, ROOM, 1, 101, COINS, 2500, 0, 0, DIAGNOSIS),
    (660149, UPGRADE, 3, 0, COINS, 3000, 0, 0, ROOMS),
    (660061, BUY, 4, 0, COINS, 3000, 0, 0, THINGS),
    (660037, RATE, 6000, 200006, YELLOW, 2, 0, 0, 0),
    (660049, DAILY, 1, 0, PURPLE, 2, 0, 0, BOARD),
    (660039, LEVEL, 5, 0, BOOK, 1, 0, 0, 0),
    (660043, ROOM, 1, 201, COINS, 5000, 63104, 0, TREATMENT),
    (660045, DRESS, 1, 0, BOOK, 1, 0, 0, STAFF),
    (660047, READ, 1, 0, XP, 600, 0, 0, STAFF),
    (660051, RESEARCH, 1, 201, XP, 1700, 0, 0, LAB),
    (660053, LEVEL, 6, 0, GEMS, 15, 0, 0, 0),
    (660914, UPGRADE, 1, 0, BLUE, 3, 0, 0, ROOMS),
    (660055, CURE_ILLNESS, 5, 200001, COINS, 5000, 0, 0, 0),
    (660916, EMPLOY, 10, 0, BOOK, 1, 0, 0, RECRUITING),
    (660059, LEVEL, 7, 0, GEMS, 15, 0, 451, 0),
    (660041, ROOM, 1, 102, COINS, 5000, 0, 0, DIAGNOSIS),
    (660063, RESCUE, 1, 0, GEMS, 15, 0, 0, AMBULANCE),
]

# The same, by the hospital level that they need.
STORIES = [
    (8, 660099, LANDS, 2, 0, GEMS, 20, 0, 0, 0),
    (8, 660149, UPGRADE, 3, 0, COINS, 6000, 0, 0, ROOMS),
    (9, 660069, LEVEL, 9, 0, GEMS, 20, 0, 0, 0),
    (9, 660071, STAGE, 1, 0, PURPLE, 3, 63103, 0, 0),
    (9, 660105, ROOM, 1, 304, BOOK, 2, 0, 0, SERVICES),
    (10, 660077, LEVEL, 10, 0, GEMS, 25, 0, 0, 0),
    (10, 660101, EMPLOY, 3, 3, PURPLE, 5, 0, 0, RECRUITING),
    (10, 660081, ROOM, 1, 103, BOOK, 3, 0, 0, DIAGNOSIS),
    (10, 660083, CURE_ILLNESS, 10, 201002, BLUE, 4, 0, 0, 0),
    (11, 660091, EMPLOY, 16, 0, BOOK, 3, 0, 0, RECRUITING),
    (12, 660087, CURE_ILLNESS, 8, 201004, YELLOW, 4, 0, 0, 0),
    (12, 660079, ROOM, 1, 202, COINS, 10000, 0, 0, TREATMENT),
    (13, 660075, RESEARCH, 2, 200, BOOK, 2, 0, 0, LAB),
    (13, 660085, SPIN, 2, 0, BOOK, 2, 0, 0, WHEEL),
    (13, 660073, POLISH, 1, 0, GEMS, 30, 0, 0, STAFF),
    (15, 660093, LEVEL, 15, 0, GEMS, 25, 0, 0, 0),
    (15, 660133, UPGRADE, 5, 0, GEMS, 30, 0, 0, ROOMS),
    (15, 660097, ROOM, 1, 203, COINS, 15000, 0, 0, TREATMENT),
    (15, 660103, RESEARCH, 2, 202, BOOK, 2, 0, 0, LAB),
    (16, 660089, STARS, 6, 0, GEMS, 20, 0, 0, 0),
    (17, 660095, ROOM, 1, 104, BOOK, 3, 0, 0, DIAGNOSIS),
    (17, 660119, CURE_ILLNESS, 5, 203000, COINS, 30000, 0, 0, 0),
    (18, 660157, RESCUE, 1, 0, COINS, 25000, 0, 0, AMBULANCE),
    (18, 660107, STUDY, 1, 0, BOOK, 2, 0, 0, LESSONS),
    (19, 660127, DAILY, 5, 0, GEMS, 20, 0, 0, BOARD),
    (20, 660109, LEVEL, 20, 0, GEMS, 30, 0, 0, 0),
    (20, 660113, ROOM, 1, 204, BLUE, 6, 0, 0, TREATMENT),
    (22, 660115, CURE_ILLNESS, 5, 203003, THICK_BOOK, 2, 0, 0, 0),
    (22, 660117, RESCUE, 1, 0, YELLOW, 6, 0, 0, AMBULANCE),
    (24, 660415, LANDS, 3, 0, GEMS, 60, 0, 0, 0),
    (25, 660121, LEVEL, 25, 0, GEMS, 30, 0, 0, 0),
    (25, 660123, ROOM, 1, 106, THICK_BOOK, 5, 0, 0, DIAGNOSIS),
    (25, 660125, READ, 5, 0, PURPLE, 6, 0, 0, STAFF),
    (38, 660129, STARS, 10, 0, COINS, 40000, 0, 0, 0),
    (28, 660135, CURE, MOST_CURES, 0, COINS, 45000, 0, 452, 0),
    (30, 660131, ROOM, 1, 205, THICK_BOOK, 3, 0, 0, TREATMENT),
    (30, 660111, ROOM, 1, 303, COINS, 35000, 0, 0, SERVICES),
    (34, 660431, LANDS, 4, 0, GEMS, 80, 0, 0, 0),
    (35, 660137, LEVEL, 35, 0, GEMS, 40, 0, 0, 0),
    (35, 660139, ROOM, 1, 305, THICK_BOOK, 3, 0, 0, SERVICES),
    (37, 660419, RESCUE, 1, 0, YELLOW, 8, 0, 0, AMBULANCE),
    (38, 660403, SPIN, 3, 0, YELLOW, 2, 0, 0, WHEEL),
    (38, 660405, CURE_ILLNESS, 5, 204007, THICK_BOOK, 3, 0, 0, 0),
    (39, 660141, CURE_ILLNESS, 5, 203006, BLUE, 8, 0, 0, 0),
    (39, 660407, POLISH, 5, 0, PURPLE, 2, 0, 0, STAFF),
    (70, 660421, STARS, 30, 0, COINS, 80000, 0, 0, 0),
    (47, 660409, RATE, 6000, 204008, COINS, 18000, 0, 0, 0),
    (50, 660411, LEVEL, 50, 0, GEMS, 50, 0, 0, 0),
    (50, 660413, ROOM, 1, 206, COINS, 60000, 0, 0, TREATMENT),
    (54, 660437, LANDS, 5, 0, GEMS, 120, 0, 0, 0),
    (57, 660427, STUDY, 2, 0, PURPLE, 8, 0, 0, LESSONS),
    (58, 660429, CURE, MOST_CURES, 0, COINS, 80000, 0, 458, 0),
    (70, 660423, LEVEL, 70, 0, GEMS, 60, 0, 0, 0),
    (70, 660425, ROOM, 1, 207, XP, 2500, 0, 0, TREATMENT),
    (85, 660453, LANDS, 6, 0, GEMS, 200, 0, 0, 0),
    (88, 660417, CURE_ILLNESS, 20, 205008, XP, 2000, 0, 0, 0),
    (100, 660433, LEVEL, 100, 0, GEMS, 100, 0, 0, 0),
    (110, 660435, ROOM, 1, 208, COINS, 300000, 0, 0, TREATMENT),
    (130, 660439, ROOM, 1, 209, COINS, 400000, 0, 0, TREATMENT),
    (136, 660441, CURE_ILLNESS, 25, 209002, XP, 2500, 0, 0, 0),
    (142, 660443, CURE_ILLNESS, 25, 208009, XP, 2500, 0, 0, 0),
    (150, 660445, LEVEL, 150, 0, GEMS, 150, 0, 0, 0),
    (150, 660449, STARS, 60, 0, YELLOW, 15, 0, 0, 0),
    (160, 660447, ROOM, 1, 210, COINS, 700000, 0, 0, TREATMENT),
    (170, 660451, CURE_ILLNESS, 30, 210002, XP, 3000, 0, 0, 0),
    (200, 660455, LEVEL, 200, 0, GEMS, 300, 0, 468, 0),
]

# Halfway there is a row of nine, which has its numbers.
NINE_FROM, NINE_AT_LEVEL = 59192, 46
NINE = [
    (660385, SPIN, 2, 0, XP, 1300, 0, 0, WHEEL),
    (660387, CURE_ILLNESS, 5, 202006, COINS, 9000, 0, 0, 0),
    (660389, CURE, MOST_CURES, 0, XP, 1300, 0, 0, 0),
    (660391, POLISH, 1, 0, COINS, 2000, 63501, 0, STAFF),
    (660393, DRESS, 3, 0, GEMS, 40, 0, 452, STAFF),
    (660395, EMPLOY, 12, 1, COINS, 12000, 0, 0, STAFF),
    (660397, RATE, 5000, 204005, COINS, 15000, 0, 0, 0),
    (660399, EARN, 500000, 0, BLUE, 2, 0, 0, 0),
    (660401, BUY, 3, 0, XP, 1300, 0, 0, THINGS),
]

# Whoever leaves for the first night has heard of it by then.
FIRST_RESEARCH = (660033, RESEARCH, 1, 200, LAB)

# What costs nothing, for those who save.
FREE = [(660907, VISIT, 1, 0, RANKINGS), (660909, BOX, 1, 0, DONATIONS), (660071, STAGE, 1, 0, 0),
        (660918, READ, 1, 0, STAFF)]

# Most patients need a second one.
SECOND_PHARMACY = 200

# Their patients came later once. The quests stay where they were: players stand at their numbers.
ASKED_FOR_LATER = {205005: 45, 206007: 94}

# The hard illnesses of the first evening: better rooms and staff cure them. A cure rate would be too much to ask for: many
# more of them come while a quest does.
SQUARE_EYES, CHICKEN_POX, HARD_CASE = 200003, 201001, 660158

# What came into the line later. Each of these stands behind the quest of this number, and behind what came there before:
# whoever has built the first rooms hears that they can be improved, and while others wait for a level, for the first
# emergency or for the fifth goal, there is something to do in between.
MEANWHILE = {
    59009: [(VISIT, 1, COINS, 1500), (BOX, 1, COINS, 1500)],
    59013: [(RESEARCH, 1, COINS, 1500)],
    59019: [(SECOND_PHARMACY, 2, COINS, 1000)],
    59024: [(UPGRADE, 2, XP, 700), (BUY, 3, XP, 900)],
    59028: [(READ, 1, XP, 500), (UPGRADE, 4, COINS, 2500), (SQUARE_EYES, 3, BLUE, 2), (UPGRADE, 1, YELLOW, 2)],
    59030: [(DAILY, 2, BOOK, 1), (UPGRADE, 1, YELLOW, 2), (BOX, 1, XP, 400), (UPGRADE, 2, PURPLE, 2)],
    59032: [(CHICKEN_POX, 8, PURPLE, 2)],
    59036: [(UPGRADE, 1, BLUE, 3)],
    59041: [(UPGRADE, 1, BLUE, 3), (BUY, 4, XP, 700), (DAILY, 2, BOOK, 2), (UPGRADE, 1, YELLOW, 3),
            (STAGE, 1, COINS, 5000)],
    59047: [(BUY, 4, XP, 900), (UPGRADE, 1, BOOK, 2), (DAILY, 2, PURPLE, 3), (STAGE, 1, COINS, 8000), (UPGRADE, 2, BLUE, 3)],
    59080: [(BUY, 4, THICK_BOOK, 2), (CURE, 90, XP, 1800), (CURE, 90, COINS, 30000)],
    59081: [(BUY, 4, THICK_BOOK, 2), (CURE, 80, GEMS, 13), (CURE, 90, COINS, 30000), (RESCUE, 1, XP, 1900),
            (BUY, 4, THICK_BOOK, 2)],
    59082: [(BUY, 4, THICK_BOOK, 2)],
}

# The stories of those that the levels bring.
NEW_ILLNESS, NEW_ROOM = 660151, 660152


def work(level):
    """Half an hour of what a hospital does every day, one after the other. A grown one does twice as much. From level 20 on,
    the player decides alone which rooms are improved, and when; each ten levels after that ask for something of their own:
    trades, then coins. From level 50 on, most of it is something that nobody does by waiting."""
    times, hours = (2, 0.9 if 40 <= level < 50 else 0.6) if level >= 35 else (1, 0.4)
    cures = rounded(min((40 + 1.5 * level) * times, MOST_CURES), 2)
    cure, rescue = (660143, CURE, cures, 0, 0), (660157, RESCUE, 1, 0, AMBULANCE)
    earn, daily = (660145, EARN, rounded(worth(level) * hours), 0, 0), (660147, DAILY, 2 * times, 0, BOARD)
    buy, study = (660155, BUY, 4, 0, THINGS), (660107, STUDY, 1, 0, LESSONS)
    if level >= 50:
        return [cure, (660071, STAGE, 1, 0, 0), daily, study, earn, rescue, buy]
    if level >= 30:
        return [cure, study if level < 40 else earn, daily, buy, rescue]
    return [cure, earn, daily, *([(660149, UPGRADE, 2, 0, ROOMS)] if level < 20 else []), buy, cure, rescue]


def openings(level):
    """What the level opens, as far as no story tells of it."""
    told = {(row[2], row[4]) for row in STORIES} | {(row[1], row[3]) for row in FIRST + NINE}
    for room in read("build").values():
        if room["unlock_lv"] == level and (ROOM, room["id"]) not in told and room["id"] >= 99:
            yield NEW_ROOM, ROOM, 1, room["id"], WAY_OF_TAB[room["tp"]]
    first_level = {}
    for kind in read("patient").values():
        first_level[kind["disease"]] = min(kind["unlock_level"], first_level.get(kind["disease"], 999))
    for disease, first in (first_level | ASKED_FOR_LATER).items():
        if first == level and (CURE_ILLNESS, disease) not in told and disease != 200011:
            yield NEW_ILLNESS, CURE_ILLNESS, 1, disease, 0


def books(level):
    """So many that the staff gain two stars or three in an evening of four hours. From level 35 on, a quest takes twice as
    long as before. After 50, the books themselves grow thicker (staff.py)."""
    return ((BOOK, 2) if level < 20 else (THICKER_BOOK, 3) if level < 35 else
            (GOLDEN_BOOK, min(level, 50) // 5 - 1))


def reward(level, number):
    """Experience and coins in turn, then land cards; gems now and then, and books for the staff often: from level 20 on
    two of three times instead of experience."""
    if number % 12 == 5:
        return GEMS, 10 + level // 10
    if number % 4 == 3 or (level >= 20 and (number % 2 or number % 3 == 0)):
        return books(level)
    return [(XP, rounded(400 + 45 * min(level, 20))), (COINS, rounded(worth(level) * 0.25)),
            (BLUE + number % 3, 2 + level // 15)][number % 3]


def levels():
    """All behind the first ones: the hospital level of each, whether it came into the line later, and its row."""
    number = daily_work = added = 0
    last_asked = {}
    for level in range(8, 201):
        for row in STORIES:
            if row[0] == level:
                yield level, False, row[1:]
                last_asked[row[2]] = number + added
        for story, goal, count, target, way in openings(level) if level > 10 else ():
            yield level, False, (story, goal, count, target, *reward(level, number), 0, 0, way)
            number += 1
        kinds = work(level)
        usual = 0 if level < 40 else 1 if level < 100 else 2
        for _ in range(usual):
            story, goal, count, target, way = kinds[daily_work % len(kinds)]
            yield level, False, (story, goal, count, target, *reward(level, number), 0, 0, way)
            daily_work += 1
            number += 1
            last_asked[goal] = number + added
        # Later levels take longer, and open less: else the line would wait for what the next ones open. These ask for
        # what hasn't been asked for in a long time, and won't be at once.
        coming = [kinds[(daily_work + k) % len(kinds)][1] for k in range(usual)]
        for _ in range(0 if level < 20 else 4 if level < 50 else 6):
            story, goal, count, target, way = min((kind for kind in kinds if kind[1] not in coming),
                                                  key=lambda kind: last_asked.get(kind[1], 0))
            yield level, True, (story, goal, count, target, *reward(level, added), 0, 0, way)
            added += 1
            last_asked[goal] = number + added


def quest(number, level, row):
    columns = ("desc", "tp", "number", "target", "reward", "num", "reward_equip", "reward_rune", "direct_me")
    goal, target = row[1], row[3]
    quest = {"id": number, "name": HIRE[target] if goal == EMPLOY else TASKS[goal], **dict(zip(columns, row))}
    # Better rooms bring the next level, and cure the hard illnesses: new players are led there.
    if level < 20 and quest["tp"] in (LEVEL, RATE, CURE_ILLNESS) and not quest["direct_me"]:
        quest["direct_me"] = ROOMS
    return {**quest, "num": taught(level, lambda _: quest["num"])} if quest["reward"] == XP else quest


def line():
    """Players stand at a number: a quest keeps its own for ever. What comes between two others later has that of the
    first with two more digits: 5908101 and 5908102 stand between 59081 and 59082."""
    number = 59000
    behind = 0

    def meanwhile(level):
        nonlocal behind
        for goal, count, *paid in MEANWHILE.get(number, ()):
            behind += 1
            if goal in (SQUARE_EYES, CHICKEN_POX):
                row = (HARD_CASE, CURE_ILLNESS, count, goal, *paid, 0, 0, 0)
            elif goal == SECOND_PHARMACY:
                row = (ANOTHER_ROOM, ROOM, count, goal, *paid, 0, 0, TREATMENT)
            else:
                story, target, way = next((kind[0], kind[3], kind[4]) for kind in (*work(level), FIRST_RESEARCH, *FREE)
                                          if kind[1] == goal)
                row = (story, goal, count, target, *paid, 0, 0, way)
            yield quest(number * 100 + behind, level, row)

    for row in FIRST:
        yield from meanwhile(1)
        number += 1
        behind = 0
        yield quest(number, 1, row)
    for level, came_later, row in levels():
        if came_later:
            behind += 1
            yield quest(number * 100 + behind, level, row)
            continue
        yield from meanwhile(level)
        number += 1
        behind = 0
        if level >= NINE_AT_LEVEL and number < NINE_FROM:
            for place, nine in enumerate(NINE):
                yield quest(NINE_FROM + place, level, nine)
            number = NINE_FROM + len(NINE)
        yield quest(number, level, row)


# Nobody hears the same story again while they remember the last one.
IN_TURN = {(660143, None): [660143, 660903, 660905], (660149, 1): [660149, 660914], (660149, 2): [660912, 660149]}


def told_in_turn(quests):
    told = dict.fromkeys(IN_TURN, 0)
    for quest in quests:
        for kind in ((quest["desc"], None), (quest["desc"], quest["number"])):
            if kind in IN_TURN:
                quest = {**quest, "desc": IN_TURN[kind][told[kind] % len(IN_TURN[kind])]}
                told[kind] += 1
                break
        yield quest


write("questsystem", told_in_turn(line()))
