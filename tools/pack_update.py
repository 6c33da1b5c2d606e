#!/usr/bin/env python3
"""Packs a folder with newer content into an update, for the web server to offer.

The folder looks like res/, with pictures and sounds as in build/art/, and holds only what changes: data/lang/en.tsv,
ui/..., img/... Every game that starts afterwards fetches it, and uses these files in place of its own. What earlier
updates for the same app have brought stays, but for the files that are in the folder again.
"""
import argparse
import glob
import hashlib
import io
import json
import os
import pathlib
import re
import zipfile

DATA = pathlib.Path(os.environ.get('XDG_DATA_HOME') or pathlib.Path.home() / '.local/share') / 'sunny-hospital'
TREE = pathlib.Path(__file__).parent.parent
THIS_APP = re.search('"(.+)"', (TREE / 'src/framework/game_version.h').read_text())[1]
FOR_EVERYBODY, FOR_TESTERS = 140272, -1
# src/app/update/update.cpp fetches no more.
LARGEST = 256 << 20


def pack(folder):
    """The same files always give the same archive, so that nobody fetches them twice."""
    archive = io.BytesIO()
    with zipfile.ZipFile(archive, 'w', zipfile.ZIP_DEFLATED) as target:
        # Also what lies behind links.
        for name in sorted(glob.glob('**', root_dir=folder, recursive=True)):
            if (folder / name).is_file():
                entry = zipfile.ZipInfo(name, (2020, 1, 1, 0, 0, 0))
                entry.compress_type = zipfile.ZIP_DEFLATED
                target.writestr(entry, (folder / name).read_bytes())
    return archive.getvalue()


def read(path):
    return json.loads(path.read_text(encoding='utf-8')) if path.exists() else {}


def write(path, document):
    """In one step: a game may be reading it."""
    fresh = path.with_suffix('.new')
    fresh.write_text(json.dumps(document, indent=1, ensure_ascii=False), encoding='utf-8')
    fresh.replace(path)


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument('folder', type=pathlib.Path)
    parser.add_argument('version', help='what this content is called, such as 2024.5: another one than before')
    parser.add_argument('--web', type=pathlib.Path, default=DATA / 'web', help='the web server\'s folder (%(default)s)')
    parser.add_argument('--app', default=THIS_APP, help='the version of the app that it is for (%(default)s)')
    parser.add_argument('--testers', nargs='*', type=int, metavar='NUMBER', help='only these players get it: the number stands in their menu')
    options = parser.parse_args()
    if not options.folder.is_dir():
        parser.error(f'there is no folder {options.folder}')
    if not any((TREE / part / path.name).exists() for part in ('res', 'build/art') for path in options.folder.iterdir()):
        parser.error(f'the game would find nothing in {options.folder}: it has to look like res/, with data/ or ui/ in it')
    if (options.web / 'hospitals.db').exists():
        parser.error(f'a server has its data in {options.web}: what it offers lies in {options.web}/web')

    packed = pack(options.folder)
    if len(packed) > LARGEST:
        parser.error(f'{options.folder} is too large: games fetch up to {LARGEST >> 20} MB at once, packed')
    # A date may have strokes, and the name of a file may not.
    archive = options.web / 'update' / f'{options.version.replace("/", "-")}.zip'
    asset = {'name': archive.name, 'md5': hashlib.md5(packed).hexdigest(), 'size': len(packed),
             'version': FOR_EVERYBODY if options.testers is None else FOR_TESTERS}
    # A new app brings all that earlier updates held.
    same_app = read(options.web / 'version.manifest').get('appVersionAndroid') == options.app
    before = read(options.web / 'project.manifest') if same_app else {}
    known = before.get('newassets', {}).get('resnew', [])
    if any(other['name'] == asset['name'] for other in known):
        parser.error(f'{options.version} is out already, and whoever has it would not fetch it again: name this one otherwise')
    archive.parent.mkdir(parents=True, exist_ok=True)
    archive.write_bytes(packed)
    # Whoever can't fetch one of them gets none.
    for gone in [other for other in known if not (archive.parent / other['name']).exists()]:
        print(f'{gone["name"]} is gone, and so is what it brought to the games')
        known.remove(gone)
    write(options.web / 'project.manifest', {
        'updateVersion': options.version,
        'newassets': {'resnew': known + [asset], 'src32': [], 'src64': []},
        'users': before.get('users', {}) | {str(player): True for player in options.testers or []}})
    # The one that games look at first comes last.
    write(options.web / 'version.manifest', {
        'updateVersion': options.version, 'appVersionIOS': options.app, 'appVersionAndroid': options.app})
    print(f'{archive}: {asset["size"]} bytes')


if __name__ == '__main__':
    main()
