/*
 * Opens, places and closes the windows, and tells others when one opens or when a touch goes
 * beside them all. An event or a direct call ends in showWindow(), which clears away what is open,
 * has build() load the layout and make the screen, and then animates the result. Each window
 * stands in a node of its own in the window layer, so what opens over it moves and goes with it.
 * An entry in windows_ counts as open only while its root handle still holds a panel. Entries
 * leave the map through close(), which first moves them out, because a closing screen may call
 * back in here.
 */
#include "ui/windows/dialog_manager.h"

#include <algorithm>
#include <string>

#include "app/config/dialog_id.h"
#include "app/config/layers.h"
#include "app/device.h"
#include "app/people/live_hospital.h"
#include "app/sound/sound_manager.h"
#include "app/views/attention.h"
#include "app/views/ui_layers.h"
#include "app/views/windows.h"
#include "engine/action.h"
#include "engine/afterimage.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/scheduler.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll.h"
#include "engine/widgets/veil.h"
#include "net/client_events.h"
#include "net/interfaces.h"
#include "ui/windows/doing.h"
#include "ui/windows/popup.h"

using engine::Panel;

namespace {

constexpr float darkness = 127, beside_notch = 25;
// Z of a question's node within the window layer. Other windows keep the default, so the question
// lies over the one that asks it.
constexpr int over_popups = 10;

engine::Point placeIn(engine::Size screen, const Panel& root, WindowPlace place) {
    const float middle = screen.width / 2, half = root.size().height / 2;
    switch (place) {
        case WindowPlace::bottom:
            return {middle, half * root.scaleY()};
        case WindowPlace::phone:
            // Beside the button that opens it, above the others.
            return {middle, 172};
        case WindowPlace::corner:
            return {root.size().width / 2, half};
        default:
            return {middle, screen.height / 2};
    }
}

// The player reads above a window what they own, also while they choose what to pay for: a high one stands
// lower than the middle.
void standBelowCounters(Panel& root) {
    constexpr float counters = 44, ribbon = 30, corner = 10, below = 4;
    const float above = counters + (root.find("ribbon") ? ribbon : corner);
    const engine::Size screen = engine::stage().size();
    // First, because half is measured with the scale that the panel has after this. On a screen
    // 640 high and without a ribbon, above is 54: a panel 500 high may stand up to 640 - 54 - 250
    // = 336 and stays in the middle at 320, while one 560 high goes down to 306.
    fitScreen(root, above + below);
    const float half = root.size().height * root.scaleY() / 2;
    root.setPosition({screen.width / 2, std::min(screen.height / 2, screen.height - above - half)});
}

// Runs when the window is put up and again at each change of the screen's size, so it works
// everything out anew from the current size.
void stand(Panel& root, WindowPlace place) {
    if (place == WindowPlace::veiled) return standBelowCounters(root);
    if (place == WindowPlace::bottom) {
        // It would leave half a button beside it.
        if (auto* paper = dynamic_cast<Panel*>(root.find("paper"))) {
            paper->setSize({widthAlongEdge(), paper->size().height});
            root.arrange();
        }
        root.setScale(scaleAlongEdge());
    }
    // Last, because placeIn reads the size and the scale that were set above.
    root.setPosition(placeIn(engine::stage().size(), root, place));
}

void put(Panel& root, WindowPlace place) {
    const bool veiled = place == WindowPlace::veiled;
    stand(root, place);
    // The root owns the listener, which refers to it: the two go together, and no later change of
    // size reaches a window that is gone.
    root.own(engine::engine().resized.listen([&root, place] { stand(root, place); }));
    if (auto* strip = dynamic_cast<engine::UIPageView*>(root.find("strip")); strip && hasNotch())
        strip->setInset(beside_notch);
    if (!veiled && place != WindowPlace::shaded) return;
    auto& veil = root.add<engine::Veil>(darkness);
    veil.setZ(-2);
    // The veil of a veiled window takes the touches beside it. That of a shaded one lets them
    // through, so listenToTouches still finds the map behind it and closes the window.
    veil.setTouchEnabled(veiled);
}

// By its full height as it is scaled: 200 at 0.8 moves down by 160, which takes a window at the
// bottom just out of sight.
engine::Point belowTheEdge(const Panel& root) {
    return {0, -root.size().height * root.scaleY()};
}

// As it goes, and faster: the player waits for it. The window has its own place in what moves, which another
// size of the screen may change.
void slideIn(Panel& root) {
    constexpr double seconds = 0.12;
    engine::Node& all = *root.parent();
    const engine::Point place = all.position();
    // The node jumps below the edge before the action starts. The target was read before that, or
    // the window would end where it begins.
    all.setPosition(place + belowTheEdge(root));
    all.run(moveTo(seconds, place).eased(engine::Ease::sineOut));
}

// Needs the window still in its place: close() calls this before its Window goes and takes the
// node off the screen.
void leave(Panel& root, WindowPlace place) {
    engine::Node& all = *root.parent();
    switch (place) {
        case WindowPlace::bottom:
            return engine::Afterimage::slideOut(all, belowTheEdge(root));
        case WindowPlace::corner:
            return engine::Afterimage::slideOut(all, {-root.size().width, 0});
        default:
            const engine::Size size = root.size();
            // The middle of the panel goes through screen coordinates into those of its parent, so
            // the scale and position of the root are accounted for.
            engine::Afterimage::leave(all, all.toLocal(root.toScreen({size.width / 2, size.height / 2})));
    }
}

}  // namespace

DialogManager::DialogManager() {
    auto& messages = ClientEvents::getInstance();
    // These callbacks hold this object. Their registrations are kept in listening_, the last
    // member, which is therefore destroyed first: no callback comes while the windows are being
    // torn down.
    listening_.push_back(messages.listen<ShowWindow>([this](const ShowWindow& event) { showDialog(event); }));
    listening_.push_back(Services::registerInterface<interfaces::DialogManager>(*this));
    listenToTouches();
    listening_.push_back(Attention::getInstance().watch(whatPlayerDoes));
    listening_.push_back(engine::scheduler().every(0.1, [this] { showDebt(); }));
}

DialogManager::~DialogManager() = default;

// "Out of Money" can't be closed: it gives way to whatever the player would read or do without it.
void DialogManager::showDebt() {
    const auto broke = windows_.find(DialogId::out_of_money);
    if (broke == windows_.end() || !broke->second.root) return;
    Panel& window = *broke->second.root;
    // Hidden before the question below, since a visible window makes isHospitalCovered() true and
    // the player would count as reading. The window would then judge by itself instead of by what
    // else goes on.
    window.setVisible(false);
    window.setVisible(Attention::getInstance().doing() >= Attention::Doing::taps);
}

// A finger that comes down on the map looks for something else.
void DialogManager::listenToTouches() {
    listening_.push_back(engine::stage().touchBegan.listen([this](const engine::Touch& touch) {
        const engine::Node* const front = engine::stage().touchable(touch.position);
        const engine::Node* const map = UILayers::getInstance().getLayer(mainui_layer);
        // Goes on when nothing touchable is there, or when it is the map or something within it.
        // Buttons and windows elsewhere keep their touch to themselves.
        if (front && front != map && !(map && front->isBelow(*map))) return;
        if (!hasJustOpened()) hideDialog();
        LiveHospital::getInstance().follow("");
        touchedOutside();
    }));
}

// --- Opening

void DialogManager::showDialog(const ShowWindow& event) {
    // The number -1 stands for no window in particular: everything closes that hideDialog()
    // closes.
    if (event.dialog == -1) return hideDialog();
    showWindow(event.dialog, event.open);
    // Also reaches a window that was open already, for which showWindow() returns early. If it
    // could not be built, there is no screen to ask.
    if (auto* open = event.open ? screen(event.dialog) : nullptr) open->asked(event.extra1, event.extra2);
    // It is as large as what it has to say.
    const auto window = windows_.find(event.dialog);
    if (window != windows_.end() && window->second.root && window->second.row.place == WindowPlace::veiled)
        standBelowCounters(*window->second.root);
}

void DialogManager::showWindow(int dialog, bool visible, const std::any& extra1, const std::any& extra2) {
    if (!visible) return close(dialog);
    // A question lies over the window that asks it: there the player goes on, whatever the answer is.
    const bool is_question = dialog == DialogId::question;
    if (!is_question) opening();
    if (isOpen(dialog)) {
        // An open window stays as it is, but speed_up is closed and built anew.
        if (dialog != DialogId::speed_up) return;
        close(dialog);
    }
    if (!is_question) hideDialog();
    // Before it is built, which takes as long as it takes. One that takes the place of another is heard
    // alone.
    SoundManager::getInstance().stopSoundPlay(SoundId::window_closes);
    SoundManager::getInstance().playSound(SoundId::window_opens);
    // When this fails, the other windows are closed already and the sound has been started.
    if (!build(dialog)) return;
    if (extra1.has_value() || extra2.has_value()) windows_.at(dialog).screen->asked(extra1, extra2);
    const Window& window = windows_.at(dialog);
    Attention::getInstance().giveWay();
    if (window.row.place == WindowPlace::bottom) {
        slideIn(*window.root);
    } else if (!window.row.has(at_once)) {
        engine::springOpen(*window.root);
    }
    // At the very end, when the window is in windows_ and has been asked: a listener can already
    // reach its screen.
    opened(dialog);
}

// Answers false for an unknown number or while there is no window layer, and then leaves nothing
// behind.
bool DialogManager::build(int dialog) {
    const auto found = rows_.find(dialog);
    if (found == rows_.end()) {
        engine::logError("there is no window " + std::to_string(dialog));
        return false;
    }
    const WindowRow& row = found->second;
    auto* layer = UILayers::getInstance().getLayer(window_layer);
    if (!layer) return false;
    // Whatever the window opens over itself stands here with it.
    auto& place = layer->add<engine::Node>();
    // With its origin in the corner and the size of the layer, the node has the same coordinates
    // as the layer, so positions worked out for the screen hold inside it.
    place.setAnchor({0, 0});
    place.setSize(layer->size());
    place.own(engine::engine().resized.listen([&place] { place.setSize(engine::stage().size()); }));
    if (dialog == DialogId::question) place.setZ(over_popups);
    Panel& root = loadLayout(place, "ui/ui/" + std::string(row.layout));
    root.setTouchEnabled(true);
    // A close button comes first. Without one, windows other than veiled and uncounted ones close
    // on escape; those two kinds have to be closed by their screen or by an event.
    if (auto* close = dynamic_cast<engine::Button*>(root.find("close")))
        close->onClick([dialog] { closeWindow(dialog); });
    else if (row.place != WindowPlace::veiled && !row.has(uncounted))
        // A touch beside it closes it too.
        root.onEscape([dialog] { closeWindow(dialog); });
    // The screen comes before the placing, so that put() measures the layout as the screen has
    // left it.
    auto screen = row.make(root);
    put(root, row.place);
    // The entry refers to its row in rows_, whose elements stay where they are when others are
    // added. The node is held by a handle, since it may be gone before the window closes.
    windows_.emplace(dialog, Window{row, std::move(screen), root,
                                    engine::Registration([standing = engine::Handle<>(place)] {
                                        if (standing) standing->remove();
                                    })});
    return true;
}

// --- Closing

void DialogManager::close(int dialog) {
    const auto found = windows_.find(dialog);
    if (found == windows_.end()) return;
    // The screen may ask for windows while it goes.
    Window window = std::move(found->second);
    // Out of the map before closing() runs: if the screen asks in there, its window is no longer
    // open, and a second close() finds nothing to do.
    windows_.erase(found);
    SoundManager::getInstance().playSound(SoundId::window_closes);
    window.screen->closing();
    if (!window.root) return;
    // The node itself goes at the end of this function, with the local Window.
    leave(*window.root, window.row.place);
}

void DialogManager::hideDialog() {
    std::vector<int> open;
    for (const auto& [dialog, window] : windows_) {
        // The numbers are gathered first, because close() erases from the map that this loop walks
        // through.
        if (isOpen(dialog) && dialog != DialogId::out_of_money) open.push_back(dialog);
    }
    for (const int dialog : open) {
        if (windows_.at(dialog).row.has(leaves_later)) {
            // Such a window closes when the event comes back through showDialog(), so it may still
            // be open when this function returns.
            ClientEvents::getInstance().post(ShowWindow{dialog, false});
        } else {
            close(dialog);
        }
    }
}

bool DialogManager::closeOpenWindow() {
    for (const auto& [dialog, window] : windows_) {
        if (!isOpen(dialog) || window.row.has(uncounted)) continue;
        // A window that has only just opened stays, but the answer is true all the same: the
        // button must not open its own window on the second of two quick taps.
        if (!hasJustOpened()) close(dialog);
        return true;
    }
    return false;
}

bool DialogManager::isOpen(int dialog) const {
    const auto found = windows_.find(dialog);
    // A hidden window is open too, such as the one that showDebt() hides. isAnyOpen() asks for
    // visible ones instead.
    return found != windows_.end() && found->second.root;
}

bool DialogManager::isAnyOpen() const {
    return std::ranges::any_of(
        windows_, [](const auto& window) { return window.second.root && window.second.root->visible(); });
}

bool DialogManager::hasJustOpened() const {
    return std::ranges::any_of(windows_, [](const auto& window) {
        return window.second.root && engine::stage().isTooEarly(*window.second.root);
    });
}

bool DialogManager::isHospitalCovered() const {
    return isAnyOpen() || card() || (menu_ && menu_->shown());
}

// It lies on a veil of its own.
engine::Node* DialogManager::card() const {
    const auto& layers = UILayers::getInstance();
    for (const engine::Node* const layer : {layers.getLayer(window_layer), layers.getLayer(msgbox_layer),
                                            layers.getLayer(loading_layer), &engine::stage().scene()}) {
        if (!layer) continue;
        const auto all = layer->children();
        // Looks at direct children only. The veil of a window lies deeper, inside its root, and is
        // not taken for a card.
        const auto found = std::ranges::find_if(
            all, [](engine::Node* one) { return one->visible() && dynamic_cast<engine::Veil*>(one); });
        if (found != all.end()) return *found;
    }
    return nullptr;
}

DialogScreen* DialogManager::screen(int dialog) const {
    const auto found = windows_.find(dialog);
    return found == windows_.end() ? nullptr : found->second.screen.get();
}

// Lets remembered() reach the manager's memory from a header that does not know the manager.
std::any& memoryFor(std::type_index memory) {
    return DialogManager::getInstance().memoryFor(memory);
}
