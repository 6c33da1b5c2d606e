"""stageid: how hard the patients of a stage or a union quest are for a hospital that has outgrown it."""
from common import write


def tenths(band):
    """The cure value of a band of five levels: who never upgraded more than the days ask for wins them still."""
    return 10 + (band - 1) // 3


write("stageid", [{"id": band, "level_index": tenths(band)} for band in range(1, 41)])
