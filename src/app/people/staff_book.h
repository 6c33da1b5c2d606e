/*
 * Declares the book behind StaffActions, the interface through which windows reach the staff. Its
 * public methods take a member's text id, the private handlers run when the server or the roster
 * reports something, and both work on the same LiveHospital.
 */
#pragma once

#include <vector>

#include "app/views/staff_views.h"
#include "engine/registration.h"
#include "framework/value.h"
#include "hospital/slots.h"

class LiveHospital;
struct RosterMember;
namespace hospital {
struct Person;
}

// What the windows about staff are told, and what they may do.
class StaffBook final : public StaffActions {
 public:
    explicit StaffBook(LiveHospital& people);

    std::optional<StaffState> member(const std::string& id) override;
    void find(const std::string& id) override;
    void showMemberInfo(const std::string& id) override;
    void pickUp(const std::string& id) override;
    void sendTo(const std::string& id, const std::string& room_id) override;
    void keepInHand(const std::string& id) override;
    void rest(const std::string& id) override;
    void goToBed(const std::string& id) override;
    void stopResting(const std::string& id) override;
    void leaveStudyRoom(const std::string& id) override;
    void follow(const std::string& id, bool follows) override;

 private:
    const hospital::Person* personOf(const std::string& id) const;
    void onStudyRemoveSkill(const Value& answer);
    void raised(const RosterMember& member);
    void learned(const std::string& id) const;

    // Not owned: it has to outlive this book.
    LiveHospital& people_;
    // Declared last and so destroyed first, as its callbacks use the rest of the book.
    std::vector<engine::Registration> listening_;
};
