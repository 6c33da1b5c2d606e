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

// In the order of their tabs.
struct PageType {
    const char* layout;
    Make make;
};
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
    : window_(window), tabs_(window, "tab", std::size(pages), [this](int tab) { choose(tab); }) {
    changed_ = UnionMgr::getInstance().changed.listen([this] { showStanding(); });
    counted_ = UnionMatch::getInstance().counted.listen([this] { showUnionStatistics(window_); });
    window.every(1, [this] { showStanding(); });
    widget<engine::Button>(window, "help").onClick([&window] { UnionHelpView::show(window); });
    showStanding();
    show(isClosed(last_.tab) ? quests : last_.tab);
}

UnionQuestView::~UnionQuestView() = default;

void UnionQuestView::showStanding() {
    constexpr int quests_left = 609358, is_over = 609380;
    const UnionRace& now = standing();
    showBadge(*window_.find("badge"), UnionMgr::getInstance().getUnionInfo().badge);
    widget<Label>(window_, "medals").setText(formatNumber(now.medals));
    widget<Label>(window_, "left")
        .setText(fillText(quests_left, std::to_string(now.questsLeft()) + "/" + std::to_string(now.most)));
    const auto left = std::max<std::int64_t>(0, now.ends - app().server_time);
    widget<Label>(window_, "clock").setText(now.runs ? formatTime(left) : std::string(getlang(is_over)));
    widget<Panel>(window_, "sheet").arrange();
}

bool UnionQuestView::isClosed(int tab) {
    const bool needs_race = tab == race || tab == rewards;
    return (tab == race && !standing().runs) || (needs_race && !standing().takes_part);
}

void UnionQuestView::choose(int tab) {
    constexpr int not_in_this_race = 609389;
    if (isClosed(tab)) {
        tabs_.show(last_.tab);
        return toast(not_in_this_race);
    }
    show(tab);
}

void UnionQuestView::show(int tab) {
    const PageType& type = pages[tab - 1];
    last_.tab = tab;
    tabs_.show(tab);
    page_.reset();
    if (root_) root_->remove();
    auto& content = widget<Panel>(window_, "content");
    root_ = loadLayout(content, type.layout);
    root_->setPosition({content.size().width / 2, content.size().height / 2});
    page_ = type.make(*root_, window_);
}
