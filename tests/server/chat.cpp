/*
 * Tests what players may say to each other and what others get to read of it, in the world, in a
 * union and as guests in a hospital. Two games, Anna's and Ben's, share one server: one of them
 * sends a line, and the test looks through the messages that reach Ben. The server judges a line
 * by its text, by the speaker's time of play and by the moment it was sent, so tests move the
 * clock between lines that are meant to get through.
 */
#include <filesystem>
#include <fstream>

#include "data/dirty_words.h"
#include "server/chat.h"
#include "server/deeds.h"
#include "server/hospital.h"
#include "server/post_box.h"
#include "server/union.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using namespace server;

class Chat : public testing::Test {
 protected:
    // Both need the level and some time of play before the server passes on their lines; a test
    // about newcomers brings a game of its own.
    Chat() {
        anna.logIn("the long id of Anna"), ben.logIn("the long id of Ben");
        for (TestGame* const game : {&anna, &ben}) {
            game->give({{Count::level, 20}});
            letSpeak(*game);
        }
    }

    // Has played for a while.
    void letSpeak(const TestGame& game) {
        // Stands in for five minutes of play, as many as the test with the guest has to wait for.
        server.player(game.player).database.run("INSERT INTO played VALUES (?, 5, 0)", game.player);
    }

    // What the others read of it, or nothing.
    Value heard(TestGame& speaker, const char* request, const Value& said, const char* message) {
        // Empties what Ben has received before, so that an older line can't be taken for the
        // answer. The speaker then has to be heard before Ben, since the line has to pass the
        // server first.
        ben.hearAll();
        speaker.send(request, {{"msg", serialize(said)}});
        speaker.hearAll();
        for (const auto& [name, fields] : ben.hearAll()) {
            if (name == message) return unserialize(fields["msg"]);
        }
        return {};
    }
    // Waits longer than the rest that is due between two lines, so a line that doesn't arrive was
    // refused for another reason. Name and level are false on purpose: the server has to put in
    // its own.
    Value world(const std::string& words) {
        server.pass(30);
        return heard(anna, "chat_send_world",
                     {{"tp", 10}, {"msg", words}, {"name", "The Mayor"}, {"level", 99}}, "recv_msg_in_world");
    }

    TestServer server;
    TestGame anna{server}, ben{server};
};

TEST_F(Chat, IsSignedByTheServer) {
    const Value line = world("Hello");
    EXPECT_EQ(line["msg"], Value("Hello"));
    EXPECT_EQ(line["pid"], Value(anna.player));
    // A new hospital has level 1, and 20 were given. The 99 that the game claimed is ignored.
    EXPECT_EQ(line["level"], Value(21));
    EXPECT_EQ(line["name"].text(), "");
    // Nothing at all, one letter more than 200, a line break, a byte that can't occur in UTF-8,
    // and a sign that turns the direction of the text around.
    for (const std::string& bad : {std::string(), std::string(201, 'a'), std::string("a\nb"),
                                   std::string("\xff"), std::string("turned \xe2\x80\xae around")})
        EXPECT_FALSE(world(bad).exists()) << bad;
    server.pass(30);
    // A sticker is sent on as its bare number, without the 3000 spaces behind it.
    const Value sticker = {{"tp", 11}, {"msg", "10001" + std::string(3000, ' ')}};
    EXPECT_EQ(heard(anna, "chat_send_world", sticker, "recv_msg_in_world")["msg"], Value("10001"));
    // A game can't pass its line off as one of another type: this one reaches nobody.
    EXPECT_FALSE(
        heard(anna, "chat_send_world", {{"tp", 1}, {"msg", "The server closes"}}, "recv_msg_in_world")
            .exists());
}

TEST_F(Chat, RestsBetweenTwoLines) {
    EXPECT_TRUE(world("One").exists());
    const Value another = {{"tp", 10}, {"msg", "Two"}};
    EXPECT_FALSE(heard(anna, "chat_send_world", another, "recv_msg_in_world").exists());
    server.pass(20);
    EXPECT_TRUE(heard(anna, "chat_send_world", another, "recv_msg_in_world").exists());
    // The refused line isn't kept either: the list has the first and the third.
    EXPECT_EQ(unserialize(ben.ask("latest_world", {}, "response_latest_world")["list"]).size(), 2u);

    server.pass(60);
    // Lines are measured by when they were sent. These two arrive together, but were sent 30 and 9
    // seconds ago, so 21 seconds lie between them. The one after the loop was sent 9 seconds ago
    // as well, without any rest, and is refused.
    for (const int late : {30, 9}) {
        anna.late = late;
        EXPECT_TRUE(heard(anna, "chat_send_world", another, "recv_msg_in_world").exists()) << late;
    }
    EXPECT_FALSE(heard(anna, "chat_send_world", another, "recv_msg_in_world").exists());
}

// Gems buy a level in a second, and a new hospital comes for nothing.
TEST_F(Chat, IsForThoseWhoHavePlayedForAWhile) {
    const Value line = {{"tp", 10}, {"msg", "Buy gold here"}};
    TestGame guest(server);
    guest.logIn("the long id of a guest");
    guest.give({{Count::level, 20}});
    EXPECT_FALSE(heard(guest, "chat_send_world", line, "recv_msg_in_world").exists());
    EXPECT_EQ(guest.ask("chat_send_world", {{"msg", serialize(line)}}, "chat_wait")["why"], Value(1));
    for (int minute = 0; minute < 5; ++minute) {
        server.pass(60);
        // Time of play is counted from the games' own messages. Ben has to keep talking too, as he
        // is the one who listens.
        for (TestGame* const game : {&guest, &anna, &ben}) game->ask("refresh_time", {}, "refresh_time_resp");
    }
    EXPECT_TRUE(heard(guest, "chat_send_world", line, "recv_msg_in_world").exists());
    // A new hospital keeps the time of play and the rest that is still due: the line sent at once
    // is refused, the one 20 seconds later gets through.
    guest.ask("reset_game", {}, "reset_game_resp");
    guest.give({{Count::level, 20}});
    EXPECT_FALSE(heard(guest, "chat_send_world", line, "recv_msg_in_world").exists());
    server.pass(20);
    EXPECT_TRUE(heard(guest, "chat_send_world", line, "recv_msg_in_world").exists());
}

TEST_F(Chat, HasRoomForOthersBesideACrowd) {
    int said = 0;
    for (int i = 0; i < 50; ++i) {
        TestGame one(server);
        one.logIn("one of a crowd, number " + std::to_string(i));
        one.give({{Count::level, 20}});
        letSpeak(one);
        said += heard(one, "chat_send_world", {{"tp", 10}, {"msg", "Us!"}}, "recv_msg_in_world").exists();
    }
    // No time passes in the loop and each speaker is new, so it isn't their own rest that stops
    // the last twenty, but a limit on what they say together.
    EXPECT_EQ(said, 30);
}

TEST_F(Chat, StaysInTheUnion) {
    const Value said = {{"tp", 3}, {"msg", "Psst"}};
    EXPECT_FALSE(heard(anna, "chat_send_union", said, "dispatch_msg").exists());
    server.player(anna.player).database.run("INSERT INTO players_union (name, founded) VALUES ('Owls', 0)");
    enter(server.player(anna.player), 1);
    // Anna is in the union now, but Ben isn't, and he hears nothing until he has entered.
    EXPECT_FALSE(heard(anna, "chat_send_union", said, "dispatch_msg").exists());
    enter(server.player(ben.player), 1);
    EXPECT_EQ(heard(anna, "chat_send_union", said, "dispatch_msg")["msg"], Value("Psst"));
    // Ben entered second and may not change the notice; Anna, who was first, may.
    EXPECT_EQ(heard(ben, "union_notice_edit", {{"msg", "I lead"}}, "union_msg_ontop").exists(), false);
    EXPECT_EQ(heard(anna, "union_notice_edit", {{"msg", "Welcome"}}, "union_msg_ontop")["msg"],
              Value("Welcome"));
}

TEST_F(Chat, RemembersWhatItsUnionHasBeenThrough) {
    const server::Player leader = server.player(anna.player);
    leader.database.run("INSERT INTO players_union (name, founded) VALUES ('Owls', 0)");
    enter(leader, 1), enter(server.player(ben.player), 1);
    anna.send("promote_member", {{"m_pid", ben.player}, {"title", "2"}});
    anna.send("kick_member", {{"m_pid", ben.player}});
    const Value lines = unserialize(anna.ask("latest_union", {}, "response_latest_union")["list"]);
    ASSERT_EQ(lines.size(), 2u);
    // The oldest line comes first, so the promotion stands before the kick.
    EXPECT_EQ(lines[1]["info"]["member_info"]["action"], Value("promote"));
    EXPECT_EQ(lines[2]["info"]["member_info"]["action"], Value("kick"));
}

TEST_F(Chat, HoldsNobodyToWordsThatTheyHaventSaid) {
    // Returns the server's code: 0 for a report that is taken, 2 for one made before, 1 for one
    // that is turned down, be it against oneself, with words that weren't said, or from a
    // newcomer.
    const auto report = [&](TestGame& by, const std::string& player, const char* words) {
        return by.ask("inform_somebody", {{"pid", player}, {"msg", words}}, "response_inform_somebody")["ret"]
            .text();
    };
    world("Rude");
    EXPECT_EQ(report(anna, anna.player, "Rude"), "1");
    EXPECT_EQ(report(ben, anna.player, "Even worse"), "1");
    TestGame guest(server);
    guest.logIn("somebody who only looks in");
    EXPECT_EQ(report(guest, anna.player, "Rude"), "1");
    EXPECT_EQ(report(ben, anna.player, "Rude"), "0");
    EXPECT_EQ(report(ben, anna.player, "Rude"), "2");
    auto& database = server.player(anna.player).database;
    // Read before the rows are deleted, since both deletions need it.
    const PlayerId anna_herself = server.player(anna.player).id;
    database.run("DELETE FROM hospital WHERE player = ?", anna_herself);
    database.run("DELETE FROM player WHERE id = ?", anna_herself);
    // Ben has reported this line before, but with the player gone the answer is 1 and no longer 2.
    EXPECT_EQ(report(ben, anna.player, "Rude"), "1") << "nobody stays for having been reported";
}

// A French delay read as an insult.
TEST_F(Chat, KnowsAnInsultFromTheSameWordInAnotherLanguage) {
    // The word stands in both sentences, so the words around it have to decide.
    EXPECT_FALSE(filterDirtyWords("Pardon du retard, le train a retard\u00e9 tout le monde").found);
    EXPECT_TRUE(filterDirtyWords("You're a retard").found);
}

TEST_F(Chat, IsntDrownedByWhoComesAndGoes) {
    const server::Player leader = server.player(anna.player);
    leader.database.run("INSERT INTO players_union (name, founded) VALUES ('Owls', 0)");
    enter(leader, 1);
    anna.send("chat_send_union", {{"msg", serialize({{"tp", 3}, {"msg", "Hello"}})}});
    const Value join = {{"type", 2}, {"union_id", "1"}, {"apply_pid", ben.player}};
    EXPECT_EQ(ben.ask("join_union", join, "join_union_resp")["ret"], Value("1"));
    ben.ask("quit_union", {}, "quit_union_resp");
    // Leaving and coming back at once is turned down, so nobody can fill the list that way.
    EXPECT_EQ(ben.ask("join_union", join, "join_union_resp")["ret"], Value("-7"));
    // Whoever has more friends than patience.
    for (int i = 0; i < 200; ++i)
        remember(server.running.world(), 1, {{"member_info", {{"action", "join"}}}});
    const Value lines = unserialize(anna.ask("latest_union", {}, "response_latest_union")["list"]);
    // Far more than a hundred joins are remembered, yet the list stays within a hundred and Anna's
    // older line is still the first in it: the joins make room, not the talk.
    EXPECT_LE(lines.size(), 100u);
    EXPECT_EQ(unserialize(lines[1]["info"])["msg"], Value("Hello"));
}

// As whoever runs the server has it done.
TEST_F(Chat, IsQuietAroundWhomNobodyWantsToHear) {
    const TemporaryFolder folder;
    const auto post = [&](int hours) {
        // The stream is a temporary that ends with this statement, so the file is written and
        // closed before it is posted.
        std::ofstream(folder / "quiet.json")
            << "{\"silence\": " << anna.player << ", \"hours\": " << hours << "}";
        postLetter(folder / "quiet.json", folder.path);
        EXPECT_TRUE(emptyPostBox(server.running.world(), folder.path));
        return anna.wait("notice_banned");
    };
    // Thirty hours are told to the player as one day. Zero hours end the silence, and that notice
    // carries no ban.
    EXPECT_EQ(post(30)["days"], Value("1"));
    EXPECT_FALSE(world("Let me out").exists());
    EXPECT_FALSE(post(0)["ban"].exists());
    EXPECT_TRUE(world("I'll be nice").exists());
}

TEST_F(Chat, KnowsWhoHasBeenHere) {
    const auto guests = [&] {
        return unserialize(anna.ask("get_person_guest", {}, "get_person_guest_resp")["rs"])["visit"];
    };
    // A newcomer visits and helps, then leaves as the game goes out of scope. Neither the visit
    // nor the help may show up in Anna's lists.
    const auto lookIn = [&](int who) {
        TestGame crowd(server);
        crowd.logIn("somebody who only looks in " + std::to_string(who));
        crowd.visit(anna.player);
        crowd.send("visit_other");
        crowd.send("safe_over_search");
        crowd.hearAll();
    };
    lookIn(0);
    EXPECT_EQ(guests().size(), 0u);
    ben.visit(anna.player);
    ben.send("visit_other");
    ben.send("set_person_saygood");
    ben.hearAll();
    const auto time = [&] { return unserialize(guests()[1])["time"].integer(); };
    const auto first = time();
    server.pass(60);
    // The owner reads when they were here last.
    ben.send("visit_other");
    ben.hearAll();
    // The second visit moves the time of the one entry forward, but isn't counted as another
    // visit: the deed stays at 1.
    EXPECT_GE(time(), first + 60);
    EXPECT_EQ(server::times(server.player(ben.player), server::Deed::visited), 1);
    anna.ask("get_safe_over", {{"t", "0"}}, "get_safe_over_resp");
    server.pass(600);
    ben.ask("safe_over_search", {}, "safe_over_search_resp");
    // If newcomers were listed, these 69 could push Ben out of both lists.
    for (int who = 1; who < 70; ++who) lookIn(who);
    const Value helpers =
        unserialize(anna.ask("safe_over_search_list", {}, "safe_over_search_list_resp")["rs"]);
    ASSERT_EQ(helpers.size(), 1u);
    EXPECT_EQ(unserialize(helpers[1])["pid"], Value(ben.player));
    // The town drops by as well, and pushes out nobody.
    const server::Player owner = server.player(anna.player);
    // Enters up to two hospitals that haven't visited yet, with a later time than Ben's. They must
    // not be shown, and Ben's entry has to keep his like.
    owner.database.run(
        "INSERT INTO visit SELECT ?1, player, ?2 FROM hospital WHERE player <> ?1"
        " AND player NOT IN (SELECT visitor FROM visit WHERE owner = ?1) LIMIT 2",
        owner.id, owner.now);
    const Value all = guests();
    ASSERT_EQ(all.size(), 1u);
    EXPECT_EQ(unserialize(all[1])["pid"], Value(ben.player));
    EXPECT_EQ(unserialize(all[1])["like"], Value(true));
}

}  // namespace
