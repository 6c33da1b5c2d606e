#pragma once

#include <any>
#include <cstddef>
#include <memory>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/chat/chat_mgr.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/chat/chat_rows.h"
#include "ui/chat/emoji_pages.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

namespace engine {
class List;
}

// The panel that slides in over the hospital, with what is said to the world and in the player's union.
// Whoever reads older lines stays with them while new ones come.
class ChatView : public DialogScreen {
 public:
    explicit ChatView(engine::Panel& window);

    // For one of the channels, or where the player was last.
    void asked(const std::any& channel, const std::any&) override;
    void closing() override;

 private:
    void slideIn();
    void show(ChatChannel channel);
    // What stands there now; the other channel has a mark while something is unread.
    void see();
    // A pattern of the layout, in the place of lines, or nothing.
    void showInstead(const char* pattern);
    engine::List& rows(ChatChannel channel);
    void fill(ChatChannel channel);
    void makeOlder(std::size_t count);
    void append(ChatChannel channel);
    void takeAway(std::size_t place);
    void showAges();
    engine::NodePtr makeRow(ChatChannel channel, const ChatLine& line);

    void showNotice();
    void showNoticeAge();
    void editNotice();
    void send();
    void pickEmoji();

    engine::Panel& window_;
    Tabs tabs_;
    // A lost connection takes nothing of it along: what one means for five isn't written to everybody.
    struct Memory {
        static constexpr Reset reset = Reset::game;
        ChatChannel channel = ChatChannel::world;
        // Half-written, and said to a server that may not have heard it.
        std::string words, unanswered;
    };
    Memory& last_ = app().record<Memory>();
    // So many of its oldest lines have no row yet.
    std::size_t unmade_ = 0;
    // Where the next rows stand, above all others and below them.
    int oldest_ = 0, latest_ = 0;
    std::unique_ptr<EmojiPages> pictures_;
    std::vector<engine::Registration> listening_;
};
