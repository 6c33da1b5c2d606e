"""Each large window is a place: what it has around its cards is told from afar by its colour, its front and its wall.

A line `place(...)` below makes one, and `tabbed image=place/shop` in a layout stands in it. Its front is what is seen behind the tabs and beside
them, so whatever matters there stands at the right. The wall lies under cards and under words in ink: it has to be light.
"""
from math import cos, radians, sin

from arena import stands
from kit import frame
from scenery import somebody
from studio import green
from studio.easel import picture
from studio.ink import (BLUE, GOLD, GREEN, RED, WOOD, disc, fall, glyph, group, oval, path, plate, polygon, shade, star_points, tag)
from village import cottage

WIDE, HIGH = 904, 572
PAGE = 872, 494


def clipped(name, shape, *drawing):
    return tag('defs', tag('clipPath', shape, id=name)) + group(*drawing, clip_path=f'url(#{name})')


def place(name, colour, front, wall, eaves=str):
    """For windows with tabs, drawn as large as most of them are: in a smaller one the middle gives way. `eaves` hang over the page."""
    def draw():
        wide, high = PAGE
        behind_tabs = lambda drawing, part, foot: clipped(part, path(f'M12,{foot} V34 Q12,12 34,12 H870 Q892,12 892,34 V{foot}Z', '#ffffff', 'none', 0), group(drawing, transform='translate(12,12)'))
        return (frame(colour, WIDE, HIGH, 14) + behind_tabs(front(), 'front', 66) + path('M12,66 H892', width=2.4) + group(clipped('page', plate(1, 1, wide - 2, high - 2, 18, '#ffffff', 'none', 0), wall()),
            plate(1.2, 1.2, wide - 2.4, high - 2.4, 18, 'none', width=2.4), transform='translate(16,64)') + behind_tabs(eaves(), 'eaves', 84))
    picture(f'place/{name}', WIDE, HIGH, draw, (60, 110, 380, 60))


def hall(name, colour, wide, high, wall):
    """For a window with a ribbon. It is drawn as large as that, and `wall` knows how large it is inside."""
    def draw():
        inside = wide - 26, high - 38
        return (frame(colour, wide, high) + group(clipped('inside', plate(0, 0, *inside, 21, '#ffffff', 'none', 0), wall(*inside)),
            plate(0, 0, *inside, 21, 'none', shade(colour, .7), 2), transform='translate(13,13)'))
    picture(f'place/{name}', wide, high, draw, 60)


def plain(colour, high=PAGE[1]):
    return plate(0, 0, WIDE, high, 0, colour, 'none', 0)


def lines(colour, step, width=1.8, wide=PAGE[0], high=PAGE[1], upright=False):
    """Boards, tiles or the lines of a page."""
    return path(''.join(f'M{x},0 V{high}' for x in range(step, wide, step)) if upright else ''.join(f'M0,{y} H{wide}' for y in range(step, high, step)),
        stroke=colour, width=width)


def looking_over(*people, size=1.25, foot=92):
    """They stand behind the page."""
    return ''.join(somebody(model, x, foot, size, mirrored, **({'hands': ((9, 21), (0, 0))} if waves else {})) for model, x, mirrored, waves in people)


# --- the union's clubhouse. Its pennants have the union's own colour, as the ground of its badge has.

def pennants(colour, wide=880, step=30):
    return path(f'M0,3 H{wide}', width=2) + ''.join(polygon([(x, 3), (x + step - 4, 3), (x + step / 2 - 2, 29)], (colour, '#ffffff')[i % 2], width=1.6)
        for i, x in enumerate(range(6, wide, step)))


for number, colour in enumerate((RED, BLUE, GREEN, GOLD), 1):
    picture(f'union/pennants_{number}', 880, 32, pennants(colour))
picture('union/members', 230, 52, lambda: looking_over((3001, 32, False, True), (4001, 84, True, False), (5001, 136, False, False), (3002, 188, True, True)))


def clubhouse():
    return plain('#4d9c62', 90) + lines('#428a56', 26, 2, 880, 90, True)


def club_room():
    return plain('#d9efc6') + lines('#c8e4b1', 40, 2, upright=True) + plate(-4, 440, 900, 80, 0, '#c1e0a6', '#a9ce8c', 1.8)


place('union', '#63b06c', clubhouse, club_room)


# --- the season: a way through its evening

def dusk():
    stars = ''.join(polygon(star_points(x, y, r, .36, 4), '#fff6cf', 'none', 0) for x, y, r in ((330, 14, 4), (402, 34, 3), (470, 12, 3.4), (548, 30, 4), (618, 14, 3), (742, 20, 4), (850, 34, 3)))
    return plain('#4d4a94', 90) + stars + disc(684, 26, 17, '#fff3c4', 'none', 0) + disc(692, 21, 14, '#4d4a94', 'none', 0)


def evening():
    wide, high = PAGE
    trees = ''.join(green.at(x, y, plant, k) for x, y, plant, k in ((300, 462, green.round_tree('#f2a6bd'), 1.2), (580, 476, green.broad_tree('#86cc6c'), 1.2), (420, 478, green.flowers((RED, GOLD, '#ffffff')), 1.3)))
    return (tag('defs', fall('sky', '#5a54a3', '#a784cf', '#f6b9b2', '#ffdcae')) + plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0) + disc(600, 190, 96, '#ffe9a8', 'none', 0, fill_opacity=.35)
        + disc(600, 190, 70, '#ffe9a8', 'none', 0) + path(f'M0,210 Q120,140 260,198 T520,190 T{wide},170 V{high} H0Z', '#b89bd6', '#9a7fc0', 1.8)
        + path(f'M0,310 Q200,250 420,300 T{wide},280 V{high} H0Z', '#a9a3dc', '#8781c0', 1.8) + path(f'M0,410 Q260,370 520,410 T{wide},390 V{high} H0Z', '#b7d3a8', '#8fb285', 1.8) + trees)


place('season', '#6a5db0', dusk, evening)


# --- the tournament: floodlights over the stands

def lamps(x, y):
    return (''.join(path(f'M{x + dx},{y + 10} L{x + dx * 3 - 26},100 H{x + dx * 3 + 26}Z', '#fff6cf', 'none', 0, fill_opacity=.14) for dx in (-30, 0, 30))
        + plate(x - 4, y + 14, 8, 80, 2, '#8d97c4', width=1.6) + plate(x - 48, y - 8, 96, 30, 6, '#5c6aa6', width=2)
        + ''.join(disc(x - 34 + 17 * i, y + 1 + 12 * row, 5.6, '#fffbe0', width=1.3) for i in range(5) for row in (0, 1)))


def night():
    return plain('#313a72', 90) + ''.join(disc(x, y, 1.6, '#ffffff', 'none', 0) for x, y in ((420, 12), (470, 36), (520, 16), (660, 10), (760, 30), (840, 14))) + lamps(480, 18) + lamps(600, 18) + lamps(720, 18)


def stadium():
    wide, high = PAGE
    return (plain('#313a72', 60) + stands(wide, 26, 4, True) + plate(-4, 150, wide + 8, 26, 0, '#5c78c9', width=1.8) + path(f'M0,158 H{wide}', stroke='#ffffff', width=2, stroke_opacity=.5)
        + plate(-4, 176, wide + 8, high, 0, '#f7e3b4', '#c9a56b', 1.8) + oval(wide / 2, 350, 420, 120, 'none', '#ffffff', 5))


place('arena', '#4f60a8', night, stadium)


# How the player does there is told by lamps.
picture('place/scoreboard', 840, 122, plate(1.4, 4, 837.2, 116, 14, '#1f2550', width=2.4) + plate(1.4, 1.4, 837.2, 114, 14, '#3a457f', width=2.4) + plate(9, 9, 822, 99, 9, '#2a3163', '#1f2550', 1.8)
    + ''.join(disc(x, y, 2.6, '#fff3a8', 'none', 0) for x in range(18, 834, 20) for y in (5.4, 112)), 24)


# --- the shop under its awning

def awning():
    """Its edge hangs over the page."""
    return ''.join(path(f'M{x},-4 H{x + 40} V54 a20,13 0 0 1 -40,0Z', (RED, '#fff6ee')[i % 2], width=1.8) for i, x in enumerate(range(0, 880, 40)))


def shop_wall():
    shelf = lambda y: plate(-4, y, 900, 14, 0, WOOD, width=1.8) + path(f'M0,{y + 4} H900', stroke='#ffffff', width=2, stroke_opacity=.4)
    return plain('#c9e9e2') + lines('#b5dcd4', 36, 2, upright=True) + shelf(404) + plate(-4, 418, 900, 90, 0, '#f3d5a4', '#c99a62', 1.8)


place('shop', '#e2656f', str, shop_wall, awning)


# --- the recruiting office: they queue in the street, and their folders lie on a desk

def queue():
    houses = ''.join(group(cottage(number, False), transform=f'translate({x},66) scale(.8)') for number, x in ((1, 436), (5, 850)))
    return (plain('#a9dcf6', 90) + disc(300, 20, 15, '#fff3a8', 'none', 0) + houses
        + looking_over((4002, 506, False, False), (3004, 556, False, True), (5001, 606, False, False), (3005, 656, False, False), (4001, 706, False, True), (3002, 756, True, False)))


def desk():
    grain = ''.join(path(f'M{x},{y} q30,-7 60,0 t60,0', stroke='#e3b984', width=2) for x, y in ((40, 30), (300, 60), (620, 22), (120, 228), (470, 222), (700, 232), (30, 452), (330, 468), (560, 448)))
    return plain('#f3d6a8') + lines('#e0b47e', 82, 2) + grain


place('agency', '#5f9fd0', queue, desk)


# Who applies has a folder, and what matters is on its sheet.
picture('place/folder', 280, 204, plate(1.4, 4, 277.2, 198, 13, '#c98f4a', width=2) + plate(1.4, 1.4, 277.2, 198, 13, '#f7d78f', width=2) + plate(8, 8, 264, 130, 8, '#ffffff', '#d3ab66', 1.6)
    + path('M14,146 H266', stroke='#e3ba6c', width=2), 30)


# --- the hospital's books

def leather():
    gold = '#f3cf7a'
    corner = path('M820,0 H882 V54 Q838,46 820,0Z', gold, '#a8743c', 1.8)
    return (plain('#9c4257', 90) + plate(10, 6, 860, 90, 12, 'none', gold, 2.4) + glyph('❤️', 690, 28, 34) + path('M600,28 H664 M716,28 H780', stroke=gold, width=3)
        + ''.join(disc(x, 28, 4, gold, 'none', 0) for x in (592, 788)) + corner)


def open_book():
    wide, high = PAGE
    return (plain('#fffaf0') + lines('#e2ebf4', 30) + path(f'M54,0 V{high}', stroke='#f9d6d6', width=2)
        + tag('defs', fall('fold', '#b98d5700', '#b98d5730', '#b98d5700', across=True)) + plate(wide / 2 - 40, 0, 80, high, 0, 'url(#fold)', 'none', 0)
        + path(f'M{wide / 2},0 V{high}', stroke='#eadcc4', width=2))


place('books', '#a84a60', leather, open_book)


# --- what has been achieved hangs between velvet curtains

def velvet():
    folds = ''.join(path(f'M{x},-4 Q{x + 44},64 {x + 88},-4Z', '#c8475c', width=1.8) + path(f'M{x + 14},0 Q{x + 44},44 {x + 74},0', stroke='#e2788a', width=2.4) for x in range(0, 880, 88))
    return plain('#8f3050', 90) + lines('#7c2745', 22, 3, 880, 90, True) + folds + ''.join(disc(x, 6, 6, GOLD, width=1.6) + path(f'M{x - 5},12 h10 l2,16 h-14Z', GOLD, width=1.5) for x in range(88, 880, 88))


def hall_of_honour():
    return plain('#fdeedd') + lines('#fae5cd', 62, 26, upright=True)


def star(x, y, r, colour):
    return polygon(star_points(x, y, r, .5), colour, 'none', 0)


place('honour', '#e3ae45', velvet, hall_of_honour)


# --- who leads: rays behind a podium

def rays(x, y, reach, colour, opacity, count=24):
    end = lambda i: f'{x + reach * cos(radians(i * 360 / count)):.0f},{y + reach * sin(radians(i * 360 / count)):.0f}'
    return ''.join(path(f'M{x},{y} L{end(i - .5)} L{end(i + .5)}Z', colour, 'none', 0, fill_opacity=opacity) for i in range(0, count, 2))


def winners():
    return plain('#7a5fc0', 90) + rays(690, 46, 900, '#ffffff', .16, 36) + glyph('🏆', 690, 30, 50) + glyph('🥈', 620, 34, 36) + glyph('🥉', 760, 34, 36)


place('podium', '#8a6fd0', winners, lambda: plain('#e6dcfa') + rays(436, 300, 700, '#ffffff', .5, 28))


# --- the staff's own room, with a locker for everybody

def locker_row():
    return plain('#3f9a94', 90) + ''.join(plate(x, 4, 52, 90, 4, '#58b7b0', width=1.8) + path(f'M{x + 14},14 h24 M{x + 14},21 h24 M{x + 14},28 h24', stroke='#34837e', width=2.6) + disc(x + 43, 40, 3, GOLD, width=1.2)
        for x in range(4, 880, 56)) + glyph('🧢', 478, 20, 34) + glyph('🩺', 534, 32, 40)


place('staff', '#4fa9a2', locker_row, lambda: plain('#d5efe9') + lines('#c1e4dc', 41) + lines('#c1e4dc', 41, upright=True))


# --- the dormitory, at night

def moonlight():
    stars = ''.join(polygon(star_points(x, y, r, .36, 4), '#fff6cf', 'none', 0) for x, y, r in ((410, 18, 4), (480, 36, 3), (560, 14, 4), (620, 34, 3), (780, 16, 4), (850, 36, 3)))
    return plain('#36406f', 90) + stars + disc(700, 28, 21, '#fff3c4', width=1.8) + disc(693, 22, 4, '#f0dc9c', 'none', 0) + disc(707, 34, 5, '#f0dc9c', 'none', 0)


place('night', '#5a66a0', moonlight, lambda: plain('#d6dcf4') + ''.join(star(x + 36 * (y // 60 % 2), y, 8, '#c5cdec') for x in range(30, 880, 72) for y in range(30, 490, 60)))


# --- the garage behind its rolling door

def rolling_door():
    stripes = ''.join(path(f'M{x},52 l18,-15 h18 l-18,15Z', '#3d3a4f', 'none', 0) for x in range(-10, 890, 36))
    return plain('#aab2c6', 90) + lines('#8790aa', 9, 2, 880, 36) + plate(-4, 36, 900, 17, 0, '#ffcf4d', width=1.8) + stripes


def workshop():
    return plain('#dde2ec') + lines('#cbd2e0', 62) + ''.join(path(f'M{x},{y} v62', stroke='#cbd2e0', width=1.8) for y in range(0, 494, 62) for x in range(60 + 50 * (y // 62 % 2), 880, 100))


place('garage', '#f0b840', rolling_door, workshop)


# --- the bag, with its flap and buckles

def flap():
    buckle = lambda x: plate(x - 15, -4, 30, 70, 3, '#8a5a3c', width=1.8) + plate(x - 21, 14, 42, 28, 6, GOLD, width=2) + plate(x - 12, 21, 24, 14, 3, '#8a5a3c', width=1.5)
    return plain('#b9794f', 90) + path('M0,44 H880', stroke='#f3cfa0', width=2.6, stroke_dasharray='10 8') + path('M0,7 H880', stroke='#f3cfa0', width=2.6, stroke_dasharray='10 8') + buckle(560) + buckle(740)


def canvas():
    return plain('#f0eac6') + lines('#e6deb4', 12, 1.4) + lines('#e6deb4', 12, 1.4, upright=True) + plate(10, 10, 852, 474, 14, 'none', '#b9a765', 2.4, stroke_dasharray='10 8')


place('bag', '#b57a52', flap, canvas)


# --- the grounds beyond the hedge

def hedge():
    fence = ''.join(path(f'M{x},60 V26 l8,-9 l8,9 V60Z', '#ffffff', width=1.6) for x in range(4, 880, 24))
    trees = ''.join(green.at(x, 58, plant, k) for x, plant, k in ((560, green.round_tree('#f2a6bd'), 1), (640, green.broad_tree('#7cc96a'), 1), (720, green.fir('#66b37d'), .95), (800, green.round_tree('#f2a6bd'), .9)))
    return plain('#9fdaf8', 90) + path('M0,40 Q220,8 440,34 T880,26 V90 H0Z', '#aed982', '#86b06b', 1.6) + trees + plate(-4, 36, 900, 6, 0, '#ffffff', width=1.5) + fence


place('grounds', '#69b6e2', hedge, lambda: plain('#d4edc0') + ''.join(path(f'M{x + 40 * (y // 70 % 2)},{y} l-4,-9 M{x + 40 * (y // 70 % 2)},{y} v-12 M{x + 40 * (y // 70 % 2)},{y} l4,-9', stroke='#b7dc9c', width=2.4) for x in range(30, 880, 90) for y in range(40, 490, 70)))


# --- the beach

def shore():
    parasol = path('M650,42 L660,4', width=4) + path('M606,32 Q622,-10 668,2 Q706,14 704,52 Q680,34 656,38 Q630,26 606,32Z', RED, width=2) + path('M634,28 Q640,6 666,3 Q680,18 676,40 Q656,30 634,28Z', '#ffffff', width=1.6)
    return plain('#8fd6f5', 90) + path('M0,26 H880 V90 H0Z', '#4fb6dc', 'none', 0) + path(''.join(f'M{x},38 q10,-8 20,0 t20,0' for x in range(10, 860, 74)), stroke='#ffffff', width=2.4) + disc(780, 14, 14, '#fff3a8', width=1.6) + parasol


place('beach', '#48b3cf', shore, lambda: plain('#fbeac2') + ''.join(disc(x + 30 * (y // 50 % 2), y, 2.6, '#eed39c', 'none', 0) for x in range(20, 880, 60) for y in range(20, 490, 50)))


# --- the reception, where patients wait

def waiting():
    return plain('#f291a5', 90) + path('M0,26 H470 l10,-14 l14,30 l12,-24 l8,8 H880', stroke='#ffd3db', width=4) + looking_over((300300, 600, False, True), (300010, 660, False, False), (302400, 720, True, True))


place('reception', '#ea7f97', waiting, lambda: plain('#fdecef') + lines('#fadde2', 60))


# --- where one asks

def tiles():
    return plain('#f5a68b', 90) + ''.join(disc(x, y, 7, '#f9bfa8', 'none', 0) for x in range(20, 880, 44) for y in (14, 40)) + glyph('❓', 700, 28, 40)


place('school', '#f09a7c', tiles, lambda: plain('#fdebdc') + lines('#f8dac4', 60))


# --- the warehouse: a forklift before a wall of steel, over the shelf

def forklift(x, foot):
    """Around the middle of its foot, 120 wide."""
    return group(path('M34,-66 V-2 H64', width=7) + path('M34,-66 V-2 H64', stroke='#8790aa', width=3.6) + plate(38, -40, 34, 32, 3, WOOD, width=2) + path('M38,-24 H72 M55,-40 V-8', width=1.6)
        + path('M-28,-30 V-66 H12 L22,-30', width=6) + path('M-28,-30 V-66 H12 L22,-30', stroke='#5c6a8a', width=2.6) + path('M-46,-10 V-30 Q-46,-38 -36,-38 H4 L14,-26 H30 V-10Z', '#ffc53d', width=2.2)
        + disc(-8, -50, 9, '#ffdcc0', width=1.8) + path('M-18,-52 Q-17,-63 -8,-63 Q1,-63 2,-52Z', RED, width=1.8)
        + ''.join(disc(wheel, -9, 10, '#4a4a62', width=2.2) + disc(wheel, -9, 4, '#c3cde0', 'none', 0) for wheel in (-30, 16)), transform=f'translate({x},{foot})')


def steel(wide, high):
    crate = lambda x, y, size: plate(x, y, size, size, 3, WOOD, width=2) + path(f'M{x + 3},{y + 3} L{x + size - 3},{y + size - 3} M{x},{y + size * .5} h{size}', stroke=shade(WOOD, .72), width=2)
    return (plain('#cfd9e6', high) + lines('#bac6d6', 18, 3, wide, high, True) + plate(-4, 82, wide + 8, high, 0, '#9fadc2', width=1.8) + forklift(96, 85)
        + crate(690, 47, 36) + crate(730, 47, 36) + crate(710, 13, 32) + crate(776, 53, 30))


hall('warehouse', '#7d93b5', 900, 466, steel)


# --- the mail, by air

def by_air(wide, high):
    clouds = ''.join(group(oval(0, 0, 46, 14, '#ffffff') + disc(-14, -9, 15, '#ffffff', 'none', 0) + disc(10, -13, 19, '#ffffff', 'none', 0), transform=f'translate({x},{y})')
        for x, y in ((90, 330), (320, 352), (560, 30), (110, 36)))
    edge = ''.join(path(f'M{x},0 l-14,14 M{x},{high - 14} l-14,14', stroke=('#ee7f8a', '#5a9bd8')[i % 2], width=15, stroke_linecap='butt') for i, x in enumerate(range(8, wide + 40, 32)))
    return plain('#c4e6fa', high) + clouds + plate(-4, -4, wide + 8, 18, 0, '#ffffff', 'none', 0) + plate(-4, high - 14, wide + 8, 18, 0, '#ffffff', 'none', 0) + edge


hall('post', '#5a9bd8', 700, 420, by_air)


# --- where gems become coins: the strongroom

def strongroom(wide, high):
    bolts = ''.join(disc(x, y, 4, '#8fa0c4', width=1.2) for x in range(20, wide, 69) for y in (20, high // 2, high - 20))
    return plain('#5f7099', high) + lines('#53638a', 69, 3, wide, high, True) + lines('#53638a', high // 2, 3, wide, high) + bolts


hall('strongroom', '#e3ae45', 880, 506, strongroom)


# --- the cinema

def cinema(wide, high):
    bulbs = ''.join(disc(x, 12, 6, ('#fff3a8', '#ffffff')[i % 2], '#a8743c', 1.4) for i, x in enumerate(range(18, wide, 28)))
    return plain('#8f3050', high) + lines('#7c2745', 22, 5, wide, high, True) + lines('#a84463', 44, 3, wide, high, True) + plate(-4, -4, wide + 8, 28, 0, GOLD, width=1.8) + bulbs


hall('cinema', '#a8405f', 904, 548, cinema)


# --- the board with the day's quests

def cork(wide, high):
    return (plain('#f2d7ac', high) + ''.join(disc((x * 37 + y * 13) % wide, y, 1.8, '#dfbb85', 'none', 0) for y in range(8, high, 14) for x in range(0, 24))
        + ''.join(disc(x, y, 7, colour, width=1.8) for x, y, colour in ((24, 22, RED), (wide - 24, 22, BLUE), (24, high - 22, GREEN), (wide - 24, high - 22, GOLD))))


hall('board', '#b57a52', 880, 496, cork)


# --- the fair, where the wheel turns

def tent(wide, high):
    return plain('#fff1d6', high) + ''.join(path(f'M{wide / 2},-160 L{x},{high} h70Z', '#e9d8fa', 'none', 0) for x in range(-700, wide + 700, 140))


hall('fair', '#9a76d0', 904, 578, tent)


# --- the classroom

def classroom(wide, high):
    chalk = path('M36,20 q8,-12 16,0 t16,0 M110,12 v16 M102,20 h16 M150,10 l14,18 M164,10 l-14,18', stroke='#ffffff', width=3)
    return plain('#e4f1dc', high) + lines('#d3e6c8', 48, 1.8, wide, high) + plate(-4, -4, wide + 8, 44, 0, '#4f8f7c', width=1.8) + plate(-4, 38, wide + 8, 7, 0, WOOD, width=1.6) + chalk + group(chalk, transform=f'translate({wide - 240},0)')


hall('classroom', '#d9a066', 904, 564, classroom)


# --- an emergency

def first_aid(wide, high):
    return plain('#fde5e2', high) + path(''.join(f'M{x + 36 * (y // 60 % 2)},{y - 7} v14 m-7,-7 h14' for x in range(24, wide, 72) for y in range(30, high, 60)), stroke='#fad5d1', width=6)


hall('emergency', '#e2656f', 872, 590, first_aid)


# --- the presents of the month

def wrapping(wide, high):
    return plain('#fde0ea', high) + ''.join(star(x + 30 * (y // 52 % 2), y, 9, '#f7c2d3') for x in range(20, wide, 60) for y in range(26, high, 52))


hall('presents', '#e8849f', 904, 560, wrapping)


# --- the album of all diseases

def album(wide, high):
    rings = ''.join(disc(22, y, 7, '#5f4a3c', 'none', 0) + path(f'M22,{y} q-16,-12 -30,0', width=6) + path(f'M22,{y} q-16,-12 -30,0', stroke='#c3cde0', width=3) for y in range(60, high - 20, 62))
    return plain('#dcebe4', high) + ''.join(disc(x, y, 2, '#c3dacf', 'none', 0) for x in range(60, wide, 24) for y in range(14, high, 24)) + plate(-4, -4, 48, high + 8, 0, '#b5d2c4', '#93b8a7', 1.8) + rings


hall('album', '#4c9a83', 900, 576, album)


# --- the gala, where the best step forward

def gala(wide, high):
    return plain('#fff3d0', high) + rays(wide / 2, -60, 900, '#ffe3a0', .7, 40) + ''.join(star(x, y, r, '#ffd978') for x, y, r in ((30, 70, 14), (wide - 34, 96, 16), (22, 150, 9), (wide - 20, 170, 10)))


hall('gala', '#d9963f', 900, 576, gala)


# --- the stalls of the year's events: striped as their awnings are

def stripes(colour):
    return lambda wide, high: plain('#fff8ea', high) + ''.join(plate(x, -4, 40, high + 8, 0, shade(colour, 1.76), 'none', 0) for x in range(0, wide, 80))


for name, colour in (('christmas', '#c94a55'), ('easter', '#69b35c'), ('lanterns', '#4f7fc0'), ('party', '#9a6fcb')):
    hall(name, colour, 880, 520, stripes(colour))


# --- at a neighbour's, on their lawn

def their_lawn(wide, high):
    return plain('#e2f2d0', high) + ''.join(path(f'M{x + 40 * (y // 60 % 2)},{y} l-4,-8 m4,8 v-11 m0,11 l4,-8', stroke='#cbe5b2', width=2.4) for x in range(30, wide, 80) for y in range(160, high, 60))


hall('neighbour', '#7fbb63', 900, 578, their_lawn)


# --- before a challenge, on the way of the map

def trail(wide, high):
    return plain('#edf6dc', high) + path(f'M-10,{high - 96} Q{wide * .3},{high - 150} {wide * .55},{high - 90} T{wide + 10},{high - 120} V{high + 4} H-10Z', '#dff0c6', 'none', 0)


hall('trail', '#d9a066', 872, 528, trail)


# --- the laboratory's tiles, for one line of research

def laboratory(wide, high):
    return plain('#e6f1f6', high) + lines('#d6e6ee', 43, 1.6, wide, high) + lines('#d6e6ee', 43, 1.6, wide, high, True)


hall('laboratory', '#7fb0c6', 760, 504, laboratory)
