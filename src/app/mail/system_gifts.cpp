/*
 * Fetches the gifts that wait for the player and takes one on request. A list from the server
 * replaces gifts_ and is then announced through listed. The answer to a claim is read only for its
 * result, so what to show comes from taken_, and the list is asked for again afterwards.
 */
#include "app/mail/system_gifts.h"

#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/answers_cover.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int first_letter = 10101, thanks = 10102;

}  // namespace

void SystemGifts::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"get_system_reward_lst_resp", &SystemGifts::onSystemRewardList},
                {"get_system_reward_resp", &SystemGifts::onSystemReward}});
    ask();
}

void SystemGifts::ask() const {
    ServerLink::getInstance().send("get_system_reward_list");
}

void SystemGifts::take(const SystemGift& gift) {
    // The gift is remembered only if the request went out; otherwise the one still awaited stays
    // in taken_.
    if (trySendOnce("get_system_reward", {{"type", static_cast<int>(gift.receiver)}, {"r_type", gift.kind}}))
        taken_ = gift;
}

void SystemGifts::onSystemRewardList(const Value& answer) {
    gifts_.clear();
    // For everybody there is at most one gift, which may be missing; the player's own come as a
    // list.
    if (answer["r_server"].exists()) add(unserialize(answer["r_server"]), SystemGift::everybody);
    for (const auto& [place, gift] : unserialize(answer["r_user"])) add(gift, SystemGift::player);
    listed();
}

void SystemGifts::add(const Value& gift, SystemGift::Receiver receiver) {
    const int letter = gift["tips"].whole();
    // Numbers below the first letter get the thanks: 0 becomes 10102, while 10101 stays.
    gifts_.push_back({.receiver = receiver,
                      .letter = letter < first_letter ? thanks : letter,
                      .item = gift["item"].whole(),
                      .number = gift["num"].integer(),
                      .kind = gift["r_type"].text()});
}

// The list that comes then shows how things stand, also when it was refused.
void SystemGifts::onSystemReward(const Value& answer) {
    if (doneOrTold(answer["ret"])) RewardAnimate::getInstance().takeNamed({{taken_.item, taken_.number}});
    ask();
    coverUntilAnswered();
}
