"""The music. The hospital's own are ten pieces, and whoever has heard them for an evening knows each by its first bar: none has the pace, the
step, the leading voice or the company of another.

They play for as long as somebody plays, so nothing in them demands to be heard: every tune leaves room to breathe, and before the next piece
the game lets the house be heard. What the player hears with it (sounds.py) has its notes in C, or D, E, G and A: so they are in C, F, G and D, and
in what goes with them in minor. How the band plays stands in band.py.
"""
from air import FINE
from band import (ACCORDION, CELLO, GLASS, GRAND, GUITAR, HARP, LOUD, MUSIC_BOX, STEEL_DRUM, TUBA, VIBRAPHONE, accompaniment, below, between, brush, drum, keys,
                  moved, part, piece, rim, shaker, shared, snap, turned)
from studio.easel import sound, text
from studio.tones import BASS, BELL, CLARINET, FLUTE, MARIMBA, PIANO, PIZZICATO, PLUCK, STRINGS, WHISTLE

# What the hands do: two to a bar, the off beats, a bass that walks. Four bars are never four times the same.
CHOPS = '. . 2+3+4 . . . 2+3+4 .|. . 2+3+4 . . . 2+3+4 .|. . 2+3+4 . . 3 2+4 .|. . 2+3+4 . 3+4 . . 3'
STRUMS = '. . 2+3+4 . . 3+4 2+3+4 .|. . 2+3+4 3 . 3+4 2+3+4 .|. . 2+3+4 . . 3+4 2+3+4 .|. 3 2+3+4 . 2+3 3+4 . 4'
SKIPS = '1 . 3 . 2 . 4 3|1 . 3 . 4 . 3 .|1 . 3 . 2 . 4 5|. 4 3 . 5 . 4 3'
TWO = '1 - - . 5 - - .|1 - - . 5 - < .|1 - - 5 3 - - .|1 - 3 . 5 - < .'
WALK = '1 - 3 - 5 - < -|1 - 5 - 3 - < -|1 - 3 - 5 - 3 <|1 - - 3 5 - < -'
TAPS = '. . x . . . x .|. . x . . . x x|. . x . . . x .|. . x . x . x x'

# Once in a piece, two are left alone with the tune, and tell it softly (`softly`).


def comes_back(bars, text):
    """Whoever was silent meanwhile is there again for the last two bars."""
    return '. .|' * (bars - 2) + text


# The tune of the house: somebody jumps up to ask, asks again and sees a little more each time, and comes down by steps.
HOME = 'C6|C#dim|Dm7|G7|Em7|A7|Dm7/G7|C6'
ASKS = ('G4 . E5 G5 - E5 . . | G4 . E5 F5 - E5 C#5 . | D5 - E5 F5 - A5 . . | G5 - F5 E5 D5 - . . |'
        'G4 . E5 G5 - E5 . . | G4 . E5 G5 - A5 . . | C6 - B5 A5 G5 - F5 D5 | E5 - . G4 . C5 . .')
# Who climbs onto the roof sees the sea.
OUT = 'F6|G7|Em7|Am7|Dm7|G7|C6|C7'
SKY = ('E5 - F5 - A5 - - G5 | F5 - - D5 - - . . | D5 - E5 - G5 - - F5 | E5 - - C5 - - . . |'
       'C5 - D5 - F5 - - E5 | D5 - G5 - A5 - B5 - | C6 - - B5 A5 - G5 - | E5 - - D5 C5 - . .')
ANSWER = 'C6|E7|Am7|C7|F6|Fm6|C6/A7|Dm7/G7'
TELLS = ('E5 . G5 E5 - C5 . . | D5 . F5 D5 - B4 . . | C5 . E5 D5 - C5 . . | A#4 - - - C5 - D5 E5 |'
         'F5 . A5 G5 - F5 . . | F5 . G#5 G5 - F5 . . | E5 . G5 C6 A5 - G5 E5 | F5 - E5 D5 - B4 . .')


def echo(chords, tune, instrument=PIZZICATO, loud=.5):
    """Somebody else has the last word in every second bar, and each time another one, if whoever has the tune takes a breath there."""
    words = '. . . . . . 6 7', '. . . . . . . . . 6 7 8', '. . . . . . 8 6', '. . . . . . . . . 8 7 6'
    breathes = [bar.split()[-2:] == ['.', '.'] for bar in tune.split('|')]
    return instrument, loud, accompaniment(chords, '|'.join(words[i // 2 % 4] if i % 2 and here else '. .' for i, here in enumerate(breathes)), 48)


def retold(chords, tune, teller, friend, bass, *others, up=0):
    """A tune comes back, and never as it went: somebody else tells it, a friend sings a second voice, and the bass walks."""
    quarters = {6: '1 - 3 - 5 -|1 - 5 - < -', 8: WALK, 10: '1 - 3 - 5 - 3 - < -|1 - 5 - 3 - 5 - < -'}[len(tune.split('|')[0].split())]
    return part(chords, (*teller, tune), (*friend, below(chords, tune)), (*bass, quarters), *others, up=up)


def round_of_the_house():
    """The morning's round: whoever has a ukulele under his arm can't help whistling."""
    # The last time it sees further, and comes home by another way. Whoever goes along below turns wherever it turns.
    home = turned(HOME, 'F6/Fm6', 'C6')
    sees = between(turned(ASKS, 'A5 - C6 D6 - C6 G#5 -', 'G5 - . E5 . C6 . .'), 3, 'D5 - F5 A5 - C6 . .', 'B5 - A5 G5 F5 - . .')
    below = ('C5 - - A4 - - G4 A4 | A#4 - - G4 - - A#4 - | A4 - F4 - - D4 E4 F4 | G4 - A4 B4 D5 - - - |'
             'D5 - - B4 - - G4 - | C#5 - - A4 - - G4 - | C5 - A4 F4 - - G#4 - | C5 - . G4 . E4 . .')
    walks = (BASS, .35, WALK), (brush, .26, TAPS)
    return dict(bar=2.3, swing=.3, softly=3, parts=(
        part(HOME, (WHISTLE, .23, ASKS), (PLUCK, .38, CHOPS, 47), *walks),
        part(OUT, (FLUTE, .22, SKY), (PLUCK, .34, STRUMS, 47), echo(OUT, SKY), *walks),
        retold(HOME, moved(ASKS, -12), (CLARINET, .25), (MARIMBA, .3), walks[0][:2], (PLUCK, .34, STRUMS, 47), walks[1], up=5),
        part(ANSWER, (MARIMBA, .6, TELLS), (PLUCK, .34, CHOPS, 47), (BASS, .35, comes_back(8, '1 - - . 5 - - .|1 - 3 - 5 - < -')), (brush, .26, comes_back(8, '. . x . . . x .|x . x . x x x x')), up=-7),
        part(home, (WHISTLE, .23, sees), (CLARINET, .17, below), (PLUCK, .38, STRUMS, 47), *walks, up=5), 'F69'))


def march_of_the_trolleys():
    """Twelve trolleys in a row, all of them on tiptoe. Behind them comes the tuba, who has wanted to sing all his life."""
    street, back, trio = 'G|C|D7|G|G|Am|A7|D7', 'G|C|D7|G|C|G/Em|Am/D7|G', 'C|C|G7|C|F|C/Am|Dm/G7|C/D7'
    rolls = ('D5 . B4 D5 G5 . D5 . | E5 . C5 E5 G5 . . . | F#5 . D5 F#5 A5 . F#5 . | B5 . A5 G5 D5 . . . |'
             'D5 . B4 D5 G5 . D5 . | E5 . C5 E5 A5 . . . | G5 G5 F#5 . E5 . C#5 . | D5 . A4 . D5 . . .')
    parks = turned(rolls, 'C6 . B5 A5 G5 . E5 .', 'D5 . G5 . B5 . G5 .', 'A5 A5 G5 . F#5 . A5 .', 'G5 . D5 . G5 . . .')
    # At the end of the street somebody waves, and the flute walks backwards.
    waves = between(turned(parks, 'C6 C6 D#6 . D6 . C6 .', 'B5 . D6 . G5 . . .'), 3, 'F#5 . A5 C6 D6 . C6 .', 'B5 . D6 B5 G5 . . .')
    backwards = ('B5 - - A5 G5 - B5 - | C6 - - B5 G5 - E5 - | A5 - F#5 - D5 - F#5 - | G5 - D5 - - - G5 B5 |'
                 'E5 - G5 - - - C6 - | B5 - - - G5 - B5 - | G5 - D#5 - F#5 - A5 - | G5 - - - B5 . . .')
    sings = ('E3 - - G3 C4 - - - | B3 - A3 - G3 - . . | F3 - - G3 B3 - - - | A3 - G3 - E3 - . . |'
             'A3 - - C4 D4 - C4 - | G3 - E3 - C4 - A3 - | F3 - A3 - G3 - F3 - | E3 - - - . . . .')
    cheers = '. . . . . . . . | . . . . E5 G5 E5 . | . . . . . . . . | . . . . G5 E5 G5 .'
    step = (TUBA, .115, '1 . . . 5 . . .'), (PIZZICATO, .36, '. . 2+3+4 . . . 2+3+4 .', 47), (drum, .13, 'x . x x x . x .|x . x . x x x .')
    return dict(bar=2.14, free=.02, softly=3, parts=(
        part(street, (PIZZICATO, 1.1, rolls), *step),
        part(trio, (TUBA, .14, sings), (PIZZICATO, .4, '. . 3+4 . . . 3+4 .', 52), (WHISTLE, .1, cheers), (drum, .1, 'x . . . x . . .')),
        part(back, (PIZZICATO, 1.1, parks), (MARIMBA, .2, parks), *step),
        part(trio, (FLUTE, .16, moved(sings, 24)), (PIZZICATO, .4, '. . 3+4 . . . 3+4 .', 52), (TUBA, .1, comes_back(8, '1 . . . 5 . . .|1 . 5 . 1 . 5 .')),
             (drum, .12, comes_back(8, 'x . x . x . x .|x x x x x x x x'))),
        part(turned(back, 'Cm/D7', 'G'), (PIZZICATO, 1.1, waves), (BELL, .12, moved(waves, 12)), (FLUTE, .12, backwards), *step), 'G'))


def waltz_with_a_drip_stand():
    """It has four wheels, and leads."""
    hall, window = 'Dm|Dm|Gm|Gm|A7|A7|Dm|Dm|Dm|D7|Gm|Gm|Dm|A7|Dm|Dm', 'F|F|C7|C7|Gm|C7|F|F|F|F|C7|C7|Gm|C7|F|A7'
    turns = ('A4 - D5 - F5 - | A5 - - - G5 F5 | G5 - - - F5 E5 | D5 - - - . . | A4 - C#5 - E5 - | G5 - - - F5 E5 | F5 - - - E5 D5 | A4 - - - . . |'
             'A4 - D5 - F5 - | A5 - - - C6 A5 | A#5 - - - A5 G5 | D5 - - - . . | F5 - E5 F5 A5 - | G5 - - - E5 C#5 | D5 - - - - - | - - . . . .')
    # Out in the garden it is as light as day, and the cello asks for a dance.
    garden = 'D|D|A7|A7|A7|A7|D|D|G|G|D|D|E7|E7|A7|A7'
    bends = ('F#4 - - - G4 F#4 | A4 - - - F#4 - | G4 - - - F#4 E4 | C#4 - - - . . | E4 - - - F#4 G4 | B4 - - - A4 - | A4 - F#4 - D4 - | F#4 - - - . . |'
             'B4 - - - C#5 B4 | D5 - - - B4 - | A4 - - - B4 A4 | F#4 - - - . . | G#4 - - - F#4 G#4 | B4 - - - D5 - | C#5 - - - B4 A4 | G4 - - E4 C#4 -')
    leads = between(between(turns, 5, 'E5 - G5 - C#6 -', 'A5 - - - G5 E5'), 9, 'D5 - F5 - A5 -', 'C6 - - - A5 F#5', 'A#5 - D6 - A#5 -', 'G5 - - - . .')
    whirls = ('C5 - F5 - A5 - | C6 - - A5 - - | A#5 - G5 - E5 - | C5 - - - . . | D5 - G5 - A#5 - | D6 - - C6 - A#5 | A5 - G5 - E5 - | F5 - - - . . |'
              'C5 - F5 - A5 - | C6 - - F6 - - | E6 - C6 - A#5 - | G5 - - - . . | D5 - G5 - A#5 - | E6 - - D6 - A#5 | A5 - G5 - F5 - | E5 - - - . .')
    bows = 'F4 - - - - - | - - - - - - | G4 - - - - - | A#4 - - - - - | A4 - - - - - | G4 - - - - - | F4 - - - - - | - - - - . .'
    steps = (BASS, .4, '1 - - - - -|5 - - - - -'), (GUITAR, .17, '. . 2+3+4 . 2+3+4 .', 46)
    return dict(bar=1.16, free=.3, softly=1, parts=(
        part(hall, (ACCORDION, .2, turns), *steps),
        part(window, (ACCORDION, .2, whirls), (PIZZICATO, .5, '1 . 4 . 5 .|. . 6 . 5 .', 45), (BASS, .4, comes_back(16, '1 - - - - -|5 - - - - -')),
             (GUITAR, .17, comes_back(16, '. . 2+3+4 . 2+3+4 .|. . 2+3+4 2+3 2+3+4 3+4'), 46)),
        part(garden, (CELLO, .18, bends), (GUITAR, .3, '1 3 4 5 4 3|1 3 4 6 5 3', 45),
             (BELL, .12, '. . . . . .|. . . . . .|. . . . . .|. . 5 - 6 -', 48), (BASS, .34, '1 - - - - -')),
        retold(hall, leads, (CLARINET, .2), (ACCORDION, .1), steps[0][:2], (CELLO, .1, bows), steps[1]), 'Dm'))


def siesta_on_the_roof():
    """It is warm, and nothing swings but the washing."""
    roof, breeze = 'Am7|Am7|Dm7|G7|Cmaj7|Am7|Dm7/E7|Am7', 'Fmaj7|Em7|Dm7|Cmaj7|Dm7|F6|Am7|E7'
    lies = ('. A4 C5 E5 - - G5 - | - - E5 - D5 - . . | . A4 D5 F5 - - A5 - | - - F5 - E5 - . . |'
            '. G4 C5 E5 - - B5 - | - - A5 - G5 - E5 - | F5 - - E5 D5 - - B4 | A4 - - - - - . .')
    blinks = ('A5 - - G5 - - E5 - | G5 - - - - - . . | F5 - - E5 - - C5 - | E5 - - - - - . . |'
              'D5 - - E5 - - F5 - | A5 - - G5 - - F5 - | E5 - - D5 - - C5 - | B4 - - - G#4 - . .')
    # A gull comes by, and the washing stands still.
    gull = 'Gmaj7|Em7|Am7|D7|Gmaj7|Bm7|Am7|E7'
    glides = ('B4 - - D5 F#5 - - - | - - E5 - D5 - B4 - | C5 - - E5 G5 - - - | - - F#5 - E5 - C5 - |'
              'D5 - - F#5 B5 - - - | - - A5 - F#5 - D5 - | G5 - - E5 C5 - E5 - | D5 - - - B4 - . .')
    lies_on = between(lies, 5, '. E5 G5 B5 - - C6 -', '- - B5 - A5 - E5 -')
    sways = ((GUITAR, .2, '2+3+4 . . 2+3+4 . . 2+3+4 .|. . 2+3+4 . . 2+3+4 . .', 45), (BASS, .34, '1 - - . 5 - - .'),
             (shaker, .3, 'x x x x x x x x'), (rim, .4, 'x . . x . . x .|. . x . . x . .'))
    return dict(bar=2.25, free=.2, softly=1, parts=(
        part(roof, (FLUTE, .23, lies), *sways),
        part(breeze, (FLUTE, .23, blinks), sways[0], (BASS, .34, comes_back(8, '1 - - . 5 - - .|1 - - . 5 - < .')), (shaker, .4, comes_back(8, '. . x . x . x .|x x x x x x x x'))),
        part(gull, (VIBRAPHONE, .34, glides), (GUITAR, .3, '1 . 3 4 . 5 4 3|1 . 3 5 . 4 3 .', 45), (STRINGS, .03, '2+4 - - - - - - -', 47), (BASS, .34, '1 - - - - - - -')),
        retold(roof, lies_on, (CLARINET, .19), (FLUTE, .11), sways[1][:2], (VIBRAPHONE, .1, '. . . . . . . .|. . . . . . 5 6', 48), sways[0], *sways[2:]), 'Am7'))


def lamps_go_on():
    """On a bedside table stands a box with a key in its back."""
    lid, sky = 'D|G|A7|D|Bm|Em|G/A7|D', 'G|D|Em|A7'
    turns = ('A5 - F#5 G5 A5 - D6 - | B5 - - - - - . . | G5 - E5 F#5 G5 - C#6 - | A5 - - - - - . . |'
             'F#5 - D5 E5 F#5 - B5 - | G5 - - - - - F#5 G5 | B5 - A5 - G5 - E5 - | D5 - - - - - . .')
    far = 'B5 - - A5 B5 - D6 - | A5 - - - F#5 - . . | G5 - - F#5 G5 - B5 - | E5 - - - - - . .'
    # Where it holds its breath, a glass on the same table has something to say.
    says = '. . | . . . . D5 B4 C#5 D5 | . . | . . . . A4 B4 C#5 D5 | . . | . . | . . | . . . . A4 F#4 G4 A4'
    nods = '. . | . . | . . | . . . . C#5 E5 G5 .'
    agrees = '. . | . . . . G5 E5 D5 B4 | . . | . . . . . F#5 E5 C#5 | . . | . . | . . | . . . . A5 F#5 D5 .'
    # Before it runs down, it gets as high as it can, and a cello sinks.
    ends = between(turned(turns, 'B5 - D6 - A#5 - D6 -', 'F#6 - - - D6 - . .'), 3, 'G5 - E5 F#5 G5 - E6 -', 'C#6 - - - A5 - . .')
    sinks = ('F#4 - - - D4 - - - | D4 - - - G4 - - - | G4 - - - E4 - - - | C#4 - - - F#4 - - - |'
             'F#4 - - - D4 - - - | E4 - - - G4 - - - | G4 - - - - - - - | F#4 - - - - - . .')
    comb = '1 - 3 - 4 - 3 -|1 - 3 - 5 - 3 -'
    # Then it has to be wound up, and who does that hums.
    key, winds = 'Bm|F#m|G|D|Em|Bm|G|A7', ('F#4 - - - D4 - - - | C#4 - - - E4 - F#4 - | G4 - - - B4 - - A4 | F#4 - - - - - . . |'
                                          'G4 - - - E4 - - - | D4 - - - F#4 - A4 - | B4 - - A4 G4 - - - | E4 - - - - - . .')
    # What it stands on hums along.
    hums = '1 - - - - - - -'
    return dict(bar=2.75, loud=LOUD - 1, parts=(
        part(lid, (MUSIC_BOX, .4, turns), (MUSIC_BOX, .28, comb, 50), (GLASS, .25, says), (BASS, .28, '|'.join(['.'] * 4 + [hums] * 4))),
        part(sky, (MUSIC_BOX, .36, far), (GLASS, .13, '3+4 - - - - - - -', 50), (GLASS, .25, nods), (STRINGS, .03, '1+3+5 - - - - - - -', 43), (BASS, .28, hums)),
        part(key, (CELLO, .12, winds), (GLASS, .16, '. . 3 - 4 - 5 -|. . 5 - 4 - 3 -', 50), (MUSIC_BOX, .24, comes_back(8, comb), 50),
             (STRINGS, .03, '1+3+5 - - - - - - -', 43), (BASS, .3, '1 - - - 5 - - -')),
        part(between(turned(lid, 'G/Gm', 'D'), 4, 'F#m'), (MUSIC_BOX, .4, ends), (MUSIC_BOX, .28, comb, 50), (GLASS, .25, agrees), (CELLO, .07, sinks), (BASS, .34, hums)), 'D'))


def night_shift():
    """On tiptoe, past the door of the senior doctor. The floor knows all about it."""
    ward, stairs = 'Am7|Am7|Am7|Am7|Dm7|Dm7|Am7|Am7|F6|E7|Am7|E7', 'Dm7|G7|C6|F6|Dm7|E7'
    creeps = ('A3 . C4 . D4 C4 . E4 | - . D4 C4 A3 . . . | A3 . C4 . D4 C4 . G4 | - . E4 D4 C4 . . . |'
              'A3 . C4 . D4 C4 . F4 | - . D4 C4 A3 . . . | A3 . C4 . D4 C4 . E4 | - . D4 C4 A3 . . . |'
              'C5 . A4 . F4 . E4 D4 | E4 . D4 B3 G#3 . . . | A3 . C4 . D4 C4 . A3 | . . . . . . . .')
    floor = '. . . . . . . . | . . . . . . 5 6 | . . . . . . . . | . . . . . 6 5 .'
    climbs = 'F4 - - E4 D4 - F4 - | B4 - - A4 G4 - . . | E4 - - D4 C4 - E4 - | A4 - - G4 F4 - . . | D4 . E4 . F4 . A4 . | G#4 . E4 . B3 . . .'
    leaves = 'A3 . C4 . D4 C4 . E4 | - . D4 C4 A3 . . . | F4 . D4 . E4 . B3 . | A3 . . . . . . .'
    walks = (BASS, .4, '1 - 3 - 5 - 3 -|1 - 3 - 5 - < -'), (snap, .8, '. . x . . . x .')
    return dict(bar=2.6, swing=.33, free=.05, parts=(
        part(ward, (CLARINET, .24, creeps), (MARIMBA, .35, moved(creeps, 12)), (PIZZICATO, .8, floor, 48), *walks),
        part(stairs, (CLARINET, .24, climbs), (MARIMBA, .35, moved(climbs, 12)), (VIBRAPHONE, .06, '2+3+4 - - - - - - -', 48), *walks),
        part('Am7|Am7|Dm7/E7|Am7', (CLARINET, .24, leaves), (MARIMBA, .35, moved(leaves, 12)), (PIZZICATO, .8, floor, 48), *walks), 'Am'))


def lullaby_of_the_boats():
    """All beds of the ward lie at anchor."""
    bay, sea = 'F|Dm|Gm|C7|F|A#|F/C7|F', 'Dm|Am|A#|F|Gm|D7|Gm|C7'
    rocks = ('C4 - C4 A4 - G4 | F4 - G4 A4 - . | D4 - D4 A#4 - A4 | G4 - - - - . | C4 - C4 C5 - A4 | A#4 - G4 D4 - . | A4 - F4 G4 - E4 | F4 - - - - .')
    drifts = 'A4 - - F4 - A4 | C5 - - A4 - . | D5 - - A#4 - D5 | C5 - - - - . | A#4 - A4 G4 - A#4 | A4 - F#4 D4 - . | G4 - A4 A#4 - D5 | C5 - - A#4 - G4'
    # Somebody rows out to where the moon lies on the water.
    moon = 'Am|Em|F|C|Am|D7|Gm|C7'
    rows = 'E4 - - - C4 D4 | E4 - - B3 - . | C4 - F4 - A4 - | G4 - - - - . | A4 - - - G4 E4 | F#4 - - A4 - . | A#4 - A4 - G4 - | E4 - - - - .'
    home = between(rocks, 5, 'A4 - C5 F5 - C5', 'D5 - A#4 G4 - .')
    waves, keel = (HARP, .34, '1 3 4 5 4 3|1 3 4 6 4 3', 41), '1 - - - - -'
    return dict(bar=2.7, free=.4, parts=(
        part(bay, (CELLO, .24, rocks), waves, (BASS, .38, '|'.join(['.'] * 4 + [keel] * 4))),
        part(sea, (FLUTE, .17, drifts), (STRINGS, .03, '2+4 - - - - -', 43), waves, (BASS, .38, keel)),
        part(moon, (CLARINET, .22, rows), (HARP, .24, '1+3+5 - - - - -|1+4+6 - - - - -', 41), (GLASS, .16, '. . . . . .|. . . . 5 6', 48), (BASS, .38, keel)),
        retold(bay, moved(home, 12), (FLUTE, .17), (CLARINET, .16), (BASS, .38), (GLASS, .05, '5 - - 6 - -', 48), waves), 'F'))


def rag_of_the_lost_forms():
    """Somebody has sorted them by colour. Two of these bars are as long as one of the others'."""
    desk, drawer = 'C|G7|C|C|C|F|D7|G7', 'F|F|C7|C7|C7|C7|F|F|F|D7|Gm|Gm|A#|F|C7|F/G7'
    home = 'C|G7|C|C7|F|C|D7/G7|C'
    sorts = ('E5 - G5 E5 - C5 - - | D5 - F5 D5 - B4 - - | C5 - D5 E5 - G5 - A5 | - - G5 - - - . . |'
             'E5 - G5 E5 - C5 - - | F5 - A5 F5 - C5 - - | D5 - F#5 A5 - C6 - A5 | - - G5 - - F5 - -')
    finds = turned(sorts, '- - A#5 - - - . .', 'A5 - F5 A5 - C6 - -', 'G5 - E5 C5 - E5 - -', 'D5 - F#5 A5 - G5 F5 D5', 'C5 - - - . . . .')
    opens = ('A5 - - - G#5 A5 - F5 | - - C5 - - - . . | A#5 - - - A5 A#5 - G5 | - - E5 - - - . . | C5 - E5 G5 - A#5 - - | A5 - G5 E5 - G5 - - |'
             'F5 - A5 C6 - A5 - F5 | - - C5 - - - . . | A5 - - - G#5 A5 - F5 | - - F#5 - - A5 - - | A#5 - - - A5 G5 - D5 | - - A#4 - - - . . |'
             'D5 - F5 A#5 - D6 - - | C6 - A5 F5 - A5 - - | G5 - A5 G5 - E5 - - | F5 - - - . . . .')
    # Whoever looks under the cupboard finds the ones of last year. The left hand holds its breath.
    under = 'Am|E7|Am|Am|Dm|Am|B7|E7|Am|E7|Am|A7|Dm|Am|D7|G7'
    crawls = ('A3 - C4 E4 - A3 - - | G#3 - B3 E4 - G#3 - - | A3 - B3 C4 - E4 - C4 | - - A3 - - . . . | D4 - F4 A4 - D4 - - | C4 - E4 A4 - C4 - - |'
              'B3 - D#4 F#4 - A4 - F#4 | - - E4 - - . . . | A3 - C4 E4 - A3 - - | G#3 - B3 E4 - G#3 - - | A3 - C4 E4 - G4 - E4 | - - C#4 - - A3 C#4 E4 |'
              'F4 - - D4 F4 A4 - - | E4 - - C4 E4 A4 - - | F#4 - A4 C5 - A4 - F#4 | F4 - D4 B3 - G3 A3 B3')
    left, chords = (GRAND, .35, '1 - . . 5 - . .'), '. . 2+3+4 . . . 2+3+4 .'
    strides = left, (PIANO, .16, chords, 43)
    return dict(bar=1.32, free=.04, softly=2, parts=(
        part(desk, (PIANO, .4, sorts), *strides),
        part(home, (PIANO, .4, finds), *strides),
        part(drawer, (PIANO, .38, opens), left, (PIANO, .2, comes_back(16, chords + '|3+4 . 2+3+4 . 3+4 . 2+3+4 .'), 43)),
        part(under, (GRAND, .28, crawls), (PIANO, .17, '3+4+5 . . . . . . .', 43), (MARIMBA, .4, '. . . . . . . .|. . . . . . . .|. . . . . . . .|. . . . . 7 6 5', 50)),
        retold(home, finds, (MARIMBA, .5), (PIANO, .26), left[:2], strides[1]), 'C'))


def harvest_in_the_herb_garden():
    """Somebody has found out what the old oil drums are good for."""
    beds, path = 'D|A7|A7|D|D|G|D/A7|D', 'G|C|D7|G|Em|C|Bm|A7'
    picks = ('D5 . D5 F#5 - A5 - F#5 | - - E5 - . . . . | E5 . E5 G5 - B5 - G5 | - - F#5 - . . . . |'
             'D5 . D5 F#5 - A5 - D6 | - - B5 - . . G5 . | F#5 . A5 F#5 E5 . C#5 E5 | D5 . A4 . D5 . . .')
    # The last basket is the highest, and who carries it down the ladder meets who climbs up.
    reaches = between(turned(picks, 'G5 . B5 D6 C#6 . E6 .', 'D6 . A5 . D6 . . .'), 3, 'E5 . G5 B5 - C#6 - E6', '- - D6 - . . . .')
    climbs_down = ('A4 . A4 F#4 - D4 - A4 | - - C#5 - . . A4 . | C#5 . A4 G4 - E4 - A3 | - - D4 - . . F#4 . |'
                   'D5 . A4 F#4 - A4 - D4 | - - G4 - . . B4 . | B4 . G4 E4 E4 . C#4 . | D4 . F#4 . A4 . . .')
    asks = 'B5 - - A5 - - G5 - | . . . . . . . . | A5 - - F#5 - - E5 - | . . . . . . . . | G5 - - F#5 - - E5 - | . . . . . . . . | F#5 - - E5 - - D5 - | E5 . . E5 . . E5 .'
    bees = '. . . . . . . . | . . 5 4 5 . 6 .'
    beat = ((GUITAR, .17, '2+3+4 . . 2+3+4 . . 2+3+4 .|2+3+4 . . 2+3+4 . 3+4 2+3+4 .', 50), (BASS, .36, '1 - . 5 - . 1 .|1 - . 5 - . < .'), (shaker, .36, 'x . x x x . x x'))
    return dict(bar=1.9, softly=3, parts=(
        part(beds, (STEEL_DRUM, .36, picks), *beat),
        part(path, (STEEL_DRUM, .36, asks), (MARIMBA, .36, bees, 48), *beat),
        retold(beds, between(picks, 5, 'F#5 . A5 D6 - C#6 - B5', '- - G5 - . . B5 .'),
               (MARIMBA, .5), (STEEL_DRUM, .18), beat[1][:2], (rim, .3, 'x . . x . . x .'), beat[0], beat[2]),
        part(path, (FLUTE, .2, asks), (STEEL_DRUM, .3, bees, 48), (BASS, .36, comes_back(8, '1 - . 5 - . 1 .|1 - . 5 - . < .')),
             (shaker, .4, comes_back(8, 'x . x . x . x .|x x x x x x x x'))),
        part(turned(beds, 'Em/A7', 'D'), (STEEL_DRUM, .36, reaches), (MARIMBA, .36, climbs_down), (rim, .3, 'x . . x . . x .'), *beat), 'D69'))


def path_that_bends():
    """Five steps to a bar: whoever counts, stumbles, and whoever doesn't is there already."""
    garden, pond = 'Gmaj7|Am7|Em7|D|G6|Am7|D7|G6', 'C6|Bm7|Am7|G6|C6|Bm7|Am7|D7'
    bends = ('D5 - E5 D5 B4 - D5 - - - | C5 - D5 C5 A4 - C5 - - - | B4 - D5 E5 G5 - F#5 - E5 - | D5 - - - - - . . . . |'
             'D5 - E5 D5 B4 - G5 - - - | E5 - F#5 E5 C5 - A5 - - - | A5 - G5 F#5 E5 - D5 - F#5 - | G5 - - - - - . . . .')
    looks = ('E5 - - G5 - - E5 - - - | D5 - - F#5 - - D5 - - - | C5 - - E5 - - C5 - D5 - | B4 - - - - - . . . . |'
             'G5 - - A5 - - G5 - - - | F#5 - - A5 - - B5 - - - | C6 - B5 - A5 - G5 - E5 - | F#5 - - - D5 - . . . .')
    # Where the bridge is, one can look down, and it is deep.
    bridge = 'Bm7|Em7|A7|D|Bm7|F#m7|Em7|D7'
    sees = ('F#5 - - D5 - - B4 - - - | G5 - - E5 - - D5 - E5 - | C#5 - - E5 - - G5 - - - | F#5 - - - - - A4 - D5 - |'
            'F#5 - - D5 - - F#5 - B5 - | A5 - - E5 - - C#5 - - - | B4 - - D5 - - E5 - G5 - | F#5 - - - - - . . . .')
    steps = (BASS, .38, '1 - - - - - 5 - - -|1 - - - - - 5 - < -'), (brush, .2, 'x . . x . . x . x .'), (PIANO, .17, '. . . 2+3+4 . . 2+3+4 - - .', 45)
    return dict(bar=2.15, softly=1, parts=(
        part(garden, (VIBRAPHONE, .3, bends), *steps),
        part(pond, (VIBRAPHONE, .38, looks), steps[2], (BASS, .38, comes_back(8, '1 - - - - - 5 - - -|1 - - - - - 5 - < -')),
             (brush, .3, comes_back(8, 'x . . x . . x . x .|x . x x . x x x x x'))),
        part(bridge, (PIANO, .4, sees), (PIZZICATO, .6, '1 . 3 . 4 . 5 . 4 .|1 . 3 . 5 . 4 . 3 .', 45),
             (STRINGS, .03, '2+4 - - - - - - - - -', 45), (BASS, .38, '1 - - - - - - - - -')),
        retold(garden, between(bends, 5, 'G5 - E5 D5 B4 - D5 - - -', 'C5 - D5 E5 G5 - E5 - - -'), (FLUTE, .17), (VIBRAPHONE, .18), steps[0][:2], *steps[1:]), 'G69'))


def title():
    """Whoever comes by hears it from outside: the tune of the house, whistled, and answered, and in the end nobody can help joining in."""
    brushes, high = (brush, .24, TAPS), moved(ASKS, 12)

    def plays(chords, pattern, *lines):
        return part(chords, *lines, (PLUCK, .26, pattern, 47), (BASS, .36, TWO), (STRINGS, .02, '2+3+4 - - - - - - -', 43))

    return piece(2.24, (plays(HOME, CHOPS, (WHISTLE, .22, high)),
                        plays(ANSWER, STRUMS, (CLARINET, .25, TELLS), echo(ANSWER, TELLS), brushes),
                        plays(OUT, CHOPS, (MARIMBA, .6, SKY), (CLARINET, .14, below(OUT, SKY))),
                        plays(HOME, STRUMS, (FLUTE, .2, high), (WHISTLE, .15, below(HOME, high)), (MARIMBA, .17, SKIPS, 48), brushes)), swing=.22)


def wheel():
    """The lucky wheel: light on its feet and a little cheeky, in G. It plays in a window, behind which music is softer."""
    turn, lift = 'G|Em|C|D|G|Em|Am/D|G', 'C|D|Bm|Em|C|G|Am|D'
    hop = ('G4 . D5 B4 - D5 . . | G4 . E5 B4 - E5 . . | G4 . E5 C5 - E5 D5 C5 | A4 - F#4 D5 - - . . |'
           'G4 . D5 B4 - D5 . . | G4 . G5 E5 - G5 . . | C5 D5 E5 - F#5 - A5 - | G5 - . D5 . G5 . .')
    bolder = ('G4 . D5 B4 D5 G5 . . | G4 . E5 B4 E5 G5 . . | G4 . E5 C5 - E5 G5 E5 | F#5 - D5 A4 - - . . |'
              'G4 . D5 B4 D5 G5 . . | B4 . G5 E5 - B5 . . | A5 - E5 C5 F#5 - D5 A4 | G4 . B4 . D5 . . .')
    swing = ('G4 E5 - D5 C5 - E5 - | A4 F#5 - E5 D5 - . . | F#4 D5 - C5 B4 - D5 - | B4 E5 - D5 B4 - . . |'
             'C5 - D5 - E5 - G5 - | D5 - - E5 D5 - B4 - | C5 - D5 - E5 - A5 - | G5 - F#5 - - - . .')

    # For a moment it seems to stand still.
    holds = 'Em|Am|D|G|Em|Am|B7|D7'
    shivers = ('E5 . B4 G4 . B4 E5 . | E5 . C5 A4 . C5 E5 . | F#5 . D5 A4 . D5 F#5 . | G5 - - D5 B4 - . . |'
               'G5 . E5 B4 . E5 G5 . | A5 . E5 C5 . E5 A5 . | B5 - A5 - F#5 - D#5 - | C5 - A4 - F#4 - . .')

    def plays(chords, *lines):
        return part(chords, *lines, (BASS, .33, '1 . 5 . 1 . 5 <'), (PLUCK, .34, '. 3+4 . 3+4 . 3+4 . 3+4', 43))

    return piece(1.6, (plays(turn, (PIZZICATO, 1.2, hop)),
                       plays(turn, (MARIMBA, .5, hop), (BELL, .07, hop), (CLARINET, .09, '3 - - - 4 - - -|4 - - - 3 - - -', 43)),
                       plays(lift, (CLARINET, .21, swing)),
                       part(holds, (PIANO, .36, shivers), (STRINGS, .04, '2+3+4 - - - - - - -', 43), (BASS, .36, '1 - - - - - - -')),
                       plays(turn, (PIZZICATO, 1.1, bolder), (BELL, .08, '. . . . . . 6 -', 43))), swing=.2, loud=LOUD + 4)


def challenge():
    """A challenge: a clock walks in it, in A minor, and still nobody gets nervous."""
    run, hope = 'Am|F|Dm|E|Am|F|Dm/E|Am', 'F|G|C|Am|F|G|E|E7'
    call = ('A4 . E5 F5 - E5 C5 . | F4 . C5 D5 - C5 A4 . | A4 . D5 E5 - F5 D5 . | E5 - D5 B4 G#4 - . . |'
            'A4 . E5 F5 - E5 C5 . | C5 . F5 G5 - A5 F5 . | F5 - A5 C6 B5 - G#5 E5 | A5 - . E5 . A4 . .')
    bolder = ('A4 C5 E5 F5 - E5 C5 . | F4 A4 C5 D5 - C5 A4 . | A4 D5 F5 A5 - F5 D5 . | E5 - D5 B4 G#4 - . . |'
              'A4 C5 E5 F5 - E5 C5 . | C5 F5 A5 C6 - A5 F5 . | F5 - A5 D6 B5 - G#5 E5 | A5 - . E5 . A4 . .')
    answer = ('A4 - - - C5 - D5 - | D5 - - C5 B4 - D5 - | E5 - - - F5 - G5 - | E5 - - D5 C5 - . . |'
              'F5 - - E5 F5 - A5 - | G5 - F5 - D5 - G5 - | B5 - - A5 G#5 - E5 - | D5 - - C5 B4 - G#4 -')

    # Somebody comes down the stairs meanwhile, one after the other.
    stairs = ('A4 - - - G4 - - - | F4 - - - E4 - - - | F4 - - - D4 - - - | E4 - - - G#4 - - - |'
              'A4 - - - G4 - - - | F4 - - - E4 - - - | D4 - - - E4 - - - | C4 - - - . . . .')
    low, replies = shared(call)

    def plays(chords, *lines, bass='1 . 1 . 5 . < .'):
        return part(chords, *lines, (PIZZICATO, .5, '1 3 4 3 2 3 4 3', 45), (BASS, .36, bass), (STRINGS, .025, '2+3+4 - - - - - - -', 43),
                    (snap, .7, 'x . x . x . x .|x . x . x . x .|x . x . x . x .|x . x . x x x x'))

    return piece(1.92, (plays(run, (MARIMBA, .55, call)),
                        plays(run, (CLARINET, .26, moved(low, -12)), (MARIMBA, .6, replies), bass=WALK),
                        plays(hope, (PIANO, .32, answer)),
                        plays(run, (PIANO, .3, bolder), (CELLO, .2, stairs), bass='1 . 5 . 3 . < .|3 . 1 . 5 . < .'),
                        plays(hope, (FLUTE, .26, answer), (PIANO, .2, below(hope, answer)), bass=WALK)))


# The game knows the first piece as city_sound, and the others as its takes. Which of them are quiet stands in src/app/sound/bustle.cpp.
HOSPITAL = (round_of_the_house, march_of_the_trolleys, waltz_with_a_drip_stand, siesta_on_the_roof, lamps_go_on, night_shift, lullaby_of_the_boats, rag_of_the_lost_forms,
            harvest_in_the_herb_garden, path_that_bends)
heard_in = [('choujiang_bg', 0, 7)]
for number, make in enumerate(HOSPITAL, 1):
    name, score = 'city_sound' + f'_{number}' * (number > 1), make()
    sound(f'sound/{name}', lambda score=score, number=number: piece(seed=number, **score), FINE)
    heard_in += [(name, start, key) for start, key in keys(score['bar'], score['parts'])]
text('sound/keys.txt', ''.join(f'sound/{name}.mp3 {start:.2f} {key}\n' for name, start, key in heard_in))
for name, make in {'title': title, 'choujiang_bg': wheel, 'challenge_bgm': challenge}.items():
    sound(f'sound/{name}', make, FINE)
