/*
 * Lists what the pass has given, in a window that receives the gains through asked(). Each gain
 * becomes one tile, and the tiles are packed into rows inside a scrolling list.
 */
#include "ui/events/super_pass_reward.h"

#include <string>
#include <vector>

#include "app/config/game_config.h"
#include "app/events/super_pass.h"
#include "app/views/goods.h"
#include "app/views/windows.h"
#include "data/staff.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/staff/staff_facts.h"

using engine::widget;

SuperPassReward::SuperPassReward(engine::Panel& window) : window_(window) {
    widget<engine::Button>(window, "ok").onClick([] { closeWindow(DialogId::SUMMBEROVERPOPO); });
}

void SuperPassReward::asked(const std::any& gains, const std::any&) {
    constexpr const char* layout = "ui/ui/superpass_pop_ui.json";
    constexpr std::size_t in_a_row = 6;
    const auto* const all = std::any_cast<std::vector<PassGain>>(&gains);
    auto& list = widget<engine::List>(window_, "gains");
    list.clear();
    engine::Panel* row = nullptr;
    // Gains of an unexpected type leave the list empty. A new row starts at every sixth gain, so
    // 13 gains fill rows of 6, 6 and 1; the first gain always makes a row before anything is put
    // into it.
    for (std::size_t i = 0; all && i < all->size(); ++i) {
        if (i % in_a_row == 0)
            row = static_cast<engine::Panel*>(&list.addItem(engine::makeFromLayout(layout, "six")));
        const auto& [kind, item, number] = (*all)[i];
        const bool is_staff = kind == season_pass::kind::staff;
        auto& thing = row->adopt(makeGoods(item, is_staff ? 0 : number));
        // For staff the item is an id in the employee table, so the icon becomes that person's
        // portrait.
        if (is_staff)
            widget<engine::Sprite>(thing, "icon").setImage(portraitOf(*vexa_table_employee::get_data(item)));
    }
    list.arrange();
}
