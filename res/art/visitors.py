"""Special visitors: the thief, once he is caught."""
from dataclasses import replace
from math import sin, pi

from people import look_of
from studio.easel import sheet
from studio.figure import Pose, figure
from studio.ink import METAL, OUTLINE, path, plate, shade

WIDE, HIGH, FRAMES = 200, 190, 4


def bars(front):
    """A cage: the bars before him are thicker than those behind."""
    xs, tone = ((30, 65, 135, 170), 1) if front else ((48, 82, 118, 152), .72)
    return ''.join(plate(x - 4, 22, 8, 142, 3, shade(METAL, tone), width=1.8) for x in xs)


def caught(i):
    """He rattles the bars."""
    shake = sin(2 * pi * i / FRAMES)
    thief = figure(replace(look_of(799), holds=''), Pose(lean=3 * shake, nod=3 * shake, hands=((9 + 2 * shake, 14), (9 - 2 * shake, 14)),
        mood='scared'))
    return (bars(False) + f'<g transform="translate(98,164) scale(1.95)">{thief}</g>' + bars(True)
        + plate(14, 10, 172, 16, 6, METAL) + plate(10, 160, 180, 20, 7, shade(METAL, .85))
        + path('M24,15 h60', stroke='#ffffff', width=2, stroke_opacity=.6) + path('M22,166 h50', stroke=OUTLINE, width=1, stroke_opacity=.3))


sheet('expansion_store/caught', lambda: [(f'caught_{i + 1:04}', WIDE, HIGH, caught(i)) for i in range(FRAMES)])
