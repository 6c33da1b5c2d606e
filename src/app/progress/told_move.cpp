/*
 * Keeps the latest advice to move in the device's store, whom and when, under keys that begin with
 * the player's id; new advice replaces both.
 */
#include "app/progress/told_move.h"

#include "app/app.h"
#include "engine/engine.h"
#include "engine/store.h"

namespace {

std::string memberKey() {
    return app().player_id + "_advised_to_move";
}
std::string whenKey() {
    return memberKey() + "_at";
}

}  // namespace

std::string toldToMove() {
    return engine::store().text(memberKey());
}

void tellToMove(const std::string& member_id) {
    engine::store().setText(memberKey(), member_id);
    engine::store().setInteger(whenKey(), app().server_time);
}

bool wasToldToday(const std::string& member_id) {
    constexpr int day = 24 * 3600;
    // Told at 1000, this holds through 87399 and ends at 87400.
    return toldToMove() == member_id && app().server_time < engine::store().integer(whenKey()) + day;
}
