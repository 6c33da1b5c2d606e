"""Pictures that come in numbered series: heads of players, badges, stickers, gear, vehicles, levels, captions."""
from math import cos, pi, sin

from people import LOOKS, PATIENTS, look_of
from rooms import ROOMS, SIGNS, sign as room_sign
from signs import mark
from studio.easel import picture, sheet, table
from studio.figure import Pose, figure
from studio.ink import (AMBER, BLUE, GEM, GOLD, GREEN, INDIGO, LEAF, METAL, ORANGE, OUTLINE, PINK, RED, TEAL, VIOLET, disc, glyph,
    group, path, plate, polygon, shade, star_points, words)

RAINBOW = (BLUE, PINK, GOLD, GREEN, VIOLET, ORANGE, TEAL, RED, AMBER, INDIGO, LEAF, GEM)


# --- heads of players ---

def head(look, colour, mood='happy'):
    return (plate(2, 2, 80, 80, 18, shade(colour, 1.5), width=2.2)
        + f'<clipPath id="c"><rect x="3" y="3" width="78" height="78" rx="17"/></clipPath><g clip-path="url(#c)"><g transform="translate(41,108) scale(1.32)">{figure(look, Pose(mood=mood))}</g></g>'
        + plate(2, 2, 80, 80, 18, 'none', width=2.2))


PEOPLE = [model for model in LOOKS if model >= 3000]
HEADS = {f'avatar_{i + 1:03}.png': PEOPLE[(i * 37 + 5) % len(PEOPLE)] for i in range(121)}
# Who hires one of the elite keeps their portrait. Whoever had that face before changes places with them.
ELITE = {row['id']: int(row['image_id']) for row in table('res/data/employee.tsv')}
for row in table('res/data/chengjiu.tsv'):
    if row['chengjiu_img'] == 'icon0100':
        name, model = row['avatar_img'], ELITE[row['small_type']]
        HEADS |= {other: HEADS[name] for other, worn in HEADS.items() if worn == model} | {name: model}
for i, (name, model) in enumerate(HEADS.items()):
    picture('achievement/achieve_avatar/' + name.removesuffix('.png'), 84, 84,
        lambda model=model, i=i: head(look_of(model), RAINBOW[i % 12], look_of(model).mood if i % 3 else 'happy'))
for name, model, colour in (('default', 3001, BLUE), ('default_1', 4001, PINK), ('default_2', 5001, GREEN)):
    picture(f'achievement/achieve_avatar/avatar_{name}', 84, 84, lambda model=model, colour=colour: head(look_of(model), colour))


# --- medals and badges ---

def shield(shape, colour, r=44):
    """Fifteen outlines, each around (0, 0)."""
    if shape < 5:
        spikes = (0, 5, 6, 8, 12)[shape]
        return (disc(0, 0, r, colour, width=3) if not spikes
            else polygon(star_points(0, 0, r + 4, (1, .72, .8, .84, .88)[shape], spikes), colour, width=3))
    if shape < 9:
        n = (3, 4, 6, 8)[shape - 5]
        turn = -pi / 2 if n != 4 else 0
        return polygon([
                ((r + (10 if n == 3 else 3)) * cos(turn + 2 * pi * i / n),
                    (r + (10 if n == 3 else 3)) * sin(turn + 2 * pi * i / n) + (6 if n == 3 else 0)) for i in range(n)], colour, width=3)
    d = ('M-38,-40 H38 V6 Q38,34 0,48 Q-38,34 -38,6Z', 'M-38,-36 Q-18,-30 0,-46 Q18,-30 38,-36 V8 Q34,34 0,48 Q-34,34 -38,8Z',
        'M0,42 C-34,18 -46,2 -46,-14 C-46,-34 -30,-42 -18,-42 C-8,-42 -3,-36 0,-28 C3,-36 8,-42 18,-42 C30,-42 46,-34 46,-14 C46,2 34,18 0,42Z',
        'M-16,-46 H16 V-16 H46 V16 H16 V46 H-16 V16 H-46 V-16 H-16Z',
        'M-42,-30 Q-42,-42 -30,-42 H30 Q42,-42 42,-30 V30 Q42,42 30,42 H-30 Q-42,42 -42,30Z', 'M-44,-26 H44 L32,0 L44,26 H-44 L-32,0Z')[
        shape - 9]
    return path(d, colour, width=3)


for shape in range(15):
    for i, colour in enumerate((RED, BLUE, GREEN, GOLD)):
        picture(f'grang/union_badge/badge_{shape + 1}_{i + 1}', 110, 110,
            f'<g transform="translate(55,57)">{shield(shape, shade(colour, .72))}</g><g transform="translate(55,53)">{shield(shape, colour)}<g transform="scale(.82)">{shield(shape, shade(colour, 1.4)).replace(OUTLINE, shade(colour, .8))}</g></g>')
BADGES = ('🦁🐯🐻🐼🐨🐸🐵🐔🐧🐦🦅🦉🦇🐺🐗🐴🦄🐝🐛🦋🐌🐞🐜🐢🐍🦎🦖🦕🐙🦑🦐🦀🐡🐠🐟🐬🐳🐋🦈🐊🐅🐆🦓🦍🐘🦛🦏🐪🦒🦘🐃🐎🐖🐏🐑🦙🐐🦌🐕🐩🐈🐓🦃🦚🦜🦢🐇🦝🦡🐁🐿🦔'
          '🌵🎄🌲🌳🌴🌱🌿🍀🎍🎋🍃🍂🍁🍄🌾💐🌷🌹🥀🌺🌸🌼🌻🌞🌝🌕🌙🌎🪐💫⭐🌟✨⚡💥🔥🌪🌈❄🍎🍋🍌🍉🍓🍒🍍🥝🍅🥑🌶🌽🥕🥐🧀🍔🍕🌮🍣🍩🍪🎂🧁⚽🏀🎾🎱🏆🎯🎲🧩🚀🛸🚁⛵🏰🎡💎🔔🎁💊🩺💉🧬🔬🧪🛡⚔🔑👑🍇🥨🎸🎨🧲⏰🪁')
for i in range(len(BADGES)):
    picture(f'grang/union_badge/badge_icon_{i + 1:04}', 110, 110, glyph(BADGES[i], 55, 52, 52))


def achievement(theme, level):
    """A heart of bronze, silver, gold, crystal or rainbow, with one to five stars."""
    metal = ('#dd9a62', METAL, GOLD, '#9fe0d8', '#d9a8f5')[theme - 1]
    rays = (
        ''.join(path('M0,-46 L5,-58 L-5,-58Z', shade(metal, 1.2), width=1.6, transform=f'rotate({i * 360 / (6 + level * 2)})')
            for i in range(6 + level * 2)) if level > 1 else '')
    hearts = ((.54, RED), (.43, GOLD), (.32, GREEN), (.21, BLUE)) if theme == 5 else ((.54, metal), (.38, shade(metal, 1.35)))
    return (f'<g transform="translate(64,64)">{rays}' + disc(0, 3, 45, shade(metal, .68), width=2.6) + disc(0, 0, 45, metal, width=2.6)
        + disc(0, 0, 36, '#fffdf8', shade(metal, .75), 2)
        + ''.join(f'<g transform="translate(0,-3) scale({size})">{shield(11, colour)}</g>' for size, colour in hearts)
        + ''.join(polygon(star_points((i - (level - 1) / 2) * 14, 34, 7, .5), GOLD, width=1.2) for i in range(level)) + '</g>')


def flicker(t):
    """Light that runs over a medal."""
    x = 2 + 96 * t
    return ('<clipPath id="c"><circle cx="64" cy="64" r="45"/></clipPath><g clip-path="url(#c)">'
        + path(f'M{x + 20},0 L{x + 44},0 L{x + 4},128 L{x - 20},128Z', '#ffffff', 'none', 0, fill_opacity=.55) + '</g>'
        + (polygon(star_points(96, 30, 11 * sin(pi * min(1, t * 1.4)), .3, 4), '#ffffff', width=1) if t < .7 else ''))


for theme in range(1, 6):
    for level in range(1, 6):
        picture(f'achievement/achieve_badge/achieve_badge_{theme}_{level}', 128, 128, achievement(theme, level))
    # The table of medals names it.
    sheet(f'achievement/achieve_badge/achieve_badge_{theme}_flicker',
        lambda theme=theme: [(f'achieve_badge_{theme}_flicker_{i + 1:04}', 128, 128, flicker(i / 19)) for i in range(20)])

for title in range(1, 9):
    picture(f'grang/union_contribution/contri_level_{title}', 110, 110,
        f'<g transform="translate(55,57)">{shield(9 + title % 2, shade(RAINBOW[title - 1], .72))}</g><g transform="translate(55,53)">{shield(9 + title % 2, RAINBOW[title - 1])}</g>'
        + glyph('🌱🌿🌻🥉🥈🥇🏆👑'[title - 1], 55, 52, 50))
for stars in range(1, 6):
    picture(f'grang/union_contribution/contri_level_star_{stars}', 130, 30,
        ''.join(polygon(star_points(65 + (i - (stars - 1) / 2) * 25, 15.6, 12, .52), GOLD, width=1.8) for i in range(stars)))


# --- chat: faces in words, and the mascot's stickers ---

FACES = {'go': '🏃', 'hi': '👋', 'hmmm': '🤔', 'busy': '🥵', 'hide': '🙈', 'no': '🙅', 'trust': '🤞', 'confused': '😵', 'angry': '😡',
    'claphands': '👏', 'laugh': '😂', 'rich': '🤑', 'sleepy': '😴', 'surprised': '😲', 'good': '👍', 'loveyou': '😘', 'yes': '✅', 'cool': '😎',
    'byebye': '🛫', 'ok': '👌', 'yeah': '🥳'}
for name, character in FACES.items():
    picture(f'emoji/{name}', 100, 100, glyph(character, 50, 50, 74))

# What one of the staff has on the mind, and how that feels.
STICKERS = {'happy': '💖🎵🎂🍕🎁🏆🎈🌟💎🎓🌈🍩🎉🍭🚀👋', 'calm': '💊🍀🩺☕🐱🧸👑', 'busy': '⏳🧹🚽📣🎯', 'asleep': '💤🛏🌙', 'drinking': '🥤',
    'scared': '👻🚑🔥💉', 'sad': '☔💔', 'angry': '💢', 'ill': '🤒'}
FEELS = {character: mood for mood, characters in STICKERS.items() for character in characters}
SAYS = '💖☔💢👻💤🎵🤒⏳🎂🍕🎁🏆🚑💊🎈🌟🍀🔥💎🧹🩺💉🎓🛏🚽☕🥤🌈🍩🐱🎉📣💔🧸🌙🍭👑🚀🎯👋'


def sticker(i):
    """The face says it, what stands beside it says why."""
    model = (3001, 4001, 5001, 3002, 4002)[i % 5]
    mood = FEELS[SAYS[i]]
    up = {'happy': 19, 'scared': 15, 'angry': 14}.get(mood, 4)
    pose = Pose(mood=mood, hands=((5, up), (-5, up)), nod=9 if mood == 'asleep' else (4, -4)[i % 2])
    ground = shade(RAINBOW[i % len(RAINBOW)], 1.42)
    return ('<clipPath id="s"><path d="M-20,-20 H120 V56 H89.6 A39.6,39.6 0 0 1 10.4,56 H-20Z"/></clipPath>' + disc(50, 56, 41, ground, '#ffffff', 3)
        + f'<g clip-path="url(#s)"><g transform="translate(43,109) scale(1.39)">{figure(look_of(model), pose)}</g></g>'
        + glyph(SAYS[i], 80, 25, 33))


for i in range(40):
    picture(f'emoji/sticker_emoji_{i + 1:04}', 100, 100, lambda i=i: sticker(i))
    picture(f'emoji/sticker_show_{i + 1:04}', 140, 140, lambda i=i: f'<g transform="scale(1.4)">{sticker(i)}</g>')


# --- a spin of the lucky wheel: it lies beside the tickets that films bring ---

picture('img/bag_luckspin', 64, 64, group(path('M3,13 H61 V25 a6,6 0 0 0 0,13 V51 H3 V38 a6,6 0 0 0 0,-13Z', VIOLET, width=2.4)
    + glyph('🎡', 32, 32, 27), transform='rotate(-8 32 32)'))


# --- gear ---

KINDS = {'equip_common_boot.png': '🩴👡👟🥾👢🛼', 'equip_common_clothes.png': '👕🧥🥼🥼👘🧥', 'equip_nurse_tool.png': '💉💉💉💉💉💉',
    'equip_doctor_tool.png': '🩺🩺🩺🩺🩺🩺', 'equip_cleaner_tool.png': '🧹🧹🧹🧹🧹🧹'}
GRADES = ('#b7bccd', GREEN, BLUE, VIOLET, ORANGE, RED)
for row in table('res/data/equip.tsv'):
    grade = int(row['grade'])
    if row['equip_img'] in KINDS:
        colour = GRADES[min(grade, 5)]
        picture(f'img/equip_{row["id"]}', 64, 64,
            disc(32, 32, 27, shade(colour, 1.5), 'none', 0, fill_opacity=.75) + glyph(KINDS[row['equip_img']][min(grade, 5)], 32, 31, 44)
            + ''.join(polygon(star_points(32 + (i - (grade - 1) / 2) * 10, 57, 6, .5), GOLD, width=1.1) for i in range(min(grade, 5))))
for n in range(1, 6):
    picture(f'img/equip_light_{n}', 84, 84,
        plate(3, 3, 78, 74, 17, 'none', ('#ffffff', GREEN, BLUE, VIOLET, GOLD)[n - 1], 3.4, stroke_opacity=.9)
        + ''.join(polygon(star_points(42 + (i - (n - 1) / 2) * 13, 8, 6, .35, 4), '#ffffff', width=1) for i in range(n)))
GEAR = {3034: '🎒', 3010: '⌚', 4005: '🌹', 5003: '🧽', 3011: '🌀', 4006: '😁', 3013: '🧮', 4007: '🌙', 3014: '📖', 4008: '🔔', 3016: '❤', 3019: '🫖',
    4011: '🔋', 3021: '🥼', 3026: '🧸', 3027: '🪡', 4017: '🔍', 4018: '🏮', 3031: '👡', 4022: '🎀', 3037: '☕', 4024: '✨', 3032: '🐈', 4020: '🦸',
    3033: '🛸', 3038: '🍶', 5004: '🧹', 3040: '🎧', 3015: '🎉', 3017: '🧦', 4009: '🎗', 3018: '🪘', 4010: '☁', 3020: '⚓', 3023: '🧣', 4012: '🌩️',
    3024: '🥄', 3025: '🍎', 4013: '🍋', 3028: '🥽', 3029: '🎃', 4015: '🪄', 3030: '🎸', 4019: '🥮', 4021: '🧺', 3035: '🕵', 3036: '⚡', 3039: '🔧',
    4023: '🍯'}
for image, character in GEAR.items():
    picture(f'exclusive_equip/ex_icon_{image}', 72, 72,
        polygon(star_points(36, 37, 34, .86, 10), shade(GOLD, .75), width=2) + polygon(star_points(36, 35, 34, .86, 10), GOLD, width=2)
        + disc(36, 35, 24, '#fffdf8', shade(GOLD, .75), 1.5) + glyph(character, 36, 35, 33))


# --- rooms: their step on a patient's way, their reward, their level ---

for room in ROOMS:
    if room.kind in SIGNS:
        for name, size in ((f'img/patient_process_{room.kind}', 52), (f'level_prize/level_build_{room.kind}', 72)):
            picture(name, size, size,
                lambda room=room, size=size: f'<g transform="scale({size / 64:.3f})">{room_sign(room.kind, room.colour)}</g>')
for level in range(21):
    colour = (METAL, GREEN, BLUE, VIOLET, GOLD)[min(4, level // 5)]
    picture(f'img/room_level_{level}', 32, 34,
        path('M3,4 H29 V20 Q29,28 16,32 Q3,28 3,20Z', colour, width=2.2) + path('M7,8 H25', stroke='#ffffff', width=2, stroke_opacity=.6)
        + mark(str(level), 16, 17, 15 if level > 9 else 18, colour))


# --- patients in the handbook, met or still to come ---

for model, patient in PATIENTS.items():
    for state in 'ab':
        figure_of = lambda model=model: f'<g transform="translate(58,132) scale(1.42)">{figure(look_of(model), Pose())}</g>'
        name = f'handbook/handbook_{patient["image_id1"]}_{state}'
        picture(name, 120, 140,
            lambda state=state, draw=figure_of: plate(3, 3, 114, 134, 16, '#eaf6fb' if state == 'a' else '#c9c6d6', width=2.2)
            + (draw() if state == 'a'
                else '<filter id="dark" x="-.6" y="-.4" width="2.2" height="1.8"><feColorMatrix values="0 0 0 0 .42  0 0 0 0 .4  0 0 0 0 .52  0 0 0 1 0"/></filter>'
                + f'<g filter="url(#dark)">{draw()}</g>' + mark('?', 60, 76, 40, '#8a86a8')))
PATIENT_OF = {}
for row in table('res/data/patient.tsv'):
    PATIENT_OF.setdefault(row['disease'], int(row['id']))
for row in table('res/data/disease.tsv'):
    picture(f'counselling_room/counselling_icon_{row["id"]}', 90, 100,
        lambda row=row: path('M38,80 L45,96 L54,80', '#ffffff', width=2.4) + disc(45, 44, 40, '#ffffff', width=2.4)
        + f'<g transform="translate(44,112) scale(1.12)"><clipPath id="h"><rect x="-30" y="-90" width="60" height="63"/></clipPath><g clip-path="url(#h)">{figure(look_of(PATIENT_OF[row["id"]]), Pose())}</g></g>')


# --- what activities, achievements and researches show ---

EVENTS = '💰🤲🎓🚑📜👥🛋🃏💎🧪👷👑🚗⭐🩺🛏😄👟🚶❓💯🛴❓😊'
for i, character in enumerate(EVENTS, 1):
    picture(f'event/event_{i:02}', 120, 100,
        plate(3, 3, 114, 94, 18, shade(RAINBOW[i % 12], 1.45), width=2.4) + disc(60, 50, 36, '#ffffff', 'none', 0, fill_opacity=.65)
        # These cards open land: they aren't for playing.
        + (mark('card_b', 60, 49, 64) if character == '🃏' else glyph(character, 60, 49, 54)))
GOALS = '🤝👥⭐📣📚✨🎓🏷👋🚪🛏🥾🧩🔄🧠🗿⚡📋💵🎩🚗🏅💊💓🚑🔥💌🧪📅🤲🔎🦝🕵🏥🎡🦇🧯⏰👻💨🗑📦💝🚁🏆🎂💰🗺🏢🎨🪴📈📜👍👀✅📸💔🧄🧻🦥💣☕🕯💍🏺🫘💬📉⛈🛢💭🧜✂🐑🍳🥀🍌💸🪧🐇🥚🧧🧦🥮🌞🎉🎫🎁🏞🌙📆🐕🏵'
for i, character in enumerate(GOALS, 100):
    picture(f'achievement/achieve_icon/icon{i:04}', 72, 72,
        disc(36, 37.6, 32, shade(RAINBOW[i % 12], .7), width=2.2) + disc(36, 35, 32, RAINBOW[i % 12], width=2.2)
        + disc(36, 35, 24, '#fffdf8', 'none', 0) + glyph(character, 36, 35, 36))


# --- captions under the buttons of the screen, in every language ---

CAPTIONS = {'en': 'Staff|Calls|Recruit|Build|Quest', 'fr': 'Équipe|Appels|Recruter|Bâtir|Quête',
    'gr': 'Team|Anrufe|Anheuern|Bauen|Aufgabe', 'sp': 'Personal|Llamadas|Contratar|Construir|Misión',
    'it': 'Personale|Chiamate|Assumere|Costruire|Missione', 'ne': 'Team|Oproepen|Werven|Bouwen|Taak',
    'ru': 'Персонал|Звонки|Нанять|Строить|Задание', 'cn': '员工|电话|招聘|建造|任务', 'tr': '員工|電話|招募|建造|任務', 'tw': '員工|電話|招募|建造|任務',
    'jp': 'スタッフ|電話|採用|建設|クエスト', 'kr': '직원|전화|채용|건설|퀘스트', 'ind': 'Staf|Telepon|Rekrut|Bangun|Misi',
    'tk': 'Personel|Arama|İşe al|İnşa et|Görev'}
for language, texts in CAPTIONS.items():
    for name, text in zip(('staff', 'call', 'recruit', 'build', 'quest'), texts.split('|')):
        picture(f'button_text_language/buttontext_{name}_{language}', 104, 28,
            words(52, 21, text, 17 if len(text) < 9 else 15, '#ffffff', OUTLINE))
