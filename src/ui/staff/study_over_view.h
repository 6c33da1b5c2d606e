#pragma once

#include "app/views/staff_views.h"
#include "ui/windows/dialog_screen.h"

// What a course has come to, growing before the player's eyes: openWindow(DialogId::study_over,
// StudyResult). When the window closes, whoever has learned leaves the study room; one who was stopped is in
// the player's hand.
class StudyOverView final : public DialogScreen {
 public:
    explicit StudyOverView(engine::Panel& window);
    ~StudyOverView() override;

    void asked(const std::any& extra1, const std::any&) override;

 private:
    void grow();
    void show(const SkillProgress& progress);
    void again();

    engine::Panel& window_;
    StudyResult result_;
    int gain_ = 0, level_ = 0;
    double begun_ = 0;
};
