// How long the static tables and texts take to load, what they occupy, and what a lookup costs.
#include <malloc.h>

#include "data/rooms.h"
#include "figure.h"

// Measures the heap before and after the first loading, takes the fastest of six loadings as the
// time, then does a million lookups a round and requires that they leave no memory occupied. The
// order matters: the repeated loadings come after the first memory reading and before the second.
int main(int, char**) {
    // Large blocks that malloc maps separately are counted only in hblkhd, hence the sum.
    const auto occupied = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const std::size_t before = occupied();
    const auto start = Stopwatch::now();
    const std::size_t findings = loadTables(GAME_RESOURCES "/data").size();
    double loading = milliseconds(start);
    const auto held = static_cast<double>(occupied() - before) / 1e6;
    loading = std::min(loading, bestOf(5, 1, [] { loadTables(GAME_RESOURCES "/data"); }));
    figure(("loading the " + std::to_string(allTables().size()) + " tables and the texts").c_str(), loading,
           "ms", 100);
    figure("  what they occupy", held, "MB", 30);

    const std::size_t allocated = occupied();
    long long sum = 0;
    int index = 0;
    const double lookup = bestOf(5, 1'000'000, [&] {
        // 10 and 21 share no factor, so 210 different pairs come up before they repeat; a missing
        // row adds 0.
        const RoomLevelRow* row = RoomLevelRow::of(100 + index % 10, index % 21);
        sum += row ? row->cost : 0;
        ++index;
    });
    figure("a lookup", lookup * 1e6, "ns");
    const std::size_t bytes = occupied() - allocated;
    require(findings == 0, std::to_string(findings) + " faults in the tables");
    require(bytes == 0, "lookups took " + std::to_string(bytes) + " bytes");
    require(sum > 0, "nothing was found");
    return verdict();
}
