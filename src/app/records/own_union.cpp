/*
 * Holds the union in a session record that only these two functions reach, so a full reload
 * empties it until it is set again.
 */
#include "app/records/own_union.h"

#include <utility>

#include "app/app.h"
#include "app/records.h"

namespace {

struct Known {
    static constexpr Reset reset = Reset::session;
    std::optional<OwnUnion> own;
};

}  // namespace

std::optional<OwnUnion> ownUnion() {
    return app().record<Known>().own;
}

void setOwnUnion(std::optional<OwnUnion> own) {
    app().record<Known>().own = std::move(own);
}
