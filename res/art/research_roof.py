"""What turns on the roof of the research hall, and the bulb that lights up there."""
from math import cos, radians, sin

from studio.easel import picture, sheet
from studio.ink import AMBER, CREAM, GOLD, METAL, PINK, RED, disc, glyph, path, polygon


# --- what turns on the roof of the research hall ---

def antenna(t):
    return (path('M22,62 L30,36 L38,62', METAL, width=2) + f'<g transform="rotate({-24 + 48 * t:.1f} 30 34)">'
        + path('M10,20 Q30,44 50,20 Q30,14 10,20Z', '#eaf2fb', width=2) + path('M30,26 V10', width=2.4) + disc(30, 8, 3.4, RED, width=1.3)
        + '</g>')


def windmill(t):
    blades = ''.join(path('M0,0 L5,-22 Q0,-27 -5,-22Z', (PINK, '#ffffff')[i % 2], width=1.7, transform=f'rotate({i * 90 + t * 90:.1f})')
        for i in range(4))
    return (path('M27,74 L29,30 H33 L35,74Z', CREAM, width=1.8)
        + f'<g transform="translate(31,30)">{blades}{disc(0, 0, 4, GOLD, width=1.5)}</g>')


def wheel(t):
    teeth = polygon([
            (25 + (21 if i % 2 else 16.6) * cos(radians(i * 22.5 + t * 45)),
                25 + (21 if i % 2 else 16.6) * sin(radians(i * 22.5 + t * 45))) for i in range(16)], AMBER, width=2)
    return teeth + disc(25, 25, 7, '#fffdf8', width=1.8)


PARTS = {'tianxian': (60, 66, 10, antenna), 'fengche': (62, 78, 11, windmill), 'feilun': (50, 50, 4, wheel)}
sheet('ui/ui_building/research/research',
    lambda: [(f'{name}_{i + 1:04}', w, h, draw(i / n)) for name, (w, h, n, draw) in PARTS.items() for i in range(n)])
for name, (w, h, _, draw) in PARTS.items():
    picture(f'ui/ui_building/research/{name}_0001', w, h, draw(0))
picture('ui/ui_building/research/bulb_0001', 52, 64, glyph('💡', 26, 32, 44))
