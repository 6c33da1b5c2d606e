#pragma once

#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// What a summer run has brought.
class SummerOver final : public DialogScreen {
 public:
    explicit SummerOver(engine::Panel& window);

 private:
    void asked(const std::any& result, const std::any&) override;

    engine::Panel& window_;
};
