/*
 * Drives the unions of a town's neighbours through a test server whose clock the tests push
 * forward. The fixture sets up sixty neighbours on a Monday evening and logs in one player, Anna;
 * a test then lets time pass, makes requests, and reads the outcome from the replies or straight
 * from the world's database. Much depends on when somebody asks: live() moves the clock and then
 * sends a request, while server.pass() alone lets the time go by unobserved. The last two tests do
 * without the fixture, since one restarts its server with other settings and the other reads the
 * table of unions.
 */
#include "data/town_unions.h"

#include <algorithm>
#include <set>

#include "data/dirty_words.h"
#include "data/neighbours.h"
#include "server/accounts.h"
#include "server/neighbours.h"
#include "server/transfers.h"
#include "server/union_gifts.h"
#include "server/union_quests.h"
#include "server/union_race.h"
#include "server/welcome.h"
#include "temporary_folder.h"
#include "test_server.h"

namespace {

using namespace server;

// A town whose neighbours have founded their unions, on the Monday evening of a race.
class TownUnions : public testing::Test {
 protected:
    // Midnight UTC at the start of a Monday, in seconds since 1970, plus eighteen hours. The race
    // of that week ends 78 hours later: 18 + 78 = 96 hours, four full days, so at the midnight
    // before Friday. The spans in the race tests are counted from here.
    static constexpr double monday = 1'700'438'400 + 18 * 3600;

    // pass() takes a span and not a moment, so the difference to the server's own clock lands
    // exactly on Monday evening. What give() is handed is added to what the player already has.
    TownUnions() {
        server.pass(monday - server.now);
        anna.logIn();
        anna.give({{Count::level, 40}, {Count::money, 1'000'000}});
    }

    // Static, because it supplies the argument for the member `server`, which is built before the
    // body of the constructor runs.
    static Settings town() {
        Settings settings;
        settings.ground = TestServer::ground();
        settings.kept_hospitals = keptIn(GAME_RESOURCES);
        settings.almanac = std::filesystem::path(GAME_RESOURCES) / "data/almanac.txt";
        settings.neighbours = 60;
        settings.seed = 1;
        return settings;
    }
    // Looks the union up by its name in the table, as the number of a row is not its id in the
    // database. The result is dereferenced at once, so the town must have founded that union
    // already.
    UnionId named(int number) {
        return *server.running.world().database.first<UnionId>("SELECT id FROM players_union WHERE name = ?",
                                                               TownUnionRow::get(number)->name);
    }
    // A minute of the game.
    void live(double seconds) {
        // The whole span passes in one step and is followed by a single request, so two short
        // calls are not the same as one long call: neighbours who come one at a time need several.
        server.pass(seconds);
        anna.ask("refresh_time", {}, "refresh_time_resp");
    }
    std::vector<std::int64_t> medalsInSight() {
        // Takes what has arrived so far out of the way before the question is asked.
        anna.hearAll();
        std::vector<std::int64_t> medals;
        for (const auto& [place, runner] :
             unserialize(anna.ask("get_union_match", {}, "get_union_match_resp")["rt"]))
            medals.push_back(runner["union_info"]["medal"].integer());
        return medals;
    }

    // The order of these two counts: the game is given the server, so the server has to be built
    // first and destroyed last.
    TestServer server{town()};
    TestGame anna{server};
};

TEST_F(TownUnions, TakeWhoeverComes) {
    for (const auto& row : TownUnionRow::all()) {
        const std::string id = std::to_string(named(row.id));
        const bool is_open = row.rules().door == UnionDoor::open;
        // An open union takes her within the request itself. Any other takes an application, and a
        // minute has to pass before she is a member.
        if (is_open) {
            const Value join = {{"type", 2}, {"union_id", id}, {"apply_pid", anna.player}};
            EXPECT_EQ(anna.ask("join_union", join, "join_union_resp")["ret"], Value("1")) << row.name;
        } else {
            EXPECT_EQ(anna.ask("apply_union", {{"union_id", id}}, "apply_union_resp")["ret"], Value("1"));
            live(60);
        }
        const auto home = unionOf(server.player(anna.player));
        ASSERT_TRUE(home) << row.name;
        EXPECT_EQ(std::to_string(home->id), id);
        // She leaves again so that the next union in the table meets a player who has none.
        anna.ask("quit_union", {{"union_id", id}}, "quit_union_resp");
    }
}

// Neighbours take no quest from the board: none hangs there for them alone.
TEST_F(TownUnions, HaveQuestsForThePlayer) {
    constexpr int level = 20;
    // give() adds, so the level is lowered by a negative amount: from 40 to 20 it gives -20.
    anna.give({{Count::level, level - held(server.player(anna.player), Count::level)}});
    enter(server.player(anna.player), named(4));
    const Value board = unserialize(anna.ask("get_union_quest", {}, "get_union_quest_resp")["rt"]);
    EXPECT_EQ(board["quest_list"].size(), 12u);
    for (const auto& [place, quest] : board["quest_list"])
        EXPECT_LE(UnionQuestRow::get(unserialize(quest)["id"].whole())->level, level);
}

TEST_F(TownUnions, MembersLookInSomeTimesADay) {
    const auto seen = [&] {
        // A set keeps equal ages once and in ascending order. More than two entries therefore mean
        // that the members didn't all look in together, and the first and last entry are the least
        // and the greatest age.
        std::set<std::int64_t> ages;
        const Value request = {{"union_id", std::to_string(named(1))}};
        for (const auto& [id, member] :
             unserialize(anna.ask("get_union_member_list", request, "get_union_member_list_resp")["rt"]))
            ages.insert(member["login_last_time"].integer());
        return ages;
    };
    const auto now = seen();
    EXPECT_GT(now.size(), 2u);
    EXPECT_GE(*now.begin(), 0);
    // The field holds the seconds since the last visit and not a moment, so a whole day is the
    // bound.
    EXPECT_LT(*now.rbegin(), seconds_a_day);
    live(3600);
    EXPECT_NE(seen(), now);
}

TEST_F(TownUnions, RunAgainstWhoeverPlaysAlone) {
    const Value info = {{"name", "Me"}, {"des", ""}, {"type", 3},    {"level_limit", 1},
                        {"lang", 1},    {"icon", 3}, {"icon_bg", 4}, {"icon_color", 2}};
    anna.ask("create_union", {{"info", serialize(info)}}, "create_union_resp");
    live(60);
    EXPECT_EQ(medalsInSight().size(), 5u);
    // Three days after Monday 18:01 it is Thursday 18:01, about six hours before the race ends, so
    // these are medals from a race that still runs.
    live(3 * seconds_a_day);
    const auto medals = medalsInSight();
    // Stops here if a runner is missing, because the lines below read places up to 4. The places
    // go down from the most medals to the fewest.
    ASSERT_EQ(medals.size(), 5u);
    // One player wins up to 4800, so all of them can be beaten, and none is there for show.
    EXPECT_LT(medals[0], 4800);
    EXPECT_GT(medals[3], 1000);
    EXPECT_EQ(medals[4], 0);
    // This day leads past the end of the race. The leader may only have gained since Thursday
    // evening, and by now the first union's purse has to hold gems.
    live(seconds_a_day);
    EXPECT_GE(medalsInSight()[0], medals[0]) << "what they win in the last hours counts";
    EXPECT_GT(purseOf(server.running.world(), named(1)).gems, 0);
}

// Their card names all quests that have brought them their points, not those of this week.
TEST_F(TownUnions, MembersKeepWhatTheyHaveDone) {
    const Value request = {{"pid", std::to_string(membersOf(server.running.world(), named(1)).front())}};
    const auto done = [&] {
        const Value card = anna.ask("get_other_player_info", request, "get_other_player_info_resp");
        return unserialize(card["rt"])["union_q_num"].integer();
    };
    live(3 * seconds_a_day);
    const auto in_one_race = done();
    EXPECT_GT(in_one_race, 0);
    // Three and four days make a week, so it is Monday evening again with the next race on. A
    // count that began anew with each race would have dropped here.
    live(4 * seconds_a_day);
    EXPECT_GT(done(), in_one_race) << "the next one has begun";
}

TEST_F(TownUnions, PassPatientsOn) {
    putUpGrown(server.player(anna.player), 30);
    enter(server.player(anna.player), named(1));
    // Goes through the messages that have arrived and keeps to chat lines about a transfer. Other
    // messages become an empty Value, which has no transfer_id and so is passed over.
    const auto isSaid = [&](const auto& is) {
        for (const auto& [name, fields] : anna.hearAll()) {
            const Value line = name == "dispatch_msg" ? unserialize(fields["msg"]) : Value();
            if (line["transfer_id"].exists() && is(line)) return true;
        }
        return false;
    };
    live(5 * 3600);
    server.pass(60);
    anna.send("refresh_time");
    anna.ask("transfer_patient_send", {{"model_id", 300100}}, "transfer_patient_info_resp");
    anna.hearAll();
    server.pass(200);
    anna.send("refresh_time");
    // A transfer line with `delete` takes an offer back off the list, which is how the test knows
    // that a neighbour has accepted her patient.
    EXPECT_TRUE(isSaid([&](const Value& line) { return line["delete"].exists(); })) << "they take hers";
    bool have_offered = false;
    // Listens once an hour for up to a day and stops at the first new offer she could cure, so
    // that the check of the sender below happens in the same moment as the offer.
    for (int hour = 0; hour < 24 && !have_offered; ++hour) {
        server.pass(3600);
        anna.send("refresh_time");
        have_offered = isSaid([&](const Value& line) {
            return !line["delete"].exists() && canCure(server.player(anna.player), line["model_id"].whole());
        });
    }
    // Without an offer there would be no last entry in offersIn() to look at.
    ASSERT_TRUE(have_offered);
    const Player sender =
        server.player(std::to_string(offersIn(server.running.world(), named(1)).back().sender));
    EXPECT_LT(sender.now - lastSeen(sender), 60) << "whoever offers a patient is there";
}

TEST_F(TownUnions, KeepAFounderCompany) {
    const Value info = {{"name", "Me"}, {"des", ""}, {"type", 1},    {"level_limit", 1},
                        {"lang", 1},    {"icon", 3}, {"icon_bg", 4}, {"icon_color", 2}};
    anna.ask("create_union", {{"info", serialize(info)}}, "create_union_resp");
    const UnionId home = unionOf(server.player(anna.player))->id;
    const auto members = [&] { return membersOf(server.running.world(), home).size(); };
    // Starting with the founder alone, ten minutes bring one neighbour, ten more bring nobody, and
    // a day brings the second: 2, 2, 3 members.
    for (const std::size_t expected : {2, 2, 3}) {
        live(expected == 3 ? seconds_a_day : 600);
        EXPECT_EQ(members(), expected);
    }
    // They don't keep what isn't theirs.
    anna.ask("quit_union", {}, "quit_union_resp");
    // Each round is one minute with one request, and after three of them the last neighbour has
    // gone as well.
    for (int day = 0; day < 3; ++day) live(60);
    EXPECT_EQ(members(), 0u);
}

// The host has taken it out of the almanac.
TEST_F(TownUnions, RunNoFasterInARaceThatEndsEarly) {
    World& world = server.running.world();
    const auto medals = [&] {
        return *world.database.first<std::int64_t>("SELECT sum(medals) FROM union_runner");
    };
    while (!presentRace(world) || !presentRace(world)->runs) live(3600);
    live(30 * 3600);
    ASSERT_TRUE(presentRace(world)->runs);
    const auto before = medals();
    // With an empty almanac the race is over at the next look. The sum over all runners must stay
    // as it was, or the neighbours would have hurried to their final result in these five minutes.
    world.almanac = Almanac();
    live(300);
    ASSERT_FALSE(presentRace(world)->runs);
    EXPECT_EQ(medals(), before);
}

TEST_F(TownUnions, KeepCompanyWhereTheOthersHaveStoppedPlaying) {
    World& world = server.running.world();
    const UnionId home = *foundUnion(server.player(anna.player), "Old friends", {}, {}, 1);
    for (int friends = 0; friends < 6; ++friends) {
        const Player gone(world, newPlayer(world));
        enter(gone, home);
        // Their last visit is written directly, 31 days back, because the test can't let them play
        // and then wait without the founder waiting too.
        world.database.run("INSERT INTO last_seen VALUES (?, ?, 0)", gone.id, world.now - 31 * seconds_a_day);
    }
    live(600);
    // Founder and six absent friends make seven, and one neighbour makes eight. Those who have
    // stopped neither leave nor count as company.
    EXPECT_EQ(membersOf(world, home).size(), 8u);
}

TEST_F(TownUnions, LeaveThoseWhoHaveStoppedPlayingForAFounder) {
    World& world = server.running.world();
    TestGame ben(server), carl(server);
    ben.logIn("another guest's long id"), carl.logIn("a third guest's long id");
    const UnionId old[] = {*foundUnion(server.player(ben.player), "Old friends", {}, {}, 1),
                           *foundUnion(server.player(carl.player), "Older friends", {}, {}, 1)};
    // Shares all neighbours out between the two old unions by odd and even id, so that none is
    // free when the third union is founded.
    for (const PlayerId id : neighbours(world)) enter({world, id}, old[id % 2]);
    const UnionId home = *foundUnion(server.player(anna.player), "New friends", {}, {}, 1);
    live(600);
    EXPECT_EQ(membersOf(world, home).size(), 1u) << "they are with somebody";
    ben.socket.close(), carl.socket.close();
    // After 31 days without Ben and Carl, their unions no longer hold the neighbours back, and one
    // of them changes over to Anna: 1 + 1 = 2.
    live(31 * seconds_a_day);
    EXPECT_EQ(membersOf(world, home).size(), 2u);
}

TEST_F(TownUnions, WinNothingForWhomTheyJoinTooLate) {
    const Value info = {{"name", "Me"}, {"des", ""}, {"type", 1},    {"level_limit", 1},
                        {"lang", 1},    {"icon", 3}, {"icon_bg", 4}, {"icon_color", 2}};
    anna.ask("create_union", {{"info", serialize(info)}}, "create_union_resp");
    // One comes in the last minutes of the race, and one after it.
    live(78 * 3600 - 600);
    live(seconds_a_day);
    auto& world = server.running.world();
    const UnionId home = unionOf(server.player(anna.player))->id;
    ASSERT_EQ(membersOf(world, home).size(), 3u);
    // Neither may bring medals along, nor win in ten minutes what takes days.
    EXPECT_EQ(medalsOf(world, home), 0);
}

// A neighbour leads until somebody looks, also while the race ends: all that it has won counts by then.
TEST_F(TownUnions, WinNothingMoreAfterTheRace) {
    const Value info = {{"name", "Me"}, {"des", ""}, {"type", 1},    {"level_limit", 1},
                        {"lang", 1},    {"icon", 3}, {"icon_bg", 4}, {"icon_color", 2}};
    anna.ask("create_union", {{"info", serialize(info)}}, "create_union_resp");
    live(600);
    auto& world = server.running.world();
    const UnionId home = unionOf(server.player(anna.player))->id;
    TestGame ben(server);
    ben.logIn("the long id of Ben");
    enter(server.player(ben.player), home);
    ben.socket.close();
    // With Anna gone and Ben offline, the neighbour who came in the first ten minutes is left to
    // lead.
    anna.ask("quit_union", {}, "quit_union_resp");
    anna.socket.close();
    // Only the clock moves, with no request, from Monday to Friday evening and so beyond the end
    // of the race.
    server.pass(4 * seconds_a_day);
    const auto medals = medalsOf(world, home);
    EXPECT_GT(medals, 0);
    ben.connect();
    ben.logIn("the long id of Ben");
    EXPECT_EQ(unionOf(server.player(ben.player))->title, UnionTitle::leader);
    // Ben's return makes him leader, but a change of leader after the race must not settle the
    // medals a second time.
    EXPECT_EQ(medalsOf(world, home), medals);
}

// From one weekend to the next, the computer sleeps with its game open.
TEST_F(TownUnions, RaceAlsoMeanwhile) {
    // A single step over the rest of this race and the whole of the next one, to the Saturday of
    // the following week, without any request in between.
    server.pass(12 * seconds_a_day);
    EXPECT_GT(medalsOf(server.running.world(), named(4)), 0);
}

// The town speaks into a silence, and answers whoever has nobody else.
TEST_F(TownUnions, TalkToWhoeverIsAlone) {
    const auto heard = [&] {
        std::vector<int> words;
        anna.hearAll();
        for (const auto& [place, line] :
             unserialize(anna.ask("latest_world", {}, "response_latest_world")["list"]))
            words.push_back(unserialize(line["info"])["words"].whole());
        return words;
    };
    const auto say = [](TestGame& game) {
        game.send("chat_send_world", {{"msg", serialize({{"tp", 10}, {"msg", "Hello"}})}});
    };
    // Writes the player's row in `played` directly. It replaces a row that is there already, so it
    // can be called at any time.
    const auto letSpeak = [&](const TestGame& game) {
        server.player(game.player)
            .database.run("INSERT OR REPLACE INTO played VALUES (?, 5, 0)", game.player);
    };
    letSpeak(anna);
    const std::size_t first = heard().size();
    EXPECT_EQ(first, 3u);
    say(anna);
    live(30);
    // Her own line and one answer: 3 + 2 = 5. After another minute it is still 5.
    ASSERT_EQ(heard().size(), first + 2);
    EXPECT_GE(heard().back(), 690245);
    live(60);
    EXPECT_EQ(heard().size(), first + 2) << "one answer is enough";

    TestGame ben(server);
    ben.logIn("the long id of Ben");
    ben.give({{Count::level, 4}});
    const auto look = [&] { ben.ask("refresh_time", {}, "refresh_time_resp"); };
    look();
    EXPECT_EQ(heard().size(), first + 2) << "somebody who only looks in";
    letSpeak(ben);
    // The second look shows that the greeting isn't repeated: 5 + 1 = 6 lines.
    for (int minute = 0; minute < 2; ++minute) look();
    ASSERT_EQ(heard().size(), first + 3) << "who is new is greeted once";
    EXPECT_GE(heard().back(), 690248);
    ben.ask("reset_game", {}, "reset_game_resp");
    ben.give({{Count::level, 4}});
    look();
    EXPECT_EQ(heard().size(), first + 3) << "who starts over again and again is no news";
    say(ben);
    live(3 * 3600);
    // Only Ben's own line is added, 6 + 1 = 7. With two people in the chat, the town leaves the
    // answer to them even after three hours.
    EXPECT_EQ(heard().size(), first + 4) << "people have each other";
}

TEST_F(TownUnions, NeverHaveFullMailboxes) {
    enter(server.player(anna.player), named(1));
    const std::string neighbour = std::to_string(membersOf(server.running.world(), named(1)).front());
    // No time passes and nobody reads between the letters, so a limit on unread mail would show as
    // another `ret`.
    for (int letter = 1; letter <= 25; ++letter)
        EXPECT_EQ(anna.ask("reply_msg", {{"m_id", neighbour}, {"msg", "Hello"}}, "reply_msg_resp")["ret"],
                  Value("1"))
            << letter;
}

TEST_F(TownUnions, MakeRoomForPlayers) {
    const UnionId home = named(1);
    const auto before = membersOf(server.running.world(), home).size();
    std::vector<std::unique_ptr<TestGame>> games;
    // One player more than can get in, as one place stays with a neighbour. The last call
    // therefore finds the union full, and its result is left aside.
    for (std::size_t number = 0; number < most_union_members; ++number) {
        games.push_back(std::make_unique<TestGame>(server));
        games.back()->logIn("a long id of number " + std::to_string(number));
        enter(server.player(games.back()->player), home);
    }
    // With a single neighbour at the start, none would have had to make room and the count of one
    // below would prove nothing.
    EXPECT_GT(before, 1u);
    const auto members = membersOf(server.running.world(), home);
    EXPECT_EQ(members.size(), static_cast<std::size_t>(most_union_members));
    // Whoever brings thirty hospitals doesn't get the key.
    const auto isOfTheTown = [&](PlayerId id) { return isNeighbour({server.running.world(), id}); };
    EXPECT_EQ(std::ranges::count_if(members, isOfTheTown), 1);
    EXPECT_TRUE(isOfTheTown(members.front()));
    // Nor do they keep the door shut when none of them comes again.
    games.clear();
    // One day of absence doesn't cost these new members their place, but three days do.
    live(seconds_a_day);
    EXPECT_EQ(enter(server.player(anna.player), home), Joining::full);
    live(2 * seconds_a_day);
    EXPECT_EQ(enter(server.player(anna.player), home), Joining::done);
    // And whoever plays there when the others have stopped is in company.
    live(30 * seconds_a_day);
    const auto now = membersOf(server.running.world(), home);
    EXPECT_EQ(std::ranges::count_if(now, isOfTheTown), static_cast<std::ptrdiff_t>(before));
    // The neighbours are back in their old number, yet stop one short of the limit, so that a
    // player can still come in.
    EXPECT_EQ(now.size(), most_union_members - 1u);
}

TEST_F(TownUnions, LeaveAPlaceOpenWhenTheyComeBack) {
    World& world = server.running.world();
    const UnionId home = named(1);
    // Starts at 1, which leaves one place to the neighbour who stays: together they fill the
    // union, as the next check needs.
    for (int number = 1; number < most_union_members; ++number) {
        const Player player(world, newPlayer(world));
        enter(player, home);
        // They have all been here for long.
        world.database.run("UPDATE union_member SET joined = joined - ? WHERE player = ?", 60 * seconds_a_day,
                           player.id);
        const int days_away = number == 1 ? 26 : 0;
        world.database.run("INSERT INTO last_seen VALUES (?, ?, 0)", player.id,
                           world.now - days_away * seconds_a_day);
    }
    ASSERT_EQ(enter(server.player(anna.player), home), Joining::full);
    // The first player has now been away for 26 + 7 = 33 days and the others for 7. Neighbours may
    // come back for the one who has stopped, but not into the last free place.
    server.pass(7 * seconds_a_day);
    EXPECT_EQ(membersOf(world, home).size(), most_union_members - 1u);
}

// Where the host has the neighbours move out, whoever stays decides who comes in.
TEST(TownUnion, BelongsToThePlayersWhomItsNeighboursLeave) {
    const TemporaryFolder folder;
    Settings settings;
    settings.data = folder.path;
    settings.ground = TestServer::ground();
    settings.kept_hospitals = keptIn(GAME_RESOURCES);
    settings.neighbours = 6;
    UnionId home{};
    {
        TestServer server(settings);
        TestGame anna(server);
        anna.logIn();
        home = unionOf({server.running.world(), *neighbour(server.running.world(), 6)})->id;
        EXPECT_EQ(enter(server.player(anna.player), home), Joining::done);
    }
    settings.neighbours = 0;
    TestServer server(settings);
    TestGame ben(server);
    ben.logIn("another guest's long id");
    ben.give({{Count::level, 40}});
    const Value request = {{"union_id", std::to_string(home)}};
    EXPECT_EQ(ben.ask("apply_union", request, "apply_union_resp")["ret"], Value("1"));
    server.pass(60);
    ben.ask("refresh_time", {}, "refresh_time_resp");
    // The application was accepted, but a minute later nobody has let Ben in: with neighbours in
    // the union that minute would have been enough, while now it is up to Anna.
    EXPECT_FALSE(unionOf(server.player(ben.player)));
}

TEST(TownUnionTable, IsWhatPlayersCouldHaveFounded) {
    TestServer::protocol();
    // One set for all unions, so that insert() also fails when a neighbour is listed in two of
    // them.
    std::set<int> members;
    for (const auto& row : TownUnionRow::all()) {
        EXPECT_TRUE(isUnionName(row.name) && row.rules().isValid() && row.badge().exists()) << row.name;
        EXPECT_FALSE(filterDirtyWords(row.description).found || filterDirtyWords(row.notice).found)
            << row.name;
        for (const int member : row.members) {
            EXPECT_TRUE(members.insert(member).second) << row.name;
            EXPECT_GE(NeighbourRow::get(member)->level, row.rules().fromLevel()) << row.name;
        }
    }
}

}  // namespace
