"""The sounds of the hospital, warm and short: wood, strings and small bells, played by the same band as the music.

How loud one is says how much it matters: the same hand that taps a hundred buttons an hour earns a reward twice. The
music lies below all of them (music.py). It changes its key, and the game knows where: fanfares and what moves along the
scale (`sings` in src/app/sound, which has only C, D and G) follow it. All else that has notes keeps to D, E, G and A,
which are in all its keys, and only Death doesn't.
"""
import random
from array import array
from math import exp, pi, sin

import machines
import metal
from machines import BUZZ, COGS, HEART, TIN, bubbles, grains, moments, motor, stroke, struck, writes
from studio.easel import sound
from studio.tones import (BASS, BELL, CLARINET, FLUTE, MARIMBA, PIANO, PIZZICATO, PLUCK, RATE, STRINGS, WHISTLE, Blown, Instrument, glide, halved, in_a_room, levelled, mix, moved, noise,
                          pitch, shaped, swell, tone)

# In decibels, as tones.loudness measures them. Nothing is more than 10 above the music of a busy hospital, and what lies under all the rest (HUSH, BED) is some 15 below it.
LEVEL, JOY, EVENT, REWARD, DEED, CURE, COIN, PAID, TAP = -17, -17.7, -18, -18.5, -19, -20, -21, -21.9, -22.3
CALM, AIR, FEE, WORK, CLICK, FAR, AGAIN, ROOM, DRUMS = -23, -23, -23.8, -24, -24.3, -24.5, -25, -25.5, -26
TALK, NIGHT, TOUCH, HUSH, BED = -27, -28, -30.3, -31, -39.5

WOOD = Instrument(((1, 1, 34), (2.7, .25, 60), (4.9, .1, 90)), .001, .03, (.4, 300, 1600))
BLOCK = MARIMBA._replace(partials=tuple((times, loud, fade * 3) for times, loud, fade in MARIMBA.partials), release=.1)
TOLL = Instrument(((.5, .3, 1.2), (1, .6, 1.8), (1.19, .5, 2.2), (1.5, .2, 3), (2, .8, 3.2), (2.52, .3, 5), (3.01, .25, 7), (4.1, .15, 11)), mallet=(.2, 400, 2500))
# A medal is a thick round plate, whose tones aren't in order: it is held by its ribbon, and struck at its edge.
MEDAL = Instrument(((1, .8, 5), (1.004, .5, 6), (2.33, .8, 7), (3.91, .7, 10), (5.1, .5, 14)), .0008, .3, mallet=(.5, 2500, 7000))
DOORBELL = Instrument(((1, 1, 4), (1.004, .6, 4.5), (2.83, .8, 6), (5.42, .5, 11), (8.77, .25, 22)), .001, mallet=(.15, 1500, 5000))
HORN = Blown((1, .85, .8, .6, .5, .34, .3, .2, .16, .1), .01, 0, .25, .015, .05, 2, 0)
BRASS = Blown((.9, .75, .52, .34, .22, .14, .08, .04), .02, .08, .6, .02, .4, 2, 1.5, .75)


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


def drum(low=62, seconds=.5):
    """The big one, with felt around the stick."""
    return mix(seconds, (0, 1, [value * exp(-i * 9 / RATE) for i, value in enumerate(glide(low * 1.6, low, seconds))]),
               (0, .3, shaped(noise(.05, 150, 900), .001, .04)))


def roll(seconds):
    """Two sticks on a small drum with wires below its skin: something is about to be told."""
    for i in range(int(seconds / .05)):
        near = .15 + .35 * (i * .05 / seconds) ** 1.5
        yield i * .05, near, drum(165 + 12 * (i % 2), .12)
        yield i * .05, 1.6 * near, shaped(noise(.09, 1100, 5000, i + 2), .001, .07)


def fanfare():
    """A new level: the tune of the house jumps up to ask (music.py), and this time the whole band has the answer. Somebody slides up to it, because it is so nice there."""
    step = .118
    asks = (0, 1, 'G4', 'G3 E3 C3'), (2, 1, 'E5', 'E4 C4 G3'), (3.25, 1.6, 'G5', 'G4 E4 C4'), (5.25, 2.5, 'E5', 'E4 C4 G3'), (8, 10, 'C6', 'C5 G4 E4 C4')
    there = 8 * step
    return hall(mix(2.9, *((at * step, .3, tone(name, long * step, BRASS)) for at, long, _, names in asks for name in names.split()),
                         *((at * step, loud, tone(higher * pitch(name), max(.3, long * step), instrument))
                           for at, long, name, _ in asks for loud, higher, instrument in ((.5, 1, MARIMBA), (.2, 2, WHISTLE), (.2, 2, BELL))),
                         (there - .16, .16, glide(pitch('E4'), pitch('C5'), .17)), (0, .5, drum(82, .3)), *((i * .06, .02 * i, drum(82, .3)) for i in range(4, 15)), (there, 1, drum(58, .9)),
                         *((there - .04, .09, tone(name, 1.9, STRINGS)) for name in ('G3', 'C4', 'E4', 'C5', 'E5')), (there, .7, strum('C4 G4 C5 E5 G5 C6', 1.5)),
                         (there, .8, tone('C3', 1.6, BASS)), (there, .5, tone('C2', 1.8, PIANO)), (there + .08, .3, glitter('C6 E6 G6 C7 E7 G7'))))


def welcome():
    """The last three notes of the same tune: whoever comes back is at home."""
    return in_a_room(mix(2, *((at, loud, tone(name, long, instrument)) for at, long, name in ((0, .44, 'E5'), (.46, .28, 'G4'), (.78, .9, 'C5')) for loud, instrument in ((.3, MARIMBA), (.4, FLUTE))),
                         (.78, .4, strum('C4 E4 G4 C5')), (.84, .12, glitter('G6 C7'))), share=.3)


def cured(take):
    """Somebody breathes again, and has three notes for it that climb, and the house a warm chord. Then it glitters. It is never the same twice running."""
    climbs, under = (('G4 C5 G5', 'C4 G4 C5'), ('G4 D5 G5', 'G3 D4 G4'), ('D5 G5 D6', 'G3 D4 G4'), ('C5 G5 C6', 'C4 G4 C5'))[take]
    notes = tuple(zip((.08, .18, .3), climbs.split()))
    return metal.shining(in_a_room(mix(2.2, (0, .12, swell(noise(.2, 400, 1700, take + 1))), *((at, .26, tone(name, .14 if at < .3 else .5, FLUTE)) for at, name in notes),
                                       *((at, .4, tone(name, .9, MARIMBA)) for at, name in notes), *((at, .26, tone(name[0] + str(int(name[1]) + 1), 1.7, BELL)) for at, name in notes),
                                       *((.04, .1, tone(name, 1.8, STRINGS)) for name in under.split()), (.3, .3, tone(under.split()[0], 1.8, PIANO))), share=.3), .3, .9, take)


def another_cure(take):
    """And one more: the flute and the marimba have told it all a moment ago, and nod."""
    notes = tuple(zip((.02, .13), (('C5', 'G5'), ('D5', 'G5'), ('G4', 'C5'), ('G4', 'D5'))[take]))
    return metal.finer(in_a_room(mix(.8, *((at, .26, tone(name, .12 + at, FLUTE)) for at, name in notes), *((at, .4, tone(name, .6, MARIMBA)) for at, name in notes),
                                     (.13, .2, tone(notes[1][1], .6, BELL))), share=.3))


def knock(low, seconds=.16, seed=2):
    """On wood. A hollow thing is low, and a short one doesn't ring."""
    return mix(seconds, (0, 1, tone(low, seconds - .02, WOOD)), (0, .5, shaped(noise(.03, 500, 2600, seed), .001, .025)))


def nail(take):
    """Five thousandths of a second, on paper."""
    return shaped(noise(.08, 1500, 3000, take + 3)[900:1010], .0003, .004)


def plank():
    """A heavy one is laid down: first one end, then the other."""
    return mix(.42, *((start, loud, knock(low, .2, seed)) for start, loud, low, seed in ((0, .3, 165, 2), (0, .7, 330, 3), (0, .35, 523, 4), (.075, .5, 370, 5), (.075, .4, 587, 6))),
               (0, .35, stroke(.14, 400, 3200, 3, .1)))


def nailed(times, gap=.15):
    """A hammer that knows where the nail is: it sounds higher the shorter it is, and the last stroke drives it home."""
    for i in range(times):
        at, last = i * gap + .04 * (i == times - 1), i == times - 1
        yield at, .6 + .4 * last, knock(330 * 1.09 ** i if not last else 392, .17, i + 2)
        yield at, .2, knock((165, 220)[last], .16, i + 7)
        yield at, .3, tone(2100 * 1.09 ** i, .07, ((1, 1, 70), (1.6, .6, 90)))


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


# What is heard all the time goes around and around until another take has its place.
AROUND = 7.8


def murmur(seed):
    """A house full of people, behind two doors: all talk, and nobody can be understood. Nobody speaks up, or one would know the place again."""
    ears = []
    for ear in (0, 1):
        dice, words = random.Random(seed + ear), []
        for i in range(30):
            line = ' '.join(dice.choice('moaue') + str(dice.randint(-3, 3)) for _ in range(dice.randint(4, 9)))
            words.append((AROUND * i / 30, dice.uniform(.4, .6), said(line, dice.choice((104, 110, 117, 123, 131, 139, 185, 196, 208, 220, 233)), dice.uniform(.12, .19))))
        ears.append(mix(AROUND, *words, around=True))
    return in_a_room(*ears, share=.9, hall=2.5, around=True)


def air(seed):
    """What a house full of rooms sounds like when nobody does anything."""
    return [mix(AROUND, *((AROUND / 2 * half, 1, swell(noise(AROUND, 90, 600, seed + ear + 10 * half))) for half in (0, 1)), around=True) for ear in (0, 1)]


def steps(count, gap, low):
    """Somebody comes by, and is gone: heel and sole."""
    for i in range(count):
        near = sin(pi * (i + 1) / (count + 1))
        yield i * gap, near, knock(low * (1, 1.07)[i % 2], .1, i + 2)
        yield i * gap + .07, .4 * near, knock(low * 1.5, .07, i)


def far(ear, *parts):
    """Round two corners: only what is low gets there, and one ear hears more of it."""
    low, soft, heard = 0., 0., []
    for value in mix(max(start + len(part) / RATE for start, _, part in parts) + .7, *parts):
        low += .17 * (value - low)
        soft += .17 * (low - soft)
        heard.append(soft)
    return in_a_room(*(array('d', [loud * value for value in heard]) for loud in ((1, .45), (.45, 1))[ear]), share=.8, hall=2.5)


def chirps(*songs):
    """When a bird begins, how loud it is, how high it sings, and how often."""
    return ((start + i * .19, loud, shaped(glide(pitch * (1.12, .94)[i % 2], pitch, .075, .02, 28, .05), .015, .045))
            for start, loud, pitch, times in songs for i in range(times))


def cricket(high, start, calls, seed):
    """It draws one wing over the other, three times to a call, and stops to listen. When it is cool, it isn't in a hurry."""
    dice, last = random.Random(seed), start
    for i in range(calls):
        near = sin(pi * (i + 1) / (calls + 1))
        for stroke_of_wing in range(3):
            yield last + stroke_of_wing * .031, near * (.5, .8, 1)[stroke_of_wing], shaped(glide(high * .985, high, .022), .007, .01)
        last += dice.uniform(.4, .5)


def owl(low, *calls):
    """When, for how long, and how much it trembles."""
    return ((start, .5, [one + .25 * other for one, other in zip(shaped(glide(low * 1.04, low * .98, long, trembles, 9), .07, .12), noise(long, low * .8, low * 1.6))])
            for start, long, trembles in calls)


def hall(samples, share=.3):
    """What is great is heard by both ears, each with its own walls."""
    return in_a_room(samples, samples, share=share)


def cough(voice, seed, times):
    """A throat that shuts, and again: air first, then what sounds in it."""
    return mix(times[-1] + .5, *((start, (1, .7, .85, .5)[i], part) for i, start in enumerate(times)
                                 for part in (shaped(noise(.2, 450, 1700, seed + i), .004, .18), [value * .5 for value in said('a0', voice, .11)])))


def chatter(voices, *lines):
    """Two who talk in turns: one says something, the other one agrees or not, and there may be something to add."""
    start, spoken = 0, []
    for number, line in enumerate(lines):
        step = (.125, .11, .17)[number]
        spoken.append((start, .8 - .1 * (number > 0), said(line, voices[number % 2], step)))
        start += step * len(line.split()) + .13
    return in_a_room(mix(start + .1, *spoken), share=.2)


# One hears them all evening, so most are short.
TALKS = [((131, 233), 'm0 a2 o0 e1 m-2', 'u0 e2 a5 e7', 'm0 o-3'), ((147, 247), 'o0 a5', 'm2 m-1'), ((262, 131), 'e0 a2 e4 a7', 'm0 m-2'),
         ((123, 208), 'o0 e3 a2 a0 e-1', 'a4 m0 m0', 'e2 a-2'), ((117, 196), 'm0 o-1 u-3', 'a4 e2 a0'), ((208, 233), 'a5 a4 a2 a0', 'e5 e3 e2'),
         ((220, 139), 'a3 e1 o2 m0 u-1', 'm0 a3 e1 a6', 'o3 m-1'), ((139, 165), 'u0 o2 a3 o0 m-2', 'm3')]


def bleat():
    """A sheep. It is surprised."""
    return [value * (.55 + .45 * sin(2 * pi * 8.5 * i / RATE)) for i, value in enumerate(said('e2', 262, .4))]


GROUPS = [
    # Nothing else is as great.
    (LEVEL, {
        'level_success': fanfare,
    }),
    (JOY, {
        'unlock_map': lambda: hall(mix(2.4, (0, .8, tune('C4 D4 E4 G4 A4 C5 D5 E5 G5 A5 C6', .065, PLUCK, 1.2)), (.5, .12, swell(noise(.5, 2500, 6000))),
                                       (.72, .5, tune('C6+G5 E6 G6 C7', .09, BELL, 1.1)), (.72, .5, drum(65)), (.72, .4, tone('C3', 1.4, BASS))), .2),
    }),
    (REWARD, {
        'till': [lambda take=take: metal.till(take) for take in range(3)],
        'achievement_pop': lambda: mix(1.8, (0, .5, tone('C6', 1.2, MEDAL)), (.12, .45, tone('G6', 1.2, MEDAL)), (.28, .8, tune('G5 C6+E6', .08, MARIMBA, .9)),
                                       (.28, .5, tune('G6 C7', .08, BELL, .9)),
                                       (.36, .6, strum('C4 E4 G4 C5')), (.36, .8, drum(70, .6)), (.36, .7, tone('C3', 1.2, BASS)), (.42, .2, glitter('G6 C7 E7 G7'))),
        'choujiang_over': lambda: mix(2, *roll(.7), (.7, .8, tune('G5+C6 - E6', .1, MARIMBA, .9)), (.7, .4, tune('G6+C7 - E7', .1, BELL, 1)),
                                      (.7, .7, strum('C4 E4 G4 C5')), (.7, .9, drum(65, .7)), (.7, .8, tone('C3', 1.2, BASS))),
    }),
    (EVENT, {
        # A bell of a church, which has a minor third in it, far enough away.
        'deathcame': lambda: hall(mix(2.4, (0, 1, tone('D5', 2.3, TOLL)), (0, .3, tone('D3', 1.8, PIANO)),
                                      (.7, .35, tone('G#3', 1.6, PIANO)), (.7, .22, tone('G#3', 1.4, CLARINET)),
                                      (0, .2, swell(noise(2.2, 300, 900)))), .5),
        'deathattack': lambda: mix(.8, (0, .9, stroke(.3, 500, 5500, 4, .7)), (.03, .25, stroke(.28, 2500, 8000, 5, .8)),
                                   (.22, .3, struck(1870, .5, TIN)), (.22, .7, tone('D3', .5, PLUCK))),
        'deathleft': lambda: in_a_room(mix(1.4, *((i * .2, .5, tone(name, .7, PIANO)) for i, name in enumerate(('G#4', 'F4', 'D4', 'B3')))), share=.4),
        'earthquake': machines.earthquake,
    }),
    (DEED, {
        'purse': [lambda take=take: metal.purse(take) for take in range(2)],
        # The bell at its door.
        'room_ready': lambda: in_a_room(mix(2, (0, .6, tone('E5', 1, DOORBELL)), (.3, .6, tone('C5', 1.6, DOORBELL)), (.3, .5, strum('C4 E4 G4 C5')),
                                            (0, .3, knock(430, .08)), (.3, .3, knock(380, .08)))),
        # It comes nearer, stops, and its door is open already.
        'emergency_car': lambda: in_a_room(mix(2.5, *((i * .52, .17 + .05 * i, tone(('A4', 'D5')[i % 2], .54, HORN)) for i in range(4)),
                                               (0, .3, motor((70, 96, 88, 84, 40), 2.1, COGS, .3)), (1.85, .25, stroke(.3, 900, 4000, 5, .2)), (2.15, .8, knock(150))), share=.25),
    }),
    (TAP, {
        # Whoever was carried stands on both feet, and is glad of the work.
        'create_role_success': lambda: mix(1.3, (0, .5, knock(330, .12)), (.07, .4, knock(392, .1, 3)), (.05, 1, tune('C5 E5 G5', .09, MARIMBA, .6)), (.23, .5, strum('C4 E4 G4 C5', 1))),
        # From a can, on leaves.
        'clear_jiaohua': lambda: mix(1.5, (0, .5, stroke(1.4, 800, 2800, 3, .15)), (0, .7, grains(1.4, 420, 1300, 6500, 330, 4)), *bubbles(1.3, 13, 520, 1300)),
        'build_building': lambda: mix(1.54, (0, 1, plank()), *((.32 + at, loud, part) for at, loud, part in nailed(4)), (.94, .5, tune('D5 A5', .08, MARIMBA, .35))),
        'strategy_phone': [lambda take=take: metal.phone(take) for take in range(3)],
        # A nail gets under a sheet, and draws it from the pile. Then the sheet is laid back.
        'window_opens': lambda take: mix(.46, (0, 2.4, nail(take)), (0, 1, tone('G4', .3, PLUCK)), (0, .6, tone('G4', .25, MARIMBA)),
                                         (.02, .3, stroke(.15, 1600, 6500, take + 3, .5)), (.03, .15, grains(.13, 30, 2500, 7500, 420, take + 5)),
                                         (.07, .45, tone('C5', .34, PLUCK)), (.07, .2, tone('C5', .25, MARIMBA))),
        'window_closes': lambda take: mix(.38, (0, 1.5, nail(take)), (0, 1.1, tone('C5', .2, PLUCK)), (0, .4, tone('C5', .2, MARIMBA)), (.055, .5, tone('G4', .26, PLUCK)),
                                          (0, .45, stroke(.13, 1300, 5500, take + 4, .3)), (.11, .5, knock(294, .12, take + 2)), (.11, .3, knock(587, .07, take + 5))),
        'click_build': lambda take: in_a_room(mix(.4, (0, .9, tone('G5', .38, BLOCK)), (0, .4, tone('G4', .3, PIZZICATO))), share=.12),
        'samsound': lambda: tune('G5 D5', .09, PIZZICATO, .3),
        'fart': lambda: mix(.62, (0, .6, motor((128, 150, 104, 112, 78), .5, BUZZ[:14], .8)), (0, .25, noise(.5, 100, 900))),
        # A sole that squeaks, and what it carried.
        'water_slip': lambda: mix(1, (0, .3, motor((820, 1180, 960, 560), .34, (1, .5, .4, .2, .12), .5)), (.46, .8, knock(98, .2)), (.46, .6, drum(70, .3)),
                                  (.46, .5, stroke(.4, 700, 5500, 2, .05)), *((.5 + start, .6 * loud, part) for start, loud, part in bubbles(.35, 7, 500, 1100))),
    }),
    # What all the work is for: nothing that one hears so often is louder.
    (CURE, {
        'cured': [lambda take=take: cured(take) for take in range(4)],
    }),
    # When many are cured, each is still told of, and the music can be heard.
    (AGAIN, {
        'another_cure': [lambda take=take: another_cure(take) for take in range(4)],
    }),
    (COIN, {
        'coin': [lambda take=take: metal.coin(take) for take in range(4)],
    }),
    # A hundred times an hour.
    (CLICK, {
        'building_button': [lambda take=take: metal.button(take) for take in range(3)],
        # A button that was tapped before one could have read it.
        'knock': [lambda times=times: mix(.3, *((at, loud * part, knock(high * low, long)) for at, loud, low in times for part, high, long in ((1, 1, .09), (.5, 2, .05))))
                  for times in (((0, 1, 392),), ((0, .6, 415), (.075, 1, 370)), ((0, 1, 370), (.11, .5, 415)))],
    }),
    # Each of them begins with it.
    (TOUCH, {
        'touch': [lambda take=take: metal.touch(take) for take in range(4)],
        'ground': [lambda take=take: metal.ground(take) for take in range(3)],
    }),
    (ROOM, {
        'advanced_clinic': [lambda take=take: machines.scanner(take) for take in range(3)],
        # It scrapes over the ground, and stands.
        'moving_build': lambda take: mix(.32, (0, .5, stroke(.17, 350, 3200, take + 4, .6)), (0, .3, grains(.17, 60, 700, 3500, 260, take + 1)),
                                         (.15, .8, knock(165, .15, take + 2)), (.155, .3, knock(410, .07, take + 2))),
        # Low enough to mean no, and high enough for the speaker of a phone.
        'refused': lambda take: mix(.42, *((start, loud, part) for start, low, note in ((0, 440, 'A3'), (.13, 330, 'E3')) for loud, part in
                                           ((1, knock(low, .12, take + 2)), (.4, knock(low / 2, .14, take + 2)), (.5, knock(low * 2, .08, take + 2)), (.6, tone(note, .2, PIZZICATO))))),
        'choujiang_round': lambda: mix(.36, *((i * .09, .8 - .2 * (i % 2), knock(880 + 60 * (i % 2), .07, i + 2)) for i in range(4)), around=True),
        'door_open': [lambda take=take: metal.door(take) for take in range(4)],
        # A coin in the slot, a can that falls, and a hiss.
        'buy_drink': lambda: mix(1.1, *((at, loud, struck(high, .12, TIN)) for at, loud, high in ((0, .35, 3300), (.07, .25, 3900), (.13, .2, 3600))),
                                 (.4, .8, knock(128, .16)), (.4, .45, struck(610, .16, TIN)), (.52, .5, struck(560, .14, TIN)), (.53, .5, knock(118, .12)),
                                 (.8, .5, struck(2100, .05, TIN)), (.805, .4, stroke(.24, 2200, 8000, 3, .04))),
        'employee_drink': lambda: mix(1.2, *((i * .22 + start, loud, part) for i in range(3) for start, loud, part in
                                              ((0, .9, glide(310 - i * 20, 540 - i * 30, .1, 0, 6, .6)), (.03, .3, stroke(.07, 400, 1700, i + 2)), *bubbles(.05, 1, 480, 620, i))),
                                      (.72, .35, said('a2 a-1', 131, .17))),
        'clear_saodi': [lambda take=take: machines.sweeping(take) for take in range(2)],
        'paitent_vomit': lambda: mix(.9, (0, .9, said('u2 o0 a-4', 123, .12)), (.3, .6, swell(noise(.5, 200, 900))),
                                     *((.34 + start, .5 * loud, part) for start, loud, part in bubbles(.45, 7, 240, 560))),
        'cough': [lambda how=how: cough(*how) for how in ((175, 5, (0, .3)), (247, 8, (0, .21, .4)), (139, 3, (.0, .44)), (208, 6, (0, .17, .34, .62)))],
    }),
    # Those in the middle of the screen are as loud as the music.
    (WORK, {
        'build_x_room': moments(machines.x_ray),
        'build_injection_room': moments(machines.injection),
        'build_pharmacy': [lambda take=take: machines.pharmacy(take) for take in range(4)],
        'build_jingshen_room': moments(lambda: machines.psychology(said('m0 m4', 139, .2))),
        'build_operating_center': moments(machines.surgery),
        'build_face_lifting': moments(machines.makeover),
        'build_lightning_room': moments(machines.electric),
    }),
    # Skins carry further than anything else that works.
    (DRUMS, {
        'build_wushu_room': moments(machines.witchcraft),
    }),
    # What costs more is no louder: it is heavier, and lasts.
    (PAID, {
        'paid': [lambda take=take: metal.paid(take) for take in range(3)],
        'paid_much': [lambda take=take: metal.paid_much(take) for take in range(2)],
        'paid_dearly': [lambda take=take: metal.paid_dearly(take) for take in range(2)],
    }),
    (CALM, {
        # The title plays on, at its own pace: these notes go with nearly all of its chords, and have no beat.
        'loading_sound': lambda: mix(1.7, (0, 1, tune('D4 E4 G4 A4 D5 E5 G5 A5', .055, MARIMBA, .8)), (0, .7, tune('D5 E5 G5 A5 D6 E6 G6 A6', .055, PIZZICATO, .8)),
                                     (.44, .6, strum('G4 D5 E5 A5'))),
        'welcome': welcome,
        # The fanfare is still in the ear.
        'another_medal': lambda: mix(1.1, (0, .5, tone('E6', 1, MEDAL)), (.2, .8, tune('E5 G5', .1, MARIMBA, .6)), (.2, .5, tune('E6 G6', .1, BELL, .7))),
        'ward': moments(lambda: machines.asleep(said('m0 o2 u-1', 116, .2))),
        'laboratory': moments(machines.centrifuge),
        'heart_station': moments(machines.cardiogram),
        'ultrasound': moments(machines.ultrasound),
        'disinfection': moments(machines.disinfection),
        'counselling': moments(lambda: machines.listening(said('a0 e-1 o1 e3 a6', 156, .17))),
        'acupuncture': moments(machines.needles),
        'biochemistry': moments(machines.biochemistry),
        'teleporter': moments(machines.teleporter),
        'wishing_room': moments(lambda: machines.wishes([said('e4 e2 e0', voice, .075) for voice in (440, 554, 494)])),
        'cloning': moments(lambda: machines.cloning([bleat()] * 2)),
        'intensive_care': moments(machines.watched),
        # Of no other room are there so many, so it says four things, and seldom.
        'consultation': [
            # A finger knocks at a back, and a heart answers.
            lambda: in_a_room(mix(1.9, *((at, .5, knock(392, .12)) for at in (0, .2)), *((.6 + at, loud, struck(low, .16, HEART, .2))
                                                                                         for at, loud, low in ((0, .7, 184), (.2, .45, 220), (.62, .7, 184), (.82, .45, 220))))),
            lambda: in_a_room(mix(1.3, *writes(.05), (1., .3, knock(760, .06)))),
            lambda: in_a_room(mix(1.2, (0, .8, said('m0 e4 m2', 139, .21)), (.7, .14, stroke(.3, 900, 4200, 4, .6)))),
            # "Say aah."
            lambda: in_a_room(mix(1.5, (0, .5, said('e0 a3', 131, .14)), (.5, .5, said('a0', 233, .45)), (1.15, .4, said('m3', 131, .2)))),
        ],
    }),
    (TALK, {
        'chatter': [lambda talk=talk: chatter(*talk) for talk in TALKS],
    }),
    (AIR, {
        # One in the tree on the left, and one that answers from the roof, or doesn't.
        'birds': [lambda near=near, roof=roof: in_a_room(mix(2.8, *chirps(*near)), mix(2.8, *chirps(*roof)), share=.4) for near, roof in (
            (((0, .5, 2900, 4), (1.9, .4, 2900, 3)), ((.95, .3, 3700, 5), (0, .12, 2900, 4))), (((.7, .5, 3100, 2), (1.4, .4, 2700, 6)), ((0, .35, 3900, 3), (.7, .1, 3100, 2))),
            (((0, .4, 2600, 7),), ((1.7, .35, 3500, 2), (2.2, .3, 3900, 2))), (((.5, .35, 3300, 3), (1.2, .15, 3800, 5)), ((0, .3, 3800, 2), (1.2, .4, 3800, 5))))],
    }),
    (NIGHT, {
        # Two of them in the grass, and once somebody on the roof who has slept all day.
        'crickets': [lambda left=left, right=right: in_a_room(mix(4.6, *left), mix(4.6, *right), share=.5) for left, right in (
            ([*cricket(4150, .1, 9, 2)], [*cricket(4420, 1.3, 5, 3)]), ([*cricket(4150, 1.6, 5, 4)], [*cricket(4420, 0, 8, 5)]), ([*cricket(4010, .2, 7, 6)], []))]
                    + [lambda: far(1, *owl(392, (.1, .5, 0), (1.5, .16, 0), (1.8, 1.1, .03)))],
    }),
    (FAR, {
        'far_away': [lambda: far(0, *steps(8, .52, 330)), lambda: far(1, (0, .8, said('a2 o0 e1 a3 m0', 131, .16)), (1.1, .5, said('m0 m4', 196, .16))),
                     lambda: far(1, (0, .5, knock(480, .06)), (.05, .4, swell(noise(.4, 300, 1300))), (.45, 1, knock(294, .2))),
                     lambda: far(1, *steps(11, .36, 440)), lambda: far(0, (0, .8, said('e2 a5 a4 a2 a0', 208, .13))),
                     # A trolley, over the sill of a lift.
                     lambda: far(0, (0, .5, swell(motor((120, 156, 165, 150, 126), 2.4, COGS, .8))), (0, .5, swell(grains(2.4, 160, 500, 1900, 120))),
                                 *((at, .6, knock(330, .12)) for at in (1.1, 1.24))),
                     # Somebody is called, the lift has come, and a cup is put down.
                     lambda: far(1, (0, 1, halved([metal.phone(0)]))), lambda: far(0, (0, 1, tone('A4', 1.2, DOORBELL)), (.5, .5, swell(noise(1.1, 250, 1100)))),
                     lambda: far(0, (0, .9, knock(620, .1)), (.03, .5, tone('E5', .4, BELL)), (.5, .5, said('m0 a2 m-1', 165, .17)))],
    }),
    (HUSH, {
        'air': [lambda: air(2), lambda: air(4)],
    }),
    (BED, {
        'murmur': [lambda seed=seed: murmur(seed) for seed in range(5, 19, 2)],
    }),
    # What comes in every few seconds, all evening: softer than the music, and where it has nothing to say.
    (FEE, {
        'fee': [lambda take=take: metal.fee(take) for take in range(5)],
    }),
]
FINE = 'building_button', 'touch', 'ground', 'coin', 'cured', 'another_cure', 'purse', 'door_open', 'fee', 'paid', 'paid_much', 'paid_dearly', 'till', 'strategy_phone'

# What the hand does all evening: each is made three times, and differs by what `metal.handled` says.
HANDLED = 'window_opens', 'window_closes', 'click_build', 'moving_build', 'refused'

# Recorded in C, and in F; and when their great moment comes, in seconds, and how much of it glitters.
FANFARES = {'achievement_pop': (.36, .66), 'another_medal': (.2, .2), 'choujiang_over': (.7, .66), 'create_role_success': (.2, .33), 'level_success': (.94, .77), 'room_ready': (.3, .26),
            'unlock_map': (.72, .66), 'welcome': (.78, .2)}

for loud, group in GROUPS:
    for name, takes in group.items():
        rate = metal.FAST if name in (*FINE, *HANDLED, *FANFARES) else RATE
        if name in FANFARES:
            takes = [lambda make=takes, name=name, key=key: metal.shining(moved(key, make), *FANFARES[name]) for key in (0, 5)]
        if name in HANDLED:
            takes = [lambda make=takes, take=take: metal.handled(metal.finer(make(take)), take) for take in range(3)]
        for number, make in enumerate(takes if isinstance(takes, list) else [takes], 1):
            sound(f'sound/{name}' + f'_{number}' * (number > 1), lambda make=make, loud=loud, rate=rate: levelled(make(), loud, rate=rate), rate)
