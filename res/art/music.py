"""The music. Each piece is a few parts of eight bars, with chords, an accompaniment made of them, and a tune.

It plays for as long as somebody plays, so nothing in it demands to be heard: no part comes twice in the same clothes,
and every tune leaves room to breathe: now the band hurries, now one plays alone and takes the time. A piece begins softly,
has its great moment after two thirds, and rings out; before the next one the game lets the house be heard. What the player hears
with it (sounds.py) has its notes in C, so no tune stays long where C is out of place.
"""
import random
import re
from collections import Counter
from functools import cache
from math import ceil, exp, log2, pi, sin

from air import FINE, Edge, blown, hand, under_air, wiped
from studio.easel import sound, text
from studio.tones import (BASS, BELL, CLARINET, FLUTE, MARIMBA, NOTES, PIANO, PIZZICATO, PLUCK, RATE, STRINGS, WHISTLE, Blown, Instrument, Plucked, by_parts, halved,
                          in_a_room, loudness, mix, noise, pitch, shaped, tone)

NAMES = list(NOTES)
KINDS = {'': (0, 4, 7), 'm': (0, 3, 7), '6': (0, 4, 7, 9), '69': (0, 4, 7, 9, 2), 'm6': (0, 3, 7, 9), '7': (0, 4, 7, 10), 'm7': (0, 3, 7, 10), 'maj7': (0, 4, 7, 11),
         'sus': (0, 5, 7), 'dim': (0, 3, 6, 9)}
STEPS = 8      # a bar's eighths

GLASS = Instrument(((1, .6, 2.6), (2, .5, 3.5), (3, .16, 7), (4, .08, 11)), .008)

# Who plays alone lets the strings ring.
GRAND = PIANO._replace(partials=tuple((times, loud, fade * .55) for times, loud, fade in PIANO.partials), release=.9)
GUITAR = PLUCK._replace(rings=9, release=.9)
# More air than tone.
BREEZE = FLUTE._replace(breath=.063)
# The bows get slower and slower.
FAREWELL = STRINGS._replace(tires=1.3, release=1.5)

# Who sits on the left and on the right. The bass and who has the tune are in the middle.
LEFT, RIGHT = [MARIMBA, BELL, STRINGS], [PLUCK, PIZZICATO, GLASS]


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


LEFT += brush, snap
RIGHT += shaker,

# What is above their notes, of each as loud as it is: overtones and the noise of a finger or a hammer, or all the time breath, or hair on a string.
EDGES = {PIANO: Edge(.16, .25, 22, 120), GRAND: Edge(.2, .3, 16, 100), PLUCK: Edge(.5, .4, 28, 70), GUITAR: Edge(.2, .12, 20, 60), PIZZICATO: Edge(.07, .05, 40, 90),
         BASS: Edge(.02, .04, 30, 60), MARIMBA: Edge(.03, .08, 50, 130, 2.7), BELL: Edge(.5, .2, 14, 200, 2.83), GLASS: Edge(.6, .2, 12, 200, 2)}
BREATHS = {CLARINET: .06, FLUTE: .14, BREEZE: .18, WHISTLE: .12, STRINGS: .5, FAREWELL: .15}
WIPES = {shaker: (.5, .1, .25), brush: (.45, .26, .2), snap: (.08, .05, .1)}
AIR = -16.5       # decibels below the notes
LOUD = -38.8    # each piece as a whole
LAST = 1.7      # how slow the last chord is: it rings until one doesn't know whether it still does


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


def ladder(name, lowest):
    """The notes of a chord from a lowest one upwards."""
    tones = chord(name)
    return [f'{NAMES[number % 12]}{number // 12}' for number in range(lowest, lowest + 40) if number % 12 in tones]


def notes(text, bars):
    """(eighth, how many eighths it lasts, names) of a line: "-" lets a note go on, "." ends it, "C4+E4" is two at once."""
    found = []
    for bar, words in enumerate(line.split() for line in text.split('|')):
        for i, word in enumerate(words):
            step = (bar % bars + i / len(words)) * STEPS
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


def roots(chords, pattern, lowest=21, walks=True):
    """A bass: 1 is the root of the chord, 3 and 5 its third and fifth, and "<" leads to the next root from beside it. Each chord begins with its root.
    It `walks` the shortest way; the left hand of who plays alone has all notes above the root."""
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
                last = next(home + way for way in ((2, 1) if last > home else (-1, 1, 2)) if home + way != last and home + way >= lowest
                            and (way < 2 or (home + way) % 12 in chord(names[here])))
            elif step in '135':
                tone, below = {'1': root, '3': third, '5': fifth}[step], lowest + (root - lowest) % 12
                last = nearest(tone) if walks else below + (tone - below) % 12
            played.append(step if step in '-.' else f'{NAMES[last % 12]}{last // 12}')
        line.append(' '.join(played))
    return '|'.join(line)


def keys(step, parts):
    """Where a piece moves to another key: (seconds, half tones above C). Of four bars, it is the scale that holds most of their notes."""
    found, start = [], 0
    for part in parts:
        slow, chords = (LAST, part) if isinstance(part, str) else part[:2]
        bars = [[set(chord(name)) for name in bar.strip().split('/')] for bar in chords.split('|')]
        for four in (bars[i:i + 4] for i in range(0, len(bars), 4)):
            def fits(key):
                scale = {(key + tone) % 12 for tone in (0, 2, 4, 5, 7, 9, 11)}
                home = {key, (key + 4) % 12, (key + 7) % 12}
                # Where two would do, it stays where it is, or is where somebody comes home.
                return (sum(len(tones & scale) / len(tones) / len(bar) for bar in four for tones in bar) + .1 * sum(home <= tones for bar in four for tones in bar)
                        + .15 * (bool(found) and found[-1][1] == key))
            key = max(range(12), key=fits)
            if not found or found[-1][1] != key:
                found.append((start, key))
            start += len(four) * STEPS * step * slow
    return found


def last_chord(name, tune, who):
    """The tune takes the shortest way home. Not always the same hands play the rest."""
    def held(rungs, lowest=43):
        return accompaniment(name, rungs + ' - - - - - - -', lowest)
    instrument, loud, text = tune
    before = height(notes(text, 99)[-1][2])
    home = min((before + step for step in range(-4, 5) if (before + step) % 12 in chord(name)[:3]), key=lambda note: abs(note - before + .1))
    hands = [[(GRAND, .16, held('2+4+6')), (BELL, .04, held('10', 48))], [(GUITAR, .3, held('3+5+7+8', 47)), (FAREWELL, .06, held('2+4+6'))],
             [(GRAND, .1, held('2+4')), (GLASS, .06, held('6+8', 48)), (FAREWELL, .05, held('2+4+6'))]]
    return (instrument, loud, f'{NAMES[home % 12]}{home // 12} - - - - - . .'), *hands[who % 3], (BASS, .36, roots(name, '1 - - - - - - -'))


@cache
def gentle(instrument):
    """The same, played softly: what is high comes last, and goes first."""
    if isinstance(instrument, Blown):
        return instrument._replace(partials=tuple(loud * .84 ** number for number, loud in enumerate(instrument.partials)))
    if isinstance(instrument, Plucked):
        return instrument._replace(soft=instrument.soft + 2)
    knock, *where = instrument.mallet
    return instrument._replace(partials=tuple((times, loud / times ** .4, fade) for times, loud, fade in instrument.partials), mallet=(knock * .6, *where))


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
    return instrument._replace(partials=(first, *((times, loud * (more if number % 2 else 1 / more) ** .6, fade) for number, (times, loud, fade) in enumerate(others))),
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


def piece(step, parts, seed=1, swing=0., loud=LOUD, beside={}):
    """`parts`: how slow, chords, and lines of (instrument, loudness, text). An instrument without pitch is a function, and "x" one stroke.
    A chord alone is the end: whoever had the tune comes home, it rings, and nothing follows. What has none is played around and around.

    `step` is how long an eighth takes, and `swing` by how much of it every second one is late. `beside` is what else is heard in the
    room, on the left (-1), in the middle and on the right: when, how loud, samples.
    """
    dice, known, airs, start = random.Random(seed), Played(), ([], []), 0
    seats = {seat: [*beside.get(seat, ())] for seat in (0, -1, 1)}
    for number, part in enumerate(parts):
        if isinstance(part, str):
            part = 1.35 if beside else LAST, part, *last_chord(part, parts[-2][2], seed)
        slow, chords, *lines = part
        bars, eighth = len(chords.split('|')), step * slow

        # Before the last chord nobody is in a hurry, if no picture waits.
        lingers = number == len(parts) - 2 and isinstance(parts[-1], str) and not beside

        def at(place):
            """The band leans on the first two of four bars, and who has time lingers there."""
            return start + eighth * (place + (.12 + max(0, slow - 1) * 2) * sin(pi * place / STEPS / 2) + lingers * max(0, place / STEPS - bars + 1.5) ** 2)

        for instrument, strength, text in lines:
            seat = (instrument in RIGHT) - (instrument in LEFT)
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
                        * 2 ** ((height(names) - middle) / 30) * (.8 + .35 * sin(pi * ((number + place / STEPS / bars) / len(parts)) ** 1.7)))
                when, lasts = at(place) + late * eighth + behind, at(place + length) - at(place) + (waits - late) * eighth
                behind = .7 * behind + dice.uniform(0, .0045)
                if callable(instrument):
                    heard = instrument(dice.randrange(4))
                else:
                    # Breath goes on until the next note is there, and what was struck rings on a little.
                    rings = instrument.release * .7 if isinstance(instrument, Blown) else instrument.release + .12
                    # A long note does for the shorter ones, and fewer have to be made.
                    heard = known[instrument if hard > .82 else gentle(instrument), takes[*names] % differ, 2 ** (ceil(3 * log2(lasts + rings)) / 3), *names]
                    takes[*names] += 1
                    heard = shaped(heard[:int((lasts + rings) * RATE)], 0, min(instrument.release, (lasts + rings) / 2))
                seats[seat].append((when, strength * hard, heard))
                # It gets brighter faster than it gets louder. What sits at a side gets to the other ear by way of the walls.
                share, air = above(instrument, names, lasts, dice)
                for ear in {-1: airs[:1], 0: airs, 1: airs[1:]}[seat]:
                    ear.append((2 * when, (2 if seat else 1) * share * strength * hard ** 2.5, air))
        start = at(bars * STEPS)
    around = not isinstance(parts[-1], str)
    if not around:
        start += .4 if beside else 1
    middle, left, right = (mix(start, *played, around=around) for played in seats.values())
    sides = in_a_room(*(by_parts(lambda *parts: [both + 1.85 * near + .15 * far for both, near, far in zip(*parts)], middle, *ears)
                        for ears in ((left, right), (right, left))), share=.3, hall=3, around=around)
    airs = [mix(2 * start, *played, around=around) for played in airs]
    return under_air(sides, airs, 10 ** ((loud - loudness(halved(sides), RATE // 2, throughout=True)) / 20), AIR)


# The tune of the house: somebody jumps up to ask, asks again and sees a little more each time, and comes down by steps. Its first four notes come
# back in others: half asleep, or one higher each time because nobody listens. What answers it takes the last three, and goes home.
HOME = 'C6|C#dim|Dm7|G7|Em7|A7|Dm7/G7|C6'
ASKS = ('G4 . E5 G5 - E5 . . | G4 . E5 F5 - E5 C#5 . | D5 - E5 F5 - A5 . . | G5 - F5 E5 D5 - . . |'
        'G4 . E5 G5 - E5 . . | G4 . E5 G5 - A5 . . | C6 - B5 A5 G5 - F5 D5 | E5 - . G4 . C5 . .')
# Whoever knows it sings along below.
SECOND = ('E4 . C5 E5 - C5 . . | E4 . C#5 D5 - C#5 A#4 . | A4 - C5 D5 - F5 . . | B4 - D5 C5 B4 - . . |'
          'E4 . B4 E5 - B4 . . | E4 . C#5 E5 - C#5 . . | A5 - G5 F5 D5 - D5 B4 | C5 - . E4 . G4 . .')
ANSWER = 'C6|E7|Am7|C7|F6|Fm6|C6/A7|Dm7/G7'
TELLS = ('E5 . G5 E5 - C5 . . | D5 . F5 D5 - B4 . . | C5 . E5 D5 - C5 . . | A#4 - - - C5 - D5 E5 |'
         'F5 . A5 G5 - F5 . . | F5 . G#5 G5 - F5 . . | E5 . G5 C6 A5 - G5 E5 | F5 - E5 D5 - B4 . .')

# What the hands do: two to a bar, the off beats, a bass that walks. Four bars are never four times the same.
CHOPS = '. . 2+3+4 . . . 2+3+4 .|. . 2+3+4 . . . 2+3+4 .|. . 2+3+4 . . 3 2+4 .|. . 2+3+4 . 3+4 . . 3'
STRUMS = '. . 2+3+4 . . 3+4 2+3+4 .|. . 2+3+4 3 . 3+4 2+3+4 .|. . 2+3+4 . . 3+4 2+3+4 .|. 3 2+3+4 . 2+3 3+4 . 4'
SKIPS = '1 . 3 . 2 . 4 3|1 . 3 . 4 . 3 .|1 . 3 . 2 . 4 5|. 4 3 . 5 . 4 3'
TWO = '1 - - . 5 - - .|1 - - . 5 - < .|1 - - 5 3 - - .|1 - 3 . 5 - < .'
WALK, STAND = '1 - 3 - 5 - < -|1 - 5 - 3 - < -|1 - 3 - 5 - 3 <|1 - - 3 5 - < -', '1 - - - - - - -'


def beat(usual, other, turns):
    """Eight bars of a drummer who listens to the others, and leads them on at the end of each four."""
    return '|'.join([usual, other, usual, turns, usual, other, other, turns])


def echo(chords, tune, instrument=PIZZICATO, loud=.5):
    """Somebody else has the last word in every second bar, and each time another one, if whoever has the tune takes a breath there."""
    words = '. . . . . . 6 7', '. . . . . . . . . 6 7 8', '. . . . . . 8 6', '. . . . . . . . . 8 7 6'
    breathes = [bar.split()[-2:] == ['.', '.'] for bar in tune.split('|')]
    return instrument, loud, accompaniment(chords, '|'.join(words[i // 2 % 4] if i % 2 and here else '. .' for i, here in enumerate(breathes)), 48)


TAPS = beat('. . x . . . x .', '. . x . . . x x', '. . x . x . x x')


def day():
    """The house's day, in ten pieces that the game plays in any order. The player hears them all evening.

    Each sets out in one key and comes home in another. A last chord rings, and has a note or more in common with whatever may follow. A tune sets
    out with a leap, gets an answer, has its highest note once and near its end, and lands; on the way it leans on what isn't in the chord yet.
    """
    over, out = 'F6|G7|Em7|Am7|Dm7|G7|C6|C7', 'F6|G7|Em7|Am7|Dm7|G7|C6|Dm7/G7'
    sky = ('E5 - F5 - A5 - - G5 | F5 - - D5 - - . . | D5 - E5 - G5 - - F5 | E5 - - C5 - - . . |'
           'C5 - D5 - F5 - - E5 | D5 - G5 - A5 - B5 - | C6 - - B5 A5 - G5 - | F5 - E5 - D5 - . .')
    beneath = ('C5 - - - A4 - - - | B4 - - - - - C5 - | B4 - - - G4 - - - | A4 - - - - - B4 - |'
               'A4 - - - F4 - - - | G4 - - - B4 - D5 - | E5 - - - C5 - - - | A4 - - - B4 - . .')
    garden = 'F6|Dm7|Gm7|C7|F6|D7|Gm7/C7|F6'
    sunny = ('F5 . C5 D5 - F5 A5 . | G5 - F5 - D5 - . . | G5 . D5 F5 - G5 A#5 . | A5 - G5 - E5 - . . |'
             'F5 . C5 D5 - F5 A5 . | A5 - F#5 - D5 - E5 F#5 | G5 - A#5 D6 - C6 A#5 G5 | F5 - . C5 . F5 . .')
    peeps = 'F5 . C5 D5 - . . . | F#5 . C5 D5 - . . . | G5 . D5 F5 - G5 E5 C5 | F5 - . . . . . .'
    # In the waiting room, everybody says it three times, and a little louder than the one before.
    queue = 'F6|F6|Gm7|C7|Am7|D7|Gm7/C7|F6/D7'
    argues = ('C5 C5 . C5 A5 - F5 . | G5 - E5 D5 C5 - . . | D5 D5 . D5 A#5 - G5 . | A5 - G5 E5 C5 - . . |'
              'E5 E5 . E5 C6 - A5 . | . F#5 A5 - C6 - A5 C6 | D6 - A#5 G5 A5 - G5 E5 | F5 - . C5 F#5 - . .')
    # On tiptoe, past the door of the senior doctor.
    night = 'Am7|D7|Am7|D7|F6|C6|Dm7|G7'
    creeps = ('A4 . C5 B4 . E5 . . | D5 . C5 A4 . F#4 . . | A4 . C5 B4 . G5 . . | F#5 . E5 D5 . C5 . . |'
              'C5 . E5 D5 . A5 . . | G5 . F5 E5 . C5 . . | F5 . A5 C6 - - B5 A5 | G5 . F5 D5 . B4 . .')
    # The tune of the house, half asleep.
    song = 'C6|Em7|Am7|G|F6|C|Dm7|G7'
    low = ('G4 - - - E5 - - - | - - D5 - B4 - . . | A4 - - - E5 - - - | - - D5 - B4 - G4 - |'
           'A4 - - - F5 - - - | - - E5 - D5 - C5 - | D5 - F5 - A5 - G5 - | F5 - E5 - D5 - . .')
    breath = 'Fmaj7|Em7|Dm7|C6|Fmaj7|Em7|Dm7|G7'
    hums = ('A4 - - - E5 - - - | - - D5 - B4 - . . | F4 - - - C5 - - - | - - A4 - G4 - . . |'
            'A4 - - - E5 - G5 - | - - D5 - B4 - . . | A4 - D5 - F5 - A5 - | G5 - F5 - D5 - . .')
    # Down the corridor with a lamp; whoever comes along sings the other voice.
    hall = 'Am7|Em7|F6|C6|Dm7|Am7|F6|G7'
    lamp = ('A4 E5 - D5 C5 - A4 - | B4 - - C5 D5 - . . | F4 C5 - B4 A4 - F4 - | - - E4 G4 C5 - . . |'
            'D5 - - C5 D5 - F5 - | - - E5 D5 C5 - A4 - | C5 - F5 - A5 - - G5 | F5 - E5 - D5 - . .')
    along = ('. . . . . . . . | . . . . . G4 A4 B4 | A4 - - G4 F4 - . . | . . . . . E4 F4 G4 |'
             'F4 - - E4 F4 - A4 - | - - G4 F4 E4 - . . | A4 - - - C5 - - - | D5 - C5 - B4 - . .')
    # From the terrace one sees far: sixteen bars in one breath, and no hurry to come home.
    terrace, home = 'F6|Fm6|Em7|A7|Dm7|G7|C6|C7', 'F6|Fm6|C6|A7|Dm7|G7|C6|Dm7/G7'
    far = ('A4 C5 F5 - - - E5 D5 | F5 - - D5 C5 - . . | B4 E5 G5 - - - F5 E5 | C#5 - - D5 E5 - . . |'
           'A4 D5 A5 - - - G5 F5 | B5 - - A5 G5 - . . | G4 C5 E5 - - - D5 C5 | A#4 - - C5 D5 - E5 -')
    near = ('C5 F5 A5 - - - G5 F5 | G#5 - - G5 F5 - . . | E5 - - F5 G5 - A5 - | G5 - - - E5 - C#5 - |'
            'D5 - E5 - F5 - A5 - | C6 - - B5 - - A5 G5 | E5 - - D5 C5 - - . | . . . . . . . .')
    below = ('. . C5 - D5 - C5 - | . . D5 - G#4 - C5 - | . . B4 - G4 - . . | . . A4 - G4 - . . |'
             '. . A4 - D5 - . . | . . G4 - B4 - . . | . . G4 - A4 - . . | . . E4 - G4 - . .')
    leaves = 'A4 - C5 - D5 - C5 - | . . D5 - C5 - G#4 - | G4 - - - A4 - C5 - | D5 - - - - - . .'
    # The band holds its breath, and two of them say what they think.
    stop = 'C6|C6|F6|F6|C6|A7|D7|G7'
    says = ('. . G4 C5 E5 - D5 . | . . . . . . . . | . . A4 C5 F5 - G5 . | . . . . . . . . |'
            '. . C5 E5 A5 - G5 . | . . . . . . . . | . . F#5 A5 C6 - A5 F#5 | . . . . . . . .')
    thinks = ('. . . . . . . . | . . . . A4 . G4 . | . . . . . . . . | . . . . D5 . C5 . |'
              '. . . . . . . . | . . E4 G4 C#5 - A4 . | . . . . . . . . | F5 . E5 D5 - B4 D5 .')
    # The tune of the house, if somebody answers.
    asked = ('G4 . E5 G5 - E5 . . | . . . . . . . . | A4 . F5 A5 - F5 . . | . . . . . . . . |'
             'B4 . G5 B5 - G5 . . | . . . . . . . . | C6 - B5 A5 G5 - F5 D5 | E5 - . . . . . .')
    told = ('. . . . . . . . | C#5 . A#4 G4 - E4 . . | . . . . . . . . | D5 . B4 G4 - F4 . . |'
            '. . . . . . . . | E5 . C#5 A4 - G4 . . | . . . . . . . . | . . . G4 . C5 . .')
    # Somebody dances with a drip stand: three to a bar.
    waltz, back = 'C6|Em7|F6|Fm6|C6|A7|Dm7|G7', 'Am7|E7|Am7|C7|F6|D7|Gm7|C7'
    turns = 'G4 - C5 - F5 - | E5 - - - D5 - | A4 - C5 - G5 - | F5 - D5 - . . | G4 - C5 - A5 - | G5 - - F5 E5 C#5 | D5 - F5 - C6 - | B5 - G5 - . .'
    bows = 'A4 - B4 - C5 - | D5 - - C5 B4 - | C5 - D5 - E5 - | G5 - E5 - . . | F5 - G5 - A5 - | C6 - - A5 F#5 - | G5 - A5 - A#5 - | - - G5 - E5 .'
    whirls = 'G4 C5 E5 - F5 - | E5 - D5 E5 D5 B4 | A4 C5 F5 - G5 - | F5 - D5 - . . | G4 C5 E5 G5 A5 - | G5 - E5 F5 E5 C#5 | D5 E5 F5 A5 C6 - | B5 - G5 F5 D5 .'
    holds = 'E4 - - - - - | G4 - - - - - | A4 - - - - - | G#4 - - - - - | G4 - - - - - | - - - - A4 - | F4 - - - A4 - | D5 - - - . .'
    # Lunch on the roof. It is warm, and nothing swings but the washing.
    roof, breeze = 'Am7|Am7|Dm7|G7|C6|F6|Dm7/E7|Am7', 'F6|G7|Em7|Am7|Dm7|G7|C6|E7'
    lies = ('C5 G5 - E5 - - D5 C5 | D5 - - - - - . . | D5 A5 - F5 - - E5 D5 | E5 - - - - - . . |'
            'C5 G5 - E5 - - D5 C5 | D5 - - C5 - - A4 C5 | D5 - F5 A5 B5 - G#5 E5 | A5 - - E5 - - A4 .')
    blinks = ('A4 - - C5 - - D5 C5 | D5 - - - - - . . | G4 - - B4 - - C5 B4 | C5 - - - - - . . |'
              'D5 - - F5 - - G5 F5 | G5 - - - A5 - G5 F5 | E5 - - - - - C5 D5 | F5 - - E5 D5 - - B4')
    # A heart beats on a screen somewhere, and nobody worries.
    heart = '|'.join(['G5 . . . G5 . . .'] * 8)

    # As loud as the others' chords.
    hands = {PLUCK: .23, PIANO: .13, GUITAR: .2, PIZZICATO: .38}

    def part(slow, chords, *tune, up=0, bass=TWO, chops=CHOPS, hand=PLUCK, strings=.016, looks='3 - - - 4 - - -|4 - - - 3 - - -', marimba=None, beat=()):
        """Written in C, and played `up` so many half tones."""
        chords = moved_chords(chords, up)
        lines = [(BASS, .36, roots(chords, bass))]
        if hand:
            lines.append((hand, hands[hand], accompaniment(chords, chops, 47)))
        if strings:
            # Two hold the chord, and between them one looks around.
            lines += (STRINGS, strings, accompaniment(chords, '2+5 - - - - - - -', 43)), (STRINGS, strings * 1.5, accompaniment(chords, looks, 43))
        if marimba:
            lines.append((MARIMBA, .17, accompaniment(chords, marimba, 48)))
        return (slow, chords, *((one, loud, moved(line, up)) for one, loud, line in tune), *lines, *beat)

    def alone(slow, chords, tune, hand, loud, up=0):
        """One who thinks that nobody listens."""
        chords = moved_chords(chords, up)
        # Below E, a guitar has no string.
        return slow, chords, (hand, loud, moved(tune, up)), (hand, loud * .5, roots(chords, '1 - 5 - 3 - 5 -|1 - 5 - 3 - - -', 28, walks=False)), (
            hand, loud * .2, accompaniment(chords, '. . . 3 . . . 4', 48))

    def rests(slow, *tune, chords=stop, up=0, beat=()):
        """All together on the first beat, and while that rings, nothing but the two."""
        return part(slow, chords, *tune, up=up, bass='1 - - - - - - .|1 - - - - - < .', chops='2+3+4 - - - - - - -', hand=GUITAR, strings=.03, beat=beat)

    brushes = brush, .24, TAPS
    few = brush, .22, beat('. . . . . . x .', '. . x . . . x x', '. . . . x . x .')
    ride = shaker, .4, beat('x . x x x . x x', 'x . x . x . x x', 'x x x . x x . x')
    snaps = snap, .8, beat('. . x . . . x .', '. . x . . . x .', '. . x . . x x .')

    def first(text):
        return '|'.join(text.split('|')[:4])

    def last(text, bars=4):
        """Of eight. What comes back at the end of a piece leaves its last bar to the last chord."""
        return '|'.join(text.split('|')[4:4 + bars])

    def dances(chords, *tune, up=0, hand=PLUCK, beat=()):
        return part(.74, chords, *tune, up=up, bass='1 - - - - -|1 - - - 5 <|1 - - - - -|1 - 3 - 5 <', hand=hand, chops='. . 2+3+4 - 3+4 .|. . 2+3+4 . 2+3+4 .',
                    looks='3 - - - 4 -|4 - - - 3 -', beat=beat)

    def sways(chords, *tune, hand=GUITAR, bass='1 - - 5 5 - - 3|1 - - 5 3 - - <', beat=()):
        return part(.97, chords, *tune, bass=bass, hand=hand, chops='2+3+4 . . 2+3+4 . . 3+4 .|. . 2+3+4 . . 2+3+4 . .',
                    strings=.03, beat=beat)

    sweeps = brush, .2, beat('. . x . x .', '. . x . x .', '. . x x x .')
    seeds = shaker, .34, beat('x x x x x x x x', 'x . x x x . x x', 'x x x . x x x .')

    to_f = turned(ANSWER, 'Gm7/C7')
    arpeggio, drops = '. . 3 . 4 . 5 .|6 . 5 . . . . .', '. . . . . 5 . 4|. 3 . . . . . .'
    homeward = turned(roof, 'Dm7/G7', 'C6')

    return [
        # The morning's round, and out into the sun.
        (part(.98, HOME, (CLARINET, .25, ASKS), echo(HOME, ASKS), beat=[brushes]),
         part(.98, to_f, (CLARINET, .25, turned(TELLS, 'F5 - D5 A#4 - C5 . .')), echo(to_f, TELLS), chops=STRUMS, beat=[brushes]),
         part(1.04, out, (WHISTLE, .25, sky), (CLARINET, .08, beneath), up=5, bass=WALK, hand=PIANO, marimba=SKIPS, beat=[brushes, ride]),
         part(1.04, last(HOME, 3), (WHISTLE, .25, last(ASKS, 3)), (CLARINET, .17, last(SECOND, 3)), up=5, chops=STRUMS, beat=[brushes]), 'F69'),
        # Everybody is at work; when the lamp comes by again, there is more light.
        (part(.92, hall, (FLUTE, .26, lamp), (CLARINET, .1, along), hand=PIZZICATO, chops=arpeggio, marimba='. . 3 . . . 4 .', beat=[few]),
         rests(.92, (MARIMBA, .45, says), (PIZZICATO, 1., turned(thinks, 'G4 - B4 E5 C#5 - A#4 .')), chords=turned(stop, 'Em7/F#7'), beat=[snaps]),
         part(.92, hall, (BREEZE, .26, lamp), (CLARINET, .1, along), (MARIMBA, .135, accompaniment(hall, SKIPS, 48)), up=2, chops=STRUMS, beat=[brushes]), 'D69'),
        # Nobody wants anything.
        (alone(1.45, turned(song, 'Em7/A7'), turned(low, 'E5 - D5 - C#5 - . .'), GRAND, .32, up=5),
         part(1.35, song, (CLARINET, .2, low), (PIANO, .12, accompaniment(song, '. . . . . . 7 6|. . . . . . . .', 48)), up=-5, bass=STAND, hand=None, strings=.028), 'G69'),
        # On the terrace: who goes one step further sees further.
        (part(1.2, turned(terrace, 'Em7/A7'), (FLUTE, .25, turned(far, 'B4 - - D5 C#5 - E5 -')), (CLARINET, .08, below), up=5,
              hand=GUITAR, chops='. . 3 . 2+4 . 3 .', strings=.03, beat=[few]),
         part(1.2, home, (FLUTE, .23, near), (CLARINET, .08, below), up=7, chops='. . 3 . 2+4 . 3 .', strings=.03, beat=[few]),
         part(1.2, 'F6|Fm6|C6|Dm7', (PIANO, .4, leaves), up=7, bass=STAND, hand=None, strings=.028), 'G69'),
        # In the garden; the way back leads past the senior doctor's door.
        (part(.96, last(garden), (PIANO, .42, peeps), hand=PIZZICATO, chops=arpeggio, beat=[few]),
         part(.96, garden, (FLUTE, .26, sunny), echo(garden, sunny), marimba=SKIPS, beat=[brushes]),
         part(1.08, night, (PIZZICATO, 1.05, creeps), (CLARINET, .14, creeps), up=-7, bass='1 . . 1 5 . < .', hand=None, marimba='. . . 2 . 3 . .', strings=.012,
              beat=[snaps]),
         part(.96, last(garden, 3), (FLUTE, .26, last(sunny, 3)), chops=STRUMS, marimba=SKIPS, beat=[brushes]), 'F69'),
        # The waiting room is full, everybody has an opinion, and the last one is a tone higher.
        (part(.94, HOME, (PIANO, .42, asked), (CLARINET, .24, told), bass=WALK, chops=STRUMS, beat=[brushes]),
         part(.94, over, (FLUTE, .23, turned(sky, 'E5 - - D5 C5 - . .')), (BELL, .05, accompaniment(over, '. . . . 6 - - -', 48)), bass=WALK, hand=PIANO, marimba=SKIPS,
              beat=[ride]),
         part(.94, queue, (MARIMBA, .5, argues), echo(queue, turned(argues, '.'), FLUTE, .12), chops=STRUMS, beat=[brushes, ride]),
         part(.94, last(queue, 3), (MARIMBA, .44, last(argues, 3)), (FLUTE, .23, last(argues, 3)), up=2, chops=STRUMS, marimba=SKIPS, beat=[brushes, ride]), 'G69'),
        # Tea.
        (rests(1.15, (CLARINET, .27, says), (PIANO, .42, thinks), up=2),
         alone(1.25, hall, lamp, GUITAR, .75, up=5),
         rests(1.15, (PIANO, .42, last(thinks)), (CLARINET, .27, last(says)), chords=last(stop), up=-7), 'F69'),
        # The lamps go on.
        (part(1, breath, (CLARINET, .19, hums), (GLASS, .06, heart), (BELL, .08, accompaniment(breath, '. . . . 6 - - -|. . 5 - . . . .', 48)), up=-5, bass=STAND,
              hand=None, strings=.025),
         part(1.1, turned(song, 'Gm7/C7'), (BELL, .25, turned(low, 'F5 - D5 - E5 - . .')), up=7, bass=STAND, hand=PIANO, chops='. . 3 . 4 . 3 .', strings=.028),
         alone(1.15, ANSWER, TELLS, GRAND, .27), 'C69'),
        (dances(waltz, (PIANO, .35, turns), hand=PIZZICATO),
         dances(back, (CLARINET, .22, bows), (BELL, .06, accompaniment(back, '. . . . . .|. . 5 - 6 -', 48)), beat=[sweeps]),
         dances(waltz, (FLUTE, .22, turns), (CLARINET, .1, holds), up=5, hand=PIANO, beat=[sweeps]),
         dances(waltz, (MARIMBA, .48, whirls), (FLUTE, .14, turns), (PIZZICATO, .75, turns), up=5, beat=[sweeps]), 'F69'),
        (sways(roof, (GUITAR, .8, lies), hand=PIZZICATO),
         sways(breeze, (FLUTE, .25, blinks), echo(breeze, blinks, MARIMBA, .2), beat=[seeds]),
         # Then only one still hums, until all of them know what.
         sways(first(roof), (CLARINET, .22, first(lies)), (MARIMBA, .16, accompaniment(first(roof), drops, 48)), hand=None, bass='.', beat=[seeds]),
         sways(last(homeward), (CLARINET, .26, last(turned(lies, 'D5 - F5 A5 B5 - G5 D5', 'E5 - - D5 C5 - . .'))), (MARIMBA, .2, accompaniment(last(homeward), drops, 48)),
               beat=[seeds]), 'C69'),
    ]


def title():
    """Whoever comes by hears it from outside: the tune of the house, whistled, and answered, and in the end nobody can help joining in."""
    brushes = brush, .24, TAPS
    hands = [[(PLUCK, .26, accompaniment(chords, pattern, 47)), (BASS, .36, roots(chords, TWO)), (STRINGS, .02, accompaniment(chords, '2+3+4 - - - - - - -', 43))]
             for chords, pattern in ((HOME, CHOPS), (ANSWER, STRUMS), (HOME, STRUMS))]
    return piece(.28, (
        (1, HOME, (WHISTLE, .22, moved(ASKS, 12)), *hands[0]),
        (1, ANSWER, (CLARINET, .25, TELLS), echo(ANSWER, TELLS), *hands[1], brushes),
        (1, HOME, (WHISTLE, .22, moved(ASKS, 12)), (CLARINET, .22, SECOND), (MARIMBA, .17, accompaniment(HOME, SKIPS, 48)), *hands[2], brushes)), swing=.22)


def wheel():
    """The lucky wheel: light on its feet and a little cheeky, in G."""
    turn, lift = 'G|Em|C|D|G|Em|Am/D|G', 'C|D|Bm|Em|C|G|Am|D'
    hop = ('G4 . D5 B4 - D5 . . | G4 . E5 B4 - E5 . . | G4 . E5 C5 - E5 D5 C5 | A4 - F#4 D5 - - . . |'
           'G4 . D5 B4 - D5 . . | G4 . G5 E5 - G5 . . | C5 D5 E5 - F#5 - A5 - | G5 - . D5 . G5 . .')
    bolder = ('G4 . D5 B4 D5 G5 . . | G4 . E5 B4 E5 G5 . . | G4 . E5 C5 - E5 G5 E5 | F#5 - D5 A4 - - . . |'
              'G4 . D5 B4 D5 G5 . . | B4 . G5 E5 - B5 . . | A5 - E5 C5 F#5 - D5 A4 | G4 . B4 . D5 . . .')
    swing = ('G4 E5 - D5 C5 - E5 - | A4 F#5 - E5 D5 - . . | F#4 D5 - C5 B4 - D5 - | B4 E5 - D5 B4 - . . |'
             'C5 - D5 - E5 - G5 - | D5 - - E5 D5 - B4 - | C5 - D5 - E5 - A5 - | G5 - F#5 - - - . .')

    def part(chords, *tune):
        return (1, chords, *tune, (BASS, .33, roots(chords, '1 . 5 . 1 . 5 <')), (PLUCK, .34, accompaniment(chords, '. 3+4 . 3+4 . 3+4 . 3+4', 43)))

    inside = CLARINET, .09, accompaniment(turn, '3 - - - 4 - - -|4 - - - 3 - - -', 43)
    return piece(.2, (part(turn, (PIZZICATO, 1.2, hop)), part(turn, (MARIMBA, .5, hop), (BELL, .07, hop), inside), part(lift, (CLARINET, .21, swing)),
                      part(turn, (PIZZICATO, 1.1, bolder), (BELL, .08, accompaniment(turn, '. . . . . . 6 -', 43)))), swing=.2)


def challenge():
    """A challenge: a clock walks in it, in A minor, and still nobody gets nervous."""
    run, hope = 'Am|F|Dm|E|Am|F|Dm/E|Am', 'F|G|C|Am|F|G|E|E7'
    call = ('A4 . E5 F5 - E5 C5 . | F4 . C5 D5 - C5 A4 . | A4 . D5 E5 - F5 D5 . | E5 - D5 B4 G#4 - . . |'
            'A4 . E5 F5 - E5 C5 . | C5 . F5 G5 - A5 F5 . | F5 - A5 C6 B5 - G#5 E5 | A5 - . E5 . A4 . .')
    bolder = ('A4 C5 E5 F5 - E5 C5 . | F4 A4 C5 D5 - C5 A4 . | A4 D5 F5 A5 - F5 D5 . | E5 - D5 B4 G#4 - . . |'
              'A4 C5 E5 F5 - E5 C5 . | C5 F5 A5 C6 - A5 F5 . | F5 - A5 D6 B5 - G#5 E5 | A5 - . E5 . A4 . .')
    answer = ('A4 - - - C5 - D5 - | D5 - - C5 B4 - D5 - | E5 - - - F5 - G5 - | E5 - - D5 C5 - . . |'
              'F5 - - E5 F5 - A5 - | G5 - F5 - D5 - G5 - | B5 - - A5 G#5 - E5 - | D5 - - C5 B4 - G#4 -')

    def part(chords, *tune):
        clock = snap, .7, beat('x . x . x . x .', 'x . x . x . x .', 'x . x . x x x x')
        return (1, chords, *tune, (PIZZICATO, .5, accompaniment(chords, '1 3 4 3 2 3 4 3', 45)), (BASS, .36, roots(chords, '1 . 1 . 5 . < .')),
                (STRINGS, .025, accompaniment(chords, '2+3+4 - - - - - - -', 43)), clock)

    return piece(.24, (part(run, (MARIMBA, .55, call)), part(run, (CLARINET, .24, call), echo(run, call, MARIMBA, .3)), part(hope, (PIANO, .32, answer)),
                       part(run, (PIANO, .3, bolder), (BELL, .06, accompaniment(run, '6 - - - . . . .', 43))), part(hope, (FLUTE, .27, answer))))


# The game knows the first piece as city_sound, and the others as its takes.
heard_in = [('choujiang_bg', 0, 7)]
for number, parts in enumerate(day(), 1):
    name = 'city_sound' + f'_{number}' * (number > 1)
    sound(f'sound/{name}', lambda parts=parts, number=number: piece(.25, parts, number, 0 if number == 10 else .22), FINE)
    heard_in += [(name, start, key) for start, key in keys(.25, parts)]
text('sound/keys.txt', ''.join(f'sound/{name}.mp3 {start:.2f} {key}\n' for name, start, key in heard_in))
for name, make in {'title': title, 'choujiang_bg': wheel, 'challenge_bgm': challenge}.items():
    sound(f'sound/{name}', make, FINE)
