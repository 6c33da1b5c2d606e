#include "server/reports.h"

#include "server/feature.h"

namespace server {
namespace {

const Feature reports({
    .name = "reports",
    .tables = {"CREATE TABLE last_report (player INTEGER PRIMARY KEY REFERENCES hospital ON DELETE CASCADE,"
               " number INTEGER NOT NULL)"},
});

}  // namespace

bool isNews(const Player& player, const Value& request) {
    const Value& number = request["report"];
    return !number.exists() || player.database.run(
                                   "INSERT INTO last_report VALUES (?, ?) ON CONFLICT DO UPDATE"
                                   " SET number = excluded.number WHERE number < excluded.number",
                                   player.id, number.integer());
}

}  // namespace server
