"""The sounds of the hospital, warm and short.

How loud one is says how much it matters: the same hand that taps a hundred buttons an hour earns a reward twice. The
music lies below all of them (music.py).
"""
import random

from studio.easel import sound
from studio.tones import BASS, BELL, FLUTE, MARIMBA, PIANO, PLUCK, Instrument, glide, in_a_room, levelled, mix, noise, shaped, swell, tone

# In decibels, as tones.loudness measures them. Nothing is more than 10 above the music.
REWARD, EVENT, DEED, TAP, ROOM, FEE, AIR = -18, -19, -21, -23, -28, -33, -34

# Metal: out of tune when it is struck, and in tune for as long as it rings.
COIN = Instrument(((1, 1, 9), (2, .3, 13), (2.76, .3, 34), (5.4, .24, 50)), .001, .1)
WOOD = Instrument(((1, 1, 30), (2.7, .22, 55)), .003)
BRASS = Instrument(((1, .6, 1.2), (2, .55, 1.6), (3, .5, 2.2), (4, .38, 3), (5, .26, 4), (6, .17, 5.5), (8, .08, 7)), .018, .09)
TICK = (1, 1, 260),


def tune(notes, step=.09, instrument=MARIMBA, rings=.5):
    """Notes one after the other, each ringing on."""
    names = notes.split()
    played = ((i * step, .5, tone(part, rings, instrument)) for i, name in enumerate(names) if name != '-' for part in name.split('+'))
    return in_a_room(mix(len(names) * step + rings, *played))


def glitter(notes, step=.055):
    """What a great moment leaves in the air."""
    return tune(notes, step, BELL, .9)


def fanfare():
    """Ta-ta-ta-taa: a new level."""
    call = ((0, .1, 'C5+E4'), (.12, .1, 'C5+E4'), (.24, .1, 'C5+E4'), (.36, .2, 'E5+G4'), (.6, 1.3, 'G5+E5+C5'))
    return in_a_room(mix(2.6, *((start, .4, tone(name, long, BRASS)) for start, long, names in call for name in names.split('+')),
                         (.6, .25, tone('C3', 1.4, BASS)), (.66, .28, glitter('C6 E6 G6 C7 E7 G7'))), .3)


def knocks(times, gap=.17, pitch=196):
    return mix(gap * times + .2, *((i * gap, .8, mix(.16, (0, 1, tone(pitch * (1 + .1225 * (i % 2)), .14, ((1, 1, 30), (2.4, .5, 45)))),
                                                     (0, .4, noise(.03, 800, 3000, i + 2)))) for i in range(times)))


def drops(length, count, low=420, high=900, seed=3):
    dice = random.Random(seed)
    for i in range(count):
        start = dice.uniform(low, high)
        yield length * i / count + dice.uniform(0, .04), .5, glide(start, start * 1.7, .07)


def mumble(*pitches, edge=.35):
    """Somebody says something, with its mouth almost shut."""
    return mix(.11 * len(pitches) + .2, *((i * .11, .8, shaped(glide(pitch, pitch * (1.12, .9)[i % 2], .13, .02, 7, edge), .03, .06)) for i, pitch in enumerate(pitches)))


def murmur(seconds, people):
    """Many talk, and nobody can be understood. It rises and goes again."""
    dice, said = random.Random(5), []
    for _ in range(people):
        voice, syllables = dice.uniform(150, 270), dice.randint(3, 7)
        words = mumble(*(voice * dice.uniform(.88, 1.15) for _ in range(syllables)), edge=4)
        said.append((dice.uniform(0, seconds - 1), dice.uniform(.3, .6), words))
    return shaped(in_a_room(mix(seconds, *said, (0, .12, noise(seconds, 500, 1100))), .6), 1.2, 1.6)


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
        'achievement_pop': lambda: mix(1.7, (0, 1, tune('G4 C5 E5 G5 C6+E6', .08, BELL, .9)), (.36, .22, glitter('G6 C7 E7 G7'))),
        'level_success': fanfare,
        'create_role_success': lambda: tune('C5 E5 G5', .1, MARIMBA, .6),
        'unlock_map': lambda: mix(2.1, (0, .8, tune('C4 G4 C5 E5 G5 C6 E6', .09, PLUCK, 1.1)), (.09, .5, tune('C5 G5 C6 E6 G6 C7', .09, BELL, 1.1))),
        'choujiang_over': lambda: tune('G4 G4 C5 E5 G5 - E5 G5+C6', .1, BELL, 1.1),
    },
    EVENT: {
        # To a film of ten seconds: a piano that hurries after whoever runs across the screen.
        'film': lambda: tune('C4 E4 G4 C5 B4 G4 E4 G4 A4 F4 C5 A4 G4 - - - C4 E4 G4 C5 D5 B4 G4 B4 C5 E5 D5 B4 C5 - - -'
            ' F4 A4 C5 F5 E5 C5 A4 C5 D5 B4 G4 B4 D5 - - - E5 D5 C5 B4 A4 G4 F4 D4 E4 G4 B4 D5 C4+E4+C5 - - -', .148, PIANO, .9),
        'loading_sound': lambda: tune('G4 C5 E5 D5 G5', .16, MARIMBA, 1),
        'strategy_phone': lambda: mix(1.5, *((start + i * .055, .45, tone(('E5', 'G5')[i % 2], .12, BELL)) for start in (0, .72) for i in range(8))),
        'deathcame': lambda: in_a_room(mix(2.2, (0, .7, tone('D3', 1.8, PIANO)), (.5, .6, tone('G#3', 1.6, PIANO)), (0, .2, swell(noise(2, 150, 700)))), .5),
        'deathattack': lambda: mix(.7, (0, .9, swell(noise(.34, 500, 2600))), (.2, .7, tone('D3', .45, PLUCK))),
        'deathleft': lambda: in_a_room(mix(1.4, *((i * .2, .5, tone(name, .7, PIANO)) for i, name in enumerate(('G#4', 'F4', 'D4', 'B3')))), .4),
        'earthquake': lambda: mix(2.2, (0, 1, swell(noise(2.1, 90, 420, 7), 3)), (0, .25, glide(84, 62, 2, .2, 9, .6))),
    },
    DEED: {
        # The bell at its door.
        'room_ready': lambda: mix(2, (0, .6, tone('E5', 1, BELL)), (.3, .6, tone('C5', 1.6, BELL)), (.34, .3, tune('C5 E5 G5 C6', .05, PLUCK, .6))),
        'build_building': lambda: mix(1.1, (0, .8, knocks(4)), (.7, .5, tune('C5 G5', .07, WOOD, .2))),
        'clear_jiaohua': lambda: mix(1.5, (0, .5, swell(noise(1.4, 500, 2200))), *((start, .22, part) for start, _, part in drops(1.4, 14))),
        'fart': lambda: mix(.62, (0, .7, glide(150, 98, .5, .22, 26, .8)), (0, .2, noise(.5, 100, 700))),
        'water_slip': lambda: mix(.9, (0, .4, glide(1050, 330, .5, .02)), (.5, .9, knocks(1, .1, 100)), (.5, .5, noise(.24, 500, 2200))),
        'emergency_car': lambda: mix(2.4, *((i * .6, .42, glide(*((520, 530), (690, 685))[i % 2], .58, 0, 6, .12)) for i in range(4))),
    },
    TAP: {
        'coin': lambda: tune('C6 G6', .07, COIN, .42),
        'building_button': lambda: mix(.2, (0, .3, tone(3136, .03, Instrument(TICK, .0005))), (0, .8, glide(520, 784, .06)), (.03, .5, tone('C6', .16))),
        'click_build': lambda: mix(.16, (0, .8, tone('G5', .15)), (0, .2, noise(.02, 1200, 3500))),
        'moving_build': lambda: mix(.3, (0, .7, swell(noise(.28, 300, 1200))), (.06, .4, glide(300, 520, .16))),
        'samsound': lambda: tune('E5 C5', .08, PLUCK, .3),
    },
    ROOM: {
        'paid': lambda: tune('G5 C5', .08, COIN, .34),
        'refused': lambda: tune('G4 E4', .1, WOOD, .16),
        # Somebody breathes again.
        'cured': lambda: in_a_room(mix(1.1, (0, .5, tone('E5', .22, FLUTE)), (.14, .6, tone('G5', .5, FLUTE)), (.2, .3, tune('C6 G6', .08, BELL, .5)))),
        'window_opens': lambda: mix(.26, (0, .5, swell(noise(.15, 600, 2600))), (.03, .35, tone('G5', .18)), (.08, .3, tone('C6', .18))),
        'window_closes': lambda: mix(.26, (0, .5, swell(noise(.13, 500, 1900, 4))), (.02, .35, tone('C6', .18)), (.07, .3, tone('G5', .18))),
        'choujiang_round': lambda: mix(.36, *((i * .09, .8, tone(900 + 130 * (i % 2), .05, ((1, 1, 60),))) for i in range(4)), around=True),
        'door_open': lambda: mix(.9, (0, .5, swell(noise(.4, 300, 1500))), (.32, .6, knocks(1, .1, 140)), (.34, .25, tone('G4', .5, PIANO))),
        'buy_drink': lambda: mix(.9, (0, .3, tone('B4', .25, BELL)), (.12, .3, tone('E5', .35, BELL)), (.45, .9, knocks(2, .11, 130))),
        'employee_drink': lambda: mix(.9, *((i * .26, .8, glide(260 - i * 18, 430 - i * 20, .14)) for i in range(3))),
        'clear_saodi': lambda: mix(1.2, *((i * .38, .8, swell(noise(.34, 500, 1700, i + 4))) for i in range(3))),
        'paitent_vomit': lambda: mix(.9, (0, .6, glide(240, 120, .34, .16, 14, .4)), (.3, .6, swell(noise(.5, 200, 900))),
                                     *((.34 + start, .3, part) for start, _, part in drops(.45, 6, 200, 420))),
        'cough': lambda: mix(.75, *((start, loud, part) for start, loud in ((0, 1), (.3, .7))
                                    for part in (shaped(noise(.2, 350, 1500, 5), .005, .17), shaped(glide(260, 170, .15, .05, 30, .5), .005, .12)))),
        'chatter': lambda: mix(1.9, (0, .8, mumble(190, 215, 180, 205, 170)), (.8, .6, mumble(290, 325, 300, 345)), (1.35, .5, mumble(185, 165))),
        'build_x_room': lambda: loop(2, (0, .3, hum(130, 2, 3, .2)), (.4, .5, tone('A4', .3, PIANO)), (1.4, .5, tone('A4', .3, PIANO))),
        'build_injection_room': lambda: loop(2, (0, .5, glide(500, 900, .22)), (.4, .35, swell(noise(.3, 600, 2400))), (1.1, .5, tone('C5', .6, BELL))),
        'build_pharmacy': lambda: loop(2.4, *drops(2.4, 16, 260, 620)),
        'build_jingshen_room': lambda: loop(2.8, *((i * .4, .4, tone(name, .9, BELL)) for i, name in enumerate('G5 E5 C5 E5 G5'.split()))),
        'build_operating_center': lambda: loop(2.4, *((i * .8, .5, tone('B4', .2, PIANO)) for i in range(3)), (0, .2, shaped(noise(2.4, 200, 900), .1, .1))),
        'build_wushu_room': lambda: loop(2.4, *((start, loud, tone(pitch, .4, ((1, 1, 9), (1.6, .5, 14), (2.4, .2, 20))))
                                                for start, loud, pitch in ((0, .9, 131), (.6, .5, 196), (.9, .5, 196), (1.2, .9, 131), (1.8, .6, 175), (2.1, .4, 196)))),
        'build_face_lifting': lambda: loop(2.4, (0, .3, shaped(noise(2.4, 300, 1200), .1, .1)), *((start, .5, noise(.05, 900, 3200, 2)) for start in (.5, .7, 1.5, 1.7))),
        'build_lightning_room': lambda: loop(2, (0, .3, hum(100, 2, 50, .6)), *((start, .7, swell(noise(.12, 700, 2400, int(start * 10)))) for start in (.3, .9, 1.05, 1.6))),
    },
    AIR: {
        'murmur': lambda: murmur(5, 26),
        'birds': lambda: in_a_room(mix(2.6, *chirps((0, .5, 2900, 4), (1.1, .25, 3500, 3), (1.75, .4, 2900, 2))), .4),
    },
    # Every few seconds, and all evening: softer than the music, and where it has nothing to say.
    FEE: {
        'fee': lambda: mix(.4, (0, .5, tone('G5', .3, COIN)), (.05, .5, tone('G6', .34, COIN))),
    },
}
for loud, group in GROUPS.items():
    for name, make in group.items():
        sound(f'sound/{name}', lambda make=make, loud=loud: levelled(make(), loud))
