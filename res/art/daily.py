"""What each day brings: the calendar's shine, the papers on the quests' board, and the lucky wheel."""
from math import cos, pi, sin

from studio.easel import picture, sheet
from studio.ink import BLUE, GOLD, GREEN, ORANGE, OUTLINE, PINK, RED, disc, fall, glyph, path, plate, polygon, shade, star_points, words


def floating(sign):
    """A bubble over a building that has something for the player."""
    tail = 'M24,54 L32,68 L40,54'
    return (path(tail, '#ffffff', width=2.2) + disc(32, 30, 27, '#ffffff', width=2.2) + path(tail, '#ffffff', 'none', 0)
        + disc(32, 30, 22.5, '#fff0c2', 'none', 0) + sign)


picture('dailylogin/great', 80, 106,
    fall('gold', '#fff6cf', '#ffd766') + plate(1.4, 3, 77.2, 101.6, 15, shade(GOLD, .74), OUTLINE, 2) + plate(1.4, 1.4, 77.2, 100, 15, 'url(#gold)', OUTLINE, 2)
    + ''.join(path(f'M40,53 L{40 + 46 * cos(a - .11):.1f},{53 + 46 * sin(a - .11):.1f} L{40 + 46 * cos(a + .11):.1f},{53 + 46 * sin(a + .11):.1f}Z', '#ffffff', 'none', 0, fill_opacity=.5)
        for a in (k * pi / 6 for k in range(12)) if abs(cos(a)) < .8)
    + plate(3.8, 3.8, 72.4, 95.2, 12.6, 'none', '#ffffff', 2, stroke_opacity=.85))
picture('dailylogin/present_waits', 64, 70, floating(glyph('🎁', 32, 29, 32)))
picture('gamble/free_spin', 64, 70, floating(glyph('🎡', 32, 29, 32)))


def shine(step):
    """Light runs around a day of the calendar."""
    w, h, turn = 88, 114, step / 12
    out = (plate(11, 11, w - 6, h - 6, 20, 'none', '#ffffff', 9, stroke_opacity=round(.35 + .2 * sin(turn * 2 * pi), 2))
        + plate(11, 11, w - 6, h - 6, 20, 'none', GOLD, 4.4))
    for k in range(6):
        along = (turn / 3 + k / 6) % 1 * 2 * (w + h)
        x, y = ((along, 0) if along < w else (w, along - w) if along < w + h else (2 * w + h - along, h) if along < 2 * w + h else
            (0, 2 * (w + h) - along))
        out += polygon(star_points(8 + x, 8 + y, 7.5, .34, 4), '#ffffff', OUTLINE, 1.1)
    return out


sheet('dailylogin/qdklq', lambda: [(f'qdklq_{i + 1:04d}', 104, 130, shine(i)) for i in range(12)])


# --- the board ---

def paper(drawing):
    """It leans with the board, which looks to the lower left."""
    return f'<g transform="matrix(1,.5,0,1,2,1)">{drawing}</g>'


SHEET = plate(1, 1, 12, 14, 1.4, '#fff3b0', width=1) + path('M3.6,6.4 h6.6 M3.6,9 h6.6 M3.6,11.6 h4', stroke='#b39a6a', width=1)
PIN = disc(7, 2.6, 1.5, RED, width=.7)
picture('dailyquest/dailyquest_a', 18, 24, paper(SHEET + PIN))
picture('dailyquest/dailyquest_b', 18, 24, paper(plate(1.6, 1.6, 10.8, 12.8, 1.4, '#f3e6cc', '#dcc8a0', .8) + PIN))
picture('dailyquest/dailyquest_done', 18, 24,
    paper(plate(1, 1, 12, 14, 1.4, GREEN, width=1) + path('M3.6,8.4 L6.2,11.2 L10.6,5', stroke='#ffffff', width=2.4)))


# --- the lucky wheel ---

SIZE = 500


def around(turn, r):
    return SIZE / 2 + r * sin(turn * 2 * pi), SIZE / 2 - r * cos(turn * 2 * pi)


def lamps(lit):
    """Every second one is lit; the game shows both pictures in turn."""
    out = ''
    for k in range(32):
        x, y = (round(one, 1) for one in around((k + .5) / 32, 238))
        bright = k % 2 == lit
        out += ((disc(x, y, 9, GOLD, 'none', 0, fill_opacity=.35) if bright else '')
            + disc(x, y, 5, '#fff7cf' if bright else '#c98a9c', width=1.6))
    return out


OUTER, INNER = 227, 146


def sectors():
    """Sixteen, which turn within the rim."""
    outer, middle, sectors = OUTER, SIZE / 2, ''
    for k in range(16):
        (ax, ay), (bx, by) = around((k - .5) / 16, outer), around((k + .5) / 16, outer)
        sectors += path(f'M{middle},{middle} L{ax:.1f},{ay:.1f} A{outer},{outer} 0 0,1 {bx:.1f},{by:.1f}Z', ('#f9b6c2', '#ffe2a0')[k % 2],
            '#a8506a', 2)
    return sectors + disc(middle, middle, outer, 'none', GOLD, 4)


def rim():
    return fall('body', '#f58a98', RED, shade(RED, .8)) + disc(SIZE / 2, SIZE / 2, 248, 'url(#body)', width=3) + lamps(0)


def hub():
    """It stands still, and has room for the prize and the button."""
    middle = INNER + 2
    return (fall('middle', '#7a66ad', '#65539a') + disc(middle, middle, INNER, 'url(#middle)', '#43365f', 3) + disc(middle, middle, INNER - 5, 'none', GOLD, 3)
        + ''.join(polygon(star_points(middle + r * cos(a), middle + r * sin(a), s, .4, 4), '#ffffff', 'none', 0, fill_opacity=.25)
            for a, r, s in ((.4, 112, 9), (1.9, 96, 6), (2.9, 112, 8), (3.9, 116, 7), (5.3, 108, 10))))


picture('gamble/machine', SIZE, SIZE, rim)
picture('gamble/sectors', SIZE, SIZE, sectors)
picture('gamble/hub', 2 * INNER + 4, 2 * INNER + 4, hub)
picture('gamble/pointer', 40, 84, path('M20,66 L7,27 A15,15 0 1,1 33,27Z', BLUE, width=2.6) + disc(20, 20, 6, '#ffffff', width=2))
picture('gamble/lamps', SIZE, SIZE, lambda: lamps(1))
for name, colour in (('prize', '#ffffff'), ('prize_rare', '#dcc6ff'), ('prize_best', GOLD)):
    picture(f'gamble/{name}', 72, 72, disc(36, 36, 33, colour, width=2.2))
picture('gamble/gamble_icon_cover', 92, 92,
    disc(46, 46, 39, 'none', '#fff2a8', 11, stroke_opacity=.6) + disc(46, 46, 38, 'none', OUTLINE, 8) + disc(46, 46, 38, 'none', GOLD, 5))
picture('gamble/question', 150, 140,
    ''.join(polygon(star_points(x, y, r, .38, 4), c, OUTLINE, 1.2)
        for x, y, r, c in ((18, 36, 11, GOLD), (134, 26, 13, '#ffffff'), (128, 104, 9, GOLD), (22, 104, 8, PINK)))
    + glyph('🎁', 75, 76, 92) + disc(108, 104, 24, ORANGE, width=2.4) + words(108, 116, '?', 32, rim=shade(ORANGE, .6)))
