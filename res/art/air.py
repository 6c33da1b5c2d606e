"""What lies above the notes of the music: nails, hammers, hair on strings, breath, and overtones up to 16 kHz.

Notes are made at RATE, which holds nothing so high. This is made at FINE, twice as many samples a second, and only for the
moment in which it is heard: whoever plays harder has more of it.
"""
import random
from array import array
from functools import lru_cache
from math import exp, pi, sin
from operator import mul
from typing import NamedTuple

from studio.tones import RATE, by_parts, mix, pitch, shaped

FINE = 2 * RATE


class Edge(NamedTuple):
    shine: float = 0        # how loud the overtones are
    touch: float = 0        # and the noise of whatever touches it
    fades: float = 30       # how fast the overtones go, and the noise
    falls: float = 90
    apart: float = 1        # how many times the pitch lies between two overtones: a bell's are far from each other


@lru_cache(None)
def rustle():
    """Three seconds between 3 and 14 kHz, softer the higher it is, and the same once more."""
    dice, soft, low, lower, out = random.Random(7), 0., 0., 0., array('d')
    for _ in range(3 * FINE):
        soft += .62 * (dice.random() - .5 - soft)
        low += .4 * (soft - low)
        lower += .4 * (soft - low - lower)
        out.append((soft - low - lower) * 5)
    return out + out


@lru_cache(None)
def falling(fades, n):
    return array('d', [exp(-i * fades / FINE) for i in range(n)])


TURN = [sin(2 * pi * i / 2048) for i in range(2048)]


@lru_cache(None)
def overtones(first, last):
    """One round of a wave of some two dozen of them, softer the higher they are. They don't all begin at once, which would be a click."""
    tones = [(k, first / k, 77 * k * k) for k in range(first, last + 1, (last - first) // 24 + 1)]
    size = (sum(loud * loud for _, loud, _ in tones) / 2) ** .5
    return [sum([loud * TURN[k * i + late & 2047] for k, loud, late in tones]) / size for i in range(2048)]


@lru_cache(None)
def struck(edge, name, take):
    """Two strings that nearly agree, and what touches them."""
    n, start = int(.12 * FINE), random.Random(f'{name} {take}').randrange(2 * FINE)
    out = array('d', map(mul, rustle()[start:start + n], falling(edge.falls, n)))
    out = array('d', [edge.touch * value for value in out])
    if edge.shine:
        frequency = pitch(name) * edge.apart
        wave = overtones(int(3200 / frequency) + 1, max(int(3200 / frequency) + 2, int(15500 / frequency)))
        for apart in (1, 1.0017):
            step = int(frequency * apart * 2048 / FINE * 65536)
            rings = [wave[place >> 16 & 2047] for place in range(0, step * n, step)][:n]
            out = array('d', [value + edge.shine / 2 * more * loud for value, more, loud in zip(out, rings, falling(edge.fades, n))])
    return shaped(out, .001, .06)


@lru_cache(None)
def hand(edge, names, take):
    """It doesn't fall on all strings at once."""
    if len(names) == 1:
        return struck(edge, names[0], take)
    return mix(2 * (.12 + .011 * len(names)), *((.022 * i, 1, struck(edge, name, take)) for i, name in enumerate(names)))


@lru_cache(None)
def blown(seconds, take):
    """Breath, or hair on a string: it comes with the note and goes with it."""
    start = take * FINE // 2
    return shaped(rustle()[start:start + int(seconds * FINE)], .1, min(.24, seconds / 2))


@lru_cache(None)
def wiped(seconds, top, take):
    """Wires on a skin, or seeds in a shell: `top` is where it is loudest."""
    start = 9000 * take
    return shaped(rustle()[start:start + int(seconds * FINE)], 2 * seconds * top, 2 * seconds * (1 - top))


def under_air(sides, airs, factor, share):
    """The notes, so many times as loud, with that share of the air above them, in 16 bits: a dark instrument has little of it, and stays dark.

    What lies between two samples of the notes is seen from their neighbours. The walls give the air to the other ear, too.
    """
    factor *= 32000
    above = factor * share
    a, b = .5625 * factor, .0625 * factor
    heard = []
    for ear, side in enumerate(sides):
        n = int((.0113 + .0031 * ear) * FINE)
        air, wall, out = airs[ear], airs[1 - ear][-n:] + airs[1 - ear][:-n], array('h', bytes(4 * len(side)))
        out[::2] = by_parts(lambda *parts: [int(factor * value + above * (near + .4 * far)) for value, near, far in zip(*parts)], side, air[::2], wall[::2], kind='h')
        out[1::2] = by_parts(lambda *parts: [int(a * (last + after) - b * (before + later) + above * (near + .4 * far))
                                             for before, last, after, later, near, far in zip(*parts)],
                             side[-1:] + side[:-1], side, side[1:] + side[:1], side[2:] + side[:2], air[1::2], wall[1::2], kind='h')
        heard.append(out)
    return heard
