/*
 * Shows a dial for each booster that runs and keeps it in step with Belongings. A booster that
 * starts is added at once or, when new, flies in first; from then on a tick each second moves the
 * dials on, drops those that are over and updates the open bubble. clocks_ holds the dials in the
 * order of their slots, so whatever adds or removes one has to call arrange. begin makes the board
 * that holds the dials, and until then nothing can be added.
 */
#include "ui/hud/booster_clocks.h"

#include <algorithm>
#include <string>

#include "app/app.h"
#include "app/device.h"
#include "app/map/heights.h"
#include "app/map/map_mgr.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/possessions.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/scheduler.h"
#include "engine/stage.h"
#include "engine/widgets/form.h"
#include "engine/widgets/tap.h"
#include "engine/widgets/veil.h"
#include "ui/windows/dialog_manager.h"

using engine::Point;

namespace {

constexpr float step = 51, from_left = 156, from_top = 113;
constexpr float icon_size = 46;

// Left of a contest's board, which hangs in the middle. The bell and its neighbours are between the first row
// and the next.
Point placeOf(std::size_t slot) {
    constexpr float half_a_board = 200;
    const engine::Size screen = engine::stage().size();
    const float first = notchWidth() + from_left;
    const float last = screen.width / 2 - half_a_board - icon_size / 2;
    // On a screen 1136 wide without a notch, first is 156 and last 345. The gap of 189 holds three
    // whole steps of 51, so four fit in a row. The maximum with 0 keeps at least one, or the
    // division by in_a_row below would fail on a narrow screen.
    const std::size_t in_a_row = 1 + static_cast<std::size_t>(std::max(0.f, last - first) / step);
    const std::size_t row = slot / in_a_row;
    // The second row lies two steps below the first, which leaves the gap for the bell. With four
    // in a row, slot 5 is at first + 51 and 102 below the top row.
    return {first + step * static_cast<float>(slot % in_a_row),
            screen.height - from_top - step * static_cast<float>(row ? row + 1 : 0)};
}

// Their pictures are numbered without the two that act at once.
std::string pictureOf(int rune) {
    // Rune 455 has picture 5 and rune 465 picture 14, as the numbers from 460 on are one lower.
    // hour_drink has 18 whatever its number.
    const int number = rune < 460 ? rune - 450 : rune - 451;
    return "item_buff/item_buff_" + std::to_string(rune == hour_drink ? 18 : number) + ".png";
}

// One that acts on the whole hospital fills the screen for a moment.
struct Film {
    int rune;
    const char* sheet;
    double each;
};
constexpr Film films[] = {{energy_drink, "item_buff/energydrink", 1.0 / 6},
                          {hour_drink, "item_buff/coffee", 1.0 / 6}};

}  // namespace

void BoosterClocks::begin() {
    // Without the layer there is no board, and add then returns without keeping a clock.
    if (auto* const layer = UILayers::getInstance().getLayer(window_layer)) {
        auto& board = layer->add<engine::Node>();
        board.setZ(below_windows::signs);
        board_ = board;
    }
    auto& things = Belongings::getInstance();
    // Only a booster that has just been started gets the flight. One that was running already goes
    // straight to its place.
    listening_.push_back(things.started.listen(
        [this](const Booster& booster, bool is_new) { is_new ? present(booster) : add(booster); }));
    // What works on for a while is seen to act once it has arrived.
    listening_.push_back(things.used.listen([this, &things](int rune) {
        // present plays the film at the end of its flight, so acting here too would show it twice.
        if (!things.boosterOn(rune)) act(rune);
    }));
    listening_.push_back(DialogManager::getInstance().touchedOutside.listen([this] {
        if (bubble_) bubble_->remove();
    }));
    // The length of a row depends on the width of the screen, so the places are worked out again,
    // without a glide.
    listening_.push_back(engine::engine().resized.listen([this] { arrange(0); }));
    listening_.push_back(engine::scheduler().every(1, [this] { tick(); }));
}

void BoosterClocks::show(bool shown) {
    if (board_) board_->setVisible(shown);
}

void BoosterClocks::add(const Booster& booster) {
    if (!board_) return;
    auto& icon = board_->add<BoosterDial>(pictureOf(booster.id), "item_buff/item_buff_mask.png");
    // Scaled by its width, so the dial is 46 wide whatever the size of its picture.
    icon.setScale(icon_size / icon.size().width);
    icon.setName("booster" + std::to_string(booster.id));
    engine::onTap(icon, [this, rune = booster.id] { explain(rune); });
    clocks_.push_back({booster.id, icon});
    arrange(0);
    // Draws the progress now instead of up to a second later.
    tick();
}

// It flies from the middle of the screen to its place.
void BoosterClocks::present(const Booster& booster) {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_effect_layer);
    // Without the layer for effects the flight is skipped and the dial appears right away.
    if (!layer) return add(booster);
    const engine::Size screen = engine::stage().size();
    auto& picture = layer->add<engine::Sprite>("img/bag_rune_" + std::to_string(booster.id) + ".png");
    picture.setPosition({screen.width / 2, screen.height / 2});
    picture.setScale(0.3f);
    const auto& row = *RuneRow::get(booster.id);
    auto& name =
        layer->add<engine::Label>(std::string(getlang(row.name)),
                                  engine::TextStyle{.size = 26, .color = {255, 255, 255}, .outline = 3});
    name.setPosition({screen.width / 2, screen.height / 2 - 90});
    name.run(sequence(engine::wait(1.1), engine::fadeOut(0.2), engine::removeNode()));
    // The first free slot, worked out at the start of the flight. add arranges the dials on
    // arrival, so the dial is right even if others have come or gone.
    const Point place = placeOf(clocks_.size());
    picture.run(sequence(engine::scaleTo(0.3, 2).eased(engine::Ease::backOut), engine::wait(0.8),
                         together(engine::moveTo(0.5, place), engine::scaleTo(0.5, 0.6f)),
                         engine::call([this, booster] {
                             // This runs 1.6 seconds after the start, so the booster is captured
                             // by value. The dial is added before the picture is removed, and one
                             // takes the place of the other.
                             add(booster);
                             act(booster.id);
                         }),
                         engine::removeNode()));
}

void BoosterClocks::arrange(double seconds) {
    for (std::size_t slot = 0; slot < clocks_.size(); ++slot) {
        if (clocks_[slot].icon) clocks_[slot].icon->run(engine::moveTo(seconds, placeOf(slot)), 1);
    }
}

void BoosterClocks::tick() {
    const auto& things = Belongings::getInstance();
    const auto over = std::erase_if(clocks_, [&](const Clock& clock) {
        const Booster* const booster = things.boosterOn(clock.rune);
        if (booster && clock.icon) {
            // With a cd of 3600 and 900 left the dial stands at 75 percent. The maximum with 1
            // keeps a cd of 0 from dividing by zero.
            clock.icon->setProgress(100.f * static_cast<float>(booster->cd - booster->left()) /
                                    static_cast<float>(std::max(1, booster->cd)));
            return false;
        }
        if (clock.icon) clock.icon->remove();
        // A bubble about a booster that has ended goes with it. One about another booster stays.
        if (clock.rune == explained_ && bubble_) bubble_->remove();
        return true;
    });
    // The dials that remain close the gap in half a second.
    if (over > 0) arrange(0.5);
    writeTime();
    cheerPatientsUp();
}

void BoosterClocks::cheerPatientsUp() {
    constexpr engine::Point at_the_gate{1004, 492};
    const bool cheers = app().isMyCity && Belongings::getInstance().boosterOn(laughing_gas);
    engine::Node* const map = MapMgr::getInstance().getMap();
    // Called each second, so it returns when the clown already is as it should be, or when there
    // is no map to stand on.
    if (cheers == static_cast<bool>(clown_) || !map) return;
    if (!cheers) return clown_->remove();
    auto& clown = addLoop(*map, "item_buff/clowe", 1.0 / 12);
    clown.setAnchor({0.5f, 0});
    clown.setPosition(at_the_gate);
    clown.setZ(over_map::sign);
    clown_ = clown;
}

void BoosterClocks::explain(int rune) {
    // One bubble at a time: the former goes even if the new one cannot be shown.
    if (bubble_) bubble_->remove();
    const auto clock = std::ranges::find(clocks_, rune, &Clock::rune);
    if (clock == clocks_.end() || !clock->icon || !board_) return;
    engine::Panel& bubble = loadLayout(*board_, "ui/booster_tip.layout", 1);
    const RuneRow& row = *RuneRow::get(rune);
    engine::widget<engine::Label>(bubble, "name").setText(getlang(row.name));
    engine::widget<engine::Label>(bubble, "does").setText(getlang(row.desc));
    // To its left there is the button of the side menu.
    bubble.setAnchor({0, 1});
    bubble.setPosition(clock->icon->position() + Point{-90, -30});
    closeOnTouch(bubble);
    constexpr double read_after = 4;
    bubble.once(read_after, [&bubble] { bubble.remove(); });
    bubble_ = bubble;
    // writeTime looks the booster up by this, so it is set before the first time is written.
    explained_ = rune;
    writeTime();
}

void BoosterClocks::writeTime() {
    const Booster* const booster = bubble_ ? Belongings::getInstance().boosterOn(explained_) : nullptr;
    // Without a bubble, or once its booster has run out, the text is left alone.
    if (!booster) return;
    engine::widget<engine::Label>(*bubble_, "left").setText(clockText(booster->left()));
}

void BoosterClocks::act(int rune) const {
    constexpr float darkness = 155;
    const auto* const film = std::ranges::find(films, rune, &Film::rune);
    engine::Node* const layer = UILayers::getInstance().getLayer(tips_layer);
    // Runes without a film end here, so callers may pass any rune.
    if (film == std::end(films) || !layer) return;
    auto& veil = layer->add<engine::Veil>(darkness);
    auto& picture = veil.add<engine::Sprite>();
    // The picture is a child of the veil, so removing the veil after the last frame clears both.
    picture.run(sequence(animate(engine::wholeSheet(film->sheet, film->each)),
                         engine::call([&veil] { veil.remove(); })));
    veil.arrange();
}
