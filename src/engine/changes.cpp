/*
 * Finds out what differs between two pictures and gathers it in squares of the screen. For each
 * picture begin comes first, then add for all things in drawing order, then compare, which marks
 * the squares, and parts, which turns the marks into boxes and wipes them. Demand marks squares
 * too, and its marks last until parts is called or begin meets a new size.
 */
#include "engine/changes.h"

#include <algorithm>

namespace engine {

namespace {
constexpr int square = 32;
// Beyond this share of the screen the whole is drawn faster than its parts.
constexpr double nearlyAll = 0.75;
}  // namespace

void Changes::begin(int width, int height) {
    now_.clear();
    if (width == width_ && height == height_) return;
    width_ = width, height_ = height;
    // Rounded up, so that a width of 100 has 4 columns, the last one reaching past the screen.
    columns_ = (width + square - 1) / square, rows_ = (height + square - 1) / square;
    changed_.assign(std::size_t(columns_) * rows_, 1);
    before_.clear();
}

void Changes::demand(const PixelBox& place) {
    const PixelBox seen = place.common({0, 0, width_, height_});
    if (seen.empty()) return;
    // Right and bottom are exclusive: a box that ends at 64 doesn't touch the third square.
    for (int row = seen.top / square; row <= (seen.bottom - 1) / square; ++row) {
        char* squares = changed_.data() + std::ptrdiff_t(row) * columns_;
        std::fill(squares + seen.left / square, squares + (seen.right - 1) / square + 1, 1);
    }
}

// Most of a picture is as before, from its beginning on and up to its end.
bool Changes::compare() {
    // Only looks are compared, so a look has to include the place, as Canvas::drawn sees to.
    const auto same = [](const Thing& a, const Thing& b) { return a.look == b.look; };
    const auto [before, now] = std::mismatch(before_.begin(), before_.end(), now_.begin(), now_.end(), same);
    const auto begin = static_cast<std::size_t>(now - now_.begin());
    std::size_t endBefore = before_.size(), endNow = now_.size();
    // Stops at begin, lest a thing be counted at both ends: after A A, the picture A A A still has
    // one new A.
    while (endBefore > begin && endNow > begin && same(before_[endBefore - 1], now_[endNow - 1]))
        --endBefore, --endNow;
    const bool changed = endBefore > begin || endNow > begin;
    if (changed) matchInOrder(begin, endBefore, endNow);
    // Only after matching, which needs both. The older list stays in now_ until begin clears it.
    std::swap(before_, now_);
    return changed;
}

// Finds the most things that are in both pictures and follow each other in both. All others have changed.
void Changes::matchInOrder(std::size_t begin, std::size_t endBefore, std::size_t endNow) {
    const auto old = static_cast<int>(endBefore - begin), count = static_cast<int>(endNow - begin);
    // A power of two above twice the count, 8 for 3 things: some slots stay free, and there every
    // search ends.
    const std::size_t mask = std::bit_ceil(std::size_t(old) * 2 + 1) - 1;
    slots_.assign(mask + 1, -1);
    // Entered in order, so that of several equal looks the earliest is found first.
    for (int i = 0; i < old; ++i) {
        std::size_t slot = before_[begin + i].look & mask;
        while (slots_[slot] >= 0) slot = (slot + 1) & mask;
        slots_[slot] = i;
    }

    // Each thing's place among those of before, and from these the longest row that only rises.
    constexpr int taken = 1 << 30;
    partner_.assign(count, -1);
    previous_.assign(count, -1);
    ends_.clear();
    for (int i = 0; i < count; ++i) {
        const std::uint64_t look = now_[begin + i].look;
        for (std::size_t slot = look & mask; slots_[slot] >= 0; slot = (slot + 1) & mask) {
            if (slots_[slot] >= taken || before_[begin + slots_[slot]].look != look) continue;
            partner_[i] = slots_[slot];
            // Marked rather than emptied, as a free slot would end the search for things stored
            // behind it.
            slots_[slot] += taken;
            break;
        }
        if (partner_[i] < 0) continue;
        // At index k, ends_ holds the thing that ends a rising row of k + 1 with the lowest
        // partner so far. Partners 0, 3, 1, 2 leave the row 0, 1, 2, as 1 takes the place of 3.
        const auto place = std::lower_bound(ends_.begin(), ends_.end(), partner_[i],
                                            [this](int end, int partner) { return partner_[end] < partner; });
        if (place != ends_.begin()) previous_[i] = place[-1];
        place == ends_.end() ? ends_.push_back(i) : void(*place = i);
    }

    int next = ends_.empty() ? -1 : ends_.back(), lastOld = old;
    for (int i = count - 1; i >= 0; --i) {
        if (i != next) {
            demand(now_[begin + i].place);
            continue;
        }
        // Old things between two kept partners are gone or moved, so their old places are redrawn.
        // In the example above, the thing with partner 3 is demanded at both its old and its new
        // place.
        for (--lastOld; lastOld > partner_[i]; --lastOld) demand(before_[begin + lastOld].place);
        next = previous_[i];
    }
    while (lastOld-- > 0) demand(before_[begin + lastOld].place);
}

std::vector<PixelBox> Changes::parts() {
    std::vector<PixelBox> parts;
    const auto count = std::count(changed_.begin(), changed_.end(), 1);
    if (static_cast<double>(count) > nearlyAll * static_cast<double>(changed_.size())) {
        parts.push_back({0, 0, width_, height_});
    } else if (count > 0) {
        // Those that end at the row above, and may go on.
        std::size_t above = 0;
        for (int row = 0; row < rows_; ++row) {
            const char* squares = changed_.data() + std::ptrdiff_t(row) * columns_;
            const std::size_t first = parts.size();
            const int top = row * square, bottom = std::min(top + square, height_);
            for (int column = 0; column < columns_; ++column) {
                if (!squares[column]) continue;
                const int left = column * square;
                while (column < columns_ && squares[column]) ++column;
                parts.push_back({left, top, std::min(column * square, width_), bottom});
            }
            const auto sameRuns = [](const PixelBox& a, const PixelBox& b) {
                return a.left == b.left && a.right == b.right;
            };
            // A row with the same runs as the one above only lengthens those boxes, which keeps
            // the parts few and sorted by top, as Canvas::drawn needs to stop early.
            if (std::equal(parts.begin() + above, parts.begin() + first, parts.begin() + first, parts.end(),
                           sameRuns)) {
                parts.resize(first);
                for (std::size_t i = above; i < first; ++i) parts[i].bottom = bottom;
            } else {
                // Also after a row without runs, so that boxes don't grow across a gap.
                above = first;
            }
        }
    }
    std::fill(changed_.begin(), changed_.end(), 0);
    return parts;
}

}  // namespace engine
