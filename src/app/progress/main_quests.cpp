/*
 * Keeps the one main quest that the server last told, words its task and claims its reward. An
 * info answer replaces quest, progress and state together. A claim is answered by a reward
 * message, which shows what was paid and asks for the info again; if the quest that comes next is
 * already done, it is claimed without the player. Listeners hear changed() when that chain stops,
 * and claimed() for each payment.
 */
#include "app/progress/main_quests.h"

#include <algorithm>
#include <utility>

#include "app/hospital_info.h"
#include "app/progress/achievements.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/progress.h"
#include "data/quests.h"
#include "data/rooms.h"
#include "net/server_messages.h"

namespace {

// What the laboratory calls it.
int researchFor(int room_type) {
    // The first row of the room type gives the name; the type has to be in the table, as the
    // result is read without a check.
    return std::ranges::find(ResearchRow::all(), room_type, &ResearchRow::room_type)->tech_name;
}

}  // namespace

void MainQuests::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_questsystem_info_resp", &MainQuests::onMainQuestInfo},
                {"get_questsystem_reward_resp", &MainQuests::onMainQuestReward}});
    ServerLink::getInstance().send("get_questsystem_info");
}

Tally MainQuests::tally() const {
    if (!quest_) return {};
    // Of a rate the server tells whole percents.
    const bool is_rate = QuestGoal{quest_->tp} == QuestGoal::cure_rate;
    // A progress of 85 percent becomes 8500, the scale on which a rate's number is compared.
    return {.now = is_rate ? 100 * progress_ : progress_, .needed = quest_->number, .is_rate = is_rate};
}

std::string MainQuests::task() const {
    if (!quest_) return "";
    switch (QuestGoal{quest_->tp}) {
        case QuestGoal::reach_level:
            return fillText(quest_->name, quest_->number);
        case QuestGoal::have_rooms:
            return fillText(quest_->name, getlang(RoomTypeRow::get(quest_->target)->name));
        case QuestGoal::reach_research:
            return fillText(quest_->name, getlang(researchFor(quest_->target)));
        case QuestGoal::cure_disease:
        case QuestGoal::cure_rate:
            return fillText(quest_->name, getlang(DiseaseRow::get(quest_->target)->name));
        default:
            return std::string(getlang(quest_->name));
    }
}

int MainQuests::way() const {
    return quest_ && !done_ ? quest_->direct_me : 0;
}

void MainQuests::claim() {
    // When no claim goes out there will be no answer to it, so listeners are told at once to show
    // how things stand.
    if (!tryClaim()) changed();
}

void MainQuests::lookedAtPatient() const {
    // Looks count only while the present quest asks for them and isn't done.
    if (quest_ && !done_ && QuestGoal{quest_->tp} == QuestGoal::look_at_patient)
        Achievements::getInstance().report(AchievementGoal::patients_looked_at);
}

bool MainQuests::tryClaim() {
    if (!quest_ || !done_) return false;
    // It may bring the next level, which would pay more.
    pays_ = quest_->pays(HospitalInfo::getInstance().getLevel());
    return trySendOnce("get_questsystem_reward", {{"qid", std::to_string(quest_->id)}});
}

void MainQuests::onMainQuestInfo(const Value& answer) {
    told_ = true;
    // An id without a row gives null; as told_ is set by now, isOver() then says that the line has
    // ended.
    quest_ = MainQuestRow::get(answer["qid"].whole());
    progress_ = answer["num"].whole();
    // The flag from the last claim is used up by the next check even if this quest isn't done, so
    // a later info answer can't claim by itself.
    done_ = answer["state"].boolean();
    // Nobody is asked for what they have done long ago: it is paid along with the one before.
    if (std::exchange(has_claimed_, false) && done_ && tryClaim()) return;
    changed();
}

void MainQuests::onMainQuestReward(const Value& answer) {
    has_claimed_ = answer["result"].boolean();
    // The next one, or how this one really stands.
    ServerLink::getInstance().send("get_questsystem_info");
    // After a refusal done_ stays as it was, until the info asked for above brings the real state.
    if (!doneOrTold(answer["result"])) return;
    if (quest_) {
        auto& rewards = RewardAnimate::getInstance();
        // One tap may pay several quests.
        const std::string done = task();
        // Shows the amount fixed in tryClaim(), since the level may have risen between claim and
        // answer.
        rewards.showReward(quest_->reward, pays_, done);
        rewards.showReward(quest_->reward_equip ? quest_->reward_equip : quest_->reward_rune, 1, done);
    }
    done_ = false;
    claimed();
}
