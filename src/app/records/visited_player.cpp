#include "app/records/visited_player.h"

#include "app/app.h"

const std::string& playerOnShow() {
    return app().isMyCity ? app().player_id : app().record<VisitedPlayer>().player_id;
}
