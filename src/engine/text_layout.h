#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/font_faces.h"
#include "engine/utf8.h"

namespace engine {

// A text in words and lines, in device pixels.
struct TextLayout {
    struct Word {
        std::u32string text;
        int face, width;
        bool space = false;
        // Stays on the line of the word before it.
        bool joined = false;
    };
    struct Line {
        std::vector<Word> words;
        int width = 0;
    };
    std::vector<Line> lines;
    int width = 0;
};

// Wraps between words, and between the signs of Chinese and Japanese; a word that is longer than a whole line
// is broken. Without a width there are as many lines as the text itself has.
TextLayout layOut(FontFaces& faces, std::string_view text, int size, int width);

// How wide its longest word is that should stay whole. Signs may be parted, but for Japanese words of foreign
// origin.
int longestWord(const TextLayout& layout);

// Whether some font has each of its characters. One that nobody has is shown as a box.
bool canWrite(FontFaces& faces, std::string_view text);

}  // namespace engine
