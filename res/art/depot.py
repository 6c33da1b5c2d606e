"""The warehouse is one long shelf. Each place is a part of it that fits to the next one."""
from studio.easel import picture
from studio.ink import CARD, GREEN, OUTLINE, SHADOW, WOOD, disc, fall, path, plate, shade

WIDE, HIGH, BOARD = 168, 150, 118       # what is stored stands on the board


def shelf(back='#f3d9ae', label=True):
    boards = ''.join(path(f'M0,{y} H{WIDE}', stroke=shade(back, .9), width=1.6) for y in (30, 59, 88))
    shadow = fall('under', SHADOW + '38', SHADOW + '00')
    posts = ''.join(plate(x, -4, 12, HIGH + 8, 0, shade(WOOD, .92), width=1.6) for x in (-6, WIDE - 6))
    board = (plate(-4, BOARD, WIDE + 8, HIGH - BOARD + 6, 0, WOOD, width=1.8) + plate(-4, BOARD, WIDE + 8, 6, 0, shade(WOOD, 1.4), width=1.6)
        + plate(-4, HIGH - 5, WIDE + 8, 8, 0, shade(WOOD, .78), 'none', 0))
    tag = plate(12, BOARD + 9, WIDE - 24, 19, 5, CARD, shade(WOOD, .6), 1.4) if label else ''
    return shadow + plate(0, 0, WIDE, HIGH, 0, back, 'none', 0) + boards + plate(0, 0, WIDE, 26, 0, 'url(#under)', 'none', 0) + posts + board + tag


def outline_of_a_box(colour):
    return (path('M84,34 L132,56 V92 L84,114 L36,92 V56Z M36,56 L84,78 L132,56 M84,78 V114', stroke=colour, width=2.4, stroke_dasharray='7 6'))


def plus(down):
    return (disc(84, 62, 25, shade(GREEN, .66), width=2.4) + disc(84, 57 + down, 25, GREEN, width=2.4)
        + path(f'M84,{45 + down} v24 M72,{57 + down} h24', stroke='#ffffff', width=7))


def cobweb():
    """Nobody has been here for long."""
    threads = ''.join(f'M6,0 L{x},{y} ' for x, y in ((62, 4), (52, 30), (32, 50), (8, 58)))
    rings = ''.join(f'M{6 + 54 * k:.0f},{4 * k:.0f} Q{6 + 42 * k:.0f},{12 * k:.0f} {6 + 46 * k:.0f},{30 * k:.0f} Q{6 + 28 * k:.0f},{32 * k:.0f} {6 + 26 * k:.0f},{50 * k:.0f} Q{6 + 12 * k:.0f},{44 * k:.0f} {6 + 2 * k:.0f},{57 * k:.0f} '
        for k in (.35, .65, .92))
    return path(threads + rings, stroke='#ffffff', width=1.5, stroke_opacity=.6)


picture('store/store_empty', WIDE, HIGH, lambda: shelf() + outline_of_a_box('#d0a972'))
picture('store/store_taken', WIDE, HIGH, shelf)
for state, down in (('n', 0), ('c', 4)):
    picture(f'store/store_add_{state}', WIDE, HIGH, lambda down=down: shelf('#e9f0c8') + outline_of_a_box('#a9bf78') + plus(down))
picture('store/store_later', WIDE, HIGH, lambda: shelf('#c9ad8c', False) + cobweb()
    + plate(0, 0, WIDE, HIGH, 0, SHADOW, 'none', 0, fill_opacity=.13))
picture('store/store_frame', 48, 48, plate(1, 1, 46, 46, 9, shade(WOOD, .8), width=2.2) + plate(4, 3.4, 40, 3, 1.5, '#ffffff', 'none', 0, fill_opacity=.45), 16)
