#include "ui/advisor/decisions.h"

#include <algorithm>
#include <memory>

#include "app/advisor/strategy_mgr.h"
#include "app/config/dialog_id.h"
#include "app/contests/emergencies.h"
#include "app/dataModel/hospital_info.h"
#include "app/dataModel/model_player_member_info.h"
#include "app/progress/system_tech_logic.h"
#include "app/rooms/constructs_mgr.h"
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
#include "net/interfaces.h"
#include "ui/patients/disease_facts.h"
#include "ui/staff/staff_facts.h"

namespace {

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
    likes_title = 676084,
    room_stored = 676681,
    take_out = 676682
};

std::string words(int text) {
    return std::string(getlang(text));
}

Answer sendingAway(int id) {
    return {.text = send_away, .decide = [id] {
                StrategyMgr::getInstance().sendAway(id);
                return true;
            }};
}

// What a patient with this disease pays in the best room of a type, before anything that makes it more.
long long paidIn(int room_type, int disease) {
    static const vexa_table_employee anybody{};
    int best = 0;
    for (const auto& [id, room] : ConstructsMgr::getInstance().GetAllOfficeObject()) {
        if (room->GetOfficeType() == room_type) best = std::max(best, room->GetRoomLevel());
    }
    return fee({.room_type = room_type, .room_level = best, .disease = disease}, {anybody}, false);
}

// A room of this type in the warehouse; empty when there is none.
std::string storedRoom(int type) {
    for (const auto& [id, room] : ConstructsMgr::getInstance().getStoragedBuildings()) {
        if (room.tp == type) return id;
    }
    return "";
}

Decision aboutRoom(const StrategyEvent& event) {
    Decision shown{.title = room_title, .no = sendingAway(event.id)};
    const auto* const room = vexa_table_build::get_data(event.room_type);
    if (room) {
        shown.words = fillText(room_missing, getlang(room->name));
        shown.cost = room->need_money;
        shown.gain = "+" + formatNumber(paidIn(event.room_type, event.disease));
    }
    shown.yes = {.text = build, .decide = [id = event.id, tab = room ? room->tp : 1] {
                     StrategyMgr::getInstance().promise(id);
                     openWindow(DialogId::CONSTRUCTION, tab);
                     return true;
                 }};
    const std::string stored = storedRoom(event.room_type);
    if (!room || stored.empty()) return shown;
    shown.words = fillText(room_stored, getlang(room->name));
    shown.cost = 0;
    shown.yes = {.text = take_out, .decide = [id = event.id, stored] {
                     StrategyMgr::getInstance().promise(id);
                     closeWindow(DialogId::PHONE);
                     ConstructsMgr::getInstance().loadFromStorage(stored);
                     return true;
                 }};
    return shown;
}

// Each level on the way is paid from the one before it.
long long priceOfWayTo(const vexa_table_tech& level) {
    const auto line = system_tech_logic::getInstance().line(level.room_type);
    long long price = 0;
    for (int id = line ? line->reached->id : level.id - 1; id < level.id; ++id) {
        if (const auto* const row = vexa_table_tech::get_data(id)) price += row->upgrade_money;
    }
    return price;
}

Decision aboutResearch(const StrategyEvent& event) {
    Decision shown{.title = research_title, .no = sendingAway(event.id)};
    const auto* const disease = vexa_table_disease::get_data(event.disease);
    const auto* const tech = disease ? vexa_table_tech::get_data(disease->tech_type) : nullptr;
    if (disease)
        shown.words =
            fillText(research_missing, getlang(disease->name), tech ? getlang(tech->tech_name) : "");
    if (tech) {
        shown.cost = priceOfWayTo(*tech);
        shown.gain = "+" + formatNumber(paidIn(event.room_type, event.disease));
    }
    const auto line = tech ? system_tech_logic::getInstance().line(tech->room_type) : std::nullopt;
    const bool can_begin = line && line->state == system_tech_logic::Line::State::open;
    shown.yes = {.text = research, .decide = [id = event.id, room = can_begin ? tech->room_type : 0] {
                     StrategyMgr::getInstance().promise(id);
                     room ? openWindow(DialogId::tech_ui_update, room) : openWindow(DialogId::tech_ui_main);
                     return true;
                 }};
    return shown;
}

// Who can't be dismissed just like that is looked at first: the staff's own window knows all the rules.
bool dismissAtOnce(const std::string& member) {
    constexpr int special_staff = 50000;
    const auto* const record = ModelPlayerMemberInfo::getInstance().find(member);
    auto* const staff = EventDelegate::get<StaffActions>();
    const auto state = staff ? staff->member(member) : std::nullopt;
    return record && record->kind->id < special_staff && !record->lock && state && !state->studies &&
           !state->in_bed && !state->in_coffin;
}

Decision aboutRaise(const StrategyEvent& event) {
    const std::string price = formatNumber(raisePrice());
    const std::string both = words(wants_a_raise);
    const std::size_t middle = both.find(';');
    const std::string said =
        event.id % 2 || middle == both.npos ? both.substr(0, middle) : both.substr(middle + 1);
    Decision shown{.title = raise_title,
                   .words = fillText(said, {price}),
                   .gain = "+" + std::to_string(changesBy(Cause::raise)[0]),
                   .kind = Decision::Gain::morale};
    shown.yes = {.text = raise_staff, .cost = raisePrice(), .decide = [id = event.id] {
                     return StrategyMgr::getInstance().raise(id);
                 }};
    shown.no = {.text = dismiss_staff,
                .is_final = true,
                .decide = [id = event.id, member = event.member, sure = std::make_shared<SecondTap>()] {
                    if (!dismissAtOnce(member)) {
                        openWindow(DialogId::DOCTOR, member);
                        return true;
                    }
                    if (!sure->on()) return false;
                    StrategyMgr::getInstance().dismiss(id);
                    return true;
                }};
    return shown;
}

Answer taking(int id, int item, int amount) {
    return {.item = item, .gain = amount, .decide = [id, item, amount] {
                StrategyMgr::getInstance().takeThanks(id, item);
                RewardAnimate::getInstance().play_reward_ani(item, amount);
                return true;
            }};
}

Decision aboutThanks(const StrategyEvent& event) {
    const auto* const disease = vexa_table_disease::get_data(event.disease);
    const auto* const reward = vexa_table_reward::get_data(HospitalInfo::getInstance().GetLevel());
    return {.title = thanks_title,
            .words = (disease ? words(disease->thank_txt) + "\n\n" : "") + words(choose_a_gift),
            .yes = taking(event.id, money_item, reward ? reward->thank_money : 0),
            .no = taking(event.id, experience_item, reward ? reward->thank_exp : 0)};
}

Decision aboutEmergency(const StrategyEvent& event) {
    const auto answer = [id = event.id](bool accepted) {
        return [id, accepted] {
            StrategyMgr::getInstance().answerEmergency(id, accepted);
            return true;
        };
    };
    Decision shown{.title = emergency_title,
                   .yes = {.text = take_emergency, .decide = answer(true)},
                   .no = {.text = refuse_emergency, .decide = answer(false)}};
    if (const auto* const row = Emergencies::conditions()) {
        const EmergencyReward each = rewardOf({.h_id = row->id, .num = 1});
        shown.words = fillText(row->text1, row->num);
        shown.gain = "+" + formatNumber(each.amount);
        shown.experience = each.experience;
    }
    return shown;
}

Decision aboutLikes(const StrategyEvent& event) {
    return {.title = likes_title,
            .words = std::to_string(event.liked) + " " + words(people_like_it),
            .yes = {.item = money_item, .gain = event.money, .decide = [id = event.id, money = event.money] {
                        StrategyMgr::getInstance().takeLikes(id);
                        RewardAnimate::getInstance().play_reward_ani(money_item, money);
                        return true;
                    }}};
}

Decision aboutPatient(const StrategyEvent& event) {
    const auto answer = [id = event.id](bool accepted) {
        return [id, accepted] {
            StrategyMgr::getInstance().answerPatient(id, accepted);
            return true;
        };
    };
    long long coins = 0;
    if (const auto* const disease = vexa_table_disease::get_data(event.disease)) {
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

Decision decisionAbout(const StrategyEvent& event) {
    switch (event.kind) {
        case StrategyEvent::no_room:
            return aboutRoom(event);
        case StrategyEvent::no_research:
            return aboutResearch(event);
        case StrategyEvent::raise:
            return aboutRaise(event);
        case StrategyEvent::emergency:
            return aboutEmergency(event);
        case StrategyEvent::praise:
            return aboutThanks(event);
        case StrategyEvent::likes:
            return aboutLikes(event);
        case StrategyEvent::special_patient:
        case StrategyEvent::bill:
            break;
    }
    return aboutPatient(event);
}
