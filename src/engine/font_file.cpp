/*
 * Turns a word into a width or an image with one font. HarfBuzz chooses the letters and their
 * places, FreeType makes their outlines and bitmaps, and these are blended into one image.
 * Outlines and bitmaps are kept between words, by letter and size. A font of fixed pictures takes
 * the same path at the one size it has, and the result is reduced at the end. Where the file
 * couldn't be opened there is no face, and the public methods return before they reach the private
 * ones, which rely on it.
 */
#include "engine/font_file.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <ranges>
#include <utility>
#include <vector>

#include "engine/log.h"
#include "engine/pixel_rows.h"

namespace engine {

namespace {

// How high a picture stands beside letters of size 1, and how far below the line it reaches.
constexpr float pictureHeight = 1.12f, pictureDepth = 0.18f;

// Null where there is no such file.
std::shared_ptr<void> mapped(const char* path, std::size_t& length) {
    const int handle = ::open(path, O_RDONLY | O_CLOEXEC);
    if (handle < 0) return nullptr;
    struct stat about {};
    void* const memory = ::fstat(handle, &about) == 0
                             ? ::mmap(nullptr, about.st_size, PROT_READ, MAP_PRIVATE, handle, 0)
                             : MAP_FAILED;
    ::close(handle);
    // An empty file ends here as well: a mapping of length 0 fails.
    if (memory == MAP_FAILED) return nullptr;
    length = about.st_size;
    // The mapping outlives the closed handle. Unmapping needs the length again, so the deleter
    // carries its own copy.
    return {memory, [length](void* all) { ::munmap(all, length); }};
}

// FreeType and HarfBuzz count in 64ths of a pixel.
constexpr int pixelBits = 6, pixel = 1 << pixelBits;
// A share of 0.05 at size 20 is 0.05 * 20 * 64 = 64, one whole pixel.
int inPixels(float share, int size) {
    return static_cast<int>(std::lround(share * static_cast<float>(size * pixel)));
}

// So many places of a pixel at which a letter may begin.
constexpr int parts = 4;
// None is larger.
constexpr int sizes = 1024;

// Makes one narrower that needs too much of its room, and tells where it stands in the middle of that.
FT_Pos fitDigit(FT_Glyph digit, FT_Pos room) {
    FT_BBox ink{};
    FT_Glyph_Get_CBox(digit, FT_GLYPH_BBOX_UNSCALED, &ink);
    constexpr FT_Fixed one = 1 << 16;
    // In a room of 640 the ink may take 512: ink 600 wide is scaled by 512 / 600, and narrower ink
    // is left as it is.
    const FT_Pos width = ink.xMax - ink.xMin, widest = room * 4 / 5;
    FT_Matrix narrower{width > widest ? one * widest / width : one, 0, 0, one};
    FT_Glyph_Transform(digit, &narrower, nullptr);
    // Leaves the same gap on both sides. Ink from 40 to 360 in a room of 640 moves by (640 - 400)
    // / 2 = 120, to 160 and 480.
    return (room - FT_MulFix(ink.xMin + ink.xMax, narrower.xx)) / 2;
}

// A letter, and where in the word it stands.
struct Placed {
    // Borrowed from the kept bitmaps, which must not be cleared while a word is being put
    // together.
    const FT_BitmapGlyphRec* letter;
    int x, y;

    PixelBox box() const {
        // FreeType counts a bitmap's top upwards from the line, while rows here count downwards.
        const int left = x + letter->left, top = y - letter->top;
        return {left, top, left + static_cast<int>(letter->bitmap.width),
                top + static_cast<int>(letter->bitmap.rows)};
    }
};

PixelBox boxOf(const std::vector<Placed>& word) {
    PixelBox all;
    for (const PixelBox box : word | std::views::transform(&Placed::box)) {
        // A space has no ink; its box would stretch the image for nothing.
        if (box.empty()) continue;
        all = all.empty() ? box
                          : PixelBox{std::min(all.left, box.left), std::min(all.top, box.top),
                                     std::max(all.right, box.right), std::max(all.bottom, box.bottom)};
    }
    return all;
}

Pixels pixelsOf(const std::vector<Placed>& word, const PixelBox& all) {
    Pixels pixels(all.width(), all.height());
    std::vector<std::uint32_t> row;
    for (const Placed& placed : word) {
        const FT_Bitmap& bitmap = placed.letter->bitmap;
        const PixelBox box = placed.box();
        row.resize(bitmap.width);
        for (int y = 0; y < box.height(); ++y) {
            const std::uint8_t* const from = bitmap.buffer + std::ptrdiff_t(y) * bitmap.pitch;
            // Coloured bitmaps have four bytes a pixel, with the alpha already multiplied in. The
            // others have one byte of coverage, which is repeated in all four: 0x80 becomes
            // 0x80808080, a half transparent white.
            if (bitmap.pixel_mode == FT_PIXEL_MODE_BGRA)
                std::memcpy(row.data(), from, row.size() * sizeof row[0]);
            else
                std::transform(from, from + row.size(), row.begin(),
                               [](std::uint32_t covered) { return covered * 0x01010101; });
            // Blended and not copied, since the boxes of neighbours may overlap and an empty
            // corner would wipe out the letter before.
            blendRow(pixels.row(box.top - all.top + y) + box.left - all.left, row.data(), box.width());
        }
    }
    return pixels;
}

}  // namespace

FontFile::FontFile(FT_Library library, const char* path, int index, Lettering lettering)
    : lettering_(lettering) {
    std::size_t length = 0;
    file_ = mapped(path, length);
    FT_Face face = nullptr;
    // FreeType doesn't copy the bytes, so the mapping has to live as long as the face.
    if (!file_ || FT_New_Memory_Face(library, static_cast<const FT_Byte*>(file_.get()),
                                     static_cast<FT_Long>(length), index, &face)) {
        logError("font " + std::string(path) + " can't be opened");
        return;
    }
    face_.reset(face);
    if (!FT_IS_SCALABLE(face)) FT_Select_Size(face, 0);
    // The blob only points into the mapping. Blob and tables can be released here because the font
    // made from them holds references of its own.
    const std::unique_ptr<hb_blob_t, Ends<hb_blob_destroy>> blob(
        hb_blob_create(static_cast<const char*>(file_.get()), static_cast<unsigned>(length),
                       HB_MEMORY_MODE_READONLY, nullptr, nullptr));
    const std::unique_ptr<hb_face_t, Ends<hb_face_destroy>> tables(
        hb_face_create(blob.get(), static_cast<unsigned>(index)));
    shaper_.reset(hb_font_create(tables.get()));
    FT_Stroker pen = nullptr;
    FT_Stroker_New(library, &pen);
    pen_.reset(pen);
}

bool FontFile::has(char32_t character) const {
    return face_ && FT_Get_Char_Index(face_.get(), character) != 0;
}

// A font has a program that fits its letters to a size, which takes as long as writing some: it runs once.
void FontFile::prepare(int size) {
    const auto [prepared, isNew] = prepared_.try_emplace(size);
    if (isNew && FT_New_Size(face_.get(), &prepared->second)) return;
    FT_Activate_Size(prepared->second);
    // This sets whichever size is active, so the new one has to be activated first. Later calls
    // for the same size only switch to it.
    if (isNew) FT_Set_Pixel_Sizes(face_.get(), 0, static_cast<FT_UInt>(size));
}

const FT_GlyphRec_* FontFile::outline(const Letter& letter, int size) {
    // Glyph 5 at size 20 has the key 5 * 1024 + 20 = 5140; sizes below 1024 can't run into the
    // next glyph.
    const auto [entry, isNew] =
        outlines_.try_emplace(std::uint64_t{letter.number} * sizes + static_cast<unsigned>(size));
    if (isNew) {
        const int radius = inPixels(lettering_.pen / 2, size);
        // Face and pen keep their last size, so they are set only when another one comes. Pictures
        // have a fixed size and skip this.
        if (!isPicture() && std::exchange(size_, size) != size) {
            prepare(size);
            FT_Stroker_Set(pen_.get(), radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        }
        FT_Glyph glyph = nullptr;
        // The entry stays null after a failure, so the same letter isn't tried again until the
        // outlines are cleared.
        if (FT_Load_Glyph(face_.get(), letter.number, FT_LOAD_COLOR) || FT_Get_Glyph(face_->glyph, &glyph))
            return nullptr;
        // Lower edges stay where the font has them, on whole pixels: they are sharp.
        FT_Vector place{0, radius};
        // Measured and narrowed before the pen goes over it, so the pen adds the same weight to a
        // narrowed digit as to the others.
        if (letter.room > 0) place.x = fitDigit(glyph, letter.room);
        if (radius > 0) FT_Glyph_StrokeBorder(&glyph, pen_.get(), false, true);
        FT_Glyph_Transform(glyph, nullptr, &place);
        entry->second.reset(glyph);
    }
    return entry->second.get();
}

const FT_BitmapGlyphRec* FontFile::drawn(const Letter& letter, int size) {
    // Rounds down to a quarter of a pixel: 101 is 1 pixel and 37 / 64, which gives part 2, drawn
    // half a pixel to the right. The whole pixel is added in write.
    const int part = (letter.x & (pixel - 1)) * parts / pixel;
    const auto [entry, isNew] =
        letters_.try_emplace((std::uint64_t{letter.number} * sizes + static_cast<unsigned>(size)) * parts +
                             static_cast<unsigned>(part));
    if (isNew) {
        FT_Glyph glyph = nullptr;
        const auto* const lines = outline(letter, size);
        // Rendering replaces the glyph it is given, and the outline is still needed for the other
        // parts of a pixel.
        if (!lines || FT_Glyph_Copy(const_cast<FT_Glyph>(lines), &glyph)) return nullptr;
        FT_Vector place{part * pixel / parts, 0};
        // A picture is a bitmap already and passes unchanged. If rendering fails, the copy is
        // freed below and the entry stays null.
        const bool isDrawn = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &place, true) == 0;
        Glyph drawn(glyph);
        if (isDrawn) entry->second = std::move(drawn);
    }
    return reinterpret_cast<const FT_BitmapGlyphRec*>(entry->second.get());
}

FontFile::Shape FontFile::shape(const std::string& text, int size) {
    const std::unique_ptr<hb_buffer_t, Ends<hb_buffer_destroy>> shaped(hb_buffer_create());
    hb_buffer_add_utf8(shaped.get(), text.data(), static_cast<int>(text.size()), 0, -1);
    hb_buffer_guess_segment_properties(shaped.get());
    // With this scale HarfBuzz answers in 64ths of a pixel of the size that is drawn.
    hb_font_set_scale(shaper_.get(), drawnSize(size) * pixel, drawnSize(size) * pixel);
    hb_shape(shaper_.get(), shaped.get(), nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* const glyphs = hb_buffer_get_glyph_infos(shaped.get(), &count);
    const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(shaped.get(), &count);

    // No screen shows more of a word that somebody has made endless.
    constexpr std::int64_t widest = (1 << 14) * pixel;
    // The room of a digit is rounded to whole pixels, so digits in a row begin at the same part of
    // one and share their bitmaps. A share of 0.58 at size 20 gives 742, which becomes 768, or 12
    // pixels.
    const int apart = inPixels(lettering_.apart, size),
              digit = (inPixels(lettering_.digit, size) + pixel / 2) / pixel * pixel;
    Shape shape;
    std::int64_t end = 0;
    for (unsigned i = 0; i < count; ++i) {
        // A cluster is a place in the UTF-8 bytes. No byte of a longer character lies between '0'
        // and '9', so one byte is enough to know a digit.
        const char character = text[glyphs[i].cluster];
        const bool isDigit = digit > 0 && character >= '0' && character <= '9';
        const int room = places[i].x_advance;
        // Letters beyond the limit are left out, but their room still counts towards the width.
        // The offset of a digit is ignored because it is centred in its room later, and heights
        // change sign because HarfBuzz counts them upwards.
        if (end < widest)
            shape.letters.push_back({glyphs[i].codepoint,
                                     static_cast<int>(end) + (isDigit ? 0 : places[i].x_offset),
                                     -((places[i].y_offset + pixel / 2) >> pixelBits), isDigit ? digit : 0});
        // A mark over a letter takes no room.
        end += isDigit ? digit : room > 0 ? room + apart : 0;
    }
    shape.width = static_cast<int>((end + pixel / 2) / pixel);
    return shape;
}

int FontFile::measure(const std::string& text, int size) {
    if (!face_) return 0;
    // The width of a picture is known only once it has been reduced, so it has to be drawn even
    // for measuring.
    return isPicture() ? write(text, size).width : shape(text, size).width;
}

Writing FontFile::write(const std::string& text, int size) {
    if (!face_) return {};
    constexpr std::size_t enough = 2000;
    // Has to happen before the first letter is drawn, as the word below holds pointers to the kept
    // bitmaps. One word may therefore go beyond the limit until the next call.
    for (auto* const kept : {&outlines_, &letters_}) {
        if (kept->size() > enough) kept->clear();
    }
    const Shape shape = this->shape(text, size);
    std::vector<Placed> word;
    for (const Letter& letter : shape.letters) {
        // A letter that can't be drawn is left out, while its room stays in the width.
        if (const auto* const drawn = this->drawn(letter, drawnSize(size)))
            word.push_back({drawn, letter.x >> pixelBits, letter.y});
    }

    const PixelBox box = boxOf(word);
    Writing writing{pixelsOf(word, box), box.left, box.top, shape.width, isPicture()};
    if (isPicture() && !box.empty()) {
        // At size 20 a picture should be 22.4 pixels high: a box of 112 is reduced to a fifth. A
        // smaller one is never enlarged.
        const float ratio = static_cast<float>(size) * pictureHeight / static_cast<float>(box.height());
        writing.pixels = Image(std::move(writing.pixels)).reduced(std::min(ratio, 1.f)).pixels();
        // At size 20 this is 20 * (0.18 - 1.12), rounded to 19 pixels above the line.
        writing.top =
            static_cast<int>(std::lround(static_cast<float>(size) * (pictureDepth - pictureHeight)));
        writing.left = 0;
        // The width from shaping was in pixels of the picture's own size, so that of the reduced
        // image takes its place.
        writing.width = writing.pixels.width;
    }
    return writing;
}

}  // namespace engine
