#pragma once

#include <ft2build.h>
#include <hb.h>

#include FT_GLYPH_H
#include FT_SIZES_H
#include FT_STROKER_H

#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/image.h"

namespace engine {

// A word on its way into a text: white letters, or pictures in their own colours. The upper left of them lies
// `left` behind where the word begins, and `top` below the line that letters stand on: above it, that is,
// when below 0.
struct Writing {
    Pixels pixels;
    int left = 0, top = 0, width = 0;
    bool inColor = false;
};

// What is done to a font's letters, in shares of their size.
struct Lettering {
    // How wide the pen is that goes over all lines: they become heavier, and their ends round.
    float pen = 0;
    // How much further apart letters stand for it.
    float apart = 0;
    // How much room each digit takes, where the font gives some more than others: a number that ticks stands
    // still.
    float digit = 0;
};

// One font. Sizes and places are in device pixels.
class FontFile {
 public:
    // Some files hold several fonts.
    FontFile(FT_Library library, const char* path, int index, Lettering lettering);

    // Where the file can't be read, it has no character, and writes nothing.
    bool has(char32_t character) const;
    // How wide a word will be: drawing its letters takes far longer.
    int measure(const std::string& text, int size);
    Writing write(const std::string& text, int size);

 private:
    template <auto end>
    struct Ends {
        void operator()(auto* what) const { end(what); }
    };
    using Glyph = std::unique_ptr<FT_GlyphRec_, Ends<FT_Done_Glyph>>;

    // Which letter of the font stands where: `x` in 64ths of a pixel. A digit stands in the middle of its
    // room; for others that is 0.
    struct Letter {
        unsigned number;
        int x, y, room;
    };
    struct Shape {
        std::vector<Letter> letters;
        int width = 0;
    };
    bool isPicture() const { return !FT_IS_SCALABLE(face_.get()); }
    int drawnSize(int size) const { return isPicture() ? face_->size->metrics.x_ppem : size; }
    Shape shape(const std::string& text, int size);
    void prepare(int size);
    // Both are null for one that can't be drawn.
    const FT_GlyphRec_* outline(const Letter& letter, int size);
    const FT_BitmapGlyphRec* drawn(const Letter& letter, int size);

    Lettering lettering_;
    // The file in memory: each letter is looked up in many places of it.
    std::shared_ptr<void> file_;
    std::unique_ptr<FT_FaceRec_, Ends<FT_Done_Face>> face_;
    std::unique_ptr<hb_font_t, Ends<hb_font_destroy>> shaper_;
    std::unique_ptr<FT_StrokerRec_, Ends<FT_Stroker_Done>> pen_;
    int size_ = 0;
    // They end with the face.
    std::unordered_map<int, FT_Size> prepared_;
    // By number and size, and those that are drawn also by the part of a pixel at which they begin.
    std::unordered_map<std::uint64_t, Glyph> outlines_, letters_;
};

}  // namespace engine
