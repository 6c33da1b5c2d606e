"""The balance cars: a base that shows the charge, the car on it, and what a patient rides on."""
from math import cos, pi, sin

from studio.easel import picture, sheet
from studio.ink import GEM, GREEN, METAL, ORANGE, PINK, RED, disc, glyph, path, plate
from studio.iso import Space


def base(charge, colour):
    s = Space(32, 58)
    lamps = ''.join(disc(6 + i * 5, 5, 1.9, (GREEN if i < charge / 2 else '#55507a'), width=.8) for i in range(5))
    return (s.shadow(.1, .1, 1.8, 1.8) + s.box(.15, .15, 1.7, 1.7, 0, 7, '#6b6f92') + s.ground(.4, .4, 1.2, 1.2, colour, 7)
        + s.on_right(.15, .15, 7, f'<g transform="translate(0,-3) scale(.85)">{lamps}</g>'))


def rider(colour, i, back, high=53):
    """What a patient sits on, seen from the front or from behind. Its handle leaves the face free."""
    spin = 3 * cos(pi * i / 2)
    handle = path(f'M40,66 V{high} M30,{high} H50', width=5) + path(f'M40,66 V{high} M30,{high} H50', stroke=METAL, width=2.4)
    wheels = ''.join(disc(x, 74, 9, '#4a4768', width=2) + path(f'M{x - spin:.1f},71 L{x + spin:.1f},77', stroke='#ffffff', width=2)
        for x in (24, 56))
    return (handle if not back else '') + plate(20, 64, 40, 9, 4, colour, width=2) + wheels + (handle if back else '')


def charging(colour, t):
    """The car as it stands on its base."""
    return (f'<g transform="translate(9,-9.6) scale(.57)">{rider(colour, 0, False, 30)}</g>'
        + glyph('⚡', 50, round(14 + 3 * sin(2 * pi * t), 1), 15))


for device, ending, colour in ((435, '', GEM), (454, '_2021', RED), (462, '_2022', ORANGE), (477, '_2023', PINK)):
    folder = f'balance_car{ending}'
    sheet(f'{folder}/base{ending}', lambda n=ending, c=colour: [(f'base{n}_{i:04}', 64, 60, base(i, c)) for i in range(11)])
    sheet(f'{folder}/charging{ending}',
        lambda n=ending, c=colour: [(f'charging{n}_{i + 1:04}', 64, 60, charging(c, i / 11)) for i in range(11)])
    sheet(f'{folder}/balance_car{ending}',
        lambda n=ending, c=colour: [(f'balance_car{n}_{side}_{i + 1:04}', 80, 90, rider(c, i, side == 'a')) for side in 'ab'
            for i in range(4)])
    picture(f'store/store_{device}', 120, 110, lambda c=colour: f'<g transform="translate(16,6) scale(1.4)">{base(10, c)}{charging(c, 0)}</g>')
    picture(f'study/skill_{device}', 64, 64, lambda c=colour: f'<g transform="translate(2,4) scale(.94)">{base(10, c)}{charging(c, 0)}</g>')

# The newest is a good of the birthday party.
picture('event/good_477', 200, 170, f'<g transform="translate(27,12) scale(2.3)">{base(10, PINK)}{charging(PINK, 0)}</g>')
