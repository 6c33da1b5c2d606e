#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/contests/brings_patients.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"

struct UnionQuestRow;

// A place on the union's board, and the quest that can be taken there from some time on.
struct UnionQuestSlot {
    int pos = 0;
    int id = 0;  // its row in UnionQuestRow
    std::int64_t opens = 0;
    std::vector<int> traits;  // which all its patients have
    // Somebody else has just changed it: for a moment nobody may take what they didn't mean.
    std::int64_t locked_until = 0;

    const UnionQuestRow& row() const;
    int secondsLeft() const;
    bool isOpen() const { return secondsLeft() == 0; }
};

// A quest that a member has taken.
struct UnionQuest {
    std::string pid, name;
    int lv = 0;  // of the member's hospital
    int id = 0;
    std::int64_t ends = 0;
    // So many of what it asks for; of its patients, who went home cured; and what that has earned.
    int finished = 0, cured = 0, score = 0;
    std::vector<int> traits;

    const UnionQuestRow& row() const;
    int secondsLeft() const;
    bool isDone() const;
    bool isOver() const { return isDone() || secondsLeft() == 0; }
    bool isOwn() const;
};

// A line of the log: one that is over, or one's own that goes on.
struct UnionQuestLine {
    enum class Outcome { doing = -1, done = 1, failed, given_up, too_late } outcome;
    int id, score;
};

// The quests of the player's union: those on its board, and the one that the player has taken. Some of them
// bring patients, who come beside the ordinary ones.
class UnionQuests : public SessionModule<UnionQuests>, BringsPatients {
 public:
    UnionQuests();

    // The board and everybody's quests. `listed` says when they are there, `changed` when one of them is
    // another one now, or over. How far the own one is, one looks up each second.
    void refresh();
    const std::map<int, UnionQuestSlot>& board() const { return board_; }
    const std::optional<UnionQuest>& own() const { return own_; }
    const std::vector<UnionQuest>& others() const { return others_; }
    // The last one first.
    const std::vector<UnionQuestLine>& log() const { return log_; }
    engine::Signal<> listed, changed;

    // --- What the player does with them. Each waits for its answer.

    void take(const UnionQuestSlot& slot);
    void throwAway(const UnionQuestSlot& slot);
    void open(const UnionQuestSlot& slot);
    void buyAnother();
    void giveUp();
    void reset();
    void handIn();

    // What all of the union hear: a member has done a quest for so many points, a race begins, or it is over.
    struct News {
        enum class What { quest_done = 1, race_begins, race_over } what;
        std::string name;
        int points;               // or medals
        std::optional<int> rank;  // from 1
    };
    engine::Signal<const News&> news;
    // As the chat keeps them, too.
    static std::optional<News> readNews(const Value& record);

 private:
    void onUnionQuest(const Value& answer);
    void onUnionActiveQuest(const Value& answer);
    void onStartUnionQuest(const Value& answer);
    void onGiveUpQuest(const Value& answer);
    void onResetQuest(const Value& answer);
    void onCompleteQuest(const Value& answer);
    void onKillQuestCountdown(const Value& answer);
    void onRemoveUnionQuest(const Value& answer);
    void onBuyUnionQuest(const Value& answer);
    void onUpdateQuestData(const Value& message);

    void bring();
    void end();
    void second() override;
    void tells(hospital::Conditions& now) override;

    std::map<int, UnionQuestSlot> board_;
    std::optional<UnionQuest> own_;
    std::vector<UnionQuest> others_;
    std::vector<UnionQuestLine> log_;
    int brings_ = 0;  // the quest whose patients come
    std::vector<engine::Registration> listening_;
};
