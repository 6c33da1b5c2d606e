#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <string>

// An evening on which several games play on one server, each in a process of its own. All of them read this
// clock, which goes faster than a real one.
struct Together {
    std::filesystem::path folder;
    std::uint16_t port = 0;
    int games = 0;
    double speed = 1, seconds = 0;
    std::int64_t begins = 0;
    std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();

    // In seconds of the evening.
    double now() const {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() * speed;
    }
    double date() const { return static_cast<double>(begins) + now(); }

    // How far everybody is, which all can see.
    static constexpr const char *plays = "plays", *has_played = "has played", *sleeps = "sleeps",
                                *has_told = "has told";
    void reach(int game, const char* point) const {
        std::filesystem::create_directories(folderOf(game) / point);
    }
    bool allHaveReached(const char* point) const {
        for (int game = 0; game < games; ++game) {
            if (!std::filesystem::exists(folderOf(game) / point)) return false;
        }
        return true;
    }
    void callToBed() const { std::filesystem::create_directories(folder / "bedtime"); }
    bool isBedtime() const { return std::filesystem::exists(folder / "bedtime"); }
    // In real seconds, for somebody who is slow.
    static constexpr double patience = 300;

    std::filesystem::path folderOf(int game) const { return folder / ("game" + std::to_string(game)); }
};
