#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/tally.h"
#include "data/quests.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct DailyQuest {
    struct Reward {
        int item;
        std::int64_t number;
    };

    std::string id;
    const DailyQuestRow* kind = nullptr;
    Tally tally;
    std::vector<Reward> rewards;

    bool isDone() const { return tally.isFull(); }
    // "Cure 40 patients".
    std::string words() const;
};

// Up to three small quests a day. The server deals them, counts and pays.
class DailyQuests : public SessionModule<DailyQuests> {
 public:
    static constexpr int places = 3;

    // When the hospital's board stands; new ones come with each day and each level.
    void begin();
    void ask();

    // From 1 to 3; null for an empty place.
    const DailyQuest* quest(int place) const;
    void handIn(int place);

    // There are some that the player hasn't read yet; and now they are read.
    bool hasNews() const;
    void read() const;

    engine::Signal<> changed;
    engine::Signal<const DailyQuest&> rewarded;

 private:
    void onDailyQuestList(const Value& answer);
    void onRemoveDailyQuest(const Value& answer);
    void onDailyQuestReward(const Value& answer);
    void onUpdateDailyQuest(const Value& answer);

    std::array<std::optional<DailyQuest>, places> quests_;
    std::int64_t level_ = 0;
    std::vector<engine::Registration> listening_;
};
