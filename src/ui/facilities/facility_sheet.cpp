/*
 * Puts the windows of the safes, the statue and the status board into sample states. Most
 * functions first dispatch made-up server messages, or employ sample staff, and then open a window
 * on the page to be seen. The messages go through ServerMessages like real answers, so the data
 * has to be told before the window that reads it opens. The visitors' list is the exception and
 * follows later.
 */
#include "ui/facilities/facility_sheet.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/facilities/safes.h"
#include "app/hospital_info.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/facilities/safe_view.h"
#include "ui/staff/staff_sheet.h"

namespace {

void fillSafes(const char* level) {
    Safes::getInstance().begin();
    ServerMessages::getInstance().dispatch(
        "get_safe_over_resp", {{"jxx", "1260"}, {"jxx_l", level}, {"bxg", "1860"}, {"bxg_l", level}});
}

// The upgrade page compares hospital_level with the unlock_level of the next row, so this number
// decides whether that page is open or locked.
void tellSafes(const char* level, int hospital_level = 36) {
    HospitalInfo::getInstance().begin();
    ServerMessages::getInstance().dispatch(
        "home_main_info",
        {{"rt",
          serialize({{"hl", hospital_level}, {"hm", 21500}, {"hg", 365}, {"b_card", 4}, {"y_card", 1}})}});
    fillSafes(level);
}

void tellRecord(engine::Node& screen, const Value& records) {
    tellSafes("3");
    openWindow(DialogId::donation_box, SafeTab::record);
    // SafeView listens for the records from its constructor on, so the answer must come after
    // openWindow. The lambda holds its own copy of records because it runs after this function has
    // returned.
    screen.once(0.3, [records] {
        ServerMessages::getInstance().dispatch("safe_over_search_list_resp", {{"rs", serialize(records)}});
    });
}

}  // namespace

void facility_sheet::donationBox(engine::Node&) {
    tellSafes("3");
    openWindow(DialogId::donation_box, SafeTab::info);
}
void facility_sheet::boxUpgrade(engine::Node&) {
    tellSafes("3");
    openWindow(DialogId::donation_box, SafeTab::upgrade);
}
void facility_sheet::closedUpgrade(engine::Node&) {
    tellSafes("3", 5);
    openWindow(DialogId::donation_box, SafeTab::upgrade);
}
void facility_sheet::boxRecord(engine::Node& screen) {
    // Each visitor is serialized alone and tellRecord serializes the list once more, so the
    // entries travel as strings within a string. The pid is the money as text: 360 gives "360".
    const auto visitor = [](const char* name, int money) {
        return Value(serialize({{"pid", std::to_string(money)}, {"name", name}, {"money", money}}));
    };
    tellRecord(screen, Value::list({visitor("Sunny Side Clinic", 360), visitor("彩虹医院", 1200),
                                    visitor("Grandma Bao", 84)}));
}
void facility_sheet::emptyRecord(engine::Node& screen) {
    tellRecord(screen, Value::table());
}
void facility_sheet::cabinet(engine::Node&) {
    tellSafes("4");
    openWindow(DialogId::experience_cabinet, SafeTab::info);
}
void facility_sheet::distribution(engine::Node& screen) {
    staff_sheet::employ(screen);
    fillSafes("4");
    openWindow(DialogId::give_experience);
}
void facility_sheet::statue(engine::Node& screen) {
    staff_sheet::employ(screen);
    // StatueView::asked casts to std::string, so a bare literal would not be taken as the id.
    openWindow(DialogId::statue, std::string("1"));
}
void facility_sheet::board(engine::Node&) {
    openWindow(DialogId::status_board);
}
