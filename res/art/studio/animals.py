"""Four legs: the dog that tidies up and the rabbits of spring. Like people, they look to the right."""
from math import pi, sin

from studio.figure import limb
from studio.ink import OUTLINE, PINK, RED, disc, oval, path, shade

DOG, RABBIT = '#d9a066', '#f4f0f6'


def legs(colour, swing, back):
    out = ''
    for x, phase, tone in ((-10, 1, .86), (5, -1, .86), (-6, -1, 1), (9, 1, 1)):
        step = 4.6 * phase * swing
        edge, fill = limb([(x, -9), (x + step, -1.6 + step * (-.3 if back else .3))], shade(colour, tone), 5)
        out += edge + fill
    return out


def face(x, y, glad):
    eyes = (path(f'M{x - 3},{y - 1} q2,-3 4,0 M{x + 5},{y - 1} q2,-3 4,0', width=1.6) if glad
        else disc(x - 1, y - 2, 1.9, '#2f2b45', 'none', 0) + disc(x + 7, y - 2, 1.8, '#2f2b45', 'none', 0))
    return eyes + oval(x - 4, y + 3, 2.4, 1.5, '#ff9c8f', fill_opacity=.6)


def dog(swing=0, back=False, glad=False, nose_down=0, rise=0):
    tail = (path(f'M-14,-17 Q{-22 - 3 * swing},-21 {-20 - 4 * swing},-29', width=7.4)
        + path(f'M-14,-17 Q{-22 - 3 * swing},-21 {-20 - 4 * swing},-29', stroke=DOG, width=4.6))
    body = oval(-3, -14, 14, 9.4, DOG, OUTLINE, 1.6) + (oval(-6, -12, 5, 4, shade(DOG, 1.4), fill_opacity=.7) if not back else '')
    x, y = (10, -27 + nose_down) if not back else (9, -25)
    skull = disc(x, y, 11.4, DOG, width=1.6)
    ears = path(f'M{x - 9},{y - 7} Q{x - 19},{y - 5} {x - 15},{y + 8} Q{x - 9},{y + 7} {x - 7},{y - 2}Z M{x + 8},{y - 8} Q{x + 17},{y - 7} {x + 14},{y + 5} Q{x + 9},{y + 5} {x + 7},{y - 3}Z',
        shade(DOG, .7), width=1.5)
    collar = path(f'M{x - 9},{y + 9} Q{x - 1},{y + 14} {x + 6},{y + 10}', stroke=RED, width=3.4)
    muzzle = ('' if back
        else oval(x + 5, y + 4, 6, 4.6, '#fff3e4', OUTLINE, 1.2) + oval(x + 8, y + 1.6, 2.5, 1.9, '#2f2b45') + face(x, y, glad))
    parts = ((legs(DOG, swing, back), collar, skull, muzzle, ears, body, tail) if back
        else (tail, legs(DOG, swing, back), body, collar, skull, muzzle, ears))
    return f'<g transform="translate(0,{-rise:.1f})">{"".join(parts)}</g>'


def sleeping_dog(i, n):
    """Curled up, the head on its paws, breathing."""
    breath = .5 * sin(2 * pi * i / max(1, n))
    tail = path('M-16,-7 Q-22,-2 -12,-1.5', width=7.4) + path('M-16,-7 Q-22,-2 -12,-1.5', stroke=DOG, width=4.6)
    body = oval(-4, -8 - breath, 14, 8 + breath, DOG, OUTLINE, 1.6) + oval(-7, -7, 6, 4, shade(DOG, 1.4), fill_opacity=.7)
    paws = oval(7, -2, 6, 2.8, DOG, OUTLINE, 1.4) + oval(16, -1.6, 5, 2.6, DOG, OUTLINE, 1.4)
    x, y = 10, -12
    head = (disc(x, y, 10.6, DOG, width=1.6) + oval(x + 5, y + 4, 6, 4.4, '#fff3e4', OUTLINE, 1.2) + oval(x + 8, y + 1.8, 2.5, 1.9, '#2f2b45')
        + path(f'M{x - 4},{y - 1} q2,2.4 4,0 M{x + 4},{y - 2} q2,2.4 4,0', width=1.6)
        + path(f'M{x - 8},{y - 7} Q{x - 18},{y - 4} {x - 14},{y + 8} Q{x - 8},{y + 7} {x - 6},{y - 2}Z', shade(DOG, .7), width=1.5))
    return tail + body + paws + head


def rabbit(swing=0, back=False, glad=False, nose_down=0, rise=0):
    x, y = (5, -25 + nose_down) if not back else (4, -24)
    ears = ''.join(
        path(f'M{x + a},{y - 8} Q{x + a - 6 + b},{y - 33} {x + a + 1 + b},{y - 34} Q{x + a + 8 + b},{y - 31} {x + a + 6},{y - 8}Z', RABBIT,
            width=1.5)
        + ('' if back else path(f'M{x + a + 3},{y - 12} Q{x + a + b},{y - 26} {x + a + 2 + b},{y - 29}', stroke=PINK, width=2.8))
        for a, b in ((-8, -4), (2, 3)))
    body = oval(-2, -11, 11, 10.4, RABBIT, OUTLINE, 1.6)
    puff = disc(-12, -10, 4.8, '#ffffff', width=1.4)
    feet = oval(-6 - 3 * swing, -1, 6, 3, RABBIT, OUTLINE, 1.4) + oval(6 + 3 * swing, -1, 6, 3, RABBIT, OUTLINE, 1.4)
    look = ('' if back
        else face(x, y, glad) + path(f'M{x + 2},{y + 1} l2.4,0 l-1.2,2Z', PINK, width=1) + path(f'M{x + 3},{y + 3} v2.4', width=1.1))
    head = ears + disc(x, y, 11, RABBIT, width=1.6) + look
    return (f'<g transform="translate(0,{-rise - 5 * abs(swing):.1f})">'
        + (head + body + puff + feet if back else puff + feet + body + head) + '</g>')


def moment(kind, action, i, n, back=False):
    """One frame of n: animals run, sniff about, dig and are glad."""
    if (kind, action) == (700, 'die'):
        return sleeping_dog(i, n)
    draw = {600: rabbit, 700: dog}[kind]
    wave = sin(2 * pi * i / max(1, n))
    return {'run': lambda: draw(wave, back), 'idle': lambda: draw(0, back), 'work': lambda: draw(.3 * wave, back, nose_down=9 + 2 * wave),
        'op': lambda: draw(.6 * wave, back, nose_down=8), 'cure': lambda: draw(0, back, True, rise=3 + 3 * wave),
        'die': lambda: draw(0, back, True, nose_down=12)}[action]()
