#include "server/feature.h"

#include <algorithm>
#include <utility>

namespace server {
namespace {

std::vector<const Feature*>& registry() {
    static std::vector<const Feature*> features;
    return features;
}

}  // namespace

Feature::Feature(Parts parts) : parts(std::move(parts)) {
    registry().push_back(this);
}

std::vector<const Feature*> allFeatures() {
    auto features = registry();
    std::ranges::sort(features, {}, [](const Feature* feature) { return feature->parts.name; });
    return features;
}

}  // namespace server
