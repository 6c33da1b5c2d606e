/*
 * Declares a dialog on one panel that offers rows of vexa_table_adsshop to choose from.
 */
#pragma once

#include <vector>

#include "data/films.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The shop for ad tickets, and the television that brings them.
class VideoStaffView final : public DialogScreen {
 public:
    explicit VideoStaffView(engine::Panel& window);

 private:
    void makeGoods();
    void show();
    void showTelevision();
    void choose(const vexa_table_adsshop& good);
    void confirm(const vexa_table_adsshop& good);
    void thank(const vexa_table_adsshop& good);

    // A reference, so the panel must outlive the view.
    engine::Panel& window_;
    // Set once by the constructor; the rows belong to somebody else.
    const std::vector<const vexa_table_adsshop*> goods_;
    engine::Handle<> box_;
    std::vector<engine::Registration> listening_;
};
