#include "app/scenes/leaving.h"

#include <utility>

#include "app/app.h"
#include "app/userControl/confirm_box.h"
#include "app/visits/visit_control_mgr.h"
#include "data/lang.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/widgets/form.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"
#include "shell/shell.h"

namespace {

constexpr int question = 609409, leaving = 609410;

void ask(engine::Node& scene) {
    if (app().channel == "quicksdk" && shell().isShowExitDialog()) return shell().ExitApp();
    if (std::exchange(app().isShowExitApp, true)) return;
    ConfirmBox::show(scene, {.text = std::string(getlang(question)),
                             .choices = {{std::string(getlang(leaving)), [] { shell().ExitApp(); }}},
                             .closed = [] { app().isShowExitApp = false; }});
}

}  // namespace

void listenToBackKey(engine::Node& scene) {
    scene.own(engine::engine().backKey.listen([&scene] {
        // Out of the layout editor one comes back to the hospital, not out of the game.
        if (auto* const editor = EventDelegate::get<interfaces::Editor>(); editor && editor->status())
            return editor->askToLeave();
        // And so from a visit.
        if (!app().isMyCity) {
            auto& visits = VisitControlMgr::getInstance();
            if (!visits.isOnTheWay() && !engine::closeFrontWindow()) visits.goBackCity();
            return;
        }
        if (shell().platform() == "android") ask(scene);
    }));
}
