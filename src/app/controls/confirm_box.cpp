/*
 * Builds a question box from a layout and puts it on a veil over the scene. The layout holds each
 * part a box can have; a Builder takes out what the question doesn't need, fills the rest, and
 * sizes the box to its content. It is gone when show() returns, so the handlers it leaves behind
 * hold the nodes themselves and never the Builder or the question. Answering takes the veil away
 * and then calls the choice's action; if the asker goes first, it takes the veil along.
 */
#include "app/controls/confirm_box.h"

#include <algorithm>
#include <cctype>
#include <utility>

#include "app/config/layers.h"
#include "app/prices/price_button.h"
#include "engine/action.h"
#include "engine/afterimage.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/form.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/text_field.h"
#include "engine/widgets/veil.h"

using namespace engine;

namespace {

constexpr const char* layout = "ui/confirm_box.layout";
constexpr int above_all_layers = 1000;
constexpr float darkness = 127;
// Around the text, and what it may take before it scrolls.
constexpr float margin = 42, in_bubble = 8, above_and_below = 66, beside_choices = 30, highest_text = 400;
constexpr float lowest_box = 220, room_for_title = 40;
constexpr float slide_way = 150, card_gap = 10;
constexpr int sliding = 1;

// Capitals don't matter, but spaces do: "YES" passes, "yes " doesn't. The letters go through
// unsigned char because tolower is undefined for negative values.
bool isYes(std::string typed) {
    std::transform(typed.begin(), typed.end(), typed.begin(),
                   [](unsigned char letter) { return static_cast<char>(std::tolower(letter)); });
    return typed == "yes";
}

// Over the windows, or over the layer that asks, if that lies higher. What the scene itself asks lies over
// everything.
int heightOver(const Node& asker) {
    // Climbs to the ancestor that lies directly in the scene, since only its z compares with that
    // of the veil. The scene itself has no such ancestor and falls through to the highest value.
    for (const Node* layer = &asker; layer->parent(); layer = layer->parent()) {
        if (layer->parent() == &stage().scene()) return std::max<int>(layer->z(), msgbox_layer);
    }
    return above_all_layers;
}

// Puts one box together, and is gone when it stands.
class Builder {
 public:
    Builder(Veil& veil, ConfirmBox::Question& question)
        : veil_(veil), box_(loadLayout(veil, layout)), question_(question) {}

    // The order matters. The asker's face is chosen before the choices are moved from, the field
    // needs the first button, the text needs the width of the picture, and the help card needs the
    // final size of the box.
    void build() {
        addAsker();
        addTitle();
        addPicture();
        for (auto& choice : question_.choices) addChoice(std::move(choice));
        keep("choices", !question_.choices.empty());
        addField();
        addClose();
        addText();
        fit();
        addHelp();
        veil_.arrange();
        box_.setScale(0.8f);
        box_.run(scaleTo(0.15, 1).eased(Ease::backOut));
        auto& asker = part<Sprite>("asker");
        asker.setScale(1, 0);
        asker.run(sequence(wait(0.08), scaleTo(0.2, 1, 1).eased(Ease::backOut)));
    }

 private:
    template <class T>
    T& part(const char* name) {
        return widget<T>(box_, name);
    }
    // Returns what it was given, so that a caller can remove a part or go on to fill it in one
    // condition.
    bool keep(const char* name, bool wanted) {
        if (!wanted) part<Node>(name).remove();
        return wanted;
    }
    bool titled() const { return !question_.title.empty(); }

    // Who asks looks over the upper edge. The face says already whether something is lost, or costs gems.
    void addAsker() {
        const auto any = [this](auto is) { return std::ranges::any_of(question_.choices, is); };
        const bool takes = any([](const auto& choice) { return choice.look == ConfirmBox::red; });
        const bool costs =
            any([](const auto& choice) { return choice.look == ConfirmBox::blue || choice.price.gems > 0; });
        auto& asker = part<Sprite>("asker");
        // Loss outweighs cost: a red choice makes the face worried even beside a blue one.
        asker.setImage(takes ? "asking/worried.png" : costs ? "asking/glad.png" : "asking/calm.png");
        asker.setAnchor({0.5f, 0});
    }

    void addTitle() {
        if (keep("title", titled())) part<Label>("title").setText(question_.title);
    }

    void addPicture() {
        if (!keep("thing", !question_.picture.empty())) return;
        part<Sprite>("picture").setImage(question_.picture);
        if (keep("caption", !question_.caption.empty())) part<Label>("caption").setText(question_.caption);
    }

    void addChoice(ConfirmBox::Choice choice) {
        constexpr const char* looks[] = {"green", "red", "blue", "white"};
        const bool priced = choice.price != Price{};
        // The names follow the order of Look, which starts at 1: blue is 3 and finds the third. A
        // price has its own layout, whatever the look.
        auto made = makeFromLayout(layout, priced ? "priced_choice" : looks[choice.look - ConfirmBox::green]);
        auto& button = static_cast<Button&>(*made);
        if (priced) {
            widget<Label>(button, "words").setText(choice.text);
            showPrice(button, choice.price);
            widen(button);
        } else {
            button.setText(choice.text);
        }
        closeWith(button, std::move(choice.action));
        // Escape is a no where there is nothing else to close it with.
        if (choice.look == ConfirmBox::white && !question_.closes)
            veil_.onEscape([&button] { button.click(); });
        part<Panel>("choices").adopt(std::move(made));
    }

    // A long price and long words before it stay clear of its edges.
    static void widen(Button& button) {
        constexpr float beside_words = 18;
        // Arranged twice: first to learn how wide the words and the price are, then to place them
        // in the new width. A row of 200 needs a button of at least 236.
        button.arrange();
        const float words = widget<Label>(button, "words").parent()->size().width;
        button.setSize({std::max(button.size().width, words + 2 * beside_words), button.size().height});
        button.arrange();
    }

    // The box goes first: a second tap finds nothing, and the action may ask the next question.
    void closeWith(Button& button, std::function<void()> action) {
        button.onClick([&veil = veil_, action = std::move(action)] {
            // Copied out first, because this function belongs to a button on the veil and may go
            // with it. An empty action just closes the box.
            const auto chosen = action;
            Afterimage::leave(veil, {veil.size().width / 2, veil.size().height / 2});
            if (chosen) chosen();
        });
    }

    void addField() {
        if (!keep("answer", question_.typed_yes)) return;
        auto& field = part<TextField>("answer");
        // typed_yes needs at least one choice, as the first button is taken without a check.
        auto& first = static_cast<Button&>(*part<Panel>("choices").children().front());
        first.setEnabled(false);
        field.onEvent([&field, &first](TextField::Event) { first.setEnabled(isYes(field.text())); });
    }

    void addClose() {
        if (keep("close", question_.closes)) closeWith(part<Button>("close"), question_.closed);
        if (!question_.closes_anywhere) return;
        // Touches on the box have to reach the veil behind it, or only those beside the box would
        // close it. `closed` isn't called on this way.
        box_.setTouchEnabled(false);
        closeOnTouch(veil_);
    }

    // It is as high as it has to be in every language; what is longer than a screen scrolls.
    void addText() {
        auto& text = part<Label>("message");
        const Node* thing = box_.find("thing");
        // Its width is known only once it is arranged, and the text gets what is left.
        if (thing) part<Panel>("thing").arrange();
        const float beside = thing ? thing->size().width + 20 : 0;
        TextStyle style = text.style();
        if (thing || !question_.centered) style.align = Align::left;
        text.setStyle(style);
        // A width of 500 leaves 400 for the text, or 280 beside a picture 100 wide. The height of
        // 0 lets the text grow as far as it needs.
        text.setBox({question_.width - 2 * (margin + in_bubble) - beside, 0});
        text.setText(question_.text);
        keep("body", thing || !question_.text.empty());

        auto& scroll = part<List>("long");
        if (text.size().height <= highest_text) return scroll.remove();
        // The text moves out of the body into the list. Without a picture the body would then
        // stand empty, so it goes.
        text.moveInto(scroll.content(), 0);
        if (!thing) part<Node>("body").remove();
        scroll.setSize({text.size().width, highest_text});
        scroll.arrange();
        scroll.setVisible(true);
    }

    void fit() {
        auto& content = part<Panel>("content");
        content.arrange();
        const float title = titled() ? room_for_title : 0;
        // The title takes 40 at the top, so the content moves down by half of that to stay in the
        // middle of the rest.
        box_.setSpot(content, {.offset = {0, -title / 2}});
        const float choices = question_.choices.empty() ? 0 : part<Panel>("choices").size().width;
        // Grows with its content but has a lower limit: content 300 high with a title makes 406,
        // content 100 high without one makes 220 instead of 166.
        box_.setSize({std::max(question_.width, choices + 2 * beside_choices),
                      std::max(content.size().height + above_and_below + title, lowest_box)});
        box_.arrange();
        // A long text leaves no room above the box.
        constexpr float head = 90;
        const float above = (stage().size().height - box_.size().height) / 2;
        // On a stage 640 high, a box of 500 leaves 70 above it, too little for the 90 of the head.
        // It is hidden, not removed, since build() still animates it.
        part<Node>("asker").setVisible(above >= head);
    }

    void addHelp() {
        const bool wanted = !question_.help.empty();
        keep("help", wanted);
        if (!keep("card", wanted)) return;
        part<Label>("help_title").setText(question_.help_title);
        part<Label>("help_text").setText(question_.help);
        auto& card = part<Panel>("card");
        card.arrange();
        // Taken out of the arrangement, so the card can stand beyond the right edge without
        // widening the box. As a part of the box it slides along with it.
        box_.setSpot(card, {.free = true});
        card.setAnchor({0, 0.5f});
        card.setPosition({box_.size().width + card_gap, box_.size().height / 2});

        const auto toggle = [&box = box_, &card] {
            // A tap during the slide is ignored. Otherwise two moves would overlap and the box
            // would end up off its place.
            if (box.running(sliding)) return;
            const bool opens = !card.visible();
            card.setVisible(false);
            card.setOpacity(0);
            // To open, the box moves left by 150 and the card fades in afterwards; to close, the
            // card goes first and the box moves back by the same way.
            box.run(sequence(moveBy(0.2, {opens ? -slide_way : slide_way, 0}), call([&card, opens] {
                                 card.setVisible(opens);
                                 if (opens) card.run(fadeIn(0.1));
                             })),
                    sliding);
        };
        part<Button>("help").onClick(toggle);
        // A touch on the veil does the same as the button, when the finger is lifted. Returning
        // true takes the touch from the start, so that its end arrives here.
        veil_.onTouch([toggle](const Touch& touch) {
            if (touch.ended()) toggle();
            return true;
        });
    }

    Veil& veil_;
    Panel& box_;
    ConfirmBox::Question& question_;
};

}  // namespace

Node& ConfirmBox::show(Node& asker, Question question) {
    Node& scene = stage().scene();
    auto& veil = scene.add<Veil>(darkness);
    veil.setZ(heightOver(asker));
    Builder(veil, question).build();
    if (&asker != &scene) {
        // The asker's end removes the box, whose action may still refer to the asker. The handle
        // is empty if the box was answered before. The scene needs none of this, as the veil is
        // its own child.
        asker.own(Registration([box = Handle<>(veil)] {
            if (box) box->remove();
        }));
    }
    return veil;
}
