#pragma once

#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"

// What the hospital shows of the tournament: its building, and the score board while a door is open.
class ArenaSigns : public SessionModule<ArenaSigns> {
 public:
    void init();

 private:
    void showBuilding();
    void showBoard();
    void makeBoard();
    void fillBoard();
    void countDown();
    // Up and out of the way, or down again.
    void fold(bool folded);
    void stand(engine::Panel& panel, bool seen, double seconds) const;

    engine::Handle<engine::Panel> board_, tab_;
    bool folded_ = false;
    std::vector<engine::Registration> listening_;
};
