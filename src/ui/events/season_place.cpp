/*
 * Ties the events of the year to their names, pictures and windows, and keeps the one map building
 * that stands for them in step with the calendar. A single table feeds the free functions and the
 * class. begin() subscribes to the seasons, to changes of hospital and to the purse, and any of
 * these signals runs show() again from scratch. show() dresses the building for the event on show,
 * then passes it to showSign(), which hangs up a sign for a second event that is still of use.
 */
#include "ui/events/season_place.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/events/event_purse.h"
#include "app/events/seasons.h"
#include "app/hospital_info.h"
#include "app/map/expansion_mgr.h"
#include "app/map/objects_loader.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/occasion_levels.h"

namespace {

// A dialog of 0 stands for no event; show() hides the building then.
struct Place {
    std::string_view name, picture;
    int dialog = 0;
};

constexpr Place placeOf(Season season) {
    switch (season) {
        case Season::summer:
            return {"summer", "summer/2022_summer_entry.png", DialogId::summer};
        case Season::easter:
            return {"easter", "event/easter_entry.png", DialogId::easter_shop};
        case Season::mid_autumn:
            return {"mid_autumn", "event/mid_autumn_entry.png", DialogId::mid_autumn_shop};
        case Season::party:
            return {"party", "event/party_entry.png", DialogId::party_shop};
        case Season::christmas:
            return {"christmas", "event/christmas_entry.png", DialogId::christmas_shop};
        case Season::red_packets:
            return {"red_packets", "affix/redpacket_entry.png", DialogId::red_packet};
    }
    return {};
}

}  // namespace

std::string_view nameOf(Season season) {
    return placeOf(season).name;
}

int windowOf(Season season) {
    return placeOf(season).dialog;
}

std::string pictureOf(Season season) {
    return std::string(placeOf(season).picture);
}

// Below the starting level nothing is of use. Outside the grace phase it only matters whether the
// event runs. In the grace phase one good is enough that could be traded now, or that is covered
// and fails only for lack of room.
bool isOfUse(Season season) {
    if (HospitalInfo::getInstance().getLevel() < seasons_from_level) return false;
    const Seasons& seasons = Seasons::getInstance();
    if (seasons.phase(season) != SeasonPhase::grace) return seasons.runs(season);
    return std::ranges::any_of(goodsOf(season), [](const EventGood& good) {
        using enum EventTrade::Outcome;
        const EventTrade trade = EventPurse::getInstance().offer(good);
        // There is time to make room in the warehouse.
        return trade.outcome == agreed || (trade.outcome == no_room && trade.isCovered());
    });
}

bool isHomeOrTold() {
    constexpr int home_first = 694350;
    if (!app().isMyCity) toast(home_first);
    return app().isMyCity;
}

void SeasonPlace::begin() {
    seasons_ = Seasons::getInstance().changed.listen([this] { show(); });
    travels_ = app().hospital_changed.listen([this] { show(); });
    spends_ = EventPurse::getInstance().changed.listen([this] { show(); });
    show();
}

void SeasonPlace::show() {
    constexpr int snow = 1003;
    // This comes before the building is looked up, so the cover is set even when there is no such
    // building.
    ExpansionMgr::getInstance().coverFirst(Seasons::getInstance().runs(Season::christmas) ? snow
                                                                                          : first_scene);
    // The building goes by this name in every season; only its picture and its tap change.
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
    // The old sign goes before the early return below, so repeated calls don't pile signs up, and
    // one whose event is no longer of use disappears.
    if (sign_) sign_->remove();
    if (!besides || !isOfUse(*besides)) return;
    const std::string picture = "event/" + std::string(nameOf(*besides)) + "_waits.png";
    constexpr float over_the_roof = 52;
    sign_ =
        building.addSign(picture.c_str(), {building.size().width / 2, building.size().height - over_the_roof},
                         [dialog = windowOf(*besides)] { openWindow(dialog); });
    sign_->setName("besides");
    // It is the only way there.
    sign_->setVisible(true);
}
