#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/placing/placing.h"
#include "app/rooms/countdown_panel.h"
#include "app/rooms/room_view.h"
#include "data/map/tile.h"
#include "data/prices.h"
#include "data/rooms.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "net/interfaces/packed_items.h"

// What the server tells of a room, in the list of a whole hospital.
struct RoomRecord {
    int t = 0;  // its type
    Tile start;
    Side d = Side::none;
    int l = 0;
    int w = WallpaperRow::of_new_rooms;
    int cd = 0;               // seconds until it is built
    std::optional<int> u_cd;  // seconds until it is upgraded; 0 when that happened while nobody played
    bool stored = false;
};

enum class RoomStatus {
    creating,           // new: follows the finger, then waits for its id
    moving,             // lifted: everybody leaves, then it follows the finger
    building,           // under its first countdown
    active,             // works
    removing,           // about to be pulled down
    choosingDoorNew,    // has its place, and waits for its door
    choosingDoorAgain,  // the same for a room that stood elsewhere, or in the warehouse
    upgrading,          // from the moment when everybody is sent out
    storing,            // on its way into the warehouse
    loading,
    fromWarehouse,  // follows the finger
};

// A room on the map: its place, its door, its countdown, and the picture that shows all this. It sends its
// own requests; the answers come through RoomMgr, which owns all rooms and finds them by their ids.
//
// OwnRoom is a room of the player, Mortuary the one without a door, VisitedRoom a room that the
// player only looks at. makeRoom() knows which to make (room_kinds.h).
class Room {
 public:
    // It is on the map at once, and does nothing yet.
    Room(RoomViewPtr view, Tile size);
    virtual ~Room() { leaveMap(); }
    Room(const Room&) = delete;
    Room& operator=(const Room&) = delete;

    // --- How it comes to its place.

    // Out of the build menu. `need_gem`: gems take the place of what is missing in money. Both are false when
    // it fits nowhere.
    bool createNewRoom(bool need_gem);
    bool loadFromStorage();
    // Before the player is asked to pay for one.
    bool fitsSomewhere() { return placing_.fitsSomewhere(); }
    // It is in the player's hand, and goes to another place.
    bool isHeld() const { return placing_.inHand(); }
    void carryTo(Tile start) { placing_.moveTo(start); }
    // The finger holds it from now on.
    void follow(const engine::Touch& touch);
    // As the server says that it stands.
    virtual void begin(const RoomRecord& record);
    // The same place on the map, whatever it is doing.
    void standAt(Tile start, Side door);
    // Frees the ground and takes the picture away.
    void leaveMap();

    // --- What it is.

    const std::string& getRoomId() const { return id_; }
    void setRoomId(const std::string& id) { id_ = id; }
    int getRoomType() const { return type_; }
    int getRoomLevel() const { return view_->look().level; }
    void setRoomLevel(int level);
    int getWallType() const { return view_->look().wallpaper; }
    const RoomTypeRow& row() const { return *RoomTypeRow::get(type_); }

    RoomStatus getRoomStatus() const { return status_; }
    // Lifted, and not yet settled anywhere.
    bool isMoving() const;
    // The text that says what the player has to do with it until then.
    int request() const;
    // Out of service for a while: nobody is sent there. Others set it.
    bool getAdditionalStatus() const { return additional_status_; }
    void setAdditionalStatus(bool out_of_service);

    RoomView& view() const { return *view_; }

    // --- Where it is, in tiles of the map.

    Tile getRoomTile() const { return footprint().start; }
    TileRect footprint() const { return placing_.footprint(); }
    Land getLandblock() const;
    Side getRoomDoor() const { return door_; }
    bool isPointInRoom(Tile tile) const { return footprint().contains(tile); }

    // --- What the player does with it.

    // Both send everybody out first, and go on when emptied says that they have left.
    void enabledMoving();
    void readyToUpgrade(const Price& agreed = {});
    void emptied();
    // Into the warehouse as soon as nobody is in it. `then` follows once it is there, if nothing comes
    // between.
    void storeWhenEmpty(std::function<void()> then);
    std::function<void()> takeOnceStored() { return std::exchange(once_stored_, nullptr); }
    // Lifted, it returns to where it was.
    void putBack();
    // The player leaves the hospital meanwhile: what was ordered is done without them.
    void leftByPlayer() const;

    void updateWalls(int wallpaper);
    void setOperationPanelVisible(bool visible);
    void setLevelInfoVisible(bool visible);
    // The tutorial points at a door, and takes it for the player after a while.
    void hintAtDoor();
    // Tells the server where the layout editor has put it.
    void updateInfo(interfaces::LayoutPart part) const;
    // Or where it has made way to.
    void tellPlace() const;

    // --- Its countdown.

    // The seconds left, 0 without one.
    int getSecondsLeft() const { return countdown_ ? countdown_->getSecondsLeft() : 0; }
    void startCountdown(CountdownKind kind, int seconds);
    void updateCountdown(int seconds);
    void hideCountdownButtons();
    // Opens the window that ends it early; there the player pays.
    void onHurry();
    void hurry();
    // The builders leave, and it works.
    void endCountdown();

    // --- What the server answered.

    // The wait is over.
    void updateResp(std::optional<RoomStatus> status = {});
    // What was asked for is not to be: the player can do something with the room again.
    void refused();

    // --- What the simulation tells it.

    // Nobody works here, nor will soon; or only who is `on_strike`.
    void setVacant(bool vacant, const std::string& on_strike = {});
    void showStaffSign();
    // The button that ends a patient's intensive care on bed 1 to 3.
    void showIcuStop(int bed, const std::string& patient_id, bool shown);

 protected:
    // --- Where the kinds differ.

    // A tap on a room that works.
    virtual void tapped() = 0;
    // It has found its place: puts it down and leads to onSelectDoor, now or after the player's tap.
    virtual void chooseDoor() = 0;
    // Whether the ground before its door counts as taken.
    virtual bool keepsDoorFree() const { return true; }

    // Where the player holds it.
    TileRect heldOver() const { return placing_.here(); }
    // The sides on which its door can be there.
    std::vector<Side> doorSides() const;
    // The player chooses one of them, or takes the room up again. The best one has the largest sign.
    void offerDoors(std::vector<Side> sides);
    std::vector<Side> doorSides(TileRect there) const;
    void putDown();
    // Stands there with its door on that side, and tells the server what is new.
    void onSelectDoor(Side side);
    void bounce(float scale, std::function<void()> then);
    void openPanel();
    void openWindowAbout(int dialog) const;

 private:
    // --- In the player's hand.

    bool touched(const engine::Touch& touch);
    void setTouches(bool taken, bool swallowed);
    void lift();
    void pickUp(RoomStatus status);
    void letGo(RoomStatus status);
    bool choosesDoor() const;
    void endOffer();
    void tested(bool fits);
    void stand(Side side);
    void leaveGround();
    bool isOnScreen() const;

    // --- Its buttons.

    void pressed(RoomButton button);
    void show(RoomPanel panel);
    void onCheckOK();
    void onCheckNo();
    void askForRemoval();
    void remove();
    void store();

    // --- With everybody else.

    void sendOut(RoomStatus status);
    void backToWork();
    Value nextLevel() const;
    bool costsMoreGems() const;
    CountdownPanel& addPanel(CountdownKind kind, int seconds);
    void hangOver(CountdownPanel& panel) const;
    void heard(CountdownPanel::Command command);
    void ask(std::string_view request, const Value& fields);
    // Its place as it travels, with the id once there is one.
    Value place(const char* x, const char* y) const;

    const int type_;
    // Empty until the server knows it.
    std::string id_;
    engine::Handle<RoomView> view_;
    Placing placing_;
    RoomStatus status_ = RoomStatus::loading;
    Side door_ = Side::none;
    // What it keeps free before its door, for as long as this lasts.
    engine::Registration door_front_;
    engine::Handle<CountdownPanel> countdown_;
    // Until an upgrade that was ordered begins.
    engine::Handle<CountdownPanel> ordered_;

    // How it came into the hand, and from where: so it returns there when the server refuses its place.
    RoomStatus held_as_ = RoomStatus::creating;
    struct Home {
        Tile start;
        Side door;
    };
    std::optional<Home> home_;
    // To what the player has agreed for what waits until it has found its place or everybody is out.
    Price agreed_;
    // An upgrade that the server hasn't begun yet.
    bool is_ordered_ = false;
    std::function<void()> once_stored_;
    bool need_gem_ = false;
    RoomPanel panel_ = RoomPanel::none;

    bool additional_status_ = false, vacant_ = false;
    std::string on_strike_;
    int wallpaper_before_ = 0;                     // until the server agrees to the new one
    std::map<int, std::string> patients_in_care_;  // by bed
    engine::Registration door_hint_, door_reminder_;
};
