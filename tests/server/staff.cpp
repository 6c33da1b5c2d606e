/*
 * Plays a game client against a test server to check how staff are offered, hired, paid, trained,
 * equipped and dismissed. Requests go in by name and answers come back as tables, which the tests
 * compare with the employee data and with the money and gems in the player's record. Where the
 * protocol would take too long, a test calls the server's own functions or writes to its database.
 * Messages that the server sends unasked queue up in the game, so tests often empty that queue
 * before they read an answer that matters. Time is moved on with server.pass, in seconds.
 */
#include "server/staff.h"

#include <set>

#include "data/patients.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/staff_rules.h"
#include "server/deeds.h"
#include "test_server.h"

namespace {

// Each test gets its own fixture, and so its own server and game: no staff, money or clock carries
// over from one test to the next.
class StaffTest : public testing::Test {
 protected:
    // The members are initialised before this body runs, so the server is already there to log in
    // to.
    StaffTest() { game.logIn(); }

    // The list travels as serialized text inside the answer. Without staff it isn't even an empty
    // table, which is why tests ask isTable() or size() rather than expect one.
    Value staff() { return unserialize(game.ask("get_memberlist", {}, "get_memberlist_resp")["rt"]); }
    // The fields of this answer are serialized once more: d_rt, n_rt and c_rt have to go through
    // unserialize before their places can be read.
    Value lists() { return game.ask("get_recruitlist", {}, "get_recruitlist_resp"); }
    // Places in a list count from 1, not from 0.
    int firstNurse() { return unserialize(lists()["n_rt"])[1].whole(); }
    std::int64_t money() { return game.record()["hm"].integer(); }

    // The game holds on to the server, so the server has to be declared first: it is then built
    // before the game and destroyed after it.
    TestServer server;
    TestGame game{server};
};

TEST_F(StaffTest, ANewHospitalHiresItsFirstNurse) {
    EXPECT_FALSE(staff().isTable());
    const auto before = money();
    const int kind = firstNurse();
    // The answer has two numbers: tmp_id repeats the kind that was asked for, while id is the new
    // member's own and is the key in the staff list.
    const Value news = game.ask("get_recruit", {{"id", kind}}, "get_recruit_resp");
    EXPECT_EQ(news["tmp_id"].integer(), kind);
    // Hiring costs one salary at once, as long as the applicant has no more stars than the table
    // gives.
    EXPECT_EQ(money(), before - EmployeeRow::get(kind)->salary);
    EXPECT_EQ(game.record()["hnn"], Value("1"));
    const Value all = staff();
    ASSERT_EQ(all.size(), 1u);
    EXPECT_EQ(all[news["id"].text()]["id"].integer(), kind);
    EXPECT_EQ(unserialize(lists()["r_listed"])[1].text(), std::to_string(kind));

    // The same one can't be hired twice, nor somebody who isn't on the lists.
    for (const int other : {kind, 34000, 40000})
        EXPECT_EQ(game.ask("get_recruit", {{"id", other}}, "get_recruit_resp")["id"], Value("-1"));
    // A refusal answers with -1 as the id and must leave no member behind either.
    EXPECT_EQ(staff().size(), 1u);

    // Nobody who looks like her asks for work while there are others.
    for (int hour = 0; hour < 5; ++hour) {
        // An hour brings new lists. Several are looked at, since a single one could lack her by
        // chance, and faces are compared rather than kinds because different kinds can share an
        // image.
        server.pass(3600);
        for (const auto& [place, other] : unserialize(lists()["n_rt"]))
            EXPECT_NE(EmployeeRow::get(other.whole())->image_id, EmployeeRow::get(kind)->image_id);
    }
}

// The money of the first levels waits for them.
TEST_F(StaffTest, BetterOnesComeAsSoonAsALevelAttractsThem) {
    const Value beginners = lists();
    // Experience for levels 1 and 2 lifts a beginner to level 3, where the list must stay as it
    // was. That for level 3, given below, makes it level 4, and the list must change without an
    // hour going by.
    game.give({{server::Count::experience, HospitalLevelRow::get(1)->exp + HospitalLevelRow::get(2)->exp}});
    EXPECT_EQ(lists()["d_rt"], beginners["d_rt"]);
    game.give({{server::Count::experience, HospitalLevelRow::get(3)->exp}});
    EXPECT_NE(lists()["d_rt"], beginners["d_rt"]);
}

// A quest wants more staff at once, and whoever asks for more costs all that the first evenings bring.
TEST_F(StaffTest, AYoungHospitalAlwaysFindsSomeWhomItCanPay) {
    // What is given is added to what is there: a hospital begins at level 1, so this makes it
    // level 4.
    game.give({{server::Count::level, 3}});
    for (int hour = 0; hour < 20; ++hour) {
        server.pass(3600);
        const Value all = lists();
        for (const auto list : {"d_rt", "n_rt", "c_rt"}) {
            int cheap = 0;
            // The comparison adds 1 for each applicant whose salary is 4000 or less and 0 for the
            // others.
            for (const auto& [place, kind] : unserialize(all[list]))
                cheap += EmployeeRow::get(kind.whole())->salary <= 4000;
            // Checked for each profession and each hour, so that plenty of cheap nurses can't make
            // up for doctors who are all too dear.
            EXPECT_GE(cheap, 2) << list;
        }
    }
}

TEST_F(StaffTest, ThoseWhomSomebodyHasPaidForStayWhateverTheLevel) {
    game.give({{server::Count::gems, 100}});
    // Gems replace the lists at once, and the new ones must then outlast the change of level that
    // would otherwise redraw them.
    game.ask("recruit_gold", Value::table(), "recruit_gold_resp");
    const Value paid = lists();
    for (const int level : {1, 2, 3})
        game.give({{server::Count::experience, HospitalLevelRow::get(level)->exp}});
    // Level 4 is where unpaid lists change. If it weren't reached, the comparison below would hold
    // without showing anything, so the test stops here.
    ASSERT_EQ(held(server.player(game.player), server::Count::level), 4);
    EXPECT_EQ(lists()["d_rt"], paid["d_rt"]);
}

TEST_F(StaffTest, NobodyInAListIsDescribedAsAnother) {
    for (const int level : {1, 9, 10, 30}) {
        // Levels are given as a difference. From level 1, the steps are 0, 8, 1 and 20, which lead
        // to exactly 1, 9, 10 and 30.
        game.give({{server::Count::level, level - held(server.player(game.player), server::Count::level)}});
        for (int hour = 0; hour < 10; ++hour) {
            server.pass(3600);
            const Value all = lists();
            for (const auto list : {"d_rt", "n_rt", "c_rt"}) {
                std::set<int> words;
                for (const auto& [place, kind] : unserialize(all[list]))
                    words.insert(EmployeeRow::get(kind.whole())->desc);
                // A list has six places. Two applicants with the same description would leave only
                // five entries in the set.
                EXPECT_EQ(words.size(), 6u) << list << " at level " << level;
            }
        }
    }
}

TEST_F(StaffTest, ListsChangeEveryHourOrForGems) {
    const Value first = lists();
    for (const auto list : {"d_rt", "n_rt", "c_rt"}) EXPECT_EQ(unserialize(first[list]).size(), 6u);
    // Together with the 599 seconds below this makes 3599: the list is the same after 3000 and has
    // to be another one by then.
    server.pass(3000);
    EXPECT_EQ(lists()["d_rt"], first["d_rt"]);
    server.pass(599);
    const Value second = lists();
    EXPECT_NE(second["d_rt"], first["d_rt"]);
    EXPECT_TRUE(game.ask("recruit_gold", {}, "recruit_gold_resp")["result"].exists());
    // The new lists follow the answer by themselves. Waiting for them, instead of asking again,
    // shows that the game is told without a request.
    const Value paid = game.wait("get_recruitlist_resp");
    // Nobody pays to see the same faces.
    const auto faces = [](const Value& list) {
        std::set<int> seen;
        for (const auto& [place, kind] : unserialize(list))
            seen.insert(EmployeeRow::get(kind.whole())->image_id);
        return seen;
    };
    for (const auto list : {"d_rt", "n_rt", "c_rt"}) {
        // Compares each list with the one it replaced, so no face that was just paid to go away
        // may still be there.
        for (const int face : faces(paid[list])) EXPECT_FALSE(faces(second[list]).contains(face)) << list;
    }
    game.ask("recruit_gold", {}, "recruit_gold_resp");
    // The hospital starts with 50 gems and two changes have taken 40 of them. The third is
    // refused, and the 10 that are left must not be touched.
    EXPECT_FALSE(game.ask("recruit_gold", {}, "recruit_gold_resp")["result"].exists());
    EXPECT_EQ(game.record()["hg"], Value("10"));
}

// Some achievements ask for them.
TEST_F(StaffTest, GuestsOfEventsLookForWorkInAGrownHospital) {
    // A guest's salary has to be affordable when one turns up, whichever it is, hence the generous
    // sum.
    game.give({{server::Count::level, 19}, {server::Count::money, 1'000'000}});
    constexpr int first_guest = 50000, week = 7 * 24;
    int guest = 0;
    // Guests come by chance, so a whole week of 168 hourly lists is searched. The loop ends with
    // the first list that has one.
    for (int hour = 0; hour < week && !guest; ++hour) {
        server.pass(3600);
        for (const auto& [place, kind] : unserialize(lists()["d_rt"]))
            if (kind.whole() >= first_guest) guest = kind.whole();
    }
    // Everything below needs a guest to hire, so a week without one ends the test.
    ASSERT_NE(guest, 0);
    EXPECT_EQ(game.ask("get_recruit", {{"id", guest}}, "get_recruit_resp")["tmp_id"].integer(), guest);
    // Looks for the achievement whose small_type is this guest's kind. The assertion after it
    // keeps wanted from being dereferenced at the end of the table.
    const auto wanted = std::ranges::find(AchievementRow::all(), guest, &AchievementRow::small_type);
    ASSERT_NE(wanted, AchievementRow::all().end());
    // Hiring is what completes the achievement, and its update comes unasked, so it is searched
    // for among all messages that have queued up.
    EXPECT_TRUE(std::ranges::any_of(game.hearAll(), [&](const auto& heard) {
        return heard.first == "achievement_update" && heard.second["id"].whole() == wanted->id;
    }));
}

TEST_F(StaffTest, WhereGoodStaffAreBetterOnesLookForWork) {
    constexpr int doctor = 11000, like_most = 7;
    const auto player = server.player(game.player);
    game.give({{server::Count::level, 29}, {server::Count::money, 100'000'000}});
    // Puts the doctors straight into the staff with stars of their own, which no ordinary list
    // could offer this early.
    for (const int star : {9, 9, 2}) addMember(player, *EmployeeRow::get(doctor), star);
    // The lists have to be drawn anew after the doctors came, since older ones know nothing of
    // them.
    server.pass(3600);
    // Adding members sends get_recruit_resp too. Those are cleared away so that the hire below
    // reads its own answer.
    game.hearAll();
    const Value all = lists();
    // These are keyed by kind, not by place. Whoever has just the stars of the table has no entry,
    // as the nurses show further down.
    const Value stars = unserialize(all["stars"]);
    int best = 0;
    for (const auto& [place, kind] : unserialize(all["d_rt"])) {
        EXPECT_GT(stars[kind.whole()].whole(), EmployeeRow::get(kind.whole())->star);
        best = std::max(best, stars[kind.whole()].whole());
    }
    // With 7 as the level the team stands for, the best applicant has 7 + 2 = 9 stars, as many as
    // the two best doctors here.
    EXPECT_EQ(best, like_most + 2) << "each list has somebody who is worth a thought";
    // Just doctors were added, so the other professions must not profit from them.
    for (const auto& [place, kind] : unserialize(all["n_rt"])) EXPECT_FALSE(stars[kind.whole()].exists());

    // They come with these, and cost more for it.
    const Value kind = unserialize(all["d_rt"])[1];
    const auto before = money();
    const Value news = game.ask("get_recruit", {{"id", kind.whole()}}, "get_recruit_resp");
    EXPECT_EQ(news["star"].whole(), stars[kind.whole()].whole());
    EXPECT_GT(before - money(), EmployeeRow::get(kind.whole())->salary);
    // Later changes of pay start from a2, so it has to be the raised price and not the salary of
    // the table.
    EXPECT_EQ(news["a2"].whole(), before - money()) << "what was paid stands on the card";
}

// Else each list would outdo the last for whoever keeps only the newest.
TEST_F(StaffTest, ApplicantsStayBehindWhatTheHospitalIsKnownFor) {
    constexpr int doctor = 11000, known_for = 11;
    game.give({{server::Count::level, 29}});
    // One doctor with the highest star of all must not pull the applicants up there: 11 + 2 = 13
    // is the most that any of them may have.
    addMember(server.player(game.player), *EmployeeRow::get(doctor), top_star);
    server.pass(3600);
    game.hearAll();
    for (const auto& [kind, star] : unserialize(lists()["stars"])) EXPECT_LE(star.whole(), known_for + 2);
}

TEST_F(StaffTest, AWholeTeamThatIsFurtherAheadStillFindsSomebodyBetter) {
    constexpr int doctor = 11000, far_ahead = 20;
    game.give({{server::Count::level, 29}});
    for (int colleague = 0; colleague < 4; ++colleague)
        addMember(server.player(game.player), *EmployeeRow::get(doctor), far_ahead);
    server.pass(3600);
    game.hearAll();
    int best = 0;
    for (const auto& [kind, star] : unserialize(lists()["stars"])) best = std::max(best, star.whole());
    // Here the best is one star above the team, 20 + 1 = 21, and not two above as for a less
    // advanced one. Without that one a strong team could never be improved by hiring.
    EXPECT_EQ(best, far_ahead + 1);
}

TEST_F(StaffTest, ElevenFitInAndMissingMoneyIsPaidInGemsOnlyWhenAsked) {
    const Value all = lists();
    std::vector<int> kinds;
    for (const auto list : {"d_rt", "n_rt", "c_rt"}) {
        for (const auto& [place, kind] : unserialize(all[list])) kinds.push_back(kind.whole());
    }
    // Three lists of six give 18 kinds. The first twelve are the doctors and the nurses, and the
    // twelfth request has to fail because eleven is the limit, not for want of somebody new.
    for (int i = 0; i < 12; ++i) game.send("get_recruit", {{"id", kinds[i]}});
    EXPECT_EQ(staff().size(), 11u);

    // Makes room for one, so that from here on money alone decides. The key of an entry is the
    // member's id.
    game.ask("memberfire", {{"id", staff().begin()->key}}, "memberfire_resp");
    // An exchange adds, so the difference sets the money to exactly 1000, whatever the eleven
    // hires have left.
    exchange(server.player(game.player), {{server::Count::money, 1000 - money()}}, server::Reason::granted);
    game.send("get_recruit", {{"id", kinds[12]}});
    EXPECT_EQ(staff().size(), 10u);
    // With t the player agrees to pay what is missing in gems. The same request without it has
    // just been refused.
    game.send("get_recruit", {{"id", kinds[12]}, {"t", true}});
    EXPECT_EQ(staff().size(), 11u);
    EXPECT_EQ(money(), 0);
    // The money is used up first and the rest is converted. A salary of 3000, for example, would
    // leave 2000 to pay, and gemsForMoney(2000) would go from the 50 gems.
    const auto missing = EmployeeRow::get(kinds[12])->salary - 1000;
    EXPECT_EQ(game.record()["hg"].integer(), 50 - gemsForMoney(missing));
}

TEST_F(StaffTest, RaisesRoomsAndDismissals) {
    const std::string id = game.ask("get_recruit", {{"id", firstNurse()}}, "get_recruit_resp")["id"].text();
    // Taken after the hire, so that the difference below is the price of the raise alone.
    const auto before = money();
    // Starts from a low value, or the rise to 100 that comes with the raise couldn't be seen.
    game.send("member_place_update", {{"mem_id", id}, {"a3", 10}});
    // The answer has another name than the request: changes of a member come back as
    // get_member_update_resp.
    const Value raise =
        game.ask("member_place_update", {{"mem_id", id}, {"salary", 1}}, "get_member_update_resp");
    EXPECT_EQ(raise["result"], Value("1"));
    EXPECT_EQ(money(), before - raisePrice(1));
    EXPECT_EQ(staff()[id]["a3"].integer(), 100) << "it is glad, though the game hasn't said so";
    const Value desk = {{"tp", "99"}, {"x", "20"}, {"y", "30"}, {"dr", "f"}};
    const std::string room = game.ask("build_create", desk, "build_create_resp")["id"].text();
    game.send("member_place_update", {{"mem_id", id}, {"room_id", room}});
    // The request is ignored rather than stored: further down the member is still in the desk's
    // room.
    game.send("member_place_update", {{"mem_id", id}, {"room_id", "777"}});  // nobody's
    game.send("member_place_update", {{"mem_id", id}, {"x", 31}, {"y", 40}});
    game.send("member_place_update", {{"mem_id", id}, {"a3", 5000}});
    // Reports values for a whole list of members at once. It comes after the 5000 above, so what
    // it says is what the checks find.
    game.send("member_values", {{"r_t", Value::list({{{"mem_id", id}, {"a1", 12}, {"a3", 34}}})}});
    const Value member = staff()[id];
    EXPECT_EQ(member["room"].text(), room);
    EXPECT_EQ(member["posx"].integer(), 31);
    EXPECT_EQ(member["a1"].integer(), 12);
    EXPECT_EQ(member["a3"].integer(), 34);
    // The answer to the raise names the new salary, and the staff list has to agree with it. It is
    // compared as a number, as the two may be written differently.
    EXPECT_EQ(member["a2"], raise["salary"].number());

    // Nobody touches the staff of others.
    TestGame thief(server);
    thief.logIn("the id of somebody else");
    EXPECT_EQ(thief.ask("memberfire", {{"pid", game.player}, {"id", id}}, "memberfire_resp")["result"],
              Value("-1"));
    thief.send("member_place_update", {{"pid", game.player}, {"mem_id", id}, {"room_id", "0"}});
    EXPECT_FALSE(thief.hears("get_member_update_resp"));
    EXPECT_EQ(staff()[id]["room"].text(), room);

    // Makes the member unhappy first: a dismissal in this state is counted as somebody who quits.
    game.send("member_place_update", {{"mem_id", id}, {"a3", 20}});
    // Changes the star behind the server's back, so the history can show whether it takes the
    // member's present star or the one from the day of hiring.
    server.player(game.player).database.run("UPDATE member SET star = 4");
    EXPECT_EQ(game.ask("memberfire", {{"id", id}}, "memberfire_resp")["result"], Value("1"));
    EXPECT_FALSE(staff().isTable());
    EXPECT_EQ(game.record()["h_e_n_g_num"], Value("1"));
    EXPECT_EQ(times(server.player(game.player), server::Deed::quit), 1) << "nobody that unhappy is sent away";
    // Serialized twice: the list as a whole and then each entry in it. The oldest entry is number
    // 1.
    const Value history =
        unserialize(game.ask("get_member_count", Value::table(), "get_member_count_resp")["rs"]);
    ASSERT_EQ(history.size(), 2u);
    EXPECT_EQ(unserialize(history[1])["name"], Value("recuilt"));
    EXPECT_EQ(unserialize(history[2])["name"], Value("exit"));
    EXPECT_EQ(unserialize(history[2])["star"].integer(), 4) << "what the hospital has taught them counts";
}

TEST_F(StaffTest, OfficersStay) {
    // Officers aren't hired from a list. They come as an item, and the server turns it into a
    // member and announces it like any hire.
    game.give({{server::item(40000), 1}});
    const Value id = game.wait("get_recruit_resp")["id"];
    EXPECT_EQ(game.ask("memberfire", {{"id", id}}, "memberfire_resp")["result"], Value("-1"));
    EXPECT_EQ(staff().size(), 1u);
}

// A newer game may have hired somebody whom this one doesn't know.
TEST_F(StaffTest, StrangersWaitForAGameThatKnowsThem) {
    game.give({{server::item(40000), 1}});
    const Value id = game.wait("get_recruit_resp")["id"];
    // Asked for its effect, not its answer: candidates have to be drawn and stored before one of
    // them can be changed below.
    lists();
    const server::Player player = server.player(game.player);
    player.database.run("UPDATE member SET kind = 99999");
    // Turns one stored candidate into an unknown kind. The list then has 6 - 1 = 5 places, since
    // strangers are left out and not shown as something else.
    player.database.run("UPDATE candidate SET kind = 99999 WHERE rowid = 1");
    EXPECT_EQ(staff().size(), 0);
    EXPECT_EQ(unserialize(lists()["d_rt"]).size(), 5);
    EXPECT_EQ(game.ask("memberfire", {{"id", id}}, "memberfire_resp")["result"], Value("-1"));
    game.give({{server::Count::gems, 100}});
    // Replacing the lists has to work although one of the old candidates can't be looked up.
    EXPECT_EQ(game.ask("recruit_gold", {}, "recruit_gold_resp")["result"], Value("1"));
    // The staff list hides the stranger, but the row must survive for a game that can show it.
    EXPECT_EQ(player.database.first<int>("SELECT count(*) FROM member"), 1);
}

TEST_F(StaffTest, SpecialistsBringASkillThatCanBeForgotten) {
    constexpr int specialist = 13000, general_practice = 100;
    exchange(server.player(game.player), {{server::item(specialist), 1}}, server::Reason::granted);
    const Value news = game.wait("get_recruit_resp");
    // Here skill_data is text that has to be unserialized, whereas in the staff list below it is
    // already a nested table.
    EXPECT_EQ(unserialize(news["skill_data"])["100"]["level"].integer(), 1);
    const std::string id = news["id"].text();
    EXPECT_EQ(staff()[id]["skill_data"]["100"]["room_type"].integer(), general_practice);

    const auto forget = [&] {
        const Value request{{"type", 2}, {"m_id", id}, {"study_room_type", general_practice}};
        return game.ask("study_remove_skill", request, "study_remove_skill_resp")["ret"];
    };
    EXPECT_EQ(forget(), Value(true));
    // The skill is gone after the first time, so a second request has nothing to remove and says
    // so.
    EXPECT_EQ(forget(), Value(false));
    // With the last skill the whole field goes, instead of staying as an empty table.
    EXPECT_FALSE(staff()[id]["skill_data"].exists());
}

TEST_F(StaffTest, GrowWithBooksEquipmentAndTheirOwnGear) {
    using server::item;
    const auto player = server.player(game.player);
    const int officer = 40000, tool = 63304, boots = 63104;
    // The order counts: the officer is given first, so the first get_recruit_resp below has the
    // officer's id and the second the doctor's.
    exchange(player, {{item(officer), 1}, {item(11000), 1}, {item(60011), 1}, {server::Count::gems, 50}},
             server::Reason::granted);
    const std::string id = game.wait("get_recruit_resp")["id"].text(),
                      other = game.wait("get_recruit_resp")["id"].text();
    // Adds the officer's id to a request and picks one field from the answer. The fields are taken
    // by value, so the caller's table stays unchanged.
    const auto ask = [&](const char* request, Value fields, const char* answer, const char* result) {
        fields.set("m_id", id);
        return game.ask(request, fields, answer)[result];
    };

    // A tool is for one profession, boots are for everybody, and a foot has one.
    const auto piece = [&](int model) {
        exchange(player, {{item(model), 1}}, server::Reason::granted);
        while (true) {
            const Value news = unserialize(game.wait("get_equip_update_resp")["rt"]);
            if (news["model"].integer() == model && news["show"].boolean()) return news["id"];
        }
    };
    const auto dress = [&](const std::string& member, const Value& equip) {
        return game.ask("equip_dress", {{"member", member}, {"equip", equip}, {"pos", 1}},
                        "equip_dress_resp")["result"];
    };
    // Taken from the employee table, so the test holds whichever profession the officer has: a
    // nurse may use the tool and others may not.
    const bool is_nurse = EmployeeRow::get(officer)->tp == 2;
    EXPECT_EQ(dress(id, piece(tool)), Value(is_nurse));
    const Value first = piece(boots), second = piece(boots);
    EXPECT_EQ(dress(id, first), Value(true));
    // A piece that somebody wears can't be taken by another. It is free again once the officer has
    // changed into the second pair, as the next lines show.
    EXPECT_EQ(dress(other, first), Value(false));
    EXPECT_EQ(dress(id, second), Value(true));
    EXPECT_EQ(staff()[id]["equipthr"], second);
    EXPECT_EQ(dress(other, first), Value(true));
    EXPECT_EQ(
        game.ask("equip_undress", {{"member", other}, {"equip", first}}, "equip_undress_resp")["result"],
        Value(true));
    // Odd rounds put on the first pair and even ones the second. The deed may count towards
    // rewards for just a part of these 20 changes.
    for (int i = 0; i < 20; ++i) dress(id, i % 2 ? first : second);
    EXPECT_LE(times(player, server::Deed::dressed), 12) << "up and down with the same pieces";
    // Round 19 was odd and left the officer in the first pair. Changing to the second frees it for
    // the doctor.
    dress(id, second);

    // Whoever goes leaves it behind, and the game hears of it. Officers stay.
    dress(other, first);
    while (game.hears("get_equip_update_resp")) game.wait("get_equip_update_resp");
    game.ask("memberfire", {{"id", other}}, "memberfire_resp");
    const Value left = unserialize(game.wait("get_equip_update_resp")["rt"]);
    EXPECT_EQ(left["id"], first);
    EXPECT_EQ(left["show"], Value(true));
    EXPECT_EQ(game.ask("memberfire", {{"id", id}}, "memberfire_resp")["result"], Value("-1"));

    EXPECT_EQ(ask("use_expbook", {{"item", 60011}}, "use_expbook_resp", "ret"), Value("1"));
    // One book was given and the first use took it.
    EXPECT_EQ(ask("use_expbook", {{"item", 60011}}, "use_expbook_resp", "ret"), Value("-1"));
    // A book may show as experience or as a new star, so the two are added up.
    EXPECT_GT(staff()[id]["exp"].integer() + staff()[id]["star"].integer(), 1);

    EXPECT_EQ(ask("active_member_execsive", {}, "active_member_execsive_resp", "ret"), Value("1"));
    EXPECT_EQ(ask("upgrade_member_execsive", {}, "upgrade_member_execsive_resp", "ret"), Value("-1"));
    // The upgrade was refused a moment ago for want of crystals and succeeds as soon as they are
    // there.
    game.give({{server::Count::crystals, 40}});
    EXPECT_EQ(ask("upgrade_member_execsive", {}, "upgrade_member_execsive_resp", "lv"), Value("2"));
    EXPECT_EQ(staff()[id]["execsive_lv"].integer(), 2);

    // A line break, letters of another script and a lone wide blank: each has to be refused, and
    // the plain name below accepted.
    for (const char* const unreadable : {"a\nb", "Dr. ནམ", "\u3000"})
        EXPECT_EQ(
            ask("change_member_name", {{"name", unreadable}, {"color", 2}}, "change_member_name_resp", "ret"),
            Value("-1"));
    EXPECT_EQ(
        ask("change_member_name", {{"name", "Dr. Moon"}, {"color", 2}}, "change_member_name_resp", "ret"),
        Value("1"));
    EXPECT_EQ(staff()[id]["name"], Value("Dr. Moon"));
}

TEST_F(StaffTest, GreatSkillsNeedTheirTime) {
    const auto hire = [&](int kind) {
        addMember(server.player(game.player), *EmployeeRow::get(kind));
        return game.wait("get_recruit_resp")["id"].text();
    };
    const auto act = [&](const std::string& member, const char* action) {
        game.send("member_action", {{"action", action}, {"m_id", member}});
    };
    // Each hire waits for its own announcement before the next begins, so the ids can't be mixed
    // up.
    const std::string healer = hire(45002), quick = hire(40013), nurse = hire(firstNurse());

    // Who has treated a whole line has to recover.
    act(healer, "2");
    const Value rest = game.wait("member_action_resp");
    EXPECT_EQ(rest["m_id"].text(), healer);
    // Despite its name this is a number of seconds still to go, not a time of day: it is passed to
    // the clock as it is below.
    const auto seconds = rest["buffer_end_time"].integer();
    EXPECT_GT(seconds, 0);
    EXPECT_EQ(staff()[healer]["buffer_end_time"].integer(), seconds);
    // The healer is still recovering, and the other two don't have this skill. None of the three
    // may get an answer.
    for (const std::string& other : {healer, quick, nurse}) act(other, "2");
    EXPECT_FALSE(game.hears("member_action_resp"));
    server.pass(static_cast<double>(seconds));
    EXPECT_FALSE(staff()[healer]["buffer_end_time"].exists());
    act(healer, "2");
    EXPECT_TRUE(game.hears("member_action_resp"));

    // Ten steps in the tournament make a white coat, which shines for a while.
    const server::Player player = server.player(game.player);
    // Stands in for ten steps in the tournament. The id is text in the protocol but a number in
    // the database.
    player.database.run("UPDATE member SET skill_charge = 10 WHERE id = ?", std::stoll(quick));
    const auto endMark = [&] {
        return game.ask("member_action_585", {{"action", "1"}, {"m_id", quick}}, "member_action_resp");
    };
    // The check above only looked at the healer's answer. It has to be taken out of the queue, or
    // endMark would read it as its own.
    game.wait("member_action_resp");
    const Value coat = endMark();
    ASSERT_TRUE(coat["buffer_end_time"].exists());
    // Sent without waiting, since no answer is expected while the coat shines.
    game.send("member_action_585", {{"action", "1"}, {"m_id", quick}});
    EXPECT_FALSE(game.hears("member_action_resp")) << "it shines still";
    server.pass(coat["buffer_end_time"].number());
    EXPECT_EQ(endMark()["num"], Value("0"));
}

}  // namespace
