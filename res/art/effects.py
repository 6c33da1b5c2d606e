"""Short animations: a line in effects.tsv says which sheet, how many frames, and which pattern moves what.

A pattern draws one moment of itself, from 0 to 1, around the middle of its frame.
"""
from math import cos, pi, sin

from signs import COLOURS, mark
from studio.easel import sheet, table
from studio.ink import (BLUE, GEM, GOLD, GREEN, METAL, OUTLINE, PINK, RED, VIOLET, WOOD, disc, glyph, mix, oval, path,
    plate, polygon, shade, star_points, words)


def sparkle(x, y, r, colour='#ffffff'):
    return polygon(star_points(x, y, max(.1, r), .34, 4), colour, OUTLINE, 1) if r > .8 else ''


def fade(drawing, alpha):
    return f'<g opacity="{max(0, min(1, alpha)):.2f}">{drawing}</g>'


def held(sign, size, colour, x=0, y=0):
    """A sign at one of a few sizes, scaled to the one it has at this moment."""
    if not sign or size < 3:
        return ''
    drawn = next((base for base in (24, 48, 96) if base >= size), 192)
    return f'<g transform="translate({x:.1f},{y:.1f}) scale({size / drawn:.3f})">{mark(sign, 0, 0, drawn, colour)}</g>'


def burst(t, r, colour, sign):
    """Rays and stars fly out of the middle while the sign pops up."""
    grow = min(1, t * 2.2)
    rays = ''.join(
        path(f'M0,{-r * (.2 + .5 * t):.1f} L0,{-r * (.36 + .6 * t):.1f}', stroke=colour, width=max(1, r * .07 * (1 - t) + 1),
            transform=f'rotate({i * 30})') for i in range(12))
    stars = ''.join(
        sparkle(r * .86 * t * cos(i * pi / 4 + .4), r * .86 * t * sin(i * pi / 4 + .4), r * .12 * (1 - t * .7), (colour, '#ffffff')[i % 2])
        for i in range(8))
    return (fade(disc(0, 0, round(r * .7 * t, 1), 'none', colour, 3), 1 - t) + rays + stars
        + held(sign, r * (.4 + .55 * sin(grow * pi * .6)), colour))


def pulse(t, r, colour, sign):
    return fade(disc(0, 0, round(r * (.5 + .42 * t), 1), 'none', colour, 3), 1 - t) + held(sign, r * (1.08 + .2 * sin(t * 2 * pi)), colour)


def wiggle(t, r, colour, sign):
    return (f'<g transform="rotate({14 * sin(t * 4 * pi):.1f})">{held(sign, r * 1.25, colour)}</g>'
        + sparkle(r * .7, -r * .6, r * .2 * abs(sin(t * 2 * pi)), colour))


def rise(t, r, colour, sign):
    return fade(held(sign, r * 1.05, colour, 0, round(r * (.5 - 1.0 * t), 1))
        + sparkle(-r * .6, round(r * (.7 - 1.2 * t), 1), r * .16, colour) + sparkle(r * .6, round(r * (.4 - 1.0 * t), 1), r * .13, colour),
        min(1, (1 - t) * 2.4))


def float_(t, r, colour, sign):
    return (held(sign, r * 1.2, colour, 0, round(r * .12 * sin(t * 2 * pi), 1))
        + sparkle(r * .66, -r * .5, r * .15 * (1 + sin(t * 2 * pi)), '#ffffff'))


def hop(t, r, colour, sign):
    up = r * .3 * abs(sin(t * 2 * pi))
    return (oval(0, r * .72, r * (.5 - up / r * .5), r * .12, '#2b2b4a', fill_opacity=.2)
        + held(sign, r * 1.2, colour, 0, round(r * .1 - up, 1)))


def twinkle(t, r, colour, sign):
    spots = ((-.7, -.5), (.62, -.66), (.1, .1), (-.42, .56), (.74, .42), (-.05, -.82))
    return (held(sign, r * .9, colour)
        + ''.join(
            sparkle(round(r * x * 1.05, 1), round(r * y * 1.05, 1), r * .26 * max(0, sin(2 * pi * (t + i / 6))),
                (colour, '#ffffff')[i % 2]) for i, (x, y) in enumerate(spots)))


def rays(t, r, colour, sign):
    return (
        ''.join(
            path(f'M0,0 L{-r * .16:.1f},{-r * 2} L{r * .16:.1f},{-r * 2}Z', colour, 'none', 0, transform=f'rotate({i * 30 + t * 30:.1f})',
                fill_opacity=.4) for i in range(12)) + fade(disc(0, 0, r * .7, '#fff7d9', 'none', 0), .7))


def frame_glow(t, r, colour, sign):
    """Lights run around a card."""
    side, out = r * .86, plate(-r * .88, -r * .88, r * 1.76, r * 1.76, 16, 'none', colour, 4,
        stroke_opacity=round(.55 + .4 * sin(t * 2 * pi), 2))
    for i in range(8):
        a = (t + i / 8) % 1 * 4
        x, y = ((-1 + 2 * a, -1), (1, -1 + 2 * (a - 1)), (1 - 2 * (a - 2), 1), (-1, 1 - 2 * (a - 3)))[int(a) % 4]
        out += sparkle(round(side * x, 1), round(side * y, 1), r * .13, '#ffffff')
    return out


def bubble(t, r, colour, sign):
    """A wish over something: it bobs."""
    y = round(-r * .1 + 2.4 * sin(t * 2 * pi), 1)
    return (path(f'M{-r * .2:.1f},{y + r * .56:.1f} L0,{y + r * .92:.1f} L{r * .22:.1f},{y + r * .56:.1f}', '#ffffff', width=2)
        + disc(0, y, r * .68, '#ffffff', width=2) + path(f'M{-r * .13:.1f},{y + r * .6:.1f} H{r * .15:.1f}', stroke='#ffffff', width=3.4)
        + held(sign, r * .88, '#8a86a8', 0, y))


def point(t, r, colour, sign):
    """Comes down to what it points at."""
    y = round(r * .2 * sin(t * 2 * pi), 1)
    if sign:
        return held(sign, r * 1.5, GOLD, 0, y)
    arrow = f'M{-r * .3:.1f},{-r * .8:.1f} H{r * .3:.1f} V{-r * .05:.1f} H{r * .66:.1f} L0,{r * .72:.1f} L{-r * .66:.1f},{-r * .05:.1f} H{-r * .3:.1f}Z'
    return (path(arrow, colour, width=2.2, transform=f'translate(0,{y})')
        + path(f'M{-r * .16:.1f},{y - r * .62:.1f} V{y:.1f}', stroke='#ffffff', width=2.4, stroke_opacity=.7))


def ring(t, r, colour, sign):
    lines = ''.join(
        path(f'M{s * r * (.74 + i * .16):.1f},{-r * .3:.1f} Q{s * r * (.9 + i * .16):.1f},0 {s * r * (.74 + i * .16):.1f},{r * .3:.1f}',
            stroke='#ffffff', width=3) for s in (-1, 1) for i in range(1 + int(t * 4) % 2))
    return f'<g transform="rotate({16 * sin(t * 4 * pi):.1f})">{held(sign, r * 1.1, GOLD)}</g>{lines}'


def swirl(t, r, colour, sign):
    """A spiral that turns, stronger in the middle of its time."""
    arms = ''.join(
        path(f'M0,0 Q{r * .5:.1f},{-r * .3:.1f} {r * .56:.1f},{r * .1:.1f} T{-r * .1:.1f},{r * .66:.1f} T{-r * .92:.1f},{-r * .1:.1f}',
            stroke=(colour, '#ffffff')[i % 2], width=r * (.14, .06)[i % 2], transform=f'rotate({i * 60 + t * 360:.0f})') for i in range(6))
    return fade(arms, .35 + .65 * sin(pi * min(1, t + .15))) + held(sign, r * .8, colour)


def portal(t, r, colour, sign):
    grow = sin(pi * t) ** .6 if 0 < t < 1 else .1
    w, h = r * 1.2 * grow + 2, r * .55 * grow + 1
    return (oval(0, r * .3, round(w, 1), round(h, 1), mix(colour, '#ffffff', .2), OUTLINE, 1.8)
        + oval(0, r * .3, round(w * .66, 1), round(h * .66, 1), shade(colour, .7), '#ffffff', 1.6)
        + ''.join(sparkle(round(w * .8 * cos(i * 1.3 + t * 6), 1), round(r * .3 - r * .9 * ((t * 2 + i / 5) % 1), 1), r * .13, '#ffffff')
            for i in range(5)))


def rings(t, r, colour, sign):
    return (
        ''.join(
            fade(oval(0, 0, round(r * ((t + i / 3) % 1), 1), round(r * .5 * ((t + i / 3) % 1), 1), 'none', colour, 3.4),
                1 - (t + i / 3) % 1) for i in range(3)) + held(sign, r, colour))


def smoke(t, r, colour, sign):
    puffs = ''.join(
        disc(round(r * (.2 + .6 * t) * cos(i * 2 * pi / 7), 1), round(r * (.2 + .5 * t) * sin(i * 2 * pi / 7), 1),
            round(r * (.34 + .1 * sin(i)) * (1 - t * .4), 1), shade(colour, 1.5), shade(colour, .8), 1.6) for i in range(7))
    return held(sign, r * .9 * min(1, t * 2), colour) + fade(puffs, 1.3 - t * 1.2)


def cloud(t, r, colour, sign):
    out = ''.join(
        disc(round(x * r + 2 * sin(t * 2 * pi + i), 1), round(y * r + 2 * cos(t * 2 * pi + i), 1), round(s * r, 1), shade(colour, 1.35),
            shade(colour, .75), 1.6)
        for i, (x, y, s) in enumerate(((-.6, .2, .34), (.6, .24, .32), (-.2, -.14, .42), (.26, -.06, .38), (0, .36, .34))))
    return fade(out, .86) + held(sign, r * .7, colour)


def flame(t, r, colour, sign):
    k = 1 + .09 * sin(t * 2 * pi)
    return (oval(0, r * .92, r * .5, r * .12, '#2b2b4a', fill_opacity=.2)
        + f'<g transform="translate(0,{r * .9:.1f}) scale({2 - k:.2f},{k:.2f}) translate(0,{-r * .9:.1f})">{held(sign, r * 1.7, colour)}</g>')


def streak(t, r, colour, sign):
    """The wind behind somebody who runs: it blows the way that the arrow shows, along the tiles."""
    way = 1 if sign == '↗' else -1
    lines = ''
    for i in range(5):
        gone = (t + i * .37) % 1
        x, y = way * r * (.2 + .4 * gone), r * (-.55 + i * .27) - way * r * (.1 + .2 * gone)
        d = f'M{x:.1f},{y:.1f} l{way * r * .44:.1f},{-way * r * .22:.1f}'
        lines += fade(path(d, stroke=BLUE, width=5.4) + path(d, stroke='#ffffff', width=3), 1 - gone * .8)
    return lines


def flash(t, r, colour, sign):
    beams = ''.join(
        path(f'M0,0 L0,{-r * (.5 + .46 * t):.1f}', stroke=(colour, '#ffffff')[i % 2], width=r * .1, transform=f'rotate({i * 45})')
        for i in range(8))
    return (fade(beams, 1 - t * .8)
        + (held(sign, r * (1 + .14 * sin(t * 4 * pi)), colour) or fade(disc(0, 0, r * .5, '#ffffff', 'none', 0), 1 - t)))


def pour(t, r, colour, sign):
    drops = ''.join(
        path(f'M{-r * .5 + i * r * .16:.1f},{-r * .1 + r * .9 * ((t * 2 + i / 4) % 1):.1f} q-3,6 0,8 q3,-2 0,-8Z', GEM, width=1)
        for i in range(4))
    return (drops
        + f'<g transform="translate({r * .2:.1f},{-r * .36:.1f}) rotate({-22 - 8 * sin(t * 2 * pi):.1f})">{held(sign, r, colour)}</g>')


def talk(t, r, colour, sign):
    return held(sign, r * (1.1 + .1 * sin(t * 4 * pi)), colour) + words(0, 3, '…·…·'[int(t * 4) % 4] * 2, r * .5, OUTLINE)


PATTERNS = {'burst': burst, 'pulse': pulse, 'wiggle': wiggle, 'rise': rise, 'float': float_, 'hop': hop, 'twinkle': twinkle, 'rays': rays,
    'frame': frame_glow, 'bubble': bubble, 'point': point, 'ring': ring, 'swirl': swirl, 'portal': portal, 'rings': rings, 'smoke': smoke,
    'cloud': cloud, 'flame': flame, 'streak': streak, 'flash': flash,
    'pour': pour, 'words': talk}


def unroll(t, w, h, colour, sign):
    """A plate that opens from its middle."""
    wide = w * (.2 + .8 * t)
    return (plate(w / 2 - wide / 2 + 3, 5, wide - 6, h - 9, 24, shade(colour, .7), width=2.6)
        + plate(w / 2 - wide / 2 + 3, 3, wide - 6, h - 11, 24, shade(colour, 1.5), width=2.6))


def banner(t, w, h, colour, sign):
    dark = '#4a4468'
    return (path(f'M0,40 H{w} V{h - 36} H0Z', dark, 'none', 0, fill_opacity=.86)
        + path(f'M0,46 H{w} M0,{h - 42} H{w}', stroke='#b79be0', width=3) + held(sign, 96 + 8 * sin(t * 2 * pi), dark, w / 2, h / 2)
        + ''.join(glyph('🕯️', w / 2 + x, h / 2 + 6, 54) for x in (-190, 190)))


def moment(line, t):
    w, h = int(line['width']), int(line['height'])
    colour = COLOURS.get(line['colour'], GOLD)
    if line['pattern'] in ('unroll', 'banner'):
        return {'unroll': unroll, 'banner': banner}[line['pattern']](t, w, h, colour, line['glyph'])
    return f'<g transform="translate({w / 2},{h / 2})">{PATTERNS[line["pattern"]](t, min(w, h) / 2 - 3, colour, line["glyph"])}</g>'


def frames(line):
    n, digits = int(line['frames']), int(line['digits'] or 4)
    stem = line['stem'] or line['sheet'].rsplit('/', 1)[1] + '_'
    for i in range(n):
        yield f'{stem}{i + 1:0{digits}}' if digits else f'{stem}{i + 1}', int(line['width']), int(line['height']), moment(line,
            i / max(1, n - (line['pattern'] in ('unroll', 'burst', 'smoke'))))


for line in table('res/art/effects.tsv'):
    sheet(line['sheet'], lambda line=line: list(frames(line)))


# --- cups of the unions' race ---

sheet('task/cups', lambda: [
        (f'{name}_cup_{i + 1:04}', 72, 80,
            f'<g transform="translate(36,40)">{twinkle(i / 10, 34, "#ffffff", "")}</g>'
            + path('M20,14 H52 V32 Q52,48 36,50 Q20,48 20,32Z M20,18 H10 Q10,34 22,36 M52,18 H62 Q62,34 50,36', colour, width=2.4)
            + path('M33,50 H39 V60 H48 V68 H24 V60 H33Z', shade(colour, .85), width=2.2) + path('M26,19 V34', stroke='#ffffff', width=3.4))
        for name, colour in (('golden', GOLD), ('silver', METAL), ('copper', '#dd9a62')) for i in range(10)])


# --- the coffin that appears in smoke ---

coffin = lambda open_: path('M20,30 L40,14 L60,30 L56,88 H24Z', WOOD, width=2.4) + path('M40,26 V56 M30,38 H50', stroke=GOLD, width=4.4) if not open_ else path(
    'M20,30 L40,14 L60,30 L56,88 H24Z', '#5a4034', width=2.4)
sheet('model/becomecoffin', lambda: [
        (f'becomecoffin_{i + 1:04}', 80, 94,
            f'<g transform="translate(40,50)">{smoke(i / 5, 36, VIOLET, "")}</g>' if i < 2 else coffin(i < 4)) for i in range(5)])


# --- the cyclone that sweeps the hospital ---

def cyclone(t):
    """Its rings swing one after the other; dust and litter fly around it."""
    def litter(i):
        turn = 2 * pi * (t + i / 5)
        x, y = 75 + (30 + 7 * i) * cos(turn), 150 - 25 * i + 8 * sin(turn)
        return sin(turn) > 0, plate(round(x - 4), round(y - 3), 8, 6, 1.4, ('#ffffff', GOLD, PINK, GEM, GREEN)[i], width=1.2,
            transform=f'rotate({i * 50 + 360 * t:.0f} {x:.0f} {y:.0f})')
    bits = [litter(i) for i in range(5)]
    dust = ''.join(disc(round(75 + x * (1 + .2 * sin(2 * pi * t + i)), 1), 174 - i % 2 * 4, 9 + i % 3 * 2, '#e9e2ee', shade(METAL, .8), 1.4)
        for i, x in enumerate((-26, 24, -10, 12)))
    rings = ''
    for i in range(8):
        x, y, wide = 75 + (3 + i * .9) * sin(2 * pi * t - i * .8), 166 - i * 18, 12 + i * 6.6
        tone = mix('#9fb4dc', '#e6eefb', i / 7)
        rings += (oval(round(x, 1), y, round(wide, 1), 7 + i * 1.5, tone, OUTLINE, 2)
            + path(f'M{x - wide * .7:.1f},{y + 2} q{wide * .5:.1f},{4 + i * .6:.1f} {wide:.1f},1', stroke='#ffffff', width=2.4, stroke_opacity=.8))
    x = 75 + 8 * sin(2 * pi * t - 4)
    face = ''.join(disc(round(x + a, 1), 78, 4.6, OUTLINE, 'none', 0) + disc(round(x + a + 1.5, 1), 76.4, 1.6, '#ffffff', 'none', 0)
        for a in (-13, 13)) + path(f'M{x - 6:.1f},85 q6,7 12,0Z', RED, width=1.8)
    return (oval(75, 178, 46, 10, '#2b2b4a', fill_opacity=.2) + ''.join(bit for near, bit in bits if not near) + rings + face + dust
        + ''.join(bit for near, bit in bits if near))


sheet('effect/cyclone', lambda: [(f'cyclone_{i + 1:04}', 150, 190, cyclone(i / 8)) for i in range(8)])
