"""What lies around the hospital: the experience ring, the quest board, the tab of the side menu and the pictures of its entries."""
from corners import button, glass, pill
from signs import mark
from studio.easel import picture
from studio.ink import BLUE, GREEN, OUTLINE, ORANGE, disc, fall, group, path, plate, shade


def ring(colour, rim):
    """Open in the middle, where the level stands."""
    d = 'M33,2.6 A30.4,30.4 0 1,1 32.9,2.6Z M33,11 A22,22 0 1,0 33.1,11Z'
    return path(d, colour, rim, 1.8, fill_rule='evenodd')


picture('img/window_level_img_02', 66, 66, fall('ring', shade(GREEN, 1.25), GREEN) + ring('url(#ring)', shade(GREEN, .62)))
picture('hud/ring', 66, 66, ring('#dfe4ee', OUTLINE))
picture('hud/level', 50, 50, disc(25, 26.4, 21.4, shade(ORANGE, .74), width=2.2) + disc(25, 24.4, 21.4, ORANGE, width=2.2) + path('M11,18 Q15,8 25,8 Q35,8 39,18', stroke='#ffffff', width=2.6, stroke_opacity=.5))

# It begins behind its button.
picture('img/mainquest_tip', 190, 54, plate(2, 4, 186, 48, 18, shade('#f4f8fb', .78)) + plate(2, 2, 186, 46, 18, '#fffdf8', width=2.4) + plate(5, 5, 180, 40, 15, 'none', '#ffe3a6', 2), 22)


def tab(down):
    """Its ground grows out of the left edge of the screen."""
    lines = ''.join(path(f'M31,{y} H69', stroke='#ffffff', width=9) for y in (34, 50, 66))
    return glass(pill(-40, 1, 85, 90, 30)) + group(button(BLUE, lines, down), transform='translate(-3,21) scale(.49)')


picture('menu/menulabel_foreward_n', 46, 92, tab(False))
picture('menu/menulabel_foreward_c', 46, 92, tab(True))

# By the numbers of the entries.
ENTRIES = {1: '⚙️', 2: '🌙', 3: '🏅', 4: '👫', 5: '📦', 6: '🎒', 7: 'research', 8: '📖', 9: 'patient', 10: '🪴', 11: '🏆', 12: '🎡', 13: '📋', 14: '🚑', 15: '🚁', 16: '🎯', 17: '👑', 18: '🛍️', 19: '🃏', 20: '🎉', 22: '🔄', 23: '📐', 24: '🤝', 25: '🎟️', 26: '⚔️', 27: '🅿️'}
for number, sign in ENTRIES.items():
    picture(f'menu/menu_list_{number}', 48, 48, mark(sign, 24, 24, 46 if sign.isascii() else 41))
