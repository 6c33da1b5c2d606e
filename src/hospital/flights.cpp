/*
 * Lets a cleaner with the flight skill deal with hazards, certain litter and patients in need by
 * flying from one to the next. autoCleanSpecial starts a flight, and flyOn then takes it from
 * phase to phase: it rises, glides, shines, and either glides on or lands. The current phase and
 * target live in the flight of the staff record, while the person's since and until hold the
 * phase's time. findSpecialTarget chooses where to go, both at the start and after each stop.
 * callFlyers frees cleaners from ordinary work when such a target exists.
 */
#include "hospital/flights.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "data/flights.h"
#include "hospital/diseases.h"
#include "hospital/hazards.h"
#include "hospital/litter.h"
#include "hospital/needs.h"
#include "hospital/staffing.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

using What = Flight::What;

// In the units of distanceBetween: 600 points take two seconds.
constexpr int points_a_second = 300;
constexpr Step rises = milliseconds(500), shines = milliseconds(340), lands = milliseconds(400);

// Rounded to a tenth of a second.
Step glideTime(Tile from, Tile to) {
    return milliseconds(100 *
                        static_cast<int>(std::lround(distanceBetween(from, to) / points_a_second * 10)));
}

// Reads the need from the hold alone. Staff are treated as not held, so they are no target
// whatever holds them.
std::optional<What> needOf(const Person& person) {
    switch (person.isPatient() ? person.held.why : Hold::none) {
        case Hold::asleep:
            return What::sleeper;
        case Hold::slipped:
            return What::slipped;
        case Hold::scared:
            return What::scared;
        default:
            return std::nullopt;
    }
}

// Only unclaimed wool and vomit are flown to; aimAt makes such a claim, which keeps a second flyer
// from choosing the same litter.
bool isLeftToIt(const Hospital& hospital, const Litter& litter) {
    return (litter.t == wool || litter.t == vomit) && !isClaimed(hospital, litter);
}

// Whether somebody else has been quicker.
bool isStillThere(const Hospital& hospital, const Flight& flight) {
    if (flight.what == What::fire || flight.what == What::cloud) return hospital.hazards.find(flight.target);
    if (flight.what == What::litter) return hospital.litter.find(flight.target);
    const Person* const person = hospital.people.find(flight.target);
    // The need must be the same as at the start: a sleeper who has been woken and then scared is a
    // different job.
    return person && needOf(*person) == flight.what;
}

// Call it only right after isStillThere has said yes: the person is looked up here without a check
// for null.
void clear(Hospital& hospital, const Person& cleaner, const Flight& flight) {
    switch (flight.what) {
        case What::fire:
        case What::cloud:
            clearHazard(hospital, flight.target, cleaner.id);
            return;
        case What::litter:
            return take(hospital, flight.target, cleaner.id);
        case What::sleeper:
            wake(hospital, flight.target, cleaner.id);
            return;
        case What::slipped:
        case What::scared:
            hospital.people.find(flight.target)->held = {};
            return;
    }
}

// Nobody else has to go there.
void aimAt(Hospital& hospital, Person& cleaner, const Flight& flight) {
    // Only litter is reserved. Two flyers may head for the same fire or patient, and the later one
    // finds out in shine.
    hospital.staff(cleaner.id).flight = flight;
    cleaner.target = flight.target;
    if (flight.what != What::litter) return;
    if (Litter* const litter = hospital.litter.find(flight.target)) litter->cleaner = cleaner.id;
}

void enter(Hospital& hospital, Person& cleaner, Flight::Phase phase, Step time) {
    hospital.staff(cleaner.id).flight.phase = phase;
    cleaner.since = hospital.now;
    // At least one step, so until lies after now even when a glide covers no distance and takes no
    // time.
    cleaner.until = hospital.now + std::max<Step>(time, 1);
}

void glide(Hospital& hospital, Person& cleaner) {
    Walker& walker = cleaner.walker;
    const Tile to = hospital.staff(cleaner.id).flight.tile;
    const Step time = glideTime(walker.tile, to);
    // Has to be worked out before walker.tile changes, or there would be no direction left to
    // face.
    cleaner.facing = getMemberFaceTo(cleaner.facing, walker.tile, to, to);
    walker.from = walker.tile;
    // The tile is the goal from the moment of departure; from, set_off and arrives describe the
    // way there. The next search therefore starts from the goal.
    walker.tile = to;
    walker.set_off = hospital.now;
    walker.arrives = hospital.now + time;
    walker.moving = true;
    enter(hospital, cleaner, Flight::Phase::glides, time);
}

void shine(Hospital& hospital, Person& cleaner) {
    const Staff& staff = hospital.staff(cleaner.id);
    // Somebody else was quicker: the phase is passed through in one step, costs no strength and
    // tells no effect, and goOn looks for another target.
    if (!isStillThere(hospital, staff.flight)) return enter(hospital, cleaner, Flight::Phase::shines, 1);
    clear(hospital, cleaner, staff.flight);
    change(hospital, cleaner, -flightCost(staff.gear_level), 0);
    hospital.tell(SkillUsed{cleaner.id, StaffSkill::clean_flight});
    hospital.tell(Effect{cleaner.id, Shown::shines, staff.gear_level});
    enter(hospital, cleaner, Flight::Phase::shines, shines);
}

// To the next one, as long as its strength lasts.
void goOn(Hospital& hospital, Person& cleaner) {
    const auto next = findSpecialTarget(hospital, cleaner.walker.tile);
    cleaner.target = {};
    // Tiredness is judged after the last stop has been paid for, so a flight ends between two
    // targets and not on the way to one.
    if (!next || isTired(hospital, cleaner)) return enter(hospital, cleaner, Flight::Phase::lands, lands);
    aimAt(hospital, cleaner, *next);
    glide(hospital, cleaner);
}

}  // namespace

// Looks through hazards, patients and litter and returns the nearest, or nothing if there is none.
std::optional<Flight> findSpecialTarget(const Hospital& hospital, Tile from) {
    std::optional<Flight> best;
    double least = std::numeric_limits<double>::max();
    const auto offer = [&](What what, Id id, Tile tile) {
        const double distance = distanceBetween(from, tile);
        // At equal distance the kind that comes first in What wins; between two of the same kind
        // the one offered first stays.
        if (distance > least || (distance == least && best && best->what <= what)) return;
        least = distance;
        best = Flight{.what = what, .target = id, .tile = tile};
    };
    for (const Hazard& hazard : hospital.hazards)
        offer(hazard.kind == Hazard::Kind::fire ? What::fire : What::cloud, hazard.id, hazard.tile);
    for (const Person& person : hospital.people) {
        if (const auto need = needOf(person)) offer(*need, person.id, mapTile(hospital, person));
    }
    for (const Litter& litter : hospital.litter) {
        if (isLeftToIt(hospital, litter)) offer(What::litter, litter.id, litter.tile);
    }
    return best;
}

// Reads the staff record before the person's kind, so it expects a member of staff; callFlyers
// makes sure by looking at the work being done first.
bool flies(const Hospital& hospital, const Person& cleaner) {
    const auto* const kind = hospital.staff(cleaner.id).kind;
    return cleaner.kind == Kind::cleaner && kind && kind->special() == StaffSkill::clean_flight;
}

// False means that nothing about the cleaner was changed, so the caller can still give it other
// work.
bool autoCleanSpecial(Hospital& hospital, Person& cleaner) {
    const auto target = flies(hospital, cleaner) && cleaner.doing == Doing::free && !cleaner.isHeld()
                            ? findSpecialTarget(hospital, cleaner.walker.tile)
                            : std::nullopt;
    if (!target) return false;
    stop(cleaner);
    putDown(cleaner, {}, cleaner.walker.tile);
    aimAt(hospital, cleaner, *target);
    cleaner.doing = Doing::flying;
    // This hold doesn't run out by itself; landing in flyOn is what lifts it here.
    cleaner.held = {Hold::flying, never};
    enter(hospital, cleaner, Flight::Phase::rises, rises);
    return true;
}

// The phase stored is the one that has just ended, and each case begins what follows. It is meant
// to be called once until has been reached.
void flyOn(Hospital& hospital, Person& cleaner) {
    switch (hospital.staff(cleaner.id).flight.phase) {
        case Flight::Phase::rises:
            return glide(hospital, cleaner);
        case Flight::Phase::glides:
            return shine(hospital, cleaner);
        case Flight::Phase::shines:
            return goOn(hospital, cleaner);
        case Flight::Phase::lands:
            putDown(cleaner, {}, cleaner.walker.tile);
            cleaner.doing = Doing::free;
            // Doing and hold are both reset before stepAside, so the cleaner is free again when it
            // is asked to move.
            cleaner.held = {};
            stepAside(hospital, cleaner);
            return;
    }
}

// Only breaks off the work; the flight itself begins with autoCleanSpecial, which wants a cleaner
// who is free. The strength asked for is the cost at gear level 0, whatever the cleaner's own
// level. The search through the whole hospital comes last, after the cheaper tests.
void callFlyers(Hospital& hospital) {
    for (Person& cleaner : hospital.people) {
        if ((cleaner.doing == Doing::to_litter || cleaner.doing == Doing::cleaning) && !cleaner.isHeld() &&
            flies(hospital, cleaner) && hospital.staff(cleaner.id).hp >= flightCost(0) &&
            findSpecialTarget(hospital, cleaner.walker.tile))
            cleanerCancelWork(hospital, cleaner);
    }
}

}  // namespace hospital
