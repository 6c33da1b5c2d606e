/*
 * Sums up what a player owns as numbers by name, and tells whether one such summary is a gain over
 * an earlier one. wealthOf reads the records and the other tables, then has countLevels turn the
 * level into experience, so that going up a level does not look like a loss or a gift. A negative
 * number read from the database fails the running test, but the summary is still completed.
 */
#include "wealth.h"

#include <gtest/gtest.h>

#include <utility>

#include "data/possessions.h"
#include "data/progress.h"

namespace {

struct Kind {
    std::string name;
    std::int64_t number;
};

// All the experience that there ever was, and the rest without what the levels have paid.
void countLevels(Wealth& wealth) {
    // At level 3 this adds the experience of rows 1 and 2 and takes off the rewards of rows 2 and
    // 3. At level 1, or with no level on record, nothing changes.
    for (int level = 1; level < wealth["hl"]; ++level) {
        wealth["h_exp"] += HospitalLevelRow::get(level)->exp;
        const auto& reached = *HospitalLevelRow::get(level + 1);
        for (const auto& [id, number] :
             {std::pair{reached.unlock5, reached.num5}, {reached.unlock6, reached.num6}}) {
            // Rewards that are not kept as a count are passed over, so they still show up as
            // gains.
            if (const auto count = countOf(id)) wealth[std::string(keyOf(*count))] -= number;
        }
    }
    wealth.erase("hl");
}

}  // namespace

Wealth wealthOf(const server::Player& player) {
    Wealth wealth;
    for (const auto& [key, value] :
         player.database.all<Kind>("SELECT key, value FROM record WHERE player = ?", player.id)) {
        EXPECT_GE(value, 0) << key;
        // This relies on the order of HospitalKey: a key placed after party_score is checked for
        // its sign but left out of the summary.
        if (hospitalKey(key) <= HospitalKey::party_score) wealth[key] = value;
    }
    // The prefixes keep items and event things with equal ids apart. Parked cars are added to
    // those in the garage, so parking one changes nothing, and ifnull is needed because a sum over
    // no rows is NULL and would swallow the parked ones.
    for (const auto& [name, number] : player.database.all<Kind>(
             "SELECT 'item ' || item, number FROM stock WHERE player = ?1"
             " UNION ALL SELECT 'of an event ' || thing, number FROM event_purse WHERE player = ?1"
             " UNION ALL SELECT 'gear', count(*) FROM gear WHERE player = ?1"
             " UNION ALL SELECT 'staff', count(*) FROM member WHERE player = ?1"
             " UNION ALL SELECT 'own gear', sum(gear_level) FROM member WHERE player = ?1"
             " UNION ALL SELECT 'devices', count(*) FROM device WHERE player = ?1"
             " UNION ALL SELECT 'rooms', count(*) FROM room WHERE player = ?1"
             " UNION ALL SELECT 'cars', (SELECT ifnull(sum(number), 0) FROM garage WHERE player = ?1)"
             "   + (SELECT count(*) FROM parking WHERE player = ?1)"
             " UNION ALL SELECT 'lands', count(*) FROM land WHERE player = ?1"
             " UNION ALL SELECT 'expansions', count(*) FROM expansion WHERE player = ?1"
             " UNION ALL SELECT 'wallpapers', count(*) FROM wallpaper WHERE player = ?1"
             " UNION ALL SELECT 'builders and slots', sum(builders + slots) FROM estate WHERE player = ?1"
             " UNION ALL SELECT 'dormitories', sum(rooms) FROM dormitory WHERE player = ?1"
             " UNION ALL SELECT 'safes', sum(level - 1) FROM safe WHERE player = ?1"
             " UNION ALL SELECT 'boosts', count(*) FROM boost WHERE player = ?1 AND ends > ?2"
             " UNION ALL SELECT 'revivals', number FROM revival WHERE player = ?1",
             player.id, player.now)) {
        EXPECT_GE(number, 0) << name;
        wealth[name] = number;
    }
    countLevels(wealth);
    return wealth;
}

// True only if nothing has shrunk and something has grown: 5 gems and 3 money becoming 4 and 9 is
// no gain, and neither is an unchanged summary.
bool hasGained(const Wealth& before, const Wealth& now) {
    bool more = false;
    for (const auto& [what, had] : before) {
        const auto left = now.find(what);
        // A name that has vanished counts as zero, which is a loss only if there was some before.
        if (left == now.end() ? had > 0 : left->second < had) return false;
    }
    for (const auto& [what, number] : now) {
        const auto known = before.find(what);
        more |= number > (known == before.end() ? 0 : known->second);
    }
    return more;
}
