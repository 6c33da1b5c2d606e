"""The small pictures that stand for a word: money, time, ranks, actions. 48 by 48 points, used at any size below."""
from people import look_of
from studio.easel import picture
from studio.figure import Pose, figure
from studio.ink import glyph, group
from studio.things import DRAWN
from studio.valuables import PLAIN


def bust(model, mood='happy'):
    """A head with its shoulders."""
    return ('<clipPath id="bust"><path d="M-9,-9 H57 V30 Q50,46.6 24,46.6 Q-2,46.6 -9,30Z"/></clipPath>'
        + group(group(figure(look_of(model), Pose(mood=mood)), transform='translate(23.5,60) scale(.83)'), clip_path='url(#bust)'))


OWN = PLAIN | DRAWN | {'doctor': bust(3001), 'nurse': bust(4001), 'cleaner': bust(5001), 'patient': bust(300001, ''),
    'idea': glyph('💡', 24, 24, 44)}
for name, drawing in OWN.items():
    picture(f'kit/icon_{name}', 48, 48, drawing)
