#pragma once

#include "app/views/message_box_request.h"
#include "ui/windows/dialog_screen.h"

namespace engine {
class Label;
class Node;
}  // namespace engine

// The question that every feature asks with: a title, a few words, what it costs, and a button that does it.
class MessageBox final : public DialogScreen {
 public:
    explicit MessageBox(engine::Panel& window);

    // Fills the box; a newer request takes the place of the old one.
    void onOpen(const MessageBoxRequest& request);
    void asked(const std::any& extra1, const std::any& extra2) override;

 private:
    void show();
    void onConfirm();

    engine::Panel& window_;
    MessageBoxRequest request_;
};
