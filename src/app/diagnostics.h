#pragma once

#include <optional>
#include <set>
#include <string>

#include "engine/registration.h"

// Tells the web service what goes wrong on players' devices. Every line that is logged as an error is
// reported by itself. Nobody waits for an answer, and a report that doesn't get through is forgotten.
class Diagnostics {
 public:
    // Without the address of a web service, nothing is sent.
    void start(const std::string& web);

 private:
    // Each error is reported once a run, however often it happens.
    void reportError(const std::string& text);
    void logOfDevice(std::string line);
    void report(const std::string& record);
    void send(const std::string& path, std::optional<std::string> form = {});

    std::string web_;
    std::set<std::string> reported_;  // digests
    engine::Registration errors_, device_log_;
};
