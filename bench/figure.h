#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <fstream>
#include <string>
#include <string_view>
#include <vector>

#include "engine/log.h"
#include "engine/registration.h"

// What a benchmark says: one line for each figure, beside its mark, in the same form everywhere. Whoever
// measures returns verdict() from main.
//
// A figure says something only while all goes as its words have it. So whatever the game complains of
// meanwhile is a fault too, and so is a benchmark without any figure.
struct Findings {
    int figures = 0, missed = 0, faults = 0;
    // For a test, which has no time for the rest.
    bool ends_at_a_fault = false;
    // What the game is meant to complain of just now.
    std::vector<std::string_view> expected;
};

inline Findings& findings() {
    static Findings all;
    return all;
}

inline void fault(std::string_view what) {
    constexpr int most_told = 10;
    if (++findings().faults <= most_told)
        std::printf("FAULT: %.*s\n", static_cast<int>(what.size()), what.data());
    std::fflush(stdout);
    if (findings().ends_at_a_fault) std::_Exit(1);
}

// What a figure takes for granted.
inline void require(bool holds, std::string_view what) {
    if (!holds) fault(what);
}

inline const engine::Registration complaints =
    engine::logLines().listen([](engine::LogLevel level, std::string_view line) {
        const bool is_expected = std::ranges::any_of(
            findings().expected, [&](std::string_view expected) { return line.find(expected) != line.npos; });
        if (level == engine::LogLevel::error && !is_expected) fault(line);
    });

// A mark of 0 is none.
inline void figure(const char* what, double measured, const char* unit, double mark = 0) {
    char limit[40] = "";
    if (mark > 0) std::snprintf(limit, sizeof limit, "< %g %s", mark, unit);
    const bool missed = mark > 0 && !(measured < mark);
    ++findings().figures;
    findings().missed += missed;
    std::printf("%-58s %9.4g %-3s %12s%s\n", what, measured, unit, limit, missed ? "  MISSED" : "");
    std::fflush(stdout);
}

inline int verdict() {
    require(findings().figures > 0, "nothing was measured");
    return findings().missed + findings().faults > 0;
}

using Stopwatch = std::chrono::steady_clock;

inline double milliseconds(Stopwatch::time_point since) {
    return std::chrono::duration<double, std::milli>(Stopwatch::now() - since).count();
}

// What the processor did for this process alone: waiting for the disk takes none of it.
inline double processorSeconds() {
    return static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
}

// Of a process: "VmRSS:" is what it holds now, "VmHWM:" the most it ever held.
inline double megabytes(const std::string& kind, const std::string& process = "self") {
    std::ifstream status("/proc/" + process + "/status");
    for (std::string word; status >> word;) {
        double kilobytes = 0;
        if (word == kind && status >> kilobytes) return kilobytes / 1024;
    }
    return 0;
}

// Milliseconds a call, the best of several rounds: what else runs on the machine only ever adds to it.
template <class Work>
double bestOf(int rounds, int calls, Work work) {
    double best = 1e9;
    for (int round = 0; round < rounds; ++round) {
        const auto start = Stopwatch::now();
        for (int call = 0; call < calls; ++call) work();
        best = std::min(best, milliseconds(start) / calls);
    }
    return best;
}
