#include "hospital_game.h"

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

}  // namespace
