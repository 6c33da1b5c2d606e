"""What lies around the hospital: the experience ring, the quest board and the pictures of the side menu."""
from signs import mark
from studio.easel import picture
from studio.ink import GREEN, ORANGE, OUTLINE, disc, fall, path, plate, shade


def ring(colour, rim):
    """Open in the middle, where the face stands."""
    return path('M28,2 A26,26 0 1,1 27.9,2Z M28,8.4 A19.6,19.6 0 1,0 28.1,8.4Z', colour, rim, 1.6, fill_rule='evenodd')


picture('img/window_level_img_02', 56, 56, fall('ring', shade(GREEN, 1.25), GREEN) + ring('url(#ring)', shade(GREEN, .62)))
picture('hud/ring', 56, 56, disc(28, 28, 26, '#fffdf8') + ring('#dfe4ee', OUTLINE))
picture('hud/level', 50, 50, disc(25, 26.4, 21.4, shade(ORANGE, .74), width=2.2) + disc(25, 24.4, 21.4, ORANGE, width=2.2) + path('M11,18 Q15,8 25,8 Q35,8 39,18', stroke='#ffffff', width=2.6, stroke_opacity=.5))

# It begins behind its button.
picture('img/mainquest_tip', 190, 54, plate(2, 4, 186, 48, 18, shade('#f4f8fb', .78)) + plate(2, 2, 186, 46, 18, '#fffdf8', width=2.4) + plate(5, 5, 180, 40, 15, 'none', '#ffe3a6', 2), 22)


# By the numbers of the entries.
ENTRIES = {1: '⚙️', 2: '🌙', 3: '🏅', 4: '👫', 5: '📦', 6: '🎒', 7: 'research', 8: '📖', 9: 'patient', 10: '🪴', 11: '🏆', 12: '🎡', 13: '📋', 14: '🚑', 15: '🚁', 16: '🎯', 17: '👑', 18: '🛍️', 19: '🃏', 20: '🎉', 22: '🔄', 23: '📐', 24: '🤝', 25: '🎟️', 26: '⚔️', 27: '🅿️'}
for number, sign in ENTRIES.items():
    picture(f'menu/menu_list_{number}', 48, 48, mark(sign, 24, 24, 46 if sign.isascii() else 41))
