"""The music. The hospital's own are eleven pieces, and whoever has heard them for an evening knows each by its first bar: none has the pace, the
step, the leading voice or the company of another.

They play for as long as somebody plays, so nothing in them demands to be heard: every tune leaves room to breathe, and before the next piece
the game lets the house be heard. No tune comes back as it was: somebody else has it, or it has gone higher, another one is sung to it, or the same
notes lie on other chords. What the player hears with it (sounds.py) has its notes in C, or D, E, G and A: so they are in C, F, G and D, and
in what goes with them in minor. How the band plays stands in band.py.
"""
from air import FINE
from band import (ACCORDION, BASSOON, CELLO, FELT, FRENCH_HORN, GUITAR, HUMMING, LOUD, LOW_PIZZICATO, MUSIC_BOX, TROMBONE, TRUMPET, TUBA, UKULELE,
                  VIBRAPHONE, VIOLIN, accompaniment, below, between, brush, deep_drum, flat_hand, high_drum, keys, moved, open_drum, part, piece, shaker, shared, snap, turned, winds)
from studio.easel import sound, text
from studio.tones import BASS, BELL, CLARINET, FLUTE, MARIMBA, PIZZICATO, PLUCK, STRINGS, WHISTLE

# What the hands do: two to a bar, the off beats, a bass that walks. Four bars are never four times the same.
CHOPS = '. . 2+3+4 . . . 2+3+4 .|. . 2+3+4 . . . 2+3+4 .|. . 2+3+4 . . 3 2+4 .|. . 2+3+4 . 3+4 . . 3'
STRUMS = '. . 2+3+4 . . 3+4 2+3+4 .|. . 2+3+4 3 . 3+4 2+3+4 .|. . 2+3+4 . . 3+4 2+3+4 .|. 3 2+3+4 . 2+3 3+4 . 4'
SKIPS = '1 . 3 . 2 . 4 3|1 . 3 . 4 . 3 .|1 . 3 . 2 . 4 5|. 4 3 . 5 . 4 3'
TWO = '1 - - . 5 - - .|1 - - . 5 - < .|1 - - 5 3 - - .|1 - 3 . 5 - < .'
WALK = '1 - 3 - 5 - < -|1 - 5 - 3 - < -|1 - 3 - 5 - 3 <|1 - - 3 5 - < -'
TAPS = '. . x . . . x .|. . x . . . x x|. . x . . . x .|. . x . x . x x'

# The tune of the house: somebody jumps up to ask, asks again and sees a little more each time, and comes down by steps.
HOME = 'C6|C#dim|Dm7|G7|Em7|A7|Dm7/G7|C6'
ASKS = ('G4 . E5 G5 - E5 . . | G4 . E5 F5 - E5 C#5 . | D5 - E5 F5 - A5 . . | G5 - F5 E5 D5 - . . |'
        'G4 . E5 G5 - E5 . . | G4 . E5 G5 - A5 . . | C6 - B5 A5 G5 - F5 D5 | E5 - . G4 . C5 . .')
# Who climbs onto the roof sees the sea.
OUT = 'F6|G7|Em7|Am7|Dm7|G7|C6|C7'
SKY = ('E5 - F5 - A5 - - G5 | F5 - - D5 - - . . | D5 - E5 - G5 - - F5 | E5 - - C5 - - . . |'
       'C5 - D5 - F5 - - E5 | D5 - G5 - A5 - B5 - | C6 - - B5 A5 - G5 - | E5 - - D5 C5 - . .')


def hushed(chords, *lines):
    """Nobody has the tune, and the hospital is heard. Whoever keeps step goes on: where all stop, one thinks that it has broken off, so few pieces do."""
    return part(chords, (FLUTE, 0, '. .'), *lines)


def round_of_the_house():
    """The morning's round: whoever has a ukulele under his arm can't help whistling."""
    # The last time it sees further, and comes home by another way.
    home = turned(HOME, 'F6/Fm6', 'C6')
    sees = between(turned(ASKS, 'A5 - C6 D6 - C6 G#5 -', 'G5 - . E5 . C6 . .'), 3, 'D5 - F5 A5 - C6 . .', 'B5 - A5 G5 F5 - . .')
    # In the middle there is only the ukulele, and it tells what it saw from the roof.
    roof, alone = turned(OUT, 'Em7', 'A7'), turned(SKY, 'B5 - - A5 G5 - E5 -', 'C#5 - E5 - A5 - . .')
    asks, agrees = shared(ASKS)
    return dict(bar=2.3, swing=.3, parts=(
        part(HOME, (WHISTLE, .26, ASKS), (PLUCK, .4, CHOPS, 43), up=5),
        part(HOME, (WHISTLE, .26, asks), (UKULELE, 1.1, agrees), (PLUCK, .36, STRUMS, 43), (BASS, .3, TWO), (brush, .26, TAPS), up=5),
        part(roof, (UKULELE, .8, alone), (UKULELE, .4, '1 . 3 . 2 . 3 .|1 . 3 . 2 3 4 .', 43), up=5),
        part(home, (WHISTLE, .26, sees), (WHISTLE, .12, below(home, sees)), (PLUCK, .36, STRUMS, 43), (BASS, .32, WALK), (brush, .28, TAPS), up=7), 'G69'))


def march_of_the_trolleys():
    """Twelve trolleys in a row, and behind them five who have brought their horns. The one with the trombone has wanted to sing all his life."""
    street, square = 'F|F|C7|F|F|A#|F/C7|F', 'F|F|C7|F|F|Gm|A#/C7|F'
    rolls = ('C5 - C5 D5 C5 - A4 - | F4 - A4 - C5 - . . | A#4 - A#4 C5 A#4 - G4 - | A4 - - - - - . . |'
             'C5 - C5 D5 C5 - A4 - | D5 - F5 - D5 - . . | C5 - A4 - G4 - A4 G4 | F4 - - - - . . .')
    arrives = turned(rolls, 'C5 - C5 D5 C5 - F5 - ', 'D5 - E5 F5 G5 - . .', 'F5 - D5 - C5 - E5 -', 'F5 - - - - . . .')
    yard = 'Dm|Am|Gm|Dm|A#|F|G7|C7'
    sings = ('D4 - - C4 A3 - F3 - | A3 - - G3 E3 - . . | A#3 - - A3 G3 - A#3 - | A3 - - - - - . . |'
             'D4 - - C4 A#3 - F3 - | A3 - - G3 F3 - . . | G3 - B3 - D4 - F4 - | E4 - - - C4 - . .')
    # They come home one step higher. The one with the trombone has the tune at last, and when the trumpets take it back, he sings on below them.
    home = 'F|F|C7|F7|A#|Bdim|F/C7|F'
    crowns = ('. . . . . . A4 C5 | F5 - - - - - . . | . . . . . . C5 E5 | F5 - - - C5 - D#5 - |'
              'D5 - D5 F5 D5 - F5 - | F5 - G#5 - F5 - D5 - | C5 - F5 - E5 - G5 - | F5 - - - - . . .')
    leads = turned(moved(rolls, -12), 'A#3 - - - F3 - A#3 -', 'B3 - - - D4 - F4 -', 'A3 - C4 - A#3 - - -', 'A3 - C4 - F4 - . .')
    step = (TUBA, .11, '1 - . . 5 - . .'), (TROMBONE, .17, '. . 2 . . . 3 .|. . 3 . . . 2 .', 40)
    return dict(bar=2.1, free=.04, loud=LOUD + 1, softly=0, parts=(
        part(street, (TRUMPET, .17, rolls), (FRENCH_HORN, .16, below(street, rolls)), *step),
        part(square, (TRUMPET, .21, arrives), (TRUMPET, .12, below(square, arrives)), (FRENCH_HORN, .13, '3 - - - 4 - - -|4 - - - 3 - - -', 41), *step),
        hushed('F', *step),
        part(yard, (TROMBONE, .24, sings), (FRENCH_HORN, .09, '1+3 - - - - - . .|1+2 - - - - - . .', 48),
             (TRUMPET, .07, '. . . . . . . .|. . . . . . 2 3', 53), (TUBA, .13, '1 - - - - - . .')),
        part(home, (TRUMPET, .25, crowns), (TRUMPET, .13, below(home, crowns)), (TROMBONE, .2, leads),
             (FRENCH_HORN, .15, '. . 3+4 . . 3+4 3+4 .|. . 3+4 . . . 3+4 .', 43), (TUBA, .13, '1 - 3 - 5 - 3 -|1 - 5 - 3 - < -'), up=2), 'G'))


def waltz_with_a_drip_stand():
    """It has four wheels, and leads. Somebody on the bench has an accordion, and both hands full."""
    hall, window = 'Dm|Dm|Gm|Gm|A7|A7|Dm|Dm|Dm|D7|Gm|Gm|Dm|A7|Dm|Dm', 'F|F|C7|C7|Gm|C7|F|F|F|F|C7|C7|Gm|C7|F|A7'
    turns = ('A4 - D5 - F5 - | A5 - - - G5 F5 | G5 - - - F5 E5 | D5 - - - . . | A4 - C#5 - E5 - | G5 - - - F5 E5 | F5 - - - E5 D5 | A4 - - - . . |'
             'A4 - D5 - F5 - | A5 - - - C6 A5 | A#5 - - - A5 G5 | D5 - - - . . | F5 - E5 F5 A5 - | G5 - - - E5 C#5 | D5 - - - - - | - - . . . .')
    # Halfway through the last round the sun comes in, and all that was minor is major.
    light = turned(hall, *'D|D7|G|Gm|D|A7|D|D'.split('|'))
    leads = turned(between(turns, 5, 'E5 - G5 - C#6 -', 'A5 - - - G5 E5'), 'D5 - F#5 - A5 -', 'C6 - - - A5 F#5', 'B5 - D6 - B5 -', 'A#5 - - - G5 -',
                   'F#5 - E5 F#5 A5 -', 'G5 - B5 - C#6 -', 'D6 - - - - -', '- - . . . .')
    whirls = ('C5 - F5 - A5 - | C6 - - A5 - - | A#5 - G5 - E5 - | C5 - - - . . | D5 - G5 - A#5 - | D6 - - C6 - A#5 | A5 - G5 - E5 - | F5 - - - . . |'
              'C5 - F5 - A5 - | C6 - - F6 - - | E6 - C6 - A#5 - | G5 - - - . . | D5 - G5 - A#5 - | E6 - - D6 - A#5 | A5 - G5 - F5 - | E5 - - - . .')
    left = (ACCORDION, .15, '1 - . . . .|5 - . . . .'), (ACCORDION, .085, '. . 2+3+4 . 2+3+4 .', 43)
    return dict(bar=1.16, free=.3, softly=3, parts=(
        part(hall, (ACCORDION, .2, turns), *left),
        part(window, (ACCORDION, .2, whirls), *left),
        hushed('Dm|Dm', *left),
        # Once, it tells what it has heard in there behind its hand.
        part(hall, (ACCORDION, .14, moved(turns, -12)), (ACCORDION, .05, '3+4 - - - - -', 38)),
        part(light, (ACCORDION, .2, leads), (ACCORDION, .11, below(light, leads)), (ACCORDION, .1, '1 2 3 4 3 2|5 4 3 2 3 4', 45), left[0]), 'D'))


def siesta_on_the_roof():
    """It is warm, and nothing swings but the washing. Two guitars lie in the shade, and somebody with each of them."""
    roof, breeze = 'Am7|Am7|Dm7|G7|Cmaj7|Am7|Dm7/E7|Am7', 'Fmaj7|Em7|Dm7|Cmaj7|Dm7|F6|Am7|E7'
    lies = ('. A4 C5 E5 - - G5 - | - - E5 - D5 - . . | . A4 D5 F5 - - A5 - | - - F5 - E5 - . . |'
            '. G4 C5 E5 - - B5 - | - - A5 - G5 - E5 - | F5 - - E5 D5 - - B4 | A4 - - - - - . .')
    blinks = ('A5 - - G5 - - E5 - | G5 - - - - - . . | F5 - - E5 - - C5 - | E5 - - - - - . . |'
              'D5 - - E5 - - F5 - | A5 - - G5 - - F5 - | E5 - - D5 - - C5 - | B4 - - - G#4 - . .')
    lies_on = between(lies, 5, '. E5 G5 B5 - - C6 -', '- - B5 - A5 - E5 -')
    says, replies = shared(lies_on)
    # When the shade has moved on, the same tune lies in another light.
    late, turns_over = 'Fmaj7|Em7|Dm7|G7|Cmaj7|Am7|Dm7/E7|Am7', between(lies_on, 3, '. A4 D5 F5 - - C6 -', '- - B5 - G5 - E5 D5')
    sways = (GUITAR, .34, '2+3+4 . . 2+3+4 . . 2+3+4 .|. . 2+3+4 . . 2+3+4 . .', 39), (GUITAR, .5, '1 - - . 5 - - .')
    return dict(bar=2.45, free=.2, loud=LOUD - 1.5, softly=3, parts=(
        part(roof, (GUITAR, .85, lies), *sways),
        part(roof, (GUITAR, .8, says), (GUITAR, 1, moved(replies, -12)), (GUITAR, .4, '1 . 3 4 . 3 5 .|1 . 4 3 . 5 4 .', 33), (shaker, .2, 'x x x x x x x x')),
        hushed('Am7'),
        part(breeze, (GUITAR, .8, moved(blinks, -12)), (GUITAR, .34, '1 . 3 . 4 . 3 .|1 . 3 . 5 . 4 .', 38)),
        part(late, (GUITAR, .8, turns_over), (GUITAR, .55, below(late, turns_over)), (GUITAR, .4, '1 . 3 4 5 4 3 4|1 . 4 3 5 3 4 3', 33), (shaker, .2, 'x x x x x x x x')), 'Am'))


def lamps_go_on():
    """On a bedside table stands a box with a key in its back."""
    lid, sky = 'D|G|A7|D|Bm|Em|G/A7|D', 'G|D|Em|A7|G|D|Em/A7|D'
    late = turned(lid, 'G/Gm', 'D')
    turns = ('A5 - F#5 G5 A5 - D6 - | B5 - - - - - . . | G5 - E5 F#5 G5 - C#6 - | A5 - - - - - . . |'
             'F#5 - D5 E5 F#5 - B5 - | G5 - - - - - F#5 G5 | B5 - A5 - G5 - E5 - | D5 - - - - - . .')
    far = ('B5 - - A5 B5 - D6 - | A5 - - - F#5 - . . | G5 - - F#5 G5 - B5 - | E5 - - - - - . . |'
           'B5 - - A5 B5 - D6 - | F#6 - - - D6 - . . | B5 - G5 - E5 - C#5 - | D5 - - - - - . .')
    # It gets slower, and stops before it has said all.
    runs_down = 'F#5 - D5 - E5 - F#5 - | - - B5 - - - - - | G5 - - - - - - -'
    ends = between(turned(turns, 'B5 - D6 - A#5 - D6 -', 'F#6 - - - D6 - . .'), 3, 'G5 - E5 F#5 G5 - E6 -', 'C#6 - - - A5 - . .')
    comb, hand = '1 - 3 - 4 - 3 -|1 - 3 - 5 - 3 -', 'x - - x - - x -|- x - - x - . .'
    return dict(bar=2.75, loud=LOUD - .5, parts=(
        part(lid, (MUSIC_BOX, .4, turns), (MUSIC_BOX, .5, comb, 50), up=12),
        part('D|G|A7|D|Bm|Bm|G', (MUSIC_BOX, .34, '|'.join(turns.split('|')[:4] + [runs_down])),
             (MUSIC_BOX, .42, '1 - 5 - 3 - 4 -|3 - 5 - 1 - 4 -|3 - 5 - 1 - 5 -|1 - - - 4 - 3 -|1 - - - 3 - - -|. .|. .', 50), up=12),
        # Then somebody winds it up.
        part('D|D', (winds, .5, hand)),
        part(sky, (MUSIC_BOX, .4, far), (MUSIC_BOX, .5, '1 - - - 4 - - -|1 - - 3 - - 5 -|1 - 4 - - - 3 -', 50), up=12),
        part(late, (MUSIC_BOX, .4, ends), (MUSIC_BOX, .2, below(late, ends)), (MUSIC_BOX, .5, '1 - - 3 - - 4 -|1 - - 5 - - 3 -|1 - - 4 - 3 - -', 50), up=12), 'D'))


def night_shift():
    """On tiptoe, past the door of the senior doctor: four who have left their bows at home."""
    ward, lift = 'Am7|Am7|Am7|Am7|Dm7|Dm7|E7|Am', 'C6|G7|C6|A7|Dm7|G7|C6|E7'
    creeps = ('A3 . C4 . D4 C4 . E4 | - . D4 C4 A3 . . . | A3 . C4 . D4 C4 . G4 | - . E4 D4 C4 . . . |'
              'D4 . F4 . G4 F4 . A4 | - . G4 F4 D4 . . . | E4 . G#4 . B4 . G#4 . | A4 . . . . . . .')
    # The violins have understood.
    nods = '. . | . . . . . C5 D5 E5 | . . | . . . . . E5 D5 C5 | . . | . . . . . F5 G5 A5 | . . | . . . . E5 . A5 .'
    hops = ('E5 . G5 . E5 . C5 . | D5 . . B4 . . G4 . | E5 . G5 . E5 . G5 . | A5 . . . . . . . |'
            'F5 . A5 . F5 . D5 . | B4 . . D5 . . G5 . | E5 . C5 . G4 . C5 . | B4 . . G#4 . . . .')
    # In the end they are past the door, and each dares to go a little higher than the one before.
    stairs = 'Am|F6|C6|G7|Dm7|Bdim|Am7/F6|E7'
    climbs = ('A4 . C5 . D5 C5 . E5 | - . F5 E5 D5 . C5 . | C5 . E5 . F5 E5 . G5 | - . A5 G5 F5 . D5 . |'
              'D5 . F5 . G5 F5 . A5 | - . B5 A5 G#5 . F5 . | E5 . A5 . C6 . A5 . | B5 . E5 . G#5 . . .')
    follows = '. . | . . A3 . C4 . A3 . | G3 . . . E4 . . . | . . B3 . D4 . B3 . | A3 . . . F4 . . . | . . D4 . F4 . D4 . | C4 . . . A3 . F3 . | E3 . G#3 . B3 . . .'
    low = (BASS, .34, '1 . . . 5 . . .|1 . . . 5 . < .')
    return dict(bar=2.2, swing=.33, free=.05, loud=LOUD - .5, parts=(
        part(ward, (PIZZICATO, 1.6, moved(creeps, 12)), low),
        part('Am7|D7|Am7|Fmaj7|Dm7|G7|E7|Am', (LOW_PIZZICATO, .95, creeps), (PIZZICATO, 1.1, nods), (BASS, .36, '1 . 5 . 3 . < .')),
        hushed('Am7'),
        part(lift, (PIZZICATO, 1.4, hops), (LOW_PIZZICATO, .5, '. . 2+3 . . . 2+3 .|. . 3+4 . . . 2+3 .', 40), low),
        part(stairs, (PIZZICATO, 1.5, climbs), (LOW_PIZZICATO, .9, follows), (BASS, .42, '1 . 3 . 5 . < .')), 'Am'))


def lullaby_of_the_boats():
    """All beds of the ward lie at anchor. In the day room stands a piano, and somebody can't sleep."""
    bay, sea = 'F|Dm|Gm|C7|F|A#|F/C7|F', 'Dm|Am|A#|F|Gm|D7|Gm|C7'
    rocks = ('C4 - C4 A4 - G4 | F4 - G4 A4 - . | D4 - D4 A#4 - A4 | G4 - - - - . | C4 - C4 C5 - A4 | A#4 - G4 D4 - . | A4 - F4 G4 - E4 | F4 - - - - .')
    drifts = 'A4 - - F4 - A4 | C5 - - A4 - . | D5 - - A#4 - D5 | C5 - - - - . | A#4 - A4 G4 - A#4 | A4 - F#4 D4 - . | G4 - A4 A#4 - D5 | C5 - - - - .'
    # It begins to get light: the right hand has gone up to the window.
    morning, wakes = between(bay, 5, 'F7', 'A#/A#m'), moved(between(rocks, 5, 'A4 - C5 F5 - C5', 'D5 - A#4 C#5 - .', 'C5 - A4 G4 - E4'), 12)
    waves = (FELT, .3, '1 - 3 5 - -|1 - 3 4 - -|1 - 5 3 - -', 29)
    return dict(bar=2.9, free=.4, softly=2, parts=(
        part(bay, (FELT, .55, rocks), waves),
        hushed('F', waves),
        part(sea, (FELT, .55, drifts), (FELT, .26, '1 - 3 4 - 5|1 - 3 5 - 4', 29)),
        hushed('C7', waves),
        part(morning, (FELT, .5, wakes), (FELT, .24, below(morning, wakes)), (FELT, .3, '1 3 5 6 5 3|1 3 4 6 4 3|1 3 5 7 - 5', 29)), 'F'))


def rag_of_the_lost_forms():
    """Somebody has sorted them by colour. Flute, clarinet and bassoon look for the yellow ones. Two of these bars are as long as one of the others'."""
    desk, drawer = 'C|G7|C|C|C|F|D7|G7', 'F|F|C7|C7|C7|C7|F|F|F|D7|Gm|Gm|A#|F|C7|F/G7'
    home = 'C|G7|C|C7|F|C|D7/G7|C'
    sorts = ('E5 - G5 E5 - C5 - - | D5 - F5 D5 - B4 - - | C5 - D5 E5 - G5 - A5 | - - G5 - - - . . |'
             'E5 - G5 E5 - C5 - - | F5 - A5 F5 - C5 - - | D5 - F#5 A5 - C6 - A5 | - - G5 - - F5 - -')
    finds = turned(sorts, '- - A#5 - - - . .', 'A5 - F5 A5 - C6 - -', 'G5 - E5 C5 - E5 - -', 'D5 - F#5 A5 - G5 F5 D5', 'C5 - - - . . . .')
    # With all forms found, they are a step higher, and have no time for long notes.
    drops = turned(sorts, 'E5 - G#5 B5 - D6 - B5', '- - A5 - - G5 - -')
    dances = ('E5 F5 G5 E5 - C5 E5 - | D5 E5 F5 D5 - B4 D5 - | C5 - D5 E5 - G5 A5 B5 | C6 - A#5 - - - . . |'
              'A5 G#5 A5 C6 - A5 F5 - | G5 F#5 G5 C6 - G5 E5 - | D5 - F#5 A5 - G5 F5 D5 | C5 - - - . . . .')
    under = ('C4 - - - E4 - G4 - | G4 - - - F4 - D4 - | E4 - - - G4 - C5 - | A#4 - G4 - E4 - C4 - |'
             'F4 - - - A4 - C5 - | C5 - - - G4 - E4 - | F#4 - - - F4 - - - | E4 - - - . . . .')
    opens = ('A5 - - - G#5 A5 - F5 | - - C5 - - - . . | A#5 - - - A5 A#5 - G5 | - - E5 - - - . . | C5 - E5 G5 - A#5 - - | A5 - G5 E5 - G5 - - |'
             'F5 - A5 C6 - A5 - F5 | - - C5 - - - . . | A5 - - - G#5 A5 - F5 | - - F#5 - - A5 - - | A#5 - - - A5 G5 - D5 | - - A#4 - - - . . |'
             'D5 - F5 A#5 - D6 - - | C6 - A5 F5 - A5 - - | G5 - A5 G5 - E5 - - | F5 - - - . . . .')
    walks, middle = (BASSOON, .2, '1 - . . 5 - . .'), (CLARINET, .2, '. . 3 . . . 4 .|. . 4 . . . 3 .', 45)
    return dict(bar=1.36, free=.04, parts=(
        part(desk, (FLUTE, .24, moved(sorts, 12)), middle, walks),
        part(home, (FLUTE, .24, moved(finds, 12)), (CLARINET, .16, below(home, finds)), walks),
        # The bassoon has found one under the cupboard.
        hushed('C7|C7', walks),
        part(drawer, (CLARINET, .26, moved(opens, -12)), (FLUTE, .12, '. . . . . . . .|. . . . 7 - 8 -', 48), walks),
        part(turned(desk, 'E7', 'A7'), (BASSOON, .28, moved(drops, -24)), (FLUTE, .14, '. . 6 . . . 7 .', 48), (CLARINET, .18, '. . 3 . . . 4 .', 48)),
        part(home, (FLUTE, .26, moved(dances, 12)), (CLARINET, .24, under), (BASSOON, .2, '1 - 3 - 5 - 3 -'), up=2), 'D'))


def harvest_in_the_herb_garden():
    """Somebody calls from between the beds, and the old rain barrels answer. Who listens hears the bees."""
    beds, path = 'D|A7|A7|D|D|G|A7|D', 'Bm|F#m|G|A|Bm|F#m|G|A7'
    picks = ('D4 . D4 F#4 . A4 . F#4 | E4 . . . . . . . | E4 . E4 G4 . B4 . G4 | F#4 . . . . . . . |'
             'D4 . D4 F#4 . A4 . D5 | B4 . . . . . . . | A4 . G4 . E4 . C#4 . | D4 . . . . . . .')
    drops = turned(picks, 'F#4 . F#4 A4 . D5 . A4', 'B4 . G4 . D4 . . .', 'E4 . A4 . C#5 . E5 .', 'D5 . . . . . . .')
    reaches = turned(picks, 'D4 . D4 F#4 . A4 . D5', 'B4 . D5 . G5 . . .', 'E5 . C#5 . A4 . G4 .', 'D4 . . . . . . .')
    looks = ('B4 . F#4 B4 . D5 . . | C#5 . A4 . . . . . | B4 . G4 B4 . D5 . . | C#5 . E5 . . . . . |'
             'B4 . F#4 B4 . D5 . F#5 | E5 . C#5 . A4 . . . | D5 . B4 . G4 . B4 . | A4 . . . . . . .')
    answers = ((open_drum, .4, '. . . . . . . .|. . . x . x x .'), (high_drum, .3, '. . . . . . . .|. . . . x . . x'), (flat_hand, .3, '. . . . x . . .|. . x . . . . .'))
    beats = ((deep_drum, .5, 'x . . . . . x .|x . . . . . . .'), (open_drum, .3, '. . . x . . . x|. . . x . x x .'), (high_drum, .22, '. . . . . x . .|. . . . x . . x'),
             (flat_hand, .3, '. . x . . . x .'), (shaker, .22, 'x . x x x . x x|x . x x x x x .'))
    ground = (MARIMBA, .5, '1 . . 5 . . 1 .|1 . . 5 . . . .')
    return dict(bar=1.9, free=.06, loud=LOUD - .5, softly=3, parts=(
        part(beds, (MARIMBA, .8, picks), *answers),
        part(beds, (MARIMBA, .7, drops), (MARIMBA, .6, moved(drops, 12)), ground, *beats),
        hushed('D|D', ground, beats[0]),
        part(path, (MARIMBA, .75, looks), (MARIMBA, .26, '1+3 . . . . . . .', 38), (deep_drum, .4, 'x . . . . . . .'), answers[0]),
        hushed('A7', ground, beats[0]),
        part(beds, (MARIMBA, .8, moved(reaches, 12)), (MARIMBA, .7, reaches), ground, *beats), 'D'))


def path_that_bends():
    """Five steps to a bar: whoever counts, stumbles, and whoever doesn't is there already."""
    garden, pond = 'Gmaj7|Am7|Em7|D|G6|Am7|D7|G6', 'C6|Bm7|Am7|G6|C6|Bm7|Am7|D7'
    bends = ('D5 - E5 D5 B4 - D5 - - - | C5 - D5 C5 A4 - C5 - - - | B4 - D5 E5 G5 - F#5 - E5 - | D5 - - - - - . . . . |'
             'D5 - E5 D5 B4 - G5 - - - | E5 - F#5 E5 C5 - A5 - - - | A5 - G5 F#5 E5 - D5 - F#5 - | G5 - - - - - . . . .')
    goes_on = between(bends, 1, 'D5 - E5 D5 B4 - G5 - - -', 'C5 - D5 C5 A4 - E5 - - -', 'B4 - D5 E5 G5 - A5 - B5 -', 'A5 - - - - - . . . .',
                      'G5 - E5 D5 B4 - D5 - - -', 'C5 - D5 E5 G5 - E5 - - -')
    asks, agrees = shared(goes_on)
    # On the way back the trees are the same, and the light comes from the other side.
    back = 'Em7|D7|Cmaj7|Bm7|Em7|Am7|D7|G6'
    strolls = ('E3 - - - - G3 - - B3 - | A3 - - - - F#3 - - D3 - | C3 - - - - E3 - - G3 - | F#3 - - - - D3 - - B2 - |'
               'E3 - - - - G3 - - E3 - | A2 - - - - C3 - - E3 - | D3 - - - - F#3 - - A3 - | G3 - - - - D3 - . . .')
    # Where the bridge is, one can look down, and it is deep.
    sees = ('G3 - - E3 - - C3 - - - | F#3 - - D3 - - B2 - - - | E3 - - C3 - - A2 - C3 - | D3 - - - - - . . . . |'
            'G3 - - A3 - - G3 - - - | F#3 - - A3 - - D3 - - - | E3 - G3 - E3 - C3 - A2 - | D3 - - - - - . . . .')
    steps, bars = (BASS, .3, '1 - - - - - 5 - - -|1 - - - - - 5 - < -'), (VIBRAPHONE, .17, '. . . 2+3+4 - - . . . .|. . . . . . 2+3+4 - - .', 45)
    return dict(bar=2.15, loud=LOUD - .5, parts=(
        part(garden, (VIBRAPHONE, .42, bends), steps),
        part(garden, (VIBRAPHONE, .42, asks), (BASS, .5, moved(agrees, -24)), bars, (BASS, .3, '1 - - - - - 5 - - -|1 - - - . . . . . .')),
        hushed('G6', steps, bars),
        part(pond, (BASS, .55, sees), (VIBRAPHONE, .2, '2+3+4 - - - - - - - - -|. . . . . . 4 - 5 -', 48)),
        part(back, (VIBRAPHONE, .36, moved(bends, 12)), (VIBRAPHONE, .26, moved(below(back, bends), 12)), (BASS, .5, strolls)), 'G'))


def evening_in_a_large_house():
    """The night shift has found its bows. Somebody remembers how the tune of the house begins, and by now there is somebody in every room who hums along."""
    lamp, door = 'C|A7|Dm7|G7', 'C|Am7|Dm7/G7|C'
    remembers = 'G4 - E5 G5 - E5 - - | G4 - E5 F5 - E5 C#5 - | D5 - - F5 - - D5 - | B4 - - D5 - - . .'
    goes_on = 'G4 - E5 G5 - E5 - - | G4 - E5 G5 - A5 - - | F5 - - E5 D5 - B4 - | C5 - - - - - . .'
    # Whoever looks back sees how small it was.
    years = 'F6|C|Dm7|Am7|F6|Em7|D7|G7'
    looks_back = ('A5 - - - G5 - F5 - | G5 - - - E5 - . . | F5 - - - E5 - D5 - | E5 - - - C5 - . . |'
                  'A4 - C5 - F5 - A5 - | B5 - - - G5 - . . | A5 - - F#5 - - D5 - | G5 - - - - - . .')
    # Now the tune climbs a floor with each bar, and the bass comes down the stairs to meet it.
    floors = 'C|F6|Em7|F6|Em7/A7|Dm7|G7|C'
    climbs = ('G4 - E5 G5 - E5 - - | A4 - F5 A5 - F5 - - | B4 - G5 B5 - G5 - - | C5 - A5 C6 - - A5 - |'
              'B5 - - G5 E5 - C#5 - | D5 - F5 - A5 - - - | F5 - - E5 D5 - - - | E5 - - G4 - C5 - -')
    answers = ('E4 - - - - - C4 - | F4 - - - - - D4 - | G4 - - - - - E4 - | A4 - - - - - F4 - |'
               'G4 - - - - - E4 - | F4 - - - D4 - C4 - | B3 - - - - - F4 - | E4 - - - - - - -')
    stairs = 'C3 - - - G2 - - - | A2 - - - F2 - - - | G2 - - - E2 - - - | F2 - - - C2 - - - | E2 - - - A1 - - - | D2 - - - A1 - - - | G1 - - - B1 - - - | C2 - - - . . . .'
    steps, bows = (BASS, .4, '1 - - - 5 - - -'), (STRINGS, .06, '2+3+4 - - - - - - -', 38)
    return dict(bar=3.1, free=.2, softly=3, parts=(
        part(lamp, (CELLO, .35, moved(remembers, -12)), (BASS, .35, '1 - - - - - . .'), up=2),
        part(door, (CELLO, .3, moved(goes_on, -12)), (VIOLIN, .12, below(door, goes_on)), steps, bows, up=2),
        hushed('D', steps),
        part(years, (VIOLIN, .4, looks_back), (CELLO, .14, moved(below(years, looks_back), -12)), steps, bows, up=2),
        part(floors, (VIOLIN, .42, climbs), (HUMMING, .15, moved(climbs, -12)), (CELLO, .15, answers), (BASS, .45, stairs), bows, up=2), 'D6'))


def title():
    """Whoever comes by hears it from outside: somebody whistles the tune of the house, somebody answers, and in the end all who wait there hum along."""
    high = moved(ASKS, 12)
    asks, agrees = shared(high)
    # So that one comes back to it without a seam.
    home = turned(ASKS, 'C5 - . E5 . G5 . .')

    def plays(chords, pattern, *lines, bass=TWO):
        return part(chords, *lines, (PLUCK, .34, pattern, 47), (BASS, .3, bass), (brush, .2, TAPS))

    return piece(2.16, (plays(HOME, CHOPS, (WHISTLE, .24, high)),
                        plays(HOME, STRUMS, (WHISTLE, .24, asks), (ACCORDION, .15, moved(agrees, -12)), (shaker, .2, 'x . x x x . x x')),
                        plays(OUT, SKIPS, (ACCORDION, .14, SKY), (FLUTE, .14, moved(below(OUT, SKY), 12)), bass=WALK),
                        plays(HOME, STRUMS, (HUMMING, .18, home), (HUMMING, .13, moved(home, -12)), (WHISTLE, .15, moved(below(HOME, home), 12)),
                              (BELL, .07, '. . . . 6 - - -|. . . . . . 7 -', 60), (snap, .6, '. . x . . . x .'), (shaker, .2, 'x . x x x . x x'), bass=WALK)), swing=.26, free=.06)


def wheel():
    """The lucky wheel, in G: at the fair stands an organ that is wound up by hand. It plays in a window, behind which music is softer."""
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
        return part(chords, *lines, (BASS, .26, '1 . 5 . 1 . 5 <'), (PLUCK, .34, '. 3+4 . 3+4 . 3+4 . 3+4', 50), (brush, .22, '. . x . . . x .'))

    return piece(1.6, (plays(turn, (FLUTE, .22, moved(hop, 12)), (PIZZICATO, .9, hop)),
                       plays(turn, (ACCORDION, .17, hop), (MUSIC_BOX, .16, moved(hop, 12)), (shaker, .3, 'x . x x x . x x')),
                       plays(lift, (TRUMPET, .18, swing), (FLUTE, .17, moved(below(lift, swing), 12))),
                       part(holds, (MUSIC_BOX, .4, moved(shivers, 12)), (ACCORDION, .07, '2+3+4 - - - - - - -', 43), (BASS, .3, '1 - - - - - - -')),
                       plays(turn, (ACCORDION, .17, bolder), (FLUTE, .16, moved(bolder, 12)), (BELL, .08, '. . . . . . 6 -', 55), (shaker, .3, 'x . x x x . x x'))), swing=.2, loud=LOUD + 3)


def challenge():
    """A challenge: a clock walks in it, in A minor, and still nobody gets nervous. Somebody even dances."""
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
        return part(chords, *lines, (PIZZICATO, .6, '1 3 4 3 2 3 4 3', 52), (BASS, .28, bass),
                    (snap, .9, 'x . x . x . x .|x . x . x . x .|x . x . x . x .|x . x . x x x x'), (shaker, .26, '. . x . . . x .'))

    return piece(1.92, (plays(run, (ACCORDION, .17, call), (MARIMBA, .4, call)),
                        plays(run, (CLARINET, .27, low), (TRUMPET, .22, replies), bass=WALK),
                        plays(hope, (FLUTE, .24, moved(answer, 12)), (ACCORDION, .06, '2+3+4 - - - - - . .', 48)),
                        plays(run, (ACCORDION, .18, bolder), (CELLO, .2, stairs), bass='1 . 5 . 3 . < .|3 . 1 . 5 . < .'),
                        plays(hope, (TRUMPET, .17, answer), (FLUTE, .17, moved(below(hope, answer), 12)), (ACCORDION, .06, '. . 2+3+4 . . . 2+3+4 .', 48), bass=WALK)))


# The game knows the first piece as city_sound, and the others as its takes; the last one is for grown hospitals. Which of them are quiet, and which have the
# tune of the house, stands in src/app/sound/bustle.cpp.
HOSPITAL = (round_of_the_house, march_of_the_trolleys, waltz_with_a_drip_stand, siesta_on_the_roof, lamps_go_on, night_shift, lullaby_of_the_boats, rag_of_the_lost_forms,
            harvest_in_the_herb_garden, path_that_bends, evening_in_a_large_house)
heard_in = [('choujiang_bg', 0, 7)]
for number, make in enumerate(HOSPITAL, 1):
    name, score = 'city_sound' + f'_{number}' * (number > 1), make()
    sound(f'sound/{name}', lambda score=score, number=number: piece(seed=number, **score), FINE)
    heard_in += [(name, start, key) for start, key in keys(score['bar'], score['parts'])]
text('sound/keys.txt', ''.join(f'sound/{name}.mp3 {start:.2f} {key}\n' for name, start, key in heard_in))
for name, make in {'title': title, 'choujiang_bg': wheel, 'challenge_bgm': challenge}.items():
    sound(f'sound/{name}', make, FINE)
