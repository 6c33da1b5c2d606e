"""The hospital's books: a front that shows how it does, somebody who tells by their face, and a board with photographs of the staff."""
from dataclasses import replace

from helpers import ASSISTANT
from morning import cloud, hospital
from people import finer
from scenery import day, somebody
from studio import green
from studio.easel import picture
from studio.figure import Pose, figure, shadow
from studio.ink import (CARD, GOLD, GREEN, LEAF, ORANGE, OUTLINE, RED, SHADOW, WOOD, disc, glyph, group, oval, path, plate, shade)
from village import framed

WIDE, HIGH = 852, 222


def front():
    """Words stand at its left, and the sign with the cure rate in its middle: there it is plain."""
    hills = path(f'M0,146 Q120,112 260,138 T540,126 T{WIDE},134 V{HIGH} H0Z', '#c9e6a6', '#9cc383', 1.6)
    lawn = path(f'M0,172 Q220,152 440,168 T{WIDE},162 V{HIGH} H0Z', '#aed982', '#86b06b', 1.8)
    way = path(f'M598,170 Q580,192 526,{HIGH + 6} H702 Q674,192 650,170Z', '#f6e8c9', '#d9c498', 1.6)
    plants = ((512, 172, green.round_tree('#f2a6bd'), .8), (834, 216, green.bush('#86cc6c', RED), .9), (724, 208, green.flowers((RED, GOLD, '#ffffff')), .9),
        (26, 206, green.flowers(('#ffffff', RED, GOLD)), .8), (500, 212, green.bush('#86cc6c', RED), .8))
    return framed(WIDE, HIGH, 15, day(WIDE, HIGH) + cloud(330, 24, .8, '#ffffff') + cloud(560, 40, .7, '#ffffff') + hills + lawn + way + hospital(624, 176, 1.0)
        + ''.join(green.at(x, y, plant, k) for x, y, plant, k in plants))


def reader(mood, hands, **more):
    """She has read the figures before the player does."""
    her = figure(replace(ASSISTANT, holds='clipboard'), Pose(mood=mood, hands=hands, **more))
    return group(shadow(13), finer(her, 1.7), transform='translate(44,124) scale(1.7)')


picture('books/front', WIDE, HIGH, front)
for name, mood, hands, more in (('good', 'proud', ((4, 10), (-8, 21)), {'rise': 2}), ('fair', 'calm', ((4, 8), (-2, 6)), {}), ('poor', 'scared', ((3, 9), (6, 20)), {})):
    picture(f'books/{name}', 88, 132, lambda mood=mood, hands=hands, more=more: reader(mood, hands, **more))

# The sign on which the cure rate stands.
picture('books/sign', 238, 128,
    ''.join(plate(x, 88, 12, 38, 3, WOOD, width=2) for x in (36, 190)) + plate(2, 7, 234, 92, 17, shade('#f2b35e', .7), width=2.4) + plate(2, 2, 234, 92, 17, '#f6c987', width=2.4)
    + plate(10, 10, 218, 76, 11, CARD, shade(WOOD, .8), 1.8))

# Coins, at the end of what came in.
def coins():
    piles = ''
    for x, count in ((22, 3), (52, 6), (82, 4), (112, 8)):
        piles += ''.join(plate(x - 15, 74 - i * 8, 30, 10, 4.5, GOLD, shade(GOLD, .6), 1.7) + path(f'M{x - 9},{77 - i * 8} h8', stroke='#ffffff', width=2) for i in range(count))
    return piles


picture('books/coins', 134, 88, coins)


# --- who has worked here

def cork():
    wide, high = 852, 474
    dots = ''.join(oval(17 + (i * 97) % 818, 17 + (i * 61) % 440, 2.2 + i % 3 * .7, 1.7, ('#cf9a5c', '#f1cf9c', '#d9a66a')[i % 3], fill_opacity=.75) for i in range(230))
    return (plate(1.4, 1.4, wide - 2.8, high - 2.8, 17, WOOD, width=2.4) + plate(4.6, 4.6, wide - 9.2, high - 9.2, 14, 'none', '#ffffff', 1.8, stroke_opacity=.45)
        + plate(11, 11, wide - 22, high - 22, 9, '#e8bd83', shade(WOOD, .76), 1.8) + dots)


def plain_cork():
    return plate(1.4, 1.4, 61.2, 61.2, 15, WOOD, width=2.2) + plate(9, 9, 46, 46, 8, '#e8bd83', shade(WOOD, .76), 1.8)


def photo(colour):
    """Fresh from the camera, on a pin."""
    return (plate(5, 12, 142, 174, 5, SHADOW, 'none', 0, fill_opacity=.2) + plate(3, 8, 142, 174, 5, CARD, width=1.9) + plate(12, 17, 124, 96, 3, colour, width=1.6)
        + disc(74, 8, 6.6, RED, width=1.7) + disc(72, 6, 1.9, '#ffffff', 'none', 0, fill_opacity=.85))


picture('books/cork', 852, 474, cork)
picture('kit/cork', 64, 64, plain_cork(), 22)
for name, colour in (('joined', '#d3ecfb'), ('left', '#dcdbe2')):
    picture(f'books/photo_{name}', 150, 188, photo(colour))
# What is stamped on something: the words are in the same ink.
for name, colour in (('green', '#2f8a48'), ('red', '#b8404c'), ('blue', '#2f6f9e')):
    picture(f'kit/stamp_{name}', 40, 30, plate(1.6, 1.6, 36.8, 26.8, 7, '#ffffff', colour, 2.6, fill_opacity=.86) + plate(4.6, 4.6, 30.8, 20.8, 4.6, 'none', colour, 1), (12, 12, 12, 12))


# --- how it is run: each choice is drawn, so that a glance tells more from less

def crowd(count):
    """That many come."""
    if not count:
        return plate(14, 6, 68, 32, 6, RED, width=2) + plate(19, 19, 58, 6, 3, '#ffffff', 'none', 0)
    people = (300300, 302400, 307300, 300010)[:count]
    more = ''.join(path(f'M81,{y} h8 m-4,-4 v8', stroke=colour, width=width) for colour, width in ((OUTLINE, 5.4), (LEAF, 2.6)) for y in (32, 16)[:count - len(people)])
    return ''.join(somebody(model, 48 - 6 * bool(more) + (i - (len(people) - 1) / 2) * 16, 42 - i % 2 * 3, .48) for i, model in enumerate(people)) + more


def battery(tenths):
    colour = GREEN if tenths > 5 else ORANGE if tenths > 2 else RED
    return (plate(75, 16, 7, 14, 3, '#cfd3df', width=1.8) + plate(14, 8, 62, 30, 9, '#f2f4f8', width=2) + plate(18, 12, max(8, 5.4 * tenths), 22, 5, colour, 'none', 0)
        + plate(21, 14.6, max(3, 5.4 * tenths - 6), 4, 2, '#ffffff', 'none', 0, fill_opacity=.5) + glyph('⚡', 45, 23, 22))


def home(stays):
    """In one room, or on the way between two."""
    def room(x, colour):
        return plate(x, 10, 34, 30, 4, colour, width=1.8) + plate(x + 4, 15, 9, 9, 2, '#ffffff', width=1.2)
    if stays:
        return group(plate(26, 6, 44, 35, 4, '#bfe3f7', width=1.8), plate(31, 11, 11, 11, 2, '#ffffff', width=1.2), somebody(3002, 54, 41, .56))
    return room(6, '#bfe3f7') + room(56, '#f9c9d4') + path('M30,44 H64 M59,40 l6,4 l-6,4', stroke=OUTLINE, width=4.6) + path('M30,44 H64 M59,40 l6,4 l-6,4', stroke=LEAF, width=2.4) + somebody(3002, 48, 40, .5)


for place, count in enumerate((6, 5, 4, 3, 2, 1, 0), 1):
    picture(f'books/patients_{place}', 96, 46, lambda count=count: crowd(count))
for tenths in range(1, 8):
    picture(f'books/energy_{tenths}0', 96, 46, lambda tenths=tenths: battery(tenths))
picture('books/moves', 96, 50, lambda: home(False))
picture('books/stays', 96, 50, lambda: home(True))
