/*
 * Tries up to three ways to one document, where a failure of one leads on to the next. ask() is
 * the step they share: a good answer goes straight to finish(), another to the continuation that
 * came with the request. asking_ holds whatever is under way, be it a request or a lookup, so that
 * ending it stops the chain at that point.
 */
#include "app/fetch.h"

#include <algorithm>
#include <utility>

#include "engine/engine.h"
#include "engine/resolver.h"

using engine::HttpResponse;

namespace {

constexpr double connect_timeout = 20, last_connect_timeout = 10;

std::string hostOf(std::string_view url) {
    url.remove_prefix(std::min(url.find("://") + 3, url.size()));
    return std::string(url.substr(0, url.find_first_of(":/?")));
}

}  // namespace

Fetch::Fetch() : resolver_(engine::resolver()) {}

void Fetch::start(Order order, std::function<void(const HttpResponse&)> done) {
    order_ = std::move(order);
    done_ = std::move(done);
    // Without a first address, or with two equal ones, the same request isn't made twice.
    if (order_.first.empty() || order_.first == order_.second) return askSecond();
    ask({.url = order_.first, .connectTimeout = connect_timeout, .timeout = order_.timeout},
        [this](const HttpResponse&) { askSecond(); });
}

void Fetch::askSecond() {
    ask({.url = order_.second, .connectTimeout = connect_timeout, .timeout = order_.timeout},
        [this](const HttpResponse& failure) {
            // Looking up the host helps only against this error; another one is final.
            if (failure.error != engine::HttpError::hostNotResolved) return finish(failure);
            lookUp(failure);
        });
}

// The failure is captured by value, because it's still the answer to report if the lookup finds
// nothing.
void Fetch::lookUp(const HttpResponse& failure) {
    asking_ = resolver_.resolve(hostOf(order_.second), [this, failure](const auto& addresses) {
        if (addresses.empty()) return finish(failure);
        ask({.url = order_.second,
             .address = addresses.front(),
             .connectTimeout = last_connect_timeout,
             .timeout = order_.last_timeout},
            [this](const HttpResponse& answer) { finish(answer); });
    });
}

void Fetch::ask(engine::HttpRequest request, std::function<void(const HttpResponse&)> otherwise) {
    request.sizeLimit = order_.size_limit;
    if (order_.progress) {
        request.progress = [this](std::uint64_t received, std::uint64_t) { order_.progress(received); };
    }
    asking_ = engine::http().send(std::move(request),
                                  [this, otherwise = std::move(otherwise)](const HttpResponse& response) {
                                      response.ok() ? finish(response) : otherwise(response);
                                  });
}

void Fetch::finish(const HttpResponse& response) {
    // Whoever is told may begin the next one.
    const auto done = std::move(done_);
    done(response);
}
