"""What lies under people's feet: what they leave on the floor, by the number of its kind, and the arrows around somebody who waits to be placed.

The middle of a picture lies on the middle of its tile.
"""
from studio.easel import picture, sheet
from studio.ink import GEM, GREEN, METAL, ORANGE, PAPER, PINK, RED, SHADOW, disc, glyph, oval, path, shade

WIDE, HIGH = 44, 32


def ground(width=15):
    return oval(22, 21, width, width * .4, SHADOW, fill_opacity=.2)


def puddle(colour, *signs):
    """Flat and shiny: one slips on it."""
    return (path('M5,17 Q3,10 12,10 Q16,4 25,8 Q37,6 38,14 Q43,20 34,23 Q28,29 19,25 Q7,27 5,17Z', colour, shade(colour, .6), 1.6)
        + path('M12,15 Q14,12 18,12', stroke='#ffffff', width=2.4, stroke_opacity=.85) + ''.join(signs))


KINDS = {
    1: ground() + path('M12,20 L14,10 L21,7 L29,10 L31,18 L25,23 L17,23Z', PAPER, width=1.6)
    + path('M14,10 L20,14 L29,10 M20,14 L17,23 M20,14 L26,18', stroke='#c9bfb2', width=1.3),
    2: ground() + f'<g transform="rotate(68 22 16)">' + path('M16,7 H28 L26,25 H18Z', RED, width=1.6) + path('M16.6,12 H27.4', stroke='#ffffff', width=3)
    + path('M22,7 L24,0', stroke=METAL, width=2.2) + '</g>',
    3: ground(17) + glyph('📰', 22, 15, 24),
    4: ground() + glyph('🍌', 22, 15, 22),
    5: ground() + glyph('🧻', 22, 15, 20),
    6: ground() + glyph('🩹', 22, 16, 22),
    7: puddle('#8fd3e8', disc(29, 16, 2.2, '#ffffff', GEM, 1.2), disc(33, 12, 1.4, '#ffffff', GEM, 1)),
    8: ground(17) + ''.join(disc(x, y, r, '#fffdf8', '#b9bccb', 1.4) for x, y, r in ((13, 17, 6), (30, 17, 6), (18, 12, 6.5), (26, 12, 6), (22, 18, 7))),
    9: puddle('#b9cf6a', disc(18, 18, 2, ORANGE, width=1), disc(26, 14, 1.8, GREEN, width=1), disc(30, 19, 1.8, PINK, width=1)),
}

for kind, drawing in KINDS.items():
    picture(f'model/other/trash_{kind}', WIDE, HIGH, drawing)


# Where a finger has touched the floor: a ring that spreads.
picture('img/tapped', 76, 40, oval(38, 20, 34, 16.5, GEM, '#43405e', 1.6, fill_opacity=.16, stroke_opacity=.5) + oval(38, 20, 32, 15, 'none', '#ffffff', 3.4))

# What falls off the things outdoors under a finger, in their own colours.
picture('img/leaf', 12, 9, path('M1,5 Q3,0 11,2 Q10,8 4,8 Q2,7.6 1,5Z', '#ffffff', '#8a8798', 1))


def arrows(t):
    """They point to all four sides, and lead away from the feet."""
    ring = oval(46, 27, 21, 10.5, GREEN, '#ffffff', 2.4, fill_opacity=.45)
    return ring + ''.join(
        f'<g transform="translate({46 + x * (23 + 6 * t):.1f},{27 + y * (11.5 + 3 * t):.1f}) scale({x},{y})">'
        + path('M9,4.5 L-3,5.5 L1,1.5 L-4,-1 L1,-3.5 L5,-1 L8,-4.5Z', GREEN, width=1.6) + '</g>' for x in (1, -1) for y in (1, -1))


sheet('status_icon/role_arrows', lambda: [(f'rolearrows_{i + 1:04}', 92, 54, arrows(i / 8)) for i in range(9)])


# Behind them, so that one finds somebody new before any wall.
picture('status_icon/new_light', 130, 130, '<radialGradient id="light"><stop offset=".35" stop-color="#ffe27a" stop-opacity=".95"/><stop offset=".7" stop-color="#fff0b0" stop-opacity=".6"/>'
    '<stop offset="1" stop-color="#fff6d0" stop-opacity="0"/></radialGradient>' + disc(65, 65, 48, 'url(#light)', 'none', 0)
    + ''.join(path('M65,65 L58,2 L72,2Z', 'url(#light)', 'none', 0, transform=f'rotate({turn} 65 65)') for turn in range(0, 360, 30)))
