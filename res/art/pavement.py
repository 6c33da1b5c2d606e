"""What belongs on the pavement across the road: chalk of the children who wait there, a gutter, lids, and petals from the trees. All of it is flat, because people walk over it."""
import random

from greenery import SQUARE_TREE
from studio.ink import disc, group, mix, oval, path, shade, words
from terrain import at

WHITE, PINK, BLUE, YELLOW = '#fffaf0', '#f791ae', '#8fc2ee', '#ffdc78'


def chalk(c, x, y, drawing, reach, lies):
    px, py = at(x, y)
    c.add((px - reach, py - reach, px + reach, py + reach), group(drawing, transform=f'matrix({lies},{px},{py})', opacity=.9))


# With ten points to a tile: down the road, or towards whoever looks at the picture.
ALONG_THE_ROAD, FACING = '1.6,.8,-1.6,.8', '1.9,0,0,1.1'


def line(d, colour):
    return path(d, stroke=colour, width=1.2)


def hopscotch():
    rows, number, drawing = (1, 1, 2, 1, 2, 1), 1, ''
    for i, fields in enumerate(rows):
        for field in range(fields):
            top = 11 * field - 5.5 * fields
            drawing += line(f'M{11 * i},{top} h11 v11 h-11Z', (WHITE, PINK, WHITE, BLUE, WHITE, YELLOW)[i]) + words(11 * i + 5.5, top + 8.4, str(number), 8, WHITE)
            number += 1
    return drawing + line('M66,-8 a8,8 0 0 1 0,16Z', YELLOW)


def drawings():
    """A sun, a flower, a house with somebody before it, a heart, and a rainbow."""
    rays = ''.join(f'M{10 * a},{10 * b} L{14 * a},{14 * b} ' for a, b in ((1, 0), (.7, .7), (0, 1), (-.7, .7), (-1, 0), (-.7, -.7), (0, -1), (.7, -.7)))
    yield line(f'M7,0 a7,7 0 1 1 -14,0 a7,7 0 1 1 14,0Z M-3,-1.6 v1 M3,-1.6 v1 M-3,2 q3,3 6,0 {rays}', YELLOW)
    yield ''.join(disc(4.4 * a, 4.4 * b - 6, 3, 'none', PINK, 1.1) for a, b in ((0, -1), (.95, -.3), (.6, .8), (-.6, .8), (-.95, -.3))) + disc(0, -6, 1.8, YELLOW, 'none', 0) + line('M0,1 v13 M0,9 q6,0 7,-5 M0,11 q-6,0 -7,-5', '#b9dfa8')
    yield line('M-12,10 v-13 l9,-8 l9,8 v13Z M-5,10 v-7 h4 v7', BLUE) + line('M13,10 v-6 l-3,6 M13,4 l3,6 M9,1 h8 M13,4 v-5', WHITE) + disc(13, -4, 3, 'none', WHITE, 1.1)
    yield line('M0,9 C-4,5 -10,2 -10,-3 a5,5 0 0 1 10,-1.4 a5,5 0 0 1 10,1.4 C10,2 4,5 0,9Z', PINK)
    yield ''.join(line(f'M{-r},8 a{r},{r} 0 0 1 {2 * r},0', colour) for r, colour in ((16, PINK), (13, YELLOW), (10, BLUE)))


def childrens(c):
    chalk(c, 1.4, 62.6, hopscotch(), 160, ALONG_THE_ROAD)
    for (x, y), drawing in zip(((-1.9, 56.6), (-1.9, 51.4), (-2.2, 66.4), (2, 50.4), (-1.2, 41)), drawings()):
        chalk(c, x, y, drawing, 40, FACING)


def lids(c, stone):
    """Where the rain goes, and where the pipes are."""
    dark = shade(stone, .7)
    for y in (42.4, 52.5, 74.2):
        c.ground((3.1, y, .7, 1.3), shade(stone, .82), dark, 1)
        for i in range(4):
            c.ground((3.25, y + .17 + .28 * i, .4, .12), dark)
    for x, y in ((-2.2, 48.2), (1.6, 67.2), (1.8, 29.6), (-8, 40.4)):
        px, py = at(x, y)
        c.add((px - 20, py - 12, px + 20, py + 12), oval(px, py, 14, 7, shade(stone, .84), dark, 1.2) + oval(px, py, 9.6, 4.8, 'none', dark, .9) + path(f'M{px - 5},{py} h10 M{px},{py - 2.5} v5', stroke=dark, width=.9))


def petals(c, colour):
    dice = random.Random(8)
    x, y = SQUARE_TREE
    for _ in range(46):
        px, py = at(x + abs(dice.gauss(1.6, 2.4)), y + dice.gauss(1, 3.4))
        c.add((px - 4, py - 4, px + 4, py + 4), oval(round(px, 1), round(py, 1), 2.4, 1.3, colour, fill_opacity=.8))


def draw(c, scene):
    stone = scene['paving']
    # A row of long stones parts the way from the place where one stands about.
    c.ground((-.5, 38, .5, 37), shade(stone, .86))
    for y in range(38, 75):
        c.ground((-.42, y + .06, .34, .88), shade(stone, 1.05))
    lids(c, stone)
    if scene['snow']:
        return
    childrens(c)
    petals(c, mix(scene['woods'][3][1], '#ffffff', .2))
