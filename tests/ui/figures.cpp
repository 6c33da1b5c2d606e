/*
 * Reads the same figures of one hospital in two ways, from the owner's running game and from the
 * server's answer to a stranger, and expects equal maps after each kind of deed. compare does this
 * twice, before and after a restart, and checks that the figures which only the owner sees survive
 * the restart too. The one test is a chain: a room is stored, another takes its place, and later
 * steps go on with what earlier ones left. Requests must be settled before reading, or the two
 * sides would be at different moments.
 */
#include <cstdint>
#include <map>
#include <string>

#include "app/agreement.h"
#include "app/config/dialog_id.h"
#include "app/contests/stage_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/placing/warehouse.h"
#include "app/progress/achievements.h"
#include "app/progress/disease_record.h"
#include "app/progress/goals.h"
#include "app/progress/patient_quota.h"
#include "app/records/patient_limit.h"
#include "app/server_link.h"
#include "app/staff/staff_roster.h"
#include "app/views/windows.h"
#include "building_game.h"
#include "data/staff_rules.h"
#include "framework/serialize.h"
#include "hospital/departures.h"
#include "server/deeds.h"

namespace {

using Numbers = std::map<std::string, std::int64_t>;

// What a hospital has come to, the game and the server both reckon. Whatever the player does, both come to
// the same, and so does a fresh start.
class Figures : public BuildingGame {
 protected:
    Figures() : BuildingGame(30) {}

    // The keys must be those of readByStranger, because the maps are compared as a whole. Patients
    // are those who are done, cured, dead, gone or expelled; who is still in the hospital isn't
    // among them. The rate is divided by 100 to come to the server's unit.
    static Numbers readByOwner() {
        const auto& hospital = HospitalInfo::getInstance();
        const int cured = hospital.getCuredPatients(),
                  others =
                      hospital.getDeadPatients() + hospital.getLeavePatient() + hospital.getExpelPatient();
        return {{"level", hospital.getLevel()},
                {"score", hospital.getPrestige()},
                {"rooms", rooms().getAllRooms().size()},
                {"staff", StaffRoster::getInstance().getMembers().size()},
                {"patients", cured + others},
                {"cured", cured},
                {"cure rate", DiseaseRecord::getInstance().cureRate() / 100},
                {"achievements", Achievements::getInstance().points()}};
    }
    // Logs in a new game at each call, so nothing known from an earlier reading can help. The
    // hospital comes as serialized text within the answer and has to be unpacked before its fields
    // can be read.
    Numbers readByStranger() {
        TestGame stranger{server_};
        stranger.logIn("a stranger's long id");
        const Value answer =
            stranger.ask("get_other_player_info", {{"pid", app().player_id}}, "get_other_player_info_resp");
        const Value hospital = unserialize(answer["rt"]);
        return {{"level", hospital["lv"].integer()},
                {"score", hospital["score"].integer()},
                {"rooms", hospital["build_num"].integer()},
                {"staff", hospital["member_num"].integer()},
                {"patients", hospital["visit_num"].integer()},
                {"cured", hospital["p_succ"].integer()},
                {"cure rate", hospital["p_succ_rate"].integer()},
                {"achievements", hospital["a_point"].integer()}};
    }
    // What nobody else reads.
    static Numbers readAtHome() {
        const auto& today = app().record<PatientLimit>();
        Numbers all = {{"patients left", today.left},
                       {"price of more", PatientQuota::priceOf(1).money},
                       {"builders", builders().getIdleNum()},
                       {"warehouse", Warehouse::getInstance().getRemainingSpace()}};
        // Goals that are done are left out. The others are keyed by their place, so two parts
        // can't overwrite each other.
        for (const Goals::Part& part : Goals::getInstance().parts()) {
            if (!part.done) all["goal " + std::to_string(part.place)] = part.now;
        }
        return all;
    }

    // Settles first, so that the server has heard of everything. The owner's figures are kept
    // before the close, because the restart builds them anew from what was stored.
    void compare(const char* after) {
        settle();
        EXPECT_EQ(readByOwner(), readByStranger()) << after;
        const Numbers before = readAtHome();
        close();
        open();
        settle();
        EXPECT_EQ(readByOwner(), readByStranger()) << "a fresh start after " << after;
        EXPECT_EQ(readAtHome(), before) << after;
    }
    // Sends the request as it stands, without the window that would lead to it. The agreement
    // given beforehand is far above the prices, so that no question about money or gems is left
    // open.
    void ask(const char* request, const Value& fields) {
        agreeTo({.money = 10'000'000, .gems = 10'000});
        ServerLink::getInstance().send(request, fields);
        settle();
    }
};

TEST_F(Figures, AreTheSameForEverybody) {
    if (late_ > 0) GTEST_SKIP() << "others read what the owner doesn't know yet";
    constexpr int asks_for_money = 71016;
    // The count of money earned so far is stored with the goal, for the goal to start from. Both
    // rows go straight into the database, past the running game, which is why it is closed and
    // opened before anything is read.
    player().database.run("INSERT OR REPLACE INTO goal VALUES (?, ?, 0, 0, ?, 0)", player().id,
                          asks_for_money, server::times(player(), server::Deed::money_earned));
    player().database.run("UPDATE member SET star = ? WHERE id = ?", top_star,
                          StaffRoster::getInstance().getMemberListByType(1).front()->id);
    give({{server::Count::money, 1'000'000}, {server::Count::gems, 10'000}});
    close();
    open();

    play(60);
    ask("add_more_patient", {{"tp", 1}});
    compare("buying more patients");

    const Room& old = *rooms().getAllRooms().begin()->second;
    // Type, place and door are copied while the room still stands. After it is stored, the new one
    // is built from these copies on the ground that has become free.
    const int type = old.getRoomType();
    const Tile place = old.getRoomTile();
    const Side door = old.getRoomDoor();
    ask("build_update", {{"id", old.getRoomId()}, {"il", "1"}});
    compare("storing a room");

    agreeTo({.money = 1'000'000});
    const std::string room = build(type, place, door);
    // The room must still be under construction when it is removed, since this step is about
    // getting the price back.
    ASSERT_EQ(status(room), RoomStatus::building);
    compare("building another one");
    ask("build_remove", {{"id", room}});
    ASSERT_FALSE(rooms().find(room));
    compare("getting its price back");

    auto& staff = StaffRoster::getInstance();
    const auto doctors = staff.getMemberListByType(1);
    // The ids are copied, as the exchange changes who has which star. The first doctor was given
    // the top star above, so that there is something to exchange.
    const std::string best = doctors.front()->id, last = doctors.back()->id;
    openWindow(DialogId::trade_experience);
    ask("change_exp", {{"mid", last}, {"t_mid", best}});
    ASSERT_EQ(staff.find(last)->star, top_star);
    compare("an exchange of experience");

    hospital::Hospital& hospital = *OnShow::getInstance().own();
    int sent_home = 0;
    // getOutPatient acts on the hospital, so it has to stand after isPatient, which keeps staff
    // from being sent out. The sum counts how many really went, and none at all would make the
    // comparison empty.
    for (const hospital::Person& person : hospital.people)
        sent_home += person.isPatient() && getOutPatient(hospital, person.id, hospital::sent_away);
    ASSERT_GT(sent_home, 0);
    play(1);
    compare("sending patients home");

    StageMgr::getInstance().startStage(1);
    play(60);
    StageMgr::getInstance().quit();
    compare("a challenge");

    give({{server::Count::experience, 1'000'000}});
    compare("new levels");

    // Opens the game 8 * 3600 = 28800 seconds later, and then asks for what was earned in between.
    openAt(server_.now + 8 * 3600);
    ask("offline_reward", {});
    compare("a night away");
}

}  // namespace
