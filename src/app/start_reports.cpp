#include "app/start_reports.h"

#include <utility>

#include "engine/engine.h"
#include "engine/http.h"
#include "framework/log.h"

namespace {
// A start in which everything goes wrong says the same many times.
constexpr std::size_t most_reports = 20;
}  // namespace

StartReports::StartReports(std::string web)
    : web_(std::move(web)), listening_(logLines().listen([this](LogLevel level, std::string_view line) {
          if (level == LogLevel::error && sending_.size() < most_reports) putlog(line);
      })) {}

// Nobody has logged in yet.
void StartReports::putlog(std::string_view error) {
    const std::string text = " <pid:nil>: " + std::string(error);
    sending_.push_back(
        engine::http().send({.url = web_ + "/qvberrors.php?err=" + engine::encodeUrl(text)}, nullptr));
}
