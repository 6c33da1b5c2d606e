/*
 * Passes gifts, upgrades, contribution records and key boxes between the player and the server.
 * Answers are unpacked and handed on at once by signal or toast. No list is stored, so a listener
 * must copy what it wants to keep after the signal. Key counts come from HospitalInfo and the
 * union's level from UnionMgr.
 */
#include "app/unions/union_gifts.h"

#include <algorithm>

#include "app/hospital_info.h"
#include "app/prices/paying.h"
#include "app/server_link.h"
#include "app/unions/union_mgr.h"
#include "app/views/answers.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

UnionGifts::UnionGifts() {
    using Self = UnionGifts;
    listening_ =
        ServerMessages::getInstance().listen(*this, {{"gongxian_gold_resp", &Self::onDonationGold},
                                                     {"union_upgrate_resp", &Self::onUnionUpgrade},
                                                     {"get_gongxian_history_resp", &Self::onDonationHistory},
                                                     {"get_gongxian_log_resp", &Self::onDonationLog},
                                                     {"get_union_key_reward_resp", &Self::onUnionKeyReward},
                                                     {"exchange_unionkey_resp", &Self::onExchangeUnionKey}});
}

// --- The next level

void UnionGifts::donate(int gems) {
    agreeTo({.gems = gems});
    sendOnce("gongxian_gold", {{"add_gold", std::to_string(gems)}});
}

// What the union has now comes in a message of its own.
void UnionGifts::onDonationGold(const Value& answer) {
    constexpr int too_few = -1, not_enough_gems = 631576;
    // The extra pair gives -1 a text that fits this request. donated is raised only after a
    // success.
    if (doneOrTold(answer["ret"], {{too_few, not_enough_gems}})) donated();
}

void UnionGifts::upgrade() {
    sendOnce("union_upgrate");
}

// So does the new level.
void UnionGifts::onUnionUpgrade(const Value& answer) {
    constexpr int has_reached = 631577;
    // Relies on the union's record still holding the old level when this answer comes: 4 there
    // makes the toast say 5.
    if (doneOrTold(answer["ret"]))
        toast(fillText(has_reached, UnionMgr::getInstance().getUnionInfo().level + 1));
}

void UnionGifts::askForGivers() {
    sendOnce("get_gongxian_history");
}

void UnionGifts::onDonationHistory(const Value& answer) {
    std::vector<Giver> all;
    const Value list = unserialize(answer["rt"]);
    for (const auto& [place, giver] : list)
        all.push_back({giver["name"].text(), giver["exp"].integer(), giver["gold"].integer()});
    givers(all);
}

// --- The player's contribution

void UnionGifts::askForLog() {
    sendOnce("get_gongxian_log");
}

void UnionGifts::onDonationLog(const Value& answer) {
    Log all;
    const Value lines = unserialize(answer["rt"]), weeks = unserialize(answer["ht"]);
    for (const auto& [place, line] : lines)
        all.lines.push_back({UnionGift{line["tp"].whole()}, line["num"].integer(), line["exp"].integer(),
                             line["add_time"].integer()});
    // Newest first. Being stable, the sort leaves lines of the same second in the order they were
    // sent.
    std::ranges::stable_sort(all.lines, std::greater(), &Line::time);
    // "its first second|points"
    for (const auto& [place, week] : weeks) {
        const std::string words = week.text();
        // In "1700|35" the bar is at 4, which gives 1700 and 35. Without a bar the position is
        // capped at the last character, so the second substr starts at the end of the text at most
        // and doesn't throw.
        const auto bar = std::min(words.find('|'), words.size() - 1);
        all.weeks.push_back({Value(words.substr(0, bar)).integer(), Value(words.substr(bar + 1)).integer()});
    }
    // Merely turns the sent order around. Unlike the lines, the weeks aren't sorted by time.
    std::ranges::reverse(all.weeks);
    log(all);
}

// --- Keys

void UnionGifts::collectKeys() {
    ServerLink::getInstance().send("get_union_key_reward");
}

void UnionGifts::onUnionKeyReward(const Value& answer) {
    const int key = answer["key_item"].whole();
    // Other numbers are dropped, so listeners can use the key as a box number.
    if (key >= 1 && key <= union_boxes) key_earned(key);
}

int UnionGifts::keysFor(int box) {
    // Boxes count from 1, the array from 0: box 3 reads index 2. For box 0 the index wraps to a
    // huge number and at() throws, which holds for canOpen and open too.
    return HospitalInfo::getInstance().getUnionKey().at(static_cast<std::size_t>(box) - 1);
}

void UnionGifts::open(int box) {
    // With too few keys nothing is sent and nothing is said.
    if (canOpen(box)) sendOnce("exchange_unionkey", {{"box", box}});
}

void UnionGifts::onExchangeUnionKey(const Value& answer) {
    if (doneOrTold(answer["ret"]))
        opened(answer["box"].whole(), answer["item"].whole(), answer["num"].whole());
}
