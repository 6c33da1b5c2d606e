/*
 * Marks a talk as said under player, data version and number, so another data version lets it be
 * said once more.
 */
#include "app/records/first_words.h"

#include <string>

#include "app/app.h"
#include "engine/engine.h"
#include "engine/store.h"

bool isSaidFirst(int talk) {
    const std::string said = app().player_id + app().data_version + "_talkEvent_" + std::to_string(talk);
    if (engine::store().boolean(said)) return false;
    engine::store().setBoolean(said, true);
    engine::store().flush();
    return true;
}
