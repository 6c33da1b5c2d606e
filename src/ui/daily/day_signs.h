#pragma once

#include <array>
#include <functional>
#include <string>
#include <vector>

#include "app/daily/daily_quests.h"
#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"

class EntryBuilding;

// What the grounds show of the day: a present that waits at the calendar, the papers on the quests' board,
// and a free spin at the lucky wheel.
class DaySigns : public SessionModule<DaySigns> {
 public:
    // When the buildings stand.
    void begin();

 private:
    void show();
    void dressBoard(EntryBuilding& board);
    void showBoard();
    void tellOfFirstDone();

    engine::Handle<engine::Sprite> present_, free_spin_, news_;
    std::array<engine::Handle<engine::Sprite>, DailyQuests::places> papers_;
    bool has_told_of_board_ = false;
    // What was paid by itself is told all at once.
    std::vector<DailyQuest> paid_;
    std::vector<std::function<void()>> paid_seen_;
    std::vector<engine::Registration> listening_;
};
