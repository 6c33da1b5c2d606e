#include "ui/windows/popup.h"

#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"

engine::Panel& addPopup(engine::Node& parent, const std::string& layout, int z, float darkness) {
    auto& veil = parent.add<engine::Veil>(darkness);
    veil.setZ(z);
    // A window that is arranged anew leaves it where it is.
    if (auto* const window = dynamic_cast<engine::Panel*>(&parent)) window->setSpot(veil, {.free = true});
    engine::Panel& box = engine::loadLayout(veil, layout);
    if (auto* const close = dynamic_cast<engine::Button*>(box.find("close")))
        close->onClick([&veil] { veil.remove(); });
    veil.arrange();
    return box;
}

void closeAnywhere(engine::Panel& popup) {
    auto& veil = static_cast<engine::Veil&>(*popup.parent());
    veil.onTouch([&veil](const engine::Touch& touch) {
        if (touch.ended()) veil.remove();
        return true;
    });
    veil.onEscape([&veil] { veil.remove(); });
}
