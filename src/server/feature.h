#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "data/map/tiles.h"
#include "data/patients.h"
#include "framework/value.h"
#include "server/almanac.h"
#include "server/database.h"
#include "server/goods.h"
#include "server/player.h"

namespace server {

class Connection;
enum class Deed : int;

// Who answers a request. The player comes from the connection, so that nobody acts for another one; the
// fields come as they were sent: check them all, then change something.
struct Handler {
    // Its name in res/proto/c2s.sproto.
    std::string_view request;
    // Most need a player who has logged in, and aren't heard before; those of the login take the connection.
    std::variant<void (*)(Player&, const Value& request), void (*)(Connection&, const Value& request)> handle;
};

// Who keeps a kind of goods. The game hears of it here as well, a piece or a number at a time. False, when
// there is no room for it or not so much to take: then all that was exchanged with it comes back.
struct Keeper {
    GoodKind kind;
    bool (*give)(const Player&, int id, std::int64_t number);
};

// What is being moved over the map doesn't stand in its own way.
struct Moved {
    std::vector<std::int64_t> rooms = {}, devices = {};
};

// How somebody has gone home who had come for a contest: cured, died, left or sent_away.
struct WentHome {
    Deed how;
    int disease;   // by now: who is bitten by a vampire has another one than before
    int patients;  // 2 with a ghost, who was a patient as well
    // What the game calls the patient.
    std::string who;
};

// A contest opens a source of patients, who come on top of the day's ordinary ones: an emergency, a stage, a
// quest. What they came for decides who counts them. Fees and all other deeds are told to whoever `.hears`.
struct PatientSource {
    PatientEvent event = PatientEvent::normal;
    // For what they come now: the stage, the quest or the door, by its number. 0 while nobody comes.
    int (*running)(const Player&) = nullptr;
    // How many there can still be: those to come, and those who are here.
    int (*expected)(const Player&) = nullptr;
    // Counts one who went home. False when that can't be true, as so many haven't come yet: then it was an
    // ordinary patient.
    bool (*counts)(const Player&, const WentHome&) = nullptr;
};

// Something that many share for a time. Each edition is told once, before anybody asks for anything: first
// that it has begun, in the end that it is over. Whoever is owed something then finds a letter (mail.h).
struct Held {
    Occasion occasion;
    void (*begins)(World&, const Edition&) = nullptr;
    void (*ends)(World&, const Edition&) = nullptr;
    // The almanac was changed meanwhile: it ends at another time than was said. Where none runs, the last one
    // may have.
    void (*moves)(World&, const Edition&) = nullptr;
    // What is still to be counted, before others settle.
    bool counts_first = false;
};

// One file, which nothing else has to name: docs/server.md shows one.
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

        // What others must be able to ask or tell it, although they stand below it and don't know it. Whoever
        // needs an answer calls the function that asks all features.
        std::vector<Keeper> gives = {};                                        // exchange()
        void (*stands)(const Player&, const Moved&, Tiles& ground) = nullptr;  // groundOf(): puts it there
        int (*stores)(const Player&) = nullptr;  // freeSlots(): how many it takes in the warehouse
        void (*hears)(const Player&, Deed, std::int64_t times, int what) = nullptr;  // did(), as it happens
        PatientSource brings = {};  // contestOf() and what else stands in contests.h
        // A game has begun to play for the player, and is still loading: it asks for what it shows. And one
        // has gone, at the time when it was last heard of. Another may have taken over: then the player is
        // online.
        void (*comes)(const Player&) = nullptr;
        void (*goes)(const Player&) = nullptr;
        std::vector<Held> holds = {};  // the unions' race, a tournament, an event: occasions.h
        // Now and then while the player is online. Nothing else runs between requests.
        void (*minute)(const Player&) = nullptr;
        // Once, when the server has started and knows the time.
        void (*starts)(World&) = nullptr;
    };

    explicit Feature(Parts own);
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    const Parts parts;
};

// All features of the program, by name.
const std::vector<const Feature*>& allFeatures();

}  // namespace server
