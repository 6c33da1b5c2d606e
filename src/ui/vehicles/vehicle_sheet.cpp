/*
 * Opens the garage window on made-up server answers, in one of several states. tellCars() hands
 * the answers to ServerMessages as if they had just arrived, and openAt() opens the window and
 * then clicks a button in it by name. Apart from emptyGarage(), the samples dispatch their data
 * before they open the window.
 */
#include "ui/vehicles/vehicle_sheet.h"

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/vehicles/car_mgr.h"
#include "app/views/windows.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

void tellCars() {
    HospitalInfo::getInstance().begin();
    CarMgr::getInstance().begin();
    auto& server = ServerMessages::getInstance();
    server.dispatch("home_main_info", {{"rt", serialize({{"hl", 12}, {"hm", 21500}, {"hg", 365}})}});
    // The record carries "cd" as a point in time, not as a duration: car(1061, 2, 557) gets
    // server_time + 557. With rest 0 the key is left out altogether.
    const auto car = [](int id, int duty, int rest = 0) {
        Value record{{"id", id}, {"policy", duty}};
        if (rest) record.set("cd", app().server_time + rest);
        return Value(serialize(record));
    };
    // The keys are places, and 4 is missing, so the sample has a gap between cars. Each car is
    // serialized by itself and then again as part of the map.
    server.dispatch("get_parking_resp", {{"rt", serialize({{1, car(1021, 1)},
                                                           {2, car(1061, 2, 557)},
                                                           {3, car(1041, 3)},
                                                           {5, car(1121, 4)},
                                                           {6, car(1081, 1, 3900)}})}});
    server.dispatch("get_garage_resp",
                    {{"rt", serialize({{"1033", 1}, {"1051", 2}, {"1071", 1}, {"1101", 1}})}});
    // A tip of 0 leaves "money" out of the entry, as for car 1041 here.
    const auto trip = [](int id, int patient, int how, int place, int tip) {
        Value entry{{"carid", id}, {"model", patient}, {"event", how}, {"pos", place}};
        if (tip) entry.set("money", tip);
        return Value(serialize(entry));
    };
    server.dispatch(
        "car_log_lst_resp",
        {{"rt", serialize({{"cured", 128},
                           {"failed", 9},
                           {"log", Value::list({trip(1021, 300000, 1, 1, 225), trip(1041, 300600, 2, 3, 0),
                                                trip(1061, 300300, 1, 2, 96), trip(1081, 300100, 1, 6, 540),
                                                trip(1021, 301000, 1, 1, 1260)})}})}});
}

// Opens the garage and taps there.
void openAt(engine::Node& screen, const char* button) {
    openWindow(DialogId::car_park);
    // The click comes 0.3 seconds after the opening and looks the button up by name only then. If
    // nothing of that name is found, or it is no Button, the cast gives null and nothing is
    // clicked. The lambda keeps the bare pointer, so callers must pass text that outlives the
    // wait, as string literals do.
    screen.once(0.3, [button] {
        if (auto* found = dynamic_cast<engine::Button*>(engine::stage().scene().find(button))) found->click();
    });
}

}  // namespace

void vehicle_sheet::parking(engine::Node&) {
    tellCars();
    openWindow(DialogId::car_park);
}
void vehicle_sheet::duty(engine::Node& screen) {
    tellCars();
    openAt(screen, "place1");
}
void vehicle_sheet::garage(engine::Node& screen) {
    tellCars();
    openAt(screen, "tab2");
}
// Leaves out tellCars(), so no sample cars are sent before the window opens.
void vehicle_sheet::emptyGarage(engine::Node& screen) {
    openAt(screen, "tab2");
}
void vehicle_sheet::dealer(engine::Node& screen) {
    tellCars();
    openAt(screen, "tab3");
}
void vehicle_sheet::log(engine::Node& screen) {
    tellCars();
    openAt(screen, "tab4");
}
