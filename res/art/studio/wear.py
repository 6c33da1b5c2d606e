"""What people wear, on the head, on the body and in the hand. All of it is drawn on a figure that looks to the right."""
from studio.ink import BLUE, GOLD, GREEN, ORANGE, OUTLINE, RED, brightness, disc, dyed, glyph, group, mix, oval, path, plate, polygon, shade

TORSO = 'M-8.6,-28 Q0,-32.6 8.6,-28 L10.8,-10.4 Q0,-6.4 -10.8,-10.4Z'
SIDE = 'M-8,-27 L-10,-11 Q-6,-9 -3.6,-8.7 L-4.6,-28Z'          # the side that the light does not reach


def torso(colour):
    return path(TORSO, colour, width=1.5) + path(SIDE, '#2b2b4a', 'none', 0, fill_opacity=.1)


def collar(colour):
    """From behind: it lies round the nape."""
    return path('M-7.6,-28.4 Q0,-23.4 7.6,-28.4 L8.4,-25 Q0,-18.8 -8.4,-25Z', colour, width=1.2)


def coat(look, back):
    """A doctor's: open over a shirt and a tie in the colour of the legs."""
    long = 'M-8.6,-28 Q0,-32.6 8.6,-28 L11.6,-6.4 Q0,-2.6 -11.6,-6.4Z'
    if back:
        return (path(long, look.coat, width=1.5) + collar(shade(look.coat, .95)) + path('M0,-13 V-4.6', stroke=shade(look.coat, .72), width=1.3)
            + plate(-6.4, -17, 12.8, 3.6, 1.6, shade(look.coat, .9), width=1.1) + disc(-4.2, -15.2, .8, OUTLINE, 'none', 0) + disc(4.2, -15.2, .8, OUTLINE, 'none', 0))
    shirt = shade(look.legs, 1.3)
    tie = (RED, GOLD, '#ffffff', ORANGE, BLUE)[int(look.legs[1:], 16) % 5]
    return (path(long, look.coat, width=1.5) + path('M-8,-27 L-11,-7 Q-7,-5 -4,-4.8 L-4.6,-28Z', '#2b2b4a', 'none', 0, fill_opacity=.09)
        + path('M-3.4,-29.4 L-.4,-17 L1.4,-4.6 L5.4,-4.9 L6.4,-17 L8,-28.4Z', shirt, width=1.1)
        + path('M1.8,-28.4 L3.6,-28.4 L4,-20.6 L2.6,-18.4 L1.6,-20.6Z', tie if tie != shirt else RED, width=.9)
        + path('M7.2,-13 h3', stroke=shade(look.coat, .75), width=1.3))


def uniform(look, back):
    """A nurse's dress with a white apron."""
    dress = 'M-8.2,-28 Q0,-32.6 8.2,-28 L12.4,-7.4 Q0,-3 -12.4,-7.4Z'
    body = path(dress, look.coat, width=1.5)
    if back:
        return body + collar('#ffffff') + path('M-10,-16.6 Q0,-14 10,-16.6', stroke='#ffffff', width=2.4) + bow('#ffffff', 0, -15.4, .66)
    return (body + path('M-8,-27 L-11.6,-8 Q-7.6,-6 -5,-5.6 L-4.6,-28Z', '#2b2b4a', 'none', 0, fill_opacity=.09)
        + path('M-3.6,-20 H8.4 L9.6,-7.4 Q3,-5.4 -3.4,-5.6Z', '#ffffff', width=1.1)
        + path('M-2.4,-29.4 L2.4,-24.4 L7,-29', '#ffffff', width=1.1) + path('M5.4,-16.4 v4.4 M3.2,-14.2 h4.4', stroke=RED, width=1.5))


def overall(look, back):
    """A cleaner's: dungarees over a light shirt."""
    shirt = path(TORSO, '#fff3da', width=1.5)
    if back:
        return (shirt + path('M-10.4,-16 H10.4 L10.8,-10.4 Q0,-6.4 -10.8,-10.4Z', look.coat, width=1.2)
            + path('M-6,-27 L5,-16 M6,-27 L-5,-16', stroke=look.coat, width=2.4) + collar('#ffffff') + plate(1.6, -13.4, 5.4, 4.2, 1, shade(look.coat, 1.3), width=1))
    return (shirt + path('M-9.8,-17 L-4,-17 L-3,-24 H7 L8,-17 L10,-17 L10.8,-10.4 Q0,-6.4 -10.8,-10.4Z', look.coat, width=1.2)
        + path('M-3,-24 L-5,-29 M7,-24 L6.6,-29', stroke=look.coat, width=2.2)
        + plate(-.6, -19.6, 6, 4.8, 1.2, shade(look.coat, 1.3), width=1) + disc(-2.4, -23.2, .9, GOLD, 'none', 0)
        + disc(6.6, -23.2, .9, GOLD, 'none', 0) + path(SIDE, '#2b2b4a', 'none', 0, fill_opacity=.08))


def casual(look, back):
    """A shirt with a collar line."""
    return torso(look.coat) + (collar(shade(look.coat, .86)) if back else path('M-2,-29.8 Q2.6,-25.4 7,-29.2', stroke=shade(look.coat, .72), width=1.6))


def hoodie(look, back):
    light = shade(look.coat, 1.35)
    if back:
        return torso(look.coat) + path('M-7.4,-28.6 Q0,-19 7.4,-28.6 Q0,-32 -7.4,-28.6Z', shade(look.coat, .84), width=1.2)
    return (torso(look.coat) + path('M-4,-16.4 H8.4 L9.4,-11.4 Q3,-9.4 -4.6,-10Z', shade(look.coat, .86), width=1.1)
        + path('M.4,-27.6 v6 M4.8,-27.6 v5', stroke=light, width=1.3))


def stripes(look, back):
    """Pyjamas of a patient."""
    lines = 'M-8.8,-24 Q0,-21 9,-24 M-9.4,-19 Q0,-16 9.6,-19 M-9.9,-14 Q0,-11 10.2,-14'
    return (torso(look.coat) + path(lines, stroke=shade(look.coat, 1.6), width=2)
        + (collar(shade(look.coat, 1.6)) if back else path('M-2,-29.8 L2.6,-24 L7,-29.4', shade(look.coat, 1.6), width=1)))


def suit(look, back):
    if back:
        return torso(look.coat) + collar(shade(look.coat, .8)) + path('M0,-14 V-8.6', stroke=shade(look.coat, .66), width=1.3)
    return (torso(look.coat) + path('M-2.4,-29.6 L2.6,-16.4 L7.2,-29Z', '#ffffff', width=1.1)
        + path('M1.8,-28.6 L3.6,-28.6 L4,-20 L2.6,-17.8 L1.6,-20Z', RED, width=.9)
        + path('M-2.4,-29.6 L-4.4,-23 L2.6,-16.4 L8.6,-23 L7.2,-29', stroke=shade(look.coat, .7), width=1.2))


def frock(look, back):
    dress = 'M-7.6,-28 Q0,-32.6 7.6,-28 L9,-19 L13,-7 Q0,-2.4 -13,-7 L-9,-19Z'
    return (path(dress, look.coat, width=1.5) + path('M-9,-18.6 Q0,-15.6 9,-18.6', stroke=shade(look.coat, .72), width=1.9)
        + ''.join(disc(x, y, 1.1, shade(look.coat, 1.65), 'none', 0)
            for x, y in ((-7, -12), (-2, -9), (3, -12), (8, -9.4), (-4, -23), (4, -23)))
        + (collar('#ffffff') + bow(shade(look.coat, .8), 0, -16.4, .66) if back else ''))


def bare(look, back):
    """No shirt: a pair of trunks, for those who come as they are."""
    return (torso(look.skin)
        + ('' if back
            else path('M-3,-22 q1.5,1.4 3,0 M4,-22 q1.4,1.4 2.8,0', stroke=shade(look.skin, .75), width=1.1)
            + disc(1.6, -14.6, .7, shade(look.skin, .7), 'none', 0)))


def robe(look, back):
    """Falls to the floor: ghosts, monks, Death."""
    d = 'M-8.6,-28 Q0,-33 8.6,-28 L13.4,-1 Q9,2.4 6,-.6 Q2.6,3 -1,-.2 Q-5,3 -8,-.4 Q-11,2 -13.4,-1Z'
    return (path(d, look.coat, width=1.5) + path('M-8,-27 L-12.6,-2 Q-9,1 -6.6,-.4 L-4.6,-28Z', '#2b2b4a', 'none', 0, fill_opacity=.12)
        + (collar(shade(look.coat, .86)) if back else ''))


def fishtail(look, back):
    tail = 'M-9.6,-16 Q0,-12 9.6,-16 Q11,-8 4,-2 Q10,-1 12,4 Q4,5 .6,1.6 Q-3,5 -11,4 Q-9,-1 -3,-2 Q-11,-8 -9.6,-16Z'
    return (bare(look, back) + path(tail, look.legs, width=1.5)
        + path('M-5,-10 q2.4,2.4 4.8,0 q2.4,2.4 4.8,0 M-3,-6 q2,2 4,0', stroke=shade(look.legs, 1.4), width=1.3)
        + ('' if back else oval(-1.4, -22, 3, 2.6, look.coat, OUTLINE, 1.1) + oval(5.4, -22, 2.8, 2.6, look.coat, OUTLINE, 1.1)))


def wool(look, back):
    """A coat of a sheep."""
    d = ('M-9,-28 Q-14,-28 -12.6,-23 Q-16.6,-20 -13,-16.6 Q-15.6,-11 -10.6,-9.6 Q-8,-4.6 -3.4,-7.6 Q0,-4 3.6,-7.4 Q8.6,-4.6 10.6,-9.4 Q15.6,-11 13,-16.4 Q16.6,-20 12.6,-23 Q14,-28 9,-28 Q0,-32.6 -9,-28Z')
    return (path(d, look.coat, width=1.5)
        + path('M-6,-22 q2.6,-3 5,0 M2,-17 q2.6,-3 5,0 M-7,-13 q2.4,-3 4.6,0', stroke=shade(look.coat, .8), width=1.3))


def belly(look, back):
    """A shirt that has grown too small."""
    d = 'M-8.6,-28 Q0,-32.6 8.6,-28 Q18.6,-21 15.6,-12 Q12,-4.4 0,-4.4 Q-12,-4.4 -15.6,-12 Q-18.6,-21 -8.6,-28Z'
    skin = ('' if back
        else path('M-13,-10.6 Q0,-6.6 14,-10.8 Q9,-4.8 0,-4.8 Q-9,-4.8 -13,-10.6Z', look.skin, width=1.1) + path('M2.6,-7.4 v1', width=1.2))
    return (path(d, look.coat, width=1.5)
        + path('M-8,-27 Q-17,-20 -14.6,-12 Q-11,-7 -8,-6 L-6,-27Z', '#2b2b4a', 'none', 0, fill_opacity=.1) + skin)


DRESSES = {f.__name__: f for f in (coat, uniform, overall, casual, hoodie, stripes, suit, frock, bare, robe, fishtail, wool, belly)}
LEGLESS = ('robe', 'fishtail')


def sleeve(look):
    return {'overall': '#fff3da', 'bare': look.skin}.get(look.dress, shade(look.coat, .97))


def glove(look):
    return '#ffd257' if look.dress == 'overall' else look.skin


# --- hair: what falls behind the head, and what lies on it ---

CAP = 'M-16.4,-41 Q-18.4,-63.4 0,-63.4 Q18.4,-63.4 16.4,-41 '
# From behind, hair leaves an ear and the nape free: down round the ear, then three tufts.
CROWN = 'M-16.4,-42 Q-18.4,-63.4 0,-63.4 Q18.2,-63.4 16.2,-47.4 '
NAPE = 'Q13,-50 10,-46.8 Q6.6,-43.4 7.6,-36.8 L4.6,-38 L2.2,-33 L-1.6,-37 L-5,-32 L-8,-36.6 L-11.6,-33 L-13,-37.4 Q-16,-38.6 -16.4,-42Z'
BACK = CROWN + NAPE
WHORL = 'M-3,-54.6 Q1.6,-58.6 5.6,-54.6 M-3,-54.6 Q-8.6,-53 -9.4,-46.6 M-3,-54.6 Q1.4,-51.6 1,-45.4'
PARTING = 'M1,-62.6 Q-3.4,-54 -3.6,-44'
CURLS = 'M-10.6,-47 q2.4,-3.6 5,-.4 M-2,-53.6 q2.6,-3.6 5.2,-.2 M-2.6,-42.6 q2.4,-3.4 4.8,-.2 M4.4,-47.6 q2,-3 4.4,-.6 M-10,-55 q2.4,-3.2 4.6,-.6'


def shine(colour, d='M-10.6,-54 Q-6.6,-59.6 .6,-60'):
    return path(d, stroke=shade(colour, 1.4), width=2.2, stroke_opacity=.75)


def bow(colour, x=0, y=-40, size=1):
    return group(path('M-1,1 L-5,9.4 L-1.4,8.4 M1,1 L5,9.4 L1.4,8.4', colour, width=1.1)
        + path('M0,0 Q-5,-6 -8.6,-3.6 Q-10,.4 -8,3.4 Q-4.6,4.6 0,0 Q5,-6 8.6,-3.6 Q10,.4 8,3.4 Q4.6,4.6 0,0Z', colour, width=1.3)
        + oval(0, 0, 2.2, 2.5, shade(colour, 1.2), OUTLINE, 1.1), transform=f'translate({x},{y}) scale({size})')


def hair(front, behind='', behind_back='', on_back=BACK, light='M-10.6,-54 Q-6.6,-59.6 .6,-60', lines=WHORL, falls='', ribbon='', ties=(), ties_back=()):
    """`lines` says from behind how it is combed, `falls` are the strands of long hair below the head. A `ribbon` of that colour holds it at the `ties`, or is a bow."""
    def draw(colour, back):
        fill = lambda shapes: ''.join(path(d, colour, width=1.5) for d in shapes.split('|') if d)
        tied = lambda places: ''.join(oval(x, y, 2.9, 2.3, ribbon, OUTLINE, 1.2) for x, y in places)
        combed = mix(colour, '#ffffff', .3) if brightness(colour) < 110 else mix(colour, OUTLINE, .42)
        strands = path(falls, stroke=combed, width=1.3, stroke_opacity=.7) if falls else ''
        if back:
            return fill(behind_back), (fill(on_back) + path(lines, stroke=combed, width=1.3, stroke_opacity=.8) + strands + shine(colour, light)
                + (tied(ties_back) or bow(ribbon, -2) if ribbon else ''))
        return fill(behind) + strands + tied(ties), fill(front) + shine(colour, light)
    return draw


def bald(colour, back):
    gleam = path('M2,-57.4 Q8,-56 10.4,-51.6', stroke='#ffffff', width=2.2, stroke_opacity=.7)
    wisps = path('M-2,-60.6 q1,-4 4,-4 M1.4,-60.6 q1.6,-2.6 4.6,-2', stroke=colour, width=1.4)
    if back:
        return '', path('M-16,-47 Q-9,-43.6 -2,-44.4 Q4,-45 8.8,-47.4 Q6.8,-42 7.6,-36.8 L4.6,-38 L2.2,-33 L-1.6,-37 L-5,-32 L-8,-36.6 L-11.6,-33 L-13,-37.4 Q-16.4,-39 -16,-47Z', colour, width=1.3) + gleam + wisps
    return '', path('M-16,-40 Q-17,-47 -14.4,-49 Q-13.4,-44 -13.6,-40Z M15.4,-46 Q14,-43 14,-40 L15.8,-40 Q16.4,-43 15.4,-46Z', colour, width=1.2) + gleam + wisps


def none(colour, back):
    return '', ''


HAIR = {'short': hair(CAP + 'Q13.4,-50.6 8,-53 Q-3,-48.6 -8.4,-52 Q-12.4,-49 -12.8,-43 Q-14.6,-42 -16.4,-41Z'),
    'part': hair(CAP + 'Q14.6,-47 11.6,-50.4 Q2,-50 -5,-57 Q-8,-50 -12.6,-47.6 L-13,-42 Q-14.8,-41.4 -16.4,-41Z',
        lines='M7,-62 Q3,-58 3.4,-52.6 M3.4,-52.6 Q-5,-53.6 -9,-46 M3.4,-52.6 Q-1.6,-48.6 -2.6,-42'),
    'bob': hair(
        CAP + 'Q17.4,-35 14.6,-31.4 Q13,-39 12.4,-46 Q6,-47 2.6,-51.6 Q-4,-45.6 -10.4,-46 Q-9.4,-37 -12.4,-30.4 Q-17.6,-33 -16.4,-41Z',
        on_back=CAP + 'Q18.4,-33 14.6,-30.6 Q11.6,-31.4 9.6,-34 L5,-32 L1.6,-35 L-3,-32 L-6.6,-35 L-10,-31.4 Q-12.4,-30 -14.6,-30.6 Q-18.4,-33 -16.4,-41Z',
        lines=PARTING + ' M-10.4,-47 Q-11.6,-40 -10,-35.4 M8.6,-48 Q10.6,-41 9.4,-37.6'),
    'long': hair(CAP + 'Q14.4,-44 12.6,-47.6 Q5,-48 1.6,-53 Q-5,-46.6 -11,-46.6 Q-13,-43 -13,-40 Q-15,-40 -16.4,-41Z',
        behind='M-16.6,-42 Q-20,-24 -16,-16 Q-8,-13 0,-17 Q8,-13 15,-17 Q18.6,-26 16.4,-42Z',
        on_back=CAP + 'Q19.6,-26 15.6,-17 L10.6,-18.6 L6.4,-14.6 L1.6,-18.4 L-3,-13.6 L-7,-17.8 L-11.4,-14.8 L-15.6,-18 Q-19.6,-26 -16.4,-41Z', lines=PARTING,
        falls='M-14.4,-36 Q-16.6,-26 -13.4,-18 M14.4,-36 Q16.6,-26 13.4,-18 M-9.6,-30 Q-10.6,-23 -8.6,-19 M9.6,-30 Q10.6,-23 8.6,-19', ribbon='#ef7f8f'),
    'bun': hair(CAP
        + 'Q14,-49 10.4,-51.4 Q0,-53 -4.4,-55 Q-9,-49 -12.8,-46.6 L-13,-41.6 Q-14.8,-41.4 -16.4,-41Z|M-7,-61 Q-9.6,-70.6 0,-70.6 Q9.6,-70.6 7,-61 Q0,-64 -7,-61Z',
        on_back=BACK + '|M-7,-60 Q-9.6,-71 0,-71 Q9.6,-71 7,-60 Q0,-57 -7,-60Z',
        lines='M-3.4,-67 Q.6,-69.6 3.4,-66 Q2.6,-62.6 -.6,-63.6 M-3.6,-56.6 Q-9.6,-52 -10.6,-43 M-.4,-56 Q-2.6,-49 -2.4,-42 M3.4,-56.6 Q6.4,-53 6.4,-47.6'),
    'tail': hair(CAP + 'Q14,-48 11,-50.6 Q3,-49 -2,-54 Q-7,-48 -12.6,-46.6 L-13,-41.6 Q-14.8,-41.4 -16.4,-41Z',
        behind='M-13,-54 Q-26,-58 -26,-44 Q-27,-33 -20,-27 Q-21,-36 -13,-42Z',
        on_back=BACK + '|M-5,-52 Q-17.6,-50 -16,-37 Q-14.6,-27 -6.6,-21.4 Q-7.4,-26.6 -4,-29.6 Q3.6,-39 -1.6,-51Z',
        lines='M-1,-55 Q3,-60 8,-59 M1,-52.6 Q7,-54 11,-51 M-8,-46 Q-12.4,-38 -8.4,-29', ribbon='#64b5f0', ties=((-15.4, -52),), ties_back=((-3.4, -52.4),)),
    'pigtails': hair(CAP + 'Q14,-48 11,-50.6 Q4,-48.6 1,-54 Q-5,-47.6 -12.6,-46.6 L-13,-41.6 Q-14.8,-41.4 -16.4,-41Z',
        behind='M-14,-50 Q-26,-52 -24,-36 Q-23,-28 -18,-26 Q-18,-36 -13,-41Z|M14,-50 Q26,-52 24,-36 Q23,-28 18.6,-26 Q18,-36 13,-41Z',
        on_back=BACK + '|M-14,-50 Q-26,-52 -24,-36 Q-23,-28 -18,-26 Q-18,-36 -13,-41Z|M14,-50 Q26,-52 24,-36 Q23,-28 18.6,-26 Q18,-36 13,-41Z',
        lines='M1,-62.6 L-2.6,-57.6 L-.6,-53 L-4,-48 L-2.6,-43 M-7,-54 Q-12,-51 -13,-47.6 M5,-54 Q9,-52 11,-49.4', ribbon='#ef7f8f', ties=((-16.6, -49), (16.6, -49)), ties_back=((-15, -47.6), (15, -47.6))),
    'curls': hair('M-16,-40 Q-21,-44 -17.6,-49 Q-20.4,-56 -13.6,-58 Q-12,-65 -5,-63 Q0,-68 5.4,-63.4 Q12.6,-65 13.6,-58 Q20,-56 17.6,-49 Q20.4,-44 16,-41 Q14.6,-45 12.4,-48 Q8.6,-46 6,-49.4 ' 'Q2,-46.4 -2,-49.6 Q-6,-46 -9,-48.6 Q-12.4,-45 -12.8,-40.4Z',
        on_back='M-15,-37 Q-21,-42 -17.6,-49 Q-20.4,-56 -13.6,-58 Q-12,-65 -5,-63 Q0,-68 5.4,-63.4 Q12.6,-65 13.6,-58 Q20,-56 17,-48.6 Q13.6,-45.6 10.4,-47.4 Q5.8,-43.6 7.8,-39 Q8,-33.6 3,-35.6 Q-.6,-30.8 -4.6,-35 Q-9,-30.8 -11.4,-35.4 Q-14,-34 -15,-37Z', lines=CURLS),
    'spikes': hair('M-16.4,-41 Q-18,-49 -15.6,-55 L-20,-60 L-11.4,-60.4 L-12,-67.6 L-4,-63.4 L0,-70 L4.6,-63.6 L12,-67 L11.8,-60 L19.6,-58.6 L15.6,-54 Q17.6,-48 16.4,-41 Q14.6,-47 11,-49.4 L8,-46 L4,-50.6 L-1,-46.6 L-5,-51 L-9,-46.4 L-12.8,-49 Q-12.8,-43 -13,-41Z',
        on_back='M-16.4,-42 Q-18,-49 -15.6,-55 L-20,-60 L-11.4,-60.4 L-12,-67.6 L-4,-63.4 L0,-70 L4.6,-63.6 L12,-67 L11.8,-60 L19.6,-58.6 L15.6,-54 Q16.8,-51 16.2,-47.4 ' + NAPE,
        lines='M-11,-50 L-7.6,-55.4 L-5.6,-49 M-2.4,-52 L1.2,-57.6 L3.4,-51 M-5,-42.4 L-2,-47 L.4,-41.6 M6.4,-49 L9,-53 L10.6,-48.6'),
    'crop': hair('M-15.9,-43 Q-17,-62 0,-62 Q17,-62 15.9,-43 Q14,-51 9,-54.4 Q0,-57 -8.6,-54 Q-12.6,-51 -13.4,-42.4Z',
        on_back='M-15.9,-43 Q-17.6,-62.4 0,-62.4 Q17.2,-62.4 15.8,-48 Q13,-50 10,-46.8 Q6.8,-43.4 7.4,-38 L3.6,-39 L1,-36 L-2,-39 L-5,-35.6 L-8,-39 L-11,-36.6 L-13,-39.6 Q-15.6,-40.4 -15.9,-43Z'),
    'quiff': hair('M-16.4,-41 Q-18.4,-58 -10,-62 Q-5,-73 9,-70.4 Q19.6,-67 14.4,-57.4 Q17.4,-50 16.4,-41 Q14.4,-47 11,-51.6 Q1,-55.6 -6.6,-52 Q-12,-49 -13,-41.6Z',
        on_back='M-16.4,-42 Q-18.4,-58 -12,-62 Q-7,-72 4,-69 Q17,-66 14.4,-57.4 Q17,-52 16.2,-47.4 ' + NAPE,
        lines='M-9,-60 Q-1,-65 9.4,-61 M-6,-54 Q-10,-50 -10,-44 M0,-55 Q-2,-49 -1.6,-43 M6.6,-55 Q7.6,-51 7,-48'),
    'hawk': hair('M-8,-57 L-10.6,-66 L-4.4,-64 L-3,-72.4 L2.6,-66 L8,-71 L9.6,-58 Q1,-62 -8,-57Z',
        on_back='M-8.6,-36 L-9.6,-46 L-6.6,-52 L-8,-62 L-3,-64 L-1,-72.4 L3,-64 L7,-62 L3.6,-52 L4.6,-46 L2.6,-36 L0,-38.6 L-3,-33.6 L-6,-38.6Z', lines='M-2,-62 Q-4,-52 -3,-43', light='M-4.6,-62.4 L-5.4,-57'),
    'afro': hair('M-15,-37 Q-27,-42 -23,-55 Q-18,-71.6 0,-71.6 Q18,-71.6 23,-55 Q27,-42 15.4,-37 Q16,-45 11.6,-50 Q2,-54.6 -7.6,-51 Q-12.6,-47 -13,-39Z',
        on_back='M-15,-36 Q-27,-42 -23,-55 Q-18,-71.6 0,-71.6 Q18,-71.6 23,-55 Q27,-42 15,-36 Q11.6,-33 8,-35.6 Q4.6,-32 1,-35 Q-3,-31.6 -6.6,-35 Q-11,-32.6 -15,-36Z', light='M-15,-58 Q-10,-66 -2,-67',
        lines=CURLS + ' M8,-61 q2.4,-3.4 5,-.4 M12.6,-51 q2.4,-3.4 5,-.4 M-18.6,-49 q2.4,-3.4 4.8,-.4 M9,-42 q2.4,-3.2 4.8,-.4'),
    'braid': hair(CAP + 'Q14,-48 11,-50.6 Q5,-50 2.6,-55.6 Q-3,-47.6 -12.6,-46.6 L-13,-41.6 Q-14.8,-41.4 -16.4,-41Z',
        behind='M13,-46 Q22,-46 20.6,-40 Q23.4,-36.4 20.4,-32.6 Q22.4,-28.6 19.4,-25.6 Q20.6,-20 16.6,-16.6 Q13,-20 14,-25 Q11.6,-28.6 14,-32.6 Q11,-37 13.4,-41Z',
        on_back=BACK + '|M-8.6,-46 Q-12.6,-41 -8.6,-37 Q-12,-32 -8,-28.6 Q-10.4,-24 -7,-21.6 Q-7.6,-16.6 -4,-13.6 Q-.4,-16.6 -1,-21.6 Q2.4,-24 0,-28.6 Q4,-32 .6,-37 Q4.6,-41 .6,-46Z',
        lines=PARTING + ' M-8.4,-37 Q-5,-33.6 .4,-37 M-7.8,-28.6 Q-5,-25.6 -.2,-28.6 M-11,-51 Q-12,-47 -9,-43 M6,-53 Q6,-48 2,-43', ribbon='#ffd257', ties=((17, -21.4),), ties_back=((-4, -20.6),)),
    'waves': hair(CAP + 'Q14.6,-44 12.4,-48 Q9,-53 3,-54 Q-3,-46.6 -11.4,-47 Q-12.6,-43 -13,-40 Q-15,-40 -16.4,-41Z',
        behind='M-16.6,-44 Q-22.4,-39 -18.6,-34 Q-22,-28.6 -17,-24.6 Q-10,-22.6 -8,-27 Q0,-24 8,-27 Q11,-22.6 17.6,-24.6 Q22,-29 18.8,-34 Q22.4,-39 16.6,-44Z',
        on_back=CAP + 'Q22.4,-38 18.6,-33.6 Q21,-27 15,-24.4 Q10,-22 6,-25 Q0,-21.6 -6,-25 Q-10,-22 -15,-24.4 Q-21,-27 -18.6,-33.6 Q-22.4,-38 -16.4,-41Z', lines=PARTING,
        falls='M-16,-38 Q-18,-34 -15.4,-31 Q-17.4,-28 -14,-26 M16,-38 Q18,-34 15.4,-31 Q17.4,-28 14,-26', ribbon='#ffd98a'),
    'bald': bald, 'none': none,}


# --- things: (on the body, on the head, behind everything) ---

def on_head(front, back=None):
    return lambda look, behind: ('', front if not behind else front if back is None else back)


def on_body(front, back=''):
    return lambda look, behind: (front if not behind else back, '')


NURSE_CAP = (path('M-9.6,-57.4 Q-9.4,-66.6 -5,-67.6 Q1,-69.6 7,-67.6 Q11.6,-66.4 11.6,-57.4 Q1,-61.4 -9.6,-57.4Z', '#ffffff', width=1.5)
    + path('M1,-67 v5.6 M-1.8,-64.2 h5.6', stroke=RED, width=1.8))
MIRROR = (path('M-15.8,-50 Q0,-57.6 15.8,-50 L15.6,-47.4 Q0,-55 -15.7,-47.4Z', '#6b7fa8', width=1.1)
    + disc(4, -55.6, 4.4, '#eaf2fb', width=1.4) + disc(4, -55.6, 1.2, '#6b7fa8', 'none', 0))
PEAK = (path('M-16.2,-49.6 Q-17,-65 0,-65 Q17,-65 16.2,-50 Q2,-56 -16.2,-49.6Z', BLUE, width=1.5)
    + path('M2,-53.4 Q14,-53.4 22.4,-47.6 Q14,-46.6 6,-49 Q3,-50.6 2,-53.4Z', shade(BLUE, .82), width=1.4)
    + path('M-10,-58 Q-6,-62 0,-62', stroke='#ffffff', width=2, stroke_opacity=.6))
PEAK_BACK = path('M-16.4,-46 Q-17.6,-65 0,-65 Q17.6,-65 16.4,-46 Q0,-51 -16.4,-46Z', BLUE, width=1.5)
BAND = 'M-15.9,-49 Q0,-57 15.9,-49 L15.7,-44 Q0,-52 -15.8,-44Z'

THINGS = {'cap_nurse': on_head(NURSE_CAP, path('M-10.4,-56.6 Q-10,-66.8 -5,-68 Q0,-69.8 5,-68 Q10,-66.8 10.4,-56.6 Q0,-60.4 -10.4,-56.6Z', '#ffffff', width=1.5) + path('M-6.4,-60.6 Q0,-63 6.4,-60.6', stroke='#c9d0e2', width=1.4)),
    'cap_peak': on_head(PEAK, PEAK_BACK), 'mirror': on_head(MIRROR, path('M-16.2,-48 Q0,-52 16.2,-48', stroke='#6b7fa8', width=2.6)),
    'surgeon': on_head(path('M-16.6,-48.4 Q-17.6,-66 0,-66 Q17.6,-66 16.6,-48.4 Q0,-54.6 -16.6,-48.4Z', '#8fd8c0', width=1.5)
        + path('M-13.8,-37.6 Q2,-40.6 14.8,-37.6 Q15,-28.6 2,-27.4 Q-11.6,-28.4 -13.8,-37.6Z', '#d6f3ea', width=1.3),
        path('M-16.8,-42 Q-17.6,-66 0,-66 Q17.6,-66 16.8,-42 Q0,-48 -16.8,-42Z', '#8fd8c0', width=1.5)),
    'stethoscope': on_body(path('M-4,-29.4 Q-4.4,-19 .6,-17.6 M7.6,-28.8 Q9.6,-22 5,-18.4', stroke='#5b6fb5', width=1.9)
        + disc(.9, -16.4, 2.1, '#d7dcf2', width=1.1), path('M-6,-29 Q0,-25.6 6,-29', stroke='#5b6fb5', width=1.9)),
    'glasses': on_head(disc(-2.6, -41, 4.6, '#dff0ff', width=1.5, fill_opacity=.45)
        + disc(8.8, -41, 4.3, '#dff0ff', width=1.5, fill_opacity=.45) + path('M2,-41.6 H4.4 M-7.4,-42 L-14,-43.4', width=1.5), ''),
    'beard': lambda look, back: ('',
        '' if back
        else path('M-13.6,-38 Q-13,-24 2,-23.4 Q15.4,-25 15,-38 Q11,-35 7,-36.4 Q3,-38 -.6,-36.4 Q-7,-33 -13.6,-38Z', look.hair, width=1.4)
        + path('M.4,-32 Q3,-30 6,-32', stroke='#fff3e4', width=1.7)),
    'moustache': lambda look, back: ('',
        '' if back else path('M3,-36.4 Q-2,-38.4 -5.4,-33.6 Q0,-32.6 3,-34.6 Q6.6,-32.6 11,-34.2 Q8,-38.4 3,-36.4Z', look.hair, width=1.2)),
    'goatee': lambda look, back: ('',
        '' if back else path('M-1.4,-31.2 Q3,-28.6 7.4,-31.2 Q7.6,-25 3,-24 Q-1.4,-25 -1.4,-31.2Z', look.hair, width=1.2)),
    'stubble': lambda look, back: ('',
        '' if back else path('M-12.4,-37 Q-12,-28 2,-27.6 Q13.6,-28 14.2,-37 Q10,-33 7.4,-36.4 Q3,-37.6 -1,-36.4 Q-6,-32 -12.4,-37Z',
            shade(look.hair, 1.1), 'none', 0, fill_opacity=.3)),
    'freckles': on_head(''.join(disc(x, y, .8, '#b8683c', 'none', 0)
            for x, y in ((-8.4, -37.4), (-5.6, -36.2), (-7.2, -34.6), (-3.6, -37.4), (10, -37.4), (12.4, -36.4), (11, -34.8))), ''),
    'wrinkles': lambda look, back: ('',
        '' if back else path('M-2.4,-50.2 Q3,-51.4 8.6,-50 M-8.6,-36.4 q-1.4,1.8 -.4,3.4 M-8.4,-42.8 l-2.2,-1.2 M-8.6,-40.4 l-2.4,.4',
            stroke=shade(look.skin, .68), width=1.1)),
    'rosy': on_head(oval(-7, -35.6, 3.6, 2.6, '#f2707f', 'none', 0, fill_opacity=.6) + oval(12, -35.6, 2.8, 2.6, '#f2707f', 'none', 0, fill_opacity=.6), ''),
    'lashes': on_head(path('M-4.8,-41.2 l-2.2,.1 M-4.6,-42.6 l-1.9,-.6 M10.3,-41.2 l2.1,.1 M10.1,-42.6 l1.8,-.6', width=1), ''),
    'earrings': on_head(disc(-14.4, -35.8, 2, GOLD, width=1), ''),
    'square': on_head(plate(-7.6, -45, 10, 8.4, 2, '#eaf4ff', RED, 1.7, fill_opacity=.45) + plate(4.8, -45, 9, 8.4, 2, '#eaf4ff', RED, 1.7, fill_opacity=.45)
        + path('M2.4,-42 H4.8 M-7.6,-42.4 L-14,-43.4', stroke=RED, width=1.7), ''),
    'sunglasses': on_head(path('M-8,-45 H13.6 L13,-39.6 Q9,-35.8 5.4,-40 L4,-42.6 H1.8 L.6,-40 Q-4,-35.4 -7.6,-39.6Z', '#3a3653', width=1.3)
        + path('M-5.4,-43 L-3.2,-40.4 M7.6,-43 L9.4,-40.8', stroke='#ffffff', width=1.2, stroke_opacity=.7) + path('M-8,-44 L-14,-44', width=1.6), ''),
    'bowtie': on_body(path('M2.8,-25.6 L-3,-28.6 V-22.6Z M2.8,-25.6 L8.4,-28.6 V-22.6Z', BLUE, width=1.1) + disc(2.8, -25.6, 1.4, BLUE, width=1)),
    'hairband': on_head(path('M-15.6,-50 Q-10,-63 0,-63 Q10,-63 15.6,-50 L13.6,-48.6 Q9,-59 0,-59 Q-9,-59 -13.6,-48.6Z', GOLD, width=1.2)),
    'donkey': on_head(path('M-12,-58 Q-20,-76 -11,-80 Q-4,-74 -5,-61Z M12,-58 Q20,-76 11,-80 Q4,-74 5,-61Z', '#b9a594', width=1.5)
        + path('M-11,-63 Q-14,-72 -11,-76 M11,-63 Q14,-72 11,-76', stroke='#f5b8c0', width=2.6)),
    'lips': on_head(path('M-3.4,-33.6 Q-.4,-38.4 3,-35.8 Q6.4,-38.4 9.8,-33.6 Q6.4,-28.4 3,-28.6 Q-.4,-28.4 -3.4,-33.6Z', RED, width=1.3)
        + path('M-3,-33.4 Q3,-31.6 9.4,-33.4', width=1.2), ''),
    'gnome': on_head(path('M-16.4,-50 Q-10,-62 2,-82 Q12,-64 16.4,-50 Q0,-58 -16.4,-50Z', RED, width=1.5)
        + path('M-3,-68 Q-6,-62 -9,-58', stroke='#ffffff', width=2, stroke_opacity=.6)),
    'bunny': on_head(path('M-9,-59 Q-16,-84 -8,-86 Q-1,-82 -3,-62Z M9,-59 Q16,-84 8,-86 Q1,-82 3,-62Z', '#ffffff', width=1.5)
        + path('M-8.4,-64 Q-10.6,-78 -8,-81 M8.4,-64 Q10.6,-78 8,-81', stroke='#f5a8bc', width=2.8)),
    'cat': on_head(path('M-14.6,-54 L-14,-70 L-4,-62.4Z M14.6,-54 L14,-70 L4,-62.4Z', '#ffffff', width=1.5)
        + path('M-11.6,-58.6 L-11.6,-64.6 L-7.6,-61.6Z M11.6,-58.6 L11.6,-64.6 L7.6,-61.6Z', '#f5a8bc', 'none', 0)),
    'captain': on_head(path('M-16,-52 Q-21,-64 0,-66.4 Q21,-64 16,-52 Q0,-58 -16,-52Z', '#ffffff', width=1.5)
        + path('M-15.6,-54 Q0,-60.4 15.6,-54 L15,-49.4 Q0,-55.4 -15,-49.4Z', '#3a4a7c', width=1.3) + disc(2, -60, 2.4, GOLD, width=1.1)),
    'hood': on_head(path('M-17,-28 Q-21,-66 2,-70 Q20,-66 18,-28 Q12,-26 12,-34 Q15,-56 2,-57 Q-13,-56 -12.4,-34 Q-12,-26 -17,-28Z',
            '#4a4468', width=1.5), path('M-17,-27 Q-21,-66 0,-70 Q21,-66 17,-27 Q0,-22 -17,-27Z', '#4a4468', width=1.5)),
    'cape': lambda look, back: ('', '') if not back
    else (path('M-8.4,-28.6 Q0,-25 8.4,-28.6 Q13,-14 15,-3.4 Q7,-6 0,-3 Q-8,-6 -15,-3.4 Q-13,-14 -8.4,-28.6Z', GOLD, width=1.5), ''),
    'trim': on_body(path('M-11,-9.6 Q0,-5.6 11,-9.6', stroke=GOLD, width=2.4) + disc(-5, -21, 2.3, GOLD, width=1),
        path('M-11,-9.6 Q0,-5.6 11,-9.6', stroke=GOLD, width=2.4)),
    'scarf': on_body(path('M-9.4,-28.6 Q0,-22.6 9.4,-28.6 L9,-24.4 Q0,-19.6 -9,-24.4Z', RED, width=1.3)
        + path('M3,-23 L7,-23.4 L8.4,-14 L4.4,-13.4Z', shade(RED, .88), width=1.2),
        path('M-9.4,-28.6 Q0,-23.6 9.4,-28.6 L9,-24.4 Q0,-20 -9,-24.4Z', RED, width=1.3)),
    'collar': on_body(path('M-8.6,-30 Q0,-25 8.6,-30 L8.8,-23.6 Q0,-19 -8.8,-23.6Z', '#ffffff', width=1.4)
        + path('M-7.6,-26 Q0,-21.8 8,-26', stroke='#b9c3d8', width=1.2),
        path('M-8.6,-30 Q0,-26 8.6,-30 L8.8,-23.6 Q0,-20 -8.8,-23.6Z', '#ffffff', width=1.4)),
    'plaster': on_body(plate(-10.4, -21, 17, 4.4, 2.2, '#ffffff', width=1.1) + path('M-8,-27 L2,-19', stroke='#ffffff', width=2.2)),
    'thermometer': on_head(path('M5.6,-33 L17.4,-28.8', width=4.6) + path('M5.6,-33 L17.4,-28.8', stroke='#ffffff', width=2.4)
        + path('M9,-31.7 L16.6,-29', stroke=RED, width=1.2) + disc(17.6, -28.6, 2.1, RED, width=1.2), ''),
    'bandage': on_head(path(BAND, '#ffffff', width=1.4) + path('M-8,-52.4 L-5.4,-47.4 M5,-53 L7.6,-48', stroke='#c8d0e0', width=1.1)
        + path('M9,-50.8 v4.4 M6.8,-48.6 h4.4', stroke=RED, width=1.6),
        path('M-16.2,-48 Q0,-53 16.2,-48 L16,-43 Q0,-48 -16,-43Z', '#ffffff', width=1.4)),
    'icebag': on_head(path('M-9,-58 Q-11,-66 0,-66.6 Q11,-66 9,-58 Q0,-54.6 -9,-58Z', '#a9dcf5', width=1.4)
        + path('M-2.6,-66.4 L-3.6,-71 H3.6 L2.6,-66.4Z', '#64b5f0', width=1.2) + path('M-5,-60 q2,-2.4 4.6,-2.4', stroke='#fff', width=1.6)),
    'rednose': on_head(disc(3.4, -37.6, 2.9, RED, width=1.2) + disc(2.7, -38.5, .8, '#fff', 'none', 0), ''),
    'longnose': on_head(path('M2,-39.6 L24,-42.6 Q26.6,-41 24.4,-39.4 L3,-35.8Z', '#f2c49a', width=1.3),
        path('M16,-37 L25,-40.4', width=4.4) + path('M16,-37 L25,-40.4', stroke='#f2c49a', width=2)),
    'heart': lambda look, back: ('' if back else glyph('💔', 1.4, -20.4, 18), ''),
    'tears': on_head(''.join(path(f'M{x},-37.6 Q{x - 3.2},-32 {x - .6},-30.4 Q{x + 2.4},-31.4 {x},-37.6Z', '#8fd4ff', width=1) for x in (-4.6, 11)), ''),
    'spots': on_head(''.join(disc(x, y, r, '#ef6f7a', '#c04a58', .7)
            for x, y, r in ((-9, -47, 1.7), (4, -48, 1.5), (13, -44, 1.3), (-10, -38.4, 1.4), (12, -38.6, 1.2), (-3, -30.8, 1.3),
                (9, -31.6, 1.2))), ''),
    'cheek': on_head(path('M6,-37 Q8,-40 13,-38.6 Q19,-36 17,-31 Q13,-27.4 8,-29Z', '#ff9c8f', width=1.3), ''),
    'hollow': on_head(path('M-5.6,-36.8 Q-2.6,-35 .4,-36.8 M5.8,-36.8 Q8.4,-35 11,-36.8', stroke='#8b6f9e', width=1.8), ''),
    'mummy': lambda look, back: (path('M-9,-25 Q0,-21 9.4,-25.4 M-9.8,-20 Q0,-17.6 10,-19 M-10.2,-15 Q0,-11.6 10.4,-15 M-4,-28 L6,-11',
            stroke='#b9b19c', width=1.4),
        path('M-15.6,-48 Q0,-55 15.6,-47 M-15.4,-53 Q-2,-57 13,-55 M-9,-59 L6,-60', stroke='#b9b19c', width=1.4)
        + ('' if back else path('M-14,-33 Q0,-28.8 14,-33.4', stroke='#b9b19c', width=1.4))),
    'antennae': on_head(path('M-5,-60 L-9,-70 M5,-60 L9,-70', width=2.2) + disc(-9.4, -71, 3, GREEN, width=1.3)
        + disc(9.4, -71, 3, GREEN, width=1.3)),
    'patch': on_head(path('M-16,-48 L14,-38', width=1.5) + oval(-2.6, -41.4, 4.4, 4.6, '#3a3653', OUTLINE, 1.2),
        path('M-15,-44 L15,-48', width=1.6)),
    'bandana': on_head(path('M-16,-46.6 Q0,-56.4 16,-47 L15.9,-51.6 Q0,-61 -15.8,-51.4Z', RED, width=1.4),
        path('M-16,-46.6 Q0,-50.4 16,-47 L15.9,-51.6 Q0,-55 -15.8,-51.4Z', RED, width=1.4)
        + path('M-2,-50 L-9,-40 L-4,-41 L-2,-37 L2,-49Z', RED, width=1.2)),
    'horn': on_head(polygon([(1, -60), (9, -61.4), (9.6, -75)], GOLD, width=1.4)
        + path('M3.4,-63 L8.6,-64.6 M5.4,-67.4 L9,-68.6', stroke='#c98f2c', width=1.2)),
    'nightcap': on_head(path('M-15.6,-51 Q-12,-66 4,-68 Q17,-69 24,-58 Q19,-61 14,-60 L15.4,-51 Q0,-58 -15.6,-51Z', BLUE, width=1.5)
        + disc(24, -56, 3.2, '#ffffff', width=1.3) + path('M-14.6,-50.6 Q0,-57.6 15,-50.6', stroke='#ffffff', width=3.4)),
    'turban': on_head(path('M-16.4,-49 Q-18,-67 0,-67.6 Q18,-67 16.4,-49 Q0,-56 -16.4,-49Z', '#ffffff', width=1.5)
        + path('M-15,-53 Q0,-66 14,-60 M-10,-63 Q4,-62 15.6,-52', stroke='#c8d0e0', width=1.4) + disc(3, -56.6, 2.6, RED, width=1.2)),
    'headphones': on_head(path('M-15.6,-44 Q-17,-64.6 0,-64.6 Q17,-64.6 15.6,-44', width=5)
        + path('M-15.6,-44 Q-17,-64.6 0,-64.6 Q17,-64.6 15.6,-44', stroke=ORANGE, width=2.6)
        + oval(-15.6, -41.6, 3.6, 5.4, ORANGE, OUTLINE, 1.4) + oval(15.8, -41.6, 3, 5.2, ORANGE, OUTLINE, 1.4)),
    'crown': on_head(path('M-10,-56 L-12,-68 L-5.6,-62.4 L0,-71 L5.6,-62.4 L12,-68 L10,-56 Q0,-60 -10,-56Z', GOLD, width=1.5)
        + disc(0, -61.6, 1.7, RED, width=.9)),
    'chef': on_head(path('M-10,-56 L-10.6,-62 Q-18,-64 -14.6,-70 Q-11,-75 -5.6,-72.6 Q0,-78 6,-72.6 Q12,-75 15,-69.6 Q17.6,-64 10.6,-62 L10,-56 Q0,-59.6 -10,-56Z',
            '#ffffff', width=1.5)),
    'visor': on_head(path('M-14.8,-45.4 Q0,-49.4 15.4,-45.4 L15,-37.6 Q2,-40 -14,-37.6Z', '#64c7f0', width=1.4, fill_opacity=.9)
        + path('M-9,-45 L-11,-40 M-5,-45.8 L-7,-40.6', stroke='#fff', width=1.6), path('M-16,-44 Q0,-47 16,-44', stroke='#3a3653', width=3)),
    'mask': on_head(path('M-15.4,-46 Q0,-50 15.8,-46 L15.4,-37 Q10,-35.4 8.4,-35.4 Q3,-38 -2.6,-35.4 Q-9,-35 -14.6,-37Z M-5.4,-41 a2.8,3.2 0 1,0 5.6,0 a2.8,3.2 0 1,0 -5.6,0Z M5.8,-41 a2.6,3.2 0 1,0 5.2,0 a2.6,3.2 0 1,0 -5.2,0Z',
            RED, width=1.2, fill_rule='evenodd'), path('M-16,-44 Q0,-47 16,-44', stroke=RED, width=3.4)),}


# Glyphs in place of a head that need another size than most: size, how high the middle, how much higher the face.
HEADS = {'💣': (48, 47, -1), '🟡': (36, 45, 0), '📺': (46, 47, 0), '🎈': (58, 48, 14), '🍭': (54, 46, 10), '🔋': (44, 48, 2), '🧩': (46, 46, 2),
    '🫧': (48, 46, 3), '⚪': (34, 44, 0), '🍩': (40, 45, 0), '💎': (44, 45, 1), '🫑': (42, 45, -2)}
# What hides the front of those that have one.
BACKS = {'📺': plate(-18.8, -57.6, 39.2, 26.6, 6, '#c47a4c', width=1.4) + path('M-12,-51 H4 M-12,-46.4 H4 M-12,-41.8 H4', stroke='#8a5236', width=1.8) + disc(11, -39.4, 2.2, '#4a4768', width=1),
    '⏰': disc(0, -45, 12.2, shade(RED, .9), width=1.4) + disc(0, -45, 2.2, GOLD, width=1.1) + oval(-5, -45, 3.4, 2.2, GOLD, OUTLINE, 1.1) + oval(5, -45, 3.4, 2.2, GOLD, OUTLINE, 1.1)}


IN_ANY_COLOUR = 'square', 'gnome', 'nightcap', 'scarf', 'bandana'


def thing(name):
    """One of THINGS, or a glyph: `hat:` on the head, `over:` floating above it, `chest:` on the body, `behind:` at the back."""
    kind, _, character = name.partition(':')
    if not character:
        own = THINGS[name]
        return (lambda look, back: tuple(dyed(part, look.dye) if look.dye else part for part in own(look, back))) if name in IN_ANY_COLOUR else own
    if kind == 'hat':
        return on_head(glyph(character, 0, -65, 23))
    if kind == 'over':
        return on_head(glyph(character, 15.5, -62, 16))
    if kind == 'chest':
        return on_body(glyph(character, 1.6, -18, 13))
    return lambda look, back: ('', '', glyph(character, -15, -24, 22)) if not back else (glyph(character, 0, -18, 22), '')


# --- what the near hand holds: drawn around the palm at (0, 0), upright ---


def broom():
    """Held near its end: a longer handle would stand before the face."""
    return (path('M0,-9 L0,17', width=4.6) + path('M0,-9 L0,17', stroke='#c98d55', width=2.2)
        + path('M-4,13 H4 L7.6,24 Q0,26.4 -7.6,24Z', GOLD, width=1.4)
        + path('M-2.6,18 L-3.6,23.6 M.4,18 V24 M3,18 L4.2,23.6', stroke='#c98f2c', width=1.1) + path('M-4,13.6 H4', stroke=RED, width=2.4))


def watering_can():
    return (path('M-1,-2 Q3,-8 8,-2', width=2.2) + path('M-2,0 H9 V9 H-2Z', GREEN, width=1.4) + path('M9,5 L17,-1.6', width=4.4)
        + path('M9,5 L17,-1.6', stroke=GREEN, width=2.2) + path('M15.4,-4 L19,.4', width=3.4))


def cup():
    return (path('M-.6,-5 H7 L6,4 H.6Z', '#ffffff', width=1.3) + path('M0,-1.6 H6.6', stroke=RED, width=2)
        + path('M4,-5 L5.4,-9.6', stroke=BLUE, width=1.5))


def clipboard():
    return (plate(-1, -9, 11, 14, 1.6, '#c98d55', width=1.3) + plate(.6, -6.8, 7.8, 10.4, .6, '#ffffff', 'none', 0)
        + path('M2,-4 h5 M2,-1.4 h5 M2,1.2 h3', stroke='#9fb4d6', width=1.1) + plate(2, -10.4, 5, 2.6, 1, '#d7dcea', width=1))


def syringe():
    return group(plate(-2.2, -11, 4.4, 10, 1, '#eaf6ff', width=1.2) + plate(-1.3, -6, 2.6, 4.6, .5, '#ef8fa6', 'none', 0)
        + path('M0,-11 V-17 M-3.4,-.6 H3.4 M0,-.6 V3 M-2.4,3 H2.4', width=1.3))


def scalpel():
    return (path('M0,2 L0,-6', width=3.4) + path('M0,2 L0,-6', stroke='#9fb4d6', width=1.5)
        + path('M-1.4,-6 L-1.4,-13 Q1.8,-10 1.8,-6Z', '#ffffff', width=1.1))


def scythe():
    """For the one visitor whom nobody invited."""
    return (path('M0,-34 L0,20', width=4.6) + path('M0,-34 L0,20', stroke='#8b6a5a', width=2.2)
        + path('M-2,-33 Q16,-40 27,-20 Q12,-29 -1,-25Z', '#dfe7f4', width=1.5))


def phone():
    return group(plate(-4, -10, 8.4, 13, 2, '#3a3653', width=1.4) + plate(-2.4, -8.2, 5.2, 8.8, .6, '#a6ecff', 'none', 0), transform='rotate(-14)')


def watch():
    """On a chain, and large enough to be read by whoever looks on."""
    return path('M0,2 Q-6,10 -10,6', stroke=GOLD, width=1.6) + disc(1, -5, 6, GOLD, width=1.4) + disc(1, -5, 4, '#ffffff', 'none', 0) + path('M1,-7.8 V-5 H3', width=1.3)


TOOLS = {f.__name__: f for f in (broom, phone, watch, watering_can, cup, clipboard, syringe, scalpel, scythe)}


def tool(name):
    """One of TOOLS, or any glyph."""
    return TOOLS[name]() if name in TOOLS else glyph(name, 4, -6, 20)
