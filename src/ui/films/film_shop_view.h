/*
 * Declares the shop's window, which keeps its goods and its open box between taps.
 */
#pragma once

#include <vector>

#include "data/films.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The shop for ad tickets, and the television that brings them.
class FilmShopView final : public DialogScreen {
 public:
    explicit FilmShopView(engine::Panel& window);

 private:
    void makeGoods();
    void show();
    void showTelevision();
    void choose(const FilmShopRow& good);
    void confirm(const FilmShopRow& good);
    void thank(const FilmShopRow& good);

    engine::Panel& window_;
    // Pointers to rows that the view does not own, set once by the constructor.
    const std::vector<const FilmShopRow*> goods_;
    // Empty until a good is first asked about.
    engine::Handle<> box_;
    std::vector<engine::Registration> listening_;
};
