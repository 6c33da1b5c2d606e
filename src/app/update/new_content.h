#pragma once

#include <filesystem>
#include <string>
#include <vector>

// What updates have brought, in use in front of the packaged tables, texts, layouts and art. A part with a
// faulty table or layout is left out. After a start that never came to the login, something is wrong that
// nobody can see beforehand: the next ones lack the newest part, then one more, until one comes there. The
// part that made the difference is not used again.
class NewContent {
 public:
    // Loads all tables and texts, the packaged ones from this folder.
    NewContent(const std::filesystem::path& packaged_tables, std::vector<std::filesystem::path> folders);

    // The player has come to the login: the next start may use it again.
    void works();
};

// Whether every window can be made from its layout. What is wrong stands in the log.
bool layoutsAreSound();
