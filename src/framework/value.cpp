/*
 * Builds, reads and changes the values that travel between game and server. A table is one vector
 * of entries, sorted by key and without doubles; both lookups and set search it by halves and
 * depend on that order. table establishes the order for a whole batch, set keeps it entry by
 * entry, and list and add go through these two. Reading never fails: a key that isn't there, or a
 * value that is no table, leads to one shared empty value.
 */
#include "framework/value.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "framework/text.h"

namespace {

// The lookups return references, so what stands for a missing entry must outlive the call. Looking
// further into it comes back here, which is why chains of any depth work.
const Value& nothing() {
    static const Value value;
    return value;
}

// Lets size, begin and the lookups treat a value that is no table as an empty one.
const std::vector<Value::Entry>& noEntries() {
    static const std::vector<Value::Entry> entries;
    return entries;
}

// NaN is neither before, after nor equal to any number, so it would upset the sorting and could
// never be found again.
bool canBeKey(const Value& value) {
    return value.exists() && !value.isTable() &&
           !(value.kind() == Value::Kind::number && std::isnan(value.number()));
}

// The order of a table's entries.
bool isBefore(const Value& one, const Value& other) {
    // The kind decides first, in the order of the enum: booleans, then numbers, then texts. The
    // comparisons below therefore meet only keys of one kind.
    if (one.kind() != other.kind()) return one.kind() < other.kind();
    if (one.kind() == Value::Kind::number) return one.number() < other.number();
    if (one.kind() == Value::Kind::text) return one.bytes() < other.bytes();
    return one.boolean() < other.boolean();
}

bool isEntryBefore(const Value::Entry& one, const Value::Entry& other) {
    return isBefore(one.key, other.key);
}

}  // namespace

Value::Value(std::initializer_list<Entry> entries) : Value(table(entries)) {}

Value Value::table(std::vector<Entry> entries) {
    // This has to come before the sorting, which needs keys that can be compared. An entry that
    // holds nothing goes here already, so it doesn't displace an earlier one with the same key.
    std::erase_if(entries, [](const Entry& entry) { return !entry.value.exists() || !canBeKey(entry.key); });
    // What our own writer wrote is in order already.
    const auto not_after = [](const Entry& one, const Entry& next) { return !isEntryBefore(one, next); };
    // Equal neighbours count as out of order too, so doubles are also found here. If every key is
    // greater than the one before, the entries are taken as they are.
    if (std::adjacent_find(entries.begin(), entries.end(), not_after) != entries.end()) {
        // Stable, so equal keys keep the order in which they were given and the later one ends up
        // behind. Of {"a", 1} and {"a", 2}, the second then overwrites the first below.
        std::stable_sort(entries.begin(), entries.end(), isEntryBefore);
        std::vector<Entry> last_of_each;
        for (auto& entry : entries) {
            if (!last_of_each.empty() && last_of_each.back().key == entry.key) {
                last_of_each.back() = std::move(entry);
            } else {
                last_of_each.push_back(std::move(entry));
            }
        }
        entries = std::move(last_of_each);
    }
    Value value;
    value.data_ = std::move(entries);
    return value;
}

Value Value::list(std::vector<Value> values) {
    std::vector<Entry> entries;
    entries.reserve(values.size());
    // The size is read before the entry is added, so the first key is 1. A value that holds
    // nothing is dropped by table but has used up its number: 5, nothing, 7 gives the keys 1 and
    // 3.
    for (auto& value : values) entries.push_back({entries.size() + 1, std::move(value)});
    return table(std::move(entries));
}

std::optional<double> Value::optionalNumber() const {
    if (const auto* number = std::get_if<double>(&data_)) return *number;
    if (const auto* text = std::get_if<std::string>(&data_)) return toNumber(*text);
    return std::nullopt;
}

std::optional<std::int64_t> Value::optionalInteger() const {
    // This is 2 to the power of 63, which a double holds exactly. It is itself one too many for
    // the integer, so the upper end is excluded and the lower one is not.
    constexpr double limit = 9223372036854775808.0;
    const auto number = optionalNumber();
    // Written as a negation so that NaN, for which both comparisons are false, is refused as well.
    // The cast below cuts towards zero: -2.7 becomes -2.
    if (!number || !(*number >= -limit && *number < limit)) return std::nullopt;
    return static_cast<std::int64_t>(*number);
}

int Value::whole() const {
    const std::int64_t number = integer();
    // 3000000000 is too big for an int and gives 0, not a wrapped negative number.
    return std::in_range<int>(number) ? static_cast<int>(number) : 0;
}

bool Value::boolean() const {
    const auto* boolean = std::get_if<bool>(&data_);
    return boolean && *boolean;
}

std::string Value::text() const {
    switch (kind()) {
        case Kind::boolean:
            return boolean() ? "true" : "false";
        case Kind::number:
            return numberText(number());
        case Kind::text:
            return std::get<std::string>(data_);
        default:
            return {};
    }
}

// The view points into this value and is good only until the value is changed or destroyed.
std::string_view Value::bytes() const {
    const auto* text = std::get_if<std::string>(&data_);
    return text ? std::string_view(*text) : std::string_view();
}

const Value& Value::operator[](std::string_view key) const {
    const auto& all = entries();
    // Booleans and numbers are skipped by their kind, so what is found is a text or the end. They
    // have no bytes of their own to compare.
    const auto found = std::partition_point(all.begin(), all.end(), [key](const Entry& entry) {
        return entry.key.kind() < Kind::text || entry.key.bytes() < key;
    });
    return found != all.end() && found->key.bytes() == key ? found->value : nothing();
}

const Value& Value::operator[](double key) const {
    const auto& all = entries();
    const auto holds = [key](const Entry& entry) {
        const auto* number = std::get_if<double>(&entry.key.data_);
        return number && *number == key;
    };
    // In a list, an entry stands where its key says.
    if (key >= 1 && key <= static_cast<double>(all.size())) {
        // The place is a guess that has to be checked: in a table with the keys 5 and 6, key 1
        // leads to the entry of 5. Key 2.5 is cut to the second place, whose key 2 doesn't match,
        // and the search below takes over.
        const auto& entry = all[static_cast<std::size_t>(key) - 1];
        if (holds(entry)) return entry.value;
    }
    const auto found = std::partition_point(all.begin(), all.end(), [key](const Entry& entry) {
        const auto* number = std::get_if<double>(&entry.key.data_);
        return number ? *number < key : entry.key.kind() < Kind::number;
    });
    return found != all.end() && holds(*found) ? found->value : nothing();
}

const Value::Entry* Value::end() const {
    // The step over entries needs the size of Entry, which is still undefined inside the class;
    // that is why this one isn't written there.
    return begin() + size();
}

void Value::set(Value key, Value value) {
    // Whatever isn't a table is replaced by an empty one here, even if the key then turns out not
    // to be usable.
    auto& all = makeTable();
    if (!canBeKey(key)) return;
    // The place where the key is or would have to be, so inserting there keeps the order without
    // sorting.
    const auto place = std::partition_point(all.begin(), all.end(),
                                            [&](const Entry& entry) { return isBefore(entry.key, key); });
    const bool found = place != all.end() && place->key == key;
    if (!value.exists()) {
        if (found) all.erase(place);
    } else if (found) {
        place->value = std::move(value);
    } else {
        all.insert(place, {std::move(key), std::move(value)});
    }
}

void Value::add(Value value) {
    std::size_t next = 1;
    const auto& all = entries();
    // If the last key equals the number of entries, the next number lies behind all keys and is
    // free without a search. Otherwise the first free number from 1 is taken: 2 for the keys 1 and
    // 3, and 3 for the keys 1, 2 and "name".
    if (!all.empty() && all.back().key == Value(all.size())) {
        next = all.size() + 1;
    } else {
        while ((*this)[static_cast<double>(next)].exists()) ++next;
    }
    set(next, std::move(value));
}

bool operator==(const Value& one, const Value& other) {
    return one.data_ == other.data_;
}

const std::vector<Value::Entry>& Value::entries() const {
    const auto* entries = std::get_if<std::vector<Entry>>(&data_);
    return entries ? *entries : noEntries();
}

std::vector<Value::Entry>& Value::makeTable() {
    if (!isTable()) data_ = std::vector<Entry>();
    return std::get<std::vector<Entry>>(data_);
}
