"""The sounds of the hospital, warm and short, and its three pieces of music."""
from studio.easel import sound
from studio.tones import BELL, FLUTE, MARIMBA, PLUCK, SOFT, glide, levelled, mix, noise, shaped, song, swell, tone

# A morning in C: a marimba walks through the chords, a flute comes by now and then.
MORNING = lambda: song(.52, 16,
    ((MARIMBA, .5, .9, 'C4 G4 E5 G4 C5 G4 E5 G4 | A3 E4 C5 E4 A4 E4 C5 E4 | F3 C4 A4 C4 F4 C4 A4 C4 | G3 D4 B4 D4 G4 D4 F5 D4'),
        (SOFT, .42, 1.9, 'C3 - G2 - | A2 - E3 - | F2 - C3 - | G2 - D3 -'),
        (SOFT, .12, 2.2, 'C4+E4+G4 - | A3+C4+E4 - | F3+A3+C4 - | G3+B3+D4 -'),
        (FLUTE, .17, .5, '- | - | - | - | E5 - G5 - E5 D5 C5 - | C5 - E5 - A4 - - - | A4 - C5 - F5 E5 D5 - | D5 - B4 - G4 - - -'),
        (MARIMBA, .13, .05, '- x - x - x - x')))
# The lucky wheel: quick and a little cheeky.
WHEEL = lambda: song(.36, 8, (
        (PLUCK, .45, .5, 'G4 - B4 D5 - B4 G4 - | E4 - G4 B4 - G4 E4 - | C4 - E4 G4 - E4 C4 - | D4 - F#4 A4 C5 A4 F#4 D4'),
        (SOFT, .5, .5, 'G2 D3 G2 D3 | E2 B2 E2 B2 | C3 G2 C3 G2 | D3 A2 D3 F#3'),
        (BELL, .12, .8, 'D5 - - - | - - G5 - | E5 - - - | - A5 F#5 -'), (MARIMBA, .2, .05, 'o x o x'),
        (MARIMBA, .1, .05, 'x x x x x x x x')))
# A challenge: the clock is in it.
CHALLENGE = lambda: song(.42, 8,
    ((PLUCK, .4, .4, 'A4 E4 A4 C5 B4 E4 B4 D5 | F4 C4 F4 A4 G4 C4 G4 B4 | D4 A3 D4 F4 E4 A3 E4 G4 | E4 B3 E4 G#4 B4 G#4 E4 B3'),
        (SOFT, .55, .8, 'A2 A2 A2 E3 | F2 F2 F2 C3 | D3 D3 D3 A2 | E2 E2 E3 E2'), (MARIMBA, .26, .05, 'o - x - o o x -'),
        (BELL, .1, 1.2, 'E5 - - - | - - C5 - | F5 - - - | E5 - D5 B4')))


def tune(notes, step=.09, instrument=MARIMBA, rings=.5, loud=.5):
    """Notes one after the other, each ringing on."""
    names = notes.split()
    return levelled(mix(len(names) * step + rings,
            *((i * step, loud, tone(part, rings, instrument)) for i, name in enumerate(names) if name != '-' for part in name.split('+'))),
        .62)


def knocks(times, gap=.17, pitch=190):
    return mix(gap * times + .2, *(
            (i * gap, .8, mix(.16, (0, 1, tone(pitch * (1 + .12 * (i % 2)), .14, ((1, 1, 30), (2.4, .5, 45)))),
                    (0, .4, noise(.03, 800, 4000, i + 2)))) for i in range(times)))


def joined(length, *parts, peak=.6):
    return levelled(mix(length, *parts), peak)


def loop(length, *parts, peak=.3):
    """What a machine says while it works, softly, again and again."""
    return levelled(mix(length, *parts, around=True), peak)


def drops(length, count, low=420, high=900, seed=3):
    import random
    dice = random.Random(seed)
    parts = []
    for i in range(count):
        start = dice.uniform(low, high)
        parts.append((length * i / count + dice.uniform(0, .04), .5, glide(start, start * 1.7, .07)))
    return parts


SOUNDS = {
    'city_sound': MORNING, 'choujiang_bg': WHEEL, 'challenge_bgm': CHALLENGE,
    # the screen
    'building_button': lambda: joined(.13, (0, .8, glide(520, 760, .06)), (.03, .5, tone('C6', .1))), 'click_build': lambda: joined(.12, (0, .8, tone('G5', .11)), (0, .3, noise(.02, 2000, 6000))),
    'moving_build': lambda: joined(.3, (0, .7, swell(noise(.28, 300, 1600))), (.06, .3, glide(300, 520, .16))), 'samsound': lambda: tune('E5 C5', .08, PLUCK, .3),
    'achievement_pop': lambda: tune('G4 C5 E5 G5 C6+E6', .08, BELL, .9), 'level_success': lambda: tune('C5 C5 C5 E5 - G5 - C6+E5+G5', .11, PLUCK, 1.1), 'create_role_success': lambda: tune('C5 E5 G5', .1, MARIMBA, .6),
    'loading_sound': lambda: tune('G4 C5 E5 D5 G5', .16, MARIMBA, 1), 'unlock_map': lambda: tune('C4 G4 C5 E5 G5 B5 E6', .09, BELL, 1.1), 'choujiang_over': lambda: tune('G4 G4 C5 E5 G5 - E5 G5+C6', .1, BELL, 1.1),
    'choujiang_round': lambda: loop(.36, *((i * .09, .8, tone(900 + 130 * (i % 2), .05, ((1, 1, 60),))) for i in range(4))), 'strategy_phone': lambda: joined(1.5, *((start + i * .055, .45, tone(('E6', 'G6')[i % 2], .1, BELL)) for start in (0, .72) for i in range(8))),
    # building and the ground
    'build_building': lambda: joined(1.5, (0, .9, knocks(4)), (.72, .5, tune('G4 C5 E5 G5', .08))), 'door_open': lambda: joined(.95, (0, .45, swell(noise(.4, 400, 2400))), (.3, .5, tone('E5', .6, BELL)), (.5, .5, tone('C5', .5, BELL))),
    'earthquake': lambda: joined(2.2, (0, 1, swell(noise(2.1, 30, 130, 7), 3)), (0, .5, glide(52, 38, 2, .2, 9))),
    # people
    'buy_drink': lambda: joined(.9, (0, .5, tone('B5', .25, BELL)), (.12, .5, tone('E6', .35, BELL)), (.45, .9, knocks(2, .11, 130))), 'employee_drink': lambda: joined(.9, *((i * .26, .8, glide(260 - i * 18, 430 - i * 20, .14)) for i in range(3))),
    'clear_jiaohua': lambda: joined(1.5, (0, .5, swell(noise(1.4, 900, 4200))), *((start, .22, part) for start, _, part in drops(1.4, 14))), 'clear_saodi': lambda: joined(1.2, *((i * .38, .8, swell(noise(.34, 1200, 5200, i + 4))) for i in range(3))),
    'fart': lambda: joined(.62, (0, .7, glide(118, 74, .5, .22, 26, .8)), (0, .2, noise(.5, 100, 700)), peak=.42), 'paitent_vomit': lambda: joined(.9, (0, .7, glide(240, 120, .34, .16, 14, .5)), (.3, .6, swell(noise(.5, 200, 1100))), *((.34 + start, .3, part) for start, _, part in drops(.45, 6, 200, 420))),
    'water_slip': lambda: joined(.9, (0, .6, glide(1250, 330, .5, .02)), (.5, .9, knocks(1, .1, 100)), (.5, .5, noise(.24, 700, 3800))),
    'emergency_car': lambda: joined(2.4, *((i * .6, .42, glide(*((620, 640), (830, 820))[i % 2], .58, 0, 6, .25)) for i in range(4)), peak=.3),
    # the visitor whom nobody invited: more comic than dark
    'deathcame': lambda: joined(2.2, (0, .7, tone('D3', 1.8, BELL)), (.5, .6, tone('G#3', 1.6, BELL)), (0, .3, swell(noise(2, 150, 700)))), 'deathattack': lambda: joined(.7, (0, .9, swell(noise(.34, 600, 4200))), (.2, .7, tone('D3', .45, PLUCK))),
    'deathleft': lambda: joined(1.4, *((i * .2, .5, tone(name, .7, BELL)) for i, name in enumerate(('G#4', 'F4', 'D4', 'B3')))),
    # rooms at work
    'build_x_room': lambda: loop(2, (0, .35, shaped([value * .5 for value in glide(130, 131, 2, .01, 3, .2)], .1, .1)), (.4, .5, tone('A5', .16, SOFT)), (1.4, .5, tone('A5', .16, SOFT))),
    'build_injection_room': lambda: loop(2, (.1, .5, glide(500, 900, .22)), (.5, .35, swell(noise(.3, 1500, 5000))), (1.2, .5, tone('C6', .3, BELL))), 'build_pharmacy': lambda: loop(2.4, *drops(2.4, 16, 260, 620)),
    'build_jingshen_room': lambda: loop(4.8, *((i * .4, .4, tone(name, .9, BELL)) for i, name in enumerate('G5 E5 C5 E5 G5 E5 C5 D5 F5 D5 B4 D5'.split()))),
    'build_operating_center': lambda: loop(2.4, *((i * .8, .5, tone('B5', .12, SOFT)) for i in range(3)), (0, .1, noise(2.4, 200, 900))), 'build_wushu_room': lambda: loop(2.4, *((start, loud, tone(pitch, .4, ((1, 1, 9), (1.6, .4, 14)))) for start, loud, pitch in ((0, .9, 86), (.6, .5, 130), (.9, .5, 130), (1.2, .9, 86), (1.8, .6, 112), (2.1, .4, 130)))),
    'build_face_lifting': lambda: loop(2.4, (0, .35, shaped(noise(2.4, 500, 2200), .1, .1)), *((start, .5, noise(.04, 3000, 8000, 2)) for start in (.5, .7, 1.5, 1.7))),
    'build_lightning_room': lambda: loop(2, (0, .3, shaped(glide(100, 101, 2, .02, 50, .9), .1, .1)), *((start, .7, swell(noise(.12, 1800, 8000, int(start * 10)))) for start in (.3, .9, 1.05, 1.6))),
}
for name, make in SOUNDS.items():
    sound(f'sound/{name}', make)
