/*
 * Chooses between the player's own id and the visited one's.
 */
#include "app/records/other_player_data.h"

#include "app/app.h"

const std::string& playerOnShow() {
    return app().isMyCity ? app().player_id : app().record<other_player_data>().player_id;
}
