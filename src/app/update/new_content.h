#pragma once

#include <filesystem>
#include <string>
#include <vector>

// What updates have brought, in use in front of the packaged tables, texts, layouts and art. It is left out
// when a table or a layout of it is faulty, and when the last start with it ended before the login was on
// show: then something is wrong that nobody can see beforehand.
class NewContent {
 public:
    // Loads all tables and texts, the packaged ones from this folder.
    NewContent(const std::filesystem::path& packaged_tables,
               const std::vector<std::filesystem::path>& folders);

    // The player has come to the login: the next start may use it again.
    void works();

 private:
    bool use(const std::filesystem::path& packaged_tables, const std::vector<std::filesystem::path>& folders);

    bool in_use_ = false;
};

// Whether every window can be made from its layout. What is wrong stands in the log.
bool layoutsAreSound();
