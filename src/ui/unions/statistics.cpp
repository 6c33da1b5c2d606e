/*
 * Opens a box over the window and gives each member that UnionMatch holds a row with level, name,
 * quests and points. It reads the members once, on opening, and doesn't follow later changes.
 */
#include "ui/unions/statistics.h"

#include <string>

#include "app/unions/union_match.h"
#include "app/views/fit_rows.h"
#include "data/hospital_name.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/popup.h"

using engine::Label;
using engine::widget;

void showUnionStatistics(engine::Panel& window) {
    // Used twice: the box comes from this layout, and so does each row, from its "member"
    // template.
    constexpr const char* layout = "ui/ui/union_statistics.layout";
    engine::Panel& box = addPopup(window, layout);
    auto& list = widget<engine::List>(box, "list");
    for (const auto& member : UnionMatch::getInstance().members()) {
        auto& row = list.addItem(engine::makeFromLayout(layout, "member"));
        widget<Label>(row, "star").setText(std::to_string(member.level));
        widget<Label>(row, "name").setText(nameOfHospital(member.name));
        widget<Label>(row, "quests")
            .setText(std::to_string(member.quests) + "/" + std::to_string(member.most_quests));
        widget<Label>(row, "points").setText(formatNumber(member.points));
    }
    // Comes after the loop, when all rows are in the list.
    fitRows(box, list);
}
