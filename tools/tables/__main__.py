"""Writes the tables whose rows follow a formula: python3 tools/tables

Every other file of this folder writes its tables when it is imported. To change a curve, change it there, run this
and commit what it wrote. Rows that follow no formula are edited in res/data itself.
"""
import importlib
from pathlib import Path

for module in sorted(Path(__file__).parent.glob("*.py")):
    if module.stem not in ("__main__", "common"):
        importlib.import_module(module.stem)
