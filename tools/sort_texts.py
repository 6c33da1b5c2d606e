#!/usr/bin/env python3
"""Sorts the language files by id, as they must stand after several people have added texts.

Rows that are there twice are kept once; an id with two different texts is listed, for a person to choose.
"""
import pathlib
import sys

folder = pathlib.Path(__file__).resolve().parent.parent / "res/data/lang"
undecided = 0
for path in sorted(folder.glob("*.tsv")):
    header, *rows = path.read_text(encoding="utf-8").split("\n")
    rows = sorted({row for row in rows if row and row != header}, key=lambda row: int(row.split("\t")[0]))
    path.write_text("\n".join([header, *rows]) + "\n", encoding="utf-8", newline="\n")
    for one, next_one in zip(rows, rows[1:]):
        if one.split("\t")[0] == next_one.split("\t")[0]:
            print(f"{path.name}: choose one:\n  {one}\n  {next_one}")
            undecided += 1
sys.exit(1 if undecided else 0)
