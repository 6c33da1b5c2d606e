/*
 * Fills the honours screens with sample data by dispatching made-up server messages, so the same
 * listeners run as for real ones. Each sample begins Achievements first, because a message sent
 * before anyone listens would not reach it. Only the faces sample opens its window itself.
 */
#include "ui/honours/honours_sheet.h"

#include <cstdint>
#include <string>

#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/progress/achievements.h"
#include "app/views/windows.h"
#include "framework/serialize.h"
#include "net/server_messages.h"
#include "ui/honours/achievement_news.h"

namespace {

constexpr std::int64_t day = 86400, second_of_may = 1'777'723'200;

// Leaving out the time gives 0, which the samples use for what is still under way.
Value record(int id, int progress, std::int64_t time = 0) {
    return serialize({{"id", id}, {"finish_num", progress}, {"time", time}});
}

void tell(std::string_view message, const Value& fields) {
    ServerMessages::getInstance().dispatch(message, fields);
}

void listen() {
    Achievements::getInstance().begin();
    tell("get_head_resp", {{"head", "2"}});
}

}  // namespace

void honours_sheet::news(engine::Node&) {
    HospitalInfo::getInstance().begin();
    tell("home_main_info", {{"rt", serialize({{"hl", 20}})}});
    listen();
    tell("achievement_update", {{"id", "1308"}, {"data", record(1308, 100, second_of_may + 15 * day)}});
    // The first call builds the module, which registers how the news is shown. Here that follows
    // the update.
    AchievementNews::getInstance();
}

void honours_sheet::book(engine::Node&) {
    listen();
    const Value list = {{1101, record(1101, 10, second_of_may)},
                        {1102, record(1102, 30, second_of_may + 7 * day)},
                        {1103, record(1103, 41)},
                        {1308, record(1308, 100, second_of_may + 15 * day)},
                        {1324, record(1324, 12)}};
    tell("achievement_resp", {{"rs", serialize(list)}, {"rank", "41"}});
    // The keys give the order, latest first: 1308 from day 15, 1102 from day 7, then 1101.
    tell("achievement_finish_lst_resp",
         {{"rs", serialize({{1, list[1308]}, {2, list[1102]}, {3, list[1101]}})}});
}

void honours_sheet::newcomersBook(engine::Node&) {
    listen();
    // Empty tables stand for a player who has won nothing, so the book shows how it looks without
    // rows.
    tell("achievement_resp", {{"rs", serialize(Value::table())}});
    tell("achievement_finish_lst_resp", {{"rs", serialize(Value::table())}});
}

void honours_sheet::faces(engine::Node&) {
    listen();
    tell("achievement_resp",
         {{"rs", serialize({{1104, record(1104, 150, second_of_may)}, {1111, record(1111, 2)}})}});
    openWindow(DialogId::avatar);
}
