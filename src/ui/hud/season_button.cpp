/*
 * Shows a HUD button for the season's event and opens that event's window on a tap. Changes to the
 * seasons, the event purse, the hospital's level or the hospital itself lead to show(), which
 * works out everything anew from the current state.
 */
#include "ui/hud/season_button.h"

#include <string>

#include "app/app.h"
#include "app/events/event_purse.h"
#include "app/events/seasons.h"
#include "app/hospital_info.h"
#include "app/views/heralds.h"
#include "app/views/windows.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/events/season_place.h"
#include "ui/windows/dialog_manager.h"

using engine::widget;

SeasonButton::SeasonButton(engine::Panel& hud) : hud_(hud) {
    widget<engine::Button>(hud, "season").onClick([] {
        const auto season = Seasons::getInstance().onShow();
        // A tap opens the season only if closeOpenWindow() returns false; otherwise it is spent on
        // that call.
        if (season && !DialogManager::getInstance().closeOpenWindow()) openWindow(windowOf(*season));
    });
    listening_.push_back(Seasons::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(EventPurse::getInstance().changed.listen([this] { show(); }));
    listening_.push_back(
        HospitalInfo::getInstance().listen(HospitalKey::level, [this](std::int64_t, int) { show(); }));
    listening_.push_back(app().hospital_changed.listen([this] { show(); }));
}

void SeasonButton::show() {
    if (!hud_) return;
    auto& button = widget<engine::Button>(*hud_, "season");
    const auto season = Seasons::getInstance().onShow();
    const bool is_shown = season && app().isMyCity && isOfUse(*season);
    button.setVisible(is_shown);
    // The mark needs a season that is still of use but no longer runs. is_shown is tested first,
    // so *season isn't read when there is none.
    Heralds::getInstance().show(Herald::season, *button.find("new"),
                                is_shown && !Seasons::getInstance().runs(*season));
    if (season) {
        widget<engine::Sprite>(button, "picture")
            .setImage("event/" + std::string(nameOf(*season)) + "_icon.png");
    }
    hud_->arrange();
}
