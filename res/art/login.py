"""What one sees first: the pictures behind the login and while the game loads, the name of the game, and the buttons of the login."""
from math import cos, pi, radians, sin

from dream_house import hospital
from studio import green
from studio.easel import picture, sheet
from studio.figure import Pose
from studio.green import deep
from studio.ink import BLUE, GOLD, GREEN, GREY, ORANGE, OUTLINE, PINK, RED, disc, fall, glyph, group, mix, path, plate, shade, words
from studio.iso import Space
from studio.lettering import name_of_game
from title_people import CHEER, FRONT, REAR, WAVE, aloft, holding, nurse, someone, unwound, waving
from vehicles import old_ambulance

WIDE, HIGH = 1440, 640          # wider than the smallest window; its middle is always seen


def cloud(x, y, size, alpha=1):
    d = 'M-46,14 Q-66,12 -58,-4 Q-56,-20 -36,-16 Q-28,-38 -2,-32 Q18,-44 34,-22 Q58,-26 60,-4 Q66,14 42,14Z'
    return (f'<g transform="translate({x},{y}) scale({size})" opacity="{alpha}">' + path(d, '#ffffff', 'none', 0)
        + path('M-46,14 Q-66,12 -58,-4 Q-52,6 -36,4 Q-10,12 20,4 Q44,8 60,-4 Q66,14 42,14Z', '#dcecf8', 'none', 0) + '</g>')


def country(x, y, sunrise=False):
    """Sky, hills and a lawn, in the light of the day, or of its first minutes. The sun itself is in the name of the game: it stands behind the house, at (x, y)."""
    top, low = ('#7cc2f5', '#fff0cd') if sunrise else ('#8fd0f5', '#e4f6fd')
    hills = (
        path(f'M0,400 Q180,290 380,372 Q620,270 820,360 Q1060,276 1240,352 Q1360,312 {WIDE},350 V{HIGH} H0Z', mix('#a9dcc0', low, .35),
            'none', 0) + path(f'M0,440 Q240,352 520,424 Q800,366 1000,420 Q1240,366 {WIDE},420 V{HIGH} H0Z', '#a8dc94', 'none', 0))
    lawn = path(f'M-4,462 C420,376 1020,376 {WIDE + 4},462 V{HIGH + 4} H-4Z', '#b5e08a', 'none', 0)
    return fall('sky', top, *(['#d8effb', low, low] if sunrise else [low])) + f'<rect width="{WIDE}" height="{HIGH}" fill="url(#sky)"/>' + rays(x, y) + hills + village() + lawn + meadow()


def rays(x, y):
    far = lambda degrees: f'{x + 1000 * cos(radians(degrees)):.0f},{y - 1000 * sin(radians(degrees)):.0f}'
    fading = lambda name, r, colour, *stops: (f'<radialGradient id="{name}" gradientUnits="userSpaceOnUse" cx="{x}" cy="{y}" r="{r}">'
        + ''.join(f'<stop offset="{at}" stop-color="{colour}" stop-opacity="{alpha}"/>' for at, alpha in stops) + '</radialGradient>')
    beams = ''.join(path(f'M{x},{y} L{far(a - 4)} L{far(a + 4)}Z', 'url(#beam)', 'none', 0) for a in range(6, 180, 16))
    return (fading('beam', 760, '#ffffff', (0, .5), (.5, .34), (1, 0)) + fading('glow', 330, '#fff3c4', (0, 1), (.55, .85), (1, 0)) + beams
        + disc(x, y, 330, 'url(#glow)', 'none', 0))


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


WAY = '#f3e6cc'


def house_and_way(x, top=None):
    """The middle of the house is at `x`; its way leads to whoever looks, past the button that starts the game, and the ambulance stands on it."""
    border = ''.join(green.at(x, y, green.flowers(colours), .8) for x, y, colours in ((96, 520, (PINK, '#ffffff')), (84, 556, (GOLD, '#ffffff', RED)), (322, 520, (PINK, '#ffffff', GOLD))))
    way = path(f'M114,498 L141,512 C180,532 150,580 196,{HIGH + 4} H420 C364,590 292,522 184,490 L156,476Z', WAY, shade(WAY, .86), 2.4)
    return f'<g transform="translate({x},0)">{way}{hospital(0, 518, 1.34, top)}{border}' + group(old_ambulance(Space(0, 0), RED), transform='translate(214,570) scale(1.12)') + '</g>'


def flower_beds(*places):
    return ''.join(green.at(x, y, green.flowers((RED, GOLD, '#ffffff', PINK)), 1.2) for x, y in places)


def hedges():
    """In both lower corners, wherever a screen cuts the picture off."""
    def high(x):
        return 128 * (1 + cos(pi * min(1, max(0, (x - 150) / 210)))) / 2
    leaves = [(round(x + 8 * sin(x * row + x), 1), round(HIGH + 8 - high(x) * up + 5 * sin(x * 1.7 + row), 1), round(18 + 5 * sin(x * 3.1 + row * 2), 1))
        for row, up in enumerate((.86, .62, .4, .2, 0)) for x in range(-10, 360, 24)]
    petals = lambda colour: ''.join(disc(round(5 * sin(a), 1), round(-5 * cos(a), 1), r, tone, 'none', 0)
        for r, tone in ((4.9, deep(colour, .7)), (3.8, colour)) for a in (0, 1.26, 2.51, 3.77, 5.03)) + disc(0, 0, 3, '#ffe08a' if colour != GOLD else '#fffdf8', 'none', 0)
    blooms = ''.join(group(petals((PINK, '#ffffff', GOLD, RED, '#ffffff')[i % 5]), transform=f'translate({x},{y}) rotate({i * 25}) scale({(1, 1.25, .85)[i % 3]})')
        for i, (x, y, _) in enumerate(leaves) if i % 7 not in (1, 4, 6) and y < HIGH)
    inside = 'M-9,700 ' + ' '.join(f'L{x},{HIGH + 12 - .9 * high(x):.0f}' for x in range(-9, 350, 20)) + 'V700Z'
    side = path(inside, '#37783f', 'none', 0) + green.leafy(leaves, '#4f9a55', .12) + blooms
    return side + group(side, transform=f'translate({WIDE},0) scale(-1,1)')


def login_scene():
    return (country(716, 330) + cloud(660, 70, .8, .9) + trees(((140, 486, 1.5), (236, 470, 1.2), (1236, 478, 1.4), (1330, 492, 1.6), (60, 500, 1.4), (1400, 500, 1.3)))
        + house_and_way(716, '') + unwound(280, 578) + someone(5001, 370, 552, REAR, Pose(hands=((7, 18), (-6, 18)), rise=7, mood='oh'))
        + someone(307300, 1172, 540, REAR, WAVE, True) + holding(1094, 618) + someone(302400, 1010, 626, FRONT, CHEER, True) + hedges())


def account_scene():
    """The same morning, from a few steps to the right: there the player signs in."""
    return (country(506, 330) + cloud(250, 214, .9, .9) + cloud(930, 90, .9, .9) + cloud(1330, 190, 1.1, .9)
        + trees(((140, 486, 1.5), (60, 500, 1.4), (1236, 478, 1.4), (1330, 492, 1.6), (1400, 500, 1.3)))
        + house_and_way(506) + unwound(290, 580) + nurse(466, 608, 2) + waving(560, 618) + aloft(1219, 520) + holding(1262, 596) + hedges())


def loading_scene():
    """The hospital at sunrise. Before it there is room for a syringe and a tip: those who wait stand at the edges."""
    house = f'<g transform="translate(716,-14) scale(.86)">{hospital(0, 518, 1.34, "")}</g>'
    way = path(f'M812,414 L838,428 C870,446 830,520 640,{HIGH + 4} H1000 C990,540 930,446 878,408 L852,392Z', WAY, shade(WAY, .86), 2.4)
    people = (someone(300300, 326, 580, REAR, CHEER, healed=True) + someone(5001, 384, 612, FRONT, WAVE)
        + someone(306700, 1156, 566, REAR, Pose(), True) + someone(4001, 1122, 608, FRONT, CHEER, True) + someone(3007, 1056, 622, FRONT, WAVE, True))
    return (country(720, 380, True) + cloud(320, 190, 1.1, .9) + cloud(1230, 150, 1.1, .9)
        + trees(((130, 500, 1.5), (220, 482, 1.2), (1250, 486, 1.4), (1340, 500, 1.6), (50, 510, 1.3), (1410, 512, 1.3))) + way + house + people
        + flower_beds((470, 470), (1010, 470)) + hedges())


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
            wide_button(260, 76, colour, down, (glyph(mark, 44, 34, 36) if text else '') + words(150, 43, text, 25, '#ffffff', shade(colour, .56))))
for state, down in (('n', False), ('c', True)):
    picture(f'loginserver/changeserver_{state}', 64, 58, wide_button(64, 58, BLUE, down, glyph('🌐', 32, 25, 28)))
picture('loginserver/case', 44, 44, glyph('🧳', 22, 22, 42))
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
