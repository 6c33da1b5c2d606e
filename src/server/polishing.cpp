// Polishing: a piece of equipment has up to three lines, and each can be drawn anew in the hope of a better
// one.
#include <functional>
#include <numeric>
#include <string>

#include "data/draw.h"
#include "data/growth_prices.h"
#include "data/items.h"
#include "data/prices.h"
#include "framework/serialize.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/gear.h"
#include "server/hospital.h"
#include "server/quests.h"

namespace server {
namespace {

constexpr int lines = 3;
constexpr int free_a_day = 2;
constexpr int candidates = 10;
// The other way of drawing ten.
constexpr int thorough = 2;

// Null if the grade has no row, which lineIn takes as a piece that can't be polished.
const PolishRateRow* rateOf(const Piece& piece) {
    return PolishRateRow::get(GearRow::get(piece.model)->grade);
}

// What a line can become, in one of the bands that the grade of the piece allows.
Value draw(const Player& player, const PolishRateRow& rate) {
    // The entries of rate.type are weights: with 70, 20 and 10 the roll goes from 1 to 100. The
    // place of the drawn weight, counted from 0, is the band, and it selects the limits of the
    // attribute below. In the line itself, "a" counts bands from 1.
    const int roll = player.world.random.between(1, std::accumulate(rate.type.begin(), rate.type.end(), 0));
    const auto band = static_cast<std::size_t>(drawRow(rate.type, roll, std::identity()) - rate.type.begin());
    const auto attributes = PolishRow::all();
    const auto& attribute = player.world.random.oneOf(attributes);
    return {{"t", attribute.id},
            {"n", player.world.random.between(attribute.min[band], attribute.max[band])},
            {"a", static_cast<int>(band) + 1}};
}

// Only the band decides, not the number within it, and of equal bands the earlier draw stays. With
// an "of" of 1 it is a plain draw.
Value drawBest(const Player& player, const PolishRateRow& rate, int of) {
    Value best = draw(player, rate);
    for (int i = 1; i < of; ++i) {
        const Value next = draw(player, rate);
        if (next["a"].integer() > best["a"].integer()) best = next;
    }
    return best;
}

// Who polishes because a quest asks for it had no wish to give up what the line is: it stays that, and can
// only become more.
Value drawForQuest(const Player& player, const PolishRateRow& rate, const Value& now) {
    // Of this draw only the band is used: the attribute is put back to the old one, and the number
    // is drawn again within that attribute's limits. If the line had 12, a 9 or another 12 leaves
    // it untouched, band included, while a 15 replaces it.
    Value next = draw(player, rate);
    const auto* const attribute = PolishRow::get(now["t"].whole());
    if (!attribute) return next;
    const auto band = static_cast<std::size_t>(next["a"].integer()) - 1;
    next.set("t", attribute->id);
    next.set("n", player.world.random.between(attribute->min[band], attribute->max[band]));
    return next["n"].integer() > now["n"].integer() ? next : now;
}

// What a request names: a piece that can be polished, and one of its lines.
struct Line {
    Piece piece;
    const PolishRateRow& rate;
    int number;
    // All lines of the piece, not just the one named, because become writes them back as one text.
    Value all;

    bool isOpen() const { return all[number].isTable(); }
};
// Empty if the piece isn't found for this player, its grade has no rate, or the number isn't from
// 1 to 3. Whether the line is open is left to the callers, as openLine needs a closed one and the
// others an open one.
std::optional<Line> lineIn(const Player& player, const Value& id, const Value& number) {
    const auto piece = findPiece(player, id);
    const auto* const rate = piece ? rateOf(*piece) : nullptr;
    const auto line = numberIn(number, 1, lines);
    if (!rate || !line) return std::nullopt;
    return Line{*piece, *rate, *line, unserialize(piece->attributes)};
}

// Gives all lines, as the answers hold them. The game has heard of the piece before the answer comes.
Value become(const Player& player, Line& line, const Value& value) {
    // Overwrites the old line in line.all, so whoever compares with the old value must do so
    // before calling this.
    line.all.set(line.number, value);
    player.database.run("UPDATE gear SET attributes = ? WHERE id = ?", serialize(line.all), line.piece.id);
    tellPiece(player, line.piece.id);
    return {{"attr", line.all}, {"grade", line.rate.id}};
}

void openLine(Player& player, const Value& request) {
    auto line = lineIn(player, request["equip"], request["pos"]);
    if (!line || line->isOpen() || line->number == 1 ||
        !pay(player, {0, line->rate.num[static_cast<std::size_t>(line->number) - 2]},
             Reason::equipment_opened))
        return player.send("equip_makeholes_resp", {{"result", false}});
    did(player, Deed::gear_line_opened);
    player.send("equip_makeholes_resp",
                {{"result", true}, {"rs", become(player, *line, draw(player, line->rate))}});
}

void tellFree(const Player& player) {
    const auto left = free_a_day - timesToday(player, Deed::polished_free);
    player.send("equip_enchant_num_resp", {{"num", std::to_string(left)}});
}

// Uses up one of the day's free polishes if there is one, and asks for money only after that. As
// it changes something either way, callers check everything else first.
bool payFor(const Player& player, const PolishRateRow& rate, bool missing_in_gems) {
    if (didAgain(player, Deed::polished_free, free_a_day)) return true;
    Price price = {rate.money, 0};
    if (missing_in_gems) price = paidWith(held(player, Count::money), price);
    return pay(player, price, Reason::equipment_polished);
}

void polish(Player& player, const Value& request) {
    auto line = lineIn(player, request["equip"], request["pos"]);
    if (!line || !line->isOpen() || !payFor(player, line->rate, request["trans"].boolean()))
        return player.send("equip_enchant_resp", {{"result", false}});
    // Has to come before become, which overwrites the line that drawForQuest compares with.
    const Value drawn = isAskedFor(player, QuestGoal::polish)
                            ? drawForQuest(player, line->rate, line->all[line->number])
                            : draw(player, line->rate);
    // Counted before the answer is put together, so that the "count" in it includes this polish.
    did(player, Deed::polished);
    tellFree(player);
    player.send("equip_enchant_resp", {{"result", true},
                                       {"rs", become(player, *line, drawn)},
                                       {"count", std::to_string(timesToday(player, Deed::polished))}});
}

void tellCount(Player& player, const Value&) {
    player.send("get_polist_count_resp", {{"count", std::to_string(timesToday(player, Deed::polished))}});
    tellFree(player);
}

// --- Ten at once: the player keeps one of them, or none. Until then they wait, with the line that they are
// for.

Value choiceFor(const Player& player, const Value& piece) {
    // polish_choice knows pieces but no players, so the piece is looked up for this player first.
    // Callers tell by isTable whether ten are waiting.
    if (!findPiece(player, piece)) return {};
    return unserialize(
        player.database
            .first<std::string>("SELECT candidates FROM polish_choice WHERE piece = ?", piece.integer())
            .value_or(""));
}

void drawTen(Player& player, const Value& request) {
    const auto line = lineIn(player, request["equip"], request["pos"]);
    const int tries = request["tp"].integer() == thorough ? thorough_polishing : 1;
    // Free polishes don't count here. At a rate of 500 the ten cost 5000, and the thorough way
    // thorough_polishing times as much. Starting with 1LL keeps the product from being worked out
    // in int.
    const long long price = line ? 1LL * candidates * tries * line->rate.money : 0;
    // Ten that still wait block the next ten until the player has chosen or refused, so paid
    // candidates aren't overwritten. Again pay is last.
    if (!line || !line->isOpen() || held(player, Count::level) < ten_polishes_from_level ||
        choiceFor(player, request["equip"]).isTable() || !pay(player, {price, 0}, Reason::equipment_polished))
        return player.send("equip_enchant10_resp", {{"result", false}});
    std::vector<Value> drawn;
    for (int i = 0; i < candidates; ++i) drawn.push_back(drawBest(player, line->rate, tries));
    Value list = Value::list(std::move(drawn));
    // Stored in the same table as the candidates, which have the keys 1 to 10, so that choose
    // knows which line they were drawn for.
    list.set("pos", line->number);
    player.database.run("INSERT OR REPLACE INTO polish_choice VALUES (?, ?)", line->piece.id,
                        serialize(list));
    did(player, Deed::polished, candidates);
    player.send("equip_enchant10_resp", {{"result", true}, {"rs", list}});
}

// Doesn't ask whose piece it is: refuseAll and choose have looked it up for the player before.
void dropChoice(const Player& player, const Value& piece) {
    player.database.run("DELETE FROM polish_choice WHERE piece = ?", piece.integer());
}

void sendChoice(Player& player, const Value& request) {
    player.send("get_polish10_resp", {{"rs", choiceFor(player, request["item"])}, {"item", request["item"]}});
}

// What the ten cost isn't given back. "-1" says that none were waiting.
void refuseAll(Player& player, const Value& request) {
    const bool done = choiceFor(player, request["item"]).isTable();
    if (done) dropChoice(player, request["item"]);
    player.send("remove_polish10_resp", {{"ret", done ? "1" : "-1"}});
}

void choose(Player& player, const Value& request) {
    const Value choice = choiceFor(player, request["item"]);
    const auto index = numberIn(request["index"], 1, candidates);
    auto line = lineIn(player, request["item"], choice["pos"].exists() ? choice["pos"] : request["pos"]);
    const Value chosen = index ? choice[*index] : Value();
    // A wrong index leaves the ten waiting, and the player can choose again.
    if (!line || !line->isOpen() || !chosen.isTable())
        return player.send("polish10_select_resp", {{"ret", "-1"}});
    dropChoice(player, request["item"]);
    player.send("polish10_select_resp", {{"ret", "1"}, {"rs", become(player, *line, chosen)}});
}

const Feature polishing({
    .name = "polishing",
    .tables = {"CREATE TABLE polish_free (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " day INTEGER NOT NULL, number INTEGER NOT NULL);"
               "CREATE TABLE polish_choice (piece INTEGER PRIMARY KEY REFERENCES gear ON DELETE CASCADE,"
               " candidates TEXT NOT NULL)",
               // As deeds: 94 is polished_free.
               "INSERT INTO deed SELECT player, 94, 0, number, day, number, number, number, number"
               " FROM polish_free;"
               "DROP TABLE polish_free"},
    .handlers = {{"equip_makeholes", openLine},
                 {"equip_enchant", polish},
                 {"get_polist_count", tellCount},
                 {"equip_enchant10", drawTen},
                 {"get_polish10", sendChoice},
                 {"remove_polish10", refuseAll},
                 {"polish10_select", choose}},
});

}  // namespace
}  // namespace server
