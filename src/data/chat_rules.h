// What there is in the chat, and how much players may say: the game tells them, and the server sees to it.
#pragma once

#include <cstddef>
#include <optional>

enum class ChatKind {
    system,  // from whoever runs the server
    news,    // what has become of the union
    text,
    emoji,
    achievement,
    medal,
    patient,  // whom somebody else should cure
    taken     // the patient of an earlier line
};
// A line travels under one number to the members of a union, and under another one to everybody: 0 for what
// no player says there.
struct ChatNumbers {
    int to_members, to_world;
};
inline constexpr ChatNumbers chat_numbers[] = {{1, 0},   {2, 0},   {3, 10}, {5, 11},
                                               {13, 12}, {15, 14}, {4, 0},  {4, 0}};
constexpr const ChatNumbers& numbersOf(ChatKind kind) {
    return chat_numbers[static_cast<int>(kind)];
}
constexpr std::optional<ChatKind> chatKind(int number) {
    for (int kind = 0; const auto& [to_members, to_world] : chat_numbers) {
        if (number && (number == to_members || number == to_world)) return ChatKind{kind};
        ++kind;
    }
    return {};
}
// In the history of a union, what was said stands under this number beside the news.
inline constexpr int said_in_union = 8;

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
