/*
 * Stands one banner at the right edge of the tips layer, chosen by the guide or by chance. A tap
 * hides it, runs the caller's function and then posts the event that asks for the feature's
 * window. `banner_` links the calls: show() stores the new banner there, and hide() removes the
 * one that it finds, which show() does first.
 */
#include "app/controls/feature_reminder.h"

#include <array>
#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/random.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/tap.h"
#include "net/events.h"

using namespace engine;

namespace {

struct Banner {
    const char* picture;
    int title;
    int dialog;
    // Which page of that window, where it matters.
    int page = 0;
};
// The order is that of Guide, which starts at 1: show() takes row number - 1, so runes, 4, is the
// last row.
constexpr std::array<Banner, 4> banners = {{
    {"menu/remind_equipment.png", 609118, DialogId::expansions, 4},
    {"menu/remind_elite.png", 609017, DialogId::officer},
    {"menu/remind_card.png", 609019, DialogId::offers, 5},
    {"menu/remind_rune.png", 502299, DialogId::build_menu, 5},
}};

constexpr float resting = 229.5f;
// Its right end lies outside the screen, as if it were drawn out of there. It stands below the card that it
// belongs to, whose words it would cover.
constexpr float hidden_edge = 12, below_cards = 37;

void bob(Node& banner) {
    // Both loops take a second a round, and the two moves cancel out, so the banner doesn't drift.
    banner.run(repeatForever(sequence(moveBy(0.5, {0, 3}), moveBy(0.5, {0, -3}))));
    banner.run(repeatForever(sequence(fadeTo(0.5, 255), fadeTo(0.5, resting))));
}

void open(const Banner& banner) {
    ShowWindow event{banner.dialog, true};
    if (banner.page > 0) event.extra1 = banner.page;
    ClientEvents::getInstance().post(std::move(event));
}

}  // namespace

void FeatureReminder::show(std::function<void()> tapped, std::optional<Guide> guide) {
    hide();
    Node* layer = UILayers::getInstance().getLayer(tips_layer);
    if (!layer) return;
    const int number = guide ? static_cast<int>(*guide) : engine::random().between(1, 4);
    const Banner& kind = banners[static_cast<std::size_t>(number - 1)];

    Panel& banner = loadLayout(*layer, "ui/remind_banner.layout");
    banner_ = banner;
    widget<Sprite>(banner, "icon").setImage(kind.picture);
    widget<Label>(banner, "title").setText(getlang(kind.title));
    banner.arrange();
    banner.setAnchor({1, 0.5f});
    // The anchor is the middle of the right end, so on a screen 960 wide that end lies at 972. The
    // place depends on the width and is worked out again after each resize.
    const auto stand = [&banner] { banner.setPosition({stage().size().width + hidden_edge, below_cards}); };
    stand();
    banner.own(engine::engine().resized.listen(stand));
    banner.setOpacity(resting);
    bob(banner);
    // `kind` can be held by reference because it lies in the constant table, which outlives the
    // banner.
    onTap(banner, [this, &kind, first = std::move(tapped)] {
        hide();
        if (first) first();
        open(kind);
    });
}

void FeatureReminder::hide() {
    if (banner_) banner_->remove();
}
