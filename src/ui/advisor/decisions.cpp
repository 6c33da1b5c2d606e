/*
 * Turns a phone call into what the popup shows: a title, words, a cost, a gain and up to two
 * answers. decisionAbout picks a builder by the kind of call, and the builder reads the game's
 * state as it is at that moment. What an answer does is packed into its decide function, which
 * runs only when the button is pressed. These functions keep copies of ids and numbers, not the
 * event, which they may outlive. They return true when the matter is settled and false when the
 * popup has to stay.
 */
#include "ui/advisor/decisions.h"

#include <algorithm>
#include <memory>

#include "app/advisor/phone_calls.h"
#include "app/config/dialog_id.h"
#include "app/contests/emergencies.h"
#include "app/hospital_info.h"
#include "app/life/rate_now.h"
#include "app/progress/best_buys.h"
#include "app/progress/better_rooms.h"
#include "app/progress/foresight.h"
#include "app/progress/research.h"
#include "app/rooms/room_mgr.h"
#include "app/staff/staff_roster.h"
#include "app/views/reward_animate.h"
#include "app/views/second_tap.h"
#include "app/views/staff_views.h"
#include "app/views/windows.h"
#include "data/care_rules.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/life_rules.h"
#include "data/patient_gifts.h"
#include "data/progress.h"
#include "data/rooms.h"
#include "data/utils.h"
#include "data/workplaces.h"
#include "net/interfaces.h"
#include "ui/patients/disease_facts.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/figures.h"

namespace {

// Keys for getlang and fillText. The enum is unscoped, so a key turns into the int fields of
// Answer and Decision without a cast.
enum Text {
    room_missing = 503017,
    research_missing = 503018,
    wants_a_raise = 503024,
    build = 503026,
    send_away = 503027,
    raise_title = 503029,
    research = 503032,
    raise_staff = 600150,
    dismiss_staff = 678302,
    choose_a_gift = 502628,
    thanks_title = 601401,
    take_emergency = 600014,
    refuse_emergency = 600015,
    people_like_it = 601155,
    patient_asks = 609808,
    accept = 609809,
    refuse = 609810,
    room_title = 670712,
    research_title = 670713,
    patient_title = 670714,
    emergency_title = 676083,
    deaths_alone = 690656,
    cured_if_awake = 690611,
    likes_title = 676084,
    room_stored = 676681,
    take_out = 676682
};

std::string words(int text) {
    return std::string(getlang(text));
}

Answer sendingAway(int id) {
    return {.text = send_away, .decide = [id] {
                PhoneCalls::getInstance().sendAway(id);
                return true;
            }};
}

// What a patient with this disease pays in the best room of a type, whoever treats them.
long long paidIn(int room_type, int disease) {
    static const EmployeeRow anybody{};
    // Stays 0 when there is no room of this type, as can be in a call about a missing one; fee is
    // then asked about level 0. With two such rooms of levels 1 and 3 it is asked about level 3.
    int best = 0;
    for (const auto& [id, room] : RoomMgr::getInstance().getAllRooms()) {
        if (room->getRoomType() == room_type) best = std::max(best, room->getRoomLevel());
    }
    return fee({.room_type = room_type, .room_level = best, .disease = disease}, {anybody}, false,
               rateNow(perk::fees));
}

// A room of this type in the warehouse; empty when there is none.
std::string storedRoom(int type) {
    for (const auto& [id, room] : RoomMgr::getInstance().getStoredBuildings()) {
        // Compared by the type a room serves as, not by its own tp, so a room of another type can
        // match too. The first match is taken, whatever its level.
        if (servesAs(room.tp) == type) return id;
    }
    return "";
}

// First makes the offer to build, then writes over parts of it if such a room lies in the
// warehouse. Of an unknown room type no words, cost or gain are shown, but both answers still
// work.
Decision aboutRoom(const PhoneCall& event) {
    Decision shown{.title = room_title, .no = sendingAway(event.id)};
    const auto* const room = RoomTypeRow::get(event.room_type);
    if (room) {
        shown.words = fillText(room_missing, getlang(room->name));
        shown.cost = costWithResearch(event.room_type);
        shown.gain = "+" + formatNumber(paidIn(event.room_type, event.disease));
        const LearnedMore more = moreWith(anotherRoom(event.room_type));
        if (more) shown.words += "\n" + learnedText(more);
    }
    // Whether there is a place left is asked on the press, not when the popup opens, since the
    // player may have built or moved something in between.
    shown.yes = {.text = build, .decide = [id = event.id, type = event.room_type] {
                     PhoneCalls::getInstance().promise(id);
                     isPlaceLeftFor(type) ? openBuildMenu(type) : RoomMgr::getInstance().offerPlaceFor(type);
                     return true;
                 }};
    const std::string stored = storedRoom(event.room_type);
    if (!room || stored.empty()) return shown;
    // Replaces the whole text, so the line about what is learned goes too. The gain stays, as the
    // room earns the same wherever it comes from, and the cost drops to 0, which hides it.
    shown.words = fillText(room_stored, getlang(room->name));
    shown.cost = 0;
    // Keeps the id of the room found when the popup was made; the warehouse isn't searched again
    // on the press.
    shown.yes = {.text = take_out, .decide = [id = event.id, stored] {
                     PhoneCalls::getInstance().promise(id);
                     closeWindow(DialogId::phone);
                     RoomMgr::getInstance().loadFromStorage(stored);
                     return true;
                 }};
    return shown;
}

// Each level on the way is paid from the one before it.
long long priceOfWayTo(const ResearchRow& level) {
    const auto line = Research::getInstance().line(level.room_type);
    long long price = 0;
    // Adds up the rows from the level reached to the one before the goal: with 11 reached and 14
    // wanted, those of 11, 12 and 13. The goal's own upgrade_money is for going beyond it and is
    // left out. This needs the ids of a line to follow one another. Without a line only the row
    // just before the goal counts, and if the goal is already reached the sum is 0.
    for (int id = line ? line->reached->id : level.id - 1; id < level.id; ++id) {
        if (const auto* const row = ResearchRow::get(id)) price += row->upgrade_money;
    }
    return price;
}

// A disease without a known technology still gets its sentence, with the name of the technology
// left blank, but no cost and no gain. With an unknown disease the words are empty as well.
Decision aboutResearch(const PhoneCall& event) {
    Decision shown{.title = research_title, .no = sendingAway(event.id)};
    const auto* const disease = DiseaseRow::get(event.disease);
    const auto* const tech = disease ? ResearchRow::get(disease->tech_type) : nullptr;
    if (disease)
        shown.words =
            fillText(research_missing, getlang(disease->name), tech ? getlang(tech->tech_name) : "");
    if (tech) {
        shown.cost = priceOfWayTo(*tech);
        shown.gain = "+" + formatNumber(paidIn(event.room_type, event.disease));
        const LearnedMore more = moreWith({.research = tech->id});
        if (more) shown.words += "\n" + learnedText(more);
    }
    const auto line = tech ? Research::getInstance().line(tech->room_type) : std::nullopt;
    const bool can_begin = line && line->state == Research::Line::State::open;
    // Room 0 means that this line can't be begun now, and the general research window opens
    // instead of the step for one room. That is settled when the popup is made.
    shown.yes = {.text = research, .decide = [id = event.id, room = can_begin ? tech->room_type : 0] {
                     PhoneCalls::getInstance().promise(id);
                     room ? openWindow(DialogId::research_step, room) : openWindow(DialogId::research);
                     return true;
                 }};
    return shown;
}

// Who can't be dismissed just like that is looked at first: the staff's own window knows all the rules.
bool dismissAtOnce(const std::string& member) {
    // Kinds with an id of 50000 or more are left to the staff window: 49999 may pass here, 50000
    // may not.
    constexpr int special_staff = 50000;
    const auto* const record = StaffRoster::getInstance().find(member);
    auto* const staff = Services::get<StaffActions>();
    // Without the service there is no state, and the answer below is no: in doubt the staff window
    // decides. Record and state are tested before anything is read from them, so the order of the
    // conditions matters.
    const auto state = staff ? staff->member(member) : std::nullopt;
    return record && record->kind->id < special_staff && !record->lock && state && !state->studies &&
           !state->in_bed && !state->in_coffin;
}

// What it is, and what it would be.
std::string moraleAfterRaise(const std::string& id) {
    const int more = changesBy(Cause::raise)[0];
    const auto* const member = StaffRoster::getInstance().find(id);
    if (!member) return "+" + std::to_string(more);
    // The raise can't lift morale above the member's maximum: from 90, with a raise worth 20 and a
    // maximum of 100, it reads "90 → 100". For somebody not on the roster only the change is
    // shown, "+20".
    return std::to_string(member->morale) + " → " +
           std::to_string(std::min(member->getMaxMorale(), member->morale + more));
}

Decision aboutRaise(const PhoneCall& event) {
    const std::string price = formatNumber(raisePrice());
    const std::string both = words(wants_a_raise);
    // The text may hold two wordings with a semicolon between them. Calls with an odd id use the
    // first, those with an even id the second, so a call says the same each time it is opened.
    // Without a semicolon find gives npos, and substr(0, npos) is the whole text.
    const std::size_t middle = both.find(';');
    const std::string said =
        event.id % 2 || middle == both.npos ? both.substr(0, middle) : both.substr(middle + 1);
    Decision shown{.title = raise_title,
                   .words = fillText(said, {price}),
                   .gain = moraleAfterRaise(event.member),
                   .kind = Decision::Gain::morale};
    // The price is on the button, not in the decision's cost, so the popup has no separate line
    // for it. If raise returns false, the popup comes back and the player can choose again.
    shown.yes = {.text = raise_staff, .cost = raisePrice(), .decide = [id = event.id] {
                     return PhoneCalls::getInstance().raise(id);
                 }};
    // std::function copies what it holds, so the second tap is kept behind a shared pointer: all
    // copies then know of the first one.
    shown.no = {.text = dismiss_staff,
                .is_final = true,
                .decide = [id = event.id, member = event.member, sure = std::make_shared<SecondTap>()] {
                    // Asked anew at each tap, as the member's state can change while the popup is
                    // open. Opening the staff window counts as decided: the popup closes, though
                    // the call isn't ended here.
                    if (!dismissAtOnce(member)) {
                        openWindow(DialogId::staff, member);
                        return true;
                    }
                    // False keeps the popup open for the tap that confirms.
                    if (!sure->on()) return false;
                    PhoneCalls::getInstance().dismiss(id);
                    return true;
                }};
    return shown;
}

// The amount is only for the button and the animation. takeThanks is told just the item, so what
// is shown has to agree with what it credits.
Answer taking(int id, int item, int amount) {
    return {.item = item, .gain = amount, .decide = [id, item, amount] {
                PhoneCalls::getInstance().takeThanks(id, item);
                RewardAnimate::getInstance().showReward(item, amount);
                return true;
            }};
}

// Both answers accept: one takes coins, the other experience, and neither is a refusal. Without a
// reward row for the hospital's level both amounts are 0, and the buttons show no number.
Decision aboutThanks(const PhoneCall& event) {
    const auto* const reward = MissionPayRow::get(HospitalInfo::getInstance().getLevel());
    return {.title = thanks_title,
            .words = words(event.words) + "\n\n" + words(choose_a_gift),
            .yes = taking(event.id, money_item, reward ? reward->thank_money : 0),
            .no = taking(event.id, experience_item, reward ? reward->thank_exp : 0)};
}

Decision aboutEmergency(const PhoneCall& event) {
    // Makes the function for either answer, so that accepting and refusing differ in one flag
    // only.
    const auto answer = [id = event.id](bool accepted) {
        return [id, accepted] {
            PhoneCalls::getInstance().answerEmergency(id, accepted);
            return true;
        };
    };
    Decision shown{.title = emergency_title,
                   .yes = {.text = take_emergency, .decide = answer(true)},
                   .no = {.text = refuse_emergency, .decide = answer(false)}};
    // Without conditions for this model the call still has its title and both answers, but says
    // nothing of patients or rewards.
    if (const auto* const row = Emergencies::getInstance().conditionsFor(event.model)) {
        // With everybody saved, as the window of emergencies says.
        const EmergencyReward all = rewardOf({.h_id = row->id, .num = row->num});
        shown.words = fillText(row->text1, row->num);
        shown.gain = "+" + formatNumber(all.amount);
        shown.experience = all.experience;
        shown.kind = Decision::Gain::if_all_are;
        const auto expected = Foresight::getInstance().emergency(event.model);
        // If 3 of 5 are expected to be cured, this adds a line that begins with "3/5". The line
        // about deaths follows only when some are expected.
        if (expected)
            shown.words += "\n" + std::to_string(expected->cured) + "/" + std::to_string(row->num) + " " +
                           words(cured_if_awake);
        if (expected && expected->dead_alone)
            shown.words += "\n" + fillText(deaths_alone, expected->dead_alone);
    }
    return shown;
}

// There is nothing to refuse, so the second answer has no decide function, and its button is
// hidden.
Decision aboutLikes(const PhoneCall& event) {
    return {.title = likes_title,
            .words = std::to_string(event.liked) + " " + words(people_like_it),
            .yes = {.item = money_item, .gain = event.money, .decide = [id = event.id, money = event.money] {
                        PhoneCalls::getInstance().takeLikes(id);
                        RewardAnimate::getInstance().showReward(money_item, money);
                        return true;
                    }}};
}

Decision aboutPatient(const PhoneCall& event) {
    const auto answer = [id = event.id](bool accepted) {
        return [id, accepted] {
            PhoneCalls::getInstance().answerPatient(id, accepted);
            return true;
        };
    };
    long long coins = 0;
    if (const auto* const disease = DiseaseRow::get(event.disease)) {
        // A cure is paid step by step, each in the best room of its type: steps that bring 100 and
        // 250 show "+350". An unknown disease gives "+0", which still counts as a gain to show.
        for (const CureStep& step : stepsOf(*disease)) coins += paidIn(step.room_type, disease->id);
    }
    return {.title = patient_title,
            .words = words(patient_asks),
            .gain = "+" + formatNumber(coins),
            .box = event.affixes.empty() ? 0 : levelOfBox(event.affixes),
            .kind = Decision::Gain::if_cured,
            .yes = {.text = accept, .decide = answer(true)},
            .no = {.text = refuse, .decide = answer(false)}};
}

}  // namespace

// A kind without a builder of its own ends up as a patient's request. That includes bills, which
// the row of calls opens by readBill instead of coming here.
Decision decisionAbout(const PhoneCall& event) {
    switch (event.kind) {
        case PhoneCall::no_room:
            return aboutRoom(event);
        case PhoneCall::no_research:
            return aboutResearch(event);
        case PhoneCall::raise:
            return aboutRaise(event);
        case PhoneCall::emergency:
            return aboutEmergency(event);
        case PhoneCall::praise:
            return aboutThanks(event);
        case PhoneCall::likes:
            return aboutLikes(event);
        case PhoneCall::special_patient:
        case PhoneCall::bill:
            break;
    }
    return aboutPatient(event);
}
