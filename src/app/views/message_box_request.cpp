#include "app/views/message_box_request.h"

#include "app/views/windows.h"
#include "data/lang.h"

namespace {

// It has a number, and no window yet.
constexpr int gem_shop = 18;

std::string words(int id) {
    return std::string(getlang(id));
}

}  // namespace

MessageBoxRequest MessageBoxRequest::gemShortage() {
    return {.title = words(600004),
            .content = words(600005),
            .callBack = [] { openWindow(gem_shop); },
            .confirmText = words(600006)};
}

MessageBoxRequest MessageBoxRequest::moneyShortage(std::int64_t missing, int gems,
                                                   std::function<void()> pay) {
    return {.title = words(600002),
            .content = words(600008),
            .callBack = std::move(pay),
            .needGlod = gems,
            .needMoney = missing};
}
