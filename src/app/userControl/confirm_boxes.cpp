/*
 * Turns short lists of arguments into the description that ConfirmBox::show() takes, and hands
 * back the node it returns. Nothing is kept here: texts and callbacks are moved on into the box.
 * The boxes differ in their choices, in the colour of the buttons and in the ways out they leave
 * to the player. A field that isn't named keeps the default of ConfirmBox, and the named ones have
 * to stay in the order in which they are declared there, or it won't compile.
 */
#include "app/userControl/confirm_boxes.h"

#include "app/app.h"
#include "data/lang.h"

using engine::Node;

namespace {

// Numbers of texts for getlang(): the help of PolishBox, its title first.
constexpr int often_title = 632624, often_what = 632625, often_price = 632626;

}  // namespace

// on_ok belongs to the button, on_close to the box as a whole. Either may be left empty.
Node& NoticeBox::show(Node& asker, std::string text, std::string button, std::function<void()> on_ok,
                      std::function<void()> on_close, ConfirmBox::Look look) {
    return ConfirmBox::show(asker, {.text = std::move(text),
                                    .choices = {{std::move(button), std::move(on_ok), look}},
                                    .closed = std::move(on_close)});
}

// The parameters name confirm first, but the choices begin with cancel, in white. Each callback
// has to move along with its own text. As closes is false, on_cancel is the place to hear of a no.
Node& YesNoBox::show(Node& asker, std::string text, std::string confirm, std::string cancel,
                     std::function<void()> on_confirm, std::function<void()> on_cancel) {
    return ConfirmBox::show(asker, {.text = std::move(text),
                                    .choices = {{std::move(cancel), std::move(on_cancel), ConfirmBox::white},
                                                {std::move(confirm), std::move(on_confirm)}},
                                    .closes = false});
}

Node& TitledBox::show(std::string title, std::string text, std::string button, std::function<void()> on_ok,
                      ConfirmBox::Look look, float width) {
    // Where the button leads somewhere, one may also stay.
    const bool closes = static_cast<bool>(on_ok);
    // The flag closes is worked out above and not in this list, because on_ok is moved away here
    // and can't be relied on afterwards. Without an on_ok the button is the one way out. There is
    // no asker: the box goes to the current scene, which has to exist, as the pointer is followed
    // unasked.
    return ConfirmBox::show(*app().cur_scene, {.title = std::move(title),
                                               .text = std::move(text),
                                               .choices = {{std::move(button), std::move(on_ok), look}},
                                               .closes = closes,
                                               .width = width,
                                               .centered = false});
}

// What is missing stands as the caption of the picture, while the gems go into the choice itself,
// as the price on its button.
Node& GemsInsteadBox::show(Node& asker, std::string text, std::string button, int gems, std::string picture,
                           std::string missing, std::function<void()> on_confirm) {
    return ConfirmBox::show(
        asker, {.text = std::move(text),
                .picture = std::move(picture),
                .caption = std::move(missing),
                .choices = {{std::move(button), std::move(on_confirm), ConfirmBox::blue, {.gems = gems}}}});
}

// The caller builds both choices, with their words, prices and callbacks; only the help is the
// same for everyone. It is one text made of two, with an empty line between them.
Node& PolishBox::show(Node& asker, std::string text, ConfirmBox::Choice once, ConfirmBox::Choice often) {
    return ConfirmBox::show(asker, {.text = std::move(text),
                                    .choices = {std::move(once), std::move(often)},
                                    .help_title = std::string(getlang(often_title)),
                                    .help = fillText("%s\n\n%s", {getlang(often_what), getlang(often_price)}),
                                    .width = 540});
}

// Unlike GemsInsteadBox it has a title, no caption for the picture, and a callback for being
// closed. An empty picture and a price of 0 are passed on as they are.
Node& PurchaseBox::show(Node& asker, std::string title, std::string text, int gems, std::string picture,
                        std::string button, std::function<void()> on_confirm,
                        std::function<void()> on_close) {
    return ConfirmBox::show(
        asker, {.title = std::move(title),
                .text = std::move(text),
                .picture = std::move(picture),
                .choices = {{std::move(button), std::move(on_confirm), ConfirmBox::blue, {.gems = gems}}},
                .closed = std::move(on_close)});
}

// The typed word isn't looked at here: typed_yes leaves that to ConfirmBox, and on_confirm hangs
// on the only choice.
Node& TypeYesBox::show(Node& asker, std::string text, std::string button, std::function<void()> on_confirm) {
    return ConfirmBox::show(asker, {.text = std::move(text),
                                    .choices = {{std::move(button), std::move(on_confirm), ConfirmBox::red}},
                                    .typed_yes = true});
}

// There are no choices, and closes is false, so closes_anywhere is what lets the player out:
// without it the box would stay. The name becomes the caption of the picture, the description the
// main text.
Node& RewardBox::show(Node& asker, std::string picture, std::string title, std::string name,
                      std::string description) {
    return ConfirmBox::show(asker, {.title = std::move(title),
                                    .text = std::move(description),
                                    .picture = std::move(picture),
                                    .caption = std::move(name),
                                    .closes = false,
                                    .closes_anywhere = true});
}
