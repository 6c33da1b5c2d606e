"""The sounds of the hospital, warm and short: wood, strings and small bells, played by the same band as the music.

How loud one is says how much it matters: the same hand that taps a hundred buttons an hour earns a reward twice. The
music lies below all of them (music.py), in C: what has notes keeps to its scale, and only Death doesn't. What moves
along the scale (`sings` in src/app/sound) has only a G with the C above it or the D below.
"""
import random
from math import exp

from studio.easel import sound
from studio.tones import (BASS, BELL, CLARINET, FLUTE, MARIMBA, PIANO, PIZZICATO, PLUCK, RATE, Blown, Instrument, glide, in_a_room, levelled, mix, noise, pitch,
                          shaped, swell, tone)

# In decibels, as tones.loudness measures them. Nothing is more than 10 above the music.
REWARD, EVENT, DEED, TAP, CLICK, ROOM, FEE, AIR = -18, -19, -21, -23, -27, -28, -33, -34

# Metal: out of tune when it is struck, and in tune for as long as it rings.
COIN = Instrument(((1, 1, 10), (2, .3, 15), (2.76, .4, 30), (5.4, .34, 42), (8.1, .2, 60)), .0005, .1)
WOOD = Instrument(((1, 1, 34), (2.7, .25, 60), (4.9, .1, 90)), .001, .03, (.4, 300, 1600))
BRASS = Blown((.9, .75, .52, .34, .22, .14, .08, .04), .02, .08, .6, .02, .4, 2, 1.5)


def tune(notes, step=.09, instrument=MARIMBA, rings=.5):
    """Notes one after the other, each ringing on."""
    names = notes.split()
    played = ((i * step, .5, tone(part, rings, instrument)) for i, name in enumerate(names) if name != '-' for part in name.split('+'))
    return in_a_room(mix(len(names) * step + rings, *played))


def strum(notes, seconds=1.2, step=.016):
    """All strings, one after the other."""
    return mix(seconds, *((i * step, .42, tone(name, seconds - i * step, PLUCK)) for i, name in enumerate(notes.split())))


def glitter(notes, step=.055):
    """What a great moment leaves in the air."""
    return tune(notes, step, BELL, .9)


def purse(clinks, seconds, seed=1):
    """Small change among itself: no pitch that anybody could sing."""
    dice = random.Random(seed)
    return mix(seconds + .12,
               *((seconds * (i / clinks) ** 1.4, dice.uniform(.2, .5), tone(dice.uniform(2300, 3700), .1, ((1, 1, 45), (1.47, .7, 55), (2.09, .5, 70))))
                                for i in range(clinks)))


def drum(low=62, seconds=.5):
    """The big one, with felt around the stick."""
    return mix(seconds, (0, 1, [value * exp(-i * 9 / RATE) for i, value in enumerate(glide(low * 1.6, low, seconds))]),
               (0, .3, shaped(noise(.05, 150, 900), .001, .04)))


def fanfare():
    """Ta-ta-ta-taa: a new level. Somebody slides up to the last note, because it is so nice there."""
    call = ((0, .1, 'C5+E4'), (.12, .1, 'C5+E4'), (.24, .1, 'C5+E4'), (.36, .2, 'E5+G4'), (.66, 1.2, 'G5+E5+C5'))
    return in_a_room(mix(2.6, *((start, .3, tone(name, long, BRASS)) for start, long, names in call for name in names.split('+')),
                         (.5, .16, glide(pitch('G4'), pitch('G5'), .17)), (.66, .6, drum()), (.66, .7, strum('C4 G4 C5 E5 G5', 1.5)),
                         (.66, .5, tone('C3', 1.4, BASS)), (.74, .3, glitter('C6 E6 G6 C7 E7 G7'))), share=.3)


def knock(low, seconds=.16, seed=2):
    """On wood. A hollow thing is low, and a short one doesn't ring."""
    return mix(seconds, (0, 1, tone(low, seconds - .02, WOOD)), (0, .5, shaped(noise(.03, 500, 2600, seed), .001, .025)))


def knocks(times, gap=.17, low=196, rises=1.):
    return mix(gap * times + .2, *((i * gap, .8, knock(low * rises ** i, seed=i + 2)) for i in range(times)))


def drops(length, count, low=420, high=900, seed=3):
    dice = random.Random(seed)
    for i in range(count):
        start = dice.uniform(low, high)
        yield length * i / count + dice.uniform(0, .04), .5, glide(start, start * 1.7, .07)


# Where a mouth resounds, in hertz. Nobody opens it far.
MOUTH = {'m': (260, 950), 'o': (430, 800), 'u': (330, 700), 'a': (680, 1150), 'e': (430, 1750)}


def said(syllables, voice, step=.125):
    """Words that nobody can understand, but everybody knows the tone of: each syllable is a mouth and how high it is, as in "m0 a3 o-2"."""
    spoken = []
    for i, syllable in enumerate(syllables.split()):
        high = voice * 2 ** (int(syllable[1:]) / 12)
        partials = tuple(sum(1 / (1 + ((high * n - at) / wide) ** 2) for at, wide in zip(MOUTH[syllable[0]], (90, 130))) / n ** .35 for n in range(1, 16))
        spoken.append((i * step, .5, tone(high, step * 1.25, Blown(partials, .05, 0, 1.2, .025, .06, 1, 5))))
    return mix(step * len(spoken) + .1, *spoken)


def murmur(seconds, people):
    """Many talk, and nobody can be understood. It rises and goes again."""
    dice, words = random.Random(5), []
    for _ in range(people):
        line = ' '.join(dice.choice('moaue') + str(dice.randint(-2, 3)) for _ in range(dice.randint(3, 8)))
        words.append((dice.uniform(0, seconds - 1), dice.uniform(.3, .6), said(line, dice.choice((110, 123, 139, 196, 208, 233)), dice.uniform(.12, .17))))
    return shaped(in_a_room(mix(seconds, *words), share=.8), 1.2, 1.6)


def chirps(*songs):
    """When a bird begins, how loud it is, how high it sings, and how often."""
    return ((start + i * .19, loud, shaped(glide(pitch * (1.12, .94)[i % 2], pitch, .075, .02, 28), .015, .045))
            for start, loud, pitch, times in songs for i in range(times))


def loop(length, *parts):
    """What a machine says while it works. It begins and ends in silence, to be heard once or again and again."""
    return shaped(mix(length, *parts), .02, .3)


def hum(pitch, seconds, rate, edge):
    """Whole waves, so that the loop closes."""
    return shaped(glide(pitch, pitch, seconds, .01, rate, edge), .1, .1)


GROUPS = {
    REWARD: {
        'achievement_pop': lambda: mix(1.8, (0, .7, knock(520, .08)), (.03, .8, tune('G4 C5 E5 G5 C6+E6', .08, MARIMBA, .9)),
                                       (.03, .5, tune('G5 C6 E6 G6 C7', .08, BELL, .9)),
                                       (.36, .6, strum('C4 E4 G4 C5')), (.42, .2, glitter('G6 C7 E7 G7'))),
        'level_success': fanfare,
        'create_role_success': lambda: mix(1.5, (0, 1, tune('C5 E5 G5', .1, MARIMBA, .6)), (.2, .7, strum('C4 E4 G4 C5'))),
        'unlock_map': lambda: in_a_room(mix(2.4, (0, .8, tune('C4 D4 E4 G4 A4 C5 D5 E5 G5 A5 C6', .065, PLUCK, 1.2)), (.5, .12, swell(noise(.5, 2500, 6000))),
                                       (.72, .5, tune('C6+G5 E6 G6 C7', .09, BELL, 1.1)), (.72, .5, drum(65)), (.72, .4, tone('C3', 1.4, BASS)))),
        'choujiang_over': lambda: mix(2, (0, .8, tune('G4 G4 C5 E5 G5 - E5 G5+C6', .1, MARIMBA, .9)), (0, .4, tune('G5 G5 C6 E6 G6 - E6 G6+C7', .1, BELL, 1.1)),
                                      (.7, .7, strum('C4 E4 G4 C5'))),
    },
    EVENT: {
        # To a film of ten seconds: a piano that hurries after whoever runs across the screen.
        'film': lambda: mix(10.2, (0, 1, tune('C4 E4 G4 C5 B4 G4 E4 G4 A4 F4 C5 A4 G4 - - - C4 E4 G4 C5 D5 B4 G4 B4 C5 E5 D5 B4 C5 - - -'
            ' F4 A4 C5 F5 E5 C5 A4 C5 D5 B4 G4 B4 D5 - - - E5 D5 C5 B4 A4 G4 F4 D4 E4 G4 B4 D5 C4+E4+C5 - - -', .148, PIANO, .7)),
            # The other hand.
            (0, .7, tune('C3 - E4+G4 - G2 - E4+G4 - F2 - F4+A4 - C3 - E4+G4 - C3 - E4+G4 - G2 - F4+B4 - C3 - E4+G4 - C3 - - -'
                         ' F2 - F4+A4 - A2 - F4+A4 - G2 - F4+B4 - D3 - F4+B4 - A2 - C4+E4 - D3 - F4+A4 - G2 - F4+B4 - C3 - - -', .148, PIANO, .3))),
        'loading_sound': lambda: mix(2, (0, 1, tune('E5 - E5 G5 - E5 - C5', .13, MARIMBA, .8)), (0, .7, tune('E4 - E4 G4 - E4 - C4', .13, PIZZICATO, .8)),
                                     (.91, .6, strum('C4 E4 G4 C5', 1))),
        'strategy_phone': lambda: mix(1.5, *((start + i * .055, .45, tone(('E5', 'G5')[i % 2], .12, BELL)) for start in (0, .72) for i in range(8))),
        'deathcame': lambda: in_a_room(mix(2.2, (0, .7, tone('D3', 1.8, PIANO)), (.5, .6, tone('G#3', 1.6, PIANO)), (0, .5, tone('D3', .5, BASS)),
                                           (.5, .2, tone('G#3', 1.2, CLARINET)),
                                        (0, .2, swell(noise(2, 150, 700)))), share=.5),
        'deathattack': lambda: mix(.7, (0, .9, swell(noise(.34, 500, 2600))), (.2, .7, tone('D3', .45, PLUCK))),
        'deathleft': lambda: in_a_room(mix(1.4, *((i * .2, .5, tone(name, .7, PIANO)) for i, name in enumerate(('G#4', 'F4', 'D4', 'B3')))), share=.4),
        'earthquake': lambda: mix(2.2, (0, 1, swell(noise(2.1, 90, 420, 7), 3)), (0, .25, glide(84, 62, 2, .2, 9, .6))),
    },
    DEED: {
        # The bell at its door.
        'room_ready': lambda: in_a_room(mix(2, (0, .6, tone('E5', 1, BELL)), (.3, .6, tone('C5', 1.6, BELL)), (.3, .6, strum('C4 E4 G4 C5')),
                                            (.0, .25, knock(330, .1)))),
        # A nail sounds higher the shorter it is.
        'build_building': lambda: mix(1.2, (0, .8, knocks(4, .16, 230, 1.11)),
                                      (0, .3, mix(.8, *((i * .16, 1, tone(2100 * 1.09 ** i, .07, ((1, 1, 70), (1.6, .6, 90)))) for i in range(4)))),
                                      (.7, .7, tune('C5 G5', .08, MARIMBA, .35))),
        'clear_jiaohua': lambda: mix(1.5, (0, .5, swell(noise(1.4, 500, 2200))), *((start, .22, part) for start, _, part in drops(1.4, 14))),
        'fart': lambda: mix(.62, (0, .7, glide(150, 98, .5, .22, 26, .8)), (0, .2, noise(.5, 100, 700))),
        'water_slip': lambda: mix(.9, (0, .4, glide(1050, 330, .5, .02)), (.5, .9, knock(98, .2)), (.5, .6, drum(70, .3)), (.5, .4, noise(.24, 500, 2200))),
        'emergency_car': lambda: mix(2.4, *((i * .6, .42, glide(*((390, 394), (525, 521))[i % 2], .58, 0, 6, .3)) for i in range(4))),
    },
    TAP: {
        'coin': lambda: in_a_room(mix(.62, (0, .5, tone('C6', .4, COIN)), (.07, .6, tone('G6', .5, COIN)), (0, .3, tone('C5', .3, MARIMBA)),
                                      (.02, .5, purse(5, .16))), share=.15),
        'click_build': lambda: in_a_room(mix(.3, (0, .9, tone('G5', .26, MARIMBA)), (0, .4, tone('G4', .2, PIZZICATO))), share=.12),
        'moving_build': lambda: mix(.3, (0, .6, swell(noise(.26, 300, 1400))), (.05, .5, glide(240, 420, .09)), (.16, .35, knock(300, .1))),
        'samsound': lambda: tune('G5 D5', .09, PIZZICATO, .3),
    },
    # A hundred times an hour.
    CLICK: {
        'building_button': lambda: mix(.16, (0, 1, tone(587, .15, Instrument(((1, 1, 34), (2.7, .3, 60), (4.9, .16, 85)), .001, .03))),
                                       (0, .35, tone(220, .12, ((1, 1, 40),))),
                                       (0, .8, shaped(noise(.014, 1500, 6000), .0005, .012))),
    },
    ROOM: {
        'paid': lambda: in_a_room(mix(.5, (0, .5, tone('G5', .25, COIN)), (.09, .5, tone('D5', .3, COIN)), (.0, .35, purse(3, .1, 4)),
                                      (.17, .8, knock(150, .14))), share=.12),
        'refused': lambda: mix(.42,
                               *((start, 1, part) for start, low, note in ((0, 220, 'A3'), (.13, 165, 'E3')) for part in (knock(low, .12), tone(note, .2, PIZZICATO)))),
        # Somebody breathes again.
        'cured': lambda: in_a_room(mix(1.2, (0, .14, swell(noise(.22, 500, 1800))), (.08, .34, tone('G5', .17, FLUTE)), (.22, .4, tone('C6', .45, FLUTE)),
                                     (.08, .3, tone('G5', .4, MARIMBA)), (.22, .4, tone('C6', .8, BELL)), (.3, .12, tone('C7', .7, BELL))), share=.25),
        'window_opens': lambda: mix(.42, (0, .25, swell(noise(.13, 500, 2200))), (.01, .8, tone('G4', .3, PLUCK)), (.065, 1, tone('C5', .34, PLUCK)),
                                    (.065, .25, tone('C5', .25, MARIMBA))),
        'window_closes': lambda: mix(.34, (0, .8, tone('C5', .2, PLUCK)), (.055, .9, tone('G4', .26, PLUCK)), (.07, .4, knock(196, .1)),
                                     (0, .2, swell(noise(.12, 400, 1500, 4)))),
        'choujiang_round': lambda: mix(.36, *((i * .09, .8 - .2 * (i % 2), knock(880 + 60 * (i % 2), .07, i + 2)) for i in range(4)), around=True),
        'door_open': lambda: mix(.8, (0, .5, knock(610, .06)), (.05, .3, knock(480, .06)), (.08, .4, swell(noise(.34, 300, 1300))), (.42, .8, knock(128, .18))),
        'buy_drink': lambda: mix(1, (0, .5, purse(3, .22, 6)), (.42, .9, knocks(2, .11, 118)), (.74, .16, shaped(noise(.2, 1800, 6000, 3), .004, .18))),
        'employee_drink': lambda: mix(1.2, *((i * .22, .8, glide(230 - i * 18, 400 - i * 20, .11)) for i in range(3)), (.72, .35, said('a2 a-1', 131, .17))),
        'clear_saodi': lambda: mix(1.2, *((i * .38, .8, swell(noise(.34, 500, 1700, i + 4))) for i in range(3))),
        'paitent_vomit': lambda: mix(.9, (0, .9, said('u2 o0 a-4', 123, .12)), (.3, .6, swell(noise(.5, 200, 900))),
                                     *((.34 + start, .3, part) for start, _, part in drops(.45, 6, 200, 420))),
        'cough': lambda: mix(.8, *((start, loud, part) for start, loud in ((0, 1), (.3, .7))
                                    for part in (shaped(noise(.2, 450, 1700, 5), .004, .18), [value * .5 for value in said('a0', 175, .11)]))),
        'chatter': lambda: in_a_room(mix(1.9, (0, .8, said('m0 a2 o0 e1 m-2', 131)), (.75, .7, said('u0 e2 a5 e7', 233, .11)),
                                         (1.35, .7, said('m0 o-3', 131, .17))), share=.2),
        'build_x_room': lambda: loop(2, (0, .3, hum(130.8, 2, 3, .2)), (.4, .5, tone('A4', .3, MARIMBA)), (1.4, .5, tone('A4', .3, MARIMBA))),
        'build_injection_room': lambda: loop(2, (0, .5, glide(500, 900, .22)), (.4, .35, swell(noise(.3, 600, 2400))), (1.1, .5, tone('C5', .6, BELL))),
        'build_pharmacy': lambda: loop(2.4, *drops(2.4, 16, 260, 620)),
        'build_jingshen_room': lambda: loop(2.8, *((i * .4, .4, tone(name, .9, BELL)) for i, name in enumerate('G5 E5 C5 E5 G5'.split()))),
        'build_operating_center': lambda: loop(2.4, *((i * .8, .5, tone('G5', .16, Instrument(((1, 1, 6), (2, .1, 9)), .006))) for i in range(3)),
                                               (0, .2, shaped(noise(2.4, 200, 900), .1, .1))),
        'build_wushu_room': lambda: loop(2.4, *((start, loud, tone(pitch, .4, ((1, 1, 9), (1.6, .5, 14), (2.4, .2, 20))))
                                                for start, loud, pitch in ((0, .9, 131), (.6, .5, 196), (.9, .5, 196), (1.2, .9, 131), (1.8, .6, 175), (2.1, .4, 196)))),
        'build_face_lifting': lambda: loop(2.4, (0, .3, shaped(noise(2.4, 300, 1200), .1, .1)), *((start, .5, noise(.05, 900, 3200, 2)) for start in (.5, .7, 1.5, 1.7))),
        'build_lightning_room': lambda: loop(2, (0, .3, hum(100, 2, 50, .6)), *((start, .7, swell(noise(.12, 700, 2400, int(start * 10)))) for start in (.3, .9, 1.05, 1.6))),
    },
    AIR: {
        'murmur': lambda: murmur(5, 26),
        'birds': lambda: in_a_room(mix(2.6, *chirps((0, .5, 2900, 4), (1.1, .25, 3500, 3), (1.75, .4, 2900, 2))), share=.4),
    },
    # Every few seconds, and all evening: softer than the music, and where it has nothing to say.
    FEE: {
        'fee': lambda: mix(.42, (0, .5, tone('G5', .3, COIN)), (.045, .45, tone('G6', .34, COIN)), (0, .22, purse(2, .05, 3))),
    },
}
for loud, group in GROUPS.items():
    for name, make in group.items():
        sound(f'sound/{name}', lambda make=make, loud=loud: levelled(make(), loud))
