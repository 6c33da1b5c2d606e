#include "app/views/paying.h"

#include <utility>

#include "app/dataModel/hospital_info.h"
#include "app/views/message_box_request.h"
#include "app/views/windows.h"

bool hasGems(std::int64_t gems) {
    const std::int64_t missing = gems - HospitalInfo::getInstance().GetGold();
    if (missing <= 0) return true;
    askPlayer(MessageBoxRequest::gemShortage(missing));
    return false;
}

void afford(const Price& price, std::function<void(bool in_gems)> buy) {
    const Price paid = paidWith(HospitalInfo::getInstance().GetMoney(), price);
    if (!hasGems(paid.gems)) return;
    if (paid == price) return buy(false);
    askPlayer(MessageBoxRequest::moneyShortage(price.money - paid.money, static_cast<int>(paid.gems),
                                               [buy = std::move(buy)] { buy(true); }));
}
