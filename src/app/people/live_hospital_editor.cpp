// While the player rearranges the hospital, nobody is in it.
#include "app/app.h"
#include "app/contests/busy.h"
#include "app/controls/progress_timer.h"
#include "app/devices/balance_car.h"
#include "app/devices/device_mgr.h"
#include "app/leaving.h"
#include "app/people/live_hospital.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "hospital/departures.h"

int LiveHospital::canOpenModifyMode() const {
    constexpr int race_or_emergency = 630508, somebody_is_rescued = 630513, room_is_closed = 630514;
    for (const Busy contest : {Busy::stage, Busy::emergency, Busy::tournament, Busy::union_quest}) {
        if (goesOn(contest)) return race_or_emergency;
    }
    if (!hospital_) return 0;
    int text = 0;
    for (const hospital::Room& room : hospital_->rooms) {
        if (room.shut == hospital::Room::Shut::rescue) return somebody_is_rescued;
        const bool is_closed =
            room.shut != hospital::Room::Shut::no && room.shut != hospital::Room::Shut::coffin;
        if (is_closed) text = room_is_closed;
    }
    return text;
}

void LiveHospital::intoModifyMode(bool on) {
    if (on) Leaving::getInstance().begins();
    app().isModify = on;
    // The server knows where the staff was.
    if (!on) return ServerLink::getInstance().send("get_memberlist");
    ProgressTimer::hideInfo();
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices()) {
        if (BalanceCar* const car = device->view().balanceCar()) car->comeHome();
        device->setPatientStatus(false);
        device->askForRepair({});
    }
    if (hospital_) {
        // Whoever was taken in from the union has nowhere else to go, and comes back.
        getOutPatientsOf(*hospital_, PatientEvent::transferred);
        resetLocalData();
        table_.forgetAll();
    }
    // Nobody is there any more to tell that it is over.
    RoomMgr::getInstance().stopAllCureAni();
}
