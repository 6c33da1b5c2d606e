"""stageid: how hard the patients of a stage or a union quest are for a hospital that has outgrown it. Also what the stages
pay in experience."""
import levels  # noqa: F401  what it writes is read here
from common import read, rounded, write


def tenths(band):
    """The cure value of a band of five levels: who never upgraded more than the days ask for wins them still."""
    return 10 + (band - 1) // 3


# Of a level, for one star and for two. The third brings a box.
PAYS = 0.04, 0.12


def stage_row(stage):
    one, two = (rounded(share * read("experience")[stage["unlock"]]["exp"], 3) for share in PAYS)
    return {**stage, "reward1": one, "reward2": two}


write("stageid", [{"id": band, "level_index": tenths(band)} for band in range(1, 41)])
write("stage", map(stage_row, read("stage").values()))
