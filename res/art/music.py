"""The music. Each piece is a few parts of eight bars, with chords, an accompaniment made of them, and a tune.

It plays for as long as somebody plays, so nothing in it demands to be heard: no part comes twice in the same clothes,
and every tune leaves room to breathe.
"""
import random

from studio.easel import sound
from studio.tones import BASS, BELL, FLUTE, MARIMBA, NOTES, PIANO, PLUCK, STRINGS, Instrument, in_a_room, levelled, mix, noise, shaped, tone

NAMES = list(NOTES)
KINDS = {'': (0, 4, 7), 'm': (0, 3, 7), '7': (0, 4, 7, 10), 'm7': (0, 3, 7, 10), 'maj7': (0, 4, 7, 11), 'sus': (0, 5, 7)}
STEPS = 8      # a bar's eighths

GLASS = Instrument(((1, .6, 2.6), (2, .5, 3.5), (3, .16, 7), (4, .08, 11)), .008)


# Whatever has no pitch, and never sounds quite the same: each stroke is one of four takes.
def shaker(take):
    return shaped(noise(.1, 4500, 2800, take), .015, .08)


def brush(take):
    return shaped(noise(.5, 2500, 3000, take), .03, .46)


def chord(name):
    """"F#m7": its notes within an octave, the root first."""
    root = name[:2] if name[1:2] == '#' else name[0]
    return [(NAMES.index(root) + step) % 12 for step in KINDS[name[len(root):]]]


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


def accompaniment(chords, pattern, lowest):
    """The numbers of the pattern are rungs of each bar's chord; "C/G" changes it in the middle of the bar. A pattern may have several bars."""
    bars, patterns = [], pattern.split('|')
    for bar, names in enumerate(bar.strip().split('/') for bar in chords.split('|')):
        steps = patterns[bar % len(patterns)].split()
        rungs = [ladder(name, lowest) for name in names]
        bars.append(' '.join(step if step in '-.' else '+'.join(rungs[i * len(names) // len(steps)][int(rung) - 1] for rung in step.split('+'))
                             for i, step in enumerate(steps)))
    return '|'.join(bars)


def roots(chords, pattern):
    """A bass: 1 is the root of the chord, 5 its fifth."""
    bars, patterns = [], pattern.split('|')
    for bar, names in enumerate(bar.strip().split('/') for bar in chords.split('|')):
        steps, played = patterns[bar % len(patterns)].split(), []
        for i, step in enumerate(steps):
            tones = chord(names[i * len(names) // len(steps)])
            number = tones[0] if step == '1' else tones[2] if step == '5' else None
            played.append(step if number is None else f'{NAMES[number]}{2 if number >= 4 else 3}')
        bars.append(' '.join(played))
    return '|'.join(bars)


def piece(step, parts, decibels, seed=1):
    """`parts`: chords, and lines of (instrument, loudness, text). `step` is how long an eighth takes. An instrument without pitch is a function, and "x" one stroke."""
    dice, known, played, start = random.Random(seed), {}, [], 0
    for chords, *lines in parts:
        bars = len(chords.split('|'))
        for instrument, loud, text in lines:
            for place, length, names in notes(text, bars):
                # Nobody plays like a clock: a little softer, a little later, and the first of a bar a little louder.
                touch = loud * dice.uniform(.82, 1) * (1.12 if place % STEPS == 0 else 1)
                when = (start + place) * step + dice.uniform(0, .008)
                for name in names:
                    stroke = callable(instrument)
                    key = name, instrument, dice.randrange(4) if stroke else round(length * step + instrument.release + .25, 2)
                    if key not in known:
                        known[key] = instrument(key[2]) if stroke else tone(name, key[2], instrument)
                    played.append((when, touch, known[key]))
        start += bars * STEPS
    return levelled(in_a_room(mix(start * step, *played, around=True), .35, around=True), decibels)


def morning(outside=False):
    """A day in C, which the player hears most: almost five minutes until it begins anew, and twice it only breathes. From outside, on the title, one hears the start of it, slower."""
    home, away, quiet = 'C|Am|F|G|C|Am|Dm/G|C', 'F|G|Em|Am|F|G|C|G', 'Am|Em|F|C|Dm|Am|F|Gsus/G'
    song, night = 'C|G|Am|Em|F|C|Dm|G', 'Am|G|F|Em|Am|G|F|Gsus/G'
    garden, hill, breath = 'F|Dm|A#|C|F|Dm|Gm/C|F', 'A#|C|Am|Dm|Gm|C|F|F', 'Fmaj7|C|Dm7|Am|Fmaj7|C|Gsus|G'
    first = ('E5 - - D5 E5 - G5 - | E5 - - C5 A4 - - . | A4 - C5 - F5 - E5 - | D5 - - - - - . . |'
             'E5 - - D5 E5 - G5 - | A5 - - G5 E5 - - . | F5 - D5 - B4 - D5 - | C5 - - - - - . .')
    again = ('E5 - - D5 E5 - G5 - | E5 - - C5 A4 - - . | C5 - A4 - C5 - F5 - | G5 - - F5 D5 - - . |'
             'E5 - - G5 E5 - C5 - | C5 - - E5 A5 - - . | F5 - A5 - G5 - D5 - | E5 - - - C5 - . .')
    wide = ('A5 - - G5 F5 - C5 - | G5 - - F5 D5 - B4 - | G5 - - E5 B4 - E5 - | C5 - - - E5 - . . |'
            'A5 - - G5 F5 - A5 - | G5 - - D5 G5 - A5 - | G5 - - E5 C5 - - . | D5 - - - - - . .')
    far = 'E5 - - - C5 - - - | G5 - - - B4 - - - | A5 - - - C5 - - - | G5 - - - - - - . | F5 - - - A5 - - - | E5 - - - C5 - - - | A4 - C5 - F5 - - - | G5 - - - - - . .'
    low = ('G4 - - - E4 - G4 - | D5 - - - B4 - - . | C5 - - B4 A4 - E4 - | G4 - - - - - . . |'
           'F4 - A4 - C5 - A4 - | G4 - - - E5 - - . | D5 - - C5 A4 - F4 - | G4 - - - B4 - . .')
    sunny = ('C5 - - A4 C5 - F5 - | A5 - - G5 F5 - - . | D5 - F5 - D5 - A#4 - | C5 - - - G4 - . . |'
             'C5 - - A4 C5 - F5 - | F5 - - E5 D5 - A4 - | A#4 - D5 - E5 - G4 - | A4 - - - - - . .')
    over = ('F5 - - D5 F5 - A#5 - | G5 - - E5 C5 - - . | E5 - C5 - E5 - A5 - | F5 - - - D5 - . . |'
            'D5 - A#4 - D5 - G5 - | E5 - - D5 C5 - G4 - | A4 - C5 - F5 - C5 - | A4 - - - - - . .')
    stars = ('C5 - - B4 A4 - E4 - | B4 - - - D5 - - . | A4 - - C5 F5 - C5 - | B4 - - - G4 - . . |'
             'C5 - - B4 A4 - C5 - | D5 - - B4 G4 - - . | A4 - C5 - A4 - F4 - | G4 - C5 - B4 - - .')
    walk, climb, wait, rest = '1 3 4 3 5 3 4 3', '1 2 3 4 5 4 3 2', '1 - 3 - 4 - 3 -', '.'
    low_bass, swish, shake, lightly = '1 - - - 5 - - -', '. . x . . . x .', 'x x x+x x x x x+x x', '. x . x . x . x'

    def halves(one, other):
        return '|'.join([one] * 4 + [other] * 4)

    def part(chords, tune, pattern, marimba=.22, strings=.08, beat=(), bass=low_bass):
        return (chords, *tune, (MARIMBA, marimba, accompaniment(chords, pattern, 43)), (BASS, .18, roots(chords, bass)),
                (STRINGS, strings, accompaniment(chords, '2+3+4 - - - - - - -', 43)), *beat)

    def glitter(chords, loud=.09):
        return GLASS, loud, accompaniment(chords, '. . . . 3 - - -|. . . . . . 2 -', 72)

    def brushed(one):
        return brush, .24, halves(one, swish)

    def shaken(one, other=lightly):
        return shaker, .5, halves(one, other)

    if outside:
        return piece(.33, (
            part(home, [(BELL, .26, first)], wait, .18, .1, [glitter(home)], halves(rest, low_bass)),
            part(away, [(FLUTE, .26, wide), glitter(away, .05)], walk, .2, .1, [brushed(rest)])), -34)

    # It may begin at any multiple of 48 seconds: there a phrase does, and the game finds only whole seconds of a piece.
    return piece(.3, (
        part(home, [(FLUTE, .26, first)], walk, beat=[glitter(home, .05), shaken(rest)]),
        part(home, [(PIANO, .3, again)], climb, .2, beat=[shaken(lightly, shake)]),
        part(away, [(FLUTE, .26, wide), (BELL, .05, accompaniment(away, '. . . . 6 - - -', 43))], walk, beat=[brushed(swish)]),
        part(home, [(BELL, .26, first)], wait, .22, .09, [glitter(home)], halves(rest, low_bass)),
        part(breath, [(BELL, .1, accompaniment(breath, '. . . . 6 - - -', 43))], '1 - - - 3 - - -', .14, .1, [glitter(breath)]),
        part(garden, [(PIANO, .3, sunny)], wait, .2, .08, [brushed(rest)]),
        part(hill, [(FLUTE, .24, over)], walk, .2, beat=[brushed(swish), shaken(rest)]),
        part(garden, [(BELL, .24, sunny), (PIANO, .08, accompaniment(garden, '. . . . 5 - - -', 43))], halves(rest, climb), .18, beat=[shaken(lightly)]),
        part(quiet, [(PIANO, .26, far)], '. . 3 - . . 4 -', .2, .1, [glitter(quiet)]),
        part(song, [(PIANO, .34, low)], wait, .2, .09, [brushed(swish)]),
        part(away, [(BELL, .25, wide)], climb, .2, .09, [shaken(shake)], halves(low_bass, '1 - - 5 - - 1 -')),
        part(breath, [(PIANO, .1, accompaniment(breath, '. . 5 - . . 4 -', 43))], '1 - - - - - - -', .12, .11, [glitter(breath)]),
        part(night, [(PIANO, .28, stars)], '. . 3 - . . 4 -', .18, .1, [brushed(rest)]),
        part(song, [(FLUTE, .22, low)], climb, .18, .08, [brushed(swish), shaken(rest)]),
        part(home, [(FLUTE, .24, again), (PIANO, .1, accompaniment(home, '. . . . 5 - - -', 43))], walk, beat=[shaken(shake)])), -34)


def wheel():
    """The lucky wheel: light on its feet and a little cheeky, in G."""
    turn, lift = 'G|Em|C|D|G|Em|Am/D|G', 'C|D|Bm|Em|C|G|Am|D'
    hop = ('G4 - B4 D5 - B4 G4 - | G4 - B4 E5 - B4 G4 - | E5 - D5 C5 - G4 E4 - | F#4 - A4 D5 - - . . |'
           'B4 - D5 G5 - D5 B4 - | B4 - G4 E5 - B4 G4 - | C5 - E5 - D5 - F#5 - | G5 - - - . . . .')
    swing = ('E5 - G5 - E5 - C5 - | F#5 - A5 - F#5 - D5 - | D5 - F#5 - D5 - B4 - | E5 - - - G5 - . . |'
             'E5 - G5 - C5 - E5 - | D5 - G5 - B4 - D5 - | C5 - E5 - A4 - C5 - | D5 - - - F#5 - . .')

    def part(chords, *tune):
        return (chords, *tune, (BASS, .2, roots(chords, '1 . 5 . 1 . 5 .')), (MARIMBA, .2, accompaniment(chords, '. 3+4 . 3+4 . 3+4 . 3+4', 43)))

    return piece(.2, (part(turn, (PLUCK, .34, hop)), part(turn, (BELL, .26, hop)), part(lift, (PLUCK, .4, swing)),
                      part(turn, (PLUCK, .3, hop), (BELL, .07, accompaniment(turn, '. . . . . . 6 -', 43)))), -33)


def challenge():
    """A challenge: a clock walks in it, in A minor, and still nobody gets nervous."""
    run, hope = 'Am|F|Dm|E|Am|F|Dm/E|Am', 'F|G|C|Am|F|G|E|E7'
    call = ('A4 - C5 - E5 - - - | C5 - A4 - F4 - - . | F4 - A4 - D5 - - - | B4 - - - G#4 - . . |'
            'A4 - C5 - E5 - A5 - | A5 - - F5 C5 - - . | D5 - F5 - E5 - B4 - | A4 - - - - - . .')
    answer = ('C5 - - - A4 - C5 - | D5 - - - B4 - D5 - | E5 - - - G5 - - - | E5 - - - C5 - . . |'
              'F5 - - - C5 - A4 - | G5 - - - D5 - B4 - | G#4 - - - B4 - E5 - | D5 - - - B4 - . .')

    def part(chords, *tune):
        return (chords, *tune, (PLUCK, .17, accompaniment(chords, '1 3 4 3 2 3 4 3', 45)), (BASS, .2, roots(chords, '1 . 1 . 5 . 1 .')),
                (STRINGS, .09, accompaniment(chords, '2+3+4 - - - - - - -', 43)))

    return piece(.24, (part(run, (MARIMBA, .4, call)), part(run, (FLUTE, .25, call)), part(hope, (PIANO, .32, answer)),
                       part(run, (PIANO, .3, call), (BELL, .06, accompaniment(run, '6 - - - . . . .', 43))), part(hope, (FLUTE, .26, answer))), -33)


for name, make in {'city_sound': morning, 'title': lambda: morning(outside=True), 'choujiang_bg': wheel, 'challenge_bgm': challenge}.items():
    sound(f'sound/{name}', make)
