#pragma once

#include "app/progress/system_tech_logic.h"
#include "app/userControl/count_down_node.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// All lines of research: how far each is, and what its next level costs.
class TechMainView final : public DialogScreen {
 public:
    explicit TechMainView(engine::Panel& window);

 private:
    void show();
    engine::NodePtr makeCard(const system_tech_logic::Line& line);
    void countDown();

    engine::Panel& window_;
    engine::Handle<engine::Panel> running_;
    std::vector<engine::Registration> listening_;
};

// The next level of a line: openWindow(DialogId::tech_ui_update, room_type).
class TechUpdateView final : public DialogScreen {
 public:
    explicit TechUpdateView(engine::Panel& window) : window_(window) {}
    void asked(const std::any& room_type, const std::any&) override;

 private:
    engine::Panel& window_;
};

// What a line is, and what it can treat: openWindow(DialogId::tech_ui_info, room_type).
class TechInfoView final : public DialogScreen {
 public:
    explicit TechInfoView(engine::Panel& window) : window_(window) {}
    void asked(const std::any& room_type, const std::any&) override;

 private:
    void fitTreated();

    engine::Panel& window_;
};
