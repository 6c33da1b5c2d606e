"""tech: what each treatment room can cure at each level of its research."""
from common import between, read, rounded, worth, write

# For each treatment room: its text ids, its pictures' name, and for each level from 1 the diseases that it adds. It opens one
# hospital level before their patients come, so that it pays as soon as it is done. Where that is set by hand, the level comes
# first: in the first evenings, in late ones, and where a research adds no disease but makes the room faster instead. These
# stand where nothing else opens.
LINES = {
    200: (600714, 642200, "zhiyao", [(1, 200000, 200006), (4, 200001, 200003), (8,), (200010,), (29,), (34,),
                                     (41,), (48,)]),
    201: (600715, 642201, "zhushe", [(5, 201000, 201001), (10, 201002, 201004), (19, 201007), (201009,), (39,),
                                     (44,), (52,), (58,)]),
    202: (600716, 642202, "zhengrong", [(12, 202000), (15, 202003), (202004,), (202005,), (202006,), (202007,),
                                        (62,)]),
    203: (600717, 642203, "dianji", [(15, 203000, 203001), (203003,), (203005,), (203006,), (203007,), (203009,),
                                     (82, 203010), (122,)]),
    204: (600718, 642204, "shoushu", [(204001, 204003), (204002,), (204005,), (204007,), (204008,), (204009,),
                                      (64,), (68,)]),
    205: (600719, 642205, "wushu", [(205001,), (205002,), (205004,), (205005,), (205006,), (205007,), (88, 205008),
                                    (156,)]),
    206: (520437, 642206, "acupuncture", [(206000,), (206001,), (206003,), (206004,), (206005,), (80, 206006),
                                          (91, 206007), (108,), (126,)]),
    207: (501550, 642207, "shenghua", [(70, 207002), (73, 207003), (79, 207004), (86, 207005), (96, 207006),
                                       (112, 207007), (128, 207008)]),
    208: (630465, 630466, "chuansong", [(110, 208001), (120, 208002), (140, 208003, 208009), (150, 208004, 208008),
                                        (158, 208005), (165, 208006), (172, 208007)]),
    209: (631903, 642209, "wishing", [(130, 209001), (136, 209002), (146, 209003), (155, 209004), (166, 209005),
                                      (199,)]),
    210: (632164, 642210, "clone", [(160, 210001), (170, 210002), (180, 210004), (190, 210005), (196, 210006)]),
}

# Nobody needs research to treat this one.
ALWAYS_OPEN = 200011

FASTER = 500  # hundredths of a percent of the room's work time, for each level without a new disease


def price(level):
    """What it costs in money to go on from a research that the hospital opened at this level."""
    return rounded(worth(level) * (between(level, [(1, 0.3), (15, 0.3), (20, 0.15)]) + 0.5 * (level / 100) ** 3))


def seconds(level):
    """How long it takes."""
    return max(120, int(level ** 1.28) * 25)


# Money and seconds of single steps. The first injections are there before their patients have waited too long.
BY_HAND = {7100: (price(5), 120), 7101: (price(5), 300),
           7801: (500000, 1800), 7802: (1000000, 3600), 7803: (2000000, 14400), 7804: (3000000, 21600),
           7805: (4000000, 30000), 7806: (5000000, 39600)}


def opened(room, step):
    """The hospital level that opens a research, and its diseases."""
    if step[0] < 1000:
        return step
    first = min(patient["unlock_level"] for patient in read("patient").values() if patient["disease"] in step)
    return max(read("build")[room]["unlock_lv"], first - 1), *step


def rows():
    for room, (name, description, picture, steps) in LINES.items():
        levels = [opened(room, step) for step in steps]
        open_diseases = [ALWAYS_OPEN] if room == 200 else []
        cd_rate = 0
        for level, (unlock, *diseases) in enumerate([(levels[0][0],)] + levels):
            tech = 7000 + 100 * (room - 200) + level
            open_diseases += diseases
            if tech == 7803:  # the dialogs show them in this order
                open_diseases = [208001, 208009, 208002, 208003]
            if level and not diseases:
                cd_rate += FASTER
            money, cd = BY_HAND.get(tech, (price(unlock), seconds(unlock)))
            first, second = (diseases + [0, 0])[:2]
            yield {
                "id": tech, "room_type": room, "level": level, "tech_name": name, "desc": description,
                "image": "level_tech_" + picture, "unlock_lv": unlock, "upgrade_money": money, "upgrade_cd": cd,
                "disease_all": ",".join(map(str, open_diseases or [0])), "unlock_disease1": first,
                "unlock_disease2": second, "cd_rate": cd_rate,
            }


write("tech", rows())
