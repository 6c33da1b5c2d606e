"""stageid: how hard the patients of a stage or a union quest are for a hospital that has outgrown it. Also what the stages
from level 20 on pay in experience."""
import levels  # noqa: F401  what it writes is read here
from common import read, taught, write


def tenths(band):
    """The cure value of a band of five levels: who never upgraded more than the days ask for wins them still."""
    return 10 + (band - 1) // 3


def stage_row(stage):
    """One and two stars bring experience, the third a box."""
    if stage["unlock"] < 20:
        return stage
    return {**stage, "reward1": taught(stage["unlock"], lambda _: 2000), "reward2": taught(stage["unlock"], lambda _: 6000)}


write("stageid", [{"id": band, "level_index": tenths(band)} for band in range(1, 41)])
write("stage", map(stage_row, read("stage").values()))
