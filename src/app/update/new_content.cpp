#include "app/update/new_content.h"

#include <set>

#include "data/table.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/layout.h"
#include "engine/layout_file.h"
#include "engine/store.h"
#include "framework/log.h"

namespace fs = std::filesystem;

namespace {

// Parts of the content are known by their digests, which name their folders.

// The newest one in use.
constexpr const char* newest = "content_newest";
// The same, while a start is under way: to the login, or from there to the hospital.
constexpr const char* tried = "content_tried";
// Those that starts have lacked since one fell, the last first. The first start that comes to its hospital
// shows which one it was: the one that the start before it still had.
constexpr const char* suspected = "content_suspected";
constexpr const char* left_out = "content_left_out";
// All that are in use, and all that were when a hospital stood last: whatever ends a start after that, it
// isn't them.
constexpr const char *in_use = "content_in_use", *proven = "content_proven";
// The one with which the last start fell, if no hospital has stood since. The power may have failed: it takes
// two.
constexpr const char* fell = "content_fell";

void suspect() {
    auto& store = engine::store();
    const std::string part = store.text(tried);
    if (part.empty() || store.text(in_use) == store.text(proven)) return;
    if (store.text(fell) != part) return store.setText(fell, part);
    logError("the last start never came to its hospital: this one goes without the content " + part);
    store.setText(suspected, part + " " + store.text(suspected));
    store.remove(tried);
}

void judge() {
    auto& store = engine::store();
    const std::string all = store.text(suspected);
    if (all.empty()) return;
    store.setText(left_out, store.text(left_out) + all.substr(0, all.find(' ') + 1));
    store.remove(suspected);
}

std::set<std::string> allLayouts() {
    std::set<std::string> names;
    for (const fs::path& folder : engine::files().searchPaths()) {
        std::error_code error;
        for (const auto& entry : fs::recursive_directory_iterator(folder / "ui", error)) {
            if (entry.path().extension() == ".layout")
                names.insert(entry.path().lexically_relative(folder).generic_string());
        }
    }
    return names;
}

// False when something in them is faulty.
bool use(const fs::path& packaged_tables, const std::vector<fs::path>& folders) {
    std::string all;
    for (const fs::path& folder : folders) all += folder.filename().string() + " ";
    engine::store().setText(in_use, all);
    engine::store().setText(newest, folders.back().filename().string());
    NewContent::goesOn();
    engine::engine().dropContent();
    std::vector<fs::path> tables;
    for (const fs::path& folder : folders) tables.insert(tables.begin(), folder / "data");
    const auto faults = loadTables(packaged_tables, tables);
    for (const auto& fault : faults) logError(fault);
    if (!faults.empty()) return false;
    for (const fs::path& folder : folders) engine::engine().addContent(folder);
    if (layoutsAreSound()) return true;
    engine::engine().dropContent();
    return false;
}

}  // namespace

NewContent::NewContent(const fs::path& packaged_tables, std::vector<fs::path> folders) {
    const std::size_t brought = folders.size();
    suspect();
    const std::string unfit = engine::store().text(left_out) + engine::store().text(suspected);
    std::erase_if(folders, [&](const fs::path& folder) {
        return unfit.find(folder.filename().string()) != unfit.npos;
    });
    if (!folders.empty() && !use(packaged_tables, folders)) {
        std::vector<fs::path> sound;
        for (const fs::path& folder : folders) {
            sound.push_back(folder);
            if (!use(packaged_tables, sound)) sound.pop_back();
        }
        folders = sound;
        if (!folders.empty()) use(packaged_tables, folders);
    }
    is_whole_ = folders.size() == brought;
    if (!folders.empty()) return;
    for (const char* const key : {newest, in_use}) engine::store().remove(key);
    works();
    for (const auto& fault : loadTables(packaged_tables)) logError(fault);
}

void NewContent::rests() {
    engine::store().remove(tried);
    engine::store().flush();
}

void NewContent::goesOn() {
    if (const std::string part = engine::store().text(newest); !part.empty())
        engine::store().setText(tried, part);
    engine::store().flush();
}

void NewContent::works() {
    judge();
    auto& store = engine::store();
    store.setText(proven, store.text(in_use));
    for (const char* const key : {tried, fell}) store.remove(key);
    store.flush();
}

bool layoutsAreSound() {
    int faults = 0;
    const auto listening = engine::logLines().listen(
        [&](engine::LogLevel level, std::string_view) { faults += level == engine::LogLevel::error; });
    const auto nowhere = engine::make<engine::Node>();
    for (const std::string& file : allLayouts()) {
        const int before = faults;
        const auto text = engine::files().read(file);
        // Its own patterns, such as the rows of a list, are made only when they are needed.
        const auto layout =
            engine::LayoutFile::read(text.value_or(""), nullptr, [](int, const std::string&) {});
        // Some files hold nothing else: several windows share them.
        const bool has_only_patterns = !layout.root() && !layout.patternNames().empty();
        if (!has_only_patterns) engine::loadLayout(*nowhere, file);
        for (const std::string& pattern : layout.patternNames()) engine::makeFromLayout(file, pattern);
        if (faults > before) logError("this was in " + file);
    }
    return !faults;
}
