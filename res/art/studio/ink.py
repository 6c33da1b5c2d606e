"""Colours, the one outline, and the shapes that every drawing is made of. All give SVG text."""
import math
import re

OUTLINE = '#43405e'
SHADOW = '#2b2b4a'
PAPER, CARD = '#fff7ea', '#fffdf8'
GREEN, BLUE, ORANGE, RED, GOLD, GEM = '#6fcf7a', '#64b5f0', '#ff9e64', '#ef5b6c', '#ffd257', '#64c7f0'
GREY = '#b9bccb'
WOOD, METAL, CREAM, DARK = '#d9a066', '#c3cde0', '#f4efe6', '#4a4a72'
TEAL, INDIGO, PINK, VIOLET, AMBER, LEAF = '#58b7b0', '#6f86c9', '#ef8fa6', '#b79be0', '#f2b35e', '#86cc6c'


def shade(colour, f):
    """A darker (f < 1) or lighter (f > 1) tone of the same colour."""
    rgb = [int(colour[i:i + 2], 16) for i in (1, 3, 5)]
    return '#%02x%02x%02x' % tuple(int(v * f) if f < 1 else min(255, int(v + (255 - v) * (f - 1))) for v in rgb)


def mix(a, b, t):
    """From colour a (t = 0) to colour b (t = 1)."""
    return '#%02x%02x%02x' % tuple(round(int(a[i:i + 2], 16) * (1 - t) + int(b[i:i + 2], 16) * t) for i in (1, 3, 5))


def calm(drawing, room=None):
    """The same for what stands around people, who are to be seen first: each shape's edge is thin, and a deeper tone of its own colour. Colours are softer, the dark ones most; in a room they lean towards the `room`'s."""
    def own_edge(found):
        shape = found[0]
        if f'stroke="{OUTLINE}"' not in shape:
            return shape
        inside = re.search(' fill="(#[0-9a-f]{6})"', shape)
        if not inside:
            return shape.replace(f'stroke="{OUTLINE}"', f'stroke="{mix(OUTLINE, PAPER, .2)}"')
        shape = shape.replace(f'stroke="{OUTLINE}"', f'stroke="{mix(shade(inside[1], .5), OUTLINE, .3)}"')
        return re.sub('stroke-width="([0-9.]+)"', lambda width: f'stroke-width="{float(width[1]) * .8:.2f}"', shape)

    def quiet(found):
        colour = softer(found[0][1:-1], .3)
        return f'"{mix(colour, room, .24) if room else colour}"'
    return re.sub('"#[0-9a-f]{6}"', quiet, re.sub('<[a-z]+ [^>]*>', own_edge, drawing))


def lively(drawing, room=None):
    """The same for the one thing that says what a room is for, and for what moves there: it has its colours and its dark outline. White is left to coats: in a room it leans towards the `room`'s colour."""
    def clear(found):
        colour = softer(found[0][1:-1], .2)
        return f'"{mix(colour, room, .2 * max(0, brightness(colour) - 205) / 50) if room else colour}"'
    return re.sub('"#[0-9a-f]{6}"', clear, drawing)


def brightness(colour):
    """From 0 to 255, as the eye sees it."""
    return sum(int(colour[i:i + 2], 16) * part for i, part in ((1, .3), (3, .59), (5, .11)))


def softer(colour, most):
    """Paler the darker it is, black by as much as `most`."""
    return mix(colour, PAPER, most * (1 - brightness(colour) / 255))


def vivid(colour, f):
    """As bright, but more (f > 1) or less colourful."""
    grey = brightness(colour)
    return '#%02x%02x%02x' % tuple(max(0, min(255, round(grey + (int(colour[i:i + 2], 16) - grey) * f))) for i in (1, 3, 5))


def tone(colour, bright):
    """The same colour as bright as the others of that tone, or nearly, if it is a light one."""
    return mix('#fffbf2', colour, min(.64, (251 - bright) / (251 - brightness(colour))))


def dyed(drawing, colour):
    """The same in another colour: outlines, white and what is dark stay."""
    def turned(found):
        own = found[0][1:-1]
        light = brightness(own)
        if own == OUTLINE or light < 60 or light > 236:
            return found[0]
        like = brightness(colour)
        as_bright = shade(colour, light / like) if light < like else mix(colour, '#ffffff', (light - like) / (255 - like))
        return f'"{mix(own, as_bright, .85)}"'
    own_fades = re.sub(r'( id="|url\(#)\w+', rf'\g<0>_{colour[1:]}', drawing)
    return re.sub('"#[0-9a-f]{6}"', turned, own_fades)


def attributes(values):
    return ''.join(f' {key.rstrip("_").replace("_", "-")}="{value}"' for key, value in values.items() if value is not None)


def tag(name, inside='', **values):
    return f'<{name}{attributes(values)}>{inside}</{name}>' if inside else f'<{name}{attributes(values)}/>'


def group(*parts, **values):
    return tag('g', ''.join(parts) or ' ', **values)


def path(d, fill='none', stroke=OUTLINE, width=1.4, **more):
    return tag('path',
        **{'d': d, 'fill': fill, 'stroke': stroke, 'stroke_width': width, 'stroke_linejoin': 'round', 'stroke_linecap': 'round', **more})


def plate(x, y, w, h, r, fill, stroke=OUTLINE, width=2, **more):
    return tag('rect', x=x, y=y, width=w, height=h, rx=min(r, w / 2, h / 2), fill=fill, stroke=stroke, stroke_width=width, **more)


def disc(x, y, r, fill, stroke=OUTLINE, width=1.8, **more):
    return tag('circle', cx=x, cy=y, r=r, fill=fill, stroke=stroke, stroke_width=width, **more)


def oval(x, y, rx, ry, fill, stroke='none', width=0, **more):
    return tag('ellipse', cx=x, cy=y, rx=rx, ry=ry, fill=fill, stroke=stroke, stroke_width=width, **more)


def polygon(points, fill, stroke=OUTLINE, width=1.4, **more):
    return tag('polygon', points=' '.join(f'{x:.1f},{y:.1f}' for x, y in points), fill=fill, stroke=stroke, stroke_width=width,
        stroke_linejoin='round', **more)


def words(x, y, text, size=16, fill='#ffffff', rim=None, anchor='middle', **more):
    """In the game's own hand: a round pen goes over the letters of a font, as it does in src/engine/font_faces.cpp."""
    family, weight, pen = (('Quicksand, Noto Sans', 700, .04) if max(f'{text} ') < '\u0250' else
        ('Noto Sans, Noto Sans CJK SC', 400, .06))
    return ''.join(tag('text', text, x=x, y=y, font_family=family, font_weight=weight, font_size=size, fill=colour,
        text_anchor=anchor, stroke=colour, stroke_width=size * width, stroke_linejoin='round', **more)
        for colour, width in ((rim, pen + 1 / 6), (fill, pen)) if colour)


def fall(name, *colours, across=False):
    """A gradient from top to bottom (or from left to right), used as url(#name)."""
    stops = ''.join(f'<stop offset="{i / (len(colours) - 1):.2f}" stop-color="{c[:7]}" stop-opacity="{int(c[7:] or "ff", 16) / 255:.2f}"/>'
        for i, c in enumerate(colours))
    end = 'x2="1" y2="0"' if across else 'x2="0" y2="1"'
    return f'<linearGradient id="{name}" x1="0" y1="0" {end}>{stops}</linearGradient>'


def star_points(x, y, r, inner=.5, spikes=5):
    return [
        (x + math.sin(k * math.pi / spikes) * (r if k % 2 == 0 else r * inner),
            y - math.cos(k * math.pi / spikes) * (r if k % 2 == 0 else r * inner)) for k in range(spikes * 2)]


def glyph(character, x, y, size, turn=0, mirror=False, edge=None):
    """What an emoji stands for, in our own hand (emblems.py), its centre at (x, y), `edge` the width of its outline; only what nobody has drawn yet comes from the emoji font."""
    from studio.emblems import emblem
    place = f'translate({x},{y})' + (f' rotate({turn})' if turn else '') + (' scale(-1,1)' if mirror else '')
    drawing = emblem(character, size, edge)
    if drawing:
        return f'<g transform="{place}">{drawing}</g>'
    room = size * 1.2
    return f'<image transform="{place}" x="{-room / 2:.1f}" y="{-room / 2:.1f}" width="{room:.1f}" height="{room:.1f}" href="emoji:{character}:{size}"/>'
