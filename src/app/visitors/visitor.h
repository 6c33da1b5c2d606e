#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "app/people/player_touches.h"
#include "app/people/role.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "hospital/hospital.h"

// The body of a special visitor: somebody who walks about the hospital without belonging to it. It knows how
// to walk and how to be seen; what it wants, its controller knows:
//
//     Visitor thief(799, gate, hospital::milliseconds(400));
//     if (thief.walk(hospital)) ...               // in each step of the hospital's time: it has arrived
class Visitor {
 public:
    // One of the models' table. A tile takes it so long.
    Visitor(int model, Tile tile, hospital::Step a_tile);
    ~Visitor();
    Visitor(const Visitor&) = delete;
    Visitor& operator=(const Visitor&) = delete;

    // --- Walking. A new way takes the place of the old one.

    // One step of time; true when a way has just come to its end.
    bool walk(const hospital::Hospital& hospital);
    void follow(hospital::Hospital& hospital, TilePath way);
    // False when no way leads there.
    enum class Stops { there, beside };
    bool goTo(hospital::Hospital& hospital, Tile tile, Stops stops = Stops::there);
    // To the side of the nearest of these people, who waits for it from now on. Who that is; nobody when all
    // are more steps away.
    hospital::Id approach(hospital::Hospital& hospital, const std::vector<hospital::Id>& people,
                          std::size_t most_steps, hospital::Hold why);
    // Somewhere, without an aim.
    void stroll(hospital::Hospital& hospital);
    void stop();
    bool isWalking() const { return body_.walker.moving || body_.walker.hasWay(); }
    Tile tile() const { return body_.walker.tile; }
    void setPace(hospital::Step a_tile) { a_tile_ = a_tile; }

    // --- What one sees of it.

    // Stands still and does this until then; its way waits.
    void act(Move move, hospital::Step until);
    // The same, but what it does happens once, from the beginning.
    void actOnce(const hospital::Hospital& hospital, Move move, hospital::Step lasts);
    // From then on one sees less and less of it.
    void fade(hospital::Step from, hospital::Step lasts);
    bool isBusy(const hospital::Hospital& hospital) const { return hospital.now < busy_until_; }
    hospital::Step busyUntil() const { return busy_until_; }
    // One sees something on it, as on people.
    void play(hospital::Shown shown);
    // Over its head.
    void showNumber(std::optional<int> number);
    void focus() const;

    // Whether the player has tapped it since the last call.
    bool takeTap();
    // Has to be caught: a finger on it means nobody else, whoever stands before it.
    void comeFirst();

 private:
    void giveWay(const hospital::Hospital& hospital);
    void show();

    // Nobody else knows this person: it is in no hospital's list.
    hospital::Person body_;
    hospital::Step a_tile_, busy_until_ = 0, shown_ = 0;
    int ground_taken_ = 0;
    Move move_ = Move::idle;
    // Since when it does something once; when it begins to fade, and for how long.
    std::optional<hospital::Step> once_since_, fades_from_;
    hospital::Step fades_for_ = 1;
    bool tapped_ = false;
    PlayerTouches touches_;
    engine::Handle<Role> picture_;
    engine::Handle<engine::Label> number_;
    engine::Handle<> reach_;
    engine::Registration showing_;
};

// Who decides what special visitors do: a module of its own for each kind.
class VisitorController {
 public:
    virtual ~VisitorController() = default;

 protected:
    VisitorController();

    // One step of time in the own hospital, while the layout editor is closed.
    virtual void live(hospital::Hospital& hospital) = 0;
    // Another hospital is on show, or the own one anew: whoever was there has gone.
    virtual void leave() = 0;

 private:
    engine::Registration living_;
};

// Whether somebody comes this time. Each time that nobody does makes the next one likelier.
bool comesThisTime(int& percent);
inline constexpr int first_percent = 15;
