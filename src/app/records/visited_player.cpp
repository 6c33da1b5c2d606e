/*
 * Answers from the player's own data at home and from the visit's record elsewhere; without a
 * union, the own level is 1.
 */
#include "app/records/visited_player.h"

#include "app/app.h"
#include "app/records/own_union.h"

const std::string& playerOnShow() {
    return app().isMyCity ? app().player_id : app().record<VisitedPlayer>().player_id;
}

int unionLevelOnShow() {
    return app().isMyCity ? ownUnion().value_or(OwnUnion()).level : app().record<VisitedPlayer>().union_level;
}
