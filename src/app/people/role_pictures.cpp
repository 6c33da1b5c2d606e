/*
 * Brings the pictures of people on the map into line with the hospital's state. Each call of
 * follow goes through everybody: who is in view gets a Role made or updated, who is not loses it,
 * and the signs, lines and clocks around them are brought along. show passes happenings on to
 * Roles that exist at that moment, but fees only go into a list, which the listener on the money
 * key empties when the booking arrives. The nodes hang below the map and are held by handles,
 * which are tested because a node may be gone before this object is.
 */
#include "app/people/role_pictures.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <utility>

#include "app/hospital_info.h"
#include "app/map/heights.h"
#include "app/map/map_view.h"
#include "app/people/head_sign.h"
#include "app/people/poses.h"
#include "app/people/role_action.h"
#include "app/rooms/room_view.h"
#include "app/sound/sound_manager.h"
#include "app/things/money_pop.h"
#include "app/views/attention.h"
#include "app/views/fly_coins.h"
#include "app/views/in_sight.h"
#include "app/views/uncounted.h"
#include "data/items.h"
#include "data/map/tiles.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "engine/action.h"
#include "hospital/hazards.h"

using engine::Point;
using hospital::Hospital;
using hospital::Id;
using hospital::Person;
using hospital::Shown;

namespace {

// In points for each step of the hospital's time. People take 24 of them for a tile, in a hurry 9.
constexpr float fastest = 2;
Point between(Point from, Point to, double part) {
    return from + (to - from) * static_cast<float>(part);
}

// In the witch doctor's room everybody wears the same.
int modelOf(const Hospital& hospital, const Person& person) {
    constexpr int witch_doctors = 3006;
    // isStaff is asked first, because a patient's id must not go to hospital.staff. When the
    // result changes, roleOf replaces the Role by a new one.
    return person.isStaff() && hospital.staff(person.id).in_costume ? witch_doctors : person.model;
}

// A started second counts as a whole one.
void showStudy(Role& role, const Hospital& hospital, const Person& person) {
    // Zeros are passed on in each frame without a course, so that the Role does not keep the last
    // one it was told of.
    if (person.doing != hospital::Doing::studying) return role.learn(0, 0);
    const hospital::Staff& staff = hospital.staff(person.id);
    // It may have no end that is known yet.
    const hospital::Step left = std::max<hospital::Step>(staff.learned_at - hospital.now, 0);
    // Rounded up: 60 steps give 1, 61 give 2, and 0 stays 0.
    role.learn(staff.studies, static_cast<int>(left / 60 + (left % 60 != 0)));
}

// Some are on the way to their spot, and some stand beside a row of seats.
Pose poseAt(const ElbowRoom::Spot* spot, const Hospital& hospital, const Person& person) {
    Pose pose = poseOf(hospital, person, spot, spot ? spot->ahead : std::nullopt);
    if (!spot) return pose;
    // A spot that walks must have a direction, as ahead is read here without a test.
    if (spot->walks) {
        pose.move = Move::run;
        pose.facing = *spot->ahead;
    } else if (seatOf(hospital, person)) {
        pose.move = Move::idle;
    }
    return pose;
}

// In the counselling room both speak in turns: the doctor, then the patient about what ails it.
std::string saidBy(const Hospital& hospital, const Person& person) {
    constexpr int in_turns = 3;
    const hospital::Room* const room = hospital.rooms.find(person.room);
    const bool talks = person.doing == hospital::Doing::working || person.doing == hospital::Doing::in_care;
    if (!room || room->type != counselling_room || !talks) return {};
    // Seconds 0 to 2 belong to the doctor, 3 to 5 to the patient, 6 to 8 to the doctor again. Both
    // sides read the same clock, so they never speak at the same time.
    const bool doctors_turn = hospital.now / hospital::seconds(in_turns) % 2 == 0;
    // Empty for the one who has to listen; follow hands this to say in each frame, so the other's
    // picture does not stay.
    if (doctors_turn != person.isStaff()) return {};
    if (person.isStaff()) return "counselling_room/doctor_talk.png";
    return "counselling_room/counselling_icon_" + std::to_string(hospital.patient(person.id).m) + ".png";
}

// By which one knows a room: it hangs on the far wall, beside the corner.
engine::Rect signOf(const hospital::Room& room, float width) {
    // The last tile of the footprint: a start of (4, 5) and a size of (3, 3) give (6, 7).
    const Tile corner = room.footprint.start + room.footprint.size - Tile{1, 1};
    const Point inside = middleOf(corner, width);
    return {inside.x + 8, inside.y + 4, 38, 40};
}

}  // namespace

// Members are set up in the order of their declaration, not of this list: urgent_ has to come
// before floor_, which is given the node, and touches stands above both in the class.
RolePictures::RolePictures(engine::Node& map, FindRoom rooms)
    : map_(map),
      urgent_(map.add<engine::Node>()),
      find_room_(std::move(rooms)),
      floor_(map, *urgent_, touches),
      lines_(map),
      worth_(map),
      way_(map),
      cures_(map) {
    urgent_->setZ(over_map::urgent);
    // Read before the listener exists, so that the first booking is compared with a real value and
    // not with 0.
    experience_ = HospitalInfo::getInstance().getExperienceVal();
    // The callback uses this. booked_ is the last member and is therefore destroyed first, while
    // the others it refers to are still there.
    booked_ = HospitalInfo::getInstance().listen(HospitalKey::money, [this](std::int64_t, int) {
        const std::int64_t now = HospitalInfo::getInstance().getExperienceVal(),
                           learned = now - std::exchange(experience_, now);
        // Taken out even when no star flies, so a cure counts for one booking only. If the
        // experience goes from 100 to 130, the star brings 30; a patient out of view gets none,
        // but experience_ moves on all the same.
        const Role* const cured = find(std::exchange(cured_, {}));
        if (cured && learned > 0) flyStar(cured->toScreen(cured->top()), learned);
        // First one is well, and then one pays.
        constexpr double looks_for_purse = 0.25, until_it_flies = looks_for_purse + 0.1;
        if (fees_.empty() || !urgent_) return;
        // Entered for 0.35 seconds, 0.1 longer than the wait before the money is shown, so the two
        // overlap.
        for (const Fee& fee : fees_) Uncounted::getInstance().add(money_item, fee.amount, until_it_flies);
        // The list moves into the action and fees_ is empty at once: what is earned during the
        // wait belongs to the next booking and is not shown twice.
        const auto pay = [this, fees = std::exchange(fees_, {})] { showFees(fees); };
        urgent_->run(sequence(engine::wait(looks_for_purse), engine::call(pay)));
    });
}

// The nodes belong to the map and would otherwise stay on it after this object is gone, with
// clocks whose callbacks still point to it.
RolePictures::~RolePictures() {
    for (const auto& role : roles_) {
        if (role) role->remove();
    }
    if (urgent_) urgent_->remove();
}

// The order matters: the elbow room has to know the spots before the loop asks for them, and the
// worth signs and clocks need what the loop finds out.
void RolePictures::follow(const Hospital& hospital) {
    if (!map_) return;
    const MapView view(*map_);
    InSight::getInstance().begin(*map_, signsOn(hospital));
    floor_.follow(hospital, view);
    // How far anybody may move in this frame: 3 steps since the last call allow 6 points. shown_
    // starts at 0, so the first call allows the whole time that the hospital has run.
    const float walked = fastest * static_cast<float>(hospital.now - std::exchange(shown_, hospital.now));
    // The loop over people below never meets those who have left the hospital, so their Roles have
    // to go here.
    for (const auto& role : roles_) {
        if (role && !hospital.people.find(role->who())) role->remove();
    }
    elbow_room_.follow(hospital, map_->size().width, walked);
    lines_.follow(hospital, view);
    hospital::Id carried;
    for (const Person& person : hospital.people) {
        const ElbowRoom::Spot* const spot = elbow_room_.find(person.id);
        // A spot from the elbow room goes before the place that the walker gives.
        const Role::Standing standing = spot ? standingAt(spot->place) : standingOf(hospital, person);
        const Role* const shown = find(person.id);
        // Held at the border of the screen, it stays while the map moves on.
        const bool is_held = shown && shown->isHeld();
        if (is_held || person.doing == hospital::Doing::in_hand) carried = person.id;
        // Somebody held keeps the Role even when out of sight or in bed, since removing it would
        // take it out of the player's hand.
        if (is_held || (person.doing != hospital::Doing::in_bed && view.shows(standing.on_map))) {
            Role& role = roleOf(hospital, person, standing);
            role.waitInHand(person.doing == hospital::Doing::in_hand);
            role.follow(poseAt(spot, hospital, person), standing, walked);
            if (person.isStaff()) showStudy(role, hospital, person);
            if (person.isPatient()) role.ride(carUnder(hospital, person), person.facing);
            role.say(saidBy(hospital, person));
            // Only here is it certain that the person has a Role for the arrow.
            if (person.id == looked_for_) pointAt(role, person);
            role.carry(carriedBy(hospital, person));
            const bool calls = person.isPatient() && touches.calls && touches.calls(person.id);
            if (person.held.why == hospital::Hold::asleep) showClock(role);
            const HeadSigns signs = signsOf(hospital, person, calls);
            // In the hall, work takes seconds: only who comes close wants to know how many.
            const bool shows_progress = person.walker.floor || map_->scaleX() >= 1;
            // From afar only the urgent signs remain, and no progress. Nearer, people in a room
            // show theirs at any scale, those in the hall only from scale 1 on.
            if (view.isFar())
                role.feel(urgentOf(signs), hospital.now, std::nullopt, view.reading);
            else
                role.feel(signs, hospital.now, shows_progress ? progressOf(hospital, person) : std::nullopt);
        } else if (Role* const role = find(person.id)) {
            role->remove();
        }
    }
    worth_.follow(hospital, carried);
    // A clock goes when its person has left, is awake or has no Role any more. The sign is told to
    // end only if its node still exists; the entry is erased in either case.
    std::erase_if(clocks_, [&](const auto& one) {
        const Person* const person = hospital.people.find(one.first);
        const bool sleeps = person && person->held.why == hospital::Hold::asleep && find(one.first);
        if (!sleeps && one.second) one.second->end();
        return !sleeps;
    });
}

// What asks for a tap, and the signs of all rooms.
std::vector<engine::Rect> RolePictures::signsOn(const Hospital& hospital) const {
    std::vector<engine::Rect> signs;
    for (const engine::Node* const sign : urgent_->children()) {
        // A node's position is its middle, a Rect starts at a corner: at x 100, a sign 40 wide
        // with scale 0.5 reaches from 90 to 110. The height uses scaleX too, so signs must be
        // scaled evenly.
        const float wide = sign->size().width * sign->scaleX(), high = sign->size().height * sign->scaleX();
        signs.push_back({sign->position().x - wide / 2, sign->position().y - high / 2, wide, high});
    }
    for (const hospital::Room& room : hospital.rooms) {
        if (room.isAvailable() && room.type != rescuer_room && !isReception(room.type))
            signs.push_back(signOf(room, map_->size().width));
    }
    return signs;
}

void RolePictures::showClock(const Role& role) {
    constexpr float height = 38, above_head = 3 + height / 2;
    if (!urgent_) return;
    // Makes an empty entry for somebody new. The test below also covers a sign whose node has gone
    // meanwhile, and then a fresh one is put up.
    auto& clock = clocks_[role.who()];
    if (!clock) {
        // Keeps the id and not the Role, which may be removed or replaced while the clock stands.
        clock = urgent_->add<UrgentSign>("specialpatient/alarm_clock.png", height, [this, who = role.who()] {
            if (touches.woken) touches.woken(who);
            return static_cast<bool>(touches.woken);
        });
    }
    // The clock hangs on urgent_ and not on the Role, so its place goes over the screen into the
    // map's coordinates, in each frame anew. Its middle is 22 points above the head.
    clock->stand(map_->toLocal(role.toScreen(role.top() + Point{0, above_head})));
}

void RolePictures::pointAt(Role& role, const Person& person) {
    // Cleared first, so that the arrow is given once and not in each frame. It is used up even if
    // the person is in hand and gets none.
    looked_for_ = {};
    // Whoever waits to be placed has a hand over its head.
    if (person.doing != hospital::Doing::in_hand) addSpecialAc(role, arrow_);
}

void RolePictures::show(const std::vector<hospital::Happening>& happenings) {
    for (const hospital::Happening& one : happenings) {
        if (const auto* const effect = std::get_if<hospital::Effect>(&one)) {
            // Who comes in from the street is not in view yet.
            if (effect->shown == Shown::is_first) {
                // Only remembered: follow shows the arrow when the person gets a Role. There is
                // one place for this, so a later call replaces an earlier one.
                point(effect->who, Shown::is_first);
            } else {
                play(effect->who, effect->shown, effect->parameter);
            }
        } else if (const auto* const drop = std::get_if<hospital::Drop>(&one)) {
            if (Role* const role = find(drop->staff)) addAction(*role, drop->item);
        } else if (const auto* const step = std::get_if<hospital::StepDone>(&one)) {
            if (step->cured) cheer(step->who, step->staff);
            // The patient is noted only with a cure, which lets showFees offer the money to cures_
            // first.
            if (step->fee > 0)
                fees_.push_back({step->staff, step->fee, step->cured ? step->who : hospital::Id()});
        } else if (const auto* const improved = std::get_if<hospital::RoomImproved>(&one)) {
            worth_.tell(*improved);
        } else if (const auto* const served = std::get_if<hospital::Served>(&one)) {
            if (served->fee > 0) fees_.push_back({served->who, served->fee});
        } else if (const auto* const dropped = std::get_if<hospital::LitterWanted>(&one)) {
            // One sound for the whole happening, at the first such piece, however many there are.
            const auto sick =
                std::ranges::find(dropped->pieces, hospital::vomit, &hospital::LitterWanted::Piece::t);
            if (sick == dropped->pieces.end() || !map_) continue;
            const Point place = middleOf(sick->tile, map_->size().width);
            SoundManager::getInstance().playInPassing(SoundId::vomiting, map_->toScreen(place));
        } else if (const auto* const hazard = std::get_if<hospital::HazardChanged>(&one)) {
            if (!hazard->begins || hazard->burns || !map_) continue;
            const Point place = middleOf(hazard->tile, map_->size().width);
            SoundManager::getInstance().playInPassing(SoundId::fart, map_->toScreen(place));
        }
    }
}

void RolePictures::play(Id person, Shown shown, int parameter) {
    if (Role* const role = find(person)) addSpecialAc(*role, shown, parameter);
}

void RolePictures::cheer(Id patient, Id healer) {
    // Set even for a patient out of view. Of two cures before the same booking, only the later one
    // is kept.
    cured_ = patient;
    Role* const role = find(patient);
    for (const Id glad : {patient, healer}) {
        if (Role* const one = find(glad)) one->rejoice();
    }
    if (role) cures_.show(*role, find(healer));
    auto& attention = Attention::getInstance();
    if (!role || !attention.seesHospital()) return;
    const Point place = role->toScreen(role->top());
    // The attention is used up only if the sound was really played.
    if (SoundManager::getInstance().playInPassing(SoundId::cured, place)) attention.letRing();
}

void RolePictures::showFees(const std::vector<Fee>& fees) {
    for (const Fee& fee : fees) {
        Role* const role = find(fee.who);
        // Looked up again, because time has passed since the fee was earned: for somebody who has
        // left the view, nothing pops up. If cures_ takes the money, it is not shown a second time
        // here.
        if (!role || (fee.cured && cures_.pay(fee.cured, fee.amount))) continue;
        // Over patients it is the price of a drink.
        const bool is_fee = !PatientRow::get(role->model());
        popMoney(*role, role->top(), fee.amount, is_fee);
    }
}

Role* RolePictures::find(Id person) const {
    Role* const role = person.slot < roles_.size() ? roles_[person.slot].get() : nullptr;
    // The place in the list may hold the Role of somebody else who had it before, so the whole id
    // is compared.
    return role && role->who() == person ? role : nullptr;
}

std::size_t RolePictures::count() const {
    return static_cast<std::size_t>(std::ranges::count_if(roles_, &engine::Handle<Role>::get));
}

// Between two tiles, a person belongs to the nearer one.
Role::Standing RolePictures::standingOf(const Hospital& hospital, const Person& person) {
    const hospital::Walker& walker = person.walker;
    // Whoever sits is drawn at the centre of the seat, one step in front of it, whatever the
    // walker says.
    if (const TileRect* const seat = seatOf(hospital, person)) {
        const Point place = centreOf(*seat, map_->size().width);
        return {map_.get(), place, Tiles::getZorder(seat->start) + 1, place};
    }
    const double done = walker.progress(hospital.now);
    // At 0.3 of the way it is still the old tile, from 0.5 on the new one. This decides on the
    // floor and the drawing order, while the position itself moves smoothly.
    const Tile near = done < 0.5 ? walker.from : walker.tile;
    const hospital::Room* const room = hospital.rooms.find(walker.floor);
    // In a room, the walker counts tiles from the room's corner, so the area starts at (0, 0).
    // Without a room it is empty and contains no tile.
    const TileRect inside = room ? TileRect{{0, 0}, room->footprint.size} : TileRect{};
    const Tile corner = room ? room->footprint.start : Tile{};
    const float width = map_->size().width;
    // Furniture is made for the middle of a tile.
    const auto aside = [&](Tile tile) {
        return inside.contains(tile) ? Point{} : strayOf(person) + elbow_room_.asideOf(person.id);
    };
    // The offset is blended like the position; otherwise a person would jump aside at the door,
    // where it changes from none to some.
    const Point off = between(aside(walker.from), aside(walker.tile), done);
    // With the corner at (4, 5), tile (1, 2) of the room is (5, 7) on the map.
    const Point on_map =
        between(middleOf(corner + walker.from, width), middleOf(corner + walker.tile, width), done) + off;

    // The last step out of a room leads onto the map.
    if (inside.contains(near)) {
        // A room that has no picture yet leaves its people on the map itself.
        if (RoomView* const view = roomOf(room->id)) {
            const float wide = view->size().width;
            // The same way, measured in the room's own width because the Role hangs on its floor.
            // The place on the map goes along, as follow tests that one for being in view.
            return {&view->floor(),
                    between(middleOf(walker.from, wide), middleOf(walker.tile, wide), done) + off,
                    room->tile[static_cast<std::size_t>(near.x)][static_cast<std::size_t>(near.y)].zorder,
                    on_map};
        }
    }
    return standingAt(on_map);
}

Role::Standing RolePictures::standingAt(Point on_map) const {
    return {map_.get(), on_map, orderAt(on_map.y), on_map};
}

Role& RolePictures::roleOf(const Hospital& hospital, const Person& person, const Role::Standing& standing) {
    const int model = modelOf(hospital, person);
    if (Role* const role = find(person.id)) {
        if (role->model() == model) return *role;
        // Bitten by a vampire, in the best of all coats, or out of the changing room.
        role->remove();
    }
    if (roles_.size() <= person.id.slot) roles_.resize(person.id.slot + 1);
    // Only a weak pointer is kept: people with the same model and face share their drawings, which
    // are freed with the last Role that uses them and made anew when needed again.
    auto& known = looks_[{model, person.face}];
    auto looks = known.lock();
    if (!looks) known = looks = std::make_shared<PersonDrawings>(model, person.face);
    Role& role = standing.floor->add<Role>(person.id, model, std::move(looks), touches);
    roles_[person.id.slot] = role;
    return role;
}

// Null both without a function to ask and for a room without a picture.
RoomView* RolePictures::roomOf(Id room) {
    return find_room_ ? find_room_(room) : nullptr;
}
