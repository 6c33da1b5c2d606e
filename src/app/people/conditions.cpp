/*
 * Gathers what the simulation has to know of the rest of the game, by asking one manager or record
 * after the other and writing the answers into hospital.conditions. Nothing of an earlier call
 * survives, so a value that is not set here falls back to its default. OnShow gets the filled
 * struct at the end.
 */
#include "app/people/conditions.h"

#include "app/advisor/on_the_way.h"
#include "app/app.h"
#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/research.h"
#include "app/records/house_rules.h"
#include "app/records/own_union.h"
#include "app/records/patient_limit.h"
#include "app/records/running_stage.h"
#include "app/things/belongings.h"
#include "app/vehicles/car_mgr.h"
#include "data/rooms.h"
#include "hospital/hospital.h"
#include "net/interfaces/tutorial.h"

void takeConditions(hospital::Hospital& hospital) {
    hospital::Conditions& now = hospital.conditions;
    // Some values are set under a condition: without the reset, the home patients of the own city
    // would still be there on a visit to another.
    now = {};
    now.own = app().isMyCity;
    now.editing = app().isModify;
    now.level = HospitalInfo::getInstance().getLevel();
    now.guided = interfaces::tutorialRuns();
    // As the server reckons it.
    now.tutorial = now.level < 2 && now.guided;

    // --- How the player runs it.
    const auto& control = app().record<HouseRules>();
    now.resetHp = control.hp_buffer;
    now.flow = control.speed_buffer;
    now.counted_flow = control.counted.at(app().server_time);
    now.links = control.everybodyStays();

    // --- Who comes.
    now.quota = app().record<PatientLimit>().left;
    if (now.own) now.home_patients = HospitalInfo::getInstance().getPatientIds();
    // Without a union, the level of a default one counts.
    now.union_level = ownUnion().value_or(OwnUnion()).level;
    // Before there is a desk, nobody would know where to go.
    now.patients_may_come = false;
    // One desk is enough, and a hospital without rooms takes nobody.
    for (const hospital::Room& room : hospital.rooms) now.patients_may_come |= room.type == desk_room;

    // --- What it has.
    const Comfort comfort = DeviceMgr::getInstance().comfort();
    now.plants = comfort.plants;
    now.heaters = comfort.air;
    now.research = Research::getInstance().getLines();
    now.opening = whatOpensSoon();
    now.buffs = Belongings::getInstance().effects();
    now.cars = CarMgr::getInstance().ready();

    // --- Contests.
    now.stage = app().record<RunningStage>().cur_step;

    // Last, so that whatever is added there finds the values above in place and is not overwritten
    // by them.
    OnShow::getInstance().asks(now);
}
