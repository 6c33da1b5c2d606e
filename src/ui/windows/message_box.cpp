/*
 * Fills one question window from the request it holds. A new request replaces the held one and is
 * drawn at once, and the same drawing runs again every half second for requests that bring a
 * keepUp. Confirming empties the request, closes the window and only then runs the callback.
 */
#include "ui/windows/message_box.h"

#include "app/config/dialog_id.h"
#include "app/prices/price_button.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "ui/windows/dialog_manager.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

constexpr int noticeTitle = 600265, finishWithGems = 600752, confirm = 600463;

std::string orElse(const std::string& text, int id) {
    return text.empty() ? std::string(getlang(id)) : text;
}

}  // namespace

MessageBox::MessageBox(Panel& window) : window_(window) {
    for (const char* button : {"confirm", "pay"})
        widget<Button>(window, button).onClick([this] { onConfirm(); });
    constexpr double looks_again = 0.5;
    window.every(looks_again, [this] {
        if (request_.keepUp) engine::stage().onceUntouched(window_, [this] { show(); });
    });
    onOpen({});
}

void MessageBox::asked(const std::any& extra1, const std::any&) {
    // An extra1 of another type gives a null pointer, and the box keeps the request it has.
    if (const auto* request = std::any_cast<MessageBoxRequest>(&extra1)) onOpen(*request);
}

void MessageBox::onOpen(const MessageBoxRequest& request) {
    request_ = request;
    // The notice that led here would lie over the question.
    ToastTips::getInstance().cleanNow();
    show();
}

void MessageBox::show() {
    // From what was asked each time: what went well may not stay so.
    MessageBoxRequest now = request_;
    // It changes the copy alone, so what one pass altered never reaches the next.
    if (request_.keepUp) request_.keepUp(now);
    widget<Label>(window_, "title").setText(orElse(now.title, noticeTitle));
    widget<Label>(window_, "message").setText(orElse(now.content, finishWithGems));

    const bool costs = now.needGems.has_value();
    auto& pay = widget<Button>(window_, "pay");
    if (costs) showPrice(pay, {.gems = *now.needGems});
    // After showPrice, so that words given in the request are what this label ends up with.
    if (!now.confirmText.empty()) widget<Label>(pay, "price").setText(now.confirmText);
    widget<Button>(window_, "confirm").setText(orElse(now.confirmText, confirm));
    // Exactly one of "pay" and "confirm" is seen. Only the presence of needGems counts, so a cost
    // of 0 still shows "pay".
    pay.setVisible(costs);
    window_.find("confirm")->setVisible(!costs);
    window_.find("missing")->setVisible(now.needMoney.has_value());
    if (now.needMoney) widget<Label>(window_, "amount").setText(formatNumber(*now.needMoney));
    window_.arrange();
}

// The request is emptied first: the callback lives on in a local while the window closes, and may
// call onOpen without its new question being wiped afterwards.
void MessageBox::onConfirm() {
    // What follows may open the next window, or this box again with another question.
    const auto confirmed = std::exchange(request_, {}).callBack;
    DialogManager::getInstance().showWindow(DialogId::question, false);
    if (confirmed) confirmed();
}
