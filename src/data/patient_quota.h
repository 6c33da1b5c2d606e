// More patients for today: the first two of three offers take coins, and the last one gems.
#pragma once

#include <algorithm>

#include "data/patients.h"
#include "data/prices.h"

// After so many purchases today. Ten cost the same, and each one after them a twentieth of that more than the
// one before.
inline Price morePatientsPrice(const PatientFlowRow& today, int offer, int purchases) {
    if (offer == 3) return {.gems = 30};
    const long long first_price = offer == 1 ? today.cost1 : today.cost2,
                    dearer = std::max(0, purchases - 10);
    return {.money = first_price + (first_price * dearer * 5 + 99) / 100};
}
// The report of a day leaves so many out of its count. None of them has changed a price.
inline constexpr int purchases_untold = 5;
