#include "engine/log.h"

#include <iostream>
#include <mutex>

namespace engine {
namespace {

void write(LogLevel level, std::string_view line) {
    static std::recursive_mutex oneAtATime;
    const std::lock_guard lock(oneAtATime);
    std::cerr << (level == LogLevel::error ? "error: " : "") << line << '\n';
    static bool telling = false;
    if (telling) return;
    struct Telling {
        Telling() { telling = true; }
        ~Telling() { telling = false; }
    } untilTold;
    logLines()(level, line);
}

}  // namespace

Signal<LogLevel, std::string_view>& logLines() {
    static Signal<LogLevel, std::string_view> lines;
    return lines;
}

void logInfo(std::string_view line) {
    write(LogLevel::info, line);
}

void logError(std::string_view line) {
    write(LogLevel::error, line);
}

}  // namespace engine
