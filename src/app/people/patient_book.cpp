#include "app/people/patient_book.h"

#include "app/app.h"
#include "app/people/role_manger.h"
#include "app/views/toast_tips.h"
#include "framework/pending.h"
#include "hospital/care.h"
#include "hospital/departures.h"
#include "hospital/intensive_care.h"
#include "hospital/lines.h"
#include "net/interfaces.h"

PatientBook::PatientBook(RoleManger& people)
    : people_(people), registered_(EventDelegate::registerInterface<PatientActions>(*this)) {}

LeavingPatient PatientBook::leaving(hospital::Id id) const {
    const hospital::Hospital& hospital = *people_.hospital();
    const hospital::Patient& patient = hospital.patient(id);
    const hospital::Person* const person = hospital.people.find(id);
    constexpr int bad_mood = 1, was_sent_away = 3, waited_too_long = 4;
    using Why = LeavingPatient::Why;
    return {.kind = person ? person->model : 0,
            .disease = patient.m,
            .why = patient.cured                          ? Why::cured
                   : patient.log_data.reasion == bad_mood ? Why::bad_mood
                   : patient.log_data.reasion == was_sent_away || patient.log_data.reasion == waited_too_long
                       ? Why::sent_away
                       : Why::not_cured,
            .paid = patient.cost,
            .seconds = static_cast<int>((hospital.now - patient.arrived) / hospital::seconds(1)),
            .analysis = patient.log_data.fenxi};
}

std::optional<PatientInfo> PatientBook::patient(const std::string& id) {
    const hospital::Hospital* const hospital = people_.hospital();
    const hospital::Person* const person = hospital ? hospital->people.find(people_.idOf(id)) : nullptr;
    using hospital::Doing, hospital::Event;
    if (!person || !person->isPatient() || person->doing == Doing::leaving || person->doing == Doing::dying)
        return std::nullopt;
    const hospital::Patient& patient = hospital->patient(person->id);
    const bool has_its_own_quest = patient.event == Event::emergency || patient.event == Event::union_quest ||
                                   patient.event == Event::stage || patient.event == Event::tournament;
    return PatientInfo{.kind = person->model,
                       .disease = patient.m,
                       .mood = patient.needs.mood,
                       .warmth = patient.needs.warmth,
                       .thirst = patient.needs.drink,
                       .cured = patient.rate,
                       .cure = neededCure(*hospital, person->id),
                       .cure_reduced = patient.vod_reduce,
                       .traits = {patient.affixes.begin(), patient.affixes.end()},
                       .sums_traits = patient.event != Event::stage && !hospital::isOfContest(patient.event),
                       .step = patient.visitrecept ? patient.p1 : 0,
                       .treated_in = patient.rooms_done,
                       .queues = person->spot == hospital::Spot::line,
                       .transferable = !has_its_own_quest && patient.affixes.empty(),
                       .may_go_to_icu = canSendToIcu(*hospital, *person),
                       .rides = person->doing == hospital::Doing::riding,
                       .followed = app().eye_target == id};
}

std::optional<RoomLine> PatientBook::lineOf(const std::string& patient_id) {
    const hospital::Hospital* const hospital = people_.hospital();
    const hospital::Person* const person =
        hospital ? hospital->people.find(people_.idOf(patient_id)) : nullptr;
    const hospital::Room* const room =
        person && person->spot == hospital::Spot::line ? hospital->rooms.find(person->room) : nullptr;
    if (!room) return std::nullopt;
    RoomLine line{.room_type = room->type};
    for (const hospital::Id id : room->pwlst) {
        if (const hospital::Person* const waiting = hospital->people.find(id))
            line.waiting.push_back({people_.textOf(id), waiting->model,
                                    hospital->patient(id).event == hospital::Event::emergency});
    }
    return line;
}

void PatientBook::sendOut(const std::string& id) {
    constexpr int walks_out_of_a_room = 606600, is_hunted = 605026;
    const hospital::Person* const person =
        people_.hospital() ? people_.hospital()->people.find(people_.idOf(id)) : nullptr;
    if (person && isLock(*person)) return toast(is_hunted);
    if (!people_.getOutPatient(people_.idOf(id), hospital::sent_away)) toast(walks_out_of_a_room);
}

void PatientBook::transfer(const std::string&) {
    constexpr int needs_a_union = 609604;
    pending("PatientTransferMgr::transfer");
    toast(needs_a_union);
}

void PatientBook::sendToIcu(const std::string& id) {
    people_.findIcuPath(people_.idOf(id));
}

void PatientBook::follow(const std::string& id, bool follows) {
    app().eye_target = follows ? id : "";
}

void PatientBook::resetPatientOrder(const std::string& id, int place) {
    people_.resetPatientOrder(people_.idOf(id), place);
}
