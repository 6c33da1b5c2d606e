#include "engine/font_faces.h"

#include <SDL_ttf.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "engine/log.h"
#include "engine/surface.h"

namespace engine {

namespace {

struct FaceFile {
    const char* path;
    const char* script = nullptr;
    bool rightToLeft = false;
    // Pictures of one size, which are scaled.
    bool pictures = false;
};

// In the order in which they are asked for a character.
constexpr FaceFile faces[] = {
    {"/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"},
    {"/usr/share/fonts/truetype/noto/NotoSans-Bold.ttf"},
    {"/usr/share/fonts/truetype/noto/NotoSansThai-Bold.ttf", "Thai"},
    {"/usr/share/fonts/truetype/noto/NotoSansArabic-Bold.ttf", "Arab", true},
    {"/usr/share/fonts/truetype/noto/NotoSansHebrew-Bold.ttf", "Hebr", true},
    {"/usr/share/fonts/truetype/noto/NotoSansDevanagari-Bold.ttf", "Deva"},
    {"/usr/share/fonts/truetype/noto/NotoSansSymbols-Bold.ttf"},
    {"/usr/share/fonts/truetype/noto/NotoSansSymbols2-Regular.ttf"},
    {"/usr/share/fonts/truetype/noto/NotoColorEmoji.ttf", nullptr, false, true},
};
constexpr int faceCount = std::size(faces);
constexpr int signs = 0, letters = 1, pictures = faceCount - 1;

// Which of the fonts in the first file writes the signs as a language does.
struct SignsOf {
    std::string_view language;
    int index;
};
constexpr SignsOf signsOf[] = {{"jp", 0}, {"kr", 1}, {"cn", 2}, {"tr", 3}};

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
    if (memory == MAP_FAILED) return nullptr;
    length = about.st_size;
    return {memory, [length](void* all) { ::munmap(all, length); }};
}

}  // namespace

FontFaces::FontFaces() {
    TTF_Init();
    setLanguage("cn");
}

FontFaces::~FontFaces() {
    fonts_.clear();
    TTF_Quit();
}

void FontFaces::Close::operator()(TTF_Font* font) const {
    TTF_CloseFont(font);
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
    font.size = 1;
    font.open.reset(TTF_OpenFontIndexRW(SDL_RWFromConstMem(font.file.get(), static_cast<int>(length)), 1,
                                        font.size, face == signs ? signs_ : 0));
    if (!font.open) {
        logError("font " + std::string(file.path) + ": " + TTF_GetError());
        return font;
    }
    if (file.script) TTF_SetFontScriptName(font.open.get(), file.script);
    if (file.rightToLeft) TTF_SetFontDirection(font.open.get(), TTF_DIRECTION_RTL);
    return font;
}

int FontFaces::firstFace() const {
    return signsFirst_ ? signs : letters;
}

int FontFaces::faceWith(std::u32string_view characters) {
    // Joins characters to one, or wants the one before it as a picture: neither is written itself.
    constexpr char32_t joiner = 0x200d, asPicture = 0xfe0f;
    const auto hasAll = [&](int face) {
        TTF_Font* const font = this->font(face).open.get();
        return font && std::all_of(characters.begin(), characters.end(), [&](char32_t character) {
                   return character == joiner || character == asPicture ||
                          TTF_GlyphIsProvided32(font, character) != 0;
               });
    };
    const bool wantsPicture = characters.find(asPicture) != std::u32string_view::npos;
    const int first = wantsPicture ? pictures : firstFace();
    if (hasAll(first)) return first;
    for (int face = 0; face < faceCount; ++face) {
        if (face != first && hasAll(face)) return face;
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
    Font& from = this->font(face);
    TTF_Font* const font = from.open.get();
    if (font && !faces[face].pictures && std::exchange(from.size, size) != size) TTF_SetFontSize(font, size);
    const Surface surface(font ? TTF_RenderUTF8_Blended(font, text.c_str(), {255, 255, 255, 255}) : nullptr);
    if (!surface) return {};
    Writing writing{pixelsOf(surface), -TTF_FontAscent(font), surface->w, faces[face].pictures};
    if (writing.inColor) {
        const float ratio = static_cast<float>(size) * pictureHeight / static_cast<float>(surface->h);
        writing.pixels = Image(std::move(writing.pixels)).reduced(std::min(ratio, 1.f)).pixels();
        writing.top =
            static_cast<int>(std::lround(static_cast<float>(size) * (pictureDepth - pictureHeight)));
        writing.width = writing.pixels.width;
    }
    return writing;
}

}  // namespace engine
