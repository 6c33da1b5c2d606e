#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "framework/value.h"
#include "server/database.h"
#include "server/player.h"

namespace server {

class Connection;

// Who answers a request. The player comes from the connection, so that nobody acts for another one; the
// fields come as they were sent: check them all, then change something.
struct Handler {
    // Its name in res/proto/c2s.sproto.
    std::string_view request;
    // Most need a player who has logged in, and aren't heard before; those of the login take the connection.
    std::variant<void (*)(Player&, const Value& request), void (*)(Connection&, const Value& request)> handle;
};

// A feature of the server is one file, which nothing else has to name:
//
//     void buyCards(Player& player, const Value& request) {
//         const int number = numberIn(request["num"], 1, 999).value_or(0);
//         const auto price = gemsForItems(blue_card, number);
//         if (!number ||
//             !exchange(player, {{Count::gems, -price}, {Count::blue_cards, number}}, Reason::cards_bought))
//             return player.send("gem_to_card_resp", {{"card", "-1"}});
//         player.send("gem_to_card_resp", {{"card", "b"}, {"num", held(player, Count::blue_cards)}});
//     }
//
//     const Feature cards({.name = "cards", .handlers = {{"gem_to_card", buyCards}}});
class Feature {
 public:
    struct Parts {
        // Under this name the database remembers which of the tables it has: it never changes.
        std::string_view name;
        // Creates the tables, one step for each version: a step that has landed never changes, the next one
        // stands behind it. A table of a hospital begins with
        //     player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE
        // so that a player who starts over starts from nothing.
        std::vector<Sql> tables = {};
        std::vector<Handler> handlers = {};
    };

    explicit Feature(Parts parts);
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    const Parts parts;
};

// All features of the program, by name.
std::vector<const Feature*> allFeatures();

}  // namespace server
