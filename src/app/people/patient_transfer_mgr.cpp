#include "app/people/patient_transfer_mgr.h"

#include <cstddef>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/contests/busy.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/life/let_in.h"
#include "app/life/on_show.h"
#include "app/people/live_hospital.h"
#include "app/records/own_union.h"
#include "app/server_link.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/unions.h"
#include "engine/scheduler.h"
#include "framework/serialize.h"
#include "hospital/arrivals.h"
#include "hospital/departures.h"
#include "net/server_messages.h"

namespace {

constexpr int handed_over = 609601, taken_in = 609602, needs_a_union = 609604, unknown_disease = 609609,
              too_many = 609610, failed = 609611, gone_already = 609615, in_a_stage = 609620;

// The patient about whom the server is being asked: the own one who is offered, or the kind of the one who is
// wanted. A connection may break before the answer comes, and the next one tells how often it has been yes.
struct AskedAbout {
    static constexpr Reset reset = Reset::game;
    std::string offered = {};
    int wanted = 0;
    std::string affixes = {};
    std::optional<int> face = {};
    std::int64_t times_before = 0;
};

// What the server has agreed to, and the hospital has yet to do: the player may be elsewhere when the answer
// comes, and the connection may break before they are back.
struct Agreed {
    static constexpr Reset reset = Reset::game;
    // They belong to others now, and leave as soon as they can.
    std::set<std::string> leaving = {};
    std::vector<hospital::Newcomer> coming = {};

    bool isDone() const { return leaving.empty() && coming.empty(); }
};

hospital::Newcomer guest(int model, const std::string& affixes, std::optional<int> face = {}) {
    std::map<int, int> traits;
    for (const auto& [affix, level] : unserialize(affixes)) traits[affix.whole()] = level.whole();
    return {
        .model = model, .event = hospital::Event::transferred, .affixes = std::move(traits), .face = face};
}

// Those who were taken in and are here, or have made way for a contest.
std::size_t guestsOf(const hospital::Hospital& own) {
    std::size_t guests = 0;
    for (const hospital::Person& person : own.people) {
        guests += person.isPatient() && !hasLeft(person) &&
                  own.patient(person.id).event == hospital::Event::transferred;
    }
    for (const hospital::SentHome& one : own.sent_home)
        guests += one.as_it_was.event == hospital::Event::transferred;
    return guests;
}

AskedAbout askedAbout() {
    return std::exchange(app().record<AskedAbout>(), {});
}

// How many patients a member may hand over.
int limit() {
    const auto own = ownUnion();
    const auto* const row = UnionLevelRow::get(own ? own->level : 1);
    return 10 + (row ? row->perks[1] : 0);
}

std::string diseaseOf(int model) {
    const auto* const patient = PatientRow::get(model);
    const auto* const disease = patient ? DiseaseRow::get(patient->disease) : nullptr;
    return disease ? std::string(getlang(disease->name)) : std::string();
}

}  // namespace

void PatientTransferMgr::begin() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"transfer_patient_info_resp", &PatientTransferMgr::onTransferPatientInfo}}));
    listening_.push_back(OnShow::getInstance().opened.listen([this] { catchUp(); }));
    const auto ask = [] { ServerLink::getInstance().send("transfer_patient_info"); };
    listening_.push_back(HospitalTime::getInstance().day_began.listen(ask));
    ask();
}

void PatientTransferMgr::transfer(const std::string& patient_id) {
    const auto* const person =
        OnShow::getInstance().hospital()
            ? OnShow::getInstance().hospital()->people.find(OnShow::getInstance().idOf(patient_id))
            : nullptr;
    if (!person || !person->isPatient()) return;
    if (sent_ > limit()) return toast(fillText(too_many, limit()));
    if (!ownUnion()) return toast(needs_a_union);
    if (isBusy({Busy::tournament})) return;
    const hospital::Patient& patient = OnShow::getInstance().hospital()->patient(person->id);
    Value offer = {
        {"model_id", person->model}, {"event", static_cast<int>(patient.event)}, {"face", person->face}};
    if (!patient.affixes.empty()) {
        Value affixes = Value::table();
        for (const auto& [affix, level] : patient.affixes) affixes.set(std::to_string(affix), level);
        offer.set("s_data", serialize(affixes));
    }
    if (trySendOnce("transfer_patient_send", offer))
        app().record<AskedAbout>() = {.offered = patient_id, .times_before = sent_ever_};
}

void PatientTransferMgr::acceptTransfer(int model, const std::string& offer, const std::string& affixes,
                                        int face) {
    const auto* const patient = PatientRow::get(model);
    if (!patient || HospitalInfo::getInstance().getLevel() < patient->unlock_level)
        return toast(unknown_disease);
    if (goesOn(Busy::stage)) return toast(in_a_stage);
    if (isBusy({Busy::tournament})) return;
    // Whoever is taken in is gone for all others: they must really come.
    if (!canLetIn()) return;
    if (trySendOnce("transfer_patient_accept",
                    {{"transfer_id", offer}, {"model_id", std::to_string(model)}, {"s_data", affixes}}))
        app().record<AskedAbout>() = {
            .wanted = model, .affixes = affixes, .face = face, .times_before = taken_ever_};
}

bool PatientTransferMgr::isOffering() const {
    return !app().record<AskedAbout>().offered.empty();
}

void PatientTransferMgr::onTransferPatientInfo(const Value& answer) {
    const std::string about = answer["a_type"].text();
    const bool well = answer["ret"].text() == "1";
    if ((about == "0" || well) && answer["send_num"].exists()) {
        sent_ = answer["send_num"].whole();
        sent_ever_ = answer["sent_ever"].integer();
        taken_ever_ = answer["accepted_ever"].integer();
    }
    if (about == "0") {
        // Later ones only tell that a new day has begun, while the answer about a patient is on its way.
        if (std::exchange(is_known_, true)) return;
        is_behind_ = true;
        here_ = answer["here"];
        return catchUp();
    }
    about == "1" ? offered(answer) : accepted(answer);
}

// Whom the hospital lacks: the game was closed meanwhile, or another device has taken them in.
void PatientTransferMgr::bringBack(const Value& guests) {
    // Far more than anybody may take in within a day, and more than the house holds.
    constexpr std::size_t most = 250;
    auto& coming = app().record<Agreed>().coming;
    std::size_t known = guestsOf(*OnShow::getInstance().own()) + coming.size();
    for (const auto& [place, one] : unserialize(guests)) {
        const int model = one["model_id"].whole();
        if (!PatientRow::get(model) || coming.size() >= most) continue;
        if (known > 0) {
            --known;
        } else {
            coming.push_back(guest(model, one["s_data"].text()));
        }
    }
}

// Once the counts are known and the hospital is open, in whatever order.
void PatientTransferMgr::catchUp() {
    if (!OnShow::getInstance().own()) return;
    if (std::exchange(is_behind_, false)) {
        const AskedAbout last = askedAbout();
        if (!last.offered.empty() && sent_ever_ > last.times_before) letGo(last.offered);
        if (last.wanted && taken_ever_ > last.times_before) letIn(last.wanted, last.affixes, last.face);
        bringBack(std::exchange(here_, {}));
    }
    beginMoves();
}

void PatientTransferMgr::letGo(const std::string& patient_id) {
    app().record<Agreed>().leaving.insert(patient_id);
    beginMoves();
}

void PatientTransferMgr::letIn(int model, const std::string& affixes, std::optional<int> face) {
    app().record<Agreed>().coming.push_back(guest(model, affixes, face));
    beginMoves();
    toast(fillText(taken_in, diseaseOf(model)));
}

void PatientTransferMgr::beginMoves() {
    if (app().record<Agreed>().isDone()) return;
    moving_ = engine::scheduler().every(1, [this] { move(); });
    move();
}

// Whoever is just coming out of a room goes a moment later.
void PatientTransferMgr::move() {
    auto& on_show = OnShow::getInstance();
    if (!on_show.own()) return;
    Agreed& agreed = app().record<Agreed>();
    // A challenge that goes on has the house to itself.
    if (!goesOn(Busy::stage) && !goesOn(Busy::tournament)) {
        for (const hospital::Newcomer& patient : std::exchange(agreed.coming, {}))
            addPatient(*on_show.own(), patient);
    }
    std::erase_if(agreed.leaving, [&](const std::string& id) {
        const hospital::Person* const person = on_show.own()->people.find(on_show.idOf(id));
        return !person || hasLeft(*person) ||
               getOutPatient(*on_show.own(), person->id, hospital::handed_over);
    });
    LiveHospital::getInstance().tell();
    if (agreed.isDone()) moving_.end();
}

void PatientTransferMgr::offered(const Value& answer) {
    const std::string patient = askedAbout().offered;
    if (answer["ret"].text() != "1") return toast(fillText(too_many, limit()));
    closeWindow(DialogId::patient);
    letGo(patient);
    toast(fillText(handed_over, diseaseOf(answer["model_id"].whole())));
}

void PatientTransferMgr::accepted(const Value& answer) {
    const AskedAbout about = askedAbout();
    if (answer["ret"].text() != "1") return toast(answer["ret"].text() == "-1" ? gone_already : failed);
    letIn(answer["model_id"].whole(), answer["s_data"].text(), about.face);
}
