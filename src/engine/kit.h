#pragma once

#include <map>
#include <string>

#include "engine/canvas.h"
#include "engine/layout_file.h"

namespace engine {

class Files;

// What all windows have in common: styles and patterns of kit.layout, and which pictures stretch.
class Kit {
 public:
    explicit Kit(const Files& files) : files_(files) {}

    const LayoutFile& layout();
    // All 0 for a picture that doesn't stretch.
    Borders borders(const std::string& image);
    bool stretches(const std::string& image);
    void readAnew() { loaded_ = false; }

 private:
    void load();

    const Files& files_;
    bool loaded_ = false;
    LayoutFile layout_;
    std::map<std::string, Borders> borders_;
};

Kit& kit();

}  // namespace engine
