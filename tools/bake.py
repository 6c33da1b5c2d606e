#!/usr/bin/python3
"""Draws the game's art: what stands in res/art becomes pictures, sheets and sounds in the folder named.

    tools/bake.py build/art                       draw what has changed
    tools/bake.py build/art --show 'kit/*' a.png  the same, then put the pictures with these names on one picture
    tools/bake.py build/art --missing             the same, then list the names of the game that nothing answers

JOBS says how many draw at once. The stamp in the folder makes a run with nothing to do short; under it, a picture is
drawn again only when its own SVG text has changed. Files are replaced whole, so a game that runs may go on reading.
"""
import fcntl
import fnmatch
import hashlib
import io
import json
import os
import re
import shutil
import sys
import time
import wave

import paint

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
ART = os.path.join(ROOT, 'res', 'art')
PLAN = os.path.join(ROOT, 'tools', 'map', 'plan.py')      # the ground and the buildings follow it


def main(out, *wish):
    os.makedirs(out, exist_ok=True)
    stamp, path = stamp_of_sources(), os.path.join(out, 'stamp')
    if read(path) != stamp:
        with open(os.path.join(out, 'lock'), 'w') as lock:
            fcntl.flock(lock, fcntl.LOCK_EX)
            if read(path) != stamp:
                bake(out, tells=not wish)
                replace(path, stamp.encode())
    if wish[:1] == ('--show',):
        show(out, *wish[1:])
    elif wish[:1] == ('--missing',):
        print('\n'.join(missing(out)))


# --- what has changed ---

def source_files():
    """All of res/art, the tables that its recipes name, and the tool itself."""
    tables = set()
    for folder, inner, files in os.walk(ART):
        inner[:] = sorted(name for name in inner if name != '__pycache__')
        for name in sorted(files):
            path = os.path.join(folder, name)
            if name.endswith('.py'):
                tables |= tables_of(path)
            if not name.endswith('.tsv'):
                yield path
    yield from sorted(tables)
    yield from (PLAN, os.path.abspath(__file__), paint.__file__)


def tables_of(recipe):
    return {os.path.join(ROOT, name) for name in re.findall(r"'(res/[\w/]+\.tsv)'", read(recipe))}


def stamp_of_sources():
    facts = []
    for path in source_files():
        info = os.stat(path)
        facts.append((os.path.relpath(path, ROOT), info.st_size, info.st_mtime_ns))
    return digest(repr(facts).encode())


def read(path):
    try:
        with open(path) as file:
            return file.read()
    except FileNotFoundError:
        return ''


def digest(data):
    return hashlib.sha256(data).hexdigest()[:24]


def replace(path, data):
    os.makedirs(os.path.dirname(path), exist_ok=True)
    part = f'{path}.{os.getpid()}'
    with open(part, 'wb') as file:
        file.write(data)
    os.replace(part, path)


# --- drawing what has changed ---

def collect():
    """Runs every recipe. Each work depends on its own, on the recipes and tables that this one names, and on the studio."""
    sys.dont_write_bytecode = True
    sys.path.insert(0, ART)
    from studio import easel
    recipes, shared = [], hashlib.sha256()
    for path in source_files():
        inside = os.path.relpath(path, ART)
        if inside.endswith('.svg'):
            easel.works[inside[:-4]] = easel.Work('file', inside[:-4], None, read(path))
            easel.works[inside[:-4]].source = digest(read(path).encode())
        elif inside.endswith('.py') and os.sep not in inside:
            recipes.append(path)
        elif not inside.endswith('.tsv'):
            shared.update(read(path).encode())
    for path in recipes:
        __import__(os.path.basename(path)[:-3])
    sources = {path: digest(shared.digest() + b''.join(read(file).encode() for file in sorted(used_by(path)))) for path in recipes}
    for work in easel.works.values():
        work.source = work.source or sources[work.recipe]
    return easel.works


def used_by(recipe, known=()):
    """A recipe, its tables, and the same of those that it imports."""
    found = {recipe, *known} | tables_of(recipe)
    for name in re.findall(r'^(?:from|import) (\w+)', read(recipe), re.MULTILINE):
        path = os.path.join(ART, name + '.py')
        if path not in found and os.path.exists(path):
            found |= used_by(path, found)
    return found


def bake(out, tells):
    """Tells how far it is in the words of ninja, which tools/build.sh reads."""
    import multiprocessing
    global works, folder
    works, folder = collect(), out
    index = json.loads(read(os.path.join(out, 'index')) or '{}')
    looks = {work.source: {} for work in works.values()}
    for source in looks:
        looks[source] = json.loads(read(os.path.join(CACHE, source)) or '{}')
    tasks = [(name, index.get(name), looks[work.source].get(name)) for name, work in works.items()
             if name not in index or index[name]['source'] != work.source or not stored(out, index[name])]
    kept = {name: index[name] for name in works if name in index}
    jobs = int(os.environ.get('JOBS') or os.cpu_count())
    tasks.sort(key=lambda task: digest(task[0].encode()))     # mixed: so the first tell how long all take
    if tasks:
        paint.start()
        with multiprocessing.get_context('fork').Pool(min(jobs, len(tasks))) as pool:
            try:
                for number, (name, entry) in enumerate(pool.imap_unordered(draw, tasks, 4), 1):
                    kept[name] = entry
                    if tells:
                        print(f'[{number}/{len(tasks)}]', flush=True)
            except RuntimeError:
                write_index(out, index | kept)
                raise
        for source, known in looks.items():
            drawn = {name: entry['look'] for name, entry in kept.items() if entry['source'] == source}
            if drawn != known:
                replace(os.path.join(CACHE, source), json.dumps(drawn).encode())
        forget()
    wanted = {file for entry in kept.values() for file in entry['files']}
    for entry in index.values():
        for file in set(entry['files']) - wanted:
            if os.path.exists(os.path.join(out, file)):
                os.remove(os.path.join(out, file))
    from studio import easel
    lines = (f'{name}.png {" ".join(map(str, sides))}\n' for name, sides in sorted(easel.borders.items()))
    replace(os.path.join(out, 'kit/borders.txt'), ''.join(lines).encode())
    write_index(out, kept)


def write_index(out, entries):
    replace(os.path.join(out, 'index'), json.dumps(entries, indent=0, sort_keys=True).encode())


def stored(out, entry):
    return all(os.path.exists(os.path.join(out, file)) for file in entry['files'])


def draw(task):
    """`look` is what the same sources have led to before, here or in another checkout."""
    name, known, look = task
    work, content = works[name], None
    try:
        if not look:
            content = work.content()
            look = digest(repr((work.kind, work.name, work.size, work.apart, content, read(paint.__file__))).encode())
        files = known['files'] if known and known['look'] == look and stored(folder, known) else recall(look)
        if not files:
            write = write_sound if work.kind == 'sound' else paint.KINDS[work.kind]
            files = [store(name, data) for name, data in write(work, content or work.content())]
            remember(look, files)
    except Exception as error:
        raise RuntimeError(f'{name}: {error}') from error
    return name, {'source': work.source, 'look': look, 'files': files}


def write_sound(work, content):
    sides, frames = content
    data = io.BytesIO()
    with wave.open(data, 'wb') as file:
        file.setnchannels(sides)
        file.setsampwidth(2)
        file.setframerate(work.size)
        file.writeframes(frames)
    yield work.name + '.wav', data.getvalue()


def store(name, data):
    replace(os.path.join(folder, name), data)
    return name


# --- what other checkouts have drawn: a folder for each drawing, named for its content; a list of them for each recipe ---

CACHE = os.path.join(os.environ.get('XDG_CACHE_HOME') or os.path.expanduser('~/.cache'), 'hospital-art')


def recall(look):
    found, files = os.path.join(CACHE, look), []
    for inner, _, names in os.walk(found):
        for name in names:
            file = os.path.relpath(os.path.join(inner, name), found)
            link(os.path.join(inner, name), os.path.join(folder, file))
            files.append(file)
    if files:
        os.utime(found)
    return sorted(files)


def remember(look, files):
    """Built aside and moved into place, so that nobody ever finds half a drawing."""
    part = os.path.join(CACHE, f'{look}.{os.getpid()}')
    for file in files:
        link(os.path.join(folder, file), os.path.join(part, file))
    try:
        os.rename(part, os.path.join(CACHE, look))
    except OSError:
        shutil.rmtree(part)


def link(source, target):
    os.makedirs(os.path.dirname(target), exist_ok=True)
    part = f'{target}.{os.getpid()}'
    try:
        os.link(source, part)
    except OSError:
        shutil.copyfile(source, part)
    os.replace(part, target)
    if os.path.exists(part):        # two names of one file: nothing was moved
        os.remove(part)


def forget(days=2):
    oldest = time.time() - days * 86400
    for entry in os.scandir(CACHE) if os.path.isdir(CACHE) else ():
        if entry.stat().st_mtime < oldest:
            (shutil.rmtree if entry.is_dir() else os.remove)(entry.path)


# --- looking at it ---

def show(out, pattern, path, zoom='1'):
    """Every picture whose name fits the pattern, on grass-coloured ground, with its name."""
    import cairo
    index = json.loads(read(os.path.join(out, 'index')))
    files = [file for name in sorted(index) if fnmatch.fnmatch(name, pattern) for file in index[name]['files'] if file.endswith('.png')]
    zoom, x, y, row, width, places = float(zoom), 8, 8, 0, 1500, []
    for file in files:
        image = cairo.ImageSurface.create_from_png(os.path.join(out, file))
        wide, high = image.get_width() * zoom, image.get_height() * zoom
        cell = max(wide, 90) + 12
        if x > 8 and x + cell > width:
            x, y, row = 8, y + row + 24, 0
        places.append((image, file, x, y))
        x, row = x + cell, max(row, high)
    surface = cairo.ImageSurface(cairo.FORMAT_RGB24, width, int(y + row + 24))
    context = cairo.Context(surface)
    context.set_source_rgb(.62, .76, .56)
    context.paint()
    context.select_font_face('Noto Sans')
    context.set_font_size(11)
    for image, file, x, y in places:
        context.save()
        context.translate(x, y)
        context.scale(zoom, zoom)
        context.set_source_surface(image)
        context.paint()
        context.restore()
        context.set_source_rgb(.1, .1, .2)
        context.move_to(x, y + image.get_height() * zoom + 12)
        context.show_text(os.path.basename(file)[:-4])
    surface.write_to_png(path)


def missing(out):
    """Whole names only: one that the code puts together shows itself in the game, as a plate with the name."""
    drawn = set()
    for name in json.loads(read(os.path.join(out, 'index'))):
        drawn.add(name.removesuffix('.sheet'))
        if name.endswith('.sheet'):
            drawn.update(line.split(' ')[0] for line in read(os.path.join(out, name)).splitlines())
    named = re.compile(r'"(?:res/)?([\w/-]+/[\w-]+)\.(?:png|jpg|plist|mp3|pvr\.ccz)"|\b(?:image|sheet)=([\w/-]+)')
    for top in ('src/app', 'src/framework', 'src/ui', 'res'):
        for folder, _, files in os.walk(os.path.join(ROOT, top)):
            for file in sorted(files):
                if file.endswith(('.cpp', '.h', '.layout')):
                    names = {one or other for one, other in named.findall(read(os.path.join(folder, file)))}
                    yield from (f'{os.path.relpath(os.path.join(folder, file), ROOT)}: {name}' for name in sorted(names - drawn))


if __name__ == '__main__':
    if len(sys.argv) < 2 or sys.argv[1].startswith('-'):
        sys.exit(__doc__)
    main(*sys.argv[1:])
