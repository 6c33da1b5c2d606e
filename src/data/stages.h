// The timed challenge stages: what each asks for, whom it sends, and what it pays.
#pragma once

#include <cstdint>

#include "data/table.h"

// So many tries a day are free; each further one takes a ticket, or gems.
inline constexpr int free_stage_tries = 4, stage_try_price = 15;

// What a stage counts towards a goal.
enum class StageGoal {
    money = 801,
    cureNum = 802,
    cureRate = 803,  // in percent of the patients treated
    out = 804,       // patients lost: one too many ends the stage
    die = 805,       // deaths, likewise
    cure = 806,      // cures of the goal's disease
};

// What has happened in a stage, as far as a goal may ask for it.
struct StageTally {
    int money = 0;
    // Patients who went home cured, those among them with the disease that counts, and all who have gone.
    int cured = 0, of_disease = 0, ended = 0;
    int lost = 0, died = 0;

    int towards(StageGoal goal) const;
};

struct StageRow : TableRow<StageRow> {
    int id;
    int name;
    int desc;
    int unlock;                 // the hospital level that may play it
    int map;                    // the scene that it is played in
    std::array<int, 2> target;  // two goals, both StageGoal
    std::array<int, 2> num;
    std::array<int, 2> patient_id;  // the disease of a goal of the kind cure
    std::array<int, 3> time;        // seconds: the limit, then what two and three stars take
    std::array<int, 3> reward;      // how many, for each number of stars
    std::array<int, 3> type;        // of which item; the third is a challenge box
    int number;                     // patients sent, before the difficulty
    int frequency;                  // seconds between two
    std::array<int, 10> p;          // the kinds of patient
    std::array<int, 10> r;          // their chances in percent, up to the first 0
    int plant;                      // how many more plants, heaters and droppings it takes to change the mood
    int heater;
    int bian;
    int speed;  // percent of the time that everybody takes for a step
    int nods;   // patients fall asleep after so many seconds on their feet, until they are woken; 0 for never
    static Table<StageRow> table;

    StageGoal goal(std::size_t which) const { return static_cast<StageGoal>(target.at(which)); }
    bool isMet(std::size_t goal, const StageTally& tally) const;
    bool isWon(const StageTally& tally) const { return isMet(0, tally) && isMet(1, tally); }
    // A limit is exceeded: there is nothing left to win.
    bool isLost(const StageTally& tally) const;
    bool asksFor(int disease) const;

    // One to three stars for a stage that was won in this time.
    int starsFor(int seconds) const;
    // What so many stars pay, beside the box for three. It makes up for the day's own patients, who are away
    // meanwhile. The experience for one or two stars comes on top until they have been won, and stays the
    // same part of a level; three stars bring it, too.
    struct Prize {
        std::int64_t experience = 0, coins = 0;
    };
    Prize prize(int stars, int hospital_level, int stars_before) const;
    // Whom it sends when a draw from 1 to 100 comes out so.
    int patientFor(int draw) const;
    // How many patients it sends to a hospital of this level.
    int patientsAt(int hospital_level) const;
};

// How hard some patients are on everybody around them. A few stages are about just that.
struct Hardships {
    bool toilet_is_urgent = false;  // the first time
    bool have_traits = false;
    bool death_comes_for_each = false;  // not for every tenth who dies
    int talk_upsets = 2;                // so much mood
    int clumsy_tire = 0;                // so much energy of whoever treats them
    int puddles = 1;                    // for one on other days
    int sheds_wool = 20;                // in percent
    int fright_lasts = 10;              // seconds
};
// In this stage; as they always are for any other number.
const Hardships& hardshipsIn(int stage);

// How hard patients are to cure for a hospital that has outgrown what they were made for: a row for five
// levels.
struct StageHardnessRow : TableRow<StageHardnessRow> {
    int id;
    int level_index;  // in tenths
    static Table<StageHardnessRow> table;

    static const StageHardnessRow& of(int hospital_level, int base_level);
};

// The box for three stars. The id is 100000 + the stage.
struct StageBoxRow : TableRow<StageBoxRow> {
    int id;
    // The chances of its contents in thousandths, which make 1000 together.
    int card_r;          // land cards
    int speed_up_books;  // speed-up books
    int equip_black_r;
    int equip_purple_r;
    int equip_red_r;
    int equip_yellow_r;
    int exp_r;
    int gold_r;
    int experience_books;  // two kinds of experience books
    int large_experience_books;
    int money_r;
    int rune_big_r;
    int rune_small_r;
    static Table<StageBoxRow> table;
};
