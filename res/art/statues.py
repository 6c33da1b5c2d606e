"""Whoever works in the hospital can be honoured with a statue: in stone on the map, and large where the player chooses."""
from dataclasses import replace

from devices import SIDE, pedestal
from people import LOOKS, look_of
from studio.easel import picture
from studio.figure import Pose, figure
from studio.iso import Space

STONE = ('<filter id="stone" color-interpolation-filters="sRGB" x="-.6" y="-.4" width="2.2" height="1.8">'
    '<feColorMatrix values=".3 .42 .1 0 .12  .29 .42 .1 0 .12  .28 .42 .14 0 .17  0 0 0 1 0"/></filter>')
PROUD = Pose(hands=((3, 3), (-1, 1)), mood='happy')
TILES, HIGH = 2, 82


def in_stone(model):
    """What floats over somebody can't be hewn."""
    look = look_of(model)
    look = replace(look, wears=tuple(thing for thing in look.wears if not thing.startswith('over:')))
    return f'{STONE}<g filter="url(#stone)">{figure(look, PROUD)}</g>'


def on_the_map(model):
    s = Space(TILES * 16, TILES * 16 + HIGH)
    x, y = s.at(1, 1, 20)
    return f'<g transform="translate({SIDE},0)">{pedestal(s)}<g transform="translate({x},{y}) scale(.86)">{in_stone(model)}</g></g>'


def large(model):
    s = Space(32, 0)
    return (f'<g transform="translate(26,236) scale(2)">{pedestal(s)}</g>'
        f'<g transform="translate(90,164) scale(1.9)">{in_stone(model)}</g>')


picture('statue/statue_preview/statue_big_default', 180, 240,
    f'<g transform="translate(26,236) scale(2)">{pedestal(Space(32, 0))}{Space(32, 0).thing("🗿", 1, 1, 20, 40)}</g>')
for model in LOOKS:
    if 3000 <= model < 6000:
        picture(f'statue/statue_scene/statue_{model}', TILES * 32 + 2 * SIDE, TILES * 16 + HIGH, lambda model=model: on_the_map(model))
        picture(f'statue/statue_preview/statue_big_{model}', 180, 240, lambda model=model: large(model))
