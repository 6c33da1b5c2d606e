#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/progress/better_rooms.h"
#include "app/views/second_tap.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/explanation.h"
#include "ui/windows/tabs.h"

class Room;
struct EmployeeRow;

// Six doctors, nurses and cleaners each who look for work, until the next ones come:
// openWindow(DialogId::recruit, 2) for the nurses, and with the id of a room for whoever is best there.
class RecruitView final : public DialogScreen {
 public:
    explicit RecruitView(engine::Panel& window);

    void asked(const std::any& type, const std::any& room_id) override;
    // What to tap to hire a doctor (1), a nurse (2) or a cleaner (3): their tab, or the first one's button.
    engine::Node& wayTo(int type) const;

 private:
    // What somebody would bring in an hour, and in which kind of room.
    struct Benefit {
        std::string words;
        int room = 0;
        double worth = 0;  // for their price: by this all of them compare
        std::optional<BestPlace> place = {};
    };

    void showRecruitByType(int type);
    // The room that asks for somebody, if one does: whose sign was tapped, or where nobody works.
    struct Need {
        const Room* room = nullptr;
        bool is_empty = false;
    };
    Need needFor(int type) const;
    void showNeed(const Need& need);
    static Benefit benefitOf(const EmployeeRow& candidate, const Need& need);
    engine::NodePtr makeCard(const EmployeeRow& candidate, const Benefit& benefit);
    void countDown();
    void buyLists();
    void onRecruitGold(const Value& answer);

    engine::Panel& window_;
    Tabs tabs_;
    struct Memory {
        int type = 1;
    };
    Memory& last_ = remembered<Memory>();
    std::string room_id_;
    SecondTap refresh_;
    bool asked_for_lists_ = false;
    Explanation description_;
    std::vector<engine::Registration> listening_;
};

// Asks the server for somebody, if there is room and money for one more.
void hire(const EmployeeRow& candidate);
