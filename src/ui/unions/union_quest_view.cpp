/*
 * Frames the four pages about a union's race: the standing above, tabs, and one page at a time
 * below. A tap or a request from outside goes through choose(), which refuses a closed page with a
 * toast; show() then replaces the page and never refuses, but falls back to one that is open. The
 * page on show is kept in `last_`, which the next window starts from. The standing is refreshed
 * every second and at each change of the union, while the page is rebuilt just when a race starts
 * or ends.
 */
#include "ui/unions/union_quest_view.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "app/app.h"
#include "app/unions/union_match.h"
#include "app/unions/union_mgr.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/unions/quest_board.h"
#include "ui/unions/race_view.h"
#include "ui/unions/rank_view.h"
#include "ui/unions/reward_view.h"
#include "ui/unions/statistics.h"
#include "ui/unions/union_help_view.h"
#include "ui/unions/union_signs.h"

using engine::Label;
using engine::Panel;
using engine::widget;

namespace {

// Boxes lie over the whole window.
using Make = std::unique_ptr<DialogScreen> (*)(Panel& page, Panel& window);

template <class Page>
std::unique_ptr<DialogScreen> make(Panel& page, Panel& window) {
    return std::make_unique<Page>(page, window);
}

// As RacePage counts them.
struct PageType {
    const char* layout;
    Make make;
};
// The order has to follow RacePage, whose values start at 1: ranking is 3 and takes pages[2].
constexpr PageType pages[] = {
    {"ui/ui/union_quests.layout", make<UnionQuestBoard>},
    {"ui/ui/union_race.layout", make<UnionMatchView>},
    {"ui/ui/union_ranking.layout", make<UnionRankView>},
    {"ui/ui/union_rewards.layout", make<UnionRewardView>},
};

const UnionRace& standing() {
    return UnionMgr::getInstance().getUnionInfo().race;
}

}  // namespace

UnionQuestView::UnionQuestView(Panel& window)
    : window_(window), tabs_(window, "tab", std::size(pages), [this](int tab) { choose(RacePage{tab}); }) {
    changed_ = UnionMgr::getInstance().changed.listen([this] {
        showStanding();
        // A page is made for a running race or for none. As long as that stays the same, a change
        // of the union refreshes the figures and leaves the page alone.
        if (shows_race_ != standing().runs) show(last_.page);
    });
    counted_ = UnionMatch::getInstance().counted.listen([this] { showUnionStatistics(window_); });
    window.every(1, [this] { showStanding(); });
    widget<engine::Button>(window, "help").onClick([&window] { UnionHelpView::show(window); });
    showStanding();
    // Not choose(): a remembered page that has closed since then gives way to the quests without a
    // toast.
    show(last_.page);
}

UnionQuestView::~UnionQuestView() = default;

void UnionQuestView::asked(const std::any& page, const std::any&) {
    if (const auto* const wanted = std::any_cast<RacePage>(&page)) choose(*wanted);
}

void UnionQuestView::showStanding() {
    constexpr int quests_left = 609358, is_over = 609380;
    const UnionRace& now = standing();
    const UnionBadge& badge = UnionMgr::getInstance().getUnionInfo().badge;
    showBadge(*window_.find("badge"), badge);
    showPennants(window_, badge);
    widget<Label>(window_, "medals").setText(formatNumber(now.medals));
    widget<Label>(window_, "left")
        .setText(fillText(quests_left, std::to_string(now.questsLeft()) + "/" + std::to_string(now.most)));
    // Once `ends` has passed, the difference would be negative. It becomes 0, and the clock says
    // that the race is over even if `runs` is still set.
    const auto left = std::max<std::int64_t>(0, now.ends - app().server_time);
    widget<Label>(window_, "clock")
        .setText(now.runs && left ? formatTime(left) : std::string(getlang(is_over)));
    widget<Panel>(window_, "sheet").arrange();
    window_.find("tab3")->find("new")->setVisible(now.place_waits);
    window_.find("tab4")->find("new")->setVisible(now.rewards_wait > 0);
}

bool UnionQuestView::isClosed(RacePage page) {
    // What waits is from the last race, wherever the player belongs now.
    const bool needs_race = page == RacePage::race || (page == RacePage::rewards && !standing().rewards_wait);
    // For a union that takes no part, the race is closed; the rewards are closed with none
    // waiting, but open with 2 waiting. Quests and ranking are never closed.
    return (page == RacePage::race && !standing().runs) || (needs_race && !standing().takes_part);
}

void UnionQuestView::choose(RacePage page) {
    constexpr int not_in_this_race = 609389, race_is_over = 691508;
    if (isClosed(page)) {
        // The page on show hasn't changed, so the tabs go back to it.
        tabs_.show(static_cast<int>(last_.page));
        return toast(standing().runs ? not_in_this_race : race_is_over);
    }
    show(page);
}

void UnionQuestView::show(RacePage page) {
    // Whoever has watched the race sees how it ended.
    const bool is_over = page == RacePage::race && !standing().runs;
    // The race's end is tested first: isClosed() is true for the race then as well, and would lead
    // to the quests instead of the ranking.
    last_.page = is_over ? RacePage::ranking : isClosed(page) ? RacePage::quests : page;
    shows_race_ = standing().runs;
    const int tab = static_cast<int>(last_.page);
    const PageType& type = pages[tab - 1];
    tabs_.show(tab);
    // The page was made with a reference to its root, so it is destroyed before the root is
    // removed.
    page_.reset();
    if (root_) root_->remove();
    auto& content = widget<Panel>(window_, "content");
    root_ = loadLayout(content, type.layout);
    root_->setPosition({content.size().width / 2, content.size().height / 2});
    page_ = type.make(*root_, window_);
}
