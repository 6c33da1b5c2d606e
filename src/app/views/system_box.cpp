#include "app/views/system_box.h"

#include <utility>

#include "app/app.h"
#include "app/config/layers.h"
#include "app/views/fit_rows.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"
#include "shell/shell.h"

using namespace engine;

namespace {

// Above every question that is open: without a connection, nobody hears the answer.
constexpr int aboveQuestions = 2000;

// A dark veil over everything, with a window in its middle.
Panel& openOver(Node& scene, int z, float darkness, const char* layout) {
    auto& veil = scene.add<Veil>(darkness);
    veil.setZ(z);
    Panel& window = loadLayout(veil, layout);
    veil.arrange();
    return window;
}

}  // namespace

bool SystemBox::openBox(std::function<void()> action, std::string_view text, int button) {
    if (box_ || !scene_) {
        logInfo("a notice box is shown already, or there is no scene for it");
        return false;
    }
    Panel& window = openOver(*scene_, aboveQuestions, 76.5f, "ui/ui/system_network.layout");
    box_ = *window.parent();
    widget<Label>(window, "message").setText(text);
    fitRows(window, widget<List>(window, "body"));
    widget<Label>(window, "words").setText(getlang(button));
    auto& ok = widget<Button>(window, "ok");
    ok.onClick([this, &ok, action = std::move(action)] {
        engine::engine().setPaused(false);
        ok.setEnabled(false);
        // The box goes first: what follows may open the next one.
        box_->run(sequence(wait(0.1), call([this, action] {
                               std::exchange(box_, {})->remove();
                               if (action) action();
                           })));
    });
    return true;
}

void ShopMessage::show(std::string_view text, bool quits) {
    if (box_ || !app().cur_scene) return;
    Panel& window = openOver(*app().cur_scene, loading_effect_layer, 204, "ui/ui/msg.layout");
    box_ = *window.parent();
    widget<Label>(window, "message").setText(std::string(text));
    widget<Button>(window, "ok").onClick([this, quits] {
        box_->remove();
        if (quits) shell().exitApp();
        shell().setMsgState();
    });
}
