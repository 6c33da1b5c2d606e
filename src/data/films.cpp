/*
 * Chooses the films and the ticket shop's goods that suit a hospital's level. Both lists are
 * filtered from a table and then sorted stably, so rows that tie keep the table's order.
 */
#include "data/films.h"

#include <algorithm>

Table<FilmRow> FilmRow::table = {
    "film",
    {
        {"level", &Row::level},
        {"question", &Row::question, text_id},
        {"hint", &Row::hint, text_id},
        {"who", &Row::who},
        {"what", &Row::what},
    },
};

std::vector<const FilmRow*> filmsFor(int hospital_level) {
    constexpr std::size_t newest = 8;
    std::vector<const FilmRow*> films;
    for (const auto& film : FilmRow::all()) {
        if (film.level <= hospital_level) films.push_back(&film);
    }
    // The highest levels have to come first, because the cut below keeps only the front.
    std::ranges::stable_sort(films, std::greater(), &FilmRow::level);
    // The minimum keeps a short list from being filled up with null pointers.
    films.resize(std::min(films.size(), newest));
    return films;
}

std::vector<const FilmShopRow*> adGoodsFor(int hospital_level) {
    constexpr int fine_gear = 5, fine_gear_from = 45;
    std::vector<const FilmShopRow*> goods;
    for (const auto& good : FilmShopRow::all()) {
        const auto* const gear = GearRow::get(good.item);
        // Gear shows on one side of level 45 only: grades from 5 up at that level and beyond,
        // lower ones before it. Goods that aren't gear always pass.
        if (!gear || (gear->grade >= fine_gear) == (hospital_level >= fine_gear_from)) goods.push_back(&good);
    }
    std::ranges::stable_sort(goods, {}, &FilmShopRow::queue);
    return goods;
}

bool isDevice(const FilmShopRow& good) {
    constexpr int massage_chair = 463, sunflower = 464;
    return good.item == massage_chair || good.item == sunflower;
}
