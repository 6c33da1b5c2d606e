// What the player does with the people of the hospital.
#include "app/people/live_hospital.h"

#include <algorithm>
#include <utility>

#include "app/advisor/phone_calls.h"
#include "app/app.h"
#include "app/facilities/dorm_mgr.h"
#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"
#include "app/people/cyclone.h"
#include "app/people/person_camera.h"
#include "app/people/reports.h"
#include "app/people/role_action.h"
#include "app/people/star_up.h"
#include "app/progress/usual_staff.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/sound/sound_manager.h"
#include "app/staff/lessons.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/life_rules.h"
#include "data/possessions.h"
#include "data/quests.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "hospital/arrivals.h"
#include "hospital/diseases.h"
#include "hospital/hand.h"
#include "hospital/hazards.h"
#include "hospital/litter.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "hospital/upkeep.h"
#include "hospital/ways.h"

namespace {

constexpr int is_a_coffin = 607016, is_suspended = 631402;

// Zero stands for no dormitory, so callers use the result both as a condition and as the number
// they hand to DormMgr.
int dormitoryAt(Tile tile) {
    return DormMgr::isPosInDorm(TileMgr::getInstance().tileToPixel(tile));
}

// The room in which somebody is, or to which it belongs.
bool isAtHome(const hospital::Hospital& hospital, hospital::Id member, Tile tile) {
    // Somebody unknown, or whose room isn't found, is at home nowhere. A true answer therefore
    // proves that the person exists, and put() relies on that when it reads the person's room
    // without another check.
    const hospital::Person* const person = hospital.people.find(member);
    const hospital::Room* const room = person ? hospital.rooms.find(person->room) : nullptr;
    return room && room->footprint.contains(tile);
}

// Whoever the player has taken from its room, and nobody else wants, works there again.
void sendBack(hospital::Hospital& hospital, hospital::Id member) {
    const auto& regulars = UsualStaff::getInstance().regulars();
    for (const hospital::Room& room : hospital.rooms) {
        // The room must be empty, so nobody is pushed out who has come in meanwhile. The search
        // ends with the first room that fits; if none does, nothing is changed here.
        if (room.isAvailable() && room.memberIds.empty() && regulars.in(hospital, room) == member)
            return void(hospital::placeInRoom(hospital, member, room.id));
    }
}

// Those who wait for a room, but for whom the player has just tapped, who so stands out among them.
void blink(const RolePictures& pictures, const hospital::Room* room, hospital::Id tapped = {}) {
    // Callers hand over the result of a search as it is, so no room simply means that nobody
    // blinks.
    if (!room) return;
    for (const hospital::Id patient : room->patients_in_line) {
        // With the default, empty id nobody in the line is left out. Patients without a picture
        // are passed over.
        Role* const role = patient == tapped ? nullptr : pictures.find(patient);
        if (role) role->playBlink();
    }
}

// The room that it is about stays free: it is said below it, or above one that stands low on the screen.
void tellBeside(Tile tile, int text) {
    // On the screen y grows upwards. If the room's origin is at 150, below is 150 - 52 = 98, which
    // isn't more than 120, so the text goes above the walls; at 200 it is 148, and the text stays
    // below.
    constexpr float plate = 104, walls = 74, lowest = 120;
    if (!text) return;
    const auto& rooms = RoomMgr::getInstance();
    const Room* const room = rooms.find(rooms.isPointInRoom(tile));
    if (!room) return toast(text);
    const RoomView& view = room->view();
    const float below = view.toScreen({}).y - plate / 2,
                above = view.toScreen({0, view.size().height + walls}).y + plate / 2;
    ToastTips::getInstance().addItem(
        getlang(text), engine::Point{engine::stage().size().width / 2, below > lowest ? below : above});
}

}  // namespace

// Needs hospital_ to be set: the answers given to the pictures here use it without a check
// whenever a touch comes. Without a map nothing is made, which is why other methods ask for
// pictures_ before they use it.
void LiveHospital::showPeople() {
    engine::Node* const map = MapMgr::getInstance().getMap();
    if (!map) return;
    pictures_ = std::make_unique<RolePictures>(*map, [this](hospital::Id id) -> RoomView* {
        Room* const room = RoomMgr::getInstance().find(on_show_.rooms.textOf(id));
        return room ? &room->view() : nullptr;
    });
    pictures_->touches.tapped = [this](hospital::Id person) { tapped(person); };
    pictures_->touches.lifted = [this](hospital::Id person) {
        return app().isMyCity && !app().isModify && canPickUp(*hospital_, person);
    };
    pictures_->touches.fits = [this](hospital::Id member, Tile tile) {
        holdOn(*hospital_, member);
        // A dormitory is judged only by whether it is open, and the member's own room fits in any
        // case. Only for other tiles does decideDrop have the say.
        if (const int dormitory = dormitoryAt(tile)) return DormMgr::getInstance().isOpen(dormitory);
        if (isAtHome(*hospital_, member, tile)) return true;
        const hospital::Destination there = hospital::decideDrop(*hospital_, member, tile);
        // A refusal marked as soon still fits, because put() ties the member to that room all the
        // same.
        return there.soon || there.what != hospital::Destination::What::refused;
    };
    pictures_->touches.woken = [this](hospital::Id patient) { wake(patient); };
    pictures_->touches.calls = [](hospital::Id patient) {
        return app().isMyCity && PhoneCalls::getInstance().callOf(patient) != 0;
    };
    pictures_->touches.answered = [](hospital::Id patient) {
        auto& phone = PhoneCalls::getInstance();
        // The call is looked up again when it is answered, since there may be none left by then; 0
        // means none.
        if (const int call = phone.callOf(patient)) phone.answering(call);
    };
    pictures_->touches.cleared = [this](hospital::Id hazard) { clear(hazard); };
    pictures_->touches.swept = [this](hospital::Id litter) { sweep(litter); };
    pictures_->touches.put = [this](hospital::Id member, Tile tile) { put(member, tile); };
    pictures_->touches.study = [this](hospital::Id member) { StudyBook::tapped(on_show_.textOf(member)); };
}

// The kind is read before clearHazard, so that nothing looks at the hazard once it may be gone. On
// a visit the hazard is cleared too, but it counts as help only at home, and only if clearHazard
// succeeded.
void LiveHospital::clear(hospital::Id id) {
    const hospital::Hazard* const hazard = hospital_->hazards.find(id);
    const bool burns = hazard && hazard->kind == hospital::Hazard::Kind::fire;
    if (clearHazard(*hospital_, id) && app().isMyCity)
        countHelp(burns ? AchievementGoal::fires : AchievementGoal::clouds);
}

// One sees who comes, or what to do where nobody does.
void LiveHospital::sweep(hospital::Id litter) {
    constexpr int all_are_busy = 699930, cleaners = 3;
    if (!app().isMyCity) return;
    // A cleaner who can come is tapped, so to speak: its sound, its way and an arrow. If none can,
    // a single cleaner among the people is enough to say that all are busy; only a hospital
    // without any opens the window to recruit one.
    if (const hospital::Person* const cleaner = hospital::callCleaner(*hospital_, litter)) {
        SoundManager::getInstance().playSound(SoundId::person_tapped);
        pictures_->showWay(*cleaner);
        return pictures_->point(cleaner->id, hospital::Shown::is_found);
    }
    for (const hospital::Person& person : hospital_->people) {
        if (person.kind == hospital::Kind::cleaner) return toast(all_are_busy);
    }
    openWindow(DialogId::recruit, cleaners);
}

void LiveHospital::wake(hospital::Id patient) {
    // The order matters: with the question about the own hospital first, a visitor could wake
    // nobody. The hospital:: is needed as well, or the name would mean this very method.
    if (hospital::wake(*hospital_, patient) && app().isMyCity) countHelp(AchievementGoal::sleepers);
}

// Serves a member let go over a tile as well as one sent by takeIn() or sendTo(). The own room
// comes first, then a dormitory, and only then does arrangeMember decide. Whoever isn't in the
// hand yet is judged before being picked up, so that a refusal leaves it at its work.
void LiveHospital::put(hospital::Id member, Tile tile) {
    // The server is asked for its place in the study room.
    if (app().record<StudyRequest>().reqStudyMember == on_show_.textOf(member)) return;
    // While everybody is to stay, whoever works somewhere belongs there anyway, unless it only helps out.
    const auto belongTo = [&](hospital::Id id) {
        // helps_from is emptied in any case, and what was in it decides: a member that was helping
        // out gets its new link even while conditions.links holds, others only when it doesn't.
        const hospital::Id left = std::exchange(hospital_->staff(member).helps_from, {});
        if (left || !hospital_->conditions.links) {
            links_.keep(member, id);
            links_.follow(*hospital_);
        }
        const hospital::Room* const room = hospital_->rooms.find(id);
        // A restful room never becomes the usual place of work, so a rest there doesn't change
        // which room sendBack() finds for the member.
        if (room && !hospital::isRestful(room->type)) UsualStaff::getInstance().moved(member, id);
    };
    const hospital::Person* const person = hospital_->people.find(member);
    // Whoever only stood in there stays for good.
    if (isAtHome(*hospital_, member, tile)) return belongTo(person->room);
    const int dormitory = dormitoryAt(tile);
    if (person && person->doing != hospital::Doing::in_hand) {
        // Taken from its work, it leaves that only for something else.
        const hospital::Destination there = hospital::decideDrop(*hospital_, member, tile);
        // A shut dormitory is passed on before startDrag, so the member isn't taken from its work
        // for it. An open one is dealt with further down, once the member is in the hand.
        const bool is_shut = dormitory && !DormMgr::getInstance().isOpen(dormitory);
        if (is_shut) return DormMgr::getInstance().dragRole(on_show_.textOf(member), dormitory);
        if (!dormitory && there.what == hospital::Destination::What::refused && !there.soon) {
            return tellBeside(tile, there.text);
        }
        // From here on, somebody sent is in the hand just like somebody carried, and the rest
        // treats both alike. If it can't be picked up, nothing changes.
        if (!hospital::startDrag(*hospital_, member)) return;
    }
    if (dormitory) return DormMgr::getInstance().dragRole(on_show_.textOf(member), dormitory);
    const hospital::Destination drop = hospital::arrangeMember(*hospital_, member, tile);
    // Studying returns before belongTo, so neither the links nor the usual room change.
    if (drop.what == hospital::Destination::What::study)
        return StudyBook::choose(on_show_.textOf(member), on_show_.rooms.textOf(drop.room));
    // Refused but soon, for example, means that the member belongs to the room from now on,
    // without the sound, as it isn't in there yet; drop.text is still shown if it isn't 0.
    if (drop.what != hospital::Destination::What::refused || drop.soon)
        belongTo(drop.room);
    else
        sendBack(*hospital_, member);
    if (drop.what == hospital::Destination::What::room) {
        SoundManager::getInstance().playSound(SoundId::person_placed);
    }
    tellBeside(tile, drop.text);
}

// Where it says that they would do well, or where nobody is.
bool LiveHospital::takeIn(const std::string& room_id) {
    // Each search rests on the one before: nobody carried gives an empty id, hence no room and no
    // person. So the check for the person below covers the room and the pictures too.
    const hospital::Id member = on_show_.own() && pictures_ ? pictures_->carried() : hospital::Id();
    const hospital::Room* const room = member ? hospital_->rooms.find(on_show_.rooms.idOf(room_id)) : nullptr;
    const hospital::Person* const person = room ? hospital_->people.find(member) : nullptr;
    // The room must be for this very profession and available. One that has staff already takes
    // another only if the pictures mark it as wanted.
    if (!person || room->profession != static_cast<int>(person->kind) || !room->isAvailable() ||
        (!pictures_->isWantedIn(room->id) && !room->memberIds.empty()))
        return false;
    put(member, room->footprint.start);
    return true;
}

void LiveHospital::sendTo(const std::string& member_id, const std::string& room_id) {
    const hospital::Room* const room =
        hospital_ ? hospital_->rooms.find(on_show_.rooms.idOf(room_id)) : nullptr;
    const hospital::Id member = on_show_.idOf(member_id);
    if (!room || !member) return;
    // The first tile of the footprint stands for the whole room, as put() wants a tile. The camera
    // goes to the member even after a refusal, because put() doesn't report back.
    put(member, room->footprint.start);
    find(member);
}

// The order of the checks decides what a tap means. Coffins and staff come before the question
// whose hospital it is, so a visitor gets those answers too; everything after it is for the owner
// alone.
void LiveHospital::tapped(hospital::Id id) {
    const hospital::Person* const person = hospital_->people.find(id);
    if (!person) return;
    if (person->held.why == hospital::Hold::coffin) return toast(is_a_coffin);
    if (person->isStaff()) {
        // The time is compared with the hospital's own clock, so once it is reached the tap opens
        // the member's card again.
        if (hospital_->staff(id).no_work_until > hospital_->now) return toast(is_suspended);
        pictures_->showWay(*person);
        showAboveWindow(*hospital_, id);
        return staff_.showMemberInfo(on_show_.textOf(id));
    }
    if (person->doing == hospital::Doing::dying || person->held.why == hospital::Hold::haunting) return;
    // A visitor sees where somebody goes, and has nothing to say there.
    if (!app().isMyCity) return pictures_->showWay(*person);
    showAboveWindow(*hospital_, id);
    if (person->doing == hospital::Doing::leaving) {
        // Whoever was transferred opens no window; the tap ends here either way, as somebody
        // leaving waits in no line.
        if (hospital_->patient(id).event != hospital::Event::transferred)
            openWindow(DialogId::leaving_patients, patients_.leaving(id));
        return;
    }
    pictures_->showWay(*person);
    blink(*pictures_, hospital_->rooms.find(person->room), id);
    if (Role* const role = pictures_->find(id)) bubbles_.showPatientCd(*hospital_, *role);
    openWindow(DialogId::patient, on_show_.textOf(id));
}

bool LiveHospital::startDrag(const std::string& member_id) {
    const hospital::Id id = on_show_.idOf(member_id);
    const hospital::Person* const member = hospital_ ? hospital_->people.find(id) : nullptr;
    // False without a hospital or for an unknown member. The hospital:: picks the free function,
    // not this method.
    return member &&
           hospital::startDrag(*hospital_, id,
                               placeInSight(*hospital_, id, hospital::mapTile(*hospital_, *member)));
}

void LiveHospital::actAtOnce(int rune) {
    // Any rune but the whirlwind wakes the staff, so a further booster needs its own branch. The
    // litter is swept even if there is no map to show the whirlwind on.
    if (!hospital_ || !app().isMyCity) return;
    if (rune == whirlwind) {
        if (engine::Node* const map = MapMgr::getInstance().getMap()) whirlOver(*map, *hospital_);
        return litter_.sweep();
    }
    wakeStaff(*hospital_);
}

void LiveHospital::cheerUp(const std::string& member_id) {
    const hospital::Id id = on_show_.idOf(member_id);
    if (!hospital_ || !hospital_->people.find(id)) return;
    hospital::Staff& staff = hospital_->staff(id);
    staff.wants_raise = false;
    // Never above the member's own maximum: with 90 of 100 and a raise worth 20, it ends at 100.
    // The server gets this capped value, and only for the own hospital.
    staff.morale = std::min(staff.max_morale, staff.morale + changesBy(Cause::raise)[0]);
    if (app().isMyCity)
        ServerLink::getInstance().send("member_place_update", {{"mem_id", member_id}, {"a3", staff.morale}});
    // The staff window shows at once how glad it is.
    copyStaff();
}

void LiveHospital::memberUpgradeStar(const std::string& member_id, int from, int star) const {
    const hospital::Person* const member =
        hospital_ ? hospital_->people.find(on_show_.idOf(member_id)) : nullptr;
    if (!member || !pictures_) return;
    if (Role* const role = pictures_->find(member->id)) playUpgradeStar(*role, from, star, member->kind);
}

void LiveHospital::play(hospital::Id person, hospital::Shown shown) const {
    if (pictures_) pictures_->play(person, shown);
}

void LiveHospital::celebrate(hospital::Id patient, double seconds) const {
    rejoice(seconds, [patient](const hospital::Person& person) { return person.id == patient; });
}

void LiveHospital::celebrate(double seconds) const {
    // This test is only for patients, since rejoice() lets the staff in without it. Whoever is
    // inside a room, held or on the way is left out.
    rejoice(seconds, [](const hospital::Person& person) {
        return person.spot != hospital::Spot::inside && !person.isHeld() && !person.isGoing();
    });
}

// Only those with a picture can rejoice; the test is asked only about people who aren't staff.
void LiveHospital::rejoice(double seconds,
                           const std::function<bool(const hospital::Person&)>& patients) const {
    if (!hospital_ || !pictures_) return;
    for (const hospital::Person& person : hospital_->people) {
        Role* const role = pictures_->find(person.id);
        if (role && (person.isStaff() || patients(person))) role->rejoice(seconds);
    }
}

// Empty when there are no pictures or the person has none, so the caller must be ready for no
// place at all.
std::optional<engine::Point> LiveHospital::headOf(hospital::Id person) const {
    const Role* const role = pictures_ ? pictures_->find(person) : nullptr;
    return role ? std::optional(role->toScreen(role->top())) : std::nullopt;
}

void LiveHospital::find(hospital::Id person) const {
    if (!hospital_) return;
    // The camera needs only the hospital, so it moves even when there are no pictures for the
    // arrow.
    showOnMap(*hospital_, person);
    if (pictures_) pictures_->point(person, hospital::Shown::is_found);
}

void LiveHospital::playBlink(const std::string& room_id) const {
    if (hospital_ && pictures_) blink(*pictures_, hospital_->rooms.find(on_show_.rooms.idOf(room_id)));
}
