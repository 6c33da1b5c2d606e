#pragma once

#include "engine/registration.h"
#include "engine/widgets/panel.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"

// How far the research is in the hospital that the player visits.
class Other_TechView final : public DialogScreen {
 public:
    explicit Other_TechView(engine::Panel& window);

 private:
    void get_person_tech_resp(const Value& answer);

    engine::Panel& window_;
    engine::Registration listening_;
};
