#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/contests/emergency_outlook.h"

// What has been found out about emergencies. The same hospital is told the same again, also after a new
// start, and one that has only become better never less.
class KnownEmergencies {
 public:
    using Expected = EmergencyOutlook::Expected;
    // What this device has kept.
    void remember();

    std::optional<Expected> find(const hospital::Hospital& present, const EmergencyRow& row, int kind) const;
    // However many patients are in the house.
    bool isKnownFor(const hospital::Hospital& present, const EmergencyRow& row, int kind) const;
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
    template <class Fits>
    std::optional<Expected> lastWith(const EmergencyRow& row, int kind, Fits fits) const;
    void keepOnDevice() const;

    std::vector<Known> known_;
};
