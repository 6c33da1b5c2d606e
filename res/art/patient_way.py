"""The lawn with the road to a cure: rooms stand on it, and whoever is to be cured walks from one to the next."""
from studio import green
from studio.easel import picture
from studio.ink import GOLD, ORANGE, RED, group, path, plate, shade

WIDE, HIGH, ROAD = 400, 214, 92
WAY = f'M-12,{ROAD + 8} Q70,{ROAD + 18} 140,{ROAD + 6} T280,{ROAD + 6} T412,{ROAD}'


def short_way():
    """The same in the handbook, where only the signs of the rooms stand on it."""
    wide, high, middle = 636, 74, 37
    way = f'M-12,{middle + 6} Q150,{middle - 8} 318,{middle + 4} T648,{middle}'
    road = ''.join(path(way, stroke=colour, width=width) for colour, width in ((shade('#e3cfa4', .62), 31), ('#e3cfa4', 28), ('#f6e8c9', 22)))
    road += path(way, stroke=shade(ORANGE, .78), width=7, stroke_dasharray='.1 17') + path(way, stroke=ORANGE, width=4.6, stroke_dasharray='.1 17')
    plants = ''.join(green.at(x, y, plant, size) for x, y, plant, size in ((30, 34, green.round_tree('#f2a6bd'), .5), (112, 66, green.flowers((RED, GOLD, '#ffffff')), .7),
        (560, 64, green.bush('#86cc6c', RED), .7), (606, 34, green.broad_tree('#7cc96a'), .5)))
    inside = f'<clipPath id="lawn"><rect x="1.6" y="1.6" width="{wide - 3.2}" height="{high - 3.2}" rx="15"/></clipPath>'
    return inside + plate(1, 1, wide - 2, high - 2, 16, '#d5edbd', '#b9d99a', 2) + group(road + plants, clip_path='url(#lawn)')


def lawn():
    # Words stand below the road: nothing grows there.
    road = ''.join(path(WAY, stroke=colour, width=width) for colour, width in ((shade('#e3cfa4', .62), 27), ('#e3cfa4', 24), ('#f6e8c9', 19)))
    road += path(WAY, stroke=shade(ORANGE, .78), width=7, stroke_dasharray='.1 17') + path(WAY, stroke=ORANGE, width=4.6, stroke_dasharray='.1 17')
    trees = ''.join(green.at(x, y, tree, size) for x, y, tree, size in (
        (20, 48, green.round_tree('#f2a6bd'), .5), (132, 36, green.broad_tree('#7cc96a'), .42), (262, 36, green.round_tree('#f2a6bd'), .42), (378, 46, green.fir('#66b37d'), .5)))
    inside = f'<clipPath id="lawn"><rect x="1.6" y="1.6" width="{WIDE - 3.2}" height="{HIGH - 3.2}" rx="17"/></clipPath>'
    return inside + plate(1, 1, WIDE - 2, HIGH - 2, 18, '#e3f3d0', '#b9d99a', 2) + group(trees + road, clip_path='url(#lawn)')


picture('img/patient_way', WIDE, HIGH, lawn)
picture('img/disease_way', 636, 74, short_way)
