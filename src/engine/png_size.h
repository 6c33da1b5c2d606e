#pragma once

#include <string>

namespace engine {

struct PngSize {
    int width = 0, height = 0;
};

// From the head of the file, in pixels: a picture needn't be read for that. 0 when it is no PNG file.
PngSize sizeOfPng(const std::string& path);

}  // namespace engine
