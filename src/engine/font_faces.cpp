#include "engine/font_faces.h"

#include <fcntl.h>
#include <hb.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include FT_GLYPH_H
#include FT_STROKER_H

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstring>
#include <ranges>
#include <utility>
#include <vector>

#include "engine/log.h"
#include "engine/pixel_rows.h"

namespace engine {

namespace {

// What a face adds to its file, as shares of the letters' size.
struct FaceFile {
    const char* path;
    // How wide the pen is that goes over all lines: they become heavier, and their ends round.
    float pen = 0;
    // How much further apart letters stand for it.
    float apart = 0;
    // How much room each digit takes, where the font gives some more than others: a number that ticks stands
    // still.
    float digit = 0;
};

// In the order in which they are asked for a character. With its pen, each has lines of about the same
// weight.
constexpr FaceFile faces[] = {
    {"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", 0.05f},
    {"/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", 0.04f, 0, 0.58f},
    {"/usr/share/fonts/truetype/noto/NotoSans-Regular.ttf", 0.07f, 0.02f},
    {"/usr/share/fonts/truetype/noto/NotoSansThai-Regular.ttf", 0.06f},
    {"/usr/share/fonts/truetype/noto/NotoSansArabic-Regular.ttf", 0.06f},
    {"/usr/share/fonts/truetype/noto/NotoSansHebrew-Regular.ttf", 0.06f, 0.02f},
    {"/usr/share/fonts/truetype/noto/NotoSansDevanagari-Regular.ttf", 0.06f},
    {"/usr/share/fonts/truetype/noto/NotoSansSymbols-Regular.ttf", 0.06f},
    {"/usr/share/fonts/truetype/noto/NotoSansSymbols2-Regular.ttf"},
    {"/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf"},
};
constexpr int faceCount = std::size(faces);
constexpr int signs = 0, round = 1, letters = 2, pictures = faceCount - 1;

// Which of the fonts in the first file writes the signs as a language does.
struct SignsOf {
    std::string_view language;
    int index;
};
constexpr SignsOf signsOf[] = {{"jp", 0}, {"kr", 1}, {"cn", 2}, {"tr", 3}};

// How high a picture stands beside letters of size 1, and how far below the line it reaches.
constexpr float pictureHeight = 1.12f, pictureDepth = 0.18f;

template <auto end>
struct Ends {
    void operator()(auto* what) const { end(what); }
};

// Null where there is no such file.
std::shared_ptr<void> mapped(const char* path, std::size_t& length) {
    const int handle = ::open(path, O_RDONLY | O_CLOEXEC);
    if (handle < 0) return nullptr;
    struct stat about {};
    void* const memory = ::fstat(handle, &about) == 0
                             ? ::mmap(nullptr, about.st_size, PROT_READ, MAP_PRIVATE, handle, 0)
                             : MAP_FAILED;
    ::close(handle);
    if (memory == MAP_FAILED) return nullptr;
    length = about.st_size;
    return {memory, [length](void* all) { ::munmap(all, length); }};
}

// FreeType and HarfBuzz count in 64ths of a pixel.
constexpr int pixel = 64;
int inPixels(float share, int size) {
    return static_cast<int>(std::lround(share * static_cast<float>(size * pixel)));
}

using Glyph = std::unique_ptr<FT_GlyphRec_, Ends<FT_Done_Glyph>>;

// Makes one narrower that needs too much of its room, and tells where it stands in the middle of that.
FT_Pos fitDigit(FT_Glyph digit, FT_Pos room) {
    FT_BBox ink{};
    FT_Glyph_Get_CBox(digit, FT_GLYPH_BBOX_UNSCALED, &ink);
    constexpr FT_Fixed one = 1 << 16;
    const FT_Pos width = ink.xMax - ink.xMin, widest = room * 4 / 5;
    FT_Matrix narrower{width > widest ? one * widest / width : one, 0, 0, one};
    FT_Glyph_Transform(digit, &narrower, nullptr);
    return (room - FT_MulFix(ink.xMin + ink.xMax, narrower.xx)) / 2;
}

// A letter, and where in the word it stands.
struct Placed {
    const FT_BitmapGlyphRec* letter;
    int x, y;

    PixelBox box() const {
        const int left = x + letter->left, top = y - letter->top;
        return {left, top, left + static_cast<int>(letter->bitmap.width),
                top + static_cast<int>(letter->bitmap.rows)};
    }
};

PixelBox boxOf(const std::vector<Placed>& word) {
    PixelBox all;
    for (const PixelBox box : word | std::views::transform(&Placed::box)) {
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
            if (bitmap.pixel_mode == FT_PIXEL_MODE_BGRA)
                std::memcpy(row.data(), from, row.size() * sizeof row[0]);
            else
                std::transform(from, from + row.size(), row.begin(),
                               [](std::uint32_t covered) { return covered * 0x01010101; });
            blendRow(pixels.row(box.top - all.top + y) + box.left - all.left, row.data(), box.width());
        }
    }
    return pixels;
}

}  // namespace

struct FontFaces::Font {
    // The file in memory: each letter is looked up in many places of it.
    std::shared_ptr<void> file;
    std::unique_ptr<FT_FaceRec_, Ends<FT_Done_Face>> face;
    std::unique_ptr<hb_font_t, Ends<hb_font_destroy>> shaper;
    std::unique_ptr<FT_StrokerRec_, Ends<FT_Stroker_Done>> pen;
    int size = 0;
    // By number, size and the part of a pixel at which they begin.
    std::unordered_map<std::uint64_t, Glyph> letters;

    // Null for one that can't be drawn. A digit stands in the middle of its room; for others that is 0.
    const FT_BitmapGlyphRec* letter(unsigned number, int ofSize, float penShare, int part, int room);
};

// So many places of a pixel at which a letter may begin.
constexpr int parts = 4;

const FT_BitmapGlyphRec* FontFaces::Font::letter(unsigned number, int ofSize, float penShare, int part,
                                                 int room) {
    constexpr int sizes = 1024;
    const auto [entry, isNew] =
        letters.try_emplace((std::uint64_t{number} * sizes + static_cast<unsigned>(ofSize)) * parts +
                            static_cast<unsigned>(part));
    if (isNew) {
        const int radius = inPixels(penShare / 2, ofSize);
        if (FT_IS_SCALABLE(face.get()) && std::exchange(size, ofSize) != ofSize) {
            FT_Set_Pixel_Sizes(face.get(), 0, static_cast<FT_UInt>(ofSize));
            FT_Stroker_Set(pen.get(), radius, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        }
        FT_Glyph glyph = nullptr;
        if (FT_Load_Glyph(face.get(), number, FT_LOAD_COLOR) || FT_Get_Glyph(face->glyph, &glyph))
            return nullptr;
        // Lower edges stay where the font has them, on whole pixels: they are sharp.
        FT_Vector place{part * pixel / parts, radius};
        if (room > 0) place.x += fitDigit(glyph, room);
        if (radius > 0) FT_Glyph_StrokeBorder(&glyph, pen.get(), false, true);
        const bool isDrawn = FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &place, true) == 0;
        Glyph drawn(glyph);
        if (isDrawn) entry->second = std::move(drawn);
    }
    return reinterpret_cast<const FT_BitmapGlyphRec*>(entry->second.get());
}

FontFaces::FontFaces() {
    FT_Init_FreeType(&library_);
    setLanguage("cn");
}

FontFaces::~FontFaces() {
    fonts_.clear();
    FT_Done_FreeType(library_);
}

void FontFaces::setLanguage(std::string_view language) {
    const auto* found = std::find_if(std::begin(signsOf), std::end(signsOf),
                                     [&](const SignsOf& row) { return row.language == language; });
    signsFirst_ = found != std::end(signsOf);
    const int index = signsFirst_ ? found->index : 2;
    if (index == signs_) return;
    signs_ = index;
    fonts_.erase(signs);
    recent_.clear();
    older_.clear();
}

// One that can't be opened stays in the table as null, and is told once.
FontFaces::Font& FontFaces::font(int face) {
    const auto [entry, isNew] = fonts_.try_emplace(face);
    Font& font = entry->second;
    if (!isNew) return font;
    const FaceFile& file = faces[face];
    std::size_t length = 0;
    font.file = mapped(file.path, length);
    FT_Face opened = nullptr;
    if (!font.file || FT_New_Memory_Face(library_, static_cast<const FT_Byte*>(font.file.get()),
                                         static_cast<FT_Long>(length), face == signs ? signs_ : 0, &opened)) {
        logError("font " + std::string(file.path) + " can't be opened");
        return font;
    }
    font.face.reset(opened);
    if (face == pictures) FT_Select_Size(opened, 0);
    const std::unique_ptr<hb_blob_t, Ends<hb_blob_destroy>> blob(
        hb_blob_create(static_cast<const char*>(font.file.get()), static_cast<unsigned>(length),
                       HB_MEMORY_MODE_READONLY, nullptr, nullptr));
    const std::unique_ptr<hb_face_t, Ends<hb_face_destroy>> tables(
        hb_face_create(blob.get(), face == signs ? static_cast<unsigned>(signs_) : 0));
    font.shaper.reset(hb_font_create(tables.get()));
    FT_Stroker pen = nullptr;
    FT_Stroker_New(library_, &pen);
    font.pen.reset(pen);
    return font;
}

int FontFaces::firstFace() const {
    return signsFirst_ ? signs : letters;
}

int FontFaces::faceWith(std::u32string_view characters) {
    // Joins characters to one, or wants the one before it as a picture: neither is written itself.
    constexpr char32_t joiner = 0x200d, asPicture = 0xfe0f;
    const auto hasAll = [&](int face) {
        FT_Face const font = this->font(face).face.get();
        return font && std::all_of(characters.begin(), characters.end(), [&](char32_t character) {
                   return character == joiner || character == asPicture ||
                          FT_Get_Char_Index(font, character) != 0;
               });
    };
    const bool wantsPicture = characters.find(asPicture) != std::u32string_view::npos;
    // Quotation marks and dashes are as wide as a sign beside signs.
    const bool isPlain =
        !signsFirst_ || std::ranges::all_of(characters, [](char32_t one) { return one < 0x2000; });
    const int first = wantsPicture ? pictures : isPlain ? round : signs;
    if (hasAll(first)) return first;
    if (const int next = firstFace(); hasAll(next)) return next;
    for (int face = 0; face < faceCount; ++face) {
        if (hasAll(face)) return face;
    }
    return -1;
}

WritingPtr FontFaces::write(int face, const std::string& text, int size) {
    constexpr std::size_t enough = 2000;
    const std::string key = std::to_string(face) + ' ' + std::to_string(size) + ' ' + text;
    if (const auto found = recent_.find(key); found != recent_.end()) return found->second;
    if (recent_.size() >= enough) older_ = std::exchange(recent_, {});
    const auto found = older_.find(key);
    const auto writing =
        found != older_.end() ? found->second : std::make_shared<const Writing>(writeAnew(face, text, size));
    recent_.emplace(key, writing);
    return writing;
}

Writing FontFaces::writeAnew(int face, const std::string& text, int size) {
    Font& font = this->font(face);
    if (!font.face) return {};
    const FaceFile& file = faces[face];
    const int drawnSize = face == pictures ? font.face->size->metrics.x_ppem : size;
    constexpr std::size_t enough = 2000;
    if (font.letters.size() > enough) font.letters.clear();

    const std::unique_ptr<hb_buffer_t, Ends<hb_buffer_destroy>> shaped(hb_buffer_create());
    hb_buffer_add_utf8(shaped.get(), text.data(), static_cast<int>(text.size()), 0, -1);
    hb_buffer_guess_segment_properties(shaped.get());
    hb_font_set_scale(font.shaper.get(), drawnSize * pixel, drawnSize * pixel);
    hb_shape(font.shaper.get(), shaped.get(), nullptr, 0);
    unsigned count = 0;
    const hb_glyph_info_t* const letters = hb_buffer_get_glyph_infos(shaped.get(), &count);
    const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(shaped.get(), &count);

    // No screen shows more of a word that somebody has made endless.
    constexpr std::int64_t widest = (1 << 14) * pixel;
    std::vector<Placed> word;
    std::int64_t end = 0;
    for (unsigned i = 0; i < count; ++i) {
        const char character = text[letters[i].cluster];
        const bool isDigit = file.digit > 0 && character >= '0' && character <= '9';
        const int digit = isDigit ? (inPixels(file.digit, size) + pixel / 2) / pixel * pixel : 0;
        if (end < widest) {
            const int at = static_cast<int>(end) + (isDigit ? 0 : places[i].x_offset);
            const int part = (at & (pixel - 1)) * parts / pixel;
            const auto* const letter = font.letter(letters[i].codepoint, drawnSize, file.pen, part, digit);
            if (letter) word.push_back({letter, at >> 6, -((places[i].y_offset + pixel / 2) >> 6)});
        }
        const int room = places[i].x_advance;
        end += isDigit ? digit : room > 0 ? room + inPixels(file.apart, size) : 0;
    }

    const PixelBox box = boxOf(word);
    Writing writing{pixelsOf(word, box), box.left, box.top, static_cast<int>((end + pixel / 2) / pixel),
                    face == pictures};
    if (writing.inColor && !box.empty()) {
        const float ratio = static_cast<float>(size) * pictureHeight / static_cast<float>(box.height());
        writing.pixels = Image(std::move(writing.pixels)).reduced(std::min(ratio, 1.f)).pixels();
        writing.top =
            static_cast<int>(std::lround(static_cast<float>(size) * (pictureDepth - pictureHeight)));
        writing.left = 0;
        writing.width = writing.pixels.width;
    }
    return writing;
}

}  // namespace engine
