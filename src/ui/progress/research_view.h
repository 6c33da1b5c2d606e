#pragma once

#include "app/progress/research.h"
#include "engine/registration.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// All lines of research: how far each is, and what its next level costs.
class ResearchView final : public DialogScreen {
 public:
    explicit ResearchView(engine::Panel& window);

 private:
    void show();
    engine::NodePtr makeCard(const Research::Line& line);
    void countDown();

    engine::Panel& window_;
    engine::Handle<engine::Panel> running_;
    std::vector<engine::Registration> listening_;
};

// The next level of a line: openWindow(DialogId::research_step, room_type).
class ResearchStepView final : public DialogScreen {
 public:
    explicit ResearchStepView(engine::Panel& window);
    void asked(const std::any& room_type, const std::any&) override;

 private:
    void showWorth();

    engine::Panel& window_;
    const ResearchRow* next_ = nullptr;
    engine::Registration found_;
};

// What a line is, and what it can treat: openWindow(DialogId::research_info, room_type).
class ResearchInfoView final : public DialogScreen {
 public:
    explicit ResearchInfoView(engine::Panel& window) : window_(window) {}
    void asked(const std::any& room_type, const std::any&) override;

 private:
    void fitTreated();

    engine::Panel& window_;
};
