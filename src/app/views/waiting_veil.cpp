/*
 * Puts a veil over the screen during a wait and a robot on it if the wait lasts. The handle veil_
 * is the whole state: while it holds a veil, no second one is made.
 */
#include "app/views/waiting_veil.h"

#include "app/views/toast_tips.h"
#include "engine/animation.h"
#include "engine/engine.h"
#include "engine/sprite.h"
#include "engine/stage.h"
#include "engine/widgets/veil.h"

using namespace engine;

namespace {
constexpr double patience = 10, unnoticed = 0.3;
constexpr float darkness = 10;
constexpr int serverDoesNotAnswer = 602702;
}  // namespace

Node& addRobot(Node& parent) {
    const Size screen = stage().size();
    auto& robot = addLoop(parent, "effect/net_loading", 1.0 / 11);
    robot.setPosition({screen.width / 2, screen.height / 2});
    return robot;
}

void WaitingVeil::playWaiting() {
    // A second call doesn't start the 10 seconds anew, nor does it give an end to a veil from
    // playReload().
    if (veil_ || !parent_) return;
    show();
    veil_->once(patience, [this] {
        clearWaiting();
        toast(serverDoesNotAnswer);
    });
}

void WaitingVeil::playReload() {
    if (!veil_ && parent_) show();
}

void WaitingVeil::clearWaiting() {
    if (veil_) veil_->remove();
}

void WaitingVeil::show() {
    auto& veil = parent_->add<Veil>(darkness);
    // Timed on the veil itself, so a wait shorter than 0.3 seconds shows no robot.
    veil_ = veil;
    // Most answers are here before anybody could look at it.
    veil.once(unnoticed, [&veil] { addRobot(veil); });
}
