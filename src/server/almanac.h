// What runs when, for everybody: res/data/almanac.txt, which tells its own rules. Its days are those of UTC,
// so that it is the same moment wherever a player lives.
#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace server {

// What many share for a time.
enum class Occasion {
    race,  // of the unions
    tournament,
    activity,  // something is better or cheaper for everybody
    season_pass,
    red_packets,
    easter,
    party,
    summer,
    mid_autumn,
    christmas,
};
// As the file names them.
inline constexpr std::array<std::string_view, 10> occasion_names = {
    "race",   "tournament", "activity", "season_pass", "red_packets",
    "easter", "party",      "summer",   "mid_autumn",  "christmas"};

// One time that it runs: the race of this week, the Easter of this year.
struct Edition {
    // In seconds since 1970. At `ends` it is over.
    std::int64_t begins = 0, ends = 0;
    // Of Occasion::activity: a row of BuffRow, and the number that stands with it.
    int activity = 0, strength = 0;

    bool operator==(const Edition&) const = default;
};

class Almanac {
 public:
    // On none of its days does anything run.
    Almanac() = default;
    // Throws a std::invalid_argument that names the line and what is wrong with it.
    explicit Almanac(std::string_view words);

    std::optional<Edition> running(Occasion occasion, std::int64_t now) const;
    // The first that is still to begin, and the last that is over.
    std::optional<Edition> next(Occasion occasion, std::int64_t now) const;
    std::optional<Edition> last(Occasion occasion, std::int64_t now) const;

    // By its beginning everybody knows an edition, and keeps what was won in it. So whatever this almanac
    // says of one that has begun, it began then. One that is over and paid for is another when it goes on.
    void began(Occasion occasion, const Edition& edition) { begun_[occasion] = edition; }

 private:
    struct Line {
        Occasion occasion;
        // Those about a time: two before it and two after it at least.
        std::function<std::vector<Edition>(std::int64_t now)> editions;
    };
    std::vector<Edition> editions(Occasion occasion, std::int64_t now) const;

    std::vector<Line> lines_;
    std::map<Occasion, Edition> begun_;
};

}  // namespace server
