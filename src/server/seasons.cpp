/*
 * Tells the games when the events of the year begin and end. The times come from the almanac
 * through timesOf, describe turns them into a message, and messageOf names it. A game hears of
 * them when it asks, when its player comes, and when an occasion in the almanac moves. Nothing is
 * stored here: each answer is worked out anew from the world's time.
 */
#include "server/seasons.h"

#include <string>
#include <string_view>

#include "server/feature.h"

namespace server {
namespace {

constexpr std::string_view messageOf(Season season) {
    switch (season) {
        case Season::summer:
            return "summer_info_resp";
        case Season::easter:
            return "activity_info_resp";
        case Season::mid_autumn:
            return "zqactive_info_resp";
        case Season::party:
            return "get_party4th_info_resp";
        case Season::christmas:
            return "christmas_info_resp";
        case Season::red_packets:
            return "red_package_open_resp";
    }
    return {};
}

// Red packets have a form of their own, without a state, and an empty table when there are no
// times. For the others, state "0" can still come with times: the event is over, but its days of
// grace last.
Value describe(const World& world, Season season) {
    const SeasonTimes times = timesOf(world, season);
    if (season == Season::red_packets) {
        if (!times.ends) return Value::table();
        return {{"start_time", times.begins}, {"end_time", times.ends}};
    }
    if (!times.ends) return {{"state", "0"}};
    return {{"state", phaseOf(world, season) == SeasonPhase::running ? "1" : "0"},
            {"start_time", times.begins},
            {"end_time", times.ends},
            {"now", world.now}};
}

// A handler is a plain function without room for a season, so each season gets its own instance.
template <Season season>
void tell(Player& player, const Value&) {
    player.send(messageOf(season), describe(player.world, season));
}

// For the others no game asks.
void tellOfOthers(const Player& player) {
    // Easter and mid-autumn are left out because their games ask, through the handlers below.
    for (const Season season : {Season::summer, Season::party, Season::christmas, Season::red_packets})
        player.send(messageOf(season), describe(player.world, season));
}

template <Season season>
Held toldToAll() {
    const auto tell_all = [](World& world, const Edition&) {
        world.sendToAll(messageOf(season), describe(world, season));
    };
    return {occasionOf(season), tell_all, tell_all, tell_all};
}

const Feature seasons({
    .name = "seasons",
    .handlers = {{"activity_info", tell<Season::easter>}, {"zqactive_info", tell<Season::mid_autumn>}},
    .comes = tellOfOthers,
    .holds = {toldToAll<Season::summer>(), toldToAll<Season::easter>(), toldToAll<Season::mid_autumn>(),
              toldToAll<Season::party>(), toldToAll<Season::christmas>(), toldToAll<Season::red_packets>()},
});

}  // namespace

Occasion occasionOf(Season season) {
    switch (season) {
        case Season::summer:
            return Occasion::summer;
        case Season::easter:
            return Occasion::easter;
        case Season::mid_autumn:
            return Occasion::mid_autumn;
        case Season::party:
            return Occasion::party;
        case Season::christmas:
            return Occasion::christmas;
        case Season::red_packets:
            return Occasion::red_packets;
    }
    return Occasion::summer;
}

SeasonTimes timesOf(const World& world, Season season) {
    const Occasion occasion = occasionOf(season);
    auto edition = world.almanac.running(occasion, world.now);
    // Between two editions the last one counts, but only until the global phaseOf calls it closed;
    // then the times are empty, which describe sees by an end of 0.
    if (!edition) edition = world.almanac.last(occasion, world.now);
    if (!edition) return {};
    const SeasonTimes times{edition->begins, edition->ends};
    return ::phaseOf(season, times, world.now) == SeasonPhase::closed ? SeasonTimes{} : times;
}

SeasonPhase phaseOf(const World& world, Season season) {
    return ::phaseOf(season, timesOf(world, season), world.now);
}

}  // namespace server
