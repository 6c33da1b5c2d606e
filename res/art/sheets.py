"""Where somebody of the hospital stands whom the player has tapped: the sheet along the lower edge is a piece of its hall. On a wide screen
one sees more of it, to the left and to the right of what the sheet says."""
from scenery import framed_picture, indoors, thing, window
from staff_room import bunting
from studio.easel import picture
from studio.ink import OUTLINE, group, path, plate, tag
from village import framed

WIDE, HIGH, BOARDS = 300, 280, 210      # how far down the floor begins, on the sheet of that height


def hall():
    """All between its wall and its floor gets longer with the sheet."""
    high, floor = 200, BOARDS - 80
    edge = tag('clipPath', plate(1, 1, 94, high + 20, 18, '#ffffff', 'none', 0), id='edge')
    return (tag('defs', edge) + group(indoors(96, high, floor), clip_path='url(#edge)') + plate(1.4, 1.4, 93.2, high + 20, 18, 'none', OUTLINE, 2.4)
        + path('M18,4.6 H78', stroke='#ffffff', width=2.4, stroke_opacity=.8))


# What is nearest to the words is seen on every wide screen, the rest on a phone.
def left():
    return (framed_picture(216, 36, '🌻', '#e4f4fb', 66, 60) + window(78, 34, 104, 76) + bunting(0, 8, 296, 11) + thing(407, 132, 226, 1.1)
        + thing(415, 248, 226, 1.1))


def right():
    return (framed_picture(18, 36, '❤️', '#fff6ee', 66, 60) + window(118, 34, 104, 76) + bunting(4, 8, 296, 11) + thing(411, 170, 226, 1.35)
        + thing(415, 52, 226, 1.1))


picture('scenery/sheet', 96, 200, hall, (22, 30, 22, 120))
picture('scenery/sheet_left', WIDE, HIGH, left)
picture('scenery/sheet_right', WIDE, HIGH, right)


def face_card():
    """A window behind whoever is ill: nothing in it is darker than they are."""
    wide, high = 142, 180
    return framed(wide, high, 16, plate(0, 0, wide, high, 0, '#cfeaf7', 'none', 0) + window(22, 18, 98, 70) + plate(-5, 128, wide + 10, 80, 0, '#a8d9e6', width=1.6)
        + plate(-5, 122, wide + 10, 8, 0, '#ffffff', width=1.6))


picture('img/patient_card', 142, 180, face_card)
