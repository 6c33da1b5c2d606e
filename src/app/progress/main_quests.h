#pragma once

#include <string>

#include "app/tally.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct MainQuestRow;

// The main line of quests: the server gives one at a time and counts, the player claims the reward.
class MainQuests : public SessionModule<MainQuests> {
 public:
    // Listens, and asks for the present quest.
    void begin();

    // Null until the server has told, and after the last one.
    const MainQuestRow* quest() const { return quest_; }
    bool isOver() const { return told_ && !quest_; }
    bool isDone() const { return done_; }
    Tally tally() const;
    // What it asks for, as short as can be: "Hire doctors".
    std::string task() const;
    // Where the player can be led to get on with it; 0 for nowhere.
    int way() const;

    void claim();
    // The player reads somebody's sheet.
    void lookedAtPatient() const;

    // There is another quest, or more of it is done.
    engine::Signal<> changed;
    // Its reward was paid.
    engine::Signal<> claimed;

 private:
    bool tryClaim();
    void onMainQuestInfo(const Value& answer);
    void onMainQuestReward(const Value& answer);

    const MainQuestRow* quest_ = nullptr;
    int progress_ = 0;
    int pays_ = 0;  // the one that was claimed
    bool done_ = false, told_ = false;
    bool has_claimed_ = false;  // and hears of the next one
    engine::Registration listening_;
};
