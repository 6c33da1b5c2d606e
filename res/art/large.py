"""What a window shows several times as large as it is everywhere else: the thing that a film is about, and what the shops of the events and the one for tickets sell, what stands in the hospital without walls, and the assistant with a quest."""
# They draw what is enlarged here.
import icons
import rooms
import series
import signs
from finery import DESK_NEWS, ON_DESK, PIECES
from helpers import assistant
from people import finer
from studio.easel import picture, table, works

SIZE = 200
DESK = next(room for room in rooms.ROOMS if room.kind == 99)
GEAR = [f'img/equip_{kind}{grade}' for kind in (631, 632, 633, 634) for grade in ('00', '01', '02')]
BOOSTERS = [f'img/bag_rune_{rune}' for rune in (452, 453, 455, 459)]
THINGS = [f'img/bag_{thing}' for thing in ('money', 'voucher_60003', 'cage', 'revive', 'egg_basket', 'mooncake_box', 'luckspin', 'challenge_voucher')]
FILMS = [row['what'] for row in table('res/data/film.tsv') if row['what'].startswith('kit/')]


def large(name):
    times = SIZE / works[name].size[0]
    return f'<g transform="scale({times:.3f})">{finer(works[name].content(), times)}</g>'


for name in GEAR + BOOSTERS + THINGS + FILMS:
    picture(name + '_large', SIZE, SIZE, lambda name=name: large(name))

# A desk, or the rescue machine, without the room that a menu leaves around it: from where, and how large.
for kind, x, y, width, height in (*((desk, 20, 46, 110, 70) for desk in range(94, 100)), (303, 22, 1, 106, 114)):
    picture(f'img/room_{kind}', width * 2.6, height * 2.6, lambda kind=kind, x=x, y=y:
        f'<g transform="scale(2.6) translate({-x},{-y})">{finer(works[f"img/build_{kind}"].content(), 2)}</g>')
# What a desk gains with its levels, laid over it.
for name, (place, *_, draw) in PIECES.items():
    if place in (ON_DESK, DESK_NEWS):
        picture(f'img/finery_{name}', 110 * 2.6, 70 * 2.6, lambda draw=draw:
            f'<g transform="scale(2.6) translate(-20,-46)">{finer(rooms.menu_picture(DESK, 150, 116, draw()), 2)}</g>')
for moment, mood in ((0, 'calm'), (2, 'happy')):
    picture(f'newbieguide/assistant_{mood}', 230, 264, lambda moment=moment: f'<g transform="scale(1.28)">{finer(assistant(moment), 2.2)}</g>')
