#pragma once

#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string>

// What the player, or a test, says on the command line.
struct Options {
    bool help = false;
    bool headless = false;
    bool fullScreen = false;
    int width = 960, height = 640;
    double seconds = 0;
    double speed = 1;
    std::uint64_t seed = 0;
    // When the game begins, in seconds since 1970; 0 for now.
    std::int64_t date = 0;
    std::string picture, script, layout, widget;
    std::filesystem::path data;
    // By another game.
    bool data_in_use = false;
    std::string platform = "android", channel = "demo";
    // Empty for the one that the player chose last.
    std::string language;
    // The game server to play on; empty for the one inside the game.
    std::string server;
    // Where updates, notices and the list of servers come from; empty for the game itself.
    std::string web;

    // How many hospitals the game server leads itself, so that nobody is alone on it.
    int neighbours = 60;
    // The level of the hospital in which a new player begins: a script may ask for a grown one.
    int hospital = 1;

    // Only the game server, without a game.
    bool serverOnly = false;
    int port = 52718;
    // The one of this machine's addresses at which it is reached; "*" for all of them.
    std::string address = "*";
    // Nor that: only a letter to all of its players.
    std::string letter;
};

// Throws BadOption with a sentence for the player.
struct BadOption : std::runtime_error {
    using std::runtime_error::runtime_error;
};
Options readOptions(int count, const char* const* words);
std::string optionsHelp();
