"""The vans on the road before the hospital: this is the ambulance, films.py has those that bring films."""
from studio.easel import sheet
from studio.ink import BLUE, METAL, OUTLINE, RED, disc, glyph, oval, plate
from studio.iso import Space


# --- the ambulance, the advertising car ---

def van(colour, sign, light=''):
    """A van that drives to the lower right along the road."""
    s = Space(76, 98)
    wheels = ''.join(
        oval(round(x, 1), round(y - 5, 1), 7, 8.6, '#4a4768', OUTLINE, 2)
        + oval(round(x, 1), round(y - 5, 1), 2.8, 3.6, METAL, OUTLINE, 1.2) for x, y in (s.at(.1, .9), s.at(.1, 3.6)))
    return (s.shadow(-.1, -.2, 2.6, 5) + s.box(.1, .1, 2.2, 4.6, 8, 26, colour) + s.box(.3, 1, 1.8, 3.5, 26, 42, '#ffffff')
        + s.on_left(.3, 4.4, 40, plate(2, 2, 24, 11, 2, '#bfe6f5', width=1.3) + plate(30, 2, 22, 11, 2, '#bfe6f5', width=1.3))
        + s.on_right(.3, 1, 40, plate(3, 2, 23, 11, 2, '#bfe6f5', width=1.3)) + s.on_left(.1, 4.6, 24, glyph(sign, 40, 8, 17))
        + s.on_right(.1, .1, 20, disc(5, 4, 2.6, '#fff3b0', width=1.2) + disc(29, 4, 2.6, '#fff3b0', width=1.2)) + wheels
        + (s.box(1, 2.4, .6, .6, 42, 48, light) if light else ''))


sheet('images/ambulance', lambda: [(f'ambulance_{i + 1:04}', 144, 114, van('#ffffff', '❤️', (RED, BLUE)[i // 2 % 2])) for i in range(8)])
