// How much players may say in the chat: the game tells them, and the server sees to it.
#pragma once

#include <cstddef>

struct ChatPace {
    int lines;
    int seconds;
};
// To everybody, and among the members of a union.
inline constexpr ChatPace world_pace{1, 20}, union_pace{5, 10};

// Whoever comes reads so many of the last ones. To a union, so many were said: the others are news.
inline constexpr int chat_lines = 100, chat_lines_said = 75;

// The hospital's.
inline constexpr int chat_from_level = 3;
// In characters. Masked words grow on their way, and a notice for a union may take up all of it.
inline constexpr std::size_t longest_chat_line = 140, longest_said = 200;
