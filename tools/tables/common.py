"""Reads and writes the tables in res/data."""
from pathlib import Path

FOLDER = Path(__file__).parents[2] / "res" / "data"


def read(name):
    """The rows of a table by id, each a dictionary; numbers are numbers."""
    lines = (FOLDER / f"{name}.tsv").read_text(encoding="utf-8").splitlines()
    columns = lines[0].split("\t")
    rows = {}
    for line in lines[1:]:
        cells = (int(cell) if cell.lstrip("-").isdigit() else cell for cell in line.split("\t"))
        row = dict(zip(columns, cells))
        rows[row["id"]] = row
    return rows


def write(name, rows):
    """Writes a table; its columns are those of the first row, in their order."""
    rows = sorted(rows, key=lambda row: row["id"])
    columns = list(rows[0])
    lines = ["\t".join(columns)]
    lines += ["\t".join(str(row[column]) for column in columns) for row in rows]
    (FOLDER / f"{name}.tsv").write_text("\n".join(lines) + "\n", encoding="utf-8")


# What an hour earns where gifts, rewards and research are concerned. Grown hospitals' patients pay up to twice as much: what
# is given stays small beside it.
WORTH = [(15, 38400), (20, 150000), (30, 280000), (40, 480000), (55, 790000), (100, 1200000), (200, 2200000)]


def worth(level):
    """The money of which gifts, rewards and research are shares."""
    return 8700 + 1500 * level + 32 * level ** 2 if level <= WORTH[0][0] else growing(level, WORTH)


# What comes in within an hour then, whatever for: fees, gifts and rewards (`bench/evening` tells it).
PURSE = [(20, 265000), (30, 600000), (40, 1400000), (50, 2800000), (60, 4000000), (100, 5000000), (200, 10000000)]


def purse(level):
    """What one has to spend in an hour of play, from level 20 on. What the player is to choose between costs a share of it."""
    return growing(level, PURSE)


# From the first level on that takes so much, rewards in experience grow with what a level takes.
GROWS_FROM = 150000


def taught(level, pay):
    """What a reward in experience brings at a hospital level. `pay` says it for the first twenty: from there on, it
    stays the same part of a level, and so of a cure."""
    return rounded(pay(min(level, 20)) * max(1, read("experience")[level]["exp"] / GROWS_FROM), 3)


def rounded(amount, digits=2):
    """An amount as a price tag shows it: a few digits that count, then zeros."""
    step = 10 ** max(0, len(str(int(amount))) - digits)
    return int(amount / step + 0.5) * step


def between(level, points):
    """Where a curve stands at a level: straight lines between its points."""
    for (left, low), (right, high) in zip(points, points[1:]):
        if level <= right:
            return low + (high - low) * (level - left) / (right - left)
    return points[-1][1]


def growing(level, points):
    """The same for what grows by the same share with each level."""
    for (left, low), (right, high) in zip(points, points[1:]):
        if level <= right:
            return low * (high / low) ** ((level - left) / (right - left))
    return points[-1][1]
