"""A small synthesiser: tones, noise and how they are put together. Samples are numbers from -1 to 1: lists, or arrays where there are millions."""
import random
from array import array
from math import cos, exp, log10, pi, sin, tan
from typing import NamedTuple

RATE = 22050
NOTES = {name: i for i, name in enumerate(('C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'))}


def pitch(note):
    """"A4" is 440."""
    return 440 * 2 ** ((NOTES[note[:-1]] - 9) / 12 + int(note[-1]) - 4)


class Instrument(NamedTuple):
    partials: tuple         # how many times the pitch, how loud, how fast it fades
    attack: float = .004    # seconds until a note is there, and until it has gone
    release: float = .05


# Partials that ring long are octaves, fifths and thirds of the note: others would be out of tune with every chord.
MARIMBA = Instrument(((1, 1, 5), (4, .22, 16), (10, .05, 30)))
BELL = Instrument(((1, 1, 2.6), (2, .25, 3.5), (4, .16, 7), (5.4, .12, 25)), .002)
PLUCK = Instrument(((1, 1, 4), (2, .4, 6), (3, .16, 9), (4, .06, 12)))
PIANO = Instrument(((1, 1, 1.7), (2, .42, 2.6), (3, .2, 4), (4, .09, 6), (5, .04, 9)), .006, .12)
FLUTE = Instrument(((1, .7, .3), (1.003, .3, .3), (2, .3, .5), (3, .12, .8), (4, .04, 1)), .05, .12)
STRINGS = Instrument(((1, .5, .1), (1.004, .5, .1), (2, .25, .2), (3, .12, .4), (4, .05, .5)), .5, .6)
BASS = Instrument(((1, 1, 1.2), (2, .4, 2), (3, .14, 3)), .012, .1)


def tone(frequency, seconds, instrument=MARIMBA):
    """A note that fades by itself, and ends without a click. A tuple of partials does for an instrument."""
    if isinstance(frequency, str):
        frequency = pitch(frequency)
    if not isinstance(instrument, Instrument):
        instrument = Instrument(instrument)
    n = int(seconds * RATE)
    out = [0.0] * n
    for times, loud, fade in instrument.partials:
        if frequency * times > RATE * .45:
            continue
        # A sine that fades is twice its last value, turned, less the one before.
        step, keep = 2 * pi * frequency * times / RATE, exp(-fade / RATE)
        turn, back, last, value = 2 * keep * cos(step), keep * keep, 0.0, loud * sin(step)
        for i in range(1, n):
            out[i] += value
            last, value = value, turn * value - back * last
    return shaped(out, instrument.attack, min(instrument.release, seconds / 4))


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
        place = int(start * RATE)
        for i, value in enumerate(samples, place):
            if i >= n:
                if not around:
                    break
                i %= n
            out[i] += loud * value
    return out


def in_a_room(samples, share=.2, around=False):
    """The same with walls around it. A loop hears its own end."""
    before = samples[-2 * RATE:] if around else samples[:0]
    dry = before + samples
    wet = array('d', bytes(8 * len(dry)))
    for delay, keep in ((.0297, .72), (.0371, .70), (.0411, .68), (.0437, .66)):
        line, place, dull = [0.0] * int(delay * RATE), 0, 0.0
        for i, value in enumerate(dry):
            heard = line[place]
            dull += .45 * (heard - dull)
            line[place] = value + keep * dull
            wet[i] += heard
            place = place + 1 if place + 1 < len(line) else 0
    heard = array('d', (value + share / 4 * echo for value, echo in zip(samples, wet[len(before):])))
    return heard if around else shaped(heard, 0, .05)


def loudness(samples):
    """Of its loudest moment as people hear it, in decibels: broadcasting measures in the same way (ITU-R BS.1770)."""
    def weigh(values, b, a):
        x1 = x2 = y1 = y2 = 0.0
        for x in values:
            y = b[0] * x + b[1] * x1 + b[2] * x2 - a[0] * y1 - a[1] * y2
            x2, x1, y2, y1 = x1, x, y1, y
            yield y

    k, q = tan(pi * 1681.97 / RATE), .70718
    high, bend, whole = 1.58486, 1.25872, 1 + k / q + k * k
    head = ((high + bend * k / q + k * k) / whole, 2 * (k * k - high) / whole, (high - bend * k / q + k * k) / whole)
    head_back = 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole
    k, q = tan(pi * 38.135 / RATE), .50033
    whole = 1 + k / q + k * k
    low_back = 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole

    moment, total, loudest, power = int(.4 * RATE), 0.0, 0.0, array('d')
    for value in weigh(weigh(samples, head, head_back), (1, -2, 1), low_back):
        power.append(value * value)
        total += value * value
        if len(power) > moment:
            total -= power[-moment - 1]
        loudest = max(loudest, total)
    return 10 * log10(loudest / moment + 1e-12) - .691


def levelled(samples, decibels, peak=.85):
    """As loud as asked, or as it can be without being cut off."""
    factor = 10 ** ((decibels - loudness(samples)) / 20)
    factor = min(factor, peak / max(map(abs, samples)))
    return array('d', (value * factor for value in samples))
