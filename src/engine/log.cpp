#include "engine/log.h"

#include "engine/log_times.h"

#include <cstdlib>
#include <ctime>
#include <iostream>
#include <mutex>
#include <string>
#include <thread>

namespace engine {
namespace {

bool times_told = false;

// Whoever listens belongs to the game, which goes on meanwhile: another thread is only written down.
const std::thread::id games_own = std::this_thread::get_id();

std::string now() {
    const std::time_t seconds = std::time(nullptr);
    std::tm local{};
    ::localtime_r(&seconds, &local);
    char text[32];
    return {text, std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S ", &local)};
}

void write(LogLevel level, std::string_view line) {
    static std::recursive_mutex oneAtATime;
    const std::lock_guard lock(oneAtATime);
    // A line that a full disk has swallowed doesn't silence those that follow.
    std::cerr.clear();
    if (times_told) std::cerr << now();
    std::cerr << (level == LogLevel::error ? "error: " : "") << line << '\n';
    static bool telling = false;
    if (telling || std::this_thread::get_id() != games_own) return;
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

void tellTimes() {
    times_told = !std::getenv("JOURNAL_STREAM");
}

void logInfo(std::string_view line) {
    write(LogLevel::info, line);
}

void logError(std::string_view line) {
    write(LogLevel::error, line);
}

}  // namespace engine
