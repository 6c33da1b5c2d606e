#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "server/player.h"

// What a hospital has that is worth something, by its name. Nothing of it is ever negative: the test fails
// then.
using Wealth = std::map<std::string, std::int64_t>;
Wealth wealthOf(const server::Player& player);

// Something has become more, and nothing less: it wasn't paid for.
bool hasGained(const Wealth& before, const Wealth& now);
