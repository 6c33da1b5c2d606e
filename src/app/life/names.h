#pragma once

#include <map>
#include <string>

#include "hospital/slots.h"

// By which text the server knows somebody, or a room, of the hospital on show.
class Names {
 public:
    // Empty for whoever has gone.
    const std::string& textOf(hospital::Id id) const;
    // And nobody.
    hospital::Id idOf(const std::string& text) const;

    void name(hospital::Id id, std::string text);
    void forget(hospital::Id id);
    void clear();

 private:
    std::map<std::string, hospital::Id> ids_;
    std::map<hospital::Id, std::string> texts_;
};
