#pragma once

#include <cstdint>
#include <filesystem>
#include <future>
#include <string>
#include <string_view>

#include "engine/entries.h"

namespace engine {

// What the game remembers on this device from one start to the next: settings, and small things seen or
// chosen. Secrets belong into secrets.h.
class Store {
 public:
    // Without a file, it remembers until the program ends.
    explicit Store(std::filesystem::path file = {});
    ~Store() { flush(); }
    Store(const Store&) = delete;
    Store& operator=(const Store&) = delete;

    // What is not there, or doesn't read as that kind, gives the fallback.
    std::string text(const std::string& key, std::string_view fallback = {}) const;
    std::int64_t integer(const std::string& key, std::int64_t fallback = 0) const;
    bool boolean(const std::string& key, bool fallback = false) const;
    bool has(const std::string& key) const { return values_.contains(key); }

    void setText(const std::string& key, std::string_view value);
    void setInteger(const std::string& key, std::int64_t value);
    void setBoolean(const std::string& key, bool value);
    void remove(const std::string& key);

    // Brings every change to the disk; what was flushed survives a crash at any moment.
    bool flush();
    // The same for what is kept again and again while somebody plays: a busy disk can take seconds, and the
    // game doesn't stand still for it.
    void flushBeside();

 private:
    void load();
    const std::string* find(const std::string& key) const;

    std::filesystem::path file_;
    Entries values_;
    bool changed_ = false;
    // Beside the game: whether it has come to the disk.
    std::future<bool> writing_;
};

}  // namespace engine
