#pragma once

#include "app/progress/tally.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct vexa_table_questsystem;

// The main line of quests: the server gives one at a time and counts, the player claims the reward.
class system_quest : public SessionModule<system_quest> {
 public:
    // Listens, and asks for the present quest.
    void InitListener();

    // Null until the server has told, and after the last one.
    const vexa_table_questsystem* quest() const { return quest_; }
    bool isOver() const { return told_ && !quest_; }
    bool isDone() const { return done_; }
    Tally tally() const;
    // Where the player can be led to get on with it; 0 for nowhere.
    int way() const;

    void claim();

    // There is another quest, or more of it is done.
    engine::Signal<> changed;
    // Its reward was paid.
    engine::Signal<> claimed;

 private:
    void get_questsystem_info_resp(const Value& answer);
    void get_questsystem_reward_resp(const Value& answer);

    const vexa_table_questsystem* quest_ = nullptr;
    int progress_ = 0;
    bool done_ = false, told_ = false;
    engine::Registration listening_;
};
