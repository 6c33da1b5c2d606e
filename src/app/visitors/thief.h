#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>

#include "app/visitors/visitor.h"
#include "engine/registration.h"
#include "framework/session.h"

// Picks the pockets of patients who stand about, and runs after the tenth, or when the player taps him.
// Whoever taps him again has him, and what he took: the window gets the coins.
class Thief : public SessionModule<Thief>, VisitorController {
 public:
    // From now on one may come by.
    void show();
    // One comes now.
    void addRole() { is_expected_ = true; }

 private:
    void live(hospital::Hospital& hospital) override;
    void leave() override;

    void lookRound();
    void comeIn(hospital::Hospital& hospital);
    void comeBack(hospital::Hospital& hospital);
    void appear(Tile tile);
    void chooseVictim(hospital::Hospital& hospital);
    void steal(hospital::Hospital& hospital);
    void flee(hospital::Hospital& hospital);
    void beCaught();
    void goAway();

    std::unique_ptr<Visitor> thief_;
    std::optional<Tile> hides_;  // there, while the layout editor is open
    bool is_expected_ = false, flees_ = false;
    // Whom he is after, and whose pocket he is emptying.
    hospital::Id victim_, robbed_now_;
    std::set<std::string> robbed_;  // nobody twice
    int thefts_ = 0, earn_money_ = 0;
    hospital::Step looks_at_ = 0;  // for the next victim
    int percent_ = first_percent;
    engine::Registration appearing_;
};
