"""What one sees first: the pictures behind the login and while the game loads, the name of the game, and the buttons of the login."""
from dataclasses import replace
from math import cos, pi, radians, sin

from people import look_of
from studio import green
from studio.easel import picture, sheet
from studio.figure import Pose, figure, shadow
from studio.houses import awning, flag, flat_roof, foundation, walls
from studio.ink import (BLUE, GOLD, GREEN, GREY, LEAF, ORANGE, OUTLINE, PINK, RED, TEAL, disc, fall, glyph, mix, path, plate, polygon,
    shade, words)
from studio.iso import Space
from studio.lettering import name_of_game

WIDE, HIGH = 1440, 640          # wider than the smallest window; its middle is always seen


def cloud(x, y, size, alpha=1):
    d = 'M-46,14 Q-66,12 -58,-4 Q-56,-20 -36,-16 Q-28,-38 -2,-32 Q18,-44 34,-22 Q58,-26 60,-4 Q66,14 42,14Z'
    return (f'<g transform="translate({x},{y}) scale({size})" opacity="{alpha}">' + path(d, '#ffffff', 'none', 0)
        + path('M-46,14 Q-66,12 -58,-4 Q-52,6 -36,4 Q-10,12 20,4 Q44,8 60,-4 Q66,14 42,14Z', '#dcecf8', 'none', 0) + '</g>')


def sun(x, y, r, rays=12):
    beams = ''.join(
        path(f'M0,{-r * 1.22:.0f} L{-r * .16:.0f},{-r * 1.5:.0f} Q0,{-r * 1.66:.0f} {r * .16:.0f},{-r * 1.5:.0f}Z', GOLD, width=2,
            transform=f'rotate({i * 360 / rays})') for i in range(rays))
    return (f'<g transform="translate({x},{y})">{beams}' + disc(0, 0, r, GOLD, width=2.6)
        + path(f'M{-r * .62:.0f},{-r * .3:.0f} Q{-r * .4:.0f},{-r * .72:.0f} {r * .08:.0f},{-r * .74:.0f}', stroke='#ffffff', width=r / 9,
            stroke_opacity=.8) + '</g>')


class Sunlit(Space):
    """For walls in the morning: what the sun doesn't reach is warm as well."""

    def box(self, x, y, w, h, low, high, colour, top=None, shine=True):
        at = self.at
        return (polygon([at(x, y, low), at(x + w, y, low), at(x + w, y, high), at(x, y, high)], colour)
            + polygon([at(x, y, low), at(x, y + h, low), at(x, y + h, high), at(x, y, high)], mix(colour, '#dc8a78', .34)))


def window_boxes(s, x, y, w, z):
    """Flowers below the windows of a right side that is `w` tiles wide."""
    n = max(1, int(w * 16 // 26))
    return ''.join(s.on_right(x, y, z, plate(u - 9, 0, 18, 5, 1.5, '#d9a066', width=1.1)
            + ''.join(disc(u + v, -.6, 2.3, colour, width=.8) for v, colour in ((-6, PINK), (-2, '#ffffff'), (2, RED), (6, GOLD))))
        for u in (w * 16 / n * (i + .5) for i in range(n)))


def roof_garden(s, x, y, z):
    """Where whoever feels better sits in the sun."""
    px, py = s.at(x, y, z)
    slices = ''.join(path(f'M0,-34 L{a},-19 Q{(a + b) / 2},-15 {b},-19Z', colour, width=1.1)
        for a, b, colour in ((-19, -11, RED), (-11, -4, '#ffffff'), (-4, 4, RED), (4, 11, '#ffffff'), (11, 19, RED)))
    pots = ''.join(s.tube(x + i, y + j, 4, z, z + 7, '#e0a071') + green.at(*s.at(x + i, y + j, z + 6), green.bush(LEAF), .42) for i, j in ((-1.2, 1.3), (1.5, 1), (-1.3, -1)))
    return (f'<g transform="translate({px:.1f},{py:.1f})">' + path('M0,0 V-30', width=3.4) + path('M0,0 V-30', stroke='#ffffff', width=1.4) + slices + '</g>'
        + s.box(x + .5, y - .9, 1.1, .5, z + 2, z + 4, BLUE) + pots)


def landing_place(s, x, y, z):
    """For the helicopter."""
    px, py = s.at(x, y, z)
    ring = f'<ellipse cx="{px:.1f}" cy="{py:.1f}" rx="24" ry="12" fill="none" stroke="#ffffff" stroke-width="3.4"/>'
    return ring + s.on_top(x, y, z, path('M-6,-7 V7 M6,-7 V7 M-6,0 H6', stroke='#ffffff', width=3.6))


def hospital(px, py, zoom, top=None):
    """The player's dream: three floors, a red cross, flowers at the door. `top` is what flies from its roof."""
    s, lit = Space(0, 0), Sunlit(0, 0)
    cream, peach = '#fff6e4', '#ffe4c4'
    wing = lambda x, y, w, h, tall, roof, wall: foundation(s, (x, y, w, h)) + walls(lit, (x + .2, y + .2, w - .4, h - .4), tall, wall) + flat_roof(
        s, (x, y, w, h), tall, roof)
    main = (0, 0, 9, 7)
    body = (foundation(s, main) + walls(lit, (.2, .2, 8.6, 6.6), 44, peach)
        + s.box(0, 0, 9, 7, 44, 48, TEAL, shine=False) + walls(lit, (.2, .2, 8.6, 6.6), 84, cream, 48) + window_boxes(s, .2, .2, 8.6, 58)
        + flat_roof(s, main, 84, TEAL) + ''.join(s.box(x, .9, 1.3, .9, 93, 95, '#bfe6f5') for x in (1.2, 3.2, 5.2, 7.2)))
    tower = walls(lit, (2.6, 2.2, 4, 3.2), 122, cream, 93, windows=False) + flat_roof(s, (2.6, 2.2, 4, 3.2), 122, TEAL, .2)
    cross = 'M11,2 h12 v9 h9 v12 h-9 v9 h-12 v-9 h-9 v-12 h9Z'
    sign = s.on_right(3, 2.2, 124, path(cross, shade(RED, .8), width=2, transform='translate(14,-14) scale(1.05)')
        + path(cross, RED, width=2, transform='translate(14,-17) scale(1.05)') + path('M30,-12 h7', stroke='#ffffff', width=2.4))
    # The door looks out from under its own roof, and is seen whole.
    porch = (foundation(s, (2.9, -1.9, 3.4, 1.9)) + walls(lit, (3, -1.7, 3.2, 1.8), 42, cream, windows=False, door=1.6, door_colour='#8fd4ee')
        + flat_roof(s, (3, -1.7, 3.2, 1.8), 42, RED, .25) + awning(s, 3.4, -1.9, 2.4, 43, RED, .4, 5))
    bed = lambda x: f'<g transform="translate({s.at(x, -.7)[0]:.0f},{s.at(x, -.7)[1]:.0f}) scale(.6)">{green.flowers((RED, GOLD, "#ffffff", PINK))}</g>'
    return (f'<g transform="translate({px},{py}) scale({zoom})">' + wing(8.4, 2.4, 5, 4.4, 58, ORANGE, peach) + landing_place(s, 11.8, 3.9, 67)
        + body + tower + sign + wing(-4.4, 3, 4.4, 4.4, 58, BLUE, cream) + roof_garden(s, -2.3, 5, 67)
        + bed(8.4) + bed(7.2) + porch + bed(2) + bed(.8) + (flag(s, 6.2, 5, 128, RED, 26) if top is None else top) + '</g>')


def someone(model, x, y, size, pose=Pose(), mirror=False, healed=False):
    """Feet at (x, y)."""
    return f'<g transform="translate({x},{y}) scale({-size if mirror else size},{size})">{shadow(12)}{figure(look_of(model, healed), pose)}</g>'


WAVE = Pose(hands=((5, 21), (0, 0)), nod=-3, mood='happy')
CHEER = Pose(hands=((5, 21), (-5, 21)), rise=4, mood='happy')


def country(sunrise=False):
    """Sky, hills and a lawn, in the light of the day, or of its first minutes."""
    top, low = ('#7cc2f5', '#fff0cd') if sunrise else ('#8fd0f5', '#e4f6fd')
    hills = (
        path(f'M0,400 Q180,290 380,372 Q620,270 820,360 Q1060,276 1240,352 Q1360,312 {WIDE},350 V{HIGH} H0Z', mix('#a9dcc0', low, .35),
            'none', 0) + path(f'M0,440 Q240,352 520,424 Q800,366 1000,420 Q1240,366 {WIDE},420 V{HIGH} H0Z', '#a8dc94', 'none', 0))
    lawn = path(f'M-4,462 C420,376 1020,376 {WIDE + 4},462 V{HIGH + 4} H-4Z', '#b5e08a', OUTLINE, 2)
    light = rising_sun(720, 380) if sunrise else ''
    return fall('sky', top, *(['#d8effb', low, low] if sunrise else [low])) + f'<rect width="{WIDE}" height="{HIGH}" fill="url(#sky)"/>' + light + hills, lawn


def rising_sun(x, y):
    """Behind the hills, with long rays."""
    far = lambda degrees: f'{x + 1000 * cos(radians(degrees)):.0f},{y - 1000 * sin(radians(degrees)):.0f}'
    rays = ''.join(path(f'M{x},{y} L{far(a - 4)} L{far(a + 4)}Z', '#ffffff', 'none', 0, fill_opacity=.3) for a in range(6, 180, 16))
    return rays + disc(x, y, 250, '#fff3c4', 'none', 0, fill_opacity=.45) + disc(x, y, 190, '#fff6d6', 'none', 0, fill_opacity=.75)


def trees(places):
    kinds = (green.broad_tree, green.round_tree)
    return ''.join(green.at(x, y, kinds[i % 2](('#6fbf62', '#f4a9b8', '#86cc6c', '#5fb27a')[i % 4]), size)
        for i, (x, y, size) in enumerate(places))


def village():
    """The town that the patients come from, far away between its trees."""
    house = lambda x, y, size, roof: (f'<g transform="translate({x},{y}) scale({size})">' + plate(-13, -15, 26, 15, 1, '#fffaf0', mix(OUTLINE, '#a8dc94', .45), 1.2)
        + path('M-17,-14 L0,-28 L17,-14Z', roof, mix(OUTLINE, '#a8dc94', .45), 1.2) + plate(-3.4, -9, 7, 9, 1, '#b9dcec', 'none', 0) + '</g>')
    trees = ''.join(disc(x, y, r, colour, 'none', 0) for x, y, r, colour in ((262, 398, 12, '#8fcc84'), (280, 394, 16, '#9bd48f'), (300, 399, 11, '#8fcc84'), (412, 404, 13, '#9bd48f'), (430, 408, 10, '#8fcc84'),
        (1040, 408, 11, '#8fcc84'), (1056, 402, 15, '#9bd48f'), (1160, 390, 13, '#8fcc84'), (1176, 392, 10, '#9bd48f'), (1262, 396, 14, '#9bd48f')))
    return trees + ''.join(house(*one) for one in ((330, 406, .9, '#f6a98f'), (362, 404, 1.05, '#8fc6e6'), (392, 410, .85, '#f4c987'), (1086, 410, .95, '#f4c987'), (1116, 404, 1.1, '#f6a98f'), (1142, 402, .8, '#b9a3dd')))


def meadow():
    """The lawn in stripes, as it is mown."""
    return ''.join(path(f'M-4,{y} C380,{y - 30} 1060,{y - 30} {WIDE + 4},{y} V{y + 32} C1060,{y + 6} 380,{y + 6} -4,{y + 32}Z', '#c3e89a', 'none', 0,
        fill_opacity=.6) for y in (500, 566, 632))


def sun_in_the_sky(x, y):
    return ''.join(disc(x, y, r, '#fff6cf', 'none', 0, fill_opacity=.15) for r in (150, 112, 80)) + sun(x, y, 44)


def house_and_way(x, top=None):
    """The middle of the house is at `x`; its way leads to whoever looks, past the button that starts the game."""
    border = ''.join(green.at(x, y, green.flowers(colours), .8) for x, y, colours in ((96, 520, (PINK, '#ffffff')), (122, 552, (GOLD, '#ffffff', RED)), (266, 508, (RED, GOLD)), (322, 542, (PINK, '#ffffff', GOLD))))
    way = path(f'M114,498 L141,512 C180,532 150,580 196,{HIGH + 4} H380 C334,590 262,522 184,490 L156,476Z', '#f3e6cc', width=2)
    return f'<g transform="translate({x},0)">{way}{hospital(0, 518, 1.34, top)}{border}</g>'


def flower_beds(*places):
    return ''.join(green.at(x, y, green.flowers((RED, GOLD, '#ffffff', PINK)), 1.2) for x, y in places)


def login_scene():
    sky, lawn = country()
    crowd = (someone(5001, 420, 560, 1.5, WAVE) + someone(4001, 482, 582, 1.62, CHEER)
        + someone(300600, 362, 594, 1.5) + someone(308500, 1022, 566, 1.5, Pose(), True) + someone(307300, 1098, 590, 1.6, WAVE, True)
        + someone(302400, 956, 604, 1.7, CHEER, True) + someone(304700, 1164, 572, 1.5, Pose(), True))
    return (sky + sun_in_the_sky(1128, 150) + cloud(660, 70, .8, .9) + village() + lawn + meadow()
        + trees(((140, 486, 1.5), (236, 470, 1.2), (1236, 478, 1.4), (1330, 492, 1.6), (60, 500, 1.4), (1400, 500, 1.3)))
        + house_and_way(716, '') + crowd + flower_beds((214, 582), (1240, 622), (90, 596), (1350, 610)))


def account_scene():
    """The same morning, from a few steps to the right: there the player signs in."""
    sky, lawn = country()
    crowd = (someone(5001, 346, 566, 1.5, WAVE) + someone(4001, 410, 588, 1.62, CHEER) + someone(300600, 290, 598, 1.5) + someone(3001, 472, 606, 1.6, WAVE)
        + someone(307300, 1262, 590, 1.6, WAVE, True) + someone(308500, 1330, 604, 1.5, Pose(), True))
    return (sky + sun_in_the_sky(1124, 92) + cloud(250, 214, .9, .9) + cloud(930, 90, .9, .9) + cloud(1330, 190, 1.1, .9) + village() + lawn + meadow()
        + trees(((140, 486, 1.5), (60, 500, 1.4), (1236, 478, 1.4), (1330, 492, 1.6), (1400, 500, 1.3)))
        + house_and_way(506) + crowd + flower_beds((196, 616), (90, 596), (1400, 622)))


def loading_scene():
    """The hospital at sunrise. Before it there is room for a syringe and a tip: those who wait stand at the edges."""
    sky, lawn = country(True)
    house = f'<g transform="translate(716,-14) scale(.86)">{hospital(0, 518, 1.34, "")}</g>'
    way = path(f'M812,414 L838,428 C870,446 830,520 640,{HIGH + 4} H1000 C990,540 930,446 878,408 L852,392Z', '#f3e6cc', width=2)
    people = (someone(300300, 330, 604, 1.5, CHEER) + someone(303300, 402, 616, 1.5) + someone(5001, 268, 612, 1.5, WAVE) + someone(3007, 1048, 612, 1.6, WAVE, True)
        + someone(306700, 1124, 604, 1.5, Pose(), True) + someone(4001, 1190, 614, 1.6, CHEER, True))
    return (sky + sun(1052, 268, 40) + cloud(320, 190, 1.1, .9) + cloud(1230, 150, 1.1, .9) + village() + lawn + meadow()
        + trees(((130, 500, 1.5), (220, 482, 1.2), (1250, 486, 1.4), (1340, 500, 1.6), (50, 510, 1.3), (1410, 512, 1.3))) + way + house + people
        + flower_beds((470, 470), (1010, 470), (96, 604), (1350, 610)))


def title(size=1.0, bounce=None):
    return f'<g transform="scale({size})">{name_of_game("阳光医院", 200, 96, .9, bounce)}</g>'


def title_abroad():
    """The same for whoever reads no Chinese."""
    return name_of_game('Sunny Hospital', 340, 92, .98)


def ribbon(text):
    band = (path('M36,118 H364 L350,134 L364,152 H36 L50,134Z', RED, width=3)
        + path('M44,123 H356', stroke='#ffffff', width=2, stroke_opacity=.5))
    return band + words(200, 144, text, 23, '#ffffff', shade(RED, .6), letter_spacing=3)


def quarter(scene, i):
    return f'<g transform="translate({-(i % 2) * WIDE // 2},{-(i // 2) * HIGH // 2})">{scene()}</g>'


for name, scene in (('loginserver/login_server_bg_{}', login_scene), ('login/loading_0{}', loading_scene), ('login/account_{}', account_scene)):
    for i in range(4):
        picture(name.format(i + 1), WIDE // 2, HIGH // 2, lambda scene=scene, i=i: quarter(scene, i))


def banner(moment):
    """On its pole, in the wind; `moment` goes from 0 to 1 and round again."""
    edge = [(x, 2.4 * x / 30 * sin(x / 4.2 - moment * 2 * pi)) for x in range(0, 32, 3)]
    cloth = 'M' + ' L'.join(f'{x:.1f},{y:.1f}' for x, y in edge + [(x, y + 15) for x, y in edge[::-1]]) + 'Z'
    return path('M3,4 V44', width=4.6) + path('M3,4 V44', stroke='#ffffff', width=1.9) + path(cloth, GOLD, width=1.9, transform='translate(4,5)')


# What moves in front of it: app/scenes/background.cpp has their places.
picture('login/title', 400, 170, lambda: ribbon('SUNNY HOSPITAL') + title())
picture('login/title_abroad', 680, 148, title_abroad)
picture('login/cloud', 130, 66, cloud(65, 46, 1))
for i in range(8):
    picture(f'login/flag_{i + 1}', 42, 46, banner(i / 8))
for i, hand in enumerate(((5, 21), (8, 17))):
    picture(f'login/doctor_{i + 1}', 90, 140, lambda hand=hand: someone(3001, 45, 130, 1.75, replace(WAVE, hands=(hand, (0, 0)))))
sheet('login/loading_hospital_name',
    lambda: [(f'loading_{i + 1:04}', 400, 120, f'<g transform="translate(16,13)">{title(.92, i)}</g>') for i in range(23)])


# --- the loading bar is a syringe: the plunger moves right while the medicine grows less ---

picture('login/login_loading_progressbar1', 136, 28,
    fall('juice', '#a9f0d8', '#4fc7a0') + plate(0, 0, 136, 28, 3, 'url(#juice)', 'none', 0)
    + path('M4,7 H132', stroke='#ffffff', width=4, stroke_opacity=.6) + disc(30, 19, 2.6, '#d9fff2', 'none', 0)
    + disc(74, 16, 2, '#d9fff2', 'none', 0) + disc(108, 20, 3, '#d9fff2', 'none', 0))
picture('login/loading_zhentong', 180, 40,
    path('M4,8 V32', width=9) + path('M4,8 V32', stroke=GREY, width=5) + path('M8,20 H166', width=10)
    + path('M8,20 H166', stroke='#dfe4f0', width=6) + plate(164, 4, 14, 32, 3, '#6b6f92', width=2))
picture('login/login_loading_progressbar', 230, 56,
    plate(28, 10, 142, 36, 7, '#ffffff', OUTLINE, 2.6, fill_opacity=.16) + plate(20, 4, 11, 48, 4, '#dfe4f0', width=2.4)
    + path('M170,20 H184 L190,26 V30 L184,36 H170Z', '#dfe4f0', width=2.2) + path('M190,28 H226', width=3.4)
    + ''.join(path(f'M{46 + i * 20},10 v{9 if i % 2 else 14}', width=1.6) for i in range(6))
    + path('M38,16 H160', stroke='#ffffff', width=3, stroke_opacity=.75))


# --- buttons and fields of the login ---

def wide_button(width, height, colour, down, content=''):
    off = 4 if down else 0
    return (fall('face', shade(colour, 1.28), colour, shade(colour, .95))
        + plate(2, 8, width - 4, height - 10, 22, shade(colour, .68), width=2.6)
        + plate(2, 2 + off, width - 4, height - 10, 22, 'url(#face)', width=2.6)
        + plate(12, 7 + off, width - 24, (height - 10) * .3, 10, '#ffffff', 'none', 0, fill_opacity=.36)
        + f'<g transform="translate(0,{off})">{content}</g>')


PLAY = (path('M100,22 L138,42 L100,62Z', shade(GREEN, .55), width=12, stroke=shade(GREEN, .55))
    + path('M100,21 L138,41 L100,61Z', '#ffffff', '#ffffff', 6))
for name, colour, down in (('a', GREEN, False), ('b', shade(GREEN, .94), True), ('c', '#c3c8d6', False)):
    picture(f'loginserver/play_{name}', 230, 92, wide_button(230, 92, colour, down, PLAY.replace(shade(GREEN, .55), shade(colour, .6))))
for name, colour, mark, text in (('wechat', GREEN, '💬', '微信'), ('qq', BLUE, '👤', 'QQ'), ('guest', ORANGE, '🧳', '')):
    for state, down in (('n', False), ('c', True)):
        picture(f'loginserver/{name}_login_{state}', 260, 76,
            wide_button(260, 76, colour, down, glyph(mark, 44, 34, 36) + words(150, 43, text, 25, '#ffffff', shade(colour, .56))))
for state, down in (('n', False), ('c', True)):
    picture(f'loginserver/changeserver_{state}', 64, 58, wide_button(64, 58, BLUE, down, glyph('🌐', 32, 25, 28)))
picture('loginserver/account_bg', 300, 44, plate(1, 1, 298, 42, 21, '#2f2b45', '#ffffff', 1.8, fill_opacity=.75), 20)
picture('loginserver/loading_notice', 620, 420,
    plate(6, 14, 608, 402, 30, '#2b2b4a', 'none', 0, fill_opacity=.3) + plate(4, 4, 612, 402, 30, '#f6cf98', width=2.8)
    + plate(14, 14, 592, 380, 22, '#fff7ea', '#d9b37f', 2), 46)
for name, colour, edge in (('normal', '#ffffff', '#c9bfa8'), ('selected', '#dff2fd', BLUE)):
    picture(f'loginserver/serverlist_{name}', 220, 52, plate(2, 2, 216, 48, 14, colour, edge, 2.4), 16)
picture('loginserver/up_bg', 420, 34, plate(2, 2, 416, 30, 15, '#2f2b45', '#ffffff', 2.4, fill_opacity=.75), 16)
picture('loginserver/up_bar', 404, 18,
    fall('bar', '#b5f0a8', GREEN) + plate(0, 0, 404, 18, 9, 'url(#bar)', 'none', 0)
    + path('M8,5 H396', stroke='#ffffff', width=3, stroke_opacity=.6), (9, 8, 9, 8))


picture('authreal/authentication', 640, 420,
    plate(6, 14, 628, 402, 30, '#2b2b4a', 'none', 0, fill_opacity=.3) + plate(4, 4, 632, 402, 30, '#f6cf98', width=2.8)
    + plate(14, 14, 612, 380, 22, '#fff7ea', '#d9b37f', 2) + glyph('🪪', 320, 58, 54))
for name, mark in (('name', '🙂'), ('id', '🔢')):
    picture(f'authreal/{name}', 440, 58, plate(2, 2, 436, 54, 16, '#ffffff', '#b89f78', 2.4) + glyph(mark, 32, 29, 30), (56, 18, 18, 18))
picture('age/age12', 66, 82, plate(2, 2, 62, 78, 9, BLUE, '#ffffff', 3) + words(33, 46, '12+', 27)
    + path('M10,54 H56', stroke='#ffffff', width=2) + words(33, 72, '适龄提示', 12))
