// What the whole hospital learns in an hour, and what would make it more: the one figure by which rooms,
// stars, places, newcomers and research compare. And how likely a cure is.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/progress/known_hours.h"
#include "hospital/happenings.h"
#include "hospital/slots.h"

// So much more experience in an hour; and how much that is of what it would be otherwise.
struct LearnedMore {
    double experience = 0, percent = 0;

    // What nobody sees is nothing.
    explicit operator bool() const { return experience >= 0.5 || experience <= -0.5; }
    // Less than that is no reason to pay for it.
    bool isWorthIt() const { return percent >= 0.5; }
    // By this, all things compare that the coins could be spent on. Those that stay in the purse bring
    // nothing either: of two that it can pay, the one that brings twice as much always wins.
    double byCoin(long long cost) const;
};

// From an average cure, as rooms and staff are now; 0 without a hospital. An upgrade counts once it's done.
double learnedNow();
// From all cures of an hour: the one figure for it, wherever it is told. With another number of patients, by
// the choices of HospitalControls.
double learnedInAnHour(int arrivals = 0);

// By what changes the whole hospital, such as another room where the longest line stands; nothing before that
// is known.
LearnedMore moreWith(const HourChange& change);
// All of it, for who looks at that very room.
struct HourBrought {
    LearnedMore learned;
    double coins = 0;
    int fewer_deaths = 0;
};
std::optional<HourBrought> broughtBy(const HourChange& change);
// By an upgrade of a room, and by the next star of somebody: nothing while another room of its kind is
// better.
HourBrought moreByUpgrade(const std::string& room_id);
LearnedMore moreByNextStar(const std::string& member_id);
// What the last upgrade of a room has brought, and what all of it brings now.
LearnedMore broughtByUpgrade(const hospital::RoomImproved& improved);
LearnedMore broughtByRoom(const std::string& room_id);
// What somebody brings by all their stars where they work; nothing is said of those whose stars don't count,
// such as cleaners.
std::optional<LearnedMore> broughtByStars(const std::string& member_id);
// Whether the stars of a doctor (1), a nurse (2) or a cleaner (3) count by now.
bool starsTeach(int profession);
// If somebody worked in another room, for each one where they can.
std::map<hospital::Id, LearnedMore> moreElsewhere(hospital::Id member);

// Where somebody mostly works, and where they would bring more: kinds of rooms, or 0.
struct BetterPlace {
    int works_in = 0;
    bool is_on_the_way =
        false;  // of patients: if they bring nothing there, another room of its kind is better
    int better_in = 0;
    LearnedMore more;
};
BetterPlace betterPlaceFor(const std::string& member_id);

// Of all who can be picked up now, whoever would bring most by another room, and that room; nothing where it
// isn't worth it. Whom the player has been told of stays the one until somebody is clearly better.
struct BestMove {
    hospital::Id member, room;
    LearnedMore more;
};
std::optional<BestMove> bestMove();
// Whoever would bring most if they read all the books in the bag; nothing where these are too few.
struct BestReader {
    std::string member_id;
    LearnedMore more;
};
std::optional<BestReader> bestReader();
// They are enough for the next star of a doctor or a nurse, whose stars count by now.
bool hasBooksForAStar();

// Of a hundred who come to a room, so many are likely to be cured: now, and with its next level. Of one
// disease, or of all. Nothing where nobody is treated.
struct CureRates {
    int now = 0, next = 0;
};
std::optional<CureRates> cureRates(const std::string& room_id, int disease = 0);
// The same for a disease, wherever it is treated.
std::optional<int> expectedCureRate(int disease);

// What such a level of a skill brings where it counts: nothing where everybody is cured without it.
struct SkillWorth {
    int cure_rate = 0;      // without it
    double experience = 0;  // in an hour, from those whom this member treats there
};
// Nothing is known while nobody is treated in such a room.
std::optional<SkillWorth> worthOfSkill(const std::string& member_id, int room_type, int level);

// Where somebody new would bring most, and in whose place.
struct BestPlace {
    int kind = 0;  // of the room
    std::string instead_of;
    LearnedMore more;
};
// For a doctor (1) or a nurse (2) with so many stars; nothing where everybody is as good. Or in one room
// alone, where they would work.
std::optional<BestPlace> bestPlaceFor(int profession, int star, const std::string& room_id = "");

// What the upgrade of a room takes and brings.
struct Upgrade {
    std::string room_id;
    int kind = 0;   // of the room
    int level = 0;  // that it leads to
    int cost = 0;
    LearnedMore more;
    double coins = 0;        // that patients pay more for it in an hour
    bool can_begin = false;  // or it opens with one of the next levels
};
// So many coins more patients pay in an hour by the way from one level of a room to another.
double coinsByUpgrade(const std::string& room_id, int from, int to);
// So many hours of play until a purchase has paid for itself, by what it brings in an hour.
double earnedBackIn(long long cost, double coins);
// What takes more hours isn't bought for the coins.
inline constexpr double soon_earned_back = 24;
// All that would bring something, first what teaches most for its price. What opens later comes after them.
std::vector<Upgrade> upgrades();
// The first of one kind of room that is worth it for what it teaches.
std::optional<Upgrade> bestUpgrade(int kind);
