/*
 * Turns the list held by SystemGifts into pages that can each be claimed. The constructor listens
 * and then asks; each announced list goes through reflashData(), which throws the old pages away,
 * calls addGift() for every gift and closes the window if there are none.
 */
#include "ui/notices/system_reward_view.h"

#include <string>

#include "app/config/dialog_id.h"
#include "app/mail/system_gifts.h"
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

System_reward_view::System_reward_view(Panel& window)
    : window_(window), gifts_(widget<engine::PageView>(window, "gifts")) {
    addDots(window, gifts_);
    listed_ = SystemGifts::getInstance().listed.listen([this] { reflashData(); });
    SystemGifts::getInstance().ask();
}

void System_reward_view::reflashData() {
    constexpr int no_gifts = 676085;
    // The pages are rebuilt from nothing each time, so a gift that has left the list leaves the
    // window too.
    gifts_.content().removeChildren();
    for (const SystemGift& gift : SystemGifts::getInstance().gifts()) addGift(gift);
    if (gifts_.pageCount() == 0) {
        // Whoever has just taken the last one knows.
        if (!any_shown_) toast(no_gifts);
        return closeWindow(DialogId::SystemReward);
    }
    // Stays set for the life of the window, so the toast is kept for one that never had a gift to
    // show.
    any_shown_ = true;
    gifts_.arrange();
    window_.arrange();
}

void System_reward_view::addGift(const SystemGift& gift) {
    const auto* const letter = vexa_table_system_reward::get_data(gift.letter);
    auto page = engine::makeFromLayout("ui/ui/system_reward_ui.json", "gift");
    if (letter) widget<engine::Label>(*page, "letter").setText(getlang(letter->text));
    showGoods(*page, gift.item, gift.number);
    auto& claim = widget<engine::Button>(*page, "claim");
    // The button is disabled before take(), so a second tap can't ask for the same gift while its
    // page is still there. The gift is held by value, independent of the list.
    claim.onClick([&claim, gift] {
        claim.setEnabled(false);
        SystemGifts::getInstance().take(gift);
    });
    gifts_.addPage(std::move(page));
}
