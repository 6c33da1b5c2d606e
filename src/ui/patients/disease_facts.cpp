/*
 * Answers what a window has to know about a disease or a patient who left: the rooms on the way,
 * what is lacking, what could be built or improved, and the words for it. Most of it is worked out
 * afresh from the tables, the rooms and the PatientActions service, and nothing is stored between
 * calls. The advice functions share lackFor() and lackBehind(), so that the text and the room
 * proposed for building start from the same obstacle. The last functions write such facts into
 * nodes of the caller.
 */
#include "ui/patients/disease_facts.h"

#include <algorithm>
#include <map>
#include <utility>

#include "app/advisor/on_the_way.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/progress/best_buys.h"
#include "app/progress/usual_staff.h"
#include "app/rooms/room_mgr.h"
#include "app/rooms/upgrades.h"
#include "app/views/goods.h"
#include "data/characters.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/rooms.h"
#include "data/staff_rules.h"
#include "data/utils.h"
#include "data/workplaces.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "net/interfaces.h"

using engine::widget;

namespace {

constexpr int treatment = 8;
constexpr int rarely = 603508, now_and_then = 603509, often = 603510;

// In hundredths of a percent.
int chanceText(int drop_rate) {
    // Both limits belong to the lower word: 800, which is 8 percent, is still rare, and 801 is
    // not.
    return drop_rate <= 800 ? rarely : drop_rate <= 2000 ? now_and_then : often;
}

// A type of room that is no help with this disease, and why.
std::pair<int, RoomLack> lackFor(int disease) {
    auto* const people = Services::get<PatientActions>();
    const auto lacking =
        people && DiseaseRow::get(disease) ? people->lacking(disease) : std::map<int, RoomLack>();
    // The empty pair is room type 0 with a zero RoomLack, which the callers take for
    // RoomLack::nothing. Of several lacking rooms, the one with the lowest type number is
    // reported.
    if (lacking.empty()) return {};
    return *lacking.begin();
}

// It was the line, or the end of an emergency found it there.
bool stoodInLine(LeaveReason why) {
    return why == LeaveReason::waiting || why == LeaveReason::emergency;
}

// The same for whoever has waited in vain.
std::pair<int, RoomLack> lackBehind(LeaveReason why, int disease) {
    const bool waited = stoodInLine(why) || why == LeaveReason::no_room || why == LeaveReason::no_research;
    return waited ? lackFor(disease) : std::pair(0, RoomLack::nothing);
}

// What keeps patients alive whose time is up, if this hospital could have its first one; or 0.
int lifesaver(LeaveReason why) {
    const int type = why == LeaveReason::death ? rescuer_room : why == LeaveReason::no_time ? care_room : 0;
    const auto* const room = RoomTypeRow::get(type);
    if (!room || HospitalInfo::getInstance().getLevel() < room->unlock_lv) return 0;
    const bool has_one = RoomMgr::getInstance().getRoomCountByType(type) > 0;
    // A room of this type that stands rules the advice out, but one in storage doesn't: its type
    // is still returned.
    return has_one && !whatIsOnTheWay().stored.contains(type) ? 0 : type;
}

// What the player reads of a treatment that was too weak: how likely a cure is, and what raises that.
std::string cureChanceText(int disease) {
    constexpr int chance_now_and_next = 698300, staff_help = 698303;
    const Room* const room = roomToImprove(disease);
    const auto rates = room ? cureRates(room->getRoomId(), disease) : std::nullopt;
    if (rates)
        return fillText(chance_now_and_next, asPercent(rates->now),
                        getlang(RoomTypeRow::get(room->getRoomType())->name), asPercent(rates->next));
    const auto rate = expectedCureRate(disease);
    // A rate of 0 or 100 gives no text, and adviceText() then goes on to its more general words.
    return rate && *rate > 0 && *rate < 100 ? fillText(staff_help, asPercent(*rate)) : "";
}

}  // namespace

std::string portraitOf(int patient_kind, bool cured, int face) {
    const auto* kind = PatientRow::get(patient_kind);
    if (!kind) return "";
    // Where both states share a number, the cured picture is told apart by its ending: 12 and 12
    // give patient_12_well, while 12 and 13 give patient_13.
    const bool has_one_number = kind->image_healed == kind->image_id1;
    return "model/image/patient_" + std::to_string(cured ? kind->image_healed : kind->image_id1) +
           (cured && has_one_number ? "_well" : "") + faceName(patient_kind, face) + ".png";
}

std::vector<CureStep> stepsOf(const DiseaseRow& disease) {
    std::vector<CureStep> steps;
    int place = 0;
    for (const int room_type : disease.lv) {
        // Empty entries are counted too, so a step keeps its place on the way: 3, 0, 5 gives room
        // 3 at place 1 and room 5 at place 3.
        ++place;
        if (room_type) steps.push_back({place, room_type});
    }
    if (disease.heal) steps.push_back({treatment, disease.heal});
    return steps;
}

std::string lackText(int room_type, RoomLack lack) {
    constexpr int not_built = 676350, not_researched = 676351, neither = 692370, is_being_built = 630512,
                  is_stored = 697931, fits_nowhere = 690653;
    const auto* const room = RoomTypeRow::get(room_type);
    if (!room || lack == RoomLack::nothing) return "";
    const OnTheWay on_the_way = whatIsOnTheWay();
    const bool is_built = on_the_way.rooms.contains(room_type),
               is_kept = on_the_way.stored.contains(room_type);
    // Research is named before any building. If both are lacking but the room is being built or
    // lies in storage, only the research is mentioned.
    if (lacksResearch(lack)) {
        const bool is_missing = lack == RoomLack::both && !is_built && !is_kept;
        return fillText(is_missing ? neither : not_researched, getlang(room->name));
    }
    if (is_built) return std::string(getlang(is_being_built));
    return fillText(is_kept                     ? is_stored
                    : isPlaceLeftFor(room_type) ? not_built
                                                : fits_nowhere,
                    getlang(room->name));
}

std::string obstacleToCure(int disease) {
    const auto [room_type, lack] = lackFor(disease);
    return lackText(room_type, lack);
}

int roomToBuild(LeaveReason why, int room_type, int disease) {
    // The order matters: a room that saves lives goes before one that is lacking, and that before
    // a second one for the line. Where research is lacking the answer is 0, as building alone
    // wouldn't help.
    if (const int type = lifesaver(why)) return type;
    const auto [lacking, lack] = lackBehind(why, disease);
    if (lack != RoomLack::nothing) return lack == RoomLack::room ? lacking : 0;
    return stoodInLine(why) && RoomTypeRow::get(room_type) && !isLineForGood(why, room_type) ? room_type : 0;
}

bool isLineForGood(LeaveReason why, int room_type) {
    // A line is there for good when the room exists, but another has no place left or costs more,
    // research included, than the coins at hand.
    const bool can_build =
        isPlaceLeftFor(room_type) && costWithResearch(room_type) <= HospitalInfo::getInstance().getCoins();
    return stoodInLine(why) && RoomMgr::getInstance().getRoomCountByType(room_type) > 0 && !can_build;
}

bool canStaffBeFaster(int room_type) {
    const auto* const hospital = OnShow::getInstance().hospital();
    if (!hospital) return false;
    const int fastest = starRow(top_star).work_speed_rate;
    for (const hospital::Room& room : hospital->rooms) {
        if (room.type != servesAs(room_type)) continue;
        // Rooms without a regular are passed over. The first regular who works slower than
        // somebody with the top star settles the answer.
        const auto who = UsualStaff::getInstance().regulars().in(*hospital, room);
        if (who && hospital->people.find(who) && starRow(hospital->staff(who).star).work_speed_rate < fastest)
            return true;
    }
    return false;
}

bool wantsResearch(LeaveReason why, int disease) {
    return lacksResearch(lackBehind(why, disease).second);
}

const Room* roomToImprove(int disease) {
    constexpr int worth_it = 3;
    const auto* const row = DiseaseRow::get(disease);
    const Room* lowest = nullptr;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        // Among the rooms that treat this disease and can be upgraded, the lowest level wins; on a
        // tie the first one found stays.
        if (row && room->getRoomType() == row->heal && canBeUpgraded(*room) &&
            (!lowest || room->getRoomLevel() < lowest->getRoomLevel()))
            lowest = room.get();
    }
    const auto rates = lowest ? cureRates(lowest->getRoomId(), disease) : std::nullopt;
    // A gain below three points isn't worth proposing: from 70 to 72 gives null, from 70 to 73
    // gives the room. If no rates are known the room is returned all the same, so callers must
    // check the rates themselves.
    return rates && rates->next < rates->now + worth_it ? nullptr : lowest;
}

std::string adviceText(LeaveReason why, int room_type, int disease) {
    constexpr int first = 606466, number = 12;
    constexpr int waited = 678300, time_ran_out = 678301, nobody_there = 695640;
    constexpr int fewer_others_help = 690651, better_staff_help = 690652;
    // From here the most specific advice comes first, and each return keeps the vaguer ones from
    // being reached. Lacking rooms go before the line, the line before staff and chances, and the
    // texts by number come last.
    const auto [lacking, lack] = lackBehind(why, disease);
    if (lack != RoomLack::nothing) return obstacleToCure(disease);
    if (isLineForGood(why, room_type))
        return fillText(canStaffBeFaster(room_type) ? better_staff_help : fewer_others_help,
                        getlang(RoomTypeRow::get(room_type)->name));
    if (stoodInLine(why) && RoomTypeRow::get(room_type))
        return fillText(why == LeaveReason::waiting ? waited : time_ran_out,
                        getlang(RoomTypeRow::get(room_type)->name));
    if (why == LeaveReason::no_staff && RoomTypeRow::get(room_type))
        return fillText(nobody_there, getlang(RoomTypeRow::get(room_type)->name));
    if (const std::string chance = why == LeaveReason::failed_cure ? cureChanceText(disease) : "";
        !chance.empty())
        return chance;
    constexpr int death_follows = 699060;
    if (why == LeaveReason::death && !lifesaver(why)) return std::string(getlang(death_follows));
    // No room or no research, which are there by now, a treatment that took too long, a patient that nothing
    // suits.
    constexpr int others[] = {676683, 676684, 676685, 676686};
    // The enum's numbers choose the text: 1 to 12 take twelve texts in a row from first on, and 13
    // to 16 the four above, as 13 - 12 - 1 = 0. Any other number gives an empty text, so a
    // reordered enum would change the advice.
    const int analysis = static_cast<int>(why), other = analysis - number - 1;
    if (other >= 0 && other < static_cast<int>(std::size(others))) return std::string(getlang(others[other]));
    return analysis >= 1 && analysis <= number ? std::string(getlang(first + analysis - 1)) : "";
}

void showRoom(engine::Node& step, int room_type, const std::map<int, RoomLack>& lacking) {
    auto& sign = widget<engine::Sprite>(step, "sign");
    sign.setImage("img/patient_process_" + std::to_string(room_type) + ".png");
    sign.setGray(lacking.contains(room_type));
    step.find("lacking")->setVisible(lacking.contains(room_type));
}

std::string aboutRoom(int room_type, const std::map<int, RoomLack>& lacking) {
    const auto lack = lacking.find(room_type);
    if (lack != lacking.end()) return lackText(room_type, lack->second);
    const auto* const room = RoomTypeRow::get(room_type);
    return room ? std::string(getlang(room->name)) : "";
}

void showCure(engine::Panel& cure, int rate, int needed) {
    const bool over = rate >= needed;
    for (const auto& [name, visible] : {std::pair{"going", !over}, std::pair{"over", over}}) {
        auto& bar = widget<engine::Bar>(cure, name);
        bar.setVisible(visible);
        // The lower limit of 1 avoids a division by zero when nothing is needed. At 120 of 100 the
        // second bar is shown and gets 120 percent, while the words stop at 100/100.
        bar.setPercent(100.f * static_cast<float>(rate) / static_cast<float>(std::max(needed, 1)));
    }
    widget<engine::Label>(cure, "words")
        .setText(formatNumber(std::min(rate, needed)) + "/" + formatNumber(needed));
}

std::string meaningOf(int trait, int level) {
    const auto* row = AffixRow::get(trait);
    return row ? fillText(row->desc,
                          row->hospital_levels[static_cast<std::size_t>(std::clamp(level, 1, 3) - 1)])
               : "";
}

void showDrop(engine::Panel& card, const DiseaseRow& disease) {
    constexpr float row_height = 88;
    card.find("drop")->setVisible(disease.drop_item != 0);
    // With nothing to drop, the card loses the height of that row. Each call takes it off again,
    // so the card should be newly made, and the caller arranges it afterwards.
    if (!disease.drop_item) return card.setSize({card.size().width, card.size().height - row_height});
    showGoods(*card.find("dropped"), disease.drop_item, 0);
    widget<engine::Label>(card, "thing").setText(getlang(nameOfItem(disease.drop_item)));
    widget<engine::Label>(card, "chance").setText(getlang(chanceText(disease.drop_rate)));
}
