#pragma once

#include "app/life/on_show.h"
#include "hospital/departures.h"

// How many patients an event has in the hospital, without those who are on their way out.
inline int patientsOf(PatientEvent event) {
    int patients = 0;
    const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
    for (const hospital::Person& person : hospital.people)
        patients += person.isPatient() && !hasLeft(person) && hospital.patient(person.id).event == event;
    return patients;
}
