#include "ui/hud/left_alone.h"

#include "app/progress/hospital_controls.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "ui/windows/news_plate.h"

LeftAlone::LeftAlone() {
    constexpr double look_every = 0.3;
    looking_ = engine::scheduler().every(look_every, [this] { look(); });
}

void LeftAlone::look() {
    if (!HospitalControls::getInstance().waitsForPlayer()) {
        if (plate_) plate_->remove();
        return;
    }
    // One speaks after the other: all else waits until the player is back.
    auto& attention = Attention::getInstance();
    const engine::Node* const words = attention.words();
    if (words && words->visible()) return;
    if (plate_) return attention.interrupt(*plate_);
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    // Whoever left a window open sees it as well.
    constexpr int above_windows = 100;
    engine::Panel& plate = engine::loadLayout(*layer, "ui/left_alone.layout", above_windows);
    plate_ = plate;
    rise(plate);
    attention.interrupt(plate);
}
