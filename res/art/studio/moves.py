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


# Whoever waits does it in a manner, seen from the front only: drawings, and for how many frames each stays. The game
# chooses by who it is and by how much patience is left (src/app/people/manners.cpp). At the game's size an outline has to
# tell them apart: elbows, a bent neck, a raised hand.
AT_EASE = Pose(lean=-4, feet=((3.4, 0), (-1.6, 0)), hands=((-2.4, 1), (0, 0)), elbows=(4, 0), nod=4)
ON_HIPS = Pose(lean=-3, feet=((4, 0), (-4, 0)), hands=((-3, 2.4), (3, 2.4)), elbows=(17, 17))
FOLDED = Pose(lean=-7, hands=((-15.4, 4), (16.6, 7)), elbows=(21, 21), folded=True, nod=4, mood='busy')
READS = Pose(lean=5, hands=((8, 8), (-1, 0)), elbows=(6, 0), nod=12, holds='phone')
LATE = Pose(lean=4, hands=((7, 8), (3, 2.4)), elbows=(8, 21), nod=9, holds='watch', mood='busy')
ON_THE_FLOOR = Pose(seat=-8, lean=2, hands=((-5, 14), (17, 4)), elbows=(12, 0), folded=True, nod=9, mood='blank')
WAITS = {
    'wait': ((AT_EASE, 30), (replace(AT_EASE, mood='asleep'), 2), (AT_EASE, 16), (replace(AT_EASE, nod=-7, lean=-2), 14)),
    'phone': ((READS, 22), (replace(READS, hands=((8, 10), (-1, 0)), nod=5), 10)),
    'hips': ((ON_HIPS, 24), (replace(ON_HIPS, lean=6, nod=-7), 20)),
    'watch': ((LATE, 24), (replace(LATE, hands=((2, 4), (3, 2.4)), nod=-8, lean=-4), 16)),
    'folded': ((FOLDED, 12), *(((replace(FOLDED, feet=((4, 4), (0, 0))), 3), (FOLDED, 3)) * 4)),
    'yawn': ((Pose(lean=9, nod=16, hands=((3, 0), (3, 0)), mood='asleep'), 22),
        (Pose(lean=-8, hands=((8, 33), (-7, 30)), elbows=(10, 10), nod=-12, mood='yawning'), 18)),
    'squat': ((ON_THE_FLOOR, 26), (replace(ON_THE_FLOOR, nod=2, mood='asleep'), 8)),
}
# Staff have something to do meanwhile.
WRITES = Pose(lean=3, hands=((2, 9), (18, 13)), elbows=(6, 8), folded=True, nod=11, holds='clipboard')
RESTS = {'wait': WAITS['wait'], 'hips': WAITS['hips'],
    'notes': ((WRITES, 6), (replace(WRITES, hands=((2, 9), (20, 11))), 6), (WRITES, 6), (replace(WRITES, nod=-4), 16))}
# Upright before somebody who leans on it.
LEANS = Pose(lean=11, hands=((5, 9), (21, 12)), folded=True, feet=((-4, 0), (1, 0)), nod=-6, tool=-11)
SWEEPERS = {'wait': ((LEANS, 34), (replace(LEANS, mood='asleep', nod=6), 12)), 'hips': WAITS['hips']}


# How an illness bends whoever has it, by its mood: the body and the head in degrees, where the near hand goes, how long a
# step is against a healthy one.
BENT = {'ill': (8, 5, (-10, 3), .7), 'sad': (4, 10, None, .75), 'heartache': (6, 9, (-9, -1), .7), 'scared': (-5, -2, (-8, 12), .9),
    'asleep': (7, 9, None, .6)}


def bent(pose, mood, back=False):
    """The same by somebody who feels like that."""
    if mood not in BENT or pose.seat:
        return pose
    lean, nod, hand, step = BENT[mood]
    if pose.mood == 'busy':         # too ill to be cross
        pose = replace(pose, mood='')
    hand = hand and ((-hand[0], hand[1]) if back else hand)     # before the body either way
    free = hand and pose.holds is None and pose.hands[0][1] < 3
    return replace(pose, lean=pose.lean + lean, nod=pose.nod + nod, feet=tuple((forward * step, up * step) for forward, up in pose.feet),
        hands=(hand if free else pose.hands[0], pose.hands[1]), elbows=(4 if free else pose.elbows[0], pose.elbows[1]))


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
