#include <map>
#include <random>
#include <string>
#include <variant>
#include <vector>

#include "data/items.h"
#include "data/patients.h"
#include "server/devices.h"
#include "server/feature.h"
#include "server/gear.h"
#include "server/staff.h"
#include "test_server.h"

namespace {

using namespace server;

// What is worth something.
using Wealth = std::map<std::string, std::int64_t>;
Wealth wealthOf(const Player& player) {
    struct Kind {
        std::string name;
        std::int64_t number;
    };
    Wealth wealth;
    for (const auto& [name, number] :
         player.database.all<Kind>("SELECT key, value FROM record WHERE player = ?1 AND key IN"
                                   " ('hm', 'hg', 'hl', 'h_exp', 'b_card', 'y_card', 'p_card', 'home_cdx')"
                                   " UNION ALL SELECT item, number FROM stock WHERE player = ?1"
                                   " UNION ALL SELECT 'gear', count(*) FROM gear WHERE player = ?1"
                                   " UNION ALL SELECT 'staff', count(*) FROM member WHERE player = ?1"
                                   " UNION ALL SELECT 'devices', count(*) FROM device WHERE player = ?1",
                                   player.id))
        wealth[name] = number;
    return wealth;
}

bool hasGained(const Wealth& before, const Wealth& now) {
    bool more = false;
    for (const auto& [what, number] : now) {
        const auto known = before.find(what);
        const std::int64_t had = known == before.end() ? 0 : known->second;
        if (number < had) return false;  // it was paid for
        more |= number > had;
    }
    return more;
}

// Asks for whatever there is, with fields that mean something to somebody.
class Liar {
    template <class Things>
    const auto& any(const Things& things) {
        return things[random_() % things.size()];
    }

 public:
    explicit Liar(const std::vector<std::string>& players) : players_(players) {
        for (const Feature* feature : allFeatures()) {
            for (const Handler& handler : feature->parts.handlers) {
                if (std::holds_alternative<void (*)(Player&, const Value&)>(handler.handle) &&
                    handler.request != "reset_game")
                    handlers_.push_back(&handler);
            }
        }
        for (const auto& row : vexa_table_item::get_all_data()) numbers_.push_back(row.id);
        for (const auto& row : vexa_table_rune::get_all_data()) numbers_.push_back(row.id);
        for (int number = -2; number < 99; ++number) numbers_.push_back(number % 12);
    }

    const Handler& nextRequest() { return *any(handlers_); }
    Value fieldsOf(std::string_view request) {
        Value fields = Value::table();
        for (const auto& field : TestServer::protocol().c2s.find(request)->fields.fields())
            fields.set(field.name, valueOf(field.name));
        return fields;
    }

 private:
    Value valueOf(const std::string& field) {
        if (field.ends_with("pid")) return any(players_);
        if (field == "m") return any(vexa_table_patient::get_all_data()).disease;
        if (field == "model") return any(vexa_table_patient::get_all_data()).id;
        return std::to_string(any(numbers_));
    }

    std::mt19937 random_{1};
    const std::vector<std::string> players_;
    std::vector<const Handler*> handlers_;
    std::vector<int> numbers_;
};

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
    Liar liar({game.player, stranger.player});
    std::map<std::string_view, int> gains;
    Wealth before = wealthOf(player);
    for (int i = 0; i < requests; ++i) {
        const Handler& handler = liar.nextRequest();
        const std::size_t sent = player.world.sent();
        std::get<void (*)(Player&, const Value&)>(handler.handle)(player, liar.fieldsOf(handler.request));
        player.world.takeBack(sent);
        Wealth now = wealthOf(player);
        gains[handler.request] += hasGained(before, now);
        before = std::move(now);
    }
    // These return what was paid a moment ago.
    for (const auto refund : {"build_upgrade_cancel", "tech_cancel", "build_remove"}) gains.erase(refund);
    for (const auto& [request, times] : gains) EXPECT_LE(times, presents) << request;
    EXPECT_EQ(wealthOf(server.player(stranger.player)), others);
}

}  // namespace
