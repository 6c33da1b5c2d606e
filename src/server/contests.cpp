#include "server/contests.h"

#include "framework/pending.h"

namespace server {

Contest contestOf(const Player&) {
    pending("server::contestOf");
    return {};
}

}  // namespace server
