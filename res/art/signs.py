"""The many pictures with one pattern each: a line in signs.tsv says which, how large, in what colour and with what on it.

`states` are the endings that the game asks for: n normal, c pressed, g or d disabled, a and b two looks of one thing, "=" no ending.
"""
import ground
from icons import OWN
from people import look_of
from studio.easel import picture, table
from studio.figure import Pose, figure
from studio.ink import (AMBER, GEM, GOLD, GREEN, LEAF, ORANGE, OUTLINE, PINK, RED, SHADOW, TEAL, VIOLET, disc, fall, glyph, mix, oval,
    path, plate, polygon, shade, words)
from studio.valuables import book

COLOURS = {'green': GREEN, 'blue': GEM, 'red': RED, 'orange': ORANGE, 'gold': GOLD, 'violet': VIOLET, 'pink': PINK, 'teal': TEAL,
    'amber': AMBER, 'leaf': LEAF, 'grey': '#b7bccd', 'white': '#ffffff', 'paper': '#fff7ea', 'dark': '#4a4768', 'silver': '#cfd6e4',
    'bronze': '#dd9a62', 'road': '#c9c6cf', '': '#ffffff'}
STROKES = {'✔': 'M-6,0 L-2,5 L6,-5', '✖️': 'M-7,-7 L7,7 M7,-7 L-7,7', '➕': 'M0,-9 V9 M-9,0 H9',
    '⬆️': 'M0,9 V-8 M-7,-2 L0,-9 L7,-2'}


def mark(character, x, y, size, colour='#8a86a8'):
    """Strokes for the plain signs, the kit's own icons by name, letters and digits in words, and glyphs for all else."""
    if not character:
        return ''
    if character in OWN:
        return f'<g transform="translate({x - size / 2:.1f},{y - size / 2:.1f})">{kit_icon(character, size)}</g>'
    if character in STROKES:
        return (f'<g transform="translate({x},{y}) scale({size / 30:.2f})">'
            + path(STROKES[character], stroke=shade(colour, .55), width=8.4, transform='translate(0,1)')
            + path(STROKES[character], stroke='#ffffff', width=5) + '</g>')
    if ord(character[0]) < 0x2000:
        return words(x, y + size * .34, character, round(size * .92), '#ffffff', shade(colour, .55))
    return glyph(character, x, y, size)


def kit_icon(name, size):
    drawing = book(GOLD) if name == 'book_gold' else OWN[name]
    return f'<g transform="scale({size / 48:.3f})">{drawing}</g>'


def edged(w, h, r, colour, state='', edge=4):
    """A face that stands on an edge, and sinks into it when pressed."""
    down = edge if state == 'c' else 0
    face = mix(colour, '#c9ccd6', .78) if state in 'gd' and state else shade(colour, .94) if state == 'c' else colour
    return (fall('face', shade(face, 1.28), face, shade(face, .95))
        + plate(1.6, 1.6 + edge, w - 3.2, h - edge - 3.2, r, shade(face, .68), width=2.4)
        + plate(1.6, 1.6 + down, w - 3.2, h - edge - 3.2, r, 'url(#face)', width=2.4)
        + plate(min(8, w / 6), 5 + down, w - 2 * min(8, w / 6), (h - edge) * .28, r * .6, '#ffffff', 'none', 0, fill_opacity=.34)), down


def square(w, h, colour, sign, state):
    face, down = edged(w, h, w * .28, colour, state)
    return face + mark(sign, w / 2, (h - 4) / 2 + down, w * .56, colour)


def menu(w, h, colour, sign, state):
    """A large round button: a picture on a bright disc."""
    down = 3 if state == 'c' else 0
    colour = mix(colour, '#c9ccd6', .7) if state == 'd' else colour
    r, x = min(w, h) / 2 - 3, w / 2
    y = h / 2 - 1.5
    return (fall('face', shade(colour, 1.35), colour) + disc(x, y + 3.6, r - 1, shade(colour, .66), width=2.6)
        + disc(x, y + down, r - 1, 'url(#face)', width=2.6) + disc(x, y + down, r * .76, '#fffdf8', shade(colour, .78), 1.5)
        + mark(sign, x, y + down, r * 1.04, colour))


def round_sign(w, h, colour, sign, state):
    return (disc(w / 2, h / 2 + 1, w / 2 - 3, shade(colour, .72), width=2) + disc(w / 2, h / 2 - 1, w / 2 - 3, colour, width=2)
        + disc(w / 2, h / 2 - 1, w * .36, '#fffdf8', 'none', 0) + mark(sign, w / 2, h / 2 - 1, w * .52, colour))


def panel(w, h, colour, sign, state):
    light = colour if colour in (COLOURS['paper'], COLOURS['dark']) else shade(colour, 1.55)
    r = min(20, h / 2 - 3)
    return plate(2, 5, w - 4, h - 7, r, shade(colour, .78)) + plate(2, 2, w - 4, h - 8, r, light, width=2.4) + plate(5.4, 5.4, w - 10.8,
        h - 14.8, max(4, r - 3.4), 'none', '#ffffff', 1.8, stroke_opacity=.7) + mark(sign, min(w / 2, h * .62), h / 2 - 1,
        min(h * .56, 60), colour), r + 6


def card(w, h, colour, sign, state):
    face, down = edged(w, h, 16, shade(colour, 1.62), state)
    return face.replace(' fill-opacity="0.34"', ' fill-opacity="0"') + mark(sign, w / 2, h / 2 - 2 + down, min(w, h) * .46, colour), 24


def well(w, h, colour, sign, state):
    return plate(2, 2, w - 4, h - 4, 16, '#f0e2c8', '#d3ba8f', 2) + path(f'M14,{9} H{w - 14}', stroke='#d9c298', width=3, stroke_opacity=.7) + (
        f'<g opacity=".55">{mark(sign, w / 2, h / 2, min(w, h) * .44, colour)}</g>' if sign else ''), 22


def slot(w, h, colour, sign, state):
    rim = '#e3c594' if colour == COLOURS['paper'] else colour
    return (
        f'<radialGradient id="glow" cy=".42" r=".75"><stop offset="0" stop-color="#ffffff"/><stop offset="1" stop-color="{shade(rim, 1.62)}"/></radialGradient>'
        + plate(2, 2, w - 4, h - 4, 16, shade(rim, .78)) + plate(2, 2, w - 4, h - 8, 16, rim)
        + plate(7, 7, w - 14, h - 18, 11, 'url(#glow)', shade(rim, .76), 1.4) + mark(sign, w / 2, h / 2 - 2, w * .5, rim)), 24


def label(w, h, colour, sign, state):
    return plate(1.4, 1.4, w - 2.8, h - 2.8, h * .36, colour, OUTLINE if colour != COLOURS['dark'] else '#ffffff', 1.8) + path(
        f'M{h * .4},{h * .24} H{w - h * .4}', stroke='#ffffff', width=1.8, stroke_opacity=.4) + mark(sign, w / 2, h / 2, h * .66, colour), h * .42


def stamp(w, h, colour, sign, state):
    """Pressed on at a slant."""
    return (f'<g transform="translate({w * .05} {h * .05}) scale(.9) rotate(-9 {w / 2} {h / 2})">'
        + plate(8, 9, w - 16, h - 18, 9, '#fffdf8', colour, 4.4) + plate(13, 14, w - 26, h - 28, 5, 'none', colour, 1.6)
        + mark(sign, w / 2, h / 2, h * .5, colour) + '</g>')


def medal(w, h, colour, sign, state):
    return (disc(w / 2, h / 2 + 1.4, w / 2 - 3, shade(colour, .7), width=2) + disc(w / 2, h / 2 - 1, w / 2 - 3, colour, width=2)
        + disc(w / 2, h / 2 - 1, w * .35, 'none', shade(colour, 1.5), 2) + mark(sign, w / 2, h / 2 - 1, w * .5, colour))


def badge(w, h, colour, sign, state):
    return (disc(w / 2, h / 2, w / 2 - 2.6, colour, '#ffffff', 2.6) + oval(w / 2, h * .32, w * .24, h * .1, '#ffffff', fill_opacity=.35)
        + mark(sign, w / 2, h / 2, w * .56, colour))


def box(w, h, colour, sign, state):
    """A gift box; what is in it stands on the front."""
    s = w / 64
    lid = plate(7, 17, 50, 14, 4, shade(colour, 1.12), width=2.2 / s ** .5) + plate(26.6, 17, 10.8, 14, 0, '#fff3b0', width=1.4 / s ** .5)
    body = plate(11, 29, 42, 29, 4, colour, width=2.2 / s ** .5) + plate(26.6, 30, 10.8, 27, 0, '#ffe08a', width=1.4 / s ** .5)
    bow = path('M32,17 Q20,2 14,9 Q12,17 32,17 Q44,2 50,9 Q52,17 32,17Z', '#ffd257', width=2 / s ** .5)
    front = disc(32, 44, 11.4, '#fffdf8', shade(colour, .7), 1.4) + mark(sign, 32, 44, 15, colour)
    return (f'<g transform="translate({(w - 64 * min(w, h) / 64) / 2:.1f},0) scale({min(w, h) / 64:.3f})">'
        + oval(32, 58, 25, 5, SHADOW, fill_opacity=.2) + body + lid + bow + (front if sign else '') + '</g>')


def bottle(w, h, colour, sign, state):
    """A booster: a flask with its sign."""
    flask = 'M24,7 H40 V17 Q55,22 55,39 Q55,58 32,58 Q9,58 9,39 Q9,22 24,17Z'
    juice = 'M11,36 Q21,31 32,36 Q43,41 53,36 Q55,57 32,57 Q9,57 11,36Z'
    return (f'<g transform="scale({w / 64:.3f})">' + path(flask, '#ffffff', width=2.3, fill_opacity=.85) + path(juice, colour, 'none', 0)
        + path(flask, width=2.3) + plate(22, 3, 20, 7, 3, '#c98d55', width=2) + path('M16,32 Q18,25 24,22', stroke='#ffffff', width=3)
        + mark(sign, 32, 41, 23, colour) + '</g>')


def speed(w, h, colour, sign, state):
    arrows = ''.join(path(f'M{27.5 + i * 11 - int(sign) * 5.5},47 l6,5 l-6,5', stroke='#ffffff', width=4) for i in range(int(sign)))
    return (f'<g transform="scale({w / 64:.3f})">' + kit_icon('time', 46).replace('scale(0.958)', 'translate(9,1) scale(.96)')
        + plate(10, 43, 44, 18, 8, colour, width=2) + f'<g transform="translate(7,0)">{arrows}</g></g>')


def tech(w, h, colour, sign, state):
    """A hexagon of the research hall; "n" has not been reached yet."""
    from math import cos, pi, sin
    points = [(w / 2 + (w / 2 - 4) * cos(pi / 3 * i + pi / 6), h / 2 + (w / 2 - 4) * sin(pi / 3 * i + pi / 6)) for i in range(6)]
    inner = [(w / 2 + (x - w / 2) * .82, h / 2 + (y - h / 2) * .82) for x, y in points]
    tone = mix(colour, '#b7bccd', .75) if state == 'n' else colour
    return (polygon([(x, y + 2.6) for x, y in points], shade(tone, .7), width=2.4) + polygon(points, tone, width=2.4)
        + polygon(inner, '#fffdf8', shade(tone, .8), 1.5)
        + f'<g opacity="{.45 if state == "n" else 1}">{mark(sign, w / 2, h / 2, w * .5, colour)}</g>')


def scene(w, h, colour, sign, state):
    """A glimpse of a landscape of the expansion store."""
    land = ground.SCENES[int(colour)]
    from studio import green
    hill = f'M4,{h * .62} Q{w * .3},{h * .4} {w * .55},{h * .58} Q{w * .8},{h * .46} {w - 4},{h * .6} V{h - 18} Q{w - 4},{h - 5} {w - 17},{h - 5} H17 Q4,{h - 5} 4,{h - 18}Z'
    (first, its), (second, others) = land['woods'][:2]
    sky = '#4f4a8a' if int(colour) in (1008, 1013) else '#bfe6fa'
    return (plate(3, 3, w - 6, h - 6, 16, sky, width=2.4) + path(hill, land['grass'], width=1.8) + green.at(w * .2, h * .74, first(its), .72)
        + green.at(w * .84, h * .72, second(others), .62) + glyph(land['far'][0], w * .52, h * .66, 34)
        + glyph(land['far'][4], w * .68, h * .82, 20) + plate(3, 3, w - 6, h - 6, 16, 'none', width=2.4))


def egg(w, h, colour, sign, state):
    d = 'M22,3 C34,3 41,20 41,32 C41,44 33,50 22,50 C11,50 3,44 3,32 C3,20 10,3 22,3Z'
    bands = (path('M4,28 l6,-5 l6,5 l6,-5 l6,5 l6,-5 l6,5', stroke='#ffffff', width=3)
        + ''.join(disc(x, 38, 2.4, '#fff3b0', 'none', 0) for x in (11, 22, 33)))
    return (f'<g transform="scale({w / 44:.3f})">' + path(d, colour, 'none', 0)
        + f'<clipPath id="e"><path d="{d}"/></clipPath><g clip-path="url(#e)">{bands}</g>' + path(d, width=2)
        + path('M12,16 Q14,9 20,8', stroke='#ffffff', width=3) + '</g>')


def floor_arrow(w, h, colour, sign, state):
    """Lies on the ground and points to the lower left, or to the upper left."""
    d = 'M10,28 L14,8 L21,13 L46,4 L50,14 L27,22 L32,30Z'
    return (f'<g transform="{"translate(0,36) scale(1,-1)" if sign else ""}">'
        + path(d, shade(colour, .7), width=2, transform='translate(0,2)') + path(d, colour, width=2) + '</g>')


def person(w, h, colour, sign, state):
    return f'<g transform="translate({w / 2},{h - 10}) scale({(h - 22) / 76:.2f})">{figure(look_of(int(colour)), Pose())}</g>'


PATTERNS = {'square': square, 'menu': menu, 'round': round_sign, 'panel': panel,
    'card': card, 'well': well, 'slot': slot, 'label': label, 'stamp': stamp,
    'medal': medal, 'badge': badge, 'box': box, 'bottle': bottle, 'speed': speed, 'tech': tech, 'scene': scene,
    'person': person, 'egg': egg, 'floor arrow': floor_arrow,
    'icon': lambda w, h, c, g, s: glyph(g, w / 2, h / 2, round(min(w, h) * .8)),
    'faint': lambda w, h, c, g, s: f'<g opacity=".32">{glyph(g, w / 2, h / 2, round(min(w, h) * .74))}</g>',
    'kit': lambda w, h, c, g, s: kit_icon(g, min(w, h)),
    'plate': lambda w, h, c, g, s: (plate(2, 2, w - 4, h - 4, 16, shade(c, 1.5), width=2.2) + mark(g, w / 2, h / 2, min(w, h) * .6, c), 20),
    'frame': lambda w, h, c, g, s: (
        plate(4, 4, w - 8, h - 8, 20, 'none', OUTLINE, 7) + plate(4, 4, w - 8, h - 8, 20, 'none', '#ffffff', 3.6), 26),
    'chosen': lambda w, h, c, g, s: (plate(4, 4, w - 8, h - 8, 17, 'none', OUTLINE, 7.4) + plate(4, 4, w - 8, h - 8, 17, 'none', c, 4), 24),
    'disc': lambda w, h, c, g, s: disc(w / 2, h / 2, w / 2 - 2, c, 'none', 0, fill_opacity=.6),
    'check': lambda w, h, c, g, s: plate(2, 2, w - 4, h - 4, w * .28, c, width=2.2)
    + (path(f'M{w * .27},{h * .52} L{w * .43},{h * .7} L{w * .75},{h * .32}', stroke='#ffffff', width=w * .13) if g else ''),
    'heart': lambda w, h, c, g, s: kit_icon('heart_empty' if s == 'b' else 'heart', w),
    'arrow': lambda w, h, c, g, s: f'<g transform="rotate({g} {w / 2} {h / 2})">'
    + path(f'M{w / 2 - 8},{h / 2 + 5} L{w / 2},{h / 2 - 6} L{w / 2 + 8},{h / 2 + 5}Z', c, width=2) + '</g>',
    'shadow': lambda w, h, c, g, s: oval(w / 2, h / 2, w / 2 - 1, h / 2 - 1, c if c != '#ffffff' else SHADOW, fill_opacity=.3),
    'nothing': lambda w, h, c, g, s: '<g/>',}
BACK = 'M4,-10 L-6,0 L4,10'
HELP = 'M-5.5,-4.6 Q-5.5,-10 0,-10 Q5.5,-10 5.5,-5 Q5.5,-1.6 0,.8 V3.4 M0,9.6 V9.7'


def round_button(strokes):
    def draw(w, h, colour, sign, state):
        down = 2.5 if state in 'cb' and state else 0
        x, y = w / 2, h / 2 - 3
        return (fall('face', shade(colour, 1.25), colour) + disc(x, y + 4, w / 2 - 4, shade(colour, .68), width=2.6)
            + disc(x, y + down, w / 2 - 4, 'url(#face)', width=2.6) + f'<g transform="translate({x},{y + down}) scale({w / 52:.2f})">'
            + path(strokes, stroke=shade(colour, .6), width=8, transform='translate(0,1.5)') + path(strokes, stroke='#ffffff', width=5)
            + '</g>')
    return draw


PATTERNS |= {'back': round_button(BACK), 'help': round_button(HELP)}


def sign(line, state):
    w, h = int(line['width']), int(line['height'])
    drawn = PATTERNS[line['pattern']](w, h, COLOURS.get(line['colour'], line['colour']), line['glyph'], state)
    return drawn if isinstance(drawn, tuple) else (drawn, None)


for line in table('res/art/signs.tsv'):
    for state in line['states'].split() or ['=']:
        name = line['name'] if state == '=' else f'{line["name"]}_{state}'
        border = sign(line, state)[1]
        if isinstance(border, tuple):
            border = tuple(round(side, 1) for side in border)
        picture(name, int(line['width']), int(line['height']), lambda line=line, state=state: sign(line, state)[0],
            border and (border if isinstance(border, tuple) else round(border, 1)))
