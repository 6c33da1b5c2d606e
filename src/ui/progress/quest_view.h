#pragma once

#include <optional>

#include "app/tally.h"
#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"
#include "ui/windows/dialog_screen.h"

// The present quest: what it asks for, how far it is, what it pays, and the way to it.
class QuestView final : public DialogScreen {
 public:
    explicit QuestView(engine::Panel& window);

 private:
    void show();
    void showObstacle();

    engine::Panel& window_;
    engine::Registration changed_;
};

struct MainQuestRow;

// What is seen of the quest beside the hospital: the board in the corner, and later, without one, somebody
// who runs in with the news that it is done, and leaves soon, or when the reward has been claimed.
class QuestNews : public SessionModule<QuestNews> {
 public:
    void begin();

 private:
    void tell();
    engine::Node* explain(int quest);
    static void rejoice();
    static void showWay();
    void help();
    engine::Node* runIn(int quest);
    void runOut();

    // The one that was told last, and that was seen before it was done.
    const MainQuestRow *last_ = nullptr, *open_ = nullptr;
    // When the last one began, and with how much of it done; nothing if nobody could set about it then.
    struct Beginning {
        double time;
        Tally tally;
    };
    std::optional<Beginning> begun_;
    engine::Handle<engine::Panel> runner_;
    engine::Handle<> hand_;
    engine::Registration changed_, claimed_, language_, showing_, explaining_, waiting_;
};
