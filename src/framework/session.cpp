/*
 * Keeps track of the one running session, numbers the module types, and ends the modules in
 * reverse order of making.
 */
#include "framework/session.h"

#include <stdexcept>
#include <string>
#include <utility>

#include "framework/log.h"

namespace {

GameSession* running_session = nullptr;

}  // namespace

GameSession::GameSession() {
    if (running_session) throw std::logic_error("a game session is running already");
    running_session = this;
}

GameSession::~GameSession() {
    ending_ = true;
    while (!owned_.empty()) {
        // Taken off the list first, as a module's destructor may make another one and so grow
        // owned_; the loop then ends that one too.
        auto last = std::move(owned_.back());
        owned_.pop_back();
        last.module.reset();
        // Cleared only after the destructor has run, so a module can still reach itself through
        // getInstance() while it goes.
        modules_[last.place] = nullptr;
    }
    running_session = nullptr;
}

GameSession& GameSession::running() {
    if (!running_session) throw std::logic_error("no game session is running");
    return *running_session;
}

std::size_t GameSession::newPlace() {
    static std::size_t places = 0;
    return places++;
}

void GameSession::noteIfEnding(const std::type_info& module) const {
    if (ending_) logError(std::string("made while the game session ends: ") + module.name());
}
