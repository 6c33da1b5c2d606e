// The server's time, by which every countdown of the game runs.
#include <string>

#include "server/connection.h"
#include "server/feature.h"

namespace server {
namespace {

// Heard before the login too: a game that shows its login form keeps its connection.
void heartbeat(Connection& connection, const Value&) {
    connection.send("heartbeat_resp", {{"time", connection.world.now}});
}

void tellTime(Player& player, const Value&) {
    player.send("get_time_resp", {{"now", player.now}});
}

// A game asks for it once a minute.
void tellWearTime(Player& player, const Value&) {
    player.send("refresh_time_resp", {{"time", player.now}});
    for (const Feature* feature : allFeatures()) {
        if (feature->parts.minute) feature->parts.minute(player);
    }
}

const Feature clock({
    .name = "clock",
    .handlers = {{"heartbeat", heartbeat},
                 {"get_time", tellTime},
                 {"refresh_server_time", tellTime},
                 {"refresh_time", tellWearTime}},
});

}  // namespace
}  // namespace server
