#pragma once

#include <any>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <typeindex>
#include <vector>

#include "engine/registration.h"
#include "engine/signal.h"
#include "framework/session.h"
#include "net/events.h"
#include "net/interfaces/dialog_manager.h"
#include "ui/windows/window_row.h"

// The one place through which windows open and close. Everybody else posts an event:
//
//     openWindow(DialogId::bag);          (app/views/windows.h)
//
// Opening a window closes the others, but for a question (askPlayer), which lies over them. A window is its
// layout, or an empty panel, and the screen that ui/all_windows.cpp has for it.
class DialogManager final : public SessionModule<DialogManager>, public interfaces::DialogManager {
 public:
    DialogManager();
    ~DialogManager();

    // The windows that there are, from now on.
    void begin(std::span<const WindowRow> windows) {
        for (const WindowRow& row : windows) rows_.insert_or_assign(row.id, row);
    }
    // In place of a window of the game: tests bring their own.
    void replace(int dialog, MakeScreen make) { rows_.at(dialog).make = std::move(make); }

    // At once, in this frame.
    void showWindow(int dialog, bool visible, const std::any& extra1 = {}, const std::any& extra2 = {});
    void closeDirectly(int dialog) override { showWindow(dialog, false); }

    // Closes the open windows.
    void hideDialog();
    // Closes one open window, or answers false: a button whose window would open then only closes what is
    // open.
    bool closeOpenWindow();
    bool isOpen(int dialog) const;
    bool isAnyOpen() const;
    // A window, a card or the side menu lies over it.
    bool isHospitalCovered() const;
    // Something that lies over the hospital without being a window, or null.
    engine::Node* card() const;
    // The screen of an open window, or null.
    DialogScreen* screen(int dialog) const;

    // What closed windows remember: see remembered().
    std::any& memoryFor(std::type_index memory) { return memories_[memory]; }

    // The way to a feature that the main quest knows by its number: shortcuts.cpp.
    void leadTo(int command);

    // What lies beside the windows and is none itself.
    void knowMenu(engine::Node& sheet) { menu_ = sheet; }

    // --- What others listen to.

    // A window is about to open: menus that lie beside it close.
    engine::Signal<> opening;
    // One has opened, by its DialogId.
    engine::Signal<int> opened;
    // A touch that no window and no button took.
    engine::Signal<> touchedOutside;

 private:
    struct Window {
        const WindowRow& row;
        std::unique_ptr<DialogScreen> screen;
        engine::Handle<engine::Panel> root;
        // Takes the window off the screen, with all that stands beside it. It goes before the screen does.
        engine::Registration stands;
    };

    void showDialog(const ShowWindow& event);
    void showDebt();
    // The second tap of two quick ones closes nothing.
    bool hasJustOpened() const;
    void listenToTouches();
    // Opens a window at one of its pages.
    void openPage(int dialog, int page);
    bool build(int dialog);
    void close(int dialog);

    std::map<int, WindowRow> rows_;
    // Before the windows, which use them to the last.
    std::map<std::type_index, std::any> memories_;
    std::map<int, Window> windows_;
    engine::Handle<> menu_;
    std::vector<engine::Registration> listening_;
};
