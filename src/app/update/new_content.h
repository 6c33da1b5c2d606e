#pragma once

#include <filesystem>
#include <string>
#include <vector>

// What updates have brought, in use in front of the packaged tables, texts, layouts and art. A part with a
// faulty table or layout is left out. After two starts that never came to the login, or from there to a
// hospital that stands, something is wrong that nobody can see beforehand: the next ones lack the newest
// part, then one more, until one comes there. The part that made the difference is not used again. One with
// which a hospital has stood is above suspicion.
class NewContent {
 public:
    // Loads all tables and texts, the packaged ones from this folder.
    NewContent(const std::filesystem::path& packaged_tables, std::vector<std::filesystem::path> folders);

    // The player has come to the login, or ends the game: nothing is wrong with it so far.
    static void rests();
    // From the login on to the hospital.
    static void goesOn();
    // The hospital has stood for a moment: the next start may use it again.
    void works();
    // Everything that was brought is in use.
    bool isWhole() const { return is_whole_; }

 private:
    bool is_whole_ = true;
};

// Whether every window can be made from its layout. What is wrong stands in the log.
bool layoutsAreSound();
