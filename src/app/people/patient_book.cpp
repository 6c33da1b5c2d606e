/*
 * Answers what the patient windows ask about the hospital on show and carries out what they order,
 * having registered itself as their PatientActions. Ids come in as text, and OnShow turns them
 * into the ids that the simulation uses. The questions read hospital(), while the orders that
 * change anybody go through own() and do nothing while that is null. Sending out and handing over
 * first pass canGo, which tells the player why somebody can't leave yet. What a disease still
 * lacks is worked out by lackOf, both for the living patients and for the card of one who has
 * left.
 */
#include "app/people/patient_book.h"

#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/people/patient_transfer_mgr.h"
#include "app/people/person_camera.h"
#include "app/progress/research.h"
#include "app/views/toast_tips.h"
#include "data/care_rules.h"
#include "data/purposes.h"
#include "data/rooms.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/intensive_care.h"
#include "hospital/lines.h"
#include "net/interfaces.h"

namespace {

// A room that stands can lack only research. For one that doesn't stand, research already running
// on that type counts as done, so the player is told of the missing room alone. With a locked
// disease, no such room and research running on another type, the answer is both.
RoomLack lackOf(const hospital::Hospital& hospital, int room_type, int disease) {
    bool exists = false;
    for (const hospital::Room& room : hospital.rooms) exists = exists || room.type == room_type;
    const bool is_locked = isDiseaseLocked(room_type, disease, hospital.conditions.researchOf(room_type));
    if (exists) return is_locked ? RoomLack::research : RoomLack::nothing;
    const auto* const running = Research::getInstance().getLevel();
    return is_locked && !(running && running->room_type == room_type) ? RoomLack::both : RoomLack::room;
}

// Whether a patient can leave now. If not, the player is told why.
bool canGo(const std::string& id, hospital::Ending ending) {
    constexpr int walks_out_of_a_room = 606600, is_hunted = 605026;
    const hospital::Hospital* const hospital = OnShow::getInstance().own();
    // No toast here: without an own hospital there is nobody to let go.
    if (!hospital) return false;
    const hospital::Id patient = OnShow::getInstance().idOf(id);
    if (canLeave(*hospital, patient, ending)) return true;
    const hospital::Person* const person = hospital->people.find(patient);
    // Somebody who is no longer found gets the same message as one who is held up by a room, since
    // only a person who is there can be asked for a lock.
    toast(person && isLock(*person) ? is_hunted : walks_out_of_a_room);
    return false;
}

}  // namespace

PatientBook::PatientBook(LiveHospital& people)
    : people_(people), registered_(Services::registerInterface<PatientActions>(*this)) {}

// The caller makes sure that a hospital is on show and that it still has the patient's record:
// neither is checked. The person may be gone already, and then kind and face are 0. What is
// lacking is only looked up if the patient left from waiting; for other causes it stays at
// nothing.
LeavingPatient PatientBook::leaving(hospital::Id id) const {
    const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
    const hospital::Patient& patient = hospital.patient(id);
    const hospital::Person* const person = hospital.people.find(id);
    const int needed = neededRoom(patient);
    const LeaveReason why = patient.cured ? LeaveReason::none : patient.log_data;
    return {
        .kind = person ? person->model : 0,
        .face = person ? person->face : 0,
        .disease = patient.m,
        .why = why,
        .paid = patient.cost,
        .seconds = static_cast<int>((hospital.now - patient.arrived) / hospital::seconds(1)),
        .rate = patient.rate,
        .needed = neededCure(hospital, id),
        .room_type = needed,
        .lack = causeOf(why) == LeaveCause::waited ? lackOf(hospital, needed, patient.m) : RoomLack::nothing};
}

// Empty for an unknown id, for staff, and for a patient who is already going, so a window gets no
// details on which it could still act. The step stays 0 until the patient has been at the desk.
// Only patients whose purpose is the hospital's own and who have no affixes are marked as
// transferable.
std::optional<PatientInfo> PatientBook::patient(const std::string& id) {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    const hospital::Person* const person =
        hospital ? hospital->people.find(OnShow::getInstance().idOf(id)) : nullptr;
    if (!person || !person->isPatient() || person->isGoing()) return std::nullopt;
    const hospital::Patient& patient = hospital->patient(person->id);
    const bool is_own = purposeOf(patient.event).is_own;
    bool has_icu = false;
    for (const hospital::Room& room : hospital->rooms) has_icu |= room.type == care_room;
    return PatientInfo{.kind = person->model,
                       .face = person->face,
                       .disease = patient.m,
                       .mood = patient.needs.mood,
                       .warmth = patient.needs.warmth,
                       .thirst = patient.needs.drink,
                       .cured = patient.rate,
                       .cure = neededCure(*hospital, person->id),
                       .cure_reduced = patient.needs_less,
                       .traits = {patient.affixes.begin(), patient.affixes.end()},
                       .sums_traits = is_own,
                       .step = patient.was_at_desk ? patient.p1 : 0,
                       .treated_in = patient.rooms_done,
                       .lacking = lacking(patient.m),
                       .queues = person->spot == hospital::Spot::line,
                       .transferable = is_own && patient.affixes.empty(),
                       .may_go_to_icu = has_icu && canSendToIcu(*hospital, *person),
                       .has_icu = has_icu,
                       .in_room = person->spot == hospital::Spot::inside,
                       .rides = person->doing == hospital::Doing::riding,
                       .followed = people_.isFollowed(id)};
}

// The map is keyed by room type, so two steps that need the same type give one entry; both would
// hold the same lack. Steps without a target room are skipped. An empty map means that nothing is
// lacking, or that no hospital is on show.
std::map<int, RoomLack> PatientBook::lacking(int disease) {
    std::map<int, RoomLack> lacks;
    if (!OnShow::getInstance().hospital()) return lacks;
    for (int step = 1; step <= treatment_step; ++step) {
        const int type = getTargetRoom(disease, step);
        const RoomLack lack =
            type ? lackOf(*OnShow::getInstance().hospital(), type, disease) : RoomLack::nothing;
        if (lack != RoomLack::nothing) lacks[type] = lack;
    }
    return lacks;
}

// Empty unless the patient stands in a line at this moment. The order of patients_in_line is kept,
// the asking patient included, and ids without a person are left out.
std::optional<RoomLine> PatientBook::lineOf(const std::string& patient_id) {
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    const hospital::Person* const person =
        hospital ? hospital->people.find(OnShow::getInstance().idOf(patient_id)) : nullptr;
    const hospital::Room* const room =
        person && person->spot == hospital::Spot::line ? hospital->rooms.find(person->room) : nullptr;
    if (!room) return std::nullopt;
    RoomLine line{.room_type = room->type};
    for (const hospital::Id id : room->patients_in_line) {
        if (const hospital::Person* const waiting = hospital->people.find(id))
            line.waiting.push_back({OnShow::getInstance().textOf(id), waiting->model, waiting->face,
                                    hospital->patient(id).event == hospital::Event::emergency});
    }
    return line;
}

void PatientBook::sendOut(const std::string& id) {
    // canGo has already refused if own() is null, which is why it is dereferenced here without
    // another check.
    if (canGo(id, hospital::sent_away))
        getOutPatient(*OnShow::getInstance().own(), OnShow::getInstance().idOf(id), hospital::sent_away);
}

// Nobody leaves here yet. PatientTransferMgr first asks the server, and the patient goes only
// after a yes, when canGo's answer may be out of date; its move() therefore tries again until the
// patient is out.
void PatientBook::transfer(const std::string& id) {
    if (canGo(id, hospital::handed_over)) PatientTransferMgr::getInstance().transfer(id);
}

// canSendToIcu isn't asked again here; patient() reports its answer as may_go_to_icu.
void PatientBook::sendToIcu(const std::string& id) {
    if (auto* const hospital = OnShow::getInstance().own())
        findIcuPath(*hospital, OnShow::getInstance().idOf(id));
}

// To stop, the id isn't looked at, and the camera stays where it is.
void PatientBook::follow(const std::string& id, bool follows) {
    people_.follow(follows ? id : "");
    // In a room it isn't followed: there the player sees it at once.
    if (follows && OnShow::getInstance().hospital())
        showOnMap(*OnShow::getInstance().hospital(), OnShow::getInstance().idOf(id));
}

void PatientBook::resetPatientOrder(const std::string& id, int place) {
    hospital::Hospital* const hospital = OnShow::getInstance().own();
    const hospital::Person* const patient =
        hospital ? hospital->people.find(OnShow::getInstance().idOf(id)) : nullptr;
    // The qualification is needed: the bare name would find this method and not the function of
    // the simulation. The room is the one that the person belongs to now, not the one that a
    // window may have shown earlier.
    if (patient) hospital::resetPatientOrder(*hospital, patient->id, patient->room, place);
}
