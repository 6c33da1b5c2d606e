/*
 * Runs the gift card building on the map: when it is visible, what a tap does and how it shows
 * that a gift waits. begin() hangs the sign on it and sets the listeners, and show() brings
 * everything into line with the level and with Sales. presentFirst() adds a marker and a piece of
 * news when the player reaches the level for gift cards.
 */
#include "ui/offers/card_building.h"

#include <utility>

#include "app/app.h"
#include "app/controls/tips_control.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/offers/sales.h"
#include "app/server_link.h"
#include "app/views/attention.h"
#include "app/views/heralds.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "ui/windows/news_plate.h"

namespace {

// The marker that leads here for the first time.
constexpr int marker = 1;

}  // namespace

void CardBuilding::begin() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("monthcard");
    if (!building) return;
    building->onTap([] {
        TipsControl::getInstance().removeMarker(marker);
        Sales::getInstance().open(SalesTab::cards);
    });
    // Centred and 8 below the top: on a building of 120 by 100 it sits at (60, 92).
    sign_ = building->addSign("dailylogin/present_waits.png",
                              {building->size().width / 2, building->size().height - 8});
    listening_.push_back(HospitalInfo::getInstance().level_told.listen([this](int before, int now) {
        // Passes only the step over the threshold. If that were 5, a rise from 4 to 6 would count,
        // but not 5 to 6, nor 0 to 6.
        if (!before || before >= gift_cards_from_level || now < gift_cards_from_level) return;
        ServerLink::getInstance().send("get_monthly_purchase");
        presentFirst();
    }));
    listening_.push_back(Sales::getInstance().changed.listen([this] { show(); }));
    // The next gift comes with the time.
    listening_.push_back(engine::scheduler().every(1, [this] { show(); }));
    // Started after the listener above is set, so that its first change is heard.
    Sales::getInstance().begin();
    show();
}

void CardBuilding::show() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("monthcard");
    if (!building || !sign_) return;
    building->setVisible(HospitalInfo::getInstance().getLevel() >= gift_cards_from_level);
    const bool waits = app().isMyCity && Sales::getInstance().giftWaits();
    // waits_ takes the new value while the old one is tested, so the marker goes only at the
    // moment a waiting gift stops waiting, not at every call.
    if (std::exchange(waits_, waits) && !waits) TipsControl::getInstance().removeMarker(marker);
    // The marker, while there is one, takes the place of the sign.
    Heralds::getInstance().show(Herald::card_gift, marker_ ? *marker_ : *sign_, waits);
}

void CardBuilding::presentFirst() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("monthcard");
    if (!building) return;
    constexpr float above = 50;
    const engine::Point roof = building->position() + engine::Point{0, building->size().height};
    if (engine::Node* const shown =
            TipsControl::getInstance().showMarker(roof + engine::Point{0, above}, marker))
        marker_ = *shown;
    show();
    Attention::getInstance().tell(News::button, [this, roof]() -> engine::Node* {
        constexpr int card_offers = 609019, gift_waits = 681023;
        // Asked when the news is due, not when it is announced: if the gift has been taken by
        // then, no plate is made.
        if (!waits_) return nullptr;
        return tellOfNew("card/gift_box_finish.png", getlang(card_offers), getlang(gift_waits),
                         [roof] { MapMgr::getInstance().moveToFocusOnSpeed(roof); });
    });
}
