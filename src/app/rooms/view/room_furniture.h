#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/rooms/view/room_layer.h"
#include "app/rooms/view/room_plan.h"
#include "engine/sprite.h"

// What stands in a room, and what of it moves while somebody is treated. People inside are drawn among it, as
// its children.
class RoomFurniture : public engine::Node {
 public:
    RoomFurniture(int room_type, const RoomPlan& plan, int level);

    void setLevel(int level);
    // The places are those of the room's template, counted from 1.
    void playCure(bool on, int place);
    void stopAllCureAni();
    void lampsFollowWork(bool follow);
    // The lamps have gone on or off.
    std::function<void(bool on)> lit;

    void MartialArtsRoom(bool inside);
    void showFurniture(bool shown);

 private:
    using Numbers = std::vector<int>;

    void start(const Numbers& numbers);
    void stop(const Numbers& numbers);
    bool isPlaying(const Numbers& numbers) const;
    void showWork();
    void hearWork(bool works);
    // The frames of a piece, without their numbers.
    std::string framesNow(const RoomPlan::Piece& piece) const;
    void showTag(int tag, bool shown);

    const int room_type_;
    const RoomPlan& plan_;
    int level_ = 0;
    // One for each piece of the plan.
    std::vector<engine::Sprite*> sprites_;
    // On the floor, while the lamps are on.
    RoomLayer* light_ = nullptr;
    bool lamps_follow_work_ = false, lamps_on_ = true;
    RoomLayer* finery_ = nullptr;
};
