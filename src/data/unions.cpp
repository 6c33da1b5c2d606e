/*
 * Holds the rules of unions: what their boxes contain, which badges, settings and names are
 * accepted, and how quests and members are rated. The tables at the end tie the columns of the
 * files to row members, and the methods after them read rows that loadTables has filled. Prizes
 * are named by UnionPrize within the boxes; itemOf translates them into item ids where there is
 * one.
 */
#include "data/unions.h"

#include <algorithm>

#include "data/dirty_words.h"
#include "data/items.h"
#include "framework/text.h"

namespace {

constexpr std::size_t longest_name = 30, longest_description = 200;

bool isWithin(int number, int highest) {
    return number >= 1 && number <= highest;
}

using enum UnionPrize;
// The third numbers of each of the three boxes add up to 100.
constexpr UnionBoxRow iron[] = {{orange_gear, 1, 20},    {gems, 2, 20},   {small_booster, 1, 15},
                                {small_speed_up, 1, 15}, {book_1, 1, 10}, {crystals, 10, 20}};
constexpr UnionBoxRow silver[] = {{red_gear, 1, 20},     {spin_ticket, 1, 15},     {crystals, 15, 20},
                                  {gems, 5, 10},         {medium_speed_up, 1, 10}, {book_2, 1, 10},
                                  {small_booster, 2, 15}};
constexpr UnionBoxRow gold[] = {{red_gear, 1, 15},   {spin_ticket, 2, 15}, {crystals, 20, 20},
                                {gems, 10, 10},      {book_3, 1, 10},      {large_speed_up, 1, 15},
                                {big_booster, 1, 15}};

// Prizes without a line here, such as the gears and boosters, get 0 from itemOf. The leading
// colons pick the global constant, since the prize of the same name hides it in this namespace.
constexpr struct {
    UnionPrize prize;
    int item;
} items[] = {{spin_ticket, ::spin_ticket},
             {emergency_ticket, ::emergency_ticket},
             {gems, gem_item},
             {book_1, 60011},
             {book_2, 60012},
             {book_3, 60013},
             {small_speed_up, 60016},
             {medium_speed_up, 60017},
             {large_speed_up, 60018},
             {crystals, crystal_item}};

}  // namespace

int milestonesAt(std::int64_t medals) {
    // A milestone counts as soon as it is met exactly, and the order of the milestones doesn't
    // matter.
    return static_cast<int>(
        std::ranges::count_if(union_milestones, [&](int milestone) { return medals >= milestone; }));
}

std::span<const UnionBoxRow> inUnionBox(int box) {
    switch (box) {
        case 1:
            return iron;
        case 2:
            return silver;
        // Any number other than 1 and 2 gets the gold box, so the result is never empty.
        default:
            return gold;
    }
}

int itemOf(UnionPrize prize) {
    const auto* const found = std::ranges::find(items, prize, [](const auto& one) { return one.prize; });
    return found == std::end(items) ? 0 : found->item;
}

// Each part counts from 1, so a single zero is enough for the badge not to exist.
bool UnionBadge::exists() const {
    return isWithin(icon, icons) && isWithin(ground, grounds) && isWithin(color, colors);
}

bool UnionRules::isValid() const {
    // A door can be cast from a plain number, as TownUnionRow::rules does, so its range is checked
    // as well. This takes closed as the highest value: a door added after it would be refused.
    return isWithin(static_cast<int>(door), static_cast<int>(UnionDoor::closed)) &&
           isWithin(level_limit, level_limits) && isWithin(language, languages) &&
           characters(description) <= longest_description &&
           (description.empty() || isPresentable(description));
}

bool isUnionName(std::string_view name) {
    // Length is measured by characters(), not by the size of the view, and the word filter runs
    // only on names that passed the other two checks.
    return characters(name) <= longest_name && isPresentable(name) && !filterDirtyWords(name).found;
}

Table<UnionQuestRow> UnionQuestRow::table = {
    "task",
    {
        {"type", &Row::type},
        {"parm_1", &Row::first_parameter},
        {"parm_2", &Row::second_parameter},
        {"num", &Row::num},
        {"reward", &Row::reward},
        {"name", &Row::name, text_id},
        {"time", &Row::time},
        {"level", &Row::level},
    },
};

Table<UnionLevelRow> UnionLevelRow::table = {
    "lmlevel",
    {
        {"exp", &Row::exp},
        {"diamond", &Row::diamond},
        {"quanyi_1", &Row::perks},
    },
};

Table<MemberGradeRow> MemberGradeRow::table = {
    "lmpinji",
    {
        {"pinji", &Row::grade},
        {"exp", &Row::exp},
    },
};

Table<RacePrizeRow> RacePrizeRow::table = {
    "lmreward",
    {
        {"reward", &Row::reward, item_id},
        {"num", &Row::num},
        {"type", &Row::type},
    },
};

bool UnionQuestRow::sendsPatients() const {
    return kind() == UnionQuestKind::patients || kind() == UnionQuestKind::super_cure ||
           kind() == UnionQuestKind::super_affix;
}

int UnionQuestRow::goal() const {
    // Cure and money quests keep their goal in the first parameter, the other kinds in num.
    return kind() == UnionQuestKind::cure || kind() == UnionQuestKind::money ? first_parameter : num;
}

int UnionQuestRow::score() const {
    // For quests that send patients the reward is for one of them: 3 with a num of 10 makes 30.
    return sendsPatients() ? reward * num : reward;
}

// A row's exp is where its grade ends: with 100 and 300, a contribution of 99 is in the first
// grade and 100 in the second. From the last exp upwards the last grade stays. This needs exp to
// rise with the id, and at least one row in the table, or back() has nothing to refer to.
const MemberGradeRow& MemberGradeRow::of(std::int64_t contribution) {
    const auto grades = all();
    const auto grade =
        std::ranges::find_if(grades, [&](const Row& grade) { return contribution < grade.exp; });
    return grade != grades.end() ? *grade : grades.back();
}
