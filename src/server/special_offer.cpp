// When the last special offer of the shop began for somebody.
#include "data/offers.h"
#include "server/feature.h"

namespace server {
namespace {

void tellStart(Player& player, const Value&) {
    const auto since =
        player.database.first<std::int64_t>("SELECT since FROM special_offer WHERE player = ?", player.id);
    player.send("get_pay_sales_time_resp", {{"sec", std::to_string(since.value_or(-1))}});
}

void begin(Player& player, const Value&) {
    const bool begins = player.database.run(
        "INSERT INTO special_offer VALUES (?1, ?2) ON CONFLICT DO UPDATE SET since = ?2 WHERE since < ?2 - "
        "?3",
        player.id, player.now, seconds_between_specials);
    player.send("set_pay_sales_time_resp", {{"result", begins}});
}

const Feature special_offer({
    // Its tables are kept under this name.
    .name = "offers",
    .tables = {"CREATE TABLE special_offer (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " since INTEGER NOT NULL)"},
    .handlers = {{"get_pay_sales_time", tellStart}, {"set_pay_sales_time", begin}},
});

}  // namespace
}  // namespace server
