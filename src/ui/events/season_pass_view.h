#pragma once

#include "app/events/season_pass.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/events/season_pass_staff.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// The season pass: its levels with what they give, and the quests that lead there.
class SeasonPassView final : public DialogScreen {
 public:
    explicit SeasonPassView(engine::Panel& window);

 private:
    void turnTo(int tab);
    void showTab(int tab);
    void showAll();
    void showTime();
    void showLevel();
    void showWaiting();
    // --- The rewards
    void makeTrack();
    void showTrack();
    void showGift(int level, season_pass::Track track);
    void tapGift(int level, season_pass::Track track);
    void goToFirstGift();
    void claimAll();
    void buyLevel();
    // --- The quests
    void showQuests();
    void showCounts();

    engine::Panel& window_;
    Tabs tabs_;
    int tab_ = 0;
    double turned_ = -1;
    StaffChoice staff_;
    // Of the quests, each with its place in the season's list.
    std::vector<std::pair<engine::Handle<engine::Panel>, std::size_t>> cells_;
    engine::Registration changed_, counted_;
};
