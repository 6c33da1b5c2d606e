#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/canvas.h"
#include "engine/layout_file.h"

namespace engine {

class Files;

// What all windows have in common: styles and patterns of kit.layout, and which pictures stretch.
class Kit {
 public:
    explicit Kit(const Files& files) : files_(files) {}

    // A window's own layout, with the kit's styles and patterns; "kit.layout" has nothing else. Null, and an
    // error, without such a file.
    std::shared_ptr<const LayoutFile> layoutOf(const std::string& file);
    // In which a style of the kit writes.
    Color ink(const std::string& style);
    // All 0 for a picture that doesn't stretch.
    Borders borders(const std::string& image);
    bool stretches(const std::string& image);
    void readAnew() { loaded_ = false; }

 private:
    void load();

    const Files& files_;
    bool loaded_ = false;
    std::shared_ptr<const LayoutFile> layout_;
    std::map<std::string, Borders> borders_;
    // Those that are sound: a list makes many rows from one file.
    std::map<std::string, std::shared_ptr<const LayoutFile>> layouts_;
};

}  // namespace engine
