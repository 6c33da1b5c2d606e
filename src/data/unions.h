// What unions live on: the quests of a race, its prizes, the levels of a union and the grades of its members.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "data/day.h"
#include "data/table.h"

// --- What the game and the server agree on.

// The smaller the number, the higher the title.
enum class UnionTitle { leader = 1, deputy, member };
// Whom a union takes: anybody, those whose application is accepted, or nobody.
enum class UnionDoor { open = 1, by_application, closed };

inline constexpr int most_union_members = 30, most_union_deputies = 3;
// Who founds one needs this, and who renames it.
inline constexpr int union_founding_level = 16, union_founding_price = 100'000, union_renaming_price = 50;

// A symbol on a ground of one colour.
struct UnionBadge {
    static constexpr int icons = 168, grounds = 15, colors = 4;
    int icon = 1, ground = 1, color = 1;
    bool operator==(const UnionBadge&) const = default;

    bool exists() const;
};

// How a union wants to be.
struct UnionRules {
    static constexpr int level_limits = 85, languages = 13;
    std::string description = {};
    UnionDoor door = UnionDoor::open;
    int level_limit = 1;
    int language = 1;

    // The hospital level from which on it takes somebody.
    int fromLevel() const { return 15 + level_limit; }
    bool isValid() const;
};

// Names stand on one line, hold no masked word, and are no longer than 30 letters.
bool isUnionName(std::string_view name);

// For so long, patients whom one member offers wait for another.
inline constexpr int seconds_of_transfer = seconds_a_day;

// What a member gets contribution for. The numbers travel, and their texts follow each other.
enum class UnionGift { quest = 1, race, gems, transfer, login };

// What opens with two keys of its kind: iron, silver and gold. A row holds what comes, how many, and how
// often out of a hundred times.
enum class UnionPrize {
    orange_gear = 1,
    red_gear,
    spin_ticket,
    emergency_ticket,
    gems,
    book_1,
    book_2,
    book_3,
    small_booster,
    big_booster,
    small_speed_up,
    medium_speed_up,
    large_speed_up,
    crystals
};
inline constexpr int union_boxes = 3, keys_for_union_box = 2;
struct UnionBoxRow {
    UnionPrize prize;
    int number;
    int chance;
};
std::span<const UnionBoxRow> inUnionBox(int box);
// What a prize is; 0 for one of many, which the server draws.
int itemOf(UnionPrize prize);

// The medals at which a race pays, and its runners change.
inline constexpr std::array<int, 7> union_milestones = {1000, 4000, 9000, 14000, 20000, 28000, 36000};
int milestonesAt(std::int64_t medals);
// The points of a week's race that earn a silver and a gold key: about twelve quests of the board, and all
// sixteen.
inline constexpr int silver_key_score = 2800, gold_key_score = 3600;

// --- Tables

// What a union quest asks for, its type.
enum class UnionQuestKind {
    patients = 1,  // cure the patients that the quest sends: first_parameter a patient kind, second_parameter
                   // its disease
    cure = 2,      // first_parameter patients of any kind
    money = 3,     // first_parameter money earned
    perfect = 4,   // emergencies in which everybody was cured
    emergency = 5,
    challenge = 6,        // the stage first_parameter, won with second_parameter stars
    challenge_any = 7,    // stages won
    cure_continue = 8,    // patients cured in a row
    three_stars_any = 9,  // stages won with three stars
    super_cure = 10,      // as patients, who take longer to cure
    super_affix = 11,     // as patients, who come with traits
};

struct UnionQuestRow : TableRow<UnionQuestRow> {
    int id;
    int type;
    int first_parameter;
    int second_parameter;
    int num;
    int reward;  // the score; for each patient in the quests that send some
    int name;    // a format with the patients' number and disease, with first_parameter and second_parameter,
                 // or with the goal
    int time;    // seconds
    int level;   // the hospital level that may take it
    static Table<UnionQuestRow> table;

    UnionQuestKind kind() const { return UnionQuestKind(type); }
    bool sendsPatients() const;
    // How many of whatever it counts make it complete, and what that scores.
    int goal() const;
    int score() const;
};

// What a union needs to rise from a level, and what its members have from it there.
struct UnionLevelRow : TableRow<UnionLevelRow> {
    int id;
    int exp;
    int diamond;  // gems that its members donate
    // [0] more patients and [1] more transfers a day, [2] emergency and [4] spin tickets a week, [3] more
    // patients with traits a day, [5] cure ability in percent.
    std::array<int, 6> perks;
    static Table<UnionLevelRow> table;
};

// A grade of a union member, held below exp points of contribution.
struct MemberGradeRow : TableRow<MemberGradeRow> {
    int id;
    int grade;
    int exp;
    static Table<MemberGradeRow> table;

    static const MemberGradeRow& of(std::int64_t contribution);
    // The picture of a grade: one of eight titles, with one to five stars.
    int title() const { return (grade + 4) / 5; }
    int stars() const { return (grade + 4) % 5 + 1; }
};

// A choice among the prizes of a race. The thousands of its id are the tier, 1 to 7.
struct RacePrizeRow : TableRow<RacePrizeRow> {
    int id;
    int reward;
    int num;
    int type;  // 1 currencies and cards, 2 equipment, 3 runes and books
    static Table<RacePrizeRow> table;
};
