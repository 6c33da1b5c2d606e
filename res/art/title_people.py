"""Who is up and about before the hospital on the title: a nurse with a bandage that has no end, and a patient who is lighter than air.

The game moves some of them: src/app/scenes/background.cpp has their places.
"""
from dataclasses import replace
from math import pi, sin

from people import look_of
from studio import moves
from studio.easel import picture
from studio.figure import Pose, figure, shadow
from studio.ink import disc, group, path

FRONT, REAR = 2.1, 1.55         # how large: who stands nearer is a third larger


def someone(model, x, y, size, pose=Pose(), mirror=False, healed=False):
    """Feet at (x, y)."""
    return f'<g transform="translate({x},{y}) scale({-size if mirror else size},{size})">{shadow(12)}{figure(look_of(model, healed), pose)}</g>'


WAVE = Pose(hands=((5, 21), (0, 0)), nod=-3, mood='happy')
CHEER = Pose(hands=((5, 21), (-5, 21)), rise=4, mood='happy')


def waving(x, y, up=21, size=FRONT):
    """The doctor looks at the player."""
    return someone(3001, x, y, size, Pose(hands=((5, up), (0, 0)), mood='proud', ahead=True))


def nurse(x, y, i=0, steps=6):
    """In a hurry. What she carries comes off the patient behind her: its end is 176 points to the left."""
    a = 2 * pi * i / steps
    run = moves.run(i, steps)
    pose = Pose(rise=run.rise, feet=run.feet, hands=((6, 15), (-9, 12)), lean=7, mood='happy')
    swing, roll = 9 * sin(a), (-52, -58 - 2 * run.rise)
    band = f'M{roll[0] - 4},{roll[1] + 9:.1f} C-86,{-8 + swing:.1f} -88,{-96 + swing:.1f} -116,{-58 - swing:.1f} S-150,{-14 + swing:.1f} -176,-62'
    cloth = path(band, width=13) + path(band, stroke='#ffffff', width=9.4) + path(band, stroke='#d3dbe8', width=1.4, stroke_dasharray='2 5')
    whole = disc(*roll, 14, '#ffffff', width=2) + path(f'M{roll[0] - 7},{roll[1]:.1f} a7,7 0 1,1 7,7 a4,4 0 1,1 -1,-8', stroke='#b9c3d8', width=1.6)
    fast = path('M-34,-6 h-26 M-42,-17 h-15', stroke='#ffffff', width=3.4, stroke_opacity=.85)
    return group(fast, cloth, group(shadow(13), figure(replace(look_of(4001), joy='happy'), pose), transform=f'scale({FRONT})'), whole, transform=f'translate({x},{y})')


def unwound(x, y):
    """The patient behind her."""
    return someone(304700, x, y, REAR, Pose(lean=6, nod=8, hands=((8, 12), (-6, 9)), mood='scared'))


def aloft(x, y):
    """A patient on a string, whose lower end is at (x, y)."""
    string = 'M0,0 C18,-70 -20,-130 4,-190'
    pose = Pose(feet=((3, 1), (-4, 3)), hands=((4, 17), (-4, 17)), mood='oh')
    return group(path(string, width=3.4) + path(string, stroke='#ffffff', width=1.4), group(figure(look_of(308500), pose), transform='translate(6,-183) rotate(5) scale(1.7)'),
        transform=f'translate({x},{y})')


def holding(x, y):
    """Whoever has the string in hand, 43 points before the feet and 76 above them."""
    return someone(300001, x, y, FRONT, Pose(hands=((9, 24), (0, 2)), nod=-6, mood='happy'), True, True)


for i, up in enumerate((21, 16)):
    picture(f'login/doctor_{i + 1}', 110, 160, lambda up=up: waving(50, 148, up))
for i in range(6):
    picture(f'login/nurse_{i + 1}', 260, 170, lambda i=i: nurse(204, 156, i))
picture('login/aloft', 130, 350, aloft(60, 346))
