#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/views/heralds.h"
#include "engine/node.h"
#include "engine/registration.h"
#include "framework/session.h"
#include "net/client_events.h"
#include "net/interfaces/menu_manager.h"
#include "ui/hud/hud_rules.h"

class GiftPiles;
class HudCounters;
class LeftAlone;
class Reception;
class SeasonButton;
class WayHome;
namespace engine {
class Button;
class Panel;
}  // namespace engine

// What lies around the hospital: the numbers at the top and the buttons in the corners. It listens to the
// features for what is new and what is to be seen; hud_rules.h has the rules for all buttons at once.
class MenuManager final : public SessionModule<MenuManager>, public interfaces::MenuManager {
 public:
    MenuManager();
    ~MenuManager();

    // Once in a game session, while the hospital loads.
    void initAllItems();

    // What is shown and hidden of DOCTOR, RECRUIT, CONSTRUCTION, PHONE or QUEST; null for any other name.
    engine::Node* getMenuItemByName(std::string_view name) const;
    // The board beside the button of the main quest. `done` says that a reward waits.
    void setQuest(bool shown, std::string_view name, const std::string& progress, bool done);

    bool getBtnVisible(int button) override;
    void setBtnVisible(int button, bool visible) override;
    // One of them has become available: it flies to its place.
    void activateNewFunction(const std::string& name);
    // The level has brought a button that isn't there yet: it flies to its place.
    engine::Node* presentNewButton();
    // The side menu's button and the chat's: the chat needs their place.
    void showLeftButtons(bool visible);
    // The layout editor needs the whole screen.
    void visibleAll(bool visible) override;
    void setVisibleIconMsg(bool visible) override;

    // A button that flies in, its picture, and the word below it.
    struct Presented {
        std::string_view name;
        int button;
        const char *picture, *caption;
    };

 private:
    engine::Node* item(int button) const;
    engine::Button* press(int button) const;
    engine::Node* part(int button, std::string_view name) const;
    void show(int button, bool visible);

    void bindButtons();
    bool mayOpen(int button);
    void openDialog(int button, int dialog);
    void openChat();

    void listenToFeatures();
    template <class Event>
    void on(std::function<void(const Event&)> handler) {
        listening_.push_back(ClientEvents::getInstance().listen<Event>(std::move(handler)));
    }
    void showAll(HudMoment moment);
    void tellOfNewButton();
    engine::Node* present(const Presented* row);
    void land();
    void markStaff();
    // On a button: something waits behind it, or so many.
    void mark(Herald what, int button, bool asks);
    void showNumber(Herald what, int button, int count);
    void showCalls();
    void showPhoneAction();
    void setIconText();

    engine::Handle<engine::Panel> hud_;
    std::unique_ptr<HudCounters> counters_;
    std::unique_ptr<GiftPiles> gifts_;
    std::unique_ptr<Reception> reception_;
    std::unique_ptr<SeasonButton> season_;
    std::unique_ptr<WayHome> way_home_;
    std::unique_ptr<LeftAlone> left_alone_;
    // At the last look at all buttons; 0 before the first.
    int hospital_level_ = 0;
    // What flies to its place.
    const Presented* presented_ = nullptr;
    // During a visit, and while the hospital is rearranged.
    bool away_ = false;
    engine::Registration rang_;
    std::vector<engine::Registration> listening_;
};
