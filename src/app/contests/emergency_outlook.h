#pragma once

#include <optional>
#include <vector>

#include "app/contests/setbacks.h"
#include "data/patients.h"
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
