/*
 * Works out what follows a successful treatment. The disease row and the purpose of the visit
 * decide first: either an item and thanks may come of it, or points when a tournament door is set.
 * Moon cakes, the clone and the bite are tested after that, each on its own condition. Results go
 * out through hospital.tell, while the counts of cards and praises stay in the hospital and limit
 * later cures.
 */
#include "hospital/rewards.h"

#include <algorithm>

#include "data/care_rules.h"
#include "data/items.h"
#include "data/patient_gifts.h"
#include "data/patients.h"
#include "data/purposes.h"
#include "data/tournament.h"
#include "hospital/arrivals.h"
#include "hospital/cars.h"
#include "hospital/diseases.h"
#include "hospital/places.h"
#include "hospital/ways.h"

namespace hospital {

namespace {

constexpr int most_cards = 16;
constexpr int vampire = 301200;

void drop(Hospital& hospital, const Work& work, const DiseaseRow& disease) {
    // The sock has a roll of its own, so one cure can bring both it and the disease's item, and a
    // disease without an item can still bring a sock.
    if (hospital.conditions.festival && disease.drop_rate2 &&
        hospital.chance.happens(disease.drop_rate2 / 100))
        hospital.tell(Drop{work.member.id, christmas_sock});
    if (!disease.drop_item) return;
    const int chance =
        dropChance(disease.id, hospital.conditions.stage != 0, hospital.conditions.rate(perk::finds));
    // The chance counts in ten-thousandths: with 250, a roll of 250 still drops the item and 251
    // does not. At 0 nothing drops, since the lowest roll is 1.
    if (hospital.chance.between(1, 10000) > chance) return;
    // Counted for each card separately, and only after a lucky roll: the 16th of a kind is still
    // told, the 17th is not.
    if (isLandCard(disease.drop_item) && ++hospital.cards_dropped[disease.drop_item] > most_cards) return;
    hospital.tell(Drop{work.member.id, disease.drop_item});
}

// Somebody calls to say thank you.
void praise(Hospital& hospital, const Work& work, const DiseaseRow& disease) {
    if (disease.thank != 1 || hospital.arrivals[Hospital::emergency].open ||
        hospital.conditions.praises >= praises_a_day || hospital.conditions.level < praises_from_level ||
        !hospital.chance.happens(disease.thank_rate / 100))
        return;
    ++hospital.conditions.praises;
    hospital.tell(Praise{disease.id, work.patient.model});
}

// From now on it is a vampire, and has to begin at the desk.
void turn(Hospital& hospital, Person& person, int disease) {
    Patient& victim = hospital.patient(person.id);
    person.model = vampire;
    victim.m = disease;
    victim.p1 = 1;
    victim.rate = 0;
    victim.was_at_desk = false;
    startClock(hospital, victim);
    hospital.tell(Effect{person.id, Shown::transforms});
    hospital.tell(Notice{Notice::not_itself});
    hospital.tell(RowChanged{person.id, RowChanged::What::changed});
}

// A vampire is hungry when it is well again: the first in line has to believe it.
void bite(Hospital& hospital, const Work& work) {
    const Patient& cured = hospital.patient(work.patient.id);
    if (work.patient.model != vampire || purposeOf(cured.event).is_spared) return;
    // At most one patient is affected. With a vampire, then A, then B in line, the vampire is
    // passed over, A loses its place whether it is turned or not, and B is left alone. Returning
    // with the removal also means that the line is not walked any further once it may have
    // changed.
    for (const Id id : work.room.patients_in_line) {
        Person* const victim = hospital.people.find(id);
        if (!victim || victim->model == vampire) continue;
        const Patient& bitten = hospital.patient(id);
        if (bitten.event != Event::union_quest && bitten.affixes.empty()) {
            turn(hospital, *victim, cured.m);
            hospital.tell(Trouble{Trouble::What::bitten, id, work.patient.id, true});
        }
        return removeFromRoom(hospital, *victim);
    }
}

// Cloning has a second patient, who is as well as the first and goes home too.
void makeClone(Hospital& hospital, const Work& work) {
    Person& clone =
        hospital.people.add({.kind = Kind::patient, .model = work.patient.model, .face = work.patient.face});
    // The whole record is copied, the car included, so the clone needs one locked for itself on
    // the next line, or both would hold the same.
    hospital.patient(clone.id) = hospital.patient(work.patient.id);
    hospital.patient(clone.id).car = lockCar(hospital, hospital.patient(clone.id).event, cured);
    clone.tasks.push_back({Task::What::leave, {}, cured});
    putDown(clone, work.room.id, work.room.inside);
    findPathOutRoom(hospital, clone, work.room);
}

}  // namespace

void reward(Hospital& hospital, const Work& work) {
    const Patient& patient = hospital.patient(work.patient.id);
    const auto* const disease = DiseaseRow::get(patient.m);
    if (disease && purposeOf(patient.event).pays) {
        drop(hospital, work, *disease);
        praise(hospital, work, *disease);
    } else if (const int door = hospital.conditions.tournament_door; disease && door) {
        hospital.tell(Effect{work.patient.id, Shown::gains_points, tournament::behind(door).points});
    }
    if (hospital.conditions.moon_cakes && work.patient.model == festival_patient)
        hospital.tell(Effect{work.patient.id, Shown::gains_moon_cake});
    if (work.room.type == clone_room) makeClone(hospital, work);
    bite(hospital, work);
}

}  // namespace hospital
