#pragma once

#include <string>

#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// Whom a statue shall honour: everybody who has none yet, and how the chosen one will look in stone.
class StatueView final : public DialogScreen {
 public:
    explicit StatueView(engine::Panel& window);

    // The id of the statue.
    void asked(const std::any& device, const std::any& extra2) override;

 private:
    void selectTab(int type);
    void choose(const std::string& member_id);
    void scroll(float direction);
    void bind();

    engine::Panel& window_;
    Tabs tabs_;
    int type_ = 1;
    std::string device_id_, chosen_;
};
