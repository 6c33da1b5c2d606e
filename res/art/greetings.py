"""Rooms and places behind quiet windows: the languages, the settings, the help, the books, the bill and a new union."""
from helpers import ASSISTANT
from people import finer
from scenery import curtains, day, indoors, somebody, thing, window
from morning import cloud
from staff_room import bunting
from studio import green
from studio.easel import picture
from studio.figure import Pose, figure
from studio.ink import BLUE, GOLD, LEAF, OUTLINE, PINK, RED, TEAL, WOOD, glyph, group, oval, path, plate, shade, words
from village import framed


# --- everybody says hello

HELLO = (('Hello!', 3002), ('你好！', 4001), ('Привет!', 300300), ('Bonjour!', 3005), ('¡Hola!', 5001), ('안녕!', 300010), ('Ciao!', 4003))


def hello():
    wide, high = 832, 178
    lawn = path(f'M0,124 Q220,104 416,120 T{wide},116 V{high} H0Z', '#aed982', '#86b06b', 1.6)
    plants = ((24, 132, green.broad_tree('#7cc96a'), 1), (808, 130, green.round_tree('#f2a6bd'), 1), (176, 168, green.flowers((RED, GOLD, '#ffffff')), .9),
        (652, 170, green.flowers((PINK, '#ffffff', GOLD)), .9))
    people = ''
    for i, (said, model) in enumerate(HELLO):
        x = 76 + i * 114
        long = 24 + 10 * sum(1 if ord(c) < 0x2000 else 1.9 for c in said)
        bubble = path(f'M{x - 7},42 L{x + 2},56 L{x + 7},42', '#ffffff', width=2) + plate(x - long / 2, 14, long, 32, 14, '#ffffff', width=2) + path(
            f'M{x - 5},46 H{x + 5}', stroke='#ffffff', width=3.4, stroke_linecap='butt')
        people += somebody(model, x, 166, 1.4, i > 3, healed=True, hands=((9, 21), (0, 0)), holds='') + bubble + words(x, 37, said, 19, OUTLINE)
    return framed(wide, high, 16, day(wide, high) + cloud(130, 70, .7, '#ffffff') + cloud(480, 66, .8, '#ffffff') + lawn
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants) + people)


picture('img/hello', 832, 178, hello)


# --- loud or soft

GRAMOPHONE = 453


def music_room():
    wide, high, floor = 214, 396, 282
    rug = oval(107, 346, 88, 24, shade(TEAL, .8), OUTLINE, 1.8) + oval(107, 343, 88, 24, TEAL, OUTLINE, 1.8) + oval(107, 343, 75, 18, 'none', '#ffffff', 2.2)
    notes = ''.join(glyph('🎵', x, y, size, turn) for x, y, size, turn in ((44, 172, 30, -12), (88, 196, 22, 10), (160, 178, 34, 12)))
    return framed(wide, high, 16, indoors(wide, high, floor) + bunting(6, 8, 202, 7) + window(62, 62, 90, 66) + curtains(62, 62, 90, 66, PINK)
        + notes + thing(GRAMOPHONE, 62, 316, 1.35) + rug + somebody(4001, 132, 352, 1.85, mood='happy', hands=((8, 21), (-7, 18)), lean=6, rise=3))


picture('img/music_room', 214, 396, music_room)


# --- who knows all answers

def reading_room():
    wide, high, floor = 212, 470, 350
    books = ''
    for row, y in enumerate((92, 142)):
        x = 34
        for i in range(11):
            thick, tall = (10, 13, 11, 14)[(i + row) % 4], (30, 34, 27, 32, 36)[(i * 2 + row) % 5]
            books += plate(x, y + 38 - tall, thick, tall, 2, (RED, TEAL, GOLD, PINK, BLUE, LEAF)[(i + 2 * row) % 6], width=1.4)
            x += thick + 1
    shelf = plate(24, 82, 164, 104, 8, shade(WOOD, .8), width=2) + ''.join(plate(30, y, 152, 42, 3, shade(WOOD, .62), width=1.4) for y in (88, 138)) + books + ''.join(
        plate(24, y, 164, 7, 3, shade(WOOD, 1.2), width=1.6) for y in (130, 180))
    her = group(finer(figure(ASSISTANT, Pose(mood='proud', hands=((4, 8), (-3, 9)))), 2.5), transform='translate(112,428) scale(2.5)')
    return framed(wide, high, 16, indoors(wide, high, floor) + bunting(6, 8, 200, 7) + shelf + glyph('❓', 106, 226, 40, 8)
        + oval(106, 428, 84, 22, shade(PINK, .8), OUTLINE, 1.8) + oval(106, 425, 84, 22, PINK, OUTLINE, 1.8) + oval(106, 425, 72, 17, 'none', '#ffffff', 2.2) + her)


picture('img/reading_room', 212, 470, reading_room)


# --- the evening's sums

def counting():
    wide, high, floor = 576, 110, 84
    piles = ''
    for x, coins in ((452, 3), (482, 6), (512, 4), (541, 8)):
        piles += ''.join(plate(x - 14, floor + 6 - i * 7, 28, 9, 4, GOLD, width=1.5) + path(f'M{x - 8},{floor + 8.6 - i * 7} h7', stroke='#ffffff', width=1.8) for i in range(coins))
    her = group(finer(figure(ASSISTANT, Pose(mood='wink', hands=((4, 8), (-3, 9)))), 1.5), transform='translate(100,104) scale(1.42)')
    return framed(wide, high, 14, indoors(wide, high, floor) + glyph('📊', 34, 42, 36) + her + piles)


picture('img/counting', 576, 110, counting)


# --- what a union will gather under

def flag():
    wide, high = 406, 190
    lawn = path(f'M0,140 Q200,118 {wide},138 V{high} H0Z', '#aed982', '#86b06b', 1.6)
    cloth = path('M133,17 Q203,27 273,17 V151 Q238,159 203,151 Q168,143 133,151Z', '#fffaf0', width=2) + path('M140,26 Q203,35 266,26 V143 Q236,150 203,143 Q170,136 140,143Z', stroke=GOLD, width=3)
    posts = ''.join(plate(x - 4, 10, 8, 160, 3, WOOD, width=1.8) + plate(x - 7, 5, 14, 9, 4, GOLD, width=1.6) for x in (130, 276))
    people = ''.join(somebody(model, x, 176, 1.35, x > 200, healed=True, rise=rise, hands=((7, 21), (-7, 21)), holds='')
        for model, x, rise in ((3002, 32, 0), (300300, 88, 4), (4001, 318, 3), (5001, 374, 0)))
    return framed(wide, high, 14, day(wide, high) + cloud(60, 40, .7, '#ffffff') + cloud(340, 34, .8, '#ffffff') + lawn + posts + cloth + people)


picture('union/flag', 406, 190, flag)


# --- whom one visits

def front():
    """Words stand at its left, and a button before the medal at its right: there it is plain."""
    wide, high = 872, 128
    hills = path(f'M0,92 Q140,64 300,86 T620,80 T{wide},84 V{high} H0Z', '#c9e6a6', '#9cc383', 1.6)
    lawn = path(f'M0,108 Q220,96 440,106 T{wide},102 V{high} H0Z', '#aed982', '#86b06b', 1.6)
    plants = ((480, 112, green.round_tree('#f2a6bd'), .7), (520, 116, green.flowers((RED, GOLD, '#ffffff')), .8), (856, 114, green.fir('#66b37d'), .8), (446, 118, green.bush('#86cc6c', RED), .7))
    return framed(wide, high, 15, day(wide, high) + cloud(420, 26, .7, '#ffffff') + cloud(640, 22, .6, '#ffffff') + hills + lawn + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants))


picture('visits/front', 872, 128, front)
