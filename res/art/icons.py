"""The small pictures that stand for a word: money, time, ranks, actions. 48 by 48 points, used at any size below."""
from people import look_of
from studio.easel import picture
from studio.figure import Pose, figure
from studio.ink import (BLUE, GOLD, GREEN, ORANGE, OUTLINE, PINK, RED, VIOLET, disc, fall, glyph, group, oval, path, plate, polygon, shade,
    star_points, words)


def coin(x=24, y=24, r=20):
    """Money of the hospital: a cross is struck into it."""
    s = r / 20
    cross = 'M-4,-10 H4 V-4 H10 V4 H4 V10 H-4 V4 H-10 V-4 H-4Z'
    return (fall('gold', '#ffe48c', GOLD, '#f5b93c') + disc(x, y + 1.6 * s, r, '#d08f22', width=2 * s)
        + disc(x, y - .6 * s, r, 'url(#gold)', width=2 * s) + disc(x, y - .6 * s, r * .72, '#ffcf4d', '#e0a12c', 1.8 * s)
        + f'<g transform="translate({x},{y - .6 * s}) scale({s * .86})">' + path(cross, '#d9921f', 'none', 0, transform='translate(0,1.6)')
        + path(cross, '#fff3bf', 'none', 0) + '</g>'
        + path(f'M{x - 13 * s},{y - 9 * s} Q{x - 8 * s},{y - 16 * s} {x},{y - 16.6 * s}', stroke='#fff', width=2.6 * s))


def gem(colour='#64c7f0'):
    top, low = '#ffffff', shade(colour, .78)
    return (polygon([(5, 18), (14, 6), (34, 6), (43, 18), (24, 43)], colour, 'none', 0)
        + polygon([(14, 6), (34, 6), (31, 18), (17, 18)], shade(colour, 1.55), 'none', 0)
        + polygon([(5, 18), (14, 6), (17, 18)], shade(colour, 1.3), 'none', 0)
        + polygon([(34, 6), (43, 18), (31, 18)], shade(colour, .92), 'none', 0) + polygon([(31, 18), (43, 18), (24, 43)], low, 'none', 0)
        + polygon([(5, 18), (17, 18), (24, 43)], shade(colour, 1.15), 'none', 0)
        + path('M5,18 H43 M14,6 L17,18 L24,43 L31,18 L34,6', stroke=top, width=1.2, stroke_opacity=.7)
        + path('M5,18 L14,6 H34 L43,18 L24,43Z', width=2.2) + path('M12,15 L16.5,9.4', stroke=top, width=2.4))


def crystal(colour='#f58ac0'):
    return (polygon([(24, 3), (34, 16), (31, 41), (24, 45), (17, 41), (14, 16)], colour, 'none', 0)
        + polygon([(24, 3), (34, 16), (24, 21)], shade(colour, 1.25), 'none', 0)
        + polygon([(24, 3), (14, 16), (24, 21)], shade(colour, 1.6), 'none', 0)
        + polygon([(24, 21), (34, 16), (31, 41), (24, 45)], shade(colour, .82), 'none', 0)
        + path('M14,16 L24,21 L34,16 M24,21 V45', stroke='#fff', width=1.2, stroke_opacity=.7)
        + path('M24,3 L34,16 L31,41 L24,45 L17,41 L14,16Z', width=2.2)
        + polygon([(8, 27), (13, 33), (11.6, 43), (7, 43), (4, 34)], shade(colour, 1.3), width=1.8)
        + polygon([(40, 24), (45, 32), (42, 43), (37, 43), (35.6, 32)], shade(colour, .95), width=1.8)
        + path('M19,16 L23,9.6', stroke='#fff', width=2.2))


def star(colour=GOLD, edge=OUTLINE):
    points = star_points(24, 25, 21, .53)
    return (fall('gold', shade(colour, 1.35), colour) + polygon(points, 'url(#gold)', edge, 2.4)
        + path('M24,10 L21,19 L12.5,20.4', stroke='#fff', width=2.4, stroke_opacity=.85))


def laurel():
    """Prestige: a cup of honour between two branches."""
    leaves = ''.join(
        f'<g transform="translate(24,25) rotate({turn}) translate(0,-18)">'
        + oval(0, 0, 3.6, 6.6, GREEN, OUTLINE, 1.5, transform='rotate(-28)') + '</g>' for turn in (-40, -68, -96, -124, -150))
    return ('<g transform="translate(2.4,2) scale(.9)">' + leaves + f'<g transform="translate(48,0) scale(-1,1)">{leaves}</g>'
        + polygon(star_points(24, 22, 12.6, .53), GOLD, width=2) + path('M19,42 Q24,46 29,42', stroke=RED, width=4.4)
        + path('M19,42 Q24,46 29,42', stroke='#fff', width=.9, stroke_opacity=.6) + '</g>')


def land_card(letter, colour):
    """A deed that opens new land: a piece of floor on a card."""
    return ('<g transform="rotate(-6 24 24)">' + plate(8, 4, 32, 41, 6, shade(colour, .72), width=2.2)
        + plate(8, 3, 32, 39, 6, colour, width=2.2) + plate(11.4, 6.4, 25.2, 32.2, 3.6, '#fffdf8', 'none', 0)
        + polygon([(24, 10), (35, 16), (24, 22), (13, 16)], shade(colour, 1.25), width=1.5)
        + polygon([(13, 16), (24, 22), (24, 26), (13, 20)], shade(colour, .78), width=1.5)
        + polygon([(35, 16), (24, 22), (24, 26), (35, 20)], shade(colour, .92), width=1.5)
        + words(24, 36.6, letter, 11, shade(colour, .66)) + '</g>')


def heart(colour=RED):
    d = 'M24,42 C8,30 4,22 4,16 C4,8 10,5 15,5 C19,5 22.4,7 24,11 C25.6,7 29,5 33,5 C38,5 44,8 44,16 C44,22 40,30 24,42Z'
    return (fall('red', shade(colour, 1.3), colour) + path(d, 'url(#red)', width=2.4)
        + path('M9.4,16 Q9.6,10.6 14.6,10', stroke='#fff', width=3))


def clock(face='#fffdf8', edge=ORANGE):
    return (disc(24, 25.5, 19.5, shade(edge, .75), width=2.2) + disc(24, 23.5, 19.5, edge, width=2.2)
        + disc(24, 23.5, 14.4, face, shade(edge, .7), 1.4) + path('M24,14.6 V24 L30.6,27.6', width=3.2) + disc(24, 24, 1.8, RED, 'none', 0)
        + ''.join(path('M24,11.4 v1.4', width=1.6, transform=f'rotate({a} 24 23.5)') for a in range(0, 360, 90)))


def book(colour):
    return (path('M8,10 Q8,5 13,5 H39 V37 H13 Q8,37 8,42Z', colour, width=2.2)
        + path('M39,37 V44 H13 Q8,44 8,40.4 Q8,37 13,37Z', '#fffdf8', width=2.2) + path('M15,40.6 H36', stroke='#cfc8d8', width=1.6)
        + path('M13.5,7 V36', stroke=shade(colour, .7), width=2) + path('M22,15 h8 M26,11 v8', stroke='#fff', width=3.4)
        + path('M19,26 H34 M19,30 H30', stroke=shade(colour, 1.5), width=1.8))


def arrow(colour, turn):
    d = 'M24,6 L42,25 H32 V42 H16 V25 H6Z'
    return (f'<g transform="rotate({turn} 24 24)">' + path(d, colour, width=2.4)
        + path('M13.6,21.4 L24,10.6', stroke='#fff', width=2.6, stroke_opacity=.7) + '</g>')


def chevron(turn):
    d = 'M30,9 L15,24 L30,39'
    return f'<g transform="rotate({turn} 24 24)">' + path(d, width=13) + path(d, stroke='#fffdf8', width=8) + '</g>'


def mark(d):
    """Drawn with a thick pen, to stand on a button."""
    return path(d, width=14) + path(d, stroke='#fffdf8', width=8.6)


def four_ways():
    """Something can be moved."""
    heads = ''.join(f'<g transform="rotate({turn} 24 24)">' + polygon([(24, 2), (33, 12.5), (15, 12.5)], BLUE, width=2.2) + '</g>' for turn in (0, 90, 180, 270))
    bars = 'M24,12 V36 M12,24 H36'
    return path(bars, width=10.4) + heads + path(bars, stroke=BLUE, width=6)


def lock(open_):
    hoop = 'M14,23 V14 Q14,5 24,5 Q34,5 34,14' + ('' if open_ else ' V23')
    return (path(hoop, width=8) + path(hoop, stroke='#d7dcea', width=4) + plate(7, 21.6, 34, 24, 7, '#e0a12c', width=2.2)
        + plate(7, 20, 34, 23, 7, GOLD, width=2.2) + path('M12,25 H36', stroke='#fff', width=2.4, stroke_opacity=.6)
        + disc(24, 30, 3.6, OUTLINE, 'none', 0) + path('M24,31 V37', width=3.6))


def envelope(open_):
    if open_:
        return (path('M5,20 L24,5 L43,20 V42 H5Z', '#e9d5b3', width=2.2) + plate(10, 11, 28, 24, 3, '#ffffff', width=1.8)
            + path('M15,17 H33 M15,22 H29', stroke=BLUE, width=2) + path('M5,20 L24,33 L43,20 V42 H5Z', '#fff3da', width=2.2))
    return (plate(4, 10, 40, 30, 5, '#fff3da', width=2.2) + path('M6,38 L19,25 M42,38 L29,25', stroke='#d9bd8d', width=1.8)
        + path('M5,12.4 L24,28.6 L43,12.4 Q42,10 39,10 H9 Q6,10 5,12.4Z', '#ffe3ae', width=2.2) + disc(24, 26.6, 4.6, RED, width=1.6))


def cross_sign(colour=RED):
    d = 'M17,5 H31 V17 H43 V31 H31 V43 H17 V31 H5 V17 H17Z'
    return (fall('red', shade(colour, 1.3), colour) + path(d, 'url(#red)', width=2.4)
        + path('M20.4,9.4 H27', stroke='#fff', width=2.8, stroke_opacity=.8))


def bust(model, mood='happy'):
    """A head with its shoulders."""
    return ('<clipPath id="bust"><path d="M-9,-9 H57 V30 Q50,46.6 24,46.6 Q-2,46.6 -9,30Z"/></clipPath>'
        + group(group(figure(look_of(model), Pose(mood=mood)), transform='translate(23.5,60) scale(.83)'), clip_path='url(#bust)'))


def medal(colour, ribbon):
    return (path('M14,3 L20,21 L27,21 L22,3Z', ribbon, width=2) + path('M34,3 L28,21 L21,21 L26,3Z', shade(ribbon, 1.3), width=2)
        + disc(24, 30.6, 13.6, shade(colour, .75), width=2) + disc(24, 29.4, 13.6, colour, width=2)
        + polygon(star_points(24, 29.8, 8, .5), shade(colour, 1.6), shade(colour, .7), 1.2))


def flask(colour):
    return (path('M19,5 H29 V18 L41,39 Q42,44 37,44 H11 Q6,44 7,39 L19,18Z', '#ffffff', width=2.3)
        + path('M14.6,28 H33.4 L39.4,39.4 Q40,42 36.6,42 H11.4 Q8,42 8.6,39.4Z', colour, 'none', 0) + path('M17,5 H31', width=4.6)
        + disc(20, 35, 2.4, '#fff', 'none', 0, fill_opacity=.8) + disc(27, 32, 1.7, '#fff', 'none', 0, fill_opacity=.8))


def handcuffs():
    """Two padded rings, and the chain between them."""
    chain = ''.join(oval(x, 18.8, 4, 2.7, 'none', edge, wide) for x in (20.6, 27.4) for edge, wide in ((OUTLINE, 4.2), ('#dfe6f2', 1.8)))
    rings = ''.join(
        disc(x, 29, 7.9, 'none', OUTLINE, 7.4) + disc(x, 29, 7.9, 'none', PINK, 4)
        + path(f'M{x - 8.4},27 Q{x - 7.4},23 {x - 4},21.6', stroke='#fff', width=1.6, stroke_opacity=.8)
        + f'<rect x="{x - 4}" y="15.4" width="8" height="7.6" rx="2" fill="#b9c4d8" stroke="{OUTLINE}" stroke-width="1.9"/>'
        for x in (12, 36))
    return chain + rings


OWN = {'coin': coin(), 'gem': gem(), 'crystal': crystal(), 'prestige': laurel(), 'star': star(), 'star_empty': star('#d5dbe8', '#8f90ab'),
    'card_a': land_card('A', BLUE), 'card_b': land_card('B', GOLD), 'card_c': land_card('C', VIOLET), 'heart': heart(),
    'heart_empty': heart('#cfd3e0'), 'clock': clock(), 'time': clock(edge=BLUE), 'book_doctor': book(BLUE), 'book_nurse': book(PINK),
    'book_cleaner': book(GREEN), 'book': book(ORANGE), 'arrow_up': arrow(GREEN, 0), 'arrow_down': arrow(RED, 180),
    'arrow_right': arrow(ORANGE, 90), 'arrow_left': arrow(ORANGE, -90), 'previous': chevron(0), 'next': chevron(180), 'yes': mark('M8,25 L19,37 L40,12'), 'no': mark('M11,11 L37,37 M37,11 L11,37'), 'up': mark('M24,40 V11 M10,24 L24,10 L38,24'), 'move': four_ways(),
    'lock': lock(False),
    'unlock': lock(True), 'mail': envelope(False), 'mail_read': envelope(True), 'cross': cross_sign(), 'doctor': bust(3001),
    'nurse': bust(4001), 'cleaner': bust(5001), 'patient': bust(300001, ''), 'medal_gold': medal(GOLD, RED),
    'medal_silver': medal('#cfd6e4', BLUE), 'medal_bronze': medal('#dd9a62', GREEN), 'research': flask('#b58cf0'), 'handcuffs': handcuffs()}
GLYPHS = {'hammer': '🔨', 'bell': '🔔', 'gift': '🎁', 'search': '🔍', 'ambulance': '🚑', 'pill': '💊', 'energy': '⚡', 'mood': '😊',
    'thirst': '🥤', 'warmth': '🌡️', 'trophy': '🏆', 'crown': '👑', 'shop': '🛒', 'home': '🏥', 'map': '🗺️', 'phone': '📱', 'music': '🎵',
    'sound': '🔊', 'language': '🌐', 'flag': '🚩', 'key': '🔑', 'ticket': '🎟️', 'film': '🎬', 'paint': '🎨', 'bin': '🗑️', 'box': '📦',
    'pencil': '✏️', 'hand': '👆', 'wave': '👋', 'thumb': '👍', 'clipboard': '📋', 'chart': '📊', 'news': '📰', 'shield': '🛡️', 'car': '🚗',
    'plant': '🪴', 'seat': '🪑', 'moon': '🌙', 'handshake': '🤝', 'warning': '⚠️', 'eye': '👁️', 'refresh': '🔄'}
for name, drawing in OWN.items():
    picture(f'kit/icon_{name}', 48, 48, drawing)
for name, character in GLYPHS.items():
    picture(f'kit/icon_{name}', 48, 48, glyph(character, 24, 24, 41))
