"""The star of a new hospital level: it rises from the lower edge with a tail of light, and bursts."""
from studio.easel import sheet
from studio.ink import GEM, GOLD, ORANGE, PINK, disc, path, polygon, star_points

SIDE = 240


def star(x, y, size, turn=0):
    shine = path(f'M{x - size * .32:.1f},{y - size * .12:.1f} L{x - size * .1:.1f},{y - size * .42:.1f}', stroke='#ffffff', width=size / 11)
    return (f'<g transform="rotate({turn} {x} {y})">' + polygon(star_points(x, y, size, .52), GOLD, width=2.6)
        + polygon(star_points(x, y + size * .04, size * .6, .52), '#ffe694', 'none', 0) + shine + '</g>')


def flying():
    for i, turn in enumerate((-8, 0, 8, 0)):
        sway = (-6, 0, 6, 0)[i]
        tail = ''.join(
            path(f'M{120 - wide},116 Q{120 - wide * .7 + sway:.0f},{(116 + end) / 2:.0f} {120 - sway},{end + i % 2 * 8} Q{120 + wide * .7 + sway:.0f},{(116 + end) / 2:.0f} {120 + wide},116Z',
                colour, 'none', 0, fill_opacity=.8) for wide, end, colour in ((25, 224, ORANGE), (18, 204, GOLD), (10, 180, '#fff3b8')))
        dots = ''.join(disc(120 + dx, 150 + (y + i * 16) % 70, r, colour, 'none', 0)
            for dx, y, r, colour in ((-30, 0, 3, PINK), (31, 34, 3.4, GEM), (-20, 50, 2.6, '#ffffff'), (18, 12, 2.4, '#ffffff')))
        yield f'levelup_fly_star_{i + 1:04}', SIDE, SIDE, tail + dots + star(120, 110, 40, turn)


def bursting():
    for i, reach in enumerate((92, 110, 118)):
        fade = (1, .9, .45)[i]
        rays = (polygon(star_points(120, 120, reach, .62, 12), '#fff3b8', 'none', 0, fill_opacity=.75 * fade)
            + polygon(star_points(120, 120, reach * .8, .7, 12), '#ffffff', 'none', 0, fill_opacity=.7 * fade))
        sparks = ''.join(
            polygon([(120 + (x - 120) * (.5 + i * .25), 120 + (y - 120) * (.5 + i * .25))
                    for x, y in star_points(120 + dx, 120 + dy, 13, .45)], colour, width=1.4)
            for dx, dy, colour in ((-84, -40, PINK), (80, -52, GEM), (-64, 66, GEM), (70, 62, PINK), (0, -98, ORANGE)))
        yield f'levelup_start_{i + 1:04}', SIDE, SIDE, rays + sparks


sheet('level_up/hospital_level_fly', lambda: list(flying()))
sheet('level_up/hospital_level_start', lambda: list(bursting()))
