"""What surrounds a great moment: rays, confetti, and the star that holds its number."""
from math import cos, radians, sin

from studio.easel import picture
from studio.ink import GEM, GOLD, GREEN, PINK, RED, VIOLET, disc, path, plate, polygon, shade, star_points

HALF = 380


def rays():
    """From the star to beyond every edge, softer as they go."""
    glow = ('<radialGradient id="far" gradientUnits="userSpaceOnUse" cx="380" cy="300" r="380">'
        '<stop offset="0" stop-color="#fff3b8" stop-opacity=".7"/><stop offset="1" stop-color="#fff3b8" stop-opacity=".04"/></radialGradient>')

    def tip(angle):
        return f'{HALF + 400 * cos(radians(angle)):.1f},{300 + 400 * sin(radians(angle)):.1f}'
    return glow + ''.join(path(f'M{HALF},300 L{tip(i * 18 - 4.5)} L{tip(i * 18 + 4.5)}Z', 'url(#far)', 'none', 0) for i in range(20))


def confetti():
    bits = ''
    for i in range(70):
        x, y, colour = (i * 97) % 478, (i * 61 + i * i * 7) % 318, (GOLD, PINK, GEM, GREEN, RED, VIOLET, '#ffffff')[i % 7]
        bits += (polygon(star_points(x, y, 4.4), colour, width=.7) if i % 4 == 0
            else plate(x, y, 5, 2.8, 1, colour, shade(colour, .6), .5, transform=f'rotate({i * 47} {x} {y})'))
    return bits


picture('joy/rays', 760, 600, rays)
picture('joy/confetti', 480, 320, confetti)
picture('joy/star', 210, 204,
    polygon(star_points(105, 114, 100, .52), shade(GOLD, .72), width=4) + polygon(star_points(105, 108, 100, .52), GOLD, width=4)
    + polygon(star_points(105, 110, 78, .52), '#ffe694', 'none', 0) + path('M76,62 L96,24', stroke='#ffffff', width=7))


def seal():
    """What was promised is done: green ink on a white seal with a wavy edge."""
    ink = shade(GREEN, .66)
    tick = 'M56,92 L80,116 L126,64'
    return (polygon(star_points(90, 90, 86, .91, 18), '#ffffff', ink, 5) + disc(90, 90, 64, '#eefaee', ink, 3.4)
        + path(tick, stroke=ink, width=26) + path(tick, stroke=GREEN, width=17) + path('M57,88 L78,108', stroke='#ffffff', width=4, stroke_opacity=.7))


picture('joy/stamp', 180, 180, seal)
