#include <algorithm>
#include <ranges>

#include "app/chat/chat_mgr.h"
#include "app/contests/busy.h"
#include "app/daily/daily_quests.h"
#include "app/hospital_info.h"
#include "app/life/on_show.h"
#include "app/people/patient_transfer_mgr.h"
#include "app/rooms/room_mgr.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "data/patients.h"
#include "data/unions.h"
#include "evening/newcomer.h"

namespace {

// Whether the hospital has all rooms on the way to a cure.
bool canCure(int disease) {
    const auto* const row = DiseaseRow::get(disease);
    const auto has = [](int room) { return !room || RoomMgr::getInstance().getRoomCountByType(room) > 0; };
    return row && has(row->heal) && std::ranges::all_of(row->lv, has);
}

// What an evening brings anyway, and patients for whom there are rooms.
bool fits(const UnionQuestRow& task, bool hurries) {
    constexpr int cures = 100, coins = 30'000, emergencies = 2;
    if (hurries && task.kind() != UnionQuestKind::money) return false;
    switch (task.kind()) {
        case UnionQuestKind::cure:
            return task.goal() <= cures;
        case UnionQuestKind::money:
            return task.goal() <= coins;
        case UnionQuestKind::emergency:
            return task.goal() <= emergencies;
        case UnionQuestKind::patients:
        case UnionQuestKind::super_cure:
        case UnionQuestKind::super_affix:
            return canCure(task.second_parameter);
        default:
            return false;
    }
}

}  // namespace

// Three times what it costs is enough: the hospital comes first.
bool Newcomer::foundUnion() {
    auto& unions = UnionMgr::getInstance();
    auto& hospital = HospitalInfo::getInstance();
    if (!habits_.takes_offers || unions.getUnionInfo().exists() ||
        hospital.getLevel() < union_founding_level || hospital.getCoins() < 3 * union_founding_price)
        return false;
    unions.create("Evening Shift", {}, {});
    return true;
}

// The one that scores most, one after the other. What nobody here can do makes place for something else.
bool Newcomer::doUnionQuest() {
    const UnionRecord& home = UnionMgr::getInstance().getUnionInfo();
    if (!home.exists() || !home.race.runs || !home.race.takes_part) return false;
    auto& quests = UnionQuests::getInstance();
    if (const auto& own = quests.own()) {
        if (!own->isDone()) return false;
        ++diary_.union_quests;
        diary_.union_points += own->score;
        quests.handIn();
        return true;
    }
    // Its patients would be in the way.
    if (goesOn(Busy::stage) || goesOn(Busy::tournament)) return false;
    const UnionQuestSlot* best = nullptr;
    for (const UnionQuestSlot& slot : std::views::values(quests.board())) {
        const bool is_free = slot.isOpen() && slot.row().level <= HospitalInfo::getInstance().getLevel();
        if (!is_free) continue;
        if (!fits(slot.row(), habits_.hurries)) {
            quests.throwAway(slot);
            return true;
        }
        if (!best || slot.row().score() > best->row().score()) best = &slot;
    }
    if (!best || home.race.questsLeft() <= 0) return false;
    quests.take(*best);
    return true;
}

// What the board of quests asks for, and one wouldn't do by oneself.
bool Newcomer::meetUnion() {
    constexpr int talk = 9, transfer = 11;
    const hospital::Hospital* const hospital = OnShow::getInstance().hospital();
    if (!hospital || !UnionMgr::getInstance().getUnionInfo().exists() || goesOn(Busy::tournament))
        return false;
    for (int place = 1; place <= DailyQuests::places; ++place) {
        const DailyQuest* const quest = DailyQuests::getInstance().quest(place);
        if (!quest || quest->isDone()) continue;
        if (quest->kind->quest_type == talk)
            return ChatMgr::getInstance().say(ChatChannel::members, "Good evening");
        if (quest->kind->quest_type != transfer) continue;
        for (const hospital::Person& person : hospital->people) {
            if (!person.isPatient() || person.doing != hospital::Doing::in_line) continue;
            PatientTransferMgr::getInstance().transfer(OnShow::getInstance().textOf(person.id));
            return true;
        }
    }
    return false;
}
