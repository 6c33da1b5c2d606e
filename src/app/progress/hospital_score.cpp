/*
 * Keeps the hospital's prestige in step with what it is reckoned from. Once begin() has run,
 * changes to the record, staff, rooms and devices lead to hospitalGrade(), which builds a
 * Reputation from the current totals, not from the difference, and lets Goals know of a new score.
 * It does nothing unless OnShow says that the player's own hospital is there, so the opened signal
 * brings another try.
 */
#include "app/progress/hospital_score.h"

#include "app/devices/device_mgr.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/goals.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "data/device_types.h"
#include "data/goals.h"
#include "net/interfaces.h"
#include "net/interfaces/advisor.h"

namespace {

constexpr int a_feast = 100, more_cured = 907;

bool countsForScore(HospitalKey key) {
    using enum HospitalKey;
    // Keys outside this list, money for instance, only pass on changed().
    return key == level || key == honour || key == patients_cured || key == patients_died ||
           key == patients_unserved || key == patients_sent_away;
}

// The advisor is glad of every hundredth cure.
void celebrate(int cures) {
    auto* const advisor = Services::get<interfaces::Advisor>();
    if (advisor && cures && cures % a_feast == 0) advisor->add2Message(more_cured, a_feast);
}

}  // namespace

void HospitalScore::begin() {
    listening_.push_back(HospitalInfo::getInstance().onInfoChanged([this](HospitalKey key) {
        if (key == HospitalKey::patients_cured) celebrate(HospitalInfo::getInstance().getCuredPatients());
        if (countsForScore(key)) return hospitalGrade();
        changed();
    }));
    auto& staff = StaffRoster::getInstance();
    listening_.push_back(staff.getDoctorNumFunc([this](int) { hospitalGrade(); }));
    listening_.push_back(staff.changed.listen([this](const auto&) { hospitalGrade(); }));
    listening_.push_back(RoomMgr::getInstance().roomsChanged.listen([this] { hospitalGrade(); }));
    listening_.push_back(DeviceMgr::getInstance().changed.listen([this] { hospitalGrade(); }));
    // Changes that came while own() was false were passed over. One run makes up for them, since
    // everything is gathered anew.
    listening_.push_back(OnShow::getInstance().opened.listen([this] { hospitalGrade(); }));
}

void HospitalScore::hospitalGrade() {
    // During a visit, rooms and staff are somebody else's, and on the way home some are missing.
    if (!OnShow::getInstance().own()) return;
    auto& record = HospitalInfo::getInstance();
    Reputation hospital = {.level = record.getLevel(),
                           .cured = record.getCuredPatients(),
                           .died = record.getDeadPatients(),
                           .left = record.getLeavePatient(),
                           .sent_away = record.getExpelPatient()};
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms())
        hospital.room_levels.push_back(room->getRoomLevel());
    for (const auto& [id, device] : DeviceMgr::getInstance().getAllDevices())
        hospital.statues += device->getDeviceType() == statue_device;
    for (const auto& [id, member] : StaffRoster::getInstance().getMembers())
        hospital.staff.push_back({member.kind->id, member.star});
    // Honour is added once the rest is a whole number: 1234.9 and 50 make 1284.
    const int score = static_cast<int>(hospitalScore(hospital)) + record.getHonour();
    // Goals reads the prestige back when it measures its parts, so it must be called after
    // setPrestige(), and needn't be while the score stays the same.
    if (score != record.getPrestige()) {
        record.setPrestige(score);
        Goals::getInstance().hospitalScoreChanged();
    }
    changed();
}
