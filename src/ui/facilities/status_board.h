// The sign before the hospital that says how many patients there are, and how green and warm they have it.
#pragma once

#include <array>
#include <vector>

#include "engine/registration.h"
#include "engine/sprite.h"
#include "framework/session.h"
#include "ui/windows/dialog_screen.h"

class StatusBoard : public SessionModule<StatusBoard> {
 public:
    // When the grounds are there.
    void begin();

 private:
    void refresh();
    void showNumber(int patients);

    engine::Handle<> board_;
    std::array<engine::Handle<engine::Sprite>, 2> lamps_;
    std::vector<engine::Handle<>> digits_;
    int shown_ = -1;
    engine::Registration devices_;
};

// What stands on it in full: the grades, what they do to the patients, and what is missing to the next one.
class StatusBoardView final : public DialogScreen {
 public:
    explicit StatusBoardView(engine::Panel& window);

 private:
    void show();

    engine::Panel& window_;
    engine::Registration devices_;
};
