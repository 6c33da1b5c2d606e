"""What surrounds a great moment: rays, confetti, the star that holds its number; and what there is to see when somebody gets well."""
from math import cos, radians, sin

from studio import wear
from studio.easel import picture, table
from studio.figure import Look, face
from studio.ink import GEM, GOLD, GREEN, PINK, RED, VIOLET, disc, glyph, path, plate, polygon, shade, star_points

HALF = 380


def rays():
    """From the star to beyond every edge, softer as they go."""
    glow = ('<radialGradient id="far" gradientUnits="userSpaceOnUse" cx="380" cy="300" r="380">'
        '<stop offset="0" stop-color="#fff3b8" stop-opacity=".95"/>'
        '<stop offset=".55" stop-color="#ffe98f" stop-opacity=".5"/><stop offset=".79" stop-color="#fff3b8" stop-opacity="0"/></radialGradient>')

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


# --- Somebody is well ---

def light():
    """It lifts two people out of the crowd around them: in its middle nothing else is seen."""
    fade = ('<radialGradient id="light"><stop offset="0" stop-color="#fffdf0"/><stop offset=".5" stop-color="#fff6cf" stop-opacity=".96"/>'
        '<stop offset=".76" stop-color="#ffe68a" stop-opacity=".55"/><stop offset="1" stop-color="#ffe27a" stop-opacity="0"/></radialGradient>')
    beams = polygon(star_points(120, 120, 118, .74, 14), '#ffe27a', 'none', 0, fill_opacity=.6)
    return fade + beams + disc(120, 120, 112, 'url(#light)', 'none', 0)


picture('joy/light', 240, 240, light)
# What is paid is written on it.
picture('joy/heart', 100, 92, lambda: path(
        'M50,88 Q6,58 6,31 Q6,6 28,6 Q43,6 50,20 Q57,6 72,6 Q94,6 94,31 Q94,58 50,88Z', '#ffffff', width=3)
    + path('M50,80 Q13,55 13,32 Q13,13 29,13 Q43,13 50,30 Q57,13 71,13 Q87,13 87,32 Q87,55 50,80Z', '#f2566e', 'none', 0)
    + path('M22,34 Q21,22 31,20', stroke='#ffffff', width=6, stroke_opacity=.8))

# By what one knows an illness that no sign on its patient tells.
KNOWN_BY = {300000: '🦠', 300001: '🦠', 300010: '🦠', 300100: '💔', 300101: '💔', 302500: '🍡', 303600: '👻', 304700: '🧻', 309100: '🐸',
    309200: '🐟', 309300: '🪙', 310200: '🐑'}
# Or by what grows on its patient: the middle of that, and how much larger it is shown.
GROWN = {'longnose': (13, -39, 2.2), 'donkey': (0, -68, 1.7), 'gnome': (0, -65, 1.5)}


def illness(model, wears):
    """What was wrong, and flies off."""
    signs = dict(word.partition(':')[::2] for word in wears)
    head = signs.get('head')
    if head:
        size, up, face_up = wear.HEADS.get(head, (38, 46, 0))
        return (f'<g transform="translate(32,32) scale({52 / size:.2f}) translate(0,{up})">' + glyph(head, 0, -up, size, edge=1.5)
            + f'<g transform="translate(-1.6,{-face_up})">{face("scared")}</g></g>')
    for thing, (x, y, larger) in GROWN.items():
        if thing in signs:
            return f'<g transform="translate(32,32) scale({larger}) translate({-x},{-y})">{wear.thing(thing)(Look(), False)[1]}</g>'
    return glyph(KNOWN_BY.get(model) or next(signs[place] for place in ('hat', 'over', 'chest', 'behind', 'holds') if place in signs), 32, 32, 46)


for line in table('res/art/people.tsv'):
    if int(line['model']) >= 300000:
        picture(f'joy/off_{line["model"]}', 64, 64, lambda line=line: illness(int(line['model']), line['ill'].split()))
