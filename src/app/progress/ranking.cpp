/*
 * Sends the hospital's figures for the ranking and keeps the lists that the server makes of them.
 * The answer to a report triggers the request for the lists, and their arrival replaces all of
 * them before changed() is raised once. A table ties each kind to the keys under which its list
 * and its value are found.
 */
#include "app/progress/ranking.h"

#include "app/hospital_info.h"
#include "app/progress/achievements.h"
#include "app/server_link.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// On the wire: the ranking, its list, and what it counts.
constexpr struct {
    // The rows stand in the order of Rankings::Kind, which is the index into both this table and
    // lists_. The strings are looked up in the answer as they are, so they must match it letter
    // for letter.
    const char *name, *list, *value;
} rankings[Rankings::kinds] = {{"score", "leardboard_socre", "score"},
                               {"level", "leardboard_level", "score"},
                               {"fortune", "leardboard_fortune", "money"},
                               {"achieve", "leardboard_achieve", "score"},
                               {"contribution", "rt", "score"}};

}  // namespace

bool reportForRanking() {
    constexpr int first_level = 4;
    auto& hospital = HospitalInfo::getInstance();
    if (hospital.getLevel() < first_level) return false;
    Value score{{"lv", hospital.getLevel()}, {"score", hospital.getPrestige()}};
    // Achievement points of zero are left out of the report altogether.
    if (const int points = Achievements::getInstance().countPoints().all.cur) score.set("ascore", points);
    ServerLink::getInstance().send("upload_hospital_score", score);
    return true;
}

void Rankings::begin() {
    auto& server = ServerMessages::getInstance();
    listening_ = server.listen(*this, {{"get_leardboard_list_resp", &Rankings::onRankingsList},
                                       {"set_leardboard_resp", &Rankings::onSetRankings}});
}

// The hospital's own figures have been counted: now the lists are as new as can be.
void Rankings::onSetRankings(const Value&) {
    ServerLink::getInstance().send("get_leardboard_list");
}

void Rankings::onRankingsList(const Value& answer) {
    const Value all = unserialize(answer["rs"]);
    for (int kind = 0; kind < kinds; ++kind) {
        const auto& [name, list, value] = rankings[kind];
        auto& places = lists_[static_cast<std::size_t>(kind)];
        // The vector stays the same one, so a reference from places() still holds, but pointers to
        // single places don't outlive this.
        places.clear();
        // The player's own entry is known by its rank, not by its id: with my_rank 12, the entry
        // at place 12 is marked.
        const int own = all[name]["my_rank"].whole();
        for (const auto& [place, entry] : all[name][list]) {
            places.push_back({.place = place.whole(),
                              .player_id = entry["pid"].text(),
                              .name = entry["name"].text(),
                              .level = entry["lv"].whole(),
                              .likes = entry["like"].whole(),
                              .head = entry["head"].exists() ? entry["head"].whole() : 1,
                              .value = entry[value].integer(),
                              .own = place.whole() == own});
        }
    }
    changed();
}
