#pragma once

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <string>

// What a benchmark says: one line for each figure, beside its mark, in the same form everywhere. A mark of 0
// is none. Whoever measures returns missedMarks() from main.
inline int& missedMarks() {
    static int missed = 0;
    return missed;
}

inline void figure(const char* what, double measured, const char* unit, double mark = 0) {
    char limit[40] = "";
    if (mark > 0) std::snprintf(limit, sizeof limit, "< %g %s", mark, unit);
    const bool missed = mark > 0 && measured >= mark;
    missedMarks() += missed;
    std::printf("%-58s %9.4g %-3s %12s%s\n", what, measured, unit, limit, missed ? "  MISSED" : "");
    std::fflush(stdout);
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
