#pragma once

#include <string>

namespace interfaces {

struct ServerEntry {
    std::string ip;
    std::string name;
    std::string location;
};

// The player's hospital on a server.
struct ServerRecord {
    std::string ip;
    int lv = 0;
    std::string name;
};

}  // namespace interfaces
