#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/touch.h"
#include "framework/session.h"
#include "net/interfaces/editor.h"

namespace engine {
class Panel;
class UIPageView;
}  // namespace engine

// The layout editor: the hospital is closed, and the player picks up rooms and devices, puts them elsewhere
// or into the tray below. EditorData knows what lies there; the rooms and devices ask status() what a tap
// means.
class LayoutEditor final : public SessionModule<LayoutEditor>, public interfaces::Editor {
 public:
    LayoutEditor();
    // What the player was arranging when the last game session ended.
    void goOn();

    // Asks the player whether to begin, unless something speaks against it.
    void onOpen() override;
    // The hospital opens again.
    void Close() override;
    void askToLeave() override;
    bool status() override { return static_cast<bool>(panel_); }
    void update(ItemType kind) override;
    void enableButton() override { setEndingEnabled(true); }
    void showGrey(bool visible) override;

 private:
    bool mayOpen();
    bool load();
    void ask(int text, std::function<void()> yes, std::function<void()> no = {});
    void enter();
    void fitScreen();
    void setEndingEnabled(bool enabled);

    void packAll();
    static bool maySave();
    void save();
    void saved(bool agreed);
    void quit();

    void showTray();
    void addCard(int type, int number);
    void takeOut(int type, std::optional<int> level = {});
    void carry(int place, const engine::Touch& touch);
    void showLevels(int type, const engine::Node& card);
    void turn(int pages);

    engine::UIPageView& tray() const;

    engine::Handle<engine::Panel> panel_;
    engine::Handle<> question_;
    ItemType shown_ = ItemType::room;
    std::vector<int> types_;
    // Opening it again at once would bring people back while they are still on their way.
    engine::Registration cooling_;
    engine::Registration redrawing_;
    std::vector<engine::Registration> listening_;
};
