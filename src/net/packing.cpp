/*
 * Packs bytes in groups of eight and unpacks them again. pack first writes a group as a mask with
 * its nonzero bytes, then takes that back and copies the group whole if it is full, or nearly full
 * within a run. unpack tells the two forms apart by the mask alone, which works because a masked
 * group never has the mask FF.
 */
#include "net/packing.h"

#include <algorithm>
#include <cstddef>

namespace {

constexpr std::size_t group_size = 8;
constexpr char longest_run = '\xff';  // one less than its groups
constexpr char full_mask = '\xff';

}  // namespace

std::string pack(std::string_view bytes) {
    const auto groups = (bytes.size() + group_size - 1) / group_size;
    // Ten bytes a group is the most that is needed: one that opens a run takes a mask, a number
    // and eight bytes.
    std::string packed(groups * (group_size + 2), '\0');
    char* end = packed.data();
    char* run_count = nullptr;  // where the number of the open run stands
    for (std::size_t group = 0; group < groups; ++group) {
        const auto given = bytes.substr(group * group_size, group_size);
        char* const start = end;
        char mask = 0;
        ++end;
        for (std::size_t byte = 0; byte < given.size(); ++byte) {
            *end = given[byte];
            // The place moves on only past a nonzero byte, so what comes next overwrites a zero.
            // 05 00 00 07 and four zeros give the mask 09, then 05 07.
            const int kept = given[byte] != 0;
            mask = static_cast<char>(mask | kept << byte);
            end += kept;
        }
        *start = mask;
        // Within a run, one or two zeros cost less than a mask of their own.
        const auto kept = static_cast<std::size_t>(end - start - 1);
        if (kept < (run_count ? group_size - 2 : group_size)) {
            run_count = nullptr;
            continue;
        }
        end = start;
        if (run_count) {
            ++*run_count;
        } else {
            *end++ = full_mask;
            run_count = end++;
            *run_count = 0;
        }
        // A short last group is filled up, since unpack reads a run in whole groups.
        std::fill(std::copy(given.begin(), given.end(), end), end + group_size, '\0');
        end += group_size;
        // FF stands for 256 groups; one more would wrap the number to 0.
        if (*run_count == longest_run) run_count = nullptr;
    }
    packed.resize(static_cast<std::size_t>(end - packed.data()));
    return packed;
}

std::optional<std::string> unpack(std::string_view packed) {
    std::string bytes;
    bytes.reserve(packed.size() * 2);
    for (std::size_t place = 0; place < packed.size();) {
        const char mask = packed[place++];
        if (mask == full_mask) {
            if (place == packed.size()) return std::nullopt;
            // Read as unsigned: a signed FF would be -1, and the run would come out empty.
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
