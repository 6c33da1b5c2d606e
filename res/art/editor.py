"""What a rearranged hospital is planned on."""
from studio.easel import picture
from studio.ink import OUTLINE, path, plate, shade

WIDE, HIGH = 400, 112
PAPER, ROLL = '#5a90d6', '#86b2e6'


def plan():
    """Blue paper between its rolled ends. Its middle gets longer: there are no upright lines in it."""
    lines = ''.join(path(f'M14,{y} H{WIDE - 14}', stroke='#ffffff', width=1, stroke_opacity=.2) for y in range(20, 100, 16))
    lines += ''.join(path(f'M{x},8 V{HIGH - 10}', stroke='#ffffff', width=1, stroke_opacity=round(.26 * (1 - i / 9), 3))
        for i in range(9) for x in (30 + 16 * i, WIDE - 30 - 16 * i))
    ends = ''.join(plate(x, 2, 17, HIGH - 6, 8, ROLL, width=2.2) + path(f'M{x + 5.5},9 V{HIGH - 12}', stroke='#ffffff', width=2.4, stroke_opacity=.6)
        + path(f'M{x + 12.5},9 V{HIGH - 12}', stroke=shade(ROLL, .8), width=2) for x in (2, WIDE - 19))
    return plate(10, 6, WIDE - 20, HIGH - 12, 3, PAPER, OUTLINE, 2.2) + plate(10, 7.4, WIDE - 20, 4, 2, '#ffffff', 'none', 0, fill_opacity=.3) + lines + ends


picture('editor/plan', WIDE, HIGH, plan, (180, 54, 180, 54))
