/*
 * Lists the players who ask to join the own union, with buttons to look at, accept or refuse each.
 * Accepting and refusing go to UnionMgr, and the list isn't touched here: showAll rebuilds it from
 * the record when changed fires. The two buttons for bans work the same way, through UnionBans and
 * its asked signal.
 */
#include "ui/unions/union_applications.h"

#include <string>
#include <utility>

#include "app/config/dialog_id.h"
#include "app/unions/union_bans.h"
#include "app/unions/union_mgr.h"
#include "app/views/windows.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/unions/ban_list_view.h"

using engine::Button;
using engine::widget;

UnionApplications::UnionApplications(engine::Panel& page, UnionPages& pages) : page_(page) {
    auto& bans = UnionBans::getInstance();
    // A tap just asks. The listener below opens the list, on the tab that the signal names.
    widget<Button>(page, "banned").onClick([&bans] { bans.ask(UnionBans::Tab::banned); });
    widget<Button>(page, "log").onClick([&bans] { bans.ask(UnionBans::Tab::passages); });
    // Holds pages by reference, so pages has to outlive this listener.
    asked_ = bans.asked.listen([&pages](UnionBans::Tab tab) { showBans(pages.window(), tab); });
    changed_ = UnionMgr::getInstance().changed.listen([this] { showAll(); });
    showAll();
}

void UnionApplications::showAll() {
    constexpr int would_like_to_join = 609330;
    auto& unions = UnionMgr::getInstance();
    const UnionRecord& own = unions.getUnionInfo();
    page_.find("nobody")->setVisible(own.apply_info.empty());
    auto& rows = widget<engine::List>(page_, "applicants");
    rows.clear();
    for (const auto& [id, name] : own.apply_info) {
        auto row = engine::makeFromLayout("ui/ui/union_applications.layout", "one");
        // Many hospitals are called the same: whoever comes up a row is somebody else.
        row->setName(id);
        widget<engine::Label>(*row, "words").setText(fillText(would_like_to_join, nameOfHospital(name)));
        // Each handler keeps its own copy of the id, because the loop's one refers into
        // apply_info, which can change while the row stands.
        widget<Button>(*row, "profile").onClick([id = id] { openWindow(DialogId::player, id); });
        widget<Button>(*row, "accept").onClick([&unions, id = id] { unions.accept(id); });
        widget<Button>(*row, "refuse").onClick([&unions, id = id] { unions.refuse(id); });
        row->find("answers")->setVisible(own.mayLead());
        rows.addItem(std::move(row));
    }
    rows.arrange();
}
