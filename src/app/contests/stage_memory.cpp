#include "app/contests/stage_memory.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/app.h"
#include "app/life/on_show.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"
#include "hospital/arrivals.h"
#include "hospital/planner.h"

using hospital::Hospital;
using hospital::Patient;
using hospital::Person;
using hospital::SentHome;

namespace {

std::string key() {
    return app().player_id + "_stage";
}

// Those of an attempt who have yet to come back.
struct LeftInStage {
    static constexpr Reset reset = Reset::session;

    int attempt = 0;
    std::vector<SentHome> patients;
};

Value write(const Person& person, const Patient& patient) {
    Value traits = Value::table();
    for (const auto& [affix, level] : patient.affixes) traits.set(affix, level);
    return {{"model", person.model},
            {"m", patient.m},
            {"p1", patient.p1},
            {"desk", static_cast<int>(patient.was_at_desk)},
            {"rate", patient.rate},
            {"cost", patient.cost},
            {"rooms", Value::list({patient.rooms_done.begin(), patient.rooms_done.end()})},
            {"traits", std::move(traits)},
            {"more", patient.needs_more},
            {"less", patient.needs_less}};
}

SentHome read(const Value& patient) {
    Patient record{.m = patient["m"].whole(),
                   .event = PatientEvent::stage,
                   .p1 = patient["p1"].whole(),
                   .was_at_desk = patient["desk"].whole() > 0,
                   .rate = patient["rate"].whole(),
                   .cost = patient["cost"].whole(),
                   .needs_more = patient["more"].whole(),
                   .needs_less = patient["less"].whole()};
    for (const auto& [place, room] : patient["rooms"]) record.rooms_done.push_back(room.whole());
    for (const auto& [affix, level] : patient["traits"]) record.affixes[affix.whole()] = level.whole();
    return {patient["model"].whole(), std::move(record)};
}

// Those who are neither cured nor on their way out.
Value whoIsHere() {
    std::vector<Value> here;
    if (const Hospital* const hospital = OnShow::getInstance().own()) {
        for (const Person& person : hospital->people) {
            if (!person.isPatient() || person.isGoing()) continue;
            const Patient& patient = hospital->patient(person.id);
            if (patient.event == PatientEvent::stage && patient.p1 <= treatment_step)
                here.push_back(write(person, patient));
        }
    }
    return Value::list(std::move(here));
}

}  // namespace

void remember(const RunningStage& stage) {
    Value diseases = Value::table();
    for (const auto& [id, disease] : stage.diseases)
        diseases.set(id, Value{{"model", disease.model}, {"gone", disease.gone}});
    std::vector<Value> ruins(stage.lost_rooms.begin(), stage.lost_rooms.end());
    const Value known = {{"attempt", stage.attempt},
                         {"time", stage.pass_time},
                         {"diseases", std::move(diseases)},
                         {"here", whoIsHere()},
                         {"ruins", Value::list(std::move(ruins))}};
    engine::store().setText(key(), serialize(known));
    engine::store().flush();
}

bool recall(RunningStage& stage) {
    const Value known = unserialize(engine::store().text(key()));
    if (!stage.attempt || known["attempt"].whole() != stage.attempt) return false;
    // The server may have heard nothing for a while.
    stage.pass_time = std::max(stage.pass_time, known["time"].whole());
    for (const auto& [id, disease] : known["diseases"]) {
        const int gone = disease["gone"].whole();
        if (gone)
            stage.diseases[id.whole()] = {.patients = gone, .model = disease["model"].whole(), .gone = gone};
    }
    for (const auto& [place, room] : known["ruins"]) stage.lost_rooms.push_back(room.text());
    auto& left = app().record<LeftInStage>();
    left = {.attempt = stage.attempt};
    for (const auto& [place, patient] : known["here"]) left.patients.push_back(read(patient));
    return true;
}

void bringBack(Hospital& hospital, const RunningStage& stage) {
    auto& left = app().record<LeftInStage>();
    if (left.attempt != stage.attempt) return;
    for (const SentHome& patient : std::exchange(left, {}).patients) {
        const hospital::Id id = comeAgain(hospital, patient);
        if (!id) continue;
        ++hospital.arrivals[Hospital::stage].sent;
        const auto rooms = getRoomsForPatient(hospital, id);
        if (!rooms.empty()) comeBack(hospital, id, hospital.chance.oneOf(rooms));
    }
}
