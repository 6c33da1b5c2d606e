#include <set>

#include "app/config/dialog_id.h"
#include "app/views/windows.h"
#include "hospital_game.h"
#include "ui/all_windows.h"

namespace {

class GrownHospital : public HospitalGame {
 protected:
    GrownHospital() : HospitalGame(30) {}
};

// As it was kept: its staff go to work, and patients are cured and pay.
TEST_F(GrownHospital, GoesOnWhereItWasLeft) {
    EXPECT_GE(held(server::Count::level), 30);
    const auto cured = held(server::Count::patients_cured);
    play(300);
    EXPECT_GT(held(server::Count::patients_cured), cured + 5);
}

// A picture that was never drawn is told in the log, which fails any test.
TEST_F(GrownHospital, OpensEveryWindow) {
    // Both are about somebody who was caught.
    const std::set<int> about_somebody = {DialogId::verdict, DialogId::caught};
    for (const WindowRow& row : allWindows()) {
        const int dialog = row.id;
        if (about_somebody.contains(dialog)) continue;
        openWindow(dialog);
        play(0.5);
        awaitAnswers();
        closeWindow(dialog);
        play(0.2);
    }
}

}  // namespace
