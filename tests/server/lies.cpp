#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <deque>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "data/device_types.h"
#include "data/items.h"
#include "data/possessions.h"
#include "data/rooms.h"
#include "liar.h"
#include "log_lines.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/rooms.h"
#include "temporary_folder.h"
#include "wealth.h"
#include "witness.h"

namespace {

using namespace server;

constexpr int flu = 200006;

// All in one second: somebody who owns nothing gets the presents of the day, and that was it.
TEST(Lies, MakeNobodyRich) {
    constexpr int requests = 20'000, presents = 5;
    TestServer server;
    TestGame game(server), stranger(server);
    game.logIn();
    stranger.logIn("the long id of somebody else");
    game.give({{Count::level, 29}, {Count::money, -40000}, {Count::gems, -50}, {item(11000), 1}});
    stranger.give({{Count::money, 1'000'000}, {item(452), 3}, {item(63104), 1}, {device(418), 1}});
    server.pass(86400);

    Player player = server.player(game.player);
    const Wealth others = wealthOf(server.player(stranger.player));
    Liar liar(1);
    std::map<std::string_view, int> gains;
    Wealth before = wealthOf(player);
    for (int i = 0; i < requests; ++i) {
        if (i % 100 == 0) liar.look({player, server.player(stranger.player)});
        const auto [name, fields] = liar.next();
        if (name == "reset_game") continue;
        const std::size_t sent = player.world.sent();
        std::get<void (*)(Player&, const Value&)>(handlerOf(name).handle)(player, fields);
        player.world.takeBack(sent);
        Wealth now = wealthOf(player);
        gains[name] += hasGained(before, now);
        before = std::move(now);
    }
    // These return what was paid a moment ago.
    for (const auto refund : {"build_upgrade_cancel", "tech_cancel", "build_remove"}) gains.erase(refund);
    for (const auto& [request, times] : gains) EXPECT_LE(times, presents) << request;
    EXPECT_EQ(wealthOf(server.player(stranger.player)), others);
}

// What an honest player has by now: rooms with somebody in each, and a bag full of everything.
class Founder {
 public:
    Founder(TestServer& server, Liar& liar) : server_(server), liar_(liar), game_(server) {}

    void settle(const std::string& id) {
        game_.logIn(id);
        game_.give({{Count::level, 29}, {Count::money, 5'000'000}, {Count::gems, 50'000}});
        for (const auto& [room, kind] : {std::pair(99, 21000), {100, 11000}, {200, 21000}})
            work(build(room), hire(kind));
        build(study_room);
        hire(11001);
        game_.give(everything());
    }
    void give(const std::vector<Change>& changes) { game_.give(changes); }
    void takeAll() {
        const Player player = server_.player(game_.player);
        give({{Count::money, -held(player, Count::money)}, {Count::gems, -held(player, Count::gems)}});
    }

 private:
    std::string build(int type) {
        constexpr int rows = 16, between = 3, first = 14;
        for (int place = 0; place < rows * rows; ++place) {
            const Value wish = {{"tp", std::to_string(type)},
                                {"x", std::to_string(first + place / rows * between)},
                                {"y", std::to_string(first + place % rows * between)},
                                {"dr", "f"}};
            server_.pass(0.05);
            const std::string id = game_.ask("build_create", wish, "build_create_resp")["id"].text();
            if (id == "-1") continue;
            server_.pass(vexa_table_build::get_data(type)->build_cd + 1);
            return id;
        }
        ADD_FAILURE() << "there is no place for a room " << type;
        return {};
    }
    std::string hire(int kind) {
        game_.give({{item(kind), 1}});
        return game_.wait("get_recruit_resp")["id"].text();
    }
    void work(const std::string& room, const std::string& member) {
        game_.send("member_place_update", {{"mem_id", member}, {"room_id", room}});
        liar_.remember({"reception_done", {{"mem_id", member}, {"bid", room}, {"m", flu}}});
        for (const char* action : {"c", "s"})
            liar_.remember({"role_event",
                            {{"action", action}, {"t", "p"}, {"t_id", member}, {"bid", room}, {"m", flu}}});
    }
    std::vector<Change> everything() {
        std::vector<Change> all = {{device(statue_device), 1}};
        for (const auto& rune : vexa_table_rune::get_all_data()) all.push_back({item(rune.id), 3});
        for (const auto& row : vexa_table_item::get_all_data()) {
            if (countOf(row.id) && row.id != experience_item) all.push_back({item(row.id), 5});
        }
        for (int box = 1; box <= stage_boxes; ++box) all.push_back({item(stageBox(box)), 1});
        for (int i = 0; i < 5; ++i) all.push_back({item(liar_.any(vexa_table_equip::get_all_data()).id), 1});
        return all;
    }

    TestServer& server_;
    Liar& liar_;
    TestGame game_;
};

// All that ever brings something without being paid for in the same moment, and how often in a day.
constexpr struct {
    std::string_view request;
    int a_day;
} presents[] = {
    // Found, won or given.
    {"claim_baits", 1},
    {"create_idle", 1},
    {"daily_login_reward", 30},
    {"equip_drop", 5},
    {"item_grant", 300},
    {"inspection_reward", 8},
    {"start_gamble", 10},
    {"get_gamble_reward", 10},
    {"get_sys_reward", 20},
    {"strategy_remove", 1},
    // Earned.
    {"daily_quest_reward", 6},
    {"get_questsystem_reward", 50},
    {"get_target_reward", 20},
    {"urgent_help_reward", 9},
    {"car_trip_report", 50},
    {"reception_done", 500},
    {"role_event", 500},
    {"safe_over_search", 100},
    // Paid before.
    {"tech_cancel", 5},
    {"build_upgrade_cancel", 5},
};

int mostPresents(std::string_view request) {
    const auto* const found =
        std::ranges::find_if(presents, [&](const auto& present) { return present.request == request; });
    return found == std::end(presents) ? 0 : found->a_day;
}

// What one player does to another.
bool mayTouch(std::string_view request, const std::string& table) {
    if (request == "set_person_saygood") return table == "deed" || table.starts_with("achievement");
    // It begins to fill when somebody first looks at it.
    return request == "get_target_filled" && table == "safe";
}

// Nothing stands where something else does.
void expectOrder(const Player& player) {
    std::set<std::pair<int, int>> taken;
    const auto stand = [&](TileRect footprint) {
        for (const Tile tile : footprint) EXPECT_TRUE(taken.emplace(tile.x, tile.y).second);
    };
    for (const Room& room : roomsOf(player)) {
        if (!room.stored) stand(room.footprint());
    }
    for (const Device& device : devicesOf(player)) {
        if (!device.stored) stand(device.footprint());
    }
}

// Four players who lie to a server, hour after hour.
class Evening {
 public:
    Evening(const std::filesystem::path& folder, double date, Liar& liar, const std::vector<std::string>& ids)
        : server_(folder), liar_(liar) {
        server_.pass(date - server_.now);
        for (const std::string& id : ids) enter(liars_.emplace_back(TestGame(server_), id));
    }

    void lie() {
        constexpr double pauses[] = {0.1, 0.1, 0.1, 0.1, 1, 1, 60, 600, 7200};
        server_.pass(liar_.any(pauses));
        if (told_++ % 50 == 0) look();
        Somebody& somebody = liars_[told_ % liars_.size()];
        if (somebody.game.closed()) enter(somebody);
        const Liar::Request request = liar_.next();
        if (request.name == "reset_game") return startOver(liars_[2]);
        SCOPED_TRACE(std::string(request.name) + " " + serialize(request.fields));
        // What has brought something once, anybody would tell again.
        for (int times = 12; times > 0 && tell(somebody, request); --times) server_.pass(0.05);
    }

    double date() const { return server_.now; }
    // What everybody has, after a new start of the game.
    std::map<std::string, Wealth> inventory() {
        std::map<std::string, Wealth> all;
        for (Somebody& somebody : liars_) {
            enter(somebody);
            expectOrder(playerOf(somebody));
            all[somebody.id] = wealthOf(playerOf(somebody));
        }
        return all;
    }

 private:
    struct Somebody {
        TestGame game;
        std::string id;
        // What the game knows of the record, as it was told bit by bit.
        std::map<std::string, Value> known = {};
        std::map<std::string_view, int> presents = {};
        std::int64_t day = 0;
    };

    Player playerOf(const Somebody& somebody) { return server_.player(somebody.game.player); }

    void look() {
        std::vector<Player> all;
        for (const Somebody& somebody : liars_) all.push_back(playerOf(somebody));
        liar_.look(all);
    }

    // Who has little to lose.
    void startOver(Somebody& somebody) {
        somebody.game.ask("reset_game", Value::table(), "reset_game_resp");
        somebody.known.clear();
        enter(somebody);
    }

    // Connects anew: everything is as the game knows it.
    void enter(Somebody& somebody) {
        somebody.game.connect();
        somebody.game.logIn(somebody.id);
        const auto before = std::exchange(somebody.known, {});
        somebody.game.send("home_main", {{"hr", 1}});
        listen(somebody);
        for (const auto& [key, value] : before) {
            const auto what = hospitalKey(key);
            if (what == HospitalKey::logins || what == HospitalKey::name) continue;
            EXPECT_EQ(somebody.known[key].text(), value.text()) << key;
        }
    }
    void listen(Somebody& somebody) {
        for (const auto& [name, fields] : somebody.game.hearAll()) {
            if (name != "home_main_info") continue;
            for (const auto& [key, value] : unserialize(fields["rt"])) {
                if (hospitalKey(key.bytes())) somebody.known[key.text()] = value;
            }
        }
    }

    // True when it has brought something for nothing.
    bool tell(Somebody& somebody, const Liar::Request& request) {
        const Player before = playerOf(somebody);
        const Wealth had = wealthOf(before);
        Witness::writes(before.database);
        const std::clock_t begun = std::clock();
        somebody.game.send(request.name, request.fields);
        listen(somebody);
        EXPECT_LT(std::clock() - begun, CLOCKS_PER_SEC) << "somebody else waits for too long";

        bool changed = false;
        for (const auto& [table, owner] : Witness::writes(before.database)) {
            changed |= owner == before.id;
            EXPECT_TRUE(owner == before.id || mayTouch(request.name, table)) << table;
        }
        if (!changed) return false;
        liar_.remember(request);
        if (liar_.chance(20)) enter(somebody);
        const bool gained = hasGained(had, wealthOf(before));
        if (std::exchange(somebody.day, before.today()) != before.today()) somebody.presents.clear();
        EXPECT_LE(somebody.presents[request.name] += gained, mostPresents(request.name));
        return gained;
    }

    TestServer server_;
    Liar& liar_;
    std::deque<Somebody> liars_;
    std::size_t told_ = 0;
};

// Whoever tells them: somebody rich, somebody without a coin, somebody new, and somebody who has played long.
// FUZZ_RUNS=1000000 FUZZ_SEED=2 tells others, and more of them.
TEST(Lies, ChangeNothingThatTheyShouldNot) {
    const char *const other_seed = std::getenv("FUZZ_SEED"), *const other_runs = std::getenv("FUZZ_RUNS");
    const int runs = other_runs ? std::atoi(other_runs) : 3000;
    Liar liar(other_seed ? static_cast<unsigned>(std::atoi(other_seed)) : 1);
    const std::vector<std::string> ids = {"the id of somebody rich", "the id of somebody poor",
                                          "the id of somebody new", "the id of somebody advanced"};
    const TemporaryFolder start;
    {
        TestServer server(start.path);
        Founder(server, liar).settle(ids[0]);
        Founder poor(server, liar), advanced(server, liar);
        poor.settle(ids[1]);
        poor.takeAll();
        advanced.settle(ids[3]);
        advanced.give({{Count::level, 40}, {Count::money, 50'000'000}});
    }
    const Witness witness(start.path);
    const ErrorLines errors;
    constexpr int in_an_evening = 1500;
    constexpr double first_day = 1'700'100'000;
    for (int run = 0; run < runs && !testing::Test::HasFailure(); run += in_an_evening) {
        const TemporaryFolder folder;
        std::filesystem::copy(start.path, folder.path);
        std::map<std::string, Wealth> left;
        double date = first_day;
        {
            Evening evening(folder.path, date, liar, ids);
            for (int i = 0; i < in_an_evening; ++i) evening.lie();
            left = evening.inventory();
            date = evening.date();
        }
        EXPECT_EQ(Evening(folder.path, date, liar, ids).inventory(), left)
            << "after a new start of the server";
    }
    for (const auto& line : errors) EXPECT_EQ(line.find("failed"), std::string::npos) << line;
}

}  // namespace
