/*
 * Keeps the board of goals in step with the progress made on them. begin() hangs the ticks and the
 * present on the board and listens for changes, each of which leads to show(). A hospital that has
 * reached the level finds the board open at once; one that reaches it later first gets a walker,
 * and the board opens when he arrives. The news about finished parts goes through the attention
 * queue and becomes a banner in announce().
 */
#include "ui/progress/goal_sign.h"

#include "app/app.h"
#include "app/config/dialog_id.h"
#include "app/hospital_info.h"
#include "app/map/map_mgr.h"
#include "app/map/objects_loader.h"
#include "app/progress/goals.h"
#include "app/views/attention.h"
#include "app/views/heralds.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "data/new_functions.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite_frames.h"
#include "ui/windows/news_plate.h"

namespace {

constexpr int parts = 3;

// The way of whoever brings the first goal.
constexpr engine::Point far_off{-320, 120}, in_front{-80, -5};
// Six seconds each way, with one second at the board in between.
constexpr double way = 6;
constexpr int over_the_ground = 14400, walking = 1;

bool isReached() {
    return HospitalInfo::getInstance().getLevel() >= levelOf(NewFunction::goals);
}

engine::Point placeOfTick(int tick) {
    // Each tick sits 20 further right and 10 lower than the one before: (10, 80), (30, 70), (50,
    // 60).
    return {10 + 20.f * static_cast<float>(tick), 80 - 10.f * static_cast<float>(tick)};
}

}  // namespace

void GoalSign::begin() {
    EntryBuilding* const board = ObjectsLoader::getInstance().building("mainquest");
    // Without a board nothing listens, and show() would return at once as well.
    if (!board) return;
    board_ = *board;
    for (int tick = 0; tick < parts; ++tick) {
        auto& sprite = board->add<engine::Sprite>("img/goals_tick.png");
        sprite.setAnchor({0, 0});
        sprite.setScale(0.5f);
        sprite.setPosition(placeOfTick(tick));
        // It stands out from the board.
        sprite.setSwallowsTouches(false);
        // A tick lies over the board, so it passes its touches on; otherwise a tap on it wouldn't
        // count as one on the board.
        sprite.onTouch([board](const engine::Touch& touch) { return board->touched(touch); });
        ticks_.push_back(sprite);
    }
    present_ =
        board->addSign("dailylogin/present_waits.png", {board->size().width / 2, board->size().height});
    listening_.push_back(Goals::getInstance().changed.listen([this] { show(); }));
    auto& attention = Attention::getInstance();
    listening_.push_back(Goals::getInstance().part_done.listen([&attention] {
        if (isReached()) attention.tell(News::goal, Goals::getInstance().partsDone());
    }));
    listening_.push_back(
        attention.show(News::goal, announce, [](int) { return Goals::getInstance().current() != nullptr; }));
    // Set before the first show(), which would otherwise send the walker to a hospital that has
    // had its goals for long.
    open_ = isReached();
    show();
}

void GoalSign::show() {
    if (!board_) return;
    // The walker needs a while, and changes may come in meanwhile. coming_ stays set, so none of
    // them sends a second one.
    if (!open_ && !coming_ && isReached()) hangUp();
    board_->setImage(open_ ? "img/goals_activated.png" : "img/goals_inactivated.png");
    // While the board is closed no tick shows, whatever is done already.
    const int done = open_ ? Goals::getInstance().partsDone() : 0;
    for (int tick = 0; tick < parts; ++tick) {
        if (ticks_[static_cast<std::size_t>(tick)])
            ticks_[static_cast<std::size_t>(tick)]->setVisible(tick < done);
    }
    if (present_)
        Heralds::getInstance().show(Herald::goal_reward, *present_,
                                    app().isMyCity && open_ && Goals::getInstance().isReached());
}

void GoalSign::hangUp() {
    // Comes first, so that any show() during the walk finds it set.
    coming_ = true;
    engine::spriteFrames().load("quest/quest_walker_front");
    MapMgr& map = MapMgr::getInstance();
    const engine::Point board = board_->position(), from = board + far_off;
    auto& walker = map.getMap()->add<engine::Sprite>("#quest_walker_front_0001");
    walker.setZ(over_the_ground);
    walker.setAnchor({0.5f, 0});
    walker.setPosition(from);
    // The steps run under a number of their own, apart from the movement, so they can be stopped
    // at the board and changed for the way back without breaking off the sequence.
    const auto walk = [&walker](const char* sheet) { walker.run(engine::loop(sheet, 1.0 / 12), walking); };
    walk("quest/quest_walker_front");
    walker.run(sequence(engine::moveTo(way, board + in_front),
                        engine::call([&walker] { walker.stop(walking); }), engine::wait(1),
                        engine::call([this, walk] {
                            // Opened only now that he stands there; show() then changes the
                            // picture and brings up the ticks.
                            open_ = true;
                            show();
                            walk("quest/quest_walker_back");
                        }),
                        engine::moveTo(way, from), engine::removeNode()));
}

engine::Node* GoalSign::announce(int done) {
    // More may be done by now, or all of it claimed.
    if (Goals::getInstance().partsDone() != done) return nullptr;
    constexpr int goals = 606242, one_done = 603062, all_done = 603063;
    return tellOfNew("img/goals_activated.png", getlang(goals),
                     getlang(Goals::getInstance().isReached() ? all_done : one_done),
                     [] { openWindow(DialogId::goal); });
}
