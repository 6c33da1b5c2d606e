/*
 * Follows the one quest that the server has set. InitListener() asks for it, the answer fills
 * quest, count and state together, and claim() asks for the reward once the quest is done. Each
 * answer to a claim leads to a new request for the quest, so the server's view replaces what is
 * held here.
 */
#include "app/progress/system_quest.h"

#include "app/dataModel/hospital_info.h"
#include "app/net_sock.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "data/quests.h"
#include "net/protoagent.h"

namespace {

// What this one asks for opens only at a later level.
constexpr int early_quest = 59031, its_way_opens_at = 8;

}  // namespace

void system_quest::InitListener() {
    listening_ = protoagent::getInstance().listen(
        *this, {{"get_questsystem_info_resp", &system_quest::get_questsystem_info_resp},
                {"get_questsystem_reward_resp", &system_quest::get_questsystem_reward_resp}});
    net_sock::getInstance().send("get_questsystem_info");
}

Tally system_quest::tally() const {
    if (!quest_) return {};
    // Of a rate the server tells whole percents.
    const bool is_rate = QuestGoal{quest_->tp} == QuestGoal::cure_rate;
    // A told rate of 45 becomes 4500, to be measured against the quest's number in hundredths of a
    // percent.
    return {.now = is_rate ? 100 * progress_ : progress_, .needed = quest_->number, .is_rate = is_rate};
}

int system_quest::way() const {
    if (!quest_ || done_) return 0;
    // For this quest level 7 still gives 0, and level 8 gives its usual way.
    const bool too_early =
        quest_->id == early_quest && HospitalInfo::getInstance().GetLevel() < its_way_opens_at;
    return too_early ? 0 : quest_->direct_me;
}

void system_quest::claim() {
    if (!quest_ || !done_) return;
    sendOnce("get_questsystem_reward", {{"qid", std::to_string(quest_->id)}});
}

void system_quest::get_questsystem_info_resp(const Value& answer) {
    told_ = true;
    // An id without a row gives null, and together with told_ that means the quests are over.
    quest_ = vexa_table_questsystem::get_data(answer["qid"].whole());
    progress_ = answer["num"].whole();
    done_ = answer["state"].boolean();
    changed();
}

void system_quest::get_questsystem_reward_resp(const Value& answer) {
    // The next one, or how this one really stands.
    net_sock::getInstance().send("get_questsystem_info");
    if (!doneOrTold(answer["result"])) return;
    if (quest_) {
        auto& rewards = RewardAnimate::getInstance();
        // quest_ is still the one that was paid for, as the request above is answered only later.
        rewards.play_reward_ani(quest_->reward, quest_->num);
        rewards.play_reward_ani(quest_->reward_equip ? quest_->reward_equip : quest_->reward_rune, 1);
    }
    // Keeps claim() from asking a second time before the next quest is told.
    done_ = false;
    claimed();
}
