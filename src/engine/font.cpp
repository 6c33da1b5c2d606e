#include "engine/font.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "engine/font_faces.h"
#include "engine/pixel_rows.h"
#include "engine/text_layout.h"

namespace engine {

namespace {

// The fonts of numbers: a colour that runs from the head of the digits to their feet, and a rim.
struct NumberFont {
    std::string_view name;
    Color head, foot, rim;
};
constexpr NumberFont numberFonts[] = {
    {"white_numbers", {255, 255, 255, 255}, {226, 233, 250, 255}, {67, 64, 94, 255}},
    {"exe_numbers", {240, 255, 214, 255}, {134, 214, 108, 255}, {46, 98, 58, 255}},
};
constexpr float numberRim = 0.09f;

const NumberFont* numberFont(std::string_view font) {
    const auto* found =
        std::find_if(std::begin(numberFonts), std::end(numberFonts),
                     [&](const NumberFont& row) { return font.find(row.name) != std::string_view::npos; });
    return found == std::end(numberFonts) ? nullptr : found;
}

// Shares of the letters' size: from one line to the next, and how far the middle of the letters lies above
// the line that they stand on. Both are the same for every font, so that a fallback never moves a text.
constexpr float lineHeight = 1.25f, letterMiddle = 0.37f, letterHeight = 0.74f;

// Sizes come from files too, and a wrong one must not ask for more memory than there is.
TextStyle readable(TextStyle style) {
    constexpr float largest = 300, widestRim = 30, farthestShadow = 100;
    style.size = std::clamp(style.size, 0.f, largest);
    style.lineHeight = std::clamp(style.lineHeight, 0.f, 2 * largest);
    style.outline = std::clamp(style.outline, 0.f, widestRim);
    style.shadow.x = std::clamp(style.shadow.x, -farthestShadow, farthestShadow);
    style.shadow.y = std::clamp(style.shadow.y, -farthestShadow, farthestShadow);
    return style;
}

// How much of the free room lies before the text.
float share(Align align) {
    return align == Align::left ? 0 : align == Align::center ? 0.5f : 1;
}
float share(VerticalAlign align) {
    return align == VerticalAlign::top ? 0 : align == VerticalAlign::middle ? 0.5f : 1;
}

struct Mask {
    int width, height;
    std::vector<std::uint8_t> data;
    std::uint8_t* row(int y) { return data.data() + std::ptrdiff_t(y) * width; }
};

Mask maskOf(const Pixels& letters) {
    Mask mask{letters.width, letters.height, {}};
    mask.data.reserve(letters.data.size());
    for (const std::uint32_t pixel : letters.data) mask.data.push_back(pixel >> 24);
    return mask;
}

// Everything that lies within a distance of the letters.
Mask widened(Mask mask, float distance) {
    Mask wide = mask;
    const int reach = static_cast<int>(std::ceil(distance));
    for (int down = -reach; down <= reach; ++down) {
        for (int right = -reach; right <= reach; ++right) {
            const float away = std::hypot(static_cast<float>(right), static_cast<float>(down));
            const int share = static_cast<int>(std::clamp(distance + 1 - away, 0.f, 1.f) * 256);
            if (share == 0) continue;
            const int skipped = std::abs(right), from = std::max(-right, 0), to = std::max(right, 0);
            for (int y = std::max(down, 0); y < std::min(mask.height, mask.height + down); ++y) {
                raiseMask(wide.row(y) + to, mask.row(y - down) + from, share, mask.width - skipped);
            }
        }
    }
    return wide;
}

// Between two words of a line. They stand in the order in which one reads.
struct Space {
    int middle, top, bottom;
};

// What shines through a gap no wider than the rim reads as a part of the letters: "13.853" as "13:853". But a
// bridge between words reads as a hyphen.
void closeGaps(Mask& mask, float rim, const std::vector<Space>& spaces) {
    constexpr int soft_edges = 2;
    const int narrow = static_cast<int>(std::lround(rim)) + soft_edges;
    auto line = spaces.begin();
    for (int y = 0; y < mask.height; ++y) {
        while (line != spaces.end() && line->bottom <= y) ++line;
        std::uint8_t* const row = mask.row(y);
        auto next = line;
        for (int x = 0, gap = mask.width; x < mask.width; ++x) {
            if (row[x] != 255) continue;
            if (gap < x && x - gap <= narrow) {
                const auto isBefore = [&](int place) {
                    return next != spaces.end() && next->top <= y && next->middle < place;
                };
                while (isBefore(gap)) ++next;
                if (!isBefore(x)) std::fill(row + gap, row + x, 255);
            }
            gap = x + 1;
        }
    }
}

void lay(Pixels& on, Mask& mask, int right, int down, Color color) {
    const int from = std::max(-right, 0), to = std::max(right, 0), width = on.width - std::abs(right);
    for (int y = std::max(down, 0); y < std::min(on.height, on.height + down) && width > 0; ++y) {
        blendMask(on.row(y) + to, mask.row(y - down) + from, premultiplied(color), width);
    }
}

// Colours run from the head of the letters to their feet.
struct Ink {
    Color head, foot;

    // For a row of pixels so far below the line that they stand on.
    Shade at(int row, int size) const {
        const float down = static_cast<float>(row) / (static_cast<float>(size) * letterHeight) + 1;
        return {premultiplied(head == foot ? head : mixed(head, foot, std::clamp(down, 0.f, 1.f)))};
    }
};

void write(Pixels& on, const Writing& writing, int x, int line, int size, const Ink& ink) {
    const int left = std::max(-x, 0), right = std::min(writing.pixels.width, on.width - x);
    std::vector<std::uint32_t> inked(std::max(right - left, 0));
    const int count = static_cast<int>(inked.size());
    for (int row = 0; row < writing.pixels.height; ++row) {
        const int below = writing.top + row, y = line + below;
        if (y < 0 || y >= on.height || count == 0) continue;
        std::copy_n(writing.pixels.row(row) + left, count, inked.data());
        if (!writing.inColor) shadeRow(inked.data(), count, ink.at(below, size));
        blendRow(on.row(y) + x + left, inked.data(), count);
    }
}

std::size_t pausesAtEnds(const TextLayout& layout) {
    constexpr std::u32string_view pauses = U"，。、！？：；,.!?:;";
    return static_cast<std::size_t>(std::ranges::count_if(layout.lines, [&](const auto& line) {
        return !line.words.empty() && pauses.find(line.words.back().text.back()) != pauses.npos;
    }));
}

// A sentence in Chinese or Japanese whose last line has but a sign or two.
bool endsInScraps(const TextLayout& layout, int size) {
    const auto& last = layout.lines.back();
    constexpr std::u32string_view ends = U"。！？”」";
    return layout.lines.size() > 1 && !last.words.empty() && last.width < size * 5 / 2 &&
           ends.find(last.words.back().text.back()) != ends.npos;
}

}  // namespace

struct Fonts::Writer {
    FontFaces faces;
    float scale;

    int pixels(float points) const { return static_cast<int>(std::lround(points * scale)); }
    int sizeOf(const TextStyle& style) const { return std::clamp(pixels(style.size), 1, 1000); }
    int lineOf(const TextStyle& style) const {
        return std::max(pixels(style.lineHeight > 0 ? style.lineHeight : style.size * lineHeight), 1);
    }
    TextLayout layOut(std::string_view text, const TextStyle& style, float width);
    Size room(const TextLayout& layout, const TextStyle& style) const {
        return {static_cast<float>(layout.width) / scale,
                static_cast<float>(static_cast<int>(layout.lines.size()) * lineOf(style)) / scale};
    }

    Pixels letters(const TextLayout& layout, const TextStyle& style, int margin, std::vector<Space>& spaces);
    ImagePtr draw(const TextLayout& layout, const TextStyle& style, Size box);
};

// Centred lines end where a sentence pauses, or are about as long as each other: no last word stands alone.
// Others are as full as they can be, unless that leaves a Chinese sentence with a sign or two for its last
// line.
TextLayout Fonts::Writer::layOut(std::string_view text, const TextStyle& style, float width) {
    const int size = sizeOf(style), widest = static_cast<int>(std::ceil(width * scale));
    TextLayout best = engine::layOut(faces, text, size, widest);
    if (widest <= 0 || best.lines.size() < 2) return best;
    if (style.align != Align::center && !endsInScraps(best, size)) return best;
    const int narrowest = std::max(widest / 2, engine::longestWord(best));
    std::size_t pauses = pausesAtEnds(best);
    const int step = std::max(1, size / 2);
    for (int narrower = widest - step; narrower >= narrowest; narrower -= step) {
        TextLayout layout = engine::layOut(faces, text, size, narrower);
        if (layout.lines.size() > best.lines.size()) break;
        const std::size_t found = pausesAtEnds(layout);
        if (found < pauses) continue;
        pauses = found;
        best = std::move(layout);
    }
    return best;
}

Pixels Fonts::Writer::letters(const TextLayout& layout, const TextStyle& style, int margin,
                              std::vector<Space>& spaces) {
    const NumberFont* numbers = numberFont(style.font);
    const Ink ink = numbers ? Ink{numbers->head, numbers->foot} : Ink{style.color, style.color};
    const int size = sizeOf(style), height = lineOf(style);
    // No screen shows more of a text that somebody has made endless.
    constexpr int widest = 1 << 14, most = 1 << 25;
    const int across = std::min(layout.width + 2 * margin, widest);
    Pixels letters(across,
                   std::min(static_cast<int>(layout.lines.size()) * height + 2 * margin, most / across));
    int line = margin + static_cast<int>(std::lround(height * 0.5f + size * letterMiddle));
    for (const auto& [words, width] : layout.lines) {
        int x = margin + static_cast<int>(static_cast<float>(layout.width - width) * share(style.align));
        const auto parts = [&](int middle) { spaces.push_back({middle, line - size, line + height - size}); };
        for (const auto& word : words) {
            if (word.space) {
                parts(x + word.width / 2);
            } else {
                const WritingPtr writing = faces.write(word.face, encodeUtf8(word.text), size);
                write(letters, *writing, x + writing->left, line, size, ink);
            }
            // Where no line may end, two stand in one: "Bravo !" in French.
            constexpr char32_t blank = U'\u00a0';
            const auto widthOf = [&](std::size_t from, std::size_t count) {
                return engine::layOut(faces, encodeUtf8(word.text.substr(from, count)), size, 0).width;
            };
            int begin = x;
            for (std::size_t from = 0, at = 0; (at = word.text.find(blank, from)) != word.text.npos;
                 from = at + 1) {
                const int end = begin + widthOf(from, at + 1 - from);
                parts((begin + widthOf(from, at - from) + end) / 2);
                begin = end;
            }
            x += word.width;
        }
        line += height;
    }
    return letters;
}

ImagePtr Fonts::Writer::draw(const TextLayout& layout, const TextStyle& style, Size box) {
    const NumberFont* numbers = numberFont(style.font);
    const float rim = scale * (numbers && style.outline == 0 ? style.size * numberRim : style.outline);
    const int right = pixels(style.shadow.x), down = pixels(-style.shadow.y);

    // Letters may reach out of their lines, the rim and the shadow out of the letters.
    const int margin =
        sizeOf(style) / 3 + static_cast<int>(std::ceil(rim)) + std::max(std::abs(right), std::abs(down));
    std::vector<Space> spaces;
    Pixels front = letters(layout, style, margin, spaces);
    if (rim > 0 || right != 0 || down != 0) {
        Mask mask = rim > 0 ? widened(maskOf(front), rim) : maskOf(front);
        if (rim > 0) closeGaps(mask, rim, spaces);
        Pixels whole(front.width, front.height);
        if (right != 0 || down != 0) lay(whole, mask, right, down, style.shadowColor);
        if (rim > 0) lay(whole, mask, 0, 0, numbers ? numbers->rim : style.outlineColor);
        blendRow(whole.data.data(), front.data.data(), static_cast<int>(whole.data.size()));
        front = std::move(whole);
    }

    const Size needed = room(layout, style);
    if (box.width <= 0) box.width = needed.width;
    if (box.height <= 0) box.height = needed.height;
    const Point corner{
        std::round((box.width - needed.width) * scale * share(style.align)) - static_cast<float>(margin),
        std::round((box.height - needed.height) * scale * share(style.verticalAlign)) -
            static_cast<float>(margin)};
    return std::make_shared<Image>(std::move(front), scale, box, corner);
}

Fonts::Fonts(float scale) : writer_(std::make_unique<Writer>()) {
    writer_->scale = scale;
}
Fonts::~Fonts() = default;

Size Fonts::measure(std::string_view text, const TextStyle& style, float width) {
    const TextStyle shown = readable(style);
    return writer_->room(writer_->layOut(text, shown, width), shown);
}

float Fonts::longestWord(std::string_view text, const TextStyle& style) {
    const TextLayout layout = engine::layOut(writer_->faces, text, writer_->sizeOf(readable(style)), 0);
    return static_cast<float>(engine::longestWord(layout)) / writer_->scale;
}

Size Fonts::end(std::string_view text, const TextStyle& style, float width) {
    const TextStyle shown = readable(style);
    const TextLayout layout = engine::layOut(writer_->faces, text, writer_->sizeOf(shown),
                                             static_cast<int>(std::ceil(width * writer_->scale)));
    const float right = layout.lines.empty() ? 0 : static_cast<float>(layout.lines.back().width);
    return {right / writer_->scale, writer_->room(layout, shown).height};
}

ImagePtr Fonts::draw(std::string_view text, const TextStyle& style, Size box) {
    const TextStyle shown = readable(style);
    return writer_->draw(writer_->layOut(text, shown, box.width), shown, box);
}

bool Fonts::canWrite(std::string_view text) {
    return engine::canWrite(writer_->faces, text);
}

void Fonts::setLanguage(std::string_view language) {
    writer_->faces.setLanguage(language);
}

void Fonts::setScale(float scale) {
    writer_->scale = scale;
}

}  // namespace engine
