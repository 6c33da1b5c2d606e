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
PORTRAITS = {int(row['id']): (row['image_id1'], row['image_feal']) for row in table('res/data/patient.tsv')}
MODELS = {int(row['id']): row for row in table('res/data/model.tsv')}
WIDE, HIGH = 80, 90             # of a frame; the feet stand 10 points above its lower edge, those of a cleaner 20
TALL = 'hat:', 'over:', 'bunny', 'donkey', 'antennae', 'crown', 'nightcap', 'gnome', 'chef'     # these need more room

# How a patient sits, lies or stands while it is treated; room types that are not named here seat it on a chair.
TREATED = {'201': Pose(seat=6, hands=((5, 1), (8, 1)), mood='scared'),
    '202': Pose(seat=6, lean=-14, nod=-6, hands=((3, 0), (6, 0)), mood='asleep'),
    '104': Pose(seat=6, lean=-16, nod=-4, hands=((2, 1), (5, 1)), mood='asleep')}


def base_of(model):
    """Full exclusive gear makes another model of the same person."""
    return model if model in LOOKS else model // 10


# Tools that float beside their owner, who works with them.
FLOATING = {3014: 'over:📖'}

# What shows over staff whose skill is at work, or has worn them out.
SKILLED = {3021: 'over:✨', 3033: 'over:💤'}


def look_of(model, healed=False):
    """What a patient lost with its illness stands in the column "ill": things, and `field:value` for what replaces a part of the look."""
    base = LOOKS[base_of(model)]
    look = Look(**{name: base[name] for name in ('dress', 'coat', 'legs', 'skin', 'hair', 'cut')},
        wears=tuple(base['wears'].split()) if base['wears'] != '-' else ())
    if model not in LOOKS:          # full exclusive gear
        look = replace(look, wears=('cape', 'trim') + look.wears, coat=look.coat if look.dress == 'overall' else shade(look.coat, 1.1))
    if healed and model in SKILLED:
        return replace(look, wears=look.wears + (SKILLED[model],))
    if base['ill'] == '-' or healed:
        return replace(look, mood='happy') if healed else look
    parts = {field.name for field in fields(Look)}
    signs = [sign.partition(':') for sign in base['ill'].split()]
    changes = {key: value for key, _, value in signs if key in parts and value}
    worn = tuple(key + mark + value for key, mark, value in signs if not (key in parts and value))
    return replace(look, wears=look.wears + worn, **changes)


def is_tall(look):
    return bool(look.head) or any(thing.startswith(TALL) for thing in look.wears)


CHAIR = chair(Space(0, 8), 0, 0, PINK, '-y')


@cache
def frame(look, pose, back, low, below=''):
    wide = 140 if look.holds == 'scythe' else WIDE
    if look.holds and pose.holds == 'syringe':      # who brings something of their own works with that
        pose = replace(pose, holds=None)
    high = HIGH + 18 * is_tall(look)
    body = f'<g transform="translate({wide / 2},{high - 10})">{below or ("" if pose.seat else shadow())}{figure(look, pose, back)}</g>'
    return (wide, high + 10 if low else high, body if back else f'<g transform="translate({wide},0) scale(-1,1)">{body}</g>')


def frames(model, healed=False):
    """Every animation that the table counts frames for. At 12 frames a second most drawings stand for several frames."""
    row, look = MODELS[model], look_of(model, healed)
    stem = row['action_file_heal' if healed else 'action_file']
    low = 'cleaner' in row['path']
    if low:
        look = replace(look, holds='broom')

    def animation(part, count, drawings, move, back=False, look=look):
        drawings = min(drawings, count)
        for i in range(count):
            yield f'{stem}_{part}_{i + 1:04}', *frame(look, move(i * drawings // count, drawings), back, low)

    leaves = healed and model not in SKILLED
    own = moves.OWN.get(base_of(model), {})
    actions = moves.LEAVING if leaves else moves.CLEANING if low else moves.STAFF | own
    for action, (move, drawings) in actions.items():
        tool = FLOATING.get(base_of(model)) if action in own else None
        for letter, back in (('a', True), ('b', False)):
            yield from animation(f'{action}_{letter}', int(row['action_' + action]), drawings, move, back,
                replace(look, wears=look.wears + (tool,)) if tool else look)
    for letter, back in (('a', True), ('b', False)):
        drawn = [frame(look, pose, back, low) for pose, stay in moves.WAITING for _ in range(stay)]
        yield from ((f'{stem}_wait_{letter}_{i + 1:04}', *drawing) for i, drawing in enumerate(drawn))
    if healed:
        return
    yield from animation('cure', int(row['action_cure']), 3, moves.cure)
    if '/patient/' in row['path']:
        for room in ('100', '101', '104', '109', '201', '202', '205'):
            yield f'{stem}_{room}_{int(row["action_sit"]):04}', *frame(look, TREATED.get(room, moves.sit(0, 1)), False, low,
                CHAIR if room == '100' else '')
        yield from animation('200', 10, 5, moves.swallow)
        yield from animation('207', 8, 4, moves.float_)


def model_sheet(row, healed=False):
    name = (row['path'] + row['file_heal' if healed else 'file']).removeprefix('res/')
    sheet(name, lambda: list(frames(int(row['id']), healed)), apart=True)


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
    model_sheet(row)
    if row['file_heal'] != row['file']:
        model_sheet(row, healed=True)


# --- portraits: head and shoulders on nothing, for cards and lists ---

def portrait(model, healed=False):
    look = replace(look_of(model, healed), holds='')
    # Patients wear their illness on their heads. Of the staff one sees the face.
    place = 'translate(48,118) scale(1.4)' if model >= 300000 or is_tall(look) else 'translate(49,117) scale(1.6)'
    return f'<g transform="{place}">{figure(look, Pose())}</g>'


def finer(svg, times):
    """The same drawing for where it is shown so much larger: its outlines stay as thin as all others. Where an arm is a wide line below a narrower one, the outline is what looks out on both sides."""
    def width(found):
        old = float(found[2])
        return f'{found[1]}{old / times if old < 2.6 else old - 2 * .7 * (1 - 1 / times):.2f}'
    svg = re.sub(r'(href="emoji:[^:]+:)([\d.]+)', lambda found: f'{found[1]}{float(found[2]) * times:.2f}', svg)
    return re.sub(rf'(stroke="{OUTLINE}" stroke-width=")([\d.]+)', width, svg)


LARGE = 1.8


def picture_and_large(name, draw):
    picture(name, 100, 100, draw)
    picture(name + '_large', 100 * LARGE, 100 * LARGE, lambda: f'<g transform="scale({LARGE})">{finer(draw(), LARGE)}</g>')


for model in MODELS:
    if model >= 300000:
        ill, cured = PORTRAITS[model]
        picture_and_large(f'model/image/patient_{ill}', lambda model=model: portrait(model))
        # Who has one number for both has two faces all the same.
        well = cured if cured != ill else f'{ill}_well'
        picture_and_large(f'model/image/patient_{well}', lambda model=model: portrait(model, True))
    elif model >= 3000:             # 30100 is how 3010 looks in its best gear
        kind = {'3': 'doctor', '4': 'nurse', '5': 'cleaner'}[str(model)[0]]
        picture_and_large(f'model/image/{kind}_{model}', lambda model=model: portrait(model))

# Who comes for a price stands in the store from head to foot, and large where few stand there.
for name, model in (('inspector', 800), ('thief', 799)):
    picture(f'expansion_store/expansion_{name}_large', 240, 260, lambda model=model:
        f'<g transform="translate(120,240) scale(3.13)">{finer(figure(look_of(model), Pose()), 2.2)}</g>')
