"""The lights that come on outdoors when it gets dark (app/map/daylight.h): on the ground, at the lamps and in the windows.

They lie over the colours of any scene.
"""
import re

import buildings
import dormitory
from studio.easel import picture
from studio.houses import GLASS
from studio.ink import disc, group, oval, plate, polygon, tag
from terrain import plan

HOUSES = ('research', 'ExpCabinet', 'expchange', 'eliteshop', 'expansionshop', 'building', 'union_building', 'task_building', 'parkinglot')
# Points: a pool of light, the room for it around a house, how far light reaches from the end of a wall, and where two such lights mix.
WARM, POOL, AROUND, REACH, MIXED = '#ffe2a0', 74, 60, 116, 12


def fading(name, *steps, kind='radialGradient', colour=WARM, **more):
    return tag(kind, ''.join(tag('stop', offset=at, stop_color=colour, stop_opacity=alpha) for at, alpha in steps), id=name, **more)


def pool(r):
    """Light on the ground."""
    return 2 * r, r, fading('pool', (0, .8), (.25, .6), (.55, .28), (.8, .08), (1, 0)) + oval(r, r / 2, r, r / 2, 'url(#pool)')


def halo(r):
    return 2 * r, 2 * r, fading('halo', (0, .95), (.2, .6), (.5, .22), (1, 0)) + disc(r, r, r, 'url(#halo)', 'none', 0)


def headlights(sides):
    """On the road before a vehicle that comes down it; `sides`: where its lamps are, in tiles from its middle."""
    wide, high, long = 160, 80, 3.8
    beams = ''.join(polygon(((0, side - .1 - edge), (long, side - .5 - edge), (long, side + .5 + edge), (0, side + .1 + edge)), 'url(#beam)', 'none', 0)
        for side in sides for edge in (0, .15))
    return wide, high, fading('beam', (0, .55), (.4, .4), (1, 0), kind='linearGradient', colour='#ffe9a0', gradientUnits='userSpaceOnUse', x1=0, y1=0, x2=long, y2=0) + group(
        beams, transform=f'matrix(16,8,16,-8,{wide / 2 - 41.6},{high / 2 - 20.8})')


def rear_lights(sides):
    """Seen from behind, their middle is that of the picture."""
    wide, high = 80, 60
    places = [(wide / 2 + 16 * side, high / 2 - 8 * side) for side in sides]
    return wide, high, fading('rear', (0, .85), (.35, .4), (1, 0), colour='#ff5a5a') + ''.join(disc(x, y, 11, 'url(#rear)', 'none', 0) + disc(x, y, 2.6, '#ff5a5a', 'none', 0) for x, y in places)


def beside_a_wall(tiles):
    """What falls out of a house that is all glass, to the lower left. The wall's near end is half of REACH above the lower edge, and MIXED from the right one: there the light passes into that of the next wall."""
    steps, out = ((0, .82), (.16, .62), (.42, .34), (.72, .11), (1, 0)), 5
    r = out * 16 * 2 ** .5
    wide, high = tiles * 16 + REACH + MIXED, tiles * 8 + REACH
    ax, ay, bx, by, down, aside = wide - MIXED, tiles * 8 + REACH / 2, REACH, REACH / 2, out * 8, out * 16
    # The gradient runs square to the wall, as one sees it.
    strip = fading('strip', *steps, kind='linearGradient', gradientUnits='userSpaceOnUse', x1=ax, y1=ay, x2=round(ax - .8 * down, 2), y2=round(ay + 1.6 * down, 2))
    ends = ''.join(fading(f'end{x}', *steps, gradientUnits='userSpaceOnUse', cx=0, cy=0, r=r, gradientTransform=f'translate({x},{y}) scale(1,.5)')
        + polygon(corner, f'url(#end{x})', 'none', 0) for x, y, corner in (
        (ax, ay, ((ax, ay), (ax - aside, ay + down), (ax - aside, ay + 2 * down), (wide, ay + 2 * down), (wide, ay - MIXED / 2))),
        (bx, by, ((bx, by), (bx - aside, by + down), (bx - 2 * aside, by + down), (bx - 2 * aside, by), (bx - aside, by - down)))))
    passing = ''.join(tag('stop', offset=at, stop_color='#ffffff', stop_opacity=alpha) for at, alpha in ((0, 1), (.5, .62), (1, 0)))
    mask = tag('linearGradient', passing, id='passing', gradientUnits='userSpaceOnUse', x1=ax - MIXED, x2=wide) + tag('mask', tag('rect', width=wide, height=high, fill='url(#passing)'),
        id='next', maskUnits='userSpaceOnUse', x=0, y=0, width=wide, height=high)
    return wide, high, mask + group(strip + polygon(((ax, ay), (bx, by), (bx - aside, by + down), (ax - aside, ay + down)), 'url(#strip)', 'none', 0) + ends, mask='url(#next)')


def painted(drawing, colour):
    """The same shapes in other colours."""
    return re.sub('(fill|stroke)="(#[0-9a-f]*)"', lambda paint: f'{paint[1]}="{colour(paint[2])}"', re.sub('<image [^>]*/>', '', drawing))


def house(drawing, door):
    """Its panes with what shines around them, and the light before its door, which lies behind it."""
    pane = tag('feColorMatrix', values='0 0 0 0 1  0 0 0 0 .89  0 0 0 0 .55  1 0 0 1 -1', result='pane')
    glow = tag('feGaussianBlur', stdDeviation=4) + tag('feComponentTransfer', tag('feFuncA', type='linear', slope=.7), result='glow')
    both = tag('feMerge', tag('feMergeNode', **{'in': 'glow'}) + tag('feMergeNode', **{'in': 'pane'}))
    x, y, r = (round(value, 1) for value in (*door, POOL))
    ground = tag('mask', tag('rect', x=x - r, y=y - r, width=2 * r, height=2 * r, fill='#ffffff') + painted(drawing, lambda _: '#000000'), id='ground')
    return group(
        ground + group(group(pool(r)[2], transform=f'translate({x - r:.1f},{y - r / 2:.1f})'), mask='url(#ground)')
        + tag('filter', pane + glow + both, id='lit', color_interpolation_filters='sRGB')
        + group(painted(drawing, lambda colour: '#ff0000' if colour == GLASS else '#0000ff'), filter='url(#lit)'), transform=f'translate({AROUND},{AROUND})')


def around_the_name():
    """What the hospital's sign throws on all that is near it, but not on itself."""
    s, rect, _ = buildings.site('namestone')
    _, zoom, up = buildings.DRAWN['namestone']
    place = dict(x=-50, y=-50, width=350, height=142)
    shapes = (tag('filter', tag('feGaussianBlur', stdDeviation=8), id='glow', filterUnits='userSpaceOnUse', **place)
        + tag('mask', tag('rect', fill='#ffffff', **place) + plate(0, 0, 250, 42, 7, '#000000', '#000000', 2.2), id='around', maskUnits='userSpaceOnUse', **place)
        + group(plate(-8, -8, 266, 58, 14, '#ffd98a', 'none', 0, fill_opacity=.75, filter='url(#glow)'), mask='url(#around)'))
    return group(buildings.fitted(s, rect, zoom, up, buildings.on_name_plate(s, rect, shapes)), transform=f'translate({AROUND},{AROUND})')


def at_home(name):
    s, (x, y, w, _), _ = buildings.site(name)
    return house(buildings.drawn(name, *buildings.DRAWN[name]), s.at(x + w / 2, y - .7))


picture('lit/pool', *pool(1.5 * POOL))
picture('lit/gate', *pool(130))
picture('lit/lamp', *halo(30))
for vehicle, sides in (('car', (-.75, .75)), ('cyclist', (0, ))):
    picture(f'lit/{vehicle}_ahead', *headlights(sides))
    picture(f'lit/{vehicle}_behind', *rear_lights(sides))
for tiles in {side for _, (_, _, *sides) in plan.LANDS.values() for side in sides}:
    picture(f'lit/wall_{tiles}', *beside_a_wall(tiles))
for name in HOUSES:
    picture(f'lit/{name}', *(side + 2 * AROUND for side in buildings.ENTRIES[name].size), lambda name=name: at_home(name))
picture('lit/around_the_name', *(side + 2 * AROUND for side in buildings.ENTRIES['namestone'].size), around_the_name)
picture('lit/sushe_point', dormitory.WIDE + 2 * AROUND, dormitory.HIGH + 2 * AROUND, lambda: house(dormitory.house(False), dormitory.corner(246, -14)))
