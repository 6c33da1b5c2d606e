"""What cured patients leave: the chest of those with traits, and the red packet of the new year."""
from buildings import drawn, site
from studio.easel import picture
from studio.houses import foundation, tent_roof
from studio.ink import GOLD, OUTLINE, RED, VIOLET, WOOD, disc, fall, glyph, group, path, plate, polygon, shade, star_points

TRIM, DEEP = shade(GOLD, .78), shade(VIOLET, .55)


def bands(y, height):
    return ''.join(plate(x, y, 15, height, 2, GOLD, OUTLINE, 1.8) for x in (32, 113))


def seal():
    """Where the level of the chest stands."""
    return disc(80, 82, 25, TRIM, OUTLINE, 2.4) + disc(80, 80, 24, GOLD, OUTLINE, 2.4) + disc(80, 80, 17.5, shade(VIOLET, .8), TRIM, 2)


def body():
    return (fall('front', shade(VIOLET, 1.1), shade(VIOLET, .82)) + plate(16, 74, 128, 66, 12, DEEP, width=2.6)
        + plate(16, 70, 128, 64, 12, 'url(#front)', width=2.6) + bands(70, 64))


def closed():
    lid = 'M12,78 Q10,20 54,18 H106 Q150,20 148,78Z'
    return (body() + fall('lid', shade(VIOLET, 1.5), VIOLET) + path(lid, 'url(#lid)', width=2.6)
        + ''.join(path(f'M{x},76 Q{x},{30 - k} {x + 5 - 10 * k},19 H{x + 18 - 6 * k} Q{x + 15},{29 + k} {x + 15},76Z', GOLD, width=1.8)
            for k, x in enumerate((32, 113)))
        + path('M26,52 Q29,30 46,26', stroke='#ffffff', width=4.5, stroke_opacity=.75)
        + plate(8, 70, 144, 13, 6, GOLD, width=2.4) + path('M16,74 H60', stroke='#fff3bf', width=2.4) + seal())


def opened():
    """The lid has swung back, and light comes out."""
    light = (fall('light', '#fff6cf00', '#fff6cfcc', '#fff0a8') + path('M26,74 L-2,2 H162 L134,74Z', 'url(#light)', 'none', 0))
    lid = (path('M20,70 Q14,34 30,26 H130 Q146,34 140,70Z', DEEP, width=2.6) + path('M20,36 Q22,18 42,16 H118 Q138,18 140,36 Q80,24 20,36Z', VIOLET, width=2.6))
    coins = ''.join(disc(x, y, 11, GOLD, OUTLINE, 1.8) + disc(x, y, 6.5, 'none', TRIM, 1.8)
        for x, y in ((44, 70), (116, 70), (62, 64), (98, 64), (80, 60)))
    stars = ''.join(polygon(star_points(x, y, r, .34, 4), '#ffffff', TRIM, 1) for x, y, r in ((34, 16, 9), (124, 10, 11), (82, 24, 8)))
    return lid + coins + light + body() + plate(8, 68, 144, 13, 6, GOLD, width=2.4) + path('M16,72 H60', stroke='#fff3bf', width=2.4) + stars


def small(drawing, factor):
    return group(drawing, transform=f'scale({factor})')


picture('affix/interface_box_closed', 160, 146, closed)
picture('affix/interface_box_opened', 160, 146, opened)
picture('affix/box', 160, 146, closed)
picture('affix/bx_stored_icon', 56, 51, lambda: small(closed(), .35))

DARK = shade(RED, .72)


def envelope(w, h, flap, rim=2.8):
    """Its flap ends in a curve, on which the seal hangs."""
    r = w * .07
    return (fall('red', '#f4717c', '#e44a5c') + plate(2, 6, w - 4, h - 8, r, DARK, width=rim) + plate(2, 2, w - 4, h - 9, r, 'url(#red)', width=rim)
        + path(f'M3,{flap * .62} Q{w / 2},{flap * 1.42} {w - 3},{flap * .62} V{r + 2} Q{w - 3},3 {w - r - 3},3 H{r + 3} Q3,3 3,{r + 2}Z', '#f98b8d', DARK, rim * .8))


def frame(w, h):
    return plate(10, 10, w - 20, h - 25, w * .045, 'none', GOLD, 1.8, stroke_opacity=.75)


def main():
    w, h = 360, 452
    clouds = ''.join(
        path('M0,0 q4,-14 18,-11 q6,-13 20,-7 q16,-2 15,12 q8,6 0,12 H4 q-10,-2 -4,-6Z', '#ffffff', 'none', 0, fill_opacity=.1, transform=f'translate({x},{y})')
        for x, y in ((30, 300), (270, 264), (46, 404), (262, 392)))
    return (envelope(w, h, 176) + clouds + frame(w, h) + disc(180, 168, 75, TRIM, width=2.8) + disc(180, 165, 74, GOLD, width=2.8)
        + disc(180, 165, 64, '#fff3cf', TRIM, 2.4))


def torn():
    """Open: a card with good wishes looks out of it."""
    w, h = 360, 452
    rays = group(*(polygon([(180, 190), (180 + 210 * x, 190 - 190 * y), (180 + 210 * (x + .13), 190 - 190 * (y - .05))], '#fff6cf', 'none', 0, fill_opacity=.55)
            for x, y in ((-.62, .66), (-.34, .86), (-.06, .93), (.22, .88), (.48, .7))))
    return (plate(2, 130, w - 4, h - 134, 25, DARK, width=2.8) + plate(26, 14, w - 52, 330, 20, shade('#fff3cf', .86), width=2.6)
        + plate(26, 10, w - 52, 330, 20, '#fffaf0', width=2.6) + plate(38, 22, w - 76, 306, 12, 'none', GOLD, 2) + rays
        + fall('pocket', '#f4717c', '#e44a5c') + path(f'M3,252 Q180,332 357,252 V{h - 34} Q357,{h - 9} 332,{h - 9} H28 Q3,{h - 9} 3,{h - 34}Z', 'url(#pocket)', width=2.8))


def sealed(w, h, flap, coin):
    x, y = w / 2, flap * 1.04
    return (envelope(w, h, flap, 2) + disc(x, y + 1, coin, TRIM, width=1.8) + disc(x, y, coin, GOLD, width=1.8)
        + plate(x - coin * .28, y - coin * .28, coin * .56, coin * .56, 1, '#fff6cf', TRIM, 1.4))


picture('affix/redpacket_main', 360, 452, main)
picture('affix/redpacket_open', 360, 452, torn)
picture('affix/redpacket_box', 42, 52, lambda: sealed(42, 52, 21, 8.5))
picture('affix/redpacket_head', 34, 44, lambda: sealed(34, 44, 18, 7.5))
picture('affix/redpacket', 150, 186, lambda: sealed(150, 186, 76, 27) + frame(150, 186))


def lantern(s, x, y, height):
    px, py = s.at(x, y)
    return (path(f'M{px},{py} V{py - height}', width=6) + path(f'M{px},{py} V{py - height}', stroke=WOOD, width=3)
        + path(f'M{px},{py - height} h11 v5', width=2.4) + glyph('🏮', px + 11, py - height + 17, 27))


def stall(s, rect):
    """On the map, around the new year."""
    x, y, w, h = rect
    hut = (s.box(x + 1.2, y + 1.2, w - 2.4, h - 2.4, 4, 48, '#f0695f', shine=False)
        + s.on_right(x + 1.2, y + 1.2, 36, plate(5, 4, 37, 18, 3, shade(RED, .6), GOLD, 1.6) + ''.join(
            plate(8 + 11 * k, 7, 8, 11, 1.4, '#f4717c', OUTLINE, 1) + disc(12 + 11 * k, 11.6, 2, GOLD, 'none', 0) for k in range(3)))
        + tent_roof(s, (x + 1.2, y + 1.2, w - 2.4, h - 2.4), 48, 82, GOLD, .3))
    px, py = s.at(x + w / 2, y + h / 2)
    sign = group(sealed(42, 52, 21, 8.5), transform=f'translate({px - 21:.1f},{py - 128:.1f})')
    return (foundation(s, rect, '#f7d9b0') + hut + sign + lantern(s, x + .9, y + h - 1.2, 58)
        + lantern(s, x + w - .9, y + .5, 58) + s.thing('🧨', x + 1.4, y + 1, 4, 24) + s.thing('🍊', x + 3, y + .7, 4, 15) + s.thing('🍊', x + 3.7, y + .7, 4, 15))


picture('affix/redpacket_entry', *site('christmas')[2], lambda: drawn('christmas', stall, 1, 0))
