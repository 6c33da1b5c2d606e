// Everybody in the hospital: what they are doing, where they are, and how they feel.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "data/life_rules.h"
#include "data/map/tile.h"
#include "data/patients.h"
#include "data/staff_rules.h"
#include "hospital/slots.h"

namespace hospital {

// The hospital's time: sixtieths of a second since its doors opened.
using Step = std::int64_t;
inline constexpr Step never = std::numeric_limits<Step>::max();
constexpr Step seconds(int number) {
    return Step{60} * number;
}
// Rounded up, so that nothing decides between two steps.
constexpr Step milliseconds(int number) {
    return (Step{60} * number + 999) / 1000;
}

enum class Kind : std::uint8_t { none = 0, doctor = 1, nurse = 2, cleaner = 3, patient = 4 };

// Where somebody looks: up x is to the right and away, down y to the right and near.
enum class Facing : std::uint8_t { up_x = 1, down_y = 5, down_x = 7, up_y = 11 };

// What somebody is doing. Most of it is about something: the person's `target`.
enum class Doing : std::uint8_t {
    free,        // stands or strolls about, without an aim
    arriving,    // a patient on the way in from the street
    to_room,     // walks to the door of `target`
    in_line,     // at its place in the line before `room`, or on the way there
    to_door,     // admitted: the last steps to the entrance of `room`
    to_place,    // inside, on the way to its place
    at_post,     // staff with a place and nobody to treat; always so at a desk
    to_patient,  // staff on the way to the patient on `place`
    changing,    // staff that changes its clothes for the witch doctor's room, until `until`
    working,     // staff that treats `target`
    resting,     // staff in a rest room, until `until`
    studying,    // staff in a study room
    waiting,     // a patient at its place, for staff
    in_care,     // a patient at a desk, under treatment, in the toilet or in intensive care, until `until`
    to_device,   // a patient on the way to the seat or machine `target`
    at_device,   // and using it
    to_litter,   // a cleaner on the way to `target`
    cleaning,    // and sweeping it up, until `until`
    to_exit,     // belongs to `target` no more, and walks out of it
    in_hand,     // staff that waits to be placed, or follows the finger
    to_bed,      // staff on the way to the dormitory
    in_bed,      // and in it
    from_bed,    // and on the way back
    flying,      // a cleaner that has its own way to `target`
    riding,      // a patient on the way to a balance car, or on it
    leaving,     // off the map
    dying,
};

// Where somebody belongs: before a room or in it. There is a room exactly when this isn't none.
enum class Spot : std::uint8_t { none, line, inside };

// Why somebody can't act. Whoever is held stands still and goes on afterwards.
enum class Hold : std::uint8_t {
    none,
    asleep,
    slipped,
    scared,
    death,
    thief,
    coffin,
    portal,
    act,
    flying,
    haunting,  // a ghost that screams, fades and slips into `target`
};
struct Held {
    Hold why = Hold::none;
    Step until = never;
};

// Somebody who walks from tile to tile. Between two steps it stands on `tile`; while one is under way it is
// somewhere between `from` and `tile`. Whoever is sent elsewhere ends that step first.
struct Walker {
    // The room on whose own tiles it walks; no room is the map.
    Id floor;
    Tile from, tile;
    Step set_off = 0, arrives = 0;
    bool moving = false;
    TilePath way;
    std::size_t next = 0;  // what of the way is done

    bool hasWay() const { return next < way.size(); }
    // How much of the step is done at this time: 0 on `from`, 1 on `tile`.
    double progress(Step now) const {
        if (!moving || arrives <= set_off) return 1;
        return now >= arrives ? 1
                              : static_cast<double>(now - set_off) / static_cast<double>(arrives - set_off);
    }
};

// How a patient's stay ends.
enum class Ending : std::uint8_t { silently, sent_away, cured, untreated, dead, handed_over };
using enum Ending;

// What somebody does once it is out of a room. The last one in is done first, one for each way out.
struct Task {
    enum class What : std::uint8_t {
        next_room,  // goes to the best room for its need
        work,       // goes to work in `room`
        gate,       // waits at the gate
        line_up,    // the line before `room` is laid anew
        leave,      // leaves the hospital; a patient's stay has this `ending`
    } what = What::next_room;
    Id room;
    Ending ending = silently;
};

struct Person {
    Id id;
    Kind kind = Kind::none;
    int model = 0;  // what it looks like
    int face = 0;   // and which of all that look like this it is
    Doing doing = Doing::free;
    Id target, room;
    Spot spot = Spot::none;
    Held held;
    // Walks about without an aim, whatever else it may be doing.
    bool strolling = false;
    Facing facing = Facing::up_x;
    Walker walker;
    int pace = 100;  // what a step takes, in percent: 30 in a hurry, 50 to bed, 200 in wool
    Step pace_until = never;
    // The number of its place in the room, from 1; 0 without one.
    int place = 0;
    // The countdown over its head: what it does takes until then.
    Step since = 0, until = never;
    std::vector<Task> tasks;

    bool isPatient() const { return kind == Kind::patient; }
    bool isStaff() const { return kind != Kind::patient && kind != Kind::none; }
    // Belongs to no room any more, but is still inside the one that is its target.
    bool isOnItsWayOut() const { return doing == Doing::to_exit || (doing == Doing::changing && !room); }
    bool isHeld() const { return held.why != Hold::none; }
    // On its way off the map, or dying.
    bool isGoing() const { return doing == Doing::leaving || doing == Doing::dying; }
    // Whether the searches may send it somewhere.
    bool isAtLarge() const {
        return !isHeld() && !isGoing() && doing != Doing::arriving && doing != Doing::in_hand &&
               doing != Doing::riding && doing != Doing::to_bed && doing != Doing::in_bed &&
               doing != Doing::from_bed;
    }
};

// Where a flying cleaner is needed, and how far it is with that. Of two as near, the first kind goes first.
struct Flight {
    enum class What : std::uint8_t { fire, sleeper, cloud, slipped, scared, litter } what = What::fire;
    Id target;
    Tile tile;
    enum class Phase : std::uint8_t { rises, glides, shines, lands } phase = Phase::rises;
};

// A bed in a dormitory, both counted from 1.
struct Bed {
    int dormitory = 0, number = 0;
    friend bool operator==(Bed a, Bed b) = default;
};

// What only staff have. Whoever owns the hospital keeps what they can do up to date; how they feel, the
// hospital knows best.
struct Staff {
    const EmployeeRow* kind = nullptr;
    int star = 1;
    int gear_level = 0;
    bool has_statue = false;
    int union_bonus = 0;
    // What equipment adds to cure ability and work speed, and the whole charm.
    int cure_from_equipment = 0, speed_from_equipment = 0, charm = 0;
    bool isInFullGear() const { return gear_level >= top_gear_level; }
    StaffMember member() const { return {*kind, star, gear_level, has_statue, union_bonus}; }

    int hp = 0, max_hp = 0;
    int morale = 0, max_morale = 0;
    bool wants_raise = false;
    Step no_work_until = 0;  // suspended
    int unhappy_for = 0;     // seconds
    // The level of the skill for a room type.
    std::map<int, int> skills;
    // The room type whose trade it learns in the study room, or 0, and when it is done.
    int studies = 0;
    Step learned_at = never;
    bool desk_lit = false;
    // Some need to recover from their greatest feats.
    Step charged_at = never;
    // The white coat of its skill shines, or its greatest feat has worn it out: as long as the server says. 0
    // for nothing of the kind.
    Step heal_until = 0;
    bool in_costume = false;   // has been in the changing room
    bool sweeps_land = false;  // cleans a whole land at once this time
    std::vector<Id> clouds_met;
    Flight flight;
    // The room that the player wants it in. If links are on, it works nowhere else.
    Id linked;
    // The room that it has left to help out where patients wait. It goes back when it is needed there.
    Id helps_from;
    // Where it sleeps, or is going to.
    Bed bed;
};

using Event = PatientEvent;

// What only patients have.
struct Patient {
    int m = 0;  // the disease
    Event event = Event::normal;
    Needs needs;
    int p1 = 1;                // the step: 1 to 7 diagnosis, 8 treatment, 9 done with
    bool was_at_desk = false;  // has been at the desk
    int rate = 0;              // the cure value so far
    int cost = 0;              // what it has paid
    Land z = Land::none;       // the land that it belongs to
    std::vector<int> rooms_done;
    Step arrived = 0;
    Step toilet_at = never;
    bool needs_toilet = false;
    Step dies_at = never;
    bool not_dead = false;  // no treatment kills it
    bool is_cared = false;
    Complaints complaints;
    // Affixes and their levels.
    std::map<int, int> affixes;
    int needs_more = 0, needs_less = 0;
    // What it does once only.
    bool has_read = false, has_been_massaged = false, has_seen_rabbit = false, has_visited = false,
         has_drunk = false, has_slipped = false, has_met_vomit = false, has_met_wool = false;
    std::vector<Id> clouds_met;
    bool possessed = false;
    std::optional<int> forgotten;  // what the forgotten step came to
    // Why it leaves, for the report board and the server.
    LeaveReason log_data = LeaveReason::none;
    bool cured = false;
    int car = 0;  // takes it home: the number of its parking place
    Id balance_car;

    // --- What its disease makes it do.

    Step rule_since = 0;      // when it last did something strange
    Step special_at = never;  // falls asleep, lights a fire, haunts somebody or leaves a cloud
    int fever = 0;            // 100 kills
    int on_feet = 0;          // seconds of walking and waiting in a contest, since it last slept
    int droppings_left = 0;   // one a second
    bool has_shed = false, has_broken = false, has_been_scared = false;

    // --- What special staff have done for it.

    // A member of staff helps it once in each room: the two of them.
    std::vector<std::pair<Id, Id>> helped;
    std::optional<int> candy;  // to be passed on to somebody unhappy; how strong the giver's gear is
    int glow = 0;              // cure value that comes by itself every 20 seconds
    bool has_shared = false;
    // Is at its next room at once, through a portal of this kind.
    enum class Portal : std::uint8_t { none, blue, pink } portal = Portal::none;

    // The room that it needs isn't there: so long it waits.
    Step patience_until = never;

    bool is_saved = false;  // a machine brings it back from the dead
};

}  // namespace hospital
