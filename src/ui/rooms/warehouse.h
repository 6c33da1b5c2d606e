#pragma once

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/interfaces/warehouse.h"
#include "ui/windows/dialog_screen.h"

namespace engine {
class PageView;
}

// How many places the warehouse has, and how many are free. A room takes one; so do all devices of a type
// together.
class warehouse : public SessionModule<warehouse>, public interfaces::warehouse {
 public:
    void init_socket_listener();

    int capacity() const { return capacity_; }
    int getRemainingSpace() override;
    bool isDeviceTakenGrid(int device_type) override;
    // One more place, for gems.
    void buyPlace();

    engine::Signal<> grown;

 private:
    void get_storage_resp(const Value& answer);
    void add_storage_resp(const Value& answer);

    int capacity_ = 2;
    engine::Registration interface_, listening_;
};

// What lies in the warehouse: a tap brings it back into the player's hand.
class WarehouseView final : public DialogScreen {
 public:
    explicit WarehouseView(engine::Panel& window);

 private:
    void fill();
    engine::NodePtr cell(int place);
    engine::NodePtr buyCell();
    void showPlace();

    engine::Panel& window_;
    engine::PageView& pages_;
    engine::Registration grown_;
};
