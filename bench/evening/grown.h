// Hospitals that have grown further than anybody has played.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>

// How many there are of each kind of room, or how long patients are in them.
using Rooms = std::map<int, int>;

// The seconds that so many patients of a kind are in each room of a hospital. Once enough is known of them
// they are treated.
void addWork(Rooms& work, int level, int patient, int number, int stage_factor = 10);

// What makes rooms fit for this work: a room for everything, if need be in place of one that nobody needs,
// and as many more as UPGRADES says where patients wait longest.
std::string fit(const Rooms& work, Rooms rooms);

// Puts up the hospital of somebody who has just reached a level: a kept one, as far as these go. After that
// it has gone on as it did before. Rooms fill the lands that have opened, more of those where patients wait
// longest, and are one level below the highest. Its staff have a star more for every eighteen levels. There
// is money to spend, and the player has had an evening for it. `prepared` says what else has changed by then.
void putUpHospital(const std::filesystem::path& folder, std::int64_t date, int level, int seed,
                   const std::function<std::string(int level, const Rooms& rooms)>& prepared = {});
