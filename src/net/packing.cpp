#include "net/packing.h"

#include <algorithm>
#include <array>
#include <cstddef>

namespace {

constexpr std::size_t group_size = 8;
constexpr std::size_t longest_run = 256;
constexpr char full_mask = '\xff';

}  // namespace

std::string pack(std::string_view bytes) {
    std::string packed;
    packed.reserve(bytes.size() + bytes.size() / group_size + 4);
    std::size_t run = 0;        // full groups in the run that is open, 0 without one
    std::size_t run_count = 0;  // where its number stands
    for (std::size_t place = 0; place < bytes.size(); place += group_size) {
        std::array<char, group_size> group{};
        std::copy_n(bytes.begin() + static_cast<std::ptrdiff_t>(place),
                    std::min(group_size, bytes.size() - place), group.begin());
        std::array<char, group_size + 1> squeezed{};
        std::size_t kept = 0;
        for (std::size_t bit = 0; bit < group_size; ++bit) {
            if (group[bit] == 0) continue;
            squeezed[0] = static_cast<char>(squeezed[0] | (1 << bit));
            squeezed[++kept] = group[bit];
        }
        // Within a run, one or two zeros cost less than a mask of their own.
        if (kept == group_size || (run > 0 && kept >= group_size - 2)) {
            if (run == 0) {
                packed += full_mask;
                run_count = packed.size();
                packed += '\0';
            }
            packed.append(group.data(), group_size);
            packed[run_count] = static_cast<char>(run);
            run = run + 1 == longest_run ? 0 : run + 1;
        } else {
            packed.append(squeezed.data(), kept + 1);
            run = 0;
        }
    }
    return packed;
}

std::optional<std::string> unpack(std::string_view packed) {
    std::string bytes;
    bytes.reserve(packed.size() * 2);
    for (std::size_t place = 0; place < packed.size();) {
        const char mask = packed[place++];
        if (mask == full_mask) {
            if (place == packed.size()) return std::nullopt;
            const auto run = (static_cast<unsigned char>(packed[place++]) + std::size_t{1}) * group_size;
            if (packed.size() - place < run) return std::nullopt;
            bytes.append(packed.substr(place, run));
            place += run;
            continue;
        }
        for (std::size_t bit = 0; bit < group_size; ++bit) {
            const bool kept = (mask >> bit & 1) != 0;
            if (kept && place == packed.size()) return std::nullopt;
            bytes += kept ? packed[place++] : '\0';
        }
    }
    return bytes;
}
