// What players are asked to do and praised for: the main quest line, the daily quests, the login calendar,
// the achievements and the medals that these earn. The server counts and pays; the game shows.
#pragma once

#include <string>

#include "data/table.h"

// What a quest of the main line asks for, its tp. Its target names what the comment says, else it is 0.
enum class QuestGoal {
    // Counted from the moment the quest is given.
    cure = 1,
    earn_money = 3,
    rescue = 11,  // emergencies in which everybody was cured
    win_stage = 12,
    look_at_patient = 14,  // at the sheet that tells what somebody has
    finish_daily_quest = 15,
    visit = 16,      // another hospital
    empty_box = 17,  // that of the donations
    dress = 19,      // pieces of equipment put on
    polish = 20,
    upgrade_room = 21,
    read_book = 22,
    buy_device = 23,
    study = 24,
    spin_wheel = 25,
    use_rune = 27,
    // What the hospital has, whenever it came by it.
    reach_level = 2,
    have_rooms = 4,      // a room type
    cure_rate = 6,       // a disease; in hundredths of a percent
    cure_disease = 8,    // a disease: some come for a few levels only, and the quest later
    reach_research = 9,  // the treatment room whose research it is
    open_lands = 10,
    collect_stars = 13,  // the best of each challenge stage, added up
    employ = 26,         // 1 doctors, 2 nurses, 3 cleaners, 0 everybody
};

// A quest of the main line. Each is followed by the next row.
struct MainQuestRow : TableRow<MainQuestRow> {
    int id;
    int name;  // what it asks for, in a few words; with a place for the target
    int desc;
    int tp;
    int number;  // how many it takes, 0 for no progress to show
    int target;
    int reward;
    int num;
    int reward_equip;  // a piece of equipment on top, else a rune, else nothing
    int reward_rune;
    int direct_me;  // where the go button leads, 0 for no button
    static Table<MainQuestRow> table;

    // So much of its reward. In experience it is worth a minute of play at least, however late it is done.
    int pays(int hospital_level) const;
    // What came between two others later has two more digits than they.
    int numberInLine() const { return id < 100'000 ? id : id / 100; }
    // On the first evening, the nurse says what each is good for.
    bool isExplained() const { return numberInLine() <= 59020; }
};

// A kind of daily quest. The server deals three at a time.
struct DailyQuestRow : TableRow<DailyQuestRow> {
    int id;
    int quest_type;
    std::string_view quest_img;
    int quest_name;
    int quest_des;
    int require_num;  // 0: the server chooses
    std::array<std::optional<int>, 3> reward_type;
    std::array<std::optional<int>, 3> reward_num;
    int trigger_lv;  // the hospital level from which it is dealt
    static Table<DailyQuestRow> table;
};

// A day of the login calendar. The id is the round x 1000 + the day.
struct LoginDayRow : TableRow<LoginDayRow> {
    int id;
    int reward_type;
    int reward_count;
    std::string_view reward_image;
    int reward_name;
    int reward_text;
    static Table<LoginDayRow> table;

    static constexpr int days = 30;
    static constexpr int rounds = 3;  // after the last one the calendar begins anew
};

// What a chain of achievements counts, its small_type. Two families need no name of their own: a disease
// stands for its cures, and a kind of staff for having been hired.
enum class AchievementGoal {
    // The game reports these, each under its number.
    rescues = 11,
    short_diagnoses = 20,
    vampire_bites = 25,
    fires = 26,
    sleepers = 27,
    possessions = 28,
    clouds = 29,
    patients_looked_at = 90,  // for a quest: no chain counts it
    // The server sees these for itself.
    staff_employed = 1,
    best_star = 2,
    staff_hired = 3,
    books_read = 4,
    polishes = 5,
    studies = 6,
    cures = 7,
    perfect_emergencies = 8,
    cures_in_a_row = 9,
    praises = 10,
    research_levels = 12,
    cures_in_a_day = 13,
    transferred_cures = 14,
    thieves = 15,
    inspections = 16,
    visits = 17,
    spins = 18,
    donation_boxes = 19,  // of others
    stage_stars = 21,
    tournament_quests = 22,
    hospital_level = 23,
    money_earned = 24,
    staff_renamed = 30,
    staff_dismissed = 31,
    staff_quit = 32,
    dormitories = 33,
    gear_put_on = 34,
    gear_lines_opened = 35,
    experience_swaps = 36,
    skills_forgotten = 37,
    statues = 38,
    energy_drinks = 39,
    applicants_refreshed = 40,
    raises = 41,
    own_gear = 42,
    vehicles = 43,
    lands = 44,
    rooms = 45,
    room_upgrades = 46,
    devices_bought = 47,
    hospital_score = 48,
    union_quests = 49,
    likes = 50,
    days = 51,
    daily_quests = 52,
    diseases = 53,  // different ones cured
    bankruptcies = 54,
    hospital_renamed = 55,
    rabbits = 56,
    easter_goods = 57,
    red_packets = 58,
    sock_goods = 59,
    moon_cake_goods = 60,
    summer_stars = 61,  // of the best run
    party_goods = 62,
    passes_completed = 63,
    jackpots = 64,
    scenes = 65,
    offline_earnings = 66,
    full_calendars = 67,
    pets = 68,
    achievements = 69,
    litter = 80,
    reward_boxes = 81,
    perfect_own_gear = 214,
};

// A step of an achievement chain. The steps of a chain have consecutive ids.
struct AchievementRow : TableRow<AchievementRow> {
    int id;
    int big_type;  // the category: 1 staff, 2 healing, 3 surprises, 4 hospital, 5 album
    int small_type;
    int target_1;
    int point_reward;
    int avatar_reward;  // 1: it unlocks an avatar, avatar_img
    std::optional<std::string_view> avatar_img;
    std::string_view image;
    int name;
    int text;  // may ask for the target: description() has it filled in
    static Table<AchievementRow> table;

    std::string description() const;
};

// A medal, held up to this many achievement points.
struct MedalRow : TableRow<MedalRow> {
    int id;
    int up_to;  // points
    std::string_view image;
    std::string_view effect;
    int name;
    static Table<MedalRow> table;

    static const MedalRow& of(int points);
    // What is missing to the next one.
    int pointsToNext(int points) const;
};
