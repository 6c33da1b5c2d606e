#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/node.h"

namespace engine {
class ScrollArea;
}

// A place of a screen on which an object can lie: a node that the screen owns, and the object in its middle.
class UIDragItem {
 public:
    using Source = std::function<engine::NodePtr()>;

    explicit UIDragItem(engine::Node& box, int group = -1) : box_(box), group_(group) {}

    engine::Node* dragBox() const { return box_.get(); }
    engine::Node* dragObj() const { return object_.get(); }
    // Puts an object there, beside the box and above it; null takes the present one away.
    void setDragObj(engine::NodePtr object);
    // Makes the objects of this place, the first one at once.
    void setDragObjFun(Source source);

    // What a place is for; its meaning is the screen's.
    int group() const { return group_; }

 private:
    friend class UIDrag;

    engine::Handle<> box_, object_;
    Source source_;
    int group_;
};

// Lets the player drag objects from place to place. It covers the screen, above the places, and takes only
// touches that pick something up.
class UIDrag : public engine::Node {
 public:
    UIDrag();

    UIDragItem& addDragItem(engine::Node& box, int group = -1);
    UIDragItem* find(const engine::Node& box);
    void removeDragAll();

    // A drop on an object swaps the two; otherwise the dragged one returns.
    bool isExchangeModel = false;
    // The place that an object comes from shows another one from its source meanwhile.
    bool isISOModel = false;

    // May it be picked up, and may it be dropped there?
    std::function<bool(UIDragItem& from, engine::Point touch)> onDragUpBefore;
    std::function<bool(UIDragItem& from, UIDragItem& to, engine::Point touch)> onDragDownBefore;
    // It has been.
    std::function<void(UIDragItem& from)> onDragUpAfter;
    std::function<void(UIDragItem& from, UIDragItem& to)> onDragDownAfter;

    // Whether a point lies on a part of the list that is scrolled out of sight.
    static bool handler_ScrollView(const engine::ScrollArea& list, engine::Point screen);

    bool touched(const engine::Touch& touch) override;

 private:
    std::vector<std::unique_ptr<UIDragItem>> places_;
};
