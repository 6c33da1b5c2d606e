// What a tap on a line of the chat shows.
#pragma once

#include "app/chat/chat_line.h"
#include "engine/widgets/panel.h"

// Who said it, beside the line, and what the player can do about them.
void showSpeaker(engine::Panel& chat, const ChatLine& line, ChatChannel channel, const engine::Node& row);
// The achievement or the medal that somebody is proud of.
void showCard(engine::Panel& chat, const ChatLine& line);
