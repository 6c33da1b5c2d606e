#include "server/server.h"

#include <algorithm>
#include <cerrno>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <system_error>
#include <utility>

#include "engine/log.h"
#include "server/all_or_nothing.h"
#include "server/reports.h"

namespace server {
namespace {

// What is answered together is stored at once. Beyond that, little is saved.
constexpr std::size_t answers_at_once = 200;

// Tables travel as texts, and whoever answers reads them before anything else. No honest one is nearly as
// long (a whole hospital's staff, say), and neither is a word, in a table or alone.
bool isEndless(std::string_view text) {
    constexpr std::size_t most_words = 2000, longest_word = 4000;
    for (std::size_t words = 0; words <= most_words; ++words) {
        const std::size_t end = std::min(text.find_first_of("{,;"), text.size());
        if (end > longest_word) return true;
        if (end == text.size()) return false;
        text.remove_prefix(end + 1);
    }
    return true;
}

// The own one of these players comes first: it goes along when they move to another machine.
std::filesystem::path almanacOf(const Settings& settings) {
    const auto own = settings.data / "almanac.txt";
    return !settings.data.empty() && std::filesystem::exists(own) ? own : settings.almanac;
}

void prepareTables(Database& database) {
    database.prepare("server", {"CREATE TABLE lived (until INTEGER NOT NULL)"});
    for (const Feature* feature : allFeatures()) database.prepare(feature->parts.name, feature->parts.tables);
}

// A new server has the tables of today at once: all the steps that led to them take much longer.
void beginWithTables(Database& database) {
    static std::mutex one_after_the_other;
    const std::lock_guard lock(one_after_the_other);
    static Database finished;
    prepareTables(finished);
    database.copy(finished);
}

}  // namespace

Server::Server(const Protocol& protocol, Settings settings)
    : requests_(protocol.c2s),
      settings_(std::move(settings)),
      world_(protocol.s2c, Database::fileIn(settings_.data, "hospitals.db"), settings_.damaged,
             settings_.seed, settings_.ground),
      occasions_(world_, almanacOf(settings_)),
      connections_(world_, aside_, settings_.most_connections, settings_.from) {
    world_.app_version = settings_.app_version;
    world_.kept_hospitals = settings_.kept_hospitals;
    world_.neighbours = settings_.neighbours;
    world_.first_level = settings_.first_level;
    if (world_.database.isNew()) beginWithTables(world_.database);
    prepareTables(world_.database);
    world_.database.expectNoOtherFeature();
    for (const Feature* feature : allFeatures()) take(*feature);
    lived_until_ = world_.database.first<std::int64_t>("SELECT until FROM lived").value_or(0);
    if (!connections_.listen(settings_.port, settings_.address))
        throw std::system_error(errno, std::system_category(),
                                "nobody can reach port " + std::to_string(settings_.port));
}

Server::~Server() {
    try {
        remember();
    } catch (const DatabaseError& error) {
        engine::logError(error.what());
    }
}

void Server::take(const Feature& feature) {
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
    const bool has_looked = occasions_.look();
    // Nobody gets the presents of a day again after a start with a clock that was put back.
    const bool is_new_day = world_.now / seconds_a_day != lived_until_ / seconds_a_day;
    if (has_looked || is_new_day) world_.attempt("remembering the time", [this] { remember(); });
    connections_.hear(passed);
    answerAll();
    tellWhoIsThere();
    deliver();
    connections_.tidy();
}

void Server::wait(double seconds) const {
    if (aside_.busy()) seconds = std::min(seconds, 0.005);
    connections_.wait(seconds);
}

void Server::setOpen(bool open, const Value& notice) {
    const bool was_open = connections_.isOpen();
    connections_.setOpen(open, notice["content"]);
    if (open != was_open)
        engine::logInfo(open ? "the server is open again" : "the server is closed for maintenance");
}

void Server::answerAll() {
    if (!connections_.areAsking() && !aside_.busy()) return;
    std::vector<Task> begun;
    try {
        answerSome(begun);
        if (!begun.empty()) stores_ = true;
    } catch (const DatabaseError& error) {
        world_.complain(std::string("what was asked together can't be stored: ") + error.what());
        // Some may have been pushed out by a login, and will never hear of it.
        connections_.turnAwayReplaced();
        for (const Task& task : begun) answerAlone(task);
    }
    connections_.endTurns();
}

// So much that nobody waits long for the end of it. What is answered together is stored at once: writing
// costs more than answering.
void Server::answerSome(std::vector<Task>& begun) {
    std::optional<AllOrNothing> together;
    const auto answerNext = [&](Task task) {
        begun.push_back(std::move(task));
        if (!together) together.emplace(world_);
        answer(begun.back());
        if (!together->isOpen()) throw DatabaseError("a request has ended what it was stored with");
    };
    while (auto done = aside_.next()) {
        if (Connection* const asker = connections_.backFromAside(done->first))
            answerNext({asker, {}, std::move(done->second)});
    }
    connections_.takeTurns(answers_at_once, settings_.longest_round,
                           [&](Connection& asker, std::string packed) {
                               answerNext({&asker, std::move(packed), {}});
                           });
    if (together) together->commit();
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
        connections_.turnAway(*task.asker, error.what());
    }
    deliver();
}

void Server::answer(const Task& task) {
    Connection& connection = *task.asker;
    if (connection.isTurnedAway()) return;
    if (!task.then) return answer(connection, task.packed);
    // The server may have closed while a password was checked.
    if (!connections_.isOpen()) return connections_.greet(connection);
    world_.attempt("the work beside the server", [&] { task.then(connection); });
}

void Server::answer(Connection& connection, const std::string& packed) {
    ++answered_;
    std::string fault;
    const auto request = requests_.decode(packed, [&fault](std::string_view reason) { fault = reason; });
    if (!request) {
        // Who plays an older game plays on: what only that one asks for stays unanswered.
        if (!requests_.isForeign(packed)) connections_.turnAway(connection, fault);
        return;
    }
    for (const auto& [field, value] : request->fields) {
        if (isEndless(value.bytes()))
            return connections_.turnAway(connection, request->message->name + " came with an endless text");
    }
    const PlayerId id = connection.player();
    const std::int64_t done = id ? world_.hear(id, *request) : world_.now;
    const std::string& name = request->message->name;
    const auto found = handlers_.find(request->message->tag);
    if (found == handlers_.end()) {
        if (unanswered_.insert(request->message->tag).second) engine::logInfo("nobody answers " + name);
        return;
    }
    world_.attempt(name, [&] {
        const auto& handle = found->second->handle;
        if (const auto* open = std::get_if<void (*)(Connection&, const Value&)>(&handle)) {
            // Whoever comes in spite of what they read is told again, also whoever is here as somebody else.
            if (!connections_.isOpen() && name != "heartbeat") return connections_.greet(connection);
            (*open)(connection, request->fields);
        } else if (id) {
            Player player(world_, id, world_.now, done);
            if (!isNew(player, request->fields)) return;
            world_.agreed = {request->heading.money, request->heading.gems};
            world_.refused.reset();
            std::get<void (*)(Player&, const Value&)>(handle)(player, request->fields);
            // Nobody has asked for what a game reports by itself.
            if (world_.refused && !request->fields["report"].exists())
                player.send("refused", {{"why", static_cast<int>(*world_.refused)}});
        }
    });
    world_.agreed.reset();
}

// After the answers: whoever has come knows by then that they are in.
void Server::tellWhoIsThere() {
    const auto moves = std::exchange(world_.moves_, {});
    if (moves.empty()) return;
    world_.attempt("telling who is there", [&] {
        for (const auto& [player, came, when] : moves) {
            // Where a newcomer's login couldn't be stored, there is nobody to speak of.
            if (!Player(world_, player).find(player)) continue;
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
            for (const auto& [player, game] : world_.online) connections_.send(game.connection, frame);
        } else if (frame.empty()) {
            connections_.close(to);
        } else {
            connections_.send(to, frame);
        }
    }
    world_.outbox_.clear();
}

void Server::remember() {
    if (world_.now <= lived_until_) return;
    lived_until_ = world_.now;
    world_.database.run("INSERT OR REPLACE INTO lived (rowid, until) VALUES (1, ?)", lived_until_);
}

}  // namespace server
