// Short films that a player watches for a reward, each with a hint that helps, and the shop for the tickets.
#pragma once

#include <vector>

#include "data/items.h"
#include "data/shops.h"
#include "data/table.h"

// What a film pays, by its number on the wire.
enum class Film { tickets = 1, gems = 2 };
inline constexpr int film_seconds = 10;
constexpr int filmsADay(Film film) {
    return film == Film::tickets ? 6 : 10;
}
constexpr int paidBy(Film film) {
    return film == Film::tickets ? ad_ticket : gem_item;
}

// A film of the house.
struct FilmRow : TableRow<FilmRow> {
    int id;
    int level;  // of the hospital, from which on the hint makes sense
    int question;
    int hint;
    std::string_view who;   // has the question: "nurse_4001"
    std::string_view what;  // a picture of what the hint is about
    static Table<FilmRow> table;
};
// Those for a hospital of this level: what is new to it. Never none.
std::vector<const FilmRow*> filmsFor(int hospital_level);

// What the shop has at a hospital level, in its order. Gear grows with the hospital.
std::vector<const FilmShopRow*> adGoodsFor(int hospital_level);
// It waits in the warehouse for its place; everything else is an item or a member of staff.
bool isDevice(const FilmShopRow& good);
