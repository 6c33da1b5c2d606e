"""All rooms: their sheets, the same as small pictures of menus, and what the game is told of them (interior.py).

rooms_diagnosis.py, rooms_treatment.py and rooms_staff.py furnish them, one function for each room type.
"""
import finery
import floor_plans
from interior import ROOMS, listing, template
from rooms_diagnosis import (advanced_clinic, counselling, disinfection, general_practice, heart_station, laboratory, psychology,
    ultrasound, ward, x_ray)
from rooms_staff import intensive_care, lounge, reception, rescue_machine, study, toilet
from rooms_treatment import (acupuncture, biochem, cloning, electrotherapy, injection, makeover, operating, pharmacy, teleporter,
    wishing_well, witch_doctor)
from studio.easel import picture, sheet, text
from studio.ink import disc, fall, glyph, path, plate, shade
from walls import far_wall, floor, near_wall

for build in (general_practice, advanced_clinic, x_ray, ward, psychology, laboratory, heart_station, ultrasound, disinfection,
    counselling, pharmacy, injection, makeover, electrotherapy, operating, witch_doctor, acupuncture, biochem, teleporter, wishing_well,
    cloning, lounge, toilet, rescue_machine, study, intensive_care):
    build()
for number, (suffix, colour, glyphs) in enumerate((('_8th', 'coral', '🎈🔔'), ('_7th', 'violet', '🎠🔔'), ('_6th', 'mint', '🦜🔔'),
        ('_5th', 'rose', '🏰🔔'), ('_4th', 'aqua', '🎂🔔'), ('', 'orange', '🌷🔔'))):
    reception(94 + number, 'keshi_reception' + suffix, colour, glyphs)

SIGNS = {100: '🩺', 101: '🔎', 102: '🦴', 103: '🛏️', 104: '🛋️', 105: '🧪', 106: '🫀', 107: '👶', 108: '🧼', 109: '💬', 200: '💊', 201: '💉',
    202: '💄', 203: '⚡', 204: '✂️', 205: '🔮', 206: '🪡', 207: '☣️', 208: '🌀', 209: '🧞', 210: '🐑', 300: '☕', 302: '🚽', 303: '🚑', 304: '📚',
    305: '💓', **dict.fromkeys(range(94, 100), '🛎️')}


def whole(room):
    """The room while nobody is treated, in full colours: on a card, nobody stands in it."""
    shown = sorted(zip(room.orders(), room.pieces), key=lambda pair: pair[0])
    pieces = room.flat + room.mats + ''.join(piece.drawings[0] for _, piece in shown if piece.rest)
    if room.tiles == 4:
        return pieces
    return (floor(room.word) + far_wall(room.word, 'l') + far_wall(room.word, 'b') + pieces + near_wall(room.word, 'f')
        + near_wall(room.word, 'r'))


def menu_picture(room, width, height, drawing=None):
    zoom = min((width - 4) / room.width, (height - 4) / (room.height - 14))
    place = f'translate({(width - room.width * zoom) / 2:.1f},{(height - (room.height + 14) * zoom) / 2:.1f}) scale({zoom:.3f})'
    return f'<g transform="{place}">{drawing or whole(room)}</g>'


def sign(room_type, colour):
    return (fall('face', shade(colour, 1.35), colour) + disc(32, 33.6, 28, shade(colour, .7), width=2.4)
        + disc(32, 31, 28, 'url(#face)', width=2.4) + disc(32, 31, 21.5, '#fffdf8', shade(colour, .8), 1.4)
        + glyph(SIGNS[room_type], 32, 31, 29))


def line_plate(room_type, colour):
    """It points at the door, or the desk, before which so many wait as the game writes on it."""
    tip, edge = 'M26,23 L32,33 L38,23', shade(colour, .62)
    return (fall('plate', shade(colour, 1.12), shade(colour, .9)) + path(tip, shade(colour, .9), width=2.4)
        + plate(1.6, 1.6, 60.8, 23.4, 11, 'url(#plate)', width=2.2) + path('M27.6,24 H36.4', stroke=shade(colour, .9), width=3, stroke_linecap='butt')
        + disc(14, 13.3, 9.6, '#fffdf8', edge, 1.2) + glyph(SIGNS[room_type], 14, 13.3, 14.5))


for room in ROOMS:
    picture(f'img/build_{room.kind}', 150, 116, lambda room=room: menu_picture(room, 150, 116))
    picture(f'store/store_{room.kind}', 120, 110, lambda room=room: menu_picture(room, 120, 96))
    if room.kind == 94:
        picture('event/good_94', 200, 170, lambda room=room: menu_picture(room, 200, 156))
    if room.kind in SIGNS:
        picture(f'study/skill_{room.kind}', 120, 93, lambda room=room: menu_picture(room, 120, 93))
        picture(f'cdbar/cdicon_{room.kind}', 64, 64, lambda room=room: sign(room.kind, room.colour))
        picture(f'img/line_{room.kind}', 64, 35, lambda room=room: line_plate(room.kind, room.colour))
    sheet(room.cure_sheet, room.frames)
    if room.layout:
        text(f'ui/ui_building/{room.layout}.tmx', lambda room=room: template(room))
sheet('map/plans', lambda: [(f'plan_{room.kind}', floor_plans.WIDE, floor_plans.HIGH, floor_plans.plan(SIGNS[room.kind], room.colour))
    for room in ROOMS if room.tiles == floor_plans.TILES and room.kind in SIGNS])
text('room/rooms.txt', lambda: listing() + finery.listing())
