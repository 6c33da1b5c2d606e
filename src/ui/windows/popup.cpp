#include "ui/windows/popup.h"

#include "engine/layout.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"

engine::Panel& addPopup(engine::Node& parent, const std::string& layout, int z) {
    auto& veil = parent.add<engine::Veil>();
    veil.setZ(z);
    // A window that is arranged anew leaves it where it is.
    if (auto* const window = dynamic_cast<engine::Panel*>(&parent)) window->setSpot(veil, {.free = true});
    engine::Panel& box = engine::loadLayout(veil, layout);
    engine::widget<engine::Button>(box, "close").onClick([&veil] { veil.remove(); });
    veil.arrange();
    return box;
}
