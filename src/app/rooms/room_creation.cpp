// From the wish for a room to the room in the player's hand: what is missing for it is asked for first.
#include <map>
#include <optional>
#include <utility>

#include "app/app.h"
#include "app/controls/confirm_box.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/map/map_mgr.h"
#include "app/placing/hand.h"
#include "app/placing/making_way.h"
#include "app/placing/warehouse.h"
#include "app/prices/paying.h"
#include "app/rooms/builders.h"
#include "app/rooms/room_kinds.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "app/staff/lessons.h"
#include "app/views/message_box_request.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "net/interfaces.h"
#include "net/interfaces/tutorial.h"

namespace {

constexpr int yes = 603521, no = 603522;
constexpr int another_study_room = 609345, another_care_room = 630719;
constexpr int no_builder = 600000, finish_for_gems = 600001;

// Of the rooms of which there are several, the one that is missed least: where the fewest wait, and of those
// the one that has cost least. Only for a kind that the hospital doesn't have yet, others have to wait
// longer.
const Room* spareRoom(int for_type) {
    // The waiting lines are read from this hospital; without it nothing can be compared, so no
    // room is offered.
    const auto* const hospital = OnShow::getInstance().own();
    if (!hospital) return nullptr;
    const auto& rooms = RoomMgr::getInstance();
    // Those in the warehouse treat nobody.
    std::map<int, int> waiting, standing;
    for (const auto& [id, room] : rooms.getAllRooms()) ++standing[room->getRoomType()];
    for (const hospital::Room& room : hospital->rooms)
        waiting[room.type] += static_cast<int>(room.patients_in_line.size());
    const Room* spare = nullptr;
    std::pair<int, int> least;
    for (const auto& [id, room] : rooms.getAllRooms()) {
        const int type = room->getRoomType(), number = standing[type];
        // Left alone are the wanted kind, a kind with a single standing room and a room where
        // somebody studies. Once the hospital has a room of the wanted kind, kinds with patients
        // in line are passed over as well.
        if (isReception(type) || type == for_type || room->getRoomStatus() != RoomStatus::active ||
            isStudiedIn(id) || number < 2 || (waiting[type] > 0 && rooms.getRoomCountByType(for_type)))
            continue;
        // Patients per room in whole numbers, then the level: 5 waiting at 2 rooms count as 2, the
        // same as 4 waiting, and then the lower level goes first. On a full tie the room met first
        // stays.
        const std::pair loss{waiting[type] / number, room->getRoomLevel()};
        if (spare && loss >= least) continue;
        spare = room.get();
        least = loss;
    }
    return spare;
}

// Gems free a builder, but not for who can't pay for the work itself. Tells the player if so.
bool canPayBesideBuilder(const Price& price) {
    const auto& player = HospitalInfo::getInstance();
    const auto busy = Builders::getInstance().getBusyRoom();
    const Price paid = paidWith(player.getCoins(), price);
    // The gems for the work plus those for the busy builder, less what the player has: 10 and 5
    // with 12 in hand leave 3 missing.
    const std::int64_t missing = paid.gems + (busy ? busy->price : 0) - player.getGems();
    // Work that takes no gems passes even if the builder is too dear, since offerBuilder() checks
    // that price with hasGems() when the button is tapped.
    if (!paid.gems || missing <= 0) return true;
    askPlayer(price.gems ? MessageBoxRequest::gemShortage(missing)
                         : MessageBoxRequest::coinShortage(price.money - paid.money));
    return false;
}

}  // namespace

// Tries it with a real room that is gone again on return. MakingWay is asked only if the room
// doesn't fit as things stand.
bool RoomMgr::hasPlaceFor(int type) const {
    const auto room = makeRoom({.type = type});
    return room && (room->fitsSomewhere() || MakingWay::getInstance().canHelp(type, room->footprint().size));
}

// One tap puts the spare one away and the new one in its place. Where the warehouse is full, the player sees
// to it.
void RoomMgr::offerPlaceFor(int type) {
    closeWindows();
    std::optional<Spare> way_out;
    if (const Room* const spare = spareRoom(type)) {
        const bool is_stored = Warehouse::getInstance().getRemainingSpace() > 0;
        // The id is kept and not the pointer, as the room may be gone when the player taps.
        // Storing waits until the room is empty, so createRoom() is handed over to run afterwards.
        way_out = {spare->row().name, is_stored, [this, type, is_stored, id = spare->getRoomId()] {
                       Room* const room = find(id);
                       if (!room) return;
                       MapMgr::getInstance().bringIntoView(room->view());
                       if (!is_stored) return showPanel(id);
                       room->storeWhenEmpty([this, type] { createRoom(type); });
                   }};
    }
    offerToMakeRoom(RoomTypeRow::get(type)->name, way_out);
}

// May run several times for one wish: offerBuilder() and offerPlaceFor() hand it on as the next
// step, so each run works out price, builder and place afresh.
void RoomMgr::createRoom(int type) {
    if (!app().isMyCity) return;
    // Whoever still has something to place sees it.
    if (!Hand::getInstance().isFree()) return closeWindows();
    // The price depends on how many of the type there are, with those under construction and in
    // the warehouse counted.
    const auto price = roomPrice(type, getRoomCountByType(type));
    if (!price) return;
    const bool is_busy = Builders::getInstance().getIdleNum() == 0;
    // Nobody agrees to pay gems and hears only then that there is no room for it.
    const bool takes_gems = is_busy || paidWith(HospitalInfo::getInstance().getCoins(), *price).gems > 0;
    if (takes_gems && !hasPlaceFor(type)) return offerPlaceFor(type);
    auto* const guide = Services::get<interfaces::Tutorial>();
    const bool is_asked_for = guide && guide->asksToBuild(type);
    if (is_busy) {
        if ((is_asked_for || canSpare(price->money)) && canPayBesideBuilder(*price))
            offerBuilder([this, type] { createRoom(type); });
        return;
    }
    // Nothing happens if pickUpNew() gives no room. One that finds no spot is dropped again by
    // fitsNowhere(), which offers to make way.
    const auto place = [this, type](bool in_gems) {
        Room* const room = pickUpNew(type, {});
        if (room && !room->createNewRoom(in_gems)) fitsNowhere();
    };
    if (price->gems == 0) return (is_asked_for ? affordFirst : afford)(*price, place);
    if (!hasGems(price->gems)) return;
    closeWindows();
    const int question = type == study_room ? another_study_room : another_care_room;
    ConfirmBox::show(*app().cur_scene,
                     {.text = fillText(question, price->gems),
                      .choices = {{std::string(getlang(no)), {}, ConfirmBox::white},
                                  {std::string(getlang(yes)), agreeing(*price, [place] { place(true); })}},
                      .closes = false});
}

// If a builder has become free by the time of the tap, "then" is called directly; else it waits in
// waits_for_builder_ while the countdown is hurried. No box opens when no room keeps a builder
// busy.
void RoomMgr::offerBuilder(std::function<void()> then) {
    if (!Builders::getInstance().getBusyRoom()) return;
    askPlayer({.title = std::string(getlang(no_builder)),
               .callBack =
                   [this, then = std::move(then)] {
                       const auto now = Builders::getInstance().getBusyRoom();
                       // Meanwhile somebody has finished without it.
                       if (!now || Builders::getInstance().getIdleNum() > 0) {
                           agreeAnew();
                           return then();
                       }
                       if (!hasGems(now->price)) return;
                       // Has to be set before killCD(): when the request can't be sent,
                       // Room::hurry() calls forgetBuilder(), which would come too early for a
                       // wish stored afterwards.
                       waits_for_builder_ = then;
                       // The price stood on the button.
                       killCD(now->room_id);
                   },
               .keepUp =
                   [](MessageBoxRequest& now) {
                       const auto skip = Builders::getInstance().getBusyRoom();
                       if (!skip || Builders::getInstance().getIdleNum() > 0) return now.goOn();
                       now.needGems = skip->price;
                       now.content =
                           fillText(finish_for_gems, formatTime(RoomMgr::getInstance().getCD(skip->room_id)));
                   }});
}

void RoomMgr::upgrade(const std::string& room_id) {
    const Room* const room = upgradable(room_id);
    if (!room) return;
    const Price cost = {
        roomUpgrade(room->getRoomType(), room->getRoomLevel(), HospitalInfo::getInstance().getLevel())->cost,
        0};
    // Without an idle builder nothing is ordered yet: upgrade() later starts over with the id and
    // tests the room again.
    if (Builders::getInstance().getIdleNum() == 0) {
        if (canSpare(cost.money) && canPayBesideBuilder(cost))
            offerBuilder([this, room_id] { upgrade(room_id); });
        return;
    }
    afford(cost, [this, room_id, cost](bool) {
        // Reckoned when the player has agreed, as the coins may have changed since. With 700 coins
        // for a cost of 1000, the gems for the missing 300 are what readyToUpgrade() keeps, and
        // Room::emptied() asks anew if it would come to more.
        const Price paid = paidWith(HospitalInfo::getInstance().getCoins(), cost);
        if (Room* const there = upgradable(room_id)) there->readyToUpgrade({cost.money, paid.gems});
    });
}

// No next row means that there is no higher level; an existing one must be unlocked at the
// hospital's level.
bool canBeUpgraded(const Room& room) {
    const auto* const next = nextRoomLevel(room.getRoomType(), room.getRoomLevel());
    return room.getRoomStatus() == RoomStatus::active && next &&
           next->unlock <= HospitalInfo::getInstance().getLevel() && !isStudiedIn(room.getRoomId());
}

// The room, if it still can be upgraded now.
Room* RoomMgr::upgradable(const std::string& room_id) const {
    Room* const room = find(room_id);
    return room && !isLessonOn(room_id) && canBeUpgraded(*room) ? room : nullptr;
}

void RoomMgr::loadFromStorage(const std::string& room_id) {
    const auto found = stored_.find(room_id);
    if (found == stored_.end() || !app().isMyCity || !Hand::getInstance().isFree()) return;
    const StoredRoom& stored = found->second;
    // The entry in stored_ is not removed here, so dropping the room when it fits nowhere leaves
    // it in the warehouse.
    Room* const room = pickUpNew(stored.tp, stored.w);
    if (!room) return;
    room->setRoomId(room_id);
    if (!room->loadFromStorage()) fitsNowhere();
}

// At a desk, people are served on the map before it.
std::vector<RoomMgr::Movable> RoomMgr::whoCanMove() const {
    std::vector<Movable> all;
    for (const auto& [id, room] : placed_) {
        const int type = room->getRoomType();
        if (room->getRoomStatus() == RoomStatus::active && !room->getAdditionalStatus() &&
            !isReception(type) && type != rescuer_room && !isStudiedIn(id))
            all.push_back({id, {type, room->footprint(), room->getRoomDoor()}});
    }
    return all;
}

// The id has to be one that find() knows, as those from whoCanMove() are.
void RoomMgr::standAt(const std::string& room_id, Tile start, Side door) {
    find(room_id)->standAt(start, door);
}

void RoomMgr::tellPlace(const std::string& room_id) const {
    find(room_id)->tellPlace();
}

void RoomMgr::fitsNowhere() {
    // Read before dropNew(), after which new_ no longer holds the room.
    const int type = new_->getRoomType();
    dropNew();
    offerPlaceFor(type);
}

// One new room at a time: null if there is one already, or if makeRoom() refuses the type. The
// caller borrows the pointer, new_ keeps the room.
Room* RoomMgr::pickUpNew(int type, int wallpaper) {
    if (new_) return nullptr;
    Hand::getInstance().hidePanels();
    closeWindows();
    // Wallpaper 0 stands for none chosen and gives the default of RoomLook.
    new_ = makeRoom({.type = type, .wallpaper = wallpaper ? wallpaper : RoomLook().wallpaper});
    return new_.get();
}
