/*
 * Builds the full-screen stage map and answers taps on it. open() hangs a veil with the loaded
 * layout in the window layer, wires the hearts, tickets and close button, and has showPlaces() lay
 * out the scrolling road before growAlong() ties the grass to its scrolling. map_ is the one mark
 * that the map is open. Listeners to StageMgr belong to the map panel, so they last no longer than
 * it does. A tap on a place goes through tap(), which either says why the stage can't be played or
 * shows its entry.
 */
#include "ui/contests/stage_map.h"

#include <algorithm>
#include <span>
#include <string>
#include <utility>

#include "app/config/layers.h"
#include "app/contests/busy.h"
#include "app/contests/stage_mgr.h"
#include "app/hospital_info.h"
#include "app/scenes/background.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/tap.h"
#include "engine/widgets/veil.h"
#include "net/client_events.h"
#include "net/events.h"
#include "ui/contests/stage_entry.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Point;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int above_the_hud = 5;
// Besides the map itself, this layout holds the templates "locked", "done" and "open" from which
// showPlaces() makes each place.
const std::string layout = "ui/ui/challenge_ui_map.layout";

// Places lie by turns low and high along the road; here are those in the middle of a screen.
constexpr float first = 97, step = 164, low = -166, high = 38;

// Heights are measured from the middle of the way. Stage 1 lies at (97, -166), stage 2 at (261,
// 38). Stage 0 and numbers past the last work too, which layWay() and plant() use to carry the
// scenery beyond the ends.
Point placeOf(int stage) {
    return {first + step * static_cast<float>(stage - 1), stage % 2 ? low : high};
}

// Adds half the height of the way to get from the middle to its own coordinates, so the way must
// have its size before anything is put on it. The sprite is free, so arranging the panel leaves it
// where it is.
void put(Panel& way, const std::string& picture, Point place) {
    auto& sprite = way.add<Sprite>(picture);
    way.setSpot(sprite, {.free = true});
    sprite.setPosition(place + Point{0, way.size().height / 2});
}

// The grass before the way passes by more quickly than what stands on it.
void growAlong(Panel& map, engine::List& way) {
    auto& grass = widget<Panel>(map, "grass");
    constexpr int tufts = 16;
    for (int tuft = 0; tuft < tufts; ++tuft)
        grass.add<Sprite>(tuft % 3 ? "stage/weed2.png" : "stage/weed.png");
    // Arranged first, so that the position remembered below as `stood` is the final one; set free
    // after that, so that later arranging doesn't undo the shift.
    map.arrange();
    map.setSpot(grass, {.free = true});
    const auto pass = [&way, &grass, stood = grass.position()] {
        constexpr float pace = 1.2f;
        // Counted from the resting place each time, not from the last shift, so no error adds up:
        // scrolled by 100, the grass stands 120 to the left.
        grass.setPosition(stood - Point{pace * way.scrolled().x, 0});
    };
    way.onScroll(pass);
    // The list may already be scrolled to the present stage, so the grass has to catch up once
    // without waiting for a scroll.
    pass();
}

// A road leads from each place to the next, orange where the player has been; now and then there is a river.
void layWay(Panel& way, int stages, int reached) {
    constexpr int river_after = 4, next_river = 10;
    // Piece 0 comes in from the left edge and the last piece leads on past the last place.
    // `reached` is the next stage to play: if that is 4, pieces 0 to 3 are walked, and the last of
    // them ends at place 4.
    for (int stage = 0; stage <= stages; ++stage) {
        const Point middle = (placeOf(stage) + placeOf(stage + 1)) * 0.5f;
        // Rivers cross after stages 4, 14, 24 and so on. The river is put before the road and the
        // bridge after it, so that they lie over each other in that order.
        const bool river = stage % next_river == river_after;
        if (river) put(way, "stage/river.png", {placeOf(stage).x + 91, -82});
        put(way,
            std::string(stage % 2 ? "stage/way_up" : "stage/way_down") + (stage < reached ? "_walked" : "") +
                ".png",
            middle);
        if (river) put(way, "stage/bridge.png", {placeOf(stage).x + 83, -52});
    }
}

// Trees above the low places, bushes below the high ones, and some who are on the same way.
void plant(Panel& way, int stages) {
    constexpr Point above[] = {{-80, 92}, {-38, 142}, {42, 150}}, below[] = {{-22, -140}, {38, -166}};
    constexpr int kinds = 6, meets_somebody = 4, walkers = 3;
    // Runs on across the stages, so the six pictures take turns: stage 1 uses 0 to 2, stage 2 uses
    // 3 and 4, stage 3 uses 5, 0 and 1.
    int number = 0;
    // Goes two places beyond the last stage, so that the right end of the way isn't bare.
    for (int stage = 1; stage <= stages + 2; ++stage) {
        const float x = placeOf(stage).x;
        const std::span<const Point> places = stage % 2 ? std::span<const Point>(above) : below;
        for (const Point place : places) {
            put(way, "stage/beside_way_" + std::to_string(number++ % kinds) + ".png", {x + place.x, place.y});
        }
        // Stages 3, 7, 11 and 15 get walkers, with pictures 0, 1, 2 and 0.
        if (stage % meets_somebody == 3)
            put(way, "stage/walkers_" + std::to_string(stage % walkers) + ".png", {x + 8, 0});
    }
}

// Hearts fill from the first: with two tries left, hearts 1 and 2 are full and the others empty.
// Each call sets all of them, so it serves both for opening and for later changes.
void showTries(Panel& map) {
    for (int heart = 1; heart <= free_stage_tries; ++heart) {
        const bool left = heart <= StageMgr::getInstance().triesLeft();
        widget<Sprite>(map, "heart" + std::to_string(heart))
            .setImage(left ? "img/challenge_chance_a.png" : "img/challenge_chance_b.png");
    }
}

// Needs both the stage before it and the hospital's level. If the highest is 7, stages up to 8 are
// open, as far as the level reaches their `unlock`.
bool isOpen(const StageRow& stage) {
    return stage.id <= StageMgr::getInstance().highest() + 1 &&
           HospitalInfo::getInstance().getLevel() >= stage.unlock;
}

}  // namespace

void StageMap::open() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // A second call while the map is open does nothing, so there is never a second veil.
    if (map_ || !layer || isBusy({Busy::inspector})) return;
    auto& veil = layer->add<engine::Veil>(255);
    veil.setZ(above_the_hud);
    Panel& map = loadLayout(veil, layout);
    map_ = map;
    // It is no window: nobody else hears that the player has found it.
    ClientEvents::getInstance().post(FunctionFound{NewFunction::stages});
    auto& hills = widget<Sprite>(map, "hills");
    coverScreen(hills, hills.size().width);
    showTries(map);
    map.own(StageMgr::getInstance().tries_changed.listen([&map] { showTries(map); }));
    // Whoever tries again from a result may have opened it meanwhile.
    map.own(StageMgr::getInstance().began.listen([this] { close(); }));
    constexpr int free_each_day = 605028, use_tickets = 632160;
    const auto explain = [&map](const char* name, int text) {
        engine::onTap(*map.find(name), [text] { toast(text); });
    };
    explain("tries", free_each_day);
    explain("tickets", use_tickets);
    const auto tickets = HospitalInfo::getInstance().getStageTickets();
    map.find("tickets")->setVisible(tickets > 0);
    widget<Label>(map, "count").setText("x" + std::to_string(tickets));
    widget<Button>(map, "close").onClick([this] { close(); });
    showPlaces(map);
    // Has to follow showPlaces(), which fills and scrolls the list that the grass starts from.
    growAlong(map, widget<engine::List>(map, "way"));
}

void StageMap::close() {
    // Removes the veil, and the map with it. map_ isn't reset here: open() relies on the handle
    // being empty once the panel is gone.
    if (map_) map_->parent()->remove();
}

void StageMap::showPlaces(Panel& map) {
    auto& list = widget<engine::List>(map, "way");
    auto made = engine::make<Panel>();
    auto& way = *made;
    const auto stages = StageRow::all();
    // After the last stage `next` is one more than there are stages, and then no place gets the
    // mark or the arrow.
    const int last = static_cast<int>(stages.size()), next = StageMgr::getInstance().highest() + 1;
    const float height = list.size().height;
    // Leaves the same margin of 97 after the last place as before the first. The height must be
    // set before layWay() and plant(), since put() reads it.
    way.setSize({placeOf(last).x + first, height});
    layWay(way, last, next);
    plant(way, last);
    Point present;
    for (const StageRow& stage : stages) {
        const int stars = StageMgr::getInstance().starsOf(stage.id);
        const bool open = isOpen(stage), is_next = open && stage.id == next;
        if (is_next) put(way, "stage/here.png", placeOf(stage.id));
        // Locked comes before stars: a stage that isn't open looks locked whatever it has brought.
        // All three templates must be panels for the cast to hold.
        auto& place = static_cast<Panel&>(way.adopt(engine::makeFromLayout(layout, !open   ? "locked"
                                                                                   : stars ? "done"
                                                                                           : "open")));
        way.setSpot(place, {.free = true});
        constexpr float slab_below_top = 148;
        // The templates may differ in height; taking off half of it puts the upper edge of each
        // 148 above its point on the road.
        place.setPosition(placeOf(stage.id) +
                          Point{0, height / 2 + slab_below_top - place.size().height / 2});
        auto& go = widget<Button>(place, "go");
        go.setImage("stage/place_" + std::to_string(stage.id) + (open ? ".png" : "_locked.png"));
        go.setName("stage" + std::to_string(stage.id));
        const auto tapped = [this, step = stage.id] { tap(step); };
        go.onClick(tapped);
        engine::onTap(*place.find("sign"), tapped);
        widget<Label>(place, "name").setText(getlang(stage.name));
        if (stars) widget<Sprite>(place, "stars").setImage("stage/star_" + std::to_string(stars) + ".png");
        // Ends up as the last open place in the order of the rows; if none is open it keeps its
        // default.
        if (open) present = place.position();
        if (!is_next) continue;
        auto& arrow = place.add<Sprite>("stage/arrow.png");
        place.setSpot(arrow, {.free = true});
        arrow.setPosition({place.size().width / 2, place.size().height + 4});
        arrow.run(engine::repeatForever(
            engine::sequence(engine::moveBy(0.4, {0, 8}), engine::moveBy(0.4, {0, -8}))));
    }
    // `way` still refers to the panel after the move, but the list owns it from here. The list is
    // arranged before it is scrolled, so that it knows its new content.
    list.addItem(std::move(made));
    list.arrange();
    // Brings the present place to the middle: at x 1000 in a list 960 wide it scrolls to 520.
    // Places near the start would give less than 0, hence the limit.
    list.scrollTo({std::max(0.f, present.x - list.size().width / 2), 0});
}

void StageMap::tap(int step) {
    constexpr int last = 45, more_to_come = 605033, from_level = 605030, others_first = 605032;
    const auto& stage = *StageRow::get(step);
    // The order of the checks decides which reason the player hears. Stage 45 stops here whatever
    // the level. Then comes the level, so if isOpen() still fails, only the stages before it can
    // be the reason: with 7 as the highest, a tap on 9 gives `others_first`.
    if (step == last) return toast(more_to_come);
    if (HospitalInfo::getInstance().getLevel() < stage.unlock)
        return toast(fillText(from_level, stage.unlock));
    if (!isOpen(stage)) return toast(others_first);
    showStageEntry(stage);
}
