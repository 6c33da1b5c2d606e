/*
 * Finds ids by text and texts by id in two maps that are written and emptied together.
 */
#include "app/life/names.h"

#include <utility>

const std::string& Names::textOf(hospital::Id id) const {
    static const std::string nobody;
    const auto found = texts_.find(id);
    return found == texts_.end() ? nobody : found->second;
}

hospital::Id Names::idOf(const std::string& text) const {
    const auto found = ids_.find(text);
    return found == ids_.end() ? hospital::Id{} : found->second;
}

void Names::name(hospital::Id id, std::string text) {
    // The text is copied here first, because the next line moves it away.
    ids_[text] = id;
    texts_[id] = std::move(text);
}

void Names::forget(hospital::Id id) {
    const auto text = texts_.extract(id);
    // Somebody new may have the name by now.
    if (text && idOf(text.mapped()) == id) ids_.erase(text.mapped());
}

void Names::clear() {
    ids_.clear();
    texts_.clear();
}
