// What the player sells, opens and uses up.
#include <string>
#include <utility>

#include "app/placing/warehouse.h"
#include "app/staff/gear_bag.h"
#include "app/things/belongings.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/device_types.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/possessions.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int is_in_storage = 609496;

}  // namespace

// Adds to listening_ instead of replacing it, so registrations already held there stay alive.
void Belongings::listenToTrade() {
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"sell_bag_item_resp", &Belongings::onSellBagItem},
                {"response_batch_sell", &Belongings::onBatchSell},
                {"use_carbox_resp", &Belongings::onUseCarBox},
                {"use_box_resp", &Belongings::onUseBox},
                {"use_revive_card_resp", &Belongings::onUseReviveCard},
                {"gold_convert_money_resp", &Belongings::onGoldConvertMoney}}));
}

// --- Selling

int Belongings::sellValue(int model) {
    // The handcuffs have a fixed price. After them the first table that knows the model decides:
    // gear, then runes, then items. A model found in none is worth 0.
    if (model == handcuffs) return handcuffs_worth;
    if (const auto* const piece = GearRow::get(model)) return piece->sell;
    if (const auto* const rune = RuneRow::get(model)) return rune->sell;
    const auto* const item = ItemRow::get(model);
    return item ? item->sell : 0;
}

// Nothing leaves the bag here. The answer brings type, model and number back, so onSellBagItem
// needs no memory of what was asked.
void Belongings::sell(const BagItem& item, int number) {
    sendOnce("sell_bag_item", {{"item", item.id},
                               {"tp", std::to_string(static_cast<int>(item.type))},
                               {"equip", std::to_string(item.model)},
                               {"num", number}});
}

void Belongings::onSellBagItem(const Value& message) {
    constexpr int sold = 631407;
    // A refusal ends here: no gear is lost and changed() isn't called.
    if (!doneOrTold(message["result"])) return;
    const int model = message["equip"].whole(), number = message["num"].whole();
    // Widened to 64 bits before the multiplication, since 50000 pieces at 50000 each make 2.5
    // billion, more than an int holds. Handcuffs are sold without a toast.
    if (model != handcuffs) toast(fillText(sold, number, std::int64_t{number} * sellValue(model)));
    // Gear is also held in the GearBag under its own id, so a sold piece has to be dropped there
    // too.
    if (message["tp"].whole() == static_cast<int>(PackType::equip))
        GearBag::getInstance().lose(message["item"].text());
    changed();
}

// The grade itself is spared: sellBelow(3) takes grade 2 and leaves grade 3. Pieces are picked in
// the order of the bag until the limit is reached. An empty list is sent as well, and the answer
// then decides what the player is told.
void Belongings::sellBelow(int grade) {
    // The server believes no endless list. Whoever has more sells again.
    constexpr std::size_t most_at_once = 1000;
    std::vector<Value> pieces;
    for (const GearPiece* const piece : GearBag::getInstance().pieces()) {
        if (piece->model->grade < grade && pieces.size() < most_at_once) pieces.push_back(piece->id);
    }
    sendOnce("batch_sell", {{"items", serialize(Value::list(std::move(pieces)))}});
}

void Belongings::onBatchSell(const Value& message) {
    constexpr int sold = 610122, nothing_to_sell = 610123;
    // The income alone picks the toast, not the number sold. changed() follows in both cases.
    const int income = message["income"].whole();
    if (income > 0) {
        toast(fillText(sold, message["sold"].whole(), income));
    } else {
        toast(nothing_to_sell);
    }
    changed();
}

void Belongings::buyMoney(int pack) {
    sendOnce("gold_convert_money", {{"num", std::to_string(pack)}});
}

void Belongings::onGoldConvertMoney(const Value& message) {
    constexpr int was_refused = 502710;
    if (!message["result"].boolean()) return toast(was_refused);
    // The num of the request names a pack, while the num of the answer is the amount of money to
    // show.
    RewardAnimate::getInstance().showReward(money_item, message["num"].integer());
}

// --- Boxes and cards: what is in them comes with the server's records.

void Belongings::open(const BagItem& item) {
    constexpr int storage_is_full = 609497;
    // Each case leaves the method by itself, and a type without a case does nothing. The effects
    // of opening are handled when an answer arrives.
    switch (item.type) {
        case PackType::christmas_box:
            // It has no answer: what was in it says enough.
            return sendOnce("use_christmas_giftbox");
        case PackType::box:
            return sendOnce("use_box", {{"box_id", item.db_id}});
        case PackType::revive_card:
            return sendOnce("use_revive_card");
        case PackType::car_box:
            // Checked before sending, so with a full storage the box isn't used up and the player
            // learns why.
            if (!Warehouse::getInstance().hasSpaceForDevice(balance_car_device))
                return toast(storage_is_full);
            return sendOnce("use_carbox");
        default:
            return;
    }
}

void Belongings::onUseCarBox(const Value& message) {
    if (doneOrTold(message["ret"])) toast(is_in_storage);
    changed();
}

void Belongings::onUseBox(const Value& message) {
    // Called only for what it tells the player on a refusal. A success needs no words here.
    doneOrTold(message["ret"]);
    changed();
}

void Belongings::onUseReviveCard(const Value& message) {
    constexpr int has_enough = 632795, gained = 632787;
    const int result = message["ret"].whole();
    // Apart from the two refusals, the result is an offset from the first text: 2 shows text
    // 632789. A new result therefore needs a text at the matching number.
    toast(result == -1 ? did_not_work : result == -2 ? has_enough : gained + result);
    changed();
}
