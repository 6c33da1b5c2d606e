"""Everyone who walks through the hospital: the names and numbers of the frames come from the table of models, the looks from people.tsv."""
import re
from dataclasses import fields, replace
from functools import cache

from studio import animals, moves
from studio.easel import picture, sheet, table
from studio.iso import Space
from studio.furniture import chair
from studio.figure import Look, Pose, figure, shadow
from studio.ink import OUTLINE, PINK, shade

LOOKS = {int(row['model']): row for row in table('res/art/people.tsv')}
PATIENTS = {int(row['id']): row for row in table('res/data/patient.tsv')}
MODELS = {int(row['id']): row for row in table('res/data/model.tsv')}
WIDE, HIGH = 80, 90             # of a frame; the feet stand 10 points above its lower edge, those of a cleaner 20
TALL = 'hat:', 'over:', 'bunny', 'donkey', 'antennae', 'crown', 'nightcap', 'gnome', 'chef'     # these need more room

# How a patient sits, lies or stands while it is treated; room types that are not named here seat it on a chair.
TREATED = {'201': Pose(seat=6, hands=((5, 1), (8, 1)), mood='scared'),
    '202': Pose(seat=6, lean=-14, nod=-6, hands=((3, 0), (6, 0)), mood='asleep'),
    '104': Pose(seat=6, lean=-16, nod=-4, hands=((2, 1), (5, 1)), mood='asleep')}


# What tells patients of one kind apart. The first face is the one in people.tsv; each further one takes the next of all of these.
SKINS = ('#ffe4c8', '#a06a48', '#f7cfa4', '#7d4f38', '#ffdcb8', '#c98f66', '#e8b488')
HAIRS = ('#2f2b45', '#d08a3e', '#a8a8b8', '#5a3f2e', '#e2c044', '#b0552f', '#3a2d2d', '#8a5a3a')
CUTS = {'0': ('short', 'curls', 'bald', 'quiff', 'part', 'crop', 'spikes'), '1': ('long', 'bun', 'curls', 'braid', 'bob', 'waves', 'pigtails', 'tail')}
COATS = ('#64b5f0', '#f2b35e', '#86cc6c', '#ef8fa6', '#9aa8e0', '#f7d36b', '#8fd8c0', '#b79be0')
TROUSERS = ('#6b7fa8', '#8b6f5a', '#4a4a72', '#6d8a78', '#b98a5e', '#7a4f6a')
DRESSES = {'0': ('casual', 'stripes', 'hoodie', 'suit'), '1': ('frock', 'hoodie', 'stripes', 'casual')}
FEATURES = {'0': ('-', 'goatee', 'wrinkles moustache', 'square build:tall', 'freckles build:broad', 'stubble build:slim'),
    '1': ('-', 'glasses build:tall', 'wrinkles build:short', 'freckles build:slim', 'earrings lashes', 'square build:broad')}


# Nobody looks at one quite like anybody else. Each of these has another length, so that hardly two faces have the same.
CALM = {'eyes': ('open', 'tall', 'beady', 'large', 'near', 'almond', 'open'), 'brows': ('fine', 'bushy', 'calm', 'level', 'high'),
    'smile': ('smile', 'wide', 'small', 'wry', 'smile', 'open', 'wide', 'wry'), 'nose': ('button', 'round', '', 'long', 'button', 'round', '', 'button', 'long')}


# Lashes belong to larger eyes, and below finer brows.
LASHED = {'near': 'open', 'almond': 'tall', 'beady': 'large', 'bushy': 'fine', 'level': 'high'}


def own_face(model, face, lashed):
    number = model % 1000 + model // 100 + 3 * face
    features = {part: kinds[number % len(kinds)] for part, kinds in CALM.items()}
    return {part: LASHED.get(kind, kind) for part, kind in features.items()} if lashed else features


# A head that has turned into something else has no room for these.
ON_THE_FACE = ('glasses', 'square', 'wrinkles', 'moustache', 'goatee', 'stubble', 'freckles', 'earrings', 'lashes')


# But it comes in these colours besides its own.
DYES = {'💣': ('#d8606a', '#4fa884', '#d89a4a', '#4f9ad8'), '📺': ('#5f9fd8', '#7fbf6a'), '🎈': ('#5aa9f0', '#6fcf7a'), '⏰': ('#5aa9f0', '#9a7fd8'), '🟡': ('#8fd65a', '#7fc8f5')}


def next_of(all_of_them, own, steps):
    return all_of_them[((all_of_them.index(own) if own in all_of_them else 0) + steps) % len(all_of_them)]


def other_face(look, model, face):
    sex = PATIENTS[model]['sex_identify']
    look = replace(look, skin=next_of(SKINS, look.skin, face), hair=next_of(HAIRS, look.hair, face), cut=next_of(CUTS[sex], look.cut, face),
        coat=next_of(COATS, look.coat, face), legs=next_of(TROUSERS, look.legs, face), dress=next_of(DRESSES[sex], look.dress, face),
        dye=next_of(COATS, look.coat, face + 3), wears=())
    # Each illness begins with another feature: else all second faces would wear the same glasses.
    return changed(look, FEATURES[sex][1 + (face + model // 100 + 2) % 5])


# Everybody is happy in a way of their own. Only patients wonder at it.
JOYS = {True: ('happy', 'proud', 'wink', 'oh'), False: ('happy', 'proud', 'wink', 'proud')}


def joy_of(model, face=0):
    patient = model >= 300000
    return JOYS[patient][(model + model // (100 if patient else 1000) + face) % 4]


def base_of(model):
    """Full exclusive gear makes another model of the same person."""
    return model if model in LOOKS else model // 10


# Tools that float beside their owner, who works with them.
FLOATING = {3014: 'over:📖'}

# What shows over staff whose skill is at work, or has worn them out.
SKILLED = {3021: 'over:✨', 3033: 'over:💤'}


def changed(look, words):
    """The look with these things on. `field:value` replaces a part of it instead."""
    parts = {field.name for field in fields(Look)}
    signs = [(word, *word.partition(':')[::2]) for word in words.split() if word != '-']
    changes = {part: value for _, part, value in signs if part in parts and value}
    worn = tuple(word for word, part, value in signs if not (part in parts and value))
    return replace(look, wears=look.wears + worn, **changes)


def look_of(model, healed=False, face=0):
    """What a patient lost with its illness stands in the column "ill"."""
    base = LOOKS[base_of(model)]
    look = changed(Look(**{name: base[name] for name in ('dress', 'coat', 'legs', 'skin', 'hair', 'cut')}, joy=joy_of(base_of(model), face),
        **own_face(base_of(model), face, 'lashes' in base['wears'].split())), base['wears'])
    if model not in LOOKS:          # full exclusive gear
        look = replace(look, wears=('cape', 'trim') + look.wears, coat=look.coat if look.dress == 'overall' else shade(look.coat, 1.1))
    if face:
        look = other_face(look, model, face)
    if healed and model in SKILLED:
        return changed(look, SKILLED[model])
    if healed:
        return replace(look, mood='happy')
    ill = changed(look, base['ill'])
    if not ill.head:
        return ill
    dyes = ('', *DYES.get(ill.head, ()))
    return replace(ill, wears=tuple(thing for thing in ill.wears if thing not in ON_THE_FACE), dye=dyes[face % len(dyes)])


def is_tall(look):
    return bool(look.head) or any(thing.startswith(TALL) for thing in look.wears)


CHAIR = chair(Space(0, 8), 0, 0, PINK, 'y')


@cache
def frame(look, pose, back, low, below=''):
    wide = 140 if look.holds == 'scythe' else WIDE
    if look.holds and pose.holds == 'syringe':      # who brings something of their own works with that
        pose = replace(pose, holds=None)
    high = HIGH + 18 * is_tall(look)
    body = f'<g transform="translate({wide / 2},{high - 10})">{below or ("" if pose.seat else shadow())}{figure(look, pose, back)}</g>'
    return (wide, high + 10 if low else high, body if back else f'<g transform="translate({wide},0) scale(-1,1)">{body}</g>')


def frames(model, healed=False, face=0):
    """Every animation that the table counts frames for. At 12 frames a second most drawings stand for several frames."""
    row, look = MODELS[model], look_of(model, healed, face)
    look = replace(look, joy={'wink': 'happy', 'oh': 'proud'}.get(look.joy, look.joy))      # nobody winks all the way home
    stem = row['action_file_heal' if healed else 'action_file']
    low = 'cleaner' in row['path']
    if low:
        look = replace(look, holds='broom')

    def animation(part, count, drawings, move, back=False, look=look):
        """Only who goes or stands about has a way of its own to feel ill."""
        drawings = min(drawings, count)
        feels = look.mood if part.startswith(('run', 'idle')) else ''
        for i in range(count):
            yield f'{stem}_{part}_{i + 1:04}', *frame(look, moves.bent(move(i * drawings // count, drawings), feels, back), back, low)

    leaves = healed and model not in SKILLED
    own = moves.OWN.get(base_of(model), {})
    actions = moves.LEAVING if leaves else moves.CLEANING if low else moves.STAFF | own
    for action, (move, drawings) in actions.items():
        tool = FLOATING.get(base_of(model)) if action in own else None
        for letter, back in (('a', True), ('b', False)):
            yield from animation(f'{action}_{letter}', int(row['action_' + action]), drawings, move, back,
                replace(look, wears=look.wears + (tool,)) if tool else look)
    patient = '/patient/' in row['path']
    manners = moves.SWEEPERS if low else moves.WAITS if patient else moves.RESTS
    for manner, poses in manners.items():
        if leaves:                  # in good spirits, and soon gone
            poses = poses[:1] if manner == 'wait' else ()
        drawn = [frame(look, moves.bent(pose, look.mood), False, low) for pose, stay in poses for _ in range(stay)]
        yield from ((f'{stem}_{manner}_{i + 1:04}', *drawing) for i, drawing in enumerate(drawn))
    if leaves:
        yield from animation('joy', 6, 6, moves.rejoice)
    elif not patient and not low:
        yield from animation('joy', 4, 4, moves.applaud)
    if healed:
        return
    yield from animation('cure', int(row['action_cure']), 3, moves.cure)
    if patient:
        for room in ('100', '101', '104', '109', '201', '202', '205'):
            yield f'{stem}_{room}_{int(row["action_sit"]):04}', *frame(look, TREATED.get(room, moves.sit(0, 1)), False, low,
                CHAIR if room == '100' else '')
        yield from animation('200', 10, 5, moves.swallow)
        yield from animation('207', 8, 4, moves.float_)


def with_face(name, face):
    """The first face has the name alone."""
    return f'{name}_face{face + 1}' if face else name


def model_sheets(row, healed=False):
    name = (row['path'] + row['file_heal' if healed else 'file']).removeprefix('res/')
    for face in range(int(row['faces'])):
        sheet(with_face(name, face), lambda face=face: list(frames(int(row['id']), healed, face)), apart=True)


def animal_frames(row):
    kind, stem = int(row['id']), row['action_file']
    ground = f'<g transform="translate({WIDE / 2},{HIGH - 10})">{shadow(15)}'
    for action in ('run', 'idle', 'work', 'op', 'die', 'cure'):
        count = int(row['action_' + action])
        for side in ('',) if action == 'cure' else ('_a', '_b'):
            for i in range(count):
                body = ground + animals.moment(kind, action, i, count, side == '_a') + '</g>'
                yield f'{stem}_{action}{side}_{i + 1:04}', WIDE, HIGH, body if side == '_a' else f'<g transform="translate({WIDE},0) scale(-1,1)">{body}</g>'


ANIMALS = (600, 700)

for row in MODELS.values():
    if int(row['id']) in ANIMALS:
        sheet((row['path'] + row['file']).removeprefix('res/'), lambda row=row: list(animal_frames(row)))
        continue
    model_sheets(row)
    if row['file_heal'] != row['file']:
        model_sheets(row, healed=True)


# --- portraits: head and shoulders on nothing, for cards and lists ---

def portrait(model, healed=False, face=0):
    look = replace(look_of(model, healed, face), holds='', build='usual')
    # Patients wear their illness on their heads. Of the staff one sees the face.
    place = ('translate(48,118) scale(1.4)' if model >= 300000 else 'translate(48,118) scale(1.34)' if is_tall(look)
        else 'translate(49,117) scale(1.6)')
    return f'<g transform="{place}">{figure(look, Pose())}</g>'


def finer(svg, times):
    """The same drawing for where it is shown so much larger: its outlines stay as thin as all others. Where an arm is a wide line below a narrower one, the outline is what looks out on both sides."""
    def width(found):
        old = float(found[2])
        return f'{found[1]}{old / times if old < 2.6 else old - 2 * .7 * (1 - 1 / times):.2f}'
    svg = re.sub(r'(href="emoji:[^:]+:)([\d.]+)', lambda found: f'{found[1]}{float(found[2]) * times:.2f}', svg)
    return re.sub(rf'(stroke="{OUTLINE}" stroke-width=")([\d.]+)', width, svg)


def proud(model):
    """Staff from head to foot, for where it is shown off. A cleaner keeps the broom."""
    look = look_of(model)
    look = replace(look, mood='happy', holds='broom') if base_of(model) >= 5000 else replace(look, mood='happy')
    return f'<g transform="translate(75,190) scale(2.4)">{shadow()}{finer(figure(look, Pose(hands=((2, 9), (-6, 19)) if look.holds else ((8, 21), (0, 0)))), 2)}</g>'


def thankful(model, healed):
    """A patient from head to foot, without a shadow: whoever is well throws both arms up."""
    look = look_of(model, healed)
    pose = Pose(hands=((6, 21), (-6, 21))) if healed else Pose()
    return f'<g transform="translate(55,154) scale(1.8)">{finer(figure(look, pose), 1.4)}</g>'


LARGE = 1.8


def picture_and_large(name, draw):
    picture(name, 100, 100, draw)
    picture(name + '_large', 100 * LARGE, 100 * LARGE, lambda: f'<g transform="scale({LARGE})">{finer(draw(), LARGE)}</g>')


for model in MODELS:
    if model >= 300000:
        ill, cured = PATIENTS[model]['image_id1'], PATIENTS[model]['image_feal']
        # Who has one number for both has two faces all the same.
        well = cured if cured != ill else f'{ill}_well'
        for face in range(int(MODELS[model]['faces'])):
            for name, healed in ((ill, False), (well, True)):
                picture_and_large(with_face(f'model/image/patient_{name}', face), lambda model=model, healed=healed, face=face: portrait(model, healed, face))
        for name, healed in ((ill, False), (well, True)):
            picture(f'model/proud/patient_{name}', 110, 160, lambda model=model, healed=healed: thankful(model, healed))
    elif model >= 3000:             # 30100 is how 3010 looks in its best gear
        kind = {'3': 'doctor', '4': 'nurse', '5': 'cleaner'}[str(model)[0]]
        picture_and_large(f'model/image/{kind}_{model}', lambda model=model: portrait(model))
        picture(f'model/proud/{kind}_{model}', 150, 200, lambda model=model: proud(model))

# Who comes for a price stands in the store from head to foot, and large where few stand there.
for name, model in (('inspector', 800), ('thief', 799)):
    picture(f'expansion_store/expansion_{name}_large', 240, 260, lambda model=model:
        f'<g transform="translate(120,240) scale(3.13)">{finer(figure(look_of(model), Pose()), 2.2)}</g>')
