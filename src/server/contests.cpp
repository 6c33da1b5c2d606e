/*
 * Asks the `.brings` of each feature in turn, so no contest is named here. For a running contest
 * the first feature with a matching event answers, for a patient the first that accepts them.
 * Accepted patients are noted as a deed, which the day's total reads back and adds to what
 * features expect.
 */
#include "server/contests.h"

#include "server/deeds.h"

namespace server {
namespace {

int runningFor(const Player& player, PatientEvent event) {
    for (const Feature* feature : allFeatures()) {
        const PatientSource& source = feature->parts.brings;
        // The first match ends the search even if its `running` returns 0; one without `running`
        // is passed over.
        if (source.event == event && source.running) return source.running(player);
    }
    return 0;
}

}  // namespace

Contest contestOf(const Player& player) {
    return {.stage = runningFor(player, PatientEvent::stage),
            .union_quest = runningFor(player, PatientEvent::union_quest),
            .tournament_door = runningFor(player, PatientEvent::tournament)};
}

bool countForContest(const Player& player, PatientEvent event, const WentHome& patient) {
    for (const Feature* feature : allFeatures()) {
        const PatientSource& source = feature->parts.brings;
        if (source.event != event || !source.counts || !source.counts(player, patient)) continue;
        did(player, Deed::came_for_contest, patient.patients, static_cast<int>(event));
        return true;
    }
    return false;
}

int contestPatients(const Player& player) {
    auto patients = timesToday(player, Deed::came_for_contest);
    for (const Feature* feature : allFeatures()) {
        if (feature->parts.brings.expected) patients += feature->parts.brings.expected(player);
    }
    return static_cast<int>(patients);
}

}  // namespace server
