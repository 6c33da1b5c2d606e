/*
 * Turns what has happened in the hospital into messages for the server, and some of it into
 * achievement counts and marks for the report. The happenings are visited in their order, and the
 * type of each picks the overload that handles it. Some overloads look people and rooms up at that
 * moment, so a lookup can come back empty and has to be checked before more is read.
 */
#include "app/people/reports.h"

#include <utility>
#include <vector>

#include "app/advisor/report_mark.h"
#include "app/contests/busy.h"
#include "app/life/on_show.h"
#include "app/progress/achievements.h"
#include "app/server_link.h"
#include "data/care_rules.h"
#include "data/items.h"
#include "data/quests.h"
#include "framework/serialize.h"

namespace {

using namespace hospital;

// What a report says of its patient: the ghost in somebody who is possessed was a patient as well, and traits
// are worth more. Those of a challenge stage are nobody's merit.
void describe(Value& report, int model, Event event, bool possessed, const std::map<int, int>& affixes) {
    if (possessed) report.set("num", 2);
    if (affixes.empty() || event == Event::stage) return;
    Value traits = Value::table();
    for (const auto& [affix, level] : affixes) traits.set(std::to_string(affix), level);
    // The traits travel as one serialized string inside the report: trait 3 at level 2 becomes the
    // entry "3": 2 under data.
    report.set("s_lv", serialize({{"model", model}, {"data", std::move(traits)}}));
}

// Holds references and no copies, so it must not outlive the call that made it.
struct Reporter {
    const OnShow& life;
    const Hospital& hospital;

    // The order of the branches matters: a tournament comes first, then step 0, which is reported
    // even if it failed. A later step that failed sends nothing. The check for short diagnoses
    // stands behind the branches and so applies whichever was taken.
    void operator()(const StepDone& step) const {
        auto& server = ServerLink::getInstance();
        const hospital::Room* const room = hospital.rooms.find(step.room);
        const std::string bid = life.rooms.textOf(step.room), member = life.textOf(step.staff);
        if (step.event == Event::tournament) {
            // While its member is still known to be in the room.
            if (step.cured)
                server.report("tournament_result",
                              {{"action", "s"}, {"num", 1}, {"bid", bid}, {"t_id", member}, {"m", step.m}});
        } else if (step.p1 == 0) {
            server.report("reception_done", {{"mem_id", member}, {"m", step.m}, {"bid", bid}});
        } else if (!step.failed) {
            Value report{{"action", step.cured ? "s" : "c"},
                         {"t", letterOf(step.staff)},
                         {"t_id", member},
                         {"m", step.m},
                         {"r_type", room ? room->type : 0},
                         {"bid", bid},
                         {"event", static_cast<int>(step.event)}};
            // The patient may be gone by now. Then the report still goes out, without model,
            // patient and traits.
            const Person* const person = hospital.people.find(step.who);
            if (step.cured && person) {
                const Patient& patient = hospital.patient(step.who);
                report.set("model", person->model);
                report.set("patient_id", life.textOf(step.who));
                describe(report, person->model, step.event, patient.possessed, patient.affixes);
            }
            server.report("role_event", report);
        }
        // A diagnosis that needed fewer rooms than the disease has.
        if (step.success && step.p1 >= 1 && step.p1 < treatment_step - 1 &&
            getTargetRoom(step.m, step.p1 + 1))
            count(AchievementGoal::short_diagnoses);
    }
    // Endings without a letter stop here, before the log and the mark. In a tournament the letter
    // is not sent: the three endings that have one count as "f".
    void operator()(const Left& left) const {
        const char* const action = left.ending == dead        ? "d"
                                   : left.ending == untreated ? "e"
                                   : left.ending == sent_away ? "g"
                                                              : "";
        if (!*action) return;
        if (left.event == Event::tournament) {
            ServerLink::getInstance().report("tournament_result", {{"action", "f"}, {"num", 1}});
        } else {
            reportEnd(left, action);
        }
        // Also reached after a tournament. Without a reason, or with a car or a rescue, there is
        // nothing to explain.
        if (left.why == LeaveReason::none || left.car || left.saved) return;
        ServerLink::getInstance().report("patient_leave_log",
                                         {{"model", left.model},
                                          {"out_type", isDeadly(left.why) ? 2 : 1},
                                          {"reasion", static_cast<int>(causeOf(left.why))},
                                          {"fenxi", static_cast<int>(left.why)},
                                          {"room", left.needed}});
        // Takes the same reason and room as the log above, so that both tell of the same
        // departures.
        ReportMark::getInstance().add(left.why, left.needed);
    }
    void operator()(const StaffPlaced& placed) const {
        const Person* const member = hospital.people.find(placed.who);
        // Whoever is in the player's hand keeps their room until they are put down: the game may end before.
        if (placed.room && !placed.entered && member && member->doing == Doing::in_hand) return;
        // A room that was assigned but not yet entered goes out as "0", and without x and y, since
        // those are added just for somebody who has no room.
        Value report{{"mem_id", life.textOf(placed.who)},
                     {"room_id", placed.room && placed.entered ? life.rooms.textOf(placed.room) : "0"}};
        if (!placed.room) {
            report.set("x", placed.tile.x);
            report.set("y", placed.tile.y);
        }
        ServerLink::getInstance().report("member_place_update", report);
    }
    void operator()(const Arrived& arrived) const {
        if (arrived.new_disease)
            ServerLink::getInstance().report("cure_patient_add", {{"m", std::to_string(arrived.m)}});
    }
    // One drop makes one report. Both ends of the range belong to the pieces: 63999 is one, 64000
    // is granted as an ordinary item.
    void operator()(const Drop& drop) const {
        constexpr int first_piece = 63100, last_piece = 63999;
        const std::string item = std::to_string(drop.item);
        auto& server = ServerLink::getInstance();
        if (drop.item == christmas_sock) return server.report("festival_drop", {{"id", item}});
        if (drop.item >= first_piece && drop.item <= last_piece)
            return server.report("equip_drop", {{"item", item}, {"num", "1"}});
        server.report("item_grant", {{"m_id", item}});
    }
    void operator()(const StaffValues& values) const {
        // The server believes no endless list.
        constexpr std::size_t most_at_once = 200;
        std::vector<Value> list;
        // Exchanging the list for an empty one readies it for the next batch; with 450 members,
        // batches of 200, 200 and 50 go out.
        const auto send = [&list] {
            if (list.empty()) return;
            ServerLink::getInstance().send("member_values",
                                           {{"r_t", serialize(Value::list(std::exchange(list, {})))}});
        };
        for (const Id id : values.who) {
            // Somebody may have gone since the list was made, and is left out before the staff
            // values are read.
            if (!hospital.people.find(id)) continue;
            const Staff& staff = hospital.staff(id);
            list.push_back({{"mem_id", life.textOf(id)}, {"a1", staff.hp}, {"a3", staff.morale}});
            if (list.size() == most_at_once) send();
        }
        // Sends the rest. After exactly 400 members the list is empty here, and the check in send
        // keeps an empty message back.
        send();
    }
    // A drink from a machine is paid for.
    void operator()(const Served& served) const {
        if (served.fee)
            ServerLink::getInstance().report("item_grant", {{"m_id", "60005"}, {"m_num", served.fee}});
    }
    // Two skills have messages of their own. Whatever else comes is sent as action "1" unless it
    // is the group beam, so a new skill would also go out as "1".
    void operator()(const SkillUsed& used) const {
        auto& server = ServerLink::getInstance();
        if (used.skill == StaffSkill::clean_flight)
            return server.report("special_cleaner_clear", {{"c_id", life.textOf(used.who)}});
        if (used.skill == StaffSkill::guardian_light) return server.report("use_nodie");
        server.report("member_action", {{"action", used.skill == StaffSkill::group_beam ? "2" : "1"},
                                        {"m_id", life.textOf(used.who)}});
    }
    void operator()(const SkillOver& over) const {
        ServerLink::getInstance().report("member_action_585",
                                         {{"action", "1"}, {"m_id", life.textOf(over.who)}});
    }
    void operator()(const Rode&) const {
        constexpr const char* balance_cars = "32";
        ServerLink::getInstance().report("add_pass_progress", {{"add_num", 1}, {"tp", balance_cars}});
    }
    // Possession counts when it begins, sleep when it ends through somebody. A bite counts either
    // way.
    void operator()(const Trouble& trouble) const {
        if (trouble.what == Trouble::What::bitten) count(AchievementGoal::vampire_bites);
        if (trouble.what == Trouble::What::possessed && trouble.begins) count(AchievementGoal::possessions);
        // What the player does is counted with the tap.
        if (trouble.what == Trouble::What::asleep && trouble.by && !trouble.begins)
            countHelp(AchievementGoal::sleepers);
    }
    // Without anybody who dealt with the hazard, nothing is counted.
    void operator()(const HazardChanged& hazard) const {
        if (hazard.by) countHelp(hazard.burns ? AchievementGoal::fires : AchievementGoal::clouds);
    }
    // Takes the happenings that have no overload above, which std::visit needs in order to
    // compile. A new type therefore lands here silently until it gets its own.
    template <class Other>
    void operator()(const Other&) const {}

 private:
    static void count(AchievementGoal goal) { Achievements::getInstance().report(goal); }
    void reportEnd(const Left& left, const char* action) const {
        // Counted before the return below, so a rescue adds to the achievement even when the
        // server is not told.
        if (left.saved) count(AchievementGoal::rescues);
        // Of those whom a machine has brought back, the server waits only for the union's.
        if (left.saved && left.event != Event::transferred) return;
        // A rescue replaces the letter of the ending with "r".
        Value report{{"action", left.saved ? "r" : action},
                     {"t", "p"},
                     {"t_id", life.textOf(left.who)},
                     {"m", left.m},
                     {"event", static_cast<int>(left.event)}};
        // Depends on the ending and not on the letter sent: somebody rescued whose ending is dead
        // has no lock in the report.
        if (left.ending != dead) report.set("lock", left.car ? 1 : 0);
        // Model, traits and possession come from the happening itself, so the patient need not be
        // among the people any more.
        describe(report, left.model, left.event, left.possessed, left.affixes);
        ServerLink::getInstance().report("role_event", report);
    }
    // The kind is the index, so the letters must follow the order of that enum and cover its
    // values. Somebody who can't be found gets "p".
    std::string letterOf(Id member) const {
        const Person* const person = hospital.people.find(member);
        const char* const letters[] = {"p", "d", "n", "c", "p"};
        return letters[person ? static_cast<int>(person->kind) : 0];
    }
};

}  // namespace

// Help during a challenge stage or an emergency doesn't count. Events that should count there too
// go straight to Achievements.
void countHelp(AchievementGoal goal) {
    if (!goesOn(Busy::stage) && !goesOn(Busy::emergency)) Achievements::getInstance().report(goal);
}

// A hospital must be on show, even for an empty list, because the pointer is dereferenced before
// the loop.
void reportToServer(const std::vector<Happening>& happenings) {
    const Reporter report{OnShow::getInstance(), *OnShow::getInstance().hospital()};
    for (const Happening& one : happenings) std::visit(report, one);
}
