#pragma once

#include "engine/registration.h"
#include "engine/widgets/scroll.h"
#include "framework/value.h"
#include "ui/events/whats_on.h"
#include "ui/windows/dialog_screen.h"

// What goes on today and what comes within a week, each with the way there: what is better for everybody for
// some days, the events of the year, the tournament, the race and the pass.
class EventsView final : public DialogScreen {
 public:
    explicit EventsView(engine::Panel& window);

 private:
    void show();
    void showActivities();
    void showLater();
    void onWhatsNext(const Value& answer);
    // Its clock says how long it lasts, or when it begins.
    void add(const WhatsOn::Occasion& occasion, const std::string& words, int clock);

    engine::Panel& window_;
    engine::List& rows_;
    Value next_;
    engine::Registration listening_;
};
