#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "app/progress/better_rooms.h"

// Somebody who looks for work.
struct Applicant {
    int id = 0;
    int job = 0;  // a doctor (1) or a nurse (2)
    long long cost = 0;
    LearnedMore more;  // in the place where that is most
};

// Who would teach most for their price, and costs no more than this; nothing where nobody is worth it, or
// where the hospital may take on nobody else. Of one job, or of both.
std::optional<Applicant> bestApplicant(long long money = std::numeric_limits<long long>::max(), int job = 0);

// What the coins are best spent on.
struct BestBuy {
    enum class What { upgrade, hire, room, research } what = What::upgrade;
    int subject = 0;  // the type of the room, or the job
    long long cost = 0;
    LearnedMore more;
    std::string room_id = {};  // that would be upgraded
    int level = 0;             // and to which level
};
// The best of each kind that is worth it and costs no more than this, first what brings most for its price.
std::vector<BestBuy> bestBuys(long long money = std::numeric_limits<long long>::max());
// Looking for a place takes a moment: what is found counts for a few seconds.
bool isPlaceLeftFor(int room_type);
// What another room of this type would bring, if there is a place for it.
std::optional<BestBuy> anotherRoom(int type);
