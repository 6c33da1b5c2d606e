#include "app/progress/best_applicant.h"

#include <algorithm>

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
        int star = 0;
        long long cost = 0;
        for (const EmployeeRow* const one : staff.getRecruitListByType(job)) {
            const int stars = staff.starOfRecruit(*one);
            const Price price = applicantPrice(*one, stars);
            if (price.gems || price.money > money || std::ranges::count(staff.getRecruited(), one->id))
                continue;
            if (stars < star || (stars == star && price.money >= cost)) continue;
            star = stars;
            cost = price.money;
        }
        const auto place = star ? bestPlaceFor(job, star) : std::nullopt;
        if (place && (!best || place->more.experience > best->more.experience))
            best = Applicant{job, cost, place->more};
    }
    return best;
}
