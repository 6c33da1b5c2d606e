#pragma once

#include "net/interfaces/packed_items.h"

namespace interfaces {

// The overlay of the layout editor.
class Editor {
 public:
    virtual void OnOpen() = 0;
    virtual void Close() = 0;
    // Whether the hospital is being rearranged.
    virtual bool status() = 0;
    virtual void update(ItemType type) = 0;
    virtual void enabledbtn() = 0;
    // Lights up the tray while something is held above it.
    virtual void visiblegray(bool visible) = 0;
    // Everything is placed: offers to save.
    virtual void cleared() = 0;

 protected:
    ~Editor() = default;
};

}  // namespace interfaces
