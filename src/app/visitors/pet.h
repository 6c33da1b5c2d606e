#pragma once

#include <memory>

#include "app/visitors/visitor.h"
#include "framework/session.h"

// The player's dog. It eats the litter that nobody has come for yet, and after fifty pieces it takes a nap.
class Pet : public SessionModule<Pet>, VisitorController {
 public:
    // It lives here: it comes as soon as there is a hospital, and after each time that it was away.
    void addRole() { lives_here_ = true; }
    // It has just been bought, and the player sees it come.
    void introduce() { lives_here_ = is_new_ = true; }

 private:
    void live(hospital::Hospital& hospital) override;
    void leave() override;

    void comeIn(hospital::Hospital& hospital);
    void beStroked(const hospital::Hospital& hospital);
    void lookForLitter(hospital::Hospital& hospital);
    void eat(const hospital::Hospital& hospital);
    void swallow(hospital::Hospital& hospital);
    void sleep(const hospital::Hospital& hospital, int seconds);
    void countSheep(const hospital::Hospital& hospital);

    enum class Does { plays, eats, sleeps } does_ = Does::plays;
    hospital::Id litter_;  // what it is after
    bool lives_here_ = false, is_new_ = false;
    std::unique_ptr<Visitor> pet_;
};
