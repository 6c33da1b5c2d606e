/*
 * Keeps the list of all features in order of their names: each one enters itself as it is
 * constructed.
 */
#include "server/feature.h"

#include <algorithm>
#include <utility>

namespace server {
namespace {

std::vector<const Feature*>& registry() {
    // Made at first use, so it is there for features constructed before main().
    static std::vector<const Feature*> features;
    return features;
}

}  // namespace

Feature::Feature(Parts own) : parts(std::move(own)) {
    const auto name = [](const Feature* feature) { return feature->parts.name; };
    auto& all = registry();
    all.insert(std::ranges::upper_bound(all, parts.name, {}, name), this);
}

const std::vector<const Feature*>& allFeatures() {
    return registry();
}

}  // namespace server
