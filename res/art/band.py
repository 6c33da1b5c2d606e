"""The band, and how it plays: a piece is a few parts, each with its chords, a tune, and what the others make of the chords (`part`).

Nobody in it is a clock: hands hurry and dawdle, phrases swell, no note is struck twice in the same way. A piece begins softly, has its great
moment after two thirds, and rings out. Which pieces there are stands in music.py.
"""
import random
import re
from array import array
from collections import Counter
from functools import cache
from math import ceil, cos, exp, log2, pi, sin

from air import Edge, blown, hand, under_air, wiped
from studio.tones import (BASS, BELL, CLARINET, FLUTE, MARIMBA, NOTES, PIANO, PIZZICATO, PLUCK, RATE, STRINGS, WHISTLE, Blown, Instrument, Plucked, by_parts, glide, halved,
                          in_a_room, loudness, mix, noise, pitch, shaped, tone)

NAMES = list(NOTES)
KINDS = {'': (0, 4, 7), 'm': (0, 3, 7), '6': (0, 4, 7, 9), '69': (0, 4, 7, 9, 2), 'm6': (0, 3, 7, 9), '7': (0, 4, 7, 10), 'm7': (0, 3, 7, 10), 'maj7': (0, 4, 7, 11),
         'sus': (0, 5, 7), 'dim': (0, 3, 6, 9)}
STEPS = 8      # to a bar, whatever its metre: places are counted in them

# A finger's tip on its rim, and no glass is quite round.
GLASS = Instrument(((1, .46, 2.6), (1.0024, .22, 2), (2, .38, 3.5), (2.006, .2, 3), (3.01, .16, 7), (4.03, .1, 11)), .008, .3, (.05, 900, 3600))

GUITAR = PLUCK._replace(rings=9, release=.9)
# Who has the tune on it takes the thumb.
UKULELE = PLUCK._replace(rings=2.4, finger=.3, soft=2, release=.3)
# By night there is felt between the hammers and the strings. Each has two voices: one goes at once, the other stays. No string is thin enough for its partials to lie in order.
FELT = Instrument(tuple((n * (1 + .0004 * n * n) ** .5 * apart, loud * .72 ** (n - 1), fade * (.8 + .4 * n))
                        for n in range(1, 9) for apart, loud, fade in ((1, .55, 1.5), (1.0009, .3, .42))[:2 if n < 4 else 1]),
                  .005, .5, (.2, 150, 1400), (.7, 70, ((170, 60, .4), (420, 120, .5), (1100, 350, .9))), .5)
# A cello's strings are long enough to sing after the finger.
LOW_PIZZICATO = PIZZICATO._replace(rings=1.3, finger=.3, body=(.95, 75, ((110, 30, .7), (220, 60, .8), (430, 120, .6))), release=.1)
# Wheels turn under its bars: two partials that don't quite agree swing like them.
VIBRAPHONE = Instrument(((1, .56, 1), (1.006, .34, 1), (3.99, .42, 3.6), (4.01, .22, 4.6), (9.9, .14, 20)), .002, .5, (.16, 250, 2000), shorter=.3)
# The teeth of a steel comb, on the wood of a small box.
MUSIC_BOX = Instrument(((1, .8, 1.9), (1.003, .3, 1.5), (2.01, .16, 4), (3.02, .05, 7), (6.27, .16, 16)), .001, .9, (.12, 1500, 5000),
                       (.8, 500, ((900, 250, .5), (2100, 500, .6))), .4)
# Two reeds to a note, and one of them is a little higher.
ACCORDION = Blown((.62, .7, .85, .72, .6, .5, .42, .33, .27, .2, .15, .11, .08), .012, .03, .04, .03, .07, 2, .1, .84, 4200)
CELLO = Blown((1, .85, .6, .48, .3, .26, .2, .12, .13, .09, .07, .06, .04, .03), .03, .2, .3, .07, .16, 1, .3, .88, 1500, 5.4)
VIOLIN = Blown((1, .9, .7, .55, .44, .34, .26, .2, .15, .11, .08, .06, .04), .025, .19, .25, .06, .18, 1, .3, .87, 2400, 5.7, (.62, 180, ((285, 50, .5), (470, 80, .6), (1050, 250, .4))))
# Lips in a cup, and a bell of brass in front: softly, hardly more than the lowest partials come out of it.
TUBA = Blown((.75, 1, .8, .5, .3, .17, .1, .05), .03, .03, .5, .03, .08, 1, 1, .75)
TROMBONE = Blown((.9, 1, .9, .75, .55, .4, .3, .2, .14, .1), .01, .03, .4, .035, .1, 1, .5, .78, body=(.4, 110, ((620, 250, .9),)), rate=4.6)
FRENCH_HORN = Blown((1, .9, .6, .35, .2, .12, .07, .04), .012, .03, .35, .05, .14, 1, .4, .74, body=(.5, 120, ((420, 200, .8),)), rate=4.8)
TRUMPET = Blown((1, 1, .95, .9, .75, .6, .46, .34, .26, .2, .15, .11), .006, .06, .3, .022, .09, 1, .35, .8, body=(.34, 260, ((1250, 450, 1.5),)), rate=5.4)
# Two reeds on a tube that is as long as its player is tall.
BASSOON = Blown((.55, 1, .95, .7, .5, .4, .3, .22, .17, .13, .1, .08, .06), .012, .06, .12, .025, .06, 1, .4, .88, body=(.34, 90, ((480, 120, 1.7), (1150, 260, .8))), rate=5.2)
# Three who wait on the same bench, with their mouths shut. They nearly agree.
HUMMING = Blown((1, .5, .32, .2, .13, .09, .06, .04), .03, .14, .7, .06, .13, 3, .3, .86, body=(.5, 90, ((290, 130, 1), (1000, 220, .8), (2300, 450, .8))), rate=5.2)
# The bows get slower and slower.
FAREWELL = STRINGS._replace(tires=1.3, release=1.5)

# Who sits on the left and on the right, unless they have the tune: that and the bass are in the middle.
LEFT = [MARIMBA, BELL, STRINGS, VIBRAPHONE, FLUTE, CLARINET, WHISTLE, ACCORDION, MUSIC_BOX, FRENCH_HORN, LOW_PIZZICATO, FELT, VIOLIN]
RIGHT = [PLUCK, UKULELE, PIZZICATO, GLASS, GUITAR, PIANO, CELLO, BASSOON, TROMBONE]
# Who has the roots of the chords, and below which note they lie.
DEEP, LOW = (BASS, TUBA), 36
# Who has one mouth has one note at a time.
ALONE = CLARINET, FLUTE, WHISTLE, TRUMPET, TROMBONE, TUBA, BASSOON


# Whatever has no pitch, and never sounds quite the same: each stroke is one of four takes.
@cache
def shaker(take):
    return shaped(noise(.1, 4500, 2800, take), .015, .08)


@cache
def brush(take):
    """It taps the skin, and then wipes over it."""
    return shaped([value * (exp(-i * 40 / RATE) + .16) for i, value in enumerate(noise(.3, 500, 2300, take))], .004, .2)


@cache
def snap(take):
    """Two fingers."""
    return mix(.12, (0, 1, shaped(noise(.035, 1100, 2600, take), .001, .03)), (.004, .5, tone(1480 + 40 * take, .06, ((1, 1, 90),))))


def skin(low, partials, fades, slap):
    """A drum for hands: `slap` is how much of the hand one hears beside the skin, which is at its tightest in the first moment."""
    @cache
    def hit(take):
        high = low * (1 + .012 * take)
        rings = [value * exp(-i * fades / RATE) for i, value in enumerate(glide(high * 1.12, high, .4, edge=.08))]
        return mix(.45, (0, .8, rings), (0, .5, tone(high, .3, partials)), (0, slap, shaped(noise(.045, 350, 2100, take + 3), .001, .04)))
    return hit


# The same drum in its middle, at its edge, and under a flat hand; and a smaller one.
deep_drum = skin(82, ((1, 1, 11), (1.6, .6, 18), (2.9, .45, 26), (4.1, .3, 34)), 9, .35)
open_drum = skin(196, ((1, 1, 10), (1.5, .5, 16), (2.05, .35, 24), (2.7, .2, 32)), 12, .4)
high_drum = skin(294, ((1, 1, 13), (1.55, .5, 20), (2.1, .3, 28)), 16, .5)
flat_hand = skin(340, ((1, 1, 40), (1.6, .8, 55), (2.3, .5, 70)), 60, 1.6)


@cache
def winds(take):
    """Half a turn of a key in the back of a box: a pawl falls from tooth to tooth, and the spring gets tighter."""
    return mix(.6, *((i * .062 + .004 * (i * take % 3), .5 + .07 * i, tone(930 + 26 * i + 15 * take, .05, ((1, 1, 90), (2.4, .7, 110), (4.3, .4, 140)))) for i in range(7)))


LEFT += brush, snap, shaker, open_drum
RIGHT += high_drum, flat_hand

# What is above their notes, of each as loud as it is: overtones and the noise of a finger or a hammer, or all the time breath, or hair on a string.
EDGES = {PIANO: Edge(.16, .25, 22, 120), PLUCK: Edge(.2, .16, 30, 80), GUITAR: Edge(.1, .06, 22, 70), UKULELE: Edge(.06, .05, 30, 80), PIZZICATO: Edge(.07, .05, 40, 90),
         BASS: Edge(.02, .04, 30, 60), MARIMBA: Edge(.03, .08, 50, 130, 2.7), BELL: Edge(.28, .2, 14, 200, 2.83), GLASS: Edge(.4, .2, 12, 200, 2),
         FELT: Edge(.1, .5, 30, 50), LOW_PIZZICATO: Edge(.04, .05, 40, 80), VIBRAPHONE: Edge(.12, .08, 30, 130, 2.7), MUSIC_BOX: Edge(.1, .08, 18, 180, 2.5)}
BREATHS = {HUMMING: .1, CLARINET: .09, FLUTE: .18, WHISTLE: .09, STRINGS: .35, FAREWELL: .1, ACCORDION: .05, CELLO: .09, VIOLIN: .12, TUBA: .02, TROMBONE: .02, FRENCH_HORN: .015, TRUMPET: .04,
           BASSOON: .12}
WIPES = {shaker: (.5, .1, .25), brush: (.45, .26, .2), snap: (.08, .05, .1), deep_drum: (.05, .04, .05),
         open_drum: (.14, .04, .05), high_drum: (.16, .04, .05), flat_hand: (.45, .05, .04), winds: (.02, .4, .5)}
AIR = 1.6       # how much of it is heard with the notes
BEHIND = .75    # how loud are the notes of whoever accompanies: they leave the tune its place, and are heard by their hands
WHISPER = .68   # of what is told softly
LOUD = -36.8    # each piece as a whole
LAST = 3.4      # seconds of the last chord, at most
SINKS = -10     # decibels: when it is so far below the whole piece, it goes
FADES = .8      # within so many seconds


def above(instrument, names, seconds, dice):
    """The air of what is played: how loud, and its samples."""
    if instrument in WIPES:
        loud, *how = WIPES[instrument]
        return loud, wiped(*how, dice.randrange(9))
    if instrument in BREATHS:
        return BREATHS[instrument], blown(min(3, 2 ** (round(3 * log2(seconds)) / 3)), dice.randrange(6))
    return 1, hand(EDGES[instrument], tuple(names), dice.randrange(2))


def chord(name):
    """"F#m7": its notes within an octave, the root first."""
    root = name[:2] if name[1:2] == '#' else name[0]
    return [(NAMES.index(root) + step) % 12 for step in KINDS[name[len(root):]]]


def moved(tune, steps):
    """So many half tones higher."""
    def higher(found):
        number = NAMES.index(found[1]) + steps
        return f'{NAMES[number % 12]}{int(found[2]) + number // 12}'
    return re.sub(r'([A-G]#?)(\d)', higher, tune)


def moved_chords(chords, steps):
    return re.sub('[A-G]#?', lambda found: NAMES[(NAMES.index(found[0]) + steps) % 12], chords)


def turned(text, *bars):
    """The same chords or tune, with other bars at their end: they lead elsewhere."""
    return '|'.join(text.split('|')[:-len(bars)] + list(bars))


def between(text, first, *bars):
    """The same with other bars from the first one on, counted from 1."""
    whole = text.split('|')
    return '|'.join(whole[:first - 1] + list(bars) + whole[first - 1 + len(bars):])


def ladder(name, lowest):
    """The notes of a chord from a lowest one upwards."""
    tones = chord(name)
    return [f'{NAMES[number % 12]}{number // 12}' for number in range(lowest, lowest + 40) if number % 12 in tones]


def notes(text, bars=None):
    """(eighth, how many eighths it lasts, names) of a line: "-" lets a note go on, "." ends it, "C4+E4" is two at once. What is shorter than
    the part begins anew."""
    found, lines = [], text.split('|')
    bars = bars or len(lines)
    for bar in range(bars):
        words = lines[bar % len(lines)].split()
        for i, word in enumerate(words):
            step = (bar + i / len(words)) * STEPS
            if found and found[-1][1] is None and word != '-':
                found[-1][1] = step - found[-1][0]
            if word not in '-.':
                found.append([step, None, word.split('+')])
    if found and found[-1][1] is None:
        found[-1][1] = bars * STEPS - found[-1][0]
    return found


def height(names):
    """Of a note, in half tones. What has no pitch is as high as any other."""
    return 0 if names == ['x'] else NAMES.index(names[-1][:-1]) + 12 * int(names[-1][-1])


def moving(pattern, chords):
    """The steps of a bar. What is held when the chord changes is struck again."""
    steps = pattern.split()
    for change in range(len(steps) // chords, len(steps), len(steps) // chords):
        held = [step for step in steps[:change] if step != '-'][-1:]
        if steps[change] == '-' and held != ['.']:
            steps[change:change + 1] = held
    return steps


def accompaniment(chords, pattern, lowest):
    """The numbers of the pattern are rungs of each bar's chord; "C/G" changes it in the middle of the bar, and whoever holds the first one moves on.
    A pattern may have several bars."""
    bars, patterns = [], pattern.split('|')
    for bar, names in enumerate(bar.strip().split('/') for bar in chords.split('|')):
        steps = moving(patterns[bar % len(patterns)], len(names))
        rungs = [ladder(name, lowest) for name in names]
        bars.append(' '.join(step if step in '-.' else '+'.join(rungs[i * len(names) // len(steps)][int(rung) - 1] for rung in step.split('+'))
                             for i, step in enumerate(steps)))
    return '|'.join(bars)


def roots(chords, pattern, lowest=21):
    """A bass: 1 is the root of the chord, 3 and 5 its third and fifth, and "<" leads to the next root from beside it. Each chord begins with its root.
    It walks the shortest way."""
    bars, patterns = [bar.strip().split('/') for bar in chords.split('|')], pattern.split('|')
    line, last = [], lowest + 5

    def nearest(tone):
        return min(range(lowest + (tone - lowest) % 12, lowest + 18, 12), key=lambda number: abs(number - last))

    for bar, names in enumerate(bars):
        steps, played = patterns[bar % len(patterns)].split(), []
        for i, step in enumerate(steps):
            here = i * len(names) // len(steps)
            if here and i == len(steps) // 2:
                step = '1'
            root, third, fifth, *_ = chord(names[here])
            after = chord(names[here + 1] if here + 1 < len(names) else bars[(bar + 1) % len(bars)][0])[0]
            if step == '<' and after == root:
                step = '5'
            if step == '<':
                # From above it steps down, from below it leans in, and nothing is said twice.
                home = nearest(after)
                last = next(home + way for way in ((2, 1, -1) if last > home else (-1, 1, 2)) if home + way != last and home + way >= lowest
                            and (way < 2 or (home + way) % 12 in chord(names[here])))
            elif step in '135':
                last = nearest({'1': root, '3': third, '5': fifth}[step])
            played.append(step if step in '-.' else f'{NAMES[last % 12]}{last // 12}')
        line.append(' '.join(played))
    return '|'.join(line)


def below(chords, tune):
    """A second voice, a third or a sixth below: it moves on while the tune holds, and holds while the tune passes by what isn't in the chord."""
    bars, every = [bar.split() for bar in tune.split('|')], [bar.strip().split('/') for bar in chords.split('|')]
    steps = [(word, chord(names[i * len(names) // len(bar)])) for bar, names in zip(bars, every * len(bars)) for i, word in enumerate(bar)]
    sung, last, over = [], None, None

    def nearest(tones, *lower):
        return min((over - step for step in lower if (over - step) % 12 in tones), key=lambda note: abs(note - (last or over - 4)), default=None)

    for i, (word, tones) in enumerate(steps):
        note = None
        if word not in '-.':
            over, began = height([word]), i
            passes = last and over % 12 not in tones and 3 <= over - last <= 9 and last % 12 in tones
            note = None if passes else nearest(tones, 3, 4, 8, 9) or nearest(tones, 5, 6, 7, 10)
        elif last and word == '-' and i - began == 2 and steps[i + 1:i + 2] and steps[i + 1][0] == '-':
            note = nearest([tone for tone in tones if tone != last % 12], 3, 4, 5, 7, 8, 9)
        last = note or last
        sung.append(f'{NAMES[note % 12]}{note // 12}' if note else '.' if word == '.' else '-')
    return '|'.join(' '.join(sung.pop(0) for _ in bar) for bar in bars)


def shared(tune):
    """Two take turns: in each second bar, the other one has the last word."""
    first, second = [], []
    for i, bar in enumerate(bar.split() for bar in tune.split('|')):
        half, rest = len(bar) // 2 if i % 2 else len(bar), ['.'] * len(bar)
        first.append(' '.join(bar[:half] + rest[half:]))
        second.append(' '.join(rest[:half] + bar[half:]))
    return '|'.join(first), '|'.join(second)


def apart(chords, bass, tune):
    """Where a bass would go the tune's way, octaves below, it has the third of the chord instead."""
    every, told, before, bars = [bar.strip().split('/') for bar in chords.split('|')], notes(tune, bass.count('|') + 1), None, []
    for number, (names, bar) in enumerate(zip(every, bass.split('|'))):
        words = bar.split()
        for i, word in enumerate(words):
            place = STEPS * (number + i / len(words))
            above = next((height(names) for start, long, names in told if start <= place < start + long), None)
            if word in '-.' or above is None:
                continue
            here = height([word])
            if before and (above - here) % 12 == (before[0] - before[1]) % 12 == 0 and (above - before[0]) * (here - before[1]) > 0:
                third = chord(names[i * len(names) // len(words)])[1]
                here += (third - here + 4) % 12 - 4
                words[i] = f'{NAMES[here % 12]}{here // 12}'
            before = above, here
        bars.append(' '.join(words))
    return '|'.join(bars)


def part(chords, *lines, up=0):
    """Who plays over these chords, the tune first: (instrument, loudness, notes). Rungs of the chords may stand for notes: with the lowest one as
    a fourth, or as a bass has them. All of it is played `up` so many half tones."""
    chords = moved_chords(chords, up)
    _, _, tune, *lowest = lines[0]
    tune = accompaniment(chords, tune, *lowest) if lowest else moved(tune, up)

    def written(instrument, text, lowest=None):
        if lowest:
            return accompaniment(chords, text, lowest)
        if not re.fullmatch('[135<.| -]+', text):
            return moved(text, up)
        # Below E, a guitar has no string.
        return apart(chords, roots(chords, text, 21 if instrument in DEEP else 28), tune)

    return chords, *((instrument, loud, written(instrument, *text)) for instrument, loud, *text in lines)


def keys(bar, parts):
    """Where a piece moves to another key: (seconds, half tones above C). Of four bars, it is the scale that holds most of their notes."""
    found, start = [], 0
    for chords in (one if isinstance(one, str) else one[0] for one in parts):
        bars = [[set(chord(name)) for name in names.strip().split('/')] for names in chords.split('|')]
        for four in (bars[i:i + 4] for i in range(0, len(bars), 4)):
            def fits(key):
                scale = {(key + tone) % 12 for tone in (0, 2, 4, 5, 7, 9, 11)}
                home = {key, (key + 4) % 12, (key + 7) % 12}
                # Where two would do, it stays where it is, or is where somebody comes home.
                return (sum(len(tones & scale) / len(tones) / len(names) for names in four for tones in names) + .1 * sum(home <= tones for names in four for tones in names)
                        + .15 * (bool(found) and found[-1][1] == key))
            key = max(range(12), key=fits)
            if not found or found[-1][1] != key:
                found.append((start, key))
            start += len(four) * bar
    return found


def last_chord(name, lines):
    """Whoever had the tune takes the shortest way home, and each of the others holds something of the chord."""
    (lead, loud, tune), *others = lines
    before = height(notes(tune)[-1][2])
    home = min((before + step for step in range(-4, 5) if (before + step) % 12 in chord(name)[:3]), key=lambda note: abs(note - before + .1))
    held = [(lead, loud, f'{NAMES[home % 12]}{home // 12} - - - - - . .')]
    for instrument, loud, text in others:
        heard = [height(names[:1]) for *_, names in notes(text)]
        if not heard or callable(instrument):
            continue
        if min(heard) < LOW:
            held.append((instrument, loud, roots(name, '1 - - - - - - -', 21 if instrument in DEEP else 28)))
        elif instrument in ALONE:
            # The first has the third of the chord, or nobody would know whether it was a happy one.
            high = min(heard) + (chord(name)[2 - len(held) % 2] - min(heard)) % 12
            held.append((instrument, loud, f'{NAMES[high % 12]}{high // 12} - - - - - - -'))
        else:
            held.append((instrument, loud * .8, accompaniment(name, ('2+4', '1+2+3')[len(held) % 2] + ' - - - - - - -', min(heard))))
    return name, *((FAREWELL if instrument == STRINGS else instrument, *how) for instrument, *how in held)


@cache
def gentle(instrument, times):
    """The same, played softly, or very softly: what is high comes last, and goes first."""
    if not times:
        return instrument
    if isinstance(instrument, Blown):
        return instrument._replace(partials=tuple(loud * .84 ** (times * number) for number, loud in enumerate(instrument.partials)))
    if isinstance(instrument, Plucked):
        return instrument._replace(soft=instrument.soft + 2 * times)
    knock, *where = instrument.mallet
    return instrument._replace(partials=tuple((high, loud / high ** (.4 * times), fade) for high, loud, fade in instrument.partials), mallet=(knock * .6 ** times, *where))


@cache
def again(instrument, take):
    """Nobody plays a note twice: breath comes in from further below, a finger or a mallet falls beside where it fell."""
    more = (1, .6, 1.4)[take]
    if isinstance(instrument, Blown):
        return instrument._replace(scoop=instrument.scoop * more, rate=instrument.rate * (1, 1.08, .92)[take], attack=instrument.attack * (1, .8, 1.25)[take])
    if isinstance(instrument, Plucked):
        return instrument._replace(finger=instrument.finger * (1, .88, 1.12)[take])
    first, *others = instrument.partials
    knock, *where = instrument.mallet
    # No bar and no bell is the same all over: its lowest tone is two that nearly agree, and one of them lasts.
    _, loud, fade = first
    pair = ((1.0017, .3 * loud, .75 * fade),) if others[0][0] > 1.1 else ()
    return instrument._replace(partials=(first, *pair, *((times, loud * (more if number % 2 else 1 / more) ** .6, fade) for number, (times, loud, fade) in enumerate(others))),
                               mallet=(knock * more, *where))


class Played(dict):
    """(instrument, take, seconds, names) -> what it sounds like: each take of a note is made once."""

    def __missing__(self, key):
        instrument, take, seconds, *names = key
        if len(names) == 1:
            # A bar or a piano's string has its pitch; who blows or stops a string looks for it.
            cents = 0 if isinstance(instrument, Instrument) else (0, 4, -4)[take]
            self[key] = tone(pitch(names[0]) * 2 ** (cents / 1200), seconds, again(instrument, take))
        else:
            # A hand doesn't fall on all strings at once.
            self[key] = mix(seconds, *((i * .011, 1, self[instrument, take, seconds, name]) for i, name in enumerate(names)))
        return self[key]


def sung(played):
    """How loud each note of a line is beside the others: a phrase swells and sinks, its last note is let go, and who leaps up leans on where they land."""
    phrases = [[]]
    for note, after in zip(played, [*played[1:], None]):
        phrases[-1].append(height(note[2]))
        # A hole of one eighth is a short note, and one of two a breath.
        if after and after[0] - note[0] - note[1] >= 2:
            phrases.append([])
    return [(.86 + .24 * sin(pi * (i + 1) / (len(phrase) + 1)) if len(phrase) > 2 else 1) * (.84 if i == len(phrase) - 1 > 0 else 1)
            * (1.1 if i and here - phrase[i - 1] > 4 else 1) for phrase in phrases for i, here in enumerate(phrase)]


def farewell(sides):
    """Where a piece is over: soon after its last chord has sunk below all else, as nobody waits for what can't be heard. Then the house has the word."""
    step = RATE // 20
    powers = [sum(value * value for side in sides for value in side[i:i + step]) for i in range(0, len(sides[0]), step)]
    heard = sum(powers) / len(powers) * 10 ** (SINKS / 10)
    return min(len(sides[0]), max(i for i, power in enumerate(powers) if power > heard) * step + int(FADES * RATE))


def makes_room(side):
    """Around 900 Hz, where most of what the player hears with it has its voice, the band is 3 decibels softer."""
    turn, wide = 2 * pi * 900 / RATE, sin(2 * pi * 900 / RATE) / 1.6
    less = 10 ** (-3 / 40)
    whole = 1 + wide / less
    b0, b1, b2, a2 = (1 + wide * less) / whole, -2 * cos(turn) / whole, (1 - wide * less) / whole, (1 - wide / less) / whole
    out, one, two = array('d', side), 0.0, 0.0
    for i, value in enumerate(side):
        out[i] = heard = b0 * value + one
        one, two = b1 * (value - heard) + two, b2 * value - a2 * heard
    return out


def piece(bar, parts, seed=1, swing=0., free=.12, loud=LOUD, softly=None, beside={}):
    """`parts`: chords, and lines of (instrument, loudness, text), the tune first. An instrument without pitch is a function, and "x" one stroke.
    A chord alone is the end: whoever had the tune comes home, it rings, and nothing follows. What has none is played around and around.

    `bar` is how many seconds one takes, and `swing` by how much of an eighth every second one is late. By `free` eighths the band leans on the
    first two of four bars. The part with the number `softly` is told behind a hand, and grows in its last two bars. `beside` is what else is heard in the room, on the left (-1), in the middle and on the right: when, how loud, samples.
    """
    dice, known, airs, start = random.Random(seed), Played(), ([], []), 0
    seats = {seat: [*beside.get(seat, ())] for seat in (0, -1, 1)}
    for number, chords_and_lines in enumerate(parts):
        eighth = bar / STEPS
        if isinstance(chords_and_lines, str):
            chords_and_lines = last_chord(chords_and_lines, parts[-2][1:])
            eighth = (LAST if not beside else 2.25) / STEPS
        chords, *lines = chords_and_lines
        bars = len(chords.split('|'))

        # Before the last chord nobody is in a hurry, but who keeps step, or if a picture waits.
        lingers = number == len(parts) - 2 and isinstance(parts[-1], str) and not beside and min(1, 8 * free)

        def at(place):
            return start + eighth * (place + free * sin(pi * place / STEPS / 2) + lingers * max(0, place / STEPS - bars + 1.5) ** 2)

        def told(place):
            return 1 if number != softly else WHISPER + (1 - WHISPER) * max(0, place / STEPS - bars + 2) / 2

        for line, (instrument, strength, text) in enumerate(lines):
            seat = line and (instrument in RIGHT) - (instrument in LEFT)
            notes_of_it = BEHIND if seat and not callable(instrument) else 1
            played = notes(text, bars)
            middle = sum(height(names) for *_, names in played) / max(1, len(played))
            # Nobody plays like a clock. Each hand hurries and dawdles in its own way.
            behind, takes = dice.uniform(0, .01), Counter()
            # Of two who play together, nobody hears it.
            differ = 1 if isinstance(instrument, Blown) and instrument.players > 1 else 3
            for (place, length, names), sings in zip(played, sung(played)):
                # The first of a bar is a little louder. Four bars are one breath, a line that climbs gets louder, and a piece has its great moment after
                # two thirds.
                late, waits = (swing if where % 2 == 1 else 0 for where in (place, place + length))
                hard = (dice.uniform(.8, .98) * sings * (1.12 if place % STEPS == 0 else .88 if late else 1) * (.84 + .3 * sin(pi * (place / STEPS % 4) / 4))
                        * 2 ** ((height(names) - middle) / 30) * (.88 + .2 * sin(pi * ((number + place / STEPS / bars) / len(parts)) ** 1.7)) * told(place))
                when, lasts = at(place) + late * eighth + behind, at(place + length) - at(place) + (waits - late) * eighth
                behind = .7 * behind + dice.uniform(0, .0045)
                if callable(instrument):
                    heard = instrument(dice.randrange(4))
                else:
                    # Breath goes on until the next note is there, and what was struck rings on a little.
                    rings = instrument.release * .7 if isinstance(instrument, Blown) else instrument.release + .12
                    # A long note does for the shorter ones, and fewer have to be made.
                    heard = known[gentle(instrument, (hard < .82) + (hard < .62)), takes[*names] % differ, 2 ** (ceil(3 * log2(lasts + rings)) / 3), *names]
                    takes[*names] += 1
                    heard = shaped(heard[:int((lasts + rings) * RATE)], 0, min(instrument.release, (lasts + rings) / 2))
                seats[seat].append((when, notes_of_it * strength * hard, heard))
                # It gets brighter faster than it gets louder. What sits at a side gets to the other ear by way of the walls.
                share, air = above(instrument, names, lasts, dice)
                for ear in {-1: airs[:1], 0: airs, 1: airs[1:]}[seat]:
                    ear.append((2 * when, (2 if seat else 1) * share * strength * hard ** 2.5, air))
        start = at(bars * STEPS)
    around = not isinstance(parts[-1], str)
    if not around:
        start += .4 if beside else 1
    middle, left, right = (mix(start, *played, around=around) for played in seats.values())
    sides = in_a_room(*(by_parts(lambda *parts: [both + 1.8 * near + .2 * far for both, near, far in zip(*parts)], middle, *ears)
                        for ears in ((left, right), (right, left))), share=.3, hall=3, around=around)
    airs = [mix(2 * start, *played, around=around) for played in airs]
    if not around and not beside:
        end = farewell(sides)
        sides, airs = [shaped(side[:end], 0, FADES) for side in sides], [shaped(air[:2 * end], 0, 2 * FADES) for air in airs]
    return under_air([makes_room(side) for side in sides], airs, 10 ** ((loud - loudness(halved(sides), RATE // 2, throughout=True)) / 20), AIR)
