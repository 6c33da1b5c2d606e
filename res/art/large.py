"""What a window shows several times as large as it is everywhere else: the thing that a film is about, and what the shops of the events and the one for tickets sell."""
# They draw what is enlarged here.
import icons
import series
import signs
from people import finer
from studio.easel import picture, table, works

SIZE = 200
GEAR = [f'img/equip_{kind}{grade}' for kind in (631, 632, 633, 634) for grade in ('00', '01', '02')]
BOOSTERS = [f'img/bag_rune_{rune}' for rune in (452, 453, 455, 459)]
THINGS = [f'img/bag_{thing}' for thing in ('money', 'voucher_60003', 'cage', 'revive', 'egg_basket', 'mooncake_box', 'luckspin', 'challenge_voucher')]
FILMS = [row['what'] for row in table('res/data/film.tsv') if row['what'].startswith('kit/')]


def large(name):
    times = SIZE / works[name].size[0]
    return f'<g transform="scale({times:.3f})">{finer(works[name].content(), times)}</g>'


for name in GEAR + BOOSTERS + THINGS + FILMS:
    picture(name + '_large', SIZE, SIZE, lambda name=name: large(name))
