#include "data/films.h"

#include <algorithm>

Table<vexa_table_film> vexa_table_film::table = {
    "film",
    {
        {"level", &Row::level},
        {"question", &Row::question, text_id},
        {"hint", &Row::hint, text_id},
        {"who", &Row::who},
        {"what", &Row::what},
        {"colour", &Row::colour},
    },
};

std::vector<const vexa_table_film*> filmsFor(int hospital_level) {
    constexpr std::size_t newest = 8;
    std::vector<const vexa_table_film*> films;
    for (const auto& film : vexa_table_film::get_all_data()) {
        if (film.level <= hospital_level) films.push_back(&film);
    }
    std::ranges::stable_sort(films, std::greater(), &vexa_table_film::level);
    films.resize(std::min(films.size(), newest));
    return films;
}

std::vector<const vexa_table_adsshop*> adGoodsFor(int hospital_level) {
    constexpr int fine_gear = 5, fine_gear_from = 45;
    std::vector<const vexa_table_adsshop*> goods;
    for (const auto& good : vexa_table_adsshop::get_all_data()) {
        const auto* const gear = vexa_table_equip::get_data(good.itemid);
        if (!gear || (gear->grade >= fine_gear) == (hospital_level >= fine_gear_from)) goods.push_back(&good);
    }
    std::ranges::stable_sort(goods, {}, &vexa_table_adsshop::queue);
    return goods;
}

bool isDevice(const vexa_table_adsshop& good) {
    constexpr int massage_chair = 463, sunflower = 464;
    return good.itemid == massage_chair || good.itemid == sunflower;
}
