/*
 * Hands a person on when a walk, a countdown or a hold ends. The value of person.doing chooses the
 * function that goes on, so a state that ends with a walk needs a case in arrive(), and one that
 * ends with a countdown needs a case in timeIsUp(); Doing::leaving has one in both. In a state
 * without a case nothing follows, and the person stays in it.
 */
#include "hospital/what_next.h"

#include <utility>

#include "hospital/beds.h"
#include "hospital/care.h"
#include "hospital/cars.h"
#include "hospital/departures.h"
#include "hospital/devices.h"
#include "hospital/diseases.h"
#include "hospital/flights.h"
#include "hospital/hand.h"
#include "hospital/litter.h"
#include "hospital/outcome.h"
#include "hospital/places.h"
#include "hospital/planner.h"
#include "hospital/rides.h"

namespace hospital {

void arrive(Hospital& hospital, Person& person) {
    switch (person.doing) {
        case Doing::arriving:
            person.doing = Doing::free;
            return;
        case Doing::to_room:
            return arrivedAtRoom(hospital, person);
        case Doing::to_door:
            return arriveAtDoor(hospital, person);
        case Doing::to_place:
            return arriveAtTarget(hospital, person);
        case Doing::to_patient:
            return memberStartCure(hospital, person);
        case Doing::to_device:
            return patientStartWorkOnDevice(hospital, person);
        case Doing::to_litter:
            return cleanerStartWork(hospital, person);
        case Doing::to_exit:
            return moveOutRoom(hospital, person);
        case Doing::riding:
            return arriveOnCar(hospital, person);
        case Doing::to_bed:
        case Doing::from_bed:
            return arrivedAtBed(hospital, person);
        case Doing::leaving:
            // A patient with a car gets into it instead of being gone. isPatient() is asked first,
            // so that patient() is not called with the id of somebody else.
            if (person.isPatient() && hospital.patient(person.id).car) return getIntoCar(hospital, person);
            return gone(hospital, person);
        default:
            return;
    }
}

void timeIsUp(Hospital& hospital, Person& person) {
    // Cleared before the switch, so that a new countdown set by one of the functions below is not
    // wiped out.
    person.until = never;
    switch (person.doing) {
        case Doing::in_care:
            return finishCare(hospital, person);
        case Doing::working:
            // Its part is done; the device goes on.
            person.doing = Doing::at_post;
            return;
        case Doing::changing:
            return comeOutOfCabin(hospital, person);
        case Doing::resting:
            return finishRest(hospital, person);
        case Doing::cleaning:
            return cleanerFinishWork(hospital, person);
        case Doing::at_device:
            return patientStopWorkOnDevice(hospital, person);
        case Doing::in_hand:
            return leaveHand(hospital, person);
        case Doing::flying:
            return flyOn(hospital, person);
        case Doing::dying:
        case Doing::leaving:
            return gone(hospital, person);
        default:
            return;
    }
}

void letAct(Hospital& hospital, Person& person) {
    if (wake(hospital, person.id)) return;
    // The hold is emptied before its reason is acted on, so that a new one set by endLeap() or
    // slipInto() would stay. When wake() returns true, none of this happens.
    const Hold why = std::exchange(person.held, {}).why;
    if (why == Hold::portal) endLeap(hospital, person);
    if (why == Hold::haunting) slipInto(hospital, person);
}

}  // namespace hospital
