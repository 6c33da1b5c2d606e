/*
 * Puts a sign for waiting server gifts beside the mailbox on the map. begin() has showGiftBox()
 * run at once, and again whenever the list of gifts or the hospital changes. The sign is made when
 * it is first needed; after that it is only switched through Heralds. A tap on it opens the gifts
 * window.
 */
#include "ui/notices/gift_sign.h"

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/mail/system_gifts.h"
#include "app/map/entry_building.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/views/heralds.h"
#include "app/views/windows.h"
#include "engine/animation.h"
#include "engine/sprite.h"
#include "engine/widgets/tap.h"

namespace {

constexpr engine::Point from_mailbox{-46, -16}, on_the_gift{0, 46};
constexpr float small = 0.6f;

}  // namespace

void GiftSign::begin() {
    listed_ = SystemGifts::getInstance().listed.listen([this] { showGiftBox(); });
    changed_ = app().hospital_changed.listen([this] { showGiftBox(); });
    showGiftBox();
}

void GiftSign::showGiftBox() {
    const bool any = app().isMyCity && !SystemGifts::getInstance().gifts().empty();
    if (sign_) return Heralds::getInstance().show(Herald::server_gift, *sign_, any);
    const EntryBuilding* const mailbox = ObjectsLoader::getInstance().building("mailbox");
    engine::Node* const map = MapMgr::getInstance().getMap();
    // If the mailbox or the map isn't there yet, nothing is kept, and the next signal tries again.
    if (!any || !mailbox || !map) return;
    auto& gift = map->add<engine::Sprite>("event/system_reward_model.png");
    gift.setZ(over_map::sign);
    gift.setScale(small);
    gift.setPosition(mailbox->position() + from_mailbox);
    auto& mascot = addLoop(gift, "event/system_reward_icon", 1.0 / 12);
    // Counted from the gift's own corner: a picture of 100 by 80 puts the mascot at (50, 40 + 46)
    // = (50, 86).
    mascot.setPosition(engine::Point{gift.size().width / 2, gift.size().height / 2} + on_the_gift);
    engine::onTap(gift, [] { openWindow(DialogId::gifts); });
    sign_ = gift;
    Heralds::getInstance().show(Herald::server_gift, gift, true);
}
