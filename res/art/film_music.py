"""What the films of the house sound like. The game's own music waits meanwhile: the band plays to the picture, and goes on until whoever
watched has left."""
from air import FINE
from machines import COGS, grains, motor
from band import GLASS, accompaniment, brush, part, piece, roots, shaker, snap
from music import CHOPS, SKIPS, STRUMS, WALK
from sounds import glitter, knock, said, steps
from studio.easel import sound
from studio.tones import BASS, BELL, CLARINET, MARIMBA, PIANO, PIZZICATO, PLUCK, WHISTLE, mix, swell

# Three shots of two bars each, as long as src/ui/films shows them. Then a chord rings.
SHOT = 10 / 3
BAR = SHOT / 2


def film():
    """The tune of the house asks, somebody comes with the answer, and everybody sings it."""
    chords = 'Am7|E7|F6|G7|C6|Dm7/G7'
    rest = '. . . . . . . .'

    def shot(number, first, second=None):
        bars = [rest] * 6
        bars[2 * number:2 * number + 2] = first, second or first
        return '|'.join(bars)

    def chosen(number, pattern, lowest):
        return '|'.join(bar if i // 2 == number else rest for i, bar in enumerate(accompaniment(chords, pattern, lowest).split('|')))

    lines = (
        # Whoever waits, waits on tiptoe.
        (CLARINET, .28, shot(0, 'G4 . E5 G5 - E5 . .', 'G#4 . E5 G#5 - E5 D5 B4')), (PIZZICATO, .8, chosen(0, '1 . 3 . 2 . 3 .', 43)), (snap, .7, shot(0, '. . x . . . x .')),
        # It rolls in from the right.
        (PIANO, .34, shot(1, 'F4 A4 C5 D5 F5 - D5 C5', 'B4 D5 F5 G5 A5 - B5 -')), (PLUCK, .26, chosen(1, CHOPS, 47)), (brush, .26, shot(1, '. . x . . . x .')),
        (WHISTLE, .2, shot(2, 'G5 . E6 G6 - E6 C6 .', 'C7 - B6 A6 G6 - F6 D6')), (PLUCK, .28, chosen(2, STRUMS, 47)), (MARIMBA, .2, chosen(2, SKIPS, 48)),
        (BELL, .06, chosen(2, '. . . . 6 - - -', 48)), (shaker, .4, shot(2, 'x . x x x . x x')), (brush, .24, shot(2, '. . x . . . x .')),
        (BASS, .5, roots(chords, WALK)))
    trolley = mix(2.3, (0, .5, swell(motor((40, 52, 55, 50, 42), 2.2, COGS, .8))), (0, .8, swell(grains(2.2, 160, 500, 2400, 120))))
    comes = [(SHOT + at, .8 * loud, step) for at, loud, step in steps(7, .3, 190)]
    return piece(BAR, ((chords, *lines), 'C69'), 3, loud=-27, beside={
        -1: [(.1, .65, said('o0 u3', 233, .16)), (2 * SHOT + .1, .6, said('a0 a5', 233, .16))],
        0: [(1.7, .55, said('m0 m4', 139, .2)), (2 * SHOT, .35, glitter('G5 C6 E6 G6 C7')), (3 * SHOT, .3, glitter('C6 E6 G6 C7 E7 G7'))],
        1: [*((at, .7 * loud, step) for at, loud, step in steps(5, .42, 240)), (SHOT, .6, trolley), *comes, (SHOT + 2.25, .8, knock(150)),
            (2 * SHOT + .3, .5, said('e0 e4 e7', 294, .12))]})


def over():
    """Somebody of the band hasn't noticed yet. Around and around."""
    chords = 'C6|Am7|Dm7|G7|C6|E7|F6|Dm7/G7'
    return piece(1.15 * BAR, [part(chords, (PLUCK, .4, '1 . 3 . 4 . 5 3', 43), (MARIMBA, .3, '. . . 5 . . 6 .', 43), (GLASS, .08, '. . . . 6 - - -|. . . . . . . .', 48),
                                   (BASS, .35, '1 - - - 5 - - -'), (brush, .18, '. . x . . . x .'))], 4, .2, loud=-31)


sound('sound/film', film, FINE)
sound('sound/film_over', over, FINE)
