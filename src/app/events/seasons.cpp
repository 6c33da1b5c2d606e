/*
 * Holds the start and end that the server names for each season and turns them into a phase by the
 * server's clock. Both a message and a tick each second lead to look(), which compares the phases
 * of all seasons with those it saw last and signals only when one differs. The questions below
 * reckon from times_ at the moment they are asked, so they don't wait for the tick. A season of
 * which no times have come counts as closed.
 */
#include "app/events/seasons.h"

#include <algorithm>

#include "app/app.h"
#include "app/server_link.h"
#include "data/lang.h"
#include "data/utils.h"
#include "engine/engine.h"
#include "engine/scheduler.h"
#include "net/server_messages.h"

void Seasons::begin() {
    listening_ = ServerMessages::getInstance().listen(
        *this, {{"summer_info_resp", &Seasons::hear<Season::summer>},
                {"activity_info_resp", &Seasons::hear<Season::easter>},
                {"zqactive_info_resp", &Seasons::hear<Season::mid_autumn>},
                {"get_party4th_info_resp", &Seasons::hear<Season::party>},
                {"christmas_info_resp", &Seasons::hear<Season::christmas>},
                {"red_package_open_resp", &Seasons::hear<Season::red_packets>}});
    // A season begins or ends by the clock alone, with no message to tell of it, so the phases are
    // looked at each second.
    ticking_ = engine::scheduler().every(1, [this] { look(); });
    ServerLink::getInstance().send("activity_info");
    ServerLink::getInstance().send("zqactive_info");
}

template <Season season>
void Seasons::hear(const Value& message) {
    // Each season has its own instance of this handler, bound to its message in begin(): the
    // message itself needn't say which one it means. New times replace the old ones.
    times_[season] = {message["start_time"].integer(), message["end_time"].integer()};
    look();
}

void Seasons::look() {
    std::map<Season, SeasonPhase> now;
    for (const Season season : all_seasons) now[season] = phase(season);
    if (now == phases_) return;
    // Stored before the signal, so a look() set off by a listener finds nothing new and stops. New
    // times that leave the phase as it was aren't signalled.
    phases_ = std::move(now);
    changed();
}

SeasonPhase Seasons::phase(Season season) const {
    const auto times = times_.find(season);
    return times == times_.end() ? SeasonPhase::closed : phaseOf(season, times->second, app().server_time);
}

int Seasons::secondsLeft(Season season) const {
    const auto times = times_.find(season);
    if (times == times_.end()) return 0;
    // Held at 0 while still in 64 bits, then narrowed: an end at 1000 with the clock at 1030 gives
    // 0, not -30.
    return static_cast<int>(std::max<std::int64_t>(0, times->second.ends - app().server_time));
}

int Seasons::secondsToSpend(Season season) const {
    const auto times = times_.find(season);
    if (times == times_.end()) return 0;
    // With an end at 1000, a grace of 500 and the clock at 1200 this leaves 300 seconds, while
    // secondsLeft() already gives 0.
    const std::int64_t closes = times->second.ends + graceOf(season);
    return static_cast<int>(std::max<std::int64_t>(0, closes - app().server_time));
}

std::string Seasons::timeText(Season season) const {
    constexpr int ends_in = 609509, over = 611431;
    if (!runs(season)) return std::string(getlang(over));
    return fillText(ends_in, formatTime(secondsLeft(season)));
}

std::optional<Season> Seasons::onShow() const {
    // The phase is the outer loop, so a running season wins over one in grace wherever they stand
    // in all_seasons. Within one phase the first in that order wins.
    for (const SeasonPhase wanted : {SeasonPhase::running, SeasonPhase::grace}) {
        const auto found =
            std::ranges::find(all_seasons, wanted, [this](Season season) { return phase(season); });
        if (found != all_seasons.end()) return *found;
    }
    return {};
}

std::optional<Season> Seasons::besides() const {
    const auto found = std::ranges::find_if(all_seasons, [this](Season season) {
        // While nothing runs, onShow() itself gives the first season in grace; without the second
        // condition the same one would be given twice.
        return phase(season) == SeasonPhase::grace && season != onShow();
    });
    return found == all_seasons.end() ? std::nullopt : std::optional(*found);
}
