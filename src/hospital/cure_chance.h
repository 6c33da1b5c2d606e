// How likely a cure is, before anybody comes: by the rooms on the way and by whoever mostly works there. The
// game tells it where the player decides, and where a cure has failed.
#pragma once

#include <optional>

#include "data/progress.h"
#include "data/staff_rules.h"
#include "hospital/experience.h"

namespace hospital {

// What a skill adds to a patient's cure value when it cures so many percent better.
int extraCure(const Staff& staff, int percent);

// From 0 to 1, for patients with this disease; nothing while nobody treats them in one of the rooms on their
// way. With a `room`, for those who come to that one, at so many levels more than it has, or while the skill
// of whoever works there cures them so many percent better.
std::optional<double> cureChance(const Hospital& hospital, const Regulars& regulars, int disease,
                                 Id room = {}, int more_levels = 0, int more_cure = 0);
// Of all who come to this room.
std::optional<double> cureChanceIn(const Hospital& hospital, const Regulars& regulars, Id room,
                                   int more_levels = 0, int more_cure = 0);

// So many patients somebody who doesn't work here yet would help in this room in an hour, if these came one
// after the other: by how fast they work, and by how many would get well.
int helpedInAnHour(const Hospital& hospital, const Regulars& regulars, Id room, const StaffMember& newcomer);

// In percent of those whom the hospital can treat: so many more it could, once a research has reached this
// level. Some of them come only from one of the next hospital levels on, or need a room that can be built,
// but isn't there.
struct TreatedMore {
    double percent = 0;
    int from_level = 0;
    int lacks = 0;  // such a room, if all of them need one
};
TreatedMore treatedMore(const Hospital& hospital, const ResearchRow& level);
// The same by the first room of a type.
TreatedMore treatedMoreWith(const Hospital& hospital, int room_type);

}  // namespace hospital
