"""The season pass: its tickets, large on the offer, small beside the two rows of rewards and for the points of a quest."""
from staff_room import stage
from studio.easel import picture
from studio.ink import BLUE, GOLD, VIOLET, disc, path, plate, polygon, shade, star_points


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


# The way through the season, from one reward to the next.
picture('superpass/road', 30, 26, plate(1, 1, 28, 24, 12, '#fbe6bd', '#a9826a', 2) + path('M10,6 H20', stroke='#ffffff', width=3), (13, 12, 13, 12))
# Who comes at the end.
picture('superpass/prize', 132, 304, lambda: stage(132, 304, 62))
