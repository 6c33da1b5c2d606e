#pragma once

#include <any>
#include <functional>
#include <memory>
#include <typeindex>

#include "engine/widgets/panel.h"

// The class behind a window. It is made when the window opens and finds its widgets then; it goes when the
// window closes, and with it every timer and handler that it holds, and all that lies over the window.
//
//     class SettingsView : public DialogScreen {
//      public:
//         explicit SettingsView(engine::Panel& window);
//     };
//
// Its row in ui/all_windows.cpp makes it a window of the game. A button "close" in its layout closes it.
class DialogScreen {
 public:
    virtual ~DialogScreen() = default;

    // An event asked for the window, with what it is to show: also when it is open already.
    virtual void asked(const std::any& extra1, const std::any& extra2) {
        static_cast<void>(extra1);
        static_cast<void>(extra2);
    }
    // The window closes while the game goes on: for what others have to hear of, such as the music.
    virtual void closing() {}
};

// Outlives every window.
std::any& memoryFor(std::type_index memory);

// What a window finds again when it opens the next time in this game session, such as its page. The screen
// keeps it here from the beginning, and nowhere else:
//
//     struct Memory {
//         int tab = 1;
//     };
//     Memory& last_ = remembered<Memory>();
template <class Memory>
Memory& remembered() {
    std::any& kept = memoryFor(typeid(Memory));
    if (!kept.has_value()) kept = Memory();
    return *std::any_cast<Memory>(&kept);
}

using MakeScreen = std::function<std::unique_ptr<DialogScreen>(engine::Panel& window)>;

template <class Screen>
MakeScreen screen() {
    return [](engine::Panel& window) { return std::make_unique<Screen>(window); };
}
