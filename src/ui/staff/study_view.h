#pragma once

#include <string>

#include "app/views/staff_views.h"
#include "ui/windows/dialog_screen.h"

struct RosterMember;
struct RoomTypeRow;

// What a member of staff is to learn, and for how long: openWindow(DialogId::study, StudyPlace{member,
// room}), and, for whoever goes on with something, the room type that it is for.
class StudyView final : public DialogScreen {
 public:
    explicit StudyView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any& trade) override;

 private:
    void showMember(const RosterMember& member);
    void showTrades(const RosterMember& member);
    void goOnWith(int trade);
    void choose(const RoomTypeRow& trade);
    void selectOffer(std::size_t offer);
    void showWorth(int level);
    void start();

    engine::Panel& window_;
    StudyPlace place_;
    int trade_ = 0;
    std::size_t offer_ = 0;
};
