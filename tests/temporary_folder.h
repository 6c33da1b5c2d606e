/*
 * Creates a folder under the test framework's temporary directory on construction and removes it
 * with all its contents on destruction.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

#include "engine/digest.h"

// An empty folder of a test's own, gone afterwards.
class TemporaryFolder {
 public:
    TemporaryFolder() { std::filesystem::create_directories(path); }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    std::filesystem::path operator/(const std::string& name) const { return path / name; }

    // The random part keeps tests that run at once apart.
    const std::filesystem::path path =
        std::filesystem::path(testing::TempDir()) / ("engine-" + engine::randomHex(8));
};
