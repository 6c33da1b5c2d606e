#pragma once

#include <functional>
#include <string>

#include "engine/widgets/panel.h"
#include "framework/session.h"
#include "ui/windows/one_voice.h"

// Tells of something that has been reached, with a plate at the lower edge of the screen, when it is its
// turn.
class NewsPlate : public SessionModule<NewsPlate> {
 public:
    static bool mayRaise(Voice voice);
    // Its layout has a "light", and a button "read_more" that leads on. `fill` says what it tells.
    void raise(const std::string& layout, const std::function<void(engine::Panel& plate)>& fill,
               std::function<void()> read_more);

 private:
    engine::Handle<engine::Panel> plate_;
};
