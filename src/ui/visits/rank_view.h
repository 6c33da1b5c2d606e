#pragma once

#include "app/progress/ranking.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The rankings, a page for each, and from there to the hospitals in them.
class RankView final : public DialogScreen {
 public:
    explicit RankView(engine::Panel& window);

 private:
    void showTypeTag(int tab);

    engine::Panel& window_;
    Tabs tabs_;
    int shown_ = 1;
    engine::Registration changed_;
};
