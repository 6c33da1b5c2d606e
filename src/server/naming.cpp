// The name over the hospital's door.
#include <algorithm>
#include <string>

#include "data/dirty_words.h"
#include "data/hospital_name.h"
#include "framework/text.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/hospital.h"
#include "server/why.h"

namespace server {
namespace {

bool hasName(const Player& player) {
    return *player.database.first<bool>("SELECT renamed FROM hospital WHERE player = ?", player.id);
}

void tellIfNamed(Player& player, const Value&) {
    player.send("get_hospital_renamed_resp", {{"rs", hasName(player) ? 1 : 0}});
}

void name(Player& player, const Value& request) {
    const auto answer = [&](const char* state) { player.send("hospital_name_resp", {{"state", state}}); };
    const std::string name = withoutBlanksAround(request["h_name"].text());
    if (hospitalNameLength(name) != NameLength::fits || !isPresentable(name) ||
        filterDirtyWords(name).found) {
        refuse(player, Why::is_named_badly);
        return answer("-1");
    }
    if (nameOf(player) == name) return answer("1");
    // Nobody tells "Seaside" from "seaside" on a sign.
    const auto others =
        player.database.all<std::string>("SELECT name FROM hospital WHERE player <> ?", player.id);
    if (std::ranges::find(others, asRead(name), asRead) != others.end()) return answer("-2");
    const int price = hasName(player) ? new_name_price : 0;
    if (!pay(player, {0, price}, Reason::hospital_renamed)) return answer("-1");
    player.database.run("UPDATE hospital SET name = ?, renamed = renamed + 1 WHERE player = ?", name,
                        player.id);
    did(player, Deed::hospital_renamed);
    player.send("home_main_info", {{"rt", {{"hn", name}}}});
    answer("1");
}

const Feature naming({
    .name = "naming",
    .tables = {"CREATE INDEX hospital_name_in_any_case ON hospital (name COLLATE NOCASE)"},
    .handlers = {{"get_hospital_renamed", tellIfNamed}, {"hospital_name", name}},
});

}  // namespace
}  // namespace server
