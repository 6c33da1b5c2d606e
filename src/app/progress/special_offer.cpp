/*
 * Decides on one shop's platform whether the button to the offers shows. Whoever has never paid
 * gets it by level alone, without the server. For the others payActive() asks when the last offer
 * began; the answer either shows the button or asks the server to start a new offer, whose answer
 * shows it.
 */
#include "app/progress/special_offer.h"

#include "app/app.h"
#include "app/config/button_id.h"
#include "app/hospital_info.h"
#include "app/server_link.h"
#include "data/offers.h"
#include "net/client_events.h"
#include "net/events.h"
#include "net/server_messages.h"
#include "shell/shell.h"

namespace {

constexpr int from_level = 3;
constexpr std::int64_t offer_lasts = 7200;

void showButton(bool visible) {
    ClientEvents::getInstance().post(ShowButton{visible, ButtonId::offers});
}

}  // namespace

SpecialOffer::SpecialOffer()
    : listening_(ServerMessages::getInstance().listen(
          *this, {{"get_pay_sales_time_resp", &SpecialOffer::onPaySalesTime},
                  {"set_pay_sales_time_resp", &SpecialOffer::onSetPaySalesTime}})) {}

void SpecialOffer::payActive() {
    if (shell().platform() != "android" || app().channel != "ysdk") return;
    const auto& hospital = HospitalInfo::getInstance();
    if (hospital.hasPaid()) return ServerLink::getInstance().send("get_pay_sales_time");
    if (hospital.getLevel() >= from_level) showButton(true);
}

void SpecialOffer::onPaySalesTime(const Value& answer) {
    const bool is_known = answer["sec"].exists() && answer["sec"].text() != "-1";
    const std::int64_t since = answer["sec"].integer(), now = app().server_time;
    // An unknown start must be caught first, since the number read from it means nothing. An offer
    // that began 7200 seconds ago still counts as running; after that, until
    // seconds_between_specials have passed, nothing is posted.
    if (!is_known || now - since > seconds_between_specials)
        return ServerLink::getInstance().send("set_pay_sales_time");
    if (now - since <= offer_lasts)
        showButton(now - HospitalInfo::getInstance().getLastPayTime() > seconds_between_specials);
}

void SpecialOffer::onSetPaySalesTime(const Value& answer) {
    if (answer["result"].boolean()) showButton(true);
}
