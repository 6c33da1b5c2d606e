#pragma once

#include <vector>

#include "engine/registration.h"
#include "framework/session.h"
#include "ui/windows/folding_board.h"

// What the hospital shows of a summer run: how it goes, and in the end what it has brought.
class SummerSigns : public SessionModule<SummerSigns> {
 public:
    void begin();

 private:
    void show();

    FoldingBoard board_{"summer", "ui/ui/summer_board_ui.layout", "ui/ui/summer_board_tab_ui.layout"};
    std::vector<engine::Registration> listening_;
};
