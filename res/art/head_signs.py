"""The signs over people's heads: what somebody feels or needs."""
from math import pi, sin

from studio.easel import picture, sheet
from studio.ink import disc, glyph, path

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
