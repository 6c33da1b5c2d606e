#pragma once

#include <functional>
#include <optional>

#include "engine/node.h"
#include "framework/session.h"

// A banner at the right edge of the screen that reminds the player of a feature. A tap leads there.
class FeatureReminder : public SessionModule<FeatureReminder> {
 public:
    enum class Guide { equipment = 1, officers, card_offers, runes };

    // `tapped` comes before the feature's window opens. Without a guide, chance picks one.
    void show(std::function<void()> tapped = {}, std::optional<Guide> guide = {});
    void hide();

 private:
    engine::Handle<> banner_;
};
