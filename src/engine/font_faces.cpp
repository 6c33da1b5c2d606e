/*
 * Finds a font file that can write a given piece of text, and measures or draws the text with it.
 * A caller first asks faceWith for the number of a face, which is a place in the table below, and
 * then hands it to measure or write. A file is opened when it is first asked about. Results are
 * kept by face, size and text, and a change of language drops them when it changes how signs are
 * written.
 */
#include "engine/font_faces.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace engine {

namespace {

struct FaceFile {
    const char* path;
    Lettering lettering{};
};

// In the order in which they are asked for a character. With its pen, each has lines of about the same
// weight.
constexpr FaceFile faces[] = {
    {"/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc", {0.05f}},
    {"/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf", {0.04f, 0, 0.58f}},
    {"/usr/share/fonts/truetype/noto/NotoSans-Regular.ttf", {0.07f, 0.02f}},
    {"/usr/share/fonts/truetype/noto/NotoSansThai-Regular.ttf", {0.06f}},
    {"/usr/share/fonts/truetype/noto/NotoSansArabic-Regular.ttf", {0.06f}},
    {"/usr/share/fonts/truetype/noto/NotoSansHebrew-Regular.ttf", {0.06f, 0.02f}},
    {"/usr/share/fonts/truetype/noto/NotoSansDevanagari-Regular.ttf", {0.06f}},
    {"/usr/share/fonts/truetype/noto/NotoSansSymbols-Regular.ttf", {0.06f}},
    {"/usr/share/fonts/truetype/noto/NotoSansSymbols2-Regular.ttf"},
    {"/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf"},
};
constexpr int faceCount = std::size(faces);
// These are places in the table above: whoever moves a row has to change them too, and the
// pictures have to stay last.
constexpr int signs = 0, round = 1, letters = 2, pictures = faceCount - 1;

// Which of the fonts in the first file writes the signs as a language does.
struct SignsOf {
    std::string_view language;
    int index;
};
constexpr SignsOf signsOf[] = {{"jp", 0}, {"kr", 1}, {"cn", 2}, {"tr", 3}};

}  // namespace

FontFaces::FontFaces() {
    FT_Init_FreeType(&library_);
    setLanguage("cn");
}

FontFaces::~FontFaces() {
    // Each open font holds a face and a pen of the library, so they have to go before it does.
    fonts_.clear();
    FT_Done_FreeType(library_);
}

void FontFaces::setLanguage(std::string_view language) {
    const auto* found = std::find_if(std::begin(signsOf), std::end(signsOf),
                                     [&](const SignsOf& row) { return row.language == language; });
    signsFirst_ = found != std::end(signsOf);
    const int index = signsFirst_ ? found->index : 2;
    // From "cn" to a language without a row the index stays 2. Only the order of asking changes
    // then, and what is kept stays right, as its keys name the face.
    if (index == signs_) return;
    signs_ = index;
    // The keys don't tell which index the file was opened with, so old entries would still show
    // the signs of the language before.
    fonts_.erase(signs);
    widths_ = {};
    writings_ = {};
}

FontFile& FontFaces::font(int face) {
    const FaceFile& file = faces[face];
    return fonts_.try_emplace(face, library_, file.path, face == signs ? signs_ : 0, file.lettering)
        .first->second;
}

int FontFaces::firstFace() const {
    return signsFirst_ ? signs : letters;
}

int FontFaces::faceWith(std::u32string_view characters) {
    // Joins characters to one, or wants the one before it as a picture: neither is written itself.
    constexpr char32_t joiner = 0x200d, asPicture = 0xfe0f;
    const auto hasAll = [&](int face) {
        const FontFile& font = this->font(face);
        return std::ranges::all_of(characters, [&](char32_t character) {
            return character == joiner || character == asPicture || font.has(character);
        });
    };
    const bool wantsPicture = characters.find(asPicture) != std::u32string_view::npos;
    // Quotation marks and dashes are as wide as a sign beside signs.
    const bool isPlain =
        !signsFirst_ || std::ranges::all_of(characters, [](char32_t one) { return one < 0x2000; });
    // Under "jp" a text with a dash, 0x2014, asks the signs first, and "A" the round face; under a
    // language without a row both ask the round one.
    const int first = wantsPicture ? pictures : isPlain ? round : signs;
    if (hasAll(first)) return first;
    if (const int next = firstFace(); hasAll(next)) return next;
    for (int face = 0; face < faceCount; ++face) {
        if (hasAll(face)) return face;
    }
    return -1;
}

template <class What>
template <class Make>
const What& FontFaces::Lately<What>::get(int face, const std::string& text, int size, Make make) {
    constexpr std::size_t enough = 2000;
    const std::string key = std::to_string(face) + ' ' + std::to_string(size) + ' ' + text;
    if (const auto found = recent.find(key); found != recent.end()) return found->second;
    // The 2001st new text makes the 2000 before it the older ones, and those that were older are
    // dropped. One that is found among the older is copied back, so what is in use survives the
    // next change.
    if (recent.size() >= enough) older = std::exchange(recent, {});
    const auto found = older.find(key);
    return recent.emplace(key, found != older.end() ? found->second : make()).first->second;
}

int FontFaces::measure(int face, const std::string& text, int size) {
    return widths_.get(face, text, size, [&] { return font(face).measure(text, size); });
}

WritingPtr FontFaces::write(int face, const std::string& text, int size) {
    return writings_.get(face, text, size,
                         [&] { return std::make_shared<const Writing>(font(face).write(text, size)); });
}

}  // namespace engine
