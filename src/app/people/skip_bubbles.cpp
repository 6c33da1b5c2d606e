/*
 * Puts countdown bubbles over shut rooms and treated patients, and turns the callback of such a
 * bubble into openRoom() or endCare() on the hospital that own() gives. Rooms take the path from
 * hear() to show(), which keeps a marker for each in over_rooms_, so that the next message or
 * clear() can remove it. A patient's bubble starts with a tap, opens from the scheduler and then
 * watches the treatment frame by frame. The callbacks carry ids and look up the hospital when they
 * run.
 */
#include "app/people/skip_bubbles.h"

#include "app/app.h"
#include "app/controls/progress_timer.h"
#include "app/life/on_show.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/people/role.h"
#include "app/people/room_links.h"
#include "app/rooms/room_mgr.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/frames.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "hospital/care.h"
#include "hospital/rooms.h"

using engine::Node;
using engine::Point;

namespace {

constexpr int is_shut_text = 606230;
constexpr float above_room = 40, above_head = 46;

Node& markerOver(Node& map, Point place) {
    auto& marker = map.add<Node>();
    marker.setPosition(place);
    marker.setZ(over_map::in_hand);
    return marker;
}

// It lies in the middle of the room, that far below.
void showBarrier(Node& marker, float below) {
    auto& barrier = marker.add<engine::Sprite>();
    barrier.setPosition({0, -below});
    barrier.run(engine::repeatForever(
        engine::animate(engine::Frames("acupuncture/acupuncture", "acupuncture_block"), 1.0 / 12)));
}

// Still the treatment that began then.
bool isTreated(const hospital::Hospital* hospital, hospital::Id patient, hospital::Step since) {
    // The start step tells two treatments of one patient apart: asked with 500, a treatment that
    // began at step 900 gives false. Without a hospital or for an unknown patient it is false as
    // well.
    const hospital::Person* const person = hospital ? hospital->people.find(patient) : nullptr;
    return person && person->doing == hospital::Doing::in_care && person->since == since;
}

}  // namespace

void SkipBubbles::hear(const hospital::Happening& happening) {
    const auto* const shut = std::get_if<hospital::RoomShut>(&happening);
    if (Room* const room = shut ? RoomLinks::find(shut->room) : nullptr) show(*room, *shut);
}

void SkipBubbles::show(Room& room, const hospital::RoomShut& shut) {
    const std::string& room_id = room.getRoomId();
    const bool is_shut = shut.seconds > 0, rescues = room.getRoomType() == rescuer_room;
    RoomView& view = room.view();
    room.setAdditionalStatus(is_shut);
    // Nobody can hurry a coffin, which has a clock of its own, nor dig out a ruin before its stage is over.
    using enum hospital::Room::Shut;
    // The room's status is already set by now, but its picture, old bubble and rescue time stay as
    // they are for these two.
    if (shut.why == coffin || shut.why == earthquake) return;
    rescues ? view.playCure(is_shut, 1) : view.showFurniture(!is_shut);
    // Removal comes before the test for shut, so a room that opens again loses its bubble and a
    // repeated message doesn't stack a second one.
    if (auto& bubble = over_rooms_[room_id]) bubble->remove();
    app().record<RescueTimes>().rooms.erase(room_id);
    if (!is_shut) return;

    Node& marker = markerOver(*view.parent(), view.position() + Point{0, view.size().height + above_room});
    over_rooms_[room_id] = marker;
    if (!rescues) {
        // The marker hangs above_room over the top edge, so half the height more leads to the
        // middle: with a height of 200 it stands at 240 and the barrier 140 lower, at 100.
        showBarrier(marker, above_room + view.size().height / 2);
        ToastTips::getInstance().addBanner(getlang(is_shut_text), ToastTips::Banner::force);
    }
    ProgressTimer& bubble = rescues ? ProgressTimer::showRescue(marker, room_id, shut.model, shut.seconds)
                                    : ProgressTimer::showRoom(marker, room_id, shut.seconds);
    // The room's text is copied into the callback, which runs after this call has returned and
    // finds the simulation's id anew.
    bubble.setCallBack([room_id] {
        if (auto* const hospital = OnShow::getInstance().own())
            openRoom(*hospital, OnShow::getInstance().rooms.idOf(room_id));
    });
}

void SkipBubbles::clear() {
    for (const auto& [room_id, bubble] : over_rooms_) {
        if (bubble) bubble->remove();
    }
    // Those that are still shut when the hospital opens again say so anew. A coffin doesn't come back.
    for (const auto& [room_id, room] : RoomMgr::getInstance().getAllRooms()) room->setAdditionalStatus(false);
}

void SkipBubbles::showPatientCd(const hospital::Hospital& hospital, Role& role) {
    const hospital::Person* const person = hospital.people.find(role.who());
    Node* const map = MapMgr::getInstance().getMap();
    if (!person || !map || person->doing != hospital::Doing::in_care || person->until == hospital::never ||
        hospital.conditions.stage || hospital.patient(person->id).event == hospital::Event::tournament)
        return;
    // Whole seconds count: with less than one to go this is 0, and no bubble opens.
    const int left = static_cast<int>((person->until - hospital.now) / hospital::seconds(1));
    if (left <= 0) return;
    // The map closes such bubbles with the end of every touch, and so with this one.
    opening_ = engine::scheduler().once(0, [this, map, left, model = person->model, face = person->face,
                                            since = person->since, patient = engine::Handle<Role>(role)] {
        // The role may have gone between the tap and this call.
        if (!patient) return;
        Node& marker =
            markerOver(*map, map->toLocal(patient->toScreen(patient->top())) + Point{0, above_head});
        ProgressTimer& bubble = ProgressTimer::showPatient(marker, model, face, left);
        bubble.setCallBack([who = patient->who()] {
            if (auto* const hospital = OnShow::getInstance().own()) endCare(*hospital, who);
        });
        patient->coverHead(bubble);
        // Nobody pays for a treatment that has ended otherwise, or for the next one.
        marker.everyFrame([this, &marker, since, who = patient->who()](double) {
            if (!isTreated(OnShow::getInstance().hospital(), who, since)) marker.remove();
        });
    });
}
