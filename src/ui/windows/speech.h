#pragma once

#include <functional>
#include <string>

#include "engine/node.h"
#include "hospital/slots.h"

// What somebody in the hospital says: a bubble that goes along with them until `goes_on` says no, behind
// every window. They take a breath first, for so many seconds.
engine::Node* sayOver(hospital::Id who, const std::string& words, std::function<bool(double age)> goes_on,
                      double breath = 0);
