/*
 * Owns the hospital on show, and lends it for changes only while its conditions call it own.
 */
#include "app/life/on_show.h"

#include <utility>

hospital::Hospital* OnShow::own() const {
    return hospital_ && hospital_->conditions.own ? hospital_.get() : nullptr;
}

hospital::Hospital& OnShow::open(std::unique_ptr<hospital::Hospital> hospital) {
    // The old names go first.
    people.clear();
    rooms.clear();
    hospital_ = std::move(hospital);
    return *hospital_;
}

void OnShow::close() {
    hospital_.reset();
}
