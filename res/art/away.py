"""The hospital by night: what it does while its player is away."""
from math import pi, sin

from studio.easel import picture, sheet
from studio.ink import OUTLINE, PINK, RED, disc, fall, glyph, path, plate, polygon, star_points, tag, words

SKY = ('#2f3566', '#5a5aa0', '#8d7bbd')


def sky(name, wide, high, r):
    """Its corners are round, as those of the window that it lies in."""
    stars = ''.join(polygon(star_points((k * 97 + 31) % (wide - 24) + 12, (k * 41 + 9) % (high * .55) + 10, 2.4 + k % 3, .38, 4), '#fff6cf',
        'none', 0, fill_opacity=.9) for k in range(wide // 26))
    return (tag('defs', fall(name, *SKY) + tag('clipPath', plate(1, 1, wide - 2, high - 2, r, '#ffffff', 'none', 0), id=name + 'edge'))
        + plate(1, 1, wide - 2, high - 2, r, f'url(#{name})', 'none', 0) + stars)


def moon(x, y, r):
    return disc(x, y, r * 1.7, '#fff3b0', 'none', 0, fill_opacity=.16) + path(
        f'M{x + r * .3},{y - r} A{r},{r} 0 1,0 {x + r},{y + r * .35} A{r * .82},{r * .82} 0 0,1 {x + r * .3},{y - r}Z', '#ffe9a0', width=2)


def tree(x, y, size):
    return path(f'M{x},{y} V{y - size * .5}', '#6b5472', '#4b3d63', size * .12) + disc(x, y - size * .72, size * .36, '#4d7a74', OUTLINE, 1.8)


def house(x, y, awake=True):
    """A small hospital, the middle of its foot at (x, y): 150 wide, 92 high."""
    glass = '#ffe08a' if awake else '#55588c'
    wall, side = ('#f1e6e4', '#dccfdc') if awake else ('#a9a3c6', '#958fb6')

    def pane(px, py, k):
        on = awake and k % 4
        return plate(x + px, y + py, 13, 14, 2.5, glass if on else '#6f6fa3', width=1.6)

    wings = ''.join(plate(x + side_ * 51 - 24, y - 52, 48, 52, 4, side, width=2.4) + plate(x + side_ * 51 - 27, y - 58, 54, 9, 4,
        PINK if awake else '#8a7a9f', width=2.4) for side_ in (-1, 1))
    middle = plate(x - 29, y - 78, 58, 78, 4, wall, width=2.4) + plate(x - 33, y - 85, 66, 10, 4, RED if awake else '#80688f', width=2.4)
    cross = disc(x, y - 62, 11, '#ffffff' if awake else '#c3bddb', width=2) + path(f'M{x},{y - 68} V{y - 56} M{x - 6},{y - 62} H{x + 6}',
        stroke=RED if awake else '#80688f', width=4)
    door = plate(x - 11, y - 25, 22, 25, 4, glass, width=2) + path(f'M{x},{y - 24} V{y}', width=1.6)
    panes = ''.join(pane(px, py, k) for k, (px, py) in enumerate(((-68, -42), (-49, -42), (36, -42), (55, -42), (-68, -22), (-49, -22),
        (36, -22), (55, -22), (-21, -45), (8, -45))))
    light = path(f'M{x - 11},{y} L{x - 34},{y + 14} H{x + 34} L{x + 11},{y}Z', '#ffe08a', 'none', 0, fill_opacity=.35) if awake else ''
    return light + wings + middle + cross + panes + door


def ground(wide, high, top):
    return path(f'M0,{top} Q{wide / 2},{top - 12} {wide},{top} V{high} H0Z', '#4a5f86', OUTLINE, 2)


def inside(name, wide, high, r, drawing):
    return (sky(name, wide, high, r) + tag('g', drawing, clip_path=f'url(#{name}edge)')
        + plate(1, 1, wide - 2, high - 2, r, 'none', OUTLINE, 2))


def wide_night():
    wide, high = 736, 130
    return inside('night', wide, high, 14, moon(676, 34, 17) + ground(wide, high, 112)
        + ''.join(tree(x, 116, size) for x, size in ((192, 40), (704, 46))) + house(98, 120))


picture('offline/night', 736, 130, wide_night)

WIDE, HIGH = 300, 168


def open_at_night(k):
    lamp = sin(k * pi / 2)
    car = f'<g transform="translate({228 + k % 2},{137})">{glyph("🚑", 0, 0, 40)}</g>' + disc(222, 118, 9, RED, 'none', 0, fill_opacity=.35 + .25 * lamp)
    return inside(f'open{k}', WIDE, HIGH, 14, moon(258, 34, 17) + ground(WIDE, HIGH, 140) + tree(26, 146, 44) + house(124, 146) + car)


def asleep():
    letters = ''.join(words(196 + k * 17, 78 - k * 19, 'Z', 18 + k * 6, '#ffffff', OUTLINE) for k in range(3))
    return inside('shut', WIDE, HIGH, 14, moon(258, 34, 17) + ground(WIDE, HIGH, 140) + tree(26, 146, 44) + tree(268, 146, 40) + house(124, 146, awake=False)
        + letters)


sheet('offline/jxz', lambda: [(f'jxz_{k:04d}', WIDE, HIGH, open_at_night(k)) for k in range(1, 5)])
picture('offline/offline_off', WIDE, HIGH, asleep)
