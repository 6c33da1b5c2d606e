// The expansion store: scenes that a hospital wears, special visitors, a pet, and goods.
#include "server/expansions.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "data/draw.h"
#include "data/expansions.h"
#include "server/all_or_nothing.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/prizes.h"
#include "server/seasons.h"
#include "server/why.h"

namespace server {
namespace {

// The first scene belongs to everybody.
std::vector<int> owned(const Player& player) {
    // By rowid they come in the order in which they were bought. The first scene has no row, so it
    // is put in front.
    auto all =
        player.database.all<int>("SELECT id FROM expansion WHERE player = ? ORDER BY rowid", player.id);
    all.insert(all.begin(), first_scene);
    return all;
}

// Null for an id that no row has: whoever calls it checks that first.
const ExpansionRow* named(const Value& request) {
    return rowIn<ExpansionRow>(request["id"]);
}

// Whoever visits a hospital sees its scene.
void sendExpansions(Player& player, const Value&) {
    // The answer goes to the player who asks, but tells of the hospital on show, so both queries
    // take the id of that one.
    const Player shown = player.onShow();
    std::vector<Value> ids;
    for (const int id : owned(shown)) ids.emplace_back(std::to_string(id));
    // Whoever has never switched has no row, and wears the first scene.
    const int scene = player.database.first<int>("SELECT scene FROM scene WHERE player = ?", shown.id)
                          .value_or(first_scene);
    // Two things in one list: the ids of all that is owned, then the scene that is worn.
    player.send("get_expansion_resp",
                {{"rs", Value::list({Value::list(std::move(ids)), std::to_string(scene)})}});
}

void switchScene(Player& player, const Value& request) {
    const auto* const scene = named(request);
    // Visitors, goods and the like can't be worn, even when they are owned. The first scene
    // passes, as ownsExpansion() knows it without a row.
    if (!scene || kindOf(*scene) != ExpansionKind::scene || !ownsExpansion(player, scene->id))
        return player.send("get_switch_scene_resp", {{"ret", false}});
    player.database.run("INSERT OR REPLACE INTO scene VALUES (?, ?)", player.id, scene->id);
    player.send("get_switch_scene_resp", {{"ret", true}, {"map_id", std::to_string(scene->id)}});
}

int drawEquipment(const Player& player) {
    // The chances must cover every number from 1 to 100, as the slot is used without asking
    // whether there is one. Slots count from 0, grades from 1: the first slot gives grade 1.
    const auto grade = drawSlot(equipment_box_chances, player.world.random.between(1, 100));
    return anyGear(player, static_cast<int>(*grade) + 1);
}

// What is bought with the gems.
std::vector<Change> goodsIn(int expansion, int equipment) {
    // The piece matters for this box alone. An expansion that is neither a box nor a bundle brings
    // no goods, and the list stays empty: then owning it is all there is.
    if (expansion == equipment_box) return {{item(equipment), 1}};
    if (expansion == car_box) return {{Count::balance_car_boxes, 1}};
    std::vector<Change> goods;
    if (const Bundle* const bundle = bundleOf(expansion)) {
        for (const int id : bundle->items) goods.push_back({item(id), bundle->number});
    }
    return goods;
}

// What is missing in moon cakes is paid in gems.
std::vector<Change> priceOf(const Player& player, const ExpansionRow& expansion) {
    const int price = expansion.price.value_or(0);
    if (!costsMoonCakes(expansion, phaseOf(player.world, Season::mid_autumn))) return {{Count::gems, -price}};
    // One cake stands for one gem. At a price of 50 with 30 cakes, 30 cakes and 20 gems are taken;
    // with 80 cakes, it is 50 cakes and no gems.
    const auto cakes = std::min<std::int64_t>(price, held(player, Count::moon_cakes));
    return {{Count::moon_cakes, -cakes}, {Count::gems, cakes - price}};
}

// Checks what can be refused without a change first: the level, and whether something that is kept
// is there already. Then the row, the price and the goods stand or fall together.
bool buy(const Player& player, const ExpansionRow& expansion, int equipment) {
    if (!isOffered(expansion, static_cast<int>(held(player, Count::level)))) return false;
    if (isKept(expansion) && ownsExpansion(player, expansion.id)) return false;
    AllOrNothing all(player.world);
    std::vector<Change> changes = priceOf(player, expansion);
    if (isKept(expansion))
        player.database.run("INSERT INTO expansion (player, id) VALUES (?, ?)", player.id, expansion.id);
    std::ranges::copy(goodsIn(expansion.id, equipment), std::back_inserter(changes));
    // Too few gems or no room: without commit() the row in expansion goes as well, so nobody owns
    // what wasn't paid.
    if (!exchange(player, changes, Reason::none)) return false;
    all.commit();
    return true;
}

void sell(Player& player, const Value& request) {
    // refuse() stands last in the condition below, so the player hears that the event is over only
    // when the request speaks of cakes and the price in cakes no longer holds.
    const auto* const expansion = named(request);
    // What was offered for cakes isn't sold for gems when the festival has ended meanwhile.
    const bool as_offered =
        expansion && (!request["cakes"].boolean() ||
                      costsMoonCakes(*expansion, phaseOf(player.world, Season::mid_autumn)) ||
                      refuse(player, Why::event_is_over));
    // Drawn out here because two need the same piece: buy() puts it into the stock, and the answer
    // names it. For anything but the equipment box it is ignored.
    const int equipment = drawEquipment(player);
    if (!as_offered || !buy(player, *expansion, equipment))
        return player.send("get_expansion_buy_resp", {{"ret", false}});
    Value answer{{"ret", true}, {"id", std::to_string(expansion->id)}};
    if (expansion->id == equipment_box) answer.set("equip_id", std::to_string(equipment));
    player.send("get_expansion_buy_resp", std::move(answer));
}

// --- How often the special visitors have come today: then they come no more.

struct Visitor {
    int number;  // on the wire
    int expansion;
    Deed visit;
    // The limit that countVisit() hands to didAgain().
    int times_a_day;
};
// The numbers must stay next to each other, with the inspector first: countVisit() takes them as
// the ends of its range, and tellVisits() sends them as t_1 and t_2.
constexpr Visitor inspector{1, inspector_expansion, Deed::inspector_received, inspectors_a_day},
    thief{2, thief_expansion, Deed::thief_caught, thieves_a_day};

std::string visitsToday(const Player& player, const Visitor& visitor) {
    return std::to_string(timesToday(player, visitor.visit));
}

void tellVisits(Player& player, const Value&) {
    // Like the scenes, these are the visits of the hospital on show, not always the player's own.
    const Player shown = player.onShow();
    player.send("get_expansion_times_resp",
                {{"t_1", visitsToday(shown, inspector)}, {"t_2", visitsToday(shown, thief)}});
}

void countVisit(Player& player, const Value& request) {
    // With 1 and 2 as the ends, a type of 3 or none at all gets no answer.
    const auto number = numberIn(request["type"], inspector.number, thief.number);
    if (!number) return;
    const Visitor& visitor = *number == thief.number ? thief : inspector;
    // Without the expansion nothing is counted, and didAgain() keeps to the day's limit. The
    // answer goes out either way, with the number as it stands, so the game can put its own right.
    if (ownsExpansion(player, visitor.expansion)) didAgain(player, visitor.visit, visitor.times_a_day);
    player.send("update_expansion_times_resp", {{"t", *number}, {"num", visitsToday(player, visitor)}});
}

// The table expansion_visit comes in the first step and goes in the second; visits are counted as
// deeds. Both steps must stay as they are, and a new one goes behind them.
const Feature expansions({
    .name = "expansions",
    .tables = {"CREATE TABLE expansion (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " id INTEGER NOT NULL);"
               "CREATE UNIQUE INDEX expansion_player ON expansion (player, id);"
               "CREATE TABLE scene (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " scene INTEGER NOT NULL);"
               "CREATE TABLE expansion_visit (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " visitor INTEGER NOT NULL, day INTEGER NOT NULL, number INTEGER NOT NULL,"
               " PRIMARY KEY (player, visitor)) WITHOUT ROWID",
               "DROP TABLE expansion_visit"},
    .handlers = {{"get_expansion", sendExpansions},
                 {"get_switch_scene", switchScene},
                 {"get_expansion_buy", sell},
                 {"get_expansion_times", tellVisits},
                 {"expansion_visit_done", countVisit}},
});

}  // namespace

bool ownsExpansion(const Player& player, int expansion) {
    // The first scene is never written to the table, so it has to be answered before the query.
    return expansion == first_scene ||
           player.database.has("SELECT 1 FROM expansion WHERE player = ? AND id = ?", player.id, expansion);
}

}  // namespace server
