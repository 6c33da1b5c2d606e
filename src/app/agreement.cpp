/*
 * Holds one agreed price in a session record, from agreeTo until the scheduler's next turn, so
 * that code running within the same tap can read it.
 */
#include "app/agreement.h"

#include <optional>
#include <utility>

#include "app/app.h"
#include "engine/engine.h"
#include "engine/scheduler.h"

namespace {

struct Agreement {
    static constexpr Reset reset = Reset::session;
    std::optional<Price> price;
    engine::Registration ends;
};

}  // namespace

void agreeTo(const Price& price) {
    auto& agreement = app().record<Agreement>();
    agreement.price = price;
    agreement.ends = engine::scheduler().once(0, [] { app().record<Agreement>().price.reset(); });
}

void agreeAnew() {
    app().record<Agreement>().price.reset();
}

bool hasAgreed() {
    return app().record<Agreement>().price.has_value();
}

Price agreedPrice() {
    // Without an agreement this is a default Price; only hasAgreed tells the two apart.
    return app().record<Agreement>().price.value_or(Price());
}

std::function<void()> agreeing(const Price& price, std::function<void()> action) {
    // The agreement starts when the answer comes, as that of the first tap has lapsed by then.
    return [price, action = std::move(action)] {
        agreeTo(price);
        action();
    };
}
