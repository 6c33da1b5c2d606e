// Who can be hired: three lists of candidates, which change every hour, and the officers of the gallery.
#include "server/recruiting.h"

#include <algorithm>
#include <array>
#include <climits>
#include <cstddef>
#include <iterator>
#include <map>
#include <string>
#include <vector>

#include "data/applicants.h"
#include "data/draw.h"
#include "data/new_functions.h"
#include "data/patients.h"
#include "data/staff_rules.h"
#include "server/boosts.h"
#include "server/deeds.h"
#include "server/feature.h"
#include "server/fields.h"
#include "server/hospital.h"
#include "server/staff.h"
#include "server/why.h"

namespace server {
namespace {

// Better staff looks for work where a hospital has made a name for itself: of a hundred candidates so many
// have the star, from this hospital level on. Everybody else has one.
constexpr struct {
    int star, from_level, of_hundred;
} rare_candidates[] = {{5, 20, 5}, {4, 20, 25}, {3, 20, 30}, {3, 4, 15}, {2, 20, 35}, {2, 4, 30}};

int starOfNext(const Player& player) {
    const auto level = held(player, Count::level);
    const auto* const rare =
        drawRow(rare_candidates, player.world.random.between(1, 100),
                [&](const auto& row) { return level < row.from_level ? 0 : row.of_hundred; });
    return rare == std::end(rare_candidates) ? 1 : rare->star;
}

int fewestStars(const Player& player) {
    const auto level = held(player, Count::level);
    int of_hundred = 0;
    for (const auto& rare : rare_candidates) {
        if (level >= rare.from_level) of_hundred += rare.of_hundred;
        if (of_hundred >= 100) return rare.star;
    }
    return 1;
}

// One of the ordinary kinds with this profession and star who neither looks like somebody in the list nor is
// described by the same words; 0 when it has them all. Of these, one whom the player knows least: two who
// look alike have the same name, too.
int nextCandidate(const Player& player, int profession, int star, const std::vector<int>& listed,
                  const std::vector<int>& known) {
    std::map<std::ptrdiff_t, std::vector<int>> by_lookalikes;
    for (const EmployeeRow& kind : EmployeeRow::all()) {
        const auto looks_like = [&](int id) {
            const auto* const other = EmployeeRow::get(id);
            return other && other->tp == kind.tp && other->image_id == kind.image_id;
        };
        const auto resembles = [&](int id) {
            return looks_like(id) || EmployeeRow::get(id)->desc == kind.desc;
        };
        if (!looksForWork(kind) || kind.tp != profession || kind.star != star ||
            std::ranges::any_of(listed, resembles))
            continue;
        by_lookalikes[std::ranges::count_if(known, looks_like)].push_back(kind.id);
    }
    return by_lookalikes.empty() ? 0 : player.world.random.oneOf(by_lookalikes.begin()->second);
}

constexpr int good_staff_from_level = 10;
// Whoever looks into the lists of a grown hospital has a choice: these come before and after one whom chance
// sends. Somebody who asks for little, somebody who has learned the trade of one room, two who are a star
// better than most who are there, and one who is two.
constexpr int knows_a_trade = 3, better_than_most = 4, best_of_a_list = 5;
constexpr std::array<int, applicants_in_list> choice = {0, knows_a_trade, better_than_most, better_than_most,
                                                        0, best_of_a_list};

struct Colleagues {
    int number = 0, usual_stars = 0;
};
Colleagues colleaguesIn(const std::vector<Member>& staff, int profession) {
    int all = 0, number = 0;
    for (const Member& member : staff) {
        const EmployeeRow& kind = kindOf(member);
        if (kind.tp != profession || kind.isOfficer()) continue;
        all += member.star;
        ++number;
    }
    return {number, number ? (all + number / 2) / number : 0};
}

// Where good staff are, better ones look for work: whoever has three stars of their own has as many as most
// colleagues, and the others as many more or fewer. But they know what the hospital is known for. Of
// a whole team that is further ahead, the best of a list is a star better than most, and no more.
int starsOf(const EmployeeRow& kind, const Colleagues& colleagues, int hospital_level) {
    constexpr int like_most = 3, ahead = 3, team = 4;
    if (hospital_level < good_staff_from_level) return kind.star;
    const int known_for = static_cast<int>(usualStars(hospital_level)) + ahead;
    int stars = kind.star + std::max(0, std::min(colleagues.usual_stars, known_for) - like_most);
    if (kind.star == best_of_a_list && colleagues.number >= team)
        stars = std::max(stars, colleagues.usual_stars + 1);
    return std::min(stars, top_star);
}

enum class Lists { free, bought };

void deal(const Player& player, Lists lists = Lists::free) {
    // The staff, and whom the lists have shown so far.
    auto known = player.database.all<int>("SELECT kind FROM candidate WHERE player = ?", player.id);
    const auto staff = staffOf(player);
    for (const Member& member : staff) known.push_back(kindOf(member).id);
    player.database.run("DELETE FROM candidate WHERE player = ?", player.id);
    constexpr int cleaner = 3;
    for (const int profession : {1, 2, cleaner}) {
        // A young hospital, and whoever has nobody left, finds some who ask for little, as many as the first
        // rooms need: else its money isn't enough for anybody until the next lists, and nor is it for the
        // next quest.
        constexpr std::size_t for_a_start = 2;
        constexpr int can_pay_others = 10;
        const bool needs_some = held(player, Count::level) < can_pay_others ||
                                std::ranges::none_of(staff, [profession](const Member& member) {
                                    return kindOf(member).tp == profession;
                                });
        const int level = static_cast<int>(held(player, Count::level));
        const Colleagues colleagues = colleaguesIn(staff, profession);
        const bool is_a_choice = profession != cleaner && level >= good_staff_from_level;
        const std::size_t cheap_ones = needs_some ? for_a_start : is_a_choice ? 1 : 0;
        std::vector<int> listed;
        while (listed.size() < applicants_in_list) {
            int star = starOfNext(player);
            if (is_a_choice && choice[listed.size()]) star = choice[listed.size()];
            if (listed.size() < cheap_ones) star = fewestStars(player);
            const int kind = nextCandidate(player, profession, star, listed, known);
            if (!kind) continue;
            listed.push_back(kind);
            player.database.run("INSERT INTO candidate (player, kind, star) VALUES (?, ?, ?)", player.id,
                                kind, starsOf(*EmployeeRow::get(kind), colleagues, level));
        }
    }
    player.database.run("INSERT OR REPLACE INTO recruiting VALUES (?, ?, ?)", player.id, player.now,
                        lists == Lists::bought);
}

std::int64_t dealtAt(const Player& player) {
    return player.database.first<std::int64_t>("SELECT dealt FROM recruiting WHERE player = ?", player.id)
        .value_or(0);
}

void sendLists(const Player& player) {
    struct Candidate {
        int kind, star;
        bool hired;
    };
    std::array<std::vector<Value>, 3> lists;
    std::vector<Value> hired;
    Value stars = Value::table();
    for (const Candidate& candidate : player.database.all<Candidate>(
             "SELECT kind, star, hired FROM candidate WHERE player = ? ORDER BY rowid", player.id)) {
        const auto* const kind = EmployeeRow::get(candidate.kind);
        if (!kind) continue;  // of a newer game
        lists[kind->tp - 1].emplace_back(candidate.kind);
        if (candidate.star > kind->star) stars.set(candidate.kind, candidate.star);
        if (candidate.hired) hired.emplace_back(std::to_string(candidate.kind));
    }
    player.send("get_recruitlist_resp", {{"d_rt", Value::list(lists[0])},
                                         {"n_rt", Value::list(lists[1])},
                                         {"c_rt", Value::list(lists[2])},
                                         {"r_listed", Value::list(hired)},
                                         {"time", dealtAt(player)},
                                         {"cd", seconds_between_lists},
                                         {"now", player.now},
                                         {"stars", std::move(stars)}});
}

// The game asks when its own countdown is over, which may be a moment early.
void refresh(Player& player, const Value&) {
    constexpr int moment = 5;
    if (player.now - dealtAt(player) >= seconds_between_lists - moment) deal(player);
    sendLists(player);
}

void buyLists(Player& player, const Value&) {
    if (!exchange(player, {{Count::gems, -new_lists_price}}, Reason::recruit_lists_bought))
        return player.send("recruit_gold_resp");
    did(player, Deed::applicants_bought);
    deal(player, Lists::bought);
    sendLists(player);
    player.send("recruit_gold_resp", {{"result", "1"}});
}

bool isForHire(const Player& player, const EmployeeRow& kind) {
    const int level = static_cast<int>(held(player, Count::level));
    if (kind.type1) {
        return isInGallery(kind) && level >= levelOf(NewFunction::officers) &&
               (!employs(player, kind.id) || refuse(player, Why::works_here));
    }
    return staffSize(player) < PatientFlowRow::of(level)->max_staff &&
           (player.database.has("SELECT 1 FROM candidate WHERE player = ? AND kind = ? AND NOT hired",
                                player.id, kind.id) ||
            refuse(player, Why::applicants_have_changed));
}

// As the list shows them.
int starOf(const Player& player, const EmployeeRow& kind) {
    const auto listed = player.database.first<int>("SELECT star FROM candidate WHERE player = ? AND kind = ?",
                                                   player.id, kind.id);
    return kind.type1 ? kind.star : std::max(kind.star, listed.value_or(0));
}

bool payFor(const Player& player, const EmployeeRow& kind, int star, bool missing_in_gems) {
    Price price =
        kind.type1 ? hiringPrice(kind, rate(player, perk::officer_price)) : applicantPrice(kind, star);
    if (missing_in_gems) price = paidWith(held(player, Count::money), price);
    return pay(player, price, kind.type1 ? Reason::officer_hired : Reason::staff_hired);
}

// The lists may have changed since the game showed them: then nobody comes.
void hire(Player& player, const Value& request) {
    const auto* kind = rowIn<EmployeeRow>(request["id"]);
    const int star = kind ? starOf(player, *kind) : 0;
    if (!kind || !isForHire(player, *kind) || !payFor(player, *kind, star, request["t"].boolean()))
        return player.send("get_recruit_resp", {{"id", "-1"}});
    player.database.run("UPDATE candidate SET hired = 1 WHERE player = ? AND kind = ?", player.id, kind->id);
    addMember(player, *kind, star);
}

// Whom a new level attracts comes at once: by the next hour, its money has gone elsewhere.
void hear(const Player& player, Deed deed, std::int64_t, int) {
    const auto attracts = [level = held(player, Count::level)](const auto& row) {
        return row.from_level == level;
    };
    if (deed == Deed::level_reached && std::ranges::any_of(rare_candidates, attracts))
        bringApplicants(player);
}

const Feature recruiting({
    .name = "recruiting",
    .tables = {"CREATE TABLE recruiting (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " dealt INTEGER NOT NULL);"
               "CREATE TABLE candidate (player INTEGER NOT NULL REFERENCES hospital ON DELETE CASCADE,"
               " kind INTEGER NOT NULL, hired INTEGER NOT NULL DEFAULT 0);"
               "CREATE INDEX candidate_player ON candidate (player)",
               "ALTER TABLE recruiting ADD bought INTEGER NOT NULL DEFAULT 0",
               // 0 for as many as the kind has.
               "ALTER TABLE candidate ADD star INTEGER NOT NULL DEFAULT 0"},
    .handlers = {{"get_recruitlist", refresh}, {"recruit_gold", buyLists}, {"get_recruit", hire}},
    .hears = hear,
});

}  // namespace

Wages leastWages(const Player& player) {
    Wages wages{.lowest = INT_MAX, .highest = 0};
    const int star = fewestStars(player);
    for (const EmployeeRow& kind : EmployeeRow::all()) {
        if (!looksForWork(kind) || kind.star != star) continue;
        wages = {std::min(wages.lowest, kind.salary), std::max(wages.highest, kind.salary)};
    }
    return wages;
}

void bringApplicants(const Player& player) {
    if (player.database.has("SELECT 1 FROM recruiting WHERE player = ? AND bought", player.id)) return;
    deal(player);
    sendLists(player);
}

}  // namespace server
