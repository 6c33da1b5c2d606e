// From the wish for a room to the room in the player's hand: what is missing for it is asked for first.
#include <utility>

#include "app/app.h"
#include "app/rooms/constructs_mgr.h"
#include "app/rooms/room_kinds.h"
#include "app/rooms/worker.h"
#include "app/userControl/confirm_boxes.h"
#include "app/views/message_box_request.h"
#include "app/views/paying.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "net/interfaces.h"
#include "net/interfaces/device_mgr.h"

namespace {

constexpr int something_in_hand = 600207, yes = 603521, no = 603522;
constexpr int another_study_room = 609345, another_care_room = 630719;
constexpr int no_builder = 600000, finish_for_gems = 600001;

}  // namespace

// Rooms and devices share one hand, so both managers are asked; where no device manager is
// registered, only the rooms count. A refusal shows its toast here already, so callers simply
// return.
bool ConstructsMgr::isHandFree() const {
    auto* const devices = EventDelegate::get<interfaces::DeviceMgr>();
    const bool free = !isPlacing() && !(devices && devices->isPlacing());
    if (!free) toast(something_in_hand);
    return free;
}

void ConstructsMgr::CreateNewConstruction(int type, bool no_cancel) {
    if (!app().isMyCity || !isHandFree()) return;
    // After a builder has become free the whole method runs again, with all its checks and a price
    // read anew.
    if (worker::getInstance().getIdleNum() == 0)
        return offerBuilder([this, type] { CreateNewConstruction(type); });
    const auto price = roomPrice(type, getRoomCountByType(type));
    if (!price) return;
    // Copied into the callback that waits for the player's answer, so it holds type and no_cancel
    // by value. If a new room is already in hand by then, pickUpNew gives null and the wish ends
    // there.
    const auto place = [this, type, no_cancel](bool in_gems) {
        if (Room* const room = pickUpNew(type, {})) room->CreateNewOffice(in_gems, no_cancel);
    };
    if (price->gems == 0) return afford(*price, place);
    if (!hasGems(price->gems)) return;
    // Only study_room has a question of its own; whatever else costs gems gets the one for another
    // care room.
    const int question = type == study_room ? another_study_room : another_care_room;
    ComfirmControl::show(*UILayerInit::getInstance().GetUILayer(window_layer),
                         fillText(question, price->gems), std::string(getlang(yes)), std::string(getlang(no)),
                         [place] { place(true); });
}

void ConstructsMgr::offerBuilder(std::function<void()> then) {
    const auto skip = worker::getInstance().getCdingBuilding();
    if (!skip) return;
    askPlayer({.title = std::string(getlang(no_builder)),
               .content = std::string(getlang(finish_for_gems)),
               .callBack =
                   [this, then = std::move(then)] {
                       // Looked up again when the player answers, since time went on while the box
                       // was open: the building and its price can differ from what the box showed.
                       const auto now = worker::getInstance().getCdingBuilding();
                       // Meanwhile somebody has finished without it.
                       if (!now || worker::getInstance().getIdleNum() > 0) return then();
                       if (!hasGems(now->price)) return;
                       // Kept before OnKillCD, so that whatever that call sets going finds the
                       // wish in place.
                       waits_for_builder_ = then;
                       if (Room* const room = find(now->room_id)) room->OnKillCD();
                   },
               .needGlod = skip->price});
}

void ConstructsMgr::loadFromStorage(const std::string& room_id) {
    const auto found = stored_.find(room_id);
    // Nothing is taken out of stored_ here, so getRoomCountByType still counts the entry while its
    // room is being placed.
    if (found == stored_.end() || !app().isMyCity || !isHandFree()) return;
    const StoredRoom& stored = found->second;
    Room* const room = pickUpNew(stored.tp, stored.w);
    if (!room) return;
    room->SetRoomID(room_id);
    room->loadFromStorage();
}

Room* ConstructsMgr::pickUpNew(int type, int wallpaper) {
    if (new_) return nullptr;
    hidePanel();
    new_ = makeRoom({.type = type, .wallpaper = wallpaper ? wallpaper : RoomLook().wallpaper});
    return new_.get();
}

void ConstructsMgr::holdNew(const engine::Touch& touch) {
    if (new_) new_->follow(touch);
}

void ConstructsMgr::dropNew() {
    // new_ is emptied before leave gets the room, so that find and isPlacing no longer see it on
    // its way out.
    leave(std::exchange(new_, nullptr));
}
