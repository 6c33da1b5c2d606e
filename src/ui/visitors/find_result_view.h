#pragma once

#include "ui/windows/dialog_screen.h"

// The inspector's report on an Inspection. What it brings is asked for as it opens.
class FindResultView : public DialogScreen {
 public:
    explicit FindResultView(engine::Panel& window) : window_(window) {}
    void asked(const std::any& inspection, const std::any&) override;

 private:
    engine::Panel& window_;
};
