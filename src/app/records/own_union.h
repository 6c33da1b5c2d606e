#pragma once

#include <optional>
#include <string>

// The union that the player belongs to, and its level.
struct OwnUnion {
    std::string id;
    int level = 1;
};
// Nothing for a player who belongs to none.
std::optional<OwnUnion> ownUnion();
// Its manager says so.
void setOwnUnion(std::optional<OwnUnion> own);
