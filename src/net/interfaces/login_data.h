#pragma once

#include <map>
#include <optional>
#include <string>

#include "net/interfaces/server_entry.h"

namespace interfaces {

// The game servers to choose from, and the hospitals that the account has on them.
class LoginData {
 public:
    virtual void begin() = 0;
    virtual void clean() = 0;
    // By their addresses.
    virtual std::map<std::string, ServerEntry> getServerList() = 0;
    virtual std::optional<ServerEntry> getServerSelected() = 0;
    virtual std::optional<ServerEntry> getServerByCountryCode() = 0;
    virtual std::optional<ServerEntry> getServerLatest() = 0;
    virtual void setServerSelected(const ServerEntry& server) = 0;
    // By the addresses of the servers, and under "last" the one played last.
    virtual std::map<std::string, ServerRecord> getRecordList() = 0;
    virtual void updateRecordList(const ServerRecord& record) = 0;
    virtual void submitRecord(const ServerRecord& record, const std::string& key) = 0;

 protected:
    ~LoginData() = default;
};

}  // namespace interfaces
