#include "app/start_reports.h"

#include <utility>

#include "engine/engine.h"
#include "engine/http.h"
#include "framework/log.h"

namespace {
// A start in which everything goes wrong says the same many times.
constexpr int most_reports = 20;
}  // namespace

StartReports::StartReports(std::string web)
    : web_(std::move(web)), listening_(logLines().listen([this](LogLevel level, std::string_view line) {
          if (level == LogLevel::error && reports_++ < most_reports) report(line);
      })) {}

// Nobody has logged in yet.
void StartReports::report(std::string_view error) {
    const std::string text = " <pid:nil>: " + std::string(error);
    engine::http().tell({.url = web_ + "/qvberrors.php?err=" + engine::encodeUrl(text)});
}
