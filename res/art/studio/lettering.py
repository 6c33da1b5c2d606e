"""The name of the game, in letters drawn by hand: strokes of one fat round brush, and things of the hospital where one fits."""
from math import cos, pi, sin

from studio.ink import GOLD, GREY, OUTLINE, RED, disc, group, mix, path, plate

SUNNY, HOSPITAL, BRUSH = '#ff9d1f', '#ee4f66', 15.5

# Each stands on y = 0, small ones are 43 high: how wide it is, its strokes, and the thing that is a part of it.
LATIN = {
    'S': (47, 'M39,-57 C31,-72 5,-69 6,-51 C7,-34 40,-37 40,-18 C40,3 11,5 2,-11', None),
    'u': (44, 'M5,-42 V-18 C5,4 31,4 33,-18 M33,-43 V-12 Q33,-1 40,-1', None),
    'n': (42, 'M5,-43 V0 M5,-22 C9,-48 34,-47 34,-23 V0', None),
    'y': (44, 'M4,-43 V-24 C4,-4 32,-4 34,-24 M35,-43 C37,-6 37,22 10,22', None),
    'H': (54, 'M6,-69 Q8,-34 5,1 M45,-71 Q43,-34 46,1', 'plaster'),
    'o': (52, '', 'sun'),
    's': (37, 'M30,-34 C22,-47 4,-45 5,-32 C6,-21 31,-25 30,-11 C29,4 8,3 2,-7', None),
    'p': (45, 'M5,-42 L4,24 M5,-26 C10,-49 39,-46 38,-21 C37,4 10,4 5,-14', None),
    'i': (17, 'M6,-40 V0', 'heart'),
    't': (35, 'M14,-63 V-14 C14,0 23,2 30,-3 M1,-42 H29', None),
    'a': (47, 'M34,-29 C30,-47 4,-46 4,-21 C4,4 29,4 34,-17 M35,-42 V-12 Q35,-1 41,-1', None),
    'l': (20, 'M6,-71 V-13 Q6,0 14,-1', None),
    ' ': (20, '', None),
}
# These are 84 high, and written with a finer brush.
CHINESE = {
    '阳': (90, 'M9,-76 V2 M9,-76 H30 L19,-50 Q36,-40 31,-26 Q27,-18 17,-23', 'high sun'),
    '光': (92, 'M45,-82 V-44 M17,-72 L27,-54 M74,-72 L63,-54 M5,-41 H86 M32,-40 C32,-18 22,-4 6,1 M57,-40 V-10 Q57,0 67,0 H78 Q86,0 85,-13', None),
    '医': (92, 'M84,-76 H9 V-1 H87 M38,-69 L27,-54 M33,-57 H73 M22,-37 H78 M51,-57 V-37 C49,-25 38,-18 25,-15 M53,-33 Q60,-20 75,-15', None),
    '院': (94, 'M8,-76 V2 M8,-76 H26 L17,-52 Q32,-42 28,-28 Q25,-20 16,-24 M62,-83 V-75 M39,-58 V-69 H86 V-58 M48,-51 H77 M38,-34 H88 M53,-33 C52,-14 46,-4 33,1 M69,-33 V-9 Q69,0 77,0 H83 Q90,0 89,-12', None),
}


def bandage(x, y, size, turned):
    """A plaster, stuck on whatever it crosses."""
    holes = ''.join(disc(i * 5, j * 5, 1.3, '#c98f5e', 'none', 0) for i in (-1, 0, 1) for j in (-1, 0, 1))
    return group(plate(-27, -11, 54, 22, 10, '#f8c795', OUTLINE, 2.6) + plate(-10, -10, 20, 20, 2, '#fde3c4', '#dba873', 1.4) + holes
        + path('M-22,-5 Q-20,-8 -15,-8', stroke='#ffffff', width=2.2, stroke_opacity=.8), transform=f'translate({x},{y}) rotate({turned}) scale({size})')


def smiling_sun(x, y, r):
    rays = ''.join(path(f'M{x + r * 1.16 * cos(a):.1f},{y + r * 1.16 * sin(a):.1f} L{x + r * 1.42 * cos(a):.1f},{y + r * 1.42 * sin(a):.1f}', stroke=SUNNY, width=r * .24)
        for a in (i * pi / 5 + .3 for i in range(10)))
    face = ''.join(disc(x + s * r * .34, y - r * .12, r * .11, OUTLINE, 'none', 0) + disc(x + s * r * .56, y + r * .18, r * .14, '#ff9d7a', 'none', 0) for s in (-1, 1))
    return (rays + disc(x, y, r * .98, GOLD, SUNNY, r * .16) + face + path(f'M{x - r * .26},{y + r * .16} Q{x},{y + r * .54} {x + r * .26},{y + r * .16}', stroke=OUTLINE, width=r * .13)
        + path(f'M{x - r * .62},{y - r * .36} Q{x - r * .4},{y - r * .7} {x},{y - r * .74}', stroke='#ffffff', width=r * .15))


HEART = 'M6,-51 C-8,-60 -3,-72 6,-65 C15,-72 20,-60 6,-51Z'
# The ground below a thing, which is so much wider where the edge of the name goes around it; and the thing itself.
THINGS = {
    'plaster': (lambda colour, more: path('M8,-35 H43', stroke=colour, width=18 + more), lambda: bandage(25.5, -35, .86, -7)),
    'sun': (lambda colour, more: disc(25, -21, 23, colour, colour, more), lambda: smiling_sun(25, -21, 18)),
    'high sun': (lambda colour, more: disc(63, -38, 26, colour, colour, more), lambda: smiling_sun(63, -38, 20)),
    'heart': (lambda colour, more: path(HEART, colour, colour, 3 + more), lambda: path(HEART, RED, RED, 3) + path('M0,-62 Q1,-65 4,-64', stroke='#ffffff', width=2)),
}


# Where the last letter of "Sunny" ends, a stethoscope begins, and lies below the word.
TUBE, EAR = 'M207,22 C172,36 108,21 58,26', (46, 27)


def stethoscope():
    return (path(TUBE, stroke=OUTLINE, width=9.4) + path(TUBE, stroke='#64b5f0', width=4.8) + disc(*EAR, 12, GREY, OUTLINE, 2.8) + disc(*EAR, 6.4, '#eef2fb', '#8b90ac', 1.6))


def name_of_game(text, x, y, size, bounce=None):
    """The middle of the line is at (x, y); `bounce` lifts one letter after the other."""
    letters, left = [], 0
    brush = BRUSH if text[0] in LATIN else 10.5
    first_word = text.find(' ') if ' ' in text else len(text) // 2
    for i, character in enumerate(text):
        wide, strokes, thing = (LATIN if character in LATIN else CHINESE)[character]
        up = 4 if i % 2 else -2
        if bounce is not None:
            up += 14 * max(0, 1 - abs(bounce - i * 3.4 - 4) / 3.4)
        letters.append((f'translate({left},{-up:.1f}) rotate({-2.5 if i % 2 else 2} {wide / 2} -20)', strokes, thing, SUNNY if i < first_word else HOSPITAL))
        left += wide + (7.5 if brush == BRUSH else 10)

    def line(strokes, colour, width, **more):
        return path(strokes, stroke=colour, width=width, **more) if strokes else ''

    def write(colour, more, down=0):
        return group(*(group(line(strokes, colour, brush + more), thing and THINGS[thing][0](colour, more) or '', transform=place)
            for place, strokes, thing, _ in letters), path(TUBE, stroke=colour, width=6 + more) + disc(*EAR, 10, colour, colour, more) if text[0] == 'S' else '', transform=f'translate(0,{down})')

    def paint(place, strokes, thing, colour):
        shine = line(strokes, mix(colour, '#ffffff', .5), brush * .2, transform=f'translate({-brush * .15:.1f},{-brush * .17:.1f})')
        return group(line(strokes, colour, brush), shine, thing and THINGS[thing][1]() or '', transform=place)

    tail = stethoscope() if text[0] == 'S' else ''
    return group(group(write('#2f4a7a', 19, 11), opacity=.22) + write(OUTLINE, 19, 5) + write(OUTLINE, 19) + write('#ffffff', 11) + tail + ''.join(paint(*one) for one in letters),
        transform=f'translate({x - left * size / 2:.1f},{y}) scale({size})')
