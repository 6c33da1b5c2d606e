"""What people do: each action gives one Pose a frame, for any number of frames."""
from dataclasses import replace
from math import cos, pi, sin

from studio.figure import Pose


def turn(i, n):
    return 2 * pi * i / n


def run(i, n):
    a = turn(i, n)
    return Pose(rise=abs(cos(a)) * 1.6, feet=((5 * sin(a), max(0, cos(a)) * 3.4), (-5 * sin(a), max(0, -cos(a)) * 3.4)),
                hands=((-4.4 * sin(a), 1.4), (4.4 * sin(a), 1.4)), nod=1.6 * sin(a))


def idle(i, n):
    return Pose(rise=.4 * sin(turn(i, n)))


# Somebody who has nothing to do: stands, blinks, looks up, taps a foot. How many frames each drawing stays.
WAITING = (Pose(), 26), (Pose(mood='asleep'), 2), (Pose(), 14), (Pose(nod=-5, lean=-1.5), 12), (Pose(mood='asleep'), 2), (Pose(), 10), *(
    ((Pose(feet=((1.6, 2.4), (0, 0))), 3), (Pose(), 3)) * 3)


def work(i, n):
    """At a desk: both hands busy, a look up now and then."""
    a = turn(i, n)
    return Pose(hands=((5 + 1.6 * cos(a), 6 + 2 * sin(a)), (11 + 1.4 * cos(a), 6 - 2 * sin(a))), nod=3 if i < n * .6 else -3)


def operate(i, n):
    """A tool in the hand, leaning over the patient."""
    a = turn(i, n)
    return Pose(lean=5, hands=((8 + 2.4 * sin(a), 9 + 2.4 * cos(a)), (14, 8)), nod=4, holds='syringe', tool=60 + 14 * sin(a))


def cure(i, n):
    """Being treated: a little dizzy."""
    a = turn(i, n)
    return Pose(lean=3 * sin(a), rise=.8 + .8 * cos(2 * a), nod=4 * cos(a), hands=((2, 4 + 2 * sin(a)), (-2, 4 - 2 * sin(a))))


def drink(i, n):
    up = (0, .6, 1)[int(i * 3 // n)]
    return Pose(hands=((1 - 4 * up, 6 + 11 * up), (0, 0)), nod=-7 * up, mood='drinking' if up == 1 else 'calm', holds='cup', tool=-38 * up)


def die(i, n):
    return Pose(lean=2, nod=14, hands=((2, -1), (-2, -1)), mood='asleep')


def sit(i, n):
    return Pose(seat=6, hands=((5, 1), (8, 1)))


def sweep(i, n):
    a = turn(i, n)
    return Pose(lean=4 + 2 * sin(a), hands=((7 + 2 * sin(a), 4), (3 - 2 * sin(a), 2)), tool=8 + 18 * sin(a), nod=3,
        feet=((2 * sin(a), 0), (-2 * sin(a), 0)))


def water(i, n):
    a = turn(i, n)
    return Pose(lean=4, hands=((6, 7 + sin(a)), (0, 0)), holds='watering_can', tool=16 + 8 * sin(a), nod=4)


def consult(i, n):
    """The book floats beside the head: reads up on it, and shows where it hurts."""
    reads = i < n / 2
    return Pose(lean=0 if reads else 4, hands=((2, 5), (4, 8) if reads else (14, 12)), nod=-7 if reads else 4)


def needle(i, n):
    """One after the other, very gently."""
    a = turn(i, n)
    return Pose(lean=6, hands=((10 + 2 * cos(a), 9 + 3 * sin(a)), (13, 6)), nod=6, holds='🪡', tool=100 + 6 * sin(a))


def swallow(i, n):
    """A bottle of medicine, then the shiver, then relief."""
    if i < n * .6:
        return replace(drink(i, n * .6), holds='🧪')
    return Pose(lean=(-3, 3)[i % 2], nod=(4, -4)[i % 2], hands=((2, 8), (-2, 8)), mood='scared' if i < n * .8 else 'happy')


def float_(i, n):
    """Hangs in a liquid."""
    a = turn(i, n)
    return Pose(rise=2 + 2 * sin(a), feet=((1.5 * sin(a), 0), (-1.5 * sin(a), 0)), hands=((5 + 2 * cos(a), 8), (-5 - 2 * cos(a), 8)),
        nod=3 * sin(a), mood='asleep')


def rejoice(i, n):
    """Well again: leaps, with both arms up."""
    up = sin(pi * i / n)
    return Pose(rise=9 * up, feet=((1.4 * up, 1.6 * up), (-1.4 * up, 2.6 * up)), hands=((5 + 2 * up, 20 + 4 * up), (-5 - 2 * up, 20 + 4 * up)),
        nod=-4 * up, mood='happy')


def applaud(i, n):
    """Somebody else is well again."""
    apart = (1 - cos(turn(i, n))) / 2
    return Pose(rise=1.4 * apart, hands=((-6 + 4 * apart, 12), (14 - 4 * apart, 12)), nod=-4 * apart, mood='happy')


# The actions that the model table counts, and how many drawings each needs. All are drawn from behind and from the front.
STAFF = {'run': (run, 6), 'idle': (idle, 1), 'clear': (operate, 4), 'work': (work, 3), 'op': (operate, 4), 'drink': (drink, 3),
    'die': (die, 1), 'sit': (sit, 1), 'jiaohua': (work, 3)}
CLEANING = STAFF | {'clear': (sweep, 5), 'op': (sweep, 5), 'work': (sweep, 5), 'jiaohua': (water, 3)}
# Who has tools of their own.
OWN = {3014: {'clear': (consult, 4), 'jiaohua': (consult, 4)}, 3027: {'clear': (needle, 4)}}
LEAVING = {'run': (run, 6), 'idle': (idle, 1)}
