#include "app/contests/emergency_outlook.h"

#include <variant>

#include "hospital/sources.h"

EmergencyOutlook::EmergencyOutlook(const hospital::Hospital& present, const EmergencyRow& row, int kind)
    : preview_(present), ends_(present.now + hospital::seconds(row.time)), expected_(row.num) {
    openArrivals(preview_.hospital, hospital::Hospital::emergency,
                 {.kind = kind, .most = row.num, .frequency = row.frequency});
}

void EmergencyOutlook::live(hospital::Step steps) {
    hospital::Hospital& hospital = preview_.hospital;
    for (; steps > 0 && !isOver(); --steps) {
        for (const hospital::Happening& one : preview_.step()) {
            const auto* const left = std::get_if<hospital::Left>(&one);
            if (!left || left->event != PatientEvent::emergency || left->ending == hospital::silently)
                continue;
            ++gone_;
            if (left->ending == hospital::cured) {
                ++cured_;
            } else {
                setbacks_.count(*left);
            }
        }
        if (hospital.now % hospital::seconds(1) == 0) setbacks_.watch(hospital, PatientEvent::emergency);
    }
}

bool EmergencyOutlook::isOver() const {
    return preview_.hospital.now >= ends_ || gone_ >= expected_;
}
