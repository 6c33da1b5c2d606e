#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/mail/letters.h"
#include "app/views/second_tap.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The mailbox: envelopes, and the letter in the one that was opened.
class MailboxView final : public DialogScreen {
 public:
    explicit MailboxView(engine::Panel& window);

 private:
    // Without any mail there is nothing to show.
    void showAll();
    void open(const std::string& id);
    void act();
    void throwAway();

    engine::Panel& window_;
    std::string open_;
    // The envelopes on the screen that enclose something, and their letters.
    std::vector<std::pair<engine::Node*, std::string>> gifts_;
    SecondTap second_tap_;
};
