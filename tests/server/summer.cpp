/*
 * Checks the summer event, in which a player chooses a number of stars, sends a set of guests for
 * it and reports each one who leaves. Guests are built from the same data functions that the tests
 * expect the server to check them against. The answer to a start tells how it went: 1 for a run
 * that begins, -1 out of season, -2 when the day's runs are used up and -3 for a request that
 * isn't acceptable.
 */
#include "data/summer.h"

#include <optional>

#include "engine/random.h"
#include "net/report_number.h"
#include "server/hospital.h"
#include "server/quota.h"
#include "test_server.h"

namespace {

using namespace server;

class Summer : public testing::Test {
 protected:
    // Close enough to the end of the season that five more days lead past it.
    static constexpr double last_days = 1'724'846'400;  // 28 August 2024, noon
    static constexpr double day = 86400;

    Summer() {
        // The clock is moved by a difference, so this sets it to the chosen day. It has to happen
        // before the login, which then falls into the season.
        server.pass(last_days - server.now);
        game.logIn();
        game.give({{Count::level, 30}});
        game.hearAll();
    }

    // Of one kind, and with the same traits.
    static Value guests(int star, int level = 30) {
        Value traits = Value::table();
        int trait = 1000;
        for (const int trait_level : summer::traitLevels(star)) traits.set(trait++, trait_level);
        Value all = Value::table();
        for (int number = 1; number <= summer::patients; ++number)
            all.set(summer::nameOfGuest(number),
                    {{"model_id", summer::kindsAt(level).front()}, {"s_data", traits}});
        return all;
    }
    Value start(int star, const Value& patients) {
        return game.ask("summer_start", {{"star", std::to_string(star)}, {"patient_data", patients}},
                        "summer_start_resp")["ret"];
    }
    Value start(int star) { return start(star, guests(star)); }
    void goHome(int number, std::optional<double> time = {}) {
        Value report = {{"action", "e"},
                        {"t", "p"},
                        {"t_id", summer::nameOfGuest(number)},
                        {"m", 200006},
                        {"event", static_cast<int>(PatientEvent::summer)},
                        {"num", 1}};
        // The time is cut to whole seconds before it is turned into the unit of reports.
        if (time) report.set("report", static_cast<std::int64_t>(*time) * reports_in_a_second);
        game.send("role_event", report);
    }
    // What was told last.
    Value record() {
        Value last;
        for (const auto& [name, fields] : game.hearAll()) {
            if (name == "summer_update_resp") last = unserialize(fields["rt"]);
        }
        return last;
    }

    TestServer server;
    TestGame game{server};
};

TEST_F(Summer, LeavesTheDaysPatientsTheirPlaces) {
    const auto left = [&] {
        game.hearAll();
        return patientsLeft(server.player(game.player));
    };
    start(1);
    const int before = left();
    goHome(1);
    EXPECT_EQ(left(), before);
    // The guest has already left, so the same name now counts as an ordinary patient and takes one
    // of the day's places.
    goHome(1);
    EXPECT_EQ(left(), before - 1) << "somebody else who says to be a guest";
}

TEST_F(Summer, LetsInNobodyButTheGuestsOfItsLevel) {
    const std::string first = summer::nameOfGuest(1);
    Value alone = Value::table();
    alone.set(first, guests(4)[first]);
    Value stranger = guests(4);
    // The traits are right and just the kind is wrong, so this shows that the kind is checked too.
    stranger.set(first, {{"model_id", 300010}, {"s_data", guests(4)[first]["s_data"]}});
    EXPECT_EQ(start(4, alone), Value("-3")) << "one of ten";
    EXPECT_EQ(start(4, stranger), Value("-3"));
    EXPECT_EQ(start(12, guests(1)), Value("-3")) << "easy ones, for the points of hard ones";
    EXPECT_EQ(start(13), Value("-3"));
    EXPECT_EQ(start(4), Value("1"));
    EXPECT_EQ(start(4), Value("-3")) << "one runs already";
}

TEST_F(Summer, CountsEachGuestOnceAndHasThreeRunsADay) {
    for (int run = 0; run < summer::runs_a_day; ++run) {
        EXPECT_EQ(start(5), Value("1"));
        goHome(1);
        goHome(1);
        // There are ten guests, so number 11 is nobody. With the repeated report of the first,
        // three reports make one failure.
        goHome(11);
        EXPECT_EQ(record()["failed"], Value(1));
        for (int number = 2; number <= summer::patients; ++number) goHome(number);
        const Value end = record();
        EXPECT_EQ(end["complete"], Value(1));
        EXPECT_FALSE(end["star"].exists());
        // With three runs a day this is 2, 1 and then 0.
        EXPECT_EQ(end["left_num"], Value(summer::runs_a_day - run - 1));
    }
    EXPECT_EQ(start(5), Value("-2"));
    server.pass(day);
    EXPECT_EQ(start(5), Value("1"));
}

TEST_F(Summer, ComesBackWithWhoIsStillThere) {
    start(5);
    goHome(1);
    game.hearAll();
    // The same player on a new connection: the state has to arrive after the login without being
    // asked for.
    TestGame again(server);
    again.logIn();
    const Value state = unserialize(again.wait("summer_update_resp")["rt"]);
    EXPECT_EQ(state["star"], Value(5));
    const Value there = unserialize(state["patient_data"]);
    EXPECT_EQ(there.size(), 9u);
    EXPECT_FALSE(there[summer::nameOfGuest(1)].exists());
}

TEST_F(Summer, EndsWithItsSeason) {
    start(5);
    goHome(1);
    game.hearAll();
    // The connection is lost before the game can tell of the second one.
    const double lost = server.now;
    game.socket.close();
    server.pass(60);
    server.pass(5 * day);
    game.connect();
    game.logIn();
    // Guest 2 left while the event still ran, though the report arrives days later. It has to
    // count, which makes two failures with guest 1.
    goHome(2, lost);
    game.send("refresh_time");
    const Value end = record();
    EXPECT_EQ(end["complete"], Value(1));
    EXPECT_EQ(end["failed"], Value(2));
    EXPECT_EQ(start(5), Value("-1"));
}

}  // namespace
