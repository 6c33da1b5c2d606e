#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// How far the research is in the hospital that the player visits.
class VisitedResearchView final : public DialogScreen {
 public:
    explicit VisitedResearchView(engine::Panel& window);

 private:
    void onPersonResearch(const Value& answer);

    engine::Panel& window_;
    engine::Registration listening_;
};
