"""What rises from people who gain something, beside the amount."""
from studio.easel import picture
from studio.ink import GREEN, disc, glyph, group, path
from studio.valuables import cross_sign


def plus(sign):
    return glyph(sign, 19, 19, 30) + disc(30, 30, 8, GREEN, width=1.6) + path('M26,30 H34 M30,26 V34', stroke='#ffffff', width=2.8)


# As wherever else a cure is told.
picture('study/ability_gain', 40, 40, group(cross_sign(), transform='translate(2,2) scale(.75)'))
for name, sign in (('model/ability_piao', '✨'), ('model/white_effect', '🔬')):
    picture(name, 40, 40, plus(sign))
