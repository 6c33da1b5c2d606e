"""The cards that bring a gift each day."""
from people import finer
from studio.easel import picture
from studio.ink import BLUE, GOLD, OUTLINE, glyph, path, plate, polygon, shade, star_points, words


def card(days, colour, ribbon):
    """A ticket with a notch at each end, and a calendar on it; around (90, 63)."""
    whole = 'M20,10 H160 a14,14 0 0 1 14,14 V53 a10,10 0 0 0 0,20 V94 a14,14 0 0 1 -14,14 H20 a14,14 0 0 1 -14,-14 V73 a10,10 0 0 0 0,-20 V24 a14,14 0 0 1 14,-14Z'
    seam = 'M23,18 H157 a9,9 0 0 1 9,9 V46.9 a18,18 0 0 0 0,32.2 V91 a9,9 0 0 1 -9,9 H23 a9,9 0 0 1 -9,-9 V79.1 a18,18 0 0 0 0,-32.2 V27 a9,9 0 0 1 9,-9Z'
    leaf = (plate(52, 27, 76, 72, 9, '#fffdf8', width=2.4) + path('M52,46 V36 Q52,27 61,27 H119 Q128,27 128,36 V46Z', ribbon, width=2.4)
        + ''.join(plate(x, 20, 7, 15, 3, '#ffffff', width=2) for x in (68, 105)) + words(90, 84, days, 36, OUTLINE))
    sparks = ''.join(polygon(star_points(x, y, r, .38, 4), '#fff6cf', 'none', 0) for x, y, r in ((30, 34, 8), (152, 36, 6), (32, 96, 5)))
    return (f'<g transform="rotate(-4 90 63)">' + path(whole, shade(colour, .8), width=2.8, transform='translate(0,6)') + path(whole, colour, width=2.8)
        + path(seam, stroke='#ffffff', width=2, stroke_dasharray='5 5', stroke_opacity=.7) + leaf + sparks + glyph('💎', 142, 86, 40) + '</g>')


for name, look in (('w', (7, '#9fd4f7', BLUE)), ('m', (30, GOLD, '#ef5b6c'))):
    picture(f'card/gift_box_{name}_cn', 180, 126, lambda look=look: card(*look))
    picture(f'card/gift_box_{name}_cn_large', 360, 252, lambda look=look: f'<g transform="scale(2)">{finer(card(*look), 2)}</g>')
