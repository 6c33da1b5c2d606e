#pragma once

#include <memory>

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

// In the order of their tabs.
enum class RacePage { quests = 1, race, ranking, rewards };

// What the members of a union do together: openWindow(DialogId::union_quests), with one of the pages or as
// the player has left it. Their quests, the race that they run with them, the ranking and the rewards each
// have a page, which is a class and a layout of its own. Above them stands how the union does.
class UnionQuestView final : public DialogScreen {
 public:
    explicit UnionQuestView(engine::Panel& window);
    ~UnionQuestView() override;
    void asked(const std::any& page, const std::any& nothing) override;

 private:
    void choose(RacePage page);
    // Without a race that the union runs in, some pages have nothing to show.
    static bool isClosed(RacePage page);
    void show(RacePage page);
    void showStanding();

    engine::Panel& window_;
    Tabs tabs_;
    struct Memory {
        RacePage page = RacePage::quests;
    };
    Memory& last_ = remembered<Memory>();
    engine::Handle<engine::Panel> root_;
    std::unique_ptr<DialogScreen> page_;
    // Pages are about a race, or about what comes after it.
    bool shows_race_ = false;
    engine::Registration changed_, counted_;
};
