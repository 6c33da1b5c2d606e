#pragma once

#include <map>
#include <utility>

#include "app/advisor/complaints.h"
#include "data/leave_reason.h"
#include "engine/signal.h"
#include "framework/session.h"

// Two messages with the same topic are one.
using AdviceTopic = std::pair<int, int>;
AdviceTopic topicOf(const TalkEvent& message);

// Whether a trouble that was known to this extent is news again.
constexpr bool isWorse(int many, int known) {
    return many > 2 * known + 1;
}

// The mark on the board of reports. It asks for a look while something stands there that the player doesn't
// know yet, or that has grown worse since: what was read is no news, however often it happens.
class ReportMark final : public SessionModule<ReportMark> {
 public:
    // The advisor has said it to nobody: only the board tells.
    void add(const TalkEvent& message) { add(topicOf(message), message.many); }
    // Somebody has left uncured, for want of this type of room if of any.
    void add(LeaveReason why, int room_type);
    // The player has heard it from the advisor.
    void hear(const TalkEvent& message) { known_[topicOf(message)] = message.many; }
    // The board lies open.
    void readAll();
    // How much is new there.
    int news() const { return static_cast<int>(news_.size()); }
    // Something is, and all of it is the advisor's.
    bool isOnlyAdvice() const;

    engine::Signal<> changed;

 private:
    void add(AdviceTopic topic, int many);

    std::map<AdviceTopic, int> known_, left_, news_;
};
