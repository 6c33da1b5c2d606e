/*
 * Draws one lane of the race and moves its runner by medals, from which place, form and number all
 * follow. decorate must come first, as it makes the nodes that enter and look use; enter then sets
 * the runner at the remembered medals. From there advance raises medals_ towards goal_, with a
 * short rest at a milestone, and runTo may raise the goal at any time. look scrolls the scenery
 * and places the number, so it has to follow each advance.
 */
#include "ui/unions/race_lane.h"

#include <algorithm>
#include <cmath>

#include "data/utils.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/store.h"
#include "engine/widgets/button.h"
#include "ui/unions/union_signs.h"

using engine::Frames;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char* layout = "ui/ui/union_race.layout";
// A union with 2000 medals stands at 230 + 2000 * 0.1 = 430 points.
constexpr float points_a_medal = 0.1f, start = 230;
// At most 6000 medals are replayed on entering, which takes 6 seconds and a quarter more for each
// rest.
constexpr double medals_a_second = 1000, longest_replay = 6000, rest_at_a_milestone = 0.25;
constexpr float tile = 464, ground = 10;
constexpr int legs = 1;

// Where each form has its union's badge, from its feet: on the shirt, or on what hides it.
constexpr engine::Point badges[] = {{1, 18},  {-8, 16}, {1, 18},  {-5, 25},
                                    {-6, 35}, {9, 40},  {-5, 47}, {8, 20}};

float placeOf(double medals) {
    return start + static_cast<float>(medals) * points_a_medal;
}

// The first runs up to the first milestone, the last one beyond all.
int formAt(double medals) {
    // Exactly at a milestone the form is still the one before it. The highest form is one more
    // than there are milestones, and badges needs an entry for each form.
    return 1 + static_cast<int>(
                   std::ranges::count_if(union_milestones, [&](int passed) { return medals > passed; }));
}

// As many pieces as the lane is long, and one more for those that leave it.
engine::Node& addBand(engine::Node& lane, const char* image, float up) {
    auto& band = lane.add<engine::Node>();
    // A lane 1000 wide gets pieces at 0, 464, 928 and 1392. They reach to 1856, so even when moved
    // left by almost a whole piece they cover the lane.
    for (float x = 0; x < lane.size().width + tile; x += tile) {
        auto& piece = band.add<Sprite>(image);
        piece.setAnchor({0, 0});
        piece.setPosition({x, up});
    }
    return band;
}

void pass(const engine::Handle<>& band, float way) {
    // The band jumps back by whole pieces, which does not show: 1000 becomes 1000 - 2 * 464 = 72.
    // A negative way would move it right and leave a gap at the left.
    band->setPosition({-std::fmod(way, tile), 0});
}

}  // namespace

void RaceLane::decorate(bool is_own) {
    constexpr float above_the_road = 26;
    is_own_ = is_own;
    auto& scenery = widget<Panel>(lane_, "scenery");
    town_ =
        addBand(scenery, is_own ? "task/track_city_mine.png" : "task/track_city_other.png", above_the_road);
    road_ = addBand(scenery, "task/track_road.png", 0);
    // Flags, runner and clouds are placed on this node by placeOf, so look scrolls them all by
    // moving it alone.
    way_ = scenery.add<engine::Node>();
    // They pass with the runner, and the window arranges itself with each second of its clock.
    for (const auto& band : {town_, road_, way_}) scenery.setSpot(*band, {.free = true});
}

void RaceLane::enter(const UnionMatch::Runner& runner, std::function<void()> tapped) {
    auto board = engine::makeFromLayout(layout, is_own_ ? "own_board" : "board");
    showBadge(*board->find("badge"), runner.badge);
    widget<engine::Button>(*board, "about").onClick(std::move(tapped));
    constexpr auto left = engine::Spot::Edge::low;
    lane_.setSpot(lane_.adopt(std::move(board)), {.horizontal = left});
    showPlace(runner.place);

    remembered_ = "union_pre_medal_" + runner.union_id;
    goal_ = static_cast<double>(runner.medals);
    const auto seen = static_cast<double>(engine::store().integer(remembered_));
    // With a goal of 9000, a remembered 8500 starts at 8500, and 1000 starts at 3000. A remembered
    // count above the goal is dropped as if nothing had been seen. This must be set before
    // addFlags, which compares the flags with it.
    medals_ = std::max({0., seen > goal_ ? 0. : seen, goal_ - longest_replay});

    if (is_own_) addFlags();
    runner_ = way_->add<Sprite>();
    runner_->setAnchor({0.5f, 0});
    runner_->setScale(0.87f);  // whoever stands on an ambulance is tall
    // The colour becomes part of the name of the pictures, so it must stay within those that
    // exist.
    colour_ = std::clamp(runner.badge.color, 1, UnionBadge::colors);
    badge_ = runner_->adopt(engine::makeFromLayout(layout, "worn_badge"));
    showBadge(*badge_, runner.badge);
    count_ =
        static_cast<Panel&>(lane_.adopt(engine::makeFromLayout(layout, is_own_ ? "own_count" : "count")));
    if (!is_own_) widget<Label>(*count_, "name").setText(shownText(runner.name));
    lane_.setSpot(*count_, {.free = true});
    lane_.arrange();
    showRunner();
    // advance returns at once for a runner who has nothing to run, so the medals are remembered
    // here.
    if (!runs()) arrive();
}

void RaceLane::showPlace(int place) {
    widget<Label>(lane_, "place").setText(std::to_string(place));
}

// --- The milestones, on the own lane

void RaceLane::addFlags() {
    for (std::size_t number = 0; number < flags_.size(); ++number) {
        const int milestone = union_milestones[number];
        auto& cloth = way_->add<Sprite>("task/race_flag_normal.png");
        cloth.setAnchor({0.2f, 0});
        cloth.setPosition({placeOf(milestone), ground});
        auto& medicine = way_->add<Sprite>("task/race_pill.png");
        medicine.setAnchor({0, 0});
        medicine.setPosition({placeOf(milestone) + 34, ground});
        auto words = engine::makeFromLayout(layout, "milestone");
        static_cast<Label&>(*words).setText(formatNumber(milestone));
        words->setPosition({placeOf(milestone) + 14, ground + 1});
        flags_[number] = {milestone, cloth, way_->adopt(std::move(words)), medicine};
    }
    // Flags that the runner has behind it at the start are shown as passed from the beginning.
    passFlags();
}

void RaceLane::passFlags() {
    for (Flag& flag : flags_) {
        // An empty medicine handle marks a flag already passed, so its number is not removed
        // twice.
        if (!flag.medicine || medals_ < flag.milestone) continue;
        flag.cloth->setImage("task/race_flag_finish.png");
        flag.number->remove();
        flag.medicine->run(engine::sequence(engine::fadeOut(0.2), engine::removeNode()));
        flag.medicine = {};
    }
}

// --- Who runs

float RaceLane::place() const {
    return placeOf(medals_);
}

void RaceLane::showRunner() {
    const int form = formAt(medals_);
    const bool moves = runs() && rests_ <= 0;
    runner_->setPosition({place(), ground - 6});
    widget<Label>(*count_, "medals").setText(formatNumber(static_cast<std::int64_t>(medals_)));
    // Starting the same animation again in each frame would hold it at its first picture. form_
    // begins at 0, which is no form, so the first call gets past this.
    if (form == form_ && moves == moves_) return;
    form_ = form;
    moves_ = moves;
    const Frames frames("task/race_model_" + std::to_string(colour_),
                        "race_" + std::to_string(form) + (moves ? "_run_" : "_idle_"));
    runner_->run(engine::repeatForever(engine::animate(frames, moves ? 1. / 18 : 1)), legs);
    constexpr float feet = 6;
    // For form 1 and a picture 100 wide, the badge is at 50 + 1 and 6 + 18.
    badge_->setPosition(engine::Point{frames.size().width / 2, feet} + badges[form - 1]);
}

void RaceLane::advance(double seconds) {
    if (!runner_ || !runs()) return;
    if (rests_ > 0) {
        rests_ -= seconds;
        return showRunner();
    }
    const int before = formAt(medals_);
    // A frame of 0.02 seconds adds 20 medals. If a long one crosses two milestones there is one
    // transformation, but passFlags takes both flags.
    medals_ = std::min(goal_, medals_ + seconds * medals_a_second);
    if (formAt(medals_) != before) transform();
    // After transform, because it clears the rest set there. Otherwise the runner would first
    // stand still when the goal is raised again.
    if (!runs()) arrive();
    showRunner();
}

void RaceLane::transform() {
    rests_ = rest_at_a_milestone;
    if (is_own_) passFlags();
    auto& cloud = way_->add<Sprite>();
    cloud.setPosition({place(), ground + 34});
    cloud.run(engine::sequence(engine::animate(Frames("task/transform", "transform_"), 1. / 24),
                               engine::removeNode()));
}

void RaceLane::arrive() {
    rests_ = 0;
    // Written only on arrival: if the player leaves earlier, the next visit starts from the old
    // count again. A count lower than the remembered one replaces it, too.
    engine::store().setInteger(remembered_, static_cast<std::int64_t>(goal_));
    engine::store().flush();
}

// --- What is seen of it

void RaceLane::look(float from) {
    constexpr float town_is_far = 0.4f, height = 44, behind_the_board = 120;
    way_->setPosition({-from, 0});
    pass(road_, from);
    // When the road passes by 1000 points, the town passes by 400, which makes it look distant.
    pass(town_, from * town_is_far);
    // A lane that nobody has entered has scenery but no number.
    if (!count_) return;
    // Whoever is ahead or behind still has a number, at the edge where they are.
    const float half = count_->size().width / 2, beside = half + 30;
    const float runner = place() - from;
    const float first = behind_the_board + half, last = lane_.size().width - half - 6;
    // It stands behind whoever has no room for it in front, and never over a face.
    const bool is_in_front = runner + beside <= last || runner - beside > last;
    count_->setPosition({std::clamp(is_in_front ? runner + beside : runner - beside, first, last), height});
}
