// What comes up over the chat for a moment.
#pragma once

#include <string>

#include "engine/widgets/panel.h"

// Makes it from a pattern of the chat's layout, at a spot of the screen. A touch elsewhere takes it away; so
// does removing its parent.
engine::Panel& showBesideChat(engine::Panel& chat, const std::string& pattern, const engine::Spot& spot);
