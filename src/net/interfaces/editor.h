#pragma once

#include "net/interfaces/packed_items.h"

namespace interfaces {

// The overlay of the layout editor.
class Editor {
 public:
    using ItemType = interfaces::ItemType;

    virtual void onOpen() = 0;
    virtual void Close() = 0;
    // The player wants to go back: not before a question.
    virtual void askToLeave() = 0;
    // Whether the hospital is being rearranged.
    virtual bool status() = 0;
    // What lies in the tray has changed.
    virtual void update(ItemType kind) = 0;
    // Everything is put away: the player may save or leave again.
    virtual void enableButton() = 0;
    // Lights up the tray while something is held above it.
    virtual void showGrey(bool visible) = 0;

 protected:
    ~Editor() = default;
};

}  // namespace interfaces
