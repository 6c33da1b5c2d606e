"""What a recipe calls to hand in its work: a picture, a sheet of frames or a sound, under the name that the game asks for.

Sizes are in points, counted from the upper left corner. `draw` is the SVG text of the inside, or a function that gives
it, called only when the drawing may have changed.
"""
import os
import sys
from array import array

ROOT = os.path.abspath(os.path.join(os.path.dirname(__file__), '../../..'))

works = {}      # name -> Work, in the order of handing in
borders = {}    # name -> left, top, right, bottom: what keeps its size when the picture is stretched


class Work:
    source = None       # a digest of all that it depends on; the tool that runs the recipes sets it
    apart = False       # of a sheet: each animation has a picture of its own

    def __init__(self, kind, name, size, draw):
        self.kind, self.name, self.size, self.draw = kind, name, size, draw

    def content(self):
        drawing = self.draw() if callable(self.draw) else self.draw
        return list(drawing) if self.kind == 'sheet' else pressed(drawing) if self.kind == 'sound' else drawing


def pressed(samples):
    """How many sides a sound has, and their samples in turn, in 16 bits. What is beyond 1 is an error. A recipe may have counted in 16 bits already."""
    sides = samples if isinstance(samples[0], array) else [samples]
    frames = array('h', bytes(2 * len(sides) * len(sides[0])))
    for number, side in enumerate(sides):
        if not isinstance(side, array) or side.typecode != 'h':
            side = array('h', [int(32000 * value) for value in side])
        frames[number::len(sides)] = side
    return len(sides), frames.tobytes()


def _hand_in(work):
    work.recipe = sys._getframe(2).f_globals['__file__']
    if work.name in works:
        raise ValueError(f'{work.name} is drawn twice')
    works[work.name] = work


def picture(name, width, height, draw, border=None):
    """`name` without ending: "kit/window" becomes kit/window.png. One that is stretched says its border: one number, or left, top, right, bottom."""
    if border is not None:
        borders[name] = border if isinstance(border, tuple) else (border,) * 4
    _hand_in(Work('picture', name, (width, height), draw))


def sheet(name, draw, apart=False):
    """`draw` gives the frames: (name, width, height, SVG text) each. Frames that look alike are stored once.

    `apart` is for sheets of many animations, of which only one or two are seen at a time: the game reads just these.
    """
    work = Work('sheet', name + '.sheet', None, draw)
    work.apart = apart
    _hand_in(work)


def text(name, content):
    """A file that goes with the pictures, with its ending: "room/rooms.txt"."""
    _hand_in(Work('text', name, None, content))


def sound(name, draw, rate=22050):
    """`draw` gives the samples: numbers from -1 to 1, `rate` a second. A list of two arrays is for the left ear and the right."""
    _hand_in(Work('sound', name, rate, draw))


def table(path):
    """The rows of a tab-separated file with a header line, as dictionaries of texts; lines with a # are remarks. Write the path whole: tools/bake.py finds there what a recipe depends on."""
    with open(os.path.join(ROOT, path)) as file:
        names, *rows = (line.rstrip('\n').split('\t') for line in file if not line.startswith('#'))
    return [dict(zip(names, row)) for row in rows]
