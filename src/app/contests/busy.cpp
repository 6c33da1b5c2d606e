/*
 * Tells whether something goes on for which others must wait. The editor and the stage are looked
 * up directly; for the rest goesOn sends a flag through the signal of that kind, to which
 * answerFor adds listeners.
 */
#include "app/contests/busy.h"

#include <algorithm>
#include <map>
#include <utility>

#include "app/app.h"
#include "app/records/running_stage.h"
#include "app/views/toast_tips.h"
#include "engine/signal.h"
#include "framework/session.h"

namespace {

struct Answers : SessionModule<Answers> {
    std::map<Busy, engine::Signal<bool&>> of;
};

int textFor(Busy what) {
    switch (what) {
        case Busy::emergency:
            return 502631;
        case Busy::editor:
            return 630507;
        case Busy::tournament:
            return 630105;
        case Busy::union_quest:
            return 690101;
        case Busy::inspector:
            return 609127;
        default:
            return 605023;
    }
}

}  // namespace

bool goesOn(Busy what) {
    if (what == Busy::editor) return app().isModify;
    if (what == Busy::stage) return app().record<RunningStage>().isOn();
    // Stays false when nobody listens for this kind.
    bool on = false;
    Answers::getInstance().of[what](on);
    return on;
}

bool isBusy(const std::vector<Busy>& with) {
    // The order of the list decides which text the player reads when several go on.
    const auto first = std::ranges::find_if(with, goesOn);
    if (first == with.end()) return false;
    toast(textFor(*first));
    return true;
}

engine::Registration answerFor(Busy what, std::function<bool()> goes_on) {
    // All listeners share one flag, so a true from an earlier one must be kept.
    return Answers::getInstance().of[what].listen(
        [goes_on = std::move(goes_on)](bool& on) { on = on || goes_on(); });
}
