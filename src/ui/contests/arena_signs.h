#pragma once

#include <vector>

#include "engine/registration.h"
#include "framework/session.h"
#include "ui/windows/folding_board.h"

// What the hospital shows of the tournament: its building, and the score board while a door is open.
class ArenaSigns : public SessionModule<ArenaSigns> {
 public:
    void begin();

 private:
    void showBuilding();
    void showBoard();
    void makeBoard();
    void fillBoard();
    void countDown();

    FoldingBoard board_{"score", "ui/ui/jjc_scoreboard_ui.layout", "ui/ui/jjc_scoretab_ui.layout"};
    std::vector<engine::Registration> listening_;
};
