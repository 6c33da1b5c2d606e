#include "ui/events/season_place.h"

#include <string>
#include <string_view>

#include "app/app.h"
#include "app/config/game_config.h"
#include "app/events/seasons.h"
#include "app/map/objects_loader.h"
#include "app/views/windows.h"

namespace {

struct Place {
    std::string_view picture;
    // Floats over that of another one.
    const char* sign = "";
    // 0 while it has no window yet.
    int dialog = 0;
};

constexpr Place placeOf(Season season) {
    switch (season) {
        case Season::summer:
            return {"summer/2022_summer_entry.png", "event/summer_waits.png", DialogId::SUMMBER};
        case Season::easter:
            return {"event/easter_entry.png", "event/easter_waits.png", DialogId::EASTER_SHOP};
        case Season::mid_autumn:
            return {"event/mid_autumn_entry.png", "event/mid_autumn_waits.png", DialogId::ZHONGQIU};
        case Season::party:
            return {"event/party_entry.png", "event/party_waits.png", DialogId::PARTH4TH};
        case Season::christmas:
            return {"event/christmas_entry.png", "event/christmas_waits.png", DialogId::CHRISTMAS};
        case Season::red_packets:
            return {"affix/redpacket_entry.png", "", DialogId::REDPACK};
    }
    return {};
}

}  // namespace

void SeasonPlace::init() {
    seasons_ = Seasons::getInstance().changed.listen([this] { show(); });
    travels_ = app().hospital_changed.listen([this] { show(); });
    show();
}

void SeasonPlace::show() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("christmas");
    if (!building) return;
    const auto season = Seasons::getInstance().onShow();
    const Place place = season ? placeOf(*season) : Place{};
    building->setVisible(app().isMyCity && place.dialog);
    if (!place.dialog) return;
    building->setImage(std::string(place.picture));
    building->onTap([dialog = place.dialog] { openWindow(dialog); });
    showSign(*building);
}

// An event that is over has given its place to the next one.
void SeasonPlace::showSign(EntryBuilding& building) {
    const auto besides = Seasons::getInstance().besides();
    if (sign_) sign_->remove();
    if (!besides) return;
    const auto [picture, sign, dialog] = placeOf(*besides);
    constexpr float over_the_roof = 52;
    sign_ = building.addSign(sign, {building.size().width / 2, building.size().height - over_the_roof},
                             [dialog] { openWindow(dialog); });
    sign_->setName("besides");
    sign_->setVisible(true);
}
