/*
 * Lays out what the season pass has paid, taken from SeasonPass::gains(), in rows of six, and
 * makes the window as high as its rows need. Staff show a portrait, other things are drawn by
 * makeGoods().
 */
#include "ui/events/season_pass_reward.h"

#include <algorithm>
#include <string>

#include "app/config/dialog_id.h"
#include "app/events/season_pass.h"
#include "app/views/goods.h"
#include "app/views/windows.h"
#include "data/staff.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/staff/staff_facts.h"

using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/superpass_pop_ui.layout";

engine::NodePtr makeFace(const EmployeeRow& kind) {
    auto face = engine::makeFromLayout(layout, "face");
    widget<engine::Sprite>(*face, "portrait").setImage(portraitOf(kind));
    return face;
}

}  // namespace

SeasonPassReward::SeasonPassReward(engine::Panel& window) {
    constexpr std::size_t in_a_row = 6, most_rows = 4;
    constexpr float row_height = 88, around = 160;
    widget<engine::Button>(window, "ok").onClick([] { closeWindow(DialogId::pass_reward); });
    auto& list = widget<engine::List>(window, "gains");
    engine::Panel* row = nullptr;
    int place = 0;
    for (const auto& [kind, item, number] : SeasonPass::getInstance().gains()) {
        // Places 0, 6 and 12 open a new row, so row is set before the first thing is put in it.
        if (place++ % in_a_row == 0)
            row = static_cast<engine::Panel*>(&list.addItem(engine::makeFromLayout(layout, "six")));
        // Staff without a row in EmployeeRow fall back to makeGoods().
        const auto* const somebody = kind == season_pass::kind::staff ? EmployeeRow::get(item) : nullptr;
        row->adopt(somebody ? makeFace(*somebody) : makeGoods(item, number));
    }
    // As high as it has rows, up to where they scroll.
    const float high =
        row_height * static_cast<float>(std::clamp<std::size_t>(list.items().size(), 1, most_rows));
    // 13 things make 3 rows, 264 for the list and 424 for the window; none at all still gives the
    // height of one row, and 25 make 5 rows but stay at 352.
    list.setSize({list.size().width, high});
    list.arrange();
    window.setSize({window.size().width, high + around});
    window.arrange();
}
