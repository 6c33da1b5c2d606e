#pragma once

#include <string>

#include "engine/node.h"
#include "engine/registration.h"
#include "engine/widgets/veil.h"
#include "framework/value.h"

namespace engine {
class TextField;
}

// The form in which players prove who they are, by their name and the number of their identity card. Both are
// sent to the web service and kept nowhere. It covers the screen and can't be closed.
class IdentityForm : public engine::Veil {
 public:
    IdentityForm();

    void commit();

 private:
    void answered(const Value& answer);

    engine::TextField *name_, *number_;
    engine::Registration asking_;
};
