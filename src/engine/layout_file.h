#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/geometry.h"

namespace engine {

// "#rrggbb" or "#rrggbbaa"; nothing for any other words.
std::optional<Color> toColor(std::string_view words);

// One line of a layout and what is indented below it:
//
//     row buttons gap=12 at=center,bottom+20
//       button yes style=green text=600012
//
// A kind, perhaps a name, then attributes. A word without "=" after the name is a switch, such as `hidden`.
struct LayoutElement {
    std::string kind, name;
    std::map<std::string, std::string, std::less<>> attributes;
    std::vector<LayoutElement> children;
    int line = 0;

    bool has(std::string_view attribute) const { return attributes.contains(attribute); }
    std::string get(std::string_view attribute) const;
};

// What a layout file says, before anything is made of it. Two kinds of lines at its edge give others a
// meaning:
//
//     style green image=kit/button_green font=18     `button yes style=green` takes these attributes
//     style gain font=17 color=#1b7434               `color=gain` and `rim=gain` take its colour
//     define window text                             a pattern: `window text=600100` puts in what is below,
//       panel image=kit/window size=760x500          with $text replaced, and its own children at `slot`;
//         label text=$text at=center,top             attributes that the pattern doesn't name go to its root
//         slot
class LayoutFile {
 public:
    using Complain = std::function<void(int line, const std::string& what)>;

    // Reads styles and patterns, and gives the file's own element: the first that is neither. `known`, which
    // outlives it, has the styles and patterns of the kit.
    static LayoutFile read(std::string_view text, const LayoutFile* known, const Complain& complain);

    const std::optional<LayoutElement>& root() const { return root_; }
    // A part that is made as often as needed: `define row` below the rest of a window. Null without one.
    const LayoutElement* pattern(const std::string& name, const Complain& complain) const;
    // Only its own.
    std::vector<std::string> patternNames() const;
    // What a style says of this attribute; empty where it says nothing.
    std::string ofStyle(const std::string& style, const std::string& attribute) const;

 private:
    // How many elements may still come of one, and to whom it is told when that isn't enough.
    struct Room {
        const Complain& complain;
        int left;
    };
    LayoutElement expanded(const LayoutElement& element, const Complain& complain) const;
    LayoutElement expanded(const LayoutElement& element, int depth, Room& room) const;

    using Elements = std::map<std::string, LayoutElement>;
    // Its own, or that of the kit.
    const LayoutElement* find(Elements LayoutFile::*kind, const std::string& name) const;

    const LayoutFile* known_ = nullptr;
    Elements styles_, patterns_;
    std::optional<LayoutElement> root_;
    // The patterns that somebody has asked for.
    mutable Elements made_;
};

}  // namespace engine
