"""The season pass: its tickets, large on the offer, small beside the two rows of rewards and for the points of a quest."""
from staff_room import stage
from studio.easel import picture
from studio.ink import BLUE, GOLD, VIOLET, disc, fall, path, plate, polygon, shade, star_points, tag
from village import framed


def ticket(colour, star):
    """With a notch at each side of the line where it is torn off."""
    return (path('M10,52 H138 V76 a13,13 0 0,0 0,26 V126 H10 V102 a13,13 0 0,0 0,-26Z', colour, width=3)
        + path('M18,60 H100 M18,118 H100', stroke='#ffffff', width=2.4, opacity=.55)
        + polygon(star_points(56, 90, 24, .5), star, width=2.6)
        + path('M106,58 V120', width=2.4, stroke_dasharray='6 6')
        + ''.join(disc(122, y, 3.4, shade(colour, .8), width=1.6) for y in (72, 89, 106)))


def tilted(drawing, turn, x, y):
    return f'<g transform="translate({x},{y}) rotate({turn},74,89)">{drawing}</g>'


def small(colour):
    """The same in simpler lines, which are as thick when it is small."""
    return (path('M3,13 H61 V24 a8,8 0 0,0 0,16 V51 H3 V40 a8,8 0 0,0 0,-16Z', colour, width=2.6)
        + polygon(star_points(26, 32, 13, .5), '#ffffff', width=2.2) + path('M46,19 V45', width=2.2, stroke_dasharray='4 4'))


picture('superpass/ticket', 190, 190, tilted(ticket(VIOLET, '#ffffff'), 10, 26, 22) + tilted(ticket(GOLD, '#ffffff'), -14, 12, -8))
picture('superpass/ticket_premium', 64, 64, small(GOLD))
picture('superpass/ticket_normal', 64, 64, small(BLUE))


def evening():
    """Over both pages: the sun of the season goes down behind the hills."""
    wide, high = 844, 84
    stars = ''.join(polygon(star_points(x, y, r, .36, 4), '#fff6cf', 'none', 0) for x, y, r in (
        (30, 14, 3), (118, 10, 2.4), (206, 18, 3), (322, 9, 2.6), (410, 22, 3), (486, 12, 2.6), (560, 24, 2.4), (640, 10, 3), (742, 18, 2.6), (812, 10, 3)))
    hills = path(f'M0,62 Q130,36 280,58 T560,52 T{wide},58 V{high} H0Z', '#8d7cc4', '#7263aa', 1.4) + path(f'M0,74 Q200,56 430,72 T{wide},68 V{high} H0Z', '#7668b2', '#5f529a', 1.4)
    return framed(wide, high, 16, tag('defs', fall('sky', '#4d4a94', '#9a7cc8', '#f2b6b8')) + plate(0, 0, wide, high, 0, 'url(#sky)', 'none', 0) + stars + hills)


picture('superpass/evening', 844, 84, evening)
# Who comes at the end.
picture('superpass/prize', 132, 304, lambda: stage(132, 304, 62))
