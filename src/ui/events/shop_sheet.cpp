/*
 * Opens the event shops on made-up data, without waiting for a server. open() begins the modules
 * involved, dispatches sample messages on this device and then opens the window; tap() can press
 * buttons afterwards to reach a deeper state. Each public function is one such scene.
 */
#include "ui/events/shop_sheet.h"

#include <initializer_list>
#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/events/event_purse.h"
#include "app/events/seasons.h"
#include "app/hospital_info.h"
#include "app/views/windows.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

void tell(const char* message, const Value& fields) {
    ServerMessages::getInstance().dispatch(message, fields);
}

// With an event that runs for some days more.
void open(int dialog, const char* news) {
    // In seconds: the event began 200000 ago and has 273600 left, which is 76 hours or 3 days and
    // 4 hours.
    constexpr int since = 200000, left = 273600;
    HospitalInfo::getInstance().begin();
    Seasons::getInstance().begin();
    EventPurse::getInstance().begin();
    tell(
        "home_main_info",
        {{"rt", serialize({{"hl", 12}, {"hm", 21500}, {"hg", 365}, {"zq_num", 130}, {"party_score", 640}})}});
    tell("get_egg_resp", {{"rs", serialize(Value::list({1, 31, 2, 22, 3, 8, 4, 26}))}});
    tell("get_meterials_resp", {{"n", "14"}});
    tell(news,
         {{"state", "1"}, {"start_time", app().server_time - since}, {"end_time", app().server_time + left}});
    openWindow(dialog);
}

// Taps one thing after the other.
void tap(engine::Node& screen, std::initializer_list<const char*> buttons) {
    // The delays add up, so "good3" is pressed at 0.4 and "trade" at 0.8. Each button is looked up
    // only when its turn comes, because an earlier tap may have to bring it up first; one that
    // isn't found is skipped. The callbacks copy the pointers, which stay valid because the names
    // are string literals.
    double after = 0;
    for (const char* const button : buttons) {
        screen.once(after += 0.4, [button] {
            if (auto* found = dynamic_cast<engine::Button*>(engine::stage().scene().find(button)))
                found->click();
        });
    }
}

void openEaster() {
    open(DialogId::easter_shop, "activity_info_resp");
}

}  // namespace

void shop_sheet::christmas(engine::Node&) {
    open(DialogId::christmas_shop, "christmas_info_resp");
}
void shop_sheet::easter(engine::Node&) {
    openEaster();
}
void shop_sheet::easterGood(engine::Node& screen) {
    openEaster();
    tap(screen, {"good2"});
}
void shop_sheet::easterStaff(engine::Node& screen) {
    openEaster();
    tap(screen, {"good3"});
}
void shop_sheet::easterMissing(engine::Node& screen) {
    openEaster();
    tap(screen, {"good3", "trade"});
}
void shop_sheet::midAutumn(engine::Node&) {
    open(DialogId::mid_autumn_shop, "zqactive_info_resp");
}
void shop_sheet::party(engine::Node&) {
    open(DialogId::party_shop, "get_party4th_info_resp");
}
