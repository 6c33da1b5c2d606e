// Prizes and goods of the seasons: the sock exchange, the lucky wheel, the ad-ticket shop and the season
// pass.
#pragma once

#include "data/table.h"

// A good of the Christmas exchange, by its slot in the window.
struct ChristmasGoodRow : TableRow<ChristmasGoodRow> {
    int id;
    int cost;  // in socks
    int item;
    static Table<ChristmasGoodRow> table;
};

// A prize of the lucky wheel, sixteen of which make a board.
struct WheelPrizeRow : TableRow<WheelPrizeRow> {
    int id;
    int reward_type;
    int num;
    int reward_des1;
    int reward_des2;
    int type;  // 1 the small prizes to 5 the jackpot, 0 what a won cell shows
    static Table<WheelPrizeRow> table;

    // What a cell shows once its prize is won. No board begins with it.
    static constexpr int won = 61040;
    static constexpr int cells = 16;
    // How often it comes beside the others on its board.
    int chance() const;
};

// What the next spin costs in gems, after so many today: the first is free.
int spinPrice(int spins_today);
// Two answers tell how many there were. One of them says 1, 3, 5 for 1, 2, 3.
constexpr int inOddNumbers(int spins_today) {
    return 2 * spins_today - 1;
}
constexpr int fromOddNumber(int number) {
    return number / 2 + 1;
}

// A good of the ad-ticket shop.
struct FilmShopRow : TableRow<FilmShopRow> {
    int id;
    int item;
    std::string_view image;
    int name;
    int price;      // in ad tickets
    int daily_num;  // exchanges a day
    int max_all;    // how many the player may hold, 0 for any number
    int queue;      // the order in the shop
    static Table<FilmShopRow> table;
};

// What a quest of the season pass counts, its target_type.
enum class PassQuestKind {
    patient_complete_100 = 1,
    receive_patients = 2,
    earn_money = 3,
    perfect_urgent = 4,
    finish_urgent = 5,
    challenge = 6,
    cure_in_a_row = 7,
    star3_challenge = 8,
    use_rune = 9,
    polish_gear = 10,
    finish_union_quest = 11,
    finish_union_300_quest = 12,
    finish_tournament = 13,
    use_car = 14,
    transfer_patient = 15,
    cure_transfer_patient = 16,
    daily_reward = 17,
    offline_reward = 18,
    dailyquest = 19,
    login = 22,
    log_in_daily = 23,
    study = 24,
    take_donations = 25,
    search = 26,
    visit_hospital = 27,  // the game counts this one
    like_hospital = 28,
    spin_wheel = 29,
    cure_special_patient = 31,
    use_balance_car = 32,  // and this one
    get_like = 33,
};

struct PassQuestRow : TableRow<PassQuestRow> {
    int id;
    int target_type;
    int target_num;
    int quest_des;  // a format with target_num
    std::string_view quest_img;
    int quest_score;
    static Table<PassQuestRow> table;
};

// What a level of the season pass gives on the premium and on the normal track. The id is 1000 + the level.
struct PassLevelRow : TableRow<PassLevelRow> {
    int id;
    int special_reward;  // a kind of reward, not an item
    int special_count;
    std::string_view sp_reward_img;
    int reward_pt;
    int pt_num;  // 0: nothing on the normal track
    std::optional<std::string_view> pt_reward_img;
    static Table<PassLevelRow> table;
};
