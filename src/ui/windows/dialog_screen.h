#pragma once

#include <any>
#include <functional>
#include <memory>

#include "engine/widgets/panel.h"

// The class behind a window. It is made when the window opens and finds its widgets then; it goes when the
// window closes, and with it every timer and handler that it holds.
//
//     class SettingUILogic : public DialogScreen {
//      public:
//         explicit SettingUILogic(engine::Panel& window);
//     };
//
// Its line in all_windows.cpp makes it a window of the game. A button "close" in its layout closes it.
class DialogScreen {
 public:
    virtual ~DialogScreen() = default;

    // An event asked for the window, with what it is to show: also when it is open already.
    virtual void asked(const std::any& extra1, const std::any& extra2) {
        static_cast<void>(extra1);
        static_cast<void>(extra2);
    }
    // Some windows are built once and then only hidden. They hear of both.
    virtual void shown() {}
    virtual void hidden() {}
};

using MakeScreen = std::function<std::unique_ptr<DialogScreen>(engine::Panel& window)>;

template <class Screen>
MakeScreen screen() {
    return [](engine::Panel& window) { return std::make_unique<Screen>(window); };
}
