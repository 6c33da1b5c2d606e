"""What has leaves in summer: now its branches are bare, and snow lies on them. It stands with its foot at (0, 0), as in studio/green.py."""
from snow import LINE, WHITE
from studio import green
from studio.green import shadow
from studio.ink import OUTLINE, mix, path, shade

RIME = '#cfdcec'                # the snow's side that is away from the sun


def branches(limbs, bark):
    """Each limb is a path and its width, the far ones first; snow lies on what isn't steep: the part of the path that is named last."""
    line = mix(OUTLINE, bark, .2)
    wood = ''.join(path(d, stroke=line, width=wide + 2) for d, wide, _ in limbs) + ''.join(path(d, stroke=bark, width=wide) for d, wide, _ in limbs)
    wood += ''.join(path(d, stroke=shade(bark, 1.3), width=wide * .3, transform=f'translate({wide * .2:.1f},0)') for d, wide, _ in limbs if wide > 3)
    lying = [(d, max(2.8, wide * .95), wide) for _, wide, d in limbs if d]
    return (wood + ''.join(path(d, stroke=mix(OUTLINE, RIME, .55), width=thick + 1.6, transform=f'translate(0,{-wide * .5 - .6:.1f})') for d, thick, wide in lying)
        + ''.join(path(d, stroke=WHITE, width=thick, transform=f'translate(0,{-wide * .5 - .8:.1f})') for d, thick, wide in lying))


def oak(bark):
    """Broad, with a cushion of snow in each fork."""
    limbs = (('M7,-37 Q15,-47 13,-61', 2.2, ''), ('M-8,-37 Q-13,-48 -9,-62', 2.2, ''), ('M-17,-39 Q-25,-44 -27,-54', 2, ''), ('M18,-40 Q26,-45 27,-55', 2, ''),
        ('M0,-30 Q-3,-46 2,-56 L1,-70', 3, ''), ('M1,-50 Q6,-56 7,-66', 1.8, ''), ('M0,-46 Q-5,-52 -5,-58', 1.8, ''),
        ('M0,-20 Q-5,-33 -17,-38 Q-26,-40 -31,-37', 3.4, 'M-9,-34 Q-18,-40 -30,-37.6'), ('M0,-22 Q6,-33 17,-39 Q26,-41 32,-38', 3.4, 'M8,-34 Q18,-41 31,-38.6'),
        ('M-12,-36 Q-19,-47 -19,-58', 2, ''), ('M12,-37 Q21,-47 20,-58', 2, ''), ('M2,-24 Q12,-27 20,-26', 2.4, 'M8,-26.4 L19,-26.4'),
        ('M-1,-18 Q-11,-24 -19,-23', 2.4, 'M-8,-22.4 L-18,-23.4'), ('M0,0 Q1.4,-12 0,-30', 7, ''))
    caps = ''.join(path(f'M{x - r},{y + r * .5:.1f} Q{x - r},{y - r * .9:.1f} {x},{y - r * .9:.1f} Q{x + r},{y - r * .9:.1f} {x + r},{y + r * .5:.1f} Q{x},{y + r * .1:.1f} {x - r},{y + r * .5:.1f}Z',
        WHITE, mix(OUTLINE, RIME, .55), .9) for x, y, r in ((0, -34, 5), (-19, -58, 3), (20, -58, 3), (1, -70, 3.2), (-9, -62, 2.8), (13, -61, 2.8), (-27, -54, 2.6), (27, -55, 2.6)))
    return shadow(24) + branches(limbs, bark) + caps


def birch(bark):
    """White itself, and slender: its thin dark twigs reach up."""
    twigs = (('M0,-30 Q-3,-43 -13,-50 L-18,-59', 1.8, 'M-5,-43 L-13,-49.4'), ('M-7,-46 L-7,-58', 1.3, ''), ('M1,-38 Q4,-50 13,-56 L17,-66', 1.8, 'M5,-50 L12,-55.4'), ('M7,-52 L8,-64', 1.3, ''),
        ('M0,-50 Q-2,-60 -8,-66 L-10,-74', 1.6, 'M-3,-61 L-8,-65.6'), ('M1,-57 Q3,-66 7,-71 L8,-78', 1.5, 'M3,-67 L7,-70.6'), ('M1,-58 Q1,-70 -.6,-84', 1.8, ''),
        ('M0,-25 Q5,-32 12,-34 L17,-40', 1.6, 'M5,-31.6 L12,-34'), ('M-12,-50 L-20,-51', 1.2, ''), ('M12,-56 L20,-57', 1.2, ''))
    marks = ''.join(path(f'M{x},{y} h{w}', stroke='#5d5a70', width=1.5) for x, y, w in ((-2, -7, 2.4), (.4, -14, 2), (-1.6, -22, 2), (.6, -30, 1.6), (-1, -42, 1.6)))
    trunk = path('M-3,1 Q-1,-26 .2,-62 H2 Q2.4,-26 3,1 Q0,2.2 -3,1Z', '#f7f3ea', mix(OUTLINE, bark, .2), 1.3)
    return shadow(14) + branches(twigs, bark) + trunk + marks


def willow(bark):
    """Its bare twigs are as yellow as straw, and hang down all around."""
    straw = '#d3b069'
    hanging = ''.join(f'M{x * .42:.1f},-56 Q{x:.1f},{-64 + abs(x) * .5:.1f} {x:.1f},{-low} ' for x, low in ((-29, 15), (-24, 8), (-18, 12), (-12, 19), (-6, 24), (6, 24), (12, 18), (18, 11), (24, 8), (29, 16)))
    limbs = (('M0,-22 Q-5,-40 -13,-52', 3.4, ''), ('M0,-22 Q5,-40 13,-52', 3.4, ''), ('M0,-24 L0,-58', 3, ''), ('M0,0 Q-1,-14 0,-28', 7.4, ''))
    crown = 'M-21,-51 Q-21,-60 -12,-61 Q-8,-70 1,-67 Q10,-70 13,-61 Q21,-60 21,-51 Q16,-54 12,-50 Q7,-56 2,-51 Q-3,-56 -8,-50 Q-14,-55 -21,-51Z'
    return (shadow(24) + path(hanging, stroke=mix(OUTLINE, straw, .3), width=3) + branches(limbs, bark) + path(hanging, stroke=straw, width=1.5)
        + path(crown, WHITE, LINE, 1.2))


def bush(colour):
    """It keeps its leaves."""
    return green.bush(colour) + path('M-13,-10.4 Q-11,-16 -7,-17 Q-3,-21.6 1,-19 Q8,-22.4 12,-16 Q17,-13.6 17.4,-9.6 Q14,-7.6 11.4,-11 Q8,-8 4.6,-12 Q1,-8 -2.4,-11.6 Q-6,-7.4 -8.4,-10.6 Q-11,-8.4 -13,-10.4Z', WHITE, LINE, 1.1)
