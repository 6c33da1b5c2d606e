"""Officers, the staff that is hired for gems: whole figures, their skills."""
from people import look_of
from studio.easel import picture, table
from studio.figure import Pose, figure
from studio.ink import SHADOW, VIOLET, disc, glyph, oval, shade

SKILLS = '⏰🌀💰🧹😁👓🌙🍵🔔❤🥼🔍🔋🤗🪡🌹🏮💨✨🎀🍪👽🍶🛫🎧☀🍬'


def portrait(look):
    size = 2.2 if 'bunny' in look.wears else 2.5
    return f'<g transform="translate(100,214) scale({size})">{oval(0, 0, 22, 8, SHADOW, fill_opacity=.2)}{figure(look, Pose(hands=((2, 6), (0, 0)), mood="happy"))}</g>'


for row in table('res/data/employee.tsv'):
    if int(row['id']) >= 40000 or row['type1'] == '1':
        picture(f'officer/staff_{row["id"]}_img', 200, 240, lambda row=row: portrait(look_of(int(row['image_id']))))
for code, character in enumerate(SKILLS, 1):
    picture(f'officer/staff_{code}_skill', 56, 56,
        disc(28, 29.4, 25, shade(VIOLET, .72), width=2) + disc(28, 27, 25, VIOLET, width=2) + disc(28, 27, 18.6, '#fffdf8', 'none', 0)
        + glyph(character, 28, 27, 26))
