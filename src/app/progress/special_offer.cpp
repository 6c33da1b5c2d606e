#include "app/progress/special_offer.h"

#include "app/app.h"
#include "app/config/button_id.h"
#include "app/dataModel/hospital_info.h"
#include "app/net_sock.h"
#include "net/events.h"
#include "net/message_handler.h"
#include "net/protoagent.h"
#include "shell/shell.h"

namespace {

constexpr int from_level = 3;
constexpr std::int64_t offer_lasts = 7200, between_offers = 259200;

void showButton(bool visible) {
    MessageHandler::getInstance().sendMsg(g_c2c_show_menubtn_byid{visible, ButtonId::SALES});
}

}  // namespace

SpecialOffer::SpecialOffer()
    : listening_(protoagent::getInstance().listen(
          *this, {{"get_pay_sales_time_resp", &SpecialOffer::get_pay_sales_time_resp},
                  {"set_pay_sales_time_resp", &SpecialOffer::set_pay_sales_time_resp}})) {}

void SpecialOffer::payActive() {
    if (shell().platform() != "android" || app().channel != "ysdk") return;
    const auto& hospital = HospitalInfo::getInstance();
    if (hospital.GetIsPay()) return net_sock::getInstance().send("get_pay_sales_time");
    if (hospital.GetLevel() >= from_level) showButton(true);
}

void SpecialOffer::get_pay_sales_time_resp(const Value& answer) {
    const bool is_known = answer["sec"].exists() && answer["sec"].text() != "-1";
    const std::int64_t since = answer["sec"].integer(), now = app().server_time;
    if (!is_known || now - since > between_offers) return net_sock::getInstance().send("set_pay_sales_time");
    if (now - since <= offer_lasts)
        showButton(now - HospitalInfo::getInstance().GetLastPayTime() > between_offers);
}

void SpecialOffer::set_pay_sales_time_resp(const Value& answer) {
    if (answer["result"].boolean()) showButton(true);
}
