#include "ui/offers/card_building.h"

#include <utility>

#include "app/app.h"
#include "app/controls/tips_control.h"
#include "app/hospital_info.h"
#include "app/map/objects_loader.h"
#include "app/offers/sales.h"
#include "app/server_link.h"
#include "app/views/heralds.h"
#include "app/views/toast_tips.h"
#include "engine/engine.h"
#include "engine/scheduler.h"

namespace {

// The marker that leads here for the first time.
constexpr int marker = 1, gift_waits = 681023;

}  // namespace

void CardBuilding::begin() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("monthcard");
    if (!building) return;
    building->onTap([] {
        TipsControl::getInstance().removeMarker(marker);
        Sales::getInstance().open(SalesTab::cards);
    });
    sign_ = building->addSign("dailylogin/present_waits.png",
                              {building->size().width / 2, building->size().height - 8});
    listening_.push_back(HospitalInfo::getInstance().level_told.listen([this](int before, int now) {
        constexpr int first_card_at = 7;
        if (!before || before >= first_card_at || now < first_card_at) return;
        ServerLink::getInstance().send("get_monthly_purchase");
        show(true);
    }));
    listening_.push_back(Sales::getInstance().changed.listen([this] { show(false); }));
    // The next gift comes with the time.
    listening_.push_back(engine::scheduler().every(1, [this] { show(false); }));
    Sales::getInstance().begin();
    show(false);
}

void CardBuilding::show(bool marked) {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("monthcard");
    if (!building || !sign_) return;
    const bool open = HospitalInfo::getInstance().getLevel() >= gift_cards_from_level;
    building->setVisible(open);
    const bool waits = app().isMyCity && Sales::getInstance().giftWaits();
    if (std::exchange(waits_, waits) && !waits) TipsControl::getInstance().removeMarker(marker);
    Heralds::getInstance().show(Herald::card_gift, *sign_, waits);
    if (!marked || !open) return;
    constexpr float above = 50;
    TipsControl::getInstance().showMarker(
        building->position() + engine::Point{0, building->size().height + above}, marker);
    toast(gift_waits);
}
