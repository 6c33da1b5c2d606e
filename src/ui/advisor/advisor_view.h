#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/advisor/complaints.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// The advisor: a robot that says one thing at a time, where it covers nothing that matters. A tap leads where
// it helps.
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
    void letGo(engine::Node& balloon, const TalkEvent& about);

    engine::Handle<> balloon_;
    std::vector<engine::Registration> listening_;
};

// Where a tap on the advisor's words leads, if anywhere.
std::function<void()> wayFromAdvice(const TalkEvent& message);
