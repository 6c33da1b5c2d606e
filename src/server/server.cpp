#include "server/server.h"

#include <algorithm>
#include <stdexcept>

#include "engine/log.h"

namespace server {
namespace {

// A game sends a heartbeat every 15 seconds. One that has been silent for so long is gone, even if its
// connection doesn't know yet.
constexpr double longest_silence = 180;

// More than any hospital needs: a start asks for some sixty things at once.
constexpr double requests_at_once = 500;
constexpr double requests_a_second = 50;

// A peer that doesn't fetch its answers costs no more than this.
constexpr engine::SocketServer::Limits limits = {.connections = 10'000, .unsent = 1u << 20};

// Whoever fills the server from one address leaves room for everybody else.
constexpr int connections_from_one_address = 2000;

constexpr std::int64_t seconds_between_memories = 60;

std::filesystem::path databaseIn(const std::filesystem::path& folder) {
    if (folder.empty()) return {};
    std::filesystem::create_directories(folder);
    return folder / "hospitals.db";
}

}  // namespace

Server::Server(const proto& protocol, Settings settings)
    : requests_(protocol.c2s),
      settings_(std::move(settings)),
      world_(protocol.s2c, databaseIn(settings_.data), settings_.seed, settings_.ground),
      sockets_({.connected = [this](ConnectionId id, const std::string& address) { greet(id, address); },
                .received = [this](ConnectionId id, std::string_view bytes) { hear(id, bytes); },
                .closed = [this](ConnectionId id) { gone_.push_back(id); }},
               limits) {
    world_.database.prepare("server", {"CREATE TABLE lived (until INTEGER NOT NULL)"});
    for (const Feature* feature : allFeatures()) take(*feature);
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

void Server::update(double date) {
    const double passed = std::max(0., date - date_);
    date_ += passed;
    world_.now = static_cast<std::int64_t>(date_);
    listened_ += std::min(passed, 1.);
    sockets_.update(listened_);
    answerAll();
    deliver();
    clear();
    if (world_.now >= lived_until_ + seconds_between_memories)
        attempt("remembering the time", [this] { remember(); });
    if (world_.database.isTidyingDue()) aside_.startFirst([this] { world_.database.tidy(); });
}

void Server::wait(double seconds, const engine::SocketServer* other) const {
    engine::SocketServer::wait({&sockets_, other ? other : &sockets_},
                               aside_.busy() ? std::min(seconds, 0.005) : seconds);
}

// Phones ask for this before they log in.
void Server::greet(ConnectionId id, const std::string& address) {
    Connection& connection = connections_.try_emplace(id, world_, aside_, id).first->second;
    connection.heard_ = listened_;
    connection.address_ = address;
    if (++addresses_[address] > connections_from_one_address) return sockets_.close(id);
    connection.send("cypher_verify_resp",
                    {{"state", "1"}, {"vios", settings_.app_version}, {"vandroid", settings_.app_version}});
}

void Server::hear(ConnectionId id, std::string_view bytes) {
    Connection& connection = connections_.at(id);
    connection.incoming_.add(bytes);
    while (auto packed = connection.incoming_.next()) {
        connection.allowance_ = std::min(
            requests_at_once, connection.allowance_ + (date_ - connection.asked_) * requests_a_second);
        connection.asked_ = date_;
        connection.heard_ = listened_;
        if (--connection.allowance_ < 0) {
            engine::logInfo("a game that asked too much was disconnected");
            return sockets_.close(id);
        }
        inbox_.emplace_back(id, std::move(*packed));
    }
}

// Everything that came in since the last time is stored at once: writing costs more than answering.
void Server::answerAll() {
    if (inbox_.empty() && !aside_.busy()) return;
    try {
        Transaction together(world_.database);
        while (auto done = aside_.next()) {
            const auto asker = connections_.find(done->first);
            if (asker == connections_.end()) continue;
            asker->second.waits_for_aside_ = false;
            attempt("the work beside the server", [&] { done->second(asker->second); });
        }
        for (const auto& [from, packed] : inbox_) answer(connections_.at(from), packed);
        together.commit();
    } catch (const DatabaseError& error) {
        // Nobody must believe what isn't stored. The games connect again and ask how things stand.
        engine::logError(std::string("the hospitals can't be stored: ") + error.what());
        world_.outbox_.clear();
        for (const auto& [id, connection] : connections_) sockets_.close(id);
    }
    inbox_.clear();
}

void Server::answer(Connection& connection, const std::string& packed) {
    if (connection.refused_) return;
    const auto request = requests_.decode(packed);
    connection.refused_ = !request;
    if (!request) return sockets_.close(connection.id);
    const std::string& name = request->message->name;
    const auto found = handlers_.find(request->message->tag);
    if (found == handlers_.end()) {
        if (unanswered_.insert(request->message->tag).second) engine::logInfo("nobody answers " + name);
        return;
    }
    attempt(name, [&] {
        const auto& handle = found->second->handle;
        if (const auto* open = std::get_if<void (*)(Connection&, const Value&)>(&handle)) {
            (*open)(connection, request->fields);
        } else if (const PlayerId id = connection.player()) {
            Player player(world_, id);
            std::get<void (*)(Player&, const Value&)>(handle)(player, request->fields);
        }
    });
}

void Server::attempt(const std::string& what, const std::function<void()>& work) {
    const std::size_t before = world_.outbox_.size();
    try {
        Transaction own(world_.database);
        work();
        own.commit();
    } catch (const std::exception& error) {
        engine::logError(what + " failed: " + error.what());
        world_.outbox_.resize(before);
    }
}

void Server::deliver() {
    for (const auto& [to, frame] : world_.outbox_) {
        if (to == World::everybody) {
            for (const auto& [player, connection] : world_.online) sockets_.send(connection, frame);
        } else if (frame.empty()) {
            sockets_.close(to);
        } else {
            sockets_.send(to, frame);
        }
    }
    world_.outbox_.clear();
}

void Server::clear() {
    for (const ConnectionId id : gone_) {
        const auto found = connections_.find(id);
        if (const PlayerId player = found->second.player()) world_.online.erase(player);
        if (--addresses_[found->second.address_] == 0) addresses_.erase(found->second.address_);
        connections_.erase(found);
    }
    gone_.clear();
    if (listened_ < next_look_) return;
    next_look_ = listened_ + 1;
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
