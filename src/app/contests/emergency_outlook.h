#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/contests/setbacks.h"
#include "data/patients.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "hospital/outlook.h"

// How an emergency would go if it began now, for whoever wakes its patients and calls them to the head of
// their lines: copies of the hospital live it in advance. So all that the player has prepared counts, and
// luck doesn't: each copy has its own, and what they come to on average is believed.
class EmergencyOutlook {
 public:
    static constexpr int usual_lives = 7;
    EmergencyOutlook(const hospital::Hospital& present, const EmergencyRow& row, int kind,
                     int lives = usual_lives);

    // Lives on by so many steps. Nothing is known before it is over.
    void live(hospital::Step steps);
    bool isOver() const { return static_cast<int>(lived_.size()) == lives_ + lives_alone_; }

    struct Expected {
        int cured = 0;
        int dead_alone = 0;  // if nobody helps
        // What keeps it from going better.
        std::optional<Setbacks::Worst> worst;
    };
    Expected expected() const;

 private:
    struct Life {
        Life(const hospital::Hospital& present, bool is_helped) : preview(present, is_helped) {}
        hospital::Preview preview;
        int cured = 0, gone = 0;
        Setbacks setbacks;
    };
    void begin();
    void step(Life& life) const;
    bool isOver(const Life& life) const;

    hospital::Hospital present_;
    const EmergencyRow& row_;
    int kind_, lives_, lives_alone_;
    std::optional<Life> now_;
    std::vector<Expected> lived_;  // first those with help
};

// What has been found out. The same hospital is told the same again, also after a new start, and one that has
// only become better never less.
class KnownOutlooks : public SessionModule<KnownOutlooks> {
 public:
    KnownOutlooks();
    using Expected = EmergencyOutlook::Expected;
    // Of today's with these patients, if it began now. What isn't known yet is found out, a little in each
    // frame, and `found` tells.
    std::optional<Expected> ask(int kind);
    engine::Signal<> found;

    std::optional<Expected> find(const hospital::Hospital& present, const EmergencyRow& row, int kind) const;
    Expected keep(const hospital::Hospital& present, const EmergencyRow& row, int kind, Expected found);

 private:
    // By what it is: the levels of the rooms, the stars of the staff and so on, the best first.
    using Means = std::map<int, std::vector<int>>;
    static Means meansOf(const hospital::Hospital& hospital);
    static bool isNoWorse(const Means& now, const Means& before);

    struct Known {
        int row = 0, kind = 0;
        std::string makeup;  // and how many others the player lets in
        int patients = 0;    // in the house
        Expected expected;
        Means means = {};  // not kept on the device
    };
    void keepOnDevice() const;
    void live();

    std::vector<Known> known_;
    std::vector<int> asked_;  // of these kinds
    std::optional<EmergencyOutlook> trying_;
    engine::Registration living_;
};
