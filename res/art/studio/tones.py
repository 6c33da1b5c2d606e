"""A small synthesiser: tones, noise and how they are put together. Samples are lists of numbers from -1 to 1."""
import random
from math import exp, pi, sin

RATE = 22050
NOTES = {name: i for i, name in enumerate(('C', 'C#', 'D', 'D#', 'E', 'F', 'F#', 'G', 'G#', 'A', 'A#', 'B'))}


def pitch(note):
    """"A4" is 440."""
    return 440 * 2 ** ((NOTES[note[:-1]] - 9) / 12 + int(note[-1]) - 4)


# Partials of an instrument: how many times the pitch, how loud, how fast it fades.
MARIMBA = ((1, 1, 5), (3.93, .28, 16), (9.2, .08, 30))
BELL = ((1, 1, 2.6), (2.76, .5, 4), (5.4, .25, 7), (8.9, .1, 12))
PLUCK = ((1, 1, 4), (2, .45, 6), (3, .22, 9), (4, .1, 12))
SOFT = ((1, 1, 1.2), (2, .16, 2), (3, .05, 3))
FLUTE = ((1, 1, .4), (2, .2, .6), (3, .08, 1))


def tone(frequency, seconds, instrument=MARIMBA, attack=.004):
    """A note that fades by itself, and ends without a click."""
    if isinstance(frequency, str):
        frequency = pitch(frequency)
    n = int(seconds * RATE)
    out = [0.0] * n
    for times, loud, fade in instrument:
        step, value, keep = 2 * pi * frequency * times / RATE, loud, exp(-fade / RATE)
        if frequency * times > RATE * .45:
            continue
        for i in range(n):
            out[i] += value * sin(step * i)
            value *= keep
    return shaped(out, attack, min(.05, seconds / 4))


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
    """Wind between two pitches: what is below `low` and above `high` is taken away."""
    dice, smooth, slow, out = random.Random(seed), 0.0, 0.0, []
    up, down = 1 - exp(-2 * pi * high / RATE), 1 - exp(-2 * pi * low / RATE)
    for _ in range(int(seconds * RATE)):
        smooth += up * (dice.uniform(-1, 1) - smooth)
        slow += down * (smooth - slow)
        out.append((smooth - slow) * 2.2)
    return shaped(out, .02, .05)


def swell(samples, times=1):
    """Louder and softer again, like breath or a broom."""
    n = len(samples)
    return [value * abs(sin(pi * times * i / n)) for i, value in enumerate(samples)]


def mix(length, *parts, around=False):
    """`parts`: when, how loud, samples. `around` lets what rings beyond the end sound on at the beginning: for loops."""
    out = [0.0] * int(length * RATE)
    for start, loud, samples in parts:
        begin = int(start * RATE)
        for i, value in enumerate(samples):
            place = begin + i
            if place >= len(out):
                if not around:
                    break
                place %= len(out)
            out[place] += loud * value
    return out


def levelled(samples, peak=.7):
    top = max(map(abs, samples)) or 1
    return [value * peak / top for value in samples]


def song(beat, bars, parts):
    """A loop. Each part: instrument, loudness, seconds that a note rings, and a text: notes and "-" in even steps, bars between |."""
    length, notes, known = beat * 4 * bars, [], {}
    for instrument, loud, rings, text in parts:
        lines = [bar.split() for bar in text.split('|')]
        for number in range(bars):
            steps = lines[number % len(lines)]
            for i, names in enumerate(steps):
                for name in names.split('+') if names != '-' else ():
                    key = name, id(instrument), rings
                    if key not in known:
                        known[key] = (noise(.05, 4000, 9000, 3) if name == 'x' else noise(.09, 60, 260, 4) if name == 'o'
                            else tone(name, rings, instrument))
                    notes.append(((number * 4 + i * 4 / len(steps)) * beat, loud, known[key]))
    return levelled(mix(length, *notes, around=True), .5)
