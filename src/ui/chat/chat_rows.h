// The lines of the chat as they are shown.
#pragma once

#include <functional>

#include "app/chat/chat_line.h"
#include "engine/node.h"

// What a tap leads to. On the player's own lines there is nobody to look up.
struct ChatTaps {
    std::function<void(const ChatLine& line, const engine::Node& row)> speaker;
    std::function<void(const ChatLine& line)> card;
};
engine::NodePtr makeRow(const ChatLine& line, const ChatTaps& taps);

// How long ago it was said; again after a while.
void showAge(engine::Node& row, const ChatLine& line);
