"""A small band: what is struck, plucked and blown, noise, and the room in which all of it is heard.

Samples are numbers from -1 to 1: lists, or arrays where there are millions. Two sides, for the left ear and the right, are a list of two arrays.
"""
import random
from array import array
from functools import lru_cache
from math import cos, exp, log, log2, log10, pi, sin, tan
from operator import add
from typing import NamedTuple

RATE = 22050
NOTES = {name: i for i, name in enumerate(('C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'))}


moved_by = 0


def pitch(note):
    """"A4" is 440."""
    return 440 * 2 ** ((NOTES[note[:-1]] - 9 + moved_by) / 12 + int(note[-1]) - 4)


def moved(steps, make):
    """The same in another key: all that is played by the names of its notes is so many half tones higher."""
    global moved_by
    before, moved_by = moved_by, steps
    try:
        return make()
    finally:
        moved_by = before


def resounds(body, frequency):
    """How loud its wood makes a partial: below the lowest pitch it gives back little, and at some others more (pitch, how wide, how much)."""
    loud, lowest, peaks = body
    return loud * (1 + sum(more / (1 + ((frequency - high) / wide) ** 2) for high, wide, more in peaks)) / (1 + (lowest / frequency) ** 2)


class Instrument(NamedTuple):
    """A bar, a bell or the strings of a piano: each partial rings for itself, the high ones only for a moment."""
    partials: tuple             # how many times the pitch, how loud, how fast it fades
    attack: float = .003        # seconds until a note is there, and until it has gone
    release: float = .05
    mallet: tuple = (0, 0, 0)   # what strikes it: how loud, and between which pitches its knock lies
    body: tuple = (1, 0, ())
    shorter: float = 0          # short bars stop sooner than long ones: 1 is twice as soon an octave higher, seen from A4

    def ring(self, frequency, n):
        out = [0.0] * n
        for times, loud, fade in self.partials:
            if frequency * times > RATE * .45:
                continue
            loud *= resounds(self.body, frequency * times)
            fade *= (frequency / 440) ** self.shorter
            # A sine that fades is twice its last value, turned, less the one before.
            step, keep = 2 * pi * frequency * times / RATE, exp(-fade / RATE)
            turn, back, last, value = 2 * keep * cos(step), keep * keep, 0.0, loud * sin(step)
            # Nobody hears what is 70 decibels softer than the note was.
            for i in range(1, min(n, int((8 + log(loud)) * RATE / fade))):
                out[i] += value
                last, value = value, turn * value - back * last
        knock, low, high = self.mallet
        if knock:
            for i, value in enumerate(shaped(noise(.03, low, high, int(frequency)), .001, .026)[:n]):
                out[i] += knock * value
        return out


class Plucked(NamedTuple):
    """A string goes round in its own length, and loses its edges on the way. That is how it gets its voice."""
    rings: float                # seconds until nothing is left
    finger: float = .3          # where on the string it plucks: near an end is sharp, the middle round
    soft: int = 1               # how much flesh is on the finger
    body: tuple = (1, 0, ())    # the wood below it, as for `resounds`
    attack: float = .002
    release: float = .06

    def ring(self, frequency, n):
        # Half a sample of the way is lost in the mean of two, and what is no whole sample is waited for (`late`).
        way = RATE / frequency - .5
        length = int(way - .2)
        late = way - length
        late, keep = (1 - late) / (1 + late), 10 ** (-3 / (frequency * self.rings))
        turn = [cos(2 * pi * i / length) for i in range(length)]
        partials = [(k, sin(pi * k * self.finger) / (2 * pi * k * self.finger * (1 - self.finger)) * cos(pi * k / length) ** self.soft * resounds(self.body, frequency * k))
                    for k in range(1, length // 2)]
        line = [sum([loud * turn[k * (i + k) % length] for k, loud in partials]) for i in range(length)]
        out, before, last, passed, keep = [], 0.0, 0.0, 0.0, keep / 2
        while len(out) < n:
            out += line
            for i, value in enumerate(line):
                mean = keep * (value + before)
                line[i] = passed = late * (mean - passed) + last
                before, last = value, mean
        del out[n:]
        return out


class Blown(NamedTuple):
    """A column of air: it comes in from a little below, opens, and when it is held it swells, begins to sway, and tires."""
    partials: tuple             # how loud each is, from the first
    breath: float = .02
    sway: float = .12           # in half tones
    scoop: float = .3
    attack: float = .035
    release: float = .07
    players: int = 1
    tires: float = .5           # how fast a held note gets softer
    closes: float = 1           # with little breath, how much is left of each partial beside the one below it
    reach: float = 0            # above this pitch its partials get softer and softer: a high note is rounder than a low one
    rate: float = 5.1           # how many times a second it sways
    body: tuple = ()            # a bell of brass or a long tube of wood, as for `resounds`

    def ring(self, frequency, n):
        out = (breath(self.breath) * (n // (2 * RATE) + 1))[:n]
        partials = coloured(self.partials, self.reach, self.body, round(3 * log2(frequency)))
        waves = shades(partials[:int(RATE * .45 / frequency)], self.closes)
        for player in range(self.players):
            phase, rate = player * 300 << 16, self.rate + .7 * player
            for start in range(0, n, 128):
                t = start / RATE
                # Nobody sways as evenly as a clock.
                sways = min(1, max(0, t - .18) * 3) * sin(2 * pi * rate * t + player + .7 * sin(4.1 * t + frequency))
                bend = self.sway * sways - self.scoop * exp(-t * 32) + .07 * player
                held = (1 + 6 * self.tires * t) * exp(-2.8 * self.tires * t)
                breathes = held * (1 - .45 * exp(-t * 11)) + .07 * sways
                wave = waves[max(0, min(len(waves) - 1, int(breathes * len(waves))))]
                # Whole numbers are faster: 65536 to a step of the wave.
                step, loud, end = int(frequency * 2 ** (bend / 12) * 1024 / RATE * 65536), held, min(start + 128, n)
                after = phase + step * (end - start)
                out[start:end] = array('d', [value + loud * wave[place >> 16 & 1023] for value, place in zip(out[start:end], range(phase, after, step))])
                phase = after
        return out


@lru_cache(None)
def coloured(partials, reach, body, third):
    """The partials of a note in this third of an octave."""
    high = 2 ** (third / 3)
    if reach:
        square = (high / reach) ** 2
        partials = tuple(loud * ((1 + square) / (1 + square * number * number)) ** 2 for number, loud in enumerate(partials, 1))
    if body:
        partials = tuple(loud * resounds(body, high * number) for number, loud in enumerate(partials, 1))
    return partials


@lru_cache(None)
def wave_of(partials):
    return [sum(loud * sin(2 * pi * i * (number + 1) / 1024) for number, loud in enumerate(partials)) for i in range(1024)]


@lru_cache(None)
def shades(partials, closes):
    """The same wave with more and more breath in it."""
    full = wave_of(partials)
    if closes == 1:
        return [full]
    closed = wave_of(tuple(loud * closes ** number for number, loud in enumerate(partials)))
    return [[dark + step / 56 * (light - dark) for dark, light in zip(closed, full)] for step in range(64)]


@lru_cache(None)
def breath(loud):
    return array('d', [loud * value for value in noise(2, 1200, 3500, 9)])


SOUNDBOARD = .7, 120, ((190, 50, .5), (420, 90, .6), (1150, 250, .7), (2600, 600, .9))
UKULELE = .62, 180, ((270, 40, .8), (520, 70, .7), (980, 160, .6), (2400, 700, 1.2))
VIOLIN = .78, 170, ((285, 40, .6), (460, 60, .7), (1000, 200, .4), (2700, 600, 1))

# Its bars are hollowed out below, so that their partials are two octaves apart, and more than three. The tube under them holds only the first.
MARIMBA = Instrument(((1, 1, 4.6), (3.98, .5, 20), (9.6, .25, 60)), release=.3, mallet=(.35, 250, 2400), shorter=.6)
# A flat bar of steel.
BELL = Instrument(((1, 1, 2.8), (2, .06, 5), (2.76, .32, 8), (5.4, .2, 22), (8.93, .08, 50)), .0015, .6, mallet=(.08, 1500, 4000), shorter=.3)
# Three strings to a note, and no two are quite alike.
PIANO = Instrument(((1, .55, 1.5), (1.0012, .45, 2.4), (2.002, .3, 2.4), (2.0052, .22, 3.4), (3.008, .2, 3.8), (4.017, .12, 5), (5.03, .09, 7), (6.05, .07, 9), (8.1, .05, 13)),
                   .003, .14, (.3, 200, 2600), SOUNDBOARD)
PLUCK = Plucked(1.1, .18, 0, UKULELE)
PIZZICATO = Plucked(.5, .35, 2, VIOLIN, .004)        # with the finger
# Upright, and as tall as its player. A phone's loudspeaker has nothing of the lowest partial, so the next ones carry the line.
BASS = Plucked(2.6, .23, 1, (.8, 85, ((105, 40, .5), (210, 70, .9), (340, 90, .6), (900, 300, .5))), .004, .07)
# Closed at one end: every second partial is missing.
CLARINET = Blown((1, .1, .66, .13, .42, .14, .28, .12, .2, .1, .12, .08, .09, .06, .05), .025, .07, .25, closes=.9, reach=2800)
FLUTE = Blown((1, 2.1, 2.4, 2, 1.6, 1.3, 1, .8), .05, .16, .2, .045, .09, closes=.92, reach=850)
# Lips: hardly more than one partial, and breath.
WHISTLE = Blown((1, .08, .03, .01), .1, .26, .7, .04, .09, closes=.75)
STRINGS = Blown((1, .5, .34, .22, .15, .12, .1, .08, .07, .06, .05, .045, .04, .035, .03), .01, .1, .05, .35, .5, 2, 0, .8)


def tone(frequency, seconds, instrument=MARIMBA):
    """A note that ends without a click. A tuple of partials does for an instrument."""
    if isinstance(frequency, str):
        frequency = pitch(frequency)
    if not hasattr(instrument, 'ring'):
        instrument = Instrument(instrument)
    return shaped(instrument.ring(frequency, int(seconds * RATE)), instrument.attack, min(instrument.release, seconds / 4))


def shaped(samples, attack=.005, release=.02):
    """Fades in and out at the ends."""
    a, r, n = max(1, int(attack * RATE)), max(1, int(release * RATE)), len(samples)
    for i in range(min(a, n)):
        samples[i] *= i / a
    for i in range(min(r, n)):
        samples[n - 1 - i] *= i / r
    return samples


def glide(start, end, seconds, wobble=0, rate=6, edge=0):
    """A tone that slides; `edge` adds odd partials and makes it reedy."""
    out, phase, n = [], 0.0, int(seconds * RATE)
    for i in range(n):
        t = i / n
        phase += 2 * pi * (start * (end / start) ** t * (1 + wobble * sin(2 * pi * rate * i / RATE))) / RATE
        out.append(sin(phase) + edge * (sin(3 * phase) / 3 + sin(5 * phase) / 5))
    return shaped(out, .01, .04)


def noise(seconds, low=200, high=2000, seed=1):
    """Wind between two pitches: what is below `low` and above `high` is taken away, the upper part twice, so that nothing hisses."""
    dice, smooth, soft, slow, out = random.Random(seed), 0.0, 0.0, 0.0, []
    up, down = 1 - exp(-2 * pi * high / RATE), 1 - exp(-2 * pi * low / RATE)
    for _ in range(int(seconds * RATE)):
        smooth += up * (dice.uniform(-1, 1) - smooth)
        soft += up * (smooth - soft)
        slow += down * (soft - slow)
        out.append((soft - slow) * 3)
    return shaped(out, .02, .05)


def swell(samples, times=1):
    """Louder and softer again, like breath or a broom."""
    n = len(samples)
    return [value * abs(sin(pi * times * i / n)) for i, value in enumerate(samples)]


def mix(length, *parts, around=False):
    """`parts`: when, how loud, samples. `around` lets what rings beyond the end sound on at the beginning: for loops."""
    n = int(length * RATE)
    out = array('d', bytes(8 * n))
    for start, loud, samples in parts:
        place, done = min(int(start * RATE), n), 0
        while done < len(samples) and (around or place < n):
            place %= n
            # Some thousand at a time: see `by_parts`.
            end = min(n, place + 4096, place + len(samples) - done)
            out[place:end] = array('d', [value + loud * more for value, more in zip(out[place:end], samples[done:done + 4096])])
            place, done = end, done + end - place
    return out


def by_parts(work, *sides, kind='d'):
    """What `work` makes of them, some thousand samples at a time: lists of millions take longer than the work itself."""
    out = array(kind)
    for start in range(0, len(sides[0]), 8192):
        out.extend(array(kind, work(*(side[start:start + 8192] for side in sides))))
    return out


def halved(sides):
    """Every second sample of what both ears hear. What is high doesn't matter where this does."""
    if len(sides) == 1:
        return by_parts(lambda one: [(a + b) / 2 for a, b in zip(one[::2], one[1::2])], *sides)
    return by_parts(lambda one, two: [(a + b + c + d) / 4 for a, b, c, d in zip(one[::2], one[1::2], two[::2], two[1::2])], *sides)


def washed(heard, delay):
    """No echo for itself, but many small ones."""
    line, out = [0.0] * int(delay * RATE / 2), array('d')
    for start in range(0, len(heard), len(line)):
        back = [value + .6 * last for value, last in zip(heard[start:start + len(line)], line)]
        out.extend([last - .6 * value for value, last in zip(back, line)])
        line = back
    return out


def echoes(dry, ears, hall):
    """What walls of wood give back to each ear. In a hall they are further away, and keep more."""
    wet, far = array('d', bytes(8 * len(dry))), hall ** .5
    for delay, keep in ((.0253, .71), (.0307, .67), (.0353, .63), (.0411, .59)):
        line, last, keep = [0.0] * int(delay * far * RATE / 2), 0.0, keep ** (1 / far) / 2
        for start in range(0, len(dry), len(line)):
            end = start + len(line)
            wet[start:end] = array('d', map(add, wet[start:end], line))
            # Wood keeps what is high: each echo is the mean of two neighbours.
            before, last = [last, *line], line[-1]
            line = [value + keep * (one + two) for value, one, two in zip(dry[start:end], before, line)]
    # One would be heard as grains.
    wet = washed(washed(washed(wet, .0131), .0083), .0197)
    return [washed(wet, delay) for delay in (.0047, .0063)[:ears]]


def in_a_room(*sides, share=.2, hall=1, around=False):
    """The same with walls around it: one side, or the left and the right. In a `hall` it rings so many times as long. A loop hears its own end."""
    dry = halved(sides)
    before = dry[-RATE:] if around else dry[:0]
    heard = []
    for side, echo in zip(sides, echoes(before + dry, len(sides), hall)):
        wet, echo = array('d', side), by_parts(lambda part: [value * share / 4 for value in part], echo[len(before):])
        n = 2 * len(echo)
        wet[:n:2] = by_parts(lambda dry, last, now: [value + (a + b) / 2 for value, a, b in zip(dry, last, now)], wet[:n:2], array('d', [0]) + echo, echo)
        wet[1:n:2] = by_parts(lambda dry, now: map(add, dry, now), wet[1:n:2], echo)
        heard.append(wet if around else shaped(wet, 0, .05))
    return heard if len(sides) > 1 else heard[0]


def loudness(samples, rate=RATE, throughout=False):
    """As people hear it, in decibels: `throughout`, as broadcasting measures it (ITU-R BS.1770), or of its loudest moment. An ear takes in
    a tenth of a second at once: over more than that, a click would pass for softer than it is."""
    k, q = tan(pi * 1681.97 / rate), .70718
    high, bend, whole = 1.58486, 1.25872, 1 + k / q + k * k
    b0, b1, b2 = (high + bend * k / q + k * k) / whole, 2 * (k * k - high) / whole, (high - bend * k / q + k * k) / whole
    a1, a2 = 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole
    k, q = tan(pi * 38.135 / rate), .50033
    whole = 1 + k / q + k * k
    c1, c2 = 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole

    # First the head, which lifts what is high, then the ear, which hardly hears what is low.
    step, powers, s1, s2, t1, t2 = rate // 100, [], 0.0, 0.0, 0.0, 0.0
    for start in range(0, len(samples), step):
        power = 0.0
        for x in samples[start:start + step]:
            y = b0 * x + s1
            s1, s2 = b1 * x - a1 * y + s2, b2 * x - a2 * y
            z = y + t1
            t1, t2 = t2 - 2 * y - c1 * z, y - c2 * z
            power += z * z
        powers.append(power)
    long = 40 if throughout else 10
    moments = [sum(powers[i:i + long]) for i in range(max(1, len(powers) - long + 1))]
    if throughout:
        # What is much softer than the rest is a rest.
        rest = sum(moments) / len(moments) / 10
        loud = [moment for moment in moments if moment > rest]
        return 10 * log10(sum(loud) / len(loud) / (long * step)) - .691
    return 10 * log10(max(moments) / (long * step) + 1e-12) - .691


def levelled(samples, decibels, peak=.85, rate=RATE):
    """As loud as asked, or as it can be without being cut off. Of two sides, a list comes back."""
    sides = samples if isinstance(samples, list) else [samples]
    factor = 10 ** ((decibels - (loudness(samples, rate) if len(sides) == 1 else loudness(halved(sides), rate // 2))) / 20)
    factor = min(factor, peak / max(max(max(side), -min(side)) for side in sides))
    sides = [by_parts(lambda part: [value * factor for value in part], side) for side in sides]
    return sides if isinstance(samples, list) else sides[0]
