#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/map/entry_building.h"
#include "app/placing/buttons_around.h"
#include "app/placing/hand.h"
#include "engine/registration.h"

// The buttons around a building that can do more than open a window. Like those of rooms and devices they go
// with the next tap on the map, and only one thing has them.
class SafePanel final : public Hand::Owner {
 public:
    // As the layout names the button.
    struct Button {
        std::string name;
        std::function<void()> pressed;
    };
    // `group` is one of ui/room_panel.layout, `title` the building's name.
    SafePanel(EntryBuilding& building, std::string group, int title, std::vector<Button> buttons);

    void show();
    void hidePanel() override;

    bool isPlacing() const override { return false; }
    void holdNew(const engine::Touch&) override {}

 private:
    engine::Handle<EntryBuilding> building_;
    const std::string group_;
    const int title_;
    const std::vector<Button> buttons_;
    engine::Handle<ButtonsAround> shown_;
    std::vector<engine::Registration> listening_;
};
