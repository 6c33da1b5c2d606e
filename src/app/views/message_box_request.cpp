#include "app/views/message_box_request.h"

#include "data/lang.h"
#include "data/utils.h"

namespace {

std::string words(int id) {
    return std::string(getlang(id));
}

}  // namespace

MessageBoxRequest MessageBoxRequest::gemShortage(std::int64_t missing) {
    return {.title = words(600004), .content = fillText(600005, missing)};
}

MessageBoxRequest MessageBoxRequest::coinShortage(std::int64_t missing) {
    return {.title = words(600002), .content = fillText(696800, formatNumber(missing))};
}

MessageBoxRequest MessageBoxRequest::moneyShortage(std::int64_t missing, int gems,
                                                   std::function<void()> pay) {
    return {.title = words(600002),
            .content = words(600008),
            .callBack = std::move(pay),
            .needGems = gems,
            .needMoney = missing};
}

void MessageBoxRequest::goOn() {
    title = words(696500);
    content = words(696501);
    needGems.reset();
    needMoney.reset();
}
