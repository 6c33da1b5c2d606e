#pragma once

#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "engine/node.h"

namespace engine {

// Where a child stands in its panel: each coordinate counts from an edge, or from the middle. A child at the
// right edge stands with its own right edge there.
struct Spot {
    enum class Edge { low, middle, high };

    Edge horizontal = Edge::middle, vertical = Edge::middle;
    Point offset;
    // A share of the room that is left over in a row or a column.
    float grow = 0;
    // As large as the panel, less the inset on every side.
    bool fill = false;
    float inset = 0;
    // Stands where it was put by hand: the panel leaves it alone.
    bool free = false;
};

// A rectangle that arranges its children: each at its own spot, or all of them in a row, a column or a grid.
// When its size changes, it arranges them anew.
class Panel : public Node {
 public:
    enum class Kind { spots, row, column, grid };
    enum class Align { start, middle, end, stretch };

    struct Arrangement {
        Kind kind = Kind::spots;
        float gap = 0, padding = 0;
        // Across the direction of a row or a column: from the top, or from the left.
        Align align = Align::middle;
        // Where its children begin when they don't fill it.
        Align along = Align::start;
        int columns = 1;
        // The sides that aren't given are as long as the children need.
        std::optional<float> width, height;
    };

    Panel() = default;
    explicit Panel(const Arrangement& arrangement) : arrangement_(arrangement) {}

    void setArrangement(const Arrangement& arrangement) { arrangement_ = arrangement; }
    const Arrangement& arrangement() const { return arrangement_; }
    void setSpot(Node& child, const Spot& spot);
    // A child that is always as large as the panel, and takes no place among the others.
    void setBackground(Node& child);

    // Measures and places everything below it: after children were added, or have changed their size.
    void arrange();
    // Stays as large as this from now on, whatever its children need.
    void setSize(Size size) override;

    // For a window without a button that closes it: what Escape does.
    void onEscape(std::function<void()> close) { close_ = std::move(close); }
    const std::function<void()>& escape() const { return close_; }

 private:
    struct Placed {
        Handle<> child;
        Spot spot;
    };

    // Takes the size that its own panel has for it, until that is arranged anew.
    void fit(Size size);
    static void fit(Node& child, Size size);
    void measure();
    void place();
    void placeAtSpots();
    void placeInLine();
    void placeInGrid();
    void fitBackground();
    Size needed() const;
    std::vector<Node*> arranged() const;
    const Spot& spotOf(const Node& child) const;

    Arrangement arrangement_;
    std::vector<Placed> spots_;
    Handle<> background_;
    std::function<void()> close_;
};

}  // namespace engine
