#pragma once

#include <string>

#include "app/controls/ui_drag.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// Two members of staff of one kind trade their stars and experience. The player drags both from the row of
// all to the two places, and pays the more, the farther they are apart.
class ExperienceTradeView final : public DialogScreen {
 public:
    explicit ExperienceTradeView(engine::Panel& window);

 private:
    enum Side { left, right };

    void choose(int kind);
    void loadDrag3();
    bool mayDrop(const UIDragItem& from, const UIDragItem& to) const;

    // Whoever lies there now, or nobody.
    std::string memberAt(const engine::Node& box) const;
    std::string memberOn(Side side) const;
    void showAll();
    void showRoleInfo(Side side);

    void turnPage(int way);
    void showConfirm();
    void swap();
    void onChangeExp(const Value& answer);
    void showResult() const;

    engine::Panel& window_;
    Tabs tabs_;
    int kind_ = 1;
    engine::Handle<UIDrag> drag_;
    // They are being exchanged: nothing may change meanwhile.
    bool busy_ = false;
    std::string sent_[2];
    engine::Registration listening_;
};
