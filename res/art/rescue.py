"""How the rescue machine fetches somebody, and the light with which the flying cleaner sees to things."""
from math import pi, sin

from people import look_of
from studio.easel import sheet
from studio.figure import Pose, figure
from studio.ink import GREEN, OUTLINE, VIOLET, disc, glyph, group, oval, path, shade

SIZE = 260
GLASS = '#bff0d8'
PATIENT = look_of(300000)


def pod(inside, light, lift=0):
    """A tube of glass between two caps, as it stands in the hospital, and larger."""
    x, top, foot = 130, 44 - lift, 214
    cap = lambda y, high: (path(f'M{x - 66},{y} V{y + high} A66,24 0 0,0 {x + 66},{y + high} V{y} A66,24 0 0,0 {x - 66},{y}Z', shade(VIOLET, .86), width=2.6)
        + oval(x, y, 66, 24, VIOLET, OUTLINE, 2.6))
    return (oval(x, foot + 22, 88, 22, OUTLINE, fill_opacity=.18) + cap(foot - 8, 20) + inside
        + path(f'M{x - 56},{top + 14} V{foot - 6} A56,20 0 0,0 {x + 56},{foot - 6} V{top + 14}Z', light, width=2.4, fill_opacity=.42)
        + path(f'M{x - 42},{top + 40} V{foot - 36}', stroke='#ffffff', width=7, stroke_opacity=.7) + cap(top, 16))


def person(scale, rise, alpha, pose):
    return group(figure(PATIENT, pose), transform=f'translate(130,{208 - rise:.1f}) scale({scale})', opacity=round(alpha, 2))


def fetches(i):
    """The pod comes down over a soul that has nearly gone."""
    t = i / 6
    return pod(person(1.9, 26 * (1 - t), .65 + .25 * t, Pose(lean=2, nod=12, mood='asleep')), '#dfe7f4', 18 * (1 - t) ** 2)


def beats(i):
    """Rings of light run up, and with them life comes back."""
    t = i / 5
    rings = ''.join(oval(130, round(204 - 130 * ((t + n / 3) % 1), 1), 46, 16, 'none', GREEN, 4,
            stroke_opacity=round(1 - (t + n / 3) % 1, 2)) for n in range(3))
    heart = 40 + 10 * abs(sin(t * pi))
    return pod(person(1.9, 3 * abs(sin(t * pi)), 1, Pose(hands=((2, 8), (-2, 8)), mood='happy')) + rings, GLASS) + glyph('💚', 130, 26, round(heart))


sheet('savior_machine/deliver_play_a', lambda: [(f'deliver_play_a_{i + 1:04}', SIZE, SIZE, fetches(i)) for i in range(7)])
sheet('savior_machine/deliver_play_b', lambda: [(f'deliver_play_b_{i + 1:04}', SIZE, SIZE, beats(i)) for i in range(5)])


def beam(t, colour, wide):
    """From the cleaner in the air down to the floor."""
    spread = wide * (.5 + .5 * t)
    return (path(f'M{48 - 6},4 L{48 - spread:.1f},82 A{spread:.1f},{spread * .4:.1f} 0 0,0 {48 + spread:.1f},82 L54,4Z', colour, 'none', 0,
            fill_opacity=round(.75 - .4 * t, 2)) + oval(48, 82, round(spread, 1), round(spread * .4, 1), '#ffffff', colour, 2, fill_opacity=.6)
        + ''.join(disc(48 + x * spread, 74 - 46 * t - y, 2.6, '#ffffff', colour, 1.4) for x, y in ((-.6, 0), (.1, 14), (.6, 4))))


for model, colour, wide in ((5004, '#ffe27a', 28), (50040, '#9be8ff', 38)):
    sheet(f'model/{model}_light', lambda model=model, colour=colour, wide=wide: [
            (f'{model}_light_{i + 1:04}', 96, 100, beam(i / 3, colour, wide)) for i in range(4)])
