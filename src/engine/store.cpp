/*
 * Keeps settings as text by key, in memory, and writes the whole set to one file. Numbers and
 * booleans pass through setText and are parsed again when they are asked for. Whatever alters a
 * value sets changed_, and a flush with nothing changed writes nothing. flush writes on the
 * calling thread, flushBeside on another, and writing_ holds the result of the latter until flush
 * collects it.
 */
#include "engine/store.h"

#include <charconv>
#include <chrono>
#include <system_error>
#include <utility>

#include "engine/entries.h"
#include "engine/files.h"

namespace engine {
namespace fs = std::filesystem;
namespace {

template <class Number>
Number parsed(const std::string* text, Number fallback) {
    if (!text) return fallback;
    Number number{};
    const auto end = text->data() + text->size();
    const auto result = std::from_chars(text->data(), end, number);
    // The number must fill the whole text: "12" gives 12, but "12px", an empty text or a number
    // too large for the type gives the fallback.
    return result.ec == std::errc() && result.ptr == end ? number : fallback;
}

template <class Number>
std::string written(Number number) {
    char buffer[64];
    return {buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr};
}

bool writeStore(const fs::path& file, const std::string& entries) {
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    return writeFile(file, entries);
}

}  // namespace

Store::Store(fs::path file) : file_(std::move(file)) {
    std::error_code error;
    if (!file_.empty() && fs::exists(file_, error)) load();
}

void Store::load() {
    bool whole = false;
    values_ = readEntries(readFile(file_).value_or(""), whole);
    if (whole) return;
    // What could be read stays in values_, and changed_ makes the next flush write it even if
    // nobody sets anything.
    keepAside(file_, std::to_string(values_.size()) + " settings could still be read");
    changed_ = true;
}

const std::string* Store::find(const std::string& key) const {
    const auto found = values_.find(key);
    return found == values_.end() ? nullptr : &found->second;
}

std::string Store::text(const std::string& key, std::string_view fallback) const {
    const auto value = find(key);
    return value ? *value : std::string(fallback);
}

std::int64_t Store::integer(const std::string& key, std::int64_t fallback) const {
    return parsed(find(key), fallback);
}

bool Store::boolean(const std::string& key, bool fallback) const {
    const auto value = find(key);
    if (value && *value == "true") return true;
    if (value && *value == "false") return false;
    return fallback;
}

void Store::setText(const std::string& key, std::string_view value) {
    auto [entry, fresh] = values_.try_emplace(key, value);
    // Setting the value that is already there costs no write. A new key counts as a change even
    // when its value is empty.
    if (!fresh && entry->second == value) return;
    entry->second = value;
    changed_ = true;
}

void Store::setInteger(const std::string& key, std::int64_t value) {
    setText(key, written(value));
}

void Store::setBoolean(const std::string& key, bool value) {
    setText(key, value ? "true" : "false");
}

void Store::remove(const std::string& key) {
    if (values_.erase(key)) changed_ = true;
}

bool Store::flush() {
    // Waits for the write beside the game, so that two don't go to the same file at once. If that
    // one failed, its changes are still owed to the disk.
    if (writing_.valid() && !writing_.get()) changed_ = true;
    if (!changed_ || file_.empty()) return true;
    if (!writeStore(file_, writeEntries(values_))) return false;
    changed_ = false;
    return true;
}

void Store::flushBeside() {
    const bool writes =
        writing_.valid() && writing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    // Replacing a future from std::async waits for its thread, so this returns while one still
    // writes; changed_ stays set for a later call.
    if (writes || !changed_ || file_.empty()) return;
    // Cleared before the write starts: a change made meanwhile sets it again and isn't lost. The
    // thread gets its own copy of the path and the written entries, and doesn't touch values_.
    changed_ = false;
    writing_ = std::async(std::launch::async, writeStore, file_, writeEntries(values_));
}

}  // namespace engine
