"""What money sounds like, and a bell: metal that is struck, rings, and lies still.

A coin has no pitch that anybody could sing. Its tones lie close together between 1 and 6 kHz, in pairs, since no coin
is quite round, and the heap it falls on soon stops them. What one hears a thousand times is not the metal, though: it is
what the coin falls into, a bowl of wood, a hand, a table. All of it is made at half its speed, an octave lower, as RATE
holds nothing so high: its files say that they run at FAST.
"""
import random
from array import array
from math import exp

from studio.tones import RATE, Instrument, in_a_room, mix, noise, shaped, swell, tone

SLOW = 2
FAST = RATE * SLOW

# A round plate that nothing holds: how many times as high as its lowest tone, and how loud.
DISC = ((1, 1), (1.73, .8), (2.33, .6), (3.91, .3), (5.1, .15))
# A small bell, as thin as a bowl.
BOWL = ((1, 1, 5), (2.83, .5, 9), (5.42, .22, 17), (8.77, .08, 30))


def struck(tones, seconds, attack=.0005):
    """Of each tone: hertz, how loud, and how fast it fades."""
    return tone(1 / SLOW, seconds * SLOW, Instrument(tuple((high, loud, fade / SLOW) for high, loud, fade in tones), attack * SLOW, .03))


def rush(seconds, low, high, seed=1):
    """Air, and what slides."""
    return noise(seconds * SLOW, low / SLOW, high / SLOW, seed)


def tick(low, high, seed=1, fades=900):
    """The moment in which two things touch: a few thousandths of a second, and all at once."""
    air = rush(.05, low, high, seed)[RATE // 50:][:RATE * 11 // fades]
    return [value * min(1, i / 9) * exp(-i * fades / SLOW / RATE) for i, value in enumerate(air)]


def together(seconds, *parts):
    return mix(seconds * SLOW, *((start * SLOW, loud, samples) for start, loud, samples in parts))


def wood(low, seconds=.14, seed=2):
    return together(seconds, (0, 1, struck(((low, 1, 32), (low * 2.7, .3, 55), (low * 4.9, .12, 90)), seconds)), (0, .6, tick(400, 3600, seed)))


def minted(dice, size=1.):
    """One coin: no two are equally thick."""
    lowest = dice.uniform(3000, 4200) / size
    return [(lowest * times * dice.uniform(.98, 1.02), loud * dice.uniform(.6, 1)) for times, loud in DISC if lowest * times < 17000]


def clink(dice, *coins, rings=.09):
    """They touch. Where they meet is never the same, nor is what one hears most."""
    tones = []
    for high, loud in (one for coin in coins for one in coin):
        loud, fade = loud * dice.uniform(.35, 1), (.4 + high / 9000) / rings
        tones += (high, loud, fade), (high * dice.uniform(1.005, 1.016), loud * .7, fade * 1.2)
    return together(rings * 4, (0, .3, struck(tones, rings * 4)), (0, .5, tick(1300, 6500, dice.randrange(99))))


def hops(dice, gap, keeps=.66):
    """When something that falls touches the ground again, and how hard: sooner each time, and softer."""
    at, loud = 0, 1.
    while gap > .014:
        yield at, loud
        at, gap, loud = at + gap, gap * keeps * dice.uniform(.9, 1.1), loud * .62


def falls(dice, start, loud, gap, size=1., rings=.09):
    """A coin falls on others, and hops until it lies."""
    coin, heap = minted(dice, size), minted(dice, size * 1.15)
    for at, hard in hops(dice, gap):
        yield start + at, loud * hard, clink(dice, coin, heap, rings=rings * (.6 + .4 * hard))


def bowl(low, seconds=.3):
    """Of olive wood, and thick. Whatever falls into it is round at once."""
    return struck(((low, 1, 24), (low * 1.008, .4, 17), (low * 2.42, .42, 36), (low * 4.3, .12, 60)), seconds, .004)


def coin(take):
    """One of those that fly to their owner: it falls into a bowl of wood, where others lie. A reward is a run of them."""
    dice, low = random.Random(take + 20), (622, 659, 587, 698)[take]
    return together(.5, (0, .7, bowl(low)), *falls(dice, .002, 1, .07, 2, .16))


def weight(low, high, seconds=.5):
    """What a large sum has, and a small one hasn't: it is set down, and the table hums."""
    return struck(((low, 1, 9), (high, .9, 11), (2 * low, .3, 20), (2 * high, .15, 30)), seconds, .002)


def leather(low):
    """Thick, and full: it gives way, and has no ring."""
    return struck(((low, 1, 22), (low * 1.5, .5, 30)), .2, .004)


def purse(take):
    """A full one is set down, and of the coins on top five fall out, one after the other. Its hum has a C and a G, which move with the music."""
    dice = random.Random(take + 90)
    coins = [part for i in range(5) for part in falls(dice, .07 + .095 * i + dice.uniform(0, .02), .25 + .035 * i, (.04, .13)[i == 4], 1.7 - .08 * i, .15)]
    return together(1.2, (0, .36, weight(261.6, 392)), (0, .3, wood(196, .14)), (0, .08, rush(.12, 500, 3000, take + 3)),
                    *((.095 * i, (.26, .22)[i > 0], leather((523.3, 784)[i % 2])) for i in range(6)), *coins)


def fee(take):
    """One coin on a counter: it says so twice, and is covered by a hand."""
    dice = random.Random(take + 40)
    low = (494, 523, 466, 554, 440)[take]
    paid = minted(dice, 2.3)
    return together(.36, (0, .55, bowl(low)), (0, .35, wood(low * 1.5, .12)), (.003, .8, clink(dice, paid, minted(dice, 2.6), rings=.12)),
                    (.075, .6, clink(dice, paid, rings=.14)), (.075, .25, bowl(low * 1.5)))


def paid(take):
    """The first coin rings on the counter, the others slide after it into a drawer of wood, which shuts."""
    dice = random.Random(take + 60)
    slide = [part for i in range(4) for part in falls(dice, .07 + i * .038 + dice.uniform(0, .014), .26 - .04 * i, .016, 1.7, .03)]
    return together(.55, *falls(dice, 0, .6, .034, 1.9, .08), *slide, (0, .55, wood(440, .1)), (.08, .25, wood(392, .08, 3)), (.17, .2, rush(.12, 350, 2000, 5)),
                    (.29, .35, wood(196, .16, 4)), (.29, .6, wood(330, .14, 5)), (.29, .35, wood(587, .1, 6)))


def paid_much(take):
    """It is counted onto the table, in four heavy coins. The table hums in D and A, and an octave above, where a phone can follow."""
    dice = random.Random(take + 70)
    coins = [part for i in range(4) for part in falls(dice, .12 * i + dice.uniform(0, .012), .42 - .03 * i, .022, 1.3, .06)]
    return together(.85, *((.12 * i, (.2 + .1 * (i == 3)) * loud, weight(low, 1.5 * low, .4)) for i in (0, 3) for loud, low in ((1, 293.7), (.5, 587.3))),
                    *coins, (.36, .3, wood(196, .14)))


def paid_dearly(take):
    """A bag is emptied: it runs and runs, and then the lid of a chest falls. All of it hums in D and A, an octave lower in the end."""
    dice = random.Random(take + 130)
    run = [part for i in range(13) for part in falls(dice, .062 * i + dice.uniform(0, .018), .3 + .012 * i, (.018, .07)[i == 12], 1.35 - .02 * i, .06)]
    return together(1.7, (0, .2, weight(293.7, 440, .5)), *run, (0, .07, rush(.8, 600, 3400, take + 3)),
                    *((.9, loud, weight(low, 1.5 * low, .7)) for loud, low in ((.7, 146.8), (.3, 293.7), (.35, 587.3))),
                    (.9, .5, wood(147, .22, 4)), (.9, .35, wood(294, .18, 5)), (.97, .2, wood(392, .08, 6)))


def chimes(seconds, take=0):
    """Thin bars on threads, and a hand that runs along them from the longest to the shortest: what glitters, 3 to 14 kHz."""
    dice, count = random.Random(take + 110), 16
    bars = [(2900 * 1.085 ** i * dice.uniform(.99, 1.01), .9 - .035 * i) for i in range(count)]
    return together(seconds, *((.7 * seconds * (i / count) ** 1.35 + dice.uniform(0, .02), loud * dice.uniform(.5, 1),
                                struck(((high, .3, 5), (high * 1.003, .2, 6), (high * 1.83 if high < 7000 else high * 1.21, .1, 16)), .45 * seconds, .001))
                               for i, (high, loud) in enumerate(bars)))


def finer(side):
    """What was made at RATE, at FAST: what lies between two samples is seen from their neighbours."""
    side = array('d', side)
    out = array('d', bytes(16 * len(side)))
    out[::2] = side
    out[1::2] = array('d', [.5625 * (one + two) - .0625 * (before + after) for before, one, two, after in zip(side[:1] + side, side, side[1:] + side[-1:], side[2:] + side[-1:] * 2)])
    return out


def shining(samples, start, loud, take=0):
    """What was made at RATE, at FAST, with chimes from a moment on: a little of them in either ear."""
    sides = samples if isinstance(samples, list) and not isinstance(samples[0], float) else [samples, samples]
    above = chimes(1.2, take)
    # Time runs at half its speed here.
    return [shaped(mix(2 * len(side) / RATE, (0, 1, finer(side)), (SLOW * (start + .011 * ear), loud, above)), 0, .2) for ear, side in enumerate(sides)]


def handled(samples, take):
    """What the hand does all evening, at FAST: it rings for a shorter or a longer time, and each time the nail falls elsewhere."""
    fades, nail = (0, 1, -1)[take] / FAST, tick(5000, 12000, take + 30)
    loud = max(map(abs, samples)) / max(map(abs, nail)) / 8
    return mix(len(samples) / RATE, (0, 1, shaped([value * exp(-i * fades) for i, value in enumerate(samples)], 0, .02)), (0, loud, nail))


def till(take):
    """A great sum: a key goes down, or two, the bell rings, the drawer jumps out, and all of it rattles in there. The counter hums in D and A, and something
    glitters when it has been counted."""
    dice = random.Random(80 + take)
    keys = ((.05,), (.04, .09), (.07,))[take]
    jumps = (.29, .34, .24)[take]
    bell = [(1174.7 * times * apart, loud * share, .8 * fade) for times, loud, fade in BOWL for apart, share in ((1, 1), (1.004, .4))]
    heap = [part for i in range(9) for part in
            falls(dice, jumps + .5 * (i / 9) ** (1.3, .9, 1.8)[take] + dice.uniform(0, .03), dice.uniform(.4, .75), dice.uniform(.02, .07), dice.uniform(1.4, 1.9))]
    hums = ((jumps + at, loud, weight(low, 1.5 * low, .9)) for at, loud, low in ((0, .36, 146.8), (.16, .3, 293.7), (.3, .3, 587.3)))
    return together(2, (0, .6, wood(520, .08)), *((at, .5, wood(390, .08, 3)) for at in keys), (keys[-1] + .06, .95, struck(bell, 1.5, .003)),
                    (jumps - .16, .25, rush(.16, 300, 2200, 6)), (jumps, .9, wood(110, .3)), (jumps, .5, wood(330, .14)), *hums, *heap, (jumps + .42, .2, chimes(1.1, take)))


def touch(take):
    """The finger comes down, and the key gives way. Its nail is heard through any music; no key is quite as long as the next."""
    high = 2 ** ((-40, 15, -15, 40)[take] / 1200)
    return together(.07, (0, 1, struck(((523 * high, 1, 75), (1310 * high, .3, 110), (2500 * high, .1, 140)), .065, .003)), (0, .3, tick(1800, 4000, take + 5, 300)))


def ground(take):
    """Grass, or a floor far below: it has felt the finger, and no more."""
    low = (196, 220, 175)[take]
    return together(.12, (0, 1, struck(((low, 1, 45), (low * 2.1, .5, 70), (low * 3.4, .2, 90)), .1, .003)), (0, .5, rush(.07, 500, 1900, take + 2)))


def button(take):
    """A finger on wood, its nail, and the key that comes up again: no two are cut from the same piece."""
    high, up = (1, 1.04, .965)[take], (.068, .061, .076)[take]
    return together(.2, (0, 1, struck([(high * tone, loud, fade) for tone, loud, fade in ((587, 1, 36), (1585, .3, 60), (2876, .2, 85), (5210, .1, 120), (8900, .06, 160))], .15, .001)),
                    (0, .45, struck(((294 * high, 1, 42),), .12)), (0, .55, tick(1500, 11000, take + 1)),
                    (up, .2, struck(((880 * high, 1, 60), (2370 * high, .5, 90), (4700 * high, .2, 130)), .08)), (up, .16, tick(2500, 11000, take + 3)))


def door(take):
    """A latch, which is of metal, then air, and a leaf of solid wood that falls into its frame: at once, or late, or twice, as somebody holds it."""
    lets_go, shuts, again = ((.05, .42, 0), (.09, .33, 0), (.04, .56, 0), (.06, .38, .11))[take]
    latch = struck(((1870, .7, 60), (3140, 1, 80), (5230, .6, 95), (8600, .5, 120), (11700, .3, 150)), .07)
    return together(.85, (0, .5, wood(610, .06)), (0, .09, latch), (lets_go, .3, wood(480, .06, 3)), (lets_go, .06, latch), (0, .3, tick(1200, 9000, 4)),
                    (.08, .34, swell(rush(shuts - .08, 400, 3200, take + 1))), *((shuts + again, .5, wood(294, .12, 3)) for _ in range(again > 0)),
                    (shuts, .4, wood(147, .2, 5)), (shuts, .55, wood(262, .2, 6)), (shuts, .4, wood(392, .14, 7)),
                    (shuts, .25, rush(.09, 250, 1800, 8)), (shuts + again + .04, .2, wood(440, .08, 9)), (shuts + again + .04, .09, latch))


def phone(take):
    """It rings twice, on a desk: a clapper runs to and fro between two small bells, E and G, and its case hums along. No two exchanges turn their handle alike."""
    gap, rings = ((.034, ((0, 14), (.78, 14))), (.031, ((0, 8), (.46, 20))), (.037, ((0, 17), (.95, 9))))[take]
    bells = [struck([(low * times * apart, loud, fade * 1.7) for times, loud, fade in BOWL for apart in (1, 1.006)], .5) for low in (1318.5, 1568)]
    case = together(.05, (0, .7, struck(((540, 1, 70), (930, .6, 90)), .05)), (0, .6, tick(1500, 7000)))
    strokes = [(start + i * gap, .8 + .2 * (i % 3 == 0), i % 2) for start, count in rings for i in range(count)]
    return in_a_room(together(1.75, *((at, .16 * loud, bells[side]) for at, loud, side in strokes), *((at, .3 * loud, case) for at, loud, _ in strokes)), share=.2)
