#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/font_file.h"

namespace engine {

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

    // What was measured or written lately is there at once.
    int measure(int face, const std::string& text, int size);
    WritingPtr write(int face, const std::string& text, int size);

 private:
    // When the first is full it becomes the second, and what nobody asked for meanwhile is forgotten.
    template <class What>
    struct Lately {
        std::unordered_map<std::string, What> recent, older;

        template <class Make>
        const What& get(int face, const std::string& text, int size, Make make);
    };

    FontFile& font(int face);

    FT_Library library_ = nullptr;
    // Opening a file takes longer than writing a whole window: it is done once.
    std::map<int, FontFile> fonts_;
    Lately<int> widths_;
    Lately<WritingPtr> writings_;
    int signs_ = 0;
    bool signsFirst_ = true;
};

}  // namespace engine
