// The name over the hospital's door.
#include "server/naming.h"

#include "data/dirty_words.h"
#include "data/hospital_name.h"
#include "framework/text.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

// Nobody tells "Seaside" from "seaside" on a sign.
void hangSign(const Player& player, std::string_view name) {
    // The sign holds the name as asRead() gives it, not as it was typed, and name() looks for
    // others by that same form. Each player has one sign, so a new one replaces the old.
    player.database.run("INSERT OR REPLACE INTO sign VALUES (?, ?)", player.id, asRead(name));
}

// Hospitals had names before they had signs.
void hangMissingSigns(World& world) {
    // Runs at each start and finds work only where a sign is missing, such as after the last step
    // of the tables below has emptied them all.
    struct Named {
        PlayerId player;
        std::string name;
    };
    for (const auto& [player, name] :
         world.database.all<Named>("SELECT player, name FROM hospital WHERE name <> '' AND player NOT IN "
                                   "(SELECT player FROM sign)"))
        hangSign({world, player}, name);
}

// The column counts how often setName() was called, and anything but 0 is read as true. The
// hospital's row must exist.
bool hasName(const Player& player) {
    return *player.database.first<bool>("SELECT renamed FROM hospital WHERE player = ?", player.id);
}

void tellIfNamed(Player& player, const Value&) {
    player.send("get_hospital_renamed_resp", {{"rs", hasName(player) ? 1 : 0}});
}

// Answers "1" when the name stands, "-2" when another hospital has it, and "-1" when it is unfit
// or couldn't be paid for. Every check comes before the payment, so a refused name costs nothing.
void name(Player& player, const Value& request) {
    const auto answer = [&](const char* state) { player.send("hospital_name_resp", {{"state", state}}); };
    const std::string name = withoutBlanksAround(request["h_name"].text());
    if (hospitalNameLength(name) != NameLength::fits || !isPresentable(name) ||
        filterDirtyWords(name).found) {
        refuse(player, Why::is_named_badly);
        return answer("-1");
    }
    if (nameOf(player) == name) return answer("1");
    // The player's own sign doesn't count, so "seaside" can still become "Seaside".
    if (player.database.has("SELECT 1 FROM sign WHERE words = ? AND player <> ?", asRead(name), player.id))
        return answer("-2");
    // Has to be asked before setName(), which raises the count: the first name is free, each later
    // one has its price.
    const int price = hasName(player) ? new_name_price : 0;
    if (!pay(player, {0, price}, Reason::hospital_renamed)) return answer("-1");
    setName(player, name);
    did(player, Deed::hospital_renamed);
    player.send("home_main_info", {{"rt", {{"hn", name}}}});
    answer("1");
}

const Feature naming({
    .name = "naming",
    .tables = {"CREATE INDEX hospital_name_in_any_case ON hospital (name COLLATE NOCASE)",
               "DROP INDEX hospital_name_in_any_case;"
               "CREATE TABLE sign (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " words TEXT NOT NULL);"
               "CREATE INDEX sign_by_words ON sign (words)",
               // What is read as the same has changed: all are hung anew.
               "DELETE FROM sign"},
    .handlers = {{"get_hospital_renamed", tellIfNamed}, {"hospital_name", name}},
    .starts = hangMissingSigns,
});

}  // namespace

// Checks neither the words nor whether another hospital has them, and takes no payment; name()
// does that for players. It counts as a naming, so the next one a player asks for costs gems.
void setName(const Player& player, std::string_view name) {
    player.database.run("UPDATE hospital SET name = ?, renamed = renamed + 1 WHERE player = ?", name,
                        player.id);
    hangSign(player, name);
}

}  // namespace server
