// The wheel of fortune: sixteen prizes, a free turn each day, and gems or tickets for more.
#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "data/draw.h"
#include "data/items.h"
#include "data/new_functions.h"
#include "data/shops.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"

namespace server {
namespace {

using Prize = WheelPrizeRow;

// How many prizes of each tier are on the board.
constexpr std::array on_board = {0, 6, 5, 3, 1, 1};
// Counts tiers 4 and 5 alike: each has one cell among the 6 + 5 + 3 + 1 + 1 = 16.
constexpr int jackpot_tier = 4;

struct Wheel {
    std::string board;  // the prizes, by their cells
    // Won and not yet claimed: 0 for none.
    int prize = 0;
    // The board has been played on, and may be dealt anew.
    bool used = false;
};

void keep(const Player& player, const Wheel& wheel) {
    // The values go in by position, so they must match the columns left once day and turns are
    // dropped: player, board, prize, used.
    player.database.run("INSERT OR REPLACE INTO wheel VALUES (?, ?, ?, ?)", player.id, wheel.board,
                        wheel.prize, wheel.used);
}

std::string deal(const Player& player) {
    std::vector<int> board;
    // The index of on_board is the tier: tier 0 gets no cell, tier 1 gets six. Each tier needs at
    // least as many rows as cells, or the draw below runs out of prizes.
    for (std::size_t tier = 0; tier < on_board.size(); ++tier) {
        std::vector<int> prizes;
        for (const Prize& prize : Prize::all()) {
            if (prize.type == static_cast<int>(tier)) prizes.push_back(prize.id);
        }
        for (int i = 0; i < on_board[tier]; ++i) {
            const auto place =
                prizes.begin() + player.world.random.between(0, static_cast<int>(prizes.size()) - 1);
            // Any position from front to end may come up, which mixes the tiers. With 6 prizes
            // placed, the next goes to one of the positions 0 to 6.
            board.insert(board.begin() + player.world.random.between(0, static_cast<int>(board.size())),
                         *place);
            // A prize that was drawn leaves the pool, so no board has it twice. The insertion
            // comes first because it still reads through this iterator.
            prizes.erase(place);
        }
    }
    return serialize(Value::list({board.begin(), board.end()}));
}

// False when only a newer game knows what there is to win.
bool isKnown(const Wheel& wheel) {
    // chanceOf and claim dereference what Prize::get finds without a check, so the ids are looked
    // up here first. A prize of 0 needs no row.
    const Value board = unserialize(wheel.board);
    return (!wheel.prize || Prize::get(wheel.prize)) &&
           std::ranges::all_of(board, [](const auto& cell) { return Prize::get(cell.value.whole()); });
}

Wheel wheelOf(const Player& player) {
    auto wheel =
        player.database.first<Wheel>("SELECT board, prize, used FROM wheel WHERE player = ?", player.id);
    // A first visit and a board that isKnown turns down both end here: a new board is stored,
    // unused and with no prize waiting. So even a plain question may write to the database.
    if (!wheel || !isKnown(*wheel)) keep(player, *(wheel = Wheel{.board = deal(player)}));
    return *wheel;
}

int spinsToday(const Player& player) {
    return static_cast<int>(timesToday(player, Deed::wheel_turned));
}

void sendWheel(Player& player, const Value&) {
    const Wheel wheel = wheelOf(player);
    player.send("get_gamble_info_resp", {{"rs", wheel.board},
                                         {"action", "1"},
                                         {"reflash", wheel.used},
                                         {"num", spinsToday(player) == 0},
                                         {"goldnum", inOddNumbers(spinsToday(player))}});
}

void sendState(Player& player, const Value&) {
    player.send("get_gamble_state_resp", {{"reflash", wheelOf(player).used},
                                          {"num", spinsToday(player) == 0},
                                          {"goldnum", spinsToday(player)}});
}

void dealAnew(Player& player, const Value&) {
    Wheel wheel = wheelOf(player);
    // A fresh board can't be exchanged for another, nor one whose prize still waits. The answer
    // carries the board either way.
    const bool done = wheel.used && !wheel.prize;
    if (done) {
        wheel.board = deal(player);
        wheel.used = false;
        keep(player, wheel);
    }
    player.send("set_gamble_info_resp", {{"result", done}, {"lst", wheel.board}});
}

// The game makes the token of its claim from it. What was won is kept here: nobody has to read that.
void sendSeed(Player& player, const Value&) {
    player.send("get_gamble_random_seed_resp", {{"rs", player.world.random.between(1, 999'999)}});
}

// --- A turn. What is won waits until the wheel stands still on the screen.

int chanceOf(const Value::Entry& cell) {
    return Prize::get(cell.value.whole())->chance();
}

int stopAt(const Player& player, const Value& board) {
    int all = 0;
    for (const auto& cell : board) all += chanceOf(cell);
    // Cells are weighted by their chances: with 5, 3 and 2 the number drawn lies between 1 and 10.
    // The key of the row found is the cell.
    return drawRow(board, player.world.random.between(1, all), chanceOf)->key.whole();
}

void claim(const Player& player, Wheel& wheel) {
    // The prize is taken out and the row stored before anything is given, so a second claim finds
    // 0. The caller's wheel changes too, which lets spin go on with it.
    const Prize& prize = *Prize::get(std::exchange(wheel.prize, 0));
    keep(player, wheel);
    const Reason reason = prize.reward_type == gem_item ? Reason::wheel_gems : Reason::wheel_money;
    exchange(player, {{item(prize.reward_type), prize.num}}, reason);
}

bool payTurn(const Player& player, bool with_ticket) {
    if (with_ticket) return exchange(player, {{Count::spin_tickets, -1}}, Reason::wheel_spin);
    // The price depends on the turns counted so far, so it is worked out before this one is added.
    // After two such turns the next costs spinPrice(2), however many tickets were used in between.
    if (!pay(player, {0, spinPrice(spinsToday(player))}, Reason::wheel_spin)) return false;
    did(player, Deed::wheel_turned);
    return true;
}

void spin(Player& player, const Value& request) {
    constexpr int ticket = 1;
    Wheel wheel = wheelOf(player);
    // A game that was closed meanwhile has never asked for it.
    if (wheel.prize) claim(player, wheel);
    // The level comes first: whoever is below it is turned away before payTurn takes anything.
    if (held(player, Count::level) < levelOf(NewFunction::lucky_wheel) ||
        !payTurn(player, request["action_type"].integer() == ticket))
        return player.send("start_gamble_resp", {{"ret", "-1"}});
    Value board = unserialize(wheel.board);
    const int cell = stopAt(player, board);
    // The prize is read before its cell is overwritten with Prize::won. isKnown and chanceOf look
    // that id up like the others, so it needs a row of its own.
    wheel.prize = board[cell].whole();
    wheel.used = true;
    board.set(cell, Prize::won);
    wheel.board = serialize(board);
    keep(player, wheel);
    did(player, Deed::wheel_spun);
    if (Prize::get(wheel.prize)->type >= jackpot_tier) did(player, Deed::jackpot_won);
    player.send("start_gamble_resp",
                {{"ret", "1"}, {"target_index", cell}, {"circle_num", player.world.random.between(3, 5)}});
}

void takePrize(Player& player, const Value&) {
    Wheel wheel = wheelOf(player);
    if (!wheel.prize) return player.send("get_gamble_reward_resp", {{"reward", false}});
    // Looked up before claim sets wheel.prize to 0, as the answer below still needs it.
    const Prize& prize = *Prize::get(wheel.prize);
    claim(player, wheel);
    // What the next spin costs.
    sendState(player, {});
    player.send("get_gamble_reward_resp",
                {{"reward", true}, {"item", prize.reward_type}, {"num", prize.num}});
}

const Feature wheel({
    .name = "wheel",
    .tables = {"CREATE TABLE wheel (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, turns INTEGER NOT NULL, board TEXT NOT NULL, prize INTEGER NOT NULL,"
               " used INTEGER NOT NULL)",
               // As a deed: 96 is wheel_turned.
               "INSERT INTO deed SELECT player, 96, 0, turns + 1, day, turns + 1, turns + 1, turns + 1,"
               " turns + 1 FROM wheel WHERE day > 0;"
               "ALTER TABLE wheel DROP COLUMN day; ALTER TABLE wheel DROP COLUMN turns"},
    .handlers = {{"get_gamble_info", sendWheel},
                 {"get_gamble_state", sendState},
                 {"set_gamble_info", dealAnew},
                 {"get_gamble_random_seed", sendSeed},
                 {"start_gamble", spin},
                 {"get_gamble_reward", takePrize}},
});

}  // namespace
}  // namespace server
