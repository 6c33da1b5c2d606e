"""The cards that bring a gift each day."""
from people import finer
from studio.easel import picture
from studio.ink import BLUE, GOLD, OUTLINE, disc, glyph, path, plate, polygon, shade, star_points, words


def card(days, colour, ribbon):
    """A ticket with a calendar on it; around (90, 63)."""
    holes = ''.join(disc(x, 63, 10, '#fffdf8', width=2.4) for x in (6, 174))
    leaf = (plate(52, 27, 76, 72, 9, '#fffdf8', width=2.4) + path('M52,46 V36 Q52,27 61,27 H119 Q128,27 128,36 V46Z', ribbon, width=2.4)
        + ''.join(plate(x, 20, 7, 15, 3, '#ffffff', width=2) for x in (68, 105)) + words(90, 84, days, 36, OUTLINE))
    sparks = ''.join(polygon(star_points(x, y, r, .38, 4), '#fff6cf', 'none', 0) for x, y, r in ((30, 34, 8), (152, 36, 6), (32, 96, 5)))
    return (f'<g transform="rotate(-4 90 63)">' + plate(6, 14, 168, 100, 14, shade(colour, .8), width=2.8) + plate(6, 10, 168, 98, 14, colour, width=2.8)
        + plate(14, 18, 152, 82, 9, 'none', '#ffffff', 2, stroke_dasharray='5 5', stroke_opacity=.7) + holes + leaf + sparks + glyph('💎', 142, 86, 40) + '</g>')


for name, look in (('w', (7, '#9fd4f7', BLUE)), ('m', (30, GOLD, '#ef5b6c'))):
    picture(f'card/gift_box_{name}_cn', 180, 126, lambda look=look: card(*look))
    picture(f'card/gift_box_{name}_cn_large', 360, 252, lambda look=look: f'<g transform="scale(2)">{finer(card(*look), 2)}</g>')
