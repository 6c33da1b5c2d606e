/*
 * One stage per player is kept as text in the device's store, and each writing replaces the one
 * before. It is read back only into a stage with the same attempt number, so what is left of an
 * earlier attempt does no harm.
 */
#include "app/contests/stage_memory.h"

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "app/app.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "framework/serialize.h"

namespace {

std::string key() {
    return app().player_id + "_stage";
}

}  // namespace

// The step, the visits and the tally are left out: StageMgr::takeUp() gets them from the server.
void remember(const RunningStage& stage) {
    Value diseases = Value::table();
    for (const auto& [id, disease] : stage.diseases)
        diseases.set(id, Value{{"patients", disease.patients},
                               {"model", disease.model},
                               {"cured", disease.cured},
                               {"died", disease.died}});
    std::vector<Value> ruins(stage.lost_rooms.begin(), stage.lost_rooms.end());
    const Value known = {{"attempt", stage.attempt},
                         {"time", stage.pass_time},
                         {"diseases", std::move(diseases)},
                         {"ruins", Value::list(std::move(ruins))}};
    engine::store().setText(key(), serialize(known));
}

bool recall(RunningStage& stage) {
    const Value known = unserialize(engine::store().text(key()));
    // Nothing in the stage has been changed yet when this fails. Of the two clocks the later one
    // then counts: 120 and 130 give 130.
    if (!stage.attempt || known["attempt"].whole() != stage.attempt) return false;
    // The server may have heard nothing for a while.
    stage.pass_time = std::max(stage.pass_time, known["time"].whole());
    for (const auto& [id, disease] : known["diseases"])
        stage.diseases[id.whole()] = {disease["patients"].whole(), disease["model"].whole(),
                                      disease["cured"].whole(), disease["died"].whole()};
    // These are appended, while diseases are overwritten, so the list should be empty before.
    for (const auto& [place, room] : known["ruins"]) stage.lost_rooms.push_back(room.text());
    return true;
}
