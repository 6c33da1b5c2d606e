#!/usr/bin/python3
"""Makes the hospitals of the neighbours anew: tools/town.py [JOBS [RUN ...]]

The measured player of docs/balance.md plays one hospital for each line of RUNS, with the tables and the rules
as they are now, and everything that it has stays behind at every level. That becomes res/hospitals.zip, which
the server puts up for neighbours, and for whoever tests with a grown hospital (src/server/kept_hospitals.h).
It takes ten minutes on eight cores that have nothing else to do. Where some of RUNS are named, the others stay as
they are, and so do levels that aren't reached. What was played lies in build/town; --pack in place of JOBS packs it
again without playing.
"""
import concurrent.futures
import os
import pathlib
import shutil
import sqlite3
import subprocess
import sys
import zipfile

ROOT = pathlib.Path(__file__).resolve().parent.parent
PLAYED = ROOT / "build/town"
PACKED = ROOT / "res/hospitals.zip"

# Each is another player, by the seed of their luck and taste, and how many hours they play.
RUNS = {1: 28, 2: 28, 3: 28, 4: 28, 5: 20, 6: 20, 7: 14, 8: 14}

# Below this level there is nothing to see yet.
FIRST_LEVEL = 3

# What a hospital is: whoever moves in finds these tables as they were left, and nothing else is touched.
KEPT = [
    "record", "land", "estate", "wallpaper", "expansion", "scene", "stock", "room", "member", "gear", "device", "skill",
    "course", "dormitory", "bed", "staff_link", "research", "research_running", "disease_met", "garage",
    "parking", "safe", "deed", "achievement", "achievement_points", "tutorial", "quest", "goal", "daily_quest",
    "calendar_present", "bill",
]

# What points at another table without saying so.
POINTERS = {("member", "room"): "room", ("device", "member"): "member", ("course", "room"): "room"}

# Seconds since 1970 are told from other numbers by their size, but not where anything is counted.
COUNTED = {"record", "deed", "stock"}
FIRST_TIME, LAST_TIME = 1_690_000_000, 1_800_000_000


def play(seed, hours):
    folder = PLAYED / str(seed)
    shutil.rmtree(folder, ignore_errors=True)
    folder.mkdir(parents=True)
    with open(folder / "diary", "w") as diary:
        subprocess.run([ROOT / "build/game/bench/bench_evening", str(hours * 60), folder, "1", str(seed)],
                       stdout=diary, stderr=subprocess.DEVNULL)
    print(f"{folder.name}: {hours} hours played", flush=True)


def pointers(database, table):
    declared = {row[3]: row[2] for row in database.execute(f"PRAGMA foreign_key_list({table})")}
    declared.update({column: to for (owner, column), to in POINTERS.items() if owner == table})
    return {column: to for column, to in declared.items() if to != "hospital"}


def is_time(value):
    return isinstance(value, (int, float)) and FIRST_TIME < value < LAST_TIME


def cell(value, start):
    if value is None:
        return "\\N"
    assert "\n" not in str(value) and "\t" not in str(value), value
    return str(value) if start is None or not value else f"{int(value - start):+}"


def pack_table(database, table, moment, pointed_at):
    """A line with the columns, then one for each row. What counts from somewhere says so: a "+60" under
    "built+time" is a minute from now, under "room+room" it is the sixtieth of the rooms that are put up."""
    columns = database.execute(f"PRAGMA table_info({table})").fetchall()
    rows = database.execute(f"SELECT * FROM {table}").fetchall()
    if not rows:
        return ["#" + table]  # what a neighbour had there before is gone
    to = pointers(database, table)
    header, cells = ["#" + table], []
    for place, (_, name, _, _, _, _) in enumerate(columns):
        values = [row[place] for row in rows]
        if name == "player" or (name == "id" and "id" not in to and table not in pointed_at and
                                has_own_numbers(database, table)):
            continue
        start = 0
        if name == "id" and table in pointed_at:
            name += "+" + table
        elif name in to:
            name += "+" + to[name]
        elif name == "day" and any(abs(value - moment // 86400) < 1000 for value in values):
            name, start = "day+day", moment // 86400
        elif table not in COUNTED and any(map(is_time, values)):
            name, start = name + "+time", moment
        header.append(name)
        cells.append([cell(value, start if "+" in name else None) for value in values])
    return ["\t".join(header)] + ["\t".join(row) for row in zip(*cells)]


def has_own_numbers(database, table):
    words, = database.execute("SELECT sql FROM sqlite_schema WHERE name = ?", (table,)).fetchone()
    return "AUTOINCREMENT" in words


def pack_hospital(file):
    database = sqlite3.connect(file)
    moment, = database.execute("SELECT until FROM lived").fetchone()
    pointed_at = {to for name in KEPT for to in pointers(database, name).values()}
    lines = [line for name in KEPT for line in pack_table(database, name, moment, pointed_at)]
    return "\n".join(lines) + "\n"


def pack(runs):
    levels = {seed: sorted(int(file.stem) for file in (PLAYED / str(seed) / "levels").glob("*.db")) for seed in runs}
    for seed in runs:
        if not levels[seed]:
            sys.exit(f"hospital {seed} has reached no level: {PLAYED / str(seed)} may tell why")
    texts = {}
    if set(runs) != set(RUNS):
        with zipfile.ZipFile(PACKED) as archive:
            texts = {name: archive.read(name) for name in archive.namelist()}
    for seed in runs:
        for level in levels[seed]:
            if level >= FIRST_LEVEL:
                texts[f"{seed}/{level}"] = pack_hospital(PLAYED / str(seed) / "levels" / f"{level}.db")
        print(f"{seed}: levels {levels[seed][0]} to {levels[seed][-1]}")
    # Whoever is interrupted leaves the old ones.
    unfinished = PACKED.with_suffix(".part")
    with zipfile.ZipFile(unfinished, "w", zipfile.ZIP_DEFLATED, compresslevel=9) as archive:
        for name in sorted(texts, key=lambda name: [int(part) for part in name.split("/")]):
            archive.writestr(zipfile.ZipInfo(name, (2000, 1, 1, 0, 0, 0)), texts[name], zipfile.ZIP_DEFLATED)
    unfinished.replace(PACKED)
    print(f"{PACKED.stat().st_size / 1e6:.2f} MB of 3")


def main():
    how, *named = sys.argv[1:] or [os.cpu_count()]
    runs = [int(run) for run in named] or list(RUNS)
    if how != "--pack":
        subprocess.run([ROOT / "tools/build.sh", "game", "bench_evening"], check=True)
        with concurrent.futures.ThreadPoolExecutor(int(how)) as pool:
            list(pool.map(lambda run: play(run, RUNS[run]), runs))
    pack(runs)


main()
