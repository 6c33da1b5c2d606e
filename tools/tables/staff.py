"""employeestar, expreward, restexp and study: what experience makes of the staff."""
from common import rounded, write

STARS = range(1, 61)
HOSPITAL_LEVELS = range(1, 201)
STUDY_LEVELS = range(1, 11)

# The experience that leads out of each star. For a long time it is about what a thick book holds at the hospital level that
# has such staff: whoever reads sees them grow.
EXPERIENCE = [
    2000, 10000, 30000, 30000, 30000, 34000, 38000, 40000, 43000, 47000,
    53000, 62000, 76000, 94000, 118000, 148000, 184000, 230000, 280000, 340000,
    410000, 490000, 590000, 700000, 840000, 1000000, 1200000, 1450000, 1700000, 2050000,
    2450000, 2900000, 3300000, 3670000, 4080000, 4540000, 5050000, 5620000, 6250000, 6950000,
    7720000, 8570000, 9500000, 10520000, 11630000, 12840000, 14150000, 15570000, 17100000, 18760000,
    21000000, 24000000, 28000000, 32000000, 36000000, 40000000, 45000000, 50000000, 55000000, 60000000]

# The rooms whose work can be studied.
ROOMS = [*range(100, 111), *range(200, 209)]
MASTERY = 86160


def star_row(star):
    """Work speed grows up to star 8, from there on energy and morale do."""
    stamina = 0 if star <= 8 else 10 * (star - 8) if star <= 26 else 180 + 5 * (star - 26)
    return {"id": star, "exp": EXPERIENCE[star - 1], "star_rate": 10 * (star - 1),
            "workcd_rate": 500 * (min(star, 8) - 1), "energy": stamina, "mood": stamina}


def book_row(tens):
    """A golden book is worth a star to the staff that most hospitals have at these ten levels."""
    star = min(-(-7 * (10 * tens - 5) // 20), STARS[-1])
    golden = max(100000, EXPERIENCE[star - 1])
    return {"id": 999 + tens, "lvl": 10 * tens, **{f"exp{size}": golden * part // 10
                                                   for size, part in enumerate((3, 4, 5, 7, 10), 1)}}


def rest_row(level):
    """The experience of a minute in bed: one more every ten hospital levels, above 100 two more."""
    tens = -(-level // 10)
    exp = tens + max(0, tens - 10)
    return {"id": level, "exp": 2 if level == 10 else exp}


def study_row(room, level):
    """The first level comes in a quarter of an hour, and brings a fifth of what the last one does."""
    need = MASTERY if level == 10 else rounded(MASTERY * (level / 10) ** 2.2)
    return {"id": 100 * room + level, "exp_need": need, "skill_chance": 20 + 2 * level, "extra_ability": 10 + 3 * level,
            "skill_look": f"jncf_{-(-level // 2)}"}


write("employeestar", map(star_row, STARS))
write("expreward", map(book_row, range(1, 21)))
write("restexp", map(rest_row, HOSPITAL_LEVELS))
write("study", (study_row(room, level) for room in ROOMS for level in STUDY_LEVELS))
