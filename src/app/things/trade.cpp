// What the player sells, opens and uses up.
#include <string>
#include <utility>

#include "app/dataModel/gear_bag.h"
#include "app/placing/warehouse.h"
#include "app/things/tool_mgr.h"
#include "app/views/answers.h"
#include "app/views/reward_animate.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "data/items.h"
#include "data/lang.h"
#include "framework/serialize.h"
#include "net/protoagent.h"

namespace {

constexpr int is_in_storage = 609496;

}  // namespace

void ToolMgr::listenToTrade() {
    listening_.push_back(protoagent::getInstance().listen(
        *this, {{"sell_bag_item_resp", &ToolMgr::sell_bag_item_resp},
                {"response_batch_sell", &ToolMgr::response_batch_sell},
                {"use_carbox_resp", &ToolMgr::use_carbox_resp},
                {"use_box_resp", &ToolMgr::use_box_resp},
                {"use_revive_card_resp", &ToolMgr::use_revive_card_resp},
                {"gold_convert_money_resp", &ToolMgr::gold_convert_money_resp}}));
}

// --- Selling

int ToolMgr::sellValue(int model) {
    // Those fetch gems.
    constexpr int for_handcuffs = 100;
    if (model == handcuffs) return for_handcuffs;
    if (const auto* const piece = vexa_table_equip::get_data(model)) return piece->sell;
    if (const auto* const rune = vexa_table_rune::get_data(model)) return rune->sell;
    const auto* const item = vexa_table_item::get_data(model);
    return item ? item->sell : 0;
}

void ToolMgr::sell(const BagItem& item, int number) {
    sendOnce("sell_bag_item", {{"item", item.id},
                               {"tp", std::to_string(static_cast<int>(item.type))},
                               {"equip", std::to_string(item.model)},
                               {"num", number}});
}

void ToolMgr::sell_bag_item_resp(const Value& message) {
    constexpr int sold = 631407;
    if (!doneOrTold(message["result"])) return;
    const int model = message["equip"].whole(), number = message["num"].whole();
    if (model != handcuffs) toast(fillText(sold, number, number * sellValue(model)));
    if (message["tp"].whole() == static_cast<int>(PackType::equip))
        GearBag::getInstance().lose(message["item"].text());
    changed();
}

void ToolMgr::sellBelow(int grade) {
    std::vector<Value> pieces;
    for (const GearPiece* const piece : GearBag::getInstance().pieces()) {
        if (piece->model->grade < grade) pieces.push_back(piece->id);
    }
    sendOnce("batch_sell", {{"items", serialize(Value::list(std::move(pieces)))}});
}

void ToolMgr::response_batch_sell(const Value& message) {
    constexpr int sold = 610122, nothing_to_sell = 610123;
    const int income = message["income"].whole();
    if (income > 0) {
        toast(fillText(sold, message["sold"].whole(), income));
    } else {
        toast(nothing_to_sell);
    }
    changed();
}

void ToolMgr::buyMoney(int pack) {
    sendOnce("gold_convert_money", {{"num", std::to_string(pack)}});
}

void ToolMgr::gold_convert_money_resp(const Value& message) {
    constexpr int was_refused = 502710;
    if (!message["result"].boolean()) return toast(was_refused);
    RewardAnimate::getInstance().play_reward_ani(money_item, message["num"].integer());
}

// --- Boxes and cards: what is in them comes with the server's records.

void ToolMgr::open(const BagItem& item) {
    constexpr int balance_car = 435, storage_is_full = 609497;
    switch (item.type) {
        case PackType::chrismasbox:
            // It has no answer: what was in it says enough.
            return sendOnce("use_christmas_giftbox");
        case PackType::box:
            return sendOnce("use_box", {{"box_id", item.db_id}});
        case PackType::revivecard:
            return sendOnce("use_revive_card");
        case PackType::carBox:
            if (!warehouse::getInstance().hasSpaceForDevice(balance_car)) return toast(storage_is_full);
            return sendOnce("use_carbox");
        default:
            return;
    }
}

void ToolMgr::use_carbox_resp(const Value& message) {
    if (doneOrTold(message["ret"])) toast(is_in_storage);
    changed();
}

void ToolMgr::use_box_resp(const Value& message) {
    doneOrTold(message["ret"]);
    changed();
}

void ToolMgr::use_revive_card_resp(const Value& message) {
    constexpr int has_enough = 632795, gained = 632787;
    const int result = message["ret"].whole();
    toast(result == -1 ? did_not_work : result == -2 ? has_enough : gained + result);
    changed();
}
