/*
 * Sends each line to standard error and then to the listeners of logLines(); what they log
 * meanwhile reaches standard error only.
 */
#include "framework/log.h"

#include <iostream>

namespace {

void write(LogLevel level, std::string_view line) {
    std::cerr << (level == LogLevel::error ? "error: " : "") << line << '\n';
    static bool telling = false;
    if (telling) return;
    // Its destructor clears the flag even when a listener throws, so later lines are still passed
    // on.
    struct Telling {
        Telling() { telling = true; }
        ~Telling() { telling = false; }
    } until_told;
    logLines()(level, line);
}

}  // namespace

engine::Signal<LogLevel, std::string_view>& logLines() {
    static engine::Signal<LogLevel, std::string_view> lines;
    return lines;
}

void logInfo(std::string_view line) {
    write(LogLevel::info, line);
}
void logError(std::string_view line) {
    write(LogLevel::error, line);
}
