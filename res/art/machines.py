"""What is heard of work: motors, pumps, brushes, water, sparks. Each is made of what it is made of."""
import random
from math import exp, pi, sin

from studio.tones import RATE, Instrument, glide, in_a_room, mix, noise, pitch, shaped, swell, tone, wave_of

GLASS = ((1, 1, 16), (1.007, .6, 18), (2.32, .5, 26), (4.25, .3, 40))
TIN = ((1, 1, 40), (1.47, .8, 45), (2.09, .6, 55), (3.2, .4, 70), (4.6, .25, 90))
BOARD = ((1, 1, 34), (2.7, .3, 55), (4.9, .12, 90))
SKIN = ((1, 1, 9), (1.59, .6, 16), (2.14, .4, 22), (2.65, .25, 28), (3.16, .15, 34))    # of a drum
HEART = ((1, .8, 22), (2.1, 1, 26), (3.2, .6, 32))      # as a stethoscope hears it, and a phone's loudspeaker still gives it


def struck(high, seconds, of, tick=.3):
    """`of` is what it is made of, and `tick` how hard it was hit with."""
    return tone(high, seconds, Instrument(of, .001, .03, (tick, min(high * 2, 2500), min(high * 8, 8000))))


def motor(turns, seconds, voice, rough=.2, seed=1):
    """`turns` are hertz at even distances in time. No two turns are alike: that is how one hears iron and not a flute."""
    dice, wave, out, phase, loud = random.Random(seed), wave_of(voice), [], 0., 1.
    steps, n = len(turns) - 1, int(seconds * RATE)
    for start in range(0, n, 32):
        place = start / n * steps
        i = int(place)
        step = (turns[i] + (turns[i + 1] - turns[i]) * (place - i)) * dice.uniform(1 - rough * .08, 1 + rough * .08) * 1024 / RATE
        slope = (1 - rough * dice.random() - loud) / 32
        for _ in range(min(32, n - start)):
            out.append(loud * wave[int(phase) & 1023])
            phase += step
            loud += slope
    return shaped(out, .03, .08)


def grains(seconds, count, low, high, fade, seed=1, shape=lambda t: 1):
    """Many small hits, each with a voice of its own: grit under a brush, seeds, sparks, a fire. `shape` says how many of them, from 0 to 1 in time."""
    dice, out, last = random.Random(seed), [0.] * int(seconds * RATE), int(4.5 / fade * RATE)
    for _ in range(count):
        at, wish = dice.random(), dice.random()
        if wish > shape(at):
            continue
        start, step, keep, loud = int(at * len(out)), 2 * pi * dice.uniform(low, high) / RATE, exp(-fade / RATE), dice.random() ** 2
        for i in range(start, min(start + last, len(out))):
            out[i] += loud * sin(step * (i - start))
            loud *= keep
    return out


def bubbles(seconds, count, low, high, seed=3):
    """Air that rises through water: each is round at once, and gets higher as it gets smaller."""
    dice = random.Random(seed)
    for i in range(count):
        first = dice.uniform(low, high)
        drop = glide(first, first * dice.uniform(1.25, 1.8), .09)
        yield seconds * i / count + dice.uniform(0, .05), dice.uniform(.25, .7), [value * exp(-j * 38 / RATE) for j, value in enumerate(drop)]


def stroke(seconds, low, high, seed, late=.3):
    """Something is drawn over something: at once there, and slower away."""
    air = noise(seconds, low, high, seed)
    top = late * len(air)
    return [value * (i / top if i < top else ((len(air) - i) / (len(air) - top)) ** 1.6) for i, value in enumerate(air)]


def loop(length, *parts):
    """What a machine says while it works. It begins and ends in silence, to be heard once or again and again."""
    return shaped(in_a_room(mix(length, *parts), share=.12), .02, .3)


def moments(make):
    """All that a machine says, and only how it begins, and only how it ends: it is cut where it draws breath."""
    def heard(take):
        whole, step = make(), RATE // 50
        breath = min(range(int(.35 * len(whole)), int(.6 * len(whole)), step), key=lambda at: sum(map(abs, whole[at:at + step])))
        return (whole, shaped(whole[:breath], 0, .15), shaped(whole[breath:], .01, .05))[take]
    return [lambda take=take: heard(take) for take in range(3)]


HUM = (1, .7, .35, .4, .16, .25, .1, .16, .08, .1, .05, .07)                    # iron in a coil
COGS = (.5, 1, .3, .7, .5, .24, .4, .3, .14, .2, .16, .1, .1, .08, .06, .05)
BUZZ = tuple(1 / (1 + n * .16) for n in range(40))


def x_ray():
    """A plate spins up inside the tube; a relay falls, it hums for a moment, and a film drops into its box."""
    return loop(2.4, (0, .2, motor((50, 50), 2.3, HUM, .05)), (.05, .24, motor((60, 210, 330, 360, 365, 300), 1.7, COGS, .12, 2)),
                (.95, .8, struck(430, .1, BOARD)), (.96, .3, struck(2300, .08, TIN)), (.98, .22, motor((100, 100), .42, BUZZ, .1, 3)),
                (1.4, .6, struck(360, .1, BOARD)), (1.75, .35, stroke(.2, 700, 3800, 4)), (1.93, .7, struck(240, .14, BOARD)))


def injection():
    """The giant syringe: a ratchet draws it up, two fingers knock at the glass, and it is pressed out again."""
    ratchet = ((i * .062, .3 + .02 * i, struck(900 + 45 * i, .05, TIN, .5)) for i in range(9))
    return loop(2.2, *ratchet, (0, .5, stroke(.62, 350, 1900, 2, .8)), (0, .2, glide(210, 420, .6)),
                *((at, .4, struck(1960, .22, GLASS)) for at in (.8, .95)),
                (1.2, .6, stroke(.5, 1100, 4200, 3, .12)), (1.2, .3, glide(330, 170, .45, .01, 30, .4)),
                (1.72, .7, struck(190, .16, BOARD)))


def pharmacy(take):
    """Something brews in a glass, and a pestle goes round in its mortar. Most of what is done there takes a moment."""
    def grinds(times):
        for i in range(times):
            yield .1 + i * .34, .35, stroke(.3, 600, 2300, i + 2, .5)
            yield .12 + i * .34, .16, struck(2750 + 90 * (i % 2), .2, GLASS)

    if take == 0:
        return loop(2.4, *bubbles(2.2, 20, 330, 900), *grinds(4), (1.62, .3, grains(.5, 70, 1800, 5200, 170, 4, lambda t: 1 - t)), (2.1, .3, struck(1480, .2, GLASS)))
    if take == 1:
        # Pills are counted into a little bottle, and it gets its cork.
        return loop(1.05, *((at, .3, struck(high, .13, GLASS)) for at, high in ((.03, 2900), (.14, 3180), (.22, 2790), (.35, 3260), (.42, 2960))),
                    (.62, .35, stroke(.1, 500, 2100, 3, .8)), (.71, .7, struck(590, .09, BOARD)))
    if take == 2:
        # Twice round, and what sticks to the pestle is knocked off.
        return loop(1.1, *grinds(2), *((at, loud, struck(1480, .18, GLASS)) for at, loud in ((.76, .25), (.87, .35))))
    # A spoon stirs, and what was powder is gone.
    return loop(1.7, (0, .3, grains(.35, 60, 1800, 5200, 170, 5, lambda t: 1 - t)), *bubbles(1.3, 14, 420, 1100, 6),
                *((.4 + i * .15, .2 + .06 * (i % 2), struck((2090, 2240)[i % 2], .16, GLASS)) for i in range(6)), (1.36, .3, struck(1760, .25, GLASS)))


def writes(start):
    """A pencil that has a lot to note."""
    return ((start + at, .3, stroke(long, 1100, 3400, int(at * 50), .4)) for at, long in ((0, .12), (.13, .08), (.24, .17), (.43, .07), (.52, .1), (.68, .2)))


def psychology(answer):
    """A clock, a pencil that writes everything down, and somebody who says "mm-hm"."""
    ticks = ((i * .5, .5 - .14 * (i % 2), struck((1150, 900)[i % 2], .07, BOARD, .6)) for i in range(6))
    return loop(2.9, *ticks, *writes(1.), (1.95, .5, answer))


def surgery():
    """Lungs of rubber, a heart on a screen, and under the green cloth, something with a motor."""
    beep = Instrument(((1, 1, 7), (2, .25, 9), (3, .3, 12), (5, .12, 18)), .006, .03)
    return loop(2.4, (0, .4, stroke(.95, 250, 1300, 2, .7)), (.98, .4, struck(700, .06, BOARD)), (1., .32, stroke(1.1, 180, 800, 3, .15)),
                *((.1 + i * .8, .22, tone('G5', .13, beep)) for i in range(3)),
                (.42, .26, motor((90, 260, 285, 250), .38, COGS, .3, 4)),
                (1.28, .3, motor((90, 270, 230, 280, 180), .55, COGS, .4, 5)), (1.5, .2, grains(.3, 60, 1500, 4500, 200, 6)))


def witchcraft():
    """Skins, seeds in a gourd, and a fire below the pot."""
    beats = ((0, 1, 98), (.3, .4, 196), (.6, .7, 147), (.75, .35, 196), (.9, .5, 196), (1.2, .95, 98), (1.5, .4, 196), (1.8, .7, 147), (1.95, .5, 196), (2.1, .4, 220))
    return loop(2.5, *((at, loud, struck(low, .42, SKIN, .5)) for at, loud, low in beats),
                *((i * .3 + .15, .8, grains(.13, 60, 3000, 7500, 260, i, lambda t: 1 - t)) for i in range(8)),
                (0, .6, grains(2.4, 60, 700, 4200, 330, 9)), *bubbles(2.3, 7, 190, 380))


def makeover():
    """Scissors, warm air, and something from a can."""
    snips = ((at + half, .5 + .3 * (half > 0), part) for at in (.05, .27, .49) for half, part in
             ((0, stroke(.06, 2500, 8000, int(at * 90), .7)), (.062, struck(3150, .07, TIN, .5))))
    return loop(2.4, *snips, (.75, .16, motor((90, 215, 236, 238, 236, 120), 1.15, COGS, .12)), (.75, .34, stroke(1.15, 450, 3600, 5, .25)),
                (2., .42, stroke(.2, 2600, 8500, 6, .1)))


def electric():
    """A coil hums, and lets go: sparks of a hundred to the second."""
    sparks = ((at, 1, [value * (.25 + .75 * abs(sin(pi * 100 * i / RATE)) ** 6)
                       for i, value in enumerate(grains(long, int(900 * long), 900, 6500, 420, int(at * 10)))])
              for at, long in ((.3, .16), (.8, .09), (.95, .34), (1.6, .12)))
    return loop(2.1, (0, .12, motor((50, 50), 2, HUM, .08)), (0, .07, motor((100, 100, 118, 100, 124, 100), 2, BUZZ, .25, 2)), *sparks)


# The rooms below have notes that are in every key of the music: D, E, G and A.

def scanner(take):
    """A ring as heavy as a car goes round behind its cover: it starts, or runs out, or looks twice, and then it says what it has seen."""
    blip = Instrument(((1, 1, 9), (2, .2, 14)), .008, .05)
    turns = ((40, 78, 108, 96, 52), (112, 90, 66, 44, 36), (48, 84, 50, 92, 56))[take]
    rounds = ((.06 + i * .24, .5 + .2 * (i % 2), swell(noise(.26, 350, 2200, i + 2 + take))) for i in range(4))
    return loop(1.25, (0, .2, motor(turns, 1.1, COGS, .25, 5 + take)), *rounds, ((.04, .9, .5)[take], .6, struck((290, 240, 330)[take], .1, BOARD)),
                *((at, .5, tone(name, .2, blip)) for at, name in (((.86, 'E5'), (.98, 'A5')), ((.3, 'A5'), (.42, 'E5')), ((.4, 'D5'), (.52, 'A5')))[take]))


def asleep(mumbles):
    """Whoever sleeps in four beds: one snores, a mattress gives in, and somebody talks in a dream."""
    def snore(start, low):
        rattle = motor((low, low * 1.12, low * .9), .75, COGS, .9, int(low))
        return (start, .3, swell(rattle)), (start, .25, swell(noise(.75, 200, 900, int(low)))), (start + .95, .3, swell(noise(.65, 700, 2600, 4)))
    return loop(3.2, *snore(.05, 52), *((1.75 + i * .09, .12, struck(high, .3, ((1, 1, 14), (2.3, .5, 20), (3.9, .2, 30)), .1)) for i, high in enumerate((480, 560, 430))),
                (1.7, .2, stroke(.5, 400, 2200, 6)), (2.3, .3, mumbles))


def cardiogram():
    """A heart, the needle that writes down what it says, and the paper it is written on."""
    blip = Instrument(((1, 1, 9), (2, .25, 14)), .008, .05)
    beats = [part for i in range(3) for part in ((.1 + i * .8, .8, struck(185, .2, HEART, .25)), (.34 + i * .8, .5, struck(220, .17, HEART, .25)), (.1 + i * .8, .3, tone('E5', .13, blip)),
                                                 (.1 + i * .8, .3, stroke(.07, 1800, 6000, i + 3, .3)), (.2 + i * .8, .2, stroke(.05, 1500, 5000, i + 7, .3)))]
    return loop(2.6, *beats, (0, .05, motor((128, 128), 2.5, COGS, .1, 2)), (0, .08, noise(2.5, 1200, 4000, 5)))


def ultrasound():
    """Cold gel from a bottle, and then a very small heart, twice as fast as any other in the house."""
    wash = ((.75 + i * .41 + at, loud, swell(noise(long, low, high, i + 3))) for i in range(5) for at, loud, long, low, high in
            ((0, .9, .2, 220, 800), (.19, .5, .17, 350, 1300)))
    return loop(3, (0, .4, stroke(.26, 900, 3800, 3, .8)), (.05, .22, motor((90, 130, 210), .22, BUZZ[:12], .9)), (.42, .2, stroke(.25, 500, 1800, 4, .5)), *wash)


def disinfection():
    """Two bursts from a can, a tub full of foam, and something that squeaks because it is so clean."""
    return loop(2.5, (.02, .5, stroke(.28, 2600, 8500, 3, .06)), (.42, .55, stroke(.4, 2400, 8500, 4, .05)), (0, .25, struck(1250, .05, TIN)), (.4, .25, struck(1330, .05, TIN)),
                *((.8 + start, .7 * loud, part) for start, loud, part in bubbles(1.3, 16, 480, 1300, 6)), (.85, .25, grains(1.3, 260, 2500, 7500, 420, 6, lambda t: 1 - t)),
                *((1.75 + i * .17, .12, glide(1150 + 200 * i, 1650 + 200 * i, .11, 0, 6, .3)) for i in range(2)))


def needles():
    """Each of them sings when it is flicked, and none of them hurts."""
    thin = ((1, 1, 7), (2.76, .5, 13), (5.4, .25, 24))
    return loop(2.7, *((.05 + i * .31 + .05 * (i % 2), .34 - .03 * i, struck(pitch(name), .9, thin, .12)) for i, name in enumerate(('E6', 'A6', 'D6', 'G6', 'E6'))),
                *((.04 + i * .31 + .05 * (i % 2), .25, stroke(.03, 1500, 6000, i + 2, .2)) for i in range(5)), (1.75, .16, swell(noise(.7, 400, 1700, 4))))


def biochemistry():
    """It is thick, green, and comes up slowly. Then a valve lets off steam."""
    return loop(2.8, *bubbles(1.9, 9, 120, 260, 5), *((start, .5 * loud, part) for start, loud, part in bubbles(2.2, 11, 420, 1000, 8)), (0, .1, motor((48, 52, 50), 2.6, COGS, .3, 6)),
                *((at, .16, struck(high, .3, GLASS)) for at, high in ((.5, 2100), (1.32, 2480))), (1.9, .35, stroke(.6, 1800, 7500, 5, .08)), (1.88, .3, struck(720, .06, TIN)))


def teleporter():
    """It gathers, lets go, and where somebody stood, the air falls together."""
    rises = [(0, .13, swell(glide(low, low * 4, 1.1, .02, 11 + i))) for i, low in enumerate((147, 220.6, 296))]
    back = [(1.62, .1, [value * (1 - j / 15000) for j, value in enumerate(glide(low * 4, low, .66, .03, 17))]) for low in (220, 331)]
    return loop(2.7, *rises, (.2, .22, [value * (i / 19845) ** 2 for i, value in enumerate(noise(.9, 1500, 7000, 3))]), (1.1, .7, knock_of_air()),
                (1.12, .25, grains(.4, 130, 2500, 8000, 260, 7, lambda t: 1 - t)), *back, (2.26, .4, knock_of_air(1.6)))


def knock_of_air(high=1.):
    return mix(.2, (0, 1, [value * exp(-i * 24 / RATE) for i, value in enumerate(glide(260 * high, 62 * high, .18))]), (0, .4, stroke(.05, 500, 3500, 4, .05)))


def wishes(giggles):
    """A coin falls into a well, and three tiny gods have heard it."""
    chime = Instrument(((1, 1, 3.5), (2.76, .2, 12), (4.07, .12, 18)), .002, .05)
    return loop(2.9, (0, .25, struck(3300, .2, TIN)), (.2, .8, glide(330, 720, .09)), *((.24 + start, .4 * loud, part) for start, loud, part in bubbles(.3, 5, 600, 1300)),
                *((.75 + i * .11, .17, tone(name, 1.2, chime)) for i, name in enumerate(('D5', 'G5', 'A5', 'D6', 'E6', 'A6'))), *((1.6 + i * .3, .25 - .05 * i, part) for i, part in enumerate(giggles)))


def cloning(bleats):
    """Pumps, a lid, and what comes out of the left tank is what came out of the right one."""
    whole = [part for at in (.05, .85) for part in ((at, .2, motor((70, 190, 240, 90), .55, COGS, .15, 3)), (at + .5, .5, struck(330, .1, BOARD)), (at + .52, .25, stroke(.16, 1500, 6500, 4, .06)))]
    return loop(3, *whole, *((start, .5 * loud, part) for start, loud, part in bubbles(1.5, 10, 260, 700, 9)), *((1.68 + i * .55, .5, part) for i, part in enumerate(bleats)))


def centrifuge():
    """A lid, a drop into each of the little glasses, and round they go."""
    turns = (30, 130, 235, 290, 300, 300, 210, 90)
    return loop(2.9, *((at, .22, struck(high, .16, GLASS)) for at, high in ((.02, 2250), (.14, 2520))), (.3, .6, struck(270, .1, BOARD)), (.4, .3, motor(turns, 2.2, COGS, .1, 7)),
                (.4, .1, motor([3 * turn for turn in turns], 2.2, (1, .3, .1), .2, 8)), (.5, .25, swell(noise(2, 500, 2600, 5))), (2.62, .2, struck(1890, .2, GLASS)))


def listening(questions):
    """Nobody is in a hurry: fish breathe in their tank, a clock goes slowly, and somebody asks how that felt."""
    return loop(3.1, *((start, .45 * loud, part) for start, loud, part in bubbles(2.8, 12, 520, 1150, 12)), *((i * .9 + .1, .2, struck((700, 560)[i % 2], .09, BOARD, .4)) for i in range(3)),
                (.9, .55, questions))


def watched():
    """Three beds, a drip, and a screen on which all is well."""
    beep = Instrument(((1, 1, 8), (2, .2, 12)), .01, .05)
    return loop(2.9, *((.1 + i * .95, .2, tone('A5', .14, beep)) for i in range(3)), (.3, .25, swell(noise(1.1, 250, 1100, 2))), (1.5, .22, swell(noise(1.2, 200, 800, 3))),
                *((.62 + i * .95, .3, glide(900, 1500, .05)) for i in range(2)))


def sweeping(take):
    """Bristles on tiles: each stroke takes some grit along."""
    strokes = ((.03, .3, 1), (.4, .27, .8), (.74, .34, .95)) if take else ((.02, .34, 1), (.42, .32, .85), (.8, .3, .7))
    parts = [part for i, (at, long, loud) in enumerate(strokes) for part in
             ((at, loud, stroke(long, 900, 2600, i + 2 + 5 * take, .22)), (at, .5 * loud, stroke(long, 250, 900, i + 9, .3)),
              (at + .02, .4 * loud, grains(long, 110, 1800, 6000, 300, i + 20 * take, lambda t: t)))]
    return mix(1.25, *parts, (strokes[-1][0] + .3, .3, struck(260, .08, BOARD)))


def earthquake():
    """The ground growls, the doors rattle in their frames, and every glass in the house touches its neighbour. Left and right have their own shelves."""
    seconds = 2.5
    ground = motor((27, 34, 30, 36, 28, 24), seconds, tuple(1 / n ** .5 for n in range(1, 20)), .9, 2)
    stones = noise(seconds, 70, 420, 7)
    growl = swell([one + 2.2 * other for one, other in zip(ground, stones)])
    sides = []
    for ear in (0, 1):
        dice = random.Random(ear)
        glasses = [struck(high, .4, GLASS, .2) for high in (1730 + 90 * ear, 2210, 2640 - 70 * ear, 3280)]
        # Most of them while it shakes most; the last one is late.
        rings = [(.25 + 1.9 * (dice.random() + dice.random()) / 2, dice.uniform(.2, .9), dice.choice(glasses)) for _ in range(26)]
        doors = [(.4 + i * .061 + dice.uniform(0, .02), .7 * sin(pi * i / 24), struck(dice.uniform(150, 240), .09, BOARD)) for i in range(24)]
        sides.append(shaped(mix(seconds, (0, 1, growl), *rings, *doors, (2.02, .7 * ear, glasses[2])), .05, .2))
    return in_a_room(*sides, share=.2)
