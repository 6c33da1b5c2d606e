/*
 * Checks that dates follow the time zone of the player and not that of the server. The fixture
 * moves the device eight hours behind UTC and loads the board; the tests hand over a server time,
 * let the board draw itself and read the date back from its pictures of digits. The same rule is
 * checked for achievements and for chat lines that share them, and the last test taps the icon for
 * notices.
 */
#include "app/hospital_time.h"

#include <cstdlib>
#include <ctime>

#include "app/chat/chat_line.h"
#include "app/progress/achievements.h"
#include "data/table.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "framework/serialize.h"
#include "game.h"
#include "net/events.h"
#include "net/server_messages.h"

namespace {

class HospitalTimeTest : public GameTest {
 protected:
    // The zone has to be set before a test reads a date; tzset() makes the C library take it over.
    HospitalTimeTest() {
        // Eight hours behind.
        ::setenv("TZ", "PST8", 1);
        ::tzset();
    }
    // The zone belongs to the whole process, so it would otherwise reach the tests that follow.
    ~HospitalTimeTest() override {
        ::unsetenv("TZ");
        ::tzset();
    }

    std::string date() {
        std::string digits;
        // Year, month and day from left to right; 2310 is left out. A picture that is no digit
        // adds nothing, so a wrong board gives a shorter text.
        for (const int tag : {2304, 2305, 2306, 2307, 2308, 2309, 2311, 2312}) {
            const auto& shown = engine::widget<engine::Sprite>(board_, tag).image();
            for (char digit = '0'; digit <= '9'; ++digit) {
                if (shown == engine::spriteFrames().find(std::string("time_number_000") + digit))
                    digits += digit;
            }
        }
        return digits;
    }

    engine::Node& board_ = engine::loadLayout(engine::stage().scene(), "ui/ui_building/time_ui.layout");
    HospitalTime& time_ = HospitalTime::getInstance();
};

TEST_F(HospitalTimeTest, ShowsTheServersDateWhereThePlayerIs) {
    time_.gainObject(board_);
    EXPECT_EQ(date(), "20231114");  // The device's own, until the server has told the time.
    // This is 05:00 UTC on 1 January 2024, and so 21:00 on 31 December for the player.
    time_.getTimeResp({{"now", "1704085200"}});
    time_.initHospitalTimeUI();
    EXPECT_EQ(date(), "20231231");
    // An answer without "now" leaves the time that was known.
    time_.getTimeResp(Value::table());
    EXPECT_EQ(time_.getServerTimeList().now, 1'704'085'200);
}

TEST_F(HospitalTimeTest, TurnsItsPageAtThePlayersMidnight) {
    time_.gainObject(board_);
    // Ten seconds before midnight in the player's zone: 07:59:50 UTC less eight hours.
    time_.getTimeResp({{"now", "1704095990"}});
    time_.initHospitalTimeUI();
    EXPECT_EQ(date(), "20231231");
    play(61);
    EXPECT_EQ(date(), "20240101");
}

TEST_F(HospitalTimeTest, TravelsWithThePlayer) {
    time_.gainObject(board_);
    time_.getTimeResp({{"now", "1704085200"}});
    time_.initHospitalTimeUI();
    EXPECT_EQ(date(), "20231231");
    ::setenv("TZ", "JST-9", 1);
    // In the new zone it is 14:00 on 1 January. The minute that passes changes no date by itself,
    // so the new one comes from the zone alone.
    play(61);
    EXPECT_EQ(date(), "20240101");
}

TEST_F(HospitalTimeTest, WhatWasAchievedBearsThePlayersDate) {
    loadTables(GAME_RESOURCES "/data");
    constexpr int achievement = 1308;
    constexpr std::int64_t time = 1'704'085'200;
    auto& book = Achievements::getInstance();
    book.begin();
    // The record brings the server's date along, but the one expected is worked out from "time".
    const Value record = {{"id", achievement}, {"finish_num", 100}, {"time", time}, {"date", "2024-01-01"}};
    ServerMessages::getInstance().dispatch("achievement_update",
                                           {{"id", achievement}, {"data", serialize(record)}});
    EXPECT_EQ(book.getData(achievement)->date, "2023-12-31");

    const std::string card = serialize({{"archievement", achievement}, {"time", time}});
    const auto shared = readChatLine({{"tp", 13}, {"pid", "7"}, {"name", "Ben"}, {"msg", card}}, time);
    ASSERT_TRUE(shared);
    EXPECT_EQ(shared->date, "2023-12-31");
}

TEST_F(HospitalTimeTest, ItsIconOpensTheNotices) {
    time_.gainObject(board_);
    time_.markActivity(true);
    int opened = 0;
    const auto windows = ClientEvents::getInstance().listen<ShowWindow>(
        [&](const ShowWindow& event) { opened = event.dialog; });
    // The icon is the only child of this holder once there is an activity to mark.
    engine::Node& holder = engine::widget<engine::Node>(board_, 2302);
    ASSERT_EQ(holder.childCount(), 1u);
    tap(holder.toScreen({22, 22}));
    play(0.1);
    EXPECT_EQ(opened, 84);
}

}  // namespace
