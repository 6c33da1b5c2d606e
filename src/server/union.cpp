#include "server/union.h"

#include "framework/pending.h"

namespace server {

std::optional<Union> unionOf(const Player&) {
    pending("server::unionOf");
    return std::nullopt;
}

}  // namespace server
