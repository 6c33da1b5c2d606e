/*
 * Lets one player deal with the others by itself. play() is called each frame and, once
 * between_deeds_ seconds have passed, takes one small step. Until the player is in the common
 * union, the steps go into joining it; after that seven deeds come in random order, each once a
 * round. A visit sets leaves_at_, which stops further deeds and makes play() return false until
 * comeHome() clears it.
 */
#include "together/company.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "app/agreement.h"
#include "app/app.h"
#include "app/chat/chat_mgr.h"
#include "app/contests/busy.h"
#include "app/contests/tournament_mgr.h"
#include "app/life/on_show.h"
#include "app/people/patient_transfer_mgr.h"
#include "app/placing/hand.h"
#include "app/unions/union_letters.h"
#include "app/unions/union_mgr.h"
#include "app/unions/union_quests.h"
#include "app/views/patient_views.h"
#include "app/views/waiting_veil.h"
#include "app/visits/visit_mgr.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/random.h"
#include "evening/newcomer.h"
#include "net/interfaces.h"
#include "ui/windows/set_out.h"

namespace {

constexpr const char* common_union = "Evening Shift";

double now() {
    return engine::clock().now();
}

}  // namespace

// An evening of 200 seconds leaves 5 between deeds, one of 320 or more leaves 8. next_deed_ is
// computed from between_deeds_, so the class has to declare them in this order.
Company::Company(Journal& journal, int number, double evening)
    : journal_(journal),
      number_(number),
      between_deeds_(std::min(8., evening / 40)),
      next_deed_(now() + between_deeds_) {
    // Takes the line at the back for the new one, so this relies on the line being in the list
    // before said is raised.
    listening_.push_back(ChatMgr::getInstance().said.listen([this](ChatChannel channel) {
        const ChatLine& line = ChatMgr::getInstance().lines(channel).back();
        if (line.kind == ChatLine::Kind::text) journal_.write("heard", line.pid, line.text);
    }));
    // Each change writes the whole list, so the journal may name a letter many times.
    listening_.push_back(UnionLetters::getInstance().changed.listen([this] {
        for (const auto& [id, letter] : UnionLetters::getInstance().getMsg())
            journal_.write("letter", id, letter.sender);
    }));
}

bool Company::play() {
    if (leaves_at_ && now() > leaves_at_) comeHome();
    // A screen that waits for an answer takes no tap.
    if (!leaves_at_ && now() > next_deed_ && !WaitingVeil::getInstance().showing()) {
        // Set before the deed, so one that finds nothing to do uses up its turn as well.
        next_deed_ = now() + between_deeds_;
        meet();
    }
    return !leaves_at_;
}

void Company::comeHome() {
    // leaves_at_ stays set, so a later frame tries again.
    if (VisitMgr::getInstance().isOnTheWay()) return;
    // Asks whether there was a visit and ends it in one step. At home this does nothing, so it may
    // be called in each frame.
    if (std::exchange(leaves_at_, 0)) {
        VisitMgr::getInstance().sayGood();
        VisitMgr::getInstance().goBackCity();
    }
}

void Company::meet() {
    agreeToAnything();
    if (!UnionMgr::getInstance().getUnionInfo().exists()) return joinUnion();
    // Everything once, then all of it again: a short evening has some of each.
    if (round_.empty()) {
        round_ = {&Company::talk,   &Company::write, &Company::visit, &Company::handOver,
                  &Company::takeIn, &Company::fight, &Company::race};
    }
    const auto next = round_.begin() + engine::random().between(0, static_cast<int>(round_.size()) - 1);
    // Copied first, because erase makes the iterator invalid.
    const auto deed = *next;
    round_.erase(next);
    (this->*deed)();
}

// One step at a time, as the player taps.
void Company::joinUnion() {
    // Player 0 searches and, if the union still isn't listed at the next step, creates it; the
    // others go on searching until it is. Then one step looks at it and another joins.
    auto& unions = UnionMgr::getInstance();
    for (const UnionSummary& home : unions.getUnionList()) {
        if (home.name != common_union) continue;
        return unions.getOtherUnion().summary.union_id == home.union_id ? unions.join()
                                                                        : unions.look(home.union_id);
    }
    // A new Company hasn't searched yet, so after a new connection player 0 looks for the union
    // again before creating one.
    if (number_ == 0 && std::exchange(has_searched_, true)) return unions.create(common_union, {}, {});
    unions.search(common_union);
}

void Company::talk() {
    // Outlives the Company, so the numbers go on after a new connection and no text comes twice
    // from one process.
    static int lines = 0;
    // Player 0 begins with the world, player 1 with the union, and both change over with each
    // line.
    const auto channel = (++lines + number_) % 2 ? ChatChannel::world : ChatChannel::members;
    const std::string text = "Player " + std::to_string(number_) + " says " + std::to_string(lines);
    if (ChatMgr::getInstance().say(channel, text)) journal_.write("says", app().player_id, text);
}

void Company::write() {
    std::vector<std::string> others;
    for (const auto& [id, member] : UnionMgr::getInstance().getUnionInfo().member_list) {
        if (id != app().player_id) others.push_back(id);
    }
    if (!others.empty()) UnionLetters::getInstance().write(engine::random().oneOf(others), "Good evening");
}

// Somebody who has just said something.
void Company::visit() {
    std::vector<const ChatLine*> lines;
    for (const ChatLine& line : ChatMgr::getInstance().lines(ChatChannel::world)) {
        if (!line.isOwn() && !line.pid.empty()) lines.push_back(&line);
    }
    if (lines.empty() || !Hand::getInstance().isEmpty()) return;
    const ChatLine& line = *engine::random().oneOf(lines);
    setOut(line.pid, line.name);
    // setOut may leave the player at home; then leaves_at_ stays 0 and the deeds go on. With 8
    // seconds between deeds, a visit lasts about 20.
    if (!app().isMyCity) leaves_at_ = now() + 2.5 * between_deeds_;
}

// Anybody for whom the window offers it.
void Company::handOver() {
    if (!OnShow::getInstance().own()) return;
    for (const hospital::Person& person : OnShow::getInstance().own()->people) {
        const std::string id = OnShow::getInstance().textOf(person.id);
        auto& patients = *Services::get<PatientActions>();
        const auto patient = person.isPatient() ? patients.patient(id) : std::nullopt;
        if (patient && patient->transferable) return patients.transfer(id);
    }
}

// The first offer from somebody else ends the search, so a call takes in one patient at most.
void Company::takeIn() {
    for (const ChatLine& line : ChatMgr::getInstance().lines(ChatChannel::members)) {
        if (line.kind == ChatLine::Kind::patient && !line.isOwn())
            return PatientTransferMgr::getInstance().acceptTransfer(line.what, line.offer, line.affixes);
    }
}

// The newcomer takes what the board shows, once somebody has looked at it. For gems, it shows more.
void Company::race() {
    // Opens one quest at most, and none while the player has their own; the board is refreshed
    // when nothing was opened.
    auto& quests = UnionQuests::getInstance();
    for (const UnionQuestSlot& slot : std::views::values(quests.board())) {
        if (!quests.own() && !slot.isOpen()) return quests.open(slot);
    }
    quests.refresh();
}

// Who fights has no time for anything else: some do, and not for long.
void Company::fight() {
    // Players 0, 4, 8 and so on fight.
    constexpr int one_in = 4, seconds_behind_a_door = 240;
    auto& arena = TournamentMgr::getInstance();
    if (number_ % one_in || !arena.getIsMatchBegin() || goesOn(Busy::stage)) return;
    const auto& quest = arena.getQuestInfo();
    const int door = quest ? quest->door : arena.getTournamentInfo().next_door;
    // Doors count from 1, so the last one has the number size().
    if (!quest && door <= static_cast<int>(tournament::doors.size())) return arena.accept(door);
    // Behind a door of 600 seconds, the player gives up once fewer than 360 are left.
    if (quest && quest->secondsLeft() < tournament::behind(door).seconds - seconds_behind_a_door)
        arena.giveUp();
}
