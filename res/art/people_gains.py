"""What rises from people who gain something, beside the amount."""
from studio.easel import picture
from studio.ink import GREEN, disc, glyph, path


def plus(sign):
    return glyph(sign, 19, 19, 30) + disc(30, 30, 8, GREEN, width=1.6) + path('M26,30 H34 M30,26 V34', stroke='#ffffff', width=2.8)


for name, sign in (('study/ability_gain', '💊'), ('model/ability_piao', '✨'), ('model/white_effect', '🔬')):
    picture(name, 40, 40, plus(sign))
