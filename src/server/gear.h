// The equipment of a hospital's staff, piece by piece.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "data/staff_rules.h"
#include "framework/value.h"
#include "server/player.h"

namespace server {

struct Piece {
    std::int64_t id;
    int model;  // of GearRow
    // As it travels: what it gives, a list of attributes with their codes, values and bands.
    std::string attributes;
    std::int64_t worn_by;  // 0 while it lies in the bag
};
std::vector<Piece> piecesOf(const Player& player);
std::vector<Piece> wornBy(const Player& player, std::int64_t member);
// 1 the tool, 2 clothes, 3 shoes.
int slotOf(const Piece& piece);
// Under this name the record of whoever wears it holds the piece of a slot.
const char* nameOfSlot(int slot);
// What these pieces add to an attribute.
int sumOf(const std::vector<Piece>& pieces, StaffAttribute attribute);

// From now on this member wears it, or, with 0, nobody. The game is told.
void wear(const Player& player, const Piece& piece, std::int64_t member);
// The game is told how a piece is now.
void tellPiece(const Player& player, std::int64_t piece);
// All of it, as the game asks for it.
void sendGear(const Player& player);
// As the game knows a piece.
Value described(const Piece& piece);
std::optional<Piece> findPiece(const Player& player, const Value& id);

}  // namespace server
