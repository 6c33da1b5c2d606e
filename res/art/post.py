"""Letters: the edge of air mail, and the paper inside, with a clip and a seal."""
from studio.easel import picture
from studio.ink import CARD, RED, SHADOW, disc, group, path, plate, shade, tag

INKS = '#ee7f8a', '#6aa9dc'


def by_air(wide, high, edge, r, face):
    """Red and blue along the upper and the lower edge."""
    lines = ''.join(path(f'M{x},-2 l-9,{edge + 4} M{x},{high - edge - 2} l-9,{edge + 4}', stroke=INKS[i % 2], width=10, stroke_linecap='butt') for i, x in enumerate(range(8, wide + 20, 22)))
    inside = tag('clipPath', plate(0, 0, wide, high, r, '#ffffff', 'none', 0), id='paper')
    return (tag('defs', inside) + group(plate(0, 0, wide, high, 0, face, 'none', 0), lines, plate(-5, edge, wide + 10, high - 2 * edge, 0, CARD, '#e8dcc4', 1.4), clip_path='url(#paper)')
        + plate(0, 0, wide, high, r, 'none', width=2))


def envelope():
    return plate(1.4, 6, 629.2, 74, 12, '#cdbb96') + group(by_air(629, 74, 8, 12, '#fffaf0'), transform='translate(1.5,1.5)')


def seal():
    edge = 'M25,3 Q32,0 36,7 Q45,8 44,17 Q51,24 45,31 Q46,41 36,42 Q31,50 23,45 Q13,48 10,40 Q1,37 5,28 Q-1,20 7,14 Q8,4 17,6 Q20,1 25,3Z'
    return (path(edge, shade(RED, .8), width=2, transform='translate(1,4)') + path(edge, RED, width=2, transform='translate(1,1)') + disc(26, 25, 14.5, shade(RED, 1.14), shade(RED, .74), 1.6)
        + path('M26,17.5 v15 M18.5,25 h15', stroke='#ffffff', width=5) + path('M11,16 q3,-6 8,-7', stroke='#ffffff', width=2.4, stroke_opacity=.6))


def clip():
    bow = 'M12,15 V34 Q12,41 18,41 Q24,41 24,34 V10 Q24,3 16,3 Q7,3 7,11 V32'
    return path(bow, width=5.6) + path(bow, stroke='#c3cde0', width=2.8)


def paper():
    wide, high = 632, 214
    return plate(6, 9, wide - 12, high - 10, 8, SHADOW, 'none', 0, fill_opacity=.18) + group(by_air(wide - 6, high - 12, 9, 8, '#fffaf0'), transform='translate(3,3)')


picture('mailbox/envelope', 632, 82, envelope)
picture('mailbox/seal', 54, 54, seal())
picture('mailbox/clip', 32, 46, clip())
picture('mailbox/paper', 632, 214, paper)
