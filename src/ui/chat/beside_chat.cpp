#include "ui/chat/beside_chat.h"

#include <utility>

#include "engine/layout.h"
#include "engine/widgets/form.h"
#include "engine/widgets/veil.h"

engine::Panel& showBesideChat(engine::Panel& chat, const std::string& pattern, const engine::Spot& spot) {
    // The hospital goes on, and stays as bright as it is.
    auto& veil = chat.add<engine::Veil>(0);
    veil.setZ(1);
    auto& box =
        dynamic_cast<engine::Panel&>(veil.adopt(engine::makeFromLayout("ui/ui/layer_chat.layout", pattern)));
    veil.setSpot(box, spot);
    closeOnTouch(veil);
    return box;
}
