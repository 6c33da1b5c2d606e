"""model: the sprite sheets of everybody who walks through the hospital, and how many frames each animation has."""
from common import read, write

# The frames of each animation, for all sheets of a kind. An animation that is not named has none.
STAFF = {"run": 6, "idle": 1, "clear": 12, "work": 12, "cure": 12, "op": 12, "drink": 24, "die": 1, "sit": 1,
         "jiaohua": 12}
CLEANER = {**STAFF, "clear": 9, "work": 0, "op": 13}
FLYING_CLEANER = {**CLEANER, "work": 2, "op": 8, "die": 0}
PATIENT = {"run": 6, "idle": 1, "cure": 12, "drink": 24, "die": 1, "sit": 1}
VISITOR = {"run": 6, "idle": 1, "work": 8, "cure": 6, "op": 8, "die": 1}
DEATH = {"run": 6, "idle": 1, "cure": 8, "op": 8, "die": 8}

ACTIONS = ("run", "idle", "clear", "work", "cure", "op", "drink", "die", "sit", "jiaohua")
KINDS = {3: "doctor", 4: "nurse", 5: "cleaner"}
VISITORS = {600: "rabbit", 700: "pet", 799: "thief", 800: "inspector", 999: "death"}

FIGHTER = 3006  # whoever works in the witch doctor's room is dressed like this
FLYING = (5004, 50040)
SKILLED = (3021, 3033)  # one sees when their skill is at work, or has worn them out
SHORT_FRAME_NAMES = {5001: "cleaner_001", 50040: "cleaner_0040"}
# How many faces the patients of a kind have, by the hospital level that brings them: the first kinds are a crowd.
FACES = {2: 6, 20: 5, 30: 4, 200: 2}
SAME_LOOK_FOR_LIFE = 632764  # gear with this effect brings no new look


def model_row(look, folder, file, frames, cured=None, faces=1):
    name = SHORT_FRAME_NAMES.get(look, file)
    row = {"id": look, "path": f"res/model/{folder}/", "file": file, "file_heal": cured or file,
           "action_file": name, "action_file_heal": cured or name}
    return {**row, **{f"action_{action}": frames.get(action, 0) for action in ACTIONS}, "faces": faces}


def staff_looks():
    """Every look that somebody on the staff has, and its like in full exclusive gear."""
    gear = read("exclusive")
    looks = {FIGHTER}
    for kind in read("employee").values():
        looks.add(kind["image_id"])
        if kind["id"] in gear and gear[kind["id"]]["ex_des"] != SAME_LOOK_FOR_LIFE:
            looks.add(10 * kind["image_id"])
    return looks


def staff_row(look):
    kind = KINDS[int(str(look)[0])]
    frames = FLYING_CLEANER if look in FLYING else CLEANER if kind == "cleaner" else STAFF
    return model_row(look, kind, f"{kind}_{look}", frames, f"{kind}_{look}_heal" if look in SKILLED else None)


def patient_row(kind):
    faces = next(number for level, number in FACES.items() if kinds[kind]["unlock_level"] <= level)
    return model_row(kind, "patient", f"patient_{kind}", PATIENT, f"patient_{kind}_heal", faces)


def visitor_row(look, name):
    return model_row(look, "other", name, DEATH if name == "death" else VISITOR)


kinds = read("patient")
write("model", [*map(staff_row, staff_looks()), *map(patient_row, kinds),
                *(visitor_row(look, name) for look, name in VISITORS.items())])
