#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <set>
#include <utility>

#include "data/applicants.h"
#include "data/care_rules.h"
#include "data/crowd.h"
#include "data/devices.h"
#include "data/goals.h"
#include "data/items.h"
#include "data/patients.h"
#include "data/prices.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/staff_rules.h"
#include "data/stages.h"

// Plays the game through with the shipped tables, an evening at first and then an hour a day, and watches the
// purse. docs/balance.md says how to turn what this finds wrong; ./test -R Balance -V shows the whole walk.

namespace {

// What the player and the hospital are like. The simulation will tell better.
constexpr double staff_speed = 0.75;   // of the time that a visit takes with beginners
constexpr double walk_seconds = 12;    // from one room to the next
constexpr double cured = 0.85;         // of those who come
constexpr double rooms_busy = 0.55;    // of the time: bench_evening measures it
constexpr double money_left = 0.7;     // after raises, repairs, studies and better staff
constexpr double first_evening = 4;    // hours
constexpr double daily_quests = 3;     // on an evening: bench_evening counts them
constexpr double emergencies = 1.1;    // in an hour, with everybody saved: likewise
constexpr double of_one_illness = 40;  // cured in an hour while a goal asks for it
constexpr double cards_in_a_day = 16;  // of each colour, from cured patients: more don't count
constexpr int wage = 3500;             // for whoever works in a new room
constexpr int comfort = 2300;          // plants and heaters for each patient in the house

struct Takings {
    double money = 0;
    double exp = 0;
    double work_seconds = 0;
    double stay_seconds = 0;
    double cards = 0;  // of each colour

    void add(const Takings& other, double times) {
        money += other.money * times;
        exp += other.exp * times;
        work_seconds += other.work_seconds * times;
        stay_seconds += other.stay_seconds * times;
        cards += other.cards * times;
    }
};

class Player {
 public:
    int level = 1;
    double hours = 0;
    double purse;
    std::map<int, int> rooms{{99, 1}, {100, 1}, {200, 1}};
    std::map<int, int> best_levels, other_levels;  // of each type, the best room and all others
    std::map<int, int> unpaid;  // rooms and research that have opened, with the level that opened them
    double cards = 0;           // for land, of each colour
    std::set<int> lands;        // that they have opened

    Player() : purse(new_hospital_purse.money) {
        for (const auto& [type, number] : rooms) purse -= roomPrice(type, 0)->money + wage;
    }

    void reachNextLevel() {
        const Takings hour = earnedInAnHour();
        const double time = HospitalLevelRow::get(level)->exp / hour.exp;
        hours += time;
        purse += hour.money * time * money_left;
        cards += hour.cards * time;
        ++level;
        const HospitalLevelRow& row = *HospitalLevelRow::get(level);
        if (row.unlock5 == money_item) purse += row.num5;
        if (row.unlock6 >= blue_card && row.unlock6 <= purple_card) cards += row.num6 / 3.0;
        openLands();
        for (const RoomTypeRow& room : RoomTypeRow::all()) {
            if (room.unlock_lv == level) unpaid[room.id] = level;
        }
        for (const ResearchRow& tech : ResearchRow::all()) {
            if (tech.unlock_lv == level && tech.level > 1) unpaid[tech.id] = level;
        }
    }

    // First what is new, then comfort, more rooms while there is land, and better ones. False when nothing is
    // left to wish for.
    bool shop() {
        std::erase_if(unpaid, [&](const auto& entry) {
            const int id = entry.first;
            const ResearchRow* before = ResearchRow::get(id - 1);
            if (!pay(before ? before->upgrade_money : roomPrice(id, 0)->money + wage)) return false;
            if (!before) rooms[id] = 1;
            return true;
        });
        return !unpaid.empty() || !buyComfort() || !buyRooms() || !buyRoomLevels();
    }

    // In percent of what a cure teaches, or of what it pays: by the upgrade that brings most of those that
    // are open.
    double mostFromAnUpgrade() {
        const Takings now = patient();
        double most = 0;
        for (const auto& [type, number] : rooms) {
            int& reached = best_levels[type];
            const RoomLevelRow* const next = roomUpgrade(type, reached, level);
            if (!next || next->unlock > level) continue;
            const int before = std::exchange(reached, next->level());
            const Takings then = patient();
            reached = before;
            most = std::max({most, 100 * (then.exp / now.exp - 1), 100 * (then.money / now.money - 1)});
        }
        return most;
    }

    Takings earnedInAnHour() const {
        Takings all;
        // What there is once a day is spread over the hours of that day.
        const double days = hours < first_evening ? 1 / first_evening : 1;
        all.add(patient(), patientsInAnHour());
        all.cards = std::min(all.cards, cards_in_a_day * days);
        if (level < 4) return all;
        all.add(dailyQuest(), daily_quests * days);
        const MissionPayRow& reward = *MissionPayRow::get(level);
        // Five praises, one of the two each.
        all.add({double(reward.thank_money), double(reward.thank_exp)}, 2.5 * days);
        all.money += 2 * days * SafeLevelRow::get(boxLevel())->max_money;
        if (const EmergencyRow* emergency = EmergencyRow::get(80000 + 10 * level + 1)) {
            all.add({double(emergency->item_num), double(emergency->exp)}, emergency->num * cured);
            all.cards += 1.0 / 3;
        }
        return all;
    }

    double patientsInAnHour() const {
        const Takings one = patient();
        return std::min({3600.0 / flow().frequency, 3600 * crowdAt(level) / one.stay_seconds,
                         double(flow().cap), 3600 * workingRooms() * rooms_busy / one.work_seconds});
    }

    int workingRooms() const {
        int count = 0;
        for (const auto& [type, number] : rooms) count += type < 300 ? number : 0;
        return count;
    }

 private:
    const PatientFlowRow& flow() const { return *PatientFlowRow::get(8000 + level); }

    static int levelIn(const std::map<int, int>& levels, int room_type) {
        const auto found = levels.find(room_type);
        return found == levels.end() ? 0 : found->second;
    }

    Takings visit(int room_type, int money_index) const {
        const RoomTypeRow& room = *RoomTypeRow::get(room_type);
        const RoomLevelRow& best = *RoomLevelRow::of(room_type, levelIn(best_levels, room_type));
        const RoomLevelRow& other = *RoomLevelRow::of(room_type, levelIn(other_levels, room_type));
        const auto number = rooms.contains(room_type) ? rooms.at(room_type) : 1;
        const double money = other.money + double(best.money - other.money) / number;
        const double seconds = best.work_cd * staff_speed;
        return {room.heal_money * money_index / 10.0 + money, double(room.exp + best.exp), seconds,
                seconds + walk_seconds};
    }

    // Who comes at this level, and what part of all they are.
    const std::map<int, double>& arriving() const {
        static std::map<int, std::map<int, double>> by_level;
        const bool is_new = !by_level.contains(level);
        auto& shares = by_level[level];
        for (int roll = 1; roll <= 100 && is_new; ++roll) {
            const auto kinds = arrivingKinds(level, initPatient(level), roll);
            for (const int kind : kinds) shares[kind] += 0.01 / static_cast<double>(kinds.size());
        }
        return shares;
    }

    double learned() const { return learnedWith(std::max(3, static_cast<int>(usualStars(level))), level); }

    // What a patient brings on average.
    Takings patient() const {
        Takings all;
        for (const auto& [kind, share] : arriving()) {
            const DiseaseRow& disease = *DiseaseRow::get(PatientRow::get(kind)->disease);
            Takings way = visit(99, disease.money_index);
            for (const int room_type : disease.lv) {
                if (room_type) way.add(visit(room_type, disease.money_index), 1);
            }
            way.exp *= cured;  // who leaves uncured teaches nothing
            all.add(way, share);
            all.add(visit(disease.heal, disease.money_index), share * cured);
            if (disease.drop_item >= blue_card && disease.drop_item <= purple_card)
                all.cards += share * cured * disease.drop_rate / 10000 / 3;
        }
        all.exp *= learned();
        return all;
    }

    // One that the server measures out, on average.
    Takings dailyQuest() const {
        Takings all;
        int kinds = 0;
        for (const DailyQuestRow& row : DailyQuestRow::all()) {
            if (row.require_num || row.trigger_lv > level) continue;
            ++kinds;
            for (std::size_t i = 0; i < row.reward_type.size(); ++i) {
                const double amount = row.reward_num[i].value_or(0);
                const MissionPayRow& pay = *MissionPayRow::get(level);
                all.money += row.reward_type[i] == money_item ? amount * pay.quest_money : 0;
                all.exp += row.reward_type[i] == experience_item ? amount * pay.quest_exp : 0;
            }
        }
        return {all.money / kinds, all.exp / kinds};
    }

    // Half as high as it may be: the cards are needed for land too.
    int boxLevel() const {
        int top = 1;
        while (SafeLevelRow::get(top + 1) && SafeLevelRow::get(top + 1)->unlock_level <= level) ++top;
        return std::max(1, top / 2);
    }

    void openLands() {
        for (const LandRow& land : LandRow::all()) {
            if (land.unlock_level > level || land.num[0] > cards || lands.contains(land.id)) continue;
            cards -= land.num[0];
            lands.insert(land.id);
        }
    }

    // The rooms of ten by ten tiles that the open lands hold, less three for the staff.
    int roomsThatFit() const {
        int count = 9;
        for (const auto& [land, places] : {std::pair{91, 3}, {92, 6}, {93, 6}, {94, 4}, {95, 6}}) {
            if (lands.contains(land)) count += places;
        }
        return count;
    }

    bool pay(double price) {
        if (price > purse) return false;
        purse -= price;
        return true;
    }

    bool buyComfort() {
        const double wanted = comfort * patientsInAnHour() * patient().stay_seconds / 3600;
        if (wanted <= comfort_) return true;
        if (!pay(wanted - comfort_)) return false;
        comfort_ = wanted;
        return true;
    }

    bool buyRooms() {
        while (workingRooms() < roomsThatFit() && patientsInAnHour() < 0.95 * 3600 / flow().frequency) {
            auto fewest = rooms.find(100);
            for (auto room = fewest; room != rooms.lower_bound(300); ++room) {
                if (room->second < fewest->second) fewest = room;
            }
            if (!pay(roomPrice(fewest->first, 1)->money + wage)) return false;
            ++fewest->second;
        }
        return true;
    }

    // One room of each type is improved first: it alone counts for what a cure teaches.
    bool buyRoomLevels() { return improve(best_levels, 0) && improve(other_levels, 1); }

    // First what teaches most for its price, then the cheapest. `left_out` of each type are not among these.
    bool improve(std::map<int, int>& levels, int left_out) {
        for (;;) {
            const RoomLevelRow* best = nullptr;
            double price = 0, least = 0;
            const double before = patient().exp;
            for (const auto& [type, number] : rooms) {
                const RoomLevelRow* next = roomUpgrade(type, levelIn(levels, type), level);
                const double all = next ? double(next->cost) * (left_out ? number - left_out : 1) : 0;
                if (all <= 0 || next->unlock > level) continue;
                const int reached = std::exchange(levels[type], next->level());
                const double for_a_lesson = all / (1 + patient().exp - before);
                levels[type] = reached;
                if (best && for_a_lesson >= least) continue;
                best = next;
                price = all;
                least = for_a_lesson;
            }
            if (!best) return true;
            if (!pay(price)) return false;
            levels[best->id / 100] = best->level();
        }
    }

    double comfort_ = 0;
};

class Balance : public testing::Test {
 protected:
    Balance() { loadTables(std::filesystem::path(GAME_RESOURCES) / "data"); }
};

TEST_F(Balance, EveryLevelOpensSomething) {
    std::set<int> opened;
    for (const RoomTypeRow& room : RoomTypeRow::all()) opened.insert(room.unlock_lv);
    for (const ResearchRow& tech : ResearchRow::all()) opened.insert(tech.unlock_lv);
    for (const LandRow& land : LandRow::all()) opened.insert(land.unlock_level);
    for (const SafeLevelRow& facility : SafeLevelRow::all()) opened.insert(facility.unlock_level);
    for (const DeviceRow& device : DeviceRow::all()) {
        if (device.tp) opened.insert(device.unlock_lv);
    }
    for (int level = 2; level <= 70; ++level)
        EXPECT_TRUE(opened.contains(level)) << "nothing new at level " << level;
    for (const RoomLevelRow& room_level : RoomLevelRow::all()) opened.insert(room_level.unlock);
    for (int level = 71; level <= 200; ++level)
        EXPECT_TRUE(opened.contains(level)) << "nothing new at level " << level;
}

// Whoever can't pay for a new room sends those home who need it, and is late for the next one too. In the
// first evenings a part of it is earned with patients.
TEST_F(Balance, ALevelPaysForTheRoomsThatItOpens) {
    constexpr int all_from_level = 20;
    for (int level = 5; level <= 200; ++level) {
        int price = 0;
        for (const RoomTypeRow& room : RoomTypeRow::all())
            price += room.unlock_lv == level ? room.need_money : 0;
        EXPECT_LE(level < all_from_level ? price / 2 : price, HospitalLevelRow::get(level)->num5)
            << "at level " << level;
    }
}

TEST_F(Balance, NoNewRoomStandsEmptyForLong) {
    constexpr int longest = 2;
    for (const RoomTypeRow& room : RoomTypeRow::all()) {
        if (room.id < 100 || room.id >= 300) continue;
        const int soon = room.unlock_lv + longest;
        EXPECT_TRUE(std::ranges::any_of(
            PatientRow::all(),
            [&](const PatientRow& patient) {
                const DiseaseRow& disease = *DiseaseRow::get(patient.disease);
                return patient.unlock_level <= soon && patient.id != important_patient &&
                       (disease.heal == room.id || std::ranges::count(disease.lv, room.id));
            }))
            << "nobody needs room " << room.id << " before level " << soon;
    }
}

TEST_F(Balance, NobodyComesBeforeTheirResearch) {
    for (const PatientRow& patient : PatientRow::all()) {
        EXPECT_TRUE(std::ranges::any_of(ResearchRow::all(),
                                        [&](const ResearchRow& research) {
                                            return research.unlock_lv <= patient.unlock_level &&
                                                   std::ranges::count(research.disease_all, patient.disease);
                                        }))
            << "nobody can treat " << patient.id << " at level " << patient.unlock_level;
    }
}

TEST_F(Balance, EveryUpgradeBringsSomething) {
    const auto gives = [](const RoomLevelRow& level) {
        return std::array{level.work_cd,      level.money,         level.exp,        level.ability,
                          level.energy_staff, level.mood_staff,    level.exp1,       level.patient_mood,
                          level.patient_warm, level.patient_water, level.patient_die};
    };
    for (const RoomLevelRow& level : RoomLevelRow::all()) {
        const RoomLevelRow* const next = RoomLevelRow::get(level.id + 1);
        if (!next) continue;
        EXPECT_NE(gives(level), gives(*next)) << level.id << " and " << next->id;
    }
}

TEST_F(Balance, NoUpgradeIsCheaperThanTheOneBeforeOrMuchSlowerToPay) {
    for (const RoomTypeRow& room : RoomTypeRow::all()) {
        double visits_before = 0;
        for (int level = 1; level <= RoomLevelRow::top_level; ++level) {
            const RoomLevelRow &before = *RoomLevelRow::of(room.id, level - 1),
                               &now = *RoomLevelRow::of(room.id, level);
            EXPECT_GE(now.cost, before.cost) << "room level " << now.id;
            // Later, one learns in most rooms, and the price follows that.
            constexpr int grown_up = 20;
            if (!room.heal_money || now.unlock >= grown_up) continue;
            const double visits = double(now.cost) / (now.money - before.money);
            EXPECT_TRUE(level == 1 || visits <= 2 * visits_before) << "room level " << now.id;
            visits_before = visits;
        }
    }
}

TEST_F(Balance, MoneyIsShortAndNeverHopeless) {
    Player player;
    EXPECT_GE(player.purse, 0) << "the tutorial can't be paid";
    std::map<int, double> hours;
    std::printf(
        "level    hours      purse  patients/h  experience/h   money/h  rooms  unpaid  lands  cards\n");
    while (player.level < 200) {
        player.reachNextLevel();
        const bool has_wishes = player.shop();
        hours[player.level] = player.hours;
        if (player.level <= 10 || player.level % 10 == 0) {
            const Takings hour = player.earnedInAnHour();
            std::printf("%5d %8.2f %10.0f %11.0f %13.0f %9.0f %6d %7zu %6zu %6.0f\n", player.level,
                        player.hours, player.purse, player.patientsInAnHour(), hour.exp, hour.money,
                        player.workingRooms(), player.unpaid.size(), player.lands.size(), player.cards);
        }
        for (const auto& [id, opened] : player.unpaid) {
            EXPECT_LE(player.level - opened, 3)
                << id << " opened at level " << opened << " and can't be paid yet";
        }
        for (const LandRow& land : LandRow::all()) {
            EXPECT_TRUE(player.lands.contains(land.id) || player.level - land.unlock_level <= 3)
                << "the cards for land " << land.id << " are not there at level " << player.level;
        }
        EXPECT_TRUE(has_wishes || player.level < 9 || player.level > 190)
            << "at level " << player.level << " money has nothing left to buy";
    }
    EXPECT_LT(hours[2] * 60, 3);
    EXPECT_LT(hours[5] * 60, 31);
    EXPECT_LT(hours[10], first_evening);
    // Less than a month of an hour a day.
    EXPECT_NEAR(hours[50], 25, 4);
}

// Of many small upgrades none is a wish.
TEST_F(Balance, InAGrownHospitalThereIsAlwaysAnUpgradeThatIsFelt) {
    constexpr int felt = 5, last_that_somebody_played = 70;
    Player player;
    while (player.level < last_that_somebody_played) {
        player.reachNextLevel();
        player.shop();
        if (player.level <= RoomLevelRow::leaps_from) continue;
        EXPECT_GE(player.mostFromAnUpgrade(), felt) << "percent at level " << player.level;
    }
}

// When levels take more, they have to bring more: python3 tools/tables.
TEST_F(Balance, RewardsInExperienceStayTheSamePartOfALevel) {
    constexpr int grown_up = 30;
    const auto parts = [](int level) {
        const double whole = HospitalLevelRow::get(level)->exp;
        const auto& pay = *MissionPayRow::get(level);
        const EmergencyRow& colds = *EmergencyRow::at(level, 3);
        return std::array{pay.thank_exp / whole, pay.exp_level / whole, colds.num * colds.exp / whole};
    };
    const auto usual = parts(grown_up);
    for (int level = grown_up; level <= HospitalLevelRow::all().back().id; ++level) {
        for (std::size_t reward = 0; reward < usual.size(); ++reward)
            EXPECT_NEAR(parts(level)[reward] / usual[reward], 1, 0.05) << reward << " at level " << level;
    }
}

// The first eight are fixed. The others stand at the level that opens their challenge, or that they ask for.
TEST_F(Balance, NoLaterGoalCountsForMoreThanThreeEvenings) {
    constexpr int last_of_the_first = 71008;
    Player player;
    double cures = 0;
    for (const GoalRow& goal : GoalRow::all()) {
        if (goal.id <= last_of_the_first) continue;
        const auto of = [&](GoalMeasure measure, bool any_disease = true) {
            int number = 0;
            for (std::size_t part = 0; part < goal.tp.size(); ++part) {
                const GoalKind& kind = *goalKind(goal.tp[part]);
                if (kind.measure == measure && any_disease == !kind.disease) number += goal.target[part];
            }
            return number;
        };
        int level = of(GoalMeasure::level);
        for (std::size_t part = 0; part < goal.tp.size(); ++part) {
            if (goalKind(goal.tp[part])->measure == GoalMeasure::stage_stars)
                level = std::max(level, StageRow::get(stageOf(goal, part))->unlock);
        }
        while (player.level < level) {
            const double before = player.hours, in_an_hour = player.patientsInAnHour() * cured;
            player.reachNextLevel();
            player.shop();
            cures += in_an_hour * (player.hours - before);
        }
        const double cured_in_an_hour = player.patientsInAnHour() * cured;
        const double coins_in_an_hour = player.earnedInAnHour().money * money_left;
        for (const double hours :
             {of(GoalMeasure::perfect_emergencies) / emergencies,
              of(GoalMeasure::cures, false) / of_one_illness, of(GoalMeasure::cures) / cured_in_an_hour,
              (of(GoalMeasure::cures_ever) - cures) / cured_in_an_hour,
              of(GoalMeasure::money) / coins_in_an_hour, of(GoalMeasure::money_earned) / coins_in_an_hour})
            EXPECT_LE(hours, 3) << "goal " << goal.id << " at level " << player.level;
        EXPECT_LE(of(GoalMeasure::staff), 2 * player.workingRooms())
            << "goal " << goal.id << " wants people who have nothing to do";
    }
}

}  // namespace
