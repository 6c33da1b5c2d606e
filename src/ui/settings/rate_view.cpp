/*
 * Puts up a popup with a check box and two buttons. A tick is stored under the player's id as soon
 * as it changes, and the rate button reads the box when it is tapped. Rate, later and escape all
 * end in clean().
 */
#include "ui/settings/rate_view.h"

#include <string>

#include "app/app.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "shell/shell.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::widget;

namespace {
constexpr int review = 502617, all_right = 502602;
}  // namespace

void RateView::show() {
    engine::Node* const layer = UILayers::getInstance().getLayer(loading_layer);
    // While one popup stands, a second call changes nothing.
    if (!layer || popup_) return;
    engine::Panel& window = addPopup(*layer, "ui/ui/support.layout");
    popup_ = window;
    auto& never = widget<engine::CheckBox>(window, "never");
    auto& rates = widget<Button>(window, "rate");
    // Whatever button it is closed with.
    never.onChange([&rates](bool ticked) {
        rates.setText(getlang(ticked ? all_right : review));
        engine::store().setBoolean(app().player_id + "_never_show_rate", ticked);
        engine::store().flush();
    });
    rates.onClick([this, &never] { rate(never.selected()); });
    widget<Button>(window, "later").onClick([this] { clean(); });
    window.onEscape([this] { clean(); });
}

void RateView::rate(bool never_again) {
    // With the box ticked, or anywhere but on iOS, the button just closes the popup.
    if (!never_again && shell().platform() == "ios") shell().sayGood();
    clean();
}

void RateView::clean() {
    // The parent goes, and the panel with it.
    if (popup_) popup_->parent()->remove();
}
