#pragma once

#include <string>

#include "app/views/staff_views.h"
#include "ui/windows/dialog_screen.h"

struct ModelPlayerMemberItem;
struct vexa_table_build;

// What a member of staff is to learn, and for how long: openWindow(DialogId::STUDY, StudyPlace{member,
// room}).
class StudyView final : public DialogScreen {
 public:
    explicit StudyView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any&) override;

 private:
    void showMember(const ModelPlayerMemberItem& member);
    void showTrades(const ModelPlayerMemberItem& member);
    void choose(const vexa_table_build& trade);
    void selectOffer(std::size_t offer);
    void start();

    engine::Panel& window_;
    StudyPlace place_;
    int trade_ = 0;
    std::size_t offer_ = 0;
};
