/*
 * Searches the scene anew at each call for what Tab, Enter and Escape act on, so no list of fields
 * or windows has to be kept. A search goes down from a root and keeps the widgets of one kind that
 * a touch would reach; its order decides which field comes next and which window is in front.
 * Closing by touch also sets the panel's escape(), which is where the search for windows finds it.
 */
#include "engine/widgets/form.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "engine/afterimage.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text_field.h"

namespace engine {

namespace {

// Asks the stage what a touch at the node's centre would meet: only the node itself or something
// below it counts.
bool canBeReached(const Node& node) {
    if (!node.shown()) return false;
    const Node* const front =
        stage().touchable(node.toScreen({node.size().width / 2, node.size().height / 2}));
    return front && (front == &node || front->isBelow(node));
}

template <class Widget>
bool any(const Widget&) {
    return true;
}

// All widgets of a kind below a node that the player can reach, in the order of its layout.
template <class Widget>
std::vector<Widget*> widgetsBelow(const Node& root, bool (*wanted)(const Widget&) = any<Widget>) {
    std::vector<Widget*> found;
    for (Node* const child : root.children()) {
        if (auto* const widget = dynamic_cast<Widget*>(child);
            widget && wanted(*widget) && canBeReached(*widget)) {
            found.push_back(widget);
        }
        // Goes down even where the child itself didn't count, as others below it may.
        const auto deeper = widgetsBelow<Widget>(*child, wanted);
        found.insert(found.end(), deeper.begin(), deeper.end());
    }
    return found;
}

bool closesWindow(const Panel& panel) {
    const auto* const button = dynamic_cast<const Button*>(&panel);
    return panel.escape() || (button && button->name() == "close" && button->enabled());
}

}  // namespace

void editNextField(TextField& field, bool back) {
    const auto fields = widgetsBelow<TextField>(stage().scene());
    const auto here = std::find(fields.begin(), fields.end(), &field);
    if (here == fields.end()) return;
    const std::size_t count = fields.size(), at = static_cast<std::size_t>(here - fields.begin());
    // Adding count - 1 steps back without an unsigned number falling below zero: from field 0 of
    // 3, (0 + 2) % 3 is 2.
    TextField& next = *fields[(at + (back ? count - 1 : 1)) % count];
    field.close();
    next.open();
}

bool sendForm(TextField& field) {
    // The nearest one: a window may have several forms.
    for (const Node* around = field.parent(); around; around = around->parent()) {
        for (Button* const button : widgetsBelow<Button>(*around)) {
            if (!button->takesEnter()) continue;
            if (button->enabled()) {
                // The click may take the field away, hence the handle; goes_on is settled before
                // closing or clicking can change the text.
                const Handle<TextField> written(field);
                const bool goes_on = field.goesOn() && !field.text().empty();
                field.close();
                engine().pressed();
                button->click();
                if (goes_on && written && written->shown()) written->open();
            } else {
                editNextField(field);
            }
            return true;
        }
    }
    return false;
}

bool closeFrontWindow() {
    const auto found = widgetsBelow<Panel>(stage().scene(), closesWindow);
    if (found.empty()) return false;
    engine().pressed();
    // What lies in front was found last. But a window goes after all that it shows over itself, and does
    // what it says itself rather than press its button.
    Panel* front = found.back();
    // With a window W that has its own escape(), a popup P in it and then its close button B,
    // found is W, P, B: the search from the back picks P, and without P it picks W.
    if (!front->escape()) {
        const Node& window = *front->parent();
        const auto over = std::find_if(found.rbegin(), found.rend(), [&window](const Panel* one) {
            return one->escape() && (one == &window || one->isBelow(window));
        });
        if (over != found.rend()) front = *over;
    }
    // A copy, so the function outlives the panel if closing destroys it.
    if (const auto close = front->escape()) {
        close();
    } else {
        static_cast<Button*>(front)->click();
    }
    return true;
}

void closeOnTouch(Panel& panel, std::function<void()> close) {
    panel.onTouch([close](const Touch& touch) {
        if (!touch.ended()) return true;
        engine().pressed();
        close();
        return true;
    });
    // Moved last, since the touch handler above copies it first.
    panel.onEscape(std::move(close));
}

void closeOnTouch(Panel& panel) {
    closeOnTouch(panel, [&panel] {
        Afterimage::leave(panel, {panel.size().width / 2, panel.size().height / 2});
    });
}

}  // namespace engine
