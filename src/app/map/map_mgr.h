#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "app/map/map_camera.h"
#include "engine/node.h"
#include "engine/signal.h"
#include "engine/tilemap.h"
#include "framework/session.h"

namespace engine {
class Sprite;
}

// The map on the screen: its ground, and the camera that the player moves. Rooms, devices and characters are
// children of its node, and so move and grow with it.
class MapMgr : public SessionModule<MapMgr> {
 public:
    // Makes the map's node, once in a game session, for the scene to put in its place. The ground follows, a
    // picture a frame.
    engine::NodePtr begin();
    bool getIsMapInitFinish() const { return pictures_ == 12 && !loading_; }
    // Another look of the ground, by the number of its scene.
    void setMap(int scene);

    // The plan that the map was made from.
    const engine::TileMap& plan() const { return plan_; }
    engine::Node* getMap() const { return map_.get(); }
    // Where the middle of the map is on the screen now, also on its way to somewhere else.
    engine::Point getPosition() const { return map_ ? map_->position() : camera_.position; }
    // The point of the map that is in the middle of the screen, or will be when it has come to rest.
    engine::Point middle() const;

    // --- The camera

    // Brings a point of the map to the middle of the screen.
    void moveToFocus(engine::Point point);
    // The same, farther ways taking longer. Gives the seconds that it takes.
    double moveToFocusOnSpeed(engine::Point point);
    // The same for so many seconds; then back to where it was, once the player has time for that and if
    // nobody wants it elsewhere by then.
    void glance(engine::Point point, double seconds);
    // Moves no farther than needed for the whole thing to stand clear of the buttons along the edges, and of
    // what is said below.
    void bringIntoView(const engine::Node& thing);
    // Nearer or farther away; the middle of the screen stays where it is.
    void zoomTo(float zoom);
    // What the player sees, to be seen again later; during a glance, what they come back to.
    struct View {
        engine::Point middle;
        float zoom = 1;
    };
    View view() const { return {isGlancing() ? glance_->from : middle(), camera_.zoom}; }
    // Slowly comes nearer or draws back until the player sees that, as far as the map reaches. Any touch ends
    // it, and so does whoever else moves the map.
    void drawTo(const View& view);
    // These places of the map in the middle, between the buttons. Where the player couldn't go as far away as
    // that, the point that is given for it is there.
    View viewOf(engine::Point afar, engine::Rect places) const;
    // What to look at from as far away as that, so that most of these lie clear of the buttons. Of points
    // that are as good, the nearest to `home`.
    engine::Point clearestView(engine::Point home, const std::vector<engine::Point>& places) const;
    void lookAgain(const View& view);
    // The player has moved it, or changed its size: they see what they chose to see, and nobody shows them
    // anything else unasked.
    bool isChosen() const { return is_chosen_; }
    // Ends any of these moves where the map is now.
    void stay();
    // Whether such a longer way is under way. Short moves don't count: whoever follows somebody makes one
    // after the other.
    bool getIsMoving() const;
    // Grows each time that one of these is asked for: whoever moves the map again and again sees by it that
    // somebody wants it elsewhere.
    int timesAsked() const { return times_asked_; }
    engine::Point getMapPosByPosInScreenCenter(engine::Point point) const;
    // While something on the map is dragged at a border of the screen: shows more of that side, and keeps the
    // thing under the finger.
    void autoFittingPos(engine::Node& dragged, MapCamera::Border border,
                        std::function<void()> moved = nullptr);

    // A finger moves it.
    engine::Signal<> dragged;
    // A tap on the map that nothing on it took.
    engine::Signal<> tapped;
    // And any finger, also one that has moved it, let go of it.
    engine::Signal<> released;

 private:
    void loadPicture();
    bool isBare(engine::Point screen) const;
    bool touched(const engine::Touch& touch);
    void ripple(engine::Point finger);
    void glide(double seconds);
    void drawOn(double seconds);
    void rest();
    void pinch();
    void follow();
    void moveTo(engine::Point position, double seconds, int move);
    bool isGlancing() const;
    void comeBack(double after);

    engine::TileMap plan_;
    engine::Handle<> map_;
    MapCamera camera_;
    engine::Size screen_;

    std::vector<engine::Handle<engine::Sprite>> ground_;
    int pictures_ = 0, scene_ = 1001, times_asked_ = 0;
    engine::Registration loading_;

    std::map<int, engine::Point> fingers_;
    float pinch_start_ = 0;
    bool dragging_ = false, is_chosen_ = false;
    // In points a second, of the last drag: the map runs on a little. Meanwhile there is glass over it.
    engine::Point speed_;
    engine::Handle<> glass_;
    struct Drawing {
        MapCamera from, to;
        double passed = 0;
    };
    std::optional<Drawing> drawing_;
    struct Glance {
        engine::Point from, at;
    };
    std::optional<Glance> glance_;
};
