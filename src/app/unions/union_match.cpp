/*
 * Keeps what the server last told about the union race: the runners, the ranking with the own
 * place, the milestone rewards and the members' points. Each of these answers rewrites its part
 * and then raises its signal. The ask methods put up a cover until the answer comes, the refresh
 * methods don't. Claims show what was won and have UnionMgr adjust its count of waiting prizes; a
 * claim of milestones also fetches the reward list again.
 */
#include "app/unions/union_match.h"

#include <algorithm>

#include "app/server_link.h"
#include "app/unions/union_mgr.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "data/items.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

// Also while a claim is still being answered, when sendOnce would refuse.
void ask(const char* request) {
    ServerLink::getInstance().send(request);
    coverUntilAnswered();
}

// Places travel counted from 0.
std::optional<int> readPlace(const Value& place) {
    // A missing place has to stay apart from a 0, which is the first place and becomes 1.
    return place.exists() ? std::optional(place.whole() + 1) : std::nullopt;
}

std::vector<UnionMatch::Runner> readRunners(const Value& list) {
    std::vector<UnionMatch::Runner> runners;
    for (const auto& [number, entry] : list) {
        const Value& about = entry["union_info"];
        UnionMatch::Runner runner = {
            .union_id = about["union_id"].text(),
            .name = about["name"].text(),
            .badge = {about["icon"].whole(), about["icon_bg"].whole(), about["icon_color"].whole()},
            .medals = about["medal"].integer(),
            .place = entry["rank"].whole() + 1,
            .before = readPlace(about["pre_rank"])};
        // The cups count from 1 in the message and from 0 here: cups[0] takes rank_history[1].
        for (std::size_t place = 0; place < runner.cups.size(); ++place)
            runner.cups[place] = about["rank_history"][static_cast<int>(place) + 1].whole();
        runners.push_back(std::move(runner));
    }
    return runners;
}

// What a place wins stands for the first four, for the next two, and for those up to the tenth. The members
// divide it.
int shareOf(int place, const Value& prizes, int members) {
    // Places 1 to 4 are their own group, 5 and 6 share group 5, and 7 to 10 share group 6. Place 8
    // thus reads prizes[6], and place 11 gets group 0, which wins nothing.
    const int group = place <= 4 ? place : place <= 6 ? 5 : place <= 10 ? 6 : 0;
    // Keeps the division below from failing when no member is counted.
    members = std::max(1, members);
    // Rounds up: 100 among 30 members is 129 / 30, so 4 each, where plain division would give 3.
    return group ? (prizes[group].whole() + members - 1) / members : 0;
}

}  // namespace

bool UnionMatch::Runner::isOwn() const {
    // Compared at each call, so runners read earlier follow a change of union.
    return union_id == UnionMgr::getInstance().getUnionInfo().union_id;
}

int UnionMatch::Rewards::waiting() const {
    // Looks only at milestones on offer: with 1, 2 and 3 offered and 2 and 5 taken, two are
    // waiting. A record for a milestone that isn't offered doesn't lower the count.
    return static_cast<int>(
        std::ranges::count_if(offered, [this](const auto& offer) { return !taken.contains(offer.first); }));
}

UnionMatch::UnionMatch() {
    using Self = UnionMatch;
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"get_union_match_resp", &Self::onUnionMatch},
                                                     {"get_union_rank_resp", &Self::onUnionRank},
                                                     {"get_union_rank_reward_resp", &Self::onUnionRankReward},
                                                     {"get_union_reward_list_resp", &Self::onUnionRewardList},
                                                     {"get_union_reward_resp", &Self::onUnionReward},
                                                     {"get_union_member_log_resp", &Self::onUnionMemberLog}});
}

void UnionMatch::askForRace() {
    ask("get_union_match");
}

void UnionMatch::refreshRace() {
    ServerLink::getInstance().send("get_union_match");
}

void UnionMatch::onUnionMatch(const Value& answer) {
    runners_ = readRunners(unserialize(answer["rt"]));
    raced();
}

void UnionMatch::askForRanking() {
    ask("get_union_rank");
}

void UnionMatch::refreshRanking() {
    ServerLink::getInstance().send("get_union_rank");
}

void UnionMatch::onUnionRank(const Value& answer) {
    ranking_ = readRunners(unserialize(answer["rt"]));
    const Value own = unserialize(answer["my_rank"]);
    // Written as a whole, so gems falls back to its default and a union without a place doesn't
    // keep the share from an earlier answer.
    own_place_ = {.place = readPlace(own["my_rank"]), .is_claimed = own["reward"].whole() == 1};
    if (own_place_.place)
        own_place_.gems = shareOf(*own_place_.place, own["reward_list"], own["active_num"].whole());
    ranked();
}

void UnionMatch::claimPlace() {
    sendOnce("get_union_rank_reward");
}

void UnionMatch::onUnionRankReward(const Value& answer) {
    if (!doneOrTold(answer["ret"])) return;
    RewardAnimate::getInstance().showReward(gem_item, answer["hg"].integer());
    // Marked here because the ranking isn't asked for again after this claim. ranked then lets
    // views show the new state.
    own_place_.is_claimed = true;
    UnionMgr::getInstance().countPrizes(true, 0);
    ranked();
}

void UnionMatch::askForRewards() {
    ask("get_union_reward_list");
}

void UnionMatch::onUnionRewardList(const Value& answer) {
    const Value list = unserialize(answer["rt"]);
    // Emptied first, so milestones of an earlier race don't linger among the new ones.
    rewards_ = {};
    for (const auto& [milestone, choices] : list["reward_list"]) {
        const int one = choices[1].whole(), other = choices[2].whole();
        // A milestone is offered only if both of its prizes are in the table. Otherwise it is left
        // out, and waiting() doesn't count it either.
        if (RacePrizeRow::get(one) && RacePrizeRow::get(other))
            rewards_.offered[milestone.whole()] = {one, other};
    }
    for (const auto& [milestone, choice] : list["reward_record"])
        rewards_.taken[milestone.whole()] = choice.whole();
    // Raised before the count in UnionMgr is corrected, so a listener that needs the current
    // number should use waiting().
    rewarded();
    // Whoever has changed unions may have taken what this one wins now.
    auto& own = UnionMgr::getInstance();
    // Passes the difference between the union's record and this list: 3 in the record and 1 still
    // waiting gives 2. It is 0 when they agree.
    own.countPrizes(false, own.getUnionInfo().race.rewards_wait - rewards_.waiting());
}

void UnionMatch::claim(const std::map<int, int>& chosen) {
    Value wanted = Value::table();
    // The milestone is both the key and the pos inside: choice 1 for milestone 3 becomes an entry
    // 3 with pos 3 and index 1. All choices travel in one request.
    for (const auto& [milestone, choice] : chosen)
        wanted.set(milestone, {{"pos", milestone}, {"index", choice}});
    sendOnce("get_union_reward", {{"pos_list", serialize(wanted)}});
}

// Another race may have begun meanwhile, so the list is asked for anew, however it went.
void UnionMatch::onUnionReward(const Value& answer) {
    // The result isn't used to leave early, because the new list is needed after a refusal too.
    doneOrTold(answer["ret"]);
    const Value taken = unserialize(answer["reward_list"]);
    for (const auto& [place, won] : taken)
        RewardAnimate::getInstance().showReward(won["item"].whole(), won["num"].integer());
    // What was won is counted at once. Any difference that remains is evened out in
    // onUnionRewardList when the new list arrives.
    UnionMgr::getInstance().countPrizes(false, static_cast<int>(taken.size()));
    askForRewards();
}

void UnionMatch::askForMembers() {
    ask("get_union_member_log");
}

void UnionMatch::onUnionMemberLog(const Value& answer) {
    members_.clear();
    for (const auto& [place, member] : unserialize(answer["rt"]))
        members_.push_back({.name = member["p_name"].text(),
                            .level = member["lv"].whole(),
                            .quests = member["q_num"].whole(),
                            .most_quests = member["max_q_num"].whole(),
                            .points = member["add_score"].whole()});
    // Most points first. Members with equal points stay in the order the server sent them.
    std::ranges::stable_sort(members_, std::greater(), &MemberLine::points);
    counted();
}
