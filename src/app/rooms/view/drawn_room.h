/*
 * A room view made of a movable body with optional walls and its furniture, and of loose signs
 * that come and go around it. Handles refer to the signs, while the node tree holds them, so a
 * handle is tested before it is used.
 */
#pragma once

#include <map>
#include <optional>

#include "app/rooms/room_view.h"
#include "app/rooms/view/room_furniture.h"
#include "app/rooms/view/room_walls.h"

struct RoomPlan;
class BuildingSite;
class RoomButtons;

// A room as the player sees it.
class DrawnRoom final : public RoomView {
 public:
    // The plan is kept by reference and must outlive the room.
    DrawnRoom(const RoomLook& look, const RoomPlan& plan);

    void setWallpaper(int wallpaper) override;
    void setLevel(int level) override;
    void setDoor(Side side) override;
    // Whatever is added to the floor becomes a child of the furniture, and so moves, hides and
    // dims with the body.
    engine::Node& floor() override { return furniture_; }
    bool hit(engine::Point local) const override;

    void showFit(Fit fit, const Hindrance& hindrance = {}) override;
    void offerDoors(const std::vector<Side>& sides) override;
    void showDoorHint(Side side) override;
    void showPanel(RoomPanel panel) override;
    void setButtonEnabled(RoomButton button, bool enabled) override;

    void showWaiting(bool awaited) override;
    void showScaffold(Scaffold scaffold) override;
    void showStaffAbsent(bool absent) override;
    void lampsFollowWork(bool follow) override { furniture_.lampsFollowWork(follow); }
    void showLevel(bool visible, bool sparkle) override;
    void openDoor() override;

    void playCure(bool on, int place) override;
    void stopAllCureAni() override;
    void MartialArtsRoom(bool inside) override;
    void showFurniture(bool shown) override;
    void showIcuStop(int bed, bool shown) override;

 private:
    void lift(bool lifted);
    engine::Point ground() const;
    void comeOut();
    bool isSomebodyBehind(engine::Point glass) const;
    void showNews(int level_before);
    Side touchedDoor(const std::vector<Side>& sides, engine::Point screen) const;

    const RoomPlan& plan_;
    // The room itself, without what is shown around it.
    engine::Node& body_;
    // Empty in a room whose plan has no walls, so callers test it. It is built on body_, which
    // therefore has to be declared earlier.
    std::optional<RoomWalls> walls_;
    RoomFurniture& furniture_;

    Fit fit_ = Fit::none;
    // True between coming down and the next scaffold.
    bool is_dropped_ = false;
    Hindrance hindrance_;
    engine::Handle<> floor_colour_, taken_, shadow_, arrows_, offers_, hint_;
    engine::Handle<> waiting_, absent_, level_;
    std::map<Side, engine::Handle<>> door_signs_;
    // Filled while builders are at work; emptied as soon as the site starts to clear.
    engine::Handle<BuildingSite> site_;
    engine::Handle<RoomButtons> buttons_;
    // By bed, counted from 1.
    std::map<int, engine::Handle<>> care_;
};
