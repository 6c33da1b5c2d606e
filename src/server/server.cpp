#include "server/server.h"

#include <algorithm>
#include <functional>
#include <map>
#include <stdexcept>
#include <utility>

#include "engine/log.h"

namespace server {
namespace {

// A game sends a heartbeat every 15 seconds. One that has been silent for so long is gone, even if its
// connection doesn't know yet.
constexpr double longest_silence = 180;

// A long request is more work than a short one, and counts for several.
constexpr double bytes_that_count_as_one = 200;

// Shared among all who ask.
constexpr std::size_t answers_at_once = 200;

// Whoever leaves so many bytes of answers unread gets the others later.
constexpr std::size_t enough_unsent = 64 << 10;

// What waits for all connections together, asked and answered. Near this, answers go only to those who have
// fetched the last ones; beyond it, whoever keeps most goes.
constexpr std::size_t most_kept = 48u << 20;

// A peer that doesn't fetch its answers costs no more than this.
constexpr std::size_t most_unsent = 1u << 20;

// Whoever fills the server from one address leaves room for everybody else.
constexpr int connections_from_one_address = 2000;

constexpr std::int64_t seconds_between_memories = 60;

std::size_t shareOf(std::size_t all, std::size_t among) {
    return std::max<std::size_t>(1, all / std::max<std::size_t>(1, among));
}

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
                .full = [this] { dropStranger(); }},
               {.connections = settings_.most_connections, .unsent = most_unsent}) {
    world_.kept_hospitals = settings_.kept_hospitals;
    world_.neighbours = settings_.neighbours;
    world_.first_level = settings_.first_level;
    world_.database.prepare("server", {"CREATE TABLE lived (until INTEGER NOT NULL)"});
    for (const Feature* feature : allFeatures()) take(*feature);
    world_.database.expectNoOtherFeature();
    lived_until_ = world_.database.first<std::int64_t>("SELECT until FROM lived").value_or(0);
    if (!sockets_.listen(settings_.port, settings_.everyone))
        throw std::runtime_error("port " + std::to_string(settings_.port) + " is in use");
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
    sockets_.update(listened_);
    answerAll();
    tellWhoIsThere();
    deliver();
    if (kept() > most_kept) makeRoom();
    clear();
    if (world_.now >= lived_until_ + seconds_between_memories)
        world_.attempt("remembering the time", [this] { remember(); });
}

void Server::wait(double seconds) const {
    if (aside_.busy()) seconds = std::min(seconds, 0.005);
    if (std::ranges::any_of(asking_, [this](ConnectionId id) { return isAsked(connections_.at(id)); }))
        seconds = 0;
    engine::SocketServer::wait({&sockets_}, seconds);
}

// Phones ask for this before they log in.
void Server::greet(ConnectionId id, const std::string& address) {
    Origin& origin = origins_[address];
    origin.address = address;
    Connection& connection = connections_.try_emplace(id, world_, aside_, origin, id).first->second;
    connection.heard_ = listened_;
    strangers_.insert(id);
    if (++origin.connections > connections_from_one_address) return sockets_.drop(id);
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
        if (connection.requests_.empty()) asking_.push_back(id);
        connection.bytes_asked_ += packed->size();
        connection.requests_.push_back(std::move(*packed));
    }
    weigh(connection);
    if (kept() > most_kept) makeRoom();
}

void Server::turnAway(Connection& connection, std::string_view reason) {
    if (!reason.empty() && complaints_.take(1, date_)) engine::logError(reason);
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

void Server::makeRoom() {
    std::vector<std::pair<std::size_t, ConnectionId>> keepers;
    for (const auto& [id, connection] : connections_) {
        const std::size_t unsent = connection.gone_ ? 0 : sockets_.unsent(id);
        if (unsent != std::string::npos) keepers.emplace_back(connection.weight_ + unsent, id);
    }
    std::ranges::sort(keepers, std::greater());
    for (const auto& [weight, id] : keepers) {
        if (kept() < most_kept / 4 * 3) break;
        turnAway(connections_.at(id), "a connection leaves too much for later");
        sockets_.drop(id);
    }
}

void Server::dropStranger() {
    while (!strangers_.empty()) {
        const ConnectionId id = *strangers_.begin();
        strangers_.erase(strangers_.begin());
        if (connections_.at(id).player() || sockets_.unsent(id) == std::string::npos) continue;
        return sockets_.drop(id);
    }
}

bool Server::isAsked(const Connection& connection) const {
    if (connection.requests_.empty()) return false;
    if (connection.gone_) return true;
    const bool crowded = sockets_.unsent() > most_kept / 2;
    return sockets_.unsent(connection.id) < (crowded ? 1 : enough_unsent);
}

void Server::answerAll() {
    if (asking_.empty() && !aside_.busy()) return;
    const auto tasks = nextTasks();
    try {
        answerTogether(tasks);
        stores_ = true;
    } catch (const DatabaseError& error) {
        engine::logError(std::string("what was asked together can't be stored: ") + error.what());
        world_.outbox_.clear();
        // Some may have been pushed out by a login, and will never hear of it.
        for (auto& [id, connection] : connections_) {
            if (connection.player_ && !connection.player()) turnAway(connection, {});
        }
        for (const Task& task : tasks) answerAlone(task);
    }
    std::erase_if(asking_, [this](ConnectionId id) {
        Connection& connection = connections_.at(id);
        weigh(connection);
        // Whoever has asked enough is heard again when that is answered.
        sockets_.hold(id, !connection.requests_.empty());
        return connection.requests_.empty();
    });
}

// What can be answered at once, so much that nobody waits long for it. The addresses take turns, and so do
// the connections from each: a crowd at one of them holds up only itself.
std::vector<Server::Task> Server::nextTasks() {
    std::vector<Task> tasks;
    while (auto done = aside_.next()) {
        const auto asker = connections_.find(done->first);
        if (asker == connections_.end()) continue;
        asker->second.waits_for_aside_ = false;
        tasks.push_back({done->first, {}, std::move(done->second)});
    }
    struct Crowd {
        std::size_t asking = 0, answered = 0;
    };
    std::map<const Origin*, Crowd> crowds;
    for (const ConnectionId id : asking_) {
        const Connection& connection = connections_.at(id);
        if (isAsked(connection)) ++crowds[&connection.origin_].asking;
    }
    const std::size_t for_crowd = shareOf(answers_at_once, crowds.size());
    std::vector<ConnectionId> next, later;
    for (const ConnectionId id : asking_) {
        Connection& connection = connections_.at(id);
        Crowd& crowd = crowds[&connection.origin_];
        const std::size_t before = tasks.size();
        if (crowd.answered < for_crowd) takeSome(connection, shareOf(for_crowd, crowd.asking), tasks);
        crowd.answered += tasks.size() - before;
        (tasks.size() > before ? later : next).push_back(id);
    }
    asking_ = std::move(next);
    asking_.insert(asking_.end(), later.begin(), later.end());
    return tasks;
}

void Server::takeSome(Connection& connection, std::size_t share, std::vector<Task>& tasks) {
    for (; share > 0 && isAsked(connection); --share) {
        std::string packed = std::move(connection.requests_.front());
        connection.requests_.pop_front();
        connection.bytes_asked_ -= packed.size();
        tasks.push_back({connection.id, std::move(packed), {}});
    }
}

// What is answered together is stored at once: writing costs more than answering.
void Server::answerTogether(const std::vector<Task>& tasks) {
    Transaction together(world_.database);
    for (const Task& task : tasks) {
        answer(task);
        if (!together.isOpen()) throw DatabaseError("a request has ended what it was stored with");
    }
    together.commit();
}

// Where one of them can't be stored, the others don't suffer from it.
void Server::answerAlone(const Task& task) {
    try {
        answerTogether({task});
    } catch (const DatabaseError& error) {
        stores_ = false;
        // Nobody must believe what isn't stored. The game connects again and asks how things stand.
        world_.outbox_.clear();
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
            std::get<void (*)(Player&, const Value&)>(handle)(player, request->fields);
        }
    });
}

// After the answers: whoever has come knows by then that they are in.
void Server::tellWhoIsThere() {
    const auto moves = std::exchange(world_.moves_, {});
    if (moves.empty()) return;
    world_.attempt("telling who is there", [&] {
        for (const auto& [player, came] : moves) {
            // Another game may have taken over.
            if (!came && world_.online.contains(player)) continue;
            for (const Feature* feature : allFeatures()) {
                const auto hears = came ? feature->parts.comes : feature->parts.goes;
                if (hears) world_.attempt(std::string(feature->parts.name), [&] { hears({world_, player}); });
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
        --found->second.origin_.connections;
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
