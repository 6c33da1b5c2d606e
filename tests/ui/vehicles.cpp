/*
 * Plays a hospital against a test server and follows one car from purchase to parking, trip and
 * return to the garage. The fixture opens the car park window and pays in gems; the tests press
 * its buttons and read the outcome from the car manager. What may lag behind a press is awaited
 * before the next step.
 */
#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/life/on_show.h"
#include "app/vehicles/car_mgr.h"
#include "app/views/windows.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "hospital_game.h"
#include "log_lines.h"
#include "net/server_messages.h"
#include "ui/windows/dialog_manager.h"

namespace {

// The garage, on a real server.
class Vehicles : public HospitalGame {
 protected:
    static CarMgr& cars() { return CarMgr::getInstance(); }
    void open() {
        openWindow(DialogId::car_park);
        ASSERT_TRUE(until([] { return DialogManager::getInstance().isOpen(DialogId::car_park); }));
        play(0.5);
    }
    void give(std::int64_t gems) {
        HospitalGame::give({{server::Count::gems, gems}});
        play(0.5 + late_);
    }
};

// A newer game has parked it.
TEST_F(Vehicles, ACarOfAnUnknownTypeIsntThere) {
    ErrorLines errors;
    // The answer is nested: a serialized table of places, whose entry for place 1 is itself a
    // serialized table. Type 9999 must leave that place empty and cost exactly one error line.
    ServerMessages::getInstance().dispatch(
        "get_parking_resp",
        {{"rt", serialize(Value{{"1", serialize(Value{{"id", 9999}, {"cd", app().server_time + 5}})}})}});
    play(10);
    EXPECT_FALSE(cars().parked(1).car);
    EXPECT_EQ(errors.size(), 1u);
}

TEST_F(Vehicles, ACarIsBoughtParkedAndDrivesSomebodyHome) {
    give(2000);
    open();
    press("tab3");
    press("next");  // another colour
    press("buy");
    play(0.5);
    EXPECT_TRUE(cars().garage().empty());  // the first tap only asks
    press("buy");
    ASSERT_TRUE(until([] { return cars().garage().contains(1022); }));
    play(0.5);
    press("use");
    ASSERT_TRUE(until([] { return cars().parked(1).car; }));
    EXPECT_TRUE(cars().garage().empty());
    EXPECT_EQ(cars().ready()[0], Duty::all);

    // It is there after a new start, too.
    close();
    HospitalGame::open();
    ASSERT_TRUE(until([] { return cars().parked(1).car; }));

    // The car leaves under a finger that taps it.
    open();
    const engine::Node& car = *find("place1");
    // The point is fixed in screen coordinates before the car moves, so the finger is lifted where
    // it went down, not where the car is by then.
    const engine::Point finger = car.toScreen({car.size().width / 2, car.size().height / 2});
    engine::stage().touch(0, engine::Touch::Phase::began, finger);
    OnShow::getInstance().happened({hospital::AtCar{{}, 1, 300000, true}});
    play(0.1);
    engine::stage().touch(0, engine::Touch::Phase::ended, finger);
    EXPECT_TRUE(find("choices"));
    EXPECT_EQ(cars().ready()[0], Duty::none);
    EXPECT_EQ(cars().tripsWith(Ride::cured), 1);
    play(20);
    EXPECT_GT(cars().secondsLeft(1), 500);
    EXPECT_FALSE(cars().setDuty(1, Duty::garage));
    // With the 20 seconds already played this makes 580, after which the car is idle and can be
    // put away; until then setDuty refuses.
    play(560);
    EXPECT_TRUE(cars().isIdle(1));
    EXPECT_TRUE(cars().setDuty(1, Duty::garage));
    ASSERT_TRUE(until([] { return cars().garage().contains(1022); }));
    EXPECT_FALSE(cars().parked(1).car);
}

}  // namespace
