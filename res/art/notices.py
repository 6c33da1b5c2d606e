"""Short notices: the plate of a toast, the banner of a special event with its pictures, and the robot who waits with the player."""
import math

from people import look_of
from studio.easel import picture, sheet
from studio.figure import Pose, figure
from studio.ink import GOLD, OUTLINE, RED, disc, fall, glyph, group, oval, path, plate, shade, tag

picture('img/barrage_bg', 72, 68,
        plate(3, 8, 66, 58, 24, '#2b2b4a', 'none', 0, fill_opacity=.25) + plate(2, 2, 68, 60, 24, '#fffdf8', OUTLINE, 2.6)
        + plate(7, 7, 58, 50, 19, 'none', GOLD, 2.4), (30, 30, 30, 34))

picture('specialpatient/specialnotion_bg', 52, 46,
        fall('band', '#fff3cf', '#ffe19a') + plate(2, 5, 48, 40, 17, '#2b2b4a', 'none', 0, fill_opacity=.28)
        + plate(1.4, 1.4, 49.2, 40.2, 17, 'url(#band)', OUTLINE, 2.4) + plate(4.6, 4.6, 42.8, 33.8, 14, 'none', '#ffffff', 1.6, stroke_opacity=.8), 20)

EVENTS = {'blood': '🩸', 'fire': '🔥', 'napping': '😴', 'shit': '💩', 'death': '💀', 'force': '💪', 'inspector': '🕵️', 'thief': '🦝',
          'earthquake': '🌋', 'possessed': '👻', 'curse': '🔮', 'fart': '💨', 'bunny': '🐰'}
for name, character in EVENTS.items():
    picture(f'specialpatient/specialnotion_{name}', 52, 52, glyph(character, 26, 26, 42))


def robot(step):
    """It hops from one foot to the other, and its heart goes once a second."""
    turn = 2 * math.pi * step / 11
    up, lean, beat = 5 * abs(math.sin(turn)), 5 * math.sin(turn), 1 + .18 * max(0, math.cos(turn))
    arm = 10 * math.cos(turn)
    body = (
        path(f'M-14,-14 Q-25,{-8 + arm:.1f} -24,{-2 + arm:.1f} M14,-14 Q25,{-8 - arm:.1f} 24,{-2 - arm:.1f}', width=4.5, stroke='#8d9bc0')
        + plate(-15, -23, 30, 26, 10, '#eef3fb') + plate(-26, -62, 52, 40, 17, '#f7faff')
        + plate(-20, -55, 40, 26, 11, '#35406e', OUTLINE, 1.6) + path('M0,-62 V-70', width=3)
        + disc(0, -73, 4.4, GOLD if step % 11 < 6 else RED) + oval(-9, -43, 3.4, 4.6, '#8fe3ff') + oval(9, -43, 3.4, 4.6, '#8fe3ff')
        + path('M-5,-35.5 Q0,-32 5,-35.5', stroke='#8fe3ff', width=2)
        + path('M0,-3 Q-9,-9 -5,-14 Q-1.5,-16 0,-12 Q1.5,-16 5,-14 Q9,-9 0,-3Z', RED, width=1.3,
            transform=f'translate(0,-9) scale({beat:.2f}) translate(0,9)'))
    feet = ''.join(plate(x - 7, 2 - (up if (x > 0) == (lean > 0) else 0), 14, 9, 4.5, '#8d9bc0', OUTLINE, 1.6) for x in (-9, 9))
    return (oval(45, 94, 24 - up, 7, '#2b2b4a', fill_opacity=.22)
        + group(feet, group(body, transform=f'translate(0,{-up:.1f}) rotate({lean:.1f})'), transform='translate(45,84)'))


sheet('effect/net_loading', lambda: [(f'net_robot_{i:04d}', 90, 104, robot(i)) for i in range(1, 12)])


# Who reports, at the head of what it has said.
picture('img/reporter', 64, 64, lambda: group(robot(1), transform='translate(1,-3) scale(.68)'))


# --- the board of notices: papers on pins

def note(colour, sign):
    """Its upper corners are round, its lower right one has curled up."""
    wide, high = 400, 96
    edge = f'M8,12 H{wide - 8} V{high - 26} L{wide - 30},{high - 8} H8Z'
    return (path(edge, '#2b2b4a', 'none', 0, fill_opacity=.2, transform='translate(3,5)') + path(edge, shade(colour, 1.62), width=2)
        + path(f'M{wide - 8},{high - 26} L{wide - 30},{high - 8} L{wide - 32},{high - 29}Z', shade(colour, 1.2), width=1.8)
        + plate(18, 23, 66, 58, 12, shade(colour, 1.86), 'none', 0) + glyph(sign, 51, 52, 46)
        + disc(wide / 2, 12, 7.4, RED, width=1.8) + disc(wide / 2 - 2.2, 9.8, 2.1, '#ffffff', 'none', 0, fill_opacity=.85))


picture('event/event_newserver', 400, 96, note('#86cc6c', '📣'))
picture('event/event_newactivities', 400, 96, note('#b79be0', '🎉'))


# --- and what the staff has pinned below them, as long as there is room

def pinned():
    def sheet_of(x, y, wide, high, turn, colour, inside, pin):
        return group(plate(3, 5, wide, high, 2, '#2b2b4a', 'none', 0, fill_opacity=.2), plate(0, 0, wide, high, 2, colour, width=1.8), inside,
            disc(wide / 2, 5, 5.4, pin, width=1.6), disc(wide / 2 - 1.6, 3.6, 1.6, '#ffffff', 'none', 0), transform=f'translate({x},{y}) rotate({turn})')

    def face(model, x, mood='happy'):
        return group(figure(look_of(model), Pose(mood=mood)), transform=f'translate({x},86) scale(.92)')

    photo = (tag('defs', tag('clipPath', plate(8, 12, 96, 60, 2, '#ffffff', 'none', 0), id='photo')) + plate(8, 12, 96, 60, 2, '#a4dbf8', width=1.4)
        + group(path('M0,58 Q56,44 112,58 V80 H0Z', '#aed982', 'none', 0), face(4001, 30), face(3001, 56), face(5001, 82), clip_path='url(#photo)') + plate(8, 12, 96, 60, 2, 'none', width=1.4) + path('M34,82 q6,-5 12,0 t12,0 t12,0', stroke='#7d7a96', width=2))
    drawing = (disc(82, 26, 9, 'none', GOLD, 3) + path('M82,12 v-3 M95,26 h4 M91,17 l3,-3 M73,17 l-3,-3 M69,26 h-4', stroke=GOLD, width=2.6) + path('M20,70 V44 H56 V70 M14,46 L38,26 L62,46', stroke=RED, width=3) + path('M38,36 v10 M33,41 h10', stroke=RED, width=3)
        + path('M8,72 H104', stroke='#6fcf7a', width=4) + path('M78,70 V56 M71,50 a7,7 0 1 1 14,0 a7,7 0 1 1 -14,0 M70,62 H87', stroke='#64b5f0', width=2.8))
    wish = path('M14,26 H62 M14,38 H54 M14,50 H58', stroke='#c9a94f', width=2.6) + path('M38,80 Q22,68 28,60 Q34,56 38,63 Q42,56 48,60 Q54,68 38,80Z', RED, width=1.4)
    return sheet_of(10, 12, 112, 92, -4, '#fffdf8', photo, RED) + sheet_of(150, 10, 112, 86, 3, '#fffdf8', drawing, '#64b5f0') + sheet_of(298, 14, 76, 88, -3, '#fff0a8', wish, '#6fcf7a')


picture('scenery/pinned', 392, 116, pinned)
