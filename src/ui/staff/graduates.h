#pragma once

#include <set>
#include <string>

#include "engine/registration.h"
#include "framework/session.h"

// Somebody whose course is over works again only once the player has seen what it has brought: so they say
// so.
class Graduates final : public SessionModule<Graduates> {
 public:
    Graduates();

 private:
    void look();

    std::set<std::string> told_;
    engine::Registration looking_;
};
