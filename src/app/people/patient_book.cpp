#include "app/people/patient_book.h"

#include "app/app.h"
#include "app/people/role_manger.h"
#include "app/views/toast_tips.h"
#include "framework/pending.h"
#include "hospital/departures.h"
#include "hospital/lines.h"
#include "net/interfaces.h"

PatientBook::PatientBook(RoleManger& people)
    : people_(people), registered_(EventDelegate::registerInterface<PatientActions>(*this)) {}

std::optional<PatientInfo> PatientBook::patient(const std::string& id) {
    const hospital::Hospital* const hospital = people_.hospital();
    const hospital::Person* const person = hospital ? hospital->people.find(people_.idOf(id)) : nullptr;
    if (!person || !person->isPatient()) return std::nullopt;
    const hospital::Patient& patient = hospital->patient(person->id);
    return PatientInfo{.kind = person->model,
                       .disease = patient.m,
                       .mood = patient.needs.mood,
                       .warmth = patient.needs.warmth,
                       .thirst = patient.needs.drink,
                       .cured = patient.rate,
                       .cure = getMaxVod(patient.m, patient.event, hospital->conditions.level, {},
                                         patient.vod_add, patient.vod_reduce),
                       .cure_reduced = patient.vod_reduce,
                       .traits = {patient.affixes.begin(), patient.affixes.end()},
                       .step = patient.visitrecept ? patient.p1 : 0,
                       .treated_in = patient.rooms_done,
                       .queues = person->spot == hospital::Spot::line,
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
    constexpr int walks_out_of_a_room = 606600;
    if (!people_.getOutPatient(people_.idOf(id), hospital::sent_away)) toast(walks_out_of_a_room);
}

void PatientBook::transfer(const std::string&) {
    pending("PatientTransferMgr::transfer");
}

void PatientBook::sendToIcu(const std::string&) {
    pending("RoleManger::findIcuPath");
}

void PatientBook::follow(const std::string& id, bool follows) {
    app().eye_target = follows ? id : "";
}

void PatientBook::resetPatientOrder(const std::string& id, int place) {
    people_.resetPatientOrder(people_.idOf(id), place);
}
