/*
 * Draws the lucky wheel and passes the player's taps on to LuckyWheel, which holds the prizes, the
 * light's cell and the outcome. Its signals drive the view: changed redraws everything, lightMoved
 * adds steps to passed_, and stopped celebrates the prize. passed_ says how far the wheel should
 * have turned and turned_ how far it is drawn; turn() brings the second towards the first in each
 * frame, and placePrizes() lays out the board from it. Both only grow, and their remainder by the
 * number of cells tells which prize is at the top.
 */
#include "ui/daily/lucky_wheel_view.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <numbers>
#include <string>
#include <utility>

#include "app/hospital_info.h"
#include "app/hospital_time.h"
#include "app/prices/paying.h"
#include "app/prices/price_button.h"
#include "app/sound/hospital_music.h"
#include "app/sound/sound_manager.h"
#include "app/views/goods.h"
#include "app/views/toast_tips.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite_frames.h"
#include "engine/stage.h"
#include "engine/widgets/form.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Point;
using engine::Sprite;
using engine::widget;

namespace {

using Prize = WheelPrizeRow;

constexpr const char* layout = "ui/ui/gamble_ui.layout";
constexpr int about_tickets = 631603, free_spin = 603105, another_spin = 675220;
constexpr int free_waits = 675221, runs = 675223, has_won = 675224, no_free_spin = 675222;

// The wheel turns clockwise: from the first prize, at the top, the next ones wait to its left.
Point placeOf(int cell, float turned) {
    constexpr float radius = 187;
    // Zero is the top, and a positive angle lies clockwise from it. Cell 2 starts at -1/16 of a
    // circle, 22.5 degrees to the left, near (-72, 173); once turned is 1, its angle is 0 and it
    // stands at (0, 187).
    const float turn =
        (turned - static_cast<float>(cell - 1)) / LuckyWheel::cells * 2 * std::numbers::pi_v<float>;
    return {radius * std::sin(turn), radius * std::cos(turn)};
}

LuckyWheel& wheel() {
    return LuckyWheel::getInstance();
}

std::string pictureOf(const Prize& prize) {
    return "img/" + iconOf(prize.reward_type);
}

std::string percent(double share) {
    std::array<char, 16> text{};
    // Small chances get a second decimal, so that they can be told apart: 0.25 stays 0.25, while
    // 12.34 becomes 12.3.
    std::snprintf(text.data(), text.size(), share < 1 ? "%.2f" : "%.1f", share);
    return asPercent(text.data());
}

}  // namespace

// placeCells() has to come before the listeners and show(), which use the cells and the light
// without testing them. The sprite frames are loaded here for the sparks of celebrate().
LuckyWheelView::LuckyWheelView(Panel& window) : window_(window) {
    engine::spriteFrames().load("gamble/gamble_listen.plist");
    placeCells();
    widget<Button>(window, "spin").onClick([this] { spin(); });
    widget<Button>(window, "ticket").onClick([] { wheel().spin(true); });
    widget<Button>(window, "about_tickets").onClick([] { toast(about_tickets); });
    widget<Button>(window, "refresh").onClick([] { wheel().dealAnew(); });
    widget<Button>(window, "chances").onClick([this] { showChances(); });
    auto& help = widget<Panel>(window, "help_panel");
    widget<Button>(window, "help").onClick([&help] { help.setVisible(!help.visible()); });
    // The panel is only hidden, not removed, because the help button shows the same one again.
    closeOnTouch(help, [&help] { help.setVisible(false); });
    listening_.push_back(wheel().changed.listen([this] { show(); }));
    listening_.push_back(wheel().lightMoved.listen([this] { moveLight(); }));
    listening_.push_back(wheel().stopped.listen([this] { celebrate(); }));
    // Tickets can change without the wheel changing, and the ticket button depends on their
    // number.
    listening_.push_back(
        HospitalInfo::getInstance().listen(HospitalKey::spin_tickets, [this](std::int64_t, int) { show(); }));
    window.every(1, [this] { showWords(); });
    window.every(0.4, [this] { blink(); });
    wheel().ask();
    SoundManager::getInstance().playSound(SoundId::wheel_music);
    show();
}

void LuckyWheelView::closing() {
    // The window may be closed in the middle of a run, and then no moveLight() would come to stop
    // this sound.
    SoundManager::getInstance().stopSoundPlay(SoundId::wheel_turns);
    SoundManager::getInstance().playSound(hospitalMusic());
}

// Whoever taps on while the free turn ends hasn't seen what the next one costs.
void LuckyWheelView::spin() {
    const bool is_free = wheel().isFree();
    // was_free_ tells whether the last spin let through was a free one. The first paid spin after
    // it needs enough gems and a second tap; until both are there, was_free_ stays true and the
    // question is asked again. Once it goes through, further paid spins start at the first tap.
    if (was_free_ && !is_free && (!hasGems(wheel().price()) || !second_tap_.on())) return;
    was_free_ = is_free;
    wheel().spin(false);
}

// --- The board

void LuckyWheelView::placeCells() {
    auto& board = widget<Panel>(window_, "board");
    for (int cell = 1; cell <= LuckyWheel::cells; ++cell) {
        // The cast relies on the "prize" piece of the layout being a button.
        auto& made = static_cast<Button&>(board.adopt(engine::makeFromLayout(layout, "prize")));
        made.onClick([this, cell] { explain(cell); });
        cells_[static_cast<std::size_t>(cell) - 1] = made;
    }
    auto& light = board.add<Sprite>("gamble/gamble_icon_cover.png");
    light.setVisible(false);
    // The light stays at the top, at (0, 187), for good. When LuckyWheel moves it to another cell,
    // it is the wheel that turns to bring that cell here.
    board.setSpot(light, {.offset = placeOf(1, 0)});
    light_ = light;
    board.everyFrame([this](double seconds) { turn(seconds); });
    placePrizes();
}

void LuckyWheelView::placePrizes() {
    auto& board = widget<Panel>(window_, "board");
    // The prizes are moved around the circle but not rotated, so their pictures stay upright. Only
    // the sectors behind them rotate, by 360 / 16 = 22.5 degrees for each prize.
    for (int cell = 1; cell <= LuckyWheel::cells; ++cell)
        board.setSpot(*cells_[static_cast<std::size_t>(cell) - 1], {.offset = placeOf(cell, turned_)});
    board.find("sectors")->setRotation(turned_ * 360 / LuckyWheel::cells);
    // The spots set above take effect with this call.
    board.arrange();
}

void LuckyWheelView::show() {
    for (int cell = 1; cell <= LuckyWheel::cells; ++cell) {
        const Prize* const prize = wheel().prize(cell);
        Button& button = *cells_[static_cast<std::size_t>(cell) - 1];
        if (!prize) continue;
        widget<Sprite>(button, "icon").setImage(pictureOf(*prize));
        widget<Label>(button, "count").setText(formatNumber(prize->num));
        // Both looks are hidden first, as the button may have carried another prize before. Type 3
        // then shows "rare", a higher one "best", a lower one neither.
        for (const char* look : {"rare", "best"}) button.find(look)->setVisible(false);
        if (prize->type >= 3) button.find(prize->type > 3 ? "best" : "rare")->setVisible(true);
        button.arrange();
    }
    showSpin();
    showWords();
    window_.arrange();
    // Comes last, so that a view opened while the light is already on a cell turns to that cell
    // too.
    moveLight();
}

void LuckyWheelView::showSpin() {
    const int tickets = HospitalInfo::getInstance().getSpinTickets();
    const bool free = wheel().isFree(), busy = wheel().isBusy();
    auto& spin = widget<Button>(window_, "spin");
    widget<Label>(spin, "words").setText(getlang(free ? free_spin : another_spin));
    showPrice(spin, {.gems = wheel().price()});
    spin.setEnabled(!busy);
    // A ticket can't be spent while the wheel runs, nor when there are none left.
    widget<Button>(window_, "ticket").setEnabled(!busy && tickets > 0);
    widget<Label>(window_, "tickets").setText(std::to_string(tickets));
    widget<Button>(window_, "refresh").setEnabled(wheel().canDealAnew());

    const Prize* const won = wheel().won();
    window_.find("result")->setVisible(won != nullptr);
    window_.find("question")->setVisible(!won);
    if (won) {
        widget<Sprite>(window_, "won").setImage(pictureOf(*won));
        widget<Label>(window_, "won_count").setText("+" + formatNumber(won->num));
    } else if (sparks_) {
        // The sparks belong to a prize that was won, and go as soon as there is none to show.
        sparks_->remove();
    }
}

// What just happened, or else what comes next.
void LuckyWheelView::showWords() {
    const Prize* const won = wheel().won();
    const bool free = wheel().isFree(), busy = wheel().isBusy();
    // A running wheel comes before a free spin, and a prize that was won replaces either text on
    // the next line.
    std::string words(getlang(busy ? runs : free ? free_waits : no_free_spin));
    if (won) words = fillText(has_won, getlang(won->reward_des1), won->num);
    widget<Label>(window_, "saying").setText(words);
    window_.find("machine")->setVisible(free);
    window_.find("next")->setVisible(!free);
    // The timer calls this once a second, which keeps the clock going.
    widget<Label>(window_, "clock").setText(clockText(HospitalTime::secondsToNextDay()));
}

// --- A spin

void LuckyWheelView::moveLight() {
    const int cell = wheel().light();
    // The exchange remembers the new state and compares it with the old one, so the sound starts
    // once as the light sets out and stops once when a prize is won or the light goes out, however
    // many steps lie between.
    if (const bool runs = cell > 0 && !wheel().won(); std::exchange(rattles_, runs) != runs) {
        auto& sounds = SoundManager::getInstance();
        runs ? sounds.playSound(SoundId::wheel_turns) : sounds.stopSoundPlay(SoundId::wheel_turns);
    }
    light_->setVisible(cell > 0);
    if (!cell) return;
    // The steps forward from the prize now due at the top to the light's cell, never backwards.
    // With passed_ = 14, cell 15 is due; a light on cell 3 gives (2 + 16 - 14) % 16 = 4, and 18
    // steps do bring cell 3 to the top.
    const int next = (cell - 1 + LuckyWheel::cells - passed_ % LuckyWheel::cells) % LuckyWheel::cells;
    // The light is still on the same cell, as after a mere redraw, so the pointer must not jump.
    if (!next) return;
    passed_ += next;
    // Each prize that comes by lifts the pointer.
    constexpr int falls = 1;
    engine::Node& pointer = *window_.find("pointer");
    // Lifted at once, then it falls back within 0.2 seconds. Steps that arrive together lift it a
    // single time.
    pointer.setRotation(22);
    pointer.run(engine::rotateTo(0.2, 0), falls);
}

// It has its weight: it follows the steps of the light, and swings into the last one.
void LuckyWheelView::turn(double seconds) {
    constexpr float pull = 12, nearly = 0.01f;
    const float left = static_cast<float>(passed_) - turned_;
    if (left == 0) return;
    // Each frame takes a share of what is left: at 60 frames a second 12 / 60, so one whole step
    // shrinks to 0.8, then 0.64. The cap of 1 keeps a slow frame from turning too far, and the
    // last hundredth is taken whole, as the shares alone would come to rest only very late.
    turned_ += left < nearly ? left : left * std::min(1.f, pull * static_cast<float>(seconds));
    placePrizes();
}

void LuckyWheelView::celebrate() {
    // The result panel has to be visible and filled before it is scaled up.
    show();
    SoundManager::getInstance().playSound(SoundId::wheel_stops);
    Panel& result = widget<Panel>(window_, "result");
    result.setScale(0.3f);
    result.run(engine::scaleTo(0.35, 1).eased(engine::Ease::backOut));
    // Centred in the result panel. The twelve frames run at 24 a second, half a second a round,
    // until showSpin() removes them.
    auto& sparks = result.add<Sprite>("#gamble_listen_0001");
    sparks.setPosition({result.size().width / 2, result.size().height / 2});
    sparks.run(sequence(engine::wait(0.1),
                        repeatForever(animate(engine::framesOf("gamble_listen_%04d", 1.0 / 24, 1, 12)))));
    sparks_ = sparks;
    // Three blinks of 0.24 seconds each, which end with the light at full strength.
    light_->run(repeat(3, sequence(engine::fadeTo(0.12, 60), engine::fadeIn(0.12))));
    // LuckyWheel must have a prize set when it raises stopped, as the pointer is followed without
    // a test. The bound is the one from which show() marks a prize as rare.
    if (wheel().won()->type < 3) return;
    // Rare enough for confetti.
    auto& confetti = window_.add<Sprite>("joy/confetti.png");
    // Starts 80 above the window's upper edge and falls 420. The fading begins after 1.4 seconds
    // and lasts one, so it ends together with the fall of 2.4, and then the node is removed.
    confetti.setPosition({window_.size().width / 2, window_.size().height + 80});
    confetti.setScale(1.8f);
    confetti.run(
        sequence(together(engine::moveBy(2.4, {0, -420}), sequence(engine::wait(1.4), engine::fadeOut(1))),
                 engine::removeNode()));
}

// The lamps around the board take turns.
void LuckyWheelView::blink() {
    auto& lamps = widget<Sprite>(window_, "lamps");
    lamps.setVisible(!lamps.visible());
}

// --- What there is to read

void LuckyWheelView::explain(int cell) {
    // Only one tip at a time. The handle may be empty, or the tip already closed by a touch.
    if (tip_) tip_->remove();
    const Prize* const prize = wheel().prize(cell);
    if (!prize) return;
    Button& button = *cells_[static_cast<std::size_t>(cell) - 1];
    auto tip = engine::makeFromLayout(layout, "tip");
    widget<Label>(*tip, "name").setText(getlang(prize->reward_des1));
    widget<Label>(*tip, "description").setText(getlang(prize->reward_des2));
    // In front of the title, too: the highest prizes are beside it. The first ones are at the screen's edge.
    auto& made = static_cast<Panel&>(window_.adopt(std::move(tip), 10));
    window_.setSpot(made, {.free = true});
    made.arrange();
    // Held by the middle of its lower edge, so the tip stands above the point it is given.
    made.setAnchor({0.5f, 0});
    const Point middle{button.size().width / 2, button.size().height / 2 + 26};
    // The button lies in the board and the tip in the window, so the point goes by way of the
    // screen.
    const Point above = window_.toLocal(button.toScreen(middle));
    // Keeps the left edge inside the window: a tip 200 wide over x = 60 is moved to 100 and begins
    // at 0.
    made.setPosition({std::max(above.x, made.size().width / 2), above.y});
    closeOnTouch(made);
    // It may lie over the price of the next turn, which also puts other prizes on the board.
    made.own(engine::stage().touchBegan.listen([&made](const engine::Touch& touch) {
        // A touch on the tip itself is left to closeOnTouch() above. The tip owns this listener,
        // so the reference to it can't outlive it.
        if (!made.hit(made.toLocal(touch.position))) made.remove();
    }));
    tip_ = made;
}

void LuckyWheelView::showChances() {
    Panel& rates = addPopup(window_, "ui/ui/gamble_rate.layout");
    auto& prizes = widget<Panel>(rates, "prizes");
    for (int cell = 1; cell <= LuckyWheel::cells; ++cell) {
        const Prize* const prize = wheel().prize(cell);
        // A cell without a prize gets no entry in the list.
        if (!prize) continue;
        auto made = engine::makeFromLayout("ui/ui/gamble_rate.layout", "rate");
        showGoods(*made, prize->reward_type, prize->num);
        // The chance is asked for by cell, so a prize that lies in two cells is listed twice, each
        // time with the chance of its own cell.
        widget<Label>(*made, "chance").setText(percent(wheel().chanceOf(cell)));
        prizes.adopt(std::move(made));
    }
    rates.arrange();
}
