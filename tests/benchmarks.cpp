// All benchmarks in one program, for the tests: what nobody compiles and starts soon doesn't work any more.
//
//     build/test/tests/benchmarks NAME [WORDS]     runs one as bench/ describes it
//     build/test/tests/benchmarks --begin NAME     only for a moment, whatever it measures
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <map>
#include <string>
#include <thread>

#include "figure.h"

#define BENCHMARK(name) int bench_##name(int count, char** words);
BENCHMARKS
#undef BENCHMARK

namespace {

using Program = int (*)(int, char**);
#define BENCHMARK(name) {#name, bench_##name},
const std::map<std::string, Program> programs = {BENCHMARKS};
#undef BENCHMARK

double processorSecondsOf(pid_t process) {
    clockid_t clock{};
    timespec used{};
    ::clock_getcpuclockid(process, &clock);
    ::clock_gettime(clock, &used);
    return static_cast<double>(used.tv_sec) + static_cast<double>(used.tv_nsec) / 1e9;
}

// In a process of its own, until that has had the processor for a moment, or has waited for long.
int begin(Program program, char** words) {
    constexpr double moment = 3;
    constexpr auto long_wait = std::chrono::seconds(30);
    std::string folder = std::filesystem::temp_directory_path() / "benchmark-XXXXXX";
    if (!::mkdtemp(folder.data())) return 1;
    ::setenv("TMPDIR", folder.c_str(), 1);
    const pid_t process = ::fork();
    if (process == 0) {
        ::setpgid(0, 0);
        findings().ends_at_a_fault = true;
        program(1, words);
        ::_exit(0);
    }
    const auto start = std::chrono::steady_clock::now();
    int status = 0;
    bool is_over = false;
    while (!is_over && processorSecondsOf(process) < moment &&
           std::chrono::steady_clock::now() - start < long_wait) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        is_over = ::waitpid(process, &status, WNOHANG) == process;
    }
    ::kill(-process, SIGKILL);
    if (!is_over) ::waitpid(process, nullptr, 0);
    std::error_code stays;
    std::filesystem::remove_all(folder, stays);
    return status ? 1 : 0;
}

}  // namespace

int main(int count, char** words) {
    std::filesystem::current_path(GAME_BUILD);
    const bool begins = count > 1 && std::string(words[1]) == "--begin";
    const int place = begins ? 2 : 1;
    const auto found = programs.find(count > place ? words[place] : "");
    if (found == programs.end()) {
        for (const auto& [name, program] : programs) std::puts(name.c_str());
        return 2;
    }
    return begins ? begin(found->second, words + place) : found->second(count - place, words + place);
}
