// The player's bag.
#include "server/feature.h"
#include "server/stock.h"

namespace server {
namespace {

void sendStock(Player& player, const Value&) {
    player.send("get_item_stock_resp", {{"rs", stockOf(player)}});
}

const Feature bag({.name = "bag", .handlers = {{"get_item_stock", sendStock}}});

}  // namespace
}  // namespace server
