/*
 * Reads kit.layout and the list of borders when something first asks for them, then answers from
 * memory. Each public query here calls load() first, so after readAnew() the next one reads the
 * files again. Layouts of windows are read on top of the kit's own and kept by file name.
 */
#include "engine/kit.h"

#include <sstream>

#include "engine/files.h"
#include "engine/log.h"

namespace engine {

namespace {
constexpr const char* ownLayout = "kit.layout";
}

void Kit::load() {
    if (std::exchange(loaded_, true)) return;
    // These were read with the former kit.layout.
    layouts_.clear();
    borders_.clear();
    layout_ = std::make_shared<const LayoutFile>(
        LayoutFile::read(files_.read(ownLayout).value_or(""), nullptr, [](int line, const std::string& what) {
            logError(std::string(ownLayout) + ":" + std::to_string(line) + ": " + what);
        }));
    std::istringstream lines(files_.read("kit/borders.txt").value_or(""));
    std::string name;
    // A line holds a name, then left, top, right and bottom, as in "frame 10 12 10 8"; the first
    // that doesn't fit ends the reading.
    for (Borders b; lines >> name >> b.left >> b.top >> b.right >> b.bottom;) borders_[name] = b;
}

std::shared_ptr<const LayoutFile> Kit::layoutOf(const std::string& file) {
    load();
    // load() has read it already, without another layout beneath it.
    if (file == ownLayout) return layout_;
    if (const auto known = layouts_.find(file); known != layouts_.end()) return known->second;
    const auto text = files_.read(file);
    if (!text) {
        logError(file + ": expected a layout, found no such file");
        return nullptr;
    }
    // What is wrong is told each time.
    bool sound = true;
    auto layout = std::make_shared<const LayoutFile>(
        LayoutFile::read(*text, layout_.get(), [&](int line, const std::string& what) {
            logError(file + ":" + std::to_string(line) + ": " + what);
            sound = false;
        }));
    if (sound) layouts_[file] = layout;
    return layout;
}

Color Kit::ink(const std::string& style) {
    load();
    return toColor(layout_->ofStyle(style, "color")).value_or(Color{});
}

Borders Kit::borders(const std::string& image) {
    load();
    const auto found = borders_.find(image);
    return found == borders_.end() ? Borders{} : found->second;
}

bool Kit::stretches(const std::string& image) {
    load();
    return borders_.contains(image);
}

}  // namespace engine
