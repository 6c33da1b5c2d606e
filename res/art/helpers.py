"""People who are neither staff nor patients: builders, the assistant, the robot that reports, a walker and a clown."""
from math import cos, pi, sin

from notices import robot
from people import finer
from studio import moves
from studio.easel import picture, sheet
from studio.figure import Look, Pose, figure
from studio.ink import BLUE, GOLD, ORANGE, RED, disc, fall, glyph, oval, shade

# --- builders at work ---

BUILDER = Look('overall', ORANGE, '#5d7f9e', hair='#5a3f2e', wears=('hat:⛑️',), holds='🔨')


def builder(i, tool):
    a = 2 * pi * i / 6
    return f'<g transform="translate(34,80)">{oval(0, 0, 11, 5, "#2b2b4a", fill_opacity=.2)}{figure(BUILDER, Pose(lean=4 + 4 * sin(a), hands=((6, 10 + 6 * sin(a)), (2, 4)), holds=tool, tool=-30 + 40 * sin(a), nod=3))}</g>'


sheet('ui/ui_building/article_service/construction_worker',
    lambda: [(f'construction_workers_{i + 1:04}', 76, 88, builder(i, '🔨')) for i in range(6)])
sheet('ui/ui_building/article_service/upgrade_workers', lambda: [(f'upgrade_workers_{i + 1:04}', 76, 88, builder(i, '🔧')) for i in range(6)])
picture('img/builder', 152, 176, lambda: f'<g transform="scale(2)">{finer(builder(1, "🔨"), 2)}</g>')


# --- the assistant with her notes ---

ASSISTANT = Look('uniform', '#a9dcf5', '#ffffff', hair='#b0552f', cut='tail', wears=('cap_nurse', 'glasses'), holds='clipboard')


def assistant(i, place='translate(84,196) scale(2.5)'):
    talk = i // 2 % 2
    return f'<g transform="{place}">{figure(ASSISTANT, Pose(mood="happy" if talk else "calm", nod=(-2, 2)[talk], hands=((4, 8), (-3, 6 + 3 * talk))))}</g>'


def in_frame(i):
    """Standing on the map, she would be one more nurse."""
    return (fall('light', '#fff6d8', '#ffd98a') + f'<clipPath id="frame">{disc(50, 49, 42, "#ffffff", "none", 0)}</clipPath>'
        + disc(50, 52, 46, shade(GOLD, .7), width=2.6) + disc(50, 49, 46, 'url(#light)', width=2.6)
        + f'<g clip-path="url(#frame)">{assistant(i, "translate(49,116) scale(1.46)")}</g>'
        + disc(50, 49, 42.6, 'none', '#fffdf8', 4.4) + disc(50, 49, 40.2, 'none', shade(GOLD, .9), 1.2))


sheet('newbieguide/guide_npc', lambda: [(f'guide_npc_{i + 1:04}', 100, 100, in_frame(i)) for i in range(12)])


# --- the robot that reports ---

def reporter(mood, i):
    return f'<g transform="translate(15,20)">{robot(i % 11 + 1)}</g>' + glyph({'happy': '🎵', 'unhappy': '💢'}[mood], 98, 24 + 3 * (i // 3 % 2), 24)


for mood in ('happy', 'unhappy'):
    sheet(f'effect/robot_{mood}', lambda mood=mood: [(f'robot_{mood}_{i + 1:04}', 120, 130, reporter(mood, i)) for i in range(22)])
sheet('visit_hospital/visit_loading_robot', lambda: [(f'visit_loading_robot_{i + 1:04}', 120, 130, reporter('happy', i)) for i in range(9)])


# --- who walks to a goal, and who juggles at the gate while the laughing gas works ---

WALKER = Look('coat', '#ffffff', BLUE, wears=('stethoscope',))
for name, back in (('front', False), ('back', True)):
    sheet(f'quest/quest_walker_{name}',
        lambda name=name, back=back: [
            (f'quest_walker_{name}_{i + 1:04}', 80, 90,
                f'<g transform="translate(40,80)">{figure(WALKER, moves.run(i // 2, 6), back)}</g>') for i in range(12)])
CLOWN = Look('stripes', '#b8476a', legs='#ffd257', shoes=RED, skin='#fff3ea', hair='#ff8a4c', cut='curls', mood='happy')


def clown(i):
    a = 2 * pi * i / 13
    pose = Pose(rise=1.6 * abs(sin(a)), hands=((5, 9 + 5 * sin(a)), (9, 9 - 5 * sin(a))), nod=3 * sin(a))
    balls = ''.join(disc(round(5 + 21 * cos(a + turn), 1), round(-52 - 26 * sin(a + turn), 1), 5, colour)
        for turn, colour in ((0, RED), (2 * pi / 3, GOLD), (4 * pi / 3, BLUE)))
    return figure(CLOWN, pose) + disc(3.6, round(-38.4 - pose.rise, 1), 3, RED) + balls


sheet('item_buff/clowe', lambda: [(f'clowe_{i + 1:04}', 80, 100, f'<g transform="translate(36,92)">{clown(i)}</g>') for i in range(13)])
