/*
 * Checks that the server and the game both keep only the litter that lies where somebody can go.
 */
#include "server/litter.h"

#include "app/app.h"
#include "app/life/on_show.h"
#include "app/map/tile_mgr.h"
#include "app/server_link.h"
#include "framework/serialize.h"
#include "hospital_game.h"

namespace {

using LitterGame = HospitalGame;

TEST_F(LitterGame, WhatLiesWhereNobodyCanGoIsForgotten) {
    const hospital::Hospital& hospital = *OnShow::getInstance().hospital();
    const engine::Point floor = TileMgr::getInstance().tileToPixel(hospital.gate + Tile{0, -5});
    const auto piece = [](float x, float y) { return Value{{"t", 1}, {"x", x}, {"y", y}, {"z", 90}}; };
    const auto stored = [&] { return server::litterOf(player()); };
    // Two pieces go out in one message: one five tiles from the gate, one at 9000, 9000. Only the
    // first may be stored.
    ServerLink::getInstance().send(
        "create_rubbish", {{"r_t", serialize(Value::list({piece(floor.x, floor.y), piece(9000, 9000)}))}});
    EXPECT_TRUE(until([&] { return stored() == 1; }));
    EXPECT_EQ(hospital.litter.size(), 1u);
}

}  // namespace
