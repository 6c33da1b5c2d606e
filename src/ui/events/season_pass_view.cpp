/*
 * Runs the season pass window with its two tabs, the track of rewards and the list of quests. The
 * constructor builds the steps of the track once; showAll() then repaints them whenever SeasonPass
 * reports a change, while the quest cells are thrown away and made anew. Mere progress comes
 * through counted to showCounts(), which moves the figures in the cells that stand. Taps go to
 * SeasonPass, from which levels, claims and counts are read again, and staff_ keeps the chosen
 * employee for both the choice box and claimAll().
 */
#include "ui/events/season_pass_view.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <string>
#include <utility>

#include "app/controls/confirm_boxes.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/views/claimed.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/staff.h"
#include "data/utils.h"
#include "engine/animation.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "ui/events/season_pass_premium.h"
#include "ui/help/window_help.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/state_bar.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;
using season_pass::Track;

namespace {

constexpr const char* layout = "ui/ui/superpass_ui.layout";
constexpr int rewards_tab = 1, quests_tab = 2;
// Has to match the steps in the layout, as the band, the bar and the scrolling all reckon with it.
constexpr float step_width = 128;

SeasonPass& pass() {
    return SeasonPass::getInstance();
}

const char* nameOf(Track track) {
    return track == Track::premium ? "premium" : "normal";
}

// Finished ones come first, then those that are nearest; what is still hidden stands at the end.
std::vector<std::size_t> inOrder(const std::vector<PassQuest>& quests) {
    std::vector<std::size_t> places(quests.size());
    std::iota(places.begin(), places.end(), 0);
    // Higher numbers come first: 40 percent, hidden, finished and 90 percent come out as places 2,
    // 3, 0, 1, and equal ones keep their order. The places stay indexes into quests, as collect()
    // needs them.
    std::ranges::stable_sort(places, std::greater(), [&](std::size_t place) {
        const PassQuest& quest = quests[place];
        return quest.is_finished ? 200 : quest.is_hidden ? -1 : quest.tally.percent();
    });
    return places;
}

}  // namespace

SeasonPassView::SeasonPassView(Panel& window)
    : window_(window), tabs_(window, "tab", quests_tab, [this](int tab) { turnTo(tab); }) {
    constexpr int help = 631826, lines = 5;
    explainWith(widget<Button>(window, "help"), help, lines);
    widget<Button>(window, "go_premium").onClick([&window] { offerPremium(window); });
    for (const char* name : {"colleague", "prize"})
        widget<Button>(window, name).onClick([this] { staff_.show(window_); });
    widget<Label>(window, "last").setText(std::to_string(season_pass::levels));
    widget<Button>(window, "claim_all").onClick([this] { claimAll(); });
    // showAll() and goToFirstGift() need the steps, so these must be made first.
    makeTrack();
    changed_ = pass().changed.listen([this] { showAll(); });
    counted_ = pass().counted.listen([this] { showCounts(); });
    window.every(1, [this] { showTime(); });
    showAll();
    showTab(pass().isPremium() ? quests_tab : rewards_tab);
    goToFirstGift();
}

// One page a second: both are long, and made anew each time.
void SeasonPassView::turnTo(int tab) {
    const double second = std::floor(engine::clock().date());
    // Seconds go by the clock: after a tap at 12.2 one at 12.9 does nothing, and one at 13.0 turns
    // the page.
    if (std::exchange(turned_, second) != second) showTab(tab);
}

void SeasonPassView::showTab(int tab) {
    tab_ = tab;
    tabs_.show(tab);
    for (int other = rewards_tab; other <= quests_tab; ++other)
        window_.find("tab_" + std::to_string(other))->setVisible(other == tab);
    if (tab == quests_tab) showQuests();
    // The clock's text depends on the tab, so it is written at once and not at the next tick.
    showTime();
}

void SeasonPassView::showAll() {
    showLevel();
    showTrack();
    showQuests();
    showWaiting();
    showTime();
}

void SeasonPassView::showTime() {
    constexpr int season_ends = 631805, new_quests = 631831, over = 611431;
    const auto left = pass().getTimeLeft(), to_new = pass().timeToNewQuests();
    // New quests are announced on their own tab, and just when they come before the end: with 3
    // hours to them and 2 hours left, the end of the season is told.
    const bool tells_quests = tab_ == quests_tab && to_new < left;
    widget<Label>(window_, "clock")
        .setText(!left ? std::string(getlang(over))
                       : fillText(tells_quests ? new_quests : season_ends,
                                  formatTime(tells_quests ? to_new : left)));
    window_.arrange();
}

void SeasonPassView::showLevel() {
    const int level = pass().level();
    widget<Label>(window_, "level").setText(std::to_string(level));
    showProgress(widget<Panel>(window_, "points"), pass().points());
    window_.find("next")->setVisible(level < season_pass::levels);
    window_.find("top")->setVisible(level == season_pass::levels);
    widget<Label>(window_, "next_level").setText(std::to_string(level + 1));
}

void SeasonPassView::showWaiting() {
    const auto show = [this](const char* name, std::int64_t number) {
        auto& badge = widget<Panel>(window_, name);
        badge.setVisible(number > 0);
        widget<Label>(badge, "number").setText(std::to_string(number));
    };
    show("rewards_wait", pass().claimable());
    show("quests_wait", std::ranges::count_if(pass().quests(), &PassQuest::is_finished));
    window_.arrange();
}

// --- The rewards

void SeasonPassView::makeTrack() {
    auto& list = widget<engine::List>(window_, "track");
    auto& strip = list.addItem(engine::makeFromLayout(layout, "strip"));
    auto& steps = widget<Panel>(strip, "steps");
    for (int level = 1; level <= season_pass::levels; ++level) {
        auto& step = steps.adopt(engine::makeFromLayout(layout, "step"));
        step.setName("step" + std::to_string(level));
        widget<Label>(step, "level").setText(std::to_string(level));
        for (const Track track : season_pass::tracks)
            widget<Button>(step, nameOf(track)).onClick([=, this] { tapGift(level, track); });
    }
    widget<Button>(strip, "buy_level").onClick([this] { buyLevel(); });
    list.arrange();
}

void SeasonPassView::showTrack() {
    const int level = pass().level();
    for (int one = 1; one <= season_pass::levels; ++one) {
        widget<Sprite>(*window_.find("step" + std::to_string(one)), "medal")
            .setImage(one <= level ? "superpass/superpass_level_y.png" : "superpass/superpass_level_n.png");
        for (const Track track : season_pass::tracks) showGift(one, track);
    }
    auto& strip = static_cast<Panel&>(*widget<engine::List>(window_, "track").items().front());
    // The right border of the step reached: at level 3, 384 + 64 = 448. At level 0 the band is
    // hidden, and 64 still places the button.
    const float reached = step_width * static_cast<float>(level) + step_width / 2;
    auto& band = widget<Panel>(strip, "reached");
    band.setVisible(level > 0);
    band.setSize({reached, strip.size().height});
    // The share of the way to the next level; on the top level there is none, and the bar ends at
    // 128 times the level.
    const float along = level < season_pass::levels ? pass().points().percent() / 100 : 0;
    // At level 3 with half the points the bar ends at 128 * 3.5 = 448, given as a percentage of
    // the strip's width.
    widget<engine::Bar>(strip, "way")
        .setPercent(100 * step_width * (static_cast<float>(level) + along) / strip.size().width);
    auto& buy = widget<Button>(strip, "buy_level");
    buy.setVisible(level < season_pass::levels);
    showPrice(buy, {.gems = season_pass::level_price});
    strip.setSpot(buy,
                  {.horizontal = engine::Spot::Edge::low, .offset = {reached - buy.size().width / 2, 0}});
    strip.arrange();
    window_.find("go_premium")->setVisible(!pass().isPremium());
    // Premium players see this until the last level is claimed, whether they have reached it or
    // not.
    window_.find("colleague")
        ->setVisible(pass().isPremium() && !pass().isClaimed(Track::premium, season_pass::levels));
    widget<Button>(window_, "claim_all").setEnabled(pass().claimable() > 0);
    // As in the choice between them.
    const auto& staff = pass().staff();
    if (const auto* const kind = staff.empty() ? nullptr : EmployeeRow::get(staff.back()))
        widget<Sprite>(window_, "portrait").setImage(fullPortraitOf(*kind));
}

void SeasonPassView::showGift(int level, Track track) {
    const auto reward = season_pass::rewardOf(track, level);
    engine::Node& step = *window_.find("step" + std::to_string(level));
    auto& gift = widget<Button>(step, nameOf(track));
    // A level may give nothing on a track; its button is then hidden and the rest of it left as it
    // was.
    gift.setVisible(reward.number > 0);
    if (!reward.number) return;
    const bool claimed = pass().isClaimed(track, level), claimable = pass().isClaimable(track, level);
    auto& picture = widget<Sprite>(gift, "picture");
    picture.setImage((reward.kind == season_pass::kind::staff ? "superpass/" : "img/") +
                     std::string(reward.picture));
    picture.setOpacity(claimed ? 90 : 255);
    widget<Label>(gift, "count").setText(reward.number > 1 ? std::to_string(reward.number) : "");
    gift.find("claimed")->setVisible(claimed);
    // The lock stands for the missing premium pass, not for a level still to be reached.
    gift.find("lock")->setVisible(!claimed && track == Track::premium && !pass().isPremium());
    auto& glow = widget<Sprite>(gift, "glow");
    // Without this the glow would start again from its first picture at each repaint. It can end
    // the method early, so what must be done every time belongs above it.
    if (glow.visible() == claimable) return;
    glow.setVisible(claimable);
    glow.stopActions();
    if (claimable) glow.run(engine::loop("superpass/rewards_big", 1. / 12));
}

void SeasonPassView::tapGift(int level, Track track) {
    constexpr int too_early = 631807, needs_premium = 631809;
    // Claimed or not, early or not, staff open the choice, since somebody has to be chosen before
    // the claim.
    if (season_pass::rewardOf(track, level).kind == season_pass::kind::staff) return staff_.show(window_);
    if (pass().isClaimed(track, level)) return;
    if (pass().isClaimable(track, level)) {
        stampClaimed(widget<Button>(*window_.find("step" + std::to_string(level)), nameOf(track)));
        return pass().claim(track, level);
    }
    // Whoever lacks the premium pass hears of that first, even if the level is not reached either.
    const int why = track == Track::premium && !pass().isPremium() ? needs_premium : too_early;
    ToastTips::getInstance().addAboveTap(getlang(why));
}

// So that the first reward that waits, or else comes next, stands at the left edge.
void SeasonPassView::goToFirstGift() {
    constexpr int last = 35;
    // Counts the levels from the start that leave nothing to collect: a gift is out of the way if
    // it is claimed, if there is none, or if it needs the premium pass that the player lacks.
    int done = 0;
    const auto isDone = [](int level) {
        return std::ranges::all_of(season_pass::tracks, [&](Track track) {
            return pass().isClaimed(track, level) || !season_pass::rewardOf(track, level).number ||
                   (track == Track::premium && !pass().isPremium());
        });
    };
    while (done < last && isDone(done + 1)) ++done;
    // With levels 1 to 3 done the track moves by 3 * 128 + 64 = 448, where step 4 begins; with
    // none done it stays at its start.
    if (done)
        widget<engine::List>(window_, "track")
            .scrollTo({step_width * static_cast<float>(done) + step_width / 2, 0});
}

void SeasonPassView::claimAll() {
    constexpr int choose = 632816, one_of_three = 632814, yes = 603521;
    const int staff = staff_.chosen();
    const auto* const kind = EmployeeRow::get(staff);
    // The question is asked just when the staff reward is among what can be claimed, as claimAll()
    // is then given the employee looked at last; otherwise there is no choice to confirm.
    if (!kind || !pass().isClaimable(Track::premium, season_pass::levels)) return pass().claimAll(staff);
    NoticeBox::show(window_,
                    fillText(choose, getlang(kind->name)) + "\n" + std::string(getlang(one_of_three)),
                    std::string(getlang(yes)), [staff] { pass().claimAll(staff); });
}

void SeasonPassView::buyLevel() {
    constexpr int question = 631810, yes = 603521;
    if (!hasGems(season_pass::level_price)) return;
    auto& box = NoticeBox::show(
        window_, fillText(question, season_pass::level_price), std::string(getlang(yes)),
        agreeing({.gems = season_pass::level_price}, [] { pass().buyLevel(); }), {}, ConfirmBox::blue);
    // The question must not outlive its season. The box owns the listener, so the reference holds
    // as long as it can be called.
    box.own(pass().season_changed.listen([&box] { box.remove(); }));
}

// --- The quests

void SeasonPassView::showQuests() {
    constexpr std::size_t in_a_column = 3;
    auto& list = widget<engine::List>(window_, "quests");
    list.clear();
    // cells_ refers to cells in the list, so both are emptied together.
    cells_.clear();
    Panel* column = nullptr;
    for (const std::size_t place : inOrder(pass().quests())) {
        const PassQuest& quest = pass().quests()[place];
        // Cells 0, 3 and 6 open a column, so 7 quests make 3 columns.
        if (cells_.size() % in_a_column == 0)
            column = static_cast<Panel*>(&list.addItem(engine::makeFromLayout(layout, "trio")));
        auto& cell =
            static_cast<Panel&>(column->adopt(engine::makeFromLayout(layout, quest.is_finished ? "finished"
                                                                             : quest.is_hidden ? "face_down"
                                                                                               : "running")));
        // The place in quests() is kept as well, since the cells stand in the order of inOrder().
        cells_.emplace_back(cell, place);
        widget<Label>(cell, "score").setText("+" + std::to_string(quest.kind->quest_score));
        // A hidden quest gives away its score and nothing else.
        if (quest.is_hidden) continue;
        widget<Sprite>(cell, "picture").setImage("superpass/" + std::string(quest.kind->quest_img));
        widget<Label>(cell, "words").setText(quest.words());
        if (!quest.is_finished) {
            showProgress(widget<Panel>(cell, "share"), quest.tally);
        } else {
            // Stamped first, because collecting may bring on showQuests(), which clears the list
            // and this cell with it.
            static_cast<Button&>(cell).onClick([place, &cell] {
                stampClaimed(cell);
                pass().collect(place);
            });
        }
    }
    window_.find("nothing")->setVisible(cells_.empty());
    list.arrange();
}

// While somebody looks, only the figures move; what is finished changes its looks.
void SeasonPassView::showCounts() {
    showWaiting();
    for (const auto& [cell, place] : cells_) {
        const PassQuest& quest = pass().quests()[place];
        engine::Node* const share = cell ? cell->find("share") : nullptr;
        // A finished quest that still has its share bar needs a new cell. showQuests() refills
        // cells_, over which this loop runs, so the loop must end here.
        if (quest.is_finished == (share != nullptr)) return showQuests();
        if (share) showProgress(static_cast<Panel&>(*share), quest.tally);
    }
}
