#include "app/contests/busy.h"

#include <map>
#include <utility>

#include "app/app.h"
#include "app/records/stage_data.h"
#include "engine/signal.h"
#include "framework/pending.h"
#include "framework/session.h"

namespace {

struct Answers : SessionModule<Answers> {
    std::map<Busy, engine::Signal<bool&>> of;
};

// Whose feature is still to come.
const char* missing(Busy what) {
    return what == Busy::summer ? "summerView::isBegin" : nullptr;
}

}  // namespace

bool goesOn(Busy what) {
    if (what == Busy::editor) return app().isModify;
    if (what == Busy::stage && app().record<stageData>().isOn()) return true;
    const auto& answers = Answers::getInstance().of[what];
    if (const char* const feature = answers.empty() ? missing(what) : nullptr) pending(feature);
    bool on = false;
    answers(on);
    return on;
}

engine::Registration answerFor(Busy what, std::function<bool()> goes_on) {
    return Answers::getInstance().of[what].listen(
        [goes_on = std::move(goes_on)](bool& on) { on = on || goes_on(); });
}
