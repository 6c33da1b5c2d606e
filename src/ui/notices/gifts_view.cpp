/*
 * Shows the waiting server gifts as pages and lets the player claim them one by one. The
 * constructor asks SystemGifts for the list, and every announcement of it makes refreshData()
 * build all pages anew through addGift(). When the list is empty, the window closes itself.
 */
#include "ui/notices/gifts_view.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/mail/system_gifts.h"
#include "app/views/claimed.h"
#include "app/views/goods.h"
#include "app/views/toast_tips.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/letters.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/windows/tabs.h"

using engine::Panel;
using engine::widget;

GiftsView::GiftsView(Panel& window) : window_(window), gifts_(widget<engine::PageView>(window, "gifts")) {
    addDots(window, gifts_);
    // Registered before ask(), so that the answer finds a listener.
    listed_ = SystemGifts::getInstance().listed.listen([this] { refreshData(); });
    SystemGifts::getInstance().ask();
}

void GiftsView::refreshData() {
    constexpr int no_gifts = 676085;
    gifts_.content().removeChildren();
    for (const SystemGift& gift : SystemGifts::getInstance().gifts()) addGift(gift);
    if (gifts_.pageCount() == 0) {
        // Whoever has just taken the last one knows.
        if (!any_shown_) toast(no_gifts);
        return closeWindow(DialogId::gifts);
    }
    any_shown_ = true;
    gifts_.arrange();
    window_.arrange();
}

void GiftsView::addGift(const SystemGift& gift) {
    const auto* const letter = LetterRow::get(gift.letter);
    auto page = engine::makeFromLayout("ui/ui/system_reward_ui.layout", "gift");
    // A gift whose letter has no row still gets its page and can be claimed.
    if (letter) widget<engine::Label>(*page, "letter").setText(getlang(letter->text));
    enlargeGoods(*page, 1.4f);
    showGoods(*page, gift.item, gift.number);
    // The gift is copied, as the list may have changed by the time of the tap. The card is stamped
    // before take(), because a new list removes all pages.
    widget<engine::Button>(*page, "claim").onClick([gift, &card = *page] {
        stampClaimed(card);
        SystemGifts::getInstance().take(gift);
    });
    gifts_.addPage(std::move(page));
}
