"""The pictures of the cards that explain a sign over somebody's head: who suffers from it, and how."""
from people import look_of
from studio.easel import picture
from studio.figure import Pose, figure
from studio.ink import BLUE, GREEN, ORANGE, RED, SHADOW, TEAL, VIOLET, glyph, oval, plate, shade

WIDE, HIGH = 236, 204


def scene(colour, model, pose, things, behind=()):
    """`things` are glyphs with their place and size, in front of the person or behind."""
    draw = lambda items: ''.join(glyph(character, x, y, size) for character, x, y, size in items)
    return (plate(2, 2, WIDE - 4, HIGH - 4, 22, shade(colour, 1.55), colour, 3)
        + oval(WIDE / 2, 176, 92, 17, shade(colour, 1.3), 'none', 0) + draw(behind)
        + oval(WIDE / 2, 177, 38, 9, SHADOW, fill_opacity=.22)
        + f'<g transform="translate({WIDE / 2},176) scale(2.15)">{figure(look_of(model), pose)}</g>' + draw(things))


CARDS = {
    'angry': (RED, 300300, Pose(mood='angry', hands=((3, 12), (3, 12))), [('💢', 176, 52, 40), ('💨', 54, 72, 38)], []),
    'cold': (BLUE, 300000, Pose(mood='scared', hands=((7, 8), (5, 8))), [('❄️', 46, 54, 34), ('❄️', 192, 92, 28), ('❄️', 60, 124, 24)], [('❄️', 180, 38, 24)]),
    'drink': (TEAL, 301100, Pose(mood='ill'), [('💦', 62, 64, 30), ('🥤', 184, 140, 56)], [('☀️', 192, 44, 52)]),
    'neardeath': (VIOLET, 300001, Pose(mood='scared'), [('💔', 52, 66, 34)], [('👻', 186, 78, 74)]),
    'out': ('#b9bccd', 300100, Pose(mood='sad', feet=((5, 2), (-5, 0))), [('💨', 48, 150, 34)], [('🚪', 188, 112, 108)]),
    'tired': (ORANGE, 3001, Pose(mood='asleep', nod=10), [('💤', 170, 48, 44)], [('☕', 52, 146, 46)]),
    'toilet': (GREEN, 300600, Pose(mood='scared', feet=((-2, 0), (2, 0)), hands=((4, 2), (4, 2))), [('💦', 60, 70, 30)], [('🚽', 188, 132, 76)]),
}
for name, parts in CARDS.items():
    picture(f'newbieguide/guide_img_{name}', WIDE, HIGH, lambda parts=parts: scene(*parts))
