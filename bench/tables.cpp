// How long the static tables and texts take to load, what they occupy, and what a lookup costs.
// Limits: 100 ms, 30 MB.
#include <malloc.h>

#include <chrono>
#include <cstdio>

#include "data/rooms.h"

int main() {
    using Clock = std::chrono::steady_clock;
    const auto milliseconds = [](Clock::time_point since) {
        return std::chrono::duration<double, std::milli>(Clock::now() - since).count();
    };
    const auto occupied = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const std::size_t before = occupied();
    auto start = Clock::now();
    const std::size_t findings = loadTables(GAME_RESOURCES "/data").size();
    std::printf("%zu tables in %.1f ms, %zu findings, ", allTables().size(), milliseconds(start), findings);
    std::printf("%.1f MB\n", static_cast<double>(occupied() - before) / 1e6);

    constexpr int lookups = 10'000'000;
    const std::size_t allocated = occupied();
    long long sum = 0;
    start = Clock::now();
    for (int index = 0; index < lookups; ++index) {
        const vexa_table_buildup* row = vexa_table_buildup::of(100 + index % 10, index % 21);
        sum += row ? row->cost : 0;
    }
    std::printf("a lookup takes %.1f ns and %zu bytes (%lld)\n", milliseconds(start) * 1e6 / lookups,
                occupied() - allocated, sum);
}
