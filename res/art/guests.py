"""Where one meets those who can be asked into the hospital: the dog in its garden, and others on their way to the door."""
from morning import cloud, hospital
from scenery import day
from studio import green
from studio.easel import picture
from studio.ink import BLUE, GOLD, ORANGE, OUTLINE, PINK, RED, WOOD, disc, glyph, group, oval, path, plate, polygon, shade
from village import framed


def fence(wide, y):
    posts = ''.join(path(f'M{x},{y} v-34 l8,-8 l8,8 v34Z', '#ffffff', width=1.8) for x in range(6, wide, 34))
    return plate(-5, y - 28, wide + 10, 7, 0, '#ffffff', width=1.8) + plate(-5, y - 13, wide + 10, 7, 0, '#ffffff', width=1.8) + posts


def kennel(x, y):
    """From the front, with a bone over its door."""
    wall = plate(-62, -86, 124, 86, 4, shade(WOOD, 1.25), width=2.2) + path('M-61,-60 H61 M-61,-32 H61', stroke=WOOD, width=2)
    door = path('M-30,0 V-38 Q-30,-66 0,-66 Q30,-66 30,-38 V0Z', '#6d4b3a', width=2.2)
    roof = polygon([(-80, -80), (0, -138), (80, -80), (70, -68), (0, -118), (-70, -68)], RED, width=2.2)
    gable = polygon([(-62, -82), (0, -126), (62, -82)], shade(WOOD, 1.25), width=2)
    return group(oval(4, 2, 84, 9, '#2b2b4a', fill_opacity=.14), wall, gable, glyph('🦴', 0, -88, 34), door, roof, transform=f'translate({x},{y})')


def sitting_dog(x, y):
    """As one sees its face: the two front paws together, the tail to one side."""
    coat, dark = '#e5ae70', '#a9744f'
    tail = path('M38,-20 Q78,-22 70,-62', width=22) + path('M38,-20 Q78,-22 70,-62', stroke=coat, width=17.6)
    thighs = ''.join(oval(side * 34, -22, 25, 23, coat, OUTLINE, 2.2) + oval(side * 38, -5, 20, 8, coat, OUTLINE, 2.2) for side in (-1, 1))
    body = path('M-34,-14 Q-44,-70 -22,-104 H22 Q44,-70 34,-14Z', coat, width=2.2) + path('M-15,-96 Q0,-38 15,-96Z', '#fff3e4', 'none', 0)
    paws = ''.join(path(f'M{side * 13 - 11},-58 V-8 q0,8 11,8 t11,-8 V-58', coat, width=2.2) + path(f'M{side * 13 - 4},-5 v-6 M{side * 13 + 4},-5 v-6', dark, dark, 2) for side in (-1, 1))
    collar = path('M-27,-80 Q0,-64 27,-80', stroke=OUTLINE, width=13) + path('M-27,-80 Q0,-64 27,-80', stroke=RED, width=9) + disc(0, -66, 8, GOLD, width=2)
    return group(oval(0, 0, 82, 11, '#2b2b4a', fill_opacity=.16), tail, thighs, body, paws, collar, glyph('🐕', 0, -138, 122), transform=f'translate({x},{y})')


def dog_garden():
    wide, high = 806, 334
    hills = (path(f'M0,150 Q150,112 330,140 T{wide},124 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6)
        + plate(-5, 178, wide + 10, high, 0, '#aed982', 'none', 0))
    back = ((34, 172, green.broad_tree('#7cc96a'), 1.5), (344, 170, green.round_tree('#f2a6bd'), 1.3), (612, 170, green.broad_tree('#86cc6c'), 1.3),
        (782, 174, green.round_tree('#f2a6bd'), 1.4))
    front = ((22, 316, green.flowers((RED, GOLD, '#ffffff')), 1.6), (782, 318, green.bush('#86cc6c', RED), 1.7), (410, 322, green.flowers((PINK, '#ffffff', GOLD)), 1.5))
    play = oval(212, 292, 150, 26, '#c5e89a', fill_opacity=.8)
    ball = disc(110, 282, 19, BLUE, width=2.2) + path('M93,276 Q110,287 127,276', stroke='#ffffff', width=4)
    bowl = path('M300,308 l-7,20 h56 l-7,-20Z', ORANGE, width=2.2) + oval(321, 308, 21, 5, '#8a5a3a', OUTLINE, 1.8)
    return framed(wide, high, 14, day(wide, high) + cloud(130, 44, 1.1, '#ffffff') + cloud(330, 34, .9, '#ffffff') + cloud(700, 30, 1, '#ffffff') + hills
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in back) + fence(wide, 190) + kennel(92, 224) + play
        + sitting_dog(226, 296) + ball + bowl + glyph('💖', 318, 92, 40) + glyph('💗', 346, 130, 24)
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in front))


def forecourt():
    """The way to the hospital, free for somebody who comes along it."""
    wide, high = 388, 196
    hills = path(f'M0,104 Q90,74 200,96 T{wide},86 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6) + path(f'M0,122 Q190,108 {wide},120 V{high} H0Z', '#aed982', '#8bb971', 1.8)
    way = path(f'M-6,172 Q194,150 {wide + 6},168 V190 Q194,176 -6,198Z', '#f6e8c9', '#d9c498', 1.8) + path('M70,128 Q78,150 66,168 H118 Q104,148 108,128Z', '#f6e8c9', '#d9c498', 1.6)
    plants = ((300, 130, green.broad_tree('#7cc96a'), 1.1), (352, 132, green.round_tree('#f2a6bd'), 1.2), (268, 138, green.bush('#86cc6c', RED), 1))
    return framed(wide, high, 14, day(wide, high) + cloud(210, 34, .8, '#ffffff') + cloud(330, 24, .7, '#ffffff') + hills + hospital(90, 130, .92) + way
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants))


picture('expansion_store/pet', 806, 334, dog_garden)
picture('scenery/forecourt', 388, 196, forecourt)
