/*
 * Keeps the equipment by id as the server tells of it, and answers what a member could wear and
 * what a piece adds. A full list replaces everything, an update puts in one piece, and both go
 * through pieceFrom, so that each piece in the map has an id and a model; the queries read the
 * model without asking. Pointers handed out lead into the map and last until their piece is lost
 * or a new list comes.
 */
#include "app/staff/gear_bag.h"

#include <algorithm>
#include <array>
#include <optional>
#include <tuple>

#include "app/staff/roster_member.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

std::optional<GearPiece> pieceFrom(const std::string& id, const Value& value) {
    const Value record = value.isTable() ? value : unserialize(value);
    GearPiece piece{.id = id, .model = GearRow::get(record["model"].whole())};
    if (!piece.model || id.empty()) return std::nullopt;
    piece.in_bag = record["show"].boolean();
    for (const auto& [place, line] : record["attr"]) {
        // The place is the key in attr, not the position in lines: if only 1 and 3 have a "t",
        // there are two lines, with places 1 and 3.
        if (line["t"].exists())
            piece.lines.push_back({line["t"].whole(), line["n"].whole(), place.whole(), line["a"].whole()});
    }
    return piece;
}

// The kind of equipment that goes into a slot: the tool is that of the profession.
int kindFor(const RosterMember& member, int slot) {
    constexpr int shoes = 1, clothes = 2;
    constexpr std::array tools = {4, 3, 5};
    // Clamped so that the index stays within the array: tp 2 gives kind 3, and anything above 3
    // gives kind 5.
    if (slot == 1) return tools[static_cast<std::size_t>(std::clamp(member.kind->tp, 1, 3) - 1)];
    return slot == 2 ? clothes : shoes;
}

}  // namespace

void GearBag::listen() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this,
        {{"get_bag_list_resp", &GearBag::onBagList}, {"get_equip_update_resp", &GearBag::onGearUpdate}}));
}

const GearPiece* GearBag::find(const std::string& piece) const {
    const auto found = pieces_.find(piece);
    return found == pieces_.end() ? nullptr : &found->second;
}

std::vector<const GearPiece*> GearBag::pieces() const {
    std::vector<const GearPiece*> found;
    for (const auto& [id, piece] : pieces_) {
        if (piece.in_bag) found.push_back(&piece);
    }
    return found;
}

void GearBag::lose(const std::string& piece) {
    if (pieces_.erase(piece)) changed();
}

std::vector<const GearPiece*> GearBag::fitting(const RosterMember& member, int slot) const {
    const int kind = kindFor(member, slot);
    std::vector<const GearPiece*> found;
    for (const auto& [id, piece] : pieces_) {
        if (piece.in_bag && piece.model->tp == kind) found.push_back(&piece);
    }
    // The number of lines only decides between equal grades: grade 3 with one line stands before
    // grade 2 with three. Full ties stay in the order of their ids.
    std::ranges::stable_sort(found, [](const GearPiece* one, const GearPiece* other) {
        return std::tuple(one->model->grade, one->lines.size()) >
               std::tuple(other->model->grade, other->lines.size());
    });
    return found;
}

bool GearBag::isMemberCanEquip(const RosterMember& member) const {
    for (int slot = 1; slot <= 3; ++slot) {
        // A slot whose id isn't in the map counts as empty, too.
        if (!find(member.equip[static_cast<std::size_t>(slot) - 1]) && !fitting(member, slot).empty())
            return true;
    }
    return false;
}

int GearBag::getGearBonus(const std::string& id, int attribute) {
    const GearPiece* const piece = find(id);
    if (!piece) return 0;
    int sum = 0;
    for (const GearPiece::Line& line : piece->lines) sum += line.attribute == attribute ? line.value : 0;
    return sum;
}

int GearBag::getGearAttribute(const std::string& id, int attribute) {
    const int sum = getGearBonus(id, attribute);
    // Divided after adding up, and the rest is cut off: lines of 150 and 150 show as 3, a single
    // 250 as 2.
    return attribute == static_cast<int>(StaffAttribute::work_speed) ? sum / 100 : sum;
}

void GearBag::setBagList(const Value& bag) {
    pieces_.clear();
    for (const auto& [id, record] : bag) {
        if (auto piece = pieceFrom(id.text(), record)) pieces_.insert_or_assign(id.text(), std::move(*piece));
    }
    changed();
}

void GearBag::onBagList(const Value& message) {
    setBagList(message["rs"].isTable() ? message["rs"] : unserialize(message["rs"]));
}

void GearBag::onGearUpdate(const Value& message) {
    const Value record = message["rt"].isTable() ? message["rt"] : unserialize(message["rt"]);
    const std::string id = record["id"].text();
    // A piece with a known id is replaced as a whole. A record that gives no piece leaves the map
    // as it was.
    if (auto piece = pieceFrom(id, record)) pieces_.insert_or_assign(id, std::move(*piece));
    changed();
}
