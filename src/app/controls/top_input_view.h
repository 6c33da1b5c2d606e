#pragma once

#include <string>

#include "engine/node.h"
#include "engine/sprite.h"
#include "framework/session.h"

// Shows a long text large in the upper half of the screen while the player types it into a small field.
class TopInputView : public SessionModule<TopInputView> {
 public:
    // Beside its anchor; one at a time. A touch closes it.
    void show(engine::Node& anchor, const std::string& text);
    void setText(const std::string& text);
    void clean();
    bool isOpen() const { return static_cast<bool>(veil_); }

 private:
    engine::Handle<> veil_;
    engine::Handle<engine::Label> text_;
};
