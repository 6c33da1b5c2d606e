#include "server/server.h"

#include <algorithm>
#include <chrono>
#include <functional>
#include <map>
#include <queue>
#include <stdexcept>
#include <tuple>
#include <utility>

#include "engine/log.h"
#include "server/all_or_nothing.h"
#include "server/reports.h"

namespace server {
namespace {

// A game sends a heartbeat every 15 seconds. One that has been silent for so long is gone, even if its
// connection doesn't know yet.
constexpr double longest_silence = 180;

// A long request is more work than a short one, and counts for several.
constexpr double bytes_that_count_as_one = 200;

// What is answered together is stored at once. Beyond that, little is saved.
constexpr std::size_t answers_at_once = 200;

// After that, whoever hasn't logged in has no claim to a place.
constexpr double seconds_to_log_in = 10;

// Whoever leaves so many bytes of answers unread gets the others later.
constexpr std::size_t enough_unsent = 64 << 10;

// What waits for all connections together, asked and answered. Near this, answers go only to those who have
// fetched the last ones; beyond it, whoever keeps most goes.
constexpr std::size_t most_kept = 48u << 20;

// A peer that doesn't fetch its answers costs no more than this.
constexpr std::size_t most_unsent = 1u << 20;

// Whoever fills the server from one address leaves room for everybody else.
constexpr std::size_t connections_from_one_address = 2000;

constexpr std::int64_t seconds_between_memories = 60;

// Of work, whatever the clock says that the server is told.
class Stopwatch {
 public:
    double seconds() const { return std::chrono::duration<double>(Clock::now() - start_).count(); }

 private:
    using Clock = std::chrono::steady_clock;
    Clock::time_point start_ = Clock::now();
};

}  // namespace

Server::Server(const proto& protocol, Settings settings)
    : requests_(protocol.c2s),
      settings_(std::move(settings)),
      world_(protocol.s2c, Database::fileIn(settings_.data, "hospitals.db"), settings_.damaged,
             settings_.seed, settings_.ground),
      occasions_(world_, settings_.almanac),
      sockets_({.connected = [this](ConnectionId id, const std::string& address) { greet(id, address); },
                .received = [this](ConnectionId id, std::string_view bytes) { hear(id, bytes); },
                .closed =
                    [this](ConnectionId id) {
                        connections_.at(id).gone_ = true;
                        gone_.push_back(id);
                    },
                .full = [this] { makePlace(); }},
               {.connections = settings_.most_connections, .unsent = most_unsent}) {
    world_.kept_hospitals = settings_.kept_hospitals;
    world_.neighbours = settings_.neighbours;
    world_.first_level = settings_.first_level;
    world_.database.prepare("server", {"CREATE TABLE lived (until INTEGER NOT NULL)"});
    for (const Feature* feature : allFeatures()) take(*feature);
    world_.database.expectNoOtherFeature();
    lived_until_ = world_.database.first<std::int64_t>("SELECT until FROM lived").value_or(0);
    if (!sockets_.listen(settings_.port, settings_.address))
        throw std::runtime_error("port " + std::to_string(settings_.port) + " is in use" +
                                 (settings_.address.empty() || settings_.address == "*"
                                      ? ""
                                      : ", or " + settings_.address + " is no address of this machine"));
}

Server::~Server() {
    try {
        remember();
    } catch (const DatabaseError& error) {
        engine::logError(error.what());
    }
}

void Server::take(const Feature& feature) {
    world_.database.prepare(feature.parts.name, feature.parts.tables);
    for (const Handler& handler : feature.parts.handlers) {
        const Schema::Message* message = requests_.find(handler.request);
        if (!message || !handlers_.emplace(message->tag, &handler).second)
            throw std::logic_error(std::string(feature.parts.name) + ": " + std::string(handler.request) +
                                   (message ? " is answered twice" : " is no request"));
    }
}

void Server::start() {
    for (const Feature* feature : allFeatures()) {
        if (feature->parts.starts)
            world_.attempt("the start of " + std::string(feature->parts.name),
                           [&] { feature->parts.starts(world_); });
    }
}

void Server::update(double date) {
    const double passed = std::max(0., date - date_);
    date_ += passed;
    world_.now = static_cast<std::int64_t>(date_);
    if (!std::exchange(started_, true)) start();
    occasions_.look();
    listened_ += std::min(passed, 1.);
    // Nobody gets the presents of a day again after a start with a clock that was put back.
    const bool is_new_day = world_.now / seconds_a_day != lived_until_ / seconds_a_day;
    if (is_new_day || world_.now >= lived_until_ + seconds_between_memories)
        world_.attempt("remembering the time", [this] { remember(); });
    sockets_.update(listened_);
    answerAll();
    tellWhoIsThere();
    deliver();
    if (kept() > most_kept) makeRoom();
    clear();
}

void Server::wait(double seconds) const {
    if (aside_.busy()) seconds = std::min(seconds, 0.005);
    const auto isAskedNow = [this](ConnectionId id) { return isAsked(connections_.at(id)); };
    if (std::ranges::any_of(
            asking_, [&](const Origin* origin) { return std::ranges::any_of(origin->asking, isAskedNow); }))
        seconds = 0;
    engine::SocketServer::wait({&sockets_}, seconds);
}

// Phones ask for this before they log in.
void Server::greet(ConnectionId id, const std::string& address) {
    Origin& origin = origins_[address];
    origin.address = address;
    Connection& connection = connections_.try_emplace(id, world_, aside_, origin, id).first->second;
    connection.heard_ = listened_;
    connection.came_ = listened_;
    strangers_.insert(id);
    crowds_.erase({origin.connections.size(), &origin});
    origin.connections.insert(id);
    crowds_.emplace(origin.connections.size(), &origin);
    if (origin.connections.size() > connections_from_one_address) return sockets_.drop(id);
    connection.send("cypher_verify_resp",
                    {{"state", "1"}, {"vios", settings_.app_version}, {"vandroid", settings_.app_version}});
}

void Server::hear(ConnectionId id, std::string_view bytes) {
    Connection& connection = connections_.at(id);
    connection.incoming_.add(bytes);
    while (auto packed = connection.incoming_.next()) {
        connection.heard_ = listened_;
        if (!connection.asking_.take(1 + static_cast<double>(packed->size()) / bytes_that_count_as_one,
                                     date_)) {
            return turnAway(connection, "a game asks too much");
        }
        if (connection.requests_.empty()) {
            Origin& origin = connection.origin_;
            if (origin.asking.empty()) {
                asking_.push_back(&origin);
                // What it didn't ask for before is nothing that the others owe it.
                origin.served = std::max(origin.served, served_);
            }
            origin.asking.push_back(id);
        }
        connection.bytes_asked_ += packed->size();
        connection.requests_.push_back(std::move(*packed));
    }
    weigh(connection);
    if (kept() > most_kept) makeRoom();
}

void Server::turnAway(Connection& connection, std::string_view reason) {
    if (!reason.empty()) world_.complain(reason);
    connection.turned_away_ = true;
    std::exchange(connection.incoming_, FrameReader(Sender::game));
    connection.requests_.clear();
    connection.bytes_asked_ = 0;
    weigh(connection);
    sockets_.close(connection.id);
}

void Server::weigh(Connection& connection) {
    const std::size_t weight = connection.incoming_.waiting() + connection.bytes_asked_;
    weight_ += weight - std::exchange(connection.weight_, weight);
}

// The address that keeps most comes first, and there whoever keeps most.
void Server::makeRoom() {
    std::map<const Origin*, std::size_t> kept_by;
    std::vector<std::pair<std::size_t, Connection*>> keepers;
    for (auto& [id, connection] : connections_) {
        const std::size_t unsent = connection.gone_ ? 0 : sockets_.unsent(id);
        if (unsent == std::string::npos) continue;
        keepers.emplace_back(connection.weight_ + unsent, &connection);
        kept_by[&connection.origin_] += keepers.back().first;
    }
    std::ranges::sort(keepers, std::greater(), [&](const auto& keeper) {
        const auto& [weight, connection] = keeper;
        return std::tuple(kept_by.at(&connection->origin_), &connection->origin_, weight);
    });
    for (const auto& [weight, connection] : keepers) {
        if (kept() < most_kept / 4 * 3) break;
        turnAway(*connection, "a connection leaves too much for later");
        sockets_.drop(connection->id);
    }
}

void Server::makePlace() {
    const auto id = whoGivesWay();
    if (!id) return;
    Connection& connection = connections_.at(*id);
    turnAway(connection, {});
    leave(connection);
    sockets_.drop(*id);
}

// Whoever has had the time to log in, and didn't. When all have, the address with the most connections has
// one less: the last that came. Where nobody has more than one, the house is full.
std::optional<ConnectionId> Server::whoGivesWay() {
    while (!strangers_.empty()) {
        const Connection& oldest = connections_.at(*strangers_.begin());
        const bool is_there = !oldest.player() && sockets_.unsent(oldest.id) != std::string::npos;
        if (is_there && listened_ - oldest.came_ < seconds_to_log_in) break;
        strangers_.erase(strangers_.begin());
        if (is_there) return oldest.id;
    }
    if (crowds_.empty() || crowds_.rbegin()->first < 2) return std::nullopt;
    return *crowds_.rbegin()->second->connections.rbegin();
}

void Server::leave(Connection& connection) {
    Origin& origin = connection.origin_;
    crowds_.erase({origin.connections.size(), &origin});
    origin.connections.erase(connection.id);
    if (!origin.connections.empty()) crowds_.emplace(origin.connections.size(), &origin);
}

bool Server::isAsked(const Connection& connection) const {
    if (connection.requests_.empty()) return false;
    if (connection.gone_) return true;
    const bool crowded = sockets_.unsent() > most_kept / 2;
    return sockets_.unsent(connection.id) < (crowded ? 1 : enough_unsent);
}

void Server::answerAll() {
    if (asking_.empty() && !aside_.busy()) return;
    std::vector<Task> begun;
    try {
        answerSome(begun);
        if (!begun.empty()) stores_ = true;
    } catch (const DatabaseError& error) {
        world_.complain(std::string("what was asked together can't be stored: ") + error.what());
        // Some may have been pushed out by a login, and will never hear of it.
        for (auto& [id, connection] : connections_) {
            if (connection.player_ && !connection.player()) turnAway(connection, {});
        }
        for (const Task& task : begun) answerAlone(task);
    }
    std::erase_if(asking_, [this](Origin* origin) {
        std::erase_if(origin->asking, [this](ConnectionId id) {
            Connection& connection = connections_.at(id);
            weigh(connection);
            // Whoever has asked enough is heard again when that is answered.
            sockets_.hold(id, !connection.requests_.empty());
            return connection.requests_.empty();
        });
        return origin->asking.empty();
    });
}

// So much that nobody waits long for the end of it. What is answered together is stored at once: writing
// costs more than answering. The addresses take turns by the time that their requests take, and so do the
// connections from each: a crowd at one of them, or somebody who asks for much, holds up only itself.
void Server::answerSome(std::vector<Task>& begun) {
    std::optional<AllOrNothing> together;
    const auto answerNext = [&](Task task) {
        begun.push_back(std::move(task));
        if (!together) together.emplace(world_);
        answer(begun.back());
        if (!together->isOpen()) throw DatabaseError("a request has ended what it was stored with");
    };
    while (auto done = aside_.next()) {
        const auto asker = connections_.find(done->first);
        if (asker == connections_.end()) continue;
        asker->second.waits_for_aside_ = false;
        answerNext({done->first, {}, std::move(done->second)});
    }
    std::priority_queue turns(
        [](const Origin* one, const Origin* other) { return one->served > other->served; }, asking_);
    const Stopwatch round;
    for (double before = 0;
         !turns.empty() && begun.size() < answers_at_once && before < settings_.longest_round;) {
        Origin& origin = *turns.top();
        turns.pop();
        served_ = origin.served;
        auto task = nextOf(origin);
        const bool goes_on = task.has_value();
        if (goes_on) answerNext(std::move(*task));
        const double now = round.seconds();
        origin.served += now - std::exchange(before, now);
        if (goes_on) turns.push(&origin);
    }
    if (together) together->commit();
}

// Nothing when all of its connections must fetch earlier answers first.
std::optional<Server::Task> Server::nextOf(Origin& origin) {
    for (std::size_t left = origin.asking.size(); left > 0; --left) {
        const ConnectionId id = origin.asking.front();
        origin.asking.pop_front();
        origin.asking.push_back(id);
        Connection& connection = connections_.at(id);
        if (!isAsked(connection)) continue;
        Task task{id, std::move(connection.requests_.front()), {}};
        connection.requests_.pop_front();
        connection.bytes_asked_ -= task.packed.size();
        return task;
    }
    return std::nullopt;
}

// Where one of them can't be stored, the others don't suffer from it.
void Server::answerAlone(const Task& task) {
    try {
        AllOrNothing own(world_);
        answer(task);
        if (!own.isOpen()) throw DatabaseError("a request has ended what it was stored with");
        own.commit();
    } catch (const DatabaseError& error) {
        stores_ = false;
        // The game connects again and asks how things stand.
        turnAway(connections_.at(task.asker), error.what());
    }
    deliver();
}

void Server::answer(const Task& task) {
    Connection& connection = connections_.at(task.asker);
    if (connection.turned_away_) return;
    if (!task.then) return answer(connection, task.packed);
    world_.attempt("the work beside the server", [&] { task.then(connection); });
}

void Server::answer(Connection& connection, const std::string& packed) {
    ++answered_;
    std::string fault;
    const auto request = requests_.decode(packed, [&fault](std::string_view reason) { fault = reason; });
    if (!request) return turnAway(connection, fault);
    if (const PlayerId id = connection.player()) world_.online.at(id).heard = world_.now;
    const std::string& name = request->message->name;
    const auto found = handlers_.find(request->message->tag);
    if (found == handlers_.end()) {
        if (unanswered_.insert(request->message->tag).second) engine::logInfo("nobody answers " + name);
        return;
    }
    world_.attempt(name, [&] {
        const auto& handle = found->second->handle;
        if (const auto* open = std::get_if<void (*)(Connection&, const Value&)>(&handle)) {
            (*open)(connection, request->fields);
        } else if (const PlayerId id = connection.player()) {
            Player player(world_, id);
            if (isNews(player, request->fields))
                std::get<void (*)(Player&, const Value&)>(handle)(player, request->fields);
        }
    });
}

// After the answers: whoever has come knows by then that they are in.
void Server::tellWhoIsThere() {
    const auto moves = std::exchange(world_.moves_, {});
    if (moves.empty()) return;
    world_.attempt("telling who is there", [&] {
        for (const auto& [player, came, when] : moves) {
            for (const Feature* feature : allFeatures()) {
                const auto hears = came ? feature->parts.comes : feature->parts.goes;
                if (hears)
                    world_.attempt(std::string(feature->parts.name), [&] { hears({world_, player, when}); });
            }
        }
    });
}

void Server::deliver() {
    for (const auto& [to, frame] : world_.outbox_) {
        if (to == World::everybody) {
            for (const auto& [player, game] : world_.online) sockets_.send(game.connection, frame);
        } else if (frame.empty()) {
            sockets_.close(to);
        } else {
            sockets_.send(to, frame);
        }
    }
    world_.outbox_.clear();
}

void Server::clear() {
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
    if (listened_ < next_look_) return;
    next_look_ = listened_ + 1;
    std::erase_if(origins_, [this](const auto& known) {
        return known.second.isForgettable(static_cast<double>(world_.now));
    });
    for (const auto& [id, connection] : connections_) {
        if (listened_ - connection.heard_ > longest_silence) sockets_.close(id);
    }
}

void Server::remember() {
    if (world_.now <= lived_until_) return;
    lived_until_ = world_.now;
    world_.database.run("INSERT OR REPLACE INTO lived (rowid, until) VALUES (1, ?)", lived_until_);
}

}  // namespace server
