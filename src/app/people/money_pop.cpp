/*
 * Lets coins fly for every positive amount, while the rising label is a child of the role that is
 * found again by its name and removes itself.
 */
#include "app/people/money_pop.h"

#include <string>

#include "app/people/role.h"
#include "app/views/fly_coins.h"
#include "engine/action.h"
#include "engine/engine.h"
#include "engine/sprite.h"

using namespace engine;

namespace {

constexpr const char* plate = "money_pop";
constexpr int pop_z = 4;

}  // namespace

void playMoneyAction(Role& role, int amount) {
    if (amount <= 0) return;
    flyCoins(role.toScreen(role.top()), amount);
    // One at a time: a second amount isn't shown.
    if (role.find(plate)) return;
    auto& pop = role.add<Node>();
    pop.setName(plate);
    pop.setPosition(role.top() + Point{0, 4});
    pop.setZ(pop_z);
    pop.setOpacityPassedOn(true);
    auto& label = pop.add<Label>("+" + std::to_string(amount),
                                 TextStyle{.size = 20, .color = {255, 210, 87, 255}, .outline = 2.5f});
    label.setPosition({0, 0});
    pop.run(sequence(moveBy(0.6, {0, 30}).eased(Ease::sineOut), wait(0.3), fadeOut(0.3), removeNode()));
    // As long as the label lasts: 0.6 + 0.3 + 0.3 seconds. Change both together.
    role.coverHead(1.2);
}
