#include "data/unions.h"
#include "data/day.h"
#include "data/patients.h"
#include "framework/json.h"

#include <algorithm>
#include <cmath>

#include "server/accounts.h"
#include "server/contests.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/quota.h"
#include "server/union.h"
#include "server/union_applicants.h"
#include "server/union_board.h"
#include "server/union_gifts.h"
#include "server/union_quests.h"
#include "server/union_race.h"
#include "test_server.h"

namespace {

using namespace server;

const UnionQuestRow& firstTask(UnionQuestKind kind) {
    return *std::ranges::find(UnionQuestRow::all(), kind, &UnionQuestRow::kind);
}

// Three hospitals that are large enough, on a Monday morning: the race has begun.
class Unions : public testing::Test {
 protected:
    static constexpr double monday = 1'700'438'400 + 3600;

    Unions() {
        server.pass(monday - server.now);
        for (const auto& [game, id] : {std::pair{&anna, "the long id of Anna"},
                                       {&ben, "the long id of Ben"},
                                       {&clara, "the long id of Clara"}}) {
            game->logIn(id);
            game->give({{Count::level, 40}, {Count::money, 1'000'000}, {Count::gems, 1000}});
        }
    }

    static Value rules(const char* name, UnionDoor door = UnionDoor::open, int level_limit = 1) {
        return {{"name", name},
                {"des", "Come in"},
                {"type", static_cast<int>(door)},
                {"level_limit", level_limit},
                {"lang", 1},
                {"icon", 3},
                {"icon_bg", 4},
                {"icon_color", 2}};
    }
    Value found(TestGame& game, const Value& info) {
        return game.ask("create_union", {{"info", serialize(info)}}, "create_union_resp")["ret"];
    }
    std::string idOf(const TestGame& game) {
        const auto home = unionOf(server.player(game.player));
        return home ? std::to_string(home->id) : "";
    }
    Value join(TestGame& game, const std::string& id) {
        return game.ask("join_union", {{"type", 2}, {"union_id", id}, {"apply_pid", game.player}},
                        "join_union_resp")["ret"];
    }
    Value own(TestGame& game) {
        game.hearAll();
        return unserialize(game.ask("get_union_info", {}, "get_union_info_resp")["rt"]);
    }
    UnionTitle titleOf(const TestGame& game) { return unionOf(server.player(game.player))->title; }
    // Anna's, in a union of her own.
    const UnionQuestRow& beginQuest(UnionQuestKind kind) {
        found(anna, rules("Night Owls"));
        anna.ask("get_union_quest", {}, "get_union_quest_resp");
        const auto& task = firstTask(kind);
        server.player(anna.player)
            .database.run("UPDATE union_slot SET task = ?, traits = '' WHERE place = 1", task.id);
        anna.ask("start_gang_quest", {{"pos", 1}, {"q_id", task.id}}, "start_gang_quest_resp");
        return task;
    }
    const UnionQuestRow& beginPatientsQuest() { return beginQuest(UnionQuestKind::patients); }

    TestServer server;
    TestGame anna{server}, ben{server}, clara{server};
};

TEST_F(Unions, AreFoundedOnceUnderAName) {
    const auto money = held(server.player(anna.player), Count::money);
    EXPECT_EQ(found(anna, rules("Night Owls")), Value("1"));
    EXPECT_EQ(held(server.player(anna.player), Count::money), money - union_founding_price);
    EXPECT_EQ(own(anna)["name"], Value("Night Owls"));
    EXPECT_EQ(found(anna, rules("Larks")), Value("-1")) << "one is enough";
    EXPECT_TRUE(anna.hears("refused")) << "and the player reads why";
    EXPECT_EQ(found(ben, rules("\u3000night owls ")), Value("-2"));
    EXPECT_EQ(found(ben, rules("ｎｉｇｈｔ\u3000ｏｗｌｓ")), Value("-2"));
    for (const char* name : {"", " ", "a\nb", "a name that is much longer than thirty letters"})
        EXPECT_EQ(found(ben, rules(name)), Value("-1")) << name;
    EXPECT_EQ(held(server.player(ben.player), Count::money), money);
}

TEST_F(Unions, AreFoundHoweverTheirNameIsTyped) {
    found(anna, rules("Врачи Ночи"));
    found(clara, rules("Зелёный Café"));
    for (const char* words : {"врачи", "ВРАЧИ", "Ночи ", "зеленый", "cafe", "CAFE\u0301"}) {
        const Value answer = ben.ask("search_union", {{"name", words}}, "search_union_resp");
        EXPECT_EQ(unserialize(answer["rt"]).size(), 1u) << words;
    }
}

TEST_F(Unions, AreFoundFirstWhereSomebodyStillPlays) {
    for (const char* name : {"Old Owls", "Older Owls"}) {
        const std::string id = std::string("the long id of ") + name;
        TestGame gone(server);
        gone.logIn(id);
        server.pass(60);
        gone.ask("refresh_time", {}, "refresh_time_resp");
        foundUnion(server.player(gone.player), name, {}, {}, 5);
        gone.socket.close();
    }
    server.pass(31 * seconds_a_day);
    // Whoever speaks another language and has just begun.
    anna.ask("refresh_time", {}, "refresh_time_resp");
    foundUnion(server.player(anna.player), "Night Owls", {.language = 2}, {});
    const Value found = unserialize(ben.ask("search_union", {{"lang", 1}}, "search_union_resp")["rt"]);
    ASSERT_EQ(found.size(), 3u);
    EXPECT_EQ(found[1]["name"], Value("Night Owls"));
}

TEST_F(Unions, TakeWhomTheirDoorLetsIn) {
    found(anna, rules("Night Owls", UnionDoor::by_application, 20));
    const std::string id = idOf(anna);
    EXPECT_EQ(join(ben, id), Value("-6"));
    EXPECT_EQ(ben.ask("apply_union", {{"union_id", id}}, "apply_union_resp")["ret"], Value("1"));
    EXPECT_EQ(own(anna)["apply_info"].size(), 1u);
    const Value accept = {{"type", 1}, {"union_id", id}, {"apply_pid", ben.player}};
    EXPECT_EQ(clara.ask("join_union", accept, "join_union_resp")["ret"], Value("-6")) << "a stranger accepts";
    EXPECT_EQ(anna.ask("join_union", accept, "join_union_resp")["ret"], Value("1"));
    EXPECT_EQ(anna.ask("join_union", accept, "join_union_resp")["ret"], Value("1")) << "it is so already";
    EXPECT_EQ(membersOf(server.running.world(), std::stoll(id)).size(), 2u);
    EXPECT_EQ(own(ben)["num"], Value(2));

    anna.ask("edit_union", {{"info", serialize(rules("", UnionDoor::open, 85))}}, "edit_union_resp");
    EXPECT_EQ(join(clara, id), Value("-3"));
    EXPECT_EQ(
        ben.ask("edit_union", {{"info", serialize(rules("", UnionDoor::open, 1))}}, "edit_union_resp")["ret"],
        Value(false))
        << "a member has no say in it";
    anna.ask("edit_union", {{"info", serialize(rules("", UnionDoor::open, 1))}}, "edit_union_resp");
    EXPECT_EQ(join(clara, id), Value("1"));
    EXPECT_EQ(join(clara, id), Value("-2"));
}

// Fifty false hospitals neither fill the porch nor the ban list for good.
TEST_F(Unions, HaveRoomForWhoeverAppliesLast) {
    found(anna, rules("Night Owls", UnionDoor::by_application));
    const std::string id = idOf(anna);
    const auto apply = [&](TestGame& game) {
        return game.ask("apply_union", {{"union_id", id}}, "apply_union_resp")["ret"];
    };
    for (int i = 0; i < 50; ++i)
        server.running.world().database.run("INSERT INTO union_applicant VALUES (?, ?, ?)", id,
                                            newPlayer(server.running.world()), 100 + i);
    EXPECT_EQ(apply(ben), Value("1"));
    EXPECT_EQ(apply(ben), Value("1"));
    EXPECT_EQ(own(anna)["apply_info"].size(), 50u);
    anna.ask("refuse_apply", {{"union_id", id}, {"apply_pid", ben.player}}, "refuse_apply_resp");
    EXPECT_EQ(apply(ben), Value("-3"));
    // The next day has begun.
    server.pass(seconds_a_day - std::fmod(server.now, seconds_a_day));
    TestGame again(server);
    again.logIn("the long id of Ben");
    EXPECT_EQ(apply(again), Value("1"));

    // Nor does a crowd push the others out for ever.
    int times = 0;
    while (times < 50 && apply(clara) == Value("1")) {
        forgetApplication(server.player(clara.player), std::stoll(id));
        ++times;
    }
    EXPECT_LT(times, 20);
}

// Leader, deputy and member: each may only touch who stands below.
TEST_F(Unions, ObeyTitles) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    join(clara, idOf(anna));
    anna.ask("promote_member", {{"m_pid", ben.player}, {"title", "2"}}, "promote_member_resp");
    const std::string info = serialize(rules("Larks"));
    const auto refuses = [](TestGame& game, const std::string& request, const Value& fields) {
        const Value answer = game.ask(request, fields, request + "_resp")["ret"];
        return answer == Value(false) || answer.text().starts_with("-");
    };
    for (const auto& [game, victim] : {std::pair{&clara, &ben}, {&clara, &anna}, {&ben, &anna}}) {
        EXPECT_TRUE(refuses(*game, "kick_member", {{"m_pid", victim->player}}));
        EXPECT_TRUE(refuses(*game, "add_union_black", {{"black_pid", victim->player}}));
        EXPECT_TRUE(refuses(*game, "switch_leader", {{"m_pid", victim->player}}));
        EXPECT_TRUE(refuses(*game, "promote_member", {{"m_pid", victim->player}, {"title", "3"}}));
        EXPECT_TRUE(refuses(*game, "dismiss_union", {}));
    }
    EXPECT_TRUE(refuses(clara, "edit_union", {{"info", info}}));
    EXPECT_TRUE(refuses(clara, "rename_union", {{"name", "Larks"}}));
    EXPECT_TRUE(refuses(clara, "del_union_black", {{"black_pid", ben.player}}));
    EXPECT_FALSE(refuses(ben, "edit_union", {{"info", info}}));
    EXPECT_FALSE(refuses(ben, "del_union_black", {{"black_pid", clara.player}})) << "somebody was faster";
    EXPECT_FALSE(refuses(ben, "kick_member", {{"m_pid", clara.player}}));
}

TEST_F(Unions, TellEverybodyWhatChanges) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    const auto hears = [&](TestGame& game, const char* part) {
        std::vector<Value> heard;
        for (const auto& [name, fields] : game.hearAll()) {
            if (name == "update_union_resp" && fields[part].exists())
                heard.push_back(unserialize(fields[part]));
        }
        return heard;
    };
    ben.hearAll();
    // A push says either how it is or how its badge looks: a game reads only the first of them.
    anna.ask("edit_union", {{"info", serialize(rules("", UnionDoor::by_application))}}, "edit_union_resp");
    const auto edited = hears(ben, "union_info");
    ASSERT_EQ(edited.size(), 2u);
    EXPECT_EQ(edited[0]["type"], Value(2));
    EXPECT_FALSE(edited[0]["icon"].exists());
    EXPECT_EQ(edited[1]["icon"], Value(3));

    // Two change something at the same time, and neither undoes the other.
    for (const char* const change : {"{des=\"Good night\"}", "{lang=2}", "{icon=7}"})
        anna.ask("edit_union", {{"info", change}}, "edit_union_resp");
    const Value changed = own(anna);
    EXPECT_EQ(changed["des"], Value("Good night"));
    EXPECT_EQ(changed["lang"], Value(2));
    EXPECT_EQ(changed["icon"], Value(7));
    EXPECT_EQ(changed["type"], Value(2));

    ben.hearAll();
    clara.ask("apply_union", {{"union_id", idOf(anna)}}, "apply_union_resp");
    EXPECT_EQ(hears(ben, "apply_info").at(0)["action"], Value("add"));
    anna.ask("join_union", {{"type", 1}, {"union_id", idOf(anna)}, {"apply_pid", clara.player}},
             "join_union_resp");
    const auto heard = ben.hearAll();
    const auto says = [&](const char* part, const char* action) {
        return std::ranges::any_of(heard, [&](const auto& message) {
            return message.second[part].exists() &&
                   unserialize(message.second[part])["action"] == Value(action);
        });
    };
    EXPECT_TRUE(says("apply_info", "delete"));
    EXPECT_TRUE(says("member_info", "join"));

    // A deputy may have the ban list open.
    anna.ask("promote_member", {{"m_pid", ben.player}, {"title", "2"}}, "promote_member_resp");
    const auto banned = [&] { return unserialize(ben.wait("get_union_black_resp")["black_list"]).size(); };
    anna.ask("add_union_black", {{"black_pid", clara.player}}, "add_union_black_resp");
    EXPECT_EQ(banned(), 1u);
    ben.hearAll();
    anna.ask("del_union_black", {{"black_pid", clara.player}}, "del_union_black_resp");
    EXPECT_EQ(banned(), 0u);

    // Whoever gives while it dissolves keeps the gems.
    const auto gems = held(server.player(ben.player), Count::gems);
    anna.ask("dismiss_union", {}, "dismiss_union_resp");
    EXPECT_TRUE(hears(ben, "member_info").back()["dissolved"].boolean());
    EXPECT_EQ(ben.ask("gongxian_gold", {{"add_gold", "1"}}, "gongxian_gold_resp")["ret"], Value("-2"));
    EXPECT_EQ(held(server.player(ben.player), Count::gems), gems);
    EXPECT_EQ(idOf(ben), "");
}

TEST_F(Unions, FollowWhoeverHasTheHighestTitle) {
    found(anna, rules("Night Owls"));
    const std::string id = idOf(anna);
    join(ben, id);
    server.pass(10);
    join(clara, id);
    const auto promote = [&](TestGame& by, const TestGame& whom) {
        return by.ask("promote_member", {{"m_pid", whom.player}, {"title", "2"}},
                      "promote_member_resp")["ret"];
    };
    EXPECT_EQ(promote(ben, clara), Value("-1"));
    EXPECT_EQ(promote(anna, clara), Value("1"));
    EXPECT_EQ(clara.ask("kick_member", {{"m_pid", anna.player}}, "kick_member_resp")["ret"], Value("-1"));
    anna.ask("quit_union", {{"union_id", id}}, "quit_union_resp");
    EXPECT_EQ(titleOf(clara), UnionTitle::leader);
    clara.ask("add_union_black", {{"black_pid", ben.player}}, "add_union_black_resp");
    EXPECT_EQ(idOf(ben), "");
    EXPECT_EQ(join(ben, id), Value("-5"));
    clara.ask("quit_union", {{"union_id", id}}, "quit_union_resp");
    EXPECT_EQ(join(anna, id), Value("-4")) << "the last one has closed the door";
}

// Their leader never played for a while, as far as the server was told.
TEST_F(Unions, OutliveAGuestWhoIsForgotten) {
    found(anna, rules("Night Owls"));
    const std::string id = idOf(anna);
    EXPECT_EQ(join(ben, id), Value("1"));
    anna.socket.close();
    server.pass(4 * 86400);
    TestGame(server).logIn("the long id of somebody new");
    EXPECT_FALSE(server.player(ben.player).find(anna.player));
    EXPECT_EQ(titleOf(ben), UnionTitle::leader);
}

TEST_F(Unions, SeeWhoIsThere) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    anna.hearAll();
    const auto isTold = [&](const char* action) {
        return std::ranges::any_of(anna.hearAll(), [&](const auto& heard) {
            const Value member = unserialize(heard.second["member_info"]);
            return member["action"] == Value(action) && member["pid"] == Value(ben.player);
        });
    };
    ben.connect();
    server.pass(1);
    EXPECT_TRUE(isTold("offline"));
    ben.logIn("the long id of Ben");
    EXPECT_TRUE(isTold("online"));

    // A game that logs in again and again fills nobody's line.
    constexpr int many = 50;
    int told = 0;
    for (int time = 0; time < many; ++time) {
        ben.connect();
        ben.logIn("the long id of Ben");
        told += isTold("online");
    }
    EXPECT_LT(told, many / 2);
    server.pass(60);
    ben.connect();
    ben.logIn("the long id of Ben");
    EXPECT_TRUE(isTold("online"));
}

TEST_F(Unions, ReplaceALeaderWhoStaysAway) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    server.pass(60);
    anna.ask("refresh_time", {}, "refresh_time_resp");
    anna.socket.close();
    server.pass(29 * seconds_a_day);
    EXPECT_EQ(own(ben)["title"], Value("3"));
    server.pass(2 * seconds_a_day);
    own(ben);
    EXPECT_EQ(titleOf(ben), UnionTitle::leader);
    EXPECT_EQ(titleOf(anna), UnionTitle::member);
    // Ben is shut out, and Clara needn't wait for that long.
    join(clara, idOf(ben));
    ben.ask("refresh_time", {}, "refresh_time_resp");
    ben.socket.close();
    shutOut(server.player(ben.player), server.now + 29 * seconds_a_day, "Selling gold");
    EXPECT_EQ(own(clara)["title"], Value("3"));
    shutOut(server.player(ben.player), server.now + 30 * seconds_a_day, "Selling gold");
    server.pass(60);
    EXPECT_EQ(own(clara)["title"], Value("1"));
}

// Whoever isn't there finds what has become of them when they come back.
TEST_F(Unions, TellWhoeverWasAway) {
    const auto come = [&](TestGame& game, const char* id) {
        game.connect();
        server.pass(1);
        game.logIn(id);
    };
    const auto go = [&](TestGame& game) {
        game.socket.close();
        server.pass(60);
    };
    const auto letters = [&](TestGame& game) {
        std::vector<std::pair<std::string, std::string>> all;
        const std::string list = game.ask("get_sys_reward_lst", {}, "get_sys_reward_lst_resp")["rt"].text();
        for (const auto& [place, letter] : parseJson(list))
            all.emplace_back(letter["lang"].text(), letter["about"].text());
        return all;
    };
    using Letters = std::vector<std::pair<std::string, std::string>>;
    found(anna, rules("Night Owls", UnionDoor::by_application));
    const Value apply = {{"union_id", idOf(anna)}};
    for (TestGame* const game : {&ben, &clara}) game->ask("apply_union", apply, "apply_union_resp");
    // The server doesn't know yet that Ben's connection hangs.
    go(clara);
    anna.ask("refuse_apply", {{"union_id", idOf(anna)}, {"apply_pid", clara.player}}, "refuse_apply_resp");
    anna.ask("join_union", {{"type", 1}, {"union_id", idOf(anna)}, {"apply_pid", ben.player}},
             "join_union_resp");
    come(clara, "the long id of Clara");
    EXPECT_EQ(letters(clara), (Letters{{"10110", "Night Owls"}}));
    come(ben, "the long id of Ben");
    EXPECT_EQ(letters(ben), (Letters{{"10109", "Night Owls"}}));

    const auto hearsWhoLeads = [](TestGame& game) {
        return std::ranges::any_of(game.hearAll(), [](const auto& heard) {
            return heard.second["auto_transform1"].exists() ||
                   unserialize(heard.second["rt"])["transform_leader"].exists();
        });
    };
    anna.ask("quit_union", {}, "quit_union_resp");
    come(ben, "the long id of Ben");
    EXPECT_TRUE(hearsWhoLeads(ben));
    server.pass(400);
    ben.ask("refresh_time", {}, "refresh_time_resp");
    come(ben, "the long id of Ben");
    EXPECT_FALSE(hearsWhoLeads(ben));

    // Whoever has been sent away since reads only that.
    enter(server.player(clara.player), unionOf(server.player(ben.player))->id);
    ben.socket.close();
    server.pass(31 * seconds_a_day);
    come(clara, "the long id of Clara");
    own(clara);
    ASSERT_EQ(titleOf(clara), UnionTitle::leader);
    clara.ask("kick_member", {{"m_pid", ben.player}}, "kick_member_resp");
    come(ben, "the long id of Ben");
    EXPECT_FALSE(hearsWhoLeads(ben));
}

TEST_F(Unions, PayOnceForANewName) {
    found(anna, rules("Night Owls"));
    const auto gems = held(server.player(anna.player), Count::gems);
    for (int tap = 0; tap < 2; ++tap)
        EXPECT_EQ(anna.ask("rename_union", {{"name", "Larks"}}, "rename_union_resp")["ret"], Value("1"));
    EXPECT_EQ(held(server.player(anna.player), Count::gems), gems - union_renaming_price);
}

// Also when a better one is gone: it has the cup of that place.
TEST_F(Unions, KeepTheirPlaceAfterTheRace) {
    found(anna, rules("Night Owls"));
    found(ben, rules("Larks"));
    winMedals(server.player(anna.player), 20);
    winMedals(server.player(ben.player), 10);
    server.pass(4 * 86400);
    anna.ask("dismiss_union", {}, "dismiss_union_resp");
    const Value shown = ben.ask("get_union_rank", {}, "get_union_rank_resp");
    EXPECT_EQ(unserialize(shown["my_rank"])["my_rank"], Value(1));
    EXPECT_EQ(unserialize(shown["rt"])[1]["rank"], Value(1));
}

// Friends who found one each on the same evening race against each other.
TEST_F(Unions, RunBesideWhoeverIsFoundedInTheSameRace) {
    found(anna, rules("Night Owls"));
    found(ben, rules("Larks"));
    for (TestGame* const game : {&anna, &ben})
        EXPECT_EQ(unserialize(game->ask("get_union_match", {}, "get_union_match_resp")["rt"]).size(), 2u);
}

// Whoever has won nothing for weeks has perhaps stopped playing. One race may fall into the holidays.
TEST_F(Unions, RunAgainstThoseWhoRun) {
    for (const auto& [game, name] : {std::pair{&anna, "Night Owls"}, {&ben, "Larks"}, {&clara, "Bats"}})
        found(*game, rules(name));
    const auto race = [&] {
        for (const TestGame* const game : {&anna, &ben}) winMedals(server.player(game->player), 10);
        server.pass(7 * seconds_a_day);
    };
    const auto runners = [](TestGame& game) {
        game.hearAll();
        return unserialize(game.ask("get_union_match", {}, "get_union_match_resp")["rt"]).size();
    };
    race();
    EXPECT_EQ(runners(anna), 3u);
    race();
    EXPECT_EQ(runners(anna), 2u);
    EXPECT_EQ(runners(clara), 1u);
    winMedals(server.player(clara.player), 10);
    EXPECT_EQ(runners(clara), 3u) << "she is back";

    // They were all on holiday, or the server was off.
    server.pass(21 * seconds_a_day);
    for (const TestGame* const game : {&anna, &ben}) winMedals(server.player(game->player), 10);
    EXPECT_EQ(runners(anna), 2u);
}

// The game shows the running quest only if it knows it before it hears that it runs.
TEST_F(Unions, RaceWithWhatTheirMembersDo) {
    server.pass(7 * 86400);
    found(anna, rules("Night Owls"));
    server.pass(7 * 86400);  // it takes part from the next race on
    EXPECT_EQ(own(anna)["is_active"], Value(true));
    const Value board =
        unserialize(anna.ask("get_union_quest", {}, "get_union_quest_resp")["rt"])["quest_list"];
    ASSERT_EQ(board.size(), 12u);
    const auto& task = firstTask(UnionQuestKind::cure);
    server.player(anna.player).database.run("UPDATE union_slot SET task = ? WHERE place = 1", task.id);
    anna.send("start_gang_quest", {{"pos", 1}, {"q_id", task.id}});
    const auto heard = anna.hearAll();
    std::vector<std::string> order;
    for (const auto& [name, fields] : heard) {
        if (name == "update_quest_data_resp") order.push_back(fields["my_active"].exists() ? "own" : "slot");
        if (name == "start_gang_quest_resp") order.push_back("answer");
    }
    EXPECT_EQ(order, (std::vector<std::string>{"own", "slot", "answer"}));

    EXPECT_EQ(anna.ask("complete_quest", {}, "complete_quest_resp")["ret"], Value("-1"));
    did(server.player(anna.player), Deed::cured, task.goal());
    EXPECT_EQ(anna.ask("give_up_quest", {}, "give_up_quest_resp")["ret"], Value("-1"))
        << "it was done while she was asked whether she is sure";
    EXPECT_EQ(anna.ask("reset_quest", {}, "reset_quest_resp")["ret"], Value("-1"));
    EXPECT_EQ(anna.ask("complete_quest", {}, "complete_quest_resp")["ret"], Value("1"));
    EXPECT_EQ(anna.ask("complete_quest", {}, "complete_quest_resp")["ret"], Value("-1"));
    EXPECT_EQ(own(anna)["medal"], Value(task.score()));
    EXPECT_EQ(anna.ask("get_union_key_reward", {}, "get_union_key_reward_resp")["key_item"], Value("1"));

    const auto gems = held(server.player(anna.player), Count::gems);
    EXPECT_EQ(anna.ask("get_union_rank_reward", {}, "get_union_rank_reward_resp")["ret"], Value("-1"));
    server.pass(4 * 86400);
    EXPECT_TRUE(own(anna)["place_prize"].boolean());
    EXPECT_EQ(anna.ask("get_union_rank_reward", {}, "get_union_rank_reward_resp")["ret"], Value("1"));
    EXPECT_EQ(anna.ask("get_union_rank_reward", {}, "get_union_rank_reward_resp")["ret"], Value("-1"));
    EXPECT_EQ(held(server.player(anna.player), Count::gems), gems + 50);
    EXPECT_FALSE(own(anna)["place_prize"].boolean());
}

// The boxes stand in a union.
TEST_F(Unions, KeepTheKeysOfWhoeverHasLeft) {
    oweKey(server.player(anna.player), 1);
    anna.send("get_union_key_reward");
    EXPECT_FALSE(anna.hears("get_union_key_reward_resp"));
    found(anna, rules("Night Owls"));
    EXPECT_EQ(anna.ask("get_union_key_reward", {}, "get_union_key_reward_resp")["key_item"], Value("1"));
    anna.ask("quit_union", {}, "quit_union_resp");
    EXPECT_FALSE(server.running.world().database.has(
        "SELECT 1 FROM unheard WHERE message = 'get_union_key_reward_resp'"))
        << "their news leads to no box any more";
}

// Nobody loses what the race has won because they didn't look between two of them.
TEST_F(Unions, PayWhatNobodyHasFetched) {
    found(anna, rules("Night Owls"));
    const auto anna_now = [&] { return server.player(anna.player); };
    winMedals(anna_now(), union_milestones[1]);
    const auto letters = [&] {
        return parseJson(anna.ask("get_sys_reward_lst", {}, "get_sys_reward_lst_resp")["rt"].text()).size();
    };
    server.pass(4 * 86400);
    EXPECT_EQ(own(anna)["rewards"], Value(2));
    // The answer may have been lost, and the player taps again.
    const Value first = {{"pos_list", serialize({{"1", {{"pos", 1}, {"index", 1}}}})}};
    for (const char* const answer : {"1", "-1"})
        EXPECT_EQ(anna.ask("get_union_reward", first, "get_union_reward_resp")["ret"], Value(answer));
    const auto gems = held(anna_now(), Count::gems);
    const auto before = letters();
    for (int week = 0; week < 2; ++week) {
        server.pass((week ? 7 : 3) * 86400);
        anna.ask("refresh_time", {}, "refresh_time_resp");
        EXPECT_EQ(letters(), before + 1) << "nobody has read the first one";
        EXPECT_GE(held(anna_now(), Count::gems), gems + 50 * (week + 1));
        winMedals(anna_now(), union_milestones[1]);
    }
}

// The gems are those of the place that is shown, also for who belongs to another union by now. Whoever came
// after the race reads the place alone.
TEST_F(Unions, ShowThePlaceThatAPlayerIsPaidFor) {
    found(anna, rules("Night Owls"));
    ASSERT_EQ(join(ben, idOf(anna)), Value("1"));
    for (const TestGame* const game : {&anna, &ben}) winMedals(server.player(game->player), 1000);
    server.pass(4 * 86400);
    ben.ask("quit_union", {{"union_id", idOf(anna)}}, "quit_union_resp");
    ASSERT_EQ(found(ben, rules("Larks")), Value("1"));
    ASSERT_EQ(join(clara, idOf(anna)), Value("1"));
    for (const auto& [game, is_paid] : {std::pair{&ben, true}, {&clara, false}}) {
        const Value shown = unserialize(game->ask("get_union_rank", {}, "get_union_rank_resp")["my_rank"]);
        EXPECT_EQ(shown["my_rank"], Value(0));
        EXPECT_EQ(shown["reward_list"].exists(), is_paid);
        EXPECT_FALSE(shown["reward"].boolean());
    }
    // The union that won is no more.
    anna.ask("dismiss_union", {}, "dismiss_union_resp");
    const Value shown = unserialize(ben.ask("get_union_rank", {}, "get_union_rank_resp")["my_rank"]);
    EXPECT_EQ(shown["my_rank"], Value(0));
    EXPECT_TRUE(shown["reward_list"].exists());
}

TEST_F(Unions, WaitForAnotherQuestWhereOneWasTaken) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    const auto first = [&] {
        const Value board = unserialize(anna.ask("get_union_quest", {}, "get_union_quest_resp")["rt"]);
        return unserialize(board["quest_list"]["1"]);
    };
    const auto ask = [&](TestGame& game, const std::string& request) {
        const Value quest = {{"pos", 1}, {"q_id", first()["id"]}};
        return game.ask(request, request == "start_gang_quest" ? quest : Value{{"pos", 1}},
                        request + "_resp")["ret"];
    };
    EXPECT_EQ(ask(ben, "remove_union_quest"), Value("-1")) << "a member";
    EXPECT_EQ(ask(ben, "start_gang_quest"), Value("1"));
    EXPECT_EQ(ask(anna, "start_gang_quest"), Value("-2")) << "the next one is still to come";
    const auto gems = held(server.player(anna.player), Count::gems);
    EXPECT_EQ(ask(anna, "kill_quest_cd"), Value("1"));
    EXPECT_EQ(ask(anna, "kill_quest_cd"), Value("-1"));
    EXPECT_EQ(held(server.player(anna.player), Count::gems), gems - 8);
    EXPECT_EQ(first()["is_active"], Value(true));
    const Value gone = {{"pos", 1}, {"q_id", first()["id"].whole() + 1}};
    EXPECT_EQ(anna.ask("remove_union_quest", gone, "remove_union_quest_resp")["ret"], Value("-1"))
        << "she has seen another one there";
    EXPECT_EQ(ask(anna, "remove_union_quest"), Value("1"));
    EXPECT_EQ(first()["is_active"], Value(false));
}

TEST_F(Unions, HaveAQuestBackThatAMemberGivesUpAtOnce) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    const auto board = [&] {
        const Value answer = unserialize(anna.ask("get_union_quest", {}, "get_union_quest_resp")["rt"]);
        return answer["quest_list"];
    };
    const auto take = [&](int place) {
        const Value quest = unserialize(board()[std::to_string(place)]);
        return ben.ask("start_gang_quest", {{"pos", place}, {"q_id", quest["id"]}}, "start_gang_quest_resp");
    };
    const auto giveUp = [&] { return ben.ask("give_up_quest", {}, "give_up_quest_resp")["ret"]; };
    board();
    const int super = firstTask(UnionQuestKind::super_cure).id;
    server.running.world().database.run("UPDATE union_slot SET task = ?, traits = '' WHERE place = 1", super);
    const Value before = board();
    for (int place = 1; place <= 12; ++place) {
        EXPECT_EQ(take(place)["ret"], Value("1"));
        EXPECT_EQ(giveUp(), Value("1"));
        const Value quest = unserialize(board()[std::to_string(place)]);
        EXPECT_EQ(quest["id"], unserialize(before[std::to_string(place)])["id"]);
        EXPECT_EQ(quest["is_active"], Value(true)) << "the others still have it";
    }
    EXPECT_EQ(own(anna)["super_num"], Value(0));

    take(1);
    EXPECT_EQ(ben.ask("reset_quest", {}, "reset_quest_resp")["ret"], Value("1"));
    const Value anew = unserialize(board()["1"]);
    EXPECT_EQ(anew["id"], unserialize(before["1"])["id"]) << "whoever pays for that can begin it anew";
    EXPECT_EQ(anew["is_active"], Value(true));

    take(1);
    server.pass(601);
    giveUp();
    EXPECT_EQ(unserialize(board()["1"])["is_active"], Value(false)) << "they have had a go at it";
}

// Whoever looked at the board while the connection hung was still at it.
TEST_F(Unions, CountWhatWasDoneWhileTheConnectionHung) {
    const auto& task = beginPatientsQuest();
    auto& database = server.player(anna.player).database;
    database.run("UPDATE union_quest SET finished = ?1, cured = ?1", task.goal() - 1);
    const double ends = server.now + task.time;
    server.pass(task.time - 40);
    anna.hearAll();
    server.pass(90);
    anna.late = 60;
    anna.send("get_union_active_quest");
    anna.send("role_event", {{"action", "e"},
                             {"t", "p"},
                             {"t_id", "1"},
                             {"m", 200006},
                             {"event", static_cast<int>(PatientEvent::union_quest)},
                             {"report", static_cast<std::int64_t>(ends - 5) * 1000}});
    EXPECT_EQ(anna.ask("complete_quest", {}, "complete_quest_resp")["ret"], Value("1"));
}

TEST_F(Unions, BlameNobodyForPatientsWhoLackARoom) {
    constexpr int flu = 200006;
    beginQuest(UnionQuestKind::cure_continue);
    auto& database = server.player(anna.player).database;
    database.run("UPDATE union_quest SET finished = 5");
    const auto finishedAfterALoss = [&] {
        anna.send("role_event", {{"action", "e"}, {"t", "p"}, {"t_id", "1"}, {"m", flu}});
        anna.hearAll();
        return *database.first<int>("SELECT finished FROM union_quest");
    };
    EXPECT_EQ(finishedAfterALoss(), 5) << "there is nothing here that would help";
    for (const int room : {100, 200})
        database.run("INSERT INTO room (player, type) VALUES (?, ?)", anna.player, room);
    EXPECT_EQ(finishedAfterALoss(), 0);
}

TEST_F(Unions, WriteToWhoeverWasAwayWhenTheirQuestRanOut) {
    const auto& task = beginPatientsQuest();
    auto& database = server.player(anna.player).database;
    const auto letters = [&] {
        return *database.first<int>("SELECT count(*) FROM letter WHERE words = 10111");
    };
    const auto beginAgain = [&] {
        database.run("INSERT OR REPLACE INTO union_quest VALUES (?, ?, ?, '', ?, ?, 0, 0)", anna.player,
                     unionOf(server.player(anna.player))->id, task.id, server.now, server.now + task.time);
    };
    const auto passAway = [&](double seconds) {
        anna.socket.close();
        server.pass(60);
        server.pass(seconds);
        anna.connect();
        anna.logIn("the long id of Anna");
        own(anna);
    };
    server.pass(task.time);
    own(anna);
    EXPECT_EQ(letters(), 0) << "who plays sees it";
    beginAgain();
    passAway(task.time);
    EXPECT_EQ(letters(), 1);
    beginAgain();
    passAway(7 * 86400);
    EXPECT_EQ(letters(), 2) << "the race is over as well";
}

TEST_F(Unions, EarnNothingWhenNobodyIsCured) {
    const auto& task = beginPatientsQuest();
    auto& database = server.player(anna.player).database;
    database.run("UPDATE union_quest SET finished = ?", task.goal());
    EXPECT_EQ(anna.ask("complete_quest", {}, "complete_quest_resp")["ret"], Value("1"));
    anna.send("get_union_key_reward");
    EXPECT_FALSE(anna.hears("get_union_key_reward_resp"));
    EXPECT_EQ(times(server.player(anna.player), Deed::union_quest_done), 0);
}

TEST_F(Unions, SendNobodyWhoLeavesBeforeTheirTurn) {
    found(anna, rules("Night Owls"));
    constexpr int irritable = 1005;
    int with_traits = 0;
    for (int draws = 0; draws < 500; ++draws) {
        const Value traits = unserialize(drawQuest(server.player(anna.player)).traits);
        with_traits += traits.size() == 3;
        for (const auto& [place, trait] : traits) ASSERT_NE(trait.whole(), irritable);
    }
    EXPECT_GT(with_traits, 0);
}

TEST_F(Unions, OfferNoMoreSuperQuestsThanTheyMayDo) {
    found(anna, rules("Night Owls"));
    anna.ask("get_union_quest", {}, "get_union_quest_resp");
    auto& world = server.running.world();
    world.database.run("UPDATE union_slot SET task = ?", firstTask(UnionQuestKind::super_cure).id);
    world.database.run("INSERT INTO union_super VALUES (?, ?, 48)", unionOf(server.player(anna.player))->id,
                       presentRace(world)->begins);
    for (int draws = 0; draws < 200; ++draws) {
        const auto kind = UnionQuestRow::get(drawQuest(server.player(anna.player)).task)->kind();
        ASSERT_TRUE(kind != UnionQuestKind::super_cure && kind != UnionQuestKind::super_affix);
    }
}

// Nobody loses what is done because the race ends before they are back.
TEST_F(Unions, CountWhatIsDoneWhenTheRaceEnds) {
    found(anna, rules("Night Owls"));
    server.pass(3 * 86400);  // Thursday
    auto& database = server.player(anna.player).database;
    const auto& task = firstTask(UnionQuestKind::cure);
    const auto doQuest = [&] {
        anna.ask("get_union_quest", {}, "get_union_quest_resp");
        database.run("UPDATE union_slot SET task = ? WHERE place = 1", task.id);
        EXPECT_EQ(
            anna.ask("start_gang_quest", {{"pos", 1}, {"q_id", task.id}}, "start_gang_quest_resp")["ret"],
            Value("1"));
        did(server.player(anna.player), Deed::cured, task.goal());
    };
    doQuest();
    server.pass(86400);
    EXPECT_EQ(own(anna)["medal"], Value(task.score()));
    EXPECT_EQ(own(anna)["match_open"], Value("0"));

    // The server may rest until the next race runs.
    server.pass(6 * 86400);
    doQuest();
    server.pass(4 * 86400);
    EXPECT_EQ(database.first<int>("SELECT medals FROM union_share WHERE player = ?", anna.player),
              task.score());
}

// Whoever sends them away takes nothing from them, nor does the last one who goes.
TEST_F(Unions, PayWhoeverHasScoredWhereverTheyAre) {
    found(anna, rules("Night Owls"));
    const std::string id = idOf(anna);
    for (TestGame* const game : {&ben, &clara}) join(*game, id);
    server.pass(3 * 86400);
    auto& database = server.running.world().database;
    const auto& task = firstTask(UnionQuestKind::cure);
    ben.ask("get_union_quest", {}, "get_union_quest_resp");
    database.run("UPDATE union_slot SET task = ? WHERE place = 1", task.id);
    ben.ask("start_gang_quest", {{"pos", 1}, {"q_id", task.id}}, "start_gang_quest_resp");
    did(server.player(ben.player), Deed::cured, task.goal());
    EXPECT_EQ(anna.ask("add_union_black", {{"black_pid", ben.player}}, "add_union_black_resp")["ret"],
              Value("1"));
    EXPECT_EQ(idOf(ben), "");
    EXPECT_EQ(join(ben, id), Value("-5"));
    EXPECT_EQ(own(anna)["medal"], Value(task.score())) << "it was done, though not handed in";

    database.run("UPDATE union_runner SET medals = ?", union_milestones[1]);
    EXPECT_EQ(own(clara)["rewards"], Value(0)) << "she has only come along";
    for (TestGame* const game : {&anna, &clara}) game->ask("quit_union", {}, "quit_union_resp");
    EXPECT_EQ(unserialize(clara.ask("search_union", {}, "search_union_resp")["rt"]).size(), 0u);
    EXPECT_EQ(join(ben, id), Value("-4")) << "nor does anybody take it over";
    found(clara, rules("Larks"));
    join(ben, idOf(clara));
    EXPECT_EQ(own(ben)["rewards"], Value(2));
    server.pass(86400);
    EXPECT_EQ(join(anna, id), Value("-4"));
    for (const auto& [game, is_paid] : {std::pair{&ben, true}, {&clara, false}}) {
        EXPECT_EQ(own(*game)["place_prize"].boolean(), is_paid);
        EXPECT_EQ(own(*game)["rewards"], Value(is_paid ? 2 : 0));
    }
}

// They go from one union to the next, and their points stay.
TEST_F(Unions, PayForTheBestWhereSomebodyHasScoredForSeveral) {
    found(anna, rules("Night Owls"));
    found(clara, rules("Larks"));
    winMedals(server.player(anna.player), 200);
    for (const TestGame* const home : {&anna, &clara}) {
        join(ben, idOf(*home));
        winMedals(server.player(ben.player), 100);
        ben.ask("quit_union", {}, "quit_union_resp");
    }
    server.pass(4 * 86400);
    const auto shares = server.running.world().database.all<int>(
        "SELECT medals FROM union_share WHERE player = ?", ben.player);
    EXPECT_EQ(shares, std::vector{300});
}

// A report of the last second is on its way when the race ends.
TEST_F(Unions, CountWhatIsHeardJustAfterTheRace) {
    found(anna, rules("Night Owls"));
    server.pass(4 * 86400 - 3600 - 60);
    auto& world = server.running.world();
    const auto& task = firstTask(UnionQuestKind::cure);
    anna.ask("get_union_quest", {}, "get_union_quest_resp");
    world.database.run("UPDATE union_slot SET task = ? WHERE place = 1", task.id);
    anna.ask("start_gang_quest", {{"pos", 1}, {"q_id", task.id}}, "start_gang_quest_resp");
    server.pass(63);
    const auto cureAt = [&](std::int64_t when, int patients) {
        did(server::Player(world, std::stoll(anna.player), world.now, when), Deed::cured, patients);
    };
    const auto end = presentRace(world)->ends;
    cureAt(end - 1, task.goal() - 1);
    cureAt(end + 1, 1);
    EXPECT_EQ(anna.ask("complete_quest", {}, "complete_quest_resp")["ret"], Value("-1"));
    EXPECT_EQ(anna.ask("reset_quest", {}, "reset_quest_resp")["ret"], Value("-1")) << "no try is left for it";
    cureAt(end - 1, 1);
    EXPECT_EQ(anna.ask("buy_union_quest", {}, "buy_union_quest_resp")["ret"], Value("-1")) << "it is over";
    server.pass(60);
    EXPECT_EQ(own(anna)["medal"], Value(task.score()));
    EXPECT_TRUE(own(anna)["place_prize"].boolean());
}

// Also to those for whom something of the last week is counted when the new one has begun.
TEST_F(Unions, GiveEverybodyTheTicketsOfTheWeek) {
    const auto& level = *UnionLevelRow::get(10);
    const auto raise = [&] { server.running.world().database.run("UPDATE players_union SET level = 10"); };
    const auto ticketsOf = [&](TestGame& game) {
        game.ask("refresh_time", {}, "refresh_time_resp");
        return held(server.player(game.player), Count::emergency_tickets);
    };
    constexpr double to_sunday_night = 7 * 86400 - 3600 - 60;

    // She gives a gem in the last second, which the server hears after midnight.
    found(anna, rules("Night Owls"));
    raise();
    server.pass(to_sunday_night);
    EXPECT_EQ(ticketsOf(anna), 0);
    server.pass(65);
    anna.late = 8;
    anna.ask("gongxian_gold", {{"add_gold", 1}}, "gongxian_gold_resp");
    anna.late = 0;
    EXPECT_EQ(ticketsOf(anna), level.perks[2]);

    // He is away when a race ends that the server's host has put at the weekend.
    server.running.world().almanac = Almanac("race Monday Sunday");
    server.pass(60);
    found(ben, rules("Larks"));
    raise();
    const auto& task = firstTask(UnionQuestKind::cure);
    ben.ask("get_union_quest", {}, "get_union_quest_resp");
    server.running.world().database.run("UPDATE union_slot SET task = ? WHERE place = 1", task.id);
    ben.ask("start_gang_quest", {{"pos", 1}, {"q_id", task.id}}, "start_gang_quest_resp");
    did(server.player(ben.player), Deed::cured, task.goal());
    ben.ask("complete_quest", {}, "complete_quest_resp");
    const auto before = ticketsOf(ben);
    ben.socket.close();
    server.pass(6 * 86400);
    server.pass(86400);
    ben.connect();
    ben.logIn("the long id of Ben");
    EXPECT_EQ(ticketsOf(ben), before + level.perks[2]);
}

TEST_F(Unions, RiseByWhatTheyAreGiven) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    const auto& first = *UnionLevelRow::get(1);
    const auto give = [&](TestGame& game, int gems) {
        return game.ask("gongxian_gold", {{"add_gold", std::to_string(gems)}}, "gongxian_gold_resp")["ret"];
    };
    EXPECT_EQ(give(anna, first.diamond + 1), Value("-2"));
    EXPECT_EQ(give(anna, first.diamond - 1), Value("1"));
    EXPECT_EQ(give(ben, 1), Value("1"));
    EXPECT_EQ(ben.ask("union_upgrate", {}, "union_upgrate_resp")["ret"], Value("-1"));
    server.player(anna.player).database.run("UPDATE union_purse SET experience = ?", first.exp);
    ben.hearAll();
    ben.send("union_upgrate");
    std::vector<std::string> order;
    for (const auto& [name, fields] : ben.hearAll()) {
        if (name == "union_upgrate_resp" || fields["union_gongxian"].exists()) order.push_back(name);
    }
    EXPECT_EQ(order, (std::vector<std::string>{"union_upgrate_resp", "update_union_resp"}));
    EXPECT_EQ(own(anna)["level"], Value(2));
    // Each level brings everybody more patients, from this day on.
    const auto level = static_cast<int>(held(server.player(ben.player), Count::level));
    const int expected = PatientFlowRow::of(level)->cap + UnionLevelRow::get(2)->perks[0];
    const auto patients = [&](TestGame& game) {
        return game.ask("add_union_more_patient", {}, "add_union_more_patient_resp")["left"].whole();
    };
    EXPECT_EQ(patients(ben), expected);
    server.pass(86400);
    EXPECT_EQ(patients(anna), expected);
}

// The game goes on letting them in.
TEST_F(Unions, LeaveWhoeverGoesThePatientsOfTheDay) {
    found(anna, rules("Night Owls"));
    const auto anna_now = [&] { return server.player(anna.player); };
    anna_now().database.run("UPDATE players_union SET level = 15");
    const int all_but_one = patientsLeft(anna_now()) - 1;
    lowerQuota(anna_now(), all_but_one);
    EXPECT_TRUE(countPatients(anna_now(), treatment_step, all_but_one));
    anna.ask("quit_union", {}, "quit_union_resp");
    EXPECT_EQ(patientsLeft(anna_now()), 1);
    EXPECT_TRUE(countPatients(anna_now(), treatment_step)) << "the last one pays, too";
}

TEST_F(Unions, CarryLettersAmongTheirMembers) {
    found(anna, rules("Night Owls"));
    const auto write = [&](TestGame& from, const TestGame& to, const std::string& words) {
        return from.ask("reply_msg", {{"m_id", to.player}, {"msg", words}}, "reply_msg_resp")["ret"];
    };
    EXPECT_EQ(write(anna, ben, "Hello"), Value("-3")) << "a stranger";
    join(ben, idOf(anna));
    EXPECT_EQ(write(anna, ben, "Hello"), Value("1"));
    EXPECT_EQ(write(anna, ben, std::string(301, 'a')), Value("-3"));
    const auto letters = [&] {
        ben.hearAll();
        return unserialize(ben.ask("get_msg", {}, "get_msg_resp")["rs"]);
    };
    ASSERT_EQ(letters().size(), 1u);
    // One that was on its way when Ben threw all away is still to be read.
    const Value known = (*letters().begin()).key;
    write(anna, ben, "Are you there?");
    ben.ask("removeall_msg", {{"newest", known.integer()}}, "removeall_msg_resp");
    EXPECT_EQ(letters().size(), 1u);
    // Others find room in the mailbox, however much somebody has to say.
    join(clara, idOf(anna));
    for (int i = 0; i < 9; ++i) write(anna, ben, "Again");
    EXPECT_EQ(write(anna, ben, "Again"), Value("-1"));
    for (int i = 0; i < 10; ++i) EXPECT_EQ(write(clara, ben, "Hello"), Value("1"));
    TestGame dora(server);
    dora.logIn("the long id of Dora");
    dora.give({{Count::level, 40}});
    join(dora, idOf(anna));
    for (int i = 0; i < 5; ++i)
        EXPECT_EQ(write(dora, ben, "Hello"), Value("1")) << "two can't fill it either";
    EXPECT_EQ(letters().size(), 20u);
    ben.ask("shield_persion", {{"t_pid", anna.player}}, "shield_persion_resp");
    EXPECT_EQ(write(anna, ben, "Hello?"), Value("-2"));
}

TEST_F(Unions, KnowWhoeverStartsOverByTheirLetters) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    const auto write = [](TestGame& from, const TestGame& to) {
        return from.ask("reply_msg", {{"m_id", to.player}, {"msg", "Hello"}}, "reply_msg_resp")["ret"];
    };
    server.player(anna.player)
        .database.run("UPDATE hospital SET name = 'Lakeside' WHERE player = ?", anna.player);
    write(anna, ben);
    anna.ask("shield_persion", {{"t_pid", ben.player}}, "shield_persion_resp");
    anna.ask("quit_union", {}, "quit_union_resp");
    anna.ask("reset_game", {}, "reset_game_resp");
    ben.hearAll();
    const Value letters = unserialize(ben.ask("get_msg", {}, "get_msg_resp")["rs"]);
    EXPECT_EQ(unserialize((*letters.begin()).value)["from"], Value("Lakeside"));
    EXPECT_EQ(write(ben, anna), Value("-2")) << "still unwanted";
    EXPECT_EQ(ben.ask("shield_persion", {{"t_pid", anna.player}}, "shield_persion_resp")["name"],
              Value("Lakeside"));
}

// What calls the others to their application or letter doesn't stay for good.
TEST_F(Unions, LoseNothingWithWhoeverStartsOver) {
    found(anna, rules("Night Owls", UnionDoor::open));
    join(ben, idOf(anna));
    ben.ask("reply_msg", {{"m_id", anna.player}, {"msg", "Farewell"}}, "reply_msg_resp");
    const Value letter = (*unserialize(anna.wait("get_msg_resp")["rs"]).begin()).key;
    ben.ask("quit_union", {}, "quit_union_resp");
    anna.ask("edit_union", {{"info", serialize(rules("", UnionDoor::by_application))}}, "edit_union_resp");
    EXPECT_EQ(ben.ask("apply_union", {{"union_id", idOf(anna)}}, "apply_union_resp")["ret"], Value("1"));
    anna.hearAll();
    ben.ask("reset_game", {}, "reset_game_resp");
    EXPECT_TRUE(anna.hears("update_union_resp"));
    anna.hearAll();
    EXPECT_EQ(unserialize(anna.ask("get_msg", {}, "get_msg_resp")["rs"]).size(), 1u);
    server.player(ben.player).database.run("DELETE FROM union_letter");
    EXPECT_EQ(anna.ask("read_msg", {{"msg_id", letter.integer()}}, "read_msg_resp")["msg_id"].integer(),
              letter.integer());
}

// Nobody takes the leader of another union for the own one.
TEST_F(Unions, ALetterNamesNoTitleInAnotherUnion) {
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    anna.ask("reply_msg", {{"m_id", ben.player}, {"msg", "Farewell"}}, "reply_msg_resp");
    const auto title = [&] {
        ben.hearAll();
        const Value letters = unserialize(ben.ask("get_msg", {}, "get_msg_resp")["rs"]);
        return unserialize((*letters.begin()).value)["title"].text();
    };
    EXPECT_EQ(title(), "1");
    anna.ask("quit_union", {}, "quit_union_resp");
    found(anna, rules("Larks"));
    EXPECT_EQ(title(), "");
}

// Whoever is first takes the patient in.
TEST_F(Unions, PassPatientsOn) {
    constexpr int cough = 300100;
    found(anna, rules("Night Owls"));
    join(ben, idOf(anna));
    join(clara, idOf(anna));
    const auto send = [&](TestGame& game, PatientEvent event = PatientEvent::normal) {
        return game.ask("transfer_patient_send",
                        {{"model_id", cough}, {"event", static_cast<int>(event)}, {"face", 1}},
                        "transfer_patient_info_resp")["ret"];
    };
    const auto guests = [&](const TestGame& game) {
        return server::contestPatients(server.player(game.player));
    };
    const auto take = [&](TestGame& game, const Value& offer) {
        return game.ask("transfer_patient_accept", {{"transfer_id", offer["transfer_id"]}},
                        "transfer_patient_info_resp");
    };
    EXPECT_EQ(send(anna), Value("1"));
    const Value offer = unserialize(ben.wait("dispatch_msg")["msg"]);
    EXPECT_EQ(offer["model_id"], Value(cough));
    EXPECT_EQ(offer["face"], Value(1));
    EXPECT_EQ(take(anna, offer)["ret"], Value("-2")) << "her own";
    EXPECT_EQ(take(ben, offer)["model_id"], Value(std::to_string(cough)));
    EXPECT_EQ(take(clara, offer)["ret"], Value("-1"));
    EXPECT_TRUE(unserialize(ben.wait("dispatch_msg")["msg"])["delete"].exists());
    EXPECT_EQ(guests(ben), 1);
    EXPECT_EQ(send(ben, PatientEvent::transferred), Value("1"));
    EXPECT_EQ(guests(ben), 0) << "the patient has gone on";

    for (int more = 1; more < 10; ++more) EXPECT_EQ(send(anna), Value("1")) << more;
    EXPECT_EQ(send(anna), Value("-1"));
    server.pass(seconds_a_day);
    ben.hearAll();
    EXPECT_EQ(send(anna), Value("1"));

    const auto next = [&] { return unserialize(ben.wait("dispatch_msg")["msg"]); };
    EXPECT_EQ(take(ben, next())["ret"], Value("1"));
    server.pass(seconds_a_day);
    ben.hearAll();
    send(anna);
    take(ben, next());
    send(ben, PatientEvent::transferred);
    EXPECT_EQ(guests(ben), 0) << "who goes is today's, not yesterday's";

    ben.hearAll();
    send(anna);
    EXPECT_EQ(take(ben, next())["ret"], Value("1"));

    ben.hearAll();
    send(clara);
    clara.ask("quit_union", {}, "quit_union_resp");
    clara.ask("reset_game", {}, "reset_game_resp");
    EXPECT_EQ(take(ben, next())["ret"], Value("1")) << "the sender has begun anew";
    for (TestGame* const game : {&anna, &ben}) game->ask("quit_union", {}, "quit_union_resp");
    EXPECT_EQ(guests(ben), 2) << "the union has gone, but not the patients";
    server.pass(seconds_a_day);
    EXPECT_EQ(guests(ben), 0) << "who stays for ever makes no room for others";
}

}  // namespace
