#pragma once

#include <string>

#include "engine/widgets/panel.h"

// Hangs at the top of the hospital while a contest goes on. With a tap it slides away, and a tab with what
// matters most stays: that brings it back.
class FoldingBoard {
 public:
    // Both have their name in the scene: "score_board" and "score_tab" for a "score".
    FoldingBoard(std::string name, std::string board_layout, std::string tab_layout);
    ~FoldingBoard() { remove(); }

    // False while there is no scene for it.
    bool make();
    void remove();

    explicit operator bool() const { return board_ && tab_; }
    engine::Panel& board() const { return *board_; }
    engine::Panel& tab() const { return *tab_; }

 private:
    void fold(bool folded);
    void stand(engine::Panel& panel, bool seen, double seconds) const;

    const std::string name_, board_layout_, tab_layout_;
    engine::Handle<engine::Panel> board_, tab_;
    bool folded_ = false;
};
