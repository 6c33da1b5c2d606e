/*
 * Opens a box with two lists, the banned players and the log of who joined or left. showBans ties
 * a view to the box; the view rebuilds its rows when a tab is chosen or UnionBans reports a
 * change. A row's button asks first, and on yes calls forgive or ban. The row itself isn't touched
 * then: it changes with the next report.
 */
#include "ui/unions/ban_list_view.h"

#include <algorithm>
#include <memory>
#include <string>

#include "app/controls/confirm_boxes.h"
#include "app/display.h"
#include "app/unions/union_mgr.h"
#include "data/hospital_name.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/windows/popup.h"
#include "ui/windows/tabs.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

// A deputy neither the leader nor another deputy.
bool mayJudge(const std::string& player) {
    const UnionRecord& own = UnionMgr::getInstance().getUnionInfo();
    const auto member = own.member_list.find(player);
    // A greater title means a lower rank, so equals, the player included, can't be judged. Whoever
    // isn't in the member list has no title to compare, and can be judged by anybody who may lead.
    return own.mayLead() && (member == own.member_list.end() || member->second.title > own.title);
}

// room_ and paper_ are read before the constructor's body draws for the first time, so they hold
// the layout's own heights. fitLonger reckons from these.
class BanListView {
 public:
    BanListView(Panel& box, UnionBans::Tab tab)
        : box_(box), tabs_(box, "tab", 2, [this](int chosen) {
              showItemByType(UnionBans::Tab{chosen});
              widget<engine::List>(box_, "entries").scrollTo({});
          }) {
        changed_ = bans().changed.listen([this] { showItemByType(tab_); });
        showItemByType(tab);
    }

 private:
    static UnionBans& bans() { return UnionBans::getInstance(); }

    void showItemByType(UnionBans::Tab tab) {
        constexpr int joined = 631651, left = 631652, sure_to_forgive = 631649, sure_to_ban = 631650;
        const bool banned = tab == UnionBans::Tab::banned;
        tab_ = tab;
        tabs_.show(static_cast<int>(tab));
        auto& rows = widget<engine::List>(box_, "entries");
        rows.clear();
        if (banned) {
            for (const auto& entry : bans().getUnionBlack())
                addRow("banned", entry, false, fillText(sure_to_forgive, nameOfHospital(entry.name)),
                       [id = entry.pid] { bans().forgive(id); });
        } else {
            for (const auto& passage : bans().getUnionJoinLog()) {
                engine::Node& row =
                    addRow(passage.came ? "came" : "went", passage, passage.came,
                           std::string(getlang(sure_to_ban)), [id = passage.pid] { bans().ban(id); });
                widget<Label>(widget<Panel>(row, "what"), "words")
                    .setText(getlang(passage.came ? joined : left));
                widget<Label>(row, "date").setText(formatDate(passage.time));
            }
        }
        fitLonger(rows, banned);
        engine::Node& party = *box_.find("room_left");
        // Needs the sizes that fitLonger has just arranged: this node shows where the rows leave
        // at least its own height free.
        party.setVisible(!banned && rows.size().height - rows.content().size().height >= party.size().height);
        box_.find("tips")->setVisible(banned);
        box_.find("nobody")->setVisible(banned && bans().getUnionBlack().empty());
    }

    // Both pages are as high as the longer one needs, so that nothing moves when the player turns them.
    void fitLonger(engine::List& rows, bool banned) {
        // Five entries on the longer page give 72 * 5 + 38 = 398, if room_ allows it: 398 for the
        // log, 360 for the banned list above its tips. Three give 254, raised to 262. The clamp
        // needs room_ to be at least 262.
        constexpr float a_row = 72, lowest = 262, for_the_tips = 38;
        const std::size_t most = std::max(bans().getUnionBlack().size(), bans().getUnionJoinLog().size());
        const float high = std::clamp(a_row * static_cast<float>(most) + for_the_tips, lowest, room_);
        auto& paper = widget<Panel>(box_, "paper");
        // An earlier call may have shortened the paper already, so that is counted in. With room_
        // 500, a height of 398 first takes off 102; a later 470 gives -102 + 500 - 470 = -72, and
        // the paper grows by 72.
        const float less = paper.size().height - paper_ + room_ - high;
        rows.setSize({rows.size().width, high - (banned ? for_the_tips : 0)});
        rows.arrange();
        paper.setSize({paper.size().width, paper.size().height - less});
        box_.setSize({box_.size().width, box_.size().height - less});
        box_.arrange();
    }

    // Whoever has gone has left a dark house behind.
    engine::Node& addRow(const char* pattern, const UnionBans::Entry& entry, bool here, std::string question,
                         std::function<void()> act) {
        constexpr int yes = 603521;
        engine::Node& row = widget<engine::List>(box_, "entries")
                                .addItem(engine::makeFromLayout("ui/ui/banlist_ui.layout", pattern));
        widget<engine::Sprite>(row, "house").setImage(housePicture(entry.pid, here));
        widget<Label>(row, "level").setText(std::to_string(entry.lv));
        widget<Label>(row, "name").setText(nameOfHospital(entry.name));
        auto& button = widget<Button>(row, "act");
        button.setVisible(mayJudge(entry.pid));
        button.onClick([this, question = std::move(question), act = std::move(act)] {
            NoticeBox::show(box_, question, std::string(getlang(yes)), act);
        });
        return row;
    }

    Panel& box_;
    Tabs tabs_;
    UnionBans::Tab tab_{};
    // The height of the list when nothing stands below it, and of the paper around it.
    const float room_ = widget<engine::List>(box_, "entries").size().height,
                paper_ = widget<Panel>(box_, "paper").size().height;
    // Declared last and so destroyed first: no change reaches a view whose tabs are already gone.
    engine::Registration changed_;
};

}  // namespace

void showBans(Panel& window, UnionBans::Tab tab) {
    Panel& box = addPopup(window, "ui/ui/banlist_ui.layout");
    // It goes with its box.
    auto view = std::make_shared<BanListView>(box, tab);
    // The view's callbacks hold its address, so it stays in one place on the heap; a shared
    // pointer keeps this lambda copyable.
    box.own(engine::Registration([view = std::move(view)]() mutable { view.reset(); }));
}
