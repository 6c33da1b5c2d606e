// Whatever is bought and sold, called off or pulled down again, one after the other: it makes nobody richer.
#include <algorithm>
#include <cstdint>
#include <string_view>
#include <variant>

#include "data/items.h"
#include "data/possessions.h"
#include "data/prices.h"
#include "framework/serialize.h"
#include "liar.h"
#include "server/gear.h"
#include "server/kept_hospitals.h"
#include "server/rooms.h"
#include "server/stock.h"
#include "wealth.h"

namespace {

using namespace server;

// In coins: gems buy them, and nothing buys gems.
std::int64_t worthOf(const Price& price) {
    // The dearest rate of all packs, rounded up and worked out once. A pack of 100 coins for 3
    // gems gives (100 + 2) / 3 = 34. As no pack pays more for a gem, changing gems into coins
    // never looks like a gain.
    static const std::int64_t coins_for_a_gem = [] {
        std::int64_t most = 0;
        for (const CoinPackRow& pack : CoinPackRow::all())
            most = std::max<std::int64_t>(most, (pack.money + pack.gem - 1) / pack.gem);
        return most;
    }();
    return price.money + coins_for_a_gem * price.gems;
}

// What a player has who sells everything and calls off all work.
std::int64_t worthOf(const Player& player) {
    std::int64_t worth = worthOf(Price{held(player, Count::money), held(player, Count::gems)});
    constexpr int first_book = 60011, last_book = 60018, gems_for_handcuffs = 100;
    // Of the items, only land cards and the ids 60011 to 60018 count, at their selling price.
    for (const ItemRow& row : ItemRow::all()) {
        if (isLandCard(row.id) || (row.id >= first_book && row.id <= last_book))
            worth += row.sell * held(player, countOf(row.id).value());
    }
    for (const RuneRow& row : RuneRow::all()) worth += row.sell * inStock(player, row.id);
    worth += worthOf(Price{0, gems_for_handcuffs * inStock(player, handcuffs)});
    for (const Piece& piece : piecesOf(player)) worth += GearRow::get(piece.model)->sell;
    // A room can count twice. Built at 50 and upgraded until 200, at time 100 it brings back what
    // the upgrade cost and what its demolition pays. One that is still being built brings back
    // only what was paid.
    for (const Room& room : roomsOf(player)) {
        if (std::max(room.built, room.upgraded) > player.now)
            worth += worthOf(Price{room.paid_money, room.paid_gems});
        if (room.built <= player.now) worth += worthOf(demolitionRefund(room.type, room.cost));
    }
    // Where no research runs there is no row, and the empty Price adds nothing.
    return worth + worthOf(player.database
                               .first<Price>("SELECT paid_money, paid_gems FROM research_running"
                                             " WHERE player = ?",
                                             player.id)
                               .value_or(Price()));
}

TEST(Trades, MakeNobodyRicher) {
    constexpr int requests = 5000;
    // Luck, what can be had once in some days, and what films pay for.
    constexpr std::string_view others[] = {"reset_game", "start_gamble", "get_package", "ad_to_sundry"};
    TestServer server;
    TestGame game(server);
    game.logIn();
    Player player = server.player(game.player);
    putUpGrown(player, 40);
    Liar liar(1);
    int trades = 0;
    for (int i = 0; i < requests; ++i) {
        // Fills the purse up to the same amounts every hundred requests, by the difference, so
        // that requests don't fail for want of money.
        if (i % 100 == 0) {
            liar.look({player});
            game.give({{Count::money, 10'000'000 - held(player, Count::money)},
                       {Count::gems, 100'000 - held(player, Count::gems)}});
        }
        const Liar::Request request = liar.next();
        if (std::ranges::count(others, request.name)) continue;
        // Both measures are taken before the handler runs, because it changes this very player.
        const Wealth had = wealthOf(player);
        const std::int64_t worth = worthOf(player);
        std::get<void (*)(Player&, const Value&)>(handlerOf(request.name).handle)(player, request.fields);
        const Wealth has = wealthOf(player);
        // Nothing has changed, so the request was refused or had no effect, and it is neither
        // remembered nor counted.
        if (had == has) continue;
        liar.remember(request);
        // A present is no trade.
        if (hasGained(had, has)) continue;
        ++trades;
        // Equal worth is allowed, as calling something off may return the full price.
        EXPECT_LE(worthOf(player), worth) << request.name << " " << serialize(request.fields);
    }
    // Guards against a run in which nearly all requests are refused and the check above hardly
    // ever happens.
    EXPECT_GT(trades, 200);
}

}  // namespace
