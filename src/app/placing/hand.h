#pragma once

#include <vector>

#include "engine/geometry.h"
#include "engine/registration.h"
#include "engine/touch.h"
#include "framework/session.h"

namespace engine {
class Node;
}

// The player places one thing at a time, and one thing has its buttons open. Whoever lets the player place
// something joins, and asks here before anything is picked up:
//
//     if (!Hand::getInstance().isFree()) return;
class Hand : public SessionModule<Hand> {
 public:
    class Owner {
     public:
        // From the moment when it is picked up until the server has agreed to its place.
        virtual bool isPlacing() const = 0;
        // What the player still has to put down, or null.
        virtual const engine::Node* held() const { return nullptr; }
        // The text that says what the player has to do with it.
        virtual int request() const;
        virtual void hidePanel() = 0;
        // What was only offered as one more isn't wanted.
        virtual void endRow() {}
        // What was lifted returns to where it stood.
        virtual void putBack() {}
        // The finger that took something out of a menu goes on holding it, if there is something now.
        virtual void holdNew(const engine::Touch& touch) = 0;

     protected:
        ~Owner() = default;
    };
    engine::Registration join(Owner& owner);

    bool isEmpty() const;
    // The same, and shows the player what is in it when the answer is no.
    bool isFree() const;
    // Staff waits on the screen to be placed, or follows the finger.
    bool isSomebodyWaiting() const;
    // Says what the player has to do with it.
    void askForIt() const;
    // It may have been left behind somewhere on the map.
    void showHeld() const;
    void hidePanels() const;
    // Whoever turns to something else has enough of what they were buying.
    void endRow() const;
    void putBack() const;
    void holdNew(const engine::Touch& touch) const;

 private:
    std::vector<Owner*> owners_;
};
