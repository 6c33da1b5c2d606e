#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/fetch.h"
#include "engine/registration.h"
#include "net/interfaces.h"
#include "net/interfaces/login_data.h"

class Value;

// Which game servers there are, which hospitals the account has on them, and the one that is chosen. It works
// for the login scene, and lives as long as the game: a hospital that has loaded is noted here for the next
// start.
class LoginData : public interfaces::LoginData {
 public:
    using ServerEntry = interfaces::ServerEntry;
    using ServerRecord = interfaces::ServerRecord;
    using Records = std::map<std::string, ServerRecord>;

    LoginData() : registration_(Services::registerInterface<interfaces::LoginData>(*this)) {}

    // After every login: looks for a server, and tells the login scene which one it is.
    void begin() override;
    void clean() override;

    std::map<std::string, ServerEntry> getServerList() override { return servers_; }
    std::optional<ServerEntry> getServerSelected() override { return selected_; }
    // The newest one where the device's country has none of its own.
    std::optional<ServerEntry> getServerByCountryCode() override;
    std::optional<ServerEntry> getServerLatest() override { return latest_; }
    void setServerSelected(const ServerEntry& server) override;

    Records getRecordList() override { return records_; }
    void updateRecordList(const ServerRecord& record) override;
    void submitRecord(const ServerRecord& record, const std::string& key) override;

 private:
    bool parse(const std::string& json, bool is_new);
    bool isInReview(const Value& list) const;
    void takeServers(const Value& groups);

    void requestRecords();
    bool takeRecords(const std::string& json);
    void loadStoredRecords();
    bool selectPlayed();
    void suggestServer();

    std::map<std::string, ServerEntry> servers_;
    // By country: the newest server that is meant for it.
    std::map<std::string, std::optional<ServerEntry>> of_country_;
    std::optional<ServerEntry> latest_, selected_;
    Records records_;

    Fetch list_;
    engine::Registration asking_for_records_;
    engine::Registration registration_;
};
