/*
 * Tells how many of an item the player has by asking whoever counts it: the hospital's record, the
 * stock kept here, or the GearBag for equipment. The server's messages fill the stock, and a
 * change in stock or record fires changed, after which listeners ask again. begin has to run
 * first, since it subscribes to the messages and requests the first numbers.
 */
#include "app/things/belongings.h"

#include "app/hospital_info.h"
#include "app/server_link.h"
#include "app/staff/gear_bag.h"
#include "data/items.h"
#include "data/possessions.h"
#include "framework/serialize.h"
#include "net/interfaces.h"
#include "net/server_messages.h"

namespace {

// What the hospital's record counts, in the order in which the bag shows it. The boxes of the stages follow.
struct Kind {
    // Both ends belong to the range: 60011 to 60015 are five books, and a single item has the same
    // number twice.
    int first, last;
    PackType type;
};
constexpr Kind kinds[] = {
    {purple_card, purple_card, PackType::car}, {yellow_card, yellow_card, PackType::car},
    {blue_card, blue_card, PackType::car},     {revive_card, revive_card, PackType::revive_card},
    {60011, 60015, PackType::experience_book}, {60016, 60018, PackType::speed_up_book},
    {60019, 60019, PackType::christmas_box},   {60060, 60060, PackType::car_box},
};

}  // namespace

// Listeners are in place before the requests go out, so no answer can arrive unheard. Each call
// adds its registrations to those already held.
void Belongings::begin() {
    listening_.push_back(Services::registerInterface<interfaces::Belongings>(*this));
    listening_.push_back(ServerMessages::getInstance().listen(
        *this, {{"get_item_stock_resp", &Belongings::onItemStock},
                {"get_item_stock_once_resp", &Belongings::onItemStockOnce},
                {"get_rune_list_resp", &Belongings::onRuneList},
                {"rune_create_resp", &Belongings::onRuneCreate},
                {"get_item_consume_resp", &Belongings::onItemConsume}}));
    listenToTrade();
    watchRecord();
    GearBag::getInstance().listen();
    auto& server = ServerLink::getInstance();
    server.send("get_item_stock");
    server.send("get_bag_list");
    askForBoosters();
}

// Cards, books and boxes are counted there.
void Belongings::watchRecord() {
    const auto watch = [this](HospitalKey key) {
        listening_.push_back(
            HospitalInfo::getInstance().listen(key, [this](std::int64_t, int) { changed(); }));
    };
    for (const auto& [first, last, type] : kinds) {
        // An item added to kinds needs a counter in the hospital's record, because the result of
        // countOf is dereferenced here.
        for (int item = first; item <= last; ++item) watch(*countOf(item));
    }
    // One key serves the boxes of all stages, so it is watched once, outside the loop.
    watch(HospitalKey::boxes);
}

int Belongings::inStock(int item) const {
    const auto found = stock_.find(item);
    return found == stock_.end() ? 0 : found->second;
}

// The record is asked first, then the stage boxes, and the stock is left for the rest. A box
// number of 0 means that the item is no stage box.
std::int64_t Belongings::owned(int item) const {
    if (const auto count = countOf(item)) return HospitalInfo::getInstance().held(*count);
    if (const int box = stageBoxNumber(item)) return HospitalInfo::getInstance().getBoxes(keyOfStageBox(box));
    return inStock(item);
}

std::vector<BagItem> Belongings::inBag(List list) const {
    std::vector<BagItem> items;
    const auto add = [&](int item, PackType type, const std::string& db_id = "") {
        if (const auto number = static_cast<int>(owned(item)); number > 0)
            items.push_back({std::to_string(item), item, number, type, db_id});
    };
    // Everything passes both this test and the one for equipment below, so goods come first and
    // equipment after them.
    if (list != List::equipment) {
        for (const auto& [first, last, type] : kinds) {
            for (int item = first; item <= last; ++item) add(item, type, std::to_string(item));
        }
        for (int box = 1; box <= last_box; ++box)
            add(stageBox(box), PackType::box, std::to_string(keyOfStageBox(box)));
        for (const auto& [item, number] : stock_) {
            // The stock may hold other items too; of these the bag shows boosters and handcuffs.
            if (RuneRow::get(item) || item == handcuffs) add(item, PackType::other);
        }
    }
    if (list != List::goods) {
        // Each piece gets a cell of its own with the number 1, even when two are of the same
        // model.
        for (const GearPiece* const piece : GearBag::getInstance().pieces())
            items.push_back({piece->id, piece->model->id, 1, PackType::equip, ""});
    }
    return items;
}

// --- What the server says

void Belongings::onItemStock(const Value& message) {
    // Emptied first, so that an item missing from the new list counts as 0.
    stock_.clear();
    for (const auto& [item, number] : unserialize(message["rs"])) stock_[item.whole()] = number.whole();
    changed();
}

void Belongings::onItemStockOnce(const Value& message) {
    // The message carries the new total, not a difference.
    stock_[message["item"].whole()] = message["num"].whole();
    changed();
}

// --- Equipment

int Belongings::getGearBonus(const std::string& piece, int attribute) {
    // RosterMember can take this function or getGearAttribute by pointer, so the two must keep the
    // same signature.
    return GearBag::getInstance().getGearBonus(piece, attribute);
}

int Belongings::getGearAttribute(const std::string& piece, int attribute) {
    return GearBag::getInstance().getGearAttribute(piece, attribute);
}

void Belongings::setBagList(const Value& bag) {
    GearBag::getInstance().setBagList(bag);
}
