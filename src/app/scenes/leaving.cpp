/*
 * Answers the back key for one scene by going through the cases in order: the layout editor, a
 * running wait, a visit, and last the question whether to leave. The first case that applies uses
 * up the key press. ask() picks between a plain box and one that points to research the player can
 * afford. Both share app().isShowExitApp, which is set while a box is open and reset when the
 * player stays.
 */
#include "app/scenes/leaving.h"

#include <string>
#include <utility>

#include "app/app.h"
#include "app/controls/confirm_boxes.h"
#include "app/daily/daily_login.h"
#include "app/hospital_info.h"
#include "app/progress/missed_research.h"
#include "app/progress/untried_cure.h"
#include "app/views/ui_layers.h"
#include "app/views/waiting_veil.h"
#include "app/views/windows.h"
#include "app/visits/visit_mgr.h"
#include "data/lang.h"
#include "data/patients.h"
#include "data/progress.h"
#include "engine/engine.h"
#include "engine/node.h"
#include "engine/stage.h"
#include "engine/widgets/form.h"
#include "net/interfaces.h"
#include "net/interfaces/editor.h"
#include "shell/shell.h"

namespace {

constexpr int question = 609409, leaving = 609410, see_you_tomorrow = 675202;
constexpr int research_first = 677110, to_research = 520422;

// By something that has to be answered first, or that goes by itself.
bool isMapCovered() {
    // Looks at what would take a touch in the middle of the screen. The map counts as covered if
    // that is neither the map layer nor something below it; with nothing there, or no map layer,
    // it counts as free.
    const engine::Size screen = engine::stage().size();
    const engine::Node* const front = engine::stage().touchable({screen.width / 2, screen.height / 2});
    const engine::Node* const map = UILayers::getInstance().getLayer(mainui_layer);
    return front && map && front != map && !front->isBelow(*map);
}

// Whoever leaves knows what they come back for.
std::string farewell() {
    std::string words(getlang(question));
    // An untried cure wins over tomorrow's present: the two are never named together.
    if (const auto* const untried = app().inMainScene ? untriedCure() : nullptr)
        return words + "\n" + askToCure(*untried);
    const auto* const present = app().inMainScene ? DailyLogin::getInstance().tomorrows() : nullptr;
    if (present)
        words += "\n" + fillText(see_you_tomorrow, getlang(present->reward_name), present->reward_count);
    return words;
}

void ask(engine::Node& scene) {
    if (app().channel == "quicksdk" && shell().isShowExitDialog()) return shell().exitApp();
    // Tests and sets the flag in one step, so a second press can't open a second box.
    if (std::exchange(app().isShowExitApp, true)) return;
    const auto leave = [] { shell().exitApp(); };
    const auto stay = [] { app().isShowExitApp = false; };
    const auto missed = app().inMainScene ? missedResearch() : std::nullopt;
    // Research is offered only if it can be paid for: at a price of 500, a player with 499 coins
    // gets the plain box, one with 500 the other.
    if (!missed || HospitalInfo::getInstance().getCoins() < missed->reached->upgrade_money)
        return (void)StopBox::show(scene, farewell(), leaving, leave, stay);
    // Some patients can't be cured without it, and it goes on meanwhile.
    ConfirmBox::show(scene,
                     {.text = std::string(getlang(question)) + "\n" + std::string(getlang(research_first)),
                      .choices = {{std::string(getlang(leaving)), leave, ConfirmBox::red},
                                  {std::string(getlang(to_research)),
                                   [stay] {
                                       // Resets the flag, so that the back key can ask again
                                       // later.
                                       stay();
                                       openWindow(DialogId::research);
                                   }}},
                      .closed = stay});
}

}  // namespace

void listenToBackKey(engine::Node& scene) {
    scene.own(engine::engine().backKey.listen([&scene] {
        // Out of the layout editor one comes back to the hospital, not out of the game.
        if (auto* const editor = Services::get<interfaces::Editor>(); editor && editor->status())
            return editor->askToLeave();
        // A tap is still being answered.
        if (WaitingVeil::getInstance().showing()) return;
        // From a visit one comes back as well.
        if (!app().isMyCity) {
            auto& visits = VisitMgr::getInstance();
            // The order matters: on the way nothing is touched, then an open window is closed and
            // uses up the press, and only with a free map does the visit end.
            if (!visits.isOnTheWay() && !engine::closeFrontWindow() && !isMapCovered()) visits.goBackCity();
            return;
        }
        if (shell().platform() == "android") ask(scene);
    }));
}
