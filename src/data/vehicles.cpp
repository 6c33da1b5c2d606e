/*
 * Answers what the dealer offers, what a car costs, what a cured passenger leaves and how long a
 * car rests. The tip is worked out anew from the patient's treatment, fee by fee, and then scaled
 * by the car's own rate.
 */
#include "data/vehicles.h"

#include "data/care_rules.h"

namespace {

constexpr int gifts[] = {1011, 1101};

// What the rooms earn with this kind of patient.
long long treatmentOf(int patient_kind) {
    static const EmployeeRow anybody{};
    const auto* const patient = PatientRow::get(patient_kind);
    long long money = 0;
    // A kind without a row ends the loop at once, and the sum stays 0.
    for (int step = 1; patient && step <= treatment_step; ++step)
        money += fee({.room_type = getTargetRoom(patient->disease, step), .disease = patient->disease},
                     {anybody}, false);
    return money;
}

}  // namespace

bool isForSale(const VehicleRow& car) {
    return car.id != gifts[0] && car.id != gifts[1];
}

std::vector<CarModel> carModels() {
    std::vector<CarModel> models;
    for (const VehicleRow& car : VehicleRow::all()) {
        if (!isForSale(car)) continue;
        // Looks at the last model only, so the cars of one model must follow each other in the
        // table. 1023 belongs to model 102.
        if (models.empty() || models.back().id != car.id / 10) models.push_back({car.id / 10, 0});
        ++models.back().colours;
    }
    return models;
}

Price priceOf(const VehicleRow& car, int discount) {
    return priceIn(car.item_type, car.need_num, discount);
}

long long tipOf(const VehicleRow& car, int patient_kind) {
    return (Rate(150) * Rate(car.attr_money)).up(treatmentOf(patient_kind));
}

int restAfter(const VehicleRow& car, Ride ride, bool quicker) {
    // Whole seconds: 45 halved are 22.
    return (ride == Ride::cured ? car.cd_cured : car.cd_failed) / (quicker ? 2 : 1);
}
