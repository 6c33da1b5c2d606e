#include "ui/contests/stage_map.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/config/layers.h"
#include "app/contests/busy.h"
#include "app/contests/stage_mgr.h"
#include "app/dataModel/hospital_info.h"
#include "app/scenes/background.h"
#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "data/lang.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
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
const std::string layout = "ui/ui/challenge_ui_map.layout";

// Down and up again, three stops at a time.
Point placeOf(int step, float middle) {
    constexpr Point first{170, 110}, turn[] = {{0, 0}, {40, -255}, {215, -130}};
    constexpr float next_three = 400;
    const auto place = static_cast<std::size_t>((step - 1) % 3);
    return Point{first.x + next_three * static_cast<float>((step - 1) / 3), middle + first.y} + turn[place];
}

// The grass below the way passes by more slowly than the stops.
void growAlong(Panel& map, engine::List& way) {
    constexpr struct {
        const char *name, *picture;
        int tufts;
        float pace;
    } verges[] = {{"far_grass", "stage/weed2.png", 8, 0.7f}, {"near_grass", "stage/weed.png", 10, 0.5f}};
    for (const auto& verge : verges) {
        for (int tuft = 0; tuft < verge.tufts; ++tuft)
            widget<Panel>(map, verge.name).add<Sprite>(verge.picture);
    }
    map.arrange();
    struct Strip {
        Panel* grass;
        Point stood;
        float pace;
    };
    std::vector<Strip> strips;
    for (const auto& verge : verges) {
        auto& grass = widget<Panel>(map, verge.name);
        map.setSpot(grass, {.free = true});
        strips.push_back({&grass, grass.position(), verge.pace});
    }
    const auto pass = [&way, strips = std::move(strips)] {
        for (const Strip& strip : strips)
            strip.grass->setPosition(strip.stood - Point{strip.pace * way.scrolled().x, 0});
    };
    way.onScroll(pass);
    pass();
}

// Footprints from stop to stop.
void layWay(Panel& stops, int number, float middle) {
    constexpr Point to_the_button{0, 24};
    for (int step = 1; step < number; ++step) {
        const Point from = placeOf(step, middle) + to_the_button,
                    way = placeOf(step + 1, middle) + to_the_button - from;
        constexpr int steps = 8;
        for (int i = 2; i < steps - 1; ++i) {
            auto& stone = stops.add<Sprite>("stage/way.png");
            stops.setSpot(stone, {.free = true});
            stone.setPosition(from + way * (static_cast<float>(i) / steps));
        }
    }
}

// Where neither stops nor their names stand, some green: trees above, bushes below.
void plant(Panel& stops, float middle) {
    constexpr Point places[] = {{330, 150}, {55, -60}, {345, -190}, {115, -215}};
    constexpr float next = 400;
    constexpr int kinds = 6;
    int number = 0;
    for (float from = 0; from < stops.size().width; from += next) {
        for (const Point place : places) {
            auto& green = stops.add<Sprite>("stage/beside_way_" + std::to_string(number++ % kinds) + ".png");
            stops.setSpot(green, {.free = true});
            green.setPosition({from + place.x, middle + place.y});
        }
    }
}

void showTries(Panel& map) {
    for (int heart = 1; heart <= free_stage_tries; ++heart) {
        const bool left = heart <= StageMgr::getInstance().triesLeft();
        widget<Sprite>(map, "heart" + std::to_string(heart))
            .setImage(left ? "img/challenge_chance_a.png" : "img/challenge_chance_b.png");
    }
}

bool isOpen(const StageRow& stage) {
    return stage.id <= StageMgr::getInstance().highest() + 1 &&
           HospitalInfo::getInstance().getLevel() >= stage.unlock;
}

}  // namespace

void StageMap::open() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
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
        map.find(name)->onTouch([text](const engine::Touch& touch) {
            if (touch.ended() && touch.tap) toast(text);
            return true;
        });
    };
    explain("tries", free_each_day);
    explain("tickets", use_tickets);
    const auto tickets = HospitalInfo::getInstance().getStageTickets();
    map.find("tickets")->setVisible(tickets > 0);
    widget<Label>(map, "count").setText("x" + std::to_string(tickets));
    widget<Button>(map, "close").onClick([this] { close(); });
    showStops(map);
    growAlong(map, widget<engine::List>(map, "way"));
}

void StageMap::close() {
    if (map_) map_->parent()->remove();
}

void StageMap::showStops(Panel& map) {
    auto& way = widget<engine::List>(map, "way");
    const float height = way.size().height;
    auto made = engine::make<Panel>();
    auto& stops = *made;
    const auto stages = StageRow::all();
    constexpr float beyond_the_last = 170;
    stops.setSize({placeOf(static_cast<int>(stages.size()), 0).x + beyond_the_last, height});
    Point present;
    plant(stops, height / 2);
    layWay(stops, static_cast<int>(stages.size()), height / 2);
    for (const StageRow& stage : stages) {
        auto& stop = static_cast<Panel&>(stops.adopt(engine::makeFromLayout(layout, "stop")));
        stops.setSpot(stop, {.free = true});
        stop.setPosition(placeOf(stage.id, height / 2));
        const bool open = isOpen(stage);
        auto& go = widget<Button>(stop, "go");
        if (!open) go.setImage("stage/stage_lock_n.png");
        go.setName("stage" + std::to_string(stage.id));
        go.onClick([this, step = stage.id] { tap(step); });
        widget<Label>(stop, "number").setText(open ? std::to_string(stage.id) : "");
        widget<Label>(stop, "name").setText(getlang(stage.name));
        const int stars = StageMgr::getInstance().starsOf(stage.id);
        auto& won = widget<Sprite>(stop, "stars");
        won.setVisible(stars > 0);
        if (stars) won.setImage("stage/star_" + std::to_string(stars) + ".png");
        if (open) present = stop.position();
    }
    way.addItem(std::move(made));
    way.arrange();
    way.scrollTo({std::max(0.f, present.x - way.size().width / 2), 0});
}

void StageMap::tap(int step) {
    constexpr int last = 45, more_to_come = 605033, from_level = 605030, others_first = 605032;
    const auto& stage = *StageRow::get(step);
    if (step == last) return toast(more_to_come);
    if (HospitalInfo::getInstance().getLevel() < stage.unlock)
        return toast(fillText(from_level, stage.unlock));
    if (!isOpen(stage)) return toast(others_first);
    showStageEntry(stage);
}
