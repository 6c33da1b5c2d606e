#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/session.h"
#include "ui/windows/dialog_screen.h"

// The present quest: what it asks for, how far it is, what it pays, and the way to it.
class QuestView final : public DialogScreen {
 public:
    explicit QuestView(engine::Panel& window);
    ~QuestView() override;

 private:
    void show();
    void go();

    engine::Panel& window_;
    // It says the same, and waits until the window is closed.
    engine::Handle<engine::Panel> news_;
    engine::Registration changed_;
};

// What is seen of the quest beside the hospital: the board in the corner, and somebody who runs in with the
// news that it is done, who leaves when the reward has been claimed, or soon if the board says so too.
class QuestNews : public SessionModule<QuestNews> {
 public:
    void init();
    // Who stands there with the news, or nobody.
    engine::Handle<engine::Panel> runner() const { return runner_; }

 private:
    void tell();
    void runIn();
    void runOut();

    engine::Handle<engine::Panel> runner_;
    // The quest whose end was told.
    int told_ = 0;
    engine::Registration changed_, claimed_, travelled_;
};
