#include "app/progress/ranking.h"

#include "app/dataModel/hospital_info.h"
#include "app/net_sock.h"
#include "app/progress/achievement_view.h"
#include "framework/serialize.h"
#include "net/protoagent.h"

namespace {

// On the wire: the ranking, its list, and what it counts.
constexpr struct {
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
    if (hospital.GetLevel() < first_level) return false;
    Value score{{"lv", hospital.GetLevel()}, {"score", hospital.GetPrestige()}};
    if (const int points = AchievementView::getInstance().culateData().all.cur) score.set("ascore", points);
    net_sock::getInstance().send("upload_hospital_score", score);
    return true;
}

void Rankings::init() {
    auto& server = protoagent::getInstance();
    listening_ = server.listen(*this, {{"get_leardboard_list_resp", &Rankings::get_leardboard_list_resp},
                                       {"set_leardboard_resp", &Rankings::set_leardboard_resp}});
}

// The hospital's own figures have been counted: now the lists are as new as can be.
void Rankings::set_leardboard_resp(const Value&) {
    net_sock::getInstance().send("get_leardboard_list");
}

void Rankings::get_leardboard_list_resp(const Value& answer) {
    const Value all = unserialize(answer["rs"]);
    for (int kind = 0; kind < kinds; ++kind) {
        const auto& [name, list, value] = rankings[kind];
        auto& places = lists_[static_cast<std::size_t>(kind)];
        places.clear();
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
