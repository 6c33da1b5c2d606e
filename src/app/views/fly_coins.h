#pragma once

#include <string>
#include <vector>

#include "app/config/layers.h"
#include "engine/node.h"

// What the player is given springs out of a point of the screen and flies to where it is counted, one piece
// right after the other. Gives the seconds after which each of them is there.
std::vector<double> flyTo(const engine::Node& counter, const std::string& picture, engine::Point from,
                          int pieces, float size, LayerType layer);

// Money has come in: some coins fly from a point of the screen to the player's counter, more for a larger
// amount. Where one looks, they are large.
enum class Handful { small, large };
void flyCoins(engine::Point from, long long amount, Handful handful = Handful::small);
// Somebody is well: a small star brings the hospital so much experience. Of many at once only a few are seen.
void flyStar(engine::Point from, long long experience);
