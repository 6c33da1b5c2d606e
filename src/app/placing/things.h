#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "app/placing/hand.h"
#include "app/placing/making_way.h"
#include "app/placing/warehouse.h"
#include "engine/engine.h"
#include "engine/registration.h"
#include "engine/scheduler.h"

// Into the hand and the warehouse; a tap beside everything closes the buttons.
std::vector<engine::Registration> joinPlacing(Hand::Owner& hand, Warehouse::Owner& stored,
                                              MakingWay::Owner& standing);

// What the owner of all rooms and that of all devices have in common: the thing that the player carries, the
// one with its buttons open, and how things go.
template <class Thing>
class Things : public Hand::Owner, public Warehouse::Owner, public MakingWay::Owner {
 public:
    // Null when it isn't there. Keep the id of a thing, never the thing: it may be gone a frame later.
    virtual Thing* find(const std::string& id) const = 0;

    // What comes out of the build menu or the warehouse, or null.
    Thing* carried() const { return new_.get(); }
    void holdNew(const engine::Touch& touch) override {
        if (new_) new_->follow(touch);
    }
    // It is not bought, or goes back into the warehouse.
    virtual void dropNew() { leave(std::exchange(new_, nullptr)); }

    engine::Node* picture(const std::string& id) const override {
        Thing* const thing = find(id);
        return thing ? &thing->view() : nullptr;
    }

    void hidePanel() override {
        if (Thing* const thing = find(std::exchange(panel_shown_, {})))
            thing->setOperationPanelVisible(false);
    }

 protected:
    Things() : joined_(joinPlacing(*this, *this, *this)) {}
    ~Things() = default;

    // Shows the buttons around it, and closes all others.
    void openPanel(const std::string& id) {
        if (panel_shown_ != id) Hand::getInstance().hidePanels();
        panel_shown_ = id;
        find(id)->setOperationPanelVisible(true);
    }
    // Off the map. It may be in the middle of something: it ends with the next frame.
    void leave(std::unique_ptr<Thing> thing) {
        if (!thing) return;
        thing->leaveMap();
        gone_.push_back(std::move(thing));
        burying_ = engine::scheduler().once(0, [this] { gone_.clear(); });
    }

    // Until the server has agreed to its place.
    std::unique_ptr<Thing> new_;
    // The one with its buttons open, or empty.
    std::string panel_shown_;

 private:
    std::vector<std::unique_ptr<Thing>> gone_;
    engine::Registration burying_;
    std::vector<engine::Registration> joined_;
};
