"""The vans that stand on the road before the hospital: the ambulance, the cinema, and the one that sells tickets."""
from people import look_of
from snow import Snowy, is_snowy
from studio.easel import picture, sheet
from studio.figure import Pose, figure
from studio.ink import BLUE, GOLD, ORANGE, PINK, RED, TEAL, calm, disc, group, path, plate, polygon, star_points, tag
from vehicles import ACROSS, HIGH, LONG, WHITE, WIDE, old_ambulance, on_side, shop, space, van, windows


def on_roof(s, high):
    """What fell while it stood there."""
    return s.cap(.1, 1.5, ACROSS - .2, LONG - 1.7, high, 2.4) if is_snowy(s) else ''


def cinema(s):
    """A film runs along its side, and bulbs around the sign on its roof."""
    film = on_side(s, [(2.2, 13.6), (2.2, 35), (4.4, 35), (4.4, 13.6)], '#4a4768')
    holes = ''.join(on_side(s, [(y, z), (y, z + 2), (y + .16, z + 2), (y + .16, z)], WHITE, stroke='none', width=0) for z in (15, 31.6) for y in (2.3 + .31 * i for i in range(7)))
    frames = ''.join(on_side(s, [(y, 18.6), (y, 30), (y + .64, 30), (y + .64, 18.6)], c, width=1) for y, c in ((2.27, '#ffd9a0'), (2.98, '#9fdcf2'), (3.69, '#ffc2d4')))
    sign = s.box(.3, 1.9, 1.6, .5, 40, 55, RED, shine=False) + s.on_right(.3, 1.9, 55, plate(2.6, 2.8, 20.4, 9.4, 2, WHITE, width=1.1)
        + ''.join(polygon(star_points(x, 7.6, 3.2), ORANGE, 'none', 0) for x in (6.8, 12.8, 18.8))
        + ''.join(disc(x, y, 1.1, GOLD, 'none', 0) for y in (1.4, 13.6) for x in (3, 8, 13, 18, 23)))
    return van(s, GOLD, 40, RED) + windows(s, (1.15, 1.95), low=22, high=34, lean=.25) + film + holes + frames + on_roof(s, 40) + sign


def tickets(s):
    """Somebody looks out of it over the tickets, and a large one stands on its roof."""
    rolls = ''.join(on_side(s, [(y, 18), (y, 24), (y + .42, 24), (y + .42, 18)], c, width=1) for y, c in ((2.3, PINK), (3.8, GOLD)))
    px, py = s.at(0, 3.2, 21)
    hatch = tag('clipPath', polygon([s.at(0, y, z) for y, z in ((2.2, 18), (2.2, 34), (4.3, 34), (4.3, 18))], '#ffffff'), id='hatch')
    seller = tag('defs', hatch) + group(group(figure(look_of(5001), Pose(mood='happy')), transform=f'translate({px:.1f},{py + 10:.1f}) scale(.27)'), clip_path='url(#hatch)')
    ticket = ('M2,2 H33 V6 a3,3 0 0,0 0,6 V16 H2 V12 a3,3 0 0,0 0,-6Z')
    sign = s.box(-.1, 2.1, 2.3, .5, 38, 58, '#5b4a7a', shine=False) + s.on_right(-.1, 2.1, 58, path(ticket, RED, width=1.4, transform='translate(1,1)')
        + polygon(star_points(18.5, 10, 5.2), GOLD, width=1) + path('M9,5 V15 M28,5 V15', stroke=WHITE, width=1.6, stroke_dasharray='2.4 2'))
    return shop(s, TEAL, rolls + seller) + on_roof(s, 38) + sign


sheet('images/ambulance', lambda: [(f'ambulance_{i + 1:04}', WIDE, HIGH, calm(old_ambulance(space(), WHITE, ((RED, BLUE), ('#ffd0d4', '#d8f0ff'))[i // 2 % 2]))) for i in range(8)])
for name, draw in (('ads/film_car', cinema), ('video_staff/video_staff_entrance', tickets)):
    picture(name, WIDE, HIGH, lambda draw=draw: calm(draw(space())))
    picture(f'snow/{name}', WIDE, HIGH, lambda draw=draw: calm(draw(Snowy(space().left, space().bottom))))
