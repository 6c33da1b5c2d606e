// What staff learns in the study room: the skill for one type of room. Game and server reckon alike.
#pragma once

#include <array>
#include <cstddef>

#include "data/rooms.h"
#include "data/staff.h"

// How long a course takes, and what it costs in coins.
struct StudyOffer {
    int seconds;
    int price;
};
inline constexpr std::array<StudyOffer, 4> study_offers = {
    {{3600, 1800}, {7200, 3600}, {18000, 9000}, {43200, 25000}}};
// Null for a time that isn't on offer.
const StudyOffer* studyOffer(int seconds);

inline constexpr std::size_t most_skills = 4;
inline constexpr int top_skill_level = 10;
// So many learn in a study room at once.
inline constexpr std::size_t study_places = 3;

// Whether staff of a profession, 1 doctors and 2 nurses, can learn the trade of this room.
bool canStudy(int profession, const RoomTypeRow& room);
// The experience of a minute in a study room of this level.
int studySpeed(int room_level);
int studyExperience(int speed, long long seconds);

// How far a skill is: its level, and the experience since then.
struct SkillProgress {
    int level = 0;
    int exp = 0;

    bool operator==(const SkillProgress&) const = default;
};
// What leads to the next level; at the top, what led there.
int neededFor(int room_type, int level);
// Who lacks next to nothing has reached the next level; the top one keeps a full bar.
SkillProgress withStudy(int room_type, SkillProgress progress, int gained);
// What of it counts: nobody learns beyond the top.
int usefulStudy(int room_type, SkillProgress from, int gained);
