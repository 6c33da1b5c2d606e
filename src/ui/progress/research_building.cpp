/*
 * Dresses the research building on the map with moving roof pieces, a bulb and, while a research
 * runs, a clock with buttons. Setup looks up the building, hangs the sprites on it and subscribes
 * to the research, the hospital level and the change of hospital. Those changes lead to one
 * refresh, which reads the present state afresh and sets bulb, roof and clock by it. The clock's
 * own timers then keep its place and its time up to date. Handles are tested before use, since
 * building and clock can be gone when an event arrives.
 */
#include "ui/progress/research_building.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/controls/confirm_boxes.h"
#include "app/hospital_info.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/progress/research.h"
#include "app/rooms/room_dialog_target.h"
#include "app/views/confetti.h"
#include "app/views/free_place.h"
#include "app/views/heralds.h"
#include "app/views/open_while.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/progress.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/widgets/bar.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"
#include "ui/rooms/research_lines.h"

using engine::Button;
using engine::Label;
using engine::Node;
using engine::Panel;
using engine::Point;
using engine::Sprite;
using engine::widget;

namespace {

constexpr int really_cancel = 600013, stop = 609143;
constexpr const char* pictures = "ui/ui_building/research/";
// Tag of the looping roof animation, so that it can be stopped by itself when the research ends.
constexpr int in_motion = 1;
// Above everything that stands on the map.

// What stands on the roof, by its foot.
struct OnRoof {
    const char *picture, *frames;
    Point foot;
    double frame_seconds;
    bool there_and_back = false;
};
// Feet are in the building's own coordinates. A frame time of 2.0 / 11 means 11 frames in two
// seconds.
constexpr OnRoof on_roof[] = {
    {"tianxian_0001.png", "tianxian_%04d", {34, 116}, 1.0 / 12, true},
    {"fengche_0001.png", "fengche_%04d", {166, 116}, 2.0 / 11},
    {"feilun_0001.png", "feilun_%04d", {66, 92}, 0.25},
};
// Both count from the building's lower left corner. The bulb is a child of the building and uses
// its place directly, while the clock hangs on the map and has its place converted in standClear.
constexpr Point bulb_place{100, 206}, clock_place{100, 176};
constexpr float small = 0.62f;

}  // namespace

void ResearchBuilding::begin() {
    EntryBuilding* const building = ObjectsLoader::getInstance().building("research");
    // Without the building nothing is subscribed either, so a later event cannot bring the sign
    // back: begin has to come once the building stands.
    if (!building) return;
    building_ = *building;
    engine::spriteFrames().load("ui/ui_building/research/research.plist");
    for (const OnRoof& row : on_roof) {
        auto& part = building->add<Sprite>(std::string(pictures) + row.picture);
        part.setAnchor({0.5f, 0});
        part.setScale(small);
        part.setPosition(row.foot);
        parts_.push_back({part, row.frames, row.frame_seconds, row.there_and_back});
    }
    auto& bulb = building->add<Sprite>(std::string(pictures) + "bulb_0001.png");
    bulb.setAnchor({0.5f, 0});
    bulb.setPosition(bulb_place);
    bulb.run(engine::loop("ui/ui_building/research/bulb", 0.2));
    bulb_ = bulb;

    listening_.push_back(Research::getInstance().changed.listen([this] { refresh(); }));
    // The celebration needs the clock still standing. Had a refresh without a running research
    // come first, celebrate would return at once.
    listening_.push_back(Research::getInstance().done.listen(
        [this](const ResearchRow& level) { celebrate(level.room_type); }));
    // Another level may make one possible.
    listening_.push_back(HospitalInfo::getInstance().level_told.listen([this](int, int) { refresh(); }));
    // In somebody else's hospital both bulb and clock stay away.
    listening_.push_back(app().hospital_changed.listen([this] {
        clock_hidden_ = !app().isMyCity;
        refresh();
    }));
    // The events tell of changes alone, so the state at the start has to be read once here.
    refresh();
}

void ResearchBuilding::refresh() {
    if (!building_) return;
    const auto lines = Research::getInstance().lines();
    const bool runs = Research::getInstance().getLevel() != nullptr;
    Heralds::getInstance().show(
        Herald::research, *bulb_,
        !runs && !clock_hidden_ &&
            std::ranges::count(lines, Research::Line::State::open, &Research::Line::state) > 0);
    // The roof follows the research even where the clock is hidden.
    move(runs);
    // The clock is built anew at each refresh, so that its sign fits the research that runs now
    // and two never stand at once.
    if (clock_) clock_->remove();
    if (runs && !clock_hidden_) showCd();
}

// What they have found out shakes the house, and shines where its clock has just stood: no button hides that.
void ResearchBuilding::celebrate(int room_type) {
    if (!building_ || !clock_) return;
    constexpr double pops = 0.2, shines = 1.6, fades = 0.3;
    constexpr float size = 72;
    const engine::Size clock = clock_->size();
    building_->run(sequence(engine::scaleTo(0.08, 0.96f, 1.1f), engine::scaleTo(0.1, 1.05f, 0.94f),
                            engine::scaleTo(0.1, 1)));
    // A child of the building and not of the clock, so that it outlasts the clock's removal. The
    // clock's middle goes through screen coordinates because the two have different parents.
    auto& news = building_->add<Node>();
    news.setOpacityPassedOn(true);
    news.setPosition(building_->toLocal(clock_->toScreen({clock.width / 2, clock.height / 2})));
    news.add<Sprite>("joy/light.png").setRoom({2.4f * size, 2.4f * size});
    news.add<Sprite>(signOfLine(room_type)).setRoom({size, size});
    throwConfetti(news, {}, {150, 100});
    news.setScale(0.2f);
    // Pops up, stays and fades in 0.2 + 1.6 + 0.3 = 2.1 seconds, then removes itself.
    news.run(sequence(engine::scaleTo(pops, 1).eased(engine::Ease::backOut), engine::wait(shines),
                      engine::fadeOut(fades), engine::removeNode()));
}

void ResearchBuilding::move(bool moves) {
    // Refreshes come often. Without this test each would start the animations over.
    if (moving_ == moves) return;
    moving_ = moves;
    for (const Part& part : parts_) {
        if (!part.sprite) continue;
        if (!moves) {
            part.sprite->stop(in_motion);
            continue;
        }
        const engine::Animation once = engine::framesOf(part.frames, part.frame_seconds);
        part.sprite->run(repeatForever(animate(part.there_and_back ? thereAndBack(once) : once)), in_motion);
    }
}

// --- The time left

void ResearchBuilding::showCd() {
    // Hung on the map rather than the building, which keeps it out of the building's shake. The
    // bottom centre is its anchor, and standClear reckons with that.
    auto& clock =
        engine::loadLayout(*MapMgr::getInstance().getMap(), "ui/ui/cd_progress_tech.layout", over_map::sign);
    clock_ = clock;
    clock.setAnchor({0.5f, 0});
    standClear();
    // The map can shift under the buttons at any time, so the place is checked ten times a second.
    clock.every(0.1, [this] { standClear(); });
    const auto& research = *Research::getInstance().getLevel();
    widget<Sprite>(clock, "icon").setImage(signOfLine(research.room_type));
    auto& buttons = widget<Panel>(clock, "buttons");
    engine::onTap(clock, [&buttons] {
        buttons.setVisible(!buttons.visible());
        buttons.setScale(0.7f);
        buttons.run(engine::scaleTo(0.15, 1).eased(engine::Ease::backOut));
    });
    // The research is asked for again at the tap, as it may have ended since the clock was built.
    widget<Button>(clock, "skip").onClick([] {
        if (const auto* const research = Research::getInstance().getLevel())
            openWindow(DialogId::speed_up,
                       SpeedUpTarget{SpeedUpKind::research, std::to_string(research->id)});
    });
    widget<Button>(clock, "cancel").onClick([this] { askToCancel(); });
    clock.every(1, [this] { countDown(); });
    countDown();
}

// Half below a button around the hospital nobody could read it: there it stands beside that.
void ResearchBuilding::standClear() {
    if (!clock_) return;
    const engine::Size roof = building_->size(), size = clock_->size();
    // The building's position is its middle, so half its size is taken off. With a building 200 by
    // 160 at (500, 400), the clock's foot comes to (500 + 100 - 100, 400 + 176 - 80) = (500, 496).
    const Point usual = building_->position() + clock_place - Point{roof.width / 2, roof.height / 2};
    const Node& map = *clock_->parent();
    // Buttons lie in screen coordinates, so the clock's lower left and upper right corners are
    // taken there too. This also gives its size as seen at the present zoom.
    const Point low = map.toScreen(usual - Point{size.width / 2, 0}),
                high = map.toScreen(usual + Point{size.width / 2, size.height});
    const engine::Size seen{high.x - low.x, high.y - low.y};
    const auto taken = takenOverMap();
    const bool is_free = std::ranges::none_of(taken, [&](const engine::Rect& button) {
        return overlap(button, {low.x, low.y, seen.width, seen.height});
    });
    Point place = is_free ? low : freePlace(low, seen, roomOverMap(), taken);
    // So far away nobody would know whose it is.
    if (distance(place, low) > seen.width) place = low;
    // The place is a lower left corner on the screen, the anchor a bottom centre: hence half the
    // seen width. If the place fell back to low, this leads to the usual one again.
    clock_->setPosition(is_free ? usual : map.toLocal(place + Point{seen.width / 2, 0}));
}

void ResearchBuilding::countDown() {
    const auto& logic = Research::getInstance();
    const auto* const research = logic.getLevel();
    if (!research || !clock_) return;
    const int left = logic.secondsLeft();
    widget<Label>(*clock_, "research_time").setText(clockText(left));
    widget<engine::Bar>(*clock_, "done").setPercent(shareDone(*research, left));
}

void ResearchBuilding::askToCancel() {
    const auto* const research = Research::getInstance().getLevel();
    if (!research) return;
    openWhile(StopBox::show(engine::stage().scene(), fillText(really_cancel, getlang(research->tech_name)),
                            stop, [] { Research::getInstance().cancelResearch(); }),
              [] { return Research::getInstance().secondsLeft() > 0; });
}
