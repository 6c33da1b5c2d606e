#pragma once

#include <string>
#include <string_view>

struct FilteredText {
    std::string text;
    bool found = false;
};

// What a player wrote, without what nobody sees, and with every masked word as asterisks, one for each of its
// bytes. Whoever shows or sends a text takes the filtered one; whoever lets players name something refuses it
// when something was found: so no two names look the same.
FilteredText filterDirtyWords(std::string_view text);
