/*
 * Checks the tables of quests, goals, achievements, stages, union quests, race prizes and passes
 * against each other and against the English texts. The helpers at the top answer questions that
 * span several tables, such as whether a hospital of some level can treat a patient. The list of
 * rules uses them on the rows of a table, and one test runs the whole list. The remaining tests
 * check totals and look-ups at the exact values where a result changes.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <numeric>
#include <set>

#include "data/expansions.h"
#include "data/goals.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "data/row_rules.h"
#include "data/shops.h"
#include "data/staff.h"
#include "data/stages.h"
#include "data/unions.h"

namespace {

class GoalTables : public testing::Test {
 protected:
    // The texts are needed as well as the tables, since many rules compare a row with its English
    // words.
    static void SetUpTestSuite() {
        loadTables(GAME_RESOURCES "/data");
        loadTexts(GAME_RESOURCES "/data/lang");
    }
};

// The placeholders of a text in their order: "%d of %s" has "ds".
std::string placeholders(int text) {
    std::string found;
    const std::string_view words = getlang(text, "en");
    // Moving on by 2 skips the character after the percent sign, so in "%%d" the second % doesn't
    // start a placeholder. A lone % at the end is ignored, because nothing follows it.
    for (std::size_t at = words.find('%'); at != words.npos && at + 1 < words.size();
         at = words.find('%', at + 2)) {
        if (words[at + 1] == 'd' || words[at + 1] == 's') found += words[at + 1];
    }
    return found;
}

template <std::size_t Count>
bool areChances(const std::array<int, Count>& chances) {
    // The part before the first 0 must make 100, and from there on nothing but zeros may follow.
    // {60, 40, 0, 0} passes, {60, 0, 40, 0} stops at 60, and {100, 0, 5, 0} fails for the 5 behind
    // the gap. Without any 0 the whole array is summed and the second check has nothing to count.
    const auto end = std::ranges::find(chances, 0);
    return std::accumulate(chances.begin(), end, 0) == 100 &&
           std::ranges::count(end, chances.end(), 0) == chances.end() - end;
}

bool hasRoom(int room_type, int level) {
    // An unknown room type counts as not available, so a wrong id in a table shows up as a broken
    // rule.
    const RoomTypeRow* room = RoomTypeRow::get(room_type);
    return room && room->unlock_lv <= level;
}

// Whether a hospital of this level meets such patients and has every room that they need.
bool canTreat(int patient, int level) {
    const PatientRow* kind = PatientRow::get(patient);
    const DiseaseRow* disease = kind ? DiseaseRow::get(kind->disease) : nullptr;
    // A disease that was found implies that the patient was found too, so kind may be read after
    // the first check. A 0 among the diagnosis rooms is an empty place and needs no room.
    return disease && kind->unlock_level <= level && hasRoom(disease->heal, level) &&
           std::ranges::all_of(disease->lv, [&](int room) { return room == 0 || hasRoom(room, level); });
}

bool isTreatedSomewhere(int disease) {
    // Goes from the disease to the patients who bring it, as a disease without patients never
    // comes. 200 is also the highest level that the rule for stages below accepts.
    return std::ranges::any_of(PatientRow::all(), [disease](const auto& patient) {
        return patient.disease == disease && canTreat(patient.id, 200);
    });
}

// Some stories fit every room.
bool namesNoOtherRoom(const MainQuestRow& quest) {
    // Fails when the words name some room but not the quest's own. Words that name their own room
    // and others besides pass. The target must be an existing room; the rules check that first, in
    // the same && chain.
    const std::string_view words = getlang(quest.desc, "en");
    const auto isNamed = [&](const RoomTypeRow& room) {
        return words.find(getlang(room.name, "en")) != words.npos;
    };
    return isNamed(*RoomTypeRow::get(quest.target)) || std::ranges::none_of(RoomTypeRow::all(), isNamed);
}

// As the laboratory shows it. The pharmacy has its first level from the beginning: that is no research.
bool namesNoOtherLevel(const MainQuestRow& quest) {
    constexpr int pharmacy = 200;
    // Looks at the first digit from 1 to 9; words without one pass. The comparison adds 1 for the
    // pharmacy: its quest with number 2 has to speak of level 3, that of any other room of level
    // 2.
    const std::string_view words = getlang(quest.desc, "en");
    const auto level = words.find_first_of("123456789");
    return level == words.npos || words[level] - '0' == quest.number + (quest.target == pharmacy);
}

// The first rooms every hospital has; all others the line asks for.
bool isAskedForBefore(int room, const MainQuestRow& quest) {
    constexpr int practice = 100, pharmacy = 200;
    // What came between two others later has two more digits than they.
    const auto place = [](int id) { return id < 100'000 ? id * 100 : id; };
    // Ids of five digits are multiplied by 100 to compare with the longer ones: 20001 becomes
    // 2000100, so 2000150 comes after it and before 20002. Room 0 is an empty place in a disease's
    // list and needs no asking. The place must be strictly smaller, so a quest doesn't count as
    // its own forerunner.
    return room == 0 || room == practice || room == pharmacy ||
           std::ranges::any_of(MainQuestRow::all(), [&](const auto& other) {
               return QuestGoal(other.tp) == QuestGoal::have_rooms && other.target == room &&
                      place(other.id) < place(quest.id);
           });
}

bool isOneOf(int value, std::initializer_list<int> values) {
    return std::ranges::find(values, value) != values.end();
}

// Each entry ties a sentence to a check on one row of the named table. The list is built when the
// program starts, before the suite loads its tables, so look-ups belong inside the lambdas, which
// run later. Most checks have the form "not concerned, or it holds", so a row that a rule isn't
// about passes it.
const RowRule rules[] = {
    every<MainQuestRow>(
        "the main reward is one that the game can show",
        [](const auto& quest) {
            const bool is_book = quest.reward >= 60011 && quest.reward <= 60015;
            return is_book || isOneOf(quest.reward, {60000, 60001, 60002, 60003, 60005, 60006, 60007});
        }),
    every<MainQuestRow>("a piece of equipment or a rune on top, not both",
                        [](const auto& quest) { return !quest.reward_equip || !quest.reward_rune; }),
    every<MainQuestRow>("a cure rate is a whole percentage of a disease",
                        [](const auto& quest) {
                            // The number counts hundredths of a percent: 8000 is 80 percent and
                            // passes, 8050 doesn't.
                            return QuestGoal(quest.tp) != QuestGoal::cure_rate ||
                                   (DiseaseRow::get(quest.target) && quest.number % 100 == 0);
                        }),
    every<MainQuestRow>("a goal that needs a disease or a room has one, and its words a place for it",
                        [](const auto& quest) {
                            // The placeholders must match what the goal fills in: "d" for a level,
                            // "s" for the name of a disease or room, nothing for the rest. A new
                            // kind of goal whose name takes a value needs a case here, or it falls
                            // under the default and must have no placeholder. The row look-up
                            // stands first in each chain because the helpers after it dereference
                            // the room.
                            switch (QuestGoal(quest.tp)) {
                                case QuestGoal::reach_level:
                                    return placeholders(quest.name) == "d";
                                case QuestGoal::cure_disease:
                                case QuestGoal::cure_rate:
                                    return DiseaseRow::get(quest.target) && placeholders(quest.name) == "s";
                                case QuestGoal::have_rooms:
                                    return RoomTypeRow::get(quest.target) &&
                                           placeholders(quest.name) == "s" && namesNoOtherRoom(quest);
                                case QuestGoal::reach_research:
                                    return RoomTypeRow::get(quest.target) &&
                                           placeholders(quest.name) == "s" && namesNoOtherRoom(quest) &&
                                           namesNoOtherLevel(quest);
                                default:
                                    return placeholders(quest.name).empty();
                            }
                        }),
    every<MainQuestRow>(
        "whoever is to be cured can be, in rooms that the line has asked for",
        [](const auto& quest) {
            const bool is_about_illness = isOneOf(quest.tp, {static_cast<int>(QuestGoal::cure_disease),
                                                             static_cast<int>(QuestGoal::cure_rate)});
            // For other goals the target need not be a disease, so they have to leave before the
            // look-up below.
            if (!is_about_illness) return true;
            const auto& disease = *DiseaseRow::get(quest.target);
            // Asks for the room that heals and for each diagnosis room. Level alone isn't enough
            // here: the earlier quests must have led the player to build them.
            return isTreatedSomewhere(disease.id) && isAskedForBefore(disease.heal, quest) &&
                   std::ranges::all_of(disease.lv, [&](int room) { return isAskedForBefore(room, quest); });
        }),
    every<MainQuestRow>(
        "where those of the same day count that came before, nobody is asked for more of them",
        [](const auto& quest) {
            // These goals also count what was done earlier on the same day, so words that ask for
            // additional ones would promise the wrong thing.
            const bool counts_from_morning =
                isOneOf(quest.tp,
                        {static_cast<int>(QuestGoal::rescue), static_cast<int>(QuestGoal::finish_daily_quest),
                         static_cast<int>(QuestGoal::buy_device), static_cast<int>(QuestGoal::spin_wheel),
                         static_cast<int>(QuestGoal::win_stage)});
            const std::string_view words = getlang(quest.desc, "en");
            // The spaces around "more" keep longer words that contain it from matching.
            return !counts_from_morning ||
                   (words.find(" more ") == words.npos && words.find("another") == words.npos);
        }),
    every<GoalRow>("whoever is to be cured for a goal comes to some hospital, and can be treated there",
                   [](const auto& goal) {
                       return std::ranges::all_of(goal.tp, [](int tp) {
                           const GoalKind* const kind = goalKind(tp);
                           // An unknown kind of goal fails the rule. A disease of 0 means that the
                           // goal isn't about one.
                           return kind && (!kind->disease || isTreatedSomewhere(kind->disease));
                       });
                   }),
    every<GoalRow>("the words tell what counts only from now on",
                   [](const auto& goal) {
                       for (std::size_t part = 0; part < goal.tp.size(); ++part) {
                           // Relies on the order of GoalMeasure: everything up to union_points
                           // counts from now on, what comes after it doesn't. A new measure has to
                           // be placed on the right side of that border.
                           const bool from_now_on =
                               goalKind(goal.tp[part])->measure <= GoalMeasure::union_points;
                           const std::string_view words = getlang(goal.desc[part], "en");
                           const bool says_so =
                               words.find(" more ") != words.npos || words.find("from now on") != words.npos;
                           // Works in both directions: a goal that starts from zero must say so,
                           // and one that counts earlier deeds must not claim otherwise.
                           if (from_now_on != says_so) return false;
                       }
                       return true;
                   }),
    every<DailyQuestRow>("every reward has its number",
                         [](const auto& quest) {
                             for (std::size_t slot = 0; slot < quest.reward_type.size(); ++slot) {
                                 // Type and number belong together by slot, so a slot has both or
                                 // neither.
                                 if (quest.reward_type[slot].has_value() !=
                                     quest.reward_num[slot].has_value())
                                     return false;
                             }
                             // Empty slots are allowed, but not the first: every quest pays
                             // something.
                             return quest.reward_type[0].has_value();
                         }),
    every<DailyQuestRow>(
        "the text has a place for a number that the server chooses",
        [](const auto& quest) { return placeholders(quest.quest_des) == (quest.require_num ? "" : "d"); }),
    every<AchievementRow>("the next step of a chain takes more",
                          [](const auto& step) {
                              // A chain is the run of neighbouring ids with the same small_type.
                              // Its last step has no follower of that type and passes. Equal
                              // targets fail, since two steps would then be reached at once.
                              const AchievementRow* next = AchievementRow::get(step.id + 1);
                              return !next || next->small_type != step.small_type ||
                                     next->target_1 > step.target_1;
                          }),
    every<AchievementRow>("the steps of a chain stand together",
                          [](const auto& step) {
                              // A step passes if its neighbour before belongs to the chain, or if
                              // it is the chain's first. With ids 5, 6 and 9 of one type, 9 fails:
                              // 8 is no part of the chain and 5 comes earlier. The rule above
                              // looks no further than the next id and would miss such a split.
                              const AchievementRow* before = AchievementRow::get(step.id - 1);
                              return (before && before->small_type == step.small_type) ||
                                     std::ranges::none_of(step.all(), [&](const auto& other) {
                                         return other.small_type == step.small_type && other.id < step.id;
                                     });
                          }),
    every<AchievementRow>("it counts a goal, the cures of a disease or a hired kind of staff",
                          [](const auto& step) {
                              // small_type has three meanings: below 1000 it is a goal, otherwise
                              // the id of a disease or of a kind of staff. A disease must also be
                              // one that some hospital can treat.
                              return step.small_type < 1000 || isTreatedSomewhere(step.small_type) ||
                                     EmployeeRow::get(step.small_type);
                          }),
    every<AchievementRow>("it has a name and says what to do",
                          [](const auto& step) { return step.name > 0 && step.text > 0; }),
    every<AchievementRow>(
        "an avatar has its picture, and only an avatar",
        [](const auto& step) { return step.avatar_img.has_value() == (step.avatar_reward == 1); }),
    every<AchievementRow>(
        "not 1209 to 1216 or 1513, whose progress the game drops",
        [](const auto& step) { return step.id != 1513 && (step.id < 1209 || step.id > 1216); }),

    every<StageRow>("chances make 100 and end at the first 0",
                    [](const auto& stage) { return areChances(stage.r); }),
    every<StageRow>("everybody whom it sends can be treated at its level",
                    [](const auto& stage) {
                        // Empty places are 0. The level tested is the one at which the stage
                        // opens, the lowest at which it can be played.
                        return std::ranges::all_of(
                            stage.p, [&](int kind) { return kind == 0 || canTreat(kind, stage.unlock); });
                    }),
    every<StageRow>(
        "more stars take less time",
        [](const auto& stage) { return stage.time[2] < stage.time[1] && stage.time[1] < stage.time[0]; }),
    every<StageRow>(
        "three stars give the stage's own box",
        [](const auto& stage) { return stage.type[2] == 100000 + stage.id && stage.reward[2] == 1; }),
    every<StageRow>("a goal names a disease when it counts its cures, and the stage sends it",
                    [](const auto& stage) {
                        // target, num and patient_id are parallel: the same index describes one
                        // goal.
                        for (std::size_t goal = 0; goal < stage.target.size(); ++goal) {
                            const bool counts = StageGoal(stage.target[goal]) == StageGoal::cure;
                            const bool sends = std::ranges::any_of(stage.p, [&](int kind) {
                                return kind && PatientRow::get(kind)->disease == stage.patient_id[goal];
                            });
                            // A goal that counts cures needs a disease that one of the stage's
                            // patients brings. Any other goal must leave the field at 0, so a
                            // leftover id is caught too.
                            if (counts ? !sends : stage.patient_id[goal] != 0) return false;
                        }
                        return true;
                    }),
    every<StageRow>("enough patients come for its goals",
                    [](const auto& stage) {
                        for (std::size_t goal = 0; goal < stage.target.size(); ++goal) {
                            // For these two kinds at least twice as many patients must come as the
                            // goal asks for: a goal of 10 needs 20.
                            if (isOneOf(stage.target[goal], {802, 806}) && stage.number < 2 * stage.num[goal])
                                return false;
                        }
                        return true;
                    }),
    every<StageRow>("it opens after the one before, and some hospital can reach it",
                    [](const auto& stage) {
                        const StageRow* before = StageRow::get(stage.id - 1);
                        // Neighbours may open at the same level, but a later stage must not open
                        // earlier than the one before it. The stage without a predecessor must be
                        // open by level 9.
                        return before ? before->unlock <= stage.unlock && stage.unlock <= 200
                                      : stage.unlock <= 9;
                    }),
    every<StageRow>("its map is a scene",
                    [](const auto& stage) { return ExpansionRow::get(stage.map)->type == 1; }),
    every<StageBoxRow>("the chances of a box make 1000",
                       [](const auto& box) {
                           // Each column is a share of 1000, so a new kind of content must be
                           // added to this sum as well.
                           return box.card_r + box.speed_up_books + box.equip_black_r + box.equip_purple_r +
                                      box.equip_red_r + box.equip_yellow_r + box.exp_r + box.gold_r +
                                      box.experience_books + box.large_experience_books + box.money_r +
                                      box.rune_big_r + box.rune_small_r ==
                                  1000;
                       }),

    every<UnionQuestRow>("patients come with their own disease, to a hospital that can treat them",
                         [](const auto& quest) {
                             // canTreat is false for an unknown patient, so the look-up after it
                             // finds a row.
                             return !quest.sendsPatients() ||
                                    (canTreat(quest.first_parameter, quest.level) &&
                                     PatientRow::get(quest.first_parameter)->disease ==
                                         quest.second_parameter);
                         }),
    every<UnionQuestRow>("a stage to win is open at the quest's level",
                         [](const auto& quest) {
                             // Otherwise the union could be set a stage that isn't open yet at
                             // that level.
                             return quest.kind() != UnionQuestKind::challenge ||
                                    StageRow::get(quest.first_parameter)->unlock <= quest.level;
                         }),
    every<UnionQuestRow>(
        "the text has a place for what the kind fills in",
        [](const auto& quest) {
            const bool is_stage = quest.kind() == UnionQuestKind::challenge;
            // The order counts, not just the number: quests with patients name the amount first
            // and then who, a stage quest names the stage first. A text with the two swapped would
            // be filled in wrongly.
            return placeholders(quest.name) == (quest.sendsPatients() ? "ds" : is_stage ? "sd" : "d");
        }),
    every<UnionQuestRow>(
        "it scores 100 to 300",
        [](const auto& quest) { return quest.goal() > 0 && quest.score() >= 100 && quest.score() <= 300; }),
    every<RacePrizeRow>(
        "the type fits the item",
        [](const auto& choice) {
            // Gear starts at 63100 and has type 2, the listed currencies have type 1, and all else
            // must be type 3. So 60065 needs type 1 and 60011 type 3.
            const bool is_gear = choice.reward >= 63100;
            const bool is_currency = isOneOf(choice.reward, {60000, 60001, 60002, 60003, 60005, 60065});
            return choice.type == (is_gear ? 2 : is_currency ? 1 : 3);
        }),
    every<RacePrizeRow>("a tier counts up from its thousand, currencies first",
                        [](const auto& choice) {
                            // The id that ends in 000 opens a tier and needs nothing before it.
                            // Each later one needs its direct predecessor, so a tier has no gaps.
                            // A currency must follow a currency, which keeps them all in front:
                            // once another type has come, type 1 can't return.
                            const RacePrizeRow* before = RacePrizeRow::get(choice.id - 1);
                            return choice.id % 1000 == 0 ||
                                   (before && (choice.type != 1 || before->type == 1));
                        }),

    every<PassQuestRow>("the text has a place for the number",
                        [](const auto& quest) { return placeholders(quest.quest_des) == "d"; }),
    every<PassLevelRow>(
        "a level without a normal reward has no picture for it",
        [](const auto& level) { return level.pt_reward_img.has_value() == (level.pt_num > 0); }),
};

TEST_F(GoalTables, KeepTheirRules) {
    // A rule added to the list above is run from here without a test of its own.
    expectToHold(rules);
}

TEST_F(GoalTables, ThePointsReachTheLastMedal) {
    int points = 0;
    // Adds up the points of all achievements. If rewards are lowered until the sum falls short of
    // medal 1025, nobody could earn it any more.
    for (const AchievementRow& step : AchievementRow::all()) points += step.point_reward;
    EXPECT_EQ(MedalRow::of(points).id, 1025) << points;
}

TEST_F(GoalTables, EveryAvatarCanBeEarnedOnce) {
    std::set<std::string_view> avatars;
    for (const AchievementRow& step : AchievementRow::all()) {
        if (!step.avatar_img) continue;
        // insert reports false for a picture that is there already, so the message names the
        // second step that gives it.
        EXPECT_TRUE(avatars.insert(*step.avatar_img).second) << step.id;
    }
    // A fixed number, so adding or removing an avatar in the table means changing it here as well.
    EXPECT_EQ(avatars.size(), 121u);
}

TEST_F(GoalTables, EveryRoundOfTheCalendarHasItsDays) {
    for (int round = 1; round <= LoginDayRow::rounds; ++round) {
        for (int day = 1; day <= LoginDayRow::days; ++day) {
            // The id is made of round and day: day 3 of round 2 is 2003.
            EXPECT_NE(LoginDayRow::get(round * 1000 + day), nullptr) << round << ", " << day;
        }
    }
}

TEST_F(GoalTables, MedalsFollowThePoints) {
    // Each case gives the points, then the medal's id and the points still missing. The change is
    // tested from both sides: 200 is 1 short, 201 is already medal 1002 and needs 150 more. Far
    // beyond the end the last medal stays and nothing is missing.
    const std::pair<int, std::pair<int, int>> cases[] = {
        {0, {1001, 201}}, {200, {1001, 1}}, {201, {1002, 150}}, {6700, {1025, 1}}, {9000, {1025, 0}},
    };
    for (const auto& [points, expected] : cases) {
        const MedalRow& medal = MedalRow::of(points);
        EXPECT_EQ(std::pair(medal.id, medal.pointsToNext(points)), expected) << points;
    }
}

TEST_F(GoalTables, GradesFollowTheContribution) {
    // The three numbers are exp, title and stars. exp is the contribution at which the grade ends:
    // 0 belongs to the grade up to 350, while 350 itself is in the next. The largest int lies
    // beyond the last limit and must still find the last grade.
    const std::pair<int, std::array<int, 3>> cases[] = {
        {0, {350, 1, 1}},
        {350, {750, 1, 2}},
        {2200, {2800, 2, 1}},
        {1500000, {99999999, 8, 5}},
        {INT32_MAX, {99999999, 8, 5}},
    };
    for (const auto& [contribution, expected] : cases) {
        const MemberGradeRow& grade = MemberGradeRow::of(contribution);
        EXPECT_EQ((std::array{grade.exp, grade.title(), grade.stars()}), expected) << contribution;
    }
}

TEST_F(GoalTables, AStageGrowsWithTheHospital) {
    // The number of patients grows in steps of levels, not with each one: 125 and 139 give 135,
    // and 140 gives 149.
    const StageRow& stage = *StageRow::get(28);
    EXPECT_EQ((std::array{stage.patientsAt(125), stage.patientsAt(139), stage.patientsAt(140)}),
              (std::array{135, 135, 149}));
    // The chances are added up and a draw on the border belongs to the lower patient: up to 25 the
    // first, 26 to 50 the second, 51 to 100 the third. That is why the chances of a stage have to
    // make 100.
    EXPECT_EQ((std::array{stage.patientFor(25), stage.patientFor(26), stage.patientFor(50),
                          stage.patientFor(51), stage.patientFor(100)}),
              (std::array{306700, 306000, 306000, 301400, 301400}));
    // The time limits are inclusive: 480 seconds still earn three stars and 750 still two.
    EXPECT_EQ(
        (std::array{stage.starsFor(480), stage.starsFor(481), stage.starsFor(750), stage.starsFor(751)}),
        (std::array{3, 2, 2, 1}));
}

}  // namespace
