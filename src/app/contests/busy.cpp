#include "app/contests/busy.h"

#include <map>
#include <utility>

#include "app/app.h"
#include "app/records/running_stage.h"
#include "engine/signal.h"
#include "framework/session.h"

namespace {

struct Answers : SessionModule<Answers> {
    std::map<Busy, engine::Signal<bool&>> of;
};

}  // namespace

bool goesOn(Busy what) {
    if (what == Busy::editor) return app().isModify;
    if (what == Busy::stage && app().record<RunningStage>().isOn()) return true;
    bool on = false;
    Answers::getInstance().of[what](on);
    return on;
}

engine::Registration answerFor(Busy what, std::function<bool()> goes_on) {
    return Answers::getInstance().of[what].listen(
        [goes_on = std::move(goes_on)](bool& on) { on = on || goes_on(); });
}
