#include "ui/rooms/recent_runes.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/device.h"
#include "data/items.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/log.h"
#include "framework/serialize.h"
#include "framework/text.h"

namespace {

constexpr std::size_t most = 10;

std::string key() {
    return "rune_" + getDeviceID();
}

}  // namespace

std::vector<int> RecentRuneRecord::list() const {
    std::vector<int> runes;
    for (const Use& use : uses_) runes.push_back(use.rune);
    return runes;
}

void RecentRuneRecord::updateRuneUsed(int rune) {
    auto used = std::ranges::find(uses_, rune, &Use::rune);
    if (used == uses_.end()) used = uses_.insert(used, {rune, 0});
    ++used->num;
    // Of two that are used equally often, the one used last comes first.
    const auto place =
        std::find_if(uses_.begin(), used, [&](const Use& use) { return use.num <= used->num; });
    std::rotate(place, used, used + 1);
    if (uses_.size() > most) uses_.pop_back();
    saveRecord();
}

// It is stored as a list of runes, and a map that tells of each its place in the list and its uses. What the
// two don't agree on, or what is no rune, is dropped.
void RecentRuneRecord::loadRecord() {
    const Value record = unserialize(hexToString(engine::store().text(key())));
    int index = 0;
    for (const auto& [_, id] : record["list"]) {
        const Value& use = record["map"][id.number()];
        const int rune = id.whole(), num = use["num"].whole();
        if (use["index"].integer() == ++index && num > 0 && RuneRow::get(rune)) {
            uses_.push_back({rune, num});
        } else {
            logError("loadRecord droped:" + id.text());
        }
    }
    if (static_cast<int>(uses_.size()) < index) saveRecord();
}

void RecentRuneRecord::saveRecord() const {
    std::vector<Value> list;
    Value map = Value::table();
    for (const Use& use : uses_) {
        list.emplace_back(use.rune);
        map.set(use.rune, {{"index", list.size()}, {"num", use.num}});
    }
    const Value record = {{"list", Value::list(std::move(list))}, {"map", std::move(map)}};
    engine::store().setText(key(), stringToHex(serialize(record)));
}
