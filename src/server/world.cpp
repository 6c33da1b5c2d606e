#include "server/world.h"

#include <algorithm>

#include "engine/log.h"
#include "net/frames.h"
#include "net/report_number.h"

namespace server {

void World::enter(PlayerId player, ConnectionId connection, Origin& origin) {
    online.erase(player);
    online.emplace(player, Game{.connection = connection,
                                .origin = origin,
                                .on_show = player,
                                .came = now,
                                .heard = now,
                                .silence = {now, now}});
    moves_.push_back({player, true, now});
}

std::int64_t World::hear(PlayerId player, const Schema::Received& request) {
    Game& game = online.at(player);
    // Until something has come of the new connection, the silence of the last one goes on.
    const std::int64_t since = game.heard == game.came ? game.silence.since : game.heard;
    if (now - game.heard > longest_way) game.silence = {since, now};
    game.heard = now;
    // What has just come in was done lately, or in the silence before it: a time that lies moves it by some
    // seconds. Only a report may have been made on an earlier connection, or soon after its end: nobody has
    // played through all the days of a long silence.
    constexpr std::int64_t longest_play_alone = 600;
    const Value& report = request.fields["report"];
    const std::int64_t said = report.exists() ? timeOfReport(report.integer()) : request.heading.time;
    const std::int64_t lately = now - longest_way;
    const bool was_then = game.silence.until >= lately && said <= game.silence.since + longest_play_alone;
    const std::int64_t earliest = was_then ? std::min(game.silence.since, lately) : lately;
    const std::int64_t done =
        said ? std::clamp(said, report.exists() ? earliest : std::max(earliest, game.came), now) : now;
    game.told = std::max(game.told.value_or(done), done);
    return done;
}

void World::leave(PlayerId player) {
    if (const auto game = online.extract(player))
        moves_.push_back({player, false, game.mapped().told.value_or(game.mapped().came)});
}

std::optional<std::string> World::framed(std::string_view message, const Value& fields,
                                         std::int64_t number) const {
    const auto packed = messages_.encode(message, fields, {.session = number});
    if (!packed) return std::nullopt;
    auto framed = frame(Sender::server, *packed);
    if (!framed) engine::logError(std::string(message) + " is too long to be sent");
    return framed;
}

void World::send(ConnectionId to, std::string_view message, const Value& fields, std::int64_t number) {
    if (auto letter = framed(message, fields, number)) outbox_.push_back({to, std::move(*letter)});
}

void World::sendTo(std::span<const PlayerId> group, std::string_view message, const Value& fields) {
    const auto letter = framed(message, fields);
    if (!letter) return;
    for (const PlayerId player : group) {
        const auto found = online.find(player);
        if (found != online.end()) outbox_.push_back({found->second.connection, *letter});
    }
}

void World::sendToAll(std::string_view message, const Value& fields) {
    send(everybody, message, fields);
}

void World::close(ConnectionId connection) {
    outbox_.push_back({connection, ""});
}

void World::attempt(const std::string& what, const std::function<void()>& work) {
    const std::size_t before = sent();
    try {
        Transaction own(database);
        work();
        own.commit();
    } catch (const std::exception& error) {
        complain(what + " failed: " + error.what());
        takeBack(before);
    }
}

void World::complain(std::string_view reason) {
    if (complaints_.take(1, static_cast<double>(now))) engine::logError(reason);
}

}  // namespace server
