"""Digits that lie on the slanted boards of the map: the calendar's, and those that glow at the gate. And the party horn of a running activity."""
from studio.easel import sheet
from studio.ink import DARK, RED, glyph, plate, tag, words


def digits():
    """Red leaves of a tear-off calendar, slanted like the board."""
    for number in range(10):
        leaf = (plate(1, 1, 14, 20, 3, '#ffffff', DARK, 1.4) + plate(1.7, 1.7, 12.6, 4, 2, RED, 'none', 0)
            + words(8, 17.6, str(number), 14, DARK))
        yield f'time_number_{number:04d}', 16, 30, tag('g', leaf, transform='matrix(1,.5,0,1,0,0)')


def patients_left():
    """They glow on the dark board of the house at the gate."""
    for number in range(10):
        yield f'quota_number_{number:04d}', 14, 28, tag('g', words(7, 15.5, str(number), 15, '#ffe27a'), transform='matrix(1,.5,0,1,0,0)')


def party():
    for frame in range(12):
        swing = (0, 6, 12, 8, 0, -6, -12, -8, 0, 4, 0, -4)[frame]
        yield f'activity_inform_{frame + 1:04d}', 44, 44, glyph('🎉', 22, 22, 34 + abs(swing) / 4, turn=swing)


sheet('time/time_card', digits)
sheet('limit/number', patients_left)
sheet('quest/activity_inform', party)
