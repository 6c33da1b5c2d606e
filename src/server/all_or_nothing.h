#pragma once

#include <cstddef>

#include "server/database.h"
#include "server/world.h"

namespace server {

// What belongs together, in this scope: unless it is committed, none of it is stored, and no game hears of
// it.
class AllOrNothing {
 public:
    explicit AllOrNothing(World& world) : world_(world), sent_(world.sent()), stored_(world.database) {}
    ~AllOrNothing() {
        if (!committed_) world_.takeBack(sent_);
    }
    AllOrNothing(const AllOrNothing&) = delete;
    AllOrNothing& operator=(const AllOrNothing&) = delete;

    bool isOpen() const { return stored_.isOpen(); }
    void commit() {
        stored_.commit();
        committed_ = true;
    }

 private:
    World& world_;
    const std::size_t sent_;
    Transaction stored_;
    bool committed_ = false;
};

}  // namespace server
