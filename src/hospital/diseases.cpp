/*
 * Drives what patients do beyond waiting for a cure, one call of beStrange per patient and second.
 * Two tables tie a disease to a function: habits repeat outside and count from rule_since, spells
 * run towards a deadline in special_at. In emergencies and in stages that set a limit, a count of
 * seconds on one's feet takes the place of the spells, except for ghosts. Sleep, fright and
 * haunting are holds with an end time, set here on the person. wake and slipInto are the other two
 * ways in: one ends a sleep early, the other completes what haunt began.
 */
#include "hospital/diseases.h"

#include <algorithm>
#include <array>
#include <cstdlib>

#include "data/devices.h"
#include "data/map/tiles.h"
#include "data/purposes.h"
#include "data/stages.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/hazards.h"
#include "hospital/litter.h"
#include "hospital/needs.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

// Being on the way to a device or using it rules a patient out as well, since neither has to show
// in room or floor.
bool isOutside(const Person& person) {
    return !person.room && !person.walker.floor && person.doing != Doing::to_device &&
           person.doing != Doing::at_device;
}

// As far as one sees on the map, squared.
int squaredDistance(const Person& one, const Person& other) {
    // Tiles are projected to the slanted view first, so limits compared with this are in squared
    // screen units, not tiles. One tile along x alone gives 16 and 8, thus 320; one along both
    // axes gives 0 and 16, thus 256.
    const Tile way = other.walker.tile - one.walker.tile;
    const int x = 16 * (way.x - way.y), y = 8 * (way.x + way.y);
    return x * x + y * y;
}

const Hardships& hardshipsOf(const Hospital& hospital) {
    return hardshipsIn(hospital.conditions.stage);
}

// --- What they do once in a while, outside.

void leavePuddle(Hospital& hospital, Person& person) {
    createLitter(hospital, person, puddle);
}

// Wool falls once per patient. followHabit has just set rule_since to now, so taking off 20
// seconds, the whole period of this habit, makes it due again at the next call: after a failed
// throw it is tried every second until it succeeds.
void shed(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    if (patient.has_shed) return;
    if (hospital.chance.happens(hardshipsOf(hospital).sheds_wool)) {
        patient.has_shed = true;
        createLitter(hospital, person, wool);
    } else {
        patient.rule_since -= seconds(20);  // and tries again
    }
}

// Takes the first patient in list order who qualifies, not the nearest, and stops there, so one
// call scares one at most. has_been_scared keeps anybody from being picked twice. If nobody
// qualifies, the next try is a whole period away.
void frighten(Hospital& hospital, Person& person) {
    for (Person& victim : hospital.people) {
        if (!victim.isPatient() || !victim.strolling || victim.room || victim.isHeld()) continue;
        Patient& other = hospital.patient(victim.id);
        // 20000 is a squared screen distance: along one tile axis 7 tiles give 15680 and still
        // count, 8 give 20480 and don't. The test for scissorhand also keeps the patient from
        // scaring itself.
        if (other.has_been_scared || other.m == scissorhand || squaredDistance(person, victim) > 20000)
            continue;
        other.has_been_scared = true;
        victim.held = {Hold::scared, hospital.now + seconds(hardshipsOf(hospital).fright_lasts)};
        hospital.tell(Effect{victim.id, Shown::startled, 2});
        return hospital.tell(Trouble{Trouble::What::scared, victim.id, person.id, true});
    }
}

// followHabit has just set rule_since to now. Moving it back by 160 of the 180 seconds leaves 20
// to go, so the first time takes three minutes and each further one outside comes 20 seconds
// later.
void beSick(Hospital& hospital, Person& person) {
    hospital.patient(person.id).rule_since -= seconds(160);
    createLitter(hospital, person, vomit);
}

// Each call adds 10, so a fever of 0 takes ten calls, 200 seconds at the habit's pace, to reach
// 100. Only then does the patient leave, with the reason written down first.
void getHotter(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    patient.fever = std::min(patient.fever + 10, 100);
    if (patient.fever < 100) return;
    patient.log_data = LeaveReason::no_time;
    getOutPatient(hospital, person.id, dead);
}

void gamble(Hospital& hospital, Person& person) {
    const int luck = hospital.chance.between(1, 100);
    if (luck > 10 && luck < 90) return;
    const int change = luck <= 10 ? -15 : 15;
    int& mood = hospital.patient(person.id).needs.mood;
    mood = std::clamp(mood + change, 0, 100);
    // Tells the full 15 even where the clamp took some of it: a mood of 95 rises by 5 to 100, and
    // the effect still says 15.
    hospital.tell(Effect{person.id, Shown::gambles, change});
}

// Breaks the nearest placed, unbroken device whose row has a time, and does so once per patient.
// If none is close enough, has_broken stays false and the next period brings another try.
void breakSomething(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    Device* nearest = nullptr;
    // Starting at 6 and asking for less limits the reach to 5 tiles. The larger of the two axis
    // distances counts, measured to the footprint's start and not to its closest edge; between
    // equals the first found stays.
    int least = 6;
    for (Device& device : hospital.devices) {
        const auto* const kind = DeviceRow::get(device.type);
        const Tile way = device.footprint.start - person.walker.tile;
        const int distance = std::max(std::abs(way.x), std::abs(way.y));
        if (!kind || !kind->time || !device.placed || device.broken || distance >= least) continue;
        nearest = &device;
        least = distance;
    }
    if (!nearest || patient.has_broken) return;
    patient.has_broken = nearest->broken = true;
    hospital.tell(DeviceBroken{nearest->id, person.id});
}

// The act runs after followHabit has restarted the clock, so it may move rule_since itself to come
// round sooner.
struct Habit {
    int disease, seconds;
    void (*act)(Hospital&, Person&);
};
constexpr std::array habits = {Habit{mermaid, 60, leavePuddle},  Habit{sheep, 20, shed},
                               Habit{scissorhand, 60, frighten}, Habit{drunkard, 180, beSick},
                               Habit{feverish, 20, getHotter},   Habit{gambler, 20, gamble},
                               Habit{clumsy, 60, breakSomething}};

// The clock isn't stopped here while a patient is inside, so whoever comes out after more than a
// full period acts at the next call.
void followHabit(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    const auto habit = std::ranges::find(habits, patient.m, &Habit::disease);
    if (habit == habits.end() || !isOutside(person)) return;
    // The factor shortens the mermaid's period and must not be 0. The fraction is dropped: a
    // factor of 7 turns 60 seconds into 8.
    const int every = habit->seconds / (patient.m == mermaid ? hardshipsOf(hospital).puddles : 1);
    if (hospital.now - patient.rule_since < seconds(every)) return;
    // Has to come before the act: shed and beSick subtract from this value, and setting it
    // afterwards would undo that.
    patient.rule_since = hospital.now;
    habit->act(hospital, person);
}

// Whoever waits near it for long enough is talked to.
void chatter(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    const Room* const room = person.spot == Spot::line ? hospital.rooms.find(person.room) : nullptr;
    // Must stand before the clock is touched: patients with other diseases use the same rule_since
    // for their habits, and resetting it here each second would keep those from ever coming due.
    if (patient.m != talker) return;
    // Out of line the clock stays at now, so the 20 seconds count from joining it. It also makes
    // the next test return, which is why room can be used below without another check.
    if (!room) patient.rule_since = hospital.now;
    if (hospital.now - patient.rule_since < seconds(20)) return;
    patient.rule_since = hospital.now;
    // Works on a copy, as the next step removes talkers, this one included, and the line itself
    // must stay as it is.
    std::vector<Id> others = room->patients_in_line;
    std::erase_if(others, [&](Id id) { return hospital.patient(id).m == talker; });
    if (others.empty()) return;
    const Id victim = hospital.chance.oneOf(others);
    if (const Person* const other = hospital.people.find(victim))
        upset(hospital, *other, hardshipsOf(hospital).talk_upsets);
    hospital.tell(Effect{person.id, Shown::chatters});
}

// --- What comes over them after a while of strolling, or of waiting.

void fallAsleep(Hospital& hospital, Person& person) {
    // Whom nobody wakes doesn't sleep for ever: a hospital that is left alone stays awake. An emergency's
    // patients have aches, and only nap: it isn't taps alone that save them.
    const bool naps = hospital.patient(person.id).event == Event::emergency;
    person.held = {Hold::asleep, hospital.now + seconds(naps ? 60 : 300)};
    hospital.tell(Trouble{Trouble::What::asleep, person.id, {}, true});
}

// The notice is given only for those whose disease makes them sleep; growTired calls fallAsleep
// directly and does without it.
void nodOff(Hospital& hospital, Person& person) {
    fallAsleep(hospital, person);
    hospital.tell(Notice{Notice::asleep});
}

// Off the floor nothing burns, and the chance is spent all the same: the caller has already reset
// its timer or gone past its count.
void lightFire(Hospital& hospital, Person& person) {
    if (hospital.ground.getTileType(person.walker.tile) != TileType::floor) return;
    placeHazard(hospital, Hazard::Kind::fire, person.walker.tile);
    hospital.tell(Notice{Notice::fire});
}

// The cloud goes to the tile that getTileForLitter offers; where it offers none there is neither
// cloud nor notice.
void leaveCloud(Hospital& hospital, Person& person) {
    const auto tile = getTileForLitter(hospital, person.walker.tile);
    if (!tile) return;
    placeHazard(hospital, Hazard::Kind::cloud, *tile);
    hospital.tell(Notice{Notice::cloud});
}

// Asked twice for each haunting: by haunt to collect hosts, and by slipInto when the ghost is
// done, because the host may have left, changed or been possessed in between.
bool canBePossessed(const Hospital& hospital, const Person& person, Land land) {
    if (!person.isPatient() || person.doing == Doing::arriving || hasLeft(person)) return false;
    const Patient& patient = hospital.patient(person.id);
    return patient.z == land && !patient.possessed && patient.m != ghost && patient.m != festival_disease &&
           !purposeOf(patient.event).is_spared && patient.p1 <= treatment_step && patient.affixes.empty();
}

// Looks for somebody else to be in.
void haunt(Hospital& hospital, Person& person) {
    const Patient& patient = hospital.patient(person.id);
    std::vector<Id> hosts;
    for (const Person& other : hospital.people) {
        if (canBePossessed(hospital, other, patient.z)) hosts.push_back(other.id);
    }
    // Whoever another ghost is already after is struck off, so that two ghosts don't end up with
    // one host. This takes a second pass, since that ghost may stand anywhere in the list.
    for (const Person& other : hospital.people) {
        if (other.held.why == Hold::haunting) std::erase(hosts, other.target);
    }
    if (hosts.empty()) return;
    // slipInto later reads the host from target, so it has to survive until the hold ends, 1417
    // milliseconds from now.
    person.target = hospital.chance.oneOf(hosts);
    person.held = {Hold::haunting, hospital.now + haunting_time};
    stop(person);
    hospital.tell(Notice{Notice::not_itself});
    hospital.tell(Effect{person.id, Shown::screams});
}

// in_line says where the time runs: true while standing in a line, false while the patient is
// free.
struct Spell {
    int disease, seconds;
    bool in_line;
    void (*act)(Hospital&, Person&);
};
constexpr std::array spells = {Spell{sleeper, 30, false, nodOff}, Spell{ghost, 20, false, haunt},
                               Spell{villain, 60, false, lightFire}, Spell{windy, 45, true, leaveCloud}};

// special_at has two states: never means no spell is pending, anything else is when it strikes. A
// sleeper who strolls at second 100 gets 130, and nods off at the first call from then on if still
// free. Strolling matters only for the start; standing still afterwards doesn't cancel it.
void fallUnderSpell(Hospital& hospital, Person& person) {
    Patient& patient = hospital.patient(person.id);
    const auto spell = std::ranges::find(spells, patient.m, &Spell::disease);
    if (spell == spells.end()) return;
    // Ghosts that came for a special reason keep to themselves.
    if (patient.m == ghost && !purposeOf(patient.event).haunts) return;
    // It begins with a stroll, and ends when the patient has somewhere to go.
    if (spell->in_line ? person.spot != Spot::line : person.doing != Doing::free) {
        patient.special_at = never;
    } else if (patient.special_at == never) {
        if (spell->in_line || person.strolling) patient.special_at = hospital.now + seconds(spell->seconds);
    } else if (hospital.now >= patient.special_at) {
        // Cleared before the act, so an act that finds nothing to do, such as haunt without hosts,
        // waits out a whole new period.
        patient.special_at = never;
        spell->act(hospital, person);
    }
}

// --- What comes over everybody in a contest against the clock.

// After so many seconds on its feet a patient falls asleep there; 0 for never.
int sleepsAfter(const Hospital& hospital, const Patient& patient) {
    constexpr int in_emergencies = 75;
    if (patient.event == Event::emergency) return in_emergencies;
    // A stage without a row gives 0, so its patients fall under the usual spells instead.
    const auto* const stage = StageRow::get(hospital.conditions.stage);
    return stage && patient.event == Event::stage ? stage->nods : 0;
}

// Elsewhere only those make trouble who have nowhere to go. Here all do who walk or wait, so that it is the
// player's taps that decide.
void growTired(Hospital& hospital, Person& person, int sleeps_after) {
    constexpr int makes_mess = 20;
    // One after the other: the player has only two hands.
    constexpr Step apart = seconds(5);
    // Time inside a room doesn't count, but what has been gathered before is kept.
    if (person.spot == Spot::inside) return;
    Patient& patient = hospital.patient(person.id);
    ++patient.on_feet;
    // Tested for equality, so the mess comes once on the way up and not every second after 20. The
    // count has to start over before it can come again.
    if (patient.on_feet == makes_mess && patient.m == villain) lightFire(hospital, person);
    if (patient.on_feet == makes_mess && patient.m == windy) leaveCloud(hospital, person);
    // next_sleeper is shared by the whole hospital. If two patients reach 75 in the same second,
    // the first falls asleep at once and the other keeps counting until five seconds have passed.
    if (patient.on_feet < sleeps_after || hospital.now < hospital.next_sleeper) return;
    patient.on_feet = 0;
    hospital.next_sleeper = hospital.now + apart;
    fallAsleep(hospital, person);
}

// Where there is a limit, growTired also does the villain's and windy's mischief, so only ghosts
// still need their spell. isAtLarge is asked after it, as it may just have put the patient to
// sleep.
void makeTrouble(Hospital& hospital, Person& person) {
    const Patient& patient = hospital.patient(person.id);
    const int sleeps_after = sleepsAfter(hospital, patient);
    if (sleeps_after) growTired(hospital, person, sleeps_after);
    if (person.isAtLarge() && (!sleeps_after || patient.m == ghost)) fallUnderSpell(hospital, person);
}

// --- What special staff have left them.

void glow(Hospital& hospital, const Person& person) {
    Patient& patient = hospital.patient(person.id);
    // Whole seconds since arrival, so with one call a second this passes every twentieth. It
    // relies on that pace: more calls within the same second would each add the glow.
    if (!patient.glow || (hospital.now - patient.arrived) / seconds(1) % 20) return;
    const int needed = neededCure(hospital, person.id);
    // Rises to what the cure needs and no further: 95 with a glow of 10 and a need of 100 becomes
    // 100. A rate already above that isn't lowered.
    if (patient.rate < needed) patient.rate = std::min(patient.rate + patient.glow, needed);
    hospital.tell(Effect{person.id, Shown::gains_from_glow, patient.glow});
}

// Somebody unhappy nearby gets the candy.
void passCandyOn(Hospital& hospital, const Person& person) {
    Patient& patient = hospital.patient(person.id);
    if (!patient.candy || (hospital.now - patient.arrived) / seconds(1) % 10 || person.spot == Spot::inside)
        return;
    const Person* nearest = nullptr;
    // Screen units squared, as squaredDistance gives them: the taker has to be less than 201 away.
    // Only patients with a mood of 20 or less and no candy of their own are considered.
    int least = 201 * 201;
    for (const Person& other : hospital.people) {
        if (!other.isPatient() || other.id == person.id || other.spot == Spot::inside || !other.isAtLarge())
            continue;
        const Patient& taker = hospital.patient(other.id);
        const int distance = squaredDistance(person, other);
        if (taker.candy || taker.needs.mood > 20 || distance >= least) continue;
        nearest = &other;
        least = distance;
    }
    if (!nearest) return;
    hospital.tell(Effect{person.id, Shown::gives_candy, *patient.candy});
    hospital.tell(Effect{nearest->id, Shown::takes_candy});
    hospital.patient(nearest->id).needs.mood = 100;
    // The candy is used up, not handed on: the taker's mood goes to 100, but its own candy stays
    // empty. The effect above has to read it first.
    patient.candy.reset();
}

// Those who can't hold it any longer.
void loseDroppings(Hospital& hospital, const Person& person) {
    int& left = hospital.patient(person.id).droppings_left;
    if (left <= 0) return;
    // Counts down even where the tile isn't floor, so time spent elsewhere uses the droppings up
    // without leaving any.
    --left;
    if (hospital.ground.getTileType(person.walker.tile) == TileType::floor) createLitter(hospital, person, 0);
}

}  // namespace

void beStrange(Hospital& hospital, Person& person) {
    loseDroppings(hospital, person);
    glow(hospital, person);
    passCandyOn(hospital, person);
    chatter(hospital, person);
    makeTrouble(hospital, person);
    // Asked only now because makeTrouble may have put the patient to sleep or sent it haunting,
    // and then the habit has to wait.
    if (person.isAtLarge()) followHabit(hospital, person);
}

void slipInto(Hospital& hospital, Person& ghost) {
    const Person* const host = hospital.people.find(ghost.target);
    // Passing the host's own land makes that part of the test hold by itself; the rest is checked
    // afresh.
    if (host && canBePossessed(hospital, *host, hospital.patient(host->id).z)) {
        hospital.patient(host->id).possessed = true;
        hospital.tell(Notice{Notice::possessed});
        hospital.tell(Effect{host->id, Shown::possessed});
        hospital.tell(Trouble{Trouble::What::possessed, host->id, ghost.id, true});
        hospital.tell(RowChanged{host->id, RowChanged::What::changed});
    }
    // Stands outside the condition: the ghost goes even if its host is no longer to be had, and
    // then nobody is possessed.
    patientClean(hospital, ghost.id);
}

// Returns false for anybody who isn't asleep. The short act hold replaces the sleep, so a second
// call finds nothing to wake and can't add to the mood again.
bool wake(Hospital& hospital, Id id, Id by) {
    Person* const person = hospital.people.find(id);
    if (!person || person->held.why != Hold::asleep) return false;
    // Whoever is woken in a contest has had a nap, and is glad of it.
    constexpr Needs refreshed{.mood = 10};
    Patient& patient = hospital.patient(id);
    // Gladness takes both: being woken before the sleep would have ended by itself, and an event
    // with a limit on one's feet.
    if (hospital.now < person->held.until && sleepsAfter(hospital, patient))
        improve(patient.needs, refreshed);
    person->held = {Hold::act, hospital.now + milliseconds(2250)};
    hospital.tell(Effect{id, Shown::wakes_up});
    hospital.tell(Trouble{Trouble::What::asleep, id, by, false});
    return true;
}

}  // namespace hospital
