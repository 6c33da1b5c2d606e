/*
 * Sums up what the player is doing as one value, and passes the result of a contest on to
 * Attention. The checks run from the most pressing to the least and the first that holds decides,
 * so their order is their priority.
 */
#include "ui/windows/doing.h"

#include <utility>

#include "app/app.h"
#include "app/application.h"
#include "app/contests/busy.h"
#include "app/contests/emergencies.h"
#include "app/placing/buttons_around.h"
#include "app/placing/hand.h"
#include "app/records/opening.h"
#include "app/views/waiting_veil.h"
#include "app/visits/visit_mgr.h"
#include "engine/engine.h"
#include "engine/stage.h"
#include "net/interfaces/tutorial.h"
#include "ui/windows/dialog_manager.h"

namespace {

// An emergency goes on until its reward is claimed, but nobody dies of that.
bool isInContest() {
    // The first three count as long as they go on. An emergency that is over but unclaimed no
    // longer does.
    return goesOn(Busy::stage) || goesOn(Busy::tournament) || goesOn(Busy::summer) ||
           (goesOn(Busy::emergency) && !Emergencies::getInstance().isOver());
}

}  // namespace

Attention::Doing whatPlayerDoes() {
    using enum Attention::Doing;
    const auto& hand = Hand::getInstance();
    if (app().record<Opening>().goes_on) return waits;
    // The question whether to leave stands above everything else.
    if (DialogManager::getInstance().isHospitalCovered() || app().isShowExitApp ||
        application().notices.isShowIng())
        return reads;
    // From here on nothing covers the hospital, so the answer depends on the mode it is in.
    if (app().isModify) return arranges;
    if (!app().isMyCity || VisitMgr::getInstance().isOnTheWay()) return visits;
    if (interfaces::tutorialRuns()) return learns;
    if (!hand.isEmpty() || hand.isSomebodyWaiting()) return places;
    if (areButtonsOpen()) return chooses;
    if (isInContest()) return competes;
    // Only a stage at rest with no waiting veil counts as watching.
    return engine::stage().isAtRest() && !WaitingVeil::getInstance().showing() ? watches : taps;
}

void tellResult(std::function<engine::Node*()> show, std::function<void()> seen) {
    // Before the telling: open buttons would make whatPlayerDoes() answer that the player chooses.
    Hand::getInstance().hidePanels();
    Attention::getInstance().tell(News::result, std::move(show), std::move(seen));
}
