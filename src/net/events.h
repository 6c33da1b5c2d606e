#pragma once

#include <any>

#include "data/new_functions.h"
#include "net/client_events.h"

// The client events, one struct for each: ClientEvents::post posts them.

// Opens or closes a window; dialog -1 is the one on show. What a window needs to know is a struct of its own,
// such as MessageBoxRequest.
struct ShowWindow {
    int dialog = 0;
    bool open = false;
    std::any extra1;
    std::any extra2;
};

// After the login: the first look at which buttons the player has.
struct ShowButtons {};

// Shows or hides the button with this id.
struct ShowButton {
    bool visible = false;
    int button = 0;
};

// The player has found the way to a function: nobody has to point there any more.
struct FunctionFound {
    NewFunction function = NewFunction::none;
};
