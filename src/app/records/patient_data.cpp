/*
 * Refills the shared record of patient kinds from the patient table; without a hospital module the
 * level counts as 0.
 */
#include "app/records/patient_data.h"

#include "app/app.h"
#include "data/patients.h"
#include "net/interfaces.h"
#include "net/interfaces/hospital_info.h"

namespace {

// Comes only with an event of its own.
constexpr int never_by_level = 300011;

}  // namespace

const patient_data& initPatient() {
    auto* hospital = EventDelegate::get<interfaces::HospitalInfo>();
    const int level = hospital ? hospital->GetLevel() : 0;
    auto& data = app().record<patient_data>();
    // The record is never reset, so kinds from a higher level would otherwise stay.
    data.kinds.clear();
    for (const auto& row : vexa_table_patient::get_all_data()) {
        // Opened at level 3, a row gets 2 in a hospital of level 5.
        if (row.unlock_level <= level && row.id != never_by_level)
            data.kinds[row.id] = level - row.unlock_level;
    }
    return data;
}
