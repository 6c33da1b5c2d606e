/*
 * Stores the level under a key with the player's id; an unchanged level returns early and spares
 * the write and the flush.
 */
#include "app/records/known_level.h"

#include <string>

#include "app/app.h"
#include "engine/engine.h"
#include "engine/store.h"

namespace {

std::string keyOfLevel() {
    return app().player_id + "_level";
}

}  // namespace

int knownLevel() {
    return static_cast<int>(engine::store().integer(keyOfLevel()));
}

void knowLevel(int level) {
    if (level == knownLevel()) return;
    engine::store().setInteger(keyOfLevel(), level);
    engine::store().flush();
}
