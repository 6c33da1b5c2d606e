/*
 * Keeps each piece of equipment as a row with its model, its attributes as serialized text and the
 * member who wears it. Equipment that is granted arrives in give, which makes a row for each
 * piece; wear changes who has it on. Both then report the piece to the game through tellPiece.
 * Reading goes through findPiece, piecesOf and wornBy, which leave out pieces whose model has no
 * row. described and slotOf depend on that, as they use the model's row without a test.
 */
#include "server/gear.h"

#include <array>
#include <string>
#include <utility>
#include <vector>

#include "data/items.h"
#include "framework/serialize.h"
#include "server/feature.h"

namespace server {
namespace {

void sendAll(Player& player, const Value&) {
    sendGear(player);
}

// As it was made: with its first attribute alone.
void make(const Player& player, const GearRow& model) {
    // A list of one entry, in the form that sumOf reads: `t` is the attribute and `n` what it
    // adds.
    const Value attributes = Value::list({{{"t", model.attr_t}, {"n", model.attr_n}, {"a", model.attr_a}}});
    // `worn_by` is left out and so is NULL: a new piece lies in the bag. The id comes back at once
    // because the game has to be told which piece it is.
    const auto id = *player.database.first<std::int64_t>(
        "INSERT INTO gear (player, model, attributes) VALUES (?, ?, ?) RETURNING id", player.id, model.id,
        serialize(attributes));
    tellPiece(player, id);
}

// Which piece is to go, only its owner can say: taking one by its model would be a guess.
bool give(const Player& player, int model, std::int64_t number) {
    // A negative number would mean taking pieces away, and is refused. 0 succeeds and makes
    // nothing.
    const auto* const row = GearRow::get(model);
    if (!row || number < 0) return false;
    for (; number > 0; --number) make(player, *row);
    return true;
}

// When a member is deleted, `worn_by` becomes NULL, so the pieces return to the bag instead of
// going too.
const Feature gear({
    .name = "gear",
    .tables = {"CREATE TABLE gear (id INTEGER PRIMARY KEY AUTOINCREMENT,"
               " player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE, model INTEGER NOT NULL,"
               " attributes TEXT NOT NULL, worn_by INTEGER REFERENCES member ON DELETE SET NULL);"
               "CREATE INDEX gear_player ON gear (player);"
               "CREATE INDEX gear_member ON gear (worn_by)"},
    .handlers = {{"get_bag_list", sendAll}},
    .gives = {{GoodKind::equipment, give}},
});

// What a newer game has found is kept for the next one that knows it.
bool isUnknown(const Piece& piece) {
    return !GearRow::get(piece.model);
}

}  // namespace

// The model must be a known one. `show` is true while nobody wears the piece.
Value described(const Piece& piece) {
    const auto& model = *GearRow::get(piece.model);
    return {{"model", piece.model},   {"num", 1},
            {"tp", model.tp},         {"grade", model.grade},
            {"show", !piece.worn_by}, {"attr", unserialize(piece.attributes)},
            {"sell", model.sell}};
}

std::vector<Piece> piecesOf(const Player& player) {
    auto pieces = player.database.all<Piece>(
        "SELECT id, model, attributes, worn_by FROM gear WHERE player = ?", player.id);
    std::erase_if(pieces, isUnknown);
    return pieces;
}

std::vector<Piece> wornBy(const Player& player, std::int64_t member) {
    auto pieces = player.database.all<Piece>(
        "SELECT id, model, attributes, worn_by FROM gear WHERE worn_by = ? AND player = ?", member,
        player.id);
    std::erase_if(pieces, isUnknown);
    return pieces;
}

// The model's kinds and the slots are numbered differently: kind 1 is slot 3, kind 2 is slot 2,
// and every other kind is slot 1.
int slotOf(const Piece& piece) {
    constexpr int shoes = 1, clothes = 2;
    const int kind = GearRow::get(piece.model)->tp;
    return kind == clothes ? 2 : kind == shoes ? 3 : 1;
}

// The slot must be 1 to 3, as slotOf gives it. 0 would wrap round to a huge index.
const char* nameOfSlot(int slot) {
    constexpr std::array names = {"equipone", "equiptwo", "equipthr"};
    return names[static_cast<std::size_t>(slot) - 1];
}

// A piece can have several lines, and each that matches counts. With 5 and 4 for the attribute on
// two pieces, and 3 for another one, the sum is 9.
int sumOf(const std::vector<Piece>& pieces, StaffAttribute attribute) {
    int sum = 0;
    for (const Piece& piece : pieces) {
        for (const auto& [line, added] : unserialize(piece.attributes)) {
            if (added["t"].whole() == static_cast<int>(attribute)) sum += added["n"].whole();
        }
    }
    return sum;
}

void wear(const Player& player, const Piece& piece, std::int64_t member) {
    // 0 is stored as NULL, since `worn_by` has to refer to an existing member.
    player.database.run("UPDATE gear SET worn_by = nullif(?, 0) WHERE id = ?", member, piece.id);
    tellPiece(player, piece.id);
}

void tellPiece(const Player& player, std::int64_t id) {
    // Read again from the table, so the game hears the state after the change. A piece that isn't
    // found is passed over in silence.
    const auto piece = findPiece(player, id);
    if (!piece) return;
    Value news = described(*piece);
    news.set("id", std::to_string(id));
    player.send("get_equip_update_resp", {{"rt", std::move(news)}});
}

// Here each piece is serialized text under its id, while tellPiece sends a table with the id
// inside.
void sendGear(const Player& player) {
    std::vector<Value::Entry> list;
    for (const Piece& piece : piecesOf(player))
        list.push_back({std::to_string(piece.id), serialize(described(piece))});
    player.send("get_bag_list_resp", {{"rs", Value::table(std::move(list))}});
}

// The player is part of the search, so the id of somebody else's piece finds nothing.
std::optional<Piece> findPiece(const Player& player, const Value& id) {
    const auto piece = player.database.first<Piece>(
        "SELECT id, model, attributes, worn_by FROM gear WHERE id = ? AND player = ?", id.integer(),
        player.id);
    return piece && !isUnknown(*piece) ? piece : std::nullopt;
}

}  // namespace server
