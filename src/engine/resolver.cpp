/*
 * Looks up host names on detached threads and hands over the answers on whichever thread calls
 * update(). resolve() files a question under a new id and starts its thread; update() polls the
 * futures and calls back for those that are ready. Registrations hold the questions only weakly,
 * so one may end after the resolver is gone.
 */
#include "engine/resolver.h"

#include <netdb.h>
#include <sys/socket.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <future>
#include <map>
#include <thread>
#include <utility>

namespace engine {

struct Resolver::Questions {
    struct Question {
        std::future<Addresses> answer;
        std::function<void(const Addresses&)> done;
    };

    std::function<Addresses(const std::string&)> lookUp;
    std::map<std::uint64_t, Question> all;
    std::uint64_t nextId = 1;
};

Resolver::Resolver(std::function<Addresses(const std::string&)> lookUp)
    : questions_(std::make_shared<Questions>()) {
    questions_->lookUp = std::move(lookUp);
}
Resolver::~Resolver() = default;

Registration Resolver::resolve(const std::string& host, std::function<void(const Addresses&)> done) {
    // The system answers when it likes and can't be interrupted: a thread waits for it, and nobody for the
    // thread.
    std::packaged_task<Addresses()> task([lookUp = questions_->lookUp, host] { return lookUp(host); });
    const auto id = questions_->nextId++;
    // The future has to be taken before the task moves into its thread. Dropping it later doesn't
    // block, so a question can be erased while its thread still waits.
    questions_->all.emplace(id, Questions::Question{task.get_future(), std::move(done)});
    std::thread(std::move(task)).detach();
    return Registration([questions = std::weak_ptr(questions_), id] {
        if (const auto open = questions.lock()) open->all.erase(id);
    });
}

void Resolver::update() {
    // An answer may end other questions, or this object.
    const auto questions = questions_;
    // The ids are gathered first, since a callback may erase entries and upset a walk over the
    // map.
    std::vector<std::uint64_t> answered;
    for (const auto& [id, question] : questions->all) {
        if (question.answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            answered.push_back(id);
    }
    for (const auto id : answered) {
        // Taken out before the call, so that a callback can end its own registration without
        // destroying itself. The handle is empty if an earlier callback ended this question.
        auto question = questions->all.extract(id);
        if (question) question.mapped().done(question.mapped().answer.get());
    }
}

bool Resolver::busy() const {
    return !questions_->all.empty();
}

Resolver::Addresses Resolver::systemAddresses(const std::string& host) {
    // A bare system has no file that names it.
    if (host == "localhost") return {"127.0.0.1", "::1"};
    // Both address families are welcome; one socket type keeps each address from coming back once
    // per type.
    addrinfo wanted{};
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* first = nullptr;
    if (::getaddrinfo(host.c_str(), nullptr, &wanted, &first) != 0) return {};
    Addresses addresses;
    for (auto next = first; next; next = next->ai_next) {
        std::array<char, NI_MAXHOST> text{};
        const int failed = ::getnameinfo(next->ai_addr, next->ai_addrlen, text.data(), text.size(), nullptr,
                                         0, NI_NUMERICHOST);
        if (!failed && !std::count(addresses.begin(), addresses.end(), text.data())) {
            addresses.emplace_back(text.data());
        }
    }
    ::freeaddrinfo(first);
    return addresses;
}

}  // namespace engine
