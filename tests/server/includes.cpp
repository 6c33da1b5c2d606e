// Whoever knows others must not be known by them: features that include each other can't be understood, or
// changed, one at a time.
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <string>

namespace {

using Includes = std::map<std::string, std::set<std::string>>;

// A header and its source file are one.
Includes includesIn(const std::filesystem::path& folder) {
    const std::string start = "#include \"server/";
    Includes all;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        const std::string name = file.path().stem();
        std::ifstream text(file.path());
        for (std::string line; std::getline(text, line);) {
            if (!line.starts_with(start)) continue;
            const std::string other = line.substr(start.size(), line.find('.') - start.size());
            if (other != name) all[name].insert(other);
        }
    }
    return all;
}

// The way from a file back to itself, or nothing.
std::string loopIn(const Includes& all) {
    std::set<std::string> done;
    std::string loop;
    std::function<void(const std::string&, const std::string&)> follow = [&](const std::string& name,
                                                                             const std::string& way) {
        if (way.find(" " + name + " ") != std::string::npos) loop = way + name;
        const auto found = all.find(name);
        if (!loop.empty() || found == all.end() || done.contains(name)) return;
        for (const std::string& other : found->second) follow(other, way + name + " ");
        done.insert(name);
    };
    for (const auto& [name, others] : all) follow(name, " ");
    return loop;
}

TEST(Includes, HaveNoLoops) {
    EXPECT_EQ(loopIn({{"a", {"b"}}, {"b", {"c"}}, {"c", {"b"}}}), " a b c b");
    const auto all = includesIn(std::filesystem::path(GAME_RESOURCES).parent_path() / "src/server");
    EXPECT_GT(all.size(), 20u);
    EXPECT_EQ(loopIn(all), "");
}

}  // namespace
