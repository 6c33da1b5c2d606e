#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <utility>
#include <vector>

// What a game has seen: words in a line, which is written at once, and of which the last one may hold spaces.
class Journal {
 public:
    explicit Journal(const std::filesystem::path& folder) : file_(folder / "journal", std::ios::app) {}

    template <class... Words>
    void write(const char* event, const Words&... words) {
        file_ << event;
        ((file_ << '\t' << words), ...);
        file_ << std::endl;
    }

    using Line = std::vector<std::string>;
    static std::vector<Line> read(const std::filesystem::path& folder) {
        std::ifstream file(folder / "journal");
        std::vector<Line> lines;
        for (std::string text; std::getline(file, text);) {
            std::istringstream words(text);
            Line& line = lines.emplace_back();
            for (std::string word; std::getline(words, word, '\t');) line.push_back(std::move(word));
            line.resize(4);
        }
        return lines;
    }

 private:
    std::ofstream file_;
};
