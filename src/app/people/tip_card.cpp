/*
 * Plays a card's unfolding frames, writes the words on it, and lets it rest, fade and remove
 * itself, all as one sequence. The node's name on the window layer is the only record that a card
 * is up.
 */
#include "app/people/tip_card.h"

#include <string>

#include "app/views/ui_layers.h"
#include "engine/action.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"

using namespace engine;

namespace {

constexpr const char* name = "tip_card";
constexpr float above_middle = 100;
constexpr double frame_seconds = 1.0 / 24;
constexpr Color ink{67, 64, 94, 255};

void write(Node& card, std::string_view words) {
    const TextStyle style{
        .size = 18, .color = ink, .align = Align::center, .verticalAlign = VerticalAlign::middle};
    auto& label = card.add<Label>(std::string(words), style, Size{377, 72});
    label.setPosition({card.size().width / 2, card.size().height / 2 + 2});
}

}  // namespace

void showTipCard(std::string_view words) {
    Node* const layer = UILayers::getInstance().getLayer(window_layer);
    // The name is found until the sequence has removed the card, so words that come during the
    // fade are dropped, not queued.
    if (!layer || words.empty() || layer->find(name)) return;
    auto& card = layer->add<Sprite>();
    card.setName(name);
    card.setAnchor({0.5f, 1});
    card.setPosition({stage().size().width / 2, stage().size().height / 2 + above_middle});
    card.setOpacityPassedOn(true);
    // The words are copied because the caller's view may be gone by the time the frames have
    // played.
    card.run(sequence(animate(Frames("status_icon/zt_tips", "zt_tips"), frame_seconds),
                      call([&card, text = std::string(words)] { write(card, text); }), wait(2), fadeOut(0.5),
                      removeNode()));
}
