#include "server/connections.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <queue>
#include <tuple>

namespace server {
namespace {

// A game sends a heartbeat every 15 seconds. One that has been silent for so long is gone, even if its
// connection doesn't know yet.
constexpr double longest_silence = 180;

// A long request is more work than a short one, and counts for several.
constexpr double bytes_that_count_as_one = 200;

// What the server needs to keep one, beside its own bytes.
constexpr std::size_t bytes_around_a_request = 64;

// After that, whoever hasn't logged in has no claim to a place.
constexpr double seconds_to_log_in = 10;

// Whoever leaves so many bytes of answers unread gets the others later.
constexpr std::size_t enough_unsent = 64 << 10;

// What waits for all connections together, asked and answered. Near this, answers go only to those who have
// fetched the last ones; beyond it, whoever keeps most goes.
constexpr std::size_t most_kept = 48u << 20;

// A peer that doesn't fetch its answers costs no more than this.
constexpr std::size_t most_unsent = 1u << 20;

// Of work, whatever the clock says that the server is told.
class Stopwatch {
 public:
    double seconds() const { return std::chrono::duration<double>(Clock::now() - start_).count(); }

 private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point start_ = Clock::now();
};

}  // namespace

Connections::Connections(World& world, Aside& aside, std::size_t most, const std::string* from)
    : world_(world),
      aside_(aside),
      sockets_(
          {.connected = [this, from](ConnectionId id,
                                     const std::string& address) { welcome(id, from ? *from : address); },
           .received = [this](ConnectionId id, std::string_view bytes) { read(id, bytes); },
           .closed =
               [this](ConnectionId id) {
                   connections_.at(id).gone_ = true;
                   gone_.push_back(id);
               },
           .full = [this] { makePlace(); }},
          {.connections = most, .unsent = most_unsent}) {}

void Connections::wait(double seconds) const {
    const auto isAskedNow = [this](const auto& turn) { return isAsked(connections_.at(turn.second)); };
    if (std::ranges::any_of(
            asking_, [&](const Origin* origin) { return std::ranges::any_of(origin->asking, isAskedNow); }))
        seconds = 0;
    engine::SocketServer::wait({&sockets_}, seconds);
}

void Connections::setOpen(bool open, const Value& words) {
    if (open == is_open_ && (open || words == words_)) return;
    const bool closes = std::exchange(is_open_, open);
    words_ = words;
    if (closes) closed_since_ = listened_;
    // Whoever waits comes back with the next tap, also to read that it takes longer.
    for (const auto& [id, connection] : connections_) {
        if (closes) {
            greet(connection);
        } else {
            world_.close(id);
        }
    }
}

// Phones ask for this before they log in.
void Connections::greet(const Connection& connection) const {
    Value verdict = {
        {"state", is_open_ ? "1" : "0"}, {"vios", world_.app_version}, {"vandroid", world_.app_version}};
    if (!is_open_ && words_.isTable()) verdict.set("words", words_);
    connection.send("cypher_verify_resp", verdict);
}

// --- What they send

void Connections::hear(double passed) {
    listened_ += std::min(passed, 1.);
    sockets_.update(listened_);
}

void Connections::welcome(ConnectionId id, const std::string& address) {
    const std::string line = lineOf(address);
    Origin& origin = origins_.try_emplace(line, line).first->second;
    Connection& connection = connections_.try_emplace(id, world_, aside_, origin, id).first->second;
    connection.heard_ = listened_;
    connection.came_ = listened_;
    strangers_.insert(id);
    crowds_.erase({origin.connections.size(), &origin});
    origin.connections.insert(id);
    crowds_.emplace(origin.connections.size(), &origin);
    greet(connection);
}

void Connections::read(ConnectionId id, std::string_view bytes) {
    Connection& connection = connections_.at(id);
    connection.incoming_.add(bytes);
    while (auto packed = connection.incoming_.next()) {
        connection.heard_ = listened_;
        if (!connection.asking_.take(1 + static_cast<double>(packed->size()) / bytes_that_count_as_one,
                                     static_cast<double>(world_.now))) {
            return turnAway(connection, "a game asks too much");
        }
        if (connection.requests_.empty()) {
            Origin& origin = connection.origin;
            if (origin.asking.empty()) {
                asking_.push_back(&origin);
                // What it didn't ask for before is nothing that the others owe it.
                origin.served = std::max(origin.served, served_);
            }
            connection.served_ = std::max(connection.served_, origin.reached);
            origin.asking.emplace(connection.served_, id);
        }
        connection.bytes_asked_ += packed->size();
        connection.requests_.push_back(std::move(*packed));
    }
    weigh(connection);
    if (kept() > most_kept) makeRoom();
}

// --- Their turns

void Connections::takeTurns(std::size_t most, double seconds, const Answer& answer) {
    std::priority_queue turns(
        [](const Origin* one, const Origin* other) { return one->served > other->served; }, asking_);
    const Stopwatch round;
    for (double before = 0; !turns.empty() && most > 0 && before < seconds;) {
        Origin& origin = *turns.top();
        turns.pop();
        Connection* const next = nextOf(origin);
        if (!next) continue;
        // Nobody saves up turns by leaving answers unread.
        served_ = origin.served = std::max(origin.served, served_);
        --most;
        std::string packed = std::move(next->requests_.front());
        next->requests_.pop_front();
        next->bytes_asked_ -= packed.size();
        answer(*next, std::move(packed));
        const double now = round.seconds(), taken = now - std::exchange(before, now);
        origin.asking.erase({next->served_, next->id});
        origin.asking.emplace(next->served_ = origin.reached + taken, next->id);
        origin.served += taken;
        turns.push(&origin);
    }
}

// Nothing when all of its connections must fetch earlier answers first.
Connection* Connections::nextOf(Origin& origin) {
    for (const auto& [served, id] : origin.asking) {
        Connection& connection = connections_.at(id);
        if (!isAsked(connection)) continue;
        origin.reached = std::max(origin.reached, served);
        return &connection;
    }
    return nullptr;
}

void Connections::endTurns() {
    std::erase_if(asking_, [this](Origin* origin) {
        std::erase_if(origin->asking, [this](const auto& turn) {
            Connection& connection = connections_.at(turn.second);
            weigh(connection);
            sockets_.hold(connection.id, !connection.requests_.empty());
            return connection.requests_.empty();
        });
        return origin->asking.empty();
    });
}

bool Connections::isAsked(const Connection& connection) const {
    if (connection.requests_.empty()) return false;
    if (connection.gone_) return true;
    const bool crowded = sockets_.unsent() > most_kept / 2;
    return sockets_.unsent(connection.id) < (crowded ? 1 : enough_unsent);
}

Connection* Connections::backFromAside(ConnectionId id) {
    const auto found = connections_.find(id);
    if (found == connections_.end()) return nullptr;
    found->second.waits_for_aside_ = false;
    return &found->second;
}

// --- Who gives way

void Connections::turnAway(Connection& connection, std::string_view reason) {
    if (!reason.empty()) world_.complain(reason);
    connection.turned_away_ = true;
    std::exchange(connection.incoming_, FrameReader(Sender::game));
    connection.requests_.clear();
    connection.bytes_asked_ = 0;
    weigh(connection);
    sockets_.close(connection.id);
}

void Connections::turnAwayReplaced() {
    for (auto& [id, connection] : connections_) {
        if (connection.player_ && !connection.player()) turnAway(connection, {});
    }
}

void Connections::weigh(Connection& connection) {
    const std::size_t weight = connection.incoming_.waiting() + connection.bytes_asked_ +
                               connection.requests_.size() * bytes_around_a_request;
    weight_ += weight - std::exchange(connection.weight_, weight);
}

// The origin that keeps most comes first, and there whoever keeps most.
void Connections::makeRoom() {
    std::map<const Origin*, std::size_t> kept_by;
    std::vector<std::pair<std::size_t, Connection*>> keepers;
    for (auto& [id, connection] : connections_) {
        const std::size_t unsent = connection.gone_ ? 0 : sockets_.unsent(id);
        if (unsent == std::string::npos) continue;
        keepers.emplace_back(connection.weight_ + unsent, &connection);
        kept_by[&connection.origin] += keepers.back().first;
    }
    std::ranges::sort(keepers, std::greater(), [&](const auto& keeper) {
        const auto& [weight, connection] = keeper;
        return std::tuple(kept_by.at(&connection->origin), &connection->origin, weight);
    });
    for (const auto& [weight, connection] : keepers) {
        if (kept() < most_kept / 4 * 3) break;
        turnAway(*connection, "a connection leaves too much for later");
        sockets_.drop(connection->id);
    }
}

void Connections::makePlace() {
    const auto id = whoGivesWay();
    if (!id) return;
    Connection& connection = connections_.at(*id);
    turnAway(connection, {});
    leave(connection);
    sockets_.drop(*id);
}

// Whoever has had the time to log in, and didn't. When all have, the origin with the most connections has one
// less: the first that hasn't logged in yet, or else the last that came. Where nobody has more than one, the
// house is full.
std::optional<ConnectionId> Connections::whoGivesWay() {
    const auto isStranger = [this](ConnectionId id) {
        return !connections_.at(id).player() && sockets_.unsent(id) != std::string::npos;
    };
    while (!strangers_.empty() && !isStranger(*strangers_.begin())) strangers_.erase(strangers_.begin());
    if (!strangers_.empty() && listened_ - connections_.at(*strangers_.begin()).came_ >= seconds_to_log_in)
        return *strangers_.begin();
    if (crowds_.empty() || crowds_.rbegin()->first < 2) return std::nullopt;
    const Origin* const crowd = crowds_.rbegin()->second;
    const auto stranger = std::ranges::find_if(
        strangers_, [&](ConnectionId id) { return &connections_.at(id).origin == crowd && isStranger(id); });
    return stranger == strangers_.end() ? *crowd->connections.rbegin() : *stranger;
}

void Connections::leave(Connection& connection) {
    Origin& origin = connection.origin;
    crowds_.erase({origin.connections.size(), &origin});
    origin.connections.erase(connection.id);
    if (!origin.connections.empty()) crowds_.emplace(origin.connections.size(), &origin);
}

void Connections::tidy() {
    std::erase_if(gone_, [this](ConnectionId id) {
        const auto found = connections_.find(id);
        if (!found->second.requests_.empty()) return false;
        if (const PlayerId player = found->second.player()) world_.leave(player);
        leave(found->second);
        weight_ -= found->second.weight_;
        strangers_.erase(id);
        connections_.erase(found);
        return true;
    });
    // Whoever has gone and loses their requests by it still has a turn, and is forgotten after that.
    if (kept() > most_kept) makeRoom();
    if (listened_ < next_look_) return;
    next_look_ = listened_ + 1;
    std::erase_if(origins_, [this](const auto& known) { return known.second.isForgettable(world_.now); });
    // What was on its way when the server closed still counts. Then nobody plays on, whatever their game
    // does.
    const bool is_empty = !is_open_ && listened_ - closed_since_ > World::longest_way;
    for (const auto& [id, connection] : connections_) {
        if (listened_ - connection.heard_ > longest_silence) sockets_.close(id);
        if (const PlayerId player = is_empty ? connection.player() : 0) world_.leave(player);
    }
}

}  // namespace server
