#include "ui/staff/new_colleague.h"

#include <string>

#include "app/config/layers.h"
#include "app/sound/sound_manager.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "data/lang.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "engine/widgets/veil.h"
#include "ui/staff/staff_facts.h"
#include "ui/windows/joy.h"

using engine::Label;
using engine::widget;

NewColleague::NewColleague() {
    constexpr int best_in_the_lists = 4;
    hired_ = StaffRoster::getInstance().hired.listen([this](const RosterMember& member) {
        if (member.kind->star > best_in_the_lists) show(member);
    });
}

void NewColleague::show(const RosterMember& member) {
    constexpr int works_here_now = 690303, above_windows = 21, on_show = -1;
    constexpr float darkness = 165;
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return;
    closeWindow(on_show);
    auto& veil = layer->add<engine::Veil>(darkness);
    veil.setZ(above_windows);
    addJoy(veil);
    engine::Panel& card = engine::loadLayout(veil, "ui/new_colleague.layout");
    const std::string name(getlang(member.kind->name));
    widget<engine::Sprite>(card, "portrait").setImage(fullPortraitOf(member));
    widget<Label>(card, "name").setText(name);
    widget<Label>(card, "star").setText(std::to_string(member.star));
    widget<Label>(card, "words").setText(fillText(works_here_now, name));
    showFigures(card, member);
    widget<engine::Button>(card, "close").onClick([&veil] { veil.remove(); });
    veil.onEscape([&veil] { veil.remove(); });
    veil.arrange();
    card.setScale(0.5f);
    card.run(engine::scaleTo(0.3, 1).eased(engine::Ease::backOut));
    SoundManager::getInstance().playSound(SoundId::upgraded);
}
