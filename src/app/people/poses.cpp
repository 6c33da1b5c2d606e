#include "app/people/poses.h"

#include <algorithm>
#include <array>

#include "app/map/map_view.h"
#include "app/people/manners.h"
#include "hospital/diseases.h"
#include "hospital/flights.h"
#include "hospital/lines.h"
#include "hospital/outcome.h"
#include "hospital/studies.h"
#include "hospital/ways.h"

namespace {

using hospital::Doing;
using hospital::Facing;
using hospital::Hold;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;

// Whoever sits is drawn as on a chair.
constexpr float seat_height = 6;

constexpr Pose treated{.move = Move::treated, .sways = true};
constexpr Pose hidden{.hidden = true};
constexpr Pose drinks{.move = Move::drink, .sound = SoundId::drinking};
constexpr Pose standing(Facing facing) {
    return {looksAway(facing) ? Move::idle : Move::wait, facing};
}

// What staff and patient do in each type of room. Which way they look, their places say.
struct Treatment {
    int room_type;
    Pose staff, patient;
};
constexpr Pose waits{Move::wait}, sits{Move::sit}, works{Move::work}, operates{Move::op};
constexpr std::array<Treatment, 24> treatments = {{
    {99, {}, waits},
    {100, works, treated},
    {101, works, waits},
    {102, works, waits},
    // Some are drawn with the furniture. Where their heads are then, a finger finds them, and their signs
    // belong there: here in bed, below a blanket.
    {103, works, {.hidden = true, .shift = {37, 26}, .turned = 62}},
    {104,
     sits,
     {.move = Move::die, .facing = Facing::down_y, .shift = {-11, 12}, .turned = 50, .forward = 14}},
    {105, operates, treated},
    {106, works, waits},
    {107, works, sits},
    {108, works, {.hidden = true, .shift = {24, 6}}},
    {109, sits, treated},
    {200, works, {Move::medicine}},
    {201, operates, treated},
    {202, operates, treated},
    {203, works, {.hidden = true, .shift = {-12, 0}}},
    {204, operates, {.hidden = true, .shift = {-20, -22}}},
    {205, works, treated},
    {206, operates, {.hidden = true, .shift = {42, 0}}},
    {207, works, {Move::liquid}},
    {208, works, waits},
    {209, works, waits},
    {210, works, waits},
    {302, {}, {.hidden = true, .shift = {7, -8}, .forward = 14}},
    // In bed, the head on the pillow.
    {305,
     operates,
     {.move = Move::die, .facing = Facing::down_y, .shift = {14, 22}, .turned = 62, .forward = 14}},
}};

const Treatment& treatmentIn(int room_type) {
    static constexpr Treatment elsewhere{0, operates, waits};
    const auto found = std::ranges::find(treatments, room_type, &Treatment::room_type);
    return found == treatments.end() ? elsewhere : *found;
}

// Whoever treats and whoever is treated look at one another, as on a stage: so the player sees both faces.
Facing acrossFrom(const hospital::Room& room, const Person& person) {
    const auto& others = person.isStaff() ? room.room_pos : room.member_pos;
    const auto number = static_cast<std::size_t>(person.place) - 1;
    if (number >= others.size()) return Facing::down_x;
    const Tile here = person.walker.tile, there = others[number].cure.value_or(others[number].idle);
    return there.x - there.y > here.x - here.y ? Facing::down_y : Facing::down_x;
}

// Who waits before a room looks at its door.
Facing towards(Side door, Facing otherwise) {
    switch (door) {
        case Side::front:
            return Facing::up_x;
        case Side::right:
            return Facing::up_y;
        case Side::left:
            return Facing::down_y;
        case Side::back:
            return Facing::down_x;
        case Side::none:
            break;
    }
    return otherwise;
}

// The same side, but with the face to be seen: as on a stage.
constexpr Facing towardsPlayer(Facing facing) {
    return facing == Facing::up_x ? Facing::down_y : facing == Facing::up_y ? Facing::down_x : facing;
}

// Out of the ordinary: it came for a special reason, or has traits.
bool isOddCase(const Hospital& hospital, Id id) {
    const Person* const person = hospital.people.find(id);
    if (!person || !person->isPatient()) return false;
    const hospital::Patient& patient = hospital.patient(id);
    return patient.event != hospital::Event::normal || !patient.affixes.empty();
}

// Two of the officers have tools of their own: a book for odd cases, and needles.
Pose working(const Hospital& hospital, const Person& member) {
    constexpr std::array without_book = {99, 101, 109, 205, 208, 209, 210, 305};
    const hospital::Room* const room = hospital.rooms.find(member.room);
    const int room_type = room ? room->type : 0;
    Pose pose = treatmentIn(room_type).staff;
    if (room && room_type != desk_room) pose.facing = acrossFrom(*room, member);
    const auto* const kind = hospital.staff(member.id).kind;
    if (!kind) return pose;
    if (kind->special() == StaffSkill::silver_needles && room_type == acupuncture_room)
        pose.move = Move::clear;
    if (kind->special() == StaffSkill::odd_cases && !std::ranges::count(without_book, room_type) &&
        isOddCase(hospital, member.target))
        pose.move = pose.move == Move::work ? Move::argue : Move::clear;
    return pose;
}

Pose inCare(const Hospital& hospital, const Person& patient) {
    const hospital::Room* const room = hospital.rooms.find(patient.room);
    if (!room) return treatmentIn(0).patient;
    if (room->type == desk_room) return standing(towardsPlayer(towards(room->door, patient.facing)));
    Pose pose = treatmentIn(room->type).patient;
    pose.room_type = room->type;
    // Whoever lies does so as the bed stands.
    if (!pose.turned) pose.facing = acrossFrom(*room, patient);
    return pose;
}

// How much is done of what takes so long, and began so long ago.
float partOf(hospital::Step passed, hospital::Step whole) {
    return std::clamp(static_cast<float>(passed) / static_cast<float>(whole), 0.f, 1.f);
}

Pose held(const Hospital& hospital, const Person& person) {
    const hospital::Step left = person.held.until - hospital.now;
    switch (person.held.why) {
        case Hold::asleep:
            return {Move::die, Facing::down_x};
        case Hold::slipped:
            return {.move = Move::sit, .facing = Facing::down_x, .shift = {0, -seat_height}};
        case Hold::coffin:
            return {.move = Move::coffin,
                    .done = partOf(hospital::seconds(hospital::coffin_seconds) - left,
                                   hospital::milliseconds(400))};
        case Hold::portal:
            return hidden;
        case Hold::haunting: {
            constexpr hospital::Step fades = hospital::haunting_time - hospital::scream_time;
            return {.move = Move::cure, .faded = partOf(fades - left, fades)};
        }
        case Hold::scared:
        case Hold::death:
            return {Move::cure, Facing::down_x};
        default:
            return standing(person.facing);
    }
}

// Over the heads of all others, with its shadow on the ground.
Pose flying(const Hospital& hospital, const Person& cleaner) {
    using Phase = hospital::Flight::Phase;
    constexpr int over_all = 14400;
    const hospital::Staff& staff = hospital.staff(cleaner.id);
    const auto whole = static_cast<float>(std::max<hospital::Step>(cleaner.until - cleaner.since, 1));
    const float done = std::min(static_cast<float>(hospital.now - cleaner.since) / whole, 1.f);
    const float height = staff.flight.phase == Phase::rises   ? done * done
                         : staff.flight.phase == Phase::lands ? 1 - done
                                                              : 1;
    return {
        .move = Move::work,
        .facing = cleaner.facing,
        .shift = {0, hospital::flying_height * height},
        .forward = over_all,
        .shadow = staff.gear_level >= top_gear_level ? "model/50040_shadow.png" : "model/5004_shadow.png"};
}

Pose resting(int place) {
    // A coffee, two games, and a pod that shows who sleeps in it.
    if (place == 1) return drinks;
    if (place > 3) return {.hidden = true, .shift = {24, -35}};
    return {.move = Move::work, .facing = Facing::down_y};
}

const hospital::Device* deviceOf(const Hospital& hospital, const Person& person) {
    // What stands beside it takes no step.
    const bool arrives = person.doing == Doing::to_device && !person.walker.hasWay() &&
                         person.walker.from == person.walker.tile;
    return arrives || person.doing == Doing::at_device ? hospital.devices.find(person.target) : nullptr;
}

// Whoever has been shaken through gets up and feels that it did good.
bool isShaken(const Hospital& hospital, const Person& person) {
    return hospital.now - person.since < hospital::seconds(8);
}

Pose massaged(const Hospital& hospital, const Person& person) {
    if (!isShaken(hospital, person)) return standing(Facing::down_x);
    const bool to_the_right = (hospital.now - person.since) / hospital::milliseconds(100) % 2 == 0;
    return {.move = Move::sit, .shift = {to_the_right ? 2.f : -2.f, 0}};
}

Pose atDevice(const Hospital& hospital, const Person& person) {
    const hospital::Device* const device = deviceOf(hospital, person);
    switch (device ? device->kind : DeviceKind::none) {
        case DeviceKind::seat:
            return {Move::sit, Facing::down_x};
        case DeviceKind::massage:
            return massaged(hospital, person);
        case DeviceKind::drinks:
            return {.move = Move::drink, .sound = SoundId::drink_bought};
        case DeviceKind::coffee:
        case DeviceKind::well:
            return drinks;
        default:
            return standing(person.facing);
    }
}

// Who waits inside a room looks into it, and so at the player. A desk is no room.
Facing intoRoom(const Hospital& hospital, const Person& person) {
    const hospital::Room* const room = hospital.rooms.find(person.walker.floor);
    if (!room || room->type == desk_room) return person.facing;
    return 2 * person.walker.tile.x >= room->footprint.size.x ? Facing::down_x : Facing::down_y;
}

// Whoever has nothing to go to turns round after a moment, and has a face again.
Pose atEase(const Hospital& hospital, const Person& person) {
    if (hospital.now - person.walker.arrives <= hospital::seconds(1)) return standing(person.facing);
    return passingTime(hospital, person, towardsPlayer(person.facing), static_cast<int>(person.id.slot));
}

// Some cough. The others talk, if there is anybody to talk to.
std::optional<SoundId> saidInLine(const Person& person, const hospital::Room& room) {
    if (person.isPatient() && person.id.slot % 4 == 0) return SoundId::cough;
    if (room.staff_in_line.size() + room.patients_in_line.size() > 1) return SoundId::chatter;
    return {};
}

// A line is a row of faces that look to its head. Now and then somebody glances round, each in its own
// rhythm, and of those behind the first, two and two talk in turns.
Pose inLine(const Hospital& hospital, const Person& person, const hospital::Room& room,
            std::optional<Facing> ahead) {
    using hospital::seconds;
    const auto& line = person.isPatient() ? room.patients_in_line : room.staff_in_line;
    const auto place = std::ranges::find(line, person.id) - line.begin();
    Pose pose =
        passingTime(hospital, person, ahead.value_or(towardsPlayer(towards(room.door, person.facing))),
                    static_cast<int>(place));
    pose.sound = saidInLine(person, room);
    if (place == 0) return pose;
    if ((hospital.now + person.id.slot * seconds(5)) % seconds(17) < seconds(2))
        pose.facing = pose.facing == Facing::down_x ? Facing::down_y : Facing::down_x;
    else
        pose.sways = line.size() > 2 && hospital.now / seconds(3) % 2 == place % 2;
    return pose;
}

// It lies there until its soul rises. A machine takes the whole body, and at once.
Pose dying(const Hospital& hospital, const Person& person) {
    const bool saved = hospital.patient(person.id).is_saved;
    const auto left = static_cast<float>(person.until - hospital.now);
    const float gone = std::max(0.f, 1 - left / (saved ? 60 : 30));
    return {.move = Move::die,
            .facing = Facing::down_y,
            .shift = {-22, 6 + (saved ? 0 : 50 * gone)},
            .turned = 78,
            .faded = gone};
}

// It runs off into the air.
Pose teleported(const Hospital& hospital, const Person& person) {
    const float seconds = static_cast<float>(hospital.now - person.since) / 60;
    return {.move = Move::run,
            .facing = Facing::up_x,
            .shift = {45 * seconds, 30 * seconds},
            .faded = std::min(seconds / 1.5f, 1.f)};
}

// Whoever is well again goes home in leaps.
float skipping(hospital::Step now) {
    constexpr float high = 9;
    constexpr hospital::Step leap = 24;
    const float part = static_cast<float>(now % leap) / leap;
    return 4 * high * part * (1 - part);
}

// Who stands where it wants to be.
Pose poseAtPlace(const Hospital& hospital, const Person& person, std::optional<Facing> ahead) {
    const auto number = static_cast<int>(person.id.slot);
    switch (person.doing) {
        case Doing::to_room:
            return ahead ? passingTime(hospital, person, *ahead, number) : atEase(hospital, person);
        case Doing::working:
            return working(hospital, person);
        case Doing::in_care:
            return inCare(hospital, person);
        case Doing::resting:
            return resting(person.place);
        case Doing::studying:
            if (!hospital::isLearning(hospital, person)) return standing(Facing::down_x);
            return {Move::work, person.place == 3 ? Facing::down_x : Facing::down_y};
        case Doing::cleaning:
            return {.move = Move::clear, .facing = towardsPlayer(person.facing), .sound = SoundId::sweeping};
        case Doing::to_device:
        case Doing::at_device:
            return atDevice(hospital, person);
        case Doing::in_line: {
            const hospital::Room* const room = hospital.rooms.find(person.room);
            if (!room || !standsInLine(*room, person)) return atEase(hospital, person);
            return inLine(hospital, person, *room, ahead);
        }
        case Doing::in_hand:
            return standing(Facing::down_x);
        case Doing::dying:
            return dying(hospital, person);
        case Doing::leaving:
            return person.walker.floor ? teleported(hospital, person) : standing(person.facing);
        case Doing::at_post:
        case Doing::waiting:
            return passingTime(hospital, person, intoRoom(hospital, person), number);
        case Doing::to_patient: {
            // Already there, and about to begin.
            const hospital::Room* const room = hospital.rooms.find(person.room);
            return standing(room ? acrossFrom(*room, person) : person.facing);
        }
        case Doing::changing:
        case Doing::in_bed:
            return hidden;
        default:
            return atEase(hospital, person);
    }
}

}  // namespace

Pose poseOf(const Hospital& hospital, const Person& person, bool is_there, std::optional<Facing> ahead) {
    Pose pose;
    const hospital::Walker& walker = person.walker;
    const bool walks = !is_there && walker.moving && walker.from != walker.tile;
    if (person.held.why == Hold::flying) {
        pose = flying(hospital, person);
    } else if (person.isHeld() && !(walks && hospital.now < walker.arrives)) {
        pose = held(hospital, person);
    } else if (carUnder(hospital, person)) {
        pose = {.move = Move::sit, .facing = person.facing, .shift = {0, 4}};
    } else if (walks) {
        pose = {Move::run, person.facing};
    } else if (!is_there && walker.hasWay() && person.doing != Doing::in_hand) {
        // The first step comes at once: nobody turns round before it.
        pose = {Move::run,
                getMemberFaceTo(person.facing, walker.tile, walker.way[walker.next], walker.way.back())};
    } else {
        pose = poseAtPlace(hospital, person, ahead);
    }
    if (person.isPatient()) {
        const hospital::Patient& patient = hospital.patient(person.id);
        pose.healed = patient.cured;
        pose.affected = !patient.affixes.empty() && !patient.cured;
        pose.hurries = pose.move == Move::run && person.pace < 100;
        if (patient.cured && person.doing == Doing::leaving && pose.move == Move::run)
            pose.shift.y += skipping(hospital.now);
    } else if (person.isStaff()) {
        pose.healed = hospital.staff(person.id).heal_until > 0;
    }
    return pose;
}

int carUnder(const Hospital& hospital, const Person& person) {
    if (person.doing != Doing::riding) return 0;
    const hospital::Device* const car = hospital.devices.find(hospital.patient(person.id).balance_car);
    return car && car->trip == hospital::Device::Trip::rides ? car->type : 0;
}

const TileRect* seatOf(const Hospital& hospital, const Person& person) {
    const hospital::Device* const device = deviceOf(hospital, person);
    const bool sits = device && (device->kind == DeviceKind::seat ||
                                 (device->kind == DeviceKind::massage && isShaken(hospital, person)));
    return sits ? &device->footprint : nullptr;
}
