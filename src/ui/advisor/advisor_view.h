#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/advisor/complaints.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// The advisor: a robot that says one thing at a time, where it covers nothing that matters. A tap on its
// words leads where it helps; it stays for a while after them, and says them again when it is tapped.
class AdvisorView final : public SessionModule<AdvisorView> {
 public:
    AdvisorView();

    // `mood`: 1 happy, 2 unhappy. `about`: what it is about, where a tap leads somewhere.
    void show(const std::string& words, int mood, const TalkEvent& about = {});
    void hide();

    // The player can silence it on the board of reports, which goes on collecting.
    static bool isSilent();
    static void silence(bool wanted);

 private:
    engine::Node* say();
    void letGo(engine::Node& balloon, std::function<void()> was_said, const TalkEvent& about);
    void stayBehind(int mood, const TalkEvent& about);

    engine::Handle<> balloon_, robot_;
    std::optional<float> tapped_at_;
    double rests_until_ = 0;
    std::vector<engine::Registration> listening_;
};

// Where a tap on the advisor's words leads, if anywhere.
std::function<void()> wayFromAdvice(const TalkEvent& message);
