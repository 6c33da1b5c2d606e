#pragma once

#include <array>
#include <string>
#include <vector>

#include "app/views/second_tap.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "engine/widgets/button.h"
#include "framework/value.h"
#include "ui/windows/dialog_screen.h"
#include "ui/windows/tabs.h"

struct RosterMember;

// All doctors, nurses and cleaners on pages of five, the best first, and everything about the chosen one:
// openWindow(DialogId::staff), or with a member's id to open on that one, and with a slot on the gear there,
// or with what to point at.
class StaffView final : public DialogScreen {
 public:
    explicit StaffView(engine::Panel& window);

    void asked(const std::any& extra1, const std::any& extra2) override;

 private:
    void bindButtons();
    void showAll();
    // The order stays while the window is open, whatever a raise or a new star would change about it.
    void takeList();
    void listAnew();
    void heardOf(const std::string& id);
    std::vector<std::string> membersOfPage() const;
    int pages() const;
    void turnTo(const std::string& id);
    int& page() { return last_.pages[static_cast<std::size_t>(last_.type) - 1]; }

    void showMemberByType(int type);
    void pointAtBooks();
    void showPage();
    void showRow(engine::Button& row, const RosterMember& member);
    void choose(const std::string& id);
    // The rows and the chosen member as they are now.
    void refresh();
    // Behind which tabs, and on which pages, somebody could wear something more.
    void showMarks();

    void showMember(const RosterMember& member);
    void showCondition();
    // What is worn there, or what could be.
    void openSlot(int slot);

    void dismiss();
    void fire(const std::string& id);
    void openPopup(engine::Node& popup);
    void closePopup();
    void onChangeMemberName(const Value& answer);
    void onGearDress(const Value& answer);

    engine::Panel& window_;
    Tabs tabs_;
    struct Memory {
        int type = 1;
        std::array<int, 3> pages = {1, 1, 1};
    };
    Memory& last_ = remembered<Memory>();
    std::vector<std::string> list_;
    std::string chosen_;
    SecondTap dismissal_;
    // What stands over the window: a name to choose, or gear.
    engine::Handle<> popup_, hand_;
    std::vector<engine::Registration> listening_;
};
