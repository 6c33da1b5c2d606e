"""The place on the map that belongs to the event of the season: its looks beside that of summer."""
from buildings import drawn, plate_shadow, site
from snow import christmas_tree
from studio import sun
from studio.animals import rabbit
from studio.easel import picture
from studio.green import flowers
from studio.houses import tent_roof
from studio.ink import (GEM, GOLD, GREEN, ORANGE, PINK, RED, TEAL, VIOLET, WOOD, disc, glyph, group, oval, path, plate, shade, tag)


def on(s, x, y, drawing, size=1.0, mirror=False):
    """Its shadow ends with the place, as the picture does."""
    px, py = s.at(x, y)
    place = tag('clipPath', s.ground(*site('christmas')[1], '#ffffff'), id='place')
    return place + group(sun.shade(sun.lying(drawing, px, py, size, mirror)), clip_path='url(#place)') + group(sun.alone(drawing), transform=f'translate({px:.1f},{py:.1f}) scale({-size if mirror else size},{size})')


def stall(s, x, y, colour, sign, goods, snow=False):
    """A counter below a striped tent, as on every market."""
    posts = ''.join(s.box(x + dx, y + dy, .2, .2, 0, 40, WOOD, shine=False) for dx, dy in ((2.8, 2.1), (0, 2.1), (2.8, 0), (0, 0)))
    counter = s.box(x, y, 3, 2.3, 0, 17, WOOD) + s.on_right(x, y, 15, plate(3, 1, 42, 11, 2, shade(colour, 1.25), width=1.2))
    wares = ''.join(s.thing(character, x + .5 + i * .8, y + .5, 17, 15) for i, character in enumerate(goods))
    roof = tent_roof(s, (x, y, 3, 2.3), 38, 64, colour, .45)
    cap = ''
    if snow:
        top = s.at(x + 1.5, y + 1.15, 64)
        cap = path(f'M{top[0]:.1f},{top[1] - 2:.1f} q15,9 24,15 q-8,3 -13,-2 q-6,8 -12,1 q-7,6 -11,-1 q-6,4 -12,1 q11,-6 24,-14Z', '#ffffff', width=1.4)
    px, py = s.at(x + 1.5, y + 1.15, 66)
    shadow = sun.shade(sun.body([s.at(*place) for place in ((x, y), (x + 3, y), (x + 3, y + 2.3), (x, y + 2.3))], 46))
    return shadow + counter + posts + wares + roof + cap + disc(px, py - 9, 11, '#fffdf8', width=1.7) + glyph(sign, round(px, 1), round(py - 9, 1), 14)


def pole(s, x, y, high=46):
    return s.box(x, y, .16, .16, 0, high, '#8a6a4a', shine=False)


def christmas(s, rect):
    x, y, w, h = rect
    return (plate_shadow(s, rect) + s.ground(x, y, w, h, '#f3f7ff', stroke='#b9c8e6', width=1.8)
        + stall(s, x + w - 3.3, y + .7, RED, '🧦', '🍪☕🧣', snow=True) + on(s, x + 1.3, y + h - 1.5, christmas_tree(), 1.2)
        + s.thing('🎁', x + .5, y + h - 1.9, 0, 18) + s.thing('🎁', x + 1.1, y + h - 2.7, 0, 15) + s.thing('⛄', x + .8, y + 1.2, 0, 30))


def easter(s, rect):
    x, y, w, h = rect
    egg = oval(0, -27, 20, 27, RED, '#43405e', 2) + path('M-18,-36 q6,-6 12,0 t12,0 t12,0 M-19.6,-22 q6.5,6 13,0 t13,0 t13,0', stroke='#ffffff', width=4.2) + ''.join(
        disc(dx, -29, 2.5, GOLD, 'none', 0) for dx in (-12, 0, 12)) + path('M-9,-45 Q-13,-40 -14,-34', stroke='#ffffff', width=3, stroke_opacity=.6)
    beds = ''.join(on(s, x + dx, y + dy, flowers(colours), .8) for dx, dy, colours in
        ((.5, h - .6, (PINK, GOLD)), (2.8, h - .6, ('#ffffff', PINK)), (w - .7, h - .7, (GOLD, RED))))
    return (plate_shadow(s, rect) + s.ground(x, y, w, h, '#b9e08c', width=1.6) + beds
        + stall(s, x + w - 3.3, y + .7, PINK, '🐰', '🥚🌷🥕') + on(s, x + 1.5, y + h - 1.4, egg, 1.05)
        + on(s, x + .8, y + 2, rabbit(glad=True), .62) + s.thing('🧺', x + 1.4, y + .5, 0, 19))


def mid_autumn(s, rect):
    x, y, w, h = rect
    mx, my = s.at(x + 1.4, y + h - 1.4, 36)
    moon = disc(mx, my, 33, '#fff0b3', 'none', 0, fill_opacity=.35) + disc(mx, my, 25, '#ffe9a3', width=2) + ''.join(
        disc(mx + dx, my + dy, r, '#f0cf7f', 'none', 0) for dx, dy, r in ((-9, -7, 5), (7, -10, 3.4), (8, 8, 5), (-6, 10, 3)))
    hung = ''
    for dx, dy, colour in ((.3, h - .4, RED), (.3, .5, ORANGE)):
        px, py = s.at(x + dx, y + dy, 44)
        hung += pole(s, x + dx, y + dy, 46) + disc(px, py + 12, 12, GOLD, 'none', 0, fill_opacity=.28) + oval(px, py + 12, 7.6, 7, colour, '#43405e', 1.4) + path(
            f'M{px},{py + 19} v6', stroke=GOLD, width=2)
    return (plate_shadow(s, rect) + s.ground(x, y, w, h, '#b3b6da', width=1.6) + s.ground(x + .6, y + .6, w - 1.2, h - 1.2, '#c9cbe6', width=1)
        + stall(s, x + w - 3.3, y + .7, TEAL, '🥮', '🥮🍵🥮') + s.tube(x + 1.4, y + h - 1.4, 13, 0, 12, '#8f93c4') + moon + hung
        + on(s, x + .9, y + 2, rabbit(glad=True), .62))


def party(s, rect):
    x, y, w, h = rect
    tiles = ''.join(s.ground(x + i, y + j, 1, 1, '#ffd9e6' if (i + j) % 2 else '#fff6e0', stroke='none', width=0) for i in range(int(w)) for j in range(int(h)))
    cx, cy = x + 1.5, y + h - 1.5
    cake = (s.tube(cx, cy, 26, 0, 16, '#fffaf0') + s.tube(cx, cy, 19, 16, 32, PINK) + s.tube(cx, cy, 12, 32, 44, '#fffaf0')
        + ''.join(s.thing('🕯️', cx + dx, cy + dy, 43, 13) for dx, dy in ((.3, .2), (-.3, -.1))))
    balloons = ''
    for dx, dy, colour, high in ((.3, h - .5, RED, 66), (.8, h - .2, GOLD, 78), (w - .9, h - .5, GEM, 66), (w - .4, h - .8, GREEN, 76)):
        (px, py), (qx, qy) = s.at(x + dx, y + dy), s.at(x + dx, y + dy, high)
        balloons += path(f'M{px:.1f},{py:.1f} Q{px + 6:.1f},{(py + qy) / 2:.1f} {qx:.1f},{qy + 10:.1f}', width=1.2) + oval(qx, qy, 8.6, 10.6, colour, '#43405e', 1.6) + path(
            f'M{qx - 4:.1f},{qy - 5:.1f} q-2,3 -1,6', stroke='#ffffff', width=2)
    return (plate_shadow(s, rect) + s.ground(x, y, w, h, '#fff6e0', width=1.6) + tiles + s.ground(x, y, w, h, 'none', width=1.6)
        + balloons + stall(s, x + w - 3.3, y + .7, VIOLET, '🎫', '🧁🍭🍰') + cake
        + s.thing('🎁', x + .9, y + 1.4, 0, 20))


for name, draw in (('christmas', christmas), ('easter', easter), ('mid_autumn', mid_autumn), ('party', party)):
    picture(f'event/{name}_entry', *site('christmas')[2], lambda draw=draw: drawn('christmas', draw, 1, 0))
