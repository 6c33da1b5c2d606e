#pragma once

#include <string>

#include "ui/windows/dialog_screen.h"

struct RosterMember;
struct StaffState;

// A member of staff whom the player has tapped: openWindow(DialogId::member, member_id). The hospital
// goes on above it, and the window follows what happens to the member.
class MemberInfoView final : public DialogScreen {
 public:
    explicit MemberInfoView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any&) override;

 private:
    void bindButtons();
    void refresh();
    void showWho(const RosterMember& member);
    void showState(const RosterMember& member, const StaffState& state);
    void openSlot(int slot);

    engine::Panel& window_;
    std::string id_;
};
