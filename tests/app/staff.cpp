/*
 * Sends the roster the messages a server would send and checks what it then holds about its
 * members, candidates and skills. Each test starts the hospital in the fixture's constructor,
 * passes a message through the dispatcher and reads the result from the shared StaffRoster. Lists
 * and nested tables travel as serialized text inside a field. The last two tests check what gear,
 * stars and a statue add to the numbers a member reports.
 */
#include "app/people/live_hospital.h"
#include "app/staff/staff_roster.h"
#include "framework/serialize.h"
#include "game.h"
#include "log_lines.h"
#include "net/interfaces.h"
#include "net/interfaces/belongings.h"
#include "net/server_messages.h"

namespace {

// Every piece adds 20 energy and 5 charm.
struct Bag final : interfaces::Belongings {
    // The piece's id is ignored, so one worn piece gives 20 for attribute 63004 and 5 for 63003,
    // whatever it is called. Any other attribute gets 0.
    int getGearBonus(const std::string&, int attribute) override {
        return attribute == 63004 ? 20 : attribute == 63003 ? 5 : 0;
    }
    int getGearAttribute(const std::string& piece, int attribute) override {
        return getGearBonus(piece, attribute);
    }
    void setBagList(const Value& bag) override { pieces = static_cast<int>(bag.size()); }

    int pieces = 0;
    // The bag holds its own registration, which ends together with it. As the last field it is
    // also the first to be destroyed, while the rest of the bag still exists.
    engine::Registration registered = Services::registerInterface<interfaces::Belongings>(*this);
};

class StaffTest : public GameTest {
 protected:
    // Runs once, before the first test of the suite, because the kinds of staff that the messages
    // name by id come from these tables.
    static void SetUpTestSuite() { loadTables(GAME_RESOURCES "/data"); }
    StaffTest() { LiveHospital::getInstance().begin(); }

    static void receive(const std::string& message, const Value& fields) {
        ServerMessages::getInstance().dispatch(message, fields);
    }
    static void receiveStaff(const Value& members) {
        receive("get_memberlist_resp", {{"rt", serialize(members)}});
    }

    StaffRoster& staff_ = StaffRoster::getInstance();
};

// Of the four entries only a and b become members. The entry c names a kind that the tables lack
// and leaves one logged error, while d has no id and is left out without one.
TEST_F(StaffTest, IsWhatTheServerSays) {
    int members = -1;
    const auto counting = staff_.getDoctorNumFunc([&](int count) { members = count; });
    const ErrorLines errors;
    receiveStaff({{"a",
                   {{"id", "11003"},
                    {"star", "75"},
                    {"a1", "-5"},
                    {"a3", "80"},
                    {"equipone", "-1"},
                    {"equiptwo", "9"},
                    {"posx", "31"},
                    {"posy", "64"},
                    {"room", 12}}},
                  {"b", {{"id", "11003"}, {"star", "0"}, {"lock", "0"}}},
                  {"c", {{"id", "1"}}},
                  {"d", {{"star", "4"}}}});
    EXPECT_TRUE(LiveHospital::getInstance().isStaffThere());
    EXPECT_EQ(members, 2);
    EXPECT_EQ(errors.size(), 1);  // nobody is of kind 1
    const RosterMember& first = *staff_.find("a");
    // Values out of range are brought to the nearest limit: 75 stars become 60, 0 stars become 1
    // and an attribute of -5 becomes 0.
    EXPECT_EQ(first.star, 60);
    EXPECT_EQ(first.hp, 0);
    EXPECT_EQ(first.morale, 80);
    // A slot sent as -1 and a slot that isn't sent both end up as an empty text.
    EXPECT_EQ(first.equip, (std::array<std::string, 3>{"", "9", ""}));
    EXPECT_EQ(first.tile, (Tile{31, 64}));
    EXPECT_EQ(first.room_id, "12");
    EXPECT_EQ(staff_.find("b")->star, 1);
    // A member without a room in the message gets the text 0, and a room sent as a number, like 12
    // above, is kept as text too.
    EXPECT_EQ(staff_.find("b")->room_id, "0");
    EXPECT_EQ(staff_.getMemberListByType(first.kind->tp).front()->id, "a");

    // A text that is no list leaves nobody, and the listener hears of that as well.
    receive("get_memberlist_resp", {{"rt", "error"}});
    EXPECT_EQ(members, 0);
}

TEST_F(StaffTest, FollowsWhatChanges) {
    receiveStaff(
        {{"a",
          {{"id", "11003"},
           {"star", "59"},
           {"a2", "100"},
           {"skill_data", {{"200", {{"room_type", 200}, {"level", 2}}}, {"305", {{"room_type", 305}}}}}}}});
    std::string told;
    const auto stars = staff_.risen.listen(
        [&](const RosterMember& risen, int) { told += "star " + std::to_string(risen.star) + " "; });
    const RosterMember& member = *staff_.find("a");
    // Skill 305 comes with neither a level nor a course and is dropped, so only 200 counts.
    EXPECT_EQ(member.skill_data.size(), 1);

    // There is no star above the sixtieth.
    receive("get_member_update_resp",
            {{"mem_id", "a"}, {"star", "61"}, {"salary", "120"}, {"name", "Ann"}, {"statue_id", "1003"}});
    // A negative result marks a refusal, so the salary of 500 in the same message must not replace
    // the 120.
    receive("get_member_update_resp", {{"mem_id", "a"}, {"salary", "500"}, {"result", "-1"}});
    // An update for an unknown id must pass without harm to the members that exist.
    receive("get_member_update_resp", {{"mem_id", "nobody"}, {"star", "5"}});
    receive("get_member_update_resp", {{"mem_id", "a"}, {"equipthr", "7"}, {"exp", "44"}});
    play(1);
    EXPECT_EQ(member.star, 60);
    EXPECT_EQ(member.salary, 120);
    EXPECT_EQ(member.rename, "Ann");
    EXPECT_EQ(member.equip[2], "7");
    EXPECT_EQ(member.exp, 44);
    // The step from 59 to the limit of 60 is told once, and the later updates that leave the stars
    // alone add nothing.
    EXPECT_EQ(told, "star 60 ");

    const auto learn = [](const Value& skill) {
        receive("get_member_update_resp", {{"mem_id", "a"}, {"skill_data", serialize(skill)}});
    };
    // These are the three forms of a skill message: a level for something learned, a time for a
    // course that still runs, and action -1 for a skill to be removed.
    learn({{"room_type", "103"}, {"level", "1"}, {"create_time", "50"}});
    learn({{"room_type", "104"}, {"time", "3600"}, {"pass_time", "60"}, {"create_time", "20"}});
    learn({{"room_type", "200"}, {"action", -1}});
    EXPECT_EQ(member.getMemberSkill(103), 1);
    EXPECT_FALSE(member.getMemberSkill(200));
    EXPECT_EQ(member.skill_data.at(104).course->time, 3600);
    EXPECT_EQ(staff_.getOrderSkillList("a").size(), 1);
}

TEST_F(StaffTest, HiresFromTheLists) {
    receive("get_recruitlist_resp", {{"d_rt", serialize(Value::list({11000, 11001, 11002}))},
                                     {"n_rt", serialize(Value::list({12000}))},
                                     {"c_rt", serialize(Value::list({13000, 1, 13001}))},
                                     {"r_listed", "{}"},
                                     {"time", "1700000000"},
                                     {"now", "1700000100"}});
    const auto ids = [&](int type) {
        std::vector<int> kinds;
        for (const auto* kind : staff_.getRecruitListByType(type)) kinds.push_back(kind->id);
        return kinds;
    };
    // The order is the roster's own and not that of the message, which had 11000 first.
    EXPECT_EQ(ids(1), (std::vector{11001, 11000, 11002}));
    // The 1 between the two ids belongs to no kind and is skipped without losing what follows it.
    EXPECT_EQ(ids(3), (std::vector{13000, 13001}));
    EXPECT_EQ(ids(4), std::vector<int>());

    // Alone in its message, what somebody has learned is a text.
    receive("get_recruit_resp", {{"id", "42"},
                                 {"tmp_id", "11001"},
                                 {"a1", "100"},
                                 {"skill_data", R"({["200"]={["room_type"]="200",["level"]="3",},})"}});
    ASSERT_TRUE(staff_.find("42"));
    EXPECT_EQ(staff_.find("42")->getMemberSkill(200), 3);
    // The new member is found under its id 42, while the list of the recruited keeps the tmp_id
    // under which it was on offer.
    EXPECT_EQ(staff_.getRecruited(), std::vector{11001});
}

TEST_F(StaffTest, WhatItWearsAddsToItsAttributes) {
    // Must live until the end of the test, as the attributes are asked for through the registered
    // interface.
    const Bag bag;
    receiveStaff({{"a", {{"id", "11003"}, {"star", 1}, {"equipone", "5"}}}});
    RosterMember& member = *staff_.find("a");
    EXPECT_EQ(member.getMaxHp(), member.kind->hp + 20);
    EXPECT_EQ(member.getEquipBufferDes(StaffAttribute::charm), "+5");
}

// The doctor of the texts: 15 by birth, 20 with three stars.
TEST_F(StaffTest, AStatueAddsToItsCure) {
    receiveStaff({{"a", {{"id", "11003"}, {"star", 3}}}});
    RosterMember& member = *staff_.find("a");
    EXPECT_EQ(member.getCureRate(), 35);
    member.statue_id = "1003";
    // Setting the field is enough, because the rate is worked out at each call: the statue adds 7
    // to the 35, a fifth of it.
    EXPECT_EQ(member.getCureRate(), 42);
}

}  // namespace
