#pragma once

#include <memory>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// What the members of a union do together: openWindow(DialogId::UNION_QUEST). Their quests, the race that
// they run with them, the ranking and the rewards each have a page, which is a class and a layout of its own.
// Above them stands how the union does.
class UnionQuestView final : public DialogScreen {
 public:
    explicit UnionQuestView(engine::Panel& window);
    ~UnionQuestView() override;

 private:
    enum Tab { quests = 1, race, ranking, rewards };
    void choose(int tab);
    // Without a race that the union runs in, some pages have nothing to show.
    static bool isClosed(int tab);
    void show(int tab);
    void showStanding();

    engine::Panel& window_;
    Tabs tabs_;
    struct Memory {
        int tab = quests;
    };
    Memory& last_ = remembered<Memory>();
    engine::Handle<engine::Panel> root_;
    std::unique_ptr<DialogScreen> page_;
    engine::Registration changed_, counted_;
};
