"""People: half of the height is head, and parts, colours and a pose make the person.

A figure stands with its feet at (0, 0), is some 62 points high and looks to the right: from the front to the lower
right, from behind to the upper right. Look tells who it is, Pose what it does at this moment.
"""
import math
from dataclasses import dataclass

from studio import wear
from studio.ink import OUTLINE, SHADOW, disc, dyed, glyph, group, mix, oval, path, shade


@dataclass(frozen=True)
class Look:
    dress: str = 'casual'           # a cut of wear.DRESSES
    coat: str = '#7fc7d9'
    legs: str = '#6b7fa8'
    shoes: str = '#5b4a5e'
    skin: str = '#ffdcb8'
    hair: str = '#5a3f2e'
    cut: str = 'short'              # a cut of wear.HAIR
    wears: tuple = ()               # of wear.THINGS, in the order of putting on
    holds: str = ''                 # of wear.TOOLS
    mood: str = 'calm'              # of FACES
    joy: str = 'happy'              # of FACES: what it looks like when it is happy
    head: str = ''                  # a glyph in place of the head; it gets the face
    build: str = 'usual'            # of BUILDS
    eyes: str = 'open'              # of EYES: while it is calm
    brows: str = 'calm'             # of BROWS, likewise
    smile: str = 'smile'            # of MOUTHS, likewise
    nose: str = ''                  # of NOSES
    dye: str = ''                   # of what comes in any colour: a glyph in place of the head, a cap


@dataclass(frozen=True)
class Pose:
    """Points from where a standing figure has its parts; forward is the way it looks."""
    rise: float = 0                 # the whole body up
    lean: float = 0                 # degrees forward
    feet: tuple = ((0, 0), (0, 0))  # near and far foot: forward, up
    hands: tuple = ((0, 0), (0, 0))  # near and far hand: forward, up
    nod: float = 0                  # degrees of the head
    elbows: tuple = (0, 0)          # near and far one: how much further out
    folded: bool = False            # both arms are before the body
    seat: float = 0                 # how high it sits; 0 stands, and below 0 it sits on the ground
    mood: str = ''                  # stronger than the look's
    holds: str = None               # stronger than the look's
    tool: float = 0                 # degrees that the thing in hand is turned
    ahead: bool = False             # looks at whoever looks at it


BUILDS = {'usual': (1, 1), 'tall': (.98, 1.07), 'short': (.96, .91), 'broad': (1.09, .97), 'slim': (.91, 1.02)}


def limb(points, colour, width):
    """An arm or a leg: a thick line with the outline around it."""
    d = 'M' + ' L'.join(f'{x:.1f},{y:.1f}' for x, y in points)
    if len(points) == 3:
        (ax, ay), (bx, by), (cx, cy) = points
        d = f'M{ax:.1f},{ay:.1f} Q{bx:.1f},{by:.1f} {cx:.1f},{cy:.1f}'
    return path(d, stroke=OUTLINE, width=width + 2.6), path(d, stroke=colour, width=width)


def leg(look, side, foot, back, seat):
    """`side` is 1 for the leg nearer to the viewer. Forward leads down the screen, or up it when seen from behind."""
    forward, up = foot
    if look.dress in wear.LEGLESS:
        return ''
    slope = -.45 if back else .45
    hip = (side * 3.6 * (-1 if back else 1) - .4, -12)
    if seat < 0:
        end = (hip[0] + 13 + side * 2, seat + 5 + side * 1.6)
        edge, fill = limb([hip, (hip[0] + 8, hip[1] - 8), end], look.legs if side > 0 else shade(look.legs, .88), 6)
    elif seat:
        knee = (hip[0] + 7, -11 + (-1 if back else 2.5))
        end = (knee[0] + 1.2, min(0, knee[1] + 10))
        edge, fill = limb([hip, (knee[0] + 1.5, knee[1] - 1), end], look.legs if side > 0 else shade(look.legs, .88), 6)
    else:
        end = (hip[0] + .3 + forward, -1.8 + forward * slope - up)
        edge, fill = limb([hip, end], look.legs if side > 0 else shade(look.legs, .88), 6)
    x, y = end
    toe = -1.2 if back else .8
    shoe = path(f'M{x - 3.6:.1f},{y + 1.6:.1f} Q{x - 3.8:.1f},{y - 2.4:.1f} {x:.1f},{y - 2:.1f} Q{x + 5.2:.1f},{y - 1.6 + toe:.1f} {x + 5:.1f},{y + 1.8 + toe * .4:.1f} Q{x:.1f},{y + 3.4:.1f} {x - 3.6:.1f},{y + 1.6:.1f}Z',
        look.shoes, width=1.3)
    return edge + fill + shoe


def arm(look, side, hand, elbow, back, tool):
    forward, up = hand
    sleeve = wear.sleeve(look)
    shoulder = (side * 8.2 * (-1 if back else 1), -26)
    rest = (side * 11.4 * (-1 if back else 1), -13.5)
    x, y = rest[0] + forward, rest[1] - up + forward * (-.2 if back else .2)
    bend = max(0, 1 - math.dist(shoulder, (x, y)) / 15) * 7 + 1.2
    out = 1 if shoulder[0] > 0 else -1
    elbow = ((shoulder[0] + x) / 2 + out * (bend + elbow), (shoulder[1] + y) / 2 + bend * .5 + elbow * .3)
    edge, fill = limb([shoulder, elbow, (x, y)], sleeve if side > 0 else shade(sleeve, .93), 4.6)
    palm = disc(round(x, 1), round(y + .6, 1), 2.7, wear.glove(look), width=1.2)
    thing = wear.tool(tool) if tool else ''
    return edge + fill, (x, y), thing, palm


def head(look, mood, back, ahead):
    """What falls behind the body's shoulders, and the head itself."""
    if look.head:
        size, up, face_up = wear.HEADS.get(look.head, (38, 46, 0))
        turned = glyph(look.head, 0, -up, size, edge=1.5)
        return '', (dyed(turned, look.dye) if look.dye else turned) + (wear.BACKS.get(look.head, '') if back else f'<g transform="translate(-1.6,{-face_up})">{face(mood)}</g>')
    behind, before = wear.HAIR[look.cut](look.hair, back)
    skull = path('M-15.4,-44 Q-16.6,-27.6 0,-27 Q16.6,-27.6 15.4,-44 Q14.4,-60.6 0,-60.6 Q-14.4,-60.6 -15.4,-44Z', look.skin, width=1.5)
    ear = oval(-14.6, -41, 2.8, 3.6, look.skin, OUTLINE, 1.3) + path('M-15.4,-42.4 q1.6,1 .6,2.8', stroke=shade(look.skin, .8), width=1)
    shadow = path('M-14.4,-44 Q-15.2,-28.8 0,-27.8 Q5,-27.8 8,-29 Q-9,-29.6 -12.4,-44Z', shade(look.skin, .86), 'none', 0, fill_opacity=.75)
    if back:
        near_ear = oval(12, -41.4, 3.2, 4, look.skin, OUTLINE, 1.3) + path('M12.8,-43.4 q-2.4,.8 -1,3.8', stroke=shade(look.skin, .76), width=1.2)
        return '', behind + ear + skull + shadow + near_ear + before
    if ahead:
        return behind, ear + oval(14.6, -41, 2.8, 3.6, look.skin, OUTLINE, 1.3) + skull + shadow + group(face(mood, look), transform='translate(-2.9,0)') + before
    return behind, ear + skull + shadow + face(mood, look) + before


EYES = {'open': '<ellipse cx="-2.6" cy="-41" rx="2.2" ry="3.1" fill="#2f2b45"/><ellipse cx="8.4" cy="-41" rx="2" ry="3.1" fill="#2f2b45"/>' '<circle cx="-1.8" cy="-42.3" r=".95" fill="#fff"/><circle cx="9.1" cy="-42.3" r=".95" fill="#fff"/>',
    'small': '<ellipse cx="-2.6" cy="-40.6" rx="1.7" ry="2" fill="#2f2b45"/><ellipse cx="8.4" cy="-40.6" rx="1.6" ry="2" fill="#2f2b45"/>' '<circle cx="-2.1" cy="-41.4" r=".7" fill="#fff"/><circle cx="8.9" cy="-41.4" r=".7" fill="#fff"/>',
    'wide': '<ellipse cx="-2.6" cy="-41.4" rx="3.4" ry="4" fill="#fff" stroke="#43405e"/><ellipse cx="8.6" cy="-41.4" rx="3.1" ry="4" fill="#fff" stroke="#43405e"/>' '<circle cx="-2.2" cy="-41" r="1.3" fill="#2f2b45"/><circle cx="8.9" cy="-41" r="1.3" fill="#2f2b45"/>',
    'glad': path('M-5.2,-39.8 Q-2.6,-43.8 0,-39.8 M6,-39.8 Q8.4,-43.8 10.8,-39.8', width=1.7),
    'shut': path('M-5.2,-41.4 Q-2.6,-38.6 0,-41.4 M6,-41.4 Q8.4,-38.6 10.8,-41.4', width=1.6),
    'bright': ''.join(oval(x, -41.2, rx, 3.7, '#2f2b45') + disc(x + .9, -42.8, 1.2, '#ffffff', 'none', 0) + disc(x - .7, -39.6, .65, '#ffffff', 'none', 0) for x, rx in ((-2.6, 2.7), (8.5, 2.5))),
    'tall': ''.join(oval(x, -41.6, 1.9, 4, '#2f2b45') + disc(x + .6, -43.4, .9, '#ffffff', 'none', 0) for x in (-2.2, 8)),
    'beady': ''.join(disc(x, -40.4, 1.9, '#2f2b45', 'none', 0) + disc(x + .5, -41, .6, '#ffffff', 'none', 0) for x in (-3.2, 8.8)),
    'large': ''.join(oval(x, -41, rx, 3.6, '#2f2b45') + disc(x + .9, -42.5, 1.2, '#ffffff', 'none', 0) for x, rx in ((-3, 2.9), (8.6, 2.6))),
    'near': ''.join(oval(x, -40.6, 2, 2.7, '#2f2b45') + disc(x + .6, -41.8, .8, '#ffffff', 'none', 0) for x in (-.6, 6.6)),
    'almond': ''.join(path(f'M{x - 3},-40.6 Q{x},-45 {x + 3},-40.6 Q{x},-37.4 {x - 3},-40.6Z', '#2f2b45', width=.8) + disc(x + .7, -41.8, .8, '#ffffff', 'none', 0) for x in (-2.7, 8.5)),
    'watery': ''.join(oval(x, -41, rx, 3.9, '#2f2b45') + disc(x + .8, -42.8, 1.3, '#ffffff', 'none', 0) + path(f'M{x - 2},-39.2 Q{x},-37.2 {x + 2},-39.2', stroke='#9fdcff', width=1.7) for x, rx in ((-2.8, 3), (8.6, 2.7))),
    'wink': oval(-2.6, -41, 2.4, 3.3, '#2f2b45') + disc(-1.7, -42.4, 1.05, '#ffffff', 'none', 0) + path('M11,-43 L6.4,-40.8 L11,-39', width=1.7),}
BROWS = {'calm': '', 'fine': path('M-5.4,-46.8 Q-2.8,-48.4 -.2,-47.2 M6.2,-47.2 Q8.8,-48.4 11,-46.8', width=1.3),
    'bushy': path('M-5.8,-46.6 Q-3,-48.2 0,-46.8 M6,-46.8 Q8.8,-48.2 11.4,-46.6', width=2.6),
    'high': path('M-5.6,-48.6 Q-3,-51.4 0,-49.6 M6,-49.6 Q8.8,-51.4 11,-48.6', width=1.7),
    'level': path('M-5.8,-46.8 Q-2.8,-48.2 .2,-47.4 M5.8,-47.4 Q8.6,-48.2 11.2,-46.8', width=2),
    'ache': path('M-6.4,-44.8 Q-3.4,-46.6 -1,-49.4 M6.4,-49.4 Q8.6,-46.6 11.6,-44.8', width=1.7), 'worry': path('M-6,-45.6 L-1.8,-47.4 M7,-47.4 L11,-45.6', width=1.4),
    'raised': path('M-6,-46.6 Q-3.4,-49 -.6,-47.8 M6.2,-47.8 Q8.8,-49 11,-46.6', width=1.4),
    'cross': path('M-5.6,-47.4 L-.8,-45.4 M6.6,-45.4 L10.8,-47.2', width=1.6),}
MOUTHS = {'wide': path('M-2.2,-35 Q3,-30.4 8.2,-35', width=1.5), 'small': path('M1.4,-34 Q3,-32.6 4.6,-34', width=1.6),
    'wry': path('M0,-33.2 Q4,-32.2 7.4,-35.4', width=1.5), 'open': path('M-.6,-34.6 H6.6 Q6,-30.8 3,-30.8 Q0,-30.8 -.6,-34.6Z', '#ffffff', width=1.2),
    'yawn': oval(3.2, -32.2, 3.4, 4.2, '#b8474f', OUTLINE, 1.3), 'smile': path('M.2,-34.6 Q3,-31.8 6,-34.6', width=1.4), 'flat': path('M1,-33.6 H5.4', width=1.4),
    'sad': path('M.2,-32.2 Q3,-35 6,-32.2', width=1.4),
    'laugh': path('M-.6,-35 Q3,-34 6.8,-35 Q6.2,-29.6 3,-29.6 Q0,-29.6 -.6,-35Z', '#b8474f', width=1.3)
    + path('M1,-30.8 Q3,-32.4 5.2,-30.8', stroke='#ff9c8f', width=1.6), 'wavy': path('M-1,-33 q1.6,-1.8 3,0 t3,0 t2.4,-.4', width=1.4),
    'round': oval(3, -32.6, 2.2, 2.6, '#b8474f', OUTLINE, 1.2),
    'grin': path('M-1.6,-35.2 Q3,-33.6 7.8,-35.2 Q7,-30 3,-30 Q-.8,-30 -1.6,-35.2Z', '#ffffff', width=1.3) + path('M-.6,-32.8 Q3,-31.6 6.8,-32.8', stroke='#c9c3d6', width=.9),
    'tongue': path('M-1.4,-35 Q3,-31.6 7.4,-35.4', width=1.5) + path('M2.2,-33.2 Q2.4,-29.8 4.8,-30.2 Q6.6,-30.8 5.8,-33.9Z', '#ff8f86', width=1.1),}
NOSES = {       # in the colour of the skin
    'button': lambda skin: path('M2,-37.6 Q3.6,-35.8 5,-37.4', stroke=shade(skin, .66), width=1.5),
    'round': lambda skin: oval(3.6, -37.6, 2.5, 1.9, shade(skin, .88), shade(skin, .62), 1),
    'long': lambda skin: path('M3,-42 Q5.8,-38.6 5.6,-37.2 Q4.4,-36 2.4,-36.8', shade(skin, .94), shade(skin, .62), 1.2),}
FACES = {       # eyes, brows, mouth, colour of the cheeks
    'calm': ('open', 'calm', 'smile', '#ff9c8f'), 'happy': ('glad', 'calm', 'laugh', '#ff8f86'), 'sad': ('small', 'worry', 'sad', '#ff9c8f'), 'ill': ('small', 'worry', 'wavy', '#f2707f'),
    'asleep': ('shut', 'calm', 'flat', '#ff9c8f'), 'angry': ('small', 'cross', 'sad', '#ef5b6c'), 'scared': ('wide', 'worry', 'round', '#ff9c8f'), 'busy': ('open', 'cross', 'flat', '#ff9c8f'),
    'wink': ('wink', 'calm', 'tongue', '#ff8f86'), 'proud': ('bright', 'raised', 'grin', '#ff8f86'), 'oh': ('bright', 'raised', 'round', '#ff8f86'),
    'heartache': ('watery', 'ache', 'sad', '#f2707f'), 'yawning': ('shut', 'raised', 'yawn', '#ff9c8f'),
    'blank': ('open', 'calm', 'flat', '#ff9c8f'), 'drinking': ('shut', 'calm', 'flat', '#ff9c8f'),
}


def face(mood, look=Look()):
    """A strong feeling looks alike in everybody, but for the nose."""
    eyes, brows, mouth, cheeks = FACES[mood]
    eyes, mouth = look.eyes if eyes == 'open' else eyes, look.smile if mouth == 'smile' else mouth
    over_eyes = BROWS[brows] if brows != 'calm' else BROWS[look.brows].replace(OUTLINE, mix(look.hair, OUTLINE, .5))
    blush = oval(-6.6, -35.6, 3, 1.9, cheeks, fill_opacity=.55) + oval(12, -35.6, 2.3, 1.9, cheeks, fill_opacity=.55)
    return blush + EYES[eyes] + over_eyes + (look.nose and NOSES[look.nose](look.skin)) + MOUTHS[mouth]


def figure(look, pose=Pose(), back=False):
    """The SVG text of the figure, without its shadow."""
    mood = pose.mood or look.mood
    mood = look.joy if mood == 'happy' else mood
    holds = look.holds if pose.holds is None else pose.holds
    near_leg, far_leg = leg(look, 1, pose.feet[0], back, pose.seat), leg(look, -1, pose.feet[1], back, pose.seat)
    near, (x, y), thing, palm = arm(look, 1, pose.hands[0], pose.elbows[0], back, holds)
    far, _, _, far_palm = arm(look, -1, pose.hands[1], pose.elbows[1], back, '')
    held = f'<g transform="translate({x:.1f},{y:.1f}) rotate({pose.tool:.0f})">{thing}</g>' if thing else ''
    body = wear.DRESSES[look.dress](look, back)
    things = [wear.thing(name)(look, back) for name in look.wears]
    on_body, on_head = ''.join(t[0] for t in things), ''.join(t[1] for t in things)
    behind = ''.join(t[2] for t in things if len(t) > 2)
    hanging, skull = head(look, mood, back, pose.ahead)
    nod = f'<g transform="rotate({pose.nod:.1f} 0 -28)">'
    top = f'{nod}{skull}{on_head}</g>'
    if back:        # the hands work before the body, so it hides them
        upper = held + near + palm + far + far_palm + body + on_body + top
        legs = near_leg + far_leg
    else:
        far += far_palm
        upper = f'{nod}{hanging}</g>' + far * (not pose.folded) + body + on_body + far * pose.folded + top + near + held + palm
        legs = far_leg + near_leg
    lift = -pose.rise - pose.seat
    wide, high = BUILDS[look.build]
    grown = '' if look.build == 'usual' else f' scale({wide},{high})'
    return group(behind + legs + f'<g transform="rotate({pose.lean:.1f} 0 -12)">{upper}</g>', transform=f'translate(0,{lift:.1f}){grown}')


def shadow(width=11, alpha=.22):
    return oval(0, 0, width, width * .46, SHADOW, fill_opacity=alpha)
