/*
 * Brings the dormitories on the map to life. begin ties each building it finds to a tap, which
 * opens the dormitory's window or, while it is closed, offers to unlock it for gems. It also
 * listens to the dormitory manager, and each change reported there makes draw rebuild that
 * building's roof, rooms and sleepers from the manager's record. Buildings and their room layers
 * are kept by handle, at the dormitory's number less one.
 */
#include "ui/dormitory/dorm_item.h"

#include <iterator>
#include <string>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/controls/confirm_box.h"
#include "app/facilities/dorm_mgr.h"
#include "app/map/objects_loader.h"
#include "app/prices/paying.h"
#include "app/staff/staff_roster.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/sprite.h"
#include "ui/staff/staff_facts.h"

using engine::Point;
using engine::Sprite;

namespace {

// In points of the building's picture. The rooms stand in a row, each a little nearer than the last.
constexpr Point first_room{315, 220}, to_next_room{-50, -26};
// In the order of the bed numbers, which count from 1 through all rooms: bed 1 is at {350, 171},
// bed 2 at {330, 251}.
constexpr std::array<Point, most_dormitory_rooms* beds_in_room> beds = {{{350, 171},
                                                                         {330, 251},
                                                                         {300, 148},
                                                                         {280, 228},
                                                                         {251, 123},
                                                                         {231, 201},
                                                                         {198, 96},
                                                                         {178, 176},
                                                                         {150, 68},
                                                                         {130, 148}}};
// A room's own wall, who lies there, and the blankets.
constexpr int order_of_a_room = 10, sleeper = 1, cover = 2;
// The bunk is raised by feet and the face inside it lowered by as much, so the face stays in place
// while the lower edge of the clipping moves up by 8 and cuts off more.
constexpr float sleeper_scale = 0.45f, sleeper_turned = -25, feet = 8;

void addRoom(engine::Node& rooms, int room) {
    // Rooms count from 1: the first stands at {315, 220}, the third two steps on at {215, 168}.
    const Point place = first_room + to_next_room * static_cast<float>(room - 1);
    const auto add = [&](const char* picture, int z) {
        auto piece = engine::make<Sprite>(picture);
        piece->setPosition(place);
        // Each room has ten steps of depth to itself. Room 2 has its wall at 10, its sleepers at
        // 11 and its blankets at 12, so all of it lies in front of room 1, and its sleepers
        // between wall and blankets.
        rooms.adopt(std::move(piece), order_of_a_room * (room - 1) + z);
    };
    // The first one is part of the house.
    if (room > 1) add("rest_space/restspace_room_base.png", 0);
    add("rest_space/restspace_room_cover.png", cover);
}

void layIn(engine::Node& rooms, int bed, const std::string& member_id) {
    const auto* const member = StaffRoster::getInstance().find(member_id);
    // Somebody the roster doesn't know is left out, and so is a bed number outside the table,
    // which would index past its ends below.
    if (!member || bed < 1 || bed > static_cast<int>(beds.size())) return;
    // No feet stick out.
    auto bunk = engine::make<engine::Node>();
    bunk->setSize({48, 32});
    bunk->setPosition(beds[static_cast<std::size_t>(bed) - 1] + Point{0, feet});
    bunk->setClipping(true);
    auto& face = bunk->add<Sprite>(portraitOf(*member));
    face.setPosition({24, 16 - feet});
    face.setScale(sleeper_scale);
    face.setRotation(sleeper_turned);
    face.setFlipped(true);
    rooms.adopt(std::move(bunk), order_of_a_room * (roomOfBed(bed) - 1) + sleeper);
}

}  // namespace

void DormItems::begin() {
    for (int dormitory = 1; dormitory <= dormitories; ++dormitory) {
        // A building that isn't found leaves its handle empty, and draw then does nothing for that
        // number.
        EntryBuilding* const building = ObjectsLoader::getInstance().building("sushe_point", dormitory);
        if (!building) continue;
        buildings_[static_cast<std::size_t>(dormitory) - 1] = *building;
        building->onTap([dormitory] {
            // Asked with each tap rather than once in begin, since the dormitory may have been
            // unlocked in the meantime.
            if (!DormMgr::getInstance().isOpen(dormitory)) return offer(dormitory);
            openWindow(DialogId::dormitory, dormitory);
        });
    }
    // begin draws nothing itself: the buildings get their pictures when the manager reports a
    // change.
    listening_ = DormMgr::getInstance().changed.listen([this](int dormitory) { draw(dormitory); });
}

void DormItems::offer(int dormitory) {
    constexpr int title = 631930, text = 631931, yes = 603521, one_moment = 676940;
    // It may be the player's already.
    if (!DormMgr::getInstance().isKnown()) return toast(one_moment);
    ConfirmBox::show(*app().cur_scene, {.title = std::string(getlang(title)),
                                        .text = std::string(getlang(text)),
                                        .picture = "rest_space/restspace_unlock.png",
                                        .caption = std::string(getlang(DormMgr::nameOf(dormitory))),
                                        .choices = {{std::string(getlang(yes)),
                                                     [dormitory] {
                                                         // The gems are checked with the answer, not before
                                                         // the question, so a player who lacks them still
                                                         // gets to see the offer and its price.
                                                         if (hasGems(dormitory_price))
                                                             DormMgr::getInstance().unlock(dormitory);
                                                     },
                                                     ConfirmBox::blue,
                                                     {.gems = dormitory_price}}}});
}

void DormItems::draw(int dormitory) {
    const auto place = static_cast<std::size_t>(dormitory) - 1;
    EntryBuilding* const building = buildings_[place].get();
    if (!building) return;
    const DormMgr::DormRecord& dorm = DormMgr::getInstance().getDormData(dormitory);
    // Each of them has a roof of its own.
    constexpr const char* roofs[] = {"", "_2", "_3"};
    // A record without rooms stands for a closed dormitory. The roofs go round by number: 1 has no
    // ending, 2 has _2, 3 has _3, and a fourth would start over.
    building->setImage(std::string(dorm.len ? "rest_space/restspace_unlock" : "rest_space/restspace_lock") +
                       roofs[place % std::size(roofs)] + ".png");
    // The former layer goes first, or rooms and sleepers would pile up with every change.
    if (rooms_[place]) rooms_[place]->remove();
    auto& rooms = building->add<engine::Node>();
    rooms.setAnchor({0, 0});
    rooms_[place] = rooms;
    for (int room = 1; room <= dorm.len; ++room) addRoom(rooms, room);
    for (const auto& [bed, one] : dorm.members) layIn(rooms, bed, one.role_id);
}
