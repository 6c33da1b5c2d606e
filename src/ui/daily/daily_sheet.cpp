/*
 * Puts the daily windows on the screen with made-up data. Each scene begins the modules it needs
 * and dispatches messages as if the server had sent them, so the data takes the usual way through
 * the modules to the views. The hospital comes first in all of them, then the module of the scene,
 * then its message, and the window last.
 */
#include "ui/daily/daily_sheet.h"

#include <string>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/daily/daily_login.h"
#include "app/daily/daily_quests.h"
#include "app/daily/lucky_wheel.h"
#include "app/hospital_info.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/daily/daily_quest_view.h"

namespace {

void tell(const char* message, const Value& fields) {
    ServerMessages::getInstance().dispatch(message, fields);
}

void tellHospital() {
    HospitalInfo::getInstance().begin();
    // The inner table is serialized into a text of its own under "rt"; the other scenes wrap their
    // lists in the same way under "rs".
    tell("home_main_info", {{"rt", serialize({{"hl", 12}, {"hm", 21500}, {"hg", 365}, {"home_cjj", 2}})}});
}

// The twelfth day, of which the last present may still wait.
void tellCalendar(int taken) {
    tellHospital();
    DailyLogin::getInstance().begin();
    // One entry for each day, 1 for a present already taken. With taken = 11 the entries 0 to 10
    // are set and the twelfth day is still open; with 12 it is taken as well. taken must not
    // exceed DailyLogin::days.
    std::vector<Value> record(DailyLogin::days, 0);
    for (int day = 0; day < taken; ++day) record[static_cast<std::size_t>(day)] = 1;
    tell("daily_login_resp",
         {{"rs", serialize({{"day", 12}, {"round", 1}, {"record", Value::list(std::move(record))}})}});
    openWindow(DialogId::daily_login);
}

// One quest in the shape of the server's message. Its two kinds of reward are fixed, only the
// amounts differ.
Value quest(int id, int kind, int needed, int done, int money, int experience) {
    return {{"q_data",
             {{"q_id", id},
              {"tp_id", kind},
              {"num", needed},
              {"finish_num", done},
              {"reward1_type", 60005},
              {"reward1_num", money},
              {"reward2_type", 60006},
              {"reward2_num", experience}}}};
}

// Opens no window, since questReward() wants the popup alone. The first quest has 40 of 40 and is
// done, the second 7350 of 12000 and is not; the caller chooses the third.
void tellQuests(const Value& third) {
    tellHospital();
    DailyQuests::getInstance().begin();
    Value list = Value::table();
    list.set(1, quest(5, 11002, 40, 40, 3600, 960));
    list.set(2, quest(6, 11003, 12000, 7350, 3360, 960));
    list.set(3, third);
    tell("daily_quest_list_resp", {{"rs", serialize(list)}});
}

void tellWheel(bool free) {
    tellHospital();
    LuckyWheel::getInstance().begin();
    std::vector<Value> prizes;
    // The order is that of the cells: the first prize is for cell 1, and there must be as many as
    // the wheel has cells.
    for (const int prize : {61001, 61022, 61007, 61035, 61030, 61004, 61016, 61038, 61024, 61009, 61033,
                            61020, 61037, 61013, 61027, 61045})
        prizes.emplace_back(prize);
    // A free spin turns "num" on and "reflash" off; a wheel without one has them the other way
    // round.
    tell("get_gamble_info_resp", {{"rs", serialize(Value::list(std::move(prizes)))},
                                  {"action", "1"},
                                  {"reflash", !free},
                                  {"num", free},
                                  {"goldnum", 3}});
    openWindow(DialogId::lucky_wheel);
}

}  // namespace

void daily_sheet::calendar(engine::Node&) {
    tellCalendar(11);
}
void daily_sheet::calendarTaken(engine::Node&) {
    tellCalendar(12);
}

void daily_sheet::quests(engine::Node&) {
    tellQuests(quest(7, 11008, 3, 1, 3600, 960));
    openWindow(DialogId::daily_quests);
}
void daily_sheet::questsDone(engine::Node&) {
    tellQuests({});
    openWindow(DialogId::daily_quests);
}
// The popup doesn't ask whether a quest is done, so the second one can serve here with its 7350 of
// 12000. Both places were filled by tellQuests(), which is why the pointers may be followed.
void daily_sheet::questReward(engine::Node&) {
    tellQuests({});
    const auto& quests = DailyQuests::getInstance();
    showDailyQuestReward({*quests.quest(1), *quests.quest(2)});
}

void daily_sheet::wheel(engine::Node&) {
    tellWheel(true);
}
void daily_sheet::wheelRuns(engine::Node& screen) {
    tellWheel(false);
    // The result comes a second after the window has opened, when the view is already listening
    // and can show the whole run.
    screen.once(1, [] { tell("start_gamble_resp", {{"ret", "1"}, {"target_index", 4}, {"circle_num", 2}}); });
}
