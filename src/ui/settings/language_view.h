#pragma once

#include <string_view>

#include "ui/windows/dialog_screen.h"

// The choice of a language. Everything that is on the screen speaks it at once.
class LanguageView final : public DialogScreen {
 public:
    explicit LanguageView(engine::Panel& window);

 private:
    void languageCut(std::string_view code);
    void refreshLanguage();

    engine::Panel& window_;
};
