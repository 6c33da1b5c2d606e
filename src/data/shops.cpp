/*
 * Binds the columns of the exchange, wheel, ticket shop and season pass tables to the fields of
 * their rows, and works out two things for the wheel: the weight of a prize and the price of a
 * spin.
 */
#include "data/shops.h"

#include <algorithm>

int WheelPrizeRow::chance() const {
    // Weights, not percentages: on one board, a prize of type 1 is forty times as likely as one of
    // type 5. The type is the index, so a new type in the table needs its entry here.
    constexpr std::array of_type = {40, 40, 20, 8, 1, 1};
    return of_type[static_cast<std::size_t>(type)];
}

Table<ChristmasGoodRow> ChristmasGoodRow::table = {
    "christmas",
    {
        {"cost", &Row::cost},
        {"item", &Row::item, item_id},
    },
};

Table<WheelPrizeRow> WheelPrizeRow::table = {
    "gamble1",
    {
        {"reward_type", &Row::reward_type, item_id},
        {"num", &Row::num},
        {"reward_des1", &Row::reward_des1, text_id},
        {"reward_des2", &Row::reward_des2, text_id},
        {"type", &Row::type},
    },
};

Table<FilmShopRow> FilmShopRow::table = {
    "adsshop",
    {
        {"itemid", &Row::item},  // tickets and vouchers have no item of their own
        {"image", &Row::image},
        {"name", &Row::name, text_id},
        {"price", &Row::price},
        {"daily_num", &Row::daily_num},
        {"maxall", &Row::max_all},
        {"queue", &Row::queue},
    },
};

Table<PassQuestRow> PassQuestRow::table = {
    "superpass",
    {
        {"target_type", &Row::target_type},
        {"target_num", &Row::target_num},
        {"quest_des", &Row::quest_des, text_id},
        {"quest_img", &Row::quest_img},
        {"quest_score", &Row::quest_score},
    },
};

Table<PassLevelRow> PassLevelRow::table = {
    "superreward",
    {
        {"reward_sp", &Row::special_reward},
        {"sp_num", &Row::special_count},
        {"sp_reward_img", &Row::sp_reward_img},
        {"reward_pt", &Row::reward_pt},
        {"pt_num", &Row::pt_num},
        {"pt_reward_img", &Row::pt_reward_img},
    },
};

int spinPrice(int spins_today) {
    constexpr int cheapest = 7, dearest = 20, dearer_each_time = 2;
    if (spins_today <= 0) return 0;
    // After 1 spin the next costs 7, after 2 it costs 9, after 7 it costs 19, and from 8 on it
    // stays at 20. The inner min keeps a huge count from overflowing the product.
    return std::min(dearest, cheapest + dearer_each_time * (std::min(spins_today, dearest) - 1));
}
