"""stageid: how hard the patients of a stage or a union quest are for a hospital that has outgrown it."""
from common import write


def tenths(band):
    """The cure value of a band of five levels: quickly harder at first, then half as fast."""
    return 9 + band if band <= 6 else 15 + (band - 6) // 2


write("stageid", [{"id": band, "level_index": tenths(band)} for band in range(1, 41)])
