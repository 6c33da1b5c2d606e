/*
 * Weighs the applicants who can be hired for coins, first doctors and then nurses, and returns the
 * one who teaches most for the price. The recruiting list is cut down to the lowest price for each
 * number of stars, and bestPlaceFor tells what such a newcomer would bring.
 */
#include "app/progress/best_applicant.h"

#include <algorithm>
#include <map>

#include "app/hospital_info.h"
#include "app/staff/staff_roster.h"
#include "data/applicants.h"
#include "data/patients.h"
#include "data/prices.h"

std::optional<Applicant> bestApplicant(long long money) {
    auto& staff = StaffRoster::getInstance();
    const auto* const limits = PatientFlowRow::of(HospitalInfo::getInstance().getLevel());
    if (!limits || static_cast<int>(staff.getMembers().size()) >= limits->max_staff) return std::nullopt;
    std::optional<Applicant> best;
    for (const int job : {1, 2}) {
        // What somebody brings goes by the stars.
        std::map<int, long long> cheapest;
        for (const EmployeeRow* const one : staff.getRecruitListByType(job)) {
            const int stars = staff.starOfRecruit(*one);
            const Price price = applicantPrice(*one, stars);
            if (price.gems || price.money > money || std::ranges::count(staff.getRecruited(), one->id))
                continue;
            // try_emplace leaves a price that is already there, so the next line has to lower it:
            // after 900 and then 700 for three stars, 700 stays.
            long long& least = cheapest.try_emplace(stars, price.money).first->second;
            least = std::min(least, price.money);
        }
        for (const auto& [star, cost] : cheapest) {
            const auto place = bestPlaceFor(job, star);
            if (place && place->more.isWorthIt() &&
                (!best || place->more.byCoin(cost) > best->more.byCoin(best->cost)))
                best = Applicant{job, cost, place->more};
        }
    }
    return best;
}
