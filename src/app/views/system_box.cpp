/*
 * Shows one notice box at a time on a veil over the scene given to initScene, which has to come
 * first. The tap on its button ends the engine's pause, and a moment later the box is removed and
 * the action runs.
 */
#include "app/views/system_box.h"

#include <utility>

#include "app/views/fit_rows.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"

using namespace engine;

namespace {

// Above every question that is open: without a connection, nobody hears the answer.
constexpr int aboveQuestions = 2000;
constexpr float darkness = 76.5f;

}  // namespace

bool SystemBox::openBox(std::function<void()> action, std::string_view text, int button) {
    // On false the action is dropped: it is neither called nor kept.
    if (box_ || !scene_) {
        logInfo("a notice box is shown already, or there is no scene for it");
        return false;
    }
    auto& veil = scene_->add<Veil>(darkness);
    veil.setZ(aboveQuestions);
    // The handle is what marks a box as shown, until the veil is removed.
    box_ = veil;
    Panel& window = loadLayout(veil, "ui/ui/system_network.layout");
    veil.arrange();
    widget<Label>(window, "message").setText(text);
    fitRows(window, widget<List>(window, "body"));
    widget<Label>(window, "words").setText(getlang(button));
    auto& ok = widget<Button>(window, "ok");
    ok.onClick([this, &ok, action = std::move(action)] {
        engine::engine().setPaused(false);
        // A second tap during the 0.1 seconds would otherwise start the action twice.
        ok.setEnabled(false);
        // The box goes first: what follows may open the next one.
        box_->run(sequence(wait(0.1), call([this, action] {
                               box_->remove();
                               if (action) action();
                           })));
    });
    return true;
}
