// Rabbits that hop through hospitals while their event lasts. Whoever is the first to catch one has it.
#include "framework/pending.h"
#include "framework/serialize.h"
#include "server/feature.h"

namespace server {
namespace {

void tellRabbits(Player& player, const Value&) {
    pending("server::easterEvent");
    player.send("get_rabbit_resp", {{"rs", serialize(Value::table())}});
}

void catchRabbit(Player& player, const Value& request) {
    constexpr const char* too_late = "-3";
    player.send("caught_rabbit_resp", {{"id", request["id"]}, {"ret", too_late}});
}

const Feature rabbits({
    .name = "rabbits",
    .handlers = {{"get_rabbit", tellRabbits}, {"caught_rabbit", catchRabbit}},
});

}  // namespace
}  // namespace server
