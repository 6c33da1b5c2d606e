/*
 * Reckons the hospital's score anew whenever something it rests on changes. initHospitalInfoFunc()
 * ties the record, staff, rooms and devices to hospitalGrade(), which gathers all figures afresh,
 * lets hospitalScore() weigh them and stores the result as prestige. Changes that leave the score
 * alone still end in changed(), because listeners may show the figures themselves.
 */
#include "app/progress/hospital_info_statistics.h"

#include "app/app.h"
#include "app/dataModel/hospital_info.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/devices/device_mgr.h"
#include "app/progress/stage_target.h"
#include "app/rooms/constructs_mgr.h"
#include "data/device_types.h"
#include "data/goals.h"
#include "net/interfaces.h"
#include "net/interfaces/message_mgr.h"

namespace {

constexpr int a_feast = 100, more_cured = 907;

bool countsForScore(HospitalKey key) {
    using enum HospitalKey;
    // Prestige is not among these keys, so storing it in hospitalGrade() can't start another
    // reckoning from here.
    return key == level || key == honour || key == patients_cured || key == patients_died ||
           key == patients_unserved || key == patients_sent_away;
}

// The advisor is glad of every hundredth cure.
void celebrate(int cures) {
    auto* const advisor = EventDelegate::get<interfaces::MessageMgr>();
    // Zero is divisible by a hundred too, hence the separate test; 200 cures are celebrated, 201
    // are not.
    if (advisor && cures && cures % a_feast == 0) advisor->add2Message(more_cured, a_feast);
}

}  // namespace

void HospitalInfoStatistics::initHospitalInfoFunc() {
    listening_.push_back(HospitalInfo::getInstance().GetHospitalInfoFunc([this](HospitalKey key) {
        if (key == HospitalKey::patients_cured) celebrate(HospitalInfo::getInstance().GetPatientSuccNum());
        // hospitalGrade() fires changed() itself, so returning here keeps listeners from being
        // called twice.
        if (countsForScore(key)) return hospitalGrade();
        changed();
    }));
    auto& staff = ModelPlayerMemberInfo::getInstance();
    listening_.push_back(staff.GetDoctorNumFunc([this](int) { hospitalGrade(); }));
    listening_.push_back(staff.risen.listen([this](const auto&) { hospitalGrade(); }));
    listening_.push_back(ConstructsMgr::getInstance().roomsChanged.listen([this] { hospitalGrade(); }));
    listening_.push_back(DeviceMgr::getInstance().changed.listen([this] { hospitalGrade(); }));
}

void HospitalInfoStatistics::hospitalGrade() {
    // During a visit, rooms and staff are somebody else's.
    if (!app().isMyCity) return;
    auto& record = HospitalInfo::getInstance();
    Reputation hospital = {.level = record.GetLevel(),
                           .cured = record.GetPatientSuccNum(),
                           .died = record.GetPatientDeadNum(),
                           .left = record.GetLeavePatient(),
                           .sent_away = record.GetExpelPatient()};
    for (const auto& [id, room] : ConstructsMgr::getInstance().GetAllOfficeObject())
        hospital.room_levels.push_back(room->GetRoomLevel());
    // Each comparison adds 1 or 0, so three statues among ten devices give 3.
    for (const auto& [id, device] : DeviceMgr::getInstance().GetAllDevice())
        hospital.statues += device->GetDeviceType() == statue_device;
    for (const auto& [id, member] : ModelPlayerMemberInfo::getInstance().getMembers())
        hospital.staff.push_back({member.kind->id, member.star});
    const int score = static_cast<int>(hospitalScore(hospital)) + record.GetExrWW();
    // An equal score is neither stored nor reported to StageTarget.
    if (score != record.GetPrestige()) {
        record.SetPrestige(score);
        StageTarget::getInstance().HospitalScoreChanged();
    }
    changed();
}
