#pragma once

#include <memory>

#include "engine/widgets/panel.h"
#include "ui/windows/dialog_screen.h"

// The pages of the unions' window. Each is a class and a layout of its own, which knows the others only by
// these names.
enum class UnionPage {
    own,           // the own union and its members
    applications,  // who would like to join it
    home,          // what members give, and what the union becomes by that
    letters,
    list,      // of all unions
    other,     // one of them, and its members
    founding,  // of a new one
    form,      // what the own one is like
};

class UnionPages {
 public:
    virtual void show(UnionPage page) = 0;
    // For what lies over all of it: sheets, boxes and menus.
    virtual engine::Panel& window() = 0;

 protected:
    ~UnionPages() = default;
};
