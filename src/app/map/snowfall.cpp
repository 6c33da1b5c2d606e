#include "app/map/snowfall.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/map_view.h"
#include "app/views/attention.h"
#include "engine/engine.h"

namespace {

constexpr int flakes = 30, sizes = 3;
// It snows for so long, and then not for the rest of the time; it begins and ends softly.
constexpr double shower = 50, every = 90, softly = 5;

float within(float place, float from, float to) {
    const float turns = std::floor((place - from) / (to - from));
    return place - turns * (to - from);
}

}  // namespace

void Snowfall::show(bool snows) {
    engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map || snows == static_cast<bool>(sky_)) return;
    // Those of a map that has gone went with it.
    flakes_.clear();
    if (!snows) return sky_->remove();
    auto& sky = map->add<engine::Node>();
    sky.setAnchor({0, 0});
    sky.setZ(over_map::snow);
    for (int i = 0; i < flakes; ++i) {
        auto& flake = sky.add<engine::Sprite>("map/snowflake_" + std::to_string(i % sizes + 1) + ".png");
        // Scattered over a large square, none above another.
        constexpr int square = 3000, aside = 1171, up = 1853;
        flake.setPosition({static_cast<float>(i * aside % square), static_cast<float>(i * up % square)});
        flakes_.emplace_back(flake);
    }
    sky_ = sky;
    sky.everyFrame([this](double seconds) { fall(seconds); });
}

// They belong to the map, which may be dragged below them; whoever leaves the screen comes in again at its
// other side.
void Snowfall::fall(double seconds) {
    if (!Attention::getInstance().seesHospital()) return;
    time_ = std::fmod(time_ + seconds, every);
    const double strength = std::min({time_ / softly, (shower - time_) / softly, 1.0});
    sky_->setVisible(strength > 0);
    if (strength <= 0) return;
    constexpr float edge = 12;
    const MapView view(*MapMgr::getInstance().getMap());
    for (std::size_t i = 0; i < flakes_.size(); ++i) {
        const auto size = static_cast<float>(i % sizes), passed = static_cast<float>(seconds);
        const auto sway = static_cast<float>(std::sin(time_ * 0.9 + static_cast<double>(i)));
        flakes_[i]->setOpacity(static_cast<float>(255 * strength));
        const engine::Point place =
            flakes_[i]->position() + engine::Point{9 * sway - 5, -26 - 7 * size} * passed;
        flakes_[i]->setPosition({within(place.x, view.from.x - edge, view.to.x + edge),
                                 within(place.y, view.from.y - edge, view.to.y + edge)});
    }
}
