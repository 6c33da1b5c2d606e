#pragma once

#include <functional>
#include <span>

#include "engine/widgets/panel.h"
#include "ui/windows/tabs.h"

struct EmojiRow;

// The pictures with which players say something, 21 that move and 40 stickers, in pages over the lower edge
// of the screen: until one is picked, or a touch falls elsewhere.
class EmojiPages {
 public:
    EmojiPages(engine::Panel& chat, std::function<void(int emoji)> picked);

 private:
    void show(int category);
    void addPage(std::span<const EmojiRow* const> emoji);

    engine::Panel& box_;
    std::function<void(int)> picked_;
    Tabs kinds_;
};

// One of them in a line of the chat, as large as its place. It moves if it can.
void showEmoji(engine::Panel& place, int emoji);
