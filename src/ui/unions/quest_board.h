#pragma once

#include <string>
#include <vector>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/unions/quest_panel.h"
#include "ui/windows/dialog_screen.h"

// The quests of the union: what its board offers, what its members do, and the player's log. Beside them
// stands the chosen one. Between two races there are none.
class UnionQuestBoard final : public DialogScreen {
 public:
    UnionQuestBoard(engine::Panel& page, engine::Panel& window);

 private:
    void showAll();
    void showList();
    void choose(const ChosenQuest& quest);
    void countDown();
    void wait(const std::string& words);

    engine::Panel& page_;
    ChosenQuest chosen_;
    UnionQuestPanel panel_;
    bool had_own_ = false;
    int open_ = 0;  // places on the board
    std::vector<engine::Registration> listening_;
};
