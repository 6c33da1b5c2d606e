/*
 * Keeps a board and its tab at the top edge, one in sight while the other waits above the screen.
 * make() creates both, a tap on either swaps them through fold(), and folded_ decides which one is
 * seen, also after a change of the screen's size.
 */
#include "ui/windows/folding_board.h"

#include <utility>

#include "app/views/toast_tips.h"
#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/tap.h"

using engine::Panel;

FoldingBoard::FoldingBoard(std::string name, std::string board_layout, std::string tab_layout)
    : name_(std::move(name)), board_layout_(std::move(board_layout)), tab_layout_(std::move(tab_layout)) {}

bool FoldingBoard::make() {
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return false;
    Panel& board = loadLayout(*layer, board_layout_, below_windows::signs);
    Panel& tab = loadLayout(*layer, tab_layout_, below_windows::signs);
    board.setName(name_ + "_board");
    tab.setName(name_ + "_tab");
    board_ = board;
    tab_ = tab;
    // The player may have folded the last one.
    ToastTips::getInstance().keepBelow(folded_ ? tab : board);
    engine::onTap(board, [this] { fold(true); });
    // The root of the tab's layout has to be a button, as nothing checks it here.
    static_cast<engine::Button&>(tab).onClick([this] { fold(false); });
    const auto place = [this] {
        // With no seconds both jump to their places, at the start as well as after a resize.
        stand(*board_, !folded_, 0);
        stand(*tab_, folded_, 0);
    };
    board.own(engine::engine().resized.listen(place));
    place();
    return true;
}

void FoldingBoard::remove() {
    if (board_) board_->remove();
    if (tab_) tab_->remove();
}

void FoldingBoard::fold(bool folded) {
    constexpr double seconds = 0.3;
    // Kept beyond remove(), so the next make() starts as the player left it.
    folded_ = folded;
    stand(*board_, !folded, seconds);
    stand(*tab_, folded, seconds);
    ToastTips::getInstance().keepBelow(folded ? *tab_ : *board_);
}

void FoldingBoard::stand(Panel& panel, bool seen, double seconds) const {
    constexpr int sliding = 1;
    constexpr float below_counters = 60;
    const engine::Size screen = engine::stage().size();
    const float half = panel.size().height / 2;
    // On a screen 640 high, a panel of 100 is seen at 640 - 60 - 50 = 530 and hidden at 690, where
    // its lower edge just touches the top of the screen.
    const engine::Point place{screen.width / 2, screen.height + (seen ? -below_counters - half : half)};
    if (seconds > 0) {
        panel.run(engine::moveTo(seconds, place), sliding);
    } else {
        panel.setPosition(place);
    }
}
