/*
 * Works out who can study which room's skill, what a course yields and how far it lifts the skill.
 * studySpeed gives the rate, studyExperience turns it into experience, and withStudy spends that
 * on levels, with neededFor as the price of each. Nothing is kept between calls: answers come from
 * the arguments and the loaded tables.
 */
#include "data/studies.h"

#include <algorithm>

const StudyOffer* studyOffer(int seconds) {
    const auto* const offer = std::ranges::find(study_offers, seconds, &StudyOffer::seconds);
    return offer == study_offers.end() ? nullptr : offer;
}

bool canStudy(int profession, const RoomTypeRow& room) {
    const bool has_a_trade = !isReception(room.id) && room.id < rest_room;
    return has_a_trade && profession != 0 && room.employs == profession;
}

int studySpeed(int room_level) {
    const auto* const level = RoomLevelRow::of(study_room, room_level);
    return level ? level->exp1 : 0;
}

int studyExperience(int speed, long long seconds) {
    // Speed 10 over 90 seconds gives 900 / 60 = 15. A negative time counts as none.
    return static_cast<int>(speed * std::max(0LL, seconds) / 60);
}

int neededFor(int room_type, int level) {
    const int next = std::clamp(level + 1, 1, top_skill_level);
    // Room type 3 at level 4 asks for row 305, the price of level 5. The clamp keeps the top level
    // on its own row.
    const auto* const row = SkillLevelRow::get(room_type * 100 + next);
    return row ? std::max(1, row->exp_need) : 1;
}

SkillProgress withStudy(int room_type, SkillProgress progress, int gained) {
    // Nobody takes another course for the last half percent.
    constexpr int last_part = 200;
    progress.exp += gained;
    while (progress.level < top_skill_level) {
        const int needed = neededFor(room_type, progress.level);
        // Of 1000 needed, 995 are enough. Below 200 the division gives 0, and the full amount is
        // due.
        if (progress.exp < needed - needed / last_part) break;
        // A level reached at 995 of 1000 would otherwise leave -5.
        progress.exp = std::max(0, progress.exp - needed);
        ++progress.level;
    }
    if (progress.level >= top_skill_level)
        progress = {top_skill_level, neededFor(room_type, top_skill_level)};
    return progress;
}

int usefulStudy(int room_type, SkillProgress from, int gained) {
    // Starts below zero, since what is already gathered comes off the sum of the levels still
    // ahead.
    int most = -from.exp;
    for (int level = from.level; level < top_skill_level; ++level) most += neededFor(room_type, level);
    return std::clamp(gained, 0, std::max(0, most));
}
