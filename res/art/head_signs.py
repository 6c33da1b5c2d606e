"""The signs over people's heads: what somebody feels or needs."""
from math import pi, sin

from studio.easel import picture, sheet
from studio.ink import disc, glyph, path, plate

# --- the signs over people's heads ---

SIGNS = {'sleepy': '🥱', 'tire': '😪', 'died': '💀', 'happy': '😊', 'resignation': '📦', 'angry': '😠', 'out': '🚪', 'equery': '❓',
    'dismissed': '📄', 'cold': '🥶', 'drink_normal': '🥤', 'toilet': '🚽', 'neardeath': '⏳', 'cure': '💚', 'phone': '📱', 'drink': '🥤',
    'emergency': '🚑', 'quest': '📜', 'hunted': '👻', 'waiting': '⌛', 'transfer': '🔁'}


def head_sign(character, t):
    return (path('M20,36 L26,50 L33,36', '#ffffff', width=2) + disc(26, 21, 19, '#ffffff', width=2)
        + path('M21.4,38.6 H31.4', stroke='#ffffff', width=3)
        + f'<g transform="rotate({10 * sin(t * 2 * pi):.1f} 26 21)">{glyph(character, 26, 21, 26)}</g>')


sheet('status_icon/status',
    lambda: [(f'{name}_{i + 1}', 52, 52, head_sign(character, i / 5 if i else 0)) for name, character in SIGNS.items() for i in range(5)])


# --- how many wait at a door: somebody, and the number beside it ---

# The longer the line, the warmer.
for length, paper, edge, person in (('short', '#fffdf8', '#cfcbdc', '#8f88ad'), ('long', '#ffd25e', '#e0a12c', '#9a6412'),
        ('longest', '#f0605a', '#b93a3f', '#ffe3dc')):
    picture(f'img/line_{length}', 42, 24, plate(1, 3, 40, 20, 7, edge, width=1.6) + plate(1, 1, 40, 20, 7, paper, width=1.6)
        + path('M7,17.4 Q7,11.6 13,11.6 Q19,11.6 19,17.4Z', person, 'none', 0) + disc(13, 8, 3.8, person, 'none', 0))
