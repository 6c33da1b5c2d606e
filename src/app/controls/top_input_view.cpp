/*
 * Lays a dark veil with a card of text over the anchor's surroundings. show() replaces an earlier
 * veil, setText() renews the words while the card stands, and clean() removes the veil with the
 * card on it.
 */
#include "app/controls/top_input_view.h"

#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/widgets/form.h"
#include "engine/widgets/veil.h"

using namespace engine;

namespace {
constexpr float darkness = 220;
constexpr int above_the_window = 10;
}  // namespace

void TopInputView::show(Node& anchor, const std::string& text) {
    clean();
    // An anchor without a parent carries the veil itself.
    Node& layer = anchor.parent() ? *anchor.parent() : anchor;
    auto& veil = layer.add<Veil>(darkness);
    veil.setZ(above_the_window);
    closeOnTouch(veil, [this] { clean(); });
    Panel& card = loadLayout(veil, "ui/typed_text.layout");
    veil.setSpot(card, {.vertical = Spot::Edge::high, .offset = {0, -40}});
    veil.arrange();
    text_ = widget<Label>(card, "text");
    veil_ = veil;
    setText(text);
}

void TopInputView::setText(const std::string& text) {
    if (text_) text_->setText(text);
}

void TopInputView::clean() {
    if (veil_) veil_->remove();
}
