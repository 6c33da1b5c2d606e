#include "app/progress/offline_rewards.h"

#include <string>

#include "app/app.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/net_sock.h"
#include "app/progress/disease_record.h"
#include "app/rooms/constructs_mgr.h"
#include "app/views/answers.h"
#include "app/views/paying.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "framework/serialize.h"
#include "net/protoagent.h"

namespace {

// As use_gem counts what gems are for.
constexpr int doubling = 6;

UnattendedHospital ownHospital() {
    UnattendedHospital hospital;
    for (const auto& [id, room] : ConstructsMgr::getInstance().GetAllOfficeObject())
        hospital.addRoom(room->GetOfficeType(), room->GetRoomLevel());
    for (const auto& [id, member] : ModelPlayerMemberInfo::getInstance().getMembers())
        hospital.professions.insert(member.kind->tp);
    const auto& record = DiseaseRecord::getInstance();
    for (const auto& [disease, count] : record.diseases())
        hospital.cure_rates[disease] = record.cureRate(disease) / 100;
    return hospital;
}

}  // namespace

void OfflineRewards::initEvent() {
    listening_ = protoagent::getInstance().listen(
        *this, {{"offline_resp", &OfflineRewards::offline_resp},
                {"offline_reward_resp", &OfflineRewards::offline_reward_resp}});
    net_sock::getInstance().send("offline");
}

void OfflineRewards::offline_resp(const Value& message) {
    absence_ = {Value(app().player_id).integer(), message["time"].integer(), message["level"].whole(),
                message["left"].whole()};
    if (message["rt"].exists()) {
        earnings_ = Earnings::of(unserialize(message["rt"]));
        doubled_ = message["gem"].boolean();
    } else {
        earnings_ = earnedDuring(absence_, ownHospital());
        doubled_ = false;
        net_sock::getInstance().send("offline_settle", {{"rt", earnings_.record()}});
    }
    arrived();
}

void OfflineRewards::makeDouble() {
    // Others pay in the same way, and hear the same answer.
    paying_ = protoagent::getInstance().listen(*this, {{"use_gem_resp", &OfflineRewards::use_gem_resp}});
    sendOnce("use_gem", {{"tp", doubling}, {"num", std::to_string(doublingPrice())}});
}

void OfflineRewards::use_gem_resp(const Value& answer) {
    if (answer["tp"].whole() != doubling) return;
    paying_.end();
    if (!isDone(answer["rs"])) {
        // The gems may have gone elsewhere meanwhile: a box says how many are missing.
        if (hasGems(doublingPrice())) toast(did_not_work);
        return;
    }
    doubled_ = true;
    doubled();
}

void OfflineRewards::take() {
    sendOnce("offline_reward");
}

void OfflineRewards::offline_reward_resp(const Value& answer) {
    doneOrTold(answer["ret"]) ? taken() : refused();
}
