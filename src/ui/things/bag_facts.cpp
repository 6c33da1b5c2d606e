/*
 * Gathers what the bag and the selling window say about a thing: its texts, its attributes, and
 * whether it can be sold or used. factsOf() finds the model in one of three tables and adds what
 * depends on the present state, such as the hospital's level, the lands already open and the next
 * safes. The result is a snapshot, so callers ask again when that state may have changed.
 */
#include "ui/things/bag_facts.h"

#include <algorithm>

#include "app/facilities/safes.h"
#include "app/hospital_info.h"
#include "app/map/tile_mgr.h"
#include "app/staff/gear_bag.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "ui/staff/staff_facts.h"

namespace {

constexpr int use = 603222, where_to_get_it = 603238;

// Takes the first three attributes that aren't zero, in the order of this table. A piece with all
// but cure shows morale, work speed and charm, and leaves out energy.
std::vector<BagFacts::Attribute> attributesOf(const std::string& piece) {
    constexpr std::size_t lines = 3;
    constexpr std::pair<int, StaffAttribute> order[] = {{510000, StaffAttribute::cure},
                                                        {510004, StaffAttribute::morale},
                                                        {510001, StaffAttribute::work_speed},
                                                        {510002, StaffAttribute::charm},
                                                        {510003, StaffAttribute::energy}};
    std::vector<BagFacts::Attribute> attributes;
    for (const auto& [text, attribute] : order) {
        const int value = GearBag::getInstance().getGearAttribute(piece, static_cast<int>(attribute));
        if (!value || attributes.size() == lines) continue;
        const bool in_percent = attribute == StaffAttribute::work_speed;
        attributes.push_back({text, "+" + (in_percent ? asPercent(value) : std::to_string(value))});
    }
    return attributes;
}

// What takes land cards of this colour, and how many.
std::vector<BagFacts::Attribute> usesOf(const BagItem& card) {
    constexpr int next_land = 699952;
    constexpr std::pair<Safe, int> safes[] = {{Safe::box, 603302}, {Safe::cabinet, 603307}};
    // The card's colour as an index from 0, which relies on the land cards having consecutive
    // models from blue_card on. Only call this for land cards.
    const auto colour = static_cast<std::size_t>(card.model - blue_card);
    std::vector<BagFacts::Attribute> uses;
    const auto add = [&](int text, int needed) {
        // Having exactly enough isn't lacking: 120 of 120 is fine, 92 of 120 is not.
        uses.push_back({text, heldAndNeeded(card.num, needed), card.num < needed});
    };
    if (const auto* const land = nextLand()) add(next_land, land->num[colour]);
    for (const auto& [safe, name] : safes) {
        // The box has its cards from place 0 of num and the cabinet from place 3, so colour 1 is
        // place 1 for the one and 4 for the other. A safe with no next step gets no line.
        const std::size_t place = colour + (safe == Safe::box ? 0 : 3);
        if (const auto* const next = Safes::getInstance().next(safe)) add(name, next->num[place]);
    }
    return uses;
}

// Returns the text for the button, or 0 for speed-up books and handcuffs, which then have no
// button in the bag.
int useButtonOf(const BagItem& item) {
    if (item.type == PackType::equip || item.type == PackType::car) return where_to_get_it;
    return item.type == PackType::speed_up_book || item.model == handcuffs ? 0 : use;
}

}  // namespace

// Gear is tried first, then runes, then other items, and the first table with a row for the model
// gives the texts.
BagFacts factsOf(const BagItem& item) {
    BagFacts facts;
    int name = 0, description = 0;
    if (const auto* const piece = GearRow::get(item.model)) {
        name = piece->name, description = piece->desc;
        // By id and not by model, because the attributes belong to this one piece.
        facts.attributes = attributesOf(item.id);
    } else if (const auto* const rune = RuneRow::get(item.model)) {
        name = rune->name, description = rune->desc;
    } else if (const auto* const row = ItemRow::get(item.model)) {
        name = row->name, description = row->txt;
        if (isLandCard(item.model)) facts.attributes = usesOf(item);
    }
    facts.name = getlang(name);
    // What a book teaches whoever reads it now.
    const int taught = bookExperience(item.model, HospitalInfo::getInstance().getLevel());
    facts.description =
        taught ? fillText(description, lessonWorth(taught)) : std::string(getlang(description));
    // Land cards get a second line while the next land still needs a higher hospital level.
    const auto* const land = isLandCard(item.model) ? nextLand() : nullptr;
    if (land && land->unlock_level > HospitalInfo::getInstance().getLevel())
        facts.description += "\n" + fillText(land->unlock_desc, land->unlock_level);
    facts.fetches_gems = item.model == handcuffs;
    // Goes by the order of PackType: all up to speed_up_book can be sold. A type added to that
    // list falls on one side or the other by its position.
    facts.can_be_sold = item.type <= PackType::speed_up_book;
    facts.use_button = useButtonOf(item);
    return facts;
}

// Picks the land with the lowest unlock level among those not open yet; of two with the same
// level, the first in the table wins.
const LandRow* nextLand() {
    const auto& open = TileMgr::getInstance().getUnlockedLands();
    const LandRow* next = nullptr;
    for (const LandRow& land : LandRow::all()) {
        const bool is_open = std::ranges::count(open, static_cast<Land>(land.id)) > 0;
        if (!is_open && (!next || land.unlock_level < next->unlock_level)) next = &land;
    }
    return next;
}

std::string heldAndNeeded(int held, int needed) {
    return std::to_string(held) + "/" + std::to_string(needed);
}
