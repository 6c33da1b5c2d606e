#pragma once

#include "engine/registration.h"
#include "ui/windows/dialog_screen.h"

namespace engine {
class PageView;
}

// What lies in the warehouse: a tap brings it back into the player's hand.
class WarehouseView final : public DialogScreen {
 public:
    explicit WarehouseView(engine::Panel& window);

 private:
    void fill();
    engine::NodePtr buyCell();

    engine::Panel& window_;
    engine::PageView& pages_;
    engine::Registration grown_;
};
