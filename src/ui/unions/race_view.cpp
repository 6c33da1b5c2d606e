/*
 * Shows the race on its lanes and keeps them in step with two sources: the list of runners, asked
 * for again every 15 seconds, and the own union's medals. Lanes are matched to runners by their
 * index, so a changed order means building them anew, while more medals only move the goals. Each
 * frame advances the lanes and then scrolls them all to one shared left edge, from_, which look
 * keeps within bounds.
 */
#include "ui/unions/race_view.h"

#include <algorithm>
#include <utility>

#include "app/unions/union_mgr.h"
#include "data/union_race.h"
#include "engine/layout.h"

using engine::Panel;
using engine::widget;

namespace {

UnionMatch& race() {
    return UnionMatch::getInstance();
}

}  // namespace

UnionMatchView::UnionMatchView(Panel& page, Panel& window) : page_(page), details_(window) {
    raced_ = race().raced.listen([this] { hearOfRace(); });
    changed_ = UnionMgr::getInstance().changed.listen([this] { hearOfMedals(); });
    page.everyFrame([this](double seconds) { advance(seconds); });
    page.onTouch([this](const engine::Touch& touch) { return drag(touch); });
    constexpr double between_looks = 15;
    page.every(between_looks, [] { race().refreshRace(); });
    // Asked for after the listener is set, so that no answer can be missed.
    race().askForRace();
}

// The others run on while the player watches. Lanes change only when one has passed another.
void UnionMatchView::hearOfRace() {
    const auto& runners = race().runners();
    std::vector<std::string> unions;
    for (const UnionMatch::Runner& runner : runners) unions.push_back(runner.union_id);
    const bool is_first = lanes_.empty();
    // An answer without runners equals the empty list kept at the start, so only is_first gets the
    // empty lanes built.
    if (is_first || unions != unions_) {
        unions_ = std::move(unions);
        const float from = from_;
        build();
        // build has moved the view to the own runner; this takes it back to where the player was.
        if (!is_first) look(from);
        return;
    }
    for (std::size_t number = 0; number < std::min(race_lanes, runners.size()); ++number) {
        lanes_[number].runTo(runners[number].medals);
        lanes_[number].showPlace(runners[number].place);
        // The furthest left edge, in points. For 12000 medals it is 1200, and the runner at 1430
        // is then still in sight.
        reach_ = std::max(reach_, static_cast<float>(runners[number].medals) / 10);
    }
}

void UnionMatchView::build() {
    auto& all = widget<Panel>(page_, "lanes");
    all.removeChildren();
    // The lanes refer to the panels just removed, so they must go as well.
    lanes_.clear();
    const auto& runners = race().runners();
    const auto own = std::ranges::find_if(runners, &UnionMatch::Runner::isOwn);
    // Without an own runner the first lane stands in, so that own_ still names a lane; is_own
    // below stays false for it.
    own_ = own == runners.end() ? 0 : static_cast<std::size_t>(own - runners.begin());
    reach_ = 0;
    for (std::size_t number = 0; number < race_lanes; ++number) {
        const bool is_own = number == own_ && own != runners.end();
        auto& lane = static_cast<Panel&>(
            all.adopt(engine::makeFromLayout("ui/ui/union_race.layout", is_own ? "own_lane" : "lane")));
        lanes_.emplace_back(lane).decorate(is_own);
    }
    all.arrange();
    for (std::size_t number = 0; number < std::min(race_lanes, runners.size()); ++number) {
        const UnionMatch::Runner& runner = runners[number];
        // The id is copied, as the list of runners may have changed by the time of the tap.
        lanes_[number].enter(runner, [this, id = runner.union_id] { details_.show(id); });
        reach_ = std::max(reach_, static_cast<float>(runner.medals) / 10);
    }
    advance(0);
    // A runner at 830 on lanes 1000 wide puts the left edge at 330. At 230 it would be -270, which
    // look turns into 0.
    look(lanes_[own_].place() - all.size().width / 2);
}

// Somebody of the union hands in a quest while the player watches.
void UnionMatchView::hearOfMedals() {
    const auto& runners = race().runners();
    // own_ is also 0 when the own union does not run, so the runner itself is asked.
    if (own_ >= std::min(lanes_.size(), runners.size()) || !runners[own_].isOwn()) return;
    const int medals = UnionMgr::getInstance().getUnionInfo().race.medals;
    lanes_[own_].runTo(medals);
    reach_ = std::max(reach_, static_cast<float>(medals) / 10);
    // Whoever the union has passed is a place further back.
    int place = runners[own_].place;
    // Counts on the runners standing in order, most medals first. If the third now has 900 and
    // those before it 1000 and 700, the second is shown as 3, the loop ends at the first, and the
    // own place is 2.
    for (std::size_t number = own_; number-- > 0 && runners[number].medals < medals; --place)
        lanes_[number].showPlace(runners[number].place + 1);
    lanes_[own_].showPlace(place);
}

void UnionMatchView::advance(double seconds) {
    if (lanes_.empty()) return;
    // Asked before the lanes advance, so that the step that reaches the goal is still followed.
    const bool follows = lanes_[own_].runs();
    for (RaceLane& lane : lanes_) lane.advance(seconds);
    // Even when the view stays, the lanes must look again, because the numbers move with their
    // runners.
    look(follows ? lanes_[own_].place() - widget<Panel>(page_, "lanes").size().width / 2 : from_);
}

// Not while the view goes with the own runner.
bool UnionMatchView::drag(const engine::Touch& touch) {
    if (lanes_.empty() || lanes_[own_].runs()) return false;
    // A finger that goes 20 to the right takes the left edge from 300 to 280.
    if (touch.moved()) look(from_ - (touch.position.x - touch.previous.x));
    return true;
}

void UnionMatchView::look(float from) {
    from_ = std::clamp(from, 0.f, reach_);
    for (RaceLane& lane : lanes_) lane.look(from_);
}
