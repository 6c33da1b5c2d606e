#include "app/people/live_hospital.h"

#include <algorithm>
#include <map>
#include <utility>

#include "app/app.h"
#include "app/application.h"
#include "app/contests/busy.h"
#include "app/controls/progress_timer.h"
#include "app/facilities/dorm_mgr.h"
#include "app/hospital_time.h"
#include "app/leaving.h"
#include "app/map/first_land.h"
#include "app/map/map_mgr.h"
#include "app/map/path_manager.h"
#include "app/map/tile_mgr.h"
#include "app/people/conditions.h"
#include "app/people/echoes.h"
#include "app/people/left_behind.h"
#include "app/people/patient_transfer_mgr.h"
#include "app/people/person_camera.h"
#include "app/people/reports.h"
#include "app/people/staff_record.h"
#include "app/placing/hand.h"
#include "app/progress/better_rooms.h"
#include "app/progress/goals.h"
#include "app/progress/hospital_controls.h"
#include "app/progress/patient_quota.h"
#include "app/progress/quota_sign.h"
#include "app/progress/ranking.h"
#include "app/progress/special_offer.h"
#include "app/progress/tutorial.h"
#include "app/progress/usual_staff.h"
#include "app/records/patient_limit.h"
#include "app/records/visited_player.h"
#include "app/rooms/room_mgr.h"
#include "app/server_link.h"
#include "app/staff/lessons.h"
#include "app/staff/staff_roster.h"
#include "app/things/belongings.h"
#include "app/views/answers.h"
#include "app/views/in_sight.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/map/tiles.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "framework/serialize.h"
#include "hospital/arrivals.h"
#include "hospital/beds.h"
#include "hospital/clock.h"
#include "hospital/departures.h"
#include "hospital/intensive_care.h"
#include "hospital/places.h"
#include "hospital/rooms.h"
#include "hospital/sources.h"
#include "net/events.h"
#include "net/server_messages.h"

namespace {

// Whoever is new there has none to ask for, and takes turns with the others.
bool areAllRoomsTaken(const hospital::Hospital& hospital, int profession) {
    int taken = 0;
    for (const hospital::Room& room : hospital.rooms) {
        if (room.profession != profession) continue;
        if (!UsualStaff::getInstance().regulars().in(hospital, room)) return false;
        ++taken;
    }
    return taken > 0;
}

Tile middleOfView() {
    const engine::Size screen = engine::stage().size();
    return TileMgr::getInstance().pixelToTile({screen.width / 2, screen.height / 2},
                                              MapMgr::getInstance().getPosition());
}

bool isOpened(Tile tile) {
    const TileInfo ground = Tiles::getInstance().getTileInfo(tile);
    return ground.landBlock != Land::none && !ground.isLocked;
}

// Somebody new waits where the player looks, with no buttons around a room above them. When that isn't in the
// hospital, the view goes back there.
Tile placeForSomebodyNew() {
    Hand::getInstance().hidePanels();
    const Tile middle = middleOfView();
    if (isOpened(middle)) return middle;
    MapMgr::getInstance().moveToFocus(first_land);
    return TileMgr::getInstance().positionToTile(first_land);
}

// The one that the list of applicants has named.
hospital::Id roomOf(const BestPlace& place) {
    const hospital::Hospital& hospital = *OnShow::getInstance().own();
    for (const hospital::Room& room : hospital.rooms) {
        const hospital::Id regular = UsualStaff::getInstance().regulars().in(hospital, room);
        const std::string name = regular ? OnShow::getInstance().textOf(regular) : "";
        if (room.type == place.kind && name == place.instead_of) return room.id;
    }
    return {};
}

// Of the own hospital, while it isn't on show: during a visit, in the layout editor and in a reload.
struct OutOfSight {
    static constexpr Reset reset = Reset::game;

    std::vector<int> diseases_met;
    int death_protections = 0;
    std::vector<hospital::SentHome> sent_home;
};

OutOfSight& outOfSight() {
    return app().record<OutOfSight>();
}

// Only so many are found in one game session.
struct CardsDropped {
    static constexpr Reset reset = Reset::session;

    std::map<int, int> numbers = {};
};

std::map<int, int>& cardsDropped() {
    return app().record<CardsDropped>().numbers;
}

LeftBehind& leftBehind() {
    return app().record<LeftBehind>();
}

// A reload brings the day's patients back, a start only those of a contest. Some may have made way for one.
bool hasPatientsOfDay(const hospital::Hospital& hospital) {
    if (!hospital.sent_home.empty()) return true;
    for (const hospital::Person& person : hospital.people) {
        if (person.isPatient() && hospital.patient(person.id).event == PatientEvent::normal) return true;
    }
    return false;
}

// Each is given once: what is kept of patients outlives the session, and the server may tell the same second
// again.
struct PatientNames {
    int given = 0;
    std::string next() { return "p" + std::to_string(app().server_time) + "_" + std::to_string(++given); }
};

// Nobody is treated by them, and nobody has them in hand.
bool hasTimeToLearn(const hospital::Person& member) {
    using hospital::Doing;
    return !member.isHeld() &&
           (member.doing == Doing::free || member.doing == Doing::to_room || member.doing == Doing::at_post);
}

}  // namespace

LiveHospital::~LiveHospital() {
    if (hospital_ && hospital_->conditions.own) keepForNextTime();
}

void LiveHospital::begin() {
    // The last session may have ended in the layout editor.
    app().isModify = false;
    MapMgr::getInstance().moveToFocus(first_land);
    auto& messages = ServerMessages::getInstance();
    listening_.push_back(
        messages.listen(*this, {{"get_time_resp", &LiveHospital::onTime},
                                {"get_memberlist_resp", &LiveHospital::onMemberList},
                                {"get_person_member_resp", &LiveHospital::onPersonMember},
                                {"get_recruit_resp", &LiveHospital::onRecruit},
                                {"get_newbie_progress_resp", &LiveHospital::onNewbieProgress},
                                {"resset_relation_resp", &LiveHospital::onRelation},
                                {"get_cure_patient_lst_resp", &LiveHospital::onCurePatientList},
                                {"memberfire_resp", &LiveHospital::onMemberFired},
                                {"get_nodie_num_resp", &LiveHospital::onSavedCount},
                                {"member_action_resp", &LiveHospital::onMemberAction}}));
    using Staff = StaffRoster;
    listening_.push_back(messages.listen(Staff::getInstance(),
                                         {{"get_recruitlist_resp", &Staff::onRecruits},
                                          {"get_member_update_resp", &Staff::onMemberUpdate},
                                          {"expbook_member_data_resp", &Staff::onExperienceBookMemberData},
                                          {"active_member_execsive_resp", &Staff::onMemberExclusive},
                                          {"upgrade_member_execsive_resp", &Staff::onMemberExclusive}}));

    listening_.push_back(RoomMgr::getInstance().careStopped.listen([this](const std::string& patient) {
        if (hospital_) hospital::icuStop(*hospital_, on_show_.idOf(patient));
    }));

    listening_.push_back(PatientQuota::getInstance().renewed.listen([this] {
        if (!hospital_) return;
        takeConditions(*hospital_);
        if (!hospital_->conditions.tutorial) letInFirstOfDay(*hospital_);
    }));

    Belongings::getInstance().begin();
    listening_.push_back(Leaving::getInstance().begins.listen([this] {
        if (!on_show_.own()) return;
        layDown(*hospital_);
        tell();
    }));
    listening_.push_back(Belongings::getInstance().used.listen([this](int rune) { actAtOnce(rune); }));
    PatientTransferMgr::getInstance().begin();
    auto& rooms = RoomMgr::getInstance();
    listening_.push_back(rooms.ready.listen([this] {
        if (!app().isMyCity) {
            beginAtVisit();
        } else if (app().fromOtherCity) {
            beginAtHome();
        }
    }));
    listening_.push_back(rooms.roomTapped.listen([this](const std::string& room, bool& is_for_somebody) {
        is_for_somebody = takeIn(room);
        if (!is_for_somebody) playBlink(room);
    }));
    listening_.push_back(rooms.roomCleared.listen([this](const std::string& room) {
        links_.clears(room);
        if (hospital_) links_.follow(*hospital_);
    }));

    auto& server = ServerLink::getInstance();
    server.send("get_time");
    server.send("get_recruitlist");
    // The staff follows once it is known who belongs to which room.
    server.send("resset_relation", {{"cmd", 3}});
    server.send("get_cure_patient_lst");
    server.send("get_nodie_num");
    PatientQuota::getInstance().begin();
    QuotaSign::getInstance().begin();
    HospitalControls::getInstance().begin();
    server.send("get_newbie_progress");
    constexpr double between_rankings = 600;
    listening_.push_back(engine::scheduler().every(between_rankings, [] {
        if (app().isMyCity && !app().isModify) reportForRanking();
    }));
}

void LiveHospital::beginAtVisit() {
    ServerLink::getInstance().send("get_person_member", {{"ppid", playerOnShow()}});
}

void LiveHospital::beginAtHome() {
    for (const char* const request :
         {"get_memberlist", "get_praise_num", "refresh_server_time", "get_cure_patient_lst"})
        ServerLink::getInstance().send(request);
}

void LiveHospital::onTime(const Value& message) {
    HospitalTime::getInstance().getTimeResp(message);
    HospitalTime::getInstance().initHospitalTimeUI();
    SpecialOffer::getInstance().payActive();
}

void LiveHospital::onRelation(const Value& message) {
    if (message["cmd"].text() != "3") return;
    links_.take(unserialize(message["rt"]));
    ServerLink::getInstance().send("get_memberlist");
}

void LiveHospital::onMemberList(const Value& message) {
    // The player has set out meanwhile.
    if (!app().isMyCity) return;
    StaffRoster::getInstance().onMemberList(message);
    // The layout editor may have been opened again before it came.
    if (!app().isModify) open();
}

void LiveHospital::onPersonMember(const Value& message) {
    if (app().isMyCity) return;
    StaffRoster::getInstance().onMemberListOther(message);
    open();
}

void LiveHospital::onRecruit(const Value& message) {
    if (message["id"].text() == "-1") return toast(did_not_work);
    StaffRoster::getInstance().onRecruit(message);
    Goals::getInstance().hospitalStaffChanged();
    const std::string id = message["id"].text();
    auto& staff = StaffRoster::getInstance();
    const auto* const member = staff.find(id);
    // Whoever comes during a visit waits at home.
    if (on_show_.own() && member) {
        const auto place = bestPlaceFor(member->kind->tp, member->star);
        const hospital::Id room = place ? roomOf(*place) : hospital::Id();
        addStaff(id);
        const hospital::Id recruit = on_show_.idOf(id);
        const Tile in_sight = placeInSight(*hospital_, recruit, placeForSomebodyNew());
        hospital::startDrag(*hospital_, recruit, in_sight);
        // Whoever cleans has no room that the player could choose, and nor has who only takes turns: where
        // all rooms have somebody as good, they look for work by themselves. Where everybody stays in their
        // room, they would find none.
        const bool has_choice = member->kind->tp != static_cast<int>(hospital::Kind::cleaner) &&
                                (room || hospital_->conditions.guided || hospital_->conditions.links ||
                                 !areAllRoomsTaken(*hospital_, member->kind->tp));
        if (!has_choice) hospital::arrangeMember(*hospital_, recruit, in_sight);
        // The player may choose another room, is busy, or leaves the game: this one is theirs until then.
        if (room && !hospital_->conditions.guided) {
            UsualStaff::Worth worth;
            for (const auto& [there, more] : moreElsewhere(recruit)) worth[there] = more.experience;
            UsualStaff::getInstance().joins(recruit, std::move(worth));
            // Where everybody stays in their room, nobody loses it to somebody who may go elsewhere.
            const hospital::Room* const there = hospital_->rooms.find(room);
            if (!hospital_->conditions.links || !there || !there->linked) links_.keep(recruit, room);
            links_.follow(*hospital_);
        }
    }
    closeWindow(DialogId::season_pass);
    if (member) staff.hired(*member);
}

void LiveHospital::onCurePatientList(const Value& message) {
    // Some may have come since.
    auto& met = on_show_.own() ? hospital_->diseases_met : outOfSight().diseases_met;
    for (const auto& [place, disease] : unserialize(message["rt"])) {
        if (DiseaseRow::get(disease.whole()) && !std::ranges::count(met, disease.whole()))
            met.push_back(disease.whole());
    }
}

void LiveHospital::onMemberFired(const Value& message) {
    const std::string id = message["id"].text();
    if (doneOrTold(message["result"])) {
        if (hospital_) getOutMember(*hospital_, on_show_.idOf(id));
        StaffRoster::getInstance().remove(id);
        Goals::getInstance().hospitalStaffChanged();
    }
    StaffRoster::getInstance().changed(id);
}

void LiveHospital::onSavedCount(const Value& message) {
    (on_show_.own() ? hospital_->death_protections : outOfSight().death_protections) = message["num"].whole();
}

// A skill that isn't always there: its mark appears, or the charge has grown.
void LiveHospital::onMemberAction(const Value& message) {
    const hospital::Id id = on_show_.idOf(message["m_id"].text());
    if (!hospital_ || !hospital_->people.find(id)) return;
    if (const int seconds = message["buffer_end_time"].whole()) {
        hospital_->staff(id).heal_until = hospital_->now + hospital::seconds(seconds);
    } else if (message["action"].text() == "1" && pictures_) {
        pictures_->play(id, hospital::Shown::charge_grows, message["num"].whole());
    }
}

void LiveHospital::onNewbieProgress(const Value& message) {
    const int step = message["prog"].whole();
    Tutorial::getInstance().goOnFrom(step ? step : tutorial_begins);
    ClientEvents::getInstance().post(ShowButtons{});
}

// --- The hospital

void LiveHospital::open() {
    litter_.clear();
    staff_copied_ = 0;
    hospital_ = &on_show_.open(std::make_unique<hospital::Hospital>(
        Tiles::getInstance(), PathManager::getInstance().walkways(),
        static_cast<std::uint64_t>(engine::random().between(0, 1 << 30))));
    rooms_.clear();
    devices_.clear();
    hospital_->diseases_met = outOfSight().diseases_met;
    if (app().isMyCity) {
        hospital_->death_protections = outOfSight().death_protections;
        hospital_->cards_dropped = cardsDropped();
        hospital_->sent_home = outOfSight().sent_home;
    }
    takeConditions(*hospital_);
    rooms_.follow(*hospital_);
    devices_.follow(*hospital_);
    if (app().isMyCity) litter_.open(*hospital_);
    showPeople();
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers()) addStaff(id);
    if (app().isMyCity)
        table_.restore(*hospital_, [this](hospital::Id who, const std::string& id, const std::string& room) {
            on_show_.people.name(who, id);
            comeBack(*hospital_, who, on_show_.rooms.idOf(room));
        });
    // Where they are, the server knows already. What runs for them is still to be seen.
    std::erase_if(hospital_->happenings, [](const hospital::Happening& one) {
        return !std::holds_alternative<hospital::DeviceRuns>(one);
    });
    if (app().isMyCity) {
        leftBehind().bringBack(*hospital_);
        resumeRescues();
    }
    // Now that the rooms are known, patients may come.
    takeConditions(*hospital_);
    const bool comes_home = !std::exchange(was_open_, true) && app().isMyCity;
    if (comes_home && !hospital_->conditions.guided && !hasPatientsOfDay(*hospital_))
        letInEarlier(*hospital_);
    openArrivals(*hospital_, hospital::Hospital::normal);
    returning_ = app().background_time.listen([this](double seconds) {
        // A challenge stands still while the device sleeps, and so does everybody in it. Behind the question
        // whether to connect again, the whole hospital does.
        if (!goesOn(Busy::stage) && ServerLink::getInstance().connected())
            passAway(*hospital_, static_cast<int>(seconds));
    });
    running_ = engine::scheduler().everyFrame([this](double seconds) { run(seconds); });
    DormMgr::getInstance().begin();
    on_show_.opened();
}

// Everybody comes back as they are now; from the editor only the staff.
void LiveHospital::keepForNextTime() {
    outOfSight() = {hospital_->diseases_met, hospital_->death_protections, hospital_->sent_home};
    cardsDropped() = hospital_->cards_dropped;
    if (app().isModify) return;
    leftBehind().remember(*hospital_);
    for (const hospital::Person& person : hospital_->people) {
        if (person.isPatient() && !hasLeft(person)) keep({person.id, hospital::RowChanged::What::changed});
    }
}

void LiveHospital::reportLast() {
    keepForNextTime();
    hospital::StaffValues staff;
    for (const hospital::Person& person : hospital_->people) {
        if (person.isStaff()) staff.who.push_back(person.id);
    }
    reportToServer({std::move(staff)});
}

void LiveHospital::resetLocalData() {
    if (hospital_ && hospital_->conditions.own) {
        // What the last moment brought counts as well.
        tell();
        reportLast();
    }
    bubbles_.clear();
    running_.end();
    returning_.end();
    pictures_.reset();
    InSight::getInstance().clear();
    litter_.clear();
    eye_target_.clear();
    owed_ = 0;
    hospital_ = nullptr;
    on_show_.close();
}

// A machine that was at work in the last game session still is.
void LiveHospital::resumeRescues() {
    for (const auto& [room_id, rescue] : app().record<RescueTimes>().rooms)
        shutRoom(*hospital_, on_show_.rooms.idOf(room_id), hospital::Room::Shut::rescue, rescue.cd,
                 rescue.model);
}

void LiveHospital::addStaff(const std::string& member_id) {
    const RosterMember* const member = StaffRoster::getInstance().find(member_id);
    if (!hospital_ || !member || on_show_.idOf(member_id)) return;
    const hospital::Id id = addMember(*hospital_, {.kind = member->kind}, member->tile);
    on_show_.people.name(id, member_id);
    copyStaff();
    // Whoever learns sits at its desk by now, and whoever has learned enough is on its way out.
    const hospital::Room* const room = hospital_->rooms.find(on_show_.rooms.idOf(member->room_id));
    if (room && room->type != study_room) hospital::placeInRoom(*hospital_, id, room->id);
}

void LiveHospital::copyStaff() {
    if (!hospital_) return;
    staff_copied_ = hospital_->now;
    for (auto& [member_id, member] : StaffRoster::getInstance().getMembers()) {
        const hospital::Person* const person = hospital_->people.find(on_show_.idOf(member_id));
        if (!person) continue;
        copyRecord(*hospital_, person->id, member);
        // Wherever it was meanwhile, it comes back to its lesson.
        const MemberSkillRecord* const study = studyOf(member_id);
        if (study && hasTimeToLearn(*person))
            hospital::placeInRoom(*hospital_, person->id, on_show_.rooms.idOf(study->course->room_id));
    }
    links_.follow(*hospital_);
}

void LiveHospital::run(double seconds) {
    if (application().reloading()) return;
    takeConditions(*hospital_);
    rooms_.follow(*hospital_);
    devices_.follow(*hospital_);
    if (!PatientTransferMgr::getInstance().isOffering()) owed_ += seconds * 60;
    for (; owed_ >= 1; --owed_) {
        hospital_->step();
        if (!hospital_->conditions.editing) on_show_.lived(*hospital_);
    }
    if (hospital_->now - staff_copied_ >= hospital::seconds(1)) {
        copyStaff();
        rooms_.showVacancies(*hospital_);
    }
    if (pictures_) pictures_->follow(*hospital_);
    if (!eye_target_.empty() && !followWithCamera(*hospital_, on_show_.idOf(eye_target_), camera_asked_))
        eye_target_.clear();
    tell();
}

void LiveHospital::tell() {
    if (hospital_ && !hospital_->happenings.empty()) tell(std::exchange(hospital_->happenings, {}));
}

// First the server, then what one sees, then whoever else listens.
void LiveHospital::tell(const std::vector<hospital::Happening>& happenings) {
    for (const auto& one : happenings) {
        // A contest may know its patients by name.
        const auto* const arrived = std::get_if<hospital::Arrived>(&one);
        if (arrived && on_show_.textOf(arrived->who).empty())
            on_show_.people.name(arrived->who, app().record<PatientNames>().next());
    }
    // The player may have set out in this very frame.
    const bool own = hospital_->conditions.own;
    if (own) reportToServer(happenings);
    if (pictures_) pictures_->show(happenings);
    for (const auto& one : happenings) {
        echoOnMap(one);
        if (own) {
            links_.hear(one);
            bubbles_.hear(one);
            litter_.hear(one);
            news_.hear(one);
            if (const auto* row = std::get_if<hospital::RowChanged>(&one)) keep(*row);
        }
    }
    on_show_.happened(happenings);
    // Nobody asks for those who have gone, once everybody has heard of it.
    for (const auto& one : happenings) {
        if (const auto* const gone = std::get_if<hospital::Gone>(&one)) on_show_.people.forget(gone->who);
    }
}

void LiveHospital::keep(const hospital::RowChanged& row) {
    if (row.what == hospital::RowChanged::What::removed) return table_.forget(on_show_.textOf(row.who));
    const hospital::Person* const person = hospital_->people.find(row.who);
    if (person)
        table_.keep(*hospital_, row.who, on_show_.textOf(row.who), on_show_.rooms.textOf(person->room));
}
