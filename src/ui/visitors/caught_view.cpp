/*
 * Plays the caught thief's animation and grants the coins he carried. The constructor sets up only
 * the picture. The amount comes later through asked(), which reports the grant to the server at
 * once and leaves it to the buttons to show the reward and close the window.
 */
#include "ui/visitors/caught_view.h"

#include <string>

#include "app/server_link.h"
#include "app/views/reward_animate.h"
#include "app/views/windows.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/frames.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"

using engine::Panel;
using engine::widget;

namespace {

constexpr int all_right = 502602;
constexpr double frame_seconds = 1.0 / 12;

void claim(int loot) {
    auto& server = ServerLink::getInstance();
    server.report("item_grant", {{"m_id", std::to_string(money_item)}, {"m_type", "3"}, {"m_num", loot}});
    server.report("expansion_visit_done", {{"type", "2"}});
}

}  // namespace

CaughtView::CaughtView(Panel& window) : window_(window) {
    auto& place = widget<Panel>(window, "picture");
    auto& thief = place.add<engine::Sprite>();
    thief.setPosition({place.size().width / 2, place.size().height / 2});
    thief.setFlipped(true);
    thief.run(engine::repeatForever(
        engine::animate(engine::Frames("expansion_store/caught", "caught"), frame_seconds)));
}

void CaughtView::asked(const std::any& coins, const std::any&) {
    // The opener must pass exactly an int: with another type, even long, any_cast throws
    // std::bad_any_cast.
    const int loot = std::any_cast<int>(coins);
    widget<engine::Label>(window_, "loot").setText("+" + formatNumber(loot));
    if (loot > 0) {
        claim(loot);
    } else {
        widget<engine::Button>(window_, "take").setText(getlang(all_right));
    }
    for (const char* button : {"take", "close"}) {
        // The lambda copies loot because it runs after asked() has returned. The click sends no
        // second claim, since claim() has already run.
        widget<engine::Button>(window_, button).onClick([loot] {
            RewardAnimate::getInstance().showReward(money_item, loot);
            closeWindow(DialogId::caught);
        });
    }
    window_.arrange();
}
