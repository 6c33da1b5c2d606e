/*
 * Keeps the day's patient numbers in the PatientLimit record in step with the server. A full
 * answer comes at the start, on each new day and with each level told; smaller messages change
 * single counters in between, and a purchase adds its patients directly. Each of them raises
 * changed(). Comparing the record before and after an update tells whether the limit was just
 * reached or a full day has given way to one with room.
 */
#include "app/progress/patient_quota.h"

#include <algorithm>

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/records/patient_limit.h"
#include "app/server_link.h"
#include "app/views/answers.h"
#include "app/views/attention.h"
#include "app/views/send_once.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/patient_quota.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "framework/serialize.h"
#include "net/server_messages.h"

namespace {

constexpr int offer_names = 606205, patients_came = 606307;

PatientLimit& today() {
    return app().record<PatientLimit>();
}

// What the day has brought so far, as far as the message tells.
void takeCounters(const Value& day) {
    const auto take = [&day](const char* name, auto& number) {
        // A number that the message leaves out keeps its value; reading it anyway would wipe it.
        // The cast follows the type of each field.
        if (day[name].exists()) number = static_cast<std::decay_t<decltype(number)>>(day[name].integer());
    };
    take("hpsn", today().cured);
    take("hpdn", today().died);
    take("hpgn", today().sent_away);
    take("hpen", today().unhelped);
    take("money", today().money);
    take("learned", today().learned);
    take("learned_before", today().learned_yesterday);
    take("extra_num", today().extra_patients);
    take("left", today().left);
}

void tellOfLimit() {
    Attention::getInstance().tell(News::limit, [] {
        // Asked again when its turn comes: patients may have been added since the news was queued,
        // and then no window opens.
        if (today().left <= 0) openWindow(DialogId::patient_limit);
        return nullptr;
    });
}

}  // namespace

void PatientQuota::begin() {
    using Quota = PatientQuota;
    listening_.push_back(
        ServerMessages::getInstance().listen(*this, {{"add_union_more_patient_resp", &Quota::onCounters},
                                                     {"update_limit_data_resp", &Quota::onCounters},
                                                     {"get_limit_data_resp", &Quota::onLimitData},
                                                     {"add_more_patient_resp", &Quota::onAddMorePatient}}));
    listening_.push_back(HospitalTime::getInstance().day_began.listen([this] { ask(); }));
    // More may come with each level.
    listening_.push_back(HospitalInfo::getInstance().level_told.listen([this](int, int) { ask(); }));
    ask();
}

void PatientQuota::ask() const {
    ServerLink::getInstance().send("get_limit_data");
}

void PatientQuota::onLimitData(const Value& message) {
    const Value day = unserialize(message["rs"]);
    // Has to be taken before takeCounters() writes the new number over it.
    const bool was_over = today().left == 0;
    today().id = day["id"].whole();
    takeCounters(day);
    // Needs the id stored just above. If the table has no row for it, the former maximum stays.
    if (const auto* const row = PatientFlowRow::get(today().id)) today().max = row->cap;
    today().purchases = std::clamp(day["buy_num"].whole(), 0, 1000) + purchases_untold;
    today().seconds_to_next_day = day["r_time"].whole();
    // Kept as a moment, so that secondsLeft() needs no timer: told 300 seconds at 1000, it is
    // 1300, and at 1250 there are 50 left.
    renewed_at_ = HospitalTime::getInstance().getServerTimeList().now + today().seconds_to_next_day;
    changed();
    // The window itself asks too: it isn't opened for that.
    if (today().left <= 0 && !was_over) tellOfLimit();
    if (today().left > 0 && was_over) renewed();
}

void PatientQuota::onCounters(const Value& message) {
    const bool had_some = today().left > 0;
    takeCounters(message);
    changed();
    // Only the step from some to none opens the window; further messages at zero don't repeat it.
    if (had_some && today().left == 0) tellOfLimit();
}

int PatientQuota::secondsLeft() const {
    return static_cast<int>(std::max<std::int64_t>(0, renewed_at_ - app().server_time));
}

int PatientQuota::nameOf(int offer) {
    // Offers count from 1, so offer 1 has text 606205 and offer 3 has 606207.
    return offer_names + offer - 1;
}

Price PatientQuota::priceOf(int offer) {
    const auto* const flow = PatientFlowRow::of(HospitalInfo::getInstance().getLevel());
    // The price depends on the hospital's level and on how much was bought today; a level without
    // a row gives an empty price.
    return flow ? morePatientsPrice(*flow, offer, today().purchases) : Price();
}

void PatientQuota::buy(int offer) const {
    sendOnce("add_more_patient", {{"tp", offer}});
}

void PatientQuota::onAddMorePatient(const Value& message) {
    if (!doneOrTold(message["ret"])) return;
    // The offer is held between 1 and 3, because it picks a text below.
    const int offer = std::clamp(message["tp"].whole(), 1, offers), patients = message["p_num"].whole();
    const engine::Size screen = engine::stage().size();
    ToastTips::getInstance().addItem(fillText(patients_came, getlang(nameOf(offer)), patients),
                                     engine::Point{screen.width / 2, 56});
    // A count below zero mustn't eat up what was bought: with -2 left and 20 new ones there are
    // 20, not 18.
    today().left = std::max(0, today().left) + patients;
    // Only the last offer, the one for gems, counts as extra patients.
    if (offer == offers) today().extra_patients += patients;
    today().purchases = message["buy_num"].whole();
    changed();
}
