#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "data/prices.h"
#include "engine/ground.h"

namespace engine {
class Panel;
}

// The buttons around something on the map. They stand beside it, are as large at every zoom, and never leave
// the screen while the thing is on it.
class ButtonsAround : public engine::OverGround {
 public:
    // How far the thing's picture reaches beyond its own rectangle.
    struct Reach {
        float above = 0, below = 0;
        // Those of a room.
        float walls = 0;
    };
    // `panel` is one of the groups of ui/room_panel.layout.
    ButtonsAround(engine::Node& thing, const std::string& panel, Reach reach);

    void onPress(std::string_view button, std::function<void()> pressed);
    void setButtonEnabled(std::string_view button, bool enabled);
    void setTitle(std::string_view title);
    // It can be put down there, but nobody would see it.
    void warn(bool is_hidden);
    // Of what "confirm" buys.
    void setPrice(const Price& price);

 protected:
    void entered() override;
    void left() override;
    engine::Panel& panel() { return panel_; }
    // After its texts have changed.
    void arrange();

 private:
    void follow();
    // The key does what a tap beside them would, or takes back what was to be placed or moved.
    void escape();

    engine::Handle<> thing_, outline_;
    const Reach reach_;
    engine::Panel& panel_;
    // Their lower left corner on the screen: where it would be if nothing else stood there, and where it is.
    engine::Point wished_, corner_;
};

// Some are on the screen. Whoever brings news leaves the map where it is meanwhile: the player would tap
// something else.
bool areButtonsOpen();
