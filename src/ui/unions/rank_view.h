#pragma once

#include "app/unions/union_match.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/union_details.h"
#include "ui/windows/dialog_screen.h"

// All unions by the medals of the race. Beside them stands the own place, and after a race what it wins.
class UnionRankView final : public DialogScreen {
 public:
    UnionRankView(engine::Panel& page, engine::Panel& window);

 private:
    void showAll();
    engine::NodePtr makeRow(const UnionMatch::Runner& entry);
    void showOwnPlace();
    void showTime();
    void showCups(const UnionMatch::Runner& entry);

    engine::Panel &page_, &window_;
    UnionDetails details_;
    engine::Registration ranked_;
};
