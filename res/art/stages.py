"""The challenges: the stops on their way, and a glimpse of each stage with those who will come."""
import ground
from people import look_of
from studio import green
from studio.easel import picture, table
from studio.figure import Pose, figure, shadow
from studio.ink import GOLD, GREEN, OUTLINE, ORANGE, RED, disc, fall, glyph, group, path, plate, polygon, shade, star_points, tag
from studio.valuables import star
from stage_way import meadow

WIDE, HIGH = 360, 180
NIGHT = (1008, 1013)
HILLS = ('M0,96 Q80,56 170,88 T360,76 V180 H0Z', 'M0,128 Q110,100 210,122 T360,112 V180 H0Z')


def glimpse(row):
    number, scene = int(row['id']), ground.SCENES[int(row['map'])]
    night = int(row['map']) in NIGHT
    trees = [kind(colour) for kind, colour in scene['woods'][:4]]
    sky = ('#4f4a8a', '#8a78b8') if night else ('#8fd0f5', '#d8f0fb')
    out = fall('sky', *sky) + f'<rect width="{WIDE}" height="{HIGH}" fill="url(#sky)"/>'
    out += disc(318, 36, 17, '#fff3c4' if night else GOLD, width=1.8)
    out += path(HILLS[0], shade(scene['grass'], 1.1), width=1.6)
    out += ''.join(green.at(x, y, trees[(number + i) % 4], .62) for i, (x, y) in enumerate(((34, 100), (84, 88), (286, 88), (338, 94))))
    out += glyph(scene['far'][number % 6], 186, 92, 24) + path(HILLS[1], scene['grass'], width=1.6)
    out += glyph('🚁', 62 + number * 37 % 190, 34, 44)
    come = [int(row[f'p{i}']) for i in range(1, 6) if int(row[f'p{i}'])][:4]
    places = {1: (180,), 2: (130, 230), 3: (92, 180, 268), 4: (64, 142, 220, 298)}[len(come)]
    for patient, x in zip(come, places):
        out += group(figure(look_of(patient), Pose()), transform=f'translate({x},170) scale(1.24)')
    return f'<clipPath id="card"><rect width="{WIDE}" height="{HIGH}" rx="14"/></clipPath>' + group(out, clip_path='url(#card)') + plate(1, 1, WIDE - 2, HIGH - 2, 14, 'none', width=2)


for row in table('res/data/stage.tsv'):
    picture(f'stage/challenge_pic_{row["id"]}', WIDE, HIGH, lambda row=row: glimpse(row))


picture('stage/stage_challenge_bg', 1440, 640, meadow)


GROWS = (green.broad_tree('#6fbf5f'), green.bush('#86cc6c', RED), green.round_tree('#f2a6bd'), green.bush('#7cc463', GOLD), green.fir('#5aa873'),
    green.flowers((RED, GOLD, '#ffffff')))
for number, growing in enumerate(GROWS):
    picture(f'stage/beside_way_{number}', 96, 100, green.at(48, 88, growing, .95))


def verge(wide, high, colour, growth):
    """What passes by below the way while one goes along it: a strip of long grass, and what grows in it."""
    blades = ''.join(f'L{x},{high * (.42 + .16 * (i % 3)):.0f} L{x + 7},{high * .8:.0f} ' for i, x in enumerate(range(22, wide - 26, 14)))
    mound = path(f'M0,{high + 4} Q6,{high * .8:.0f} 18,{high * .8:.0f} {blades}Q{wide - 6},{high * .8:.0f} {wide},{high + 4}Z', colour, shade(colour, .7), 2)
    return ''.join(green.at(x, high * .86, drawing, size) for x, drawing, size in growth) + mound


picture('stage/weed', 470, 56, verge(470, 56, '#7cc465',
    ((60, green.bush('#86cc6c', RED), 1.5), (210, green.flowers((GOLD, '#ffffff')), 1.6), (390, green.bush('#93d478', '#ffffff'), 1.3))))
picture('stage/weed2', 560, 50, verge(560, 50, '#98d57c',
    ((90, green.flowers((RED, '#ffffff')), 1.3), (300, green.bush('#a5dc8a', GOLD), 1.2), (470, green.flowers((GOLD, RED)), 1.3))))


# Where the player is to go next.
picture('stage/here', 200, 104, polygon([(100, 4), (196, 52), (100, 100), (4, 52)], '#fff3b0', '#ffffff', 4.2, fill_opacity=.9))
ARROW = 'M-9,-25 H9 V-10 H20 L0,10 L-20,-10 H-9Z'
picture('stage/arrow', 46, 44, group(path(ARROW, shade(ORANGE, .7), width=2.2, transform='translate(0,3.4)') + path(ARROW, ORANGE, width=2.2) + path('M-5,-21 V-7', stroke='#ffffff', width=2.8, stroke_opacity=.7), transform='translate(23,28)'))


def walkers(*people):
    """Some who are on the same way: whose look, where, and how they move."""
    return ''.join(group(shadow() + figure(look_of(model), Pose(**pose)), transform=f'translate({x},{y}) scale({.8 * side},.8)') for model, x, y, side, pose in people)


STEPS = dict(feet=((4, 0), (-4, 1)), hands=((-4, 1), (4, 1)))
picture('stage/walkers_0', 70, 100, lambda: walkers((4003, 26, 56, 1, dict(feet=((-4, 1), (4, 0)), hands=((4, 1), (-4, 1)), mood='happy')), (3003, 42, 94, 1, STEPS)))
picture('stage/walkers_1', 80, 80, lambda: walkers((303500, 28, 64, -1, dict(mood='happy', hands=((2, 14), (2, 14)))), (302400, 52, 74, 1, {})))
picture('stage/walkers_2', 60, 76, lambda: walkers((301200, 30, 70, 1, dict(feet=((4, 1), (-4, 0)), hands=((4, 6), (6, 8)), lean=6))))


def stars(count):
    """In an arc, those that are won in gold."""
    missed = polygon(star_points(24, 25, 21, .53), '#d5dbe8', '#8f90ab', 2.4)
    places = ((16, 22, -14), (46, 16, 0), (76, 22, 14))
    return ''.join(group(star() if i < count else missed, transform=f'translate({x},{y}) rotate({turn}) scale(.62) translate(-24,-24)')
        for i, (x, y, turn) in enumerate(places))


for count in (1, 2, 3):
    picture(f'stage/star_{count}', 92, 40, stars(count))


# --- the back of the ambulance: it closes before a stage and opens after it ---

WHITE, WIDEST = '#fffaf0', 760


def leaf():
    """The right one; the game mirrors it. As far as it goes: white, a red band, chevrons that meet those of the left one, and its handle."""
    chevrons = ''.join(path(f'M{x + 46},470 L{x},560 L{x + 46},650 H{x + 94} L{x + 48},560 L{x + 94},470Z', (RED, GOLD)[i % 2], 'none', 0)
        for i, x in enumerate(range(-48, WIDEST, 48)))
    handle = plate(34, 330, 24, 96, 12, '#b9bccb', width=4) + path('M43,342 V392', stroke='#ffffff', width=5, stroke_opacity=.7)
    return (fall('lack', WHITE, '#e9e3ee') + f'<rect width="{WIDEST}" height="640" fill="url(#lack)"/><rect y="340" width="{WIDEST}" height="84" fill="{RED}"/>'
        + path(f'M0,340 H{WIDEST} M0,424 H{WIDEST}', width=4) + path(f'M0,350 H{WIDEST}', stroke='#ffffff', width=5, stroke_opacity=.35)
        + chevrons + path(f'M0,470 H{WIDEST}', width=4) + handle + path('M2,0 V640', OUTLINE, width=5))


def fittings(view):
    """What is in the middle of a leaf: its lights, a window with what is seen there, and the emblem."""
    lamps = ''.join(plate(x - 46, 34, 92, 34, 14, colour, width=4) + path(f'M{x - 30},44 h34', stroke='#ffffff', width=6, stroke_opacity=.7) for x, colour in ((110, '#64b5f0'), (370, RED)))
    pane = plate(115, 110, 250, 170, 30, '#ffffff', 'none', 0)
    glass = (fall('glass', '#8fd0f5', '#e4f6fd') + '<rect x="115" y="110" width="250" height="170" fill="url(#glass)"/>' + view
        + path('M135,290 L245,100 H275 L165,290Z M185,290 L295,100 H307 L197,290Z', '#ffffff', 'none', 0, fill_opacity=.3))
    cross = (disc(240, 388, 64, shade(RED, .72), 'none', 0) + disc(240, 382, 64, WHITE, width=4)
        + path('M225,341 H255 V367 H281 V397 H255 V423 H225 V397 H199 V367 H225Z', GREEN, width=4) + path('M231,349 H246', stroke='#ffffff', width=5, stroke_opacity=.8))
    return (lamps + plate(101, 96, 278, 198, 42, '#d7dcea', width=4) + tag('clipPath', pane, id='pane') + group(glass, clip_path='url(#pane)')
        + plate(115, 110, 250, 170, 30, 'none', width=4) + cross)


def outside():
    return path('M115,256 Q190,212 260,242 T365,232 V290 H115Z', '#aed982', 'none', 0) + disc(322, 148, 20, '#fff3a8', 'none', 0) + green.at(164, 250, green.round_tree('#7fc46a'), .9)


def startled():
    """Somebody who had not expected to be driven anywhere."""
    patient = figure(look_of(304700), Pose(mood='scared', ahead=True, hands=((5, 20), (-5, 20))))
    return '<rect x="115" y="110" width="250" height="170" fill="#7fb7cf"/>' + path('M115,150 H365', stroke='#5f98b5', width=5) + group(patient, transform='translate(240,350) scale(3.6)')


picture('stage/door', WIDEST, 640, leaf)
picture('stage/door_patient', 480, 640, lambda: fittings(startled()))
picture('stage/door_meadow', 480, 640, lambda: fittings(outside()))
