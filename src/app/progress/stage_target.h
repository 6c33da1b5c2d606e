#pragma once

#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

#include "app/progress/tally.h"
#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "framework/value.h"
#include "net/interfaces.h"
#include "net/interfaces/stage_target.h"

struct GoalKind;
enum class GoalMeasure;
struct vexa_table_target;

// The goals of the hospital: from level 6 on one after the other, each with three parts. The server says what
// is reached and pays. Meanwhile the count goes on here, and when it gets there, the server looks again.
class StageTarget final : public SessionModule<StageTarget>, public interfaces::StageTarget {
 public:
    static constexpr int opens_at = 6;

    void Init() override;
    void RequestCurrentTargetInfo() override;

    struct Part : Tally {
        // Among the three of its goal.
        std::size_t place = 0;
        const GoalKind* kind = nullptr;
        bool done = false;
    };
    // Null until the server has told, and after the last one.
    const vexa_table_target* current() const;
    // Those that the player is asked for.
    const std::vector<Part>& parts() const { return parts_; }
    int partsDone() const;
    bool isReached() const { return !parts_.empty() && partsDone() == static_cast<int>(parts_.size()); }
    // A goal of the past; all of them after the last one.
    bool isPast(int goal) const { return goal_ && goal < goal_; }

    void RequestTargetReward();
    void refresh_target_list_req();

    // --- What the player achieves

    void HospitalLevelChanged(int level) override;
    void HospitalCashChanged(std::int64_t money) override;
    void HospitalStaffChanged() { measure(); }
    void HospitalScoreChanged() { measure(); }
    void HospitalPatientChanged(int disease, bool cured);
    void AcquireBox(int box_level) override;
    void UnionGetScore(int gain) override;
    void EmergencyRescueAllSucceeded();
    void ChallengeSucceeded();

    // Something was counted, or the server has answered.
    engine::Signal<> changed;
    // One more part of the goal is done.
    engine::Signal<> part_done;

 private:
    void get_target_rate_resp(const Value& answer);
    void refresh_target_list_resp(const Value& answer);
    void get_target_reward_resp(const Value& answer);
    void take(int goal, const Value& slots);
    void count(GoalMeasure measure, std::int64_t number, int disease = 0);
    void measure();
    void look();
    void lookFor(std::initializer_list<GoalMeasure> measures);

    int goal_ = 0;
    std::vector<Part> parts_;
    std::optional<std::int64_t> money_;
    // The server has been asked to look, and not again before this time.
    std::int64_t next_look_ = 0;
    std::vector<engine::Registration> listening_;
};

// What a part asks for, in words.
std::string wordsOf(const vexa_table_target& goal, std::size_t part);
