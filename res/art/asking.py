"""Who asks looks over the upper edge of the question, and the face says already what kind of question it is."""
from dataclasses import replace

from helpers import ASSISTANT
from people import finer
from studio.easel import picture
from studio.figure import Pose, figure
from studio.ink import OUTLINE, glyph, group, oval, path, plate, shade, tag

WIDE, HIGH = 170, 116
EDGE, SIZE = 105, 1.95          # where the box begins, and how large she is


def over_the_edge(mood, thing=''):
    here = tag('clipPath', plate(0, 0, WIDE, EDGE, 0, '#ffffff', 'none', 0), id='here')
    her = figure(replace(ASSISTANT, holds=''), Pose(mood=mood, hands=((0, 0), (0, 0)), nod=-2))
    body = group(finer(her, SIZE), transform=f'translate(80,{EDGE + 21 * SIZE}) scale({SIZE})')
    sleeves = ''.join(path(d, width=18) + path(d, stroke=shade(ASSISTANT.coat, tone), width=14.4)
        for d, tone in ((f'M62,{EDGE - 4} Q48,{EDGE - 10} 42,{EDGE - 2}', .93), (f'M98,{EDGE - 4} Q112,{EDGE - 10} 118,{EDGE - 2}', 1)))
    fingers = ''.join(oval(x, EDGE + 1, 10.5, 8, ASSISTANT.skin, OUTLINE, 1.8)
        + path(f'M{x - 3.4},{EDGE + 3} v4.6 M{x + 3.4},{EDGE + 3} v4.6', stroke=shade(ASSISTANT.skin, .76), width=1.5) for x in (40, 120))
    return tag('defs', here) + group(sleeves, body, clip_path='url(#here)') + fingers + thing


picture('asking/calm', WIDE, HIGH, lambda: over_the_edge('calm'))
picture('asking/worried', WIDE, HIGH, lambda: over_the_edge('scared'))
picture('asking/glad', WIDE, HIGH, lambda: over_the_edge('wink', glyph('💎', 140, 58, 34, 12)))
