#pragma once

#include <ft2build.h>
#include FT_FREETYPE_H

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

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
using WritingPtr = std::shared_ptr<const Writing>;

// The font files, and what each of them can write. Sizes and places are in device pixels.
class FontFaces {
 public:
    FontFaces();
    ~FontFaces();
    FontFaces(const FontFaces&) = delete;
    FontFaces& operator=(const FontFaces&) = delete;

    // Chinese, Japanese and Korean write the same sign in different ways; other languages have a font of
    // their own for their letters.
    void setLanguage(std::string_view language);

    // The first face that has all of these characters, or -1.
    int faceWith(std::u32string_view characters);
    // The face that shows a box for a character that nobody has.
    int firstFace() const;

    // What was written lately is there at once.
    WritingPtr write(int face, const std::string& text, int size);

 private:
    struct Font;
    Font& font(int face);
    Writing writeAnew(int face, const std::string& text, int size);

    FT_Library library_ = nullptr;
    // Opening a file takes longer than writing a whole window: it is done once, and the size changes.
    std::map<int, Font> fonts_;
    // When the first is full it becomes the second, and what nobody asked for meanwhile is forgotten.
    std::unordered_map<std::string, WritingPtr> recent_, older_;
    int signs_ = 0;
    bool signsFirst_ = true;
};

}  // namespace engine
