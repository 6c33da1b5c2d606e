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

// The newest part of the content with which a start is under way, until the login is on show; and all parts
// with which it never came there. They are known by their digests, which name their folders.
constexpr const char *tried = "content_tried", *left_out = "content_left_out";

void judgeLastStart() {
    auto& store = engine::store();
    const std::string part = store.text(tried);
    if (part.empty()) return;
    logError("the last start never came to the login: this one goes without the content " + part);
    store.setText(left_out, store.text(left_out) + part + " ");
    store.remove(tried);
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

bool use(const fs::path& packaged_tables, const std::vector<fs::path>& folders) {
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
    judgeLastStart();
    auto& store = engine::store();
    const std::string unfit = store.text(left_out);
    std::erase_if(folders, [&](const fs::path& folder) {
        return unfit.find(folder.filename().string()) != unfit.npos;
    });
    for (; !folders.empty() && !in_use_; folders.pop_back()) {
        store.setText(tried, folders.back().filename().string());
        store.flush();
        in_use_ = use(packaged_tables, folders);
    }
    if (in_use_) return;
    works();
    for (const auto& fault : loadTables(packaged_tables)) logError(fault);
}

void NewContent::works() {
    engine::store().remove(tried);
    engine::store().flush();
}

bool layoutsAreSound() {
    bool sound = true;
    const auto listening = engine::logLines().listen(
        [&](engine::LogLevel level, std::string_view) { sound = sound && level != engine::LogLevel::error; });
    const auto nowhere = engine::make<engine::Node>();
    for (const std::string& file : allLayouts()) {
        engine::loadLayout(*nowhere, file);
        const auto text = engine::files().read(file);
        // Its own patterns, such as the rows of a list, are made only when they are needed.
        const auto layout =
            engine::LayoutFile::read(text.value_or(""), nullptr, [](int, const std::string&) {});
        for (const std::string& pattern : layout.patternNames()) engine::makeFromLayout(file, pattern);
    }
    return sound;
}
