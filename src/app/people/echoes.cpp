/*
 * Shows on the map what has just happened in the simulation. echoOnMap visits the happening with
 * an Echo, whose overloads look up the map's room or device and call what makes it visible. When
 * the counterpart isn't there, nothing happens.
 */
#include "app/people/echoes.h"

#include "app/devices/device_mgr.h"
#include "app/life/on_show.h"
#include "app/people/room_links.h"
#include "app/rooms/room_mgr.h"
#include "data/rooms.h"

namespace {

using namespace hospital;

struct Echo {
    const Hospital& hospital;

    void operator()(const RoomEmpty& empty) const {
        if (::Room* const room = RoomLinks::find(empty.room)) room->emptied();
    }
    void operator()(const DoorOpened& door) const {
        if (::Room* const room = RoomLinks::find(door.room)) room->view().openDoor();
    }
    void operator()(const DeviceRuns& device) const {
        ::Room* const room = RoomLinks::find(device.room);
        if (!room) return;
        room->view().playCure(device.on, device.place);
        // In this room the bed also shows whose it is, hence the search for the patient.
        if (room->getRoomType() == care_room) room->showIcuStop(device.place, patientOn(device), device.on);
    }
    void operator()(const CabinUsed& cabin) const {
        if (::Room* const room = RoomLinks::find(cabin.room)) room->view().MartialArtsRoom(cabin.used);
    }
    void operator()(const DeviceBroken& broken) const {
        if (!hospital.conditions.own) return;
        // The id is good for the simulation alone; the map finds its device by the first tile of
        // the footprint.
        if (const hospital::Device* const device = hospital.devices.find(broken.device))
            DeviceMgr::getInstance().breakDown(device->footprint.start);
    }
    // Takes every kind without an overload of its own, so a new kind compiles and stays unseen
    // until it gets one.
    template <class Other>
    void operator()(const Other&) const {}

 private:
    // Empty when nobody lies there.
    std::string patientOn(const DeviceRuns& bed) const {
        const hospital::Room* const room = hospital.rooms.find(bed.room);
        if (!room) return "";
        for (const Id id : room->patientIds) {
            const Person* const patient = hospital.people.find(id);
            // The bed is recognised by its place, compared among the patients of this room.
            if (patient && patient->place == bed.place) return OnShow::getInstance().textOf(id);
        }
        return "";
    }
};

}  // namespace

void echoOnMap(const Happening& happening) {
    // The hospital on show is used without a test, so there must be one when this is called.
    std::visit(Echo{*OnShow::getInstance().hospital()}, happening);
}
