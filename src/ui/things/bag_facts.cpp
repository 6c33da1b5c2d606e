#include "ui/things/bag_facts.h"

#include "app/hospital_info.h"
#include "app/staff/gear_bag.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "ui/staff/staff_facts.h"

namespace {

constexpr int use = 603222, where_to_get_it = 603238;

std::vector<std::pair<int, std::string>> attributesOf(const std::string& piece) {
    constexpr std::size_t lines = 3;
    constexpr std::pair<int, StaffAttribute> order[] = {{510000, StaffAttribute::cure},
                                                        {510004, StaffAttribute::morale},
                                                        {510001, StaffAttribute::work_speed},
                                                        {510002, StaffAttribute::charm},
                                                        {510003, StaffAttribute::energy}};
    std::vector<std::pair<int, std::string>> attributes;
    for (const auto& [text, attribute] : order) {
        const int value = GearBag::getInstance().getGearAttribute(piece, static_cast<int>(attribute));
        if (!value || attributes.size() == lines) continue;
        const bool in_percent = attribute == StaffAttribute::work_speed;
        attributes.emplace_back(text, "+" + (in_percent ? asPercent(value) : std::to_string(value)));
    }
    return attributes;
}

int useButtonOf(const BagItem& item) {
    if (item.type == PackType::equip || item.type == PackType::car) return where_to_get_it;
    return item.type == PackType::speed_up_book || item.model == handcuffs ? 0 : use;
}

}  // namespace

BagFacts factsOf(const BagItem& item) {
    BagFacts facts;
    int name = 0, description = 0;
    if (const auto* const piece = GearRow::get(item.model)) {
        name = piece->name, description = piece->desc;
        facts.attributes = attributesOf(item.id);
    } else if (const auto* const rune = RuneRow::get(item.model)) {
        name = rune->name, description = rune->desc;
    } else if (const auto* const row = ItemRow::get(item.model)) {
        name = row->name, description = row->txt;
    }
    facts.name = getlang(name);
    // What a book teaches whoever reads it now.
    const int taught = bookExperience(item.model, HospitalInfo::getInstance().getLevel());
    facts.description =
        taught ? fillText(description, lessonWorth(taught)) : std::string(getlang(description));
    facts.fetches_gems = item.model == handcuffs;
    facts.can_be_sold = item.type <= PackType::speed_up_book;
    facts.use_button = useButtonOf(item);
    return facts;
}
