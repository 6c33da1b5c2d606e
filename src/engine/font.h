#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/geometry.h"
#include "engine/image.h"

namespace engine {

enum class Align { left, center, right };
enum class VerticalAlign { top, middle, bottom };

// The decorated fonts of numbers were drawn at this size: where the game says half of it, this is the whole.
inline constexpr float numbersSize = 32;

// How a text looks. Sizes are in points.
struct TextStyle {
    // One of the decorated fonts of numbers ("fnt/white_numbers.fnt"), which have colours and a rim of their
    // own; any other name is the game's one font.
    std::string font{};
    float size = 20;
    Color color{};
    // How far the rim reaches beyond the letters; 0 for none.
    float outline = 0;
    Color outlineColor{67, 64, 94, 255};
    // Where the shadow falls, y upwards; (0, 0) for none.
    Point shadow{};
    Color shadowColor{43, 43, 74, 90};
    // From one line to the next; 0 for that of the font.
    float lineHeight = 0;
    Align align = Align::left;
    VerticalAlign verticalAlign = VerticalAlign::top;

    friend bool operator==(const TextStyle&, const TextStyle&) = default;
};

// Draws text in every language of the game. A character that one font lacks comes from the next.
class Fonts {
 public:
    // `scale` is that of the canvas, in device pixels a point: text is drawn at the size it is shown.
    explicit Fonts(float scale);
    ~Fonts();
    Fonts(const Fonts&) = delete;
    Fonts& operator=(const Fonts&) = delete;

    // How much room a text takes, wrapped to a width; 0 for no wrapping. Rim and shadow take none.
    Size measure(std::string_view text, const TextStyle& style, float width = 0);
    // The width that it needs at least, so that no word is torn in two.
    float longestWord(std::string_view text, const TextStyle& style);
    // Where the next letter would stand: the right end of its last line, and how far down that reaches.
    Size end(std::string_view text, const TextStyle& style, float width = 0);

    // The text as an image of the size of the box. A box without a width doesn't wrap and is as wide as the
    // text; one without a height is as high as it. What doesn't fit is still drawn. Keep the image for as
    // long as the text stays; one that changes with every frame is cheap all the same.
    ImagePtr draw(std::string_view text, const TextStyle& style, Size box = {});

    // Whether a player's text can be read: some font has each of its characters.
    bool canWrite(std::string_view text);

    // By its code: languages that share their signs write them in different ways.
    void setLanguage(std::string_view language);
    void setScale(float scale);

 private:
    struct Writer;
    std::unique_ptr<Writer> writer_;
};

}  // namespace engine
