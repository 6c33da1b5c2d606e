/*
 * Works out which level the hospital had before each one it is told, and carries out what the rise
 * brings: a stored start time, statistics, requests to the server, a button and the reached
 * signal. The listener from begin() calls rise() at once, unless the opening still goes on; then
 * it only keeps where the rise began and puts the difference into a counter. catchUp() later takes
 * that rise level by level through the same rise().
 */
#include "app/progress/level_up.h"

#include <cstdint>
#include <string>
#include <utility>

#include "app/app.h"
#include "app/config/button_id.h"
#include "app/facilities/safes.h"
#include "app/hospital_info.h"
#include "app/records/known_level.h"
#include "app/records/opening.h"
#include "app/server_link.h"
#include "app/views/uncounted.h"
#include "engine/clock.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/json.h"
#include "net/events.h"
#include "shell/shell.h"

namespace {

// What was played before a connection was lost may have brought a level that the next session begins with.
// Several at once were reached on another device, which has told of them.
struct LastLevel {
    static constexpr Reset reset = Reset::game;
    int level = 0;
};

std::string timerOf(const std::string& player) {
    return "function_lv_log" + player;
}

std::int64_t now() {
    return static_cast<std::int64_t>(engine::clock().date());
}

constexpr int level_began = 2, level_left = 3;

// The shop of this channel keeps statistics of how long players stay on a level.
void report(int kind, int level, Value more = Value::table()) {
    if (shell().platform() != "android" || app().channel != "offical") return;
    more.set("tp", kind);
    more.set("name", "hospital_lv" + std::to_string(level));
    shell().logEvent(kind, writeJson(more));
}

void beginLevel(int level) {
    // The start time is kept per player in the store and flushed, so a later session can still
    // subtract from it.
    engine::store().setInteger(timerOf(app().player_id), now());
    engine::store().flush();
    report(level_began, level);
}

// What all levels bring that were passed at once.
void present(int before, int now) {
    // The level before is left out and the new one counts: from 2 to 4 passes 3, from 3 to 4
    // doesn't.
    const auto passes = [=](int level) { return before < level && level <= now; };
    if (passes(3)) {
        ServerLink::getInstance().send("latest_world");
        Safes::getInstance().requestAllInfo();
    }
    if (passes(5)) ClientEvents::getInstance().post(ShowButton{true, ButtonId::friends});
}

}  // namespace

void LevelUps::begin() {
    listening_ = HospitalInfo::getInstance().level_told.listen([this](int before, int level) {
        // Without a stored time the level's clock starts here, so that rise() has something to
        // subtract from.
        if (engine::store().integer(timerOf(app().player_id)) == 0) beginLevel(level);
        knowLevel(level);
        int& last = app().record<LastLevel>().level;
        // Zero means that the level before wasn't told. With 7 remembered and 8 told it was 7;
        // with 5 remembered and 8 told, the level from the opening is taken.
        if (!before) before = level == last + 1 ? last : app().record<Opening>().level;
        if (!before || level <= before) {
            last = level;
            return;
        }
        if (!app().record<Opening>().goes_on) return rise(before, level);
        // The first start is kept: 4 to 5 and then 5 to 6 count as two levels from 4, which is why
        // the old count is forgotten before the new one is added.
        if (!rises_from_) rises_from_ = before;
        // No counter has it before they hear.
        constexpr double until_it_opens = 60;
        Uncounted::getInstance().forget(hospital_level);
        Uncounted::getInstance().add(hospital_level, level - rises_from_, until_it_opens);
    });
}

void LevelUps::catchUp() {
    const int now = HospitalInfo::getInstance().getLevel();
    int level = std::exchange(rises_from_, 0);
    if (!level) return;
    Uncounted::getInstance().forget(hospital_level);
    // From 4 to 6 this makes rise(4, 5) and rise(5, 6), so each level is reported and announced by
    // itself.
    for (; level < now; ++level) rise(level, level + 1);
}

void LevelUps::rise(int before, int level) {
    // Has to be read before beginLevel() puts the new level's time in its place.
    const std::int64_t since = engine::store().integer(timerOf(app().player_id));
    report(level_left, before, {{"timeS", now() - since}});
    beginLevel(level);
    ServerLink::getInstance().send("daily_quest_list");
    app().record<LastLevel>().level = level;
    reached(before, level);
    if (app().channel == "quicksdk" && shell().platform() == "android") {
        shell().setUserInfo(std::to_string(app().server_id) + " " + app().server_name + " " +
                                std::to_string(level) + " " + app().player_id,
                            0);
    }
    present(before, level);
}
