#pragma once

#include <string>
#include <vector>

#include "engine/sprite.h"
#include "ui/windows/dialog_screen.h"

// Waters all plants and repairs all machines that need it, for one price.
class RepairAll final : public DialogScreen {
 public:
    explicit RepairAll(engine::Panel& window);

 private:
    // Somebody at work, who stands still until it is paid for.
    struct Work {
        engine::Handle<engine::Sprite> picture;
        std::string frames;
    };
    Work show(const char* job, const char* sheet, const char* frames, int number);
    void begin();

    engine::Panel& window_;
    const std::vector<std::string> devices_;
    std::vector<Work> works_;
};
