"""Turns what a recipe has handed in into files: each function gives their names and contents."""
import base64
import os
import re
import struct
import zlib

PIXELS = 2              # a point
WIDEST = 2048           # pixels of a sheet


def start():
    """Loads the drawing library; a run with nothing to draw does without."""
    global cairo, Rsvg
    import cairo
    import gi
    gi.require_version('Rsvg', '2.0')
    from gi.repository import Rsvg


def draw_picture(work, content):
    yield work.name + '.png', png(paint(*work.size, content))


def draw_file(work, content):
    yield work.name + '.png', png(paint_whole(content))


def write_text(work, content):
    yield work.name, content.encode()


def paint(width, height, body):
    return paint_whole(f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">{body}</svg>')


def paint_whole(svg):
    svg = re.sub('"emoji:([^":]+):([0-9.]+)"', lambda found: f'"{glyph(found.group(1), float(found.group(2)))}"', svg)
    handle = Rsvg.Handle.new_from_data(svg.encode())
    size = handle.get_intrinsic_size_in_pixels()
    area = Rsvg.Rectangle()
    area.width, area.height = round(size.out_width * PIXELS), round(size.out_height * PIXELS)
    surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, int(area.width), int(area.height))
    handle.render_document(cairo.Context(surface), area)
    return surface


glyphs = {}
RIM = """<filter id="rim" x="-.2" y="-.2" width="1.4" height="1.4" color-interpolation-filters="sRGB">
<feMorphology in="SourceAlpha" operator="dilate" radius="1.3"/><feGaussianBlur stdDeviation=".35"/>
<feComponentTransfer result="wide"><feFuncA type="linear" slope="1.7"/></feComponentTransfer>
<feFlood flood-color="#43405e"/><feComposite in2="wide" operator="in" result="edge"/>
<feMerge><feMergeNode in="edge"/><feMergeNode in="SourceGraphic"/></feMerge></filter>"""


def glyph(character, size):
    """A glyph of the colour font in our outline, as a data address: librsvg itself draws those fonts in black."""
    if (character, size) not in glyphs:
        surface = cairo.ImageSurface(cairo.FORMAT_ARGB32, 160, 160)
        context = cairo.Context(surface)
        context.select_font_face('Noto Color Emoji')
        context.set_font_size(124)
        box = context.text_extents(character)
        context.move_to(80 - box.width / 2 - box.x_bearing, 80 - box.height / 2 - box.y_bearing)
        context.show_text(character)
        room = size * 1.2
        glyphs[character, size] = address(paint(room, room, f'{RIM}<image x="{size * .1}" y="{size * .1}" width="{size}" height="{size}" filter="url(#rim)" href="{address(surface)}"/>'))
    return glyphs[character, size]


def address(surface):
    return 'data:image/png;base64,' + base64.b64encode(png(surface)).decode()


class Unmultiplied(dict):
    """A half-transparent pixel as cairo has it -> the same with its full colours. A picture has few different ones."""

    def __missing__(self, pixel):
        alpha = pixel >> 24
        colours = (min(255, ((pixel >> shift & 255) * 255 + alpha // 2) // alpha) << shift for shift in (0, 8, 16))
        self[pixel] = alpha << 24 | sum(colours)
        return self[pixel]


unmultiplied = Unmultiplied()


def png(surface):
    """Written without the usual filters: flat colours take less room that way, and load three times as fast."""
    surface.flush()
    width, height, stride = surface.get_width(), surface.get_height(), surface.get_stride()
    data = bytearray(surface.get_data())        # blue, green, red, alpha
    alphas, pixels = bytes(data[3::4]), memoryview(data).cast('I')
    for half_seen in re.finditer(b'[\x01-\xfe]', alphas):
        i = half_seen.start()
        pixels[i] = unmultiplied[pixels[i]]
    data[0::4], data[2::4] = data[2::4], data[0::4]
    rows = b''.join(b'\0' + data[y * stride:y * stride + width * 4] for y in range(height))
    return b'\x89PNG\r\n\x1a\n' + b''.join(
        struct.pack('>I', len(body)) + name + body + struct.pack('>I', zlib.crc32(name + body))
        for name, body in ((b'IHDR', struct.pack('>IIBBBBB', width, height, 8, 6, 0, 0, 0)),
                           (b'IDAT', zlib.compress(rows)), (b'IEND', b'')))


# --- sheets ---

def draw_sheet(work, frames):
    """Puts the frames, without their empty margins, into a picture, and says in a text file where each lies."""
    base = work.name.removesuffix('.sheet')
    lines = []
    for name, group in groups(frames).items() if work.apart else (('frames', frames),):
        picture = f'{base}.{name}.png'      # a single picture may have the sheet's name
        data, places = draw_frames(group, rimmed if work.apart else lambda surface: surface)
        lines += [f'image {os.path.basename(picture)}', *places]
        yield picture, data
    yield work.name, ('\n'.join(lines) + '\n').encode()


def groups(frames):
    """The frames of each animation, and all that stand alone together."""
    names = [re.sub(r'_?\d+$', '', frame[0]) for frame in frames]
    stem, found = os.path.commonprefix(names), {}
    for name, frame in zip(names, frames):
        own = name[len(stem):].strip('_') if names.count(name) > 1 else ''
        found.setdefault(own or 'frames', []).append(frame)
    return found


SEEN = bytes(alpha if alpha > 110 else 0 for alpha in range(256))


def rimmed(surface):
    """A thin light edge around whoever is drawn, but not around the shadow: in a crowd, one tells them apart."""
    surface.flush()
    width, height = surface.get_width(), surface.get_height()
    stride = cairo.ImageSurface.format_stride_for_width(cairo.FORMAT_A8, width)
    alphas, seen = bytes(surface.get_data())[3::4].translate(SEEN), bytearray(stride * height)
    for y in range(height):
        seen[y * stride:y * stride + width] = alphas[y * width:(y + 1) * width]
    body = cairo.ImageSurface.create_for_data(seen, cairo.FORMAT_A8, width, height)
    edge = cairo.ImageSurface(cairo.FORMAT_ARGB32, width, height)
    context = cairo.Context(edge)
    context.set_source_rgb(1, .99, .96)
    for x, y in ((2, 0), (-2, 0), (0, 2), (0, -2), (1.4, 1.4), (-1.4, 1.4), (1.4, -1.4), (-1.4, -1.4)):
        context.mask_surface(body, x, y)
    context = cairo.Context(surface)
    context.set_operator(cairo.OPERATOR_DEST_OVER)
    context.set_source_surface(edge)
    context.paint_with_alpha(.8)
    return surface


def draw_frames(frames, finish):
    """Their picture, and a line for each of them."""
    images, places, painted = {}, [], {}
    for name, *drawing in frames:
        drawing = tuple(drawing)
        if drawing not in painted:
            painted[drawing] = trim(finish(paint(*drawing)))
        part, *margins = painted[drawing]
        key = (part.get_width(), part.get_height(), bytes(part.get_data()))
        images.setdefault(key, part)
        places.append((name, key, *margins))
    spots, width, height = pack(images)
    whole = cairo.ImageSurface(cairo.FORMAT_ARGB32, width, height)
    context = cairo.Context(whole)
    for key, part in images.items():
        context.set_source_surface(part, *spots[key])
        context.paint()
    return png(whole), [f'{name} {spots[key][0]} {spots[key][1]} {key[0]} {key[1]} {left} {top} {full_width} {full_height}'
                        for name, key, left, top, full_width, full_height in places]


def trim(surface):
    """What is drawn, then its distance from the left and the top, and the whole width and height."""
    surface.flush()
    width, height, stride = surface.get_width(), surface.get_height(), surface.get_stride()
    data = bytes(surface.get_data())
    rows = [data[y * stride:y * stride + width * 4] for y in range(height)]
    drawn = [y for y, row in enumerate(rows) if row.strip(b'\0')] or [0]
    left = min((len(rows[y]) - len(rows[y].lstrip(b'\0'))) // 4 for y in drawn)
    right = max(max((len(rows[y].rstrip(b'\0')) + 3) // 4 for y in drawn), left + 1)
    left = min(left, right - 1)
    part = cairo.ImageSurface(cairo.FORMAT_ARGB32, right - left, drawn[-1] + 1 - drawn[0])
    context = cairo.Context(part)
    context.set_source_surface(surface, -left, -drawn[0])
    context.paint()
    part.flush()
    return part, left, drawn[0], width, height


def pack(images):
    """Rows of images, the highest first, two pixels apart."""
    area = sum((key[0] + 2) * (key[1] + 2) for key in images)
    limit = min(WIDEST, max(int(area ** .5 * 1.1), max(key[0] for key in images)))
    x = y = row = widest = 0
    spots = {}
    for key in sorted(images, key=lambda key: (-key[1], -key[0], key[2])):
        if x and x + key[0] > limit:
            x, y, row = 0, y + row + 2, 0
        spots[key] = x, y
        row, x = max(row, key[1]), x + key[0] + 2
        widest = max(widest, x - 2)
    return spots, widest, y + row


KINDS = {'picture': draw_picture, 'file': draw_file, 'sheet': draw_sheet, 'text': write_text}
