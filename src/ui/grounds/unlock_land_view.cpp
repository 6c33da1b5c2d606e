/*
 * Shows the price of a land in cards and asks the server to open it. asked() notes the land,
 * show() turns its row into needs for CardPrice, and what CardPrice returns decides whether the
 * confirm button is enabled. CardPrice also gets show() as a callback to draw the window again.
 */
#include "ui/grounds/unlock_land_view.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/sound/sound_manager.h"
#include "app/views/send_once.h"
#include "app/views/windows.h"
#include "data/rooms.h"
#include "engine/layout.h"
#include "engine/widgets/button.h"

using engine::Button;
using engine::widget;

UnlockLandView::UnlockLandView(engine::Panel& window)
    : window_(window), cards_(window, "gem_to_card", [this] { show(); }) {
    widget<Button>(window, "confirm").onClick([this] { unlock(); });
}

void UnlockLandView::asked(const std::any& extra1, const std::any&) {
    const auto* const land = std::any_cast<Land>(&extra1);
    if (!land) return;
    land_ = *land;
    show();
}

void UnlockLandView::show() {
    const auto* const row = LandRow::get(static_cast<int>(land_));
    // A land without a row leaves the window as it was.
    if (!row) return;
    CardPrice::Needs needs;
    // Item and number stand at the same index for each colour.
    for (std::size_t colour = 0; colour < needs.size(); ++colour)
        needs[colour] = {row->item[colour], row->num[colour]};
    widget<Button>(window_, "confirm").setEnabled(cards_.show(needs));
    window_.arrange();
}

void UnlockLandView::unlock() {
    if (land_ == Land::none) return;
    sendOnce("zone_unlock", {{"z_id", std::to_string(static_cast<int>(land_))}});
    SoundManager::getInstance().playSound(SoundId::land_opens);
    closeWindow(DialogId::unlock_land);
}
