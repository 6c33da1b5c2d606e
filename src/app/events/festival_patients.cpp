/*
 * Brings festival patients into the player's own hospital during mid-autumn. A timer calls look,
 * which adds one if season, pause and daily limit allow it, while a listener tells the hospital's
 * conditions whether mooncakes are in play.
 */
#include "app/events/festival_patients.h"

#include "app/app.h"
#include "app/events/event_purse.h"
#include "app/events/seasons.h"
#include "app/life/on_show.h"
#include "data/patients.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "hospital/arrivals.h"

namespace {

// Newcomers learn the first steps.
bool mayCome(const hospital::Hospital& hospital) {
    const hospital::Conditions& now = hospital.conditions;
    // Those still inside count as well: with 3 counted today and 2 here, 5 must be below the
    // limit.
    int here = 0;
    for (const hospital::Person& person : hospital.people) here += person.model == festival_patient;
    return now.takesAnybody() && !now.guided &&
           EventPurse::getInstance().festivalPatientsToday() + here < festival_patients_a_day;
}

}  // namespace

void FestivalPatients::begin() {
    ticking_ = engine::scheduler().every(10, [this] { look(); });
    conditions_ = OnShow::getInstance().asks.listen([](hospital::Conditions& now) {
        now.moon_cakes = Seasons::getInstance().runs(Season::mid_autumn) &&
                         EventPurse::getInstance().festivalPatientsToday() < festival_patients_a_day;
    });
}

void FestivalPatients::look() {
    constexpr int seconds_between_two = 240;
    auto* const hospital = OnShow::getInstance().own();
    if (!hospital || !Seasons::getInstance().runs(Season::mid_autumn) ||
        app().server_time - last_ < seconds_between_two || !mayCome(*hospital))
        return;
    // The pause starts only when somebody was really added; otherwise the next tick tries again.
    if (addPatient(*hospital, {.model = festival_patient})) last_ = app().server_time;
}
