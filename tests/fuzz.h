#pragma once

#include <cstddef>
#include <cstdlib>
#include <random>
#include <string>
#include <string_view>
#include <vector>

// Feeds a reader of outside input with what it should never get: cut, lengthened, mixed and garbled versions
// of a few good inputs. The sanitizers find what goes wrong. Every run tries the same ones, so a failure can
// be repeated; others, and more of them, on request: FUZZ_SEED=2 FUZZ_RUNS=1000000 ./test -R net
//
//     fuzz({"{1,2}", "{a=\"b\"}"}, 20000, [](const std::string& text) { unserialize(text); });
template <class Reader>
void fuzz(const std::vector<std::string>& seeds, int runs, Reader reader) {
    const char *const other_seed = std::getenv("FUZZ_SEED"), *const other_runs = std::getenv("FUZZ_RUNS");
    std::mt19937 random(other_seed ? static_cast<unsigned>(std::atoi(other_seed)) : 1);
    if (other_runs) runs = std::atoi(other_runs);
    const auto below = [&random](std::size_t limit) { return limit == 0 ? 0 : random() % limit; };
    const auto byte = [&](std::string_view like) {
        // Half of them are bytes that mean something to this reader, or lie at the edge of a number.
        static constexpr std::string_view edges("\x00\x01\x7f\x80\xfe\xff", 6);
        if (below(4) == 0) return edges[below(edges.size())];
        return below(3) == 0 || like.empty() ? static_cast<char>(random()) : like[below(like.size())];
    };
    for (int run = 0; run < runs; ++run) {
        std::string input = seeds[below(seeds.size())];
        for (std::size_t changes = 1 + below(6); changes > 0; --changes) {
            const auto place = below(input.size() + 1);
            switch (below(6)) {
                case 0:
                    input.resize(place);
                    break;
                case 1:
                    input.erase(place, 1 + below(8));
                    break;
                case 2:
                    input.insert(place, 1 + below(8), byte(input));
                    break;
                case 3:
                    input.insert(place, input.substr(below(input.size() + 1), below(64)));
                    break;
                case 4:
                    input += seeds[below(seeds.size())];
                    break;
                default:
                    if (place < input.size()) input[place] = byte(input);
            }
        }
        reader(input);
    }
}
