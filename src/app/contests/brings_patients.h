#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/contests/setbacks.h"
#include "engine/registration.h"
#include "hospital/sources.h"

// What an emergency, a challenge stage, the quests and a summer run share: each brings patients of its own
// into the player's hospital, hears how they leave, and has a clock. A contest derives from this, and adds
// its goals and its prizes. The server counts for itself (`.brings`, docs/server.md).
//
//     class UnionQuest : public SessionModule<UnionQuest>, BringsPatients {
//         UnionQuest() : BringsPatients(PatientEvent::union_quest) {}
//         void start() { letIn({.kind = task.first_parameter, .most = task.num, .sent = finish_num}); }
//         void tells(hospital::Conditions& now) override { now.union_quest = task.id; }
//         void second() override { if (!secondsLeft()) sendHome(); }
//     };
//
// It goes on by itself after a visit. A reload ends it with the game session: whoever keeps its numbers, the
// server or a record of app(), lets them in again.
class BringsPatients {
 protected:
    explicit BringsPatients(PatientEvent event);
    virtual ~BringsPatients() = default;

    // They begin to come, one by one, or go on where they were: `sent` of them have been here and left
    // already, and who is here now isn't sent again. While there is no hospital yet, they wait for it.
    // Whoever would be in the way goes: in a stage everybody, in a tournament the day's patients.
    //
    // `contest` tells this one from others of its kind: another device may have ended one and begun the next,
    // and whoever is still here for the last one then goes without a word.
    void letIn(const hospital::Batch& patients, const std::string& contest = {});
    // The same with guests whom the server knows by name: half a second apart, and nobody twice.
    struct Guest {
        std::string id;
        int model = 0;
        std::map<int, int> affixes;
    };
    void letIn(std::vector<Guest> guests);
    // Whether one of them is here, or still to come.
    bool hasGuests() const { return !guests_.empty(); }
    // It is over: no more come, and those who aren't done yet are no more. An emergency's die of it.
    void sendHome();
    // The server says that none is on. It may have ended on another device, or while the connection was lost:
    // whoever came for it and is back with the hospital then goes without a word.
    void noneIsOn();

    // Why it went no better, since they last began to come.
    const Setbacks& setbacks() const { return setbacks_; }

    // Whether the player is in the middle of it: from letIn to sendHome, if the contest doesn't know better.
    // Others ask goesOn (busy.h).
    virtual bool isOn() const { return lets_in_; }

    // --- What happens until it is over. Each contest writes what it needs.

    // Somebody has come for it.
    virtual void came(const hospital::Arrived&) {}
    // A step of a treatment has ended, and may have brought a fee.
    virtual void treated(const hospital::StepDone&) {}
    // Somebody has gone home, or died. Not those whom sendHome has removed.
    struct Visit {
        // Lost is who had enough, couldn't be cured or was sent away; saved, whom a machine brought back.
        enum class End { cured, lost, died, saved } end;
        int patients;  // 2 with a ghost, who was one as well
        const hospital::Left& left;
    };
    virtual void left(const Visit&) {}
    // Once a second while the player is at home: what ends during a visit, the player learns then.
    virtual void second() {}
    // What the hospital must know of it: which stage, which quest, which door.
    virtual void tells(hospital::Conditions&) {}

 private:
    void begin();
    void open();
    void sendStrangersHome(hospital::Hospital& hospital) const;
    void sendUnknownGuestsHome(hospital::Hospital& hospital) const;
    void bringNext();
    void hear(const std::vector<hospital::Happening>& happenings);
    void countOut(const hospital::Left& left);

    PatientEvent event_;
    bool lets_in_ = false;
    // It ended during a visit: those who came for it are still in the own hospital.
    bool are_left_over_ = false;
    // Nobody should be there for it, as soon as the hospital stands.
    bool is_none_on_ = false;
    hospital::Batch patients_;
    std::string contest_;
    Setbacks setbacks_;
    std::vector<Guest> guests_;  // who haven't left yet
    std::vector<engine::Registration> listening_;
    engine::Registration ticking_, bringing_;
};
