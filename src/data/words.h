// What players say to each other: the emoji of the chat, and the words that are masked.
#pragma once

#include "data/table.h"

// An emoji or a sticker. A message that is one holds nothing but its id.
struct vexa_table_emoji : TableRow<vexa_table_emoji> {
    int id;
    int category;    // 1 moves and has a name, 2 is a still sticker
    int emoji_name;  // 0 for a sticker
    std::string_view gif_name;
    std::string_view png_name;  // in the panel where one is picked
    static Table<vexa_table_emoji> table;
};

// A list of masked words; their order means nothing.
template <class Type>
struct WordList : TableRow<Type> {
    static std::span<const Type> get_words() { return TableRow<Type>::get_all_data(); }
};

// Masked anywhere in a text, letter for letter.
struct vexa_table_dirty : WordList<vexa_table_dirty> {
    int id;
    std::string_view word;
    static Table<vexa_table_dirty> table;
};

// Masked as whole words, in small letters and capitals.
struct vexa_table_dirty_en : WordList<vexa_table_dirty_en> {
    int id;
    std::string_view word;
    static Table<vexa_table_dirty_en> table;
};

// Masked as whole numbers.
struct vexa_table_dirty_num : WordList<vexa_table_dirty_num> {
    int id;
    std::string_view word;
    static Table<vexa_table_dirty_num> table;
};
