#pragma once

#include <string>
#include <vector>

#include "server/database.h"
#include "server/server.h"
#include "together/evening.h"

// From now on the server's database writes down every change of what the players hold.
void openLedger(server::Database& database);

// Says what the players have done with each other. What belongs to any evening and is missing comes back.
std::vector<std::string> tellDeeds(server::Server& server);

// After the evening, with a server that has come back once more: what the games were told is what has
// happened, and all who had to do with each other agree about it. What isn't right comes back.
std::vector<std::string> checkBooks(server::Server& server, const Together& evening);
