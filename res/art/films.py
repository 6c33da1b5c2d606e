"""Films that pay: what floats over the two vans that bring them (vans.py), and the television of the ticket shop."""
from daily import floating
from studio.easel import picture
from studio.ink import BLUE, DARK, GOLD, GREY, OUTLINE, PINK, VIOLET, disc, fall, glyph, path, plate, shade, words


def film_for(pay):
    """A film, and what it pays."""
    return floating(glyph('🎬', 30, 19, 21) + words(24, 47, '+1', 18, rim=OUTLINE) + glyph(pay, 43, 40, 18))


picture('ads/film_waits', 64, 70, film_for('💎'))
picture('ads/gem_waits', 64, 70, floating(glyph('💎', 32, 29, 31)))
picture('video_staff/video_staff_active', 64, 70, film_for('🎟️'))
picture('adshop/ticket_waits', 64, 70, floating(glyph('🎁', 32, 29, 32)))


def television(screen, sign, lit=True):
    return (path('M52,22 L38,4 M98,22 L112,4', width=4) + disc(38, 5, 4, GOLD) + disc(112, 5, 4, GOLD)
        + path('M40,104 L34,116 M110,104 L116,116', width=6) + plate(8, 22, 134, 86, 18, shade(VIOLET, .7), width=2.8) + plate(8, 19, 134, 84, 18, VIOLET, width=2.8)
        + fall('screen', shade(screen, 1.35), screen) + plate(20, 30, 88, 62, 12, 'url(#screen)', width=2.4)
        + disc(124, 44, 6, GOLD if lit else GREY) + disc(124, 62, 6, PINK if lit else GREY) + path('M118,78 H130 M118,84 H130', stroke=DARK, width=2.4)
        + sign + path('M28,46 Q29,38 38,37', stroke='#ffffff', width=3.4, stroke_opacity=.8))


picture('adshop/ad_tv_normal', 150, 120, lambda: television('#8fd3f2', disc(64, 61, 19, '#ffffff', OUTLINE, 2.2) + path('M58,51 L75,61 L58,71Z', '#6fcf7a', width=2)))
picture('adshop/ad_tv_noad', 150, 120, lambda: television('#8a8fb0', ''.join(plate(22 + 14 * k, 32, 14, 58, 0, c, 'none', 0, fill_opacity=.55)
    for k, c in enumerate(('#ffffff', '#ffd257', '#64c7f0', '#6fcf7a', '#ef8fa6', '#64b5f0'))), False))
picture('adshop/ad_tv_used', 150, 120, lambda: television('#5b5f86', glyph('🌙', 64, 61, 34), False))
