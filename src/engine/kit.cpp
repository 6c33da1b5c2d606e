#include "engine/kit.h"

#include <sstream>

#include "engine/files.h"
#include "engine/log.h"

namespace engine {

void Kit::load() {
    if (std::exchange(loaded_, true)) return;
    layout_ = {};
    borders_.clear();
    if (const auto text = files_.read("kit.layout")) {
        layout_ = LayoutFile::read(*text, nullptr, [](int line, const std::string& what) {
            logError("kit.layout:" + std::to_string(line) + ": " + what);
        });
    }
    std::istringstream lines(files_.read("kit/borders.txt").value_or(""));
    std::string name;
    for (Borders b; lines >> name >> b.left >> b.top >> b.right >> b.bottom;) borders_[name] = b;
}

const LayoutFile& Kit::layout() {
    load();
    return layout_;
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
