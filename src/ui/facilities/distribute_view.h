#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "app/facilities/safes.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

struct RosterMember;

// Shares the cabinet's experience out among the staff: the longer the player holds a plus button, the more
// that member gets.
class DistributeView final : public DialogScreen {
 public:
    explicit DistributeView(engine::Panel& window);

 private:
    void selectTab(int type);
    void showRow(engine::Panel& row, const RosterMember& member);

    void press(const std::string& member_id);
    void tick();
    void release();
    void showHold();
    void updateAfterDistribute(const Safes::Distributed& news);

    engine::Panel& window_;
    Tabs tabs_;
    int type_ = 1;
    std::map<std::string, engine::Handle<engine::Panel>> rows_;
    // Whom the player gives something now, and how much so far.
    std::string held_;
    std::int64_t counter_ = 0;
    bool ticked_ = false;
    engine::Registration ticker_;
    std::vector<engine::Registration> listening_;
};
