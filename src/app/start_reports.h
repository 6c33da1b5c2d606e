#pragma once

#include <string>
#include <string_view>

#include "engine/registration.h"

// Tells the web service what goes wrong before there is an application that could (diagnostics.h). Nobody
// waits for an answer.
class StartReports {
 public:
    // From now on every line that is logged as an error is sent.
    explicit StartReports(std::string web);
    // The application does it from here; what is on its way still arrives.
    void stop() { listening_.end(); }

 private:
    void report(std::string_view error);

    const std::string web_;
    engine::Registration listening_;
    int reports_ = 0;
};
