#pragma once

#include <memory>
#include <vector>

#include "app/visitors/visitor.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"

// Walks from room to room for three minutes, or until he has seen enough, and leaves a report: the window
// gets the Inspection.
class Inspector : public SessionModule<Inspector>, VisitorController {
 public:
    Inspector();

    // From now on one may come by.
    void show();
    // One comes now.
    void addRole() { is_expected_ = true; }
    static bool isHere();

 private:
    void live(hospital::Hospital& hospital) override;
    void leave() override;

    void lookRound();
    void comeIn(hospital::Hospital& hospital);
    void comeBack(hospital::Hospital& hospital);
    void goOn(hospital::Hospital& hospital);
    hospital::Id nextRoom(hospital::Hospital& hospital);
    void visitRoom(hospital::Hospital& hospital);
    void lookAround(const hospital::Hospital& hospital);
    void react(const hospital::Hospital& hospital, int before);
    void hear(const std::vector<hospital::Happening>& happenings);
    void speak();
    void cleanRole();

    std::unique_ptr<Visitor> inspector_;
    bool is_expected_ = false, walks_in_ = false;
    hospital::Id room_;  // on the way to it
    hospital::Step until_ = hospital::never, looks_at_ = hospital::never;
    // Of his time, when the layout editor interrupts him.
    hospital::Step left_ = hospital::never;
    engine::Handle<> words_;
    engine::Registration appearing_, hearing_, answering_, listening_;
};
