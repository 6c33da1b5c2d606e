"""The hospital that every player dreams of, as the title and the loading picture show it."""
from people import look_of
from studio import green
from studio.figure import Look, Pose, figure
from studio.houses import awning, flag, flat_roof, foundation, walls
from studio.ink import BLUE, GOLD, GREY, LEAF, ORANGE, OUTLINE, PINK, RED, TEAL, disc, group, glyph, mix, oval, path, plate, polygon, shade, tag
from studio.iso import Space


class Sunlit(Space):
    """For walls in the morning: what the sun doesn't reach is warm as well."""

    def box(self, x, y, w, h, low, high, colour, top=None, shine=True):
        at = self.at
        return (polygon([at(x, y, low), at(x + w, y, low), at(x + w, y, high), at(x, y, high)], colour)
            + polygon([at(x, y, low), at(x, y + h, low), at(x, y + h, high), at(x, y, high)], mix(colour, '#dc8a78', .34)))


def window_boxes(s, x, y, w, z):
    """Flowers below the windows of a right side that is `w` tiles wide."""
    n = max(1, int(w * 16 // 26))
    return ''.join(s.on_right(x, y, z, plate(u - 9, 0, 18, 5, 1.5, '#d9a066', width=1.1)
            + ''.join(disc(u + v, -.6, 2.3, colour, width=.8) for v, colour in ((-6, PINK), (-2, '#ffffff'), (2, RED), (6, GOLD))))
        for u in (w * 16 / n * (i + .5) for i in range(n)))


def roof_garden(s, x, y, z):
    """Where whoever feels better has a drink in the sun."""
    px, py = s.at(x, y, z)
    slices = ''.join(path(f'M0,-45 L{a},-29 Q{(a + b) / 2},-25 {b},-29Z', colour, width=1.1)
        for a, b, colour in ((-21, -12, RED), (-12, -4, '#ffffff'), (-4, 4, RED), (4, 12, '#ffffff'), (12, 21, RED)))
    table = oval(0, 1, 13, 5, OUTLINE, fill_opacity=.16) + path('M0,0 V-42', width=3.4) + path('M0,0 V-42', stroke='#ffffff', width=1.4) + oval(0, -11, 13, 5.4, '#ffffff', OUTLINE, 1.3)
    drinks = ''.join(path(f'M{a - 2},-17 h4 l-.8,6 h-2.4Z', colour, width=1) + path(f'M{a + .6},-17 l1.6,-3.6', stroke=RED, width=1) for a, colour in ((-6, GOLD), (5, PINK)))
    guest = figure(Look('stripes', '#64b5f0', hair='#d08a3e', cut='curls', wears=('sunglasses',)), Pose(seat=7, hands=((6, 10), (0, 0)), holds='cup'))
    pots = ''.join(s.tube(x + i, y + j, 4, z, z + 7, '#e0a071') + green.at(*s.at(x + i, y + j, z + 6), green.bush(LEAF), .42) for i, j in ((-1.2, 1.5), (1.5, 1.2), (1.6, -1.3)))
    return (pots + s.box(x - .35, y + .95, .7, .7, z, z + 6, BLUE) + group(guest, transform=f'translate({px - 20:.1f},{py - 9:.1f}) scale(.46)')
        + group(table, drinks, slices, transform=f'translate({px:.1f},{py:.1f})'))


def washing(s, x, near, far, z):
    """What the wards need again tomorrow, and somebody's best shorts."""
    line, long = z + 27, (far - near) * 16
    post = lambda y: ''.join(path('M%.1f,%.1f L%.1f,%.1f' % (*s.at(x, y, z), *s.at(x, y, line + 2)), stroke=colour, width=width) for colour, width in ((OUTLINE, 3.6), ('#fffaf0', 1.6)))
    hearts = ''.join(disc(u, v, 1.1, RED, 'none', 0) for u, v in ((32, 4), (37, 5), (34, 8), (40, 3)))
    clothes = (path(f'M0,0 Q{long / 2},4 {long},0', width=1.2) + path('M3,1 L17,2 L16.4,17 L3,16Z', '#ffffff', width=1.2) + path('M6,4 v9 M10,4 v9', stroke='#c9dcf0', width=1.4)
        + path('M21,2 L26,2 L26.6,6 L27.6,18 L19,18 L20,6Z', '#bfe6f5', width=1.2)
        + path('M30,2 H43 L44,12 L38,12 L36.6,8 L35,12 L29,12Z', '#fff0f2', width=1.2) + hearts
        + path(f'M47,2 H{long - 5} L{long - 4.6},15 L47,16Z', PINK, width=1.2) + path(f'M47,7 H{long - 5} M47,11.6 H{long - 5}', stroke='#ffffff', width=1.6))
    return post(far) + s.on_left(x, far, line, clothes) + post(near)


def vents(s, z):
    """A roof breathes."""
    fan = lambda x, y: (s.box(x, y, 1.3, 1.3, z, z + 9, '#e6ebf4') + s.on_top(x + .65, y + .65, z + 9, disc(0, 0, 6.6, '#8f9ab8', width=1.2)
        + path('M-4.6,0 H4.6 M0,-4.6 V4.6', stroke='#ffffff', width=2)))
    pipe = lambda x, y, high: s.tube(x, y, 3.4, z, z + high, GREY) + s.tube(x, y, 5, z + high, z + high + 4, '#e6ebf4')
    return fan(.7, 5.4) + pipe(2.6, 6.2, 7) + pipe(8.3, 3.3, 10) + pipe(7.7, 2.2, 6)


def landing_place(s, x, y, z):
    """For the helicopter."""
    px, py = s.at(x, y, z)
    ring = f'<ellipse cx="{px:.1f}" cy="{py:.1f}" rx="29" ry="14.5" fill="none" stroke="#ffffff" stroke-width="3.4"/>'
    return ring + s.on_top(x, y, z, path('M-7,-8 V8 M7,-8 V8 M-7,0 H7', stroke='#ffffff', width=4))


def looking_out(v, high, i, spacing, somebody, size=.34, up=0):
    """Whoever is at the window `i` of a wall, as studio/houses.py spaces them: one sees the room behind them."""
    u = spacing * (i + .5) - 7
    pane = tag('clipPath', plate(u - 6, v - 14, 26, 12 + high, 1, '#ffffff', 'none', 0), id=f'pane{i}{v:.0f}')
    return (plate(u + 2, v + 2, 10, high - 4, 1, '#ffe3a0', shade('#ffe3a0', .7), .9) + pane
        + group(group(somebody, transform=f'translate({u + 6.6:.1f},{v + high - up:.1f}) scale({size})'), clip_path=f'url(#pane{i}{v:.0f})'))


def at_the_windows(s):
    """Some who are better already."""
    half = lambda model, **pose: group(figure(look_of(model), Pose(ahead=True, **pose)), transform='translate(0,22)')
    nurse = half(4001, mood='happy', hands=((5, 22), (0, 0)))
    return (s.on_right(.2, .2, 84, looking_out(8.6, 15.1, 1, 27.5, nurse)) + s.on_right(.2, .2, 44, looking_out(9.6, 16.8, 0, 27.5, half(300300, mood='happy'))),
        s.on_right(-4.2, 3.2, 58, looking_out(13, 18, 0, 32, glyph('🐱', 0, -20, 36))))


# Dilated by this much, its outer contour is as strong as that of the people before it.
CONTOUR = ('<filter id="contour" x="-.05" y="-.05" width="1.1" height="1.1" color-interpolation-filters="sRGB">'
    '<feComponentTransfer in="SourceAlpha"><feFuncA type="linear" slope="4" intercept="-3"/></feComponentTransfer><feMorphology operator="dilate" radius="1"/>'
    f'<feGaussianBlur stdDeviation=".3" result="wide"/><feFlood flood-color="{OUTLINE}"/><feComposite in2="wide" operator="in" result="edge"/>'
    '<feMerge><feMergeNode in="edge"/><feMergeNode in="SourceGraphic"/></feMerge></filter>')


def hospital(px, py, zoom, top=None):
    """Three floors, a red cross, flowers at the door. `top` is what flies from its roof."""
    s, lit = Space(0, 0), Sunlit(0, 0)
    cream, peach = '#fff6e4', '#ffe4c4'
    wing = lambda x, y, w, h, tall, roof, wall: foundation(s, (x, y, w, h)) + walls(lit, (x + .2, y + .2, w - .4, h - .4), tall, wall) + flat_roof(
        s, (x, y, w, h), tall, roof)
    main = (0, 0, 9, 7)
    body = (foundation(s, main) + walls(lit, (.2, .2, 8.6, 6.6), 44, peach)
        + s.box(0, 0, 9, 7, 44, 48, TEAL, shine=False) + walls(lit, (.2, .2, 8.6, 6.6), 84, cream, 48) + window_boxes(s, .2, .2, 8.6, 58)
        + flat_roof(s, main, 84, TEAL) + ''.join(s.box(x, .9, 1.3, .9, 93, 95, '#bfe6f5') for x in (1.2, 3.2, 5.2, 7.2)))
    tower = walls(lit, (2.6, 2.2, 4, 3.2), 122, cream, 93, windows=False) + flat_roof(s, (2.6, 2.2, 4, 3.2), 122, TEAL, .2)
    cross = 'M11,2 h12 v9 h9 v12 h-9 v9 h-12 v-9 h-9 v-12 h9Z'
    sign = s.on_right(3, 2.2, 124, path(cross, shade(RED, .8), width=2, transform='translate(14,-14) scale(1.05)')
        + path(cross, RED, width=2, transform='translate(14,-17) scale(1.05)') + path('M30,-12 h7', stroke='#ffffff', width=2.4))
    # The door looks out from under its own roof, and is seen whole.
    porch = (foundation(s, (2.9, -1.9, 3.4, 1.9)) + walls(lit, (3, -1.7, 3.2, 1.8), 42, cream, windows=False, door=1.6, door_colour='#8fd4ee')
        + flat_roof(s, (3, -1.7, 3.2, 1.8), 42, RED, .25) + awning(s, 3.4, -1.9, 2.4, 43, RED, .4, 5))
    bed = lambda x: f'<g transform="translate({s.at(x, -.7)[0]:.0f},{s.at(x, -.7)[1]:.0f}) scale(.6)">{green.flowers((RED, GOLD, "#ffffff", PINK))}</g>'
    upstairs, in_the_wing = at_the_windows(s)
    return (CONTOUR + f'<g transform="translate({px},{py}) scale({zoom})" filter="url(#contour)">' + wing(8.4, 2.4, 5, 4.4, 58, ORANGE, peach) + landing_place(s, 11.3, 4.1, 67) + s.thing('🚁', 11.7, 4.6, 67, 42)
        + body + upstairs + vents(s, 93) + tower + sign + washing(s, 1.3, 1.1, 5.2, 93) + wing(-4.4, 3, 4.4, 4.4, 58, BLUE, cream) + in_the_wing + roof_garden(s, -2.1, 5.1, 67)
        + bed(8.4) + bed(7.2) + porch + bed(2) + bed(.8) + (flag(s, 6.2, 5, 128, RED, 26) if top is None else top) + '</g>')
