#include "server/rivals.h"

#include <algorithm>
#include <cmath>

#include "data/tournament.h"
#include "server/hospital.h"
#include "server/records.h"

namespace server {
namespace {

// Who seeds what: two draws have nothing to do with each other.
enum class Draw { form = 1, moment, gift, stage, visit };

// From 0 up to 1, always the same for the same question.
double draw(const Player& neighbour, Draw what, std::int64_t number, std::size_t part = 0) {
    std::uint64_t mixed = 0;
    for (const std::uint64_t more :
         {static_cast<std::uint64_t>(neighbour.id), static_cast<std::uint64_t>(what),
          static_cast<std::uint64_t>(number), std::uint64_t{part}}) {
        mixed = (mixed ^ more) + 0x9e37'79b9'7f4a'7c15;
        mixed = (mixed ^ (mixed >> 30)) * 0xbf58'476d'1ce4'e5b9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94d0'49bb'1331'11eb;
        mixed ^= mixed >> 31;
    }
    return static_cast<double>(mixed >> 11) * 0x1p-53;
}

int levelOf(const Player& neighbour) {
    return static_cast<int>(held(neighbour, Count::level));
}

// One quest after the other, over the whole term. `form` is the share of each that it wins.
std::vector<int> playedSoFar(const Player& neighbour, const Term& term, double form,
                             const std::vector<int>& most) {
    const double length = static_cast<double>(term.ends - term.begins) / static_cast<double>(most.size());
    std::vector<int> all;
    for (std::size_t part = 0; part < most.size(); ++part) {
        const double moment =
            (static_cast<double>(part) + draw(neighbour, Draw::moment, term.number, part)) * length;
        const bool is_done = static_cast<double>(neighbour.now - term.begins) > moment;
        // No two go alike.
        const double share =
            std::min(1., form * (0.95 + 0.1 * draw(neighbour, Draw::form, term.number, part + 1)));
        all.push_back(is_done ? static_cast<int>(std::lround(share * most[part])) : 0);
    }
    return all;
}

}  // namespace

// Whoever cures nine of ten on other days has too few rooms for a hundred at once, the more so when young.
double formOf(const Player& neighbour, const Term& term) {
    const double cured = static_cast<double>(measured(neighbour, Standing::cure_rate)) / 10000;
    const double room_for = std::min(0.95, 0.55 + levelOf(neighbour) / 100.);
    const double luck = 0.85 + 0.3 * draw(neighbour, Draw::form, term.number);
    return std::min(1., cured * room_for * luck);
}

std::vector<int> reached(const Player& neighbour, const Term& term, const std::vector<int>& most) {
    return playedSoFar(neighbour, term, formOf(neighbour, term), most);
}

// A hundred at once are too many for most (bench/tournament.cpp): at level 20 two of three are cured by
// whoever plays, and one of three by a hospital that is left alone; at 40 nearly all and three of four. What
// stands here is reached by fifteen of fifty: in the lowest tier it lies between the two, so that playing
// well wins and looking on doesn't, and in the highest ones it takes more than a good evening.
std::vector<int> curedBehindDoors(const Player& neighbour, const Term& match, int tier, double level) {
    const double grown = std::clamp(level - tournament::from_level, 0., 20.);
    const double fifteenth = std::min(0.95, 0.46 + 0.018 * grown + 0.06 * (tier - 1));
    const double luck = draw(neighbour, Draw::form, match.number);
    const double among_fifty = 0.7 + 0.6 * luck * luck;
    return playedSoFar(neighbour, match, fifteenth * among_fifty,
                       std::vector(tournament::doors.size(), tournament::patients_behind));
}

int given(const Player& neighbour, const Term& term, int a_day) {
    const std::int64_t until = std::min(neighbour.now, term.ends);
    int all = 0;
    for (std::int64_t day = term.begins; day < until; day += seconds_a_day) {
        const auto part = static_cast<std::size_t>((day - term.begins) / seconds_a_day);
        const double moment = draw(neighbour, Draw::moment, term.number, part) * seconds_a_day;
        if (static_cast<double>(until - day) > moment)
            all += static_cast<int>(std::lround(a_day * draw(neighbour, Draw::gift, term.number, part)));
    }
    return all;
}

std::int64_t lastAtPlay(const Player& neighbour) {
    constexpr std::int64_t one_each = seconds_a_day / 4;
    const auto at = [&](std::int64_t visit) {
        return static_cast<std::int64_t>((static_cast<double>(visit) + draw(neighbour, Draw::visit, visit)) *
                                         static_cast<double>(one_each));
    };
    const std::int64_t latest = neighbour.now / one_each;
    return at(latest) <= neighbour.now ? at(latest) : at(latest - 1);
}

// The first win takes most of the time that there is. With each further level it gets better, up to a little
// more than what three stars take.
std::optional<int> bestTime(const Player& neighbour, const StageRow& stage) {
    const double talent = draw(neighbour, Draw::stage, stage.id);
    const double practice = (levelOf(neighbour) - stage.unlock - 4 * talent) / 16;
    if (practice < 0) return std::nullopt;
    const double first = 0.95 * stage.time[0], best = (0.85 + 0.3 * talent) * stage.time[2];
    return static_cast<int>(std::lround(first + (best - first) * std::min(1., practice)));
}

}  // namespace server
