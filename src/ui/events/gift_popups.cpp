/*
 * Shows the gifts that wait for the player, boxes and red packets, one popup at a time. showBox()
 * and showRedPacket() take the first one of their pile and do nothing if it is empty or a gift's
 * popup is already open. A tap asks the pile to open the gift, and the pile's opened signal turns
 * the same popup to its content. The next button then removes that popup and calls the same
 * function for the following gift.
 */
#include "ui/events/gift_popups.h"

#include <string>

#include "app/events/gift_pile.h"
#include "app/events/seasons.h"
#include "app/sound/sound_manager.h"
#include "app/views/reward_animate.h"
#include "app/views/ui_layers.h"
#include "data/items.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/utils.h"
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/button.h"
#include "ui/patients/disease_facts.h"
#include "ui/windows/popup.h"

using engine::Button;
using engine::Label;
using engine::Panel;
using engine::Sprite;
using engine::widget;

namespace {

constexpr const char *box_layout = "ui/ui/affix_box.layout", *packet_layout = "ui/ui/red_packet.layout";
constexpr int above_windows = 110;

// Over whatever is open; null while another one is.
Panel* openPopup(const char* layout) {
    // Boxes and packets share this name, so neither can open over the other. It is set on the
    // popup's parent and looked up again in the layer.
    constexpr const char* name = "patient's gift";
    engine::Node* const layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer || layer->find(name)) return nullptr;
    Panel& popup = addPopup(*layer, layout, above_windows);
    popup.parent()->setName(name);
    return &popup;
}

void showOpened(Panel& popup) {
    popup.find("closed")->setVisible(false);
    popup.find("opened")->setVisible(true);
    SoundManager::getInstance().playSound(SoundId::wheel_stops);
}

// There is one as long as something waits.
void offerNext(Panel& popup, bool more, void (*show)()) {
    auto& next = widget<Button>(popup, "next");
    next.setVisible(more);
    next.onClick([&popup, show] {
        // The old popup goes first: openPopup() looks for its name and returns null as long as it
        // finds it.
        popup.parent()->remove();
        show();
    });
}

void addGain(Panel& gains, int item, std::int64_t amount) {
    // A part the gift does not contain comes as 0 and gets neither a line nor an animation.
    if (amount <= 0) return;
    auto& gain = gains.adopt(engine::makeFromLayout(box_layout, "gain"));
    widget<Sprite>(gain, "icon").setImage("img/" + iconOf(item));
    widget<Label>(gain, "amount").setText("+" + formatNumber(amount));
    RewardAnimate::getInstance().showReward(item, amount);
}

void showContent(Panel& popup, const AffixBox::Content& content) {
    showOpened(popup);
    auto& gains = widget<Panel>(popup, "gains");
    addGain(gains, money_item, content.money);
    addGain(gains, experience_item, content.experience);
    addGain(gains, content.item, content.number);
    // This relies on the opened box having left the pile by the time the signal arrives; otherwise
    // the button would offer the same box again.
    const bool more = !TraitBoxes::getInstance().waiting().empty();
    offerNext(popup, more, showBox);
    // The next button needs 72 points more height, 460 instead of 388.
    popup.setSize({popup.size().width, more ? 460.f : 388.f});
    popup.arrange();
}

std::string illnessOf(int patient_kind) {
    // Either lookup may find nothing, and the result is then an empty text.
    const auto* const kind = PatientRow::get(patient_kind);
    const auto* const disease = kind ? DiseaseRow::get(kind->disease) : nullptr;
    return disease ? std::string(getlang(disease->name)) : "";
}

// It is drawn as paper of its own, and swings in.
void swingIn(engine::Node& paper) {
    paper.setScale(0.8f);
    // It grows from 0.8 to full size in 0.2 seconds, and backOut carries it slightly beyond before
    // it settles.
    paper.run(engine::scaleTo(0.2, 1).eased(engine::Ease::backOut));
}

}  // namespace

void showBox() {
    const auto& boxes = TraitBoxes::getInstance().waiting();
    // The pile is checked before a popup is made, so front() below has something to return.
    Panel* const popup = boxes.empty() ? nullptr : openPopup(box_layout);
    if (!popup) return;
    constexpr int level_of_box = 609801;
    // This refers into the pile and is used only while the popup is built. The callbacks below do
    // not capture it, since opening may take the box away.
    const AffixBox& box = boxes.front();
    widget<Label>(*popup, "title").setText(fillText(level_of_box, box.level));
    widget<Sprite>(*popup, "portrait").setImage(portraitOf(box.model, true));
    auto& traits = widget<Panel>(*popup, "traits");
    for (const auto& [trait, strength] : box.traits) {
        auto& sign = traits.adopt(engine::makeFromLayout(box_layout, "trait"));
        widget<Sprite>(sign, "icon").setImage("affix/interface_affix_" + std::to_string(trait) + ".png");
        widget<Label>(sign, "level").setText(std::to_string(strength));
    }
    auto& chest = widget<Button>(*popup, "box");
    widget<Label>(chest, "level").setText(std::to_string(box.level));
    // The tap changes nothing on screen by itself; the content appears with the opened signal.
    chest.onClick([] { TraitBoxes::getInstance().open(); });
    // The popup owns the listener that writes into it, so the two end together.
    popup->own(TraitBoxes::getInstance().opened.listen(
        [popup](const AffixBox::Content& content) { showContent(*popup, content); }));
    popup->arrange();
}

void showRedPacket() {
    const auto& packets = RedPackets::getInstance().waiting();
    Panel* const popup = packets.empty() ? nullptr : openPopup(packet_layout);
    if (!popup) return;
    constexpr int gives_you = 612100;
    const RedPacket& packet = packets.front();
    widget<Sprite>(*popup, "portrait").setImage(portraitOf(packet.model, true));
    widget<Label>(*popup, "from").setText(fillText(gives_you, illnessOf(packet.model)));
    widget<Button>(*popup, "open").onClick([] { RedPackets::getInstance().open(); });
    const auto showTime = [popup] {
        widget<Label>(*popup, "left").setText(Seasons::getInstance().timeText(Season::red_packets));
    };
    showTime();
    // The timer goes on after the packet is opened, as it belongs to the popup and not to the
    // closed side.
    popup->every(1, showTime);
    popup->own(RedPackets::getInstance().opened.listen([popup](const RedPacket::Content& content) {
        showOpened(*popup);
        widget<Label>(*popup, "gems").setText("+" + std::to_string(content.gems));
        // Here too the pile is asked when the signal arrives, to tell whether another packet
        // waits.
        offerNext(*popup, !RedPackets::getInstance().waiting().empty(), showRedPacket);
        popup->arrange();
        // The opened side swings in as well, after arranging, as the closed one did.
        swingIn(*popup);
    }));
    popup->arrange();
    swingIn(*popup);
}
