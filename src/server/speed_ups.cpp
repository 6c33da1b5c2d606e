#include <string>

#include "server/feature.h"
#include "server/hospital.h"
#include "server/rooms.h"

namespace server {
namespace {

// The books that shorten a countdown, under the names of the record.
constexpr struct {
    std::string_view item;
    Count count;
    int seconds;
} books[] = {
    {"home_cdx", Count::small_speed_ups, 1800},
    {"home_cdz", Count::medium_speed_ups, 3600},
    {"home_cdd", Count::large_speed_ups, 7200},
};

constexpr int research = 3;

int readBook(const Player& player, const Value& request) {
    constexpr int nothing_read = -1;
    if (request["tp"].integer() == research) return nothing_read;
    const auto room = findRoom(player, request["id"]);
    if (!room) return nothing_read;
    for (const auto& book : books) {
        if (request["item"].bytes() != book.item) continue;
        const int left = shorten(player, *room, 0);
        if (left == 0) return 0;
        const bool read = exchange(player, {{book.count, -1}}, Reason::none);
        return read ? shorten(player, *room, book.seconds) : nothing_read;
    }
    return nothing_read;
}

void shortenCountdown(Player& player, const Value& request) {
    player.send("response_update_cd", {{"tp", request["tp"]},
                                       {"id", request["id"]},
                                       {"remain", std::to_string(readBook(player, request))}});
}

const Feature speed_ups({.name = "speed_ups", .handlers = {{"update_cd", shortenCountdown}}});

}  // namespace
}  // namespace server
