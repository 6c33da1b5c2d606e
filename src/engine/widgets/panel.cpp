/*
 * Arranges panels in two passes: measure() goes from the innermost panels outwards and sets sizes,
 * then place() goes inwards and sets positions, stretching some children on the way. arrange()
 * runs both in that order and reports a changed size to the neighbours. The sides in arrangement_
 * are lasting wishes, while fit() gives a size that holds only until the next measuring. Heights
 * count upwards from the lower edge, so what runs from the top is subtracted from the height.
 */
#include "engine/widgets/panel.h"

#include <algorithm>

#include "engine/widgets/neighbours.h"

namespace engine {

namespace {

// Layout counts the scaled size: 100 by 40 at scale 0.5 takes up 50 by 20.
Size shownSize(const Node& node) {
    return {node.size().width * node.scaleX(), node.size().height * node.scaleY()};
}

// Puts the lower left corner of a child somewhere, whatever its anchor.
void putCorner(Node& child, Point corner) {
    const Size size = shownSize(child);
    child.setPosition({corner.x + child.anchor().x * size.width, corner.y + child.anchor().y * size.height});
}

// In a room of 100, a length of 40 begins at 30 for middle and at 60 for end; stretch begins at 0
// like start.
float from(Panel::Align align, float room, float length) {
    if (align == Panel::Align::middle) return (room - length) / 2;
    return align == Panel::Align::end ? room - length : 0;
}

float fromEdge(Spot::Edge edge, float room, float length) {
    if (edge == Spot::Edge::middle) return (room - length) / 2;
    return edge == Spot::Edge::high ? room - length : 0;
}

}  // namespace

void Panel::setSpot(Node& child, const Spot& spot) {
    // Keeps one spot per child at most, and drops those of children that are gone.
    std::erase_if(spots_,
                  [&](const Placed& placed) { return !placed.child || placed.child.get() == &child; });
    spots_.push_back({child, spot});
}

void Panel::setBackground(Node& child) {
    background_ = child;
    child.setAnchor({0, 0});
    // Being free keeps it out of needed(), where its old size would stop the panel from shrinking.
    setSpot(child, {.free = true});
    fitBackground();
}

void Panel::fitBackground() {
    if (background_) background_->setSize(size());
}

// The reference may point into spots_, so don't hold it across setSpot().
const Spot& Panel::spotOf(const Node& child) const {
    static const Spot none;
    for (const auto& placed : spots_) {
        if (placed.child.get() == &child) return placed.spot;
    }
    return none;
}

std::vector<Node*> Panel::arranged() const {
    std::vector<Node*> all = children();
    std::erase_if(all, [this](const Node* child) {
        // At spots, a hidden child still counts and is placed; in a row, column or grid the others
        // close up.
        return spotOf(*child).free || (arrangement_.kind != Kind::spots && !child->visible());
    });
    return all;
}

void Panel::setSize(Size size) {
    arrangement_.width = size.width;
    arrangement_.height = size.height;
    fit(size);
}

void Panel::fit(Size size) {
    // With an unchanged size nothing is placed anew; after a change in the children, call
    // arrange().
    if (size == this->size()) return;
    Node::setSize(size);
    place();
}

void Panel::fit(Node& child, Size size) {
    if (auto* panel = dynamic_cast<Panel*>(&child)) {
        // Not setSize(), which would fix the child's sides for good.
        panel->fit(size);
    } else {
        child.setSize(size);
    }
}

void Panel::arrange() {
    const Size before = size();
    measure();
    place();
    arrangedBelow(*this);
    if (size() != before) resized(*this);
}

void Panel::measure() {
    for (Node* child : children()) {
        // Inner panels come first, as needed() reads their sizes. This also undoes what fit()
        // stretched last time.
        if (auto* panel = dynamic_cast<Panel*>(child)) panel->measure();
    }
    const Size size = needed();
    // With a given width of 200 and a need of 150 by 80, it becomes 200 by 80.
    Node::setSize({arrangement_.width.value_or(size.width), arrangement_.height.value_or(size.height)});
}

Size Panel::needed() const {
    const auto all = arranged();
    Size size;
    if (arrangement_.kind == Kind::grid) {
        for (const Node* child : all) {
            size = {std::max(size.width, shownSize(*child).width),
                    std::max(size.height, shownSize(*child).height)};
        }
        const int columns = std::max(arrangement_.columns, 1);
        // Rounds up: 7 children in 3 columns make (7 + 2) / 3 = 3 rows.
        const int rows = (static_cast<int>(all.size()) + columns - 1) / columns;
        const auto total = [&](float one, int count) {
            return one * static_cast<float>(count) +
                   arrangement_.gap * static_cast<float>(std::max(count - 1, 0));
        };
        size = {total(size.width, columns), total(size.height, rows)};
    } else {
        // Children of 30 by 20 and 40 by 10 with a gap of 8 need 78 by 20 in a row, 40 by 38 in a
        // column.
        float along = 0, across = 0;
        const bool row = arrangement_.kind == Kind::row;
        for (const Node* child : all) {
            const Size one = shownSize(*child);
            if (arrangement_.kind == Kind::spots) {
                // Its size comes from the panel, so counting it would hold the panel at its former
                // size.
                if (spotOf(*child).fill) continue;
                size = {std::max(size.width, one.width), std::max(size.height, one.height)};
                continue;
            }
            along += (row ? one.width : one.height) + (along > 0 ? arrangement_.gap : 0);
            across = std::max(across, row ? one.height : one.width);
        }
        if (arrangement_.kind != Kind::spots) size = row ? Size{along, across} : Size{across, along};
    }
    return {size.width + 2 * arrangement_.padding, size.height + 2 * arrangement_.padding};
}

void Panel::place() {
    fitBackground();
    switch (arrangement_.kind) {
        case Kind::spots:
            placeAtSpots();
            break;
        case Kind::row:
        case Kind::column:
            placeInLine();
            break;
        case Kind::grid:
            placeInGrid();
            break;
    }
    // After its own children have their sizes. fit() has placed only the panels whose size
    // changed; this reaches the rest too.
    for (Node* child : children()) {
        if (auto* panel = dynamic_cast<Panel*>(child)) panel->place();
    }
}

void Panel::placeAtSpots() {
    const float padding = arrangement_.padding;
    const Size room{size().width - 2 * padding, size().height - 2 * padding};
    for (Node* child : arranged()) {
        const Spot& spot = spotOf(*child);
        // Only the inset counts here, not the padding: in a panel of 200 by 100, an inset of 10
        // gives 180 by 80.
        if (spot.fill) fit(*child, {size().width - 2 * spot.inset, size().height - 2 * spot.inset});
        const Size one = shownSize(*child);
        if (spot.fill) {
            putCorner(*child, Point{spot.inset, spot.inset} + spot.offset);
        } else {
            putCorner(*child, Point{padding + fromEdge(spot.horizontal, room.width, one.width),
                                    padding + fromEdge(spot.vertical, room.height, one.height)} +
                                  spot.offset);
        }
    }
}

// A row goes to the right, a column downwards.
void Panel::placeInLine() {
    const bool row = arrangement_.kind == Kind::row;
    const auto all = arranged();
    const float padding = arrangement_.padding;
    const float length = (row ? size().width : size().height) - 2 * padding;
    const float breadth = (row ? size().height : size().width) - 2 * padding;

    float used = 0, shares = 0;
    for (const Node* child : all) {
        const Size one = shownSize(*child);
        used += (row ? one.width : one.height) + (child == all.front() ? 0 : arrangement_.gap);
        shares += spotOf(*child).grow;
    }
    // Children that are too long aren't shrunk. With a length of 300 and 200 used, grow values of
    // 1 and 3 add 25 and 75.
    const float spare = std::max(length - used, 0.f);
    // Once a child grows, `along` has no say. The min keeps children that overflow from beginning
    // before the padding.
    float next = padding + (shares > 0 ? 0 : from(arrangement_.along, length, std::min(used, length)));

    for (Node* child : all) {
        const Spot& spot = spotOf(*child);
        Size one = child->size();
        if (spot.grow > 0) (row ? one.width : one.height) += spare * spot.grow / shares;
        if (arrangement_.align == Align::stretch) (row ? one.height : one.width) = breadth;
        if (one != child->size()) fit(*child, one);
        // Read again, since fit() may have changed it.
        one = shownSize(*child);
        const float across = padding + from(arrangement_.align, breadth, row ? one.height : one.width);
        const Point corner = row ? Point{next, size().height - across - one.height}
                                 : Point{across, size().height - next - one.height};
        // The offset moves this child alone; `next` doesn't include it.
        putCorner(*child, corner + spot.offset);
        next += (row ? one.width : one.height) + arrangement_.gap;
    }
}

// Every cell is as large as the largest child, and smaller ones stand in its middle. Offset and
// grow aren't used.
void Panel::placeInGrid() {
    const auto all = arranged();
    Size cell;
    for (const Node* child : all) {
        const Size one = shownSize(*child);
        cell = {std::max(cell.width, one.width), std::max(cell.height, one.height)};
    }
    const int columns = std::max(arrangement_.columns, 1);
    for (std::size_t i = 0; i < all.size(); ++i) {
        // With 3 columns, child 4 stands in column 1 of row 1, both counted from 0.
        const auto column = static_cast<float>(static_cast<int>(i) % columns);
        const auto row = static_cast<float>(static_cast<int>(i) / columns);
        const Size one = shownSize(*all[i]);
        const float left = arrangement_.padding + column * (cell.width + arrangement_.gap);
        const float top = arrangement_.padding + row * (cell.height + arrangement_.gap);
        // In a height of 200 with top 10, a child of 30 in a cell of 50 gets its corner at 200 -
        // 10 - 50 + 10 = 150.
        putCorner(*all[i], {left + (cell.width - one.width) / 2,
                            size().height - top - cell.height + (cell.height - one.height) / 2});
    }
}

}  // namespace engine
