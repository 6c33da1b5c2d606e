// What players say to each other: the emoji of the chat, and the words that are masked.
#pragma once

#include "data/table.h"

// An emoji or a sticker. A message that is one holds nothing but its id.
struct EmojiRow : TableRow<EmojiRow> {
    int id;
    int category;    // 1 moves and has a name, 2 is a still sticker
    int emoji_name;  // 0 for a sticker
    std::string_view gif_name;
    std::string_view png_name;  // in the panel where one is picked
    static Table<EmojiRow> table;
};

// A list of masked words; their order means nothing.
template <class Type>
struct WordList : TableRow<Type> {
    static std::span<const Type> get_words() { return TableRow<Type>::all(); }
};

// Masked anywhere in a text, letter for letter.
struct DirtyRow : WordList<DirtyRow> {
    int id;
    std::string_view word;
    static Table<DirtyRow> table;
};

// Masked as whole words, in small letters and capitals.
struct DirtyWordRow : WordList<DirtyWordRow> {
    int id;
    std::string_view word;
    static Table<DirtyWordRow> table;
};

// Masked as whole numbers.
struct DirtyNumberRow : WordList<DirtyNumberRow> {
    int id;
    std::string_view word;
    static Table<DirtyNumberRow> table;
};
