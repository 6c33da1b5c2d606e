/*
 * Answers a request to shorten a countdown by using up one book. The request names the book and
 * either the research or a room. The countdown is looked at first, the book is paid next, and only
 * then is the time taken off, so that no book is lost where nothing is running. The reply carries
 * what remains, or -1 if nothing was read.
 */
#include <optional>
#include <string>

#include "server/feature.h"
#include "server/hospital.h"
#include "server/research.h"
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

// What is left of the countdown when it is so much shorter; nothing when there is none.
std::optional<int> shortened(const Player& player, const Value& request, int seconds) {
    if (request["tp"].integer() == research) return shortenResearch(player, seconds);
    const auto room = findRoom(player, request["id"]);
    if (!room) return std::nullopt;
    return shorten(player, *room, seconds);
}

int readBook(const Player& player, const Value& request) {
    constexpr int nothing_read = -1;
    for (const auto& book : books) {
        if (request["item"].bytes() != book.item) continue;
        // Shortening by 0 seconds only asks what is left. No countdown gives -1 and a finished one
        // 0, both without using a book.
        const auto left = shortened(player, request, 0);
        if (!left || *left == 0) return left.value_or(nothing_read);
        const bool read = exchange(player, {{book.count, -1}}, Reason::none);
        return read ? *shortened(player, request, book.seconds) : nothing_read;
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
