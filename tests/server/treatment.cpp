/*
 * Plays a hospital against a test server and checks what reported work pays, teaches and counts,
 * and which reports are refused. The fixture logs in and furnishes three rooms with staff; a test
 * then moves the server's clock with pass(), sends reports and compares totals before and after.
 * Messages that get no answer are followed by a question, such as the heartbeat in earned(), so
 * that they are handled before anything is checked. Work is paid out of time that has passed, so a
 * missing pass(), or saved time left unspent, changes what the next lines measure.
 */
#include "data/care_rules.h"
#include "data/crowd.h"
#include "data/dormitories.h"
#include "data/occasion_levels.h"
#include "data/progress.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/quota.h"
#include "server/skills.h"
#include "server/staff.h"
#include "test_server.h"

namespace {

using server::Count;

// The disease number contains the type of the room that cures it: 200006 / 1000 = 200, the
// pharmacy's type. The emergency test uses the same division to pick a room.
constexpr int flu = 200006;

// A hospital with a desk, a consulting room and a pharmacy, one member of staff in each.
class TreatmentTest : public testing::Test {
 protected:
    // The login comes first because furnishing already sends requests. The last minute gives the
    // staff time to draw on; without it the first report of a test could find no time in which the
    // work was done.
    TreatmentTest() {
        game.logIn();
        desk = furnished(99, 18, 46, nurse);
        consulting = furnished(100, 18, 22, doctor);
        pharmacy = furnished(200, 30, 22, nurse);
        server.pass(60);
    }

    // Both ids stay text, as the requests send them. Direct SQL needs the number, hence the
    // std::stoll calls in some tests.
    struct Place {
        std::string room, member;
    };
    // Each step needs the one before: the answer to build_create holds the room's id, and
    // get_recruit_resp brings the id of the new member, without which nobody can be placed. The
    // placing itself is sent without waiting for an answer.
    Place furnished(int type, int x, int y, int kind) {
        const Value request = {
            {"tp", std::to_string(type)}, {"x", std::to_string(x)}, {"y", std::to_string(y)}, {"dr", "f"}};
        const std::string room = game.ask("build_create", request, "build_create_resp")["id"].text();
        // The building time differs by room type, so it is read from the table; the member is
        // placed once the room is finished.
        server.pass(RoomTypeRow::get(type)->build_cd);
        server::addMember(player(), *EmployeeRow::get(kind));
        const std::string member = game.wait("get_recruit_resp")["id"].text();
        game.send("member_place_update", {{"mem_id", member}, {"room_id", room}});
        return {room, member};
    }
    server::Player player() { return server.player(game.player); }

    // Sent without waiting. Call earned() or ask something else before checking what it did.
    void receive(int disease = flu) {
        game.send("reception_done", {{"mem_id", desk.member}, {"bid", desk.room}, {"m", disease}});
    }
    // Reports one step of a patient's way: "c" goes with the consulting room, "s" with the cure in
    // the pharmacy, and "d", "e" and "g" with patients who go home, for whom t is "p". The fields
    // of more are set last, so they can replace the usual ones as well as add to them.
    void report(const char* action, const Place& place, int disease, const Value& more = Value::table()) {
        Value request = {
            {"action", action}, {"t", "n"}, {"t_id", place.member}, {"bid", place.room}, {"m", disease}};
        for (const auto& [key, value] : more) request.set(key, value);
        game.send("role_event", request);
    }
    // What has come in since it was asked last.
    std::int64_t earned() {
        // The answer to the heartbeat comes after the reports sent before it were handled, so
        // their fees are in the total. Without this question the total could be read too early.
        game.ask("heartbeat", Value::table(), "heartbeat_resp");
        const auto all = times(player(), server::Deed::fee_earned);
        // exchange stores the new total and returns the old one: totals of 30 and then 50 give 30
        // and then 20. A call whose result is ignored therefore drops what came in so far, which
        // several tests use before they measure.
        return all - std::exchange(counted_, all);
    }
    // From the next cure.
    std::int64_t learned() {
        // Cures one patient after a minute's wait, so that the pharmacy has time for it, and
        // returns by how much the hospital's experience rose. The fee of this cure stays uncounted
        // until the next earned().
        const auto before = game.record()["h_exp"].integer();
        server.pass(60);
        report("s", pharmacy, flu, {{"model", 300600}});
        return game.record()["h_exp"].integer() - before;
    }

    static constexpr int nurse = 21000, doctor = 11000;
    // Must stay above game, which is built with a reference to it: members are constructed in the
    // order of their declaration and destroyed in reverse.
    TestServer server;
    TestGame game{server};
    Place desk, consulting, pharmacy;

 private:
    std::int64_t counted_ = 0;
};

TEST_F(TreatmentTest, APatientPaysForEachStepAndTheHospitalGrows) {
    // give() adds to what is held. A hospital starts at level 1, so this one is now at level 4;
    // the levels in the other tests are to be read the same way.
    game.give({{Count::level, 3}});
    const auto before = game.record();
    const auto visit = [&](int room_type) { return *RoomTypeRow::get(room_type); };
    // money_index counts in tenths, and the division comes last so that only the final fraction is
    // lost: 25 coins at an index of 13 make 325 / 10 = 32.
    const auto price = [&](int room_type) {
        return visit(room_type).heal_money * DiseaseRow::get(flu)->money_index / 10;
    };
    receive();
    EXPECT_EQ(earned(), price(99));
    report("c", consulting, flu);
    EXPECT_EQ(earned(), price(100));
    EXPECT_EQ(game.record()["h_exp"].integer(), 0) << "nobody has been cured yet";
    report("s", pharmacy, flu, {{"model", 300600}});
    EXPECT_EQ(earned(), price(200));
    const auto after = game.record();
    EXPECT_EQ(after["hm"].integer(), before["hm"].integer() + price(99) + price(100) + price(200));
    EXPECT_EQ(after["m_val"].integer(), price(99) + price(100) + price(200));
    // The desk and the consulting room teach nothing when they are visited; the cure brings the
    // experience of the whole way at once.
    EXPECT_EQ(after["h_exp"].integer(), visit(99).exp + visit(100).exp + visit(200).exp);
    EXPECT_EQ(after["hpsn"], Value("1"));
    EXPECT_EQ(times(player(), server::Deed::cured, flu), 1);
}

TEST_F(TreatmentTest, FromLevelTenOnAHospitalLearnsMoreFromTrainedStaff) {
    // Level 1 + 8 = 9, the last one at which the stars of the staff don't matter. One more level
    // below makes it ten.
    game.give({{Count::level, 8}});
    const auto all = learned();
    game.give({{Count::level, 1}});
    EXPECT_EQ(learned(), all * 4 / 5) << "one star";
    const auto member = server::findMember(player(), pharmacy.member);
    // The experience for the first and the second star together takes the member from one star to
    // three.
    teach(player(), *member, StarRow::get(1)->exp + StarRow::get(2)->exp);
    const auto cure = RoomTypeRow::get(200)->exp;
    // At one star a step teaches 80 percent, at three stars 120. Only the cure has the better
    // nurse, so (all - cure) * 80 + cure * 120 = all * 80 + cure * 40. With all = 20 and cure = 10
    // that is 2000 / 100 = 20.
    EXPECT_EQ(learned(), (all * 80 + cure * 40) / 100) << "three stars where the cure is, and one on the way";
}

TEST_F(TreatmentTest, AHospitalLearnsAsMuchAtADeskFromAShop) {
    constexpr int carousel_desk = 95;
    game.give({{Count::level, 8}});
    // The level is set before the first measurement, so that the type of the room is the only
    // thing that differs between the two.
    player().database.run("UPDATE room SET level = 3 WHERE id = ?", std::stoll(desk.room));
    const auto all = learned();
    player().database.run("UPDATE room SET type = ? WHERE id = ?", carousel_desk, std::stoll(desk.room));
    EXPECT_EQ(learned(), all);
}

TEST_F(TreatmentTest, ABoosterCountsForWhatWasDoneWhileItRan) {
    // game.late makes the game report something as done that many seconds ago. It stays set for
    // later messages until it is changed.
    const auto feeAfter = [&](int late) {
        game.late = late;
        receive();
        return earned();
    };
    const auto fee = feeAfter(0);
    server::start(player(), 451, 60);
    // The booster ran for 60 seconds and ended 30 seconds ago. Work that is 40 seconds late was
    // done at second 50, while it ran, and pays double; work that is 20 seconds late was done at
    // second 70 and pays the usual fee.
    server.pass(90);
    EXPECT_EQ(feeAfter(40), 2 * fee);
    EXPECT_EQ(feeAfter(20), fee);
}

TEST_F(TreatmentTest, SoDoesWhatIsBetterForEverybody) {
    game.give({{Count::level, perk::activities_from_level}});
    auto& world = player().world;
    const auto running = [&] { return world.almanac.running(server::Occasion::activity, world.now); };
    while (!running()) server.pass(3600);
    // Kept as a copy, since running() no longer finds this activity once the clock has moved past
    // its end.
    const auto last = *running();
    server.pass(static_cast<double>(last.ends + 5 - world.now));
    // Both players are built at the same present moment, five seconds after the end, but this one
    // acts at the last second of the activity. The rate has to follow the moment of the deed, not
    // the clock.
    EXPECT_EQ(rate(server::Player(world, player().id, world.now, last.ends - 1), last.activity),
              last.strength);
    EXPECT_NE(rate(player(), last.activity), last.strength);
}

// Else it would pay to choose anew for each moment.
TEST_F(TreatmentTest, WhoeverWantsMorePatientsEarnsMoreOnceTheyAreHere) {
    // Waits only 20 seconds, so that a choice made just before has hardly begun to matter when the
    // fee is measured.
    const auto fee = [this] {
        server.pass(20);
        receive();
        return static_cast<double>(earned());
    };
    const double usual = fee();
    game.ask("save_control_buffer", {{"speed", 1}, {"hp", 5}, {"state", 1}}, "save_control_buffer_resp");
    // Right after the choice the fee may differ by a fortieth and one coin: for a usual fee of 100
    // by 3.5. That leaves room for rounding and for the few seconds that count already.
    EXPECT_NEAR(fee(), usual, usual / 40 + 1);
    server.pass(300);
    EXPECT_NEAR(fee(), usual * feesAt(paceOf(1), 1), 1);
    game.ask("save_control_buffer", {{"speed", 7}, {"hp", 5}, {"state", 1}}, "save_control_buffer_resp");
    // The first choice was followed by a patient at the desk and then by five minutes. Here the
    // same time passes but nobody is received, so the fee still follows pace 1 and not the new
    // choice.
    server.pass(300);
    EXPECT_NEAR(fee(), usual * feesAt(paceOf(1), 1), 1) << "nobody new has come";
}

// Else it would pay to choose anew, or to cure somebody special, before leaving.
TEST_F(TreatmentTest, ANightTeachesWhatCuresUsuallyDo) {
    game.give({{Count::level, 40}});
    const auto usual = learned();
    EXPECT_EQ(usualLesson(player()), usual);
    game.ask("save_control_buffer", {{"speed", 6}, {"hp", 5}, {"state", 1}}, "save_control_buffer_resp");
    server.pass(300);
    // With few patients a single cure teaches more than a quarter above the usual, while
    // usualLesson() must leave that advantage out. Otherwise a player could switch shortly before
    // the night and learn more from it.
    EXPECT_GT(learned(), usual * 5 / 4);
    EXPECT_EQ(usualLesson(player()), usual) << "with few patients";

    // Two hundred equal lessons settle the average at 100. After three days one lesson of 1000 may
    // move it by 10 at the most, which gives that lesson a weight of no more than 10 / 900, or one
    // in ninety.
    for (int cures = 0; cures < 200; ++cures) countLesson(player(), 100, 100);
    server.pass(3 * 86400);
    countLesson(player(), 1000, 1000);
    EXPECT_NEAR(static_cast<double>(usualLesson(player())), 100, 10) << "one after days without any";
}

TEST_F(TreatmentTest, NobodyIsToldOfWhatTheyDoNotHaveYet) {
    const auto& world = player().world;
    for (const auto& [activity, from] : {std::pair(perk::emergency_rewards, emergencies_from_level),
                                         {perk::experience_price, swaps_from_level}}) {
        // Captures a copy under the same name, because a structured binding can't be captured
        // directly before C++20.
        const auto isOn = [&world, activity = activity] {
            const auto now = world.almanac.running(server::Occasion::activity, world.now);
            return now && now->activity == activity;
        };
        while (!isOn()) server.pass(seconds_a_day);
        game.logIn();
        for (const int level : {from - 1, from}) {
            // Gives the difference to the wanted level, which may be negative: a hospital at level
            // 12 that should be at 9 gets -3, and then 1 for the next round. The second activity
            // may start at a lower level than the first.
            game.give({{Count::level, level - server::held(player(), Count::level)}});
            const Value list = unserialize(game.ask("get_carnival_list", {}, "get_carnival_list_resp")["rs"]);
            EXPECT_EQ(list.size(), level == from ? 1u : 0u) << activity;
        }
    }
}

// After a lost connection the game reports once more what it isn't sure of.
TEST_F(TreatmentTest, PaysOnceForWhatIsReportedTwice) {
    // The minute before each report gives the room time for another cure, so a refusal can only
    // come from the report's number. Number 5 is refused again after 6, so it isn't enough to
    // compare with the latest number alone.
    const auto cure = [&](int number) {
        server.pass(60);
        report("s", pharmacy, flu, {{"model", 300600}, {"report", number}});
        return earned() > 0;
    };
    EXPECT_TRUE(cure(5));
    EXPECT_FALSE(cure(5));
    EXPECT_TRUE(cure(6));
    EXPECT_FALSE(cure(5));
}

// The server's clock was a month ahead, until a copy of its data was put back.
TEST_F(TreatmentTest, PaysAlsoAfterAReportFromTheFuture) {
    // The first report leaves behind a number that lies a month ahead. If the server simply
    // demanded growing numbers, the second one, with today's time, would be refused for the next
    // 30 days.
    for (const int days_ahead : {30, 0}) {
        server.pass(60);
        const auto time = static_cast<std::int64_t>(server.now) + days_ahead * seconds_a_day;
        // Such numbers are times in milliseconds, hence the factor of 1000.
        report("s", pharmacy, flu, {{"model", 300600}, {"report", time * 1000}});
        EXPECT_GT(earned(), 0) << days_ahead;
    }
}

// Whoever lost the connection may have been away from their device before they came back.
TEST_F(TreatmentTest, PaysForWhatWasDoneBeforeALongSilence) {
    server.pass(60);
    game.hearAll();
    const auto lost = static_cast<std::int64_t>(server.now);
    server.pass(1200);
    // The cure happened 40 seconds after the connection was lost and is 1160 seconds old when it
    // is reported. Its age alone must not make it worthless.
    report("s", pharmacy, flu, {{"model", 300600}, {"report", (lost + 40) * 1000}});
    EXPECT_GT(earned(), 0);
}

TEST_F(TreatmentTest, SomebodyWithTraitsLeavesABoxButNotForAContest) {
    game.give({{Count::level, 6}});
    const auto leavesBox = [&](const char* traits, int event = 0) {
        // Drops what was heard earlier, so that hears() can only find a message caused by this
        // report. The minute afterwards prepares the room for the next one.
        game.hearAll();
        report("s", pharmacy, flu, {{"model", 300600}, {"s_lv", traits}, {"event", event}});
        const bool leaves = game.hears("update_special_resp");
        server.pass(60);
        return leaves;
    };
    constexpr const char *hardy = "{[\"data\"]={[\"1000\"]=2,[\"1003\"]=3,},}",
                         *made_up = "{[\"data\"]={[1000]=9,},}";
    EXPECT_TRUE(leavesBox(hardy));
    EXPECT_FALSE(leavesBox(hardy, 4));
    EXPECT_FALSE(leavesBox(made_up));
    EXPECT_EQ(timesToday(player(), server::Deed::cured_with_traits), 1) << "those of a contest are its own";
    const int most = PatientFlowRow::of(7)->max_affix;
    // One box was left above already, so this loop goes past the limit: with a limit of 5 it would
    // make 1 + 5 = 6. The check that follows then finds the day's share used up.
    for (int patients = 0; patients < most; ++patients) leavesBox(hardy);
    EXPECT_FALSE(leavesBox(hardy)) << "only so many of them come in a day";
}

TEST_F(TreatmentTest, WhatCannotBeTruePaysNothing) {
    struct Lie {
        const char* what;
        const char* action;
        Place place;
        int disease;
    };
    // Each report contradicts the state of the hospital in the way that its first field names, and
    // that text is printed when a check fails. The room and the member are given separately, so
    // one entry can pair the pharmacy with the member from the desk.
    const Lie lies[] = {
        {"a room that treats something else", "s", consulting, flu},
        {"a diagnosis where there is none", "c", pharmacy, flu},
        {"a disease that doesn't come yet", "c", consulting, 201002},
        {"a disease that nobody has studied", "s", pharmacy, 200001},
        {"no disease", "s", pharmacy, 1},
        {"somebody who works elsewhere", "s", {pharmacy.room, desk.member}, flu},
        {"nobody's room", "s", {"777", pharmacy.member}, flu},
    };
    for (const Lie& lie : lies) {
        report(lie.action, lie.place, lie.disease);
        EXPECT_EQ(earned(), 0) << lie.what;
    }
    // A second game logs in as somebody else but names the first player, with a room and a member
    // of theirs. The heartbeat makes sure that the report was handled before the coins are read.
    TestGame thief(server);
    thief.logIn("the id of somebody else");
    thief.send("role_event", {{"action", "s"},
                              {"pid", game.player},
                              {"t_id", pharmacy.member},
                              {"bid", pharmacy.room},
                              {"m", flu}});
    thief.ask("heartbeat", Value::table(), "heartbeat_resp");
    EXPECT_EQ(thief.record()["hm"], Value("40000"));
}

// Ten minutes of honest work, and a game that reports ten times as much.
TEST_F(TreatmentTest, ARoomEarnsNoMoreThanItCanTreat) {
    game.give({{Count::level, 1}});
    // Fills up the time that the room may save, and drops earlier fees, so that play() starts from
    // a known state.
    server.pass(600);
    earned();
    const server::Member member = *findMember(player(), Value(pharmacy.member));
    const CareStep care = {.room_type = 200, .disease = flu, .step = treatment_step};
    const StaffMember staff = {*EmployeeRow::get(member.kind), member.star};
    const int time = calculateCd(care, staff, {.research = 7001});
    const auto price = fee(care, staff, true);
    // Goes through ten minutes in steps of one treatment, with the given number of reports at each
    // step, and returns how many were paid. With a time of 25 seconds that makes 24 steps, so
    // play(10) sends 240 reports.
    const auto play = [&](int reports) {
        for (int done = 0; done < 600 / time; ++done) {
            server.pass(time);
            for (int i = 0; i < reports; ++i) report("s", pharmacy, flu);
        }
        return earned() / price;
    };
    EXPECT_EQ(play(1), 600 / time);
    // What waited for five minutes may still come.
    EXPECT_LE(play(10), (600 + 300) / time + 1);
    // The flood before has spent the saved five minutes, so now only the ten minutes that pass can
    // pay. The extra one allows for a treatment that was partly saved.
    EXPECT_LE(play(10), 600 / time + 1);

    // Gems end a treatment at once.
    EXPECT_EQ(game.ask("use_gem", {{"tp", "5"}, {"num", "1"}}, "use_gem_resp")["rs"], Value(true));
    // No time passes between the gem and these reports, so just the treatment that the gem ended
    // pays, and two of the three are refused.
    for (int i = 0; i < 3; ++i) report("s", pharmacy, flu);
    EXPECT_EQ(earned() / price, 1);
}

TEST_F(TreatmentTest, ARoomEarnsNothingWhileItLiesInTheWarehouse) {
    game.give({{Count::level, 1}});
    const auto cureMany = [&] {
        for (int i = 0; i < 20; ++i) report("s", pharmacy, flu);
        return earned();
    };
    game.ask("build_update", {{"id", pharmacy.room}, {"il", "1"}}, "build_update_resp");
    // Long enough for many cures if the time in the warehouse counted. The check right after the
    // return shows that none of it does; the room starts saving time when it is back.
    server.pass(300);
    earned();
    const Value back = {{"id", pharmacy.room}, {"px", "30"}, {"py", "22"}, {"dr", "f"}};
    EXPECT_EQ(game.ask("build_update", back, "build_update_resp")["state"], Value("1"));
    EXPECT_EQ(cureMany(), 0);
    server.pass(60);
    EXPECT_GT(cureMany(), 0);
}

TEST_F(TreatmentTest, AWholeLinePaysAtOnceWhenSomebodyHasTreatedIt) {
    constexpr int steps = 4, in_line = 7;
    game.give({{Count::level, 3}});
    server::addMember(player(), *EmployeeRow::get(45002));
    const Place place{consulting.room, game.wait("get_recruit_resp")["id"].text()};
    game.send("member_place_update", {{"mem_id", place.member}, {"room_id", place.room}});
    const CareStep care = {.room_type = 100, .disease = flu};
    const StaffMember healer = abilities(player(), *findMember(player(), Value(place.member)));
    // Sends far more reports than can be paid, so the result is what the server allows and not
    // what was asked for. It also uses up the saved time, which is why it is called once before
    // the first measurement.
    const auto paid = [&] {
        for (int i = 0; i < 100; ++i) report("c", place, flu);
        return earned() / fee(care, healer, false);
    };
    const auto work = [&] { server.pass(steps * calculateCd(care, healer)); };
    const auto treatLine = [&] { game.send("member_action", {{"action", "2"}, {"m_id", place.member}}); };
    paid();
    work();
    EXPECT_EQ(paid(), steps);
    work();
    treatLine();
    // Four treatments fit into the time that passed and seven more come from the line, so 11 are
    // paid. The second attempt, four treatments later, adds nothing.
    EXPECT_EQ(paid(), steps + in_line);
    work();
    treatLine();
    EXPECT_EQ(paid(), steps) << "it has to recover";
}

TEST_F(TreatmentTest, OnlyAFewArePossessedAndCountForTwo) {
    const auto cureMany = [&](int patients) {
        const auto before = times(player(), server::Deed::cured);
        // Ten minutes leave enough time for the batch, so the count depends on the patients and
        // not on the room.
        server.pass(600);
        for (int i = 0; i < patients; ++i) report("s", pharmacy, flu, {{"num", 2}});
        earned();
        return times(player(), server::Deed::cured) - before;
    };
    game.give({{Count::level, 3}});
    EXPECT_EQ(cureMany(8), 8) << "no ghost comes this early";
    game.give({{Count::level, 60}});
    // Eight cures were reported as two each, but only five of them count so: 5 * 2 + 3 = 13.
    EXPECT_EQ(cureMany(8), 8 + 5);
}

TEST_F(TreatmentTest, NobodyWorksInTwoRoomsAtOnce) {
    game.give({{Count::level, 3}});
    server.pass(600);
    // Receives patients until the desk member's saved time is spent. Whatever they earned with
    // afterwards in the pharmacy would be time used twice.
    do {
        receive();
    } while (earned() > 0);
    pharmacy.member = desk.member;
    game.send("member_place_update", {{"mem_id", desk.member}, {"room_id", pharmacy.room}});
    report("s", pharmacy, flu);
    EXPECT_EQ(earned(), 0);
    server.pass(60);
    report("s", pharmacy, flu);
    EXPECT_GT(earned(), 0);
}

TEST_F(TreatmentTest, NobodyEarnsInBedOrAtSchoolOrInAnothersTrade) {
    game.give({{Count::level, 3}, {Count::gems, dormitory_price}});
    const std::string nurse_in_charge = pharmacy.member;
    // Also changes the fixture's pharmacy, because report() names the member that is noted there.
    const auto place = [&](const std::string& member) {
        game.send("member_place_update", {{"mem_id", member}, {"room_id", pharmacy.room}});
        pharmacy.member = member;
    };
    const auto earnsAfter = [&](double seconds) {
        server.pass(seconds);
        report("s", pharmacy, flu);
        return earned() > 0;
    };
    place(consulting.member);
    EXPECT_FALSE(earnsAfter(600)) << "a doctor in a nurse's place";
    place(nurse_in_charge);
    // Needs no further wait: the doctor's ten minutes in the room have not cost the nurse her own
    // time.
    EXPECT_TRUE(earnsAfter(0));

    const server::Member nurse = *findMember(player(), Value(nurse_in_charge));
    // By its times this course was over long ago, yet the nurse stays at school until endCourse()
    // takes it away.
    beginCourse(player(), nurse.id, {.room_type = 200, .room = 1, .begun = 0, .seconds = 9, .speed = 1});
    EXPECT_FALSE(earnsAfter(600)) << "at school";
    endCourse(player(), nurse.id, *courseOf(player(), nurse.id), {});

    game.ask("unlock_dorm", {{"dorm_index", 1}}, "unlock_dorm_resp");
    // A way of 1 puts the nurse to bed and -1 gets her up. Either way she is sent to the pharmacy
    // afterwards, so the check in bed shows that being placed in a room isn't enough.
    const auto bed = [&](int way) {
        const Value request = {{"tp", way}, {"dorm_index", 1}, {"pos", 1}, {"role_id", nurse_in_charge}};
        EXPECT_EQ(game.ask("update_dorm_info", request, "update_dorm_info_resp")["ret"], Value("1"));
        place(nurse_in_charge);
    };
    bed(1);
    EXPECT_FALSE(earnsAfter(600)) << "in bed";
    bed(-1);
    EXPECT_FALSE(earnsAfter(0)) << "for the time in bed";
    EXPECT_TRUE(earnsAfter(60));

    bed(1);
    server.pass(100);
    // Getting up is reported 90 seconds late, which puts it 10 seconds after she lay down. The
    // cure is reported 10 seconds late, so 80 seconds of work lie between the two and no more
    // waiting is needed.
    game.late = 90;
    bed(-1);
    game.late = 10;
    EXPECT_TRUE(earnsAfter(0)) << "up and at work while the connection hung";
}

TEST_F(TreatmentTest, NoMorePatientsPayThanComeInADay) {
    game.give({{Count::level, 3}});
    const auto& flow = *PatientFlowRow::get(8004);
    // Each step keeps a count of its own. One patient less than the day's limit is counted at
    // each, so exactly one more can go the whole way, and the second is refused although there was
    // time for them.
    for (const int step : {0, 1, treatment_step})
        EXPECT_TRUE(countPatients(player(), step, flow.cap + flow.max - 1)) << step;
    const auto treatOne = [&] {
        server.pass(60);
        receive();
        report("c", consulting, flu);
        report("s", pharmacy, flu);
        return earned();
    };
    EXPECT_GT(treatOne(), 0);
    EXPECT_EQ(treatOne(), 0);
}

// One that only this test has, with three patients.
struct {
    // Shared by the feature below and the test that runs it. It outlives the test, which therefore
    // resets it at the end.
    bool runs = false;
    int cured = 0, lost = 0;
} race;
constexpr PatientEvent for_race{77};

// Nothing else names this object; building it at program start is enough for the server to ask it.
// While runs is false it expects nobody and takes nobody, so the other tests don't notice it.
// While it runs it expects what is left of three: with one cured and one lost, 1.
const server::Feature race_of_the_test({
    .name = "a race of the test",
    .brings = {.event = for_race,
               .running = [](const server::Player&) { return race.runs ? 1 : 0; },
               .expected = [](const server::Player&) { return race.runs ? 3 - race.cured - race.lost : 0; },
               .counts =
                   [](const server::Player&, const server::WentHome& patient) {
                       // Returning false refuses the patient, and the report then pays nothing.
                       // Cured and lost patients share the same three places.
                       if (!race.runs || race.cured + race.lost == 3) return false;
                       (patient.how == server::Deed::cured ? race.cured : race.lost) += patient.patients;
                       return true;
                   }},
});

TEST_F(TreatmentTest, PatientsOfAContestComeOnTopOfTheDays) {
    game.give({{Count::level, 3}});
    const auto& flow = *PatientFlowRow::get(8004);
    // Uses up the day's ordinary patients completely, so that whatever is paid below can only come
    // from the race.
    for (const int step : {1, treatment_step})
        EXPECT_TRUE(countPatients(player(), step, flow.cap + flow.max)) << step;
    const auto treatOne = [&](PatientEvent event) {
        server.pass(60);
        report("c", consulting, flu, {{"event", static_cast<int>(event)}});
        report("s", pharmacy, flu, {{"event", static_cast<int>(event)}});
        return earned();
    };
    EXPECT_EQ(treatOne(for_race), 0) << "nothing runs";
    race.runs = true;
    for (int patient = 1; patient <= 3; ++patient) EXPECT_GT(treatOne(for_race), 0) << patient;
    EXPECT_EQ(treatOne(for_race), 0) << "no fourth one came";
    // Leaves one place of the three. Two patients are reported as lost, but only one can be
    // counted.
    race.cured = 2;
    for (int i = 0; i < 2; ++i)
        report("d", pharmacy, flu, {{"t", "p"}, {"event", static_cast<int>(for_race)}});
    game.ask("heartbeat", Value::table(), "heartbeat_resp");
    EXPECT_EQ(race.lost, 1);
    race = {};
}

TEST_F(TreatmentTest, SweepingCountsAsFastAsACleanerSweeps) {
    constexpr int cleaner = 31000, lying = 30;
    server::addMember(player(), *EmployeeRow::get(cleaner));
    const std::string sweeper = game.wait("get_recruit_resp")["id"].text();
    // Drops 30 new pieces, has the member clear each of them, and returns how many counted as
    // swept. No time passes in between, so the limit comes from what the member may have saved up.
    const auto sweepAll = [&](const std::string& member) {
        const auto before = times(player(), server::Deed::litter_cleared);
        std::vector<Value> pieces(lying, Value{{"t", 1}, {"x", 100}, {"y", 200}, {"z", 90}});
        const Value dropped = game.ask("create_rubbish", {{"r_t", Value::list(std::move(pieces))}},
                                       "create_rubbish_resp")["rs"];
        for (const auto& [id, piece] : unserialize(dropped))
            game.ask("clear_over", {{"c_id", member}, {"r_id", id}}, "clear_over_resp");
        return times(player(), server::Deed::litter_cleared) - before;
    };
    EXPECT_EQ(sweepAll(pharmacy.member), 0);
    EXPECT_EQ(sweepAll(sweeper), 10) << "what may have waited for a connection";
    // New litter lies there, but the time for it was spent on the ten before.
    EXPECT_EQ(sweepAll(sweeper), 0);
}

// At midnight the game hears that there are none for the new day, and deals some. The player was faster.
TEST_F(TreatmentTest, EmergenciesThatWerePaidForStay) {
    game.give({{Count::level, 9}, {Count::gems, 100}});
    const auto offered = [&] {
        return game.ask("get_urgent_help", Value::table(), "get_urgent_help_resp")["rs"];
    };
    EXPECT_EQ(unserialize(offered()).size(), 0u);
    // Buys three emergencies before the game has dealt its own. The ones it sends afterwards must
    // not replace them, or the gems would be lost.
    game.ask("use_gem", {{"tp", 2}, {"num", "20"}}, "use_gem_resp");
    game.hearAll();
    const Value paid = offered();
    EXPECT_EQ(unserialize(paid).size(), 3u);
    for (int place = 1; place <= 3; ++place)
        game.send("urgent_help_store",
                  {{"pos", place}, {"model", EmergencyRow::get(80100 + place)->patient}, {"num", "1"}});
    EXPECT_EQ(offered(), paid);
}

TEST_F(TreatmentTest, AnEmergencyPaysForEveryoneWhoIsCured) {
    game.give({{Count::level, 9}, {Count::gems, 100}});
    const auto& row = *EmergencyRow::get(80101);
    const int disease = PatientRow::get(row.patient)->disease;
    // Writes finished research straight into the database, which spares the test the levels and
    // the waiting. The pharmacy then becomes the type of room that the patient's disease needs.
    player().database.run("INSERT OR REPLACE INTO research VALUES (?, 200, 7008)", player().id);
    player().database.run("INSERT OR REPLACE INTO research VALUES (?, 201, 7108)", player().id);
    player().database.run("UPDATE room SET type = ? WHERE id = ?", disease / 1000, std::stoll(pharmacy.room));
    const auto begin = [&](int id, int h_id = 80101) {
        return game.ask("urgent_help_create", {{"id", id}, {"h_id", h_id}, {"d_id", row.patient}},
                        "urgent_help_create_resp")["result"];
    };
    const auto running = [&] {
        return unserialize(game.ask("urgent_help_list", Value::table(), "urgent_help_list_resp")["rs"]);
    };
    EXPECT_EQ(begin(5), Value(false)) << "nothing is on offer";
    for (int place = 1; place <= 3; ++place)
        game.send("urgent_help_store",
                  {{"pos", place}, {"model", EmergencyRow::get(80100 + place)->patient}, {"num", "1"}});
    EXPECT_EQ(begin(5), Value(true));
    EXPECT_EQ(begin(6), Value(false)) << "one at a time";

    // They come one after the other: reports of more of them earn no more.
    report("s", pharmacy, disease, {{"event", 1}});
    // Sent at the same moment as the one before, so it must not count: num stays at 1.
    report("s", pharmacy, disease, {{"event", 1}});
    EXPECT_EQ(running()["5"]["num"], Value("1"));
    constexpr int given_by_a_vampire = 201001;
    // With the one counted above, these are more patients than the emergency has. The number has
    // to stop at row.num, and the reward is paid for exactly that many.
    for (int i = 0; i < row.num + 3; ++i) {
        server.pass(60);
        report("s", pharmacy, i ? disease : given_by_a_vampire, {{"event", 1}});
    }
    EXPECT_EQ(game.ask("get_urgetn_num", {{"h_id", 5}}, "get_urgetn_num_resp")["num"].integer(), row.num);
    const auto money = game.record()["hm"].integer();
    EXPECT_EQ(game.ask("urgent_help_reward", {{"id", 5}}, "urgent_help_reward_resp")["result"], Value(true));
    EXPECT_EQ(game.record()["hm"].integer(), money + row.item_num * row.num);
    EXPECT_EQ(times(player(), server::Deed::emergency_mastered), 1);
    EXPECT_EQ(times(player(), server::Deed::emergency_ended), 1);
    EXPECT_EQ(running(), Value::table());

    // The same batch once more costs gems or a ticket.
    EXPECT_EQ(begin(7), Value(false));
    game.ask("use_gem", {{"tp", "1"}, {"num", "15"}}, "use_gem_resp");
    EXPECT_EQ(begin(7, 80081), Value(true)) << "the one of a lower level";
    // The game asked for 80081, but the emergency that runs is the one on offer, 80101. The server
    // goes by its own offer and not by the number it is sent.
    EXPECT_EQ(running()["7"]["h_id"], Value("80101"));
    game.ask("urgent_help_reward", {{"id", 7}}, "urgent_help_reward_resp");
    EXPECT_EQ(times(player(), server::Deed::emergency_ended), 1) << "it was over before anybody came";

    game.ask("use_gem", {{"tp", "1"}, {"num", "15"}}, "use_gem_resp");
    begin(8);
    // One minute past the emergency's time, so a cure that would otherwise count changes nothing.
    server.pass(row.time + 60);
    report("s", pharmacy, disease, {{"event", 1}});
    EXPECT_EQ(running()["8"]["num"], Value("0")) << "its time was up";
}

TEST_F(TreatmentTest, ADayHasAQuotaWhichCanBeExtended) {
    const auto quota = [&] {
        return unserialize(game.ask("get_limit_data", Value::table(), "get_limit_data_resp")["rs"]);
    };
    EXPECT_EQ(quota()["id"], Value("8001"));
    EXPECT_EQ(quota()["left"], Value("250"));
    const auto goesHome = [&](const char* action) {
        report(action, pharmacy, flu, {{"t", "p"}});
        return game.wait("update_limit_data_resp")["left"].integer();
    };
    int left = 250;
    for (const char* action : {"d", "e", "g"}) EXPECT_EQ(goesHome(action), --left) << action;
    const Value bought = game.ask("add_more_patient", {{"tp", 3}}, "add_more_patient_resp");
    EXPECT_EQ(bought["p_num"], Value("62"));
    // Three patients went home and 62 were bought: 250 - 3 + 62 = 309.
    EXPECT_EQ(quota()["left"], Value("309"));
    EXPECT_EQ(goesHome("g"), 308);
    EXPECT_EQ(game.record()["hg"], Value("20"));
    EXPECT_EQ(game.ask("add_more_patient", {{"tp", 3}}, "add_more_patient_resp")["ret"], Value(false));
    server.pass(86400);
    EXPECT_EQ(quota()["left"], Value("250"));
    EXPECT_EQ(game.ask("add_more_patient", {{"tp", 1}}, "add_more_patient_resp")["p_num"], Value("37"));
    // Exactly the experience that the first level needs. The new level brings the next row of the
    // table, and the server sends the new quota without being asked.
    game.give({{Count::experience, HospitalLevelRow::get(1)->exp}});
    const Value grown = unserialize(game.wait("get_limit_data_resp")["rs"]);
    EXPECT_EQ(grown["id"], Value("8002"));
    left = PatientFlowRow::get(8002)->cap + 37;
    EXPECT_EQ(grown["left"].integer(), left) << "who has been bought still comes";
    EXPECT_EQ(goesHome("e"), left - 1);
}

TEST_F(TreatmentTest, TheDayKnowsWhatACureTeaches) {
    const auto day = [&] {
        const Value all =
            unserialize(game.ask("get_limit_data", Value::table(), "get_limit_data_resp")["rs"]);
        return std::pair(all["learned"].integer(), all["learned_before"].integer());
    };
    EXPECT_EQ(day(), std::pair(0L, 0L));
    game.give({{Count::level, 3}});
    const auto before = game.record()["h_exp"].integer();
    report("s", pharmacy, flu, {{"model", 300600}});
    const auto taught = game.record()["h_exp"].integer() - before;
    EXPECT_GT(taught, 0);
    EXPECT_EQ(day(), std::pair(taught, 0L));
    report("s", pharmacy, flu, {{"model", 300600}});
    // Two equal cures leave the value as it was; a sum would have doubled it.
    EXPECT_EQ(day().first, taught) << "an average";
    server.pass(86400);
    EXPECT_EQ(day(), std::pair(0L, taught));
}

TEST_F(TreatmentTest, WhatANewHospitalWaitsFor) {
    // The links lead from a room to its member. Dismissing the member must remove the link too, or
    // the game would be told of somebody who no longer works there.
    const Value links = {{desk.room, desk.member}};
    game.send("resset_relation", {{"cmd", 2}, {"rt", links}});
    const auto ask = [&] {
        return unserialize(game.ask("resset_relation", {{"cmd", 3}}, "resset_relation_resp")["rt"]);
    };
    EXPECT_EQ(ask(), links);
    game.ask("memberfire", {{"id", desk.member}}, "memberfire_resp");
    EXPECT_EQ(ask(), Value::table());

    EXPECT_EQ(game.ask("tech_info", Value::table(), "tech_info_resp")["t1"], Value("7001"));
    EXPECT_EQ(game.ask("get_head", Value::table(), "get_head_resp")["head"], Value("1"));
    game.wait("achievement_resp");
    game.send("cure_patient_add", {{"m", flu}});
    EXPECT_EQ(
        unserialize(game.ask("get_cure_patient_lst", Value::table(), "get_cure_patient_lst_resp")["rt"]),
        Value::list({flu}));

    const Value dropped = unserialize(
        game.ask("create_rubbish", {{"r_t", Value::list({{{"t", 1}, {"x", 100}, {"y", 200}, {"z", 90}}})}},
                 "create_rubbish_resp")["rs"]);
    const auto lying = [&] {
        return unserialize(game.ask("rubbish_list", Value::table(), "rubbish_list_resp")["rt"]);
    };
    ASSERT_EQ(dropped.size(), 1);
    EXPECT_EQ(lying(), dropped);
    // The server chose this key when the piece was dropped; it is the id by which the piece is
    // cleared. A nurse can take it away, though the sweeping test shows that it doesn't count as
    // swept for her.
    const Value piece = dropped.begin()->key;
    game.ask("clear_over", {{"c_id", pharmacy.member}, {"r_id", piece}}, "clear_over_resp");
    EXPECT_EQ(lying().size(), 0);
}

TEST_F(TreatmentTest, ResearchOpensDiseases) {
    const auto start = [&] {
        return game.ask("tech_create", {{"tech_id", "7001"}}, "tech_create_resp")["state"];
    };
    EXPECT_EQ(start(), Value("0"));  // too early
    game.give({{Count::level, 3}, {Count::money, 10000}});
    const auto money = game.record()["hm"].integer();
    EXPECT_EQ(start(), Value("1"));
    EXPECT_EQ(start(), Value("0"));
    EXPECT_EQ(game.ask("tech_cancel", Value::table(), "tech_cancel_resp")["state"], Value("1"));
    // Giving up returns the whole price, so starting once more is possible with the same coins.
    EXPECT_EQ(game.record()["hm"].integer(), money);
    start();
    EXPECT_EQ(game.ask("tech_active", Value::table(), "tech_active_resp")["state"], Value("0"));
    server.pass(ResearchRow::get(7001)->upgrade_cd);
    EXPECT_EQ(game.ask("tech_active", Value::table(), "tech_active_resp")["state"], Value("1"));
    EXPECT_EQ(game.ask("tech_info", Value::table(), "tech_info_resp")["t1"], Value("7002"));
    earned();
    // The same disease pays nothing in WhatCannotBeTruePaysNothing, where it hasn't been studied.
    report("s", pharmacy, 200001);
    EXPECT_GT(earned(), 0);
}

TEST_F(TreatmentTest, ADayCostsAShareOfWhatItHasEarned) {
    const auto passDay = [&] {
        server.pass(86400);
        game.ask("refresh_time", Value::table(), "refresh_time_resp");
        return game.record()["hm"].integer();
    };
    game.give({{Count::level, 4}});
    const auto money = passDay();
    // Notes a fee without paying it out, so the coins change only by the bill: 150 for 1000
    // earned, or 15 percent. The day after has no fees, and the coins stay the same.
    did(player(), server::Deed::fee_earned, 1000, flu);
    EXPECT_EQ(game.ask("get_repair_cost_list", Value::table(), "get_repair_cost_list_resp")["next"],
              Value("150"))
        << "one knows the evening before";
    EXPECT_EQ(passDay(), money - 150);
    EXPECT_EQ(passDay(), money - 150);
    const Value bills =
        unserialize(game.ask("get_repair_cost_list", Value::table(), "get_repair_cost_list_resp")["rs"]);
    const Value bill = unserialize(bills["t"]);
    EXPECT_EQ(bill["all_money"], Value(150));
    std::int64_t sum = 0;
    for (const auto& [name, part] : bill) sum += part.integer();
    // The bill holds its total beside its parts, so adding up everything gives twice the total:
    // 150 + 150.
    EXPECT_EQ(sum, 300);
    EXPECT_EQ(bill["rubb_money"], Value(0)) << "nothing lies about";

    // Whoever was away for a month, or came on a day without a patient, paid nothing yesterday.
    for (const int days_away : {29, 0}) {
        passDay();
        did(player(), server::Deed::fee_earned, 1000, flu);
        server.pass(days_away * 86400);
        passDay();
        const Value since =
            unserialize(game.ask("get_repair_cost_list", Value::table(), "get_repair_cost_list_resp")["rs"]);
        EXPECT_EQ(unserialize(since["t"])["all_money"], Value(150));
        EXPECT_EQ(unserialize(since["y"])["all_money"], Value(0)) << days_away;
    }

    // A young hospital keeps half of what it has.
    game.give({{Count::money, 100 - game.record()["hm"].integer()}});
    did(player(), server::Deed::fee_earned, 1000, flu);
    // The bill would be 150, but of 100 coins half are kept.
    EXPECT_EQ(passDay(), 50);

    // Nobody who is broke is lost: help comes five times.
    game.give({{Count::level, 15}, {Count::money, -50}});
    did(player(), server::Deed::fee_earned, 1000, flu);
    passDay();
    game.send("hospital_broke_action", {{"action", "party"}, {"num", "0"}});
    game.send("hospital_broke_action", {{"action", "party"}, {"num", "0"}});
    // The same call for help was sent twice and counts once.
    EXPECT_EQ(game.record()["party_help"], Value("1"));
}

TEST_F(TreatmentTest, NobodyEscapesTheBills) {
    game.give({{Count::level, 19}});
    const auto money = [&] { return game.record()["hm"].integer(); };
    const auto passDay = [&] {
        server.pass(86400);
        game.ask("refresh_time", Value::table(), "refresh_time_resp");
    };
    passDay();
    did(player(), server::Deed::fee_earned, 1000, flu);
    // Spends the coins before the bill is due. The debt of 150 remains and is taken from the 500
    // that come later.
    game.give({{Count::money, -money()}});
    passDay();
    game.give({{Count::money, 500}});
    passDay();
    EXPECT_EQ(money(), 500 - 150) << "a debt comes again";

    did(player(), server::Deed::fee_earned, 1000, flu);
    server.pass(86400);
    // Takes the place of refresh_time: any message after midnight has to bring the bill, even one
    // that earns a fee.
    receive();
    EXPECT_LT(money(), 350) << "whoever never asks for the time pays as well";

    // Leaves exactly the price of the research, so starting it puts every coin out of reach of the
    // bill. Cancelling after the bankruptcy must not bring them back.
    game.give({{Count::money, ResearchRow::get(7001)->upgrade_money - money()}});
    EXPECT_EQ(game.ask("tech_create", {{"tech_id", "7001"}}, "tech_create_resp")["state"], Value("1"));
    did(player(), server::Deed::fee_earned, 1000, flu);
    passDay();
    game.send("hospital_broke_action", {{"action", "bust"}});
    game.ask("tech_cancel", Value::table(), "tech_cancel_resp");
    EXPECT_EQ(money(), 0) << "no coins are kept where a bankruptcy doesn't find them";

    did(player(), server::Deed::fee_earned, 1000, flu);
    passDay();
    game.give({{Count::money, 200}});
    game.ask("refresh_time", Value::table(), "refresh_time_resp");
    // The debt of 150 is taken from the 200 at the next refresh, without another day having
    // passed.
    EXPECT_EQ(money(), 50) << "what is earned meanwhile pays a debt";

    // A debt below zero must not turn into a gift: the 50 coins stay 50 instead of growing by
    // 1000.
    player().database.run("UPDATE bill SET debt = -1000");
    game.ask("refresh_time", Value::table(), "refresh_time_resp");
    EXPECT_EQ(money(), 50) << "nobody has less than none";
}

}  // namespace
